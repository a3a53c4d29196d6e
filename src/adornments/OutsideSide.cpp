/*
 * Tells which side of a line is free or taken and moves the line there. A strip beside the line is
 * laid out for side 1 and then for side -1, and elements are tested against it; the first side
 * that suits wins. The variants differ in what may take a side: a whole list of elements, or only
 * those connected with a target. The inside of a shape is read from its polygon when there is one,
 * and the strips serve as the fallback.
 */
#include "adornments/OutsideSide.h"

#include "adornments/AdornmentRun.h"
#include "model/edges/EdgeAdornments.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

namespace {

using Region = std::array<Point, 4>;

// The strip beside a line, from a little off it to beyond everything, and a little short of its ends.
Region regionBeside(const Element &line, int side, const Rect &box)
{
    const float extent = std::max(box.width(), box.height());
    // At most a third is cut from each end, so at least a third of the line remains to give the
    // strip its direction.
    const float trim = std::min(kReferenceLineOffset, line.length() / 3); // short lines keep their direction
    const auto [near1, near2] = getOffsetLine(
        calculatePoint(line.start(), line.end(), trim), calculatePoint(line.end(), line.start(), trim),
        side * kReferenceLineOffset);
    // The order matters to findSideOfEdgeElementByLine: 0 and 3 are the near corners, 1 and 2 the
    // far ones.
    return {
        near1, getPerpendicularOffsetPoint(near1, near2, side * extent, near1),
        getPerpendicularOffsetPoint(near1, near2, side * extent, near2), near2};
}

bool touches(Point a, Point b, const Region &region)
{
    if (!allValid(a, b))
        return false;
    // Catches a line that lies wholly inside and so meets no border of the strip.
    for (Point point : {a, b, midPoint(a, b)})
        if (isPointInPolygon(region, point))
            return true;
    // Then the four borders, the last one leading back to the first corner. Ends that lie exactly
    // on a border, or corners that lie on the line, count as touching.
    for (size_t i = 0; i < region.size(); ++i) {
        const Point c = region[i], d = region[(i + 1) % region.size()];
        if (isPointOnLine(c, d, a) || isPointOnLine(c, d, b) || isPointOnLine(a, b, c)
            || isPointOnLine(a, b, d) || doLinesIntersect(a, b, c, d))
            return true;
    }
    return false;
}

bool touches(const ArcElement &arc, const Region &region)
{
    // An arc is judged by its two ends and its middle. Being live is asked here because arcs
    // inside a container arrive without passing through blocks().
    return isLive(arc)
        && (isPointInPolygon(region, arc.start()) || isPointInPolygon(region, arc.end())
            || isPointInPolygon(region, arc.mid()));
}

bool touches(const Element &element, const Region &region)
{
    if (element.type() == ElementType::Line)
        return touches(element.start(), element.end(), region);
    const ElementList *children = element.elements();
    if (!children)
        return false;
    // An ellipse without arcs is judged by its centre and eight points around it, 45 degrees
    // apart: k = 0 lies half the width from the centre, k = 2 half the height.
    if (const auto *ellipse = as<EllipseElement>(&element); ellipse && children->empty()) {
        bool isInside = isPointInPolygon(region, ellipse->origin());
        for (int k = 0; k < 8; ++k) {
            const double angle = k * kPi / 4;
            isInside = isInside
                || isPointInPolygon(
                           region,
                           ellipse->origin().moved(
                               float(std::cos(angle) * ellipse->width() / 2),
                               float(std::sin(angle) * ellipse->height() / 2)));
        }
        return isInside;
    }
    // An element with an empty list keeps this value and so counts as touching.
    bool verdict = true; // until a line or an arc says otherwise
    for (const ElementPtr &child : *children) {
        if (const auto *arc = as<ArcElement>(child))
            verdict = touches(*arc, region);
        else if (child->type() == ElementType::Line)
            verdict = touches(child->start(), child->end(), region);
        if (verdict)
            return true;
    }
    return verdict;
}

bool lieOnEachOther(const Element &a, const Element &b)
{
    const auto *line1 = as<LineElement>(&a), *line2 = as<LineElement>(&b);
    // A line that lies on the tested one, whichever is longer, stands on neither side and must not
    // block both.
    return line1 && line2 && (line1->containsLine(*line2) || line2->containsLine(*line1));
}

bool blocks(const Element &element, const Element &line, const Region &region)
{
    // The geometric test comes last, as it is the costliest.
    return &element != &line && isLive(element) && !lieOnEachOther(element, line) && touches(element, region);
}

} // namespace

