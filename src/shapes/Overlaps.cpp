/*
 * Shortens or removes lines, arcs and seam lines that cover one another. The elements are ranked
 * by length, and PassingBy narrows the candidates to those whose boxes hold an end of the element
 * in question; exact tests such as Overlap and liesOn then decide. What goes is marked with
 * isDeleted, which later tests take into account, and the removing functions sweep their list at
 * the end. Pieces cut off or taken out can be handed back, and splitWhereOthersTouched cuts
 * elements at the ends of such pieces.
 */
#include "core/BoxIndex.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/SeamLineElement.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/CleanUp.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuilder.h"
#include "shapes/Vertices.h"

#include <QHash>

#include <set>

namespace vardel {

using namespace geometry;

namespace {

// Finds what passes by a place, in list order. Elements may have become shorter since.
class PassingBy
{
public:
    // The numbers that at() answers are positions in this list, so it must keep its order while
    // the index is in use. The boxes are taken once; a shortened element still lies within its old
    // one, so a search may find too much, and the callers test the geometry themselves.
    explicit PassingBy(const ElementList &elements)
        : _boxes(thingsOf(elements))
    {
    }
    std::vector<size_t> at(Point place) const { return _boxes.find({place, place}); }

private:
    static std::vector<BoxIndex::Thing> thingsOf(const ElementList &elements)
    {
        std::vector<BoxIndex::Thing> things;
        for (const ElementPtr &element : elements) {
            const Rect &box = element->boundingBox();
            // A level line has a box without height, so some margin is needed to find it at all.
            // It grows with the box: 100 wide and 50 high adds 0.015 to kMeets.
            const float margin = kMeets + 1e-4f * (box.width() + box.height());
            things.push_back(
                {{box.top - margin, box.left - margin, box.bottom + margin, box.right + margin}});
            if (element->type() == ElementType::Line)
                things.back().start = element->start(), things.back().end = element->end();
        }
        return things;
    }

    BoxIndex _boxes;
};

bool shareAnEnd(const Element &a, const Element &b)
{
    // On one line, two that share an end either just meet there or the shorter lies wholly on the
    // longer. Neither is a partial overlap to trim.
    return b.isCloseToEndpoint(a.start()) || b.isCloseToEndpoint(a.end());
}

bool isOnLine(Point point, const Element &line, float tolerance)
{
    return isPointVeryCloseToLine(line.start(), line.end(), point, tolerance);
}

bool isOnArc(Point point, const Element &arc)
{
    return as<ArcElement>(&arc)->containsPoint(point);
}

// Of what lies on each other the longest stays, and of two in the same place the later one: only there does
// the order of drawing count. It stands first.
ElementList inOrderOfStaying(const ElementList &elements)
{
    using Place = std::pair<float, float>;
    const auto placeOf = [](Point point) {
        const Vertex vertex(point);
        return Place(vertex.x, vertex.y);
    };
    // Length counts first, then the two ends, the smaller before the greater so that the direction
    // of drawing makes no difference, and last the position in the list.
    std::vector<std::tuple<float, Place, Place, size_t>> keys;
    for (size_t i = 0; i < elements.size(); ++i) {
        const Place start = placeOf(elements[i]->start()), end = placeOf(elements[i]->end());
        keys.emplace_back(elements[i]->length(), std::min(start, end), std::max(start, end), i);
    }
    // Descending, so the higher position wins a tie: of two equal lines at 2 and 5, the one at 5
    // comes first.
    std::sort(keys.begin(), keys.end(), std::greater());
    ElementList ordered;
    for (const auto &key : keys)
        ordered.push_back(elements[std::get<size_t>(key)]);
    return ordered;
}

// The end of the second at which the first should end, when each has one end on the other.
struct Overlap {
    Overlap(const Element &first, const Element &second)
    {
        // For arcs, the start of one is paired with the end of the other, as for two that run the
        // same way round. With the first from 60 to 150 degrees and the second from 0 to 90, the
        // first is to begin at 90.
        if (first.type() == ElementType::Arc) {
            if (isOnArc(first.start(), second) && isOnArc(second.end(), first))
                isAtStart = true, border = second.end();
            else if (isOnArc(first.end(), second) && isOnArc(second.start(), first))
                isAtStart = false, border = second.start();
            return;
        }
        const auto isOn = [](Point end, const Element &line) { return isOnLine(end, line, kTouches); };
        isAtStart = isOn(first.start(), second);
        // Exactly one end of each must lie on the other; where one line holds both ends of the
        // other, the border stays missing. With the first from 4 to 10 and the second from 0 to 6,
        // the border is 6 and the part from 4 to 6 is cut off.
        if (isAtStart != isOn(first.end(), second)
            && isOn(second.start(), first) != isOn(second.end(), first))
            border = isOn(second.start(), first) ? second.start() : second.end();
    }

