/*
 * Finds where the live, intersectable elements of a run meet and stores the points with both
 * partners. Candidates come from a box index, and a pair is tested once, from its lower number.
 * Each list is then sorted along the wider side of its element's box and thinned. The
 * nearest-point search at the top of the chain relies on that sorting, so both must choose the
 * axis by the same rule.
 */
#include "adornments/AdornmentRun.h"
#include "adornments/ElementIndex.h"
#include "model/elements/ArcElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

// Lines that go on from each other do not cross, nor do arcs of one circle. Turned by any angle they are so
// but for rounding, which must not decide.
static bool areOfOneCurve(const Element &a, const Element &b)
{
    constexpr float kNear = kReasonableEqualityTolerance;
    if (a.type() != b.type())
        return false;
    if (const auto *arc = as<ArcElement>(&a)) {
        const auto &other = static_cast<const ArcElement &>(b);
        return arc->origin().closeTo(other.origin(), kNear)
            && std::abs(arc->radius() - other.radius()) <= kNear;
    }
    const auto *longer = as<LineElement>(&a), *shorter = as<LineElement>(&b);
    // After the swap the shorter line is tested against the longer one, whose direction is less
    // disturbed by rounding.
    if (longer && longer->length() < shorter->length())
        std::swap(longer, shorter);
    if (!longer)
        return false;
    // The ends of one that lies across differ in their distance from the other.
    const Point along = longer->end() - longer->start(), to = shorter->end() - shorter->start();
    // The cross product divided by the longer length is the difference between the distances of
    // the two ends from the longer line. If both ends lie within kNear, on opposite sides at
    // worst, that is 2 kNear, or 4 when squared. The limit of 5 thus leaves room for rounding, and
    // the costlier projection is spared for lines that clearly lie across.
    const float across = along.x * to.y - along.y * to.x;
    if (across * across > 5 * kNear * kNear * (along.x * along.x + along.y * along.y))
        return false;
    const auto isOnLine = [longer](Point point) { return distance(longer->project(point), point) <= kNear; };
    return isOnLine(shorter->start()) && isOnLine(shorter->end());
}

// The arcs of each oval, which only go on from each other.
static QHash<const Element *, const Element *> arcsOfOvals(const ElementList &elements)
{
    QHash<const Element *, const Element *> ovals;
    for (const ElementPtr &element : elements) {
        const ElementList *members = element->elements();
        if (!members || element->isDeleted)
            continue;
        // Other containers are searched in turn, so ovals nested in them are found too; arcs
        // outside an ellipse get no entry.
        if (element->type() != ElementType::Ellipse)
            ovals.insert(arcsOfOvals(*members));
        else
            for (const ElementPtr &arc : *members)
                ovals.insert(arc.get(), element.get());
    }
    return ovals;
}

static Points crossingsOf(const Element &a, const Element &b)
{
    // Two elements that are not arcs keep their computed crossings. With an arc involved, or with
    // no crossing found, the ends that lie on the other element are gathered too.
    Points crossings = a.getIntersections(b, true);
    if (!crossings.empty() && a.type() != ElementType::Arc && b.type() != ElementType::Arc)
        return crossings;
    // Where one ends on the other they meet, and only once; whether rounding lets them cross there is chance.
    Points touching;
    for (const auto &[one, other] : {std::pair(&a, &b), std::pair(&b, &a)})
        for (const Point end : {one->start(), one->end()})
            if (other->isConnectedToEndpoint(end)
                || other->shortestDistanceToPoint(end) <= kReasonableEqualityTolerance)
                touching.push_back(end);
    // An end that touches replaces the computed crossings within a quarter inch of it, so one
    // meeting is not told twice.
    std::erase_if(crossings, [&touching](Point crossing) {
        return std::any_of(touching.begin(), touching.end(), [crossing](Point end) {
            return end.closeTo(crossing, kOneQuarterInch);
        });
    });
    crossings.insert(crossings.end(), touching.begin(), touching.end());
    return crossings;
}

static bool isWide(const Element &element)
{
    return element.boundingBox().width() > element.boundingBox().height();
}

