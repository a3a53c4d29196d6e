/*
 * Turns roughly drawn seams into ones that can divide a shape, or into sides of it. Loose strokes
 * in the seam style are gathered into seam elements by migrateLooseSeams. In fixSeamLines each
 * seam is then rid of overlaid parts, checked and fitted to the sides, before the seams are
 * compared with each other, sides are split at their ends, and those that prove to be part of the
 * outline are released into it as plain lines. That decision rests on counting what meets each
 * end, so the order of the steps matters. Drawings that cannot be repaired are refused by
 * ShapeBuilderException.
 */
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/CleanUp.h"
#include "shapes/Faces.h"
#include "shapes/Gaps.h"
#include "shapes/Grouping.h"
#include "shapes/SeamEnds.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuilder.h"

#include <map>
#include <set>

namespace vardel {

using namespace geometry;

static constexpr float kLongStroke = 30.48f; // shorter ones cross by chance

void removeTextElementsFromSeamLines(const ElementList &elements)
{
    // Text inside a seam would be neither line nor arc, and checkParts would refuse the whole seam
    // for it.
    for (const SeamLinePtr &seam : buildSeamList(elements))
        std::erase_if(
            *seam->elements(), [](const ElementPtr &part) { return part->type() == ElementType::Text; });
}

void testForIntersectingColoredLines(const ElementList &elements, const EdgeStyleSetEntity &styles)
{
    ElementList strokes;
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::Line && element->length() >= kLongStroke
            && !hasStyle(*element, kSeam, styles)
            && (hasStyle(*element, kSplash, styles) || hasStyle(*element, kUnfinished, styles)))
            strokes.push_back(element);
    // Each pair is met in both orders, but the first crossing found already throws. Parallel lines
    // are left out, as two that lie on each other have no real crossing.
    for (const ElementPtr &a : strokes)
        for (const ElementPtr &b : strokes)
            if (a != b && linesIntersectNearMidPoint(*a, *b, kMeets)
                && !areLinesParallel(a->start(), a->end(), b->start(), b->end()))
                throw ShapeBuilderException(
                    {.error = "ShapeBuilder_CrossingOut",
                     .detailedError
                     = "TestForIntersectingColoredLines: intersecting LineElements found, is this "
                       "crossing-out a shape?",
                     .elements = {a},
                     .badElements = {b},
                     .locations = {a->start(), a->end(), b->start(), b->end()}});
}

// Loose lines and arcs in a seam's edge style are seams that were drawn piece by piece.
void migrateLooseSeams(ElementList &elements, const ElementList &sides, const BuildContext &context)
{
    const EdgeStyleSetEntity &styles = context.styles;
    ElementList loose, seams;
    // A stroke that lies on a side stays in the list as it is, since it marks the side rather than
    // a seam of its own.
    const auto isSide = [&sides](const Element &element) {
        return std::any_of(
            sides.begin(), sides.end(), [&](const ElementPtr &side) { return liesOn(element, *side); });
    };
    for (const ElementPtr &element : elements)
        if (element->isLinear() && hasStyle(*element, kSeam, styles) && !isSide(*element))
            loose.push_back(element);
    for (const WorkShapePtr &group : buildShapesFromElementList(loose, context)) {
        // Arcs alone make no seam. They were gathered as loose too, so removeAll below takes them
        // out of the elements without anything in their place.
        if (shapeComprisingOnlyArcs(group->elements))
            continue;
        const auto seam = std::make_shared<SeamLineElement>(styles.getSeamEdgeStyle().styleId);
        *seam->elements() = group->elements;
        seam->finalizeGeometry();
        seams.push_back(seam);
    }
    removeAll(elements, loose);
    append(elements, seams);
}

