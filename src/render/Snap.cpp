/*
 * Works out how far a dragged box still moves so that its sides line up with the work area or with
 * boxes nearby. Its sides are paired with parallel sides of the targets, pairs out of reach are
 * dropped and the rest sorted by weight. The front pair sets the move along its own axis, the
 * first pair of the other direction the second axis. Nothing is kept between calls, and without
 * pairs there is no move and no guide.
 */
#include "render/Snap.h"

#include "core/Geometry.h"

#include <algorithm>

namespace vardel {

using namespace geometry;

namespace {

constexpr float kReach = 10.16f; // four inches
constexpr float kSamePlace = 0.15875f; // a sixteenth
constexpr float kShapeGap = 0.3429f, kSlabGap = 0.01f;
// Places in the list of pieces begin at 0, so -1 cannot be one of them.
constexpr int kSlab = -1;

struct Edge {
    enum Side { Top, Right, Bottom, Left }; // top is the smaller y
    Side side;
    Segment ends;
    int owner = kSlab; // the place of its piece

    bool isVertical() const { return side == Right || side == Left; }
    Point mid() const { return midPoint(ends.a, ends.b); }
    float position() const { return isVertical() ? ends.a.x : ends.a.y; }
};

std::array<Edge, 4> edgesOf(const Rect &box, int owner)
{
    return {
        {{Edge::Top, {box.topLeft(), box.topRight()}, owner},
         {Edge::Right, {box.topRight(), box.bottomRight()}, owner},
         {Edge::Bottom, {box.bottomRight(), box.bottomLeft()}, owner},
         {Edge::Left, {box.bottomLeft(), box.topLeft()}, owner}}};
}

struct Match {
    Edge source, target;
    float distance = std::numeric_limits<float>::max(), weight = 0;
    Segment connection = {};

    bool isNear() const { return distance <= kReach; }
    bool isSameSide() const { return source.side == target.side; }
    bool isBeyond() const { return source.position() > target.position(); }
    float gap() const { return target.owner == kSlab ? kSlabGap : kShapeGap; }
    float toTarget() const { return isBeyond() ? -distance : distance; }
    // The gap opens towards what is dragged, or through the edge where both overlap.
    float gapBeside() const
    {
        // The sign comes down to the dragged side: right and bottom get a negative gap, left and
        // top a positive one. A right side at 10 and a left one at 12 give 2 - 0.3429, so it lands
        // at 11.6571.
        const bool isFarSide = source.side == Edge::Right || source.side == Edge::Bottom;
        return (isBeyond() ? 1 : -1) * (isFarSide == isBeyond() ? -1 : 1) * gap();
    }
};

// How both edges meet at the ends and the middle of the first
std::optional<Match> match(const Edge &source, const Edge &target)
{
    const auto isSame = [](Point a, Point b) { return distance(a, b) <= kSamePlace; };
    // Sides that already lie on each other are left out. Ends run round the box, so a right side
    // that touches a left one has them the other way about and still counts.
    if (source.isVertical() != target.isVertical()
        || (isSame(source.ends.a, target.ends.a) && isSame(source.ends.b, target.ends.b)))
        return {};
    Match found{source, target};
    int connections = 0;
    // The edges are parallel, so the probes are equally long. The middle goes first, and the
    // strict comparison keeps it if it lands on the target.
    for (Point from : {source.mid(), source.ends.a, source.ends.b}) {
        const Point to
            = source.isVertical() ? Point(target.position(), from.y) : Point(from.x, target.position());
        // If no probe lands, the distance stays at its maximum and the pair is not near.
        if (!isPointOnLine(target.ends.a, target.ends.b, to))
            continue;
        const auto length = float(distance(from, to));
        connections += length <= kReach;
        if (length < found.distance) {
            found.distance = length;
            found.connection = {from, to};
        }
    }
    // More probes that meet make a pair lighter: 2 cm with three weighs 2, while 1 cm with one
    // weighs 3 and loses.
    found.weight = float(4 - connections) * found.distance;
    return found;
}

std::vector<Match> matchesOf(const Rect &moved, const Rect &workArea, const std::vector<Rect> &others)
{
    std::vector<Match> matches;
    const auto sources = edgesOf(moved, kSlab);
    const auto add = [&](const Rect &box, int owner) {
        for (const Edge &target : edgesOf(box, owner))
            for (const Edge &source : sources)
                if (const auto found = match(source, target); found && found->isNear())
                    matches.push_back(*found);
    };
    // The slab goes first, so the stable sort prefers it to a piece of equal weight.
    add(workArea, kSlab);
    for (std::size_t i = 0; i < others.size(); ++i)
        add(others[i], int(i));
    std::ranges::stable_sort(matches, {}, &Match::weight);
    return matches;
}

} // namespace

Snap snap(const Rect &moved, const Rect &workArea, const std::vector<Rect> &others)
{
    const std::vector<Match> matches = matchesOf(moved, workArea, others);
    Snap snap;
    if (matches.empty())
        return snap;
    const auto add = [&snap](const Match &match, bool isFlush) {
        (match.source.isVertical() ? snap.by.x : snap.by.y)
            = match.toTarget() + (isFlush ? 0 : match.gapBeside());
        snap.guides.push_back({match.source.ends, match.target.ends, match.connection});
    };
    const Match &best = matches.front();
    const auto across = std::ranges::find_if(matches, [&best](const Match &match) {
        return match.source.isVertical() != best.source.isVertical();
    });
    add(best, best.isSameSide());
    if (across == matches.end()) {
        // Middles come together too, if they are near: farther along may lie another piece.
        const float toMiddle = best.target.mid().y - best.source.mid().y;
        if (best.source.isVertical() && std::abs(toMiddle) <= kReach)
            snap.by.y = toMiddle;
    } else if (across->source.isVertical()) {
        // Flush if the best pair sets the piece against the opposite side of the same owner: a
        // piece put below another then lines up with its side. Otherwise the gap stays.
        add(*across, !best.isSameSide() && best.target.owner == across->target.owner);
    } else {
        add(*across, across->isSameSide());
    }
    return snap;
}

} // namespace vardel
