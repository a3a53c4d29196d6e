#pragma once

#include <QLineF>
#include <QRectF>
#include <array>
#include <span>
#include <vector>

namespace vardel {

// A text of that size, turned about its middle
struct PaperBox {
    PaperBox(QPointF center, QSizeF size, double radians = 0);
    PaperBox movedBy(QPointF way) const;
    std::array<QPointF, 4> corners;
};

// What stands where on a part of the paper, so that texts find free spots. Nothing is free outside of it.
class PaperRoom
{
public:
    enum Kind { Text = 1, Rule = 2, Edge = 4, Cutout = 8, Anything = 15 }; // a rule goes with a length

    explicit PaperRoom(const QRectF &area);

    void take(const QLineF &line, Kind kind);
    void take(std::span<const QPointF> corners, Kind kind); // of something convex
    bool isFree(const PaperBox &text, int kinds = Anything) const;
    bool isFree(const QLineF &line, int kinds) const;
    bool runsAlong(const QLineF &line, int kinds) const; // and does not only cross them

private:
    // Both call the function for the squares that something touches, until it answers true.
    template <class F> bool anySquare(std::span<const QPointF> corners, F f) const;
    template <class F> bool anySquare(QLineF line, F f) const;

    QRectF _area;
    int _columns, _rows;
    std::vector<quint8> _squares; // small ones, row by row: the kinds that are there
};

} // namespace vardel
