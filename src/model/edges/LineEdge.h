#pragma once

#include "model/elements/Element.h"

namespace vardel {

// Where two edges meet, and with which of their elements.
struct EdgeMeeting {
    Point point; // missing when they never would
    ElementPtr element, otherElement;
};

// One side of a piece as the user sees it: elements in a row from the start to the end. Made for one
// computation and never stored.
struct LineEdge {
    LineEdge() = default;
    LineEdge(
        ElementList elements, Point start, Point end, Point refDrawPoint = {}); // measured from end to end

    Point mid() const;
    float edgeLength() const; // as measured
    float lineEdgeAngle() const; // of its first line from left to right; of an arc from start to end
    bool isValid() const { return allValid(start, end) && !elements.empty(); }
    bool isEdgeAnArcElement() const;
    std::vector<int> edgeStyles() const; // each once

    bool containsElement(const Element &element) const;
    ElementPtr findElementContains(Point point) const;
    ElementPtr findElementAt(Point point) const; // also one that ends right beside it, as measured ones do
    ElementPtr findClosestElementTo(Point point) const;
    ElementPtr longestLineElement() const; // null when there is no line
    Point findInsideReferencePoint() const; // the reference point seen in the edge as in a mirror

    // Whether the other ends are those of this edge, in either order.
    bool compareStartAndEndPointsAreSame(Point otherStart, Point otherEnd) const;
    Point findConnectedPoint(const LineEdge &other) const; // the end that both share
    bool isLineEdgeOverlapped(const LineEdge &other) const;
    bool areLineEdgesIdenticalSplitBySeam(const LineEdge &other, const EdgeStyleSetEntity &styles) const;
    EdgeMeeting findElementsThatIntersectBetweenEdges(const LineEdge &other) const; // both have elements

    void swapStartEndPoints() { std::swap(start, end); }
    void reverse(); // not the elements themselves
    LineEdge clone() const; // with copies of the elements
    QString toString() const { return start.toString() + ',' + end.toString(); }

    ElementList elements;
    Point start, end;
    Point measurementStart, measurementEnd; // between which its length is told
    Point refDrawPoint; // beside the edge
};

} // namespace vardel
