/*
 * Handles lists of elements as trees: copying them with or without identity, checking, rounding,
 * measuring, searching and hit-testing their members. Containers hold lists of their own, and
 * several functions descend into these through elements(). Most of them pass over deleted members,
 * but backup, roundElements and the searches include them.
 */
#include "model/elements/Lists.h"

#include "core/Geometry.h"
#include "model/elements/DropInElement.h"

namespace vardel {

ElementList cloneTree(const ElementList &elements, bool keepIds)
{
    ElementList copies;
    for (const ElementPtr &element : elements)
        if (!element->isDeleted)
            copies.push_back(element->clone());
    if (keepIds)
        completeCopies(copies, elements);
    return copies;
}

// Walks both lists in step, so copies must hold one clone for each live element, in the same
// order, as cloneTree makes them. Deleted sources are skipped without advancing; a missing clone
// would run next past the end. The same must hold inside each container.
void completeCopies(const ElementList &copies, const ElementList &elements)
{
    auto next = copies.begin();
    for (const ElementPtr &element : elements) {
        if (element->isDeleted)
            continue;
        Element &copy = **next++;
        copy.uuid = element->uuid;
        copy.edgeStyle = element->edgeStyle;
        if (const auto *dropIn = as<DropInElement>(element))
            static_cast<DropInElement &>(copy).initialOriginSnapPoint = dropIn->initialOriginSnapPoint;
        if (const ElementList *children = element->elements())
            completeCopies(*copy.elements(), *children);
    }
}

bool areValid(const ElementList &elements)
{
    return std::all_of(elements.begin(), elements.end(), [](const ElementPtr &element) {
        return element->isDeleted || element->isValid();
    });
}

std::vector<QByteArray> backup(const ElementList &elements)
{
    std::vector<QByteArray> texts;
    for (const ElementPtr &element : elements)
        texts.push_back(element->backup());
    return texts;
}

void roundElements(const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        if (element->isLinear()) {
            element->setStart(element->start().rounded(geometry::kDefaultFloatDecimalPlaces));
            element->setEnd(element->end().rounded(geometry::kDefaultFloatDecimalPlaces));
        } else if (const ElementList *children = element->elements()) {
            roundElements(*children);
        }
    }
}

Rect boundingBoxOf(const ElementList &elements)
{
    Rect box;
    bool isFirst = true;
    for (const ElementPtr &element : elements) {
        if (element->isDeleted || !element->isValid() || element->boundingBox().isEmpty())
            continue;
        // The first box replaces the empty one. Merging it instead would stretch the result to the
        // page's zero point.
        if (std::exchange(isFirst, false))
            box = element->boundingBox();
        else
            box.adjustRectangle(element->boundingBox());
    }
    return box;
}

bool containsElement(const ElementList &elements, const Element &element)
{
    return std::any_of(elements.begin(), elements.end(), [&](const ElementPtr &member) {
        return member.get() == &element || member->uuid == element.uuid;
    });
}

// Compares addresses only, unlike containsElement, so a clone with the same id is not found.
ElementList *findListOf(const Element &element, ElementList &elements)
{
    for (const ElementPtr &member : elements) {
        if (member.get() == &element)
            return &elements;
        if (ElementList *members = member->elements())
            if (ElementList *found = findListOf(element, *members))
                return found;
    }
    return nullptr;
}

bool areEquivalent(const ElementList &elements, const ElementList &others)
{
    // The size check must come first, because std::equal reads as many items from others as
    // elements has. The test is one-sided: an empty list is equivalent to any other.
    return elements.size() <= others.size()
        && std::equal(
               elements.begin(), elements.end(), others.begin(),
               [](const ElementPtr &a, const ElementPtr &b) { return a->isEquivalentTo(*b); });
}

std::vector<HitResult> pointToElementInfo(
    const ElementList &elements, const ElementPtr &container, const HitRequest &request)
{
    std::vector<HitResult> hits;
    for (const ElementPtr &element : elements) {
        if (element->isDeleted)
            continue;
        for (HitResult &hit : element->pointToElementInfo(request)) {
            // Replaces whatever container the element set itself, so after nested calls the
            // outermost one remains.
            hit.container = container;
            hits.push_back(std::move(hit));
        }
    }
    return hits;
}

} // namespace vardel
