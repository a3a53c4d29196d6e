#pragma once

#include "core/BoxIndex.h"
#include "core/Geometry.h"
#include "model/elements/Element.h"

#include <QHash>

namespace vardel {

// Elements of a page, to be found by where they lie or by their identity. Answers are in the list's order.
class ElementIndex
{
public:
    explicit ElementIndex(ElementList elements);

    const ElementList &all() const { return _elements; }
    ElementList near(const Rect &reach) const;
    ElementList beside(Point start, Point end, float reach) const; // what lies so near to a line
    ElementList touching(Point point) const; // with an end no more than 1/16 inch away
    ElementPtr find(QUuid uuid) const; // null when it is not among them

private:
    ElementList at(const std::vector<size_t> &places) const;

    ElementList _elements;
    BoxIndex _boxes;
    QHash<QUuid, size_t> _places;
};

// Around an element and all that may count as touching it: tests reach beyond its ends, the farther the
// longer it is.
Rect reachOf(const Element &element, float distance = geometry::kPointDistanceEqualityTolerance);
Rect reachOf(Point point, float distance = geometry::kPointDistanceEqualityTolerance);

inline bool touch(Point a, Point b) // so near that they count as one place
{
    return a.closeTo(b, geometry::kPointDistanceEqualityTolerance);
}

} // namespace vardel
