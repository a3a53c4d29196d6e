#include "model/elements/DropInElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"
#include "model/elements/ArcElement.h"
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
    _center = _boundingBox.center();
}

void DropInElement::addElementCompleted()
{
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
    _origin = {0, 0};
    finalizeGeometry();
    moveElements(-_center.x, -std::min(_boundingBox.top, _boundingBox.bottom));
    finalizeGeometry();
}

void DropInElement::finalizeDropInCreation()
{
    _origin = {0, 0};
    finalizeGeometry();
    _origin = _center;
}

void DropInElement::alignTopLeft()
{
    _origin = {0, 0};
    finalizeGeometry();
    forEachLive(_elements, [box = _boundingBox](Element &e) { e.offset(-box.left, -box.top); });
    finalizeGeometry();
    _origin = {_boundingBox.width() / 2, _boundingBox.height() / 2};
}

void DropInElement::centerDropOriginOnPoint(Point point)
{
    _origin = point;
    moveElements(point.x, point.y);
    finalizeGeometry();
}

void DropInElement::moveElements(float deltaX, float deltaY)
{
    forEach(_elements, [&](Element &element) { element.offset(deltaX, deltaY); });
}

void DropInElement::offsetAndResize(float distance)
{
    for (const ElementPtr &element : _elements) {
        if (auto *line = as<LineElement>(element)) {
            const Point start = line->mathStart(), end = line->mathEnd();
            const float cross
                = (end.y - _center.y) * (start.x - _center.x) - (start.y - _center.y) * (end.x - _center.x);
            const Point outside
                = getPerpendicularOffsetPoint(start, end, cross < 0 ? distance : -distance, line->mid());
            line->offset(outside, std::abs(distance));
        } else if (auto *arc = as<ArcElement>(element); arc && arc->isPointOnConcaveSide(_center)) {
            if (arc->radius() > distance) // a notch gets smaller
                arc->offsetAndResize(-distance);
        } else {
            element->offsetAndResize(distance);
        }
    }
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

bool isInRegion(const Points &region, BisectCollection &piece)
{
    piece.finalizeGeometry();
    const auto corners = piece.boundingBox.points();
    return std::all_of(corners.begin(), corners.end(), [&](Point p) { return isPointInPolygon(region, p); });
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
    Point ends[] = {side.start, meets((*first)->end(), side.start) ? (*first)->start() : (*first)->end()};
    bool grows = true, isClosed = touches(**first, side.end);
    while (grows && !isClosed) {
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
    if (crossings.size() < 2)
        return {};
    std::array<BisectCollection, 2> sides;
    finalizeGeometry();
    const Points corners = boundingBoxCornerPoints();
    const Bisection regions
        = corners.empty() ? Bisection() : bisectRectangle(corners, seam->start(), seam->end());
    if (regions.region1.empty() || regions.region2.empty() || regions.crossings.size() != 2)
        return sides;
    for (BisectCollection &side : sides)
        side.start = crossings[0], side.end = crossings[1];
    if (styles.is(edgeStyle, kReference))
        return sides;

    const auto add = [&](bool isFirst, const ElementPtr &e) { sides[isFirst ? 0 : 1].items.push_back(e); };
    for (const ElementPtr &element : _elements) {
        const bool isLine = element->type() == ElementType::Line;
        const bool isBisectable = isLine || element->type() == ElementType::Arc || element->elements();
        if (!isBisectable || element->isDeleted || !element->isValid()
            || (isLine && styles.is(element->edgeStyle, kReference))
            || (element->isLinear() && element->linearLength() <= kPointDistanceEqualityTolerance))
            continue;
        if (auto pieces = element->bisect(line, styles)) {
            for (BisectCollection &piece : *pieces)
                if (!piece.items.empty()) {
                    const bool isFirst = isInRegion(regions.region1, piece);
                    for (const ElementPtr &part : piece.items)
                        add(isFirst, part);
                }
        } else if (!element->isDeleted) { // unless it was a tap hole
            add(isPointInPolygon(regions.region1, element->start())
                    && isPointInPolygon(regions.region1, element->end()),
                element);
        }
    }
    for (BisectCollection &side : sides)
        keepPerimeter(side);
    return sides;
}

void DropInElement::fields(FieldArchive &ar)
{
    Element::fields(ar);
    ar("initialOriginSnapPoint", initialOriginSnapPoint);
    ar("elements", _elements);
}

std::vector<std::shared_ptr<DropInElement>> getDropInsAtSnapPoint(
    Point snapPoint, const std::vector<std::shared_ptr<DropInElement>> &dropIns)
{
    std::vector<std::shared_ptr<DropInElement>> found;
    for (const auto &dropIn : dropIns)
        if (dropIn->initialOriginSnapPoint.equals(snapPoint))
            found.push_back(dropIn);
    return found;
}

} // namespace vardel
