#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/CleanUp.h"
#include "shapes/Faces.h"
#include "shapes/Gaps.h"
#include "shapes/OutlineOrder.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuild.h"
#include "shapes/WholePieces.h"

#include <set>

// Outlines that touch hang together by their corners. Where the ends of the sides tell which of them were
// drawn for which piece, each piece gets its own. Elsewhere the faces between all sides are looked at: when
// each outline was drawn as a whole, a side in common twice, they are pieces of their own, and one at the
// edge of another is an opening there. A side in common that was drawn once is left for the outline to
// complain about: a seam is missing.

namespace vardel {

namespace {

struct Side {
    ElementPtr element;
    ElementPtr twin; // what was drawn over it
    std::vector<size_t> faces = {}; // beside it
    bool isBetweenFaces() const { return faces.size() == 2 && faces[0] != faces[1]; }
    bool boundsNothing() const { return faces.empty() || (faces.size() == 2 && !isBetweenFaces()); }
};
using Sides = std::vector<Side>;

// What was drawn over the element. Of several that cover it together it is the longest; null when none do.
ElementPtr twinOf(const Element &element, const ElementList &drawnOver)
{
    ElementPtr longest;
    float covered = 0;
    for (const ElementPtr &other : drawnOver) {
        if (liesOn(element, *other) || liesBeside(element, *other))
            return other;
        if (!liesOn(*other, element) && !liesBeside(*other, element))
            continue;
        covered += other->length();
        if (!longest || other->length() > longest->length())
            longest = other;
    }
    return covered >= element.length() - kNearlyMeets ? longest : nullptr;
}

Sides sidesOf(const ElementList &elements, const std::vector<Face> &faces, const ElementList &drawnOver)
{
    Sides sides;
    for (const ElementPtr &element : elements)
        sides.push_back({element, twinOf(*element, drawnOver)});
    for (size_t i = 0; i < faces.size(); ++i)
        for (const FaceSide &side : faces[i])
            sides[side.element].faces.push_back(i);
    return sides;
}

using Stone = std::vector<std::optional<bool>>; // for each face, once it is known

// A side that was drawn once has stone on one hand and none on the other. False when that depends on the way
// around.
bool crossSingleSides(const Sides &sides, Stone &isStone)
{
    for (bool isNew = true; std::exchange(isNew, false);)
        for (const Side &side : sides) {
            if (side.boundsNothing() || side.twin)
                continue;
            std::optional<bool> outside = false;
            std::optional<bool> &one = isStone[side.faces[0]];
            std::optional<bool> &other = side.isBetweenFaces() ? isStone[side.faces[1]] : outside;
            if (one && one == other)
                return false;
            if (one.has_value() == other.has_value())
                continue;
            isNew = true;
            one ? other = !*one : one = !*other;
        }
    return true;
}

// Where only sides that were drawn twice lead, pieces lie side by side.
bool crossDoubledSides(const Sides &sides, Stone &isStone)
{
    const Stone known = isStone;
    for (const Side &side : sides)
        if (side.twin && side.isBetweenFaces())
            for (const auto &[from, to] : {std::pair(0, 1), std::pair(1, 0)})
                if (known[side.faces[from]] && !known[side.faces[to]])
                    isStone[side.faces[to]]
                        = *known[side.faces[from]] || isStone[side.faces[to]].value_or(false);
    if (isStone == known)
        for (const Side &side : sides)
            if (side.twin && side.faces.size() == 1 && !known[side.faces[0]])
                isStone[side.faces[0]] = true;
    return isStone != known;
}

// None when there is a side too few.
std::vector<bool> findStone(const Sides &sides, size_t faceCount)
{
    Stone isStone(faceCount);
    do
        if (!crossSingleSides(sides, isStone))
            return std::vector<bool>(faceCount);
    while (crossDoubledSides(sides, isStone));
    std::vector<bool> result;
    for (const std::optional<bool> &face : isStone)
        result.push_back(face.value_or(false));
    return result;
}

} // namespace

ElementList findStrayReferences(const ShapeBuild &build)
{
    const auto isReference
        = [&](const ElementPtr &element) { return hasStyle(*element, kReference, build.context.styles); };
    ElementList elements;
    for (const ElementPtr &element : build.elements)
        if (element->isLinear())
            elements.push_back(element);
    if (std::none_of(elements.begin(), elements.end(), isReference))
        return {};
    const std::vector<Face> faces = facesOf(elements);
    Sides sides = sidesOf(elements, faces, build.drawnOver), references;
    std::erase_if(sides, [&](const Side &side) {
        if (isReference(side.element))
            references.push_back(side);
        return isReference(side.element);
    });
    Stone isStone(faces.size());
    crossSingleSides(sides, isStone);
    const auto isNarrow = [&](size_t face) { // for a piece
        double length = 0;
        for (const FaceSide &side : faces[face])
            length += elements[side.element]->linearLength();
        return areaOf(faces[face], elements) < geometry::kOneInch * length;
    };
    ElementList strays;
    for (const Side &side : references) {
        if (side.boundsNothing())
            continue;
        const size_t one = side.faces.front(), other = side.faces.back();
        const std::optional<bool> beyond = side.isBetweenFaces() ? isStone[other] : false;
        if (isStone[one] && isStone[one] == beyond && (isNarrow(one) || isNarrow(other)))
            strays.push_back(side.element);
    }
    return strays;
}

namespace {

// How badly a side closes two pieces
struct Misfit {
    double gaps = 0;
    int steps = 0; // in the page's list, to what else was drawn for the pieces

