#include "commands/base/FilletCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/PagePieces.h"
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
    _hits = hits;
    TemplatingCommand::onHitResult(request, std::move(hits));
}

void FilletCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove)
        return showCorner(hit, request.pagePoint);
    if (_size.setting && !hasValidInputValue(_size.setting))
        return refuse(_size.missing);
    if (_first.element && !isLive(_first))
        startOver();
    const Lines lines = linesMeant(hit, request.pagePoint);
    if (_first.element)
        return whenAdorned([this, lines, at = request.pagePoint] { takeSecond(lines, at); });
    _firstLines = lines;
    _first = lines.front();
    _firstAt = request.pagePoint;
    lastSelected = hit.element;
    clearRolloverElements();
    selectionAddElement(hit.element);
}

bool FilletCommand::isStone(const Element &line) const
{
    return hasNonDefaultEdge(line, *edgeStyleSet());
}

// The tapped one, then all that reach the tap or did before a corner has shortened them
FilletCommand::Lines FilletCommand::linesMeant(const HitResult &tapped, Point at) const
{
    const double reach = tapped.distance + kWidestGap;
    Lines lines{{tapped.element, tapped.container}};
    for (const HitResult &hit : _hits) {
        const auto *line = as<LineElement>(hit.element);
        if (hit.element != tapped.element
            && (hit.distance <= reach || (line && line->project(at).closeTo(at, reach))))
            lines.push_back({hit.element, hit.container});
    }
    return lines;
}

// Of all pairs that the taps can mean, the first in this order: they meet at all; lie in one group; are both
// of stone or both for reference, and not of two finished tops; are of stone; are nearest to the taps, where
// the gaps at their corner count for them, as those still have to be closed.
FilletCommand::Sides FilletCommand::sidesMeant(const Lines &seconds, Point at) const
{
    std::vector<Sides> corners;
    for (const FoundElement &first : _firstLines)
        for (const FoundElement &second : seconds)
            if (isLive(first) && isLive(second) && reachTaps({first, second}, seconds, at))
                corners.emplace_back(first, second);
    const auto &[first, second] = *std::ranges::min_element(corners, {}, [&](const Sides &sides) {
        const Element &first = *sides.first.element, &second = *sides.second.element;
        const QSet<QString> tops = topsWith(first), others = topsWith(second);
        const bool areOfTwoTops = !tops.isEmpty() && !others.isEmpty() && !tops.intersects(others);
        return std::tuple(
            !first.canFilletTo(second), sides.first.container != sides.second.container,
            isStone(first) != isStone(second) || areOfTwoTops, !isStone(first),
            first.shortestDistanceToPoint(_firstAt) + second.shortestDistanceToPoint(at)
                - gapsAtCorner(sides, at));
    });
    const Point corner = cornerOf(*first.element, *second.element, at);
    return {pieceNearest(first, corner), pieceNearest(second, corner)};
}

// As nearly as the lines hit first do. Of two sides of one top, what their corner has taken away counts, too.
bool FilletCommand::reachTaps(const Sides &sides, const Lines &seconds, Point at) const
{
    const Element &first = *sides.first.element, &second = *sides.second.element;
    const Point corner = cornerOf(first, second, at);
    const auto reaches = [&](const Element &side, const Element &tapped, Point at) {
        const double reach = tapped.shortestDistanceToPoint(at) + kWidestGap;
        const LineElement missing(side.findClosestLineSegmentPoint(corner), corner);
        return side.shortestDistanceToPoint(at) <= reach
            || (missing.shortestDistanceToPoint(at) <= reach && topsWith(first).intersects(topsWith(second)));
    };
    return reaches(first, *_firstLines.front().element, _firstAt)
        && reaches(second, *seconds.front().element, at);
}

// From each of the two ends at the corner to the nearest end of a third line of its kind, apart from a former
// corner between them
double FilletCommand::gapsAtCorner(const Sides &sides, Point at) const
{
    const auto &[first, second] = sides;
    const Point corner = cornerOf(*first.element, *second.element, at);
    const Point end1 = first.element->findClosestLineSegmentPoint(corner),
                end2 = second.element->findClosestLineSegmentPoint(corner);
    const auto gapBeside = [&](const FoundElement &side, Point end) {
        double gap = kWidestGap;
        for (const ElementPtr &line : side.container ? *side.container->elements() : drawing()->elements)
            if (!line->isDeleted && line->isLinear() && line != first.element && line != second.element
                && isStone(*line) == isStone(*side.element)
                && !geometry::startAndEndPointsAreSame(end1, end2, line->start(), line->end(), kWidestGap))
                gap = std::min({gap, end.distance(line->start()), end.distance(line->end())});
        return gap;
    };
    return gapBeside(first, end1) + gapBeside(second, end2);
}