static void checkParts(const SeamLineElement &seam)
{
    ElementList lines, arcs;
    for (const ElementPtr &part : *seam.elements())
        if (part->isLinear())
            (part->type() == ElementType::Line ? lines : arcs).push_back(part);
    // It throws each time, so a later check can rely on the earlier ones having passed.
    const auto refuse
        = [&](const char *key, const QString &detail, ShapeBuildStatus status, ElementList bad) {
              throw ShapeBuilderException(
                  {.error = key,
                   .detailedError = detail,
                   .status = status,
                   .badElements = std::move(bad),
                   .locations = {seam.start(), seam.end()}});
          };
    const size_t count = seam.elements()->size();
    if (lines.size() + arcs.size() != count)
        refuse(
            "ShapeBuilder_InternalError_AutoFixSeam_InvalidElement",
            "IdentifyAndFixPoorlyCreatedSeamLines: migrated seam contains an element that is neither arc nor "
            "line",
            ShapeBuildStatus::SeamContainsInvalidElement, *seam.elements());
    if (count == 1 && arcs.size() == 1)
        refuse(
            "ShapeBuilder_InternalError_AutoFixSeam_SimpleSeamContainsArc",
            "ValidateStraightSeamLineElement: migrated seam should not contain an arc element, found: 1 arcs",
            ShapeBuildStatus::SimpleSeamContainsArc, arcs);
    // Three lines, or two lines and an arc, pass; one line and two arcs do not.
    if (count == 3 && lines.size() < 2) {
        // All three parts are to be reported as bad, so the lines now hold the arcs as well. This
        // is why the message takes the number of lines as 3 less the arcs: with two arcs, one
        // line.
        append(lines, arcs);
        refuse(
            "ShapeBuilder_InternalError_AutoFixSeam_EuroSeamContainsWrongElements",
            QString("ValidateEuroSeamLineElement: migrated Euro seam should comprise two lines & one arc, "
                    "found: %1 "
                    "lines & %2 arcs")
                .arg(3 - arcs.size())
                .arg(arcs.size()),
            ShapeBuildStatus::EuroSeamContainsWrongElements, lines);
    }
}

// Where a seam ends in the middle of a line or arc, that gets a corner.
static void splitAtSeamEnds(ElementList &elements)
{
    // The seams are listed before the loop, so the parts that the splits append to the elements do
    // not disturb it.
    for (const SeamLinePtr &seam : buildSeamList(elements))
        for (const Point end : {seam->start(), seam->end()})
            splitElementsAtPoint(elements, end, kTouches);
}

// How many of the elements meet each end of the seam.
static std::pair<int, int> countAtEnds(
    const SeamLineElement &seam, const ElementList &elements, bool withSeams = true)
{
    std::pair<int, int> counts;
    for (const ElementPtr &element : elements) {
        const bool isCounted = element->isLinear() || (withSeams && element->type() == ElementType::SeamLine);
        if (element.get() == &seam || !isCounted)
            continue;
        const auto touches = [&](Point end) {
            // The plain distance comes first, because justMisses goes through the whole list for
            // each end.
            const bool isNear
                = element->start().closeTo(end, kWidestGap) || element->end().closeTo(end, kWidestGap);
            return isNear && (element->isCloseToEndpoint(end) || justMisses(*element, end, elements));
        };
        // One element counts at one end only: a line that touches both is counted at the start.
        if (touches(seam.start()))
            ++counts.first;
        else if (touches(seam.end()))
            ++counts.second;
    }
    return counts;
}

static bool meetsAnother(const ElementPtr &line, const ElementList &lines)
{
    return std::any_of(lines.begin(), lines.end(), [&](const ElementPtr &other) {
        return other != line
            && (other->isCloseToEndpoint(line->start()) || other->isCloseToEndpoint(line->end()));
    });
}

// Two seams that cross the same two lines close an opening for a post. Each of these may be drawn in parts.
static bool isAtPostHole(const SeamLineElement &seam, const SeamLines &seams, const ElementList &lines)
{
    ElementList crossed = matchLinesToSeam(seam, lines);
    const ElementList all = crossed;
    // Lines that meet another matched one, such as two sides at a corner, are dropped, and exactly
    // two separate ones must be left. They are compared with the untouched copy, as the list
    // itself changes during the removal.
    std::erase_if(crossed, [&](const ElementPtr &line) { return meetsAnother(line, all); });
    if (crossed.size() != 2)
        return false;
    const auto isCrossedToo = [&](const SeamLinePtr &other) {
        const ElementList others = matchLinesToSeam(*other, lines);
        return std::all_of(crossed.begin(), crossed.end(), [&](const ElementPtr &line) {
            // The other seam may cross the same line, or a parallel piece that continues it from
            // one of its ends.
            return std::any_of(others.begin(), others.end(), [&](const ElementPtr &part) {
                return part == line
                    || (meetsAnother(part, {line})
                        && areLinesParallel(part->start(), part->end(), line->start(), line->end()));
            });
        });
    };
    return std::any_of(seams.begin(), seams.end(), [&](const SeamLinePtr &other) {
        return other.get() != &seam && isCrossedToo(other);
    });
}

