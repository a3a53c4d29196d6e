/*
 * Evaluates B-spline curves, plain or weighted. parts() checks the data and returns the distinct
 * knots between which the curve is smooth. pointAt() checks nothing, so it needs a spline for
 * which parts() did not throw, and a parameter from the first to the last of those values.
 */
#include "exchange/dxf/DxfSpline.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace vardel {

static constexpr int kMaxDegree = 25;

// By de Boor's algorithm, on points with their weight as third coordinate.
QPointF DxfSpline::pointAt(double parameter) const
{
    struct Weighted {
        double x, y, weight;
    };
    const auto last = knots.begin() + std::ptrdiff_t(points.size());
    const auto next = std::upper_bound(knots.begin() + degree, last, parameter);
    // The search stops before knots[points.size()], so the end of the curve belongs to the last
    // span: with degree 3, four points and knots 0 0 0 0 1 1 1 1, parameter 1 gives span 3.
    const auto span = int(std::min(next, last) - knots.begin()) - 1;
    Weighted near[kMaxDegree + 1];
    for (int i = 0; i <= degree; ++i) {
        const auto index = std::size_t(span - degree + i);
        const double weight = weights.empty() ? 1 : weights[index];
        near[i] = {points[index].x() * weight, points[index].y() * weight, weight};
    }
    for (int round = 1; round <= degree; ++round) {
        // Downwards, as each step still needs near[i - 1] of the round before.
        for (int i = degree; i >= round; --i) {
            const double from = knots[std::size_t(span - degree + i)],
                         to = knots[std::size_t(span + 1 + i - round)];
            const double part = to > from ? (parameter - from) / (to - from) : 0;
            const auto mix = [part](double a, double b) { return a + (b - a) * part; };
            near[i]
                = {mix(near[i - 1].x, near[i].x), mix(near[i - 1].y, near[i].y),
                   mix(near[i - 1].weight, near[i].weight)};
        }
    }
    return {near[degree].x / near[degree].weight, near[degree].y / near[degree].weight};
}

std::vector<double> DxfSpline::parts() const
{
    const std::size_t order = std::size_t(std::max(degree, 0)) + 1;
    // Sizes are tested first, since the last test indexes the knots.
    const bool isSound = degree >= 1 && degree <= kMaxDegree && points.size() >= order
        && knots.size() >= points.size() + order && (weights.empty() || weights.size() == points.size())
        && std::ranges::all_of(knots, [](double knot) { return std::isfinite(knot); })
        && std::ranges::is_sorted(knots) && knots[std::size_t(degree)] < knots[points.size()];
    if (!isSound)
        throw std::runtime_error("a spline cannot be evaluated");
    std::vector<double> parts;
    // Five points of degree 3 with knots 0 0 0 0 1 2 2 2 2 give 0, 1, 2.
    std::unique_copy(
        knots.begin() + degree, knots.begin() + std::ptrdiff_t(points.size()) + 1, std::back_inserter(parts));
    return parts;
}

} // namespace vardel
