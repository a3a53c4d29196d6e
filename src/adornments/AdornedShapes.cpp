/*
 * Finds the shapes of a page and puts edges that belong to none of them into groups of their own.
 * findShapes() builds the page once and, if it has reference lines, again in another way, since
 * such lines can change which outlines close. stoneOf() later takes the shapes that are only for
 * reference out of a copy. addRemainingEdges() builds shapes from the edges left over, to learn
 * which polygon each lies on and so which side of it is outside.
 */
#include "adornments/AdornmentRun.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

using namespace geometry;

static BuildResult buildFrom(
    const AdornmentRun &run, const DrawingEntity &drawing, bool removeElementsWithDefaultEdgeStyle = false)
{
    BuildResult built = buildShapesForDrawingAdornments(
        drawing, run.context.styles, removeElementsWithDefaultEdgeStyle, run.context.stop);
    // Throws if a stop was asked for in the meantime, so that no caller goes on with the shapes of
    // such a build.
    run.checkStop();
    return built;
}

bool isForReference(const ElementList &outline, const EdgeStyleSetEntity &styles)
{
    // At least one side must be a reference line, and the others may only be seams. Three
    // reference lines and a seam pass; four seams, an empty outline or one side of another style
    // do not.
    const auto isReference = [&](const ElementPtr &side) { return hasStyle(*side, kReference, styles); };
    return std::ranges::any_of(outline, isReference)
        && std::ranges::all_of(outline, [&](const ElementPtr &side) {
               return isReference(side) || hasStyle(*side, kSeam, styles); // which may cut a cabinet, too
           });
}

// Of each the elements that it was made of
static void add(AdornmentRun &run, const BuildResult &built, std::function<bool(size_t)> isWanted)
{
    // Shapes and sources are added in pairs, as the same index must lead to both. isWanted is
    // asked once for each shape and in order, which the last call in findShapes() needs because
    // its answers depend on earlier ones.
    for (size_t i = 0; i < built.shapes.size(); ++i)
        if (isWanted(i)) {
            run.result.shapes.push_back(built.shapes[i]);
            run.sources.push_back(built.sources[i]);
        }
}

// The pieces as they are laid out on slabs, where the page has no errors
static BuildResult buildStone(const AdornmentRun &run, const DrawingEntity &drawing)
{
    try {
        return buildShapes(
            drawing.elements,
            {.shouldLogErrors = false,
             .keepFinishedOutlinesForBacksplash = true,
             .isCNCSawPage = drawing.isCNCSawPage},
            {run.context.styles, drawing.id, run.context.stop});
    } catch (const BuildCancelled &) {
        // Turns the cancelled build into AdornmentsStopped, which calculateAdornments() takes for
        // a stop and not for an error. A build cancelled without such a request is passed on as it
        // is.
        run.checkStop();
        throw;
    }
}

void findShapes(AdornmentRun &run)
{
    const DrawingEntity &drawing = run.context.drawing;
    const EdgeStyleSetEntity &styles = run.context.styles;
    const BuildResult built = buildFrom(run, drawing);
    const bool hasReferenceLines
        = std::any_of(run.elements.begin(), run.elements.end(), [&styles](const ElementPtr &element) {
              return element->isLinear() && hasStyle(*element, kReference, styles);
          });
    if (!hasReferenceLines)
        return add(run, built, [](size_t) { return true; });
    // These may have led outlines astray, or kept them from closing; or else a top needs them to be closed.
    const BuildResult stone = buildStone(run, drawing);
    // The layout for slabs replaces the first build only if it has shapes and no errors. The
    // outlines for reference then still come from the first build.
    if (stone.errors.empty() && !stone.shapes.empty()) {
        add(run, stone, [](size_t) { return true; });
        return add(
            run, built, [&](size_t i) { return isForReference(built.shapes[i]->finishedOutline, styles); });
    }
    // Otherwise the first build stays whole, and a build without the elements of default edge
    // style may only add to it.
    add(run, built, [](size_t) { return true; });
    QSet<QUuid> used;
    const auto use = [&used](const ElementList &elements) {
        for (const ElementPtr &element : elements)
            used.insert(element->uuid);
    };
    std::for_each(built.sources.begin(), built.sources.end(), use);
    const BuildResult without = buildFrom(run, drawing, true);
    if (without.shapes.size() > built.shapes.size())
        add(run, without, [&](size_t i) {
            const ElementList &source = without.sources[i];
            // A shape is new if none of its elements is in use, and its own are then in use as
            // well. If a and b are taken, a shape of b and c is refused; one of d and e is added,
            // after which one of e and f is refused.
            const bool isNew = std::none_of(source.begin(), source.end(), [&used](const ElementPtr &element) {
                return used.contains(element->uuid);
            });
            if (isNew)
                use(source);
            return isNew;
        });
}

std::vector<std::shared_ptr<SlabShapeElement>> stoneOf(
    const Adornments &adornments, const EdgeStyleSetEntity &styles)
{
    // A copy, so that the adornments keep all their shapes.
    auto stone = adornments.shapes;
    QSet<QString> tops; // that seams have divided; some of their parts may have no other sides
    for (const auto &shape : stone)
        if (shape->isSplitSeamedShape() && !isForReference(shape->finishedOutline, styles))
            tops.insert(shape->splitSeamedShapeUuid);
    // Needs the full set of tops, hence the second pass. If seams cut a top into three and the
    // middle part has only seams and reference lines, it stays because its neighbours have named
    // the top. A cabinet without such neighbours goes.
    std::erase_if(stone, [&](const auto &shape) {
        return isForReference(shape->finishedOutline, styles) && !tops.contains(shape->splitSeamedShapeUuid);
    });
    return stone;
}

