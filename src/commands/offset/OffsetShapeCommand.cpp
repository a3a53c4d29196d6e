/*
 * Pulls a countertop apart at chosen seams. Taps collect seams, and after each change a worker
 * searches a snapshot of the page for the piece they bound; once there is one, a tap on the page
 * gives the direction and a second worker run computes the pulled piece. The selection may change
 * while a worker runs, so results are compared with the current seams before use. _isWorking keeps
 * the runs from overlapping.
 */
#include "commands/offset/OffsetShapeCommand.h"

#include "commands/base/PulledPiece.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/LineElement.h"
#include "session/BusySession.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

#include <QScopedValueRollback>

namespace vardel {

std::span<const SettingRow> OffsetShapeCommand::settingRows()
{
    static const SettingRow rows[] = {{"offset", 5.08f}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "offset"}};

const CommandRow OffsetShapeCommand::kRow = commandRow<OffsetShapeCommand>(
    "OffsetShapeCommand", CommandGroup::Offset, "offShape", kInputs, "offset");

OffsetShapeCommand::OffsetShapeCommand(SessionContext &session, const CommandRow &row)
    : TemplatingCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::Element;
}

void OffsetShapeCommand::onPagePointClicked(Point point)
{
    // Only the latest tap is kept. showPiece replays it when its search is over, while pullOff
    // drops it.
    if (_isWorking) {
        _nextTap = point;
        return;
    }
    const auto isGone = [](const DesignElementWrapper &entry) { return entry.element->isDeleted; };
    // One deleted seam is enough to discard the whole selection and the piece found for it.
    if (std::ranges::any_of(_selectedElements, isGone)) { // by an undo
        _piece.clear();
        clearHighlightedElements();
        selectionClear(true);
    }
    requestHit(filter::kLineAndSeam, point, false);
}

bool OffsetShapeCommand::hasOffset() const
{
    // This also notifies the user, so callers sort out mouse moves before they ask.
    const bool isSet = hasValidInputValue("offset");
    if (!isSet)
        notifyInformation(textOf("OffsetShapeCommand_Error"));
    return isSet;
}

ElementPtr OffsetShapeCommand::seamOf(const HitResult &hit) const
{
    // Inside a container only the container's type counts; the edge style is asked only for an
    // element that stands alone.
    if (hit.container)
        return hit.container->type() == ElementType::SeamLine ? hit.container : nullptr;
    return isSeam(*hit.element, *edgeStyleSet()) ? hit.element : nullptr;
}

// Sides of the tops may lie on the seam or nearer to the tap.
void OffsetShapeCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    const auto isSide = [this](const HitResult &hit) { return !seamOf(hit); };
    // Sides are dropped only if a seam was hit as well. Otherwise they stay, so that a tap on one
    // can be answered with the hint.
    if (!std::ranges::all_of(hits, isSide))
        std::erase_if(hits, isSide);
    TemplatingCommand::onHitResult(request, std::move(hits));
}

void OffsetShapeCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    const ElementPtr seam = seamOf(hit);
    if (request.isMouseMove) {
        clearRolloverElements();
        if (seam)
            selectionRollOverElement(seam, hit.pointType, hit.point);
        return;
    }
    if (!hasOffset())
        return;
    if (!seam)
        return notifyInformation(hintText()); // it asks for a seam
    // The same seam twice would add nothing to the bounds, so it is refused.
    if (isElementInList(seam.get()))
        return notifyInformation(textOf("OffsetShapeCommand_Error2"));
    clearRolloverElements();
    selectionAddElement(seam);
    findPiece();
}

QList<QUuid> OffsetShapeCommand::seams() const
{
    QList<QUuid> ids;
    for (const DesignElementWrapper &entry : _selectedElements)
        ids << entry.element->uuid;
    return ids;
}

void OffsetShapeCommand::findPiece()
{
    // Emptied before the search starts, so isReadyToExecute is false until a piece is found for
    // the new seams.
    _piece.clear();
    clearHighlightedElements();
    selectionChanged(true);
    // No second search starts during a running one, whose loop notices the changed seams by
    // itself.
    if (!_selectedElements.isEmpty() && !_isWorking)
        await([this] { return showPiece(); });
}

