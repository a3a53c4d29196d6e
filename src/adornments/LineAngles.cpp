/*
 * Works out the angles between straight told edges of the shapes and keeps one where several
 * corners crowd together. The edges become numbered sides, pairs of sides that meet or nearly meet
 * become corners, and corners near each other on a shared side compete by rank. The winners go to
 * the shape of the corner's first side. Sides, boxes and index places share one numbering, so the
 * list of sides must not change once the index is built.
 */
#include "adornments/AdornmentRun.h"
#include "adornments/ElementIndex.h"

#include <deque>

namespace vardel {

using namespace geometry;

namespace {

constexpr float kCompetingDistance = kOneInch; // corners this near to each other are one to the user

struct Side {
    LineEdgePtr edge;
    std::shared_ptr<LineElement> line;
    ShapeAdornments *shape;
};
using Sides = std::vector<Side>;

// Crossing grids have millions. Nobody could read so many angles, so then none is told.
constexpr std::size_t kMostCorners = 200000;
struct Corner {
    quint32 first, second; // sides
    Point place, end1, end2;
    float angle;
};
using Corners = std::deque<Corner>;

Sides findSides(AdornmentRun &run)
{
    Sides sides;
    for (const auto &shape : run.result.shapeAdornments)
        for (const auto &edge : shape->toldEdges) {
            if (edge->kind != ToldEdge::Straight || !allValid(edge->start, edge->end))
                continue;
            const auto line = std::make_shared<LineElement>(edge->start, edge->end);
            // Shorter sides take no part at all, neither as an arm of an angle nor as a rival.
            if (line->length() >= kShortestSide)
                sides.push_back({edge, line, shape.get()});
        }
    return sides;
}

Corners findCorners(const AdornmentRun &run, const Sides &sides, const BoxIndex &places)
{
    Corners corners;
    for (size_t i = 0; i < sides.size(); ++i) {
        run.checkStop();
        // Looked at once per side, so the list may pass the limit by what a single side adds. The
        // empty result leaves the later steps nothing to do.
        if (corners.size() > kMostCorners)
            return {};
        for (size_t k : places.find(reachOf(*sides[i].line, LineElement::kMaxDistanceToIntersectPoint)))
            if (k > i)
                if (const auto found = sides[i].line->findPossibleIntersectPointForAngle(
                        *sides[k].line, LineElement::kMaxDistanceToIntersectPoint))
                    corners.push_back(
                        {quint32(i), quint32(k), found->intersection, found->end1, found->end2,
                         found->angle});
    }
    return corners;
}

// For each side the first one that lies on it from end to end: both pieces beside a seam have such a side.
std::vector<size_t> findSameSides(const Sides &sides, const BoxIndex &places)
{
    const auto areSame = [&](size_t a, size_t b) {
        const LineElement &one = *sides[a].line, &other = *sides[b].line;
        return startAndEndPointsAreSame(
            one.start(), one.end(), other.start(), other.end(), kSameSideTolerance);
    };
    std::vector<size_t> same;
    for (size_t i = 0; i < sides.size(); ++i) {
        // Sides with the same ends have the same middle, so a small search around it is enough. If
        // sides 4 and 9 coincide, both get 4 and their corners are gathered in one list.
        const std::vector<size_t> near = places.find(reachOf(sides[i].line->mid()));
        const auto first = std::find_if(near.begin(), near.end(), [&](size_t k) { return areSame(i, k); });
        same.push_back(first == near.end() ? i : *first); // one of endless length is not among them
    }
    return same;
}

// Which of several corners at one place is shown: where the lines end nearest to it, then one of a
// single piece, then the one nearest to a right angle. Nothing here depends on the order of drawing.
auto rankOf(const Corner &corner, const Sides &sides)
{
    const Side &first = sides[corner.first], &second = sides[corner.second];
    // The sum of the distances from the corner to both sides; it is zero where both reach it and
    // grows when they must be prolonged.
    double gap = 0;
    for (const Side *side : {&first, &second})
        gap += distance(corner.place, side->line->findClosestLineSegmentPoint(corner.place));
    const ShapeAdornments *one = first.shape, *other = second.shape;
    const auto isPiece = [](const ShapeAdornments *shape) { return shape && shape->polygon; };
    // 0 when both sides belong to one piece, 1 when at least one belongs to some piece, 2 when
    // neither does.
    const int strangers = isPiece(one) && one == other ? 0 : isPiece(one) || isPiece(other) ? 1 : 2;
    // Compared from left to right, the smaller wins. Tenths keep rounding noise from deciding:
    // 92.04 and 87.96 degrees both give 20, and only then does the smaller angle go first.
    return std::tuple(
        gap <= kPointDistanceEqualityTolerance ? 0 : std::lround(gap * 10), strangers,
        std::lround(std::abs(corner.angle - 90) * 10), corner.angle);
}

// Corners that share a side and are nearly at the same place. Where many pieces meet there are too many to
// list them pair by pair.
class Rivals
{
public:
    Rivals(const Corners &corners, const Sides &sides, std::vector<size_t> sameSides)
        : _corners(corners)
        , _sides(sides)
        , _sameSides(std::move(sameSides))
        , _onSide(sides.size())
    {
        // A corner is listed under both its sides, by the number that coinciding sides share, so
        // corners on either side of a seam meet in one list.
        for (size_t i = 0; i < corners.size(); ++i)
            for (size_t side : {corners[i].first, corners[i].second})
                _onSide[_sameSides[side]].push_back(quint32(i));
        // Both contested() and the bisection in forEach() need this order.
        for (size_t side = 0; side < sides.size(); ++side)
            std::sort(_onSide[side].begin(), _onSide[side].end(), [&](quint32 a, quint32 b) {
                return along(side, a) < along(side, b);
            });
    }

