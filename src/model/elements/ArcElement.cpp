/*
 * Describes an arc twice: by centre, radius and two angles, and by its start, middle and end
 * points. Operations change one description and then finalise or mark the arc dirty, so the rest
 * can follow. The arc runs from the start angle upwards to the end angle, wrapping past a full
 * turn if need be. Crossings are computed on full circles and then filtered by what lies on the
 * arc, and the cutting methods build new arcs from the angles of the cut points.
 */
#include "model/elements/ArcElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"
#include "model/elements/Crossings.h"

namespace vardel {

using namespace geometry;

ArcElement::ArcElement(Point center, float radius, float startRadians, float endRadians)
{
    _radius = radius;
    _angleStart = float(normalizeAngleRadians(startRadians));
    _angleEnd = float(normalizeAngleRadians(endRadians));
    // Centre and radius have to be in place before pointAt can put the ends on the circle.
    _origin = center;
    _start = pointAt(_angleStart);
    _end = pointAt(_angleEnd);
    finalizeGeometry();
}

ArcElement::ArcElement(const ArcElement &other)
    : RoundElement(other)
{
    finalizeGeometry();
}

void ArcElement::updateBoundingBox()
{
    if (isValid() && _mid.isValid()) {
        const auto [left, right] = std::minmax({_start.x, _end.x, _mid.x});
        const auto [top, bottom] = std::minmax({_start.y, _end.y, _mid.y});
        _boundingBox = {top, left, bottom, right};
        // The three points miss the places where the circle reaches furthest, so each quarter turn
        // within the sweep is added. With radius 10 from 30 to 110 degrees, the middle at 70 and
        // the end at 110 both reach 9.4 in y, but the arc reaches 10 at 90.
        for (int quarter = 0; quarter < 4; ++quarter)
            if (const double angle = quarter * kPiOver2; isAngleBetweenStartAndEndAngles(angle))
                _boundingBox.adjustRectangle(pointAt(angle));
        return;
    }
    // An arc that is still incomplete gets a box of 10 by 10 around the first valid point, the
    // middle being preferred. With no valid point the box is left alone.
    for (Point point : {_mid, _end, _start})
        if (point.isValid()) {
            _boundingBox = {point.y - 5, point.x - 5, point.y + 5, point.x + 5};
            return;
        }
}

float ArcElement::sweep() const
{
    // An arc across the zero direction has the smaller end angle: from 350 to 10 degrees gives
    // -340, and a full turn more makes 20.
    const float sweep = _angleEnd - _angleStart;
    return sweep < 0 ? sweep + float(kTwoPi) : sweep;
}

bool ArcElement::isCircular() const
{
    // The start sets the measure, not _radius, so the answer stays the same while the radius is
    // being changed.
    const auto asFarAsStart = [this](Point point) {
        return isEqual(
            distance(_origin, _start), distance(_origin, point), double(kReasonableEqualityTolerance));
    };
    return _mid.isValid() && asFarAsStart(_end) && asFarAsStart(_mid);
}

bool ArcElement::isClockwise() const
{
    // The sign of a cross product around the middle. With start (1,0), middle (0,1) and end (-1,0)
    // it is 1 + 1 = 2, so not clockwise; with the ends swapped it is -2. Points in one line give 0
    // and count as not clockwise.
    return (_mid.y - _end.y) * (_start.x - _mid.x) - (_mid.y - _start.y) * (_end.x - _mid.x) < 0;
}

// Start and end must be set before the call. The middle is stored ahead of the direction test,
// which reads it, and the ends are swapped if needed so that the sweep from start to end passes
// through it.
void ArcElement::finalizeInitialArcGeometry(Point center, float radius, Point mid)
{
    setOrigin(center);
    setRadius(radius);
    _mid = mid;
    if (isClockwise())
        swapStartAndEnd();
    finalizeGeometry();
}

void ArcElement::updateEndAngle(float newEndAngle)
{
    _angleEnd = float(normalizeAngleRadians(newEndAngle));
    // The start is placed anew as well, so both ends lie on the current circle.
    _start = pointAt(_angleStart);
    _end = pointAt(_angleEnd);
    finalizeGeometry();
}

void ArcElement::offset(float deltaX, float deltaY)
{
    // A shift changes neither the radius nor the angles, so moving the points is enough.
    for (Point *point : {&_start, &_mid, &_end, &_origin})
        *point = point->moved(deltaX, deltaY);
    _dirty = true;
}

void ArcElement::offset(Point direction, float length)
{
    // Along the tangent in the middle, which is parallel to the chord.
    const float height = float(distance(midPoint(_start, _end), _mid));
    auto [from, to] = getOffsetLine(_start, _end, height);
    // The tangent may lie on either side of the chord. One side is tried, and if its middle misses
    // that of the arc, the other is taken.
    if (!midPoint(from, to).equals(_mid)) {
        const Segment other = getOffsetLine(_start, _end, -height);
        from = other.a, to = other.b;
    }
    const auto [dx, dy] = getOffsetDeltas(from, to, direction, length, 1000);
    offset(dx, dy);
}

void ArcElement::offsetAndResize(float length)
{
    if (!isValid() || !_origin.isValid())
        return;
    // Moves a point along its own ray from the centre. For an end at distance 12 on an arc of
    // radius 10, a length of 2 leads to 14, so its deviation from the circle is kept.
    const auto push = [&](Point &point) {
        point = calculatePoint(_origin, point, float(distance(_origin, point)) + length);
    };
    _radius += length;
    if (isCircular()) {
        for (Point *point : {&_start, &_end, &_mid})
            *point = calculatePoint(_origin, *point, _radius);
    } else { // its ends were brought to those of others
        push(_start), push(_end);
        // A middle that coincides with the centre has no direction to be pushed in.
        if (_mid.isValid() && distance(_origin, _mid) > kReasonableEqualityTolerance)
            push(_mid);
    }
    _dirty = true;
}

float ArcElement::length() const
{
    return isValid() ? float(distance(_start, _end)) : 0;
}

float ArcElement::linearLength() const
{
    return isValid() ? _radius * sweep() : 0;
}

bool ArcElement::containsPoint(Point point, double tolerance) const
{
    // The ends are accepted before the angle test, which rounding could make them fail.
    if (point.equals(_start) || point.equals(_end))
        return true;
    return std::abs(distance(point, _origin) - _radius) <= tolerance
        && isAngleBetweenStartAndEndAngles(angleOf(point));
}

bool ArcElement::canExtendTo(Point point) const
{
    // Only the distance to the full circle counts. The point may lie outside the sweep, as the arc
    // can grow to it.
    return std::abs(distance(point, _origin) - _radius) <= kPointOnArcTolerance;
}

double ArcElement::distanceOnArc(Point point1, Point point2) const
{
    // The difference is taken both ways round and the smaller one wins: between 350 and 10 degrees
    // these are 340 and 20, so 20 counts.
    const double between = normalizeAngleRadians(angleOf(point1) - angleOf(point2));
    return _radius * std::min(between, normalizeAngleRadians(-between));
}

bool ArcElement::isPointOnConcaveSide(Point point) const
{
    return isValid() && _mid.isValid() && point.isValid()
        && !LineElement(point, _origin).getIntersections(*this, true).empty();
}

Point ArcElement::getPointPerpendicularToPoint(Point point) const
{
    return isValid() && isCircular() && point.isValid() ? pointAt(angleBetweenPoints(_origin, point))
                                                        : Point();
}

Point ArcElement::getPointPerpendicularToPointBetweenEnds(Point point) const
{
    const float angle = angleBetweenPoints(_origin, point);
    return _angleStart <= angle && angle <= _angleEnd ? getPointPerpendicularToPoint(point) : Point();
}

Point ArcElement::getClosestPoint(Point point, bool mustBeOnArc) const
{
    // The line through the centre may meet the circle on both sides, so the crossing nearer to the
    // point is chosen. If none lies on the arc although one has to, the nearer end is returned;
    // without crossings the result is an invalid point.
    const Points crossings = LineElement(_origin, point).getIntersections(*this, false);
    Point best;
    for (Point crossing : crossings)
        if ((!mustBeOnArc || containsPoint(crossing))
            && (!best.isValid() || distance(crossing, point) < distance(best, point)))
            best = crossing;
    if (crossings.empty() || best.isValid())
        return best;
    return distance(_start, point) < distance(_end, point) ? _start : _end;
}

void ArcElement::adjustNearestEndToPoint(Point point)
{
    if (!point.isValid() || !isValid() || point.equals(_start) || point.equals(_end))
        return;
    // Nearest is measured along the circle here, not straight across.
    distanceOnArc(_start, point) < distanceOnArc(_end, point) ? setStart(point) : setEnd(point);
}

void ArcElement::adjustNearestEndToOffsetFromPoint(Point point, float offset)
{
    if (!point.isValid() || !isValid())
        return;
    const float angle = angleOf(point);
    // The offset is a length along the arc, turned into an angle by the radius: 5 on a radius of
    // 10 is 0.5 radians. A positive offset moves either end inwards from the point, which leaves a
    // gap.
    if (distance(point, _start) < distance(point, _end))
        setStart(pointAt(angle + offset / _radius));
    else
        setEnd(pointAt(angle - offset / _radius));
}

void ArcElement::extendByRadians(Point end, float angle)
{
    if (!end.isValid())
        return;
    // Both ends are tested before either moves, since the first change would affect the second
    // test. On a nearly closed arc both can match, and then both are extended.
    const bool atStart = end.closeTo(_start, kReasonableEqualityTolerance);
    const bool atEnd = end.closeTo(_end, kReasonableEqualityTolerance);
    if (atStart)
        setStart(pointAt(normalizeAngleRadians(_angleStart - angle)));
    if (atEnd)
        setEnd(pointAt(normalizeAngleRadians(_angleEnd + angle)));
    finalizeGeometry();
}

void ArcElement::extendAtStartByDistance(float distance)
{
    extendByRadians(_start, distance / _radius);
}

void ArcElement::extendAtEndByDistance(float distance)
{
    extendByRadians(_end, distance / _radius);
}

Points ArcElement::getIntersections(const Element &other, bool mustAlreadyIntersect) const
{
    // Lines and drop-ins work out the crossing themselves. They must not hand the same pair back,
    // or the calls would never end.
    if (other.type() == ElementType::Line || other.type() == ElementType::DropIn)
        return other.getIntersections(*this, mustAlreadyIntersect);
    CrossingPair found(other);
    const bool mustBeOnArc = mustAlreadyIntersect || found.isEllipse; // which cannot grow
    forEachArc(other, [&](const ArcElement &arc) {
        // The full circles are crossed. Unless the elements must already intersect, a crossing may
        // lie on the extension of either arc, but an ellipse has to contain it on one of its own
        // arcs.
        for (Point crossing : findCircleCircleIntersections(arc._origin, arc._radius, _origin, _radius))
            if ((!mustBeOnArc || arc.containsPoint(crossing))
                && (!mustAlreadyIntersect || containsPoint(crossing)))
                found.add(crossing);
    });
    return found.points;
}

Points ArcElement::findIntersectionsByLine(const LineElement &line) const
{
    CrossingPair found(line);
    for (Point crossing : findLineCircleIntersections(_origin, _radius, line.start(), line.end()))
        if (containsPoint(crossing) && line.containsPoint(crossing))
            found.add(crossing);
    // When no computed crossing passes both tests, an end of the arc that lies on the line still
    // counts.
    if (found.points.empty())
        for (Point end : {_start, _end})
            if (line.containsPoint(end))
                found.add(end);
    return found.points;
}

// Leaves this arc unchanged and returns new pieces. A half circle cut at 60 and 120 degrees gives
// 0 to 60 and 120 to 180 on the first side, and 60 to 120 on the second. With a single crossing
// the first side runs up to it and the second holds the rest.
BisectResult ArcElement::bisect(const Element &line, const EdgeStyleSetEntity &)
{
    constexpr double kTooShort = kPointDistanceEqualityTolerance;
    const auto *cut = as<LineElement>(&line);
    Points crossings = cut ? findIntersectionsByLine(*cut) : Points();
    // A line that merely touches one end cuts nothing off.
    if (crossings.empty()
        || (crossings.size() == 1 && (crossings[0].equals(_start) || crossings[0].equals(_end))))
        return {};
    const auto piece = [this](Point from, Point to) {
        auto arc = std::make_shared<ArcElement>(_origin, _radius, angleOf(from), angleOf(to));
        arc->edgeStyle = edgeStyle;
        return arc;
    };
    std::array<BisectCollection, 2> sides;
    auto &[outside, between] = sides;
    const auto fromStart = [this](Point point) {
        // The start is exactly 0 by definition. Rounding could otherwise put it just below the
        // start angle, which normalises to almost a full turn and would spoil the order.
        return point.equals(_start) ? 0 : normalizeAngleRadians(angleOf(point) - _angleStart);
    };
    if (crossings.size() == 2 && fromStart(crossings[0]) > fromStart(crossings[1]))
        std::swap(crossings[0], crossings[1]);
    const Point first = crossings[0], last = crossings.back();

    if (distance(_start, first) > kTooShort) {
        outside.items.push_back(piece(_start, first));
        outside.start = _start, outside.end = first;
    }
    if (crossings.size() == 1) {
        if (!first.closeTo(_end, kTooShort)) {
            between.items.push_back(piece(first, _end));
            between.start = first, between.end = _end;
        }
        return sides;
    }
    // Pieces shorter than the tolerance are left out, so a side can come back without items.
    if (!first.closeTo(last, kTooShort)) {
        between.items.push_back(piece(first, last));
        between.start = first, between.end = last;
    }
    if (!last.closeTo(_end, kTooShort)) {
        outside.items.push_back(piece(last, _end));
        outside.end = _end;
    }
    return sides;
}

// Unlike bisect, this shortens the arc itself to the part before the point and returns the part
// after it. It returns null, with nothing changed, if the point is off the arc or too close to an
// end.
ElementPtr ArcElement::splitByPoint(Point point, const EdgeStyleSetEntity &)
{
    if (!point.isValid() || isCloseToEndpoint(point) || !containsPoint(point))
        return {};
    // Built before setEnd, because it needs the old end.
    auto rest = std::make_shared<ArcElement>(_origin, _radius, angleOf(point), angleOf(_end));
    rest->edgeStyle = edgeStyle;
    setEnd(point);
    finalizeGeometry();
    return rest;
}

std::vector<HitResult> ArcElement::pointToElementInfo(const HitRequest &request)
{
    using Input = DesignCommandInputTypes;
    std::vector<HitResult> hits;
    const double away = shortestDistanceToPoint(request.pagePoint);
    if (request.wants(Input::Element) && away <= request.hitTolerance)
        hits.push_back({shared_from_this(), away, ElementPointType::Unknown, {}, {}, away});
    if (request.wants(Input::SnapPoint) || request.wants(Input::SnapPointOnLastElement))
        if (const auto [snap, toSnap] = findSnapPoint(request.pagePoint);
            snap.isValid() && toSnap <= request.hitTolerance)
            hits.push_back(
                {shared_from_this(), toSnap, pointTypeOf(snap), snap, {}, std::min(away, double(toSnap))});
    return hits;
}

bool ArcElement::isEquivalentTo(const Element &other) const
{
    if (!Element::isEquivalentTo(other))
        return false;
    const auto same = [](const ArcElement &a, const ArcElement &b) {
        return a._radius == b._radius && a._angleStart == b._angleStart && a._angleEnd == b._angleEnd
            && pointsAreEqual(a._mid, b._mid);
    };
    // The cast relies on the base comparison having turned away elements of another type.
    const auto &arc = static_cast<const ArcElement &>(other);
    // Copies are finalised.
    return allValid(_mid, arc._mid) ? same(*this, arc) : same(ArcElement(*this), ArcElement(arc));
}

QString ArcElement::toString() const
{
    return QString("%1: %2, %3, %4, %5, %6")
        .arg(Element::toString())
        .arg(edgeStyle)
        .arg(_start.toString(), _mid.toString(), _end.toString(), uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
