/*
 * Derives the closed chain of arcs that makes up an ellipse from its center, width, height and
 * angle. createArcElements() builds the chain; mirroring, flipping, resizing and reading set the
 * numbers first and then build it anew. Line crossings and cutting work on the arcs and so need
 * them built, while snap points, bounding box and the inside test follow from the numbers alone.
 * bisect() finds two crossings, walks the arcs in outline order and deals the pieces out to two
 * sides.
 */
#include "model/elements/EllipseElement.h"

#include "core/Geometry.h"
#include "core/Logger.h"
#include "model/FieldArchive.h"
#include "model/elements/ArcElement.h"
#include "model/elements/ElementJson.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <nlohmann/json.hpp>

namespace vardel {

using namespace geometry;

EllipseElement::EllipseElement(Point center, float radius)
    : EllipseElement(center, 0, radius * 2, radius * 2)
{
}

EllipseElement::EllipseElement(Point center, float angle, float width, float height)
    : _angle(angle)
    , _width(width)
    , _height(height)
{
    // The origin is a member of the base class, so it is set in the body, and before
    // finalizeGeometry(), which skips an invalid ellipse.
    _origin = center;
    finalizeGeometry();
}

EllipseElement::EllipseElement(const EllipseElement &other)
    : ContainerElement(other)
    , boundingPolygon(other.boundingPolygon)
    , tolerance(other.tolerance)
    , _angle(other._angle)
    , _width(other._width)
    , _height(other._height)
{
    edgeStyle = other.edgeStyle;
    finalizeGeometry();
}

bool EllipseElement::isValid() const
{
    // NaN has to be asked for by itself, since it also compares unequal to zero.
    const auto isSize = [](float size) { return !std::isnan(size) && size != 0; };
    return _origin.isValid() && isSize(_width) && isSize(_height);
}

void EllipseElement::createArcElements()
{
    if (!isValid())
        return;
    // Sizes less than 0.1 apart count as a circle: 3 by 3.05 gets one arc per quarter, four in
    // all, but 3 by 3.2 gets 32.
    const int perQuarter = std::abs(_width - _height) < 0.1f ? 1 : 8;
    const ArcChain quarter = approximateEllipseByArcs(_width * 0.5f, _height * 0.5f, perQuarter);
    _elements.clear();
    // One quarter is worked out and mirrored into the others by these signs. That holds only along
    // the ellipse's own axes, so each arc is turned by the angle afterwards.
    for (const auto [x, y] : {Point(1, 1), Point(-1, 1), Point(-1, -1), Point(1, -1)}) {
        const auto onPage
            = [&, x = x, y = y](Point p) { return Point(x * p.x + _origin.x, y * p.y + _origin.y); };
        for (std::size_t i = 0; i < quarter.arcs.size(); ++i) {
            const Point center = onPage(quarter.arcs[i].center);
            Point from = onPage(quarter.points[i]), to = onPage(quarter.points[i + 1]);
            // Signs that differ, as in (-1, 1), mirror once and reverse the sense of turning; (-1,
            // -1) is a half turn and keeps it.
            if (x != y) // the quarter is mirrored, but arcs run counter-clockwise
                std::swap(from, to);
            const auto arc = std::make_shared<ArcElement>(
                center, quarter.arcs[i].radius, float(center.radiansTo(from)), float(center.radiansTo(to)));
            arc->edgeStyle = edgeStyle;
            if (_angle != 0)
                arc->rotate(_origin, _angle);
            _elements.push_back(arc);
        }
    }
    sortArcElementsCCW();
    _dirty = true;
}

void EllipseElement::sortArcElementsCCW() // as seen from the page's origin
{
    // With x before y the angle counts from the y axis, and the largest comes first: a middle at
    // (1, 0) has half pi and precedes (0, 1), which has 0. Neighbours in this order need not touch
    // on the outline, so walk() looks for them itself.
    const auto bearing = [](const ElementPtr &arc) { return std::atan2(arc->mid().x, arc->mid().y); };
    std::stable_sort(_elements.begin(), _elements.end(), [&](const ElementPtr &a, const ElementPtr &b) {
        return bearing(a) > bearing(b);
    });
}

void EllipseElement::finalizeGeometry()
{
    if (isValid())
        ContainerElement::finalizeGeometry();
}

void EllipseElement::updateBoundingBox() // of the turned rectangle around it
{
    const Point corners[]
        = {onAxes(-0.5f, -0.5f), onAxes(0.5f, -0.5f), onAxes(0.5f, 0.5f), onAxes(-0.5f, 0.5f)};
    _boundingBox.setMinMax();
    _boundingBox.adjustRectangle(corners);
}

void EllipseElement::updateSnapPoints()
{
    _snapPoints
        = {_origin, getPointAtAngle(0), getPointAtAngle(kPiOver2), getPointAtAngle(kPi),
           getPointAtAngle(kThreePiOver2)};
}

Point EllipseElement::onAxes(float partOfWidth, float partOfHeight) const
{
    // The parts are of the whole size, so 0.5 reaches the curve. Moving before turning keeps them
    // on the ellipse's own axes.
    return _origin.moved(partOfWidth * _width, partOfHeight * _height).rotated(_origin, _angle);
}

Point EllipseElement::getPointAtAngle(double radians) const
{
    // This angle is the parameter of the curve, not the direction from the center: for 4 by 2, 45
    // degrees gives about (1.41, 0.71), which lies at some 27 degrees.
    return onAxes(float(std::cos(radians) / 2), float(std::sin(radians) / 2));
}

bool EllipseElement::isCircle(float tolerance) const
{
    return !isDeleted && isValid() && std::abs(_height - _width) <= tolerance;
}

bool EllipseElement::isATapHole(const EdgeStyleSetEntity &styles) const
{
    // Rounded first, so that a hair does not decide at the limits; 1.27 itself is out, 5.08 still
    // in.
    const double diameter = roundToEven(_boundingBox.width(), 2);
    if (!isCircle(kReasonableEqualityTolerance) || diameter <= 1.27 || diameter > 5.08)
        return false;
    const auto isRough = [&](const Element &e) {
        return !e.isDeleted && e.isValid()
            && (styles.is(e.edgeStyle, kDrillHole) || styles.is(e.edgeStyle, kUnfinished));
    };
    return isRough(*this) || (!_elements.empty() && isRough(*_elements.front()));
}

void EllipseElement::rotate(Point origin, double radians)
{
    ContainerElement::rotate(origin, radians);
    // Not brought back into one turn: 350 degrees plus 20 gives 370.
    _angle = float(_angle + radians);
}

void EllipseElement::mirror()
{
    // The call goes past ContainerElement, because the arcs are made anew below and need no
    // mirroring one by one.
    Element::mirror();
    // 30 degrees becomes 150, and 200 becomes 340, as 540 less 200 does not fall below zero. An
    // unturned ellipse is its own mirror image.
    if (_angle != 0)
        _angle = float((_angle <= kPi ? kPi : 3 * kPi) - _angle);
    createArcElements();
}

void EllipseElement::flipVertical()
{
    Element::flipVertical();
    if (_angle != 0)
        _angle = float(kTwoPi - _angle);
    createArcElements();
}

void EllipseElement::offset(Point direction, float distance)
{
    if (!top().isValid())
        return;
    const auto [dx, dy] = getOffsetDeltas(top(), bottom(), direction, distance, 1000);
    offset(dx, dy);
}

void EllipseElement::offsetAndResize(float distance)
{
    if (!isValid())
        return;
    // Half of the distance goes to each side: width 4 and distance 1 give 5, with both ends 0.5
    // farther out.
    _width += distance, _height += distance;
    createArcElements();
}

void EllipseElement::setEdgeStyle(int style)
{
    edgeStyle = style;
    forEach(_elements, [style](Element &arc) { arc.setEdgeStyle(style); });
}

double EllipseElement::calculateNormalizedDistanceToOrigin(Point point) const
{
    // Turned back by the angle to measure along the ellipse's axes. The result is a squared ratio,
    // not a length: with width 4, a point 1 along it gives 0.25, and one at 4 gives 4.
    const Point ours = point.rotated(_origin, -_angle) - _origin;
    const double x = ours.x / (_width / 2.0), y = ours.y / (_height / 2.0);
    return x * x + y * y;
}

Points EllipseElement::getIntersections(const Element &other, bool mustAlreadyIntersect) const
{
    // These kinds do the work themselves. Two ellipses would hand the question back and forth for
    // ever, so the arcs of the other one are asked instead.
    if (other.type() == ElementType::DropIn || other.type() == ElementType::Line
        || other.type() == ElementType::Arc)
        return other.getIntersections(*this, mustAlreadyIntersect);
    Points points;
    if (const auto *ellipse = as<EllipseElement>(&other))
        for (const ElementPtr &arc : ellipse->_elements)
            if (arc->type() == ElementType::Arc && !arc->isDeleted && arc->isValid())
                for (Point point : arc->getIntersections(*this, mustAlreadyIntersect))
                    points.push_back(point);
    return points;
}

Points EllipseElement::findIntersectionsByLine(const LineElement &line) const
{
    Points points;
    // A line through the joint of two arcs can be found by both. Dropping the double keeps the
    // count right, on which bisect() relies.
    for (const ElementPtr &arc : _elements)
        for (Point point : arc->findIntersectionsByLine(line))
            if (std::none_of(points.begin(), points.end(), [point](Point known) {
                    return equalsPoints(known, point, 0.01f);
                }))
                points.push_back(point);
    return points;
}

namespace {

struct Step {
    const ArcElement *arc;
    bool isBackward; // walked from its end to its start
};

// Along the closed outline, from the first arc on.
std::vector<Step> walk(const ElementList &elements)
{
    std::vector<const ArcElement *> left;
    for (const ElementPtr &element : elements)
        if (const auto *arc = as<ArcElement>(element))
            left.push_back(arc);
    std::vector<Step> steps;
    Point at = left.empty() ? Point() : left.front()->start();
    while (!left.empty()) {
        // The nearest, since the arcs at the tips of a slender ellipse are shorter than the tolerance
        const auto away = [at](const ArcElement *arc) {
            return std::min(distance(arc->start(), at), distance(arc->end(), at));
        };
        const auto next
            = std::min_element(left.begin(), left.end(), [&](const ArcElement *a, const ArcElement *b) {
                  return away(a) < away(b);
              });
        // Negated so that a distance that is not a number ends the walk, too. The caller then gets
        // only the steps so far.
        if (!(away(*next) <= kPointDistanceEqualityTolerance)) {
            logDebug("Dev", "Ellipse elements are not all connected!");
            break;
        }
        const bool isBackward = distance((*next)->end(), at) < distance((*next)->start(), at);
        at = isBackward ? (*next)->start() : (*next)->end();
        steps.push_back({*next, isBackward});
        left.erase(next);
    }
    return steps;
}

} // namespace

BisectResult EllipseElement::bisect(const Element &line, const EdgeStyleSetEntity &styles)
{
    const auto *seam = as<LineElement>(&line);
    if (!seam || seam->isDeleted)
        return {};
    Points crossings = findIntersectionsByLine(*seam);
    for (Point end : {seam->start(), seam->end()}) // which a shallow line may miss by a hair
        if (crossings.size() < 2 && containsPoint(end)
            && (crossings.empty() || !end.closeTo(crossings[0], kPointDistanceEqualityTolerance)))
            crossings.push_back(end);
    if (crossings.size() < 2)
        return {};
    if (isATapHole(styles)) {
        isDeleted = true;
        forEach(_elements, [](Element &arc) { arc.isDeleted = true; });
        return {};
    }
    std::array<BisectCollection, 2> sides;
    // This also keeps the index into parts within bounds, as at most two cuts can follow.
    if (crossings.size() > 2)
        return sides;

    // The number of cuts so far is the index. With cuts in the second and fourth arc, part 1 holds
    // the rest of the second, the third and the beginning of the fourth.
    ElementList parts[3]; // up to the first cut, the second, and from there on
    Points cuts;
    for (const auto [arc, isBackward] : walk(_elements)) {
        // The cuts as angles from the arc's start
        std::vector<std::pair<double, Point>> ends = {{0, arc->start()}, {arc->sweep(), arc->end()}};
        // The first arc that holds a crossing takes it out of the list, so one on a joint is not
        // cut twice.
        std::erase_if(crossings, [&, arc = arc](Point p) {
            if (!arc->containsPoint(p, ArcElement::kPointOnArcTolerance))
                return false;
            // Counted from the arc's start, so passing zero does no harm: from 350 degrees to 10
            // is a turn of 20. A point just before the start comes out near 360.
            double turn = normalizeAngleRadians(arc->origin().radiansTo(p) - arc->angleStart());
            if (turn > arc->sweep()) // a hair outside
                turn = p.closeTo(arc->start(), 0.01) ? 0 : arc->sweep();
            // Goes in before the arc's end, since the stable sort keeps equals in order: a cut
            // right at the end stays ahead of it and still counts.
            ends.insert(ends.end() - 1, {turn, p});
            return true;
        });
        std::stable_sort(
            ends.begin(), ends.end(), [](const auto &a, const auto &b) { return a.first < b.first; });
        if (isBackward)
            std::reverse(ends.begin(), ends.end());
        for (std::size_t i = 1; i < ends.size(); ++i) {
            const auto [from, to] = std::minmax(ends[i - 1].first, ends[i].first);
            const bool isWhole = ends.size() == 2;
            // Slivers beside a cut are judged by length, angle times radius: 0.01 at radius 2 is
            // 0.02. An uncut arc stays however short, or the tips would leave gaps.
            if (isWhole || (to - from) * arc->radius() > kPointDistanceEqualityTolerance) {
                const auto piece = isWhole
                    ? std::make_shared<ArcElement>(*arc)
                    : std::make_shared<ArcElement>(
                          arc->origin(), arc->radius(), float(arc->angleStart() + from),
                          float(arc->angleStart() + to));
                piece->edgeStyle = edgeStyle;
                parts[cuts.size()].push_back(piece);
            }
            if (i + 1 < ends.size())
                cuts.push_back(ends[i].second);
        }
    }
    if (cuts.size() != 2)
        return sides;
    // The walk began within this side, so its pieces run from the second cut through the starting
    // point to the first cut.
    auto &rest = parts[2];
    rest.insert(rest.end(), parts[0].begin(), parts[0].end());
    sides[0] = {parts[1], cuts[0], cuts[1], {}, {}};
    sides[1] = {rest, cuts[1], cuts[0], {}, {}};
    return sides;
}

std::vector<HitResult> EllipseElement::pointToElementInfo(const HitRequest &request)
{
    using Input = DesignCommandInputTypes;
    std::vector<HitResult> hits;
    double nearest = std::numeric_limits<double>::max();
    for (const ElementPtr &arc : _elements)
        for (HitResult &hit : arc->pointToElementInfo(request)) {
            // Gathered from the arcs' hits whether or not they are handed on, as the ellipse's own
            // hits below need it.
            nearest = std::min(nearest, hit.distance);
            hit.container = shared_from_this();
            if (request.wants(Input::ChildElement) || request.wants(Input::SnapPoint))
                hits.push_back(std::move(hit));
        }
    if (request.wants(Input::Element)
        && (nearest <= request.hitTolerance || _boundingBox.containsPoint(request.pagePoint)))
        hits.push_back(
            {shared_from_this(),
             nearest,
             ElementPointType::None,
             {},
             {},
             std::min(nearest, distance(request.pagePoint, _origin))});
    if (request.wants(Input::SnapPoint) || request.wants(Input::SnapPointOnLastElement))
        for (Point snap : _snapPoints)
            if (const double away = distance(request.pagePoint, snap); away <= request.hitTolerance)
                hits.push_back({shared_from_this(), away, ElementPointType::Intersection, snap, {}, nearest});
    return hits;
}

bool EllipseElement::isEquivalentTo(const Element &other) const
{
    // Has to come first: the cast below holds only if this test turns away other kinds of element.
    if (!Element::isEquivalentTo(other))
        return false;
    const auto &ellipse = static_cast<const EllipseElement &>(other);
    // NaN never equals itself, so two ellipses that miss the same size would differ.
    const auto same = [](float a, float b) { return a == b || (std::isnan(a) && std::isnan(b)); };
    return same(_width, ellipse._width) && same(_height, ellipse._height) && same(_angle, ellipse._angle)
        && same(tolerance, ellipse.tolerance);
}

void EllipseElement::fields(FieldArchive &ar)
{
    Element::fields(ar);
    ar("width", _width);
    ar("height", _height);
    ar("angle", _angle);
    Point end = top(); // follows from the other numbers
    ar("top", end);
    if (!ar.isReading())
        return;
    // Old files hold arcs. They are made anew, but their style counts.
    ElementList stored;
    ar("elements", stored);
    // Set before createArcElements(), which copies it to each new arc.
    if (!stored.empty())
        edgeStyle = stored.front()->edgeStyle;
    const ElementList known = std::move(_elements);
    _elements.clear();
    createArcElements();
    // Arcs that were there take on the new values, so pointers to them still lead to this outline.
    // When a circle's 4 become 32, the first 4 objects stay and 28 are new.
    for (std::size_t i = 0; i < std::min(known.size(), _elements.size()); ++i)
        if (known[i]->type() == ElementType::Arc) {
            known[i]->read(writeElement(*_elements[i]));
            known[i]->finalizeGeometry();
            _elements[i] = known[i];
        }
}

QString EllipseElement::toString() const
{
    return QString("%1: %2, %3, %4, %5, %6")
        .arg(Element::toString(), _origin.toString())
        .arg(_angle)
        .arg(_width)
        .arg(_height)
        .arg(uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
