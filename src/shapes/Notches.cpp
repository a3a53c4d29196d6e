/*
 * Takes an opening that runs over the edge out of a piece. The constructor of Notch splits both
 * outlines where they meet, drops the parts that do not border remaining stone, and collects the
 * faces that the others enclose. From these faces rest() builds new pieces and hands them the
 * seams and inner elements that lie on them. It throws when hasRest() is false, so callers that
 * can do without a result ask that first.
 */
#include "shapes/Notches.h"

#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Enclosure.h"
#include "shapes/Gaps.h"
#include "shapes/OutlineOrder.h"
#include "shapes/SeamGeometry.h"

namespace vardel {

static bool isOn(Point point, const Element &element)
{
    return element.shortestDistanceToPoint(point) <= kSamePlace;
}

// Splits in place: the part keeps its start, and the clone, taken before the end is moved, keeps
// the old end. A point within the smallest length of an end makes no cut, which also stops the new
// parts from being cut again at the same point.
static void cutAt(ElementList &parts, Point point, float smallest)
{
    for (size_t i = 0; i < parts.size(); ++i) {
        Element &part = *parts[i];
        if (!isOn(point, part) || point.closeTo(part.start(), smallest)
            || point.closeTo(part.end(), smallest))
            continue;
        const ElementPtr rest = part.clone();
        part.setEnd(point);
        rest->setStart(point);
        part.finalizeGeometry();
        rest->finalizeGeometry();
        parts.push_back(rest);
    }
}

static Point project(Point point, const Element &element)
{
    // What is not an arc must be a line here, since the cast is used without a check.
    const auto *arc = as<ArcElement>(&element);
    return arc ? arc->getPointPerpendicularToPoint(point) : as<LineElement>(&element)->project(point);
}

// Copies of the elements with corners where they cross the others, and beside corners of those close by
static ElementList splitAt(const ElementList &others, const ElementList &elements)
{
    ElementList parts;
    for (const ElementPtr &element : elements) {
        ElementList own = cloneTree({element}, true), near;
        Rect box = element->boundingBox();
        box.inflate(kNearlyMeets);
        for (const ElementPtr &other : others)
            if (other->boundingBox().intersectRect(box))
                near.push_back(other);
        // True crossings come first. The ends close by are projected onto the element afterwards
        // and need a longer distance from existing corners, so that an end beside a crossing does
        // not add a sliver. cutAt() checks this element itself, so only the other one is checked
        // here.
        for (const ElementPtr &other : near)
            for (const Point crossing : element->getIntersections(*other, false))
                if (isOn(crossing, *other))
                    cutAt(own, crossing, kSamePlace);
        for (const ElementPtr &other : near)
            for (const Point end : {other->start(), other->end()})
                if (element->shortestDistanceToPoint(end) <= kMeets)
                    cutAt(own, project(end, *element), kShortestPart);
        append(parts, own);
    }
    return parts;
}

// Exact also beside arcs, where a polygon has chords
static bool holds(const ElementList &outline, Point point)
{
    // Counts the sides to the left of the point; an odd number means inside. In a square from 0 to
    // 10, the point (4, 5) has only the side at x = 0 on its left. Gaps between elements are
    // bridged by chords, or the count would be wrong at their height. Between an arc and its chord
    // the answer is turned round once more.
    bool isInside = false;
    const auto passChord = [&](Point a, Point b) {
        // Only one of the two comparisons includes equality for an end at the point's height, so a
        // corner there is not counted for both of its sides.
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

// A point on either side of the element
static std::pair<Point, Point> besides(const Element &element)
{
    // Symmetric drawings would have the middle on the chord of a half circle.
    constexpr float kAside = 0.0037f, kUp = 0.0021f;
    const Point mid = element.mid().moved(kAside, kUp);
    // A short element gets a shorter step, a tenth of its length, so that the points stay beside
    // it and do not reach past its neighbours.
    const float away = std::min(kMeets / 2, element.length() / 10);
    const double across = element.start().radiansTo(element.end()) + geometry::kPiOver2;
    const float x = away * float(std::cos(across)), y = away * float(std::sin(across));
    return {mid.moved(x, y), mid.moved(-x, -y)};
}

// So close that no stone is left between them
static bool leadsBeside(const Element &part, const ElementList &elements)
{
    // All three points must be near the same element; the ends alone would also fit an arc over a
    // straight side.
    return std::any_of(elements.begin(), elements.end(), [&](const ElementPtr &element) {
        const auto isNear = [&](Point point) { return element->shortestDistanceToPoint(point) <= kMeets; };
        return isNear(part.start()) && isNear(part.mid()) && isNear(part.end());
    });
}

Notch::Notch(const WorkShapePtr &piece, const WorkShape &opening)
    : _piece(piece)
    , _opening(opening)
{
    if (!piece->boundingPolygon.boundingBox().intersectRect(opening.boundingPolygon.boundingBox()))
        return;
    const ElementList &outline = piece->finishedOutline, &cut = opening.finishedOutline;
    _elements = splitAt(outline, cut);
    ElementList sides = splitAt(cut, outline);
    // An opening wholly inside, clear of the edge, is no notch: the area stays 0 and no faces are
    // collected.
    if (std::all_of(_elements.begin(), _elements.end(), [&](const ElementPtr &part) {
            return holds(outline, part->mid())
                && !piece->boundingPolygon.pointCloseToOutline(part->mid(), kMeets);
        }))
        return;
    // A part of the opening is a new edge only where the piece lies on both sides of it.
    std::erase_if(_elements, [&](const ElementPtr &part) {
        const auto [one, other] = besides(*part);
        return !holds(outline, one) || !holds(outline, other) || leadsBeside(*part, outline);
    });
    Rect reach = opening.boundingPolygon.boundingBox(); // a piece may have sides without number elsewhere
    reach.inflate(kNearlyMeets);
    // A side of the piece goes when neither side of it has stone left. For a front edge that the
    // opening runs over, one point is outside the piece and the other within the opening. The
    // count is taken before short parts are erased, so these do not pass for covered sides.
    const size_t covered = std::erase_if(sides, [&](const ElementPtr &part) {
        if (!part->boundingBox().intersectRect(reach))
            return false;
        const auto [one, other] = besides(*part);
        return ((!holds(outline, one) || holds(cut, one)) && (!holds(outline, other) || holds(cut, other)))
            || leadsBeside(*part, cut);
    });
    const auto isShort = [](const ElementPtr &element) { return isAPoint(*element, kMeets); };
    std::erase_if(_elements, isShort);
    std::erase_if(sides, isShort);
    if (covered == 0 || _elements.empty())
        return;
    // The opening's parts come first in the list, so an index below this number tells them from
    // the sides of the piece.
    const size_t openingSides = _elements.size();
    append(_elements, sides);
    _area = piece->boundingPolygon.area();
    for (const Face &face : facesOf(_elements)) {
        constexpr float kSmallestPiece = 1;
        const float area = float(areaOf(face, _elements));
        float length = 0;
        for (const FaceSide &side : face)
            length += _elements[side.element]->length();
        const bool isOpening = std::all_of(
            face.begin(), face.end(), [=](const FaceSide &side) { return side.element < openingSides; });
        // A face bounded by the opening alone is the hole. A long strip has about twice its length
        // as perimeter, so the second limit drops strips narrower than the widest gap. What is
        // dropped here stays in the area taken away.
        if (isOpening || area < std::max(kSmallestPiece, kWidestGap * length / 2))
            continue;
        _rest.push_back(face);
        _area -= area;
    }
}

SeamLines cutSeamAt(const ElementList &outline, const SeamLineElement &seam)
{
    const auto leadsThrough = [](const SeamLinePtr &part, Point point) {
        return std::any_of(
            part->elements()->begin(), part->elements()->end(),
            [&](const ElementPtr &element) { return isOn(point, *element); });
    };
    // Works on a clone, so the given seam stays whole. New parts join the list while it is
    // searched, and later crossings can split them again.
    SeamLines parts{std::static_pointer_cast<SeamLineElement>(seam.clone())};
    for (const ElementPtr &element : *seam.elements())
        for (const ElementPtr &side : outline)
            for (const Point crossing : element->getIntersections(*side, true))
                for (size_t i = 0; i < parts.size(); ++i)
                    if (leadsThrough(parts[i], crossing))
                        if (const SeamLinePtr rest = splitSeamAtPoint(*parts[i], crossing))
                            parts.push_back(rest);
    // rest() places a part by the middle of its long line, so one without such a line cannot be
    // used.
    std::erase_if(parts, [](const SeamLinePtr &part) { return !part->longLine(); });
    return parts;
}

bool Notch::hasRest() const
{
    const Rect &box = _opening.boundingPolygon.boundingBox();
    // More area gone than the opening covers means that a part of the piece was not found as a
    // face. An opening of 50 by 40 may take 2000 plus 5 plus 90 times the widest gap.
    const double imprecision
        = 5 + kWidestGap * (box.width() + box.height()); // with what was too narrow for stone
    return !_rest.empty() && _area <= _opening.boundingPolygon.area() + imprecision;
}

WorkShapes Notch::rest() const
{
    if (!hasRest())
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_PossibleMissingSeams",
             .detailedError = "An opening runs over an edge, and what is left beside it has no outline",
             .badElements = _opening.finishedOutline,
             .locations = buildPointListForErrorMessages(_opening.finishedOutline)});
    WorkShapes pieces;
    for (const Face &face : _rest) {
        pieces.push_back(std::make_shared<WorkShape>(_piece->context));
        WorkShape &piece = *pieces.back();
        // The elements are shared with this notch, not copied, and ordering the outline may swap
        // their ends and move their corners.
        for (const FaceSide &side : face)
            piece.elements.push_back(_elements[side.element]);
        piece.isAValidTwoElementShape = isAValidShapeWithTwoElements(piece.elements);
        // Has to come before seams and inner elements, which are sorted by the polygon made here.
        buildFinishedOutline(piece);
        SeamLines seams = buildSeamList(_piece->elements);
        append(seams, buildSeamList(_opening.elements)); // those that only just reach the opening
        // A seam that crosses the opening falls into parts, and each goes to the piece that holds
        // its middle; the part within the opening is left out.
        for (const SeamLinePtr &seam : seams)
            for (const SeamLinePtr &part : cutSeamAt(_opening.finishedOutline, *seam))
                if (piece.boundingPolygon.containsPoint(part->longLine()->mid()))
                    piece.addElement(part);
        for (const ElementPtr &element : _piece->nonOutlineElements)
            if (elementIsEnclosedBy(*element, piece.boundingPolygon))
                piece.nonOutlineElements.push_back(element);
        if (!_piece->splitSeamedShapeUuid.isEmpty())
            piece.splitSeamedShapeUuid = _piece->splitSeamedShapeUuid;
        else if (!piece.splitSeamedShapeUuid.isEmpty())
            piece.splitSeamedShapeUuid = _opening.splitSeamedShapeUuid;
    }
    return pieces;
}

} // namespace vardel
