/*
 * Keeps a grid of small squares over an area of the paper and notes in each, as bits, the kinds of
 * things that touch it. take() sets bits, isFree() and runsAlong() read them, and all of them
 * reach the squares through the two anySquare() walks. Bits are added but never cleared, so a text
 * has to be tested before it is taken, or it would collide with itself.
 */
#include "render/PaperRoom.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace vardel {

static constexpr double kSquare = 2; // points

// The corners go around the box in order, as anySquare() joins each to the next. At 45 degrees a
// text of 40 by 10 counts as 37 by 7; level and upright ones keep their size.
PaperBox::PaperBox(QPointF center, QSizeF size, double radians)
{
    // Corners of the squares stand out from slanted texts and lines.
    size -= QSizeF(kSquare, kSquare) * 1.5 * std::abs(std::sin(2 * radians));
    const double c = std::cos(radians) / 2, s = std::sin(radians) / 2;
    const QPointF along(size.width() * c, size.width() * s), down(-size.height() * s, size.height() * c);
    corners = {center - along - down, center + along - down, center + along + down, center - along + down};
}

PaperBox PaperBox::movedBy(QPointF way) const
{
    PaperBox moved = *this;
    for (QPointF &corner : moved.corners)
        corner += way;
    return moved;
}

// The extra column and row hold the remainder and the far border: 595 by 842 points give 298
// columns and 422 rows. The squares are sized from both counts, so they must stay declared after
// them.
PaperRoom::PaperRoom(const QRectF &area)
    : _area(area)
    , _columns(int(area.width() / kSquare) + 1)
    , _rows(int(area.height() / kSquare) + 1)
    , _squares(std::size_t(_columns) * std::size_t(_rows))
{
}

// Goes row by row and fills from the leftmost to the rightmost point of the outline there, which
// is right for convex shapes only. At least one corner is needed.
template <class F> bool PaperRoom::anySquare(std::span<const QPointF> corners, F f) const
{
    const auto squareAt = [](double at, int count) {
        return int(std::clamp(std::floor(at / kSquare), 0., double(count - 1)));
    };
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &QPointF::y);
    const int lastRow = squareAt(bottom.y() - _area.top(), _rows);
    for (int row = squareAt(top.y() - _area.top(), _rows); row <= lastRow; ++row) {
        const double above = _area.top() + row * kSquare;
        // They stay infinite in a row that no side reaches, and the test below then skips it.
        double left = std::numeric_limits<double>::infinity(), right = -left; // of what lies in this row
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const QPointF from = corners[i], to = corners[(i + 1) % corners.size()];
            const auto [lower, upper] = std::minmax({from.y(), to.y()});
            // The part of this side within the row. From 0, 1 to 10, 5 the row between 2 and 4
            // gets x from 2.5 to 7.5. A level side has no slope to divide by, so both its ends
            // count instead.
            const double first = std::max(lower, above), last = std::min(upper, above + kSquare);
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
        if (right < _area.left() || left > _area.right())
            continue;
        const int last = squareAt(right - _area.left(), _columns);
        for (int column = squareAt(left - _area.left(), _columns); column <= last; ++column)
            if (f(std::size_t(row) * std::size_t(_columns) + std::size_t(column)))
                return true;
    }
    return false;
}

template <class F> bool PaperRoom::anySquare(QLineF line, F f) const
{
    double first = 0, last = 1; // parts of the line between which it lies in the area
    const auto cut = [&](double from, double way, double least, double most) {
        // A line from x = -50 to 150 in an area from 0 to 100 keeps the parts 0.25 to 0.75.
        // Without movement in this direction both quotients are ignored, and a line beside the
        // area ends up with last below first.
        const double a = (least - from) / way, b = (most - from) / way;
        if (way != 0)
            first = std::max(first, std::min(a, b)), last = std::min(last, std::max(a, b));
        else if (from < least || from > most)
            last = -1;
    };
    cut(line.x1(), line.dx(), _area.left(), _area.right());
    cut(line.y1(), line.dy(), _area.top(), _area.bottom());
    if (!(first <= last))
        return false;
    const QPointF from = (line.pointAt(first) - _area.topLeft()) / kSquare;
    const QPointF way = (line.pointAt(last) - _area.topLeft()) / kSquare - from;
    // One step more than the longer way has squares, so no step is longer than a square: a way of
    // 5 by 2 takes 6 steps. A square may come up more than once.
    const int steps = int(std::max(std::abs(way.x()), std::abs(way.y()))) + 1;
    for (int i = 0; i <= steps; ++i) {
        const QPointF at = from + way * i / steps;
        const int column = std::clamp(int(at.x()), 0, _columns - 1),
                  row = std::clamp(int(at.y()), 0, _rows - 1);
        if (f(std::size_t(row) * std::size_t(_columns) + std::size_t(column)))
            return true;
    }
    return false;
}

void PaperRoom::take(const QLineF &line, Kind kind)
{
    anySquare(line, [&](std::size_t square) {
        _squares[square] |= quint8(kind);
        return false;
    });
}

void PaperRoom::take(std::span<const QPointF> corners, Kind kind)
{
    anySquare(corners, [&](std::size_t square) {
        _squares[square] |= quint8(kind);
        return false;
    });
}

bool PaperRoom::isFree(const PaperBox &text, int kinds) const
{
    return std::ranges::all_of(text.corners, [this](QPointF corner) { return _area.contains(corner); })
        && !anySquare(text.corners, [&](std::size_t square) { return (_squares[square] & kinds) != 0; });
}

// Only the part inside the area is looked at, so a line wholly outside meets no square and counts
// as free, unlike a text.
bool PaperRoom::isFree(const QLineF &line, int kinds) const
{
    return !anySquare(line, [&](std::size_t square) { return (_squares[square] & kinds) != 0; });
}

bool PaperRoom::runsAlong(const QLineF &line, int kinds) const
{
    constexpr double kLongestCrossing = 8; // points
    // One square to either side, so that a line close beside counts too. The lower limit keeps a
    // line without length from dividing by zero.
    const QPointF aside = QPointF(-line.dy(), line.dx()) / std::max(line.length(), 1.) * kSquare;
    return std::ranges::any_of(
        std::array{line, line.translated(aside), line.translated(-aside)}, [&](const QLineF &each) {
            int inARow = 0;
            return anySquare(each, [&](std::size_t square) {
                // A gap starts the count again. Four taken squares in a row make 8 points and pass
                // as a crossing, the fifth makes it running along.
                inARow = (_squares[square] & kinds) != 0 ? inARow + 1 : 0;
                return inARow * kSquare > kLongestCrossing;
            });
        });
}

} // namespace vardel
