#include "shapes/Enclosure.h"

#include "model/elements/ElementType.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Fix.h"

namespace vardel {

static Point middleOfEllipse(const Element &ellipse)
{
    const auto polygon
        = createPolygonFromClockwiseOutline(buildEllipseAndOrderArcElementsCCW(*ellipse.elements()));
    return polygon ? polygon->centroid() : Point();
}

bool elementIsEnclosedBy(const Element &element, const Polygon &polygon)
{
    const Point start = element.start(), end = element.end();
    const auto holdsMiddle = [&] {
        if (element.boundingBox().isEmpty())
            const_cast<Element &>(element).finalizeGeometry();
        return polygon.containsPoint(element.boundingBox().center());
    };
    switch (element.type()) {
    case ElementType::AnnotationAngleMeasurement:
    case ElementType::AnnotationLineMeasurement:
        return polygon.pointOnOutlineOrContained(start) && polygon.pointOnOutlineOrContained(end);
    case ElementType::Line:
    case ElementType::Arc: {
        // It may begin on the outline, but not lead from there to there.
        const bool startsOnIt = polygon.pointOnOutline(start), endsOnIt = polygon.pointOnOutline(end);
        return !(startsOnIt && endsOnIt) && (startsOnIt || polygon.containsPoint(start))
            && (endsOnIt || polygon.containsPoint(end));
    }
    case ElementType::Ellipse:
        return polygon.containsPoint(middleOfEllipse(element));
    case ElementType::SeamLine:
        return holdsMiddle() || (polygon.containsPoint(start) && polygon.containsPoint(end));
    case ElementType::DropIn:
    case ElementType::Text:
        return holdsMiddle();
    default:
        publishFix(
            {.title = "Found unsupported element type",
             .description = QString("unsupported element: %1").arg(nameOf(element.type())),
             .reason = AutoFixReason::UnsupportedElementTestedForIsEnclosed,
             .callingFunction = "ElementIsEnclosedBy"});
        return false;
    }
}

} // namespace vardel
