/*
 * Places, resizes and cuts a closed shape made of child elements. Most steps depend on the box and
 * its centre, so geometry is finalised before they are read and again after the children have
 * moved. Creation settles where the shape lies relative to 0,0, and placing it on a page then
 * shifts the children by the page point. Resizing moves each side on its own and joins the corners
 * afterwards, while cutting sorts the pieces by the side of the seam they lie on.
 */
#include "model/elements/DropInElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"
#include "model/elements/Fillet.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

using namespace geometry;

DropInElement::DropInElement(const DropInElement &other)
    : ContainerElement(other)
    , boundingPolygon(other.boundingPolygon)
    , tolerance(other.tolerance)
{
    finalizeGeometry();
}

void DropInElement::finalizeGeometry()
{
    ContainerElement::finalizeGeometry();
    // Has to follow the base call, which brings the box up to date.
    _center = _boundingBox.center();
}

void DropInElement::addElementCompleted()
{
    // A child that already lies on 0,0 fixes the position, so the coordinates are kept as drawn.
    // Otherwise the shape is moved.
    if (!hasZeroZeroElement()) {
        positionBottomCenterAtZeroZero();
        return;
    }
    _origin = {0, 0};
    finalizeGeometry();
}

bool DropInElement::hasZeroZeroElement() const
{
    return std::any_of(_elements.begin(), _elements.end(), [](const ElementPtr &e) {
        if (e->isDeleted)
            return false;
        // Lines and arcs count by their three points, the round and point kinds by their origin.
        // Other kinds cannot fix the position.
        switch (e->type()) {
        case ElementType::Line:
        case ElementType::Arc:
            return e->start().hasZeroZero() || e->mid().hasZeroZero() || e->end().hasZeroZero();
        case ElementType::Ellipse:
        case ElementType::ReferencePoint:
        case ElementType::CapturedPoint:
            return e->origin().hasZeroZero();
        default:
            return false;
        }
    });
}

void DropInElement::positionBottomCenterAtZeroZero()
{
    // The origin comes first, because a container without a valid one does not update its box.
    _origin = {0, 0};
    finalizeGeometry();
    // A box from 10 to 30 in x and from 5 to 25 in y moves by -20 and -5, and then spans -10 to 10
    // and 0 to 20.
    moveElements(-_center.x, -std::min(_boundingBox.top, _boundingBox.bottom));
    finalizeGeometry();
}

void DropInElement::finalizeDropInCreation()
{
    _origin = {0, 0};
    finalizeGeometry();
    setOrigin(_center);
}

void DropInElement::alignTopLeft()
{
    _origin = {0, 0};
    finalizeGeometry();
    forEachLive(_elements, [box = _boundingBox](Element &e) { e.offset(-box.left, -box.top); });
    finalizeGeometry();
    // With left and top now at 0, half the size is the centre: a box of 40 by 30 gets the origin
    // (20,15).
    setOrigin({_boundingBox.width() / 2, _boundingBox.height() / 2});
}

void DropInElement::centerDropOriginOnPoint(Point point)
{
    _origin = point;
    // The point is used as a shift, so the children must lie around 0,0 beforehand. A second call
    // would add to the first.
    moveElements(point.x, point.y);
    finalizeGeometry();
}

void DropInElement::moveElements(float deltaX, float deltaY)
{
    forEach(_elements, [&](Element &element) { element.offset(deltaX, deltaY); });
}