    Point border;
    bool isAtStart = false; // of the first
};

// Answers the part that is cut off.
ElementPtr shorten(Element &element, const Overlap &overlap)
{
    // Cloned before any end moves, because the rest keeps the old outer end and takes the border
    // as its new inner one.
    const ElementPtr rest = element.clone();
    if (overlap.isAtStart)
        element.setStart(overlap.border), rest->setEnd(overlap.border);
    else
        element.setEnd(overlap.border), rest->setStart(overlap.border);
    element.finalizeGeometry();
    rest->finalizeGeometry();
    return rest;
}

Fix fixOf(const char *title, const char *what, const Element &element, AutoFixReason reason, QUuid drawing)
{
    return {
        .title = title,
        .description = what + element.toString(),
        .reason = reason,
        .drawing = drawing,
        .callingFunction = "IdentifyAndFixOverlappingElements"};
}

} // namespace

// Lines, or else arcs, that run over a part of each other. One of the two is shortened.
static void trimOverlapping(const ElementList &elements, ElementType type, QUuid drawing, ElementList &cutOff)
{
    const char *title
        = type == ElementType::Line ? "Overlapping non-seam lines" : "Overlapping non-seam arcs";
    ElementList pieces;
    for (const ElementPtr &element : elements)
        if (element->type() == type && isLive(*element))
            pieces.push_back(element);
    // Sorted before the index is built, so that positions in both agree. A lower position then
    // means a piece that has precedence, and the piece at i is shortened by those before it.
    pieces = inOrderOfStaying(pieces);
    const PassingBy passingBy(pieces);
    for (size_t i = 1; i < pieces.size(); ++i) {
        Element &element = *pieces[i];
        // The ends are copied before the first cut, so both original places are searched even
        // after the element has become shorter.
        for (const Point end : {element.start(), element.end()})
            for (const size_t j : passingBy.at(end)) {
                // Asked anew for every candidate, since an earlier one may have shortened or
                // deleted the element. After a cut the two share the border as an end, which keeps
                // the same pair from being cut again.
                if (j >= i || element.isDeleted || pieces[j]->isDeleted || shareAnEnd(element, *pieces[j]))
                    continue;
                const Overlap overlap(element, *pieces[j]);
                if (!overlap.border.isValid())
                    continue;
                cutOff.push_back(shorten(element, overlap));
                publishFix(
                    fixOf(
                        title, "Shortened element: ", element, AutoFixReason::OverlappingNonSeamElement,
                        drawing),
                    {&element});
                if (isAPoint(element, kMeets) || !element.isValid()) {
                    // Only marked here: taking it out of the pieces would shift the positions that
                    // the index answers.
                    element.isDeleted = true;
                    publishFix(
                        fixOf(
                            title, "Delete point element: ", element, AutoFixReason::ElementIsAPoint,
                            drawing),
                        {&element});
                }
            }
    }
}

ElementList fixOverlappingElements(const ElementList &elements, QUuid drawing)
{
    ElementList cutOff;
    trimOverlapping(elements, ElementType::Line, drawing, cutOff);
    trimOverlapping(elements, ElementType::Arc, drawing, cutOff);
    // The parts of a seam line are compared among themselves, not with the elements outside it.
    // What is cut off there is not handed back.
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::SeamLine)
            fixOverlappingElements(*element->elements(), drawing);
    return cutOff;
}

