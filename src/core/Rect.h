#pragma once

#include "core/Point.h"

#include <array>
#include <cmath>
#include <optional>
#include <span>

namespace vardel {

// An axis-aligned box in centimetres. Boxes grown around something have top as their smaller y, as on paper;
// others may lie the other way round, and each function says what it makes of them.
struct Rect {
    float top = 0, bottom = 0, left = 0, right = 0;

    Rect() = default;
    Rect(float top, float left, float bottom, float right);
    Rect(float width, float height);
    Rect(Point topLeft, Point bottomRight);
    Rect(Point topLeft, float width, float height);
    explicit Rect(Point topLeft); // one centimetre wide and high

    bool isEmpty() const { return top == 0 && bottom == 0 && left == 0 && right == 0; }
    bool isValid() const; // no side is NaN
    bool equals(const Rect &other) const;

    float x() const { return left; }
    float y() const { return top; }
    float width() const { return std::abs(right - left); }
    float height() const { return std::abs(bottom - top); }
    float area() const { return width() * height(); }
    Point center() const { return {left + width() / 2, top + height() / 2}; }
    Point topLeft() const { return {left, top}; }
    Point topRight() const { return {right, top}; }
    Point bottomLeft() const { return {left, bottom}; }
    Point bottomRight() const { return {right, bottom}; }
    std::array<Point, 4> points() const { return {topLeft(), topRight(), bottomRight(), bottomLeft()}; }

    // Edges count as inside. These two need top <= bottom and left <= right.
    bool containsPoint(float x, float y) const { return x >= left && x <= right && y >= top && y <= bottom; }
    bool containsPoint(Point point) const { return containsPoint(point.x, point.y); }
    bool containedBy(const Rect &other) const;
    bool intersectRect(const Rect &other) const; // touching counts; boxes may lie either way round
    bool intersectRect3(const Rect &other) const; // the same for boxes that have top >= bottom

    void setMinMax(); // ready to be grown around the first thing
    void adjustRectangle(
        const Rect &rect); // grows to cover a box of either orientation; not for one with a NaN side
    void adjustRectangle(Point point); // a missing point changes nothing
    void adjustRectangle(std::span<const Point> points);
    void inflate(float width, float height); // half of it on each side
    void inflate(float extra) { inflate(extra, extra); }
    void offsetByPoint(Point delta);
    void rotate(
        double radians); // turns the two defining corners about the centre: no bounding box of the turned box
    Rect createTopToBottomLeftToRightRectangle() const; // the same box with top >= bottom and left <= right

    QString toString() const;

    static std::optional<Rect> buildRectangleFromRectangles(
        std::span<const Rect> rects); // none for an empty list
};

} // namespace vardel
