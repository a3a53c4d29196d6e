#pragma once

#include "model/elements/Element.h"

namespace vardel {

// One side of a closed shape from corner to corner: lines and arcs that run on into each other, in the order
// of the outline. Its ends are read from the elements, so they stay right when those move.
class ShapeEdge
{
public:
    ShapeEdge() = default;
    explicit ShapeEdge(ElementList elements); // finalised

    Point start() const { return _start.point(); }
    Point end() const { return _end.point(); }
    void swapStartAndEnd() { std::swap(_start, _end); }
    void setStartAndEnd(); // finds the ends; throws when there is no element
    void finalizeGeometry(); // after the elements were filled in

    ShapeEdge clone() const; // with copies of the elements
    void offset(float deltaX, float deltaY);
    void rotate(float radians); // about the start

    float calculateLength() const { return float(start().distance(end())); } // straight, as it is now
    double angleRadians() const; // from start to end, to 4 decimals
    double includedAngle(const ShapeEdge &other) const;
    double bisectedIncludedAngle(const ShapeEdge &other) const { return includedAngle(other) * 0.5; }
    bool isPointOnEdge(Point point) const;
    bool isPointCloseToEdge(Point point, float tolerance) const; // arcs count as their chords
    // The element on whose straight way from end to end both points lie; of a seam line its longest line.
    ElementPtr returnElementWithTwoIntersections(Point first, Point second) const;
    QString toString() const;

    ElementList elements;
    QUuid uuid = newId();
    float length = 0; // straight from start to end, when last finalised
    int edgeStyle = 0; // of the first element

private:
    struct End {
        ElementPtr element;
        bool isStart = true;
        Point point() const { return !element ? Point() : isStart ? element->start() : element->end(); }
    };
    End _start, _end;
};

} // namespace vardel
