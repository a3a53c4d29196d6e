/*
 * Places the labels that edges get for their styles, on the drawing, on paper and for a shape on a
 * slab. The three ways in gather a LabelInput and hand it to placeLabels, which has an
 * EdgeLabeller label closed shapes as a whole and then goes edge by edge through the shapes that
 * are left. Labels go into the returned list and into their shape alike, so callers may use
 * either. The search for a text beside an element stands apart and reads notes that are already on
 * the page.
 */
#include "adornments/EdgeStyleLabels.h"

#include "adornments/AdornmentRun.h"
#include "adornments/EdgeLabeller.h"
#include "adornments/ShapeEdgeLines.h"
#include "adornments/ToldEdges.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

using Shapes = std::vector<std::shared_ptr<ShapeAdornments>>;

// Those of closed shapes, then those of the other edges. Shapes get theirs.
static EdgeStyleLabels placeLabels(
    const LabelInput &input, const Shapes &shapes, const PolygonEdges &polygons,
    const PolygonEdges &openOutlines = {}, bool isOnPaper = false)
{
    EdgeStyleLabels all;
    if (!input.measureText)
        return all;
    // Asked before each shape and each loose edge; the exception leaves the whole placing at once.
    const auto checkStop = [&input] {
        if (input.stop.stop_requested())
            throw AdornmentsStopped();
    };
    const PolygonEdges none;
    // With closed polygons the labeller works on these. Without them the open outlines take their
    // place, except on paper, where they are handed over separately and each shape is labelled
    // edge by edge.
    const bool areOpen = polygons.empty(), isOpenOnPaper = areOpen && isOnPaper;
    EdgeLabeller labeller(
        input, shapes,
        isOpenOnPaper ? none
            : areOpen ? openOutlines
                      : polygons,
        isOpenOnPaper ? openOutlines : none);
    const auto keep = [&all](const EdgeStyleLabels &labels, ShapeAdornments &shape) {
        all.insert(all.end(), labels.begin(), labels.end());
        shape.edgeStyleLabels.insert(shape.edgeStyleLabels.end(), labels.begin(), labels.end());
    };
    Shapes left;
    for (const auto &shape : shapes) {
        checkStop();
        const LineEdges &edges = shape->lineEdges;
        // These have no outline to label as a whole: open shapes, and those whose first edge
        // belongs to an ellipse.
        if (!shape->polygon || isOpenOnPaper
            || (!edges.empty() && input.ellipses.contains(edges[0]->elements[0]->uuid))) {
            left.push_back(shape);
            continue;
        }
        const EdgeStyleLabels labels = labeller.labelsOfShape(*shape);
        for (const EdgeStyleLabelPtr &label : labels)
            label->isBacksplashShape = shape->isBacksplashShape;
        keep(labels, *shape);
        // A closed shape that got no label has another chance with its single edges.
        if (labels.empty())
            left.push_back(shape);
    }
    // Keyed by the address of an edge, so lookups work only while shapes and outlines share the
    // same edge objects. An edge in both lists gets its open outline, which is inserted later.
    QHash<const LineEdge *, PolygonPtr> polygonOf;
    for (const PolygonEdges *outlines : {&polygons, &openOutlines})
        for (const auto &[polygon, edges] : *outlines)
            for (const LineEdgePtr &edge : edges)
                polygonOf.insert(edge.get(), polygon);
    // Arcs of one ellipse share a label per style: four arcs in one style get one, two styles
    // among them get two. Elements outside an ellipse have a null id, which is never entered, so
    // they do not block each other.
    QSet<std::pair<QUuid, int>> namedEllipses;
    for (const auto &shape : left)
        for (const auto &edge : shape->toldEdges) { // closed outlines know them as they were drawn
            checkStop();
            const Element &first = *edge->elements[0];
            const std::pair<QUuid, int> ofEllipse(input.ellipses.value(first.uuid), first.edgeStyle);
            if (namedEllipses.contains(ofEllipse))
                continue;
            const bool isKnown = areOpen || edge->kind == ToldEdge::Bowed; // else what is near it decides
            // The inner lookup is the fallback, the polygon of the shape's first edge; a null key
            // always ends there. A shape with told edges must therefore have a line edge as well.
            const EdgeStyleLabels labels = labeller.labelsOfLooseEdge(
                *edge,
                polygonOf.value(isKnown ? edge.get() : nullptr, polygonOf.value(shape->lineEdges[0].get())));
            if (!labels.empty() && !ofEllipse.first.isNull())
                namedEllipses.insert(ofEllipse);
            keep(labels, *shape);
        }
    return all;
}

