/*
 * Takes two taps on lines or arcs, finds the two sides they mean and lets the derived join bring
 * these to a corner. Hits arrive in onHitResult, and onElementSelected then previews, keeps the
 * first side or passes the second tap to takeSecond. Previews and the trial in takeSecond work on
 * clones; only executeCommand touches the elements of the page. It also removes what joined the
 * sides before and draws the seams that ended there on to the new corner.
 */
#include "commands/base/FilletCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/PagePieces.h"
#include "commands/base/Tapers.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/Fillet.h"
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/TemplatingCommandHelpers.h"
#include "shapes/SeamGeometry.h"
#include "shapes/Tolerances.h"

namespace vardel {

FilletCommand::FilletCommand(SessionContext &session, const CommandRow &row, Size size)
    : TemplatingCommand(session, row)
    , _size(size)
{
    _requiredCommandInput = DesignCommandInputTypes::Element;
}

void FilletCommand::onPointerMove(Point point, std::chrono::milliseconds)
{
    _highlightedElements.clear(); // the preview for the place before
    requestHit(filter::kLineOrArc, point, true);
}

void FilletCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    // Copied before the hits are moved on, because onElementSelected is given a single hit and
    // looks here for the other lines under the pointer.
    _hits = hits;
    TemplatingCommand::onHitResult(request, std::move(hits));
}

void FilletCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    // The chosen hit stays at the front, where showCorner and takeSecond look for it; the others
    // follow as alternatives for findCornerSides.
    SideTap tap{request.pagePoint, {hit}};
    std::ranges::copy_if(_hits, std::back_inserter(tap.lines), [&hit](const HitResult &other) {
        return other.element != hit.element;
    });
    if (request.isMouseMove)
        return showCorner(tap);
    // Asked for at the first tap already, so that no side is picked while the size is missing.
    if (_size.setting && !hasValidInputValue(_size.setting))
        return refuse(_size.missing);
    // The first side may have gone since it was tapped. This tap then counts as the first one.
    if (_first.element && !isLive(_first))
        startOver();
    if (_first.element)
        return whenAdorned([this, tap] { takeSecond(tap); });
    _first = {hit.element, hit.container};
    _firstTap = tap;
    lastSelected = hit.element;
    clearRolloverElements();
    selectionAddElement(hit.element);
}

// Changes the two elements it is given, be they clones or the sides themselves. Both are made to
// follow their walls before join measures the corner. No value means that there is no room, while
// a null pointer is a valid corner with nothing between the sides.
std::optional<ElementPtr> FilletCommand::makeCorner(
    const CornerSides &sides, Element &first, Element &second, Point secondAt) const
{
    followWall(first, sides.first, second, secondAt, *drawingContext());
    followWall(second, sides.second, first, secondAt, *drawingContext());
    return join(first, _firstTap.at, second, secondAt);
}

void FilletCommand::showCorner(const SideTap &second)
{
    clearHighlightedElements();
    clearRolloverElements();
    const auto sides = isLive(_first) ? findCornerSides(*drawingContext(), _firstTap, second) : std::nullopt;
    // Without a pair of sides, before the first tap for example, just the line under the pointer
    // is rolled over.
    if (!sides) {
        const HitResult &hit = second.lines.front();
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    }
    const ElementPtr first = sides->first.element->clone(), other = sides->second.element->clone();
    const auto between = makeCorner(*sides, *first, *other, second.at);
    if (!between)
        return;
    ElementList shown{first, other};
    if (*between)
        shown.push_back(*between);
    // A side that the corner uses up is marked deleted by join and must not show in the preview.
    std::erase_if(shown, [](const ElementPtr &element) { return element->isDeleted; });
    selectionHighlightedElements(shown);
}

// Decides whether the second tap makes a corner. Every refusal comes before executeCommand, so a
// refused corner leaves nothing in _changes, and starts over with the first side forgotten.
void FilletCommand::takeSecond(const SideTap &second)
{
    const HitResult &hit = second.lines.front();
    if (!isLive(_first) || !isLive({hit.element, hit.container})) // an undo came in between
        return startOver();
    const auto sides = findCornerSides(*drawingContext(), _firstTap, second);
    if (!sides) {
        const AdornmentsPtr &adornments = drawingContext()->adornments;
        const LineEdgePtr edge = adornments ? adornments->findEdgeContaining(*_first.element) : nullptr;
        // Two lines of one edge count as one side, just as the same line tapped twice does, and
        // get their own message.
        const bool isOneSide = hit.element == _first.element || (edge && edge->containsElement(*hit.element));
        return refuse(isOneSide ? "FilletCommand_Error" : "FilletCommand_Error2");
    }
    const auto &[first, other] = *sides;
    const ElementPtr copies[] = {first.element->clone(), other.element->clone()};
    const auto between = makeCorner(*sides, *copies[0], *copies[1], second.at);
    if (!between) // one that runs on as the other makes no corner, whatever the size
        return refuse(first.element->canFilletTo(*other.element) ? _size.tooBig : "FilletCommand_Error2");
    if (*between)
        (*between)->edgeStyle = first.element->edgeStyle;
    const auto stays = [](const Element &copy, const Element &side) {
        return !copy.isDeleted && areInOnePlace(copy, side);
    };
    // Nothing would change when neither side is used up or moved and what lies between them is
    // nothing or is on the page already.
    if (stays(*copies[0], *first.element) && stays(*copies[1], *other.element)
        && (!*between || isOnPage({*between})))
        return refuse("Command_Error_Repeated");
    // The sides found may be other lines than those tapped, so _first is replaced too. Setting
    // _second is what makes isReadyToExecute true.
    _first = first;
    _second = other;
    _secondAt = second.at;
    executeCommand(true);
}

