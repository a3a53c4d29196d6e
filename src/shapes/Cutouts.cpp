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

static WorkShapes sortedBySize(WorkShapes shapes)
{
    std::stable_sort(shapes.begin(), shapes.end(), [](const auto &a, const auto &b) {
        return a->boundingPolygon.area() < b->boundingPolygon.area();
    });
    return shapes;
}

// Whether it is deeper than any sink or cooktop: there is floor in it, and other pieces may stand there.
static bool isRoom(const WorkShape &opening)
{
    constexpr double kDeepestSink = 55.88;
    const auto corners = opening.boundingPolygon.minimumBoundingBoxCorners();
    return std::min(corners[0].distance(corners[1]), corners[1].distance(corners[2])) > kDeepestSink;
}

static void cutOut(const WorkShape &opening, WorkShape &shape)
{
    const auto dropIn = createDropInFromElementList(opening.finishedOutline);
    if (!dropIn)
        return;
    dropIn->boundingPolygon = opening.boundingPolygon;
    shape.nonOutlineElements.push_back(dropIn);
    for (const SeamLinePtr &seam : buildSeamList(opening.elements)) // that begin on the opening
        if (seam->longLine() && !opening.boundingPolygon.containsPoint(seam->longLine()->mid()))
            shape.addElement(seam);
}

// A closed outline inside a piece is cut out of it. One inside such an opening is a piece again where there
// is room for it; what lies in a sink falls out with it.
void convertCounterTopCutOutsToDropIns(ShapeBuild &build)
{
    const WorkShapes shapes = sortedBySize(build.shapes);
    WorkShapes openings, details;
    for (size_t i = shapes.size(); i-- > 0;) {
        const auto around = std::find_if(shapes.begin() + int(i) + 1, shapes.end(), [&](const auto &other) {
            return containsShape(*other, *shapes[i]);
        });
        if (around == shapes.end())
            continue;
        if (contains(details, *around) || (contains(openings, *around) && !isRoom(**around))) {
            details.push_back(shapes[i]);
        } else if (!contains(openings, *around)) {
            openings.push_back(shapes[i]);
            cutOut(*shapes[i], **around);
        }
    }
    removeAll(build.shapes, openings);
    removeAll(build.shapes, details);
}

// Whether it lies on a piece that stands in an opening of the shape.
static bool isOnInnerPiece(const Element &element, const WorkShape &shape, const WorkShapes &shapes)
{
    return std::any_of(shapes.begin(), shapes.end(), [&](const WorkShapePtr &other) {
        return elementIsEnclosedBy(element, other->boundingPolygon) && containsShape(shape, *other);
    });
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
            if (!elementIsEnclosedBy(*cutout, shape->boundingPolygon)
                || isOnInnerPiece(*cutout, *shape, build.shapes))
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
    const WorkShapes shapes = sortedBySize(build.shapes); // inner ones first
    std::erase_if(build.incompleteShapes, [&](const WorkShapePtr &incomplete) {
        if (isTakenIn(*incomplete, shapes))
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
    for (const WorkShapePtr &shape : sortedBySize(build.shapes)) { // inner ones first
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
