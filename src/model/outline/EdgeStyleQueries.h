#pragma once

#include "model/elements/Element.h"
#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

inline bool isLive(const Element &element)
{
    return !element.isDeleted && element.isValid();
}

// False for an element that is not live and for a style that the set does not know.
inline bool hasStyle(
    const Element &element, EdgeCharacteristic characteristic, const EdgeStyleSetEntity &styles)
{
    return isLive(element) && styles.is(element.edgeStyle, characteristic);
}

// Drawn to stay, not for reference. Not the negation of hasStyle: false for an element that is not live.
inline bool hasNonDefaultEdge(const Element &element, const EdgeStyleSetEntity &styles)
{
    return isLive(element) && !styles.is(element.edgeStyle, kReference);
}

// Such as are to enclose pieces, whether they do or not
inline bool hasEdges(const ElementList &page, const EdgeStyleSetEntity &styles)
{
    return std::ranges::any_of(page, [&styles](const ElementPtr &element) {
        return element->isLinear() && hasNonDefaultEdge(*element, styles);
    });
}

// A cutout that is sawn as it was drawn. Pieces have it among their unfinished cutouts only.
inline bool requiresNoOffset(const Element &cutout, const EdgeStyleSetEntity &styles)
{
    return cutout.type() == ElementType::DropIn
        && std::ranges::all_of(*cutout.elements(), [&styles](const ElementPtr &element) {
               const EdgeStyle *style = styles.getEdgeStyle(element->edgeStyle);
               return !style || style->slabLayout.offset <= 0;
           });
}

inline bool isASeam(const Element &element)
{
    return element.type() == ElementType::SeamLine && isLive(element);
}

} // namespace vardel