// Looks for what spans the gap between the sides' ends nearest to the corner. The answer is empty
// when the sides lie in different containers, meet already or have something else hanging at those
// ends; executeCommand then removes nothing.
ElementList FilletCommand::formerCorner() const
{
    const ElementList *beside = findListOf(*_first.element, drawing()->elements);
    const Point corner = cornerOf(*_first.element, *_second.element, _secondAt);
    if (_first.container != _second.container || !beside || !corner.isValid())
        return {};
    // With one side along the x axis up to 90 and the other going up from (100, 10), the corner is
    // (100, 0) and the ends are (90, 0) and (100, 10). A line between those two, give or take
    // kWidestGap, is the former corner.
    const Point end1 = _first.element->findClosestLineSegmentPoint(corner),
                end2 = _second.element->findClosestLineSegmentPoint(corner);
    if (end1.closeTo(end2, geometry::kPointDistanceEqualityTolerance))
        return {};
    // Lines that happen to lie there but belong to another piece neither count as the corner nor
    // stand in its way.
    const auto isBeside = [this](const Element &line) {
        return areOfOnePiece(*drawingContext(), line, *_first.element)
            || areOfOnePiece(*drawingContext(), line, *_second.element);
    };
    const Rect reach = boxAround(LineElement(end1, end2), kWidestGap);
    const auto joins = [](const Element &line, Point a, Point b) {
        return geometry::startAndEndPointsAreSame(a, b, line.start(), line.end(), kWidestGap);
    };
    ElementList between;
    for (const ElementPtr &element : *beside) {
        const bool isSeam = element->type() == ElementType::SeamLine;
        if (element->isDeleted || !element->boundingBox().intersectRect(reach) || element == _first.element
            || element == _second.element || !(isSeam || (element->isLinear() && isBeside(*element))))
            continue;
        // A leftover of at most kBothMiss between an end and the corner goes as well, although it
        // does not span the whole gap.
        const bool isScrap = !isSeam && element->length() <= kBothMiss
            && (joins(*element, end1, corner) || joins(*element, corner, end2));
        if (isScrap || joins(*element, end1, end2))
            between.push_back(element);
        else if (
            !isSeam // which may end at the corner
            && (element->isCloseToEndpoint(end1) || element->isCloseToEndpoint(end2)))
            return {}; // more than a corner hangs there
    }
    return between;
}

// Collects the seam ends that the new corner concerns. It needs the sides and the former corner as
// they were, since it measures against both.
std::vector<FilletCommand::SeamEnd> FilletCommand::seamsAtCorner(const ElementList &formerCorner) const
{
    const Point corner = cornerOf(*_first.element, *_second.element, _secondAt);
    const auto isAtCorner = [&](const SeamEnd &end) {
        return end.place().closeTo(corner, kWidestGap)
            || std::ranges::any_of(formerCorner, [&end](const ElementPtr &side) {
                   return side->shortestDistanceToPoint(end.place()) <= kMeets;
               });
    };
    const auto isOn = [](const SeamEnd &end, const SeamEnd &other) {
        return end.line.container != other.line.container
            && other.line.element->shortestDistanceToPoint(end.place()) <= kWidestGap;
    };
    std::vector<SeamEnd> ends;
    for (const ElementPtr &seam : drawing()->elements) {
        if (seam->isDeleted || seam->type() != ElementType::SeamLine)
            continue;
        // A seam may have several lines, so each line that reaches an end of the seam is noted,
        // with the end of its own that lies nearer.
        for (const Point end : {seam->start(), seam->end()})
            for (const ElementPtr &line : *seam->elements())
                if (line->type() == ElementType::Line && !line->isDeleted && line->isCloseToEndpoint(end))
                    ends.push_back({{line, seam}, line->start().distance(end) < line->end().distance(end)});
    }
    // Both ends are in one vector, so comparing addresses compares their order. If A and B end on
    // each other and A comes first, B gets A as its other line and A goes to the corner. If just
    // one ends on the other, the order does not matter.
    for (SeamEnd &end : ends)
        for (const SeamEnd &other : ends) // of two that end on each other, the first is drawn on
            if (!end.other && isAtCorner(other) && isOn(end, other) && (&other < &end || !isOn(other, end)))
                end.other = other.line.element;
    // Ends with another line are kept even when they are not at the corner themselves, because the
    // line they end on is about to change.
    std::erase_if(ends, [&](const SeamEnd &end) { return !end.other && !isAtCorner(end); });
    return ends;
}