// With its whole course: one with steps may begin and end on a straight one.
static bool liesOnSeam(const Element &seam, const Element &carrier)
{
    // Different points may lie on different parts of the carrier, so the two seam lines need not
    // be divided alike.
    const auto isOnCarrier = [&](Point point) {
        return std::any_of(
            carrier.elements()->begin(), carrier.elements()->end(),
            [&](const ElementPtr &part) { return part->shortestDistanceToPoint(point) <= kCovers; });
    };
    return std::all_of(seam.elements()->begin(), seam.elements()->end(), [&](const ElementPtr &part) {
        return isOnCarrier(part->start()) && isOnCarrier(part->mid()) && isOnCarrier(part->end());
    });
}

bool liesOn(const Element &element, const Element &carrier)
{
    // The relation has a direction: a line from 2 to 5 lies on one from 0 to 10, but not the other
    // way round.
    if (element.type() != carrier.type())
        return false;
    if (element.type() == ElementType::SeamLine)
        return liesOnSeam(element, carrier);
    if (element.type() == ElementType::Line)
        return isOnLine(element.start(), carrier, kCovers) && isOnLine(element.end(), carrier, kCovers);
    if (element.type() != ElementType::Arc)
        return false;
    // Shared ends alone would not do, since two halves of a circle have the same ends; their
    // middles tell them apart.
    const bool isSame = arcsShareBothVertices(element, carrier, kMeets)
        && element.edgeStyle == carrier.edgeStyle && element.mid().closeTo(carrier.mid(), kMeets);
    return isSame
        || (isOnArc(element.start(), carrier) && isOnArc(element.mid(), carrier)
            && isOnArc(element.end(), carrier));
}

bool liesBeside(const Element &line, const Element &other)
{
    // The distance from a straight side is nowhere greater than at one end of the line, so
    // measuring both ends covers its whole length.
    const auto isNear = [&](Point end) { return other.shortestDistanceToPoint(end) <= kNearlyMeets; };
    return line.type() == ElementType::Line && other.type() == ElementType::Line && line.length() > kLongSide
        && isNear(line.start()) && isNear(line.end());
}

// Whether the element lies on one that is left, if only by way of others that were taken out.
static bool isOverlaid(size_t element, const ElementList &elements, const PassingBy &passingBy)
{
    // Follows the chain of carriers: if A lies on B, which was taken out, and B on C, which is
    // left, then A counts as overlaid even where A itself just misses C. Those passed are
    // remembered, since two equal elements lie on each other and would lead round in a circle.
    std::vector<size_t> way{element};
    std::set<size_t> passed{element};
    while (!way.empty()) {
        const Element &current = *elements[way.back()];
        way.pop_back();
        // Whatever carries the whole element also passes by its start, so one place is enough to
        // search.
        const std::vector<size_t> others = passingBy.at(current.start());
        for (const bool isLeft : {true, false})
            for (const size_t i : others)
                if (isLive(*elements[i]) == isLeft && !passed.contains(i) && liesOn(current, *elements[i])) {
                    if (isLeft)
                        return true;
                    passed.insert(i);
                    way.push_back(i);
                }
    }
    return false;
}

void removeOverlaidSeamLineElements(ElementList &elements, QUuid drawing)
{
    ElementList seams;
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::SeamLine)
            seams.push_back(element);
    seams = inOrderOfStaying(seams);
    const PassingBy passingBy(seams);
    // From the shortest up, so that the longest is judged last. Of two equal seams the one at 1
    // goes first; the one at 0 then finds only that deleted one, which leads back to itself, and
    // stays.
    for (size_t i = seams.size(); i-- > 0;) {
        const bool isPoint = isAPoint(*seams[i], kMeets);
        if (!isPoint && !isOverlaid(i, seams, passingBy))
            continue;
        seams[i]->isDeleted = true;
        if (!isPoint)
            publishFix(
                fixOf(
                    "Remove overlaid SeamLine element", "overlaid element: ", *seams[i],
                    AutoFixReason::OverlaidElement, drawing),
                {seams[i].get()});
    }
    removeElementsMarkedForDeletion(elements);
}

