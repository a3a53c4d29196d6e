#include "shapes/SeamEnds.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Gaps.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

using namespace geometry;

static bool touches(Point end, const Element &element)
{
    return end.closeTo(element.start(), kMeets) || end.closeTo(element.end(), kMeets);
}

// Where the seam's last part, drawn out beyond the end, meets a target nearest to it.
static Point meetingNear(Point end, const Element &part, const ElementList &targets)
{
    LineElement course(part.start(), part.end());
    end.closeTo(course.start(), kMeets) ? course.extendAtStartByDistance(kTwoInches)
                                        : course.extendAtEndByDistance(kTwoInches);
    Point nearest;
    double best = kOneInch + kMeets; // an inch is a common radius of corners
    for (const ElementPtr &target : targets)
        for (const Point point : course.getIntersections(*target, true))
            if (const double away = point.distance(end); away <= best) {
                best = away;
                nearest = point;
            }
    return nearest;
}

// The nearest corner within the tolerance; missing when there is none.
static Point cornerNear(Point point, const ElementList &elements, double tolerance)
{
    Point nearest;
    for (const ElementPtr &element : elements)
        for (const Point end : {element->start(), element->end()})
            if (const double away = end.distance(point); away <= tolerance) {
                tolerance = away;
                nearest = end;
            }
    return nearest;
}

static void moveEnd(SeamLineElement &seam, Element &part, Point end, Point to)
{
    end.closeTo(part.start(), kMeets) ? part.setStart(to) : part.setEnd(to);
    seam.finalizeGeometry();
}

static void bringEndTo(const ElementList &targets, Point end, SeamLineElement &seam, const WorkShape &shape)
{
    const ElementList &parts = *seam.elements();
    const auto part = std::find_if(parts.begin(), parts.end(), [end](const ElementPtr &part) {
        return part->type() == ElementType::Line && touches(end, *part);
    });
    // A seam that ends beside a corner of the outline leads to it.
    if (const Point corner = cornerNear(end, shape.finishedOutline, kMeets); corner.isValid()) {
        if (part != parts.end())
            moveEnd(seam, **part, end, corner);
        return;
    }
    const bool isThere = std::any_of(targets.begin(), targets.end(), [end](const ElementPtr &target) {
        return touches(end, *target) || target->shortestDistanceToPoint(end) <= kOneSixtyFourthInch;
    });
    if (isThere)
        return;
    Point meeting;
    if (part != parts.end()) {
        meeting = meetingNear(end, **part, targets);
        if (const Point corner = cornerNear(meeting, shape.finishedOutline, kMeets); corner.isValid())
            meeting = corner;
        // It may pass a corner just so.
        const double reach
            = meeting.isValid() ? std::min<double>(kWidestGap, meeting.distance(end)) : kWidestGap;
        if (const Point corner = cornerNear(end, targets, reach); corner.isValid())
            meeting = corner;
    }
    if (!meeting.isValid())
        throw ShapeBuilderException(
            {.error = shape.boundingPolygon.containsPoint(end) ? "ShapeBuilder_CheckForSeamUndershoot"
                                                               : "ShapeBuilder_CheckForSeamOvershoot",
             .detailedError = "IsSeamLineSplittingAShape: seamLine: " + seam.toString(),
             .badElements = parts,
             .locations = {end}});
    const Point other = (*part)->getOppositePoint(end);
    const bool isLonger = other.distance(meeting) > other.distance(end);
    const double moved = meeting.distance(end);
    moveEnd(seam, **part, end, meeting);
    publishFix(
        {.title = isLonger ? "Seamline Undershoot" : "Seamline Overshoot",
         .description
         = QString(isLonger ? "Lengthened seam by: %1 cm" : "Shortened seam by: %1 cm").arg(moved),
         .reason = isLonger ? AutoFixReason::UndershootingSeam : AutoFixReason::OvershootingSeam,
         .drawing = shape.context.drawing,
         .callingFunction = isLonger ? "FixSeamOutlineUndershoot" : "FixSeamOutlineOvershoot",
         .distance = moved});
}

void bringSeamEndsTo(const ElementList &targets, SeamLineElement &seam, const WorkShape &shape)
{
    bringEndTo(targets, seam.start(), seam, shape);
    bringEndTo(targets, seam.end(), seam, shape);
}

} // namespace vardel