// Also where a seam lies between them. Those that belong to no finished piece may become one.
bool FilletCommand::areOfOnePiece(const Element &side, const Element &other) const
{
    const QSet<QString> tops = topsWith(side), others = topsWith(other);
    return isStone(side) == isStone(other)
        && (tops.intersects(others) || (tops.isEmpty() && others.isEmpty()));
}

// What reaches beyond a top is a side of another one beside it, which may still be open.
QSet<QString> FilletCommand::topsWith(const Element &side) const
{
    const Rect reach = boxAround(side, kWidestGap);
    const auto topsAt = [&](Point end) {
        QSet<QString> tops;
        if (const AdornmentsPtr &adornments = drawingContext()->adornments)
            for (const auto &piece : adornments->shapeAdornments)
                if (piece->polygon && piece->polygon->boundingBox().intersectRect(reach))
                    for (const ElementPtr &part : piece->outline)
                        if (part->drawnAs == side.uuid && part->shortestDistanceToPoint(end) <= kWidestGap)
                            tops.insert(piece->top);
        return tops;
    };
    return topsAt(side.start()) & topsAt(side.end());
}

void FilletCommand::showCorner(const HitResult &hit, Point at)
{
    clearHighlightedElements();
    clearRolloverElements();
    if (!isLive(_first) || hit.element == _first.element || !_first.element->canFilletTo(*hit.element))
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    const Sides sides = sidesMeant(linesMeant(hit, at), at);
    const ElementPtr first = sides.first.element->clone(), second = sides.second.element->clone();
    const auto between = join(*first, _firstAt, *second, at);
    if (!between)
        return;
    ElementList shown{first, second};
    if (*between)
        shown.push_back(*between);
    std::erase_if(shown, [](const ElementPtr &element) { return element->isDeleted; });
    selectionHighlightedElements(shown);
}

void FilletCommand::takeSecond(const Lines &lines, Point at)
{
    if (!isLive(_first) || !isLive(lines.front())) // an undo came in between
        return startOver();
    if (lines.front().element == _first.element)
        return refuse("FilletCommand_Error");
    const auto [first, second] = sidesMeant(lines, at);
    const AdornmentsPtr &adornments = drawingContext()->adornments;
    const LineEdgePtr edge = adornments ? adornments->findEdgeContaining(*first.element) : nullptr;
    if (first.element == second.element || (edge && edge->containsElement(*second.element)))
        return refuse("FilletCommand_Error");
    if (!first.element->canFilletTo(*second.element))
        return refuse("FilletCommand_Error2");
    const ElementPtr copies[] = {first.element->clone(), second.element->clone()};
    const auto between = join(*copies[0], _firstAt, *copies[1], at);
    if (!between)
        return refuse(_size.tooBig);
    if (*between)
        (*between)->edgeStyle = first.element->edgeStyle;
    const auto stays = [](const Element &copy, const Element &side) {
        return !copy.isDeleted && areInOnePlace(copy, side);
    };
    if (stays(*copies[0], *first.element) && stays(*copies[1], *second.element)
        && (!*between || isOnPage({*between})))
        return refuse("Command_Error_Repeated");
    _first = first;
    _second = second;
    _secondAt = at;
    executeCommand(true);
}

