/*
 * Finds the openings drawn on a page, as closed faces that hold no piece of stone. findOpenings
 * gathers the candidates, namely drop-ins, ellipses, drawn outlines and chains of the loose lines
 * left over, and openingOf keeps those that enclose a hole. Lines are flattened with addLines
 * first, so that nested ones count as sides like the others. membersBesidePieces uses the same
 * test to take apart a drop-in that is no opening but bounds a piece.
 */
#include "commands/base/Openings.h"

#include "core/Geometry.h"
#include "model/elements/ArcElement.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/DrawnOutlines.h"
#include "shapes/Faces.h"
#include "shapes/Grouping.h"

namespace vardel {

void addLines(ElementList &lines, const ElementList &elements)
{
    // A deleted container is skipped together with its members.
    for (const ElementPtr &element : elements)
        if (element->isDeleted)
            continue;
        else if (element->isLinear())
            lines.push_back(element);
        else if (const ElementList *members = element->elements())
            addLines(lines, *members);
}

std::vector<ElementList> chainsOf(const ElementList &lines, const BuildContext &context)
{
    std::vector<ElementList> chains;
    for (const WorkShapePtr &chain : buildShapesFromElementList(lines, context))
        chains.push_back(chain->elements);
    return chains;
}

bool Opening::isBeside(const Polygon &piece) const
{
    return std::ranges::any_of(sides, [&](const ElementPtr &side) {
        const Point points[] = {side->start(), side->mid(), side->end()};
        return std::ranges::any_of(points, [&](Point point) {
            return piece.containsPoint(point) || piece.pointCloseToOutline(point, kMeets);
        });
    });
}

Point pointWithin(const Polygon &piece)
{
    const Points &corners = piece.points();
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Point from = corners[i], to = corners[(i + 1) % corners.size()];
        // Both directions are tried, as the corners may run either way round. The point is 0.5
        // from its own edge and has to keep more than 0.4 from the whole outline: in a strip 0.8
        // wide it would be 0.3 from the far edge and is passed over. The centroid is the last
        // resort, as it can lie outside a bent shape.
        for (const float aside : {0.5f, -0.5f})
            if (const Point point
                = geometry::getPerpendicularOffsetPoint(from, to, aside, geometry::midPoint(from, to));
                piece.containsPoint(point) && !piece.pointCloseToOutline(point, 0.4))
                return point;
    }
    return piece.centroid();
}

static std::vector<Polygon> holesIn(const ElementList &sides)
{
    std::vector<Polygon> holes;
    for (const Face &face : facesOf(sides)) {
        Points corners;
        for (const auto &[i, isForward] : face) {
            // Each side gives just the corner it starts from in the walking direction; the next
            // one supplies its other end.
            corners.push_back(isForward ? sides[i]->start() : sides[i]->end());
            if (const auto *arc = as<ArcElement>(sides[i]))
                addApproximatedPointsForArcToPolygon(corners, *arc);
        }
        if (corners.size() > 2) // else it lies between a side and one that was drawn over it
            holes.emplace_back(corners);
    }
    return holes;
}

// None where a piece lies in the holes
static std::optional<Opening> openingOf(const ElementList &elements, const std::vector<Piece> &pieces)
{
    Opening opening{elements, {}, {}};
    addLines(opening.sides, elements);
    opening.holes = holesIn(opening.sides);
    const auto isHole = [&opening](Point point) {
        return std::ranges::any_of(
            opening.holes, [point](const Polygon &hole) { return hole.containsPoint(point); });
    };
    // A piece is tested by one inner point; if that is in a hole, the lines run around stone
    // rather than an opening.
    if (opening.holes.empty() || std::ranges::any_of(pieces, [&](const Piece &piece) {
            return isHole(pointWithin(piece.polygon));
        }))
        return {};
    return opening;
}

std::vector<Opening> findOpenings(
    const ElementList &page, const std::vector<Piece> &pieces, const BuildContext &context)
{
    std::vector<ElementList> drawn;
    ElementList loose;
    for (const ElementPtr &element : page)
        if (element->isDeleted)
            continue;
        else if (element->type() == ElementType::DropIn || element->type() == ElementType::Ellipse)
            drawn.push_back({element});
        else if (element->isLinear() && hasNonDefaultEdge(*element, context.styles))
            loose.push_back(element);
    const DrawnOutlines outlines(loose);
    ElementList others;
    // A negative index marks a line in no drawn outline; only those are chained, so that none is
    // counted twice.
    for (std::size_t i = 0; i < loose.size(); ++i)
        if (outlines.of(i) < 0)
            others.push_back(loose[i]);
    for (int i = 0; i < outlines.size(); ++i)
        drawn.push_back(outlines[i]);
    append(drawn, chainsOf(others, context));
    std::vector<Opening> openings;
    for (const ElementList &elements : drawn)
        if (const auto opening = openingOf(elements, pieces))
            openings.push_back(*opening);
    return openings;
}

ElementList membersBesidePieces(const ElementPtr &element, const std::vector<Piece> &pieces)
{
    ElementList lines, members;
    if (element->type() == ElementType::DropIn && !openingOf({element}, pieces))
        addLines(lines, {element});
    QSet<QUuid> ids;
    for (const ElementPtr &line : lines)
        ids.insert(line->uuid);
    const auto isSide = [&ids](const ElementPtr &side) { return ids.contains(side->drawnAs); };
    // Lines are gathered only for a drop-in that is no opening, so anything else has no ids and
    // returns here, before elements() is read.
    if (std::ranges::none_of(
            pieces, [&](const Piece &piece) { return std::ranges::any_of(piece.outline, isSide); }))
        return {};
    // An empty answer for a member means it stays as it is; otherwise its own members take its
    // place.
    for (const ElementPtr &member : *element->elements())
        if (const ElementList inner = membersBesidePieces(member, pieces); !inner.empty())
            append(members, inner);
        else
            members.push_back(member);
    return members;
}

} // namespace vardel
