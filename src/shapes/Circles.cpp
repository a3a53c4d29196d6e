/*
 * Arcs that form a full circle are replaced by one ellipse element, from a single arc, from a
 * chain of them or from pairs that close each other. Each way starts with circleLike(), fills in
 * the outline arcs, sets the styles and ends with finalizeGeometry(). Circles small enough for a
 * drill get the drill hole style on the way. Further functions turn lines into drop-ins and back
 * into shapes, and test shapes for being round.
 */
#include "shapes/Circles.h"

#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Enclosure.h"
#include "shapes/OutlineOrder.h"
#include "shapes/ShapeBuilder.h"
#include "shapes/SlabHelpers.h"
#include "shapes/Tolerances.h"

namespace vardel {

using namespace geometry;

// Takes centre, radius and style from the arc. The circle's own arcs are left to the caller, who
// has to add them before addEllipseProperties().
static std::shared_ptr<EllipseElement> circleLike(const ArcElement &arc)
{
    auto circle = std::make_shared<EllipseElement>(arc.origin(), arc.radius());
    circle->edgeStyle = arc.edgeStyle;
    return circle;
}

void addEllipseProperties(EllipseElement &ellipse, const ArcElement &arc, const BuildContext &context)
{
    const EdgeStyleSetEntity &styles = context.styles;
    // A circle without arcs is left as it is, so the arcs must be in place before the call.
    // Reference geometry keeps its style and never becomes a hole.
    if (ellipse.elements()->empty() || styles.is(ellipse.edgeStyle, kReference)
        || styles.is(arc.edgeStyle, kReference))
        return;
    ellipse.setRadius(arc.radius());
    // A radius equal to the limit still counts as a drill hole; a larger circle gets the radius
    // and keeps its edge style.
    if (arc.radius() > kLargestDrill)
        return;
    ellipse.setEdgeStyle(styles.getDrillHoleStyle().styleId);
    publishFix(
        {.title = "Mark small hole as Drill Hole",
         .description = "drill hole: " + ellipse.toString(),
         .reason = AutoFixReason::ConvertEllipseToDrillHole,
         .drawing = context.drawing,
         .callingFunction = "AddEllipseProperties"},
        {&ellipse});
}

std::shared_ptr<EllipseElement> circleOfSingleArc(const ArcElement &arc, const BuildContext &context)
{
    if (hasStyle(arc, kUnfinished, context.styles))
        return {};
    const auto circle = circleLike(arc);
    circle->createArcElements();
    addEllipseProperties(*circle, arc, context);
    circle->finalizeGeometry();
    return circle;
}

std::shared_ptr<EllipseElement> buildOrderedEllipseFromShape(WorkShape &shape)
{
    // One or two arcs are not handled here and give null, as do shapes with any other element.
    if (!shapeComprisingOnlyArcs(shape.elements) || shape.elements.size() < 3)
        return {};
    try {
        buildFinishedOutline(shape);
    } catch (const ShapeBuilderException &) {
        return {}; // an open chain
    }
    const auto &arc = *as<ArcElement>(shape.elements.front());
    const auto isOnCircle = [&arc](Point point) {
        return std::abs(point.distance(arc.origin()) - arc.radius()) <= kReasonableEqualityTolerance;
    };
    // Every arc is measured against the centre and radius of the first. The middle is tested as
    // well, because an arc may have its ends on the circle and still bulge differently.
    for (const ElementPtr &each : shape.elements)
        if (!isOnCircle(each->start()) || !isOnCircle(each->mid()))
            return {}; // an oval
    const auto circle = circleLike(arc);
    *circle->elements() = shape.elements;
    addEllipseProperties(*circle, arc, shape.context);
    circle->finalizeGeometry();
    return circle;
}

void convertArcsIntoSinkClips(ElementList &elements, ElementList arcs, const BuildContext &context)
{
    // All arcs leave the elements first, and those without a partner are put back below. The list
    // of arcs is a copy, so the loop can use it up.
    removeAll(elements, arcs);
    while (!arcs.empty()) {
        const ElementPtr arc = arcs.front();
        arcs.erase(arcs.begin());
        const auto other = std::find_if(arcs.begin(), arcs.end(), [&](const ElementPtr &candidate) {
            return arcsShareBothVertices(*arc, *candidate, kMeets);
        });
        if (other == arcs.end()) {
            elements.push_back(arc);
            continue;
        }
        // Of three arcs where the first and third share both ends, these two become one clip, with
        // centre and radius of the first, and the second returns to the elements unchanged.
        const auto clip = circleLike(*as<ArcElement>(arc));
        *clip->elements() = {arc, *other};
        clip->setEdgeStyle(context.styles.getDrillHoleStyle().styleId);
        clip->finalizeGeometry();
        elements.push_back(clip);
        arcs.erase(other);
    }
}

std::shared_ptr<DropInElement> createDropInFromElementList(const ElementList &elements)
{
    auto dropIn = std::make_shared<DropInElement>();
    // Only straight elements and texts are taken over; if there are none, the answer is null.
    for (const ElementPtr &element : elements)
        if (element->isLinear() || element->type() == ElementType::Text)
            dropIn->elements()->push_back(element);
    if (dropIn->elements()->empty())
        return {};
    dropIn->finalizeDropInCreation();
    return dropIn;
}

WorkShapePtr createWorkShapeFromDropIn(const DropInElement &dropIn, const BuildContext &context)
{
    if (dropIn.elements()->empty())
        return {};
    const auto shape = std::make_shared<WorkShape>(context);
    for (const ElementPtr &element : *dropIn.elements())
        if (element->isLinear() && !element->isDeleted)
            shape->elements.push_back(element);
    // An outline that cannot be built throws, and unlike in buildOrderedEllipseFromShape() the
    // exception goes on to the caller.
    buildFinishedOutline(*shape);
    return shape;
}

bool shapeIsACircle(const WorkShape &shape, float tolerance)
{
    const Rect &box = shape.boundingPolygon.boundingBox();
    // Compares only the extents of the box, not each arc with a common centre. Shapes without
    // elements or polygon points are ruled out first, so their box is not compared.
    return !shape.isDeleted && !shape.elements.empty() && !shape.boundingPolygon.points().empty()
        && shapeComprisingOnlyArcs(shape.finishedOutline)
        && isBigEqual(
            geometry::roundToEven(box.height(), 3), geometry::roundToEven(box.width(), 3), tolerance);
}

bool containsAtLeastOneBisectableElement(const ElementList &elements)
{
    return std::any_of(
        elements.begin(), elements.end(), [](const auto &element) { return isCutout(*element); });
}

} // namespace vardel
