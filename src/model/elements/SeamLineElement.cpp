/*
 * Works out the kind, start and end of a seam from its elements, and uses them to split, hit-test
 * and move it as a whole. finalizeGeometry is the centre: it finalises the elements, lets
 * buildLongShort pick the short and long line and turn lines that run the wrong way, then does the
 * common element step. Splitting walks the elements from the derived start, so the seam must be
 * finalised first; both parts are finalised again afterwards.
 */
#include "model/elements/SeamLineElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"
#include "model/elements/Fillet.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/ShapeBuilderException.h"

namespace vardel {

using namespace geometry;

namespace {

bool meets(Point a, Point b)
{
    return a.closeTo(b, kPointDistanceEqualityTolerance);
}

const ArcElement *firstArc(const ElementList &elements)
{
    for (const ElementPtr &element : elements)
        if (const auto *arc = as<ArcElement>(element))
            return arc;
    return nullptr;
}

std::vector<std::shared_ptr<LineElement>> linesShortestFirst(const ElementList &elements)
{
    std::vector<std::shared_ptr<LineElement>> lines;
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::Line)
            lines.push_back(std::static_pointer_cast<LineElement>(element));
    // Stable, so lines of equal length keep their order among the elements, and the choice of
    // short and long line doesn't change from one call to the next.
    std::stable_sort(
        lines.begin(), lines.end(), [](const auto &a, const auto &b) { return a->length() < b->length(); });
    return lines;
}

// Where a chain begins and ends
Points looseEndsOf(const ElementList &elements)
{
    // An end is loose when no other linear element has an endpoint near it. A connected chain
    // gives two, in element order; a closed one gives none and a broken one more than two.
    Points ends;
    for (const ElementPtr &element : elements)
        for (const Point end : {element->start(), element->end()})
            if (element->isLinear() && std::none_of(elements.begin(), elements.end(), [&](const auto &other) {
                    return other != element && other->isLinear() && other->isCloseToEndpoint(end);
                }))
                ends.push_back(end);
    return ends;
}

void turnRound(LineElement &line)
{
    // Turns the shared line itself, not a copy, so the seam's own element changes. The start is
    // kept aside because setStart overwrites it.
    const Point start = line.start();
    line.setStart(line.end());
    line.setEnd(start);
    line.finalizeGeometry();
}

} // namespace

SeamLineElement::SeamLineElement(const SeamLineElement &other)
    : ContainerElement(other)
{
    // The long and short line aren't taken from the other seam; finalizeGeometry finds them among
    // this seam's own elements.
    edgeStyle = other.edgeStyle;
    finalizeGeometry();
}

bool SeamLineElement::isValid() const
{
    // A seam that closes on itself has no distance between start and end, so it is invalid and its
    // length is 0.
    return !_elements.empty() && distance(_start, _end) > kReasonableEqualityTolerance;
}

void SeamLineElement::finalizeGeometry()
{
    // The elements come first, since buildLongShort compares their lengths and end points.
    forEach(_elements, [](Element &element) { element.finalizeGeometry(); });
    buildLongShort();
    Element::finalizeGeometry();
    _origin = _boundingBox.center();
}

void SeamLineElement::updateBoundingBox()
{
    _boundingBox = boundingBoxOf(_elements);
}

void SeamLineElement::updateSnapPoints()
{
    _snapPoints.clear();
    for (const ElementPtr &element : _elements)
        _snapPoints.insert(_snapPoints.end(), element->snapPoints().begin(), element->snapPoints().end());
}

void SeamLineElement::buildLongShort()
{
    ElementList elements; // deleted ones stay for undo, but are no part of the seam
    std::ranges::copy_if(
        _elements, std::back_inserter(elements), [](const auto &e) { return !e->isDeleted; });
    // With no element left, the start, end, lines and kind stay as they last were.
    if (elements.empty())
        return;
    ensureShortLongLineOrientations(elements);
    const auto lines = linesShortestFirst(elements);
    // With a single line both pointers name the same object.
    _shortLine = lines.empty() ? nullptr : lines.front();
    _longLine = lines.empty() ? nullptr : lines.back();
    // Without a line the seam is Custom straight away, since getSeamType throws when it gets no
    // longest line.
    _seamLineType = _longLine ? getSeamType(elements, _longLine.get()) : SeamLineType::Custom;
    if (_seamLineType != SeamLineType::Custom) {
        // For a straight seam these are the two ends of one line. For a European seam they are the
        // ends away from the arc, which holds because the lines were oriented above.
        _start = _shortLine->start(), _end = _longLine->end();
        return;
    }
    std::tie(_start, _end) = startAndEndPoints(elements);
    // In a custom course only the lines at its two ends are turned, so that one leaves the start
    // and the other arrives at the end. Lines in between keep their direction.
    for (const auto &line : lines)
        if (meets(line->end(), _start) || meets(line->start(), _end))
            turnRound(*line);
}