int findOutsideOfEdgeLineElement(const Element &line, const ElementList &elements, const Rect &box)
{
    // With both sides free the answer is 1, as that side is tried first.
    for (int side : {1, -1}) {
        const Region region = regionBeside(line, side, box);
        if (std::none_of(elements.begin(), elements.end(), [&](const ElementPtr &element) {
                return blocks(*element, line, region);
            }))
            return side;
    }
    return 0;
}

Segment findSideOfEdgeElementByLine(
    const Element &target, const Element &line, const ElementChains &chains, float offset, const Rect &box,
    bool isOutside)
{
    const ElementList connected = chains.findContiguousElements(target);
    for (int side : {1, -1}) {
        const Region region = regionBeside(line, side, box);
        // The ends of the strip's middle axis, square to the line; a connected line must cross it
        // to take the side.
        const Point near = midPoint(region[0], region[3]), far = midPoint(region[1], region[2]);
        Rect reach = calculateRectangleByPoints(region);
        // A little wider than the strip, so that the quick box test does not drop an element that
        // touches its border but for rounding.
        reach.inflate(2 * kReasonableEqualityTolerance);
        const bool isTaken = std::any_of(connected.begin(), connected.end(), [&](const ElementPtr &element) {
            if (!reach.intersectRect(element->boundingBox()) || !blocks(*element, line, region))
                return false;
            if (element->type() != ElementType::Line)
                return true;
            // A line that enters the strip only near one of its ends, as a neighbour at a corner
            // may, does not cross the axis and is passed over.
            const Point crossing = findLineIntersection(element->start(), element->end(), near, far);
            return crossing.isValid() && element->containsPoint(crossing);
        });
        // For the outside a side must be free, for the inside it must be taken.
        if (isTaken != isOutside)
            return getOffsetLine(line.start(), line.end(), side * offset);
    }
    // Neither side suited: for the outside both are taken, for the inside both are free. The
    // negative side is then the answer, so a caller gets a line in either case.
    return getOffsetLine(line.start(), line.end(), -offset);
}

Segment findInsideOfEdgeElementByLine(
    const Adornments &adornments, const Element &element, const Element &line, const ElementChains &chains,
    float offset, const Rect &box)
{
    if (const PolygonPtr polygon = adornments.findPolygonContaining(element)) {
        const Segment inside = findInsideOffsetLine(line.start(), line.end(), *polygon, offset);
        // Without a polygon, or when it yields no valid line, the connected elements decide.
        if (allValid(inside.a, inside.b))
            return inside;
    }
    return findSideOfEdgeElementByLine(element, line, chains, offset, box, false);
}

Segment findOutsideOfEdgeElementByLineAndReferencePoint(Point start, Point end, Point refPoint, float offset)
{
    const Segment one = getOffsetLine(start, end, offset), other = getOffsetLine(start, end, -offset);
    if (!allValid(refPoint, one.a, one.b, other.a, other.b))
        return {};
    const auto away
        = [refPoint](const Segment &line) { return distance(refPoint, midPoint(line.a, line.b)); };
    // The copy nearer to the point wins. For a line from (0, 0) to (10, 0), offset 1 and the point
    // (5, 4), the copies lie at y = 1 and y = -1, at distances 3 and 5, so the first is taken. A
    // tie goes to the positive offset.
    return away(one) <= away(other) ? one : other;
}

} // namespace vardel