    bool isWorseThan(const Misfit &other) const
    {
        // What was drawn in one go belongs together, unless it ends clearly elsewhere.
        constexpr double kDrawnApart = 0.6;
        return gaps + kDrawnApart * (steps > other.steps) > other.gaps + kDrawnApart * (other.steps > steps);
    }
};

// Each of two pieces gets a side of its own: the one that was drawn for it, as its neighbours there tell by
// where they end, by when they were drawn and by their style.
void shareOut(
    size_t place, const Sides &sides, const std::vector<Face> &faces, const PagePlaces &pagePlaces,
    std::vector<ElementList> &outlines)
{
    const Side &side = sides[place];
    const bool isWhole = std::abs(side.element->length() - side.twin->length()) <= kNearlyMeets;
    const ElementPtr copy = (isWhole ? side.twin : side.element)->clone();
    copy->isDeleted = false;
    copy->edgeStyle = side.twin->edgeStyle;
    copy->drawnAs = side.twin->drawnAs;
    if (isWhole)
        copy->uuid = side.twin->uuid;
    const auto stepsTo = [&](const Face &face, const ElementPtr &element) {
        const int from = pagePlaces.find(*element);
        int fewest = std::numeric_limits<int>::max();
        for (const FaceSide &each : face)
            if (const Side &own = sides[each.element]; !own.twin || !own.isBetweenFaces())
                if (const int to = pagePlaces.find(*own.element); to >= 0)
                    fewest = std::min(fewest, std::abs(from - to));
        return from < 0 || fewest == std::numeric_limits<int>::max() ? 0 : fewest;
    };
    const auto misfitOf = [&](const ElementPtr &atOne, const ElementPtr &atOther) {
        constexpr double kOtherStyle = 1e-3;
        Misfit sum;
        for (const auto &[element, number] :
             {std::pair(atOne, side.faces[0]), std::pair(atOther, side.faces[1])}) {
            const Face &face = faces[number];
            sum.steps += stepsTo(face, element);
            for (size_t i = 0; i < face.size(); ++i) {
                if (face[i].element != place)
                    continue;
                for (const size_t next : {(i + 1) % face.size(), (i + face.size() - 1) % face.size()}) {
                    const Element &neighbour = *sides[face[next].element].element;
                    const auto [own, its] = findClosestPointsBetweenElements(*element, neighbour);
                    sum.gaps += geometry::distance(own, its)
                        + kOtherStyle * (neighbour.edgeStyle != element->edgeStyle);
                }
            }
        }
        return sum;
    };
    const Misfit asIs = misfitOf(side.element, copy), swapped = misfitOf(copy, side.element);
    const bool isSwapped = swapped.gaps < asIs.gaps; // whatever was drawn first: they lie where they lie
    if (isSwapped != asIs.isWorseThan(swapped)) {
        std::swap(copy->edgeStyle, side.element->edgeStyle);
        std::swap(copy->uuid, side.element->uuid);
        std::swap(copy->drawnAs, side.element->drawnAs);
    }
    outlines[side.faces[0]].push_back(isSwapped ? copy : side.element);
    outlines[side.faces[1]].push_back(isSwapped ? side.element : copy);
}

} // namespace

// One after the other, where they hang together by a corner. Throws for what is no outline.
static WorkShapes outlinesAmong(ElementList elements, const BuildContext &context)
{
    WorkShapes outlines;
    while (!elements.empty()) {
        outlines.push_back(std::make_shared<WorkShape>(context));
        WorkShape &outline = *outlines.back();
        outline.elements = std::exchange(elements, {});
        outline.isAValidTwoElementShape = isAValidShapeWithTwoElements(outline.elements);
        try {
            buildFinishedOutline(outline);
        } catch (const ShapeBuilderException &error) {
            elements = error.problem.elements;
            if (error.problem.status != ShapeBuildStatus::MultipleGeometries)
                throw;
            removeAll(outline.elements, elements);
            buildFinishedOutline(outline);
        }
    }
    return outlines;
}

namespace {

// What hung together before lines that lay on each other were shortened or taken out; nothing where none did
struct DrawnGroups {
    explicit DrawnGroups(const ShapeBuild &build)
    {
        if (build.drawnOver.empty())
            return;
        groups = buildShapesFromElementList(build.drawn, build.context);
        joinAcrossGaps(groups);
        for (size_t i = 0; i < groups.size(); ++i)
            for (const ElementPtr &element : groups[i]->elements)
                groupOf.insert(element->uuid, i);
    }

