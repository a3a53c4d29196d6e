#include "commands/base/FilletCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/PagePieces.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/SessionContext.h"
#include "session/TemplatingCommandHelpers.h"
#include "session/settings/AppSettings.h"
#include "shapes/CleanUp.h"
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

void FilletCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove)
        return showCorner(hit, request.pagePoint);
    if (_size.setting && !hasValidInputValue(_size.setting))
        return refuse(_size.missing);
    if (_first.element && !isLive(_first))
        startOver();
    const FoundElement tapped{hit.element, hit.container};
    if (_first.element)
        return whenAdorned([this, tapped, at = request.pagePoint] { takeSecond(tapped, at); });
    _first = tapped;
    _firstAt = request.pagePoint;
    lastSelected = hit.element;
    clearRolloverElements();
    selectionAddElement(hit.element);
}

bool FilletCommand::isStone(const Element &line) const
{
    return hasNonDefaultEdge(line, *edgeStyleSet());
}

// Sides of two pieces, or a side and the cabinet below. Lines in a row are not.
static bool areOnEachOther(const Element &a, const Element &b)
{
    const auto isHalfOn = [](const Element &side, const Element &other) {
        return side.length() > kLongSide && other.shortestDistanceToPoint(side.mid()) <= kNearlyMeets;
    };
    return liesOn(a, b) || liesOn(b, a)
        || (geometry::areLinesParallel(a.start(), a.end(), b.start(), b.end())
            && (isHalfOn(a, b) || isHalfOn(b, a)));
}

// Of the lines that lie on each other under either tap, those that make a corner: of stone if both can be. Of
// several, a corner that was drawn before comes first, then that of one piece. A wall may run on far beyond
// its top: what ends before the tap comes last.
FilletCommand::Sides FilletCommand::sidesMeant(const FoundElement &tapped, Point at) const
{
    const auto linesUnder = [this](const FoundElement &tap) {
        std::vector<FoundElement> lines{tap};
        const Rect reach = boxAround(*tap.element, kWidestGap);
        for (const ElementPtr &line : tap.container ? *tap.container->elements() : drawing()->elements)
            if (!line->isDeleted && line->isLinear() && line != tap.element
                && line->boundingBox().intersectRect(reach) && areOnEachOther(*line, *tap.element)
                && session().settings.designerTemplate.isEdgeStyleShowing(line->edgeStyle))
                lines.push_back({line, tap.container});
        return lines;
    };
    const auto reaches = [](const FoundElement &line, const FoundElement &tap, Point place) {
        constexpr float kLargestSize = 30.48f; // by which a corner may have shortened it
        return line.element->shortestDistanceToPoint(place)
            <= tap.element->shortestDistanceToPoint(place) + kLargestSize;
    };
    std::vector<Sides> corners;
    const auto firsts = linesUnder(_first), seconds = linesUnder(tapped);
    for (const FoundElement &first : firsts)
        for (const FoundElement &second : seconds)
            corners.emplace_back(first, second);
    const Sides sides = *std::ranges::max_element(corners, {}, [&](const Sides &sides) {
        const auto &[first, second] = sides;
        const bool isOfStone = isStone(*first.element);
        return std::tuple(
            isOfStone == isStone(*second.element),
            reaches(first, _first, _firstAt) && reaches(second, tapped, at), isOfStone,
            !formerCorner(sides, at).empty(), areOfOnePiece(*first.element, *second.element));
    });
    const Point corner = sides.first.element->findPointOfIntersectionWith(*sides.second.element, at, false);
    return {pieceNearest(sides.first, corner, sides), pieceNearest(sides.second, corner, sides)};
}

bool FilletCommand::areOfOnePiece(const Element &side, const Element &other) const
{
    const AdornmentsPtr &adornments = drawingContext()->adornments;
    const auto hasBoth = [&, reach = boxAround(side, kWidestGap)](const auto &piece) {
        const auto isSide = [this, &piece](const Element &line) {
            const ElementList &outline = piece->outline;
            return isStone(line) ? std::ranges::find(outline, line.uuid, &Element::drawnAs) != outline.end()
                                 : piece->elements.contains(line.uuid);
        };
        return piece->polygon && piece->polygon->boundingBox().intersectRect(reach) && isSide(side)
            && isSide(other);
    };
    return adornments && std::ranges::any_of(adornments->shapeAdornments, hasBoth);
}

