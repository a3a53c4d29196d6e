#include "shapes/SeamEnds.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Fix.h"
#include "shapes/OutlineOrder.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

using namespace geometry;

namespace {

constexpr float kFarthest = kOneInch; // an end that lies farther from the outline was not meant to reach it

struct Meeting {
    ElementPtr element; // of the outline
    Point point;
    double distance = kFarthest;
};

// Where the seam's course, drawn out beyond the end, comes closest to it on the outline.
Meeting meetingNear(Point end, const Element &part, const ElementList &outline)
{
    LineElement course(part.start(), part.end());
    course.start().closeTo(end, kMeets) ? course.extendAtStartByDistance(kTwoInches)
                                        : course.extendAtEndByDistance(kTwoInches);
    Meeting nearest;
    for (const ElementPtr &element : outline)
        for (const Point point : course.getIntersections(*element, true))
            if (const double away = point.distance(end); away <= nearest.distance)
                nearest = {element, point, away};
    return nearest;
}

bool isOnAnotherSeam(Point end, const SeamLineElement &seam, const SeamLines &seams)
{
    return std::any_of(seams.begin(), seams.end(), [&](const SeamLinePtr &other) {
        return other.get() != &seam
            && isPointVeryCloseToLine(other->start(), other->end(), end, kOneQuarterInch);
    });
}

// False when the end lies on another seam.
bool bringEndToOutline(WorkShape &shape, SeamLineElement &seam, Point end)
{
    const ElementList &outline = shape.finishedOutline;
    const bool isAtCorner = std::any_of(outline.begin(), outline.end(), [end](const ElementPtr &element) {
        return end.closeTo(element->start(), kMeets) || end.closeTo(element->end(), kMeets);
    });
    if (isAtCorner)
        return true;

    const ElementList &parts = *seam.elements();
    const auto part = std::find_if(parts.begin(), parts.end(), [end](const ElementPtr &part) {
        return end.closeTo(part->start(), kMeets) || end.closeTo(part->end(), kMeets);
    });
    const bool isInside = shape.boundingPolygon.containsPoint(end);
    Meeting meeting;
    if (part != parts.end() && (*part)->type() == ElementType::Line)
        meeting = meetingNear(end, **part, outline);
    if (!meeting.element || meeting.distance > kMeets) {
        if (isInside && isOnAnotherSeam(end, seam, buildSeamList(shape.elements)))
            return false;
        if (!meeting.element)
            throw ShapeBuilderException(
                {.error
                 = isInside ? "ShapeBuilder_CheckForSeamUndershoot" : "ShapeBuilder_CheckForSeamOvershoot",
                 .detailedError = "IsSeamLineSplittingAShape: seamLine: " + seam.toString(),
                 .badElements = parts,
                 .locations = {end}});
    }
    end.closeTo((*part)->start(), kMeets) ? (*part)->setStart(meeting.point) : (*part)->setEnd(meeting.point);
    seam.finalizeGeometry();
    if (const ElementPtr rest = splitElementAtPoint(*meeting.element, meeting.point)) {
        shape.elements.push_back(rest);
        buildFinishedOutline(shape, Seams::Exclude);
    }
    if (meeting.distance > kReasonableEqualityTolerance)
        publishFix(
            {.title = isInside ? "Seamline Undershoot" : "Seamline Overshoot",
             .description = QString(isInside ? "Lengthened seam by: %1 cm" : "Shortened seam by: %1 cm")
                                .arg(meeting.distance),
             .reason = isInside ? AutoFixReason::UndershootingSeam : AutoFixReason::OvershootingSeam,
             .drawing = shape.context.drawing,
             .callingFunction = isInside ? "FixSeamOutlineUndershoot" : "FixSeamOutlineOvershoot",
             .distance = meeting.distance});
    return true;
}

} // namespace

bool bringSeamToOutline(WorkShape &shape, SeamLineElement &seam)
{
    const bool startsThere = bringEndToOutline(shape, seam, seam.start());
    const bool endsThere = bringEndToOutline(shape, seam, seam.end());
    seam.isAnIntersectingSeam = !startsThere || !endsThere;
    return !seam.isAnIntersectingSeam;
}

} // namespace vardel
