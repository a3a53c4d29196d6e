/*
 * Finds the closed faces of a drawing by walking round them. cornersOf gives ends that lie close
 * together one number, Ways sorts what leaves each corner by direction, and facesOf follows next
 * from way to way until it is back where it began. Sides that lead nowhere are taken out before.
 * The sign of areaOf then tells a face, walked clockwise, from the border of the world outside,
 * walked the other way.
 */
#include "shapes/Faces.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Tolerances.h"
#include "shapes/Vertices.h"

namespace vardel {

using namespace geometry;

// Gives two entries for each element, 2 i for its start and 2 i + 1 for its end, the numbering
// that Ways relies on. Places that touch no element shorter than kLongSide are joined up to
// kNearlyMeets apart. Numbers may have holes, since a group keeps only its lowest.
std::vector<size_t> cornersOf(const ElementList &elements)
{
    VertexSet places;
    std::vector<size_t> corners;
    std::vector<bool> isWide;
    for (const ElementPtr &element : elements)
        for (const Point end : {element->start(), element->end()}) {
            corners.push_back(places.add(Vertex(end)));
            isWide.resize(places.size(), true);
            if (element->length() < kLongSide)
                isWide[corners.back()] = false;
        }
    const std::vector<Vertex> &at = places.vertices();
    std::vector<size_t> joined(at.size()), fromLeft; // each place leads to the first of its corner
    for (size_t i = 0; i < at.size(); ++i) {
        joined[i] = i;
        if (isWide[i])
            fromLeft.push_back(i);
    }
    std::sort(fromLeft.begin(), fromLeft.end(), [&](size_t a, size_t b) { return at[a].x < at[b].x; });
    const auto firstOf = [&](size_t place) {
        while (joined[place] != place)
            place = joined[place] = joined[joined[place]];
        return place;
    };
    // The order by x lets the inner search stop at the first place too far right. Joining carries
    // on from place to place, so the outer ones of a corner may lie farther apart than
    // kNearlyMeets.
    for (auto i = fromLeft.begin(); i != fromLeft.end(); ++i)
        for (auto j = i + 1; j != fromLeft.end() && at[*j].x - at[*i].x <= kNearlyMeets; ++j)
            if (std::hypot(at[*j].x - at[*i].x, at[*j].y - at[*i].y) <= kNearlyMeets) {
                const auto [first, second] = std::minmax({firstOf(*i), firstOf(*j)});
                joined[second] = first;
            }
    for (size_t &corner : corners)
        corner = firstOf(corner);
    return corners;
}

namespace {

// The direction in which an element leaves one of its ends, as seen a little way along it.
double directionFrom(const Element &element, bool fromStart)
{
    const Point from = fromStart ? element.start() : element.end();
    const auto *arc = as<ArcElement>(&element);
    if (!arc)
        return from.radiansTo(fromStart ? element.end() : element.start());
    // An angle of 1 / radius is an arc length of 1, but the look never goes past the middle of the
    // arc: with radius 4 and a sweep of 0.3 it is 0.15, not 0.25.
    const float along = std::min(arc->sweep() / 2, 1 / arc->radius());
    const float angle = fromStart ? arc->angleStart() + along : arc->angleEnd() - along;
    return from.radiansTo(polarCoordinate(arc->origin(), arc->radius(), angle));
}

// Each element is two ways: 2 i from its start to its end, 2 i + 1 back.
class Ways
{
public:
    explicit Ways(const ElementList &elements)
        : _from(cornersOf(elements))
    {
        _leaving.resize(_from.size());
        for (size_t way = 0; way < _from.size(); ++way)
            if (_from[way] != _from[way ^ 1]) // too short to lead anywhere
                _leaving[_from[way]].push_back(way);
        // Must come before the sorting, because liesLeftOf follows corners with exactly two ways,
        // and loose ends would add to their number.
        dropLooseEnds();
        std::vector<double> directions;
        // The circle ends a little beyond 180 degrees, so that no usual direction lies on both sides of its
        // end.
        constexpr double kBeyond = 0.05;
        for (size_t way = 0; way < _from.size(); ++way) {
            const double direction = directionFrom(*elements[way / 2], way % 2 == 0);
            // A direction of -3.13 becomes about 3.153 and so sorts beside 3.13, which points
            // nearly the same way.
            directions.push_back(direction < kBeyond - kPi ? direction + kTwoPi : direction);
        }
        for (auto &ways : _leaving) {
            std::sort(
                ways.begin(), ways.end(), [&](size_t a, size_t b) { return directions[a] < directions[b]; });
            for (size_t i = 1; i < ways.size(); ++i)
                if (directions[ways[i]] - directions[ways[i - 1]] < kParallelAngleToleranceRadians
                    && liesLeftOf(ways[i - 1], ways[i], elements))
                    std::swap(ways[i - 1], ways[i]);
        }
    }

