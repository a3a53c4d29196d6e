/*
 * Turns a page's elements into edge lines and stores them in the run's result. Shapes come first,
 * each with its polygon and edges; elements that no shape names are then joined into loose edges,
 * stone apart from reference lines, and the ellipses' arcs come last. What the shapes took is left
 * out of the later steps, so the order matters. A shape that throws is logged and skipped, while a
 * stop ends the whole run.
 */
#include "adornments/AdornmentRun.h"
#include "adornments/EdgeRuns.h"
#include "adornments/ShapeEdgeLines.h"
#include "adornments/ToldEdges.h"
#include "core/Logger.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"

namespace vardel {

// One shape without a sound outline costs itself its edges, not the page.
template <class F> static void guarded(F f)
{
    try {
        f();
    } catch (const AdornmentsStopped &) {
        // Passed on before the general handler can see it, so that a stop isn't logged as a bad
        // shape and the loop doesn't carry on.
        throw;
    } catch (const std::exception &error) {
        logException("InternalError", "A shape has no edge lines", error);
    }
}

// The page's elements in the order in which the shapes name them.
static ElementList elementsInShapes(const AdornmentRun &run)
{
    // The first element wins where a uuid occurs twice.
    QHash<QUuid, ElementPtr> byId;
    for (const ElementPtr &element : run.elements)
        if (!byId.contains(element->uuid))
            byId.insert(element->uuid, element);
    ElementList found;
    for (const ElementList &source : run.sources)
        for (const ElementPtr &element : source)
            if (const ElementPtr drawn = byId.take(element->uuid))
                found.push_back(drawn);
    return found;
}

static bool canBeEdge(const Element &element)
{
    switch (element.type()) {
    case ElementType::Text:
    case ElementType::ReferencePoint:
    case ElementType::ReferenceNote:
    case ElementType::AnnotationAngleMeasurement:
    case ElementType::AnnotationLineMeasurement:
        return false;
    default:
        return true;
    }
}

// Gives each live ellipse adornments of its own, with one edge per arc. Without a polygon the arcs
// still get their edges, and the reference point is then set from a null polygon. The shape is
// stored as the last step, so an exception leaves no half-built one behind.
static void addEdgesOfEllipses(AdornmentRun &run)
{
    for (const ElementPtr &ellipse : run.context.drawing.elements) {
        if (ellipse->type() != ElementType::Ellipse || !isLive(*ellipse))
            continue;
        guarded([&] {
            ShapeAdornments shape;
            const ElementList &arcs = *ellipse->elements();
            if (const auto polygon
                = createPolygonFromClockwiseOutline(buildEllipseAndOrderArcElementsCCW(arcs)))
                shape.polygon = std::make_shared<const Polygon>(*polygon);
            for (const ElementPtr &arc : arcs) {
                shape.lineEdges.push_back(
                    std::make_shared<LineEdge>(ElementList{arc}, arc->start(), arc->end()));
                setLineEdgeRefPoint(*shape.lineEdges.back(), shape.polygon.get());
                shape.elements.insert(arc->uuid);
            }
            run.result.shapeAdornments.push_back(std::make_shared<ShapeAdornments>(std::move(shape)));
        });
    }
}

void findEdgeLines(AdornmentRun &run)
{
    const EdgeStyleSetEntity &styles = run.context.styles;
    Adornments &result = run.result;
    const auto isReference
        = [&styles](const ElementPtr &element) { return styles.is(element->edgeStyle, kReference); };
    // Whatever lacks the reference style; the runs of shapes and of loose stone edges get these as
    // their corners.
    ElementList ofStone;
    std::ranges::remove_copy_if(run.elements, std::back_inserter(ofStone), isReference);
    const ElementIndex corners(std::move(ofStone)), inShapes(elementsInShapes(run));
    // Holds pointers to the corners, which are declared earlier and so outlive it. The pieces of
    // one split shape share an entry, made when the first of them comes up, and references into a
    // std::map stay valid as more are added.
    std::map<QString, EdgeRuns>
        runsOfSeamedShapes; // a side that a seam cuts is one edge, not one of each piece
    // Shapes and sources run in parallel: sources[i] holds the elements of shapes[i].
    for (size_t i = 0; i < result.shapes.size(); ++i) {
        run.checkStop();
        guarded([&] {
            const SlabShapeElement &built = *result.shapes[i];
            EdgeRuns ofShape(inShapes, styles, kMaxCornerRadius, &corners);
            EdgeRuns &runs = built.isSplitSeamedShape()
                ? runsOfSeamedShapes
                      .try_emplace(built.splitSeamedShapeUuid, inShapes, styles, kMaxCornerRadius, &corners)
                      .first->second
                : ofShape;
            ShapeAdornments shape = edgeLinesOfDrawnShape(built, run.sources[i], inShapes, runs, styles);
            if (!shape.polygon)
                return;
            shape.top = built.isSplitSeamedShape() ? built.splitSeamedShapeUuid : built.uuid.toString();
            result.edges.insert(result.edges.end(), shape.lineEdges.begin(), shape.lineEdges.end());
            result.polygons.emplace_back(shape.polygon, shape.lineEdges);
            // Moves the shape away, so its edges and polygon have to be copied into the result
            // before this.
            result.shapeAdornments.push_back(std::make_shared<ShapeAdornments>(std::move(shape)));
        });
    }

    // Includes the elements of shapes that failed or had no polygon, so these don't come back as
    // loose edges.
    QSet<QUuid> processed, ofEllipses;
    for (const ElementPtr &element : inShapes.all())
        processed.insert(element->uuid);
    for (const ElementPtr &element : run.context.drawing.elements)
        if (element->type() == ElementType::Ellipse && isLive(*element))
            for (const ElementPtr &arc : *element->elements())
                ofEllipses.insert(arc->uuid);
    ElementList references, others; // neither continues the other
    for (const ElementPtr &element : run.elements) {
        if (processed.contains(element->uuid) || !canBeEdge(*element))
            continue;
        // Tested before the ellipses, so an arc in reference style still becomes a loose edge,
        // while other arcs of live ellipses are left out.
        if (isReference(element))
            references.push_back(element);
        else if (!ofEllipses.contains(element->uuid))
            others.push_back(element);
    }
    LineEdges remaining;
    for (const ElementList &elements : {others, references}) {
        run.checkStop();
        const ElementIndex candidates(elements);
        // Each list is of one kind, so its first element speaks for all. Reference lines get no
        // corners.
        const bool areOfStone = !elements.empty() && !isReference(elements[0]);
        const LineEdges edges
            = EdgeRuns(candidates, styles, kMaxCornerRadius, areOfStone ? &corners : nullptr)
                  .edgesOf(elements);
        remaining.insert(remaining.end(), edges.begin(), edges.end());
    }
    addRemainingEdges(run, remaining);
    result.edges.insert(result.edges.end(), remaining.begin(), remaining.end());
    result.openOutlines = tellEdges(result.shapeAdornments);
    // Comes after the edges are told, so the ellipses' shapes aren't among those that tellEdges
    // gets; their arcs' edges stay in the adornments and aren't added to the result's edge list.
    addEdgesOfEllipses(run);
}

} // namespace vardel
