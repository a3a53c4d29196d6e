#pragma once

#include "core/Geometry.h"
#include "model/elements/ArcElement.h"

namespace vardel {

// Two elements meet in at most two places. An ellipse is often met where two of its arcs join: once.
class CrossingPair
{
public:
    explicit CrossingPair(const Element &other)
        : isEllipse(other.type() == ElementType::Ellipse)
    {
    }
    void add(Point point)
    {
        const float near = isEllipse ? 0.01f : kEqualityTolerance;
        if (point.isValid() && points.size() < 2
            && (points.empty() || !geometry::equalsPoints(points[0], point, near)))
            points.push_back(point);
    }

    const bool isEllipse;
    Points points;
};

// The element itself when it is an arc, the arcs that an ellipse is made of, else nothing.
template <class F> void forEachArc(const Element &element, F f)
{
    if (const auto *arc = as<ArcElement>(&element)) {
        f(*arc);
    } else if (element.type() == ElementType::Ellipse) {
        for (const ElementPtr &child : *element.elements())
            if (const auto *arc = as<ArcElement>(child); arc && !arc->isDeleted && arc->isValid())
                f(*arc);
    }
}

} // namespace vardel