QCoro::Task<> OffsetShapeCommand::showPiece()
{
    QList<QUuid> chosen;
    PieceAtSeams found;
    do { // another seam may be taken back meanwhile
        const BusySession busy(session());
        // Reset at the end of each round. It has to be false again before the waiting tap is
        // replayed below, or that tap would just be stored once more.
        const QScopedValueRollback working(_isWorking, true);
        chosen = seams();
        found = co_await onWorker(
            &showPieceAtSeams, drawingContext()->snapshot(), jobContext()->edgeStyleSet, chosen);
        // Another command may have taken over during the wait, and then nothing may be shown for
        // this one.
        if (!isCurrent())
            co_return;
    } while (chosen != seams());
    _piece = found.outline;
    selectionHighlightedElements(_piece);
    selectionChanged(true);
    // With a single seam, finding no piece is no reason for a message, as further seams may still
    // bound one.
    if (found.error)
        emit session().events.drawingError(drawingContext(), *found.error);
    else if (!hasPiece() && chosen.size() > 1)
        notifyInformation(textOf("OffsetShapeCommand_Error1"));
    // The tap is emptied as it is read, so it is replayed once.
    if (const Point tap = std::exchange(_nextTap, {}); tap.isValid())
        onPagePointClicked(tap);
}

void OffsetShapeCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    if (request.isMouseMove || !hasOffset())
        return;
    _directionPoint = point;
    executeCommand(true);
}

// Along the seam, or through the middles of several that lie in a row.
std::shared_ptr<LineElement> OffsetShapeCommand::dividingLine() const
{
    // Needs at least one chosen seam. With a single one, first and last are the same and the line
    // runs along it; seams with middles at (0, 0) and (10, 0) give the line between those points.
    const Element &first = *_selectedElements.front().element, &last = *_selectedElements.back().element;
    const auto middle = [](const Element &seam) { return geometry::midPoint(seam.start(), seam.end()); };
    if (middle(first).closeTo(middle(last), geometry::kReasonableEqualityTolerance))
        return std::make_shared<LineElement>(first.start(), first.end());
    return std::make_shared<LineElement>(middle(first), middle(last));
}

void OffsetShapeCommand::executeCommand(bool)
{
    if (isReadyToExecute() && !_isWorking)
        await([this] { return pullOff(); });
}

QCoro::Task<> OffsetShapeCommand::pullOff()
{
    const auto line = dividingLine();
    const Point before = line->start();
    // The line is a fresh element, so no seam moves here. If it lies on the x axis and the tap is
    // above, an offset of 5.08 gives the way (0, 5.08) for the piece.
    line->offset(_directionPoint, getSetting<float>("offset"));
    const Point way = line->start() - before;
    const auto page = drawingContext()->shared_from_this();
    // Remembered with the chosen seams to tell after the wait whether the result still fits the
    // page.
    const quint64 changes = page->changes;
    const QList<QUuid> chosen = seams();
    PulledPiece pulled;
    {
        // The block ends the working state before the code below, since findPiece would not start
        // a search while _isWorking is set.
        const BusySession busy(session());
        const QScopedValueRollback working(_isWorking, true);
        pulled
            = co_await onWorker(&vardel::pullOff, page->snapshot(), jobContext()->edgeStyleSet, chosen, way);
    }
    _nextTap = {};
    if (!isCurrent())
        co_return;
    // The result was computed from the snapshot, so it is dropped and the piece is searched again.
    if (page->changes != changes || seams() != chosen) { // such as by an undo
        findPiece();
        co_return;
    }
    if (pulled.error) {
        // Without a direction the command is not ready, and the next tap has to give a new one.
        _directionPoint = {};
        emit session().events.drawingError(page.get(), *pulled.error);
        co_return;
    }
    pulled.apply(*drawing(), _changes);
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

void OffsetShapeCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    // One step back also takes away the seam chosen last, and the piece is searched for those that
    // remain.
    selectedRemoveLastElement();
    findPiece();
}

void OffsetShapeCommand::updateInputRequirementAndHint()
{
    using Input = DesignCommandInputTypes;
    // The piece decides what a tap means: without one it chooses a further seam, with one it gives
    // the direction.
    _requiredCommandInput = hasPiece() ? Input::PagePoint : Input::Element;
    if (_selectedElements.isEmpty())
        notifyHint(description(), 1);
    else if (hasPiece())
        notifyHint(textOf("OffsetShapeCommand_Hint3"), 2);
    else
        notifyHint(textOf("OffsetShapeCommand_Hint2"), 1);
}

void OffsetShapeCommand::updateVisualAidInfo()
{
    markSides(dividingLine());
}

LogProperties OffsetShapeCommand::parameters() const
{
    return buildParameterList("element", _piece) + LogProperties{{"direction", _directionPoint.toString()}};
}

QString OffsetShapeCommand::quickActionDescription() const
{
    return textOf("QuickActionOffset_Shape").arg(lengthText("offset"));
}

} // namespace vardel
