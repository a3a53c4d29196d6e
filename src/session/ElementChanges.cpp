/*
 * Records a command's changes as entries that each hold the state the element is not in. Undo and
 * redo are the same exchange of the two states, walked backwards or forwards. A command calls
 * modify before it touches an element and finalizeContainers once it is done, which also settles
 * whether the command itself has set edge styles.
 */
#include "session/ElementChanges.h"

#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"

#include <ranges>

namespace vardel {

template <class F> static void forEachWithin(Element &element, const F &f)
{
    f(element);
    if (const ElementList *members = element.elements())
        for (const ElementPtr &member : *members)
            forEachWithin(*member, f);
}

static std::vector<int> edgeStylesOf(Element &element)
{
    std::vector<int> styles;
    forEachWithin(element, [&](const Element &each) { styles.push_back(each.edgeStyle); });
    return styles;
}

bool ElementChanges::add(DrawingEntity &page, const ElementPtr &element)
{
    if (!page.addElement(element))
        return false;
    // The mark from before: undo swaps it with the element's false, which hides the element, and
    // redo swaps them back.
    _entries.push_back({.element = element, .isDeleted = true});
    _added.push_back(element);
    return true;
}

void ElementChanges::addBeside(const Element &neighbour, Element &container, const ElementPtr &element)
{
    // Falls back to the container's own list when the neighbour's is not found.
    ElementList *list = findListOf(neighbour, *container.elements());
    (list ? list : container.elements())->push_back(element);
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
    // Matches an earlier backup or an addition. A second backup would hold a half-changed element,
    // and undo would stop there.
    const auto isKnown = [&](const Entry &entry) {
        return entry.element == element && (!entry.state.isEmpty() || entry.isDeleted);
    };
    if (std::ranges::any_of(_entries, isKnown))
        return; // one that this command has added goes as a whole
    _entries.push_back(
        {.element = element,
         .container = container,
         .state = element->backup(),
         .edgeStyles = edgeStylesOf(*element)});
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
    // Both are read before restore overwrites them.
    const QByteArray now = element->backup();
    const std::vector<int> styles = edgeStylesOf(*element);
    element->restore(std::exchange(state, now));
    // Otherwise the present styles are put back. A line had style 3 when it was moved and got 5
    // later from elsewhere: undo brings back its place and 3, then 5 is written again. If the
    // number of members differs, the lists cannot be paired.
    if (setsEdgeStyles || edgeStylesOf(*element).size() != styles.size())
        return;
    auto style = styles.begin();
    forEachWithin(*element, [&](Element &each) { each.edgeStyle = *style++; });
}

void ElementChanges::undo()
{
    _isDone = true;
    // Backwards, because a later entry may rest on an earlier one.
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

void ElementChanges::finalizeContainers()
{
    for (Entry &entry : _entries) {
        if (entry.container)
            entry.container->finalizeGeometry();
        // Compared only before the first undo; afterwards a style changed elsewhere would be taken
        // for this command's own.
        if (!_isDone && !entry.state.isEmpty())
            entry.setsEdgeStyles = edgeStylesOf(*entry.element) != entry.edgeStyles;
    }
}

} // namespace vardel
