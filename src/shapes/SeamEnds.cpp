#include "shapes/SeamEnds.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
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
    double best = kOneInch;
    for (const ElementPtr &target : targets)
        for (const Point point : course.getIntersections(*target, true))
            if (const double away = point.distance(end); away <= best) {
                best = away;
                nearest = point;
            }
    return nearest;
}

static void bringEndTo(const ElementList &targets, Point end, SeamLineElement &seam, const WorkShape &shape)
{
    const bool isThere = std::any_of(targets.begin(), targets.end(), [end](const ElementPtr &target) {
        return touches(end, *target) || target->shortestDistanceToPoint(end) <= kOneSixtyFourthInch;
    });
    if (isThere)
        return;
    const ElementList &parts = *seam.elements();
    const auto part = std::find_if(
        parts.begin(), parts.end(), [end](const ElementPtr &part) { return touches(end, *part); });
    Point meeting;
    if (part != parts.end() && (*part)->type() == ElementType::Line)
        meeting = meetingNear(end, **part, targets);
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
    end.closeTo((*part)->start(), kMeets) ? (*part)->setStart(meeting) : (*part)->setEnd(meeting);
    seam.finalizeGeometry();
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
