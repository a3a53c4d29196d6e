/*
 * Holds two end points and works out their distance when asked.
 */
#pragma once

#include "core/Point.h"

namespace vardel {

struct Segment {
    Point a, b;

    double length() const { return a.distance(b); }
    QString toString() const;
};

} // namespace vardel
