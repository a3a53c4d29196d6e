/*
 * Keeps one piece of stone as five element lists, with a polygon, edges, box and origin derived
 * from the unfinished outline. completeShapeSetup() derives them once the lists are filled; from
 * then on rotate() and offset() move lists and polygon together and renew the box. The edges refer
 * to the outline's own elements, so they follow without being moved, and a copy has to restore
 * that link. The overlap tests look at the polygon alone, which is why it may not fall behind the
 * elements.
 */
#include "model/elements/SlabShapeElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/outline/OutlineEdges.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"

#include <QHash>

namespace vardel {

using namespace geometry;

SlabShapeElement::SlabShapeElement(const SlabShapeElement &other)
    : Element(other)
    , jobDrawingUuid(other.jobDrawingUuid)
    , placementType(other.placementType)
    , isBacksplashShape(other.isBacksplashShape)
    , finishedOutline(cloneTree(other.finishedOutline))
    , finishedCutouts(cloneTree(other.finishedCutouts))
    , unfinishedOutline(cloneTree(other.unfinishedOutline))
    , unfinishedCutouts(cloneTree(other.unfinishedCutouts))
    , labels(cloneTree(other.labels))
    , partSequence(other.partSequence)
    , totalParts(other.totalParts)
    , _unfinishedPolygon(other._unfinishedPolygon)
{
    // The edges of the copy must refer to its own outline elements, not to those of the other
    // shape. The copied list holds only live elements, so the walk steps on in it only for these;
    // stepping for a deleted one would pair all later elements wrongly.
    QHash<const Element *, ElementPtr> copies;
    auto copy = unfinishedOutline.begin();
    for (const ElementPtr &element : other.unfinishedOutline)
        if (!element->isDeleted)
            copies[element.get()] = *copy++;
    for (const ShapeEdge &edge : other._unfinishedEdges) {
        ElementList elements;
        for (const ElementPtr &element : edge.elements)
            if (copies.contains(element.get()))
                elements.push_back(copies[element.get()]);
        // An edge whose elements were all deleted is dropped, so no edge here is without elements.
        if (!elements.empty())
            _unfinishedEdges.emplace_back(std::move(elements));
    }
    // The box has to be current first, since setOriginToCenter() may fall back on its middle.
    finalizeGeometry();
    setOriginToCenter();
}

// Adds the identity, slab and seam data that the copy constructor leaves out on purpose. Use it on
// a fresh copy of this shape, whose cutouts and labels still correspond to the ones here.
void SlabShapeElement::completeCopy(SlabShapeElement &copy) const
{
    copy.uuid = uuid;
    copy.edgeStyle = edgeStyle;
    copy.splitSeamedShapeUuid = splitSeamedShapeUuid;
    copy.slabUuid = slabUuid;
    copy.isSeparatedSeamShape = isSeparatedSeamShape;
    copy.seamedSplitSequence = seamedSplitSequence;
    // The constructor put the origin at the centre. This shape's origin may lie elsewhere, because
    // a rotation about another point leaves it where it was.
    copy._origin = _origin;
    completeCopies(copy.finishedCutouts, finishedCutouts);
    completeCopies(copy.unfinishedCutouts, unfinishedCutouts);
    completeCopies(copy.labels, labels);
}

// Swaps the lists themselves, not their elements, so the edges still match the outline they travel
// with. Identity, slab and placement stay with each object. Pairing by index works because lists()
// has one fixed order.
void SlabShapeElement::exchangeGeometry(SlabShapeElement &copy)
{
    const auto theirs = copy.lists();
    for (std::size_t i = 0; i < theirs.size(); ++i)
        std::swap(*lists()[i], *theirs[i]);
    std::swap(_unfinishedPolygon, copy._unfinishedPolygon);
    std::swap(_unfinishedEdges, copy._unfinishedEdges);
    std::swap(_origin, copy._origin);
    std::swap(_boundingBox, copy._boundingBox);
    std::swap(_dirty, copy._dirty);
}

namespace {

void createArcs(const ElementList &cutouts)
{
    for (const ElementPtr &element : cutouts)
        if (auto *ellipse = as<EllipseElement>(element))
            ellipse->createArcElements();
        else if (element->type() == ElementType::DropIn)
            createArcs(*element->elements());
}

// Where a round was measured in two arcs, their ends miss each other. Other programs chain only what meets
// exactly.
void closeRound(const ElementList &sides)
{
    // Only a pair of arcs that meet at both ends within kMeets is a round; other outlines stay
    // untouched.
    if (sides.size() != 2 || !shapeComprisingOnlyArcs(sides)
        || !arcsShareBothVertices(*sides[0], *sides[1], kMeets))
        return;
    forEach(sides, [](Element &side) { side.finalizeGeometry(); }); // what was read has no length yet
    // The longer one keeps its ends, since files tell it by its circle; of two halves, too, whose order
    // changes when the page is turned.
    const bool isSecond = sides[1]->linearLength() > sides[0]->linearLength() + kReasonableEqualityTolerance;
    // The flag serves as the index: with lengths 10 and 12 it is 1, so the second arc is kept and
    // the first is fitted to it. With equal lengths it is 0 and the first is kept.
    const Element &longer = *sides[isSecond];
    Element &shorter = *sides[!isSecond];
    shorter.setStart(longer.findClosestLineSegmentPoint(shorter.start()));
    shorter.setEnd(longer.findClosestLineSegmentPoint(shorter.end()));
}

} // namespace

// The order matters: rounds are closed before anything is measured, and edges, polygon and origin
// are then worked out from finalized elements. Run it again after replacing the outline, or edges
// and polygon still describe the old one.
void SlabShapeElement::completeShapeSetup(const EdgeStyleSetEntity &styles)
{
    createArcs(finishedCutouts);
    createArcs(unfinishedCutouts);
    closeRound(unfinishedOutline);
    for (const ElementPtr &cutout : unfinishedCutouts)
        if (const ElementList *sides = cutout->elements())
            closeRound(*sides);
    finalizeGeometry();
    _unfinishedEdges = buildEdgesFromOutlineElements(unfinishedOutline, styles);
    // Reversing this local list leaves the order in unfinishedOutline, and thus in what is saved,
    // as it was.
    ElementList outline = unfinishedOutline;
    if (shapeComprisingOnlyArcs(outline))
        std::reverse(outline.begin(), outline.end());
    // Where no polygon can be made, an empty one is kept, and rotate(), offset() and
    // isIntersectedOrContained() check for that.
    _unfinishedPolygon = createPolygonFromClockwiseOutline(outline).value_or(Polygon());
    setOriginToCenter();
}

void SlabShapeElement::setOriginToCenter()
{
    // A centroid that is not finite is replaced by the middle of the box, so that a degenerate
    // piece can still be turned about its origin. Without an outline there is no box to go by, and
    // the centroid stays as it is.
    const Point centroid = _unfinishedPolygon.centroid();
    const bool hasArea = std::isfinite(centroid.x) && std::isfinite(centroid.y);
    _origin = hasArea || !isValid() ? centroid : _boundingBox.center();
}

void SlabShapeElement::rotateByLongestFinishedEdge(const EdgeStyleSetEntity &styles, double tolerance)
{
    // An oval has its own direction to go by, so its edges are not consulted, even when it already
    // lies level enough.
    if (const auto oval = directionOfOval(unfinishedOutline)) {
        if (std::abs(*oval) > tolerance)
            rotate(-*oval);
        return;
    }
    // Finished edges come first, as one contiguous run; only when they give no valid ends does the
    // longest edge of any kind decide. An edge at 30 degrees turns the piece by -30.
    EdgeRun run = endsAndEdgeOfLongestContiguousFinishedEdge(_unfinishedEdges, styles);
    if (!allValid(run.start, run.end))
        run = endsOfLongestEdge(_unfinishedEdges);
    if (allValid(run.start, run.end) && !isCloseToHorizontal(run.start, run.end, tolerance))
        rotate(-angleBetweenPoints(run.start, run.end));
}

// Moving, finalizing and swapping all go through here. A list that is missing from this array
// would stay behind when the piece moves.
std::array<ElementList *, 5> SlabShapeElement::lists()
{
    return {&finishedOutline, &finishedCutouts, &unfinishedOutline, &unfinishedCutouts, &labels};
}

void SlabShapeElement::finalizeGeometry()
{
    // The elements go first, because the box is gathered from those of the unfinished outline.
    for (const ElementList *list : lists())
        forEach(*list, [](Element &element) { element.finalizeGeometry(); });
    updateBoundingBox();
    _dirty = false;
}

void SlabShapeElement::updateBoundingBox()
{
    if (isValid())
        _boundingBox = boundingBoxOf(unfinishedOutline);
}

void SlabShapeElement::rotate(Point origin, double radians)
{
    for (const ElementList *list : lists())
        forEach(*list, [&](Element &element) { element.rotate(origin, radians); });
    // The polygon is turned along rather than built again, which would need the outline checks of
    // completeShapeSetup().
    if (!_unfinishedPolygon.points().empty())
        _unfinishedPolygon.rotate(origin, radians);
    finalizeGeometry();
}

void SlabShapeElement::offset(float deltaX, float deltaY)
{
    for (const ElementList *list : lists())
        forEach(*list, [&](Element &element) { element.offset(deltaX, deltaY); });
    if (!_unfinishedPolygon.points().empty())
        _unfinishedPolygon.offset(deltaX, deltaY);
    // Unlike in rotate(), the origin goes along, so it keeps its place within the piece.
    _origin = _origin.moved(deltaX, deltaY);
    finalizeGeometry();
}

void SlabShapeElement::offset(Point direction, float distance)
{
    const auto [dx, dy] = getOffsetDeltas(_origin, direction, distance);
    offset(dx, dy);
}

bool SlabShapeElement::doesPolygonIntersect(const Polygon &polygon) const
{
    return _unfinishedPolygon.intersectsWith(polygon, true);
}

bool SlabShapeElement::isIntersectedOrContained(const SlabShapeElement &other) const
{
    return !other._unfinishedPolygon.points().empty() && doesPolygonIntersect(other._unfinishedPolygon);
}

// A box begins as a point, which is no polygon.
static bool hasArea(const Rect &rect)
{
    return rect.width() > kEqualityTolerance && rect.height() > kEqualityTolerance;
}

bool SlabShapeElement::doesRectIntersect(const Rect &rect) const
{
    return hasArea(rect) && _unfinishedPolygon.intersectsWith(Polygon(rect), false);
}

bool SlabShapeElement::isInsideRectangle(const Rect &rect) const
{
    return hasArea(rect) && _unfinishedPolygon.containsNestedPolygon(Polygon(rect));
}

// Lines running leftwards count as level, too: with a tolerance of 0.035, an angle of 3.13 passes
// because it is only about 0.012 from pi. A missing point gives false.
bool SlabShapeElement::isCloseToHorizontal(Point start, Point end, double tolerance)
{
    if (!allValid(start, end))
        return false;
    const float radians = std::fmod(angleBetweenPoints(start, end), float(kTwoPi));
    return std::abs(radians) <= tolerance || std::abs(radians - kPi) <= tolerance;
}

// The box decides, not the polygon, so the empty corner of an L-shaped piece is a hit as well, at
// distance 0. The shape must be owned by a shared_ptr, or shared_from_this() throws.
std::vector<HitResult> SlabShapeElement::pointToElementInfo(const HitRequest &request)
{
    if (!_boundingBox.containsPoint(request.pagePoint))
        return {};
    return {{shared_from_this(), 0, ElementPointType::Center, _origin, {}, 0}};
}

bool SlabShapeElement::isEquivalentTo(const Element &other) const
{
    if (!Element::isEquivalentTo(other))
        return false;
    // The cast relies on the base class having refused elements of another type. Slab, seam data
    // and derived geometry are left out of the comparison.
    const auto &shape = static_cast<const SlabShapeElement &>(other);
    return jobDrawingUuid == shape.jobDrawingUuid && placementType == shape.placementType
        && isBacksplashShape == shape.isBacksplashShape && partSequence == shape.partSequence
        && totalParts == shape.totalParts && areEquivalent(labels, shape.labels)
        && areEquivalent(finishedOutline, shape.finishedOutline)
        && areEquivalent(finishedCutouts, shape.finishedCutouts)
        && areEquivalent(unfinishedOutline, shape.unfinishedOutline)
        && areEquivalent(unfinishedCutouts, shape.unfinishedCutouts);
}

void SlabShapeElement::fields(FieldArchive &ar)
{
    static constexpr const char *kPlacements[] = {"Unknown", "Auto", "Manual"};
    // This checks the number of names only; their order must follow the enum by hand.
    static_assert(std::size(kPlacements) == int(ShapePlacementType::Manual) + 1);
    Element::fields(ar);
    ar("jobDocumentUuid", jobDrawingUuid);
    ar.named("placementType", placementType, kPlacements);
    ar("isBacksplashShape", isBacksplashShape);
    ar("finishedOutline", finishedOutline);
    ar("finishedCutouts", finishedCutouts);
    ar("unfinishedOutline", unfinishedOutline);
    ar("unfinishedCutouts", unfinishedCutouts);
    ar("labels", labels);
    ar("splitSeamedShapeUuid", splitSeamedShapeUuid);
    ar("partSequence", partSequence);
    // Edges and polygon are not stored, hence the setup after reading.
    ar("totalParts", totalParts);
}

QString SlabShapeElement::toString() const
{
    return QString("%1: %2").arg(Element::toString()).arg(unfinishedOutline.size());
}

} // namespace vardel