    // All that may have some
    std::vector<bool> contested() const
    {
        std::vector<bool> isContested(_corners.size());
        // Comparing neighbours is enough: if a rival lies within the distance, so does the next
        // corner in the sorted list. The distance along the axis is at most the real one, so a
        // corner may be marked without having a rival, but none with a rival is missed.
        for (size_t side = 0; side < _sides.size(); ++side)
            for (size_t i = 1; i < _onSide[side].size(); ++i)
                if (const quint32 before = _onSide[side][i - 1], after = _onSide[side][i];
                    along(side, after) - along(side, before) < kCompetingDistance)
                    isContested[before] = isContested[after] = true;
        return isContested;
    }
    template <class F> void forEach(quint32 corner, F f) const
    {
        // A rival that shares both sides is reported twice, so the function passed in must bear
        // repetition.
        for (size_t drawn : {_corners[corner].first, _corners[corner].second}) {
            const size_t side = _sameSides[drawn];
            const float place = along(side, corner);
            // The bisection picks a window along the axis; the real distance is tested afterwards.
            auto rival = std::lower_bound(
                _onSide[side].begin(), _onSide[side].end(), place - kCompetingDistance,
                [&](quint32 other, float from) { return along(side, other) < from; });
            for (; rival != _onSide[side].end() && along(side, *rival) <= place + kCompetingDistance; ++rival)
                if (*rival != corner
                    && distance(_corners[*rival].place, _corners[corner].place) < kCompetingDistance)
                    f(*rival);
        }
    }

private:
    // Position on the longer axis of the side's box. Values are comparable only for the same side,
    // as another may use the other axis.
    float along(size_t side, quint32 corner) const
    {
        const Rect &box = _sides[side].line->boundingBox();
        return box.width() > box.height() ? _corners[corner].place.x : _corners[corner].place.y;
    }

    // Held by reference and by number: both lists must outlive this object and keep their order.
    const Corners &_corners;
    const Sides &_sides;
    const std::vector<size_t> _sameSides;
    std::vector<std::vector<quint32>> _onSide;
};

std::vector<bool> findBeatenCorners(const Corners &corners, const Sides &sides, const BoxIndex &places)
{
    const Rivals rivals(corners, sides, findSameSides(sides, places));
    std::vector<std::pair<decltype(rankOf(corners[0], sides)), quint32>> contested;
    const std::vector<bool> isContested = rivals.contested();
    for (size_t i = 0; i < corners.size(); ++i)
        if (isContested[i])
            contested.emplace_back(rankOf(corners[i], sides), quint32(i));
    // Equal ranks are settled by the number of the corner.
    std::sort(contested.begin(), contested.end());
    std::vector<bool> isBeaten(corners.size());
    // Goes from the best rank down, and a beaten corner beats nobody. If A beats B, and C is near
    // B but not near A, C stays. A winner cannot be beaten later, because its rivals are out
    // already.
    for (const auto &[rank, corner] : contested)
        if (!isBeaten[corner])
            rivals.forEach(corner, [&](quint32 rival) { isBeaten[rival] = true; });
    return isBeaten;
}

} // namespace

void findLineAngles(AdornmentRun &run)
{
    const Sides sides = findSides(run);
    std::vector<Rect> boxes;
    for (const Side &side : sides)
        boxes.push_back(reachOf(*side.line, LineElement::kMaxDistanceToIntersectPoint));
    const BoxIndex places(std::move(boxes));
    Corners corners = findCorners(run, sides, places);
    const std::vector<bool> isBeaten = findBeatenCorners(corners, sides, places);
    QHash<ShapeAdornments *, size_t> counts;
    // Counts beaten corners as well, so the reserved room is an upper bound.
    for (const Corner &corner : corners)
        ++counts[sides[corner.first].shape];
    for (auto [shape, count] : counts.asKeyValueRange())
        if (shape)
            shape->lineAngles.reserve(count);
    for (size_t i = 0; i < corners.size(); ++i) {
        const Corner &corner = corners[i];
        const Side &first = sides[corner.first], &second = sides[corner.second];
        if (!first.shape || isBeaten[i])
            continue;
        first.shape->lineAngles.push_back(
            {first.line, second.line, corner.end1, corner.end2, corner.place, corner.angle});
        first.shape->lineAngles.back().setIntersectedElements(*first.edge, *second.edge);
    }
}

} // namespace vardel
