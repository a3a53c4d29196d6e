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

    // Points along the curve, at most this far apart as long as 5,000 are enough. Throws when it cannot be
    // evaluated.
    std::vector<QPointF> flattened(double step) const;

private:
    QPointF pointAt(double parameter) const;
};

} // namespace vardel
