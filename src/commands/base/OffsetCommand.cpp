/*
 * Runs an offset in two taps: the first picks elements, the second tells the direction and
 * executes. Taps and pointer moves go out through requestHit and are answered with a selected
 * element or a page point. A subclass decides in pick what belongs to a hit and does the moving in
 * offsetElements, while pickElements stores the choice. _picked and _directionPoint carry the
 * state between the taps, and both must be set before executeCommand does anything. Changes are
 * gathered in _changes before the base class executes.
 */
#include "commands/base/OffsetCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/Openings.h"
#include "commands/base/PagePieces.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/JobContext.h"

namespace vardel {

OffsetCommand::OffsetCommand(
    SessionContext &session, const CommandRow &row, ElementTypes types, Input pickInput)
    : TemplatingCommand(session, row)
    , _types(types)
    , _pickInput(pickInput)
{
    _requiredCommandInput = pickInput;
}

void OffsetCommand::onPagePointClicked(Point point)
{
    if (!std::ranges::all_of(_picked, isLive)) // an undo has taken it away
        startOver();
    requestHit(_types, point, false);
}

bool OffsetCommand::hasOffset() const
{
    const bool isSet = hasValidInputValue("offset");
    if (!isSet)
        notifyInformation(textOf("OffsetCommand_Error"));
    return isSet;
}

void OffsetCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove) {
        clearRolloverElements();
        selectionRollOverElement(hit.element, hit.pointType, hit.point);
    } else if (hasOffset()) {
        pick(hit);
    }
}

void OffsetCommand::pickElements(const std::vector<FoundElement> &elements, const HitResult &hit)
{
    _picked = elements;
    // A fresh pick drops the old direction, so nothing can run until the next tap on the page.
    _directionPoint = {};
    lastSelected = hit.element;
    clearRolloverElements();
    if (hit.point.isValid())
        return selectionAddElementPoint(hit.element, hit.pointType, hit.point);
    ElementList selected;
    for (const FoundElement &each : elements)
        selected.push_back(each.element);
    selectionAddElements(selected);
}

void OffsetCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    // hasOffset comes last because it notifies the user, which makes sense only for a tap that
    // would run the command.
    if (request.isMouseMove || !point.isValid() || _picked.empty() || !hasOffset())
        return;
    _directionPoint = point;
    executeCommand(true);
}

// Whether a piece of stone ends at one of them, or a cutout in it
static bool areSidesOfStone(const ElementList &elements, const DrawingContext &page)
{
    if (!page.adornments || page.entity.isReferenceOnly)
        return false;
    ElementList lines, sides;
    addLines(lines, elements);
    for (const auto &piece : stoneOf(*page.adornments, *page.job.edgeStyleSet)) {
        addLines(sides, piece->finishedOutline);
        addLines(sides, piece->unfinishedCutouts);
    }
    return std::ranges::any_of(lines, [&sides](const ElementPtr &line) {
        // The outlines are matched through drawnAs to the uuid of the drawn line, not by comparing
        // the elements themselves.
        return std::ranges::find(sides, line->uuid, &Element::drawnAs) != sides.end();
    });
}