namespace {

// Two sides and the place where they met before a resize. It refers to the elements without owning
// them, so it must not outlive the list.
struct Corner {
    Element &element, &neighbour;
    Point place;
};

std::vector<Corner> cornersOf(const ElementList &elements)
{
    std::vector<Corner> corners;
    const auto isSide = [](const Element &element) { return element.isLinear() && !element.isDeleted; };
    for (auto side = elements.begin(); side != elements.end(); ++side)
        for (const Point end : {(*side)->start(), (*side)->end()})
            for (auto other = std::next(side); other != elements.end(); ++other)
                if (isSide(**side) && isSide(**other) && (*other)->isCloseToEndpoint(end))
                    corners.push_back({**side, **other, end});
    return corners;
}

// Makes two sides that were moved apart, or over each other, meet again.
void rejoin(const Corner &corner)
{
    const auto &[element, neighbour, place] = corner;
    // Sides that still share this end need no work.
    if (neighbour.isConnectedToEndpoint(element.findClosestLineSegmentPoint(place)))
        return;
    const Point meeting = element.findPointOfIntersectionWith(neighbour, place, false);
    extendOrTrimToPoint(element, meeting, element.mid());
    extendOrTrimToPoint(neighbour, meeting, neighbour.mid());
}

} // namespace

void DropInElement::offsetAndResize(float distance)
{
    // Collected before anything moves, since afterwards the sides no longer touch and the pairs
    // could not be found.
    const std::vector<Corner> corners = cornersOf(_elements);
    for (const ElementPtr &element : _elements) {
        if (auto *line = as<LineElement>(element)) {
            const Point start = line->mathStart(), end = line->mathEnd();
            // The sign tells on which side of the line the centre lies, and so which way is
            // outwards. A negative distance turns the direction round, which is why the offset
            // below takes the absolute value.
            const float cross
                = (end.y - _center.y) * (start.x - _center.x) - (start.y - _center.y) * (end.x - _center.x);
            const Point outside
                = getPerpendicularOffsetPoint(start, end, cross < 0 ? distance : -distance, line->mid());
            line->offset(outside, std::abs(distance));
        } else if (auto *arc = as<ArcElement>(element); arc && arc->isPointOnConcaveSide(_center)) {
            // With a distance of 3 a notch of radius 5 shrinks to 2, and one of radius 3 or less
            // stays as it is. With -3 it grows to 8.
            if (arc->radius() > distance) // a notch gets smaller
                arc->offsetAndResize(-distance);
        } else {
            element->offsetAndResize(distance);
        }
    }
    for (const Corner &corner : corners)
        rejoin(corner);
    _dirty = true;
}

Points DropInElement::findIntersectionsByLine(const LineElement &line) const
{
    Points points;
    for (const ElementPtr &element : _elements)
        for (Point point : element->findIntersectionsByLine(line))
            if (std::none_of(points.begin(), points.end(), [point](Point p) { return p.equals(point); }))
                points.push_back(point);
    return points;
}

bool DropInElement::isBisectedBySeam(const Element &line) const
{
    const auto *seam = as<LineElement>(&line);
    return seam && !findIntersectionsByLine(*seam).empty();
}

namespace {

bool isBisectable(const Element &element)
{
    const ElementType type = element.type();
    return type == ElementType::Line || type == ElementType::Arc || type == ElementType::Ellipse
        || type == ElementType::DropIn;
}

// Leaves only the lines and arcs that run on from the start to the end, unless they never get there.
void keepPerimeter(BisectCollection &side)
{
    const auto meets = [](Point a, Point b) { return a.closeTo(b, kPointDistanceEqualityTolerance); };
    const auto touches = [&](const Element &e, Point p) { return meets(e.start(), p) || meets(e.end(), p); };
    const auto first = std::find_if(
        side.items.begin(), side.items.end(), [&](const ElementPtr &e) { return touches(*e, side.start); });
    if (first == side.items.end())
        return;
    ElementList chain = {*first};
    // The chain has two open ends, and either may grow. An element that touches one of them
    // replaces it with its own far end.
    Point ends[] = {side.start, meets((*first)->end(), side.start) ? (*first)->start() : (*first)->end()};
    bool grows = true, isClosed = touches(**first, side.end);
    while (grows && !isClosed) {
        // Each pass has to add an element or the search stops, and as none is added twice, the
        // loop ends even if the target is never reached.
        grows = false;
        for (const ElementPtr &e : side.items) {
            if (!e->isLinear() || e->isDeleted || !e->isValid() || containsElement(chain, *e))
                continue;
            Point *end
                = std::find_if(std::begin(ends), std::end(ends), [&](Point p) { return touches(*e, p); });
            if (end == std::end(ends))
                continue;
            *end = meets(e->start(), *end) ? e->end() : e->start();
            chain.push_back(e);
            grows = true;
            if ((isClosed = touches(*e, side.end)))
                break;
        }
    }
    if (isClosed)
        std::erase_if(side.items, [&](const ElementPtr &e) { return !containsElement(chain, *e); });
}

} // namespace

