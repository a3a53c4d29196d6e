/*
 * Gives elements their common behaviour, built on four points: start, middle, end and origin.
 * Changing these points only marks the element dirty; finalizeGeometry() then has the concrete
 * kind rebuild its bounding box and snap points, so it must run before those are read. The methods
 * that pick a near or far end serve those that trim or extend, and the choice among intersections
 * serves the fillet test. Storing runs through fields(), one list for both directions, on which
 * backup() and restore() build a round trip as text.
 */
#include "model/elements/Element.h"

#include "core/Geometry.h"
#include "core/JsonText.h"
#include "model/FieldArchive.h"
#include "model/elements/ArcElement.h"
#include "model/elements/ElementJson.h"
#include "model/elements/Lists.h"

#include <nlohmann/json.hpp>

namespace vardel {

using namespace geometry;

// The items come first, since the common box is worked out from them. When areValid() refuses the
// list, the box keeps its former value.
void BisectCollection::finalizeGeometry()
{
    for (const ElementPtr &item : items)
        if (!item->isDeleted)
            item->finalizeGeometry();
    if (areValid(items))
        boundingBox = boundingBoxOf(items);
}

// The box is rebuilt before the snap points, so a kind may derive the latter from it. The flag is
// cleared last.
void Element::finalizeGeometry()
{
    updateBoundingBox();
    updateSnapPoints();
    _dirty = false;
}

Points Element::boundingBoxCornerPoints() const
{
    if (!isValid())
        return {};
    const auto corners = _boundingBox.points();
    return {corners.begin(), corners.end()};
}

// Near-vertical elements are judged by y, because a tiny difference in x would otherwise decide.
// From (5,1) to (2,7) the answer is (2,7); from (3,1) to (3,4) it is (3,4).
Point Element::mathStart() const
{
    const bool isVertical = isEqual(_start.x, _end.x, kEqualityTolerance);
    return (isVertical ? _end.y > _start.y : _start.x > _end.x) ? _end : _start;
}

Point Element::mathEnd() const
{
    return pointsAreEqual(mathStart(), _start) ? _end : _start;
}

void Element::rotate(Point origin, double radians)
{
    for (Point *point : {&_start, &_mid, &_end, &_origin})
        *point = point->rotated(origin, radians);
    // The snap points turn along with the element, but the bounding box does not; it stays stale
    // until finalizeGeometry().
    for (Point &point : _snapPoints)
        point = point.rotated(origin, radians);
    _dirty = true;
}

// Reflects across the line x = 0, not across the element's own middle, so an element away from
// that line also changes its place. Snap points and box are left as they were until
// finalizeGeometry().
void Element::mirror()
{
    for (Point *point : {&_start, &_mid, &_end, &_origin})
        point->x = -point->x;
    _dirty = true;
}

void Element::flipVertical()
{
    for (Point *point : {&_start, &_mid, &_end, &_origin})
        point->y = -point->y;
    _dirty = true;
}

// The largest double lets a search for the smallest distance pass over kinds that do not override
// this.
double Element::shortestDistanceToPoint(Point) const
{
    return std::numeric_limits<double>::max();
}

bool Element::isCloseToEndpoint(Point point) const
{
    return hasEnds() && isValid()
        && (point.closeTo(_start, kPointDistanceEqualityTolerance)
            || point.closeTo(_end, kPointDistanceEqualityTolerance));
}

bool Element::isConnectedToEndpoint(Point point) const
{
    return hasEnds() && isValid()
        && (point.closeTo(_start, kReasonableEqualityTolerance)
            || point.closeTo(_end, kReasonableEqualityTolerance));
}

// Direction counts: the same line drawn from the other end is not equivalent. Identity and the
// deleted mark are not compared.
bool Element::isEquivalentTo(const Element &other) const
{
    return type() == other.type() && pointsAreEqual(_start, other._start) && pointsAreEqual(_end, other._end)
        && pointsAreEqual(_origin, other._origin) && edgeStyle == other.edgeStyle;
}

// Both directions are taken from end to start, and a negative difference is lifted by a full turn:
// theirs 0.5 and ours 2 give -1.5, hence about 4.78. Swapping the two elements therefore changes
// the result.
float Element::angleBetween(const Element &other) const
{
    const double theirs = other._end.radiansTo(other._start), ours = _end.radiansTo(_start);
    return float(theirs < ours ? theirs - ours + kTwoPi : theirs - ours);
}

// Measures how far the two are from running in opposite directions: 0 for opposite, pi for the
// same direction. Angles of 90 and 270 degrees both give 90, which is why isPerpendicularTo() need
// not care how the lines were drawn.
float Element::minimumAngleBetween(const Element &other) const
{
    return float(std::abs(kPi - angleBetween(other)));
}

bool Element::isPerpendicularTo(const Element &other, float degreesAllowance) const
{
    return isValid() && other.isValid()
        && degreesAllowance >= std::abs(90 - radiansToDegrees(minimumAngleBetween(other)));
}

// Answers the end on a tie, and an invalid point when something needed is invalid;
// findPointOfIntersectionWith() relies on the latter.
Point Element::findClosestLineSegmentPoint(Point point) const
{
    if (!isValid() || !point.isValid() || !_start.isValid() || !_end.isValid())
        return {};
    return distance(point, _start) < distance(point, _end) ? _start : _end;
}

Point Element::findFarthestLineSegmentPoint(Point point) const
{
    if (!isValid() || !point.isValid())
        return {};
    return distance(point, _start) > distance(point, _end) ? _start : _end;
}

// The neighbour only decides when the point is equally far from both ends; then the end nearer to
// the neighbour's far end wins. For (0,0) to (10,0), point (5,0) and a neighbour from there to
// (8,6), the distances are 10 and about 6.3, so the answer is (10,0).
Point Element::findFarthestLineSegmentPoint(Point point, const LineElement &neighbour) const
{
    constexpr double kNear = kPointDistanceEqualityTolerance;
    if (!isValid() || !point.isValid())
        return {};
    if (_start.closeTo(point, kNear))
        return _end;
    if (_end.closeTo(point, kNear))
        return _start;
    Point other;
    if (neighbour.start().closeTo(point, kNear))
        other = neighbour.end();
    else if (neighbour.end().closeTo(point, kNear))
        other = neighbour.start();
    const double toStart = distance(point, _start), toEnd = distance(point, _end);
    if (other.isValid() && isEqual(toStart, toEnd, kDoubleEqualityTolerance))
        return distance(_start, other) > distance(_end, other) ? _end : _start;
    return toStart > toEnd ? _start : _end;
}

Point Element::getOppositePoint(Point point) const
{
    return _start.equals(point) ? _end : _end.equals(point) ? _start : Point();
}

// Returns early when an end already lies there, so the element is not marked dirty for nothing. On
// a tie the end moves.
void Element::adjustNearestEndToPoint(Point point)
{
    if (!point.isValid() || !isValid() || point.equals(_start) || point.equals(_end))
        return;
    distance(_start, point) < distance(_end, point) ? setStart(point) : setEnd(point);
}

void Element::adjustNearestEndToOffsetFromPoint(Point point, float offset)
{
    if (!point.isValid() || !isValid())
        return;
    const bool startIsNearer = distance(point, _start) < distance(point, _end);
    const Point farthest = findFarthestLineSegmentPoint(point);
    const double away = distance(point, farthest);
    // Zero means that both ends lie on the point: there is no direction to move along, and the
    // division below would fail.
    if (away == 0)
        return;
    // Walks from the point toward the far end by the offset. With the point (0,0), the far end
    // (10,0) and offset 2, the part is 0.2 and the near end goes to (2,0).
    const float part = float(offset / away);
    const Point moved{part * farthest.x + (1 - part) * point.x, part * farthest.y + (1 - part) * point.y};
    startIsNearer ? setStart(moved) : setEnd(moved);
}

void Element::adjustNearestEndToSide(const Element &dividing, Point sidePoint, Point newEndpoint)
{
    if (!isValid() || !dividing.isValid() || !sidePoint.isValid() || !newEndpoint.isValid()
        || newEndpoint.equals(_start) || newEndpoint.equals(_end))
        return;
    // Used as it stands when a dividing line has both ends on one side; on a tie the start counts
    // as nearer.
    const bool isStartNearer = !(distance(sidePoint, _end) < distance(sidePoint, _start));
    bool movesStart = isStartNearer;
    if (const auto *line = as<LineElement>(&dividing)) {
        const auto side = [line](Point p) {
            // The sign of the cross product tells the side. For a divider from (0,0) to (0,10) it
            // is -10 times x: an element from (-4,5) to (6,5) has signs 1 and -1, and a side point
            // (3,5) has -1, so the start moves.
            const double cross = (line->end().y - p.y) * (line->start().x - p.x)
                - (line->start().y - p.y) * (line->end().x - p.x);
            return (cross > 0) - (cross < 0);
        };
        if (side(_start) != side(_end))
            movesStart = side(_start) != side(sidePoint);
    } else if (const auto *arc = as<ArcElement>(&dividing)) {
        // Only the nearer end is tested against the arc. If it already shares the side of the side
        // point, the other end has to move.
        if (arc->isPointOnConcaveSide(isStartNearer ? _start : _end) == arc->isPointOnConcaveSide(sidePoint))
            movesStart = !isStartNearer;
    } else {
        return;
    }
    movesStart ? setStart(newEndpoint) : setEnd(newEndpoint);
}

Point Element::findPointOfIntersectionWith(
    const Element &other, Point hitPoint, bool mustAlreadyIntersect) const
{
    if (!isValid() || !isIntersectable() || !other.isValid())
        return {};
    const Points points = getIntersections(other, mustAlreadyIntersect);
    if (points.size() == 1)
        return points[0];
    // With no intersection, or more than two, there is no choice to make and the answer is an
    // invalid point.
    if (points.size() != 2)
        return {};
    if (hitPoint.isValid())
        return distance(points[0], hitPoint) < distance(points[1], hitPoint) ? points[0] : points[1];
    // How far both would have to grow; NaN when one has no ends, and then the second point it is.
    const auto gap = [&](Point p) {
        const Point ours = findClosestLineSegmentPoint(p), theirs = other.findClosestLineSegmentPoint(p);
        return ours.isValid() && theirs.isValid() ? distance(p, ours) + distance(p, theirs) : kNaN;
    };
    return gap(points[0]) < gap(points[1]) ? points[0] : points[1];
}

bool Element::filletsTo(const Element &other) const
{
    // Passing false also finds where the two would meet if they were longer. The meeting point
    // must then lie within reach of one of this element's own ends; the other's ends are not
    // measured.
    const Point meeting = findPointOfIntersectionWith(other, {}, false);
    if (!meeting.isValid() || (distance(meeting, _start) > kReach && distance(meeting, _end) > kReach))
        return false;
    return type() != ElementType::Line || other.type() != ElementType::Line
        || !areLinesParallel(_start, _end, other._start, other._end);
}

// On a tie the earlier of start, middle and end wins. If no distance is smaller than the float
// maximum, the point stays invalid.
std::pair<Point, float> Element::findSnapPoint(Point pagePoint) const
{
    std::pair<Point, float> best{{}, std::numeric_limits<float>::max()};
    for (Point point : {_start, _mid, _end})
        if (const float away = float(distance(pagePoint, point)); away < best.second)
            best = {point, away};
    return best;
}

// The ends are asked before the middle, so on an element shorter than the tolerance the middle is
// reported as an end.
ElementPointType Element::pointTypeOf(Point point) const
{
    constexpr double kNear = kPointDistanceEqualityTolerance;
    return point.closeTo(_start, kNear) ? ElementPointType::Start
        : point.closeTo(_end, kNear)    ? ElementPointType::End
        : point.closeTo(_mid, kNear)    ? ElementPointType::Mid
                                        : ElementPointType::None;
}

QByteArray Element::backup()
{
    finalizeGeometry();
    return dumpJson(writeElement(*this));
}

// Reading assigns field by field, so a failure half way would leave a mixture of old and new. The
// trial on a throwaway element brings out the error beforehand.
void Element::restore(const QByteArray &text)
{
    const Json json = parseJson(text);
    readElement(json); // throws before anything has changed
    read(json);
    finalizeGeometry();
}

// Leaves the derived geometry stale; the caller has to finalise. The identity stays, as it is not
// among the fields.
void Element::read(const Json &json)
{
    FieldArchive ar = FieldArchive::reader(json);
    fields(ar);
    _dirty = true;
}

void Element::fields(FieldArchive &ar)
{
    ar("origin", _origin);
    ar("start", _start);
    ar("end", _end);
    // The kind is fixed by the class, so there is no member to read it into; readElement()
    // evaluates it before the object exists.
    ar.derived("type", nameOf(type()));
    ar("isDeleted", isDeleted);
    ar("edgeStyle", edgeStyle);
}

// A deleted line reads "X Line"; otherwise the text starts with the blank.
QString Element::toString() const
{
    return QString("%1 %2").arg(isDeleted ? "X" : "", nameOf(type()));
}

QString Element::toShortString() const
{
    return QString(nameOf(type())).toLower() + ' ' + uuid.toString(QUuid::WithoutBraces);
}

} // namespace vardel
