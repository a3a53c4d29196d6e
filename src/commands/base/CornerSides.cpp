#include "commands/base/CornerSides.h"

#include "adornments/Adornments.h"
#include "commands/base/PagePieces.h"
#include "commands/base/Tapers.h"
#include "model/elements/Fillet.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/JobContext.h"
#include "shapes/Tolerances.h"

namespace vardel {

namespace {

struct Side {
    FoundElement found;
    bool isStone;
    QSet<QString> tops; // finished ones that have it
    LineEdgePtr edge; // of all pieces in which it was measured; may be null

    const Element &line() const { return *found.element; }
};

bool isStone(const DrawingContext &page, const Element &line)
{
    return hasNonDefaultEdge(line, *page.job.edgeStyleSet);
}

// What reaches beyond a top is a side of another one beside it, which may still be open. But where a line and
// an arc meet, either may have been measured past that, along the other.
QSet<QString> topsWith(const DrawingContext &page, const Element &side)
{
    const auto topsAt = [&](Point end) {
        QSet<QString> tops;
        if (page.adornments)
            for (const auto &piece : page.adornments->shapeAdornments)
                if (std::ranges::find(piece->outline, side.uuid, &Element::drawnAs) != piece->outline.end())
                    for (const ElementPtr &part : piece->outline)
                        if ((part->drawnAs == side.uuid || as<ArcElement>(part) || as<ArcElement>(&side))
                            && part->shortestDistanceToPoint(end) <= kWidestGap)
                            tops.insert(piece->top);
        return tops;
    };
    return topsAt(side.start()) & topsAt(side.end());
}

// Those that the tap has missed by no more than this, or did before a corner has shortened them
std::vector<Side> sidesAt(const DrawingContext &page, const SideTap &tap, double reach)
{
    std::vector<Side> sides;
    for (const HitResult &hit : tap.lines) {
        const auto *line = as<LineElement>(hit.element);
        const bool isInLine = line && line->project(tap.at).closeTo(tap.at, reach);
        if (!isLive({hit.element, hit.container}) || (hit.distance > reach && !isInLine))
            continue;
        const QSet<QString> tops = topsWith(page, *hit.element);
        if (hit.distance <= reach || !tops.isEmpty())
            sides.push_back(
                {{hit.element, hit.container},
                 isStone(page, *hit.element),
                 tops,
                 page.adornments ? page.adornments->findEdgeContaining(*hit.element) : nullptr});
    }
    return sides;
}

// Of two sides of one top, what a corner has cut off counts, too, unless another side of that top was hit. An
// arc is none but a rounding where it takes about as much of both.
double missedBy(const Side &side, const Side &other, Point corner, Point at, const Side &hit)
{
    const double away = side.line().shortestDistanceToPoint(at);
    const LineElement missing(side.line().findClosestLineSegmentPoint(corner), corner);
    const double ofOther = other.line().findClosestLineSegmentPoint(corner).distance(corner);
    const bool isRounding = as<ArcElement>(hit.found.element) && missing.length() < 2 * ofOther;
    const bool isHit = !isRounding && hit.tops.intersects(side.tops)
        && hit.line().shortestDistanceToPoint(at) <= kBothMiss;
    if (isHit || !side.tops.intersects(other.tops))
        return away;
    return std::min(away, missing.shortestDistanceToPoint(at));
}

// From the side's end at the corner to the nearest end of a third line of its kind, apart from a former
// corner between both
double gapAt(const DrawingContext &page, Point corner, const Side &side, const Side &other)
{
    const Point end = side.line().findClosestLineSegmentPoint(corner),
                otherEnd = other.line().findClosestLineSegmentPoint(corner);
    const ElementPtr &container = side.found.container;
    double gap = kWidestGap;
    for (const ElementPtr &line : container ? *container->elements() : page.entity.elements) {
        if (line->isDeleted || !line->isLinear() || line == side.found.element || line == other.found.element)
            continue;
        const double away = std::min(end.distance(line->start()), end.distance(line->end()));
        if (away < gap && isStone(page, *line) == side.isStone
            && !geometry::startAndEndPointsAreSame(end, otherEnd, line->start(), line->end(), kWidestGap))
            gap = away;
    }
    return gap;
}

// The least is meant.
struct Rank {
    bool areOfTwo; // groups, kinds or finished tops
    bool isReference; // at least one
    bool areSmooth; // one runs on as the other, without a corner
    double away; // from the taps; each end that is still open counts as up to kWidestGap nearer

