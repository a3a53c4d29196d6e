#include "session/ElementChanges.h"

#include "model/entities/DrawingEntity.h"

#include <ranges>

namespace vardel {

bool ElementChanges::add(DrawingEntity &page, const ElementPtr &element)
{
    if (!page.addElement(element))
        return false;
    _entries.push_back({.element = element, .isDeleted = true});
    _added.push_back(element);
    return true;
}

void ElementChanges::addTo(Element &container, const ElementPtr &element)
{
    container.elements()->push_back(element);
    _entries.push_back({.element = element, .container = container.shared_from_this(), .isDeleted = true});
    _added.push_back(element);
}

void ElementChanges::remove(const ElementPtr &element, const ElementPtr &container)
{
    if (element->isDeleted)
        return;
    element->isDeleted = true;
    _entries.push_back({.element = element, .container = container});
    _changed.push_back(element);
}

void ElementChanges::modify(const ElementPtr &element, const ElementPtr &container)
{
    const auto isKnown = [&](const Entry &entry) {
        return entry.element == element && (!entry.state.isEmpty() || entry.isDeleted);
    };
    if (std::ranges::any_of(_entries, isKnown))
        return; // one that this command has added goes as a whole
    _entries.push_back({.element = element, .container = container, .state = element->backup()});
    _changed.push_back(element);
}

void ElementChanges::modifyPage(DrawingEntity &page)
{
    _entries.push_back({.element = {}, .page = std::make_unique<PagePlace>(page)});
}

void ElementChanges::Entry::swap()
{
    if (page)
        return page->swap();
    if (state.isEmpty())
        return std::swap(element->isDeleted, isDeleted);
    const QByteArray now = element->backup();
    element->restore(std::exchange(state, now));
}

void ElementChanges::undo()
{
    for (Entry &entry : std::views::reverse(_entries))
        entry.swap();
    finalizeContainers();
}

void ElementChanges::redo()
{
    for (Entry &entry : _entries)
        entry.swap();
    finalizeContainers();
}

void ElementChanges::finalizeContainers() const
{
    for (const Entry &entry : _entries)
        if (entry.container)
            entry.container->finalizeGeometry();
}

} // namespace vardel
