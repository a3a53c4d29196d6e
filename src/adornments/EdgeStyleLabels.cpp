#include "adornments/EdgeStyleLabels.h"

#include "adornments/AdornmentRun.h"
#include "adornments/EdgeLabeller.h"
#include "adornments/EdgePolygons.h"
#include "adornments/ShapeEdgeLines.h"
#include "adornments/SmoothCurves.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

// Those of the shapes, then those of the other edges. Shapes get theirs.
static EdgeStyleLabels placeLabels(
    const LabelInput &input, const LineEdges &edges,
    const std::vector<std::shared_ptr<ShapeAdornments>> &shapes, const PolygonEdges &polygons)
{
    EdgeStyleLabels all;
    if (!input.measureText)
        return all;
    const auto checkStop = [&input] {
        if (input.stop.stop_requested())
            throw AdornmentsStopped();
    };
    const PolygonEdges none;
    EdgeLabeller labeller(input, shapes.empty() ? none : polygons, shapes.empty() ? polygons : none);
    QSet<const LineEdge *> labelled;
    const auto keep = [&all](const EdgeStyleLabels &labels, ShapeAdornments *shape) {
        all.insert(all.end(), labels.begin(), labels.end());
        if (shape)
            shape->edgeStyleLabels.insert(shape->edgeStyleLabels.end(), labels.begin(), labels.end());
    };
    for (const auto &shape : shapes) {
        checkStop();
        if (!shape->polygon)
            continue;
        const EdgeStyleLabels labels = labeller.labelsOfShape(*shape);
        for (const EdgeStyleLabelPtr &label : labels)
            label->isBacksplashShape = shape->isBacksplashShape;
        keep(labels, shape.get());
        if (!labels.empty())
            for (const LineEdgePtr &edge : shape->lineEdges)
                labelled.insert(edge.get());
    }
    QHash<const LineEdge *, PolygonPtr> polygonOf;
    for (const auto &[polygon, list] : polygons)
        for (const LineEdgePtr &edge : list)
            polygonOf.insert(edge.get(), polygon);
    QHash<const LineEdge *, ShapeAdornments *> shapeOf;
    for (const auto &shape : shapes)
        for (const LineEdgePtr &edge : shape->lineEdges)
            shapeOf.insert(edge.get(), shape.get());
    LineEdges left;
    std::ranges::copy_if(edges, std::back_inserter(left), [&labelled](const LineEdgePtr &edge) {
        return !labelled.contains(edge.get()) && !edge->elements.empty();
    });
    QSet<std::pair<QUuid, int>> namedEllipses;
    for (const LineEdges &group : groupSmoothCurves(left)) {
        checkStop();
        const LineEdgePtr &edge = group[0];
        const Element &first = *edge->elements[0];
        const std::pair<QUuid, int> ofEllipse(input.ellipses.value(first.uuid), first.edgeStyle);
        if (namedEllipses.contains(ofEllipse))
            continue;
        const EdgeStyleLabels labels
            = labeller.labelsOfLooseEdge(*joinSmoothCurve(group), polygonOf.value(edge.get()));
        if (!labels.empty() && !ofEllipse.first.isNull())
            namedEllipses.insert(ofEllipse);
        keep(labels, shapeOf.value(edge.get()));
    }
    return all;
}

static LabelInput inputOf(const AdornmentContext &context, const ElementList &elements, const LabelLook &look)
{
    const ElementList &page = context.drawing.elements;
    return {context.styles, context.measureText,       context.isEdgeStyleShowing,   context.stop, look, page,
            elements,       findAllTextElements(page), context.drawing.boundingBox()};
}

void findEdgeStyleLabels(AdornmentRun &run)
{
    const AdornmentContext &context = run.context;
    Adornments &result = run.result;
    placeLabels(
        inputOf(context, run.elements, {}), result.edges, result.shapeAdornments,
        result.polygons.empty() ? findPolygonsByLineEdges(result.edges) : result.polygons);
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
    if (adornments.polygons.empty()) { // nothing is closed: what hangs together counts
        LineEdges copies; // their reference points move
        for (const LineEdgePtr &edge : adornments.edges)
            copies.push_back(std::make_shared<LineEdge>(*edge));
        return placeLabels(input, copies, {}, findPolygonsByLineEdges(copies));
    }
    std::vector<std::shared_ptr<ShapeAdornments>> shapes;
    for (const auto &shape : adornments.shapeAdornments)
        if (shape->lineEdges.empty() || !input.ellipses.contains(shape->lineEdges[0]->elements[0]->uuid))
            shapes.push_back(std::make_shared<ShapeAdornments>(*shape)); // which gets labels of its own
    return placeLabels(input, adornments.edges, shapes, adornments.polygons);
}

EdgeStyleLabels edgeStyleLabelsOf(
    const SlabShapeElement &shape, const EdgeStyleSetEntity &styles, const MeasureText &measureText,
    const LabelLook &look)
{
    const auto adorned = std::make_shared<ShapeAdornments>(edgeLinesOfLayoutShape(shape, styles));
    if (!adorned->polygon)
        return {}; // a damaged piece, whose outline is open
    const LineEdges edges = adorned->lineEdges;
    const LabelInput input{styles,       measureText,         {},   {}, look, {}, shape.unfinishedOutline,
                           shape.labels, shape.boundingBox(), false};
    return placeLabels(input, edges, {adorned}, {{adorned->polygon, edges}});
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
        return std::any_of(corners.begin(), corners.end(), [&](Point corner) {
            return distanceToLine(corner, element.start(), element.end()) <= offset;
        });
    };
    for (const ElementPtr &candidate : page) {
        if (!isLive(*candidate))
            continue;
        if (candidate->type() == ElementType::SeamLine) {
            const ElementList &children = *candidate->elements();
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
