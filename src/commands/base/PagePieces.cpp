/*
 * Ties what a command has picked or copied to the elements now on the page, and deletes them
 * through ElementChanges. Elements are matched by uuid and kept together with the container they
 * lie in, since both their being live and their removal depend on it.
 */
#include "commands/base/PagePieces.h"

#include "core/Geometry.h"
#include "model/elements/Element.h"

#include <QHash>
#include <algorithm>

namespace vardel {

bool isLive(const FoundElement &found)
{
    return found.element && !found.element->isDeleted && !(found.container && found.container->isDeleted);
}

static void find(
    std::vector<FoundElement> &found, const QHash<QUuid, std::size_t> &places, const ElementList &elements,
    const ElementPtr &container)
{
    // A deleted container is skipped with all that lies in it, so its members count as gone even
    // when they are not marked themselves.
    for (const ElementPtr &element : elements) {
        if (element->isDeleted)
            continue;
        if (const auto place = places.find(element->uuid); place != places.end())
            found[*place] = {element, container};
        if (const ElementList *members = element->elements())
            find(found, places, *members, element);
    }
}

std::vector<FoundElement> findLive(const DrawingContext &page, const ElementList &copies)
{
    // Each new uuid gets the next index and a repeated one keeps its first: copies A, B, A give A
    // 0 and B 1, so there are two slots in the order of the copies.
    QHash<QUuid, std::size_t> places;
    for (const ElementPtr &copy : copies)
        if (!places.contains(copy->uuid))
            places.insert(copy->uuid, std::size_t(places.size()));
    std::vector<FoundElement> found(std::size_t(places.size()));
    find(found, places, page.entity.elements, {});
    // Slots that the walk did not fill belong to elements that are gone.
    std::erase_if(found, [](const FoundElement &each) { return !each.element; });
    return found;
}

HitResult memberOfSeam(const HitResult &hit)
{
    if (!hit.element || hit.element->type() != ElementType::SeamLine || !hit.point.isValid())
        return hit;
    // The first live member at the point wins. Its ends are tested before the rest of it, so a hit
    // on a corner is not reported as Mid.
    for (const ElementPtr &member : *hit.element->elements()) {
        if (member->isDeleted || !member->isLinear())
            continue;
        const bool isStart = member->start().closeTo(hit.point, geometry::kPointDistanceEqualityTolerance);
        const bool isEnd = member->end().closeTo(hit.point, geometry::kPointDistanceEqualityTolerance);
        if (!isStart && !isEnd && !member->containsPoint(hit.point))
            continue;
        HitResult found = hit;
        found.element = member;
        found.container = hit.element;
        found.pointType = isStart ? ElementPointType::Start
            : isEnd               ? ElementPointType::End
                                  : ElementPointType::Mid;
        return found;
    }
    return hit;
}

void erase(ElementChanges &changes, const FoundElement &found)
{
    // Members deleted earlier do not count: with one live line beside two deleted ones, erasing
    // that line removes the container.
    const auto isLeft
        = [&](const ElementPtr &member) { return member != found.element && !member->isDeleted; };
    if (found.container && std::ranges::none_of(*found.container->elements(), isLeft))
        changes.remove(found.container);
    else
        changes.remove(found.element, found.container);
}

} // namespace vardel