// Where a line or arc meets the seam between the ends of its parts. A seam that ends just beyond a corner
// does not run on there.
static Point meetingWithin(const SeamLineElement &seam, const ElementList &elements)
{
    // The first meeting in the order of the seam's parts is taken, even if others follow.
    for (const ElementPtr &part : *seam.elements())
        for (const ElementPtr &element : elements)
            if (element->isLinear())
                for (const Point end : {element->start(), element->end()})
                    if (isPointVeryCloseToLine(part->start(), part->end(), end, kMeets)
                        && !end.closeTo(part->start(), kMeets) && !end.closeTo(part->end(), kMeets)
                        && !end.closeTo(seam.start(), kWidestGap) && !end.closeTo(seam.end(), kWidestGap))
                        return end;
    return {};
}

// At one end it meets a single line or arc, of which it may be the next side; the other lies on a side.
static bool runsOn(const SeamLineElement &seam, const ElementList &elements)
{
    const auto [atStart, atEnd] = countAtEnds(seam, elements);
    // The end with two is typically the middle of a side, which splitAtSeamEnds has cut into two
    // lines. The single one is counted again without seams, because another seam there would be no
    // side to run on from.
    if (atStart == 1 && atEnd == 2)
        return countAtEnds(seam, elements, false).first == 1;
    return atStart == 2 && atEnd == 1 && countAtEnds(seam, elements, false).second == 1;
}

namespace {

// Which faces lie beside lines, arcs and seams
class FacesBeside
{
public:
    explicit FacesBeside(const ElementList &elements)
    {
        for (const ElementPtr &element : elements)
            if (element->isLinear())
                _parts.push_back(element);
            else if (element->type() == ElementType::SeamLine)
                append(_parts, *element->elements());
        const std::vector<Face> faces = facesOf(_parts);
        // A part between two faces is entered for both, so the number of faces tells whether
        // something divides a piece or only borders one.
        for (size_t i = 0; i < faces.size(); ++i)
            for (const FaceSide &side : faces[i])
                _faces[_parts[side.element].get()].insert(i);
    }

    // The elements without those of other pieces that merely touch the seam's own; none where it divides one
    ElementList ofSamePiece(const SeamLineElement &seam, ElementList elements) const
    {
        // With two faces the seam divides a piece, and with none it borders nothing; either way
        // there is no single piece to choose by.
        const std::set<size_t> own = find(seam);
        if (own.size() != 1)
            return {};
        // Elements that border no face are kept, since nothing shows that they belong to another
        // piece.
        std::erase_if(elements, [&](const ElementPtr &element) {
            const std::set<size_t> its = find(*element);
            return !its.empty() && !its.contains(*own.begin());
        });
        return elements;
    }

private:
    std::set<size_t> find(const Element &element) const
    {
        std::set<size_t> found;
        if (const auto faces = _faces.find(&element); faces != _faces.end())
            found = faces->second;
        // A seam has no entry of its own, so its faces are those of its parts taken together.
        if (element.type() == ElementType::SeamLine)
            for (const ElementPtr &part : *element.elements())
                found.merge(find(*part));
        return found;
    }

    ElementList _parts; // kept, so that no later element takes the place of one in memory
    std::map<const Element *, std::set<size_t>> _faces;
};

} // namespace

// It joins the open ends of two others. Where these are lines or arcs more seams may begin there.
static bool isMissingSide(const SeamLineElement &seam, const ElementList &elements, const FacesBeside &faces)
{
    // If another seam begins at the start beside the one side there, the full count is 2 and 1,
    // but without seams it is 1 and 1. The last count leaves out sides of a neighbouring piece
    // that touches the same corner.
    const std::pair single(1, 1);
    return countAtEnds(seam, elements) == single || countAtEnds(seam, elements, false) == single
        || countAtEnds(seam, faces.ofSamePiece(seam, elements)) == single;
}

// On which it begins or ends
static ElementList sidesAlong(const SeamLineElement &seam, const ElementList &lines)
{
    ElementList sides;
    for (const ElementPtr &part : *seam.elements()) {
        const Rect around = boxAround(*part, kMeets);
        // The line must lie within the part's box and on the part, and also reach an end of the
        // seam; one that lies only along its middle does not count.
        for (const ElementPtr &line : lines)
            if (around.containsPoint(line->start()) && around.containsPoint(line->end())
                && liesOn(*line, *part)
                && (line->isCloseToEndpoint(seam.start()) || line->isCloseToEndpoint(seam.end())))
                sides.push_back(line);
    }
    return sides;
}