BisectResult DropInElement::bisect(const Element &line, const EdgeStyleSetEntity &styles)
{
    const auto *seam = as<LineElement>(&line);
    const Points crossings = seam ? findIntersectionsByLine(*seam) : Points();
    // Two clearly separate crossings are needed. A line that only touches a corner gives no
    // result.
    const auto other = std::find_if(crossings.begin(), crossings.end(), [&](Point p) {
        return !p.closeTo(crossings.front(), kPointDistanceEqualityTolerance);
    });
    if (other == crossings.end())
        return {};
    std::array<BisectCollection, 2> sides;
    // The regions are cut from the box, so it must be current.
    finalizeGeometry();
    const Points corners = boundingBoxCornerPoints();
    const Bisection regions
        = corners.empty() ? Bisection() : bisectRectangle(corners, seam->start(), seam->end());
    if (regions.region1.empty() || regions.region2.empty() || regions.crossings.size() != 2)
        return sides;
    for (BisectCollection &side : sides)
        side.start = crossings.front(), side.end = *other;
    // A shape in this style returns sides that have a start and an end but no items.
    if (styles.is(edgeStyle, kReference))
        return sides;

    const auto isLeft
        = [seam](Point point) { return geometry::isLeft(point, seam->start(), seam->end()) > 0; };
    // Opposite corners of the first region give a point inside it, which shows whether the first
    // result side lies to the left of the seam.
    const bool isFirstLeft = isLeft(midPoint(regions.region1[0], regions.region1[2]));
    const auto add = [&](const ElementPtr &part) {
        // The middle decides, since the ends of a cut piece can lie on the seam itself.
        const Point middle = part->isLinear() ? part->mid() : part->boundingBox().center();
        sides[isLeft(middle) == isFirstLeft ? 0 : 1].items.push_back(part);
    };
    for (const ElementPtr &element : _elements) {
        if (!isBisectable(*element) || element->isDeleted || !element->isValid()
            || (element->type() == ElementType::Line && styles.is(element->edgeStyle, kReference))
            || (element->isLinear() && element->linearLength() <= kPointDistanceEqualityTolerance))
            continue;
        if (const auto pieces = element->bisect(line, styles)) {
            // The pieces are sorted afresh by position. An arc groups its own by outside and
            // between, which says nothing about left and right.
            for (const BisectCollection &piece : *pieces)
                std::for_each(piece.items.begin(), piece.items.end(), add);
        } else if (!element->isDeleted) { // unless it was a tap hole
            add(element);
        }
    }
    // Runs last, as the chain can only be followed once all pieces of a side are there.
    for (BisectCollection &side : sides)
        keepPerimeter(side);
    return sides;
}

void DropInElement::fields(FieldArchive &ar)
{
    // Calls the base of the container and lists the elements here, so that the snap point comes
    // before them.
    Element::fields(ar);
    ar("initialOriginSnapPoint", initialOriginSnapPoint);
    ar("elements", _elements);
}

std::vector<std::shared_ptr<DropInElement>> getDropInsAtSnapPoint(
    Point snapPoint, const std::vector<std::shared_ptr<DropInElement>> &dropIns)
{
    std::vector<std::shared_ptr<DropInElement>> found;
    for (const auto &dropIn : dropIns)
        if (dropIn->initialOriginSnapPoint.closeTo(snapPoint, kPointDistanceEqualityTolerance))
            found.push_back(dropIn);
    return found;
}

} // namespace vardel
