/*
 * Judges where an element lies by a few telling points rather than by its whole course.
 * elementIsEnclosedBy picks these points by element type, while reachesInto and leadsAcross look
 * through the sides of a whole list. cutoutPolygon turns a cutout into a polygon, which also gives
 * elementIsEnclosedBy the centre of an ellipse. The tolerances let an end that lies near the
 * outline count as lying on it.
 */
#include "shapes/Enclosure.h"

#include "model/elements/DropInElement.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Fix.h"
#include "shapes/Gaps.h"
#include "shapes/Vertices.h"

namespace vardel {

Polygon cutoutPolygon(const Element &cutout)
{
    if (const auto *dropIn = as<DropInElement>(&cutout); dropIn && dropIn->boundingPolygon)
        return *dropIn->boundingPolygon;
    const ElementList &elements = *cutout.elements();
    // Arcs alone are put in order first. An outline that yields no polygon comes back as an empty
    // one.
    const auto polygon = createPolygonFromClockwiseOutline(
        shapeComprisingOnlyArcs(elements) ? buildEllipseAndOrderArcElementsCCW(elements) : elements);
    return polygon.value_or(Polygon());
}

bool elementIsEnclosedBy(const Element &element, const Polygon &polygon)
{
    const Point start = element.start(), end = element.end();
    const auto holdsMiddle = [&] {
        // An empty box has no useful centre, so the geometry is worked out first; this changes the
        // element in spite of its const.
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
        // It may begin on the outline or run along it, but not lead across from there to there.
        const bool startsOnIt = polygon.pointCloseToOutline(start, kMeets);
        const bool endsOnIt = polygon.pointCloseToOutline(end, kMeets);
        if (startsOnIt && endsOnIt)
            return polygon.pointCloseToOutline(element.mid(), kMeets);
        return (startsOnIt || polygon.containsPoint(start)) && (endsOnIt || polygon.containsPoint(end));
    }
    case ElementType::Ellipse:
        return polygon.containsPoint(cutoutPolygon(element).centroid());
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
             .callingFunction = "ElementIsEnclosedBy"},
            {&element});
        return false;
    }
}

bool reachesInto(const ElementList &outline, const Polygon &polygon)
{
    const auto isDeep = [&](Point point) {
        return polygon.containsPoint(point) && !polygon.pointCloseToOutline(point, kBothMiss);
    };
    // Ends are not tested: round a closed outline, the end of one side is the start of the next.
    return std::any_of(outline.begin(), outline.end(), [&](const ElementPtr &side) {
        return isDeep(side->start()) || isDeep(side->mid());
    });
}

bool leadsAcross(const ElementList &lines, const Polygon &polygon)
{
    // Ends that VertexSet takes for one place count once, so two lines that reach the outline at
    // the same corner do not part the polygon.
    VertexSet places;
    for (const ElementPtr &line : lines)
        if (line->isLinear() && !polygon.pointCloseToOutline(line->mid(), kMeets))
            for (const Point end : {line->start(), line->end()})
                if (polygon.pointCloseToOutline(end, kNearlyMeets))
                    places.add(Vertex(end));
    return places.size() > 1;
}

} // namespace vardel