static bool isOverlaidByPart(const Element &element, const Element &container)
{
    const auto *dropIn = as<DropInElement>(&container);
    if (dropIn && dropIn->tolerance < kMeets) // its parts may be that short
        return false;
    if (container.type() == ElementType::SeamLine) // along which it stays a side
        return false;
    const ElementList &parts = *container.elements();
    return std::any_of(parts.begin(), parts.end(), [&](const ElementPtr &part) {
        return part.get() != &element && isLive(*part) && liesOn(element, *part);
    });
}

ElementList removeOverlaidLineAndArcElements(ElementList &elements, QUuid drawing)
{
    ElementList removed;
    const auto remove = [&](Element &element, AutoFixReason reason) {
        element.isDeleted = true;
        publishFix(
            fixOf("Remove overlaid elements", "overlaid element: ", element, reason, drawing), {&element});
    };
    QHash<QUuid, int> left;
    for (const ElementPtr &element : elements)
        ++left[element->uuid];
    // Of several with one uuid the last stays: with three, the count reads 3, 2 and 1, and the
    // first two go. These are not among the elements handed back.
    for (const ElementPtr &element : elements)
        if (left[element->uuid]-- > 1 && element->isLinear() && isLive(*element))
            remove(*element, AutoFixReason::OverlaidElement);
    const ElementList ordered = inOrderOfStaying(elements);
    const PassingBy passingBy(ordered);
    for (size_t i = ordered.size(); i-- > 0;) {
        Element &element = *ordered[i];
        if (!element.isLinear() || !isLive(element))
            continue;
        const std::vector<size_t> others = passingBy.at(element.start());
        // Containers such as cutouts are asked first, by their parts. An element on one of these
        // goes whatever its length, and with a reason of its own.
        const bool isOnPart = std::any_of(others.begin(), others.end(), [&](size_t j) {
            return ordered[j]->elements() && isLive(*ordered[j]) && isOverlaidByPart(element, *ordered[j]);
        });
        if (!isOnPart && !isOverlaid(i, ordered, passingBy))
            continue;
        remove(element, isOnPart ? AutoFixReason::OverlaidWithSeamElement : AutoFixReason::OverlaidElement);
        removed.push_back(ordered[i]);
    }
    removeElementsMarkedForDeletion(elements);
    return removed;
}

void splitWhereOthersTouched(ElementList &elements, const ElementList &drawnOver)
{
    // No more than a point would be cut off there.
    const auto isBesideCorner = [](const Element &element, Point end) {
        return !element.isCloseToEndpoint(end) && element.shortestDistanceToPoint(end) <= kMeets
            && (end.closeTo(element.start(), kShortestPart) || end.closeTo(element.end(), kShortestPart));
    };
    for (const ElementPtr &gone : drawnOver)
        for (const Point end : {gone->start(), gone->end()}) {
            bool isMet = false, isBeside = false;
            for (const ElementPtr &element : elements)
                if (element->isLinear()) {
                    // A place counts only if a remaining element ends there; otherwise nothing
                    // that is left needs a corner at that spot.
                    isMet = isMet || element->isCloseToEndpoint(end);
                    isBeside = isBeside || isBesideCorner(*element, end);
                }
            // Called after the inner loop has ended, because splitting may change the list that it
            // runs over. One element with a corner too close by is enough to leave the place uncut
            // for all.
            if (isMet && !isBeside)
                splitElementsAtPoint(elements, end, kMeets);
        }
}

} // namespace vardel