    WorkShapes groups;
    QHash<QUuid, size_t> groupOf;
    std::set<size_t> taken; // that have become pieces
};

} // namespace

// What lies between two sides that were drawn for one place: the outline around it holds both pieces.
static bool isGap(const WorkShape &outline)
{
    double length = 0;
    for (const ElementPtr &element : outline.elements)
        length += element->linearLength();
    return 2 * outline.boundingPolygon.area() < kWidestGap * length;
}

// One that passes a corner twice holds two pieces, or a piece and the line beside it.
static bool arePlain(const WorkShapes &outlines, const ElementList &drawn, const std::vector<size_t> &corners)
{
    QHash<const Element *, size_t> places;
    for (size_t i = 0; i < drawn.size(); ++i)
        places.insert(drawn[i].get(), i);
    return std::all_of(outlines.begin(), outlines.end(), [&](const WorkShapePtr &outline) {
        if (isGap(*outline))
            return false;
        QHash<size_t, int> ends;
        for (const ElementPtr &element : outline->elements)
            for (const size_t end : {0, 1})
                if (++ends[corners[2 * places[element.get()] + end]] > 2)
                    return false;
        return true;
    });
}

// Also in part. They were announced before.
static void removeDoubles(ElementList &elements, const BuildContext &context)
{
    const FixListener silence([](const Fix &) { });
    fixOverlappingElements(elements, context.drawing);
    removeOverlaidLineAndArcElements(elements, context.drawing);
}

// As they were drawn, less those that another shape got. None when not each is closed.
static std::optional<WorkShapes> outlinesAsDrawn(
    const ElementList &elements, DrawnGroups &drawn, const BuildContext &context)
{
    std::set<size_t> groups;
    for (const ElementPtr &element : elements)
        if (const auto group = drawn.groupOf.find(element->uuid); group != drawn.groupOf.end())
            groups.insert(*group);
    const size_t taken = std::erase_if(groups, [&](size_t group) { return drawn.taken.contains(group); });
    if (taken == 0 && (groups.empty() || (groups.size() < 2 && !crossingWithin(elements).isValid())))
        return {};
    WorkShapes outlines;
    try {
        for (const size_t group : groups) {
            ElementList together = drawn.groups[group]->elements;
            if (taken + groups.size() > 1)
                removeDoubles(together, context);
            const std::vector<size_t> corners = cornersOf(together);
            const WorkShapes found = outlinesAmong(together, context);
            if (!arePlain(found, together, corners))
                return {};
            append(outlines, found);
        }
    } catch (const std::exception &) { // lines over each other do not even make a polygon
        return {};
    }
    if (taken + outlines.size() < 2)
        return {};
    drawn.taken.insert(groups.begin(), groups.end());
    return outlines;
}

// The faces that are stone. None when there is only one or when they were not drawn as whole outlines.
static WorkShapes outlinesOfStone(
    const WorkShape &shape, const ElementList &all, const ElementList &drawnOver,
    const PagePlaces &pagePlaces, ElementList &leftOver)
{
    ElementList elements, twins;
    const std::vector<size_t> corners = cornersOf(all);
    std::set<std::pair<size_t, size_t>> ways;
    for (size_t i = 0; i < all.size(); ++i) {
        const bool isTwin = all[i]->type() == ElementType::Line && all[i]->length() > kLongSide
            && !ways.insert(std::minmax(corners[2 * i], corners[2 * i + 1])).second;
        (isTwin ? twins : elements).push_back(all[i]);
    }
    const std::vector<Face> faces = facesOf(elements);
    if (faces.size() < 2)
        return {};
    for (const SeamLinePtr &seam : buildSeamList(shape.elements))
        append(twins, *seam->elements());
    append(twins, drawnOver);
    const Sides sides = sidesOf(elements, faces, twins);
    const std::vector<bool> isStone = findStone(sides, faces.size());
    std::vector<ElementList> outlines(faces.size());
    for (size_t i = 0; i < sides.size(); ++i) {
        const Side &side = sides[i];
        if (side.boundsNothing())
            leftOver.push_back(side.element);
        else if (side.isBetweenFaces() && isStone[side.faces[0]] && isStone[side.faces[1]])
            shareOut(i, sides, faces, pagePlaces, outlines);
        else
            for (const size_t face : side.faces)
                if (isStone[face])
                    outlines[face].push_back(side.element);
    }
    WorkShapes pieces;
    for (const ElementList &outline : outlines)
        if (!outline.empty()) {
            pieces.push_back(std::make_shared<WorkShape>(shape.context));
            pieces.back()->addElements(outline);
            pieces.back()->isAValidTwoElementShape = isAValidShapeWithTwoElements(outline);
        }
    return pieces;
}

static ElementList linearElementsOf(const WorkShape &shape)
{
    ElementList elements;
    for (const ElementPtr &element : shape.elements)
        if (element->isLinear())
            elements.push_back(element);
    return elements;
}

// Also near its ends, where a seam that goes on from a side has left it.
static bool leadsAlong(const ElementList &sides, const SeamLineElement &seam)
{
    const auto line = seam.longLine();
    const auto isBelow = [&](double part) {
        const Point from = line->start(), to = line->end();
        const Point place(float(from.x + part * (to.x - from.x)), float(from.y + part * (to.y - from.y)));
        return std::any_of(sides.begin(), sides.end(), [&](const ElementPtr &side) {
            return side->shortestDistanceToPoint(place) <= kMeets;
        });
    };
    return line && isBelow(0.05) && isBelow(0.5) && isBelow(0.95);
}

static bool isPartOf(const WorkShape &shape, const WorkShapes &pieces)
{
    return std::any_of(pieces.begin(), pieces.end(), [&](const WorkShapePtr &piece) {
        return std::all_of(shape.elements.begin(), shape.elements.end(), [&](const ElementPtr &element) {
            return piece->hasElement(*element);
        });
    });
}

static void replace(
    ShapeBuild &build, const WorkShape &shape, const WorkShapes &pieces, ElementList leftOver = {})
{
    for (const SeamLinePtr &seam : buildSeamList(shape.elements))
        if (!leadsAlong(linearElementsOf(shape), *seam)) // else it leads between two pieces
            leftOver.push_back(seam);
    // Seams find the piece on which they lie, and so do lines, unless they lead across it together.
    ElementList lines;
    for (const ElementPtr &element : leftOver)
        if (element->isLinear()) {
            lines.push_back(element);
        } else {
            build.incompleteShapes.push_back(std::make_shared<WorkShape>(build.context));
            build.incompleteShapes.back()->addElement(element);
        }
    append(build.incompleteShapes, buildShapesFromElementList(lines, build.context));
    append(build.shapes, pieces);
    // A side that seemed to be a stray line, since the corner that it just misses was drawn over
    std::erase_if(
        build.incompleteShapes, [&](const auto &incomplete) { return isPartOf(*incomplete, pieces); });
}

void separateTouchingOutlines(ShapeBuild &build)
{
    std::optional<DrawnGroups> groups;
    const PagePlaces places(build.drawn);
    WholePieces whole(build, places);
    const WorkShapes shapes = std::exchange(build.shapes, {});
    for (const WorkShapePtr &shape : shapes) {
        build.checkCancelToken();
        ElementList leftOver;
        WorkShapes pieces;
        if (whole.isKnown(*shape)) {
            pieces = whole.take(*shape, leftOver);
        } else {
            const ElementList elements = linearElementsOf(*shape);
            if (!groups)
                groups.emplace(build);
            if (const auto drawn = outlinesAsDrawn(elements, *groups, build.context)) {
                for (const WorkShapePtr &piece : *drawn)
                    if (!isPartOf(*piece, build.shapes)) // one that closed by itself
                        pieces.push_back(piece);
            } else if (pieces = outlinesOfStone(*shape, elements, build.drawnOver, places, leftOver);
                       pieces.empty())
                pieces = {shape};
        }
        if (contains(pieces, shape))
            build.shapes.push_back(shape);
        else
            replace(build, *shape, pieces, leftOver);
    }
    // Pieces that lost sides to all their neighbours
    for (const WorkShapePtr &piece : whole.lost())
        if (std::none_of(build.shapes.begin(), build.shapes.end(), [&](const WorkShapePtr &shape) {
                return lieInOnePlace(piece->elements, shape->elements);
            }))
            build.shapes.push_back(piece);
    for (const WorkShapePtr &incomplete : WorkShapes(build.incompleteShapes))
        if (whole.isKnown(*incomplete)) {
            removeAll(build.incompleteShapes, {incomplete});
            ElementList strays;
            const WorkShapes pieces = whole.take(*incomplete, strays);
            replace(build, *incomplete, pieces, strays);
        }
}

} // namespace vardel