    auto operator<=>(const Rank &) const = default;
};

Rank rankOf(const DrawingContext &page, const Side &first, const Side &second, Point corner, double missed)
{
    const bool areOfTwoTops
        = !first.tops.isEmpty() && !second.tops.isEmpty() && !first.tops.intersects(second.tops);
    return {
        first.found.container != second.found.container || first.isStone != second.isStone || areOfTwoTops,
        !first.isStone || !second.isStone, !first.line().canFilletTo(second.line()),
        missed - gapAt(page, corner, first, second) - gapAt(page, corner, second, first)};
}

// Of a side that was measured in pieces or leads to its wall in a taper, the one at the corner. A scrap there
// is no side: it goes with the corner. At a joint, what lies beyond the corner is a side of the next top.
FoundElement pieceAt(
    const DrawingContext &page, Point corner, const Side &side, const Side &other, Point tap, bool isAtJoint)
{
    const auto isOfNext = [&](Point mid) {
        return isAtJoint && mid.distance(tap) > std::max(mid.distance(corner), tap.distance(corner));
    };
    const auto awayOf = [corner](const Element &piece) {
        const double away = piece.shortestDistanceToPoint(corner);
        const bool isScrap = piece.length() <= kBothMiss && away <= kWidestGap;
        return isScrap ? std::numeric_limits<double>::max() : away;
    };
    // Not much may be left of one that already had a corner.
    const auto apart = [](const Element &piece) { return std::min<double>(kWidestGap, piece.length() / 3); };
    const auto liesOn = [apart](const Element &piece, const Element &other) {
        return other.shortestDistanceToPoint(piece.mid()) <= apart(piece);
    };
    const Element *nearest = &side.line();
    if (side.edge)
        for (const ElementPtr &piece : side.edge->elements)
            if (awayOf(*piece) + apart(*piece) < awayOf(*nearest) && !isOfNext(piece->mid())
                && !liesOn(*piece, side.line()) && !liesOn(side.line(), *piece)
                && areOfOnePiece(page, *piece, side.line()))
                nearest = piece.get();
    FoundElement found = nearest == &side.line() ? side.found : page.find(nearest->uuid);
    if (!isLive(found))
        found = side.found; // the edge may be that before the last change
    const Point end = found.element->findClosestLineSegmentPoint(corner),
                inside = other.line().findFarthestLineSegmentPoint(corner);
    const FoundElement taper = taperOf(found, end, inside, page);
    return taper.element && awayOf(*taper.element) < awayOf(*found.element) ? taper : found;
}

// Where another side lies on the one that was tapped, a top ends.
bool isJoint(const Side &side, const std::vector<Side> &tapped)
{
    return std::ranges::any_of(tapped, [&side](const Side &other) {
        return other.found.element != side.found.element && other.isStone == side.isStone
            && other.line().shortestDistanceToPoint(side.line().mid()) <= kCovers;
    });
}

} // namespace

bool areOfOnePiece(const DrawingContext &page, const Element &line, const Element &other)
{
    const QSet<QString> tops = topsWith(page, line), others = topsWith(page, other);
    return isStone(page, line) == isStone(page, other)
        && (tops.intersects(others) || (tops.isEmpty() && others.isEmpty()));
}

std::optional<CornerSides> findCornerSides(
    const DrawingContext &page, const SideTap &first, const SideTap &second)
{
    const HitResult &hit1 = first.lines.front(), &hit2 = second.lines.front();
    const bool isOneLine = hit1.element == hit2.element;
    if (isOneLine && first.at.closeTo(second.at, kBothMiss))
        return {};
    const float beside = isOneLine ? geometry::kOneInch : kWidestGap;
    const double reach1 = hit1.distance + beside, reach2 = hit2.distance + beside;
    const std::vector<Side> firsts = sidesAt(page, first, reach1), seconds = sidesAt(page, second, reach2);
    const auto isOneSide = [&] {
        const LineEdgePtr &edge = firsts.front().edge;
        return isOneLine || (edge && edge == seconds.front().edge);
    };
    std::optional<Rank> best;
    const Side *side1 = nullptr, *side2 = nullptr;
    for (const Side &one : firsts)
        for (const Side &other : seconds) {
            const bool meet
                = one.line().canFilletTo(other.line()) || touchingPoint(one.line(), other.line()).isValid();
            if (!meet || (one.edge && one.edge == other.edge))
                continue;
            const Point corner = cornerOf(one.line(), other.line(), second.at);
            const double missed1 = missedBy(one, other, corner, first.at, firsts.front()),
                         missed2 = missedBy(other, one, corner, second.at, seconds.front());
            if (missed1 > reach1 || missed2 > reach2)
                continue;
            const Rank rank = rankOf(page, one, other, corner, missed1 + missed2);
            // Who hits one side twice means no corner of another top, nor of what lies below.
            if (isOneSide() && (rank.areOfTwo || (rank.isReference && isStone(page, *hit1.element))))
                continue;
            if (!best || rank < *best)
                best = rank, side1 = &one, side2 = &other;
        }
    if (!best)
        return {};
    const Point corner = cornerOf(side1->line(), side2->line(), second.at);
    return CornerSides(
        pieceAt(page, corner, *side1, *side2, first.at, side1->tops.isEmpty() && isJoint(*side2, seconds)),
        pieceAt(page, corner, *side2, *side1, second.at, side2->tops.isEmpty() && isJoint(*side1, firsts)));
}

} // namespace vardel