// Tells which lines can belong to their corner: all of their kind, but those of other pieces.
std::function<bool(const Element &)> FilletCommand::linesBeside(const Sides &sides) const
{
    const Element &first = *sides.first.element, &second = *sides.second.element;
    return [this, &first, &second, isOfPiece = areOfOnePiece(first, second)](const Element &line) {
        const bool isOfKind = isStone(line) == isStone(first) || isStone(line) == isStone(second);
        return isOfKind && (!isOfPiece || areOfOnePiece(line, first) || !areOfOnePiece(line, line));
    };
}

void FilletCommand::showCorner(const HitResult &hit, Point at)
{
    clearHighlightedElements();
    clearRolloverElements();
    if (!_first.element || hit.element == _first.element || !_first.element->canFilletTo(*hit.element))
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    const Sides sides = sidesMeant({hit.element, hit.container}, at);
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

void FilletCommand::takeSecond(const FoundElement &hit, Point at)
{
    if (!isLive(_first) || !isLive(hit)) // an undo came in between
        return startOver();
    const auto [first, second] = sidesMeant(hit, at);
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

// Of an edge that was drawn in several pieces, the one that makes the corner. It also has what lies on it.
FoundElement FilletCommand::pieceNearest(const FoundElement &tapped, Point corner, const Sides &sides) const
{
    const AdornmentsPtr &adornments = drawingContext()->adornments;
    const LineEdgePtr drawn = adornments ? adornments->findEdgeContaining(*tapped.element) : nullptr;
    if (!drawn || !corner.isValid())
        return tapped;
    LineEdge edge = *drawn;
    std::erase_if(edge.elements, [&, isBeside = linesBeside(sides)](const ElementPtr &line) {
        return !isBeside(*line) || areOnEachOther(*line, *tapped.element);
    });
    const ElementPtr piece = edge.findClosestElementTo(corner);
    if (!piece)
        return tapped;
    const double nearer
        = tapped.element->shortestDistanceToPoint(corner) - piece->shortestDistanceToPoint(corner);
    if (nearer <= kMeets) // where both meet, the tap decides
        return tapped;
    const FoundElement found = drawingContext()->find(piece->uuid);
    return isLive(found) ? found : tapped;
}

ElementList FilletCommand::formerCorner(const Sides &sides, Point at) const
{
    const auto &[first, second] = sides;
    const ElementList *beside = findListOf(*first.element, drawing()->elements);
    const Point corner = first.element->findPointOfIntersectionWith(*second.element, at, false);
    if (first.container != second.container || !beside || !corner.isValid())
        return {};
    const auto nearEnd = [corner](const Element &element) {
        return geometry::findClosestPointToPoints(corner, element.start(), element.end());
    };
    const Point end1 = nearEnd(*first.element), end2 = nearEnd(*second.element);
    if (end1.closeTo(end2, geometry::kPointDistanceEqualityTolerance))
        return {};
    const auto isBeside = linesBeside(sides);
    const Rect reach = boxAround(LineElement(end1, end2), kWidestGap);
    ElementList between;
    for (const ElementPtr &element : *beside) {
        const bool isSeam = element->type() == ElementType::SeamLine;
        if (element->isDeleted || !element->boundingBox().intersectRect(reach) || element == first.element
            || element == second.element || !(isSeam || (element->isLinear() && isBeside(*element))))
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
    const Point corner = _first.element->findPointOfIntersectionWith(*_second.element, _secondAt, false);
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
    const Point place = side
        ? placeOn(*side, line, end)
        : _first.element->findPointOfIntersectionWith(*_second.element, _secondAt, false);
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
    const ElementList former = formerCorner({_first, _second}, _secondAt);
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