SeamLineType SeamLineElement::getSeamType(const ElementList &elements, const LineElement *longestLine)
{
    const auto fail = [&](const char *detail, const char *key, Point location = {}) {
        throw ShapeBuilderException(
            {key, detail, ShapeBuildStatus::ValueNotSet, elements, elements, {location}});
    };
    if (elements.empty() || !longestLine)
        fail(
            "GetSeamType: called with zero elements or no valid LongestLine",
            "SeamLineElement_InternalError_NoElements");
    const ArcElement *arc = firstArc(elements);
    // Arcs count as linear here too, so a short line, an arc and a long line make three. Any other
    // number above one is Custom, and so are three elements without an arc.
    switch (std::count_if(elements.begin(), elements.end(), [](const auto &e) { return e->isLinear(); })) {
    case 0:
        fail("GetSeamType: seam line with zero elements", "SeamLineElement_NoValidElements");
        break;
    case 1:
        if (arc)
            fail(
                "GetSeamType: seam line containing only an arc", "SeamLineElement_ArcOnly",
                elements.front()->start());
        return SeamLineType::Straight;
    case 3:
        if (arc) {
            const Point center = arc->origin(), start = longestLine->start(), end = longestLine->end();
            // The sign tells on which side the long line passes the arc's centre. With the centre
            // at 0, 0, a line from 10, 0 to 10, 20 gives 200, so EuropeanRight; run backwards it
            // gives -200 and EuropeanLeft. The line must therefore be oriented before this is
            // asked.
            const float cross
                = (end.y - center.y) * (start.x - center.x) - (start.y - center.y) * (end.x - center.x);
            return cross < 0 ? SeamLineType::EuropeanLeft : SeamLineType::EuropeanRight;
        }
        break;
    default:
        break;
    }
    return SeamLineType::Custom;
}

void SeamLineElement::ensureShortLongLineOrientations(const ElementList &elements)
{
    const ArcElement *arc = firstArc(elements);
    const auto lines = linesShortestFirst(elements);
    if (!arc || lines.size() != 2)
        return;
    // The short line has to end on the arc and the long line has to start there, so that the
    // course runs from the short line's free end to the long line's. Other mixtures of elements
    // are left alone above.
    const auto touchesArc = [arc](Point p) { return meets(p, arc->start()) || meets(p, arc->end()); };
    if (!touchesArc(lines[0]->end()))
        turnRound(*lines[0]);
    if (!touchesArc(lines[1]->start()))
        turnRound(*lines[1]);
}

std::pair<Point, Point> SeamLineElement::startAndEndPoints(const ElementList &elements)
{
    if (elements.size() == 1)
        return {elements[0]->start(), elements[0]->end()};
    if (const Points ends = looseEndsOf(elements); ends.size() == 2)
        return {ends[0], ends[1]};
    // For a closed or broken chain. Each pair of different elements is tried, and the first pair
    // of points with the greatest distance wins. If none are apart, both points stay at 0, 0 and
    // the seam counts as invalid.
    std::pair<Point, Point> farthest{{0, 0}, {0, 0}};
    double best = 0;
    for (const ElementPtr &a : elements)
        for (const ElementPtr &b : elements)
            if (const auto ends = findFurthestPointsBetweenElements(*a, *b);
                a != b && distance(ends.first, ends.second) > best)
                best = distance(ends.first, ends.second), farthest = ends;
    return farthest;
}

float SeamLineElement::length() const
{
    return isValid() ? float(distance(_start, _end)) : 0;
}

double SeamLineElement::angleInRadians() const
{
    return roundToEven(float(_start.radiansTo(_end)), 6);
}

LineElement *SeamLineElement::findClosestLineElementFromPoint(Point point) const
{
    LineElement *closest = nullptr;
    double best = std::numeric_limits<double>::max();
    for (const ElementPtr &element : _elements)
        if (auto *line = as<LineElement>(element))
            if (const double away = line->shortestDistanceToPoint(point); away < best)
                best = away, closest = line;
    return closest;
}

