#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Circles.h"
#include "shapes/Enclosure.h"
#include "shapes/OutlineOrder.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuild.h"

namespace vardel {

static bool containsShape(const WorkShape &outer, const WorkShape &inner)
{
    return &outer != &inner
        && inner.boundingPolygon.boundingBox().containedBy(outer.boundingPolygon.boundingBox())
        && outer.boundingPolygon.containsNestedPolygon(inner.boundingPolygon);
}

// A closed outline inside another one is cut out of it. What lies in a cutout falls out with it.
void convertCounterTopCutOutsToDropIns(ShapeBuild &build)
{
    WorkShapes inner;
    for (const WorkShapePtr &shape : build.shapes) {
        WorkShapePtr container;
        for (const WorkShapePtr &other : build.shapes)
            if (containsShape(*other, *shape)
                && (!container || other->boundingPolygon.area() < container->boundingPolygon.area()))
                container = other;
        if (!container)
            continue;
        inner.push_back(shape);
        const bool isInCutout
            = std::any_of(build.shapes.begin(), build.shapes.end(), [&](const WorkShapePtr &other) {
                  return containsShape(*other, *container);
              });
        const auto dropIn = isInCutout ? nullptr : createDropInFromElementList(shape->finishedOutline);
        if (!dropIn)
            continue;
        dropIn->boundingPolygon = shape->boundingPolygon;
        container->nonOutlineElements.push_back(dropIn);
        for (const SeamLinePtr &seam : buildSeamList(shape->elements)) // that begin on the cutout
            if (seam->longLine() && !shape->boundingPolygon.containsPoint(seam->longLine()->mid()))
                container->addElement(seam);
    }
    removeAll(build.shapes, inner);
}

// The same arcs as a cutout, for a round hole that is not drilled.
static ElementPtr convertEllipseToDropIn(const Element &ellipse)
{
    ElementList outline;
    for (const ElementPtr &child : *ellipse.elements())
        if (child->type() != ElementType::Text)
            outline.push_back(child->clone());
    outline = buildOutlineThenOrderVerticesCW(outline, {});
    const auto dropIn = createDropInFromElementList(outline);
    if (dropIn) {
        dropIn->edgeStyle = ellipse.edgeStyle;
        dropIn->boundingPolygon = buildPolygonFromOutline(outline);
    }
    return dropIn;
}

void addTopLevelDropInsAndEllipsesToNonOutlineElements(ShapeBuild &build)
{
    ElementList cutouts;
    for (const ElementPtr &element : build.elements)
        if (isCutout(*element))
            cutouts.push_back(element);
    removeAll(build.elements, cutouts);
    for (const WorkShapePtr &shape : build.shapes)
        for (const ElementPtr &cutout : cutouts) {
            if (!elementIsEnclosedBy(*cutout, shape->boundingPolygon))
                continue;
            const bool isDrilled = hasStyle(*cutout, kDrillHole, build.context.styles);
            if (cutout->type() == ElementType::DropIn || isDrilled)
                shape->nonOutlineElements.push_back(cutout);
            else if (const ElementPtr dropIn = convertEllipseToDropIn(*cutout))
                shape->nonOutlineElements.push_back(dropIn);
        }
}

static bool isContainedBy(const WorkShape &shape, const Polygon &polygon, bool isOnOutlineEnough)
{
    const auto holds = [&](Point end) {
        return polygon.containsPoint(end) || (isOnOutlineEnough && polygon.pointCloseToOutline(end, kMeets));
    };
    const ElementList &elements = shape.elements;
    return !elements.empty() && !polygon.points().empty()
        && std::all_of(elements.begin(), elements.end(), [&](const ElementPtr &element) {
               return isOnOutlineEnough ? holds(element->start()) && holds(element->end())
                                        : elementIsEnclosedBy(*element, polygon);
           });
}

// Loose lines belong to the piece in which they lie, or to one of its cutouts and fall out with it. A seam
// there is to cut the piece, even if it just misses the outline.
static bool isTakenIn(const WorkShape &incomplete, const WorkShapes &shapes)
{
    const SeamLines seams = buildSeamList(incomplete.elements);
    for (const WorkShapePtr &shape : shapes) {
        for (const ElementPtr &element : shape->nonOutlineElements)
            if (isCutout(*element) && isContainedBy(incomplete, cutoutPolygon(*element), true))
                return true;
        if (seams.size() == 1 && incomplete.elements.size() == 1 && seams[0]->longLine()
            && shape->boundingPolygon.containsPoint(seams[0]->longLine()->mid())) {
            shape->addElement(seams[0]);
            return true;
        }
        if (isContainedBy(incomplete, shape->boundingPolygon, false)) {
            append(shape->nonOutlineElements, incomplete.elements);
            return true;
        }
    }
    return false;
}

void convertIncompleteShapesToNonOutlineElements(ShapeBuild &build)
{
    ElementList orphans;
    std::erase_if(build.incompleteShapes, [&](const WorkShapePtr &incomplete) {
        if (isTakenIn(*incomplete, build.shapes))
            return true;
        // On a page without any piece an open outline may still become one.
        if (!build.shapes.empty() || incomplete->elements.size() < 3)
            append(orphans, incomplete->elements);
        return false;
    });
    if (!build.options.ignoreErrors && !orphans.empty())
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_ExtraElementsFound",
             .detailedError
             = QString("ConvertIncompleteShapesToNonOutlineElements: found %1 orphan elements that "
                       "don't fit into any completed shapes as Non-Outline Elements")
                   .arg(orphans.size()),
             .status = ShapeBuildStatus::IncompleteShape,
             .elements = orphans,
             .locations = buildPointListForErrorMessages(orphans)});
}

void addNonOutlineElementsToShapes(ShapeBuild &build)
{
    ElementList loose;
    for (const ElementPtr &element : build.elements)
        if (!element->isLinear() && element->type() != ElementType::SeamLine)
            loose.push_back(element);
    removeAll(build.elements, loose);
    for (const WorkShapePtr &shape : build.shapes) {
        for (const ElementPtr &cutout : shape->nonOutlineElements)
            if (isCutout(*cutout) && !hasStyle(*cutout, kDrillHole, build.context.styles)) {
                const Polygon polygon = cutoutPolygon(*cutout);
                std::erase_if(
                    loose, [&](const ElementPtr &element) { return elementIsEnclosedBy(*element, polygon); });
            }
        for (const ElementPtr &element : loose)
            if (elementIsEnclosedBy(*element, shape->boundingPolygon))
                shape->nonOutlineElements.push_back(element);
    }
}

void importElementsFromIncompleteShapes(ShapeBuild &build, WorkShape &shape)
{
    for (const WorkShapePtr &incomplete : build.incompleteShapes) {
        std::erase_if(incomplete->elements, [&](const ElementPtr &element) {
            const bool isInside = elementIsEnclosedBy(*element, shape.boundingPolygon);
            if (isInside)
                shape.nonOutlineElements.push_back(element);
            return isInside;
        });
        incomplete->isDeleted = incomplete->elements.empty();
    }
    std::erase_if(
        build.incompleteShapes, [](const WorkShapePtr &incomplete) { return incomplete->isDeleted; });
}

} // namespace vardel