void OffsetCommand::executeCommand(bool)
{
    if (!isReadyToExecute() || !hasOffset())
        return;
    ElementList originals;
    for (const FoundElement &each : _picked)
        originals.push_back(each.element);
    // The move is tried on clones first, because offsetElements may change its elements even when
    // it fails. On failure the originals are untouched and only the direction is dropped, so
    // another tap can try again with the same pick.
    ElementList moved = cloneTree(originals);
    const float distance = getSetting<float>("offset");
    if (!offsetElements(moved, _directionPoint, distance)) {
        _directionPoint = {};
        return tellNoRoom();
    }
    const bool keepsOriginal = getSetting<bool>("duplicateMode");
    if (keepsOriginal) {
        for (std::size_t i = 0; i < moved.size(); ++i)
            moved[i]->edgeStyle = originals[i]->edgeStyle;
    } else {
        // Each original is registered while it still has its old geometry; the move that follows
        // repeats what worked on the clones.
        for (const FoundElement &each : _picked)
            _changes.modify(each.element, each.container);
        offsetElements(originals, _directionPoint, distance);
        for (const FoundElement &each : _picked) // a circle is stored without its arcs
            if (each.element->isDeleted && as<EllipseElement>(each.container))
                _changes.remove(each.container);
        moved = originals;
    }
    for (const ElementPtr &element : moved) {
        if (getSetting<bool>("reviseStyleMode"))
            element->setEdgeStyle(edgeStyleIdentifier());
        element->finalizeGeometry();
        if (keepsOriginal && !element->isDeleted)
            _changes.add(*drawing(), element);
    }
    const auto isToBeCut = [&styles = *edgeStyleSet()](const ElementPtr &element) {
        return !styles.is(element->edgeStyle, kReference) && !styles.is(element->edgeStyle, kSeam);
    };
    DrawingContext *page = drawingContext();
    // Asked here, before the drawing is updated, and again once the page is adorned: the notice
    // appears only if the original was a side of stone at both times.
    const bool isCopyOfSide
        = keepsOriginal && std::ranges::any_of(moved, isToBeCut) && areSidesOfStone(originals, *page);
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
    // The captured self keeps the command alive until the callback runs, as that reads members
    // through this.
    if (isCopyOfSide) // mostly the stone still ends at the original, but not at that of a cutout that grew
        page->whenAdorned([this, self = shared_from_this(), page, originals] {
            if (!_elementsAdded.front()->isDeleted && areSidesOfStone(originals, *page))
                notifyInformation(textOf("OffsetCommand_KeptOriginal"));
        });
}

void OffsetCommand::tellNoRoom()
{
    notifyInformation(textOf("OffsetCommand_Error2"));
}

void OffsetCommand::startOver()
{
    _picked.clear();
    _directionPoint = {};
    lastSelected.reset();
    selectionClear(true);
}

void OffsetCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    if (!_picked.empty())
        startOver();
}

void OffsetCommand::updateInputRequirementAndHint()
{
    const bool isPicking = _selectedElements.isEmpty();
    _requiredCommandInput = isPicking ? _pickInput : Input::PagePoint;
    notifyHint(isPicking ? description() : textOf("OffsetCommand_Hint2"), isPicking ? 1 : 2);
}

void OffsetCommand::updateVisualAidInfo()
{
    // markSides is given a line, so an ellipse needs a helper. For one 40 high, the upright line
    // through its centre is turned level and shifted by 20, so that it touches the outline at one
    // end of the upright axis.
    if (const auto *ellipse = as<EllipseElement>(lastSelected)) {
        const auto line = std::make_shared<LineElement>(ellipse->top(), ellipse->bottom());
        line->rotate(line->mid(), geometry::kPiOver2);
        line->offset(0, line->length() / 2);
        line->finalizeGeometry();
        return markSides(line);
    }
    if (lastSelected->isLinear())
        return markSides(lastSelected);
    markWays(
        DesignCommandVisualAidType::AllQuadrants, lastSelected, lastSelected->origin(),
        ElementPointType::Origin);
}

LogProperties OffsetCommand::parameters() const
{
    return {
        {"element", lastSelected ? lastSelected->toShortString() : QString()},
        {"direction", _directionPoint.toString()}};
}

bool offsetEllipse(EllipseElement &ellipse, Point toward, float distance)
{
    // An ellipse of 30 by 20 shrunk by a distance of 10 would lose 20 each way and keep no height,
    // so it is refused; with 9 it loses 18 and still has 2. Growing is never refused.
    const float both = 2 * distance; // on either side
    const bool shrinks = ellipse.isPointInside(toward);
    if (shrinks && geometry::compareFloatNumbers(std::min(ellipse.width(), ellipse.height()), both) <= 0)
        return false;
    ellipse.offsetAndResize(shrinks ? -both : both);
    return true;
}

QString describeOffset(
    const char *text, const Units &units, float offset, bool keepsOriginal, bool hasNewStyle)
{
    QString mode
        = textOf(keepsOriginal ? "QuickActionOffset_KeepOriginal" : "QuickActionOffset_RemoveOriginal");
    if (hasNewStyle)
        mode += " & " + textOf("QuickActionOffset_Revise");
    // Both values go into one arg call, so a percent sign in the formatted offset cannot be taken
    // as a place for the mode.
    return textOf(text).arg(units.formatWithUnit(offset), mode);
}

} // namespace vardel