    bool leadsOn(size_t way) const
    {
        const auto &ways = _leaving[_from[way]];
        return std::find(ways.begin(), ways.end(), way) != ways.end();
    }
    // Keeps the face on the right hand.
    size_t next(size_t way) const
    {
        // Both ways of a side are kept or dropped together, so the way back is found here if way
        // itself leads on. Its neighbour counter-clockwise is the sharpest turn to the right.
        const size_t back = way ^ 1;
        const auto &ways = _leaving[_from[back]];
        const auto place = std::find(ways.begin(), ways.end(), back) + 1;
        return place == ways.end() ? ways.front() : *place;
    }

private:
    // Two lines whose ends merely lie close together can lead the same way, side by side. They may even
    // cross: then it counts where the shorter one leads on to.
    bool liesLeftOf(size_t way, size_t other, const ElementList &elements) const
    {
        const Element &line = *elements[way / 2], &reference = *elements[other / 2];
        if (line.type() != ElementType::Line || reference.type() != ElementType::Line)
            return false;
        const auto endOf = [&](size_t way) {
            return way % 2 == 0 ? elements[way / 2]->end() : elements[way / 2]->start();
        };
        // The longer line serves as the reference. Swapping the two turns the question round,
        // hence the opposite sign in the answer.
        const bool isShorter = line.length() <= reference.length();
        if (!isShorter)
            std::swap(way, other);
        const Point from = endOf(other ^ 1), to = endOf(other);
        double aside = 0;
        // aside is the distance of the far end from the reference, above 0 on its left. While that
        // is too little to tell and the path does not branch, the next side is tried; the limit on
        // steps ends this on a ring.
        for (size_t steps = 0; steps < elements.size(); ++steps) {
            const Point far = endOf(way);
            aside = ((double(to.x) - from.x) * (double(far.y) - from.y)
                     - (double(to.y) - from.y) * (double(far.x) - from.x))
                / from.distance(to);
            const auto &ways = _leaving[_from[way ^ 1]];
            if (std::abs(aside) > kMeets || ways.size() != 2)
                break;
            way = ways[0] == (way ^ 1) ? ways[1] : ways[0];
        }
        return isShorter ? aside > 0 : aside < 0;
    }

    void dropLooseEnds()
    {
        std::vector<size_t> loose;
        for (size_t corner = 0; corner < _leaving.size(); ++corner)
            loose.push_back(corner);
        // Taking out a way may leave a single one at its other corner, which is therefore looked
        // at again.
        while (!loose.empty()) {
            auto &ways = _leaving[loose.back()];
            loose.pop_back();
            if (ways.size() != 1)
                continue;
            const size_t back = ways.front() ^ 1;
            ways.clear();
            std::erase(_leaving[_from[back]], back);
            loose.push_back(_from[back]);
        }
    }

    std::vector<size_t> _from; // the corner that a way leaves
    std::vector<std::vector<size_t>> _leaving; // the ways from a corner, counter-clockwise
};

} // namespace

double areaOf(const Face &face, const ElementList &elements)
{
    double doubled = 0;
    Point first, last;
    // Adds twice the signed area between a step and the x axis: the corners (0,0), (0,1), (1,1),
    // (1,0) give 0 + 2 + 0 + 0, an area of 1.
    const auto goOnTo = [&](Point next) {
        if (last.isValid())
            doubled += (double(next.x) - last.x) * (double(next.y) + last.y);
        else
            first = next;
        last = next;
    };
    for (const auto &[i, isForward] : face) {
        const Element &element = *elements[i];
        goOnTo(isForward ? element.start() : element.end());
        if (const auto *arc = as<ArcElement>(&element)) {
            Points points = calculatePolygonPointsForAnArcByNumberOfPoints(*arc);
            if (!isForward)
                std::reverse(points.begin(), points.end());
            std::for_each(points.begin(), points.end(), goOnTo);
        }
        goOnTo(isForward ? element.end() : element.start());
    }
    goOnTo(first);
    return doubled / 2;
}

std::vector<Face> facesOf(const ElementList &elements)
{
    const Ways ways(elements);
    std::vector<Face> faces;
    std::vector<bool> isPassed(2 * elements.size());
    for (size_t first = 0; first < isPassed.size(); ++first) {
        if (isPassed[first] || !ways.leadsOn(first))
            continue;
        Face face;
        // No two ways have the same next one, so the walk ends at first. A square with a diagonal
        // has 10 ways: 3 round each triangle, and 4 round the outside, whose area is below 0.
        for (size_t way = first; !isPassed[way]; way = ways.next(way)) {
            isPassed[way] = true;
            face.push_back({way / 2, way % 2 == 0});
        }
        if (areaOf(face, elements) > 0)
            faces.push_back(std::move(face));
    }
    return faces;
}

} // namespace vardel