// Of an edge that was drawn in several pieces, the one at the corner. Where two meet or lie on each other,
// the tap decides.
FoundElement FilletCommand::pieceNearest(const FoundElement &tapped, Point corner) const
{
    FoundElement nearest = tapped;
    const AdornmentsPtr &adornments = drawingContext()->adornments;
    if (const LineEdgePtr edge = adornments ? adornments->findEdgeContaining(*tapped.element) : nullptr)
        for (const ElementPtr &piece : edge->elements) {
            // Not much may be left of one that already had a corner.
            const double apart = std::min<double>(kWidestGap, piece->length() / 3);
            if (piece->shortestDistanceToPoint(corner) + apart
                    < nearest.element->shortestDistanceToPoint(corner)
                && tapped.element->shortestDistanceToPoint(piece->mid()) > apart
                && piece->shortestDistanceToPoint(tapped.element->mid()) > kWidestGap
                && areOfOnePiece(*piece, *tapped.element))
                if (const FoundElement found = drawingContext()->find(piece->uuid); isLive(found))
                    nearest = found;
        }
    return nearest;
}

ElementList FilletCommand::formerCorner() const
{
    const ElementList *beside = findListOf(*_first.element, drawing()->elements);
    const Point corner = cornerOf(*_first.element, *_second.element, _secondAt);
    if (_first.container != _second.container || !beside || !corner.isValid())
        return {};
    const Point end1 = _first.element->findClosestLineSegmentPoint(corner),
                end2 = _second.element->findClosestLineSegmentPoint(corner);
    if (end1.closeTo(end2, geometry::kPointDistanceEqualityTolerance))
        return {};
    const auto isBeside = [this](const Element &line) {
        return areOfOnePiece(line, *_first.element) || areOfOnePiece(line, *_second.element);
    };
    const Rect reach = boxAround(LineElement(end1, end2), kWidestGap);
    ElementList between;
    for (const ElementPtr &element : *beside) {
        const bool isSeam = element->type() == ElementType::SeamLine;
        if (element->isDeleted || !element->boundingBox().intersectRect(reach) || element == _first.element
            || element == _second.element || !(isSeam || (element->isLinear() && isBeside(*element))))
            continue;
        if (geometry::startAndEndPointsAreSame(end1, end2, element->start(), element->end(), kWidestGap))
            between.push_back(element);
        else if (
            !isSeam // which may end at the corner
            && (element->isCloseToEndpoint(end1) || element->isCloseToEndpoint(end2)))
            return {}; // more than a corner hangs there
    }
    return between;
}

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
        for (const Point end : {seam->start(), seam->end()})
            for (const ElementPtr &line : *seam->elements())
                if (line->type() == ElementType::Line && !line->isDeleted && line->isCloseToEndpoint(end))
                    ends.push_back({{line, seam}, line->start().distance(end) < line->end().distance(end)});
    }
    for (SeamEnd &end : ends)
        for (const SeamEnd &other : ends) // of two that end on each other, the first is drawn on
            if (!end.other && isAtCorner(other) && isOn(end, other) && (&other < &end || !isOn(other, end)))
                end.other = other.line.element;
    std::erase_if(ends, [&](const SeamEnd &end) { return !end.other && !isAtCorner(end); });
    return ends;
}

// Where the seam, drawn on in its own direction, meets the new side; else the place on that which is nearest.
static Point placeOn(const Element &side, const LineElement &seam, Point end)
{
    Points places = seam.getIntersections(side, false);
    for (const Point corner : {side.start(), side.end()})
        if (seam.project(corner).closeTo(corner, kMeets))
            places.push_back(corner);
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
    const ElementList former = formerCorner();
    const std::vector<SeamEnd> seams = seamsAtCorner(former);
    for (const ElementPtr &element : former)
        _changes.remove(element, _first.container);
    _changes.modify(_first.element, _first.container);
    _changes.modify(_second.element, _second.container);
    const auto between = join(*_first.element, _firstAt, *_second.element, _secondAt);
    if (between && *between) {
        (*between)->edgeStyle = _first.element->edgeStyle;
        if (_first.container && _first.container == _second.container)
            _changes.addBeside(*_first.element, *_first.container, *between);
        else
            _changes.add(*drawing(), *between);
    }
    for (const SeamEnd &seam : seams)
        if (!seam.other)
            drawOn(seam, between.value_or(nullptr));
    for (const SeamEnd &seam : seams)
        if (seam.other)
            drawOn(seam, seam.other);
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
    if (isMetric)
        return {1.f, 1.5f, 2.f, 2.5f, 3.f, 3.5f, 4.f, 4.5f, 5.f, 10.f};
    return {2.54f, 3.81f, 5.08f, 6.35f, 7.62f, 8.89f, 10.16f, 30.48f};
}

} // namespace vardel
