/*
 * Tells what belongs to one piece of stone besides its sides. contentsOf() puts each element that
 * is not linear to liesIn(), and joins the linear ones to chains first, which go in whole.
 * ownerOf() answers for a measured length by comparing how near its ends come to the piece and to
 * the other pieces.
 */
#include "commands/base/PieceContents.h"

#include "core/Geometry.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Grouping.h"

namespace vardel {

bool liesIn(const Polygon &piece, const Element &element)
{
    // A point that is missing counts as held, so the points that an element does have decide.
    const auto holds = [&piece](Point point) {
        return !point.isValid() || piece.containsPoint(point) || piece.pointCloseToOutline(point, kMeets);
    };
    switch (element.type()) {
    case ElementType::Line:
    case ElementType::Arc:
    case ElementType::SeamLine:
        return holds(element.start()) && holds(element.mid()) && holds(element.end());
    case ElementType::AnnotationAngleMeasurement:
    case ElementType::ReferencePoint:
        return holds(element.origin());
    default:
        // The middle alone counts: a text may stick out over the edge.
        return holds(element.boundingBox().center());
    }
}

QSet<QUuid> contentsOf(const Polygon &piece, const ElementList &elements)
{
    ElementList lines;
    QSet<QUuid> found;
    for (const ElementPtr &element : elements)
        if (element->isLinear())
            lines.push_back(element);
        else if (liesIn(piece, *element))
            found.insert(element->uuid);
    const BuildContext context{EdgeStyleSetEntity::builtIn()}; // by which nothing is grouped
    for (const WorkShapePtr &chain : buildShapesFromElementList(lines, context))
        if (std::ranges::all_of(
                chain->elements, [&piece](const ElementPtr &line) { return liesIn(piece, *line); }))
            for (const ElementPtr &line : chain->elements)
                found.insert(line->uuid);
    return found;
}

LengthOf ownerOf(
    const Element &length, const std::vector<Piece> &pieces, std::size_t piece, const ElementList &seams)
{
    bool isOnPiece = false, isOnOthers = false;
    for (const Point end : {length.start(), length.end()}) {
        // An end on a seam tells nothing, as the stone on both sides touches it.
        if (std::ranges::any_of(seams, [end](const ElementPtr &seam) {
                return seam->shortestDistanceToPoint(end) <= kMeets;
            }))
            continue;
        double toPiece = std::numeric_limits<double>::max(), toOthers = toPiece;
        for (std::size_t i = 0; i < pieces.size(); ++i) {
            const Polygon &polygon = pieces[i].polygon;
            double &nearest = i == piece ? toPiece : toOthers;
            nearest = std::min(
                nearest,
                polygon.containsPoint(end) ? 0 : polygon.findClosestPolygonEdgeAtPoint(end).distance);
        }
        // The nearer stone must win by more than kMeets. A tie sets neither flag, and with neither
        // set the answer is Others.
        isOnPiece |= toPiece < toOthers - kMeets;
        isOnOthers |= toOthers < toPiece - kMeets;
    }
    return isOnPiece && isOnOthers ? LengthOf::Both : isOnPiece ? LengthOf::Piece : LengthOf::Others;
}

} // namespace vardel
