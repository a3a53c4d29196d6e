/*
 * Works out the geometry of a straight segment: moving and stretching it, crossings and cuts,
 * pointer hits, and how it continues or meets other lines. Everything derives from _start and
 * _end. finalizeGeometry renews _mid, whereas a plain offset only shifts the ends and sets _dirty,
 * so code that reads _mid straight after a move must finalize first. bisect and sharpFillet build
 * new lines and leave their sources alone, while splitByPoint shortens the line it is called on.
 */
#include "model/elements/LineElement.h"

#include "core/Geometry.h"
#include "model/elements/ArcElement.h"
#include "model/elements/Crossings.h"

namespace vardel {

using namespace geometry;

static constexpr float kAngleNoise = 0.01f; // degrees by which rounded points may miss an angle

LineElement::LineElement(Point start, Point end)
{
    setStart(start);
    setEnd(end);
    finalizeGeometry();
}

LineElement::LineElement(const LineElement &other)
    : Element(other)
{
    _start = other._start, _end = other._end;
    edgeStyle = other.edgeStyle;
    finalizeGeometry();
}

// An invalid line keeps its old midpoint and renews only its box. For a valid one the midpoint is
// set before the base step, because updateSnapPoints copies _mid.
void LineElement::finalizeGeometry()
{
    if (!isValid()) {
        updateBoundingBox();
        return;
    }
    _mid = {(_start.x + _end.x) * 0.5f, (_start.y + _end.y) * 0.5f};
    Element::finalizeGeometry();
}

// Rect takes top, left, bottom, right, so y comes before x. A line with only a start gets a box of
// no size at that point; without a valid start the old box stays.
void LineElement::updateBoundingBox()
{
    if (isValid())
        _boundingBox
            = {std::min(_start.y, _end.y), std::min(_start.x, _end.x), std::max(_start.y, _end.y),
               std::max(_start.x, _end.x)};
    else if (_start.isValid())
        _boundingBox = {_start.y, _start.x, _start.y, _start.x};
}

void LineElement::offset(float deltaX, float deltaY)
{
    _start = _start.moved(deltaX, deltaY);
    _end = _end.moved(deltaX, deltaY);
    _dirty = true;
}

// The sign of the cross product tells on which side the direction point lies. Sorting the ends
// first makes that sign independent of the way the line was drawn. For (0,0) to (10,0), a
// direction of (5,3) gives 30 and (5,-3) gives -30; a point on the line gives 0 and counts as the
// negative side. The shift is measured at _mid, which must be current.
void LineElement::offset(Point direction, float distance)
{
    const auto [first, second] = reorderPointsByLeftMost(_start, _end);
    const float side = (second.y - direction.y) * (first.x - direction.x)
        - (first.y - direction.y) * (second.x - direction.x);
    const Point target = getPerpendicularOffsetPoint(first, second, side > 0 ? distance : -distance, _mid);
    offset(target.x - _mid.x, target.y - _mid.y);
}

// The first try moves by foot minus point, which doubles the gap unless the point is already on
// the line; the second goes back twice as far. For a line along y = 0 and the point (5,3), the
// foot is (5,0), so the line goes to y = -3 and then by +6 to y = 3. A final move back is not
// followed by finalizeGeometry here; only _dirty is set.
void LineElement::offsetToPoint(Point point, bool centerOnMid)
{
    const auto settle = [&](Point from) { // tries one way, then the other
        offset(from.x - point.x, from.y - point.y);
        finalizeGeometry();
        // from has to be a copy: in settle(_mid), finalizeGeometry has changed _mid by the time
        // this is computed.
        return Point(-2 * (from.x - point.x), -2 * (from.y - point.y));
    };
    const Point back = settle(getClosestPoint(point, false));
    if (distance(getClosestPoint(point, false), point) > kDoubleEqualityTolerance)
        offset(back.x, back.y);
    if (!centerOnMid)
        return;
    // The move back may have left _mid stale, and the slide along the line starts from it.
    finalizeGeometry();
    const Point along = settle(_mid);
    if (distance(_mid, point) > kDoubleEqualityTolerance)
        offset(along.x, along.y);
}

float LineElement::length() const
{
    return isValid() ? float(distance(_start, _end)) : 0;
}

double LineElement::radians() const
{
    return isValid() && _start.x != _end.x ? _start.radiansTo(_end) : 0;
}

bool LineElement::containsPoint(Point point) const
{
    return isPointOnLine(_start, _end, point);
}

bool LineElement::containsLine(const Element &element) const
{
    return element.type() == ElementType::Line && element.isValid() && containsPoint(element.start())
        && containsPoint(element.end());
}

// Clamping t to 0..1 keeps the nearest point on the segment. From (0,0) to (10,0), the point
// (13,4) gives t = 1.3, cut to 1, and so a distance of 5 to the end. A line of no length uses t =
// 0, which measures to its start.
double LineElement::shortestDistanceToPoint(Point point) const
{
    const float dx = _end.x - _start.x, dy = _end.y - _start.y;
    const float square = dx * dx + dy * dy;
    const float t = square == 0
        ? 0
        : std::clamp(((point.x - _start.x) * dx + (point.y - _start.y) * dy) / square, 0.f, 1.f);
    const float awayX = _start.x + t * dx - point.x, awayY = _start.y + t * dy - point.y;
    return std::sqrt(double(awayX * awayX + awayY * awayY));
}

// t is not clamped, so the foot may lie beyond either end: (13,4) falls on (13,0) for a line from
// (0,0) to (10,0). The ends must differ, since the squared length is the divisor.
Point LineElement::project(Point point) const
{
    const float dx = _end.x - _start.x, dy = _end.y - _start.y;
    const float t = ((point.x - _start.x) * dx + (point.y - _start.y) * dy) / (dx * dx + dy * dy);
    return {_start.x + t * dx, _start.y + t * dy};
}

// When the foot must be on the segment but is not, the end nearer to the foot takes its place.
Point LineElement::getClosestPoint(Point point, bool mustBeOnLineSegment) const
{
    const Point foot = project(point);
    if (!mustBeOnLineSegment || containsPoint(foot))
        return foot;
    return distance(_start, foot) < distance(_end, foot) ? _start : _end;
}

bool LineElement::canExtendTo(Point point) const
{
    return canLineExtendToPoint(_start, _end, point);
}

// Adds length along the direction from start to end, so a negative value shortens the line, which
// is how shortenAtEndByDistance works. The ends must differ, or there is no direction to scale.
void LineElement::extendAtEndByDistance(double length)
{
    const double whole = distance(_start, _end);
    setEnd(
        {float(_end.x + (_end.x - _start.x) / whole * length),
         float(_end.y + (_end.y - _start.y) / whole * length)});
}

void LineElement::extendAtStartByDistance(double length)
{
    const double whole = distance(_start, _end);
    setStart(
        {float(_start.x + (_start.x - _end.x) / whole * length),
         float(_start.y + (_start.y - _end.y) / whole * length)});
}

// Replaces the end outright; the former length and direction do not matter. Without a valid start
// nothing changes.
void LineElement::extendFromStart(float length, float radians)
{
    if (_start.isValid())
        setEnd({_start.x + std::cos(radians) * length, _start.y + std::sin(radians) * length});
}

// With mustAlreadyIntersect, a crossing must lie on both shapes as drawn. Without it, lines count
// as endless and arcs as full circles, except that points on an ellipse must still lie on its
// arcs. A drop-in works out the crossings itself, with this line as the other element.
Points LineElement::getIntersections(const Element &other, bool mustAlreadyIntersect) const
{
    if (other.type() == ElementType::DropIn)
        return other.getIntersections(*this, mustAlreadyIntersect);
    CrossingPair found(other);
    const bool mustBeOnArc = mustAlreadyIntersect || found.isEllipse; // which cannot grow
    if (other.type() == ElementType::Line) {
        bool onBoth = false;
        const Point crossing = findLineIntersection(_start, _end, other.start(), other.end(), &onBoth);
        if (onBoth || !mustAlreadyIntersect)
            found.add(crossing);
    }
    forEachArc(other, [&](const ArcElement &arc) {
        for (Point crossing : findLineCircleIntersections(arc.origin(), arc.radius(), _start, _end))
            if ((!mustBeOnArc || arc.containsPoint(crossing))
                && (!mustAlreadyIntersect || containsPoint(crossing)))
                found.add(crossing);
    });
    // An arc may touch the line with an end that the circle just misses.
    if (other.type() == ElementType::Arc && found.points.empty())
        for (Point end : {other.start(), other.end()})
            if (containsPoint(end))
                found.add(end);
    return found.points;
}

Points LineElement::findIntersectionsByLine(const LineElement &line) const
{
    bool onBoth = false;
    const Point crossing = findLineIntersection(_start, _end, line._start, line._end, &onBoth);
    return onBoth ? Points{crossing} : Points();
}

// Cuts only where the two segments really cross, and not at an end of this line, which would give
// a piece without length. Both pieces are new lines with this line's edge style.
BisectResult LineElement::bisect(const Element &line, const EdgeStyleSetEntity &)
{
    const auto *cut = as<LineElement>(&line);
    const Points crossings = cut ? findIntersectionsByLine(*cut) : Points();
    if (crossings.size() != 1 || crossings[0].equals(_start) || crossings[0].equals(_end))
        return {};
    const auto part = [this](Point from, Point to) {
        auto piece = std::make_shared<LineElement>(from, to);
        piece->edgeStyle = edgeStyle;
        return BisectCollection{{piece}, from, to, {}, {}};
    };
    return std::array{part(_start, crossings[0]), part(crossings[0], _end)};
}

// This line keeps the part from its start to the point and the rest is returned. A point off the
// line or close to an end returns null and changes nothing.
ElementPtr LineElement::splitByPoint(Point point, const EdgeStyleSetEntity &)
{
    if (isCloseToEndpoint(point) || !containsPoint(point))
        return {};
    // Must be built before setEnd, which overwrites the old end.
    auto rest = std::make_shared<LineElement>(point, _end);
    rest->edgeStyle = edgeStyle;
    setEnd(point);
    finalizeGeometry();
    return rest;
}

// One request can yield two hits for the same line, one for the element and one for a snap point;
// both carry the distance to the line itself. With a tolerance of 50 and a line from (0,0) to
// (200,0), the point (50,30) is 30 from the line but 58 from the start and the middle, so only the
// element is hit.
std::vector<HitResult> LineElement::pointToElementInfo(const HitRequest &request)
{
    using Input = DesignCommandInputTypes;
    std::vector<HitResult> hits;
    if (!isValid())
        return hits;
    const double away = shortestDistanceToPoint(request.pagePoint);
    if (!_mid.isValid())
        _mid = midPoint(_start, _end);
    if (request.wants(Input::Element) && away <= request.hitTolerance)
        hits.push_back({shared_from_this(), away, ElementPointType::None, {}, {}, away});
    if (request.wants(Input::SnapPoint) || request.wants(Input::SnapPointOnLastElement))
        if (const auto [snap, toSnap] = findSnapPoint(request.pagePoint);
            snap.isValid() && toSnap <= request.hitTolerance)
            hits.push_back({shared_from_this(), toSnap, pointTypeOf(snap), snap, {}, away});
    return hits;
}

// The first pair of ends found close together decides, even if that pair then fails. runsOn
// compares the outer ends: after (0,0) to (10,0), a line from (10,0) to (15,0) spans 15 and
// passes, but one from (10,0) to (4,0) spans only 4 and gives no joint.
std::pair<Point, Point> LineElement::isExtendedLine(
    const Element &other, float distanceTolerance, float angleTolerance) const
{
    if (!isValid() || other.type() != ElementType::Line || !other.isValid() || other.isDeleted)
        return {};
    const auto &line = static_cast<const LineElement &>(other);
    const auto near
        = [reach = distanceTolerance + kEqualityTolerance](Point a, Point b) { return a.closeTo(b, reach); };
    // The other line must run away from this one, not back over it.
    const auto runsOn = [this](Point ours, Point theirs) { return linearLength() < distance(ours, theirs); };

    std::pair<Point, Point> joint;
    if (near(_start, line._start)) {
        if (runsOn(_end, line._end))
            joint = {_start, line._start};
    } else if (near(_end, line._start)) {
        if (runsOn(_start, line._end))
            joint = {_end, line._start};
    } else if (near(_start, line._end)) {
        if (runsOn(_end, line._start))
            joint = {_start, line._end};
    } else if (near(_end, line._end)) {
        if (runsOn(_start, line._start))
            joint = {_end, line._end};
    } else {
        // No ends meet, but the lines may overlap: exactly one end of the other must lie on this
        // line and the foot of its far end beyond it. With 0 to 10 here and 8 to 15 there, the
        // joint is 10 and 8.
        const bool hasStart = containsPoint(line._start), hasEnd = containsPoint(line._end);
        if (hasStart == hasEnd)
            return {};
        const Point on = hasStart ? line._start : line._end, beyond = hasStart ? line._end : line._start;
        if (!containsPoint(getLinePointPerpendicularToPoint(_start, _end, beyond)))
            joint = {distance(_start, on) < distance(_end, on) ? _start : _end, on};
    }
    // Lines drawn in opposite directions continue each other as well, so 178 degrees counts as 2.
    const double degrees = radiansToDegrees(minimumAngleBetween(line));
    if (std::min(degrees, std::abs(180 - degrees)) <= angleTolerance + kAngleNoise)
        return joint;
    return {};
}

std::optional<LineAngle> LineElement::findAcuteAngle(const LineElement &line, float allowedDistance) const
{
    const Point corner = findLineIntersection(_start, _end, line._start, line._end);
    if (!corner.isValid())
        return {};
    const double reach = allowedDistance + kEqualityTolerance;
    // The corner may lie on the extension of a line, but then one of that line's ends must be
    // within reach of it.
    for (const LineElement *arm : {this, &line})
        if (arm->shortestDistanceToPoint(corner) > kReasonableEqualityTolerance
            && !arm->_start.closeTo(corner, reach) && !arm->_end.closeTo(corner, reach))
            return {};
    Point end1 = findFarthestLineSegmentPoint(corner, line);
    Point end2 = line.findFarthestLineSegmentPoint(corner, *this);
    // Neither end of a line that is crossed in its middle is farther: of its two angles the smaller one
    // counts.
    const auto moveToAcuteSide = [corner](Point &end, const LineElement &arm, Point otherEnd) {
        if (corner.closeTo(arm._mid, kReasonableEqualityTolerance))
            end = arm.findClosestLineSegmentPoint(otherEnd);
    };
    // The order counts: end1 is settled against end2 first, and end2 then against the possibly
    // changed end1. Both calls rely on current midpoints.
    moveToAcuteSide(end1, *this, end2);
    moveToAcuteSide(end2, line, end1);
    // The difference of two directions can be anything between minus and plus a full turn; the
    // steps below fold it into 0 to 180 degrees. Directions of 170 and -170 degrees differ by 340,
    // which becomes 20.
    float between
        = std::atan2(corner.y - end1.y, corner.x - end1.x) - std::atan2(corner.y - end2.y, corner.x - end2.x);
    if (between < 0)
        between += float(kTwoPi);
    if (between > float(kPi))
        between = float(kTwoPi) - between;
    // A line that no shared_ptr owns yields a null pointer here instead of an exception.
    const auto share = [](const LineElement &arm) {
        return std::static_pointer_cast<const LineElement>(arm.weak_from_this().lock());
    };
    return LineAngle{share(*this), share(line), end1, end2, corner, float(radiansToDegrees(between))};
}

std::optional<LineAngle> LineElement::findPossibleIntersectPointForAngle(
    const LineElement &line, float allowedDistance) const
{
    if (line.isDeleted || !line.isValid())
        return {};
    const auto found = findAcuteAngle(line, allowedDistance);
    return found && std::abs(found->angle - 90) <= 75 + kAngleNoise ? found : std::nullopt;
}

bool LineElement::areLinesCollinear(const LineElement &line1, const LineElement &line2, double tolerance)
{
    const Point a = line1._start, b = line1._end;
    for (Point p : {line2._start, line2._end}) {
        const float area = (a.x - p.x) * (a.y - b.y) - (a.y - p.y) * (a.x - b.x);
        if (!(std::abs(area) <= tolerance))
            return false;
    }
    return true;
}

bool LineElement::areLinesPerpendicular(const Element &line1, const Element &line2, double tolerance)
{
    if (line1.type() != ElementType::Line || line2.type() != ElementType::Line)
        return false;
    // Angles are compared in hundredths of a radian. 270 degrees rounds to 4.71, folds to 1.57 and
    // so counts as perpendicular, while 92 degrees rounds to 1.61 and needs a tolerance of 0.04.
    double between = roundToEven(
        std::abs(findRadiansBetweenTwoLines(line1.start(), line1.end(), line2.start(), line2.end())), 2);
    if (between > kPi)
        between = roundToEven(kTwoPi - between, 2);
    return tolerance >= roundToEven(std::abs(between - 1.57), 2);
}

std::pair<std::shared_ptr<LineElement>, std::shared_ptr<LineElement>> LineElement::sharpFillet(
    const LineElement &line1, const LineElement &line2, Point closestPointToSegment)
{
    const auto a = std::make_shared<LineElement>(line1), b = std::make_shared<LineElement>(line2);
    const Point corner = a->findPointOfIntersectionWith(*b, {}, false);
    // Lines that stop short are first stretched to the corner, so that both reach it before the
    // ends are fitted to the wanted side.
    for (const auto &line : {a, b})
        if (!line->containsPoint(corner))
            line->adjustNearestEndToPoint(corner);
    a->adjustNearestEndToSide(*b, closestPointToSegment, corner);
    b->adjustNearestEndToSide(*a, closestPointToSegment, corner);
    return {a, b};
}

// Walks from line to line, going over the list again as long as a pass adds something, because the
// lines may come in any order. Given C-D and B-C with a start at B and an end at D, the first pass
// finds B-C and the second C-D. Each line is used once, so the walk ends. If the ending point is
// not reached, the lines gathered so far are still returned.
std::vector<std::shared_ptr<LineElement>> LineElement::findConnectingLinesBetween(
    const LineElement &startingLine, Point startingPoint, const LineElement &endingLine, Point endingPoint,
    const std::vector<std::shared_ptr<LineElement>> &lines)
{
    std::vector<std::shared_ptr<LineElement>> found;
    Point current = startingPoint;
    for (bool grew = true; grew;) {
        grew = false;
        for (const auto &line : lines) {
            if (line->uuid == startingLine.uuid || line->uuid == endingLine.uuid
                || std::find(found.begin(), found.end(), line) != found.end())
                continue;
            if (const Point next = line->getOppositePoint(current); next.isValid()) {
                found.push_back(line);
                current = next;
                grew = true;
            }
            if (current.equals(endingPoint))
                return found;
        }
    }
    return found;
}

QString LineElement::toString() const
{
    return QString("%1: %2, %3, %4, %5")
        .arg(Element::toString())
        .arg(edgeStyle)
        .arg(_start.toString(), _end.toString(), uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