Point ElementCrossings::findNearest(Point point) const
{
    // Must be the axis by which dropRepeated sorted the points, or the bisection starts at the
    // wrong place.
    const auto place = [isWide = isWide(*element)](Point p) { return isWide ? p.x : p.y; };
    const auto middle = std::lower_bound(
        points.begin(), points.end(), point, [&](Point a, Point b) { return place(a) < place(b); });
    Point nearest;
    double best = std::numeric_limits<double>::infinity();
    const auto isNear = [&](Point crossing) { // false: nor are those behind it
        if (const double away = distance(crossing, point); away < best)
            best = away, nearest = crossing;
        // The distance along one axis is at most the full distance. If the best so far is 3 and
        // this crossing is 5 away along the axis, those farther out cannot be nearer, and the walk
        // ends.
        return std::abs(place(crossing) - place(point)) < best;
    };
    for (auto it = middle; it != points.end() && isNear(*it);)
        ++it;
    for (auto it = middle; it != points.begin() && isNear(*std::prev(it));)
        --it;
    // Still the default point when the element has no crossings.
    return nearest;
}

// Of several points within 1/16 inch one is left, whichever was found first.
static void dropRepeated(Points &points, bool isWide)
{
    const auto place = [isWide](Point point) { return isWide ? point.x : point.y; };
    std::sort(points.begin(), points.end(), [&](Point a, Point b) { return place(a) < place(b); });
    // The kept points are packed at the front of the same list. The count never passes the point
    // being read, so nothing unread is overwritten.
    size_t count = 0;
    for (const Point point : points) {
        bool isKnown = false;
        for (size_t i = count; i-- > 0 && !isKnown;) {
            // The list is sorted, so kept points before this one are at least as far off along the
            // axis.
            if (place(point) - place(points[i]) > kPointDistanceEqualityTolerance)
                break;
            isKnown = points[i].closeTo(point, kPointDistanceEqualityTolerance);
        }
        if (!isKnown)
            points[count++] = point;
    }
    points.resize(count);
}

static float reachFrom(const Element &element)
{
    return reachOf(element).width() - element.boundingBox().width();
}

void findIntersections(AdornmentRun &run)
{
    std::vector<ElementCrossings> &found = run.result.intersections;
    std::vector<BoxIndex::Thing> reaches;
    for (const ElementPtr &element : run.elements)
        if (element->isIntersectable() && isLive(*element)) {
            // Both lists grow together: a number that the box index returns is also the place in
            // found.
            found.push_back({element, {}});
            reaches.push_back({reachOf(*element)});
            if (element->type() == ElementType::Line)
                reaches.back().start = element->start(), reaches.back().end = element->end();
        }
    const BoxIndex places(reaches);
    const auto ovals = arcsOfOvals(run.context.drawing.elements);
    for (size_t i = 0; i < found.size(); ++i) {
        run.checkStop();
        const Element &element = *found[i].element;
        const Element *oval = ovals.value(&element);
        // The box of a slanting line covers much that is far from it, so lines are looked up along
        // their course.
        const std::vector<size_t> near = element.type() == ElementType::Line
            ? places.findAlong(element.start(), element.end(), reachFrom(element))
            : places.find(reaches[i].box);
        for (size_t k : near) {
            const Element &other = *found[k].element;
            // Skips the element itself and pairs already handled from the other side. Arcs of one
            // oval are skipped too; the null test keeps elements outside ovals from counting as
            // one oval.
            if (k <= i || areOfOneCurve(element, other) || (oval && ovals.value(&other) == oval))
                continue;
            const auto add = [&](Point crossing) {
                found[i].points.push_back(crossing);
                found[k].points.push_back(crossing);
            };
            bool doCross = false; // nearly always two lines, and grids have millions of such places
            if (element.type() == ElementType::Line && other.type() == ElementType::Line) {
                const Point crossing = findLineIntersection(
                    element.start(), element.end(), other.start(), other.end(), &doCross);
                if (doCross)
                    add(crossing);
            }
            // Also reached by two lines without a proper crossing, since one may end on the other.
            if (!doCross)
                std::ranges::for_each(crossingsOf(element, other), add);
        }
        // The list is complete by now: partners with lower numbers added their points in earlier
        // rounds, and those with higher numbers in this one.
        dropRepeated(found[i].points, isWide(element));
    }
}

} // namespace vardel
