/*
 * Finds where drawn sides run along a seam and gives both neighbours the seam there. Everything is
 * measured as a stretch along the seam, so that the stretches of different sides can be compared,
 * cut and joined. setAsideSeamsOfSides works on loose elements before there are pieces and fills
 * build.seams, build.seamsSetAside and build.seamedSides. Once build.shapes is known,
 * returnSeamsWithinPieces gives back seams that cut through a piece after all, and seamCommonSides
 * divides the finished outlines along build.seams.
 */
#include "model/elements/ArcElement.h"
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"
#include "shapes/CleanUp.h"
#include "shapes/DrawnOutlines.h"
#include "shapes/Gaps.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuild.h"

#include <map>

// Pieces that were drawn as whole outlines may lie against each other along a seam, or along a side that only
// one of them has in its style. Both have the seam then, as far as they lie there. Until the pieces are known
// such seams are set aside: they are not to cut anything.

namespace vardel {

namespace {

// The way is a distance from the start of the element it was measured on, so ways on different
// elements must not be compared. The point stays as it was given, and may lie a little beside that
// element.
struct Place {
    double way; // along the seam or the side
    Point point;
};
// A default reach has no length and stands for none. The way of its end can also be smaller than
// that of its start, when two reaches have nothing in common; hasLength rejects that too.
struct Reach {
    Place from = {}, to = {};
    bool hasLength() const { return to.way - from.way > kBothMiss; } // not just a corner
};
using Reaches = std::vector<Reach>;

// The outline is an index into the list given to sidesAlong. In seamCommonSides that is also the
// index of the piece in build.shapes.
struct Side {
    size_t outline;
    ElementPtr element;
    Reach reach; // along a seam
};
using Sides = std::vector<Side>;

} // namespace

static bool isNear(Point point, const Element &element)
{
    return element.shortestDistanceToPoint(point) <= kWidestGap;
}

// Of the places those farthest apart
static Reach reachBetween(const Points &points, const Element &along)
{
    std::vector<Place> places;
    for (const Point point : points) {
        const auto *arc = as<ArcElement>(&along);
        places.push_back(
            {arc ? arc->distanceOnArc(along.start(), point)
                 : as<LineElement>(&along)->project(point).distance(along.start()),
             point});
    }
    const auto [from, to] = std::minmax_element(
        places.begin(), places.end(), [](const Place &a, const Place &b) { return a.way < b.way; });
    // Without points both iterators are at the end and must not be read, hence the test. Ways of
    // 30, 5 and 80 give a reach from 5 to 80, a single point one without length.
    return places.empty() ? Reach() : Reach{*from, *to};
}

// How far the side leads along the seam
static Reach reachOf(const Element &side, const Element &seam)
{
    // Two arcs can share both ends and still bulge apart, so the middle of at least one has to lie
    // near the other. A line and an arc have no reach in common.
    if (side.type() != seam.type()
        || (side.type() == ElementType::Arc && !isNear(side.mid(), seam) && !isNear(seam.mid(), side)))
        return {};
    // Gathers the ends of each that lie near the other. On a seam from 0 to 100, a side from 40 to
    // 150 adds its start at 40 and the seam its end at 100, which gives 40 to 100. A side that
    // only touches a corner gets no length.
    Points places;
    for (const auto &[element, other] : {std::pair(&side, &seam), std::pair(&seam, &side)})
        for (const Point end : {element->start(), element->end()})
            if (isNear(end, *other))
                places.push_back(end);
    return reachBetween(places, seam);
}

// The later start and the earlier end; both reaches must be measured along the same element. 0 to
// 60 and 40 to 100 give 40 to 60, while 0 to 30 and 50 to 100 give 50 to 30, which has no length.
static Reach commonReach(const Reach &a, const Reach &b)
{
    return {a.from.way < b.from.way ? b.from : a.from, a.to.way < b.to.way ? a.to : b.to};
}

// Also with all that had the other's id
static void shareId(WorkShape &one, WorkShape &other, const WorkShapes &pieces)
{
    const QString id = !one.splitSeamedShapeUuid.isNull() ? one.splitSeamedShapeUuid
        : !other.splitSeamedShapeUuid.isNull()            ? other.splitSeamedShapeUuid
                                                          : newId().toString(QUuid::WithoutBraces);
    // Kept before it is overwritten, to find the pieces that were joined with the other one
    // earlier. If it is null there are none: pieces without an id do not belong together.
    const QString gone = other.splitSeamedShapeUuid;
    one.splitSeamedShapeUuid = other.splitSeamedShapeUuid = id;
    for (const WorkShapePtr &piece : pieces)
        if (gone != id && !gone.isNull() && piece->splitSeamedShapeUuid == gone)
            piece->splitSeamedShapeUuid = id;
}

// In their order along the side, those that follow each other as one
static Reaches joined(const Reaches &reaches, const Element &side)
{
    // The reaches come with ways along a seam, which may run against the side, so they are
    // measured anew from their points. 0 to 40 and 40 to 100 become 0 to 100; gaps of up to
    // kWidestGap are bridged.
    Reaches ordered, result;
    for (const Reach &reach : reaches)
        ordered.push_back(reachBetween({reach.from.point, reach.to.point}, side));
    std::sort(ordered.begin(), ordered.end(), [](const Reach &a, const Reach &b) {
        return a.from.way < b.from.way;
    });
    for (const Reach &reach : ordered)
        if (result.empty() || reach.from.way > result.back().to.way + kWidestGap)
            result.push_back(reach);
        else if (reach.to.way > result.back().to.way)
            result.back().to = reach.to;
    return result;
}

namespace {
struct Part {
    ElementPtr element;
    bool isReached;
};
} // namespace

// A copy in parts, divided where a reach begins or ends
static std::vector<Part> divided(const Element &element, const Reaches &reaches)
{
    ElementList parts{element.clone()};
    const Reaches ordered = joined(reaches, element);
    const auto *line = as<LineElement>(&element);
    // Reaches are sorted and apart from each other, so each cut falls into the last part. An end
    // may lie beside the line and is projected, or the cut would bend it. Where the split gives no
    // rest, nothing is added.
    for (const Reach &reach : ordered)
        for (const Point end : {reach.from.point, reach.to.point})
            if (const ElementPtr rest
                = splitElementAtPoint(*parts.back(), line ? line->project(end) : end, kWidestGap))
                parts.push_back(rest);
    std::vector<Part> result;
    for (const ElementPtr &part : parts) {
        // A line of 100 with a reach from 40 to 70 falls into three parts with their middles at
        // 20, 55 and 85, and only the second is reached. Middles are used because the ends of
        // neighbouring parts coincide.
        const double middle = reachBetween({part->mid()}, element).from.way;
        result.push_back({part, std::any_of(ordered.begin(), ordered.end(), [middle](const Reach &reach) {
                              return reach.from.way < middle && middle < reach.to.way;
                          })});
    }
    return result;
}

// Of all outlines those that lead along the seam
static Sides sidesAlong(const Element &seam, const std::vector<ElementList> &outlines)
{
    // A cheap test by boxes spares most elements the exact one. It is widened by the distance that
    // isNear allows, so that no near side is lost.
    const Rect around = boxAround(seam, kWidestGap);
    Sides sides;
    for (size_t i = 0; i < outlines.size(); ++i)
        for (const ElementPtr &element : outlines[i])
            if (element->boundingBox().intersectRect(around))
                if (const Reach reach = reachOf(*element, seam); reach.hasLength())
                    sides.push_back({i, element, reach});
    return sides;
}

// Calls the function for each two that lie against each other, with how far they do.
template <class F> static void forEachPair(const Sides &sides, F f)
{
    // Two sides of the same outline are no neighbours and are passed over. Each pair comes once,
    // the one later in the list first.
    for (size_t i = 0; i < sides.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            if (const Reach reach = commonReach(sides[i].reach, sides[j].reach);
                sides[i].outline != sides[j].outline && reach.hasLength())
                f(sides[i], sides[j], reach);
}

// The parts of a seam along which none of the sides leads
static ElementList leftBeside(const Sides &sides, const Element &seam)
{
    // Answers copies. Without any sides that is the whole seam in one part; an empty list means
    // that sides lead along all of it.
    Reaches reaches;
    for (const Side &side : sides)
        reaches.push_back(side.reach);
    ElementList left;
    for (const Part &part : divided(seam, reaches))
        if (!part.isReached)
            left.push_back(part.element);
    return left;
}

// Lines and arcs, and each by itself
static std::pair<ElementList, std::vector<ElementList>> linesOf(const ElementList &elements)
{
    // Both lists have the same order, so an index means the same line in each. As an outline of
    // its own, each line can form a pair with any other.
    ElementList linear;
    std::vector<ElementList> single;
    for (const ElementPtr &element : elements)
        if (element->isLinear()) {
            linear.push_back(element);
            single.push_back({element});
        }
    return {linear, single};
}

// Sides in the style of a seam: of whole outlines, or drawn over others
static void findSeamedSides(const ElementList &elements, ShapeBuild &build)
{
    const auto [linear, drawn] = linesOf(elements);
    const auto isSeam
        = [&](const ElementPtr &element) { return hasStyle(*element, kSeam, build.context.styles); };
    if (std::none_of(linear.begin(), linear.end(), isSeam))
        return;
    const DrawnOutlines outlines(linear);
    for (size_t i = 0; i < linear.size(); ++i) {
        if (!isSeam(linear[i]))
            continue;
        append(build.seams, cloneTree({linear[i]}, true));
        Sides others = sidesAlong(*linear[i], drawn);
        // The line is itself among the drawn ones and would cover its whole length.
        std::erase_if(others, [i](const Side &side) { return side.outline == i; });
        if (outlines.of(i) >= 0 || (!others.empty() && leftBeside(others, *linear[i]).empty()))
            build.seamedSides.push_back(build.seams.back());
    }
}

// A seam along the side of one piece may stand for the side of the next one that was not drawn.
static void addMissingSides(
    const SeamLines &seams, const ElementList &linear, ElementList &elements, ShapeBuild &build)
{
    if (seams.empty())
        return;
    // Compares the outlines found without the seams to those found with them. The seam is missing
    // as a side if a line belongs to its outline now but belonged to none before.
    ElementList all = linear;
    for (const SeamLinePtr &seam : seams)
        append(all, *seam->elements());
    const DrawnOutlines open(linear), closed(all);
    size_t place = linear.size();
    for (const SeamLinePtr &seam : seams) {
        // The parts of the seams follow the lines in the list, and this takes the index of the
        // seam's first part. With ten lines and seams of one and two parts, the seams begin at 10
        // and 11.
        const int outline = closed.of(std::exchange(place, place + seam->elements()->size()));
        bool isMissing = false;
        for (size_t i = 0; i < linear.size(); ++i)
            isMissing = isMissing || (outline >= 0 && closed.of(i) == outline && open.of(i) < 0);
        if (!isMissing)
            continue;
        removeAll(elements, {seam});
        build.seamsSetAside.push_back(seam);
        for (const ElementPtr &side : cloneTree(*seam->elements(), true)) {
            side->edgeStyle = build.context.styles.getSeamEdgeStyle().styleId;
            elements.push_back(side);
            append(build.drawn, cloneTree({side}, true));
        }
    }
}

void setAsideSeamsOfSides(ElementList &elements, ShapeBuild &build)
{
    const auto [linear, drawn] = linesOf(elements);
    ElementList gone, left;
    SeamLines alongOne;
    for (const SeamLinePtr &seam : buildSeamList(elements)) {
        ElementList rest;
        bool isCommon = false, isAlongOne = !seam->elements()->empty();
        for (const ElementPtr &part : *seam->elements()) {
            if (!part->isLinear()) { // an error later on
                isAlongOne = false;
                continue;
            }
            append(build.seams, cloneTree({part}, true));
            const Sides sides = sidesAlong(*part, drawn);
            bool isBetween = false;
            forEachPair(sides, [&](const Side &, const Side &, const Reach &) { isBetween = true; });
            // What is left lies beyond all the sides, not just beyond the stretch they share: if
            // one leads from 0 to 60 and the other from 0 to 80, the rest of a seam of 100 is 80
            // to 100. A part that lies between no two sides stays whole.
            append(rest, isBetween ? leftBeside(sides, *part) : ElementList{part});
            isCommon = isCommon || isBetween;
            isAlongOne = isAlongOne && !isBetween && !sides.empty() && leftBeside(sides, *part).empty();
        }
        // Such a seam has a side along every part but nowhere two facing each other, so it may
        // itself be the second one.
        if (isAlongOne)
            alongOne.push_back(seam);
        if (!isCommon)
            continue;
        gone.push_back(seam);
        append(left, rest);
    }
    removeAll(elements, gone);
    append(build.seamsSetAside, gone);
    addMissingSides(alongOne, linear, elements, build);
    findSeamedSides(elements, build);
    // Added after findSeamedSides, which would otherwise look at these lines in the style of a
    // seam as well.
    for (const ElementPtr &part : left) { // to become a seam again
        part->edgeStyle = build.context.styles.getSeamEdgeStyle().styleId;
        elements.push_back(part);
    }
}

void returnSeamsWithinPieces(ShapeBuild &build)
{
    for (const SeamLinePtr &seam : buildSeamList(build.seamsSetAside))
        for (const WorkShapePtr &piece : build.shapes) {
            // A middle on the outline means a side, which is left to seamCommonSides; one well
            // inside means that the seam cuts the piece. Loose lines along it are then dropped
            // from the piece, as the seam takes their place.
            const auto line = seam->longLine();
            if (!line || !piece->boundingPolygon.containsPoint(line->mid())
                || piece->boundingPolygon.pointCloseToOutline(line->mid(), kWidestGap))
                continue;
            piece->addElement(seam);
            std::erase_if(piece->nonOutlineElements, [&](const ElementPtr &element) {
                return element->isLinear() && (liesOn(*element, *line) || liesBeside(*element, *line));
            });
        }
}

using SeamReaches = std::vector<std::pair<ElementPtr, Reach>>;

// The side in parts, of which those along seams have their style. Each drawn element lends one part its
// identity, by which the page finds it.
static ElementList seamed(const ElementPtr &side, const SeamReaches &seams, int seamStyle, QSet<QUuid> &lent)
{
    Reaches reaches;
    for (const auto &[seam, reach] : seams)
        reaches.push_back(reach);
    ElementList parts;
    for (const auto &[part, isReached] : divided(*side, reaches)) {
        ElementList drawn{side};
        if (isReached) {
            part->edgeStyle = seamStyle;
            drawn.clear();
            for (const auto &[seam, reach] : seams)
                if (isNear(part->mid(), *seam))
                    drawn.push_back(seam);
        }
        // An id is lent once, over all pieces. If only the middle one of three parts is reached,
        // the first gets the id of the side, the second that of the seam, and the third keeps the
        // one it has.
        const auto source = std::find_if(drawn.begin(), drawn.end(), [&lent](const ElementPtr &element) {
            return !lent.contains(element->uuid);
        });
        if (source != drawn.end())
            lent.insert(part->uuid = (*source)->uuid);
        parts.push_back(part);
    }
    return parts;
}

void seamCommonSides(ShapeBuild &build)
{
    const EdgeStyleSetEntity &styles = build.context.styles;
    std::vector<ElementList> outlines;
    for (const WorkShapePtr &piece : build.shapes)
        outlines.push_back(piece->finishedOutline);
    // First all reaches are collected, then the outlines are changed. Sides are looked up by
    // pointer, and dividing them in between would leave later seams with sides that are no longer
    // in any outline.
    std::map<ElementPtr, SeamReaches> seamsOf;
    for (const ElementPtr &seam : build.seams) {
        build.checkCancelToken();
        forEachPair(sidesAlong(*seam, outlines), [&](const Side &one, const Side &other, const Reach &reach) {
            shareId(*build.shapes[one.outline], *build.shapes[other.outline], build.shapes);
            // A side already drawn in the style of a seam needs no division, but its piece has
            // shared the id above all the same.
            for (const Side &side : {one, other})
                if (!hasStyle(*side.element, kSeam, styles)) {
                    seamsOf[side.element].emplace_back(seam, reach);
                    build.shapes[side.outline]->addElement(seam);
                }
        });
    }
    QSet<QUuid> lent;
    for (const WorkShapePtr &piece : build.shapes) {
        ElementList &outline = piece->finishedOutline;
        for (size_t i = 0; i < outline.size(); ++i) {
            const auto seams = seamsOf.find(outline[i]);
            if (seams == seamsOf.end())
                continue;
            ElementList parts = seamed(outline[i], seams->second, styles.getSeamEdgeStyle().styleId, lent);
            // The parts run from the start of the side to its end. Where the outline passes
            // through it the other way, their order is turned round, so that neighbours still
            // meet.
            if (!Joint(*outline[i ? i - 1 : outline.size() - 1], *outline[i]).entersAtStart)
                std::reverse(parts.begin(), parts.end());
            outline.erase(outline.begin() + int(i));
            outline.insert(outline.begin() + int(i), parts.begin(), parts.end());
            // Skips the new parts: a side at 2 that became three parts fills 2 to 4, and the loop
            // goes on at 5.
            i += parts.size() - 1;
        }
    }
}

} // namespace vardel