static void restyleSidesAlong(
    const SeamLineElement &seam, const ElementList &lines, const BuildContext &context)
{
    // The side is kept and takes the seam's style. As the seam then still lies along it,
    // releaseSeamsInOutline passes that seam over.
    for (const ElementPtr &side : sidesAlong(seam, lines)) {
        side->setEdgeStyle(context.styles.getSeamEdgeStyle().styleId);
        publishFix(
            {.title = "Seam along a side",
             .description = "overlaid element: " + side->toString(),
             .reason = AutoFixReason::OverlaidWithSeamElement,
             .drawing = context.drawing,
             .callingFunction = "IdentifyAndFixOverlappingElements"},
            {side.get()});
    }
}

// A seam may be, or run on as, a side of the outline.
static void releaseSeamsInOutline(ElementList &elements, const BuildContext &context)
{
    const SeamLines seams = buildSeamList(elements);
    ElementList lines;
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::Line)
            lines.push_back(element);
    if (seams.empty())
        return;
    // Built once, before the loop changes the elements. Parts released from a seam are still found
    // by their address, while a part newly made by a split has no faces and so is never sorted
    // out.
    const FacesBeside faces(elements);
    for (const SeamLinePtr &seam : seams) {
        if (!sidesAlong(*seam, lines).empty())
            continue;
        const bool isSide = isMissingSide(*seam, elements, faces);
        const bool leadsInside = !isSide && runsOn(*seam, elements);
        if (!isSide && (!leadsInside || isAtPostHole(*seam, seams, lines)))
            continue;
        SeamLinePtr side = seam;
        if (leadsInside) {
            // Counted before the split, which moves the seam's end.
            const bool beginsAsSide = countAtEnds(*seam, elements).first == 1;
            const Point corner = meetingWithin(*seam, elements);
            side = corner.isValid() ? splitSeamAtPoint(*seam, corner) : nullptr;
            // The split leaves the first piece in the seam and answers the rest. For a seam from 0
            // to 100 with a corner at 30 that begins as a side, the swap puts 0 to 30 into the
            // side and leaves 30 to 100 as the seam.
            if (side && beginsAsSide)
                std::swap(*side->elements(), *seam->elements());
            seam->finalizeGeometry();
        } else {
            // The whole seam is a side, so it leaves the list even if its parts turn out to be
            // drawn already.
            removeAll(elements, {seam});
        }
        const auto isDrawn = [&lines](const ElementPtr &part) {
            return std::any_of(lines.begin(), lines.end(), [&](const ElementPtr &line) {
                return liesOn(*part, *line) || liesBeside(*part, *line);
            });
        };
        // Without a corner on its way the seam stays whole. Parts that are all drawn as lines
        // already are not added a second time.
        if (!side || std::all_of(side->elements()->begin(), side->elements()->end(), isDrawn))
            continue;
        for (const ElementPtr &element : *side->elements())
            element->setEdgeStyle(context.styles.getSeamEdgeStyle().styleId);
        append(elements, *side->elements()); // where the next seam is no missing side any more
    }
}

void fixSeamLines(ElementList &elements, const BuildContext &context)
{
    ElementList sides;
    for (const ElementPtr &element : elements)
        if (element->isLinear())
            sides.push_back(element);
    for (const SeamLinePtr &seam : buildSeamList(elements)) {
        // Parts lying on each other go first, because checkParts judges a seam by how many parts
        // it has.
        removeOverlaidLineAndArcElements(*seam->elements(), context.drawing);
        checkParts(*seam);
        seam->finalizeGeometry();
        restyleSidesAlong(*seam, sides, context);
        // Gaps between the sides are closed near both ends before endSeamAtCorners looks for a
        // corner there.
        for (const Point end : {seam->start(), seam->end()})
            closeGapNear(end, sides, context.drawing);
        endSeamAtCorners(*seam, sides, context.drawing);
    }
    removeOverlaidSeamLineElements(elements, context.drawing); // they may have come to lie on each other
    // A seam that ends in the middle of a side now finds two lines there instead of none. The
    // counts in releaseSeamsInOutline depend on that, so the split has to come before it.
    splitAtSeamEnds(elements);
    releaseSeamsInOutline(elements, context);
}

} // namespace vardel
