/*
 * Moves pieces in place until none touches another. Pieces with a common seam are first drawn
 * apart by a set distance, while their seams still lie together and can be matched by their ends.
 * What overlaps after that is pushed away step by step, small pieces before large ones. The same
 * overlap test serves both passes, and a cancelled run leaves the pieces wherever they had got to.
 */
#include "session/sawpages/SeparatePieces.h"

#include "model/entities/EdgeStyleSetEntity.h"
#include "shapes/ShapeBuilder.h"

#include <QSet>

namespace vardel {

// A piece or area without points overlaps nothing. The boxes are compared first because that is
// cheaper than comparing the outlines.
static bool overlaps(const SlabShapeElement &piece, const Polygon &area)
{
    const Polygon &own = piece.unfinishedPolygon();
    return !own.points().empty() && !area.points().empty()
        && own.boundingBox().intersectRect(area.boundingBox()) && own.intersectsWith(area, false);
}

// Touching counts. Null: it lies clear of the others.
static const SlabShapeElement *findOverlapping(
    const SawPieces &pieces, const SlabShapeElement &piece, const Polygon &area)
{
    // The area need not be where the piece lies now: moveApart asks about a place before it moves
    // anything there.
    for (const auto &other : pieces)
        if (other.get() != &piece && overlaps(*other, area))
            return other.get();
    return nullptr;
}

static const Element *longestSeam(const SlabShapeElement &piece, const EdgeStyleSetEntity &styles)
{
    const Element *longest = nullptr;
    for (const ElementPtr &element : piece.unfinishedOutline)
        if (styles.is(element->edgeStyle, kSeam) && (!longest || element->length() > longest->length()))
            longest = element.get();
    return longest;
}

// Along one axis, the one that leads away from the seam. The second piece moves, or the first where there is
// no room for that.
static void moveApart(
    const SawPieces &pieces, SlabShapeElement &first, SlabShapeElement &second, const Element &seam,
    float distance)
{
    // Each part of the way between the centroids is weighted by the seam's extent along the other
    // axis. For a seam from (0, 0) to (0, 10) and a way of (5, 2), x is 50 and y is 0, so the move
    // is the distance to the right.
    const Point way = second.unfinishedPolygon().centroid() - first.unfinishedPolygon().centroid();
    const Point along = seam.end() - seam.start();
    const float x = way.x * std::abs(along.y), y = way.y * std::abs(along.x);
    const Point by = std::abs(x) > std::abs(y) ? Point{std::copysign(distance, x), 0}
                                               : Point{0, std::copysign(distance, y)};
    // Tried on a copy. If the place is taken, the first piece goes the opposite way without a
    // test, and pushClear settles what then overlaps.
    Polygon moved = second.unfinishedPolygon();
    moved.offset(by.x, by.y);
    if (findOverlapping(pieces, second, moved))
        first.offset(-by.x, -by.y);
    else
        second.offset(by.x, by.y);
}

static void separateSeams(const SawPieces &pieces, float distance, const EdgeStyleSetEntity &styles)
{
    std::vector<std::pair<SlabShapeElement *, const Element *>> seams;
    for (const auto &piece : pieces)
        if (const Element *seam = longestSeam(*piece, styles);
            seam && !piece->unfinishedPolygon().points().empty())
            seams.emplace_back(piece.get(), seam);
    // Holds both pieces of each pair. A piece in it is neither moved as a second one again nor
    // starts a search of its own, though the current first piece may still meet further partners.
    QSet<const SlabShapeElement *> moved;
    for (const auto &[first, seam] : seams) {
        if (moved.contains(first))
            continue;
        for (const auto &[second, other] : seams) {
            if (second == first || moved.contains(second) || !seam->isCloseToEndpoint(other->start())
                || !seam->isCloseToEndpoint(other->end()))
                continue;
            moved << first << second;
            moveApart(pieces, *first, *second, *seam, distance);
        }
    }
}

// Small pieces first, and of equal ones those that lie on most others.
static SawPieces inPushingOrder(const SawPieces &pieces)
{
    struct Entry {
        std::shared_ptr<SlabShapeElement> piece;
        std::ptrdiff_t overlapping;
    };
    std::vector<Entry> entries;
    for (const auto &piece : pieces)
        entries.push_back({piece, std::ranges::count_if(pieces, [&](const auto &other) {
                               return other != piece && overlaps(*other, piece->unfinishedPolygon());
                           })});
    // Overlaps were counted before any push and are not counted again. Areas of 4, 9 and 4 with 1,
    // 0 and 2 overlaps give the order third, first, second; full ties keep their earlier order.
    std::ranges::stable_sort(entries, [](const Entry &a, const Entry &b) {
        const float areaA = a.piece->unfinishedPolygon().area(), areaB = b.piece->unfinishedPolygon().area();
        return areaA != areaB ? areaA < areaB : a.overlapping > b.overlapping;
    });
    SawPieces order;
    for (const Entry &entry : entries)
        order.push_back(entry.piece);
    return order;
}

static void pushClear(const SawPieces &pieces, SlabShapeElement &piece, const std::stop_token &stop)
{
    constexpr float kPush = 12.7f;
    constexpr int kMostPushes = 100;
    for (int pushes = 0; const auto *other = findOverlapping(pieces, piece, piece.unfinishedPolygon());
         ++pushes) {
        if (stop.stop_requested())
            throw BuildCancelled();
        // Between several neighbours a piece may be pushed back and forth forever, so the steps
        // are limited.
        if (pushes < kMostPushes) {
            piece.offset(other->unfinishedPolygon().centroid(), -kPush);
            continue;
        }
        // The way out: to the right of all other pieces. With its left at 10 and the furthest
        // right at 200, the piece moves by 202.7 and starts at 212.7.
        float right = piece.boundingBox().left;
        for (const auto &each : pieces)
            if (each.get() != &piece)
                right = std::max(right, each->boundingBox().right);
        return piece.offset(right + kPush - piece.boundingBox().left, 0);
    }
}

void separatePieces(
    const SawPieces &pieces, float distance, const EdgeStyleSetEntity &styles, const std::stop_token &stop)
{
    separateSeams(pieces, distance, styles);
    const SawPieces order = inPushingOrder(pieces);
    // Each piece ends clear of all others, those already pushed among them, so one round is
    // enough.
    for (const auto &piece : order)
        pushClear(order, *piece, stop);
}

} // namespace vardel
