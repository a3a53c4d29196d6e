#pragma once

#include "adornments/Adornments.h"
#include "model/elements/SeamLineElement.h"

#include <array>

namespace vardel {

enum class SeamLineMode { StraightToEdge, StraightToPoint, EuropeanLeft, EuropeanRight };

constexpr bool isEuropean(SeamLineMode mode)
{
    return mode == SeamLineMode::EuropeanLeft || mode == SeamLineMode::EuropeanRight;
}

struct SeamStyle {
    SeamLineMode mode = SeamLineMode::StraightToEdge;
    float length = 0, radius = 0; // of a European seam: of the line before its corner, and of the corner
    int edgeStyle = 0;
};

// Where a seam begins, with the edges that it may leave at a right angle: at a corner there are two.
class SeamStart
{
public:
    SeamStart(ElementPtr element, Point point, const LineEdges &edges, int seamStyle);

    Point point() const { return _point; }
    bool canRunTo(const LineElement &target) const; // false: it would run beside it
    LineEdgePtr edgeAlong(Point start, Point end) const; // the one that runs most like it; may be null

private:
    ElementPtr _element;
    Point _point;
    std::array<LineEdgePtr, 2> _edges;
    bool _isAtBow = false; // a bow can be left toward any side
};

struct SeamCourse {
    std::shared_ptr<SeamLineElement> seam; // null: there is none
    ElementPtr target; // on which it ends; may be a copy with the identity of the page's element
    Point end;
};

std::shared_ptr<SeamLineElement> makeStraightSeam(Point start, Point end, int edgeStyle);

// Across the piece to a line, or to what else lies on the edge of that line.
SeamCourse findSeamCourse(
    const SeamStart &from, const ElementPtr &target, const LineEdgePtr &targetEdge, const SeamStyle &style);

} // namespace vardel
