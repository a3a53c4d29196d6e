#pragma once

#include "model/elements/ArcElement.h"

namespace vardel {

// Two elements meet in at most two places; equal ones count once.
class CrossingPair
{
public:
    void add(Point point)
    {
        if (point.isValid() && _points.size() < 2)
            _points.push_back(point);
    }
    bool isEmpty() const { return _points.empty(); }
    Points points()
    {
        if (_points.size() == 2 && _points[0].equals(_points[1]))
            _points.pop_back();
        return std::move(_points);
    }

private:
    Points _points;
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
