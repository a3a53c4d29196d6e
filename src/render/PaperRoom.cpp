#include "render/PaperRoom.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace vardel {

static constexpr double kSquare = 2, kLongest = 1e5; // points; nothing longer lies on a paper
static constexpr int kFurthest = 2000; // squares from its corner; a long text runs over its edge

static QPoint squareAt(QPointF point)
{
    const auto number = [](double at) { return int(std::floor(std::clamp(at / kSquare, -1e9, 1e9))); };
    return {number(point.x()), number(point.y())};
}

void PaperRoom::take(const QLineF &line)
{
    const double length = line.length();
    if (!(length < kLongest))
        return;
    const int steps = int(length / kSquare * 2) + 1;
    for (int i = 0; i <= steps; ++i)
        _taken.insert(squareAt(line.pointAt(double(i) / steps)));
}

bool PaperRoom::isFree(const QLineF &line) const
{
    constexpr double kBeside = 1.5, kLongestCrossing = 8; // points
    if (!(line.length() < kLongest))
        return true;
    const QPointF aside = QPointF(-line.dy(), line.dx()) / std::max(line.length(), 1.) * kBeside;
    const int steps = int(line.length() / kSquare) + 1;
    for (const QLineF &each : {line, line.translated(aside), line.translated(-aside)})
        for (int i = 0, taken = 0; i <= steps; ++i) {
            taken = _taken.contains(squareAt(each.pointAt(double(i) / steps))) ? taken + 1 : 0;
            if (taken * kSquare > kLongestCrossing)
                return false;
        }
    return true;
}

PaperBox::PaperBox(QPointF center, QSizeF size, double radians)
{
    // Corners of the squares stand out from slanted texts and lines.
    size -= QSizeF(kSquare, kSquare) * 1.5 * std::abs(std::sin(2 * radians));
    const double c = std::cos(radians) / 2, s = std::sin(radians) / 2;
    const QPointF along(size.width() * c, size.width() * s), down(-size.height() * s, size.height() * c);
    corners = {center - along - down, center + along - down, center + along + down, center - along + down};
}

// Calls the function for each square that the text touches until it answers true.
template <class F> static bool anySquare(const PaperBox &text, F f)
{
    const auto [top, bottom] = std::ranges::minmax(text.corners, {}, &QPointF::y);
    if (!(bottom.y() - top.y() < kLongest))
        return false;
    const int lastRow = std::min(squareAt(bottom).y(), kFurthest);
    for (int row = std::max(squareAt(top).y(), -kFurthest); row <= lastRow; ++row) {
        double left = std::numeric_limits<double>::infinity(), right = -left; // of what lies in this row
        for (std::size_t i = 0; i < text.corners.size(); ++i) {
            const QPointF from = text.corners[i], to = text.corners[(i + 1) % text.corners.size()];
            const auto [lower, upper] = std::minmax({from.y(), to.y()});
            const double first = std::max(lower, row * kSquare), last = std::min(upper, (row + 1) * kSquare);
            if (first > last)
                continue;
            for (const double y : {first, last}) {
                const double x = upper > lower
                    ? from.x() + (to.x() - from.x()) * (y - from.y()) / (to.y() - from.y())
                    : from.x();
                left = std::min({left, x, upper > lower ? x : to.x()});
                right = std::max({right, x, upper > lower ? x : to.x()});
            }
        }
        const int last = std::min(squareAt({right, 0}).x(), kFurthest);
        for (int x = std::max(squareAt({left, 0}).x(), -kFurthest); x <= last; ++x)
            if (f(QPoint(x, row)))
                return true;
    }
    return false;
}

void PaperRoom::take(const PaperBox &text)
{
    anySquare(text, [this](QPoint square) {
        _taken.insert(square);
        return false;
    });
}

bool PaperRoom::isFree(const PaperBox &text) const
{
    return !anySquare(text, [this](QPoint square) { return _taken.contains(square); });
}

} // namespace vardel
