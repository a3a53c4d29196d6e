#pragma once

#include <QPointF>
#include <vector>

namespace vardel {

// A free curve as files give it: a B-spline, with weights also a rational one.
struct DxfSpline {
    std::vector<QPointF> points;
    std::vector<double> weights; // empty: all equal
    std::vector<double> knots;
    int degree = 0;

    // Where its smooth parts begin, and where the last one ends. Throws when it cannot be evaluated.
    std::vector<double> parts() const;
    QPointF pointAt(double parameter) const;
};

} // namespace vardel
