#include "shapes/Notches.h"

#include "model/elements/Lists.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Enclosure.h"
#include "shapes/Gaps.h"
#include "shapes/OutlineOrder.h"
#include "shapes/SeamGeometry.h"

namespace vardel {

static constexpr float kOnIt = geometry::kReasonableEqualityTolerance;

static bool isOn(Point point, const Element &element)
{
    return element.shortestDistanceToPoint(point) <= kOnIt;
}

static void cutAt(ElementList &parts, Point point)
{
    for (size_t i = 0; i < parts.size(); ++i) {
        Element &part = *parts[i];
        if (!isOn(point, part) || point.closeTo(part.start(), kOnIt) || point.closeTo(part.end(), kOnIt))
            continue;
        const ElementPtr rest = part.clone();
        part.setEnd(point);
        rest->setStart(point);
        part.finalizeGeometry();
        rest->finalizeGeometry();
        parts.push_back(rest);
    }
}

// Copies of the elements with corners where they cross the others
static ElementList splitAt(const ElementList &others, const ElementList &elements)
{
    ElementList parts;
    for (const ElementPtr &element : elements) {
        ElementList own = cloneTree({element}, true);
        for (const ElementPtr &other : others)
            for (const Point crossing : element->getIntersections(*other, false))
                if (isOn(crossing, *other))
                    cutAt(own, crossing);
        append(parts, own);
    }
    return parts;
}

// To the point, however close it lies to an arc: a polygon would cut off what lies between that and its
// chord.
static bool holds(const ElementList &outline, Point point)
{
    bool isInside = false;
    const auto passChord = [&](Point a, Point b) {
        if ((a.y < point.y) != (b.y < point.y))
            isInside ^= a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x) < point.x;
    };
    for (size_t i = 0; i < outline.size(); ++i) {
        const Element &element = *outline[i];
        passChord(element.start(), element.end());
        const Joint gap(element, *outline[(i + 1) % outline.size()]);
        passChord(gap.exit, gap.entry);
        if (const auto *arc = as<ArcElement>(&element))
            isInside ^= point.distance(arc->origin()) < arc->radius()
                && geometry::isLeft(point, arc->start(), arc->end()) < 0;
    }
    return isInside;
}

// Keeps the parts that lie inside the outline, or else those outside; false when all do.
static bool keepParts(ElementList &parts, const ElementList &outline, bool areInside)
{
    // Symmetric drawings would have it on the chord of a half circle.
    constexpr float kAside = 0.0037f, kUp = 0.0021f;
    const size_t count = std::erase_if(parts, [&](const ElementPtr &part) {
        return holds(outline, part->mid().moved(kAside, kUp)) != areInside;
    });
    return count > 0 && !parts.empty();
}

Notch::Notch(const WorkShapePtr &piece, const WorkShape &opening)
    : _piece(piece)
    , _opening(opening)
{
    if (!piece->boundingPolygon.boundingBox().intersectRect(opening.boundingPolygon.boundingBox()))
        return;
    _elements = splitAt(piece->finishedOutline, opening.finishedOutline);
    ElementList sides = splitAt(opening.finishedOutline, piece->finishedOutline);
    if (!keepParts(_elements, piece->finishedOutline, true)
        || !keepParts(sides, opening.finishedOutline, false))
        return;
    const auto isShort = [](const ElementPtr &element) { return isAPoint(*element, kMeets); };
    std::erase_if(_elements, isShort);
    std::erase_if(sides, isShort);
    const size_t openingSides = _elements.size();
    append(_elements, sides);
    _area = piece->boundingPolygon.area();
    for (const Face &face : facesOf(_elements)) {
        constexpr float kSmallestPiece = 1;
        const float area = Polygon(pointsAround(face, _elements)).area();
        const bool isOpening = std::all_of(
            face.begin(), face.end(), [=](const FaceSide &side) { return side.element < openingSides; });
        if (isOpening || area < kSmallestPiece)
            continue;
        _rest.push_back(face);
        _area -= area;
    }
}

// They end at the opening.
static SeamLines seamsOutside(const WorkShape &opening, const WorkShape &piece)
{
    SeamLines seams = buildSeamList(cloneTree(piece.elements, true));
    for (size_t i = 0; i < seams.size(); ++i)
        for (const ElementPtr &part : ElementList(*seams[i]->elements()))
            for (const ElementPtr &side : opening.finishedOutline)
                for (const Point crossing : part->getIntersections(*side, true))
                    if (const SeamLinePtr rest = splitSeamAtPoint(*seams[i], crossing))
                        seams.push_back(rest);
    std::erase_if(seams, [&](const SeamLinePtr &seam) {
        return !seam->longLine() || opening.boundingPolygon.containsPoint(seam->longLine()->mid());
    });
    return seams;
}

WorkShapes Notch::rest() const
{
    constexpr float kImprecision = 5;
    if (_rest.empty() || _area > _opening.boundingPolygon.area() + kImprecision)
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_PossibleMissingSeams",
             .detailedError = "An opening runs over an edge, and what is left beside it has no outline",
             .badElements = _opening.finishedOutline,
             .locations = buildPointListForErrorMessages(_opening.finishedOutline)});
    WorkShapes pieces;
    for (const Face &face : _rest) {
        pieces.push_back(std::make_shared<WorkShape>(_piece->context));
        WorkShape &piece = *pieces.back();
        for (const FaceSide &side : face)
            piece.elements.push_back(_elements[side.element]);
        piece.isAValidTwoElementShape = isAValidShapeWithTwoElements(piece.elements);
        buildFinishedOutline(piece);
        for (const SeamLinePtr &seam : seamsOutside(_opening, *_piece))
            if (piece.boundingPolygon.containsPoint(seam->longLine()->mid()))
                piece.addElement(seam);
        for (const ElementPtr &element : _piece->nonOutlineElements)
            if (elementIsEnclosedBy(*element, piece.boundingPolygon))
                piece.nonOutlineElements.push_back(element);
        piece.splitSeamedShapeUuid = _piece->splitSeamedShapeUuid;
    }
    return pieces;
}

} // namespace vardel