// Where the seam, drawn on in its own direction, meets the new side; else the place on that which is nearest.
static Point placeOn(const Element &side, const LineElement &seam, Point end)
{
    Points places = seam.getIntersections(side, false);
    // The side's own ends are tested with a tolerance, so that a seam which just grazes one of
    // them still finds a place.
    for (const Point corner : {side.start(), side.end()})
        if (seam.project(corner).closeTo(corner, kMeets))
            places.push_back(corner);
    // Only places on the side itself count, not those where its extension would be met.
    std::erase_if(places, [&](Point place) { return side.shortestDistanceToPoint(place) > kMeets; });
    if (places.empty()) {
        const auto *arc = as<ArcElement>(&side);
        places.push_back(
            arc ? arc->getClosestPoint(end, true) : as<LineElement>(&side)->getClosestPoint(end, true));
        if (!places.front().isValid()) // from the centre all is as near
            places.front() = side.mid();
    }
    const Point place
        = *std::ranges::min_element(places, {}, [end](Point place) { return place.distance(end); });
    const Point corner = geometry::findClosestPointToPoints(place, side.start(), side.end());
    return place.closeTo(corner, kShortestPart) ? corner : place; // nearer to its end a side is not split
}

void FilletCommand::drawOn(const SeamEnd &seam, const ElementPtr &side)
{
    auto &line = *as<LineElement>(seam.line.element);
    const Point end = seam.place();
    const Point place
        = side ? placeOn(*side, line, end) : cornerOf(*_first.element, *_second.element, _secondAt);
    // Leaving here before modify keeps a seam that is already in place out of the changes.
    if (!place.isValid() || place.equals(end))
        return;
    _changes.modify(seam.line.element, seam.line.container);
    seam.isStart ? line.setStart(place) : line.setEnd(place);
    line.finalizeGeometry();
}

void FilletCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    // Both lookups must come before makeCorner, which moves the ends they measure from.
    const ElementList former = formerCorner();
    const std::vector<SeamEnd> seams = seamsAtCorner(former);
    // The first side's container serves for all, as formerCorner finds something only when both
    // sides share it.
    for (const ElementPtr &element : former)
        _changes.remove(element, _first.container);
    _changes.modify(_first.element, _first.container);
    _changes.modify(_second.element, _second.container);
    const auto between = makeCorner({_first, _second}, *_first.element, *_second.element, _secondAt);
    if (between && *between) {
        (*between)->edgeStyle = _first.element->edgeStyle;
        // Within one container the new part joins the sides there; between sides of different
        // containers it belongs to the page.
        if (_first.container && _first.container == _second.container)
            _changes.addBeside(*_first.element, *_first.container, *between);
        else
            _changes.add(*drawing(), *between);
    }
    // Seams that go to the corner come first. Those that end on them follow in the second loop,
    // where placeOn measures against lines already in their new position.
    for (const SeamEnd &seam : seams)
        if (!seam.other)
            drawOn(seam, between.value_or(nullptr));
    for (const SeamEnd &seam : seams)
        if (seam.other)
            drawOn(seam, seam.other);
    // join only marks a used-up side. The mark is taken back so that the removal is recorded by
    // _changes.
    for (const FoundElement &side : {_first, _second})
        if (std::exchange(side.element->isDeleted, false))
            _changes.remove(side.element, side.container);
    drawingUpdate(DrawingChange::Geometry);
    TemplatingCommand::executeCommand(true);
}

void FilletCommand::refuse(const char *text)
{
    notifyInformation(textOf(text));
    startOver();
}

// Clears _second as well, so that isReadyToExecute is false until two sides are found again.
void FilletCommand::startOver()
{
    _first = _second = {};
    lastSelected.reset();
    clearHighlightedElements();
    clearRolloverElements();
    selectionClear(true);
}

void FilletCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    if (_first.element)
        startOver();
}

void FilletCommand::updateInputRequirementAndHint()
{
    if (_selectedElements.isEmpty())
        notifyHint(description(), 1);
    else
        notifyHint(textOf("FilletCommand_Hint2"), 2);
}

LogProperties FilletCommand::parameters() const
{
    const auto text = [](const FoundElement &found) {
        return found.element ? found.element->toShortString() : QString();
    };
    return {{"element0", text(_first)}, {"element1", text(_second)}};
}

QVariantList cornerSizes(bool isMetric)
{
    // Lengths are in centimetres: the other list holds 1 to 4 inches in steps of a half, then 12,
    // as 3.81 is 1.5 times 2.54.
    if (isMetric)
        return {1.f, 1.5f, 2.f, 2.5f, 3.f, 3.5f, 4.f, 4.5f, 5.f, 10.f};
    return {2.54f, 3.81f, 5.08f, 6.35f, 7.62f, 8.89f, 10.16f, 30.48f};
}

} // namespace vardel