static LabelInput inputOf(const AdornmentContext &context, const ElementList &elements, const LabelLook &look)
{
    // The values are matched by position, so their order has to follow that of LabelInput.
    const ElementList &page = context.drawing.elements;
    return {context.styles, context.measureText,       context.isEdgeStyleShowing,   context.stop, look, page,
            elements,       findAllTextElements(page), context.drawing.boundingBox()};
}

void findEdgeStyleLabels(AdornmentRun &run)
{
    // The returned list is dropped here, as the labels reach the result through the shapes it
    // points to.
    const Adornments &result = run.result;
    placeLabels(
        inputOf(run.context, run.elements, {}), result.shapeAdornments, result.polygons, result.openOutlines);
}

EdgeStyleLabels edgeStyleLabelsOf(
    const AdornmentContext &context, const Adornments &adornments, const LabelLook &look)
{
    LabelInput input = inputOf(context, flattenElements(context.drawing.elements), look);
    const auto hasName = [&context](const ElementPtr &element) {
        const EdgeStyle *style = context.styles.getEdgeStyle(element->edgeStyle);
        return style && !style->is(kReference);
    };
    if (std::ranges::none_of(input.elements, hasName)) // such as the plan of another program
        return {};
    input.ellipses = ellipsesOfArcs(context.drawing.elements);
    Shapes shapes;
    // Copying keeps the paper labels out of the adornments passed in. The copies still point to
    // the same edges, which the lookup by address needs.
    for (const auto &shape : adornments.shapeAdornments)
        shapes.push_back(std::make_shared<ShapeAdornments>(*shape)); // which gets labels of its own
    return placeLabels(input, shapes, adornments.polygons, adornments.openOutlines, true);
}

EdgeStyleLabels edgeStyleLabelsOf(
    const SlabShapeElement &shape, const EdgeStyleSetEntity &styles, const MeasureText &measureText,
    const LabelLook &look)
{
    const auto adorned = std::make_shared<ShapeAdornments>(edgeLinesOfLayoutShape(shape, styles));
    if (!adorned->polygon)
        return {}; // a damaged piece, whose outline is open
    // Comes before placeLabels, which walks the told edges of shapes that got no label as a whole.
    tellEdges({adorned});
    const LabelInput input{styles,       measureText,         {},   {}, look, {}, shape.unfinishedOutline,
                           shape.labels, shape.boundingBox(), false};
    return placeLabels(input, {adorned}, {{adorned->polygon, adorned->lineEdges}});
}

ElementPtr findClosestTextLabelToElement(
    const ElementList &page, const Element &element, float offset, const QString &text)
{
    if (!allValid(element.start(), element.end()))
        return {};
    const auto matches = [&](const ElementPtr &candidate) {
        const auto *note = as<TextElement>(candidate);
        if (!note || note->isDeleted || note->text.compare(text, Qt::CaseInsensitive) != 0)
            return false;
        const Points corners = note->boundingBoxCornerPoints();
        // One corner of the text's box within the offset is enough. Of several such notes the
        // first in page order is returned, without comparing their distances.
        return std::any_of(corners.begin(), corners.end(), [&](Point corner) {
            return distanceToLine(corner, element.start(), element.end()) <= offset;
        });
    };
    for (const ElementPtr &candidate : page) {
        if (!isLive(*candidate))
            continue;
        if (candidate->type() == ElementType::SeamLine) {
            const ElementList &children = *candidate->elements();
            // Searched from the back, so the last matching child of a seam line wins.
            const auto last = std::find_if(children.rbegin(), children.rend(), matches);
            if (last != children.rend())
                return *last;
        } else if (matches(candidate)) {
            return candidate;
        }
    }
    return {};
}

} // namespace vardel
