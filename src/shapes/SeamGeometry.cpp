/*
 * Finds where seams and lines touch or cross, and splits lines, arcs and whole seams at a point.
 * The queries change nothing. The splits shorten the given element in place and create a second
 * one for the rest, which splitElementsAtPoint adds to the list itself and the other two hand back
 * to the caller. A null result means that the point was too near an end or the element could not
 * be split.
 */
#include "shapes/SeamGeometry.h"

#include "model/outline/OutlineElements.h"
#include "shapes/Gaps.h"
#include "shapes/WorkShape.h"

namespace vardel {

using namespace geometry;

// The list is a copy but the seams in it are shared, so callers can add to or remove from the
// elements while they walk it.
SeamLines buildSeamList(const ElementList &elements)
{
    SeamLines seams;
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::SeamLine)
            seams.push_back(std::static_pointer_cast<SeamLineElement>(element));
    return seams;
}

static bool isStraight(const Element &element)
{
    return element.type() == ElementType::Line || element.type() == ElementType::SeamLine;
}

// Missing when the two do not cross between their ends.
static Point crossingOf(const Element &a, const Element &b, float tolerance)
{
    if (!isStraight(a) || !isStraight(b) || !lineIntersects(a.start(), a.end(), b.start(), b.end()))
        return {};
    bool isOnBoth = false;
    const Point crossing = findLineIntersection(a.start(), a.end(), b.start(), b.end(), &isOnBoth);
    return isOnBoth && isPointVeryCloseToLine(a.start(), a.end(), crossing, tolerance)
            && isPointVeryCloseToLine(b.start(), b.end(), crossing, tolerance)
        ? crossing
        : Point();
}

bool linesIntersectNearMidPoint(const Element &a, const Element &b, float tolerance)
{
    const Point crossing = crossingOf(a, b, tolerance);
    // The crossing has to lie in the middle half of both: on a line of length 40 that is from 10
    // to 30. A missing crossing is near neither.
    return crossing.closeTo(a.mid(), a.length() / 4) && crossing.closeTo(b.mid(), b.length() / 4);
}

ElementList matchLinesToSeam(const SeamLineElement &seam, const ElementList &lines)
{
    // It looks only at the ends of the second, so it is asked both ways: a line ending on the
    // middle of a part is found one way, a part ending on the middle of a line the other.
    const auto touches = [](const Element &a, const Element &b) {
        return a.shortestDistanceToPoint(b.start()) <= kBothMiss
            || a.shortestDistanceToPoint(b.end()) <= kBothMiss;
    };
    ElementList matched;
    for (const ElementPtr &part : *seam.elements())
        for (const ElementPtr &line : lines)
            if (!contains(matched, line)
                && (touches(*line, *part) || touches(*part, *line)
                    || crossingOf(*line, *part, kMeets).isValid()))
                matched.push_back(line);
    return matched;
}

Rect boxAround(const Element &element, float reach)
{
    const Rect &box = element.boundingBox();
    return {box.top - reach, box.left - reach, box.bottom + reach, box.right + reach};
}

ElementPtr splitElementAtPoint(Element &element, Point point, float nearest)
{
    if (!element.isLinear() || point.closeTo(element.start(), nearest)
        || point.closeTo(element.end(), nearest))
        return {};
    if (const auto *arc = as<ArcElement>(&element); arc && arc->isCircular())
        point = arc->getPointPerpendicularToPoint(point); // it stays round
    // The clone is taken before the end moves, or the rest would lose its old end.
    const ElementPtr rest = element.clone();
    element.setEnd(point);
    rest->setStart(point);
    element.finalizeGeometry();
    rest->finalizeGeometry();
    return rest;
}

bool justMisses(const Element &element, Point corner, const ElementList &elements)
{
    // Loose means that no other line or arc in the list ends there. A seam ending there does not
    // count.
    const auto isLoose = [&](Point end) {
        return std::none_of(elements.begin(), elements.end(), [&](const ElementPtr &other) {
            return other.get() != &element && other->isLinear() && other->isCloseToEndpoint(end);
        });
    };
    const auto isNear = [&](Point end) { return end.closeTo(corner, kWidestGap) && isLoose(end); };
    return element.isLinear() && (isNear(element.start()) || isNear(element.end()));
}

void splitElementsAtPoint(ElementList &elements, Point point, float tolerance)
{
    const auto carrier = std::find_if(elements.begin(), elements.end(), [&](const ElementPtr &element) {
        const auto *arc = as<ArcElement>(element);
        const bool isOn = arc ? arc->containsPoint(point)
                              : element->type() == ElementType::Line
                && isPointVeryCloseToLine(element->start(), element->end(), point, tolerance);
        return isOn && !element->isCloseToEndpoint(point) && !justMisses(*element, point, elements);
    });
    // Only the first line or arc found is split, and none if the point is already its corner or
    // just missed by its loose end.
    if (carrier == elements.end())
        return;
    const auto *line = as<LineElement>(*carrier);
    const Point corner = line ? line->project(point) : point; // it stays straight
    if (const ElementPtr rest = splitElementAtPoint(**carrier, corner))
        elements.push_back(rest);
}

SeamLinePtr splitSeamAtPoint(SeamLineElement &seam, Point point)
{
    if (seam.isCloseToEndpoint(point))
        return {};
    // The list is copied but the parts are not: the split below shortens the seam's own part. At a
    // joint between two parts nothing is split, and the walk stops at that joint.
    ElementList left = *seam.elements();
    const auto nearest = std::min_element(left.begin(), left.end(), [&](const auto &a, const auto &b) {
        return a->shortestDistanceToPoint(point) < b->shortestDistanceToPoint(point);
    });
    if (const ElementPtr rest = splitElementAtPoint(**nearest, point))
        left.push_back(rest);

    // From the start to the point; what is left then leads on to the end.
    ElementList passed;
    // Parts may be drawn in either direction and stored in any order, so each next one is found by
    // its ends. Removing it from what is left keeps the walk from turning back, and it stops early
    // where no part leads on.
    for (Point current = seam.start(); !current.closeTo(point, kMeets);) {
        const auto next = std::find_if(left.begin(), left.end(), [&](const ElementPtr &part) {
            return part->isCloseToEndpoint(current);
        });
        if (next == left.end())
            break;
        current = current.closeTo((*next)->start(), kMeets) ? (*next)->end() : (*next)->start();
        passed.push_back(*next);
        left.erase(next);
    }
    const auto rest = std::make_shared<SeamLineElement>(seam.edgeStyle);
    *rest->elements() = std::move(left);
    rest->finalizeGeometry();
    *seam.elements() = std::move(passed);
    seam.finalizeGeometry();
    return rest;
}

} // namespace vardel