// One of its elements that is a side of the polygon, or a tenth of one: seams and sinks may cut the others.
static Segment findPartOnPolygon(const LineEdge &edge, const Polygon &polygon)
{
    // Whole elements are tried first, on all of them, and only then tenths. The start, middle and
    // end of a part must be on the polygon or in it: the part from 0.3 to 0.4 of the way is tested
    // at 0.3, 0.35 and 0.4.
    for (const int parts : {1, 10})
        for (const ElementPtr &element : edge.elements) {
            const Point start = element->start(), way = element->end() - start;
            const auto at = [&](float part) {
                return start.moved(way.x * part / float(parts), way.y * part / float(parts));
            };
            const auto isOn = [&](float part) { return polygon.pointOnOutlineOrContained(at(part)); };
            for (float part = 0; part < float(parts); ++part)
                if (isOn(part) && isOn(part + 0.5f) && isOn(part + 1))
                    return {at(part), at(part + 1)};
        }
    // No part fits, so the first element stands for the edge.
    return {edge.elements.front()->start(), edge.elements.front()->end()};
}

void setLineEdgeRefPoint(LineEdge &edge, const Polygon *polygon)
{
    if (!edge.isValid())
        return;
    const Element &first = *edge.elements.front();
    if (edge.isEdgeAnArcElement() && polygon) { // beyond its arc or, where it bows inward, behind its chord
        const Point arc = first.mid(),
                    inward = calculatePoint(arc, first.origin(), kReferenceLineOffset) - arc;
        edge.refDrawPoint = arc - inward;
        // A point inside the polygon shows that the arc bows inward. Its origin then lies on the
        // outer side, so the same step is taken from the middle of the chord instead.
        if (polygon->containsPoint(edge.refDrawPoint))
            edge.refDrawPoint = midPoint(first.start(), first.end()).moved(inward.x, inward.y);
        return;
    }
    const Segment beside = polygon ? findPartOnPolygon(edge, *polygon) : Segment{first.start(), first.end()};
    const auto middleAt = [&beside](float offset) {
        const auto [a, b] = getOffsetLine(beside.a, beside.b, offset);
        return midPoint(a, b);
    };
    const Point point = middleAt(kReferenceLineOffset);
    // An invalid point leaves the edge's old one in place. Otherwise one side of the edge is
    // tried, and the other is taken if the first lies inside the polygon. Without a polygon the
    // first side stands.
    if (point.isValid())
        edge.refDrawPoint
            = polygon && polygon->containsPoint(point) ? middleAt(-kReferenceLineOffset) : point;
}

void addRemainingEdges(AdornmentRun &run, const LineEdges &edges)
{
    if (edges.empty())
        return;
    DrawingEntity rest;
    for (const LineEdgePtr &edge : edges)
        for (const ElementPtr &element : edge->elements)
            if (!run.context.styles.is(element->edgeStyle, kReference))
                rest.elements.push_back(element);
    QHash<QUuid, PolygonPtr> polygons; // by the elements on their outlines
    // Of a page of loose lines it is known what they make.
    const ElementList &page = run.context.drawing.elements;
    // If the left-over elements are as many as those of the page and the page has nothing but
    // linear ones, findShapes() has built from the same elements, and its shapes serve again
    // without another build.
    const bool isWholePage = rest.elements.size() == page.size()
        && std::all_of(page.begin(), page.end(),
                       [](const ElementPtr &element) { return element->isLinear(); });
    for (const auto &shape : isWholePage ? run.result.shapes : buildFrom(run, rest).shapes)
        if (const auto outline = createPolygonFromClockwiseOutline(shape->finishedOutline)) {
            const auto polygon = std::make_shared<const Polygon>(*outline);
            // An element on two outlines leads to the polygon entered last.
            for (const ElementPtr &element : shape->finishedOutline)
                polygons.insert(element->uuid, polygon);
        }

    auto &shapes = run.result.shapeAdornments;
    std::map<PolygonPtr, size_t> places; // in the list of shapes
    // The first element with a known polygon decides for the whole edge. Edges without any share
    // one group whose polygon is null.
    for (const LineEdgePtr &edge : edges) {
        PolygonPtr polygon;
        for (const ElementPtr &element : edge->elements)
            if (!polygon)
                polygon = polygons.value(element->uuid);
        setLineEdgeRefPoint(*edge, polygon.get());
        // Groups go behind those already in the list: with three there, the first new polygon gets
        // index 3, and later edges on it find that index again. Polygons are compared by pointer,
        // which works because all elements of an outline share one.
        const auto [place, isNew] = places.emplace(polygon, shapes.size());
        if (isNew)
            shapes.push_back(std::make_shared<ShapeAdornments>(ShapeAdornments{.polygon = polygon}));
        shapes[place->second]->lineEdges.push_back(edge);
    }
}

} // namespace vardel