ElementPtr SeamLineElement::splitByPoint(Point point, const EdgeStyleSetEntity &styles)
{
    // A null result means that nothing was split, and the seam is unchanged.
    if (!point.isValid() || isCloseToEndpoint(point) || !containsPoint(point))
        return {};
    // A European seam starts with its short line, which may stand last.
    ElementList fromStart = _elements;
    // Stored as long line, arc, short line, the start touches the last element. The walk below has
    // to go from the start, so it takes such a list backwards.
    const bool standsLast
        = !fromStart.front()->isCloseToEndpoint(_start) && fromStart.back()->isCloseToEndpoint(_start);
    if (standsLast)
        std::reverse(fromStart.begin(), fromStart.end());
    ElementList before, after;
    Point at = _start; // where the element before ends
    bool isFound = false;
    for (const ElementPtr &element : fromStart) {
        // Elements reached before the cut go to the first part, and once the cut is found the
        // remaining ones go to the second. Deleted elements go along with the part they are met
        // in, but don't move the end point that is tracked.
        if (isFound || element->isDeleted || !element->containsPoint(point)) {
            (isFound ? after : before).push_back(element);
            if (!element->isDeleted)
                at = element->findFarthestLineSegmentPoint(at);
            continue;
        }
        isFound = true;
        // Measures from the end of the previous element to the outer end of a half, the one away
        // from the cut. The half with the smaller gap comes first.
        const auto gapBefore = [at, point](const Element &half) {
            return distance(at, half.findFarthestLineSegmentPoint(point));
        };
        if (const ElementPtr rest = element->splitByPoint(point, styles)) {
            // A piece may be stored against the walk. Say the walk arrives at 0, the cut is at 30,
            // the element keeps 30 to 100 and the rest is 0 to 30: the gaps are 100 and 0, so the
            // rest goes first.
            const bool isBackward = gapBefore(*rest) < gapBefore(*element);
            before.push_back(isBackward ? rest : element);
            after.push_back(isBackward ? element : rest);
        } else {
            (gapBefore(*element) < distance(at, point) ? before : after).push_back(element);
        }
    }
    // Gives both parts the order in which the seam was stored.
    if (standsLast)
        for (ElementList *part : {&before, &after})
            std::reverse(part->begin(), part->end());
    // This seam keeps the part at its start and its own edge style; the returned one takes the
    // part at the end and the seam style of the given set.
    const auto rest = std::make_shared<SeamLineElement>(styles.getSeamEdgeStyle().styleId);
    rest->_elements = std::move(after);
    rest->finalizeGeometry();
    _elements = std::move(before);
    finalizeGeometry();
    return rest;
}

std::vector<HitResult> SeamLineElement::pointToElementInfo(const HitRequest &request)
{
    using Input = DesignCommandInputTypes;
    const auto &wanted = request.elementTypes;
    if (std::find(wanted.begin(), wanted.end(), ElementType::SeamLine) == wanted.end())
        return {};
    ElementList pieces;
    for (const ElementPtr &element : _elements)
        if (element->type() != ElementType::Text)
            pieces.push_back(element);
    // Needs the seam to be owned by a shared pointer already.
    const auto self = shared_from_this();
    const std::vector<HitResult> found = vardel::pointToElementInfo(pieces, self, request);
    if (found.empty())
        return {};
    double nearest = std::numeric_limits<double>::max();
    for (const HitResult &hit : found)
        nearest = std::min(nearest, hit.distance);

    std::vector<HitResult> hits;
    const auto addPoint = [&](Point point, ElementPointType type) {
        if (const double away = distance(request.pagePoint, point); away <= request.hitTolerance)
            hits.push_back({self, away, type, point, {}, nearest});
    };
    if (nearest <= request.hitTolerance && request.wants(Input::Element))
        hits.push_back({self, nearest, ElementPointType::None, {}, {}, nearest});
    // The start is offered only when it is nearer than the end, and then stands before it in the
    // list.
    if (distance(request.pagePoint, _start) < distance(request.pagePoint, _end))
        addPoint(_start, ElementPointType::Start);
    addPoint(_end, ElementPointType::End);
    if (request.wants(Input::SnapPoint))
        for (Point snap : _snapPoints)
            addPoint(snap, ElementPointType::Intersection);
    hits.insert(hits.end(), found.begin(), found.end());
    return hits;
}

void SeamLineElement::offset(Point direction, float distance)
{
    if (!_longLine)
        return ContainerElement::offset(direction, distance);
    // Offsets a scratch copy of the long line and moves the whole seam by the way its start went.
    // Short line, arc and long line thus keep their shape, where offsetting each on its own would
    // pull them apart.
    LineElement line(_longLine->start(), _longLine->end());
    line.offset(direction, distance);
    const Point way = line.start() - _longLine->start();
    offset(way.x, way.y);
}

bool SeamLineElement::isEquivalentTo(const Element &other) const
{
    return ContainerElement::isEquivalentTo(other)
        && _seamLineType == static_cast<const SeamLineElement &>(other)._seamLineType;
}

void SeamLineElement::fields(FieldArchive &ar)
{
    // In the order of the enum, since the value picks the name. The assertion notices a changed
    // count, not a changed order.
    static constexpr const char *kTypes[] = {"Straight", "EuropeanLeft", "EuropeanRight", "Custom"};
    static_assert(std::size(kTypes) == int(SeamLineType::Custom) + 1);
    Element::fields(ar);
    ar.named("seamLineType", _seamLineType, kTypes);
    // The long and short line aren't written; they follow from the elements when the seam is
    // finalised.
    ar("elements", _elements);
}

QString SeamLineElement::toString() const
{
    return QString("%1: %2, %3, %4")
        .arg(Element::toString(), _start.toString(), _end.toString(), uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
