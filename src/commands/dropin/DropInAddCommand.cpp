/*
 * Places a drop-in on a picked point, turned along an edge and moved off it by the set back. The
 * picks gather in _selectedElements: the first is the point, the last the side, and after a
 * reference point a line comes between them. The drop-in itself arrives on another path: the
 * resourceId setting starts load(), which reads it on a worker and fills _dropIn. Either path may
 * finish first, so both end in executeCommand(), which does nothing until everything is there.
 * Whatever waits for an answer checks afterwards that the command is still current.
 */
#include "commands/dropin/DropInAddCommand.h"

#include "commands/base/SkewOfSides.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/DropinEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "session/settings/UserSettings.h"
#include "storage/Dropins.h"

#include <QTimer>

namespace vardel {

using namespace geometry;
using Input = DesignCommandInputTypes;

// Shared by the setting's default and the quick action for a new user, so that both start with the
// same distance.
static constexpr float kSetBack = 5.04f;

std::span<const SettingRow> DropInAddCommand::settingRows()
{
    // The returned span only points at these rows, so they have to be static to outlive the call.
    static const SettingRow rows[] = {{"setBack", kSetBack}, {"angle", 0.f}, {"resourceId"}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::DropIn, "resourceId"},
       {CommandInputRow::Length, "setBack"},
       {CommandInputRow::Angle, "angle"}};

const CommandRow DropInAddCommand::kRow = commandRow<DropInAddCommand>(
    "DropInAddCommand", CommandGroup::DropIn, "dropin", kInputs, "setBack angle resourceId");

DropInAddCommand::DropInAddCommand(SessionContext &session, const CommandRow &row)
    : TemplatingCommand(session, row)
{
    _requiredCommandInput = Input::SnapPointWithElementOverlay;
}

void DropInAddCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    // load() resets _dropIn, so it has to run before the drop-in of the previous command is taken
    // over. That happens only while no stored one is chosen; otherwise load() is already reading
    // the right one.
    load();
    if (previous && previous->type() == kRow.type && chosen().isNull())
        _dropIn = static_cast<DropInAddCommand *>(previous)->_dropIn;
    // The page shows the command first, and whoever has started it may choose for it.
    QTimer::singleShot(0, &session().events, [command = weak_from_this()] {
        // The timer holds a weak pointer, so a command that has gone by then is not kept alive and
        // lock() gives null.
        const auto self = std::static_pointer_cast<DropInAddCommand>(command.lock());
        if (self && self->isCurrent() && !self->hasDropIn())
            self->choose();
    });
}

QUuid DropInAddCommand::chosen() const
{
    return getSetting<QUuid>("resourceId");
}

void DropInAddCommand::use(std::shared_ptr<const DropinEntity> dropIn)
{
    // onSettingSet() answers a change of resourceId with load(), which resets _dropIn. Clearing
    // the setting after the assignment could therefore lose the drop-in that was just handed over.
    setSetting("resourceId", QUuid());
    _dropIn = std::move(dropIn);
    designer().uxUpdate(UxDesignerUpdateType::Preview);
}

void DropInAddCommand::choose()
{
    // The command may be replaced while the user chooses. A null id leaves the earlier choice as
    // it was; another one reaches _dropIn by way of onSettingSet() and load().
    await([this]() -> QCoro::Task<> {
        const QUuid id = co_await designer().selectDropIn();
        if (isCurrent() && !id.isNull())
            setSetting("resourceId", id);
    });
}

void DropInAddCommand::onSettingSet(const QString &key)
{
    // The highlighted preview was built with the old values, so it goes whatever the key is. Only
    // another resourceId needs a new read.
    clearHighlightedElements();
    if (key == "resourceId")
        load();
}

// While the read runs _dropIn is null, but hasDropIn() is already true because of the chosen id.
// Taps are thus accepted as picks in the meantime, and the call at the end places the drop-in if
// they are complete.
void DropInAddCommand::load()
{
    _dropIn.reset();
    const QUuid id = chosen();
    if (id.isNull())
        return;
    await([this, id]() -> QCoro::Task<> {
        Response<DropinEntity> stored = co_await onWorker(&dropins::get, session().store, id);
        // Reads can overlap. If A is still being read when the user chooses B, the answer for A
        // finds chosen() to be B and is dropped.
        if (!isCurrent() || chosen() != id)
            co_return;
        if (!stored || stored->isDeleted()) {
            notifyWarning(textOf("DropInCommand_UnableToFindResource"));
            // With the setting cleared hasDropIn() is false again, so the next tap on a snap point
            // asks for another drop-in.
            setSetting("resourceId", QUuid());
            co_return;
        }
        _dropIn = std::make_shared<const DropinEntity>(std::move(*stored));
        designer().uxUpdate(UxDesignerUpdateType::Preview);
        executeCommand(true); // if the user was faster
    });
}

// Moves and taps share this path. The flag travels in the request, and the handlers go by it to
// show a preview or to keep a pick.
void DropInAddCommand::look(Point point, bool isMouseMove)
{
    dropLostPicks();
    requestHit(filter::kSnapPoints, point, isMouseMove);
}

void DropInAddCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    preferLines(hits);
    preferMarks(hits, false); // at the end of a centerline a drop-in would lie crosswise
    TemplatingCommand::onHitResult(request, std::move(hits));
}

void DropInAddCommand::onSnapPointSelected(const HitResult &hit, const HitRequest &request)
{
    // A tap without a drop-in only opens the choice; its point is not kept as a pick.
    if (request.isMouseMove)
        selectionRollOverElement(hit.element, hit.pointType, hit.point);
    else if (!hasDropIn())
        choose();
    else
        selectionAddElementPoint(hit.element, hit.pointType, hit.point);
}

// Gives the direction at a reference point.
void DropInAddCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    // Only a tap on a line becomes a pick here. Anything else leaves the selection alone and shows
    // the hint.
    if (request.isMouseMove)
        selectionRollOverElement(hit.element, hit.pointType, hit.point);
    else if (hit.element->type() == ElementType::Line)
        selectionAddElement(hit.element);
    else
        notifyInformation(hintText());
}

void DropInAddCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    if (_selectedElements.size() >= maxSteps()) // the tap before waits for an answer
        return;
    clearHighlightedElements();
    if (!request.isMouseMove) {
        selectionAddPoint(point, true, ElementPointType::Page);
        // The point is kept in each case. If the drop-in is still being read or has yet to be
        // chosen, load() calls executeCommand() again once it is there.
        hasDropIn() ? executeCommand(true) : choose();
    } else if (_dropIn) {
        // The same method builds the preview and the final element, so both follow the same rules
        // for turn and distance.
        selectionHighlightedElements({placeDropIn(point)});
    }
}

bool DropInAddCommand::startsAtReferencePoint() const
{
    // A reference point has no direction of its own, so this raises maxSteps() from 2 to 3 to make
    // room for a line. With nothing selected it is false.
    return !_selectedElements.isEmpty()
        && _selectedElements[0].element->type() == ElementType::ReferencePoint;
}

// From left to right, as lines run on every page that is opened: it does not matter how one was drawn.
std::shared_ptr<LineElement> DropInAddCommand::alignmentLine() const
{
    const int index = startsAtReferencePoint() ? 1 : 0;
    // Right after a reference point was picked the index is 1 and the size is 1 as well, so there
    // is no line yet.
    const ElementPtr element = index < _selectedElements.size() ? _selectedElements[index].element : nullptr;
    if (!element || !element->isLinear())
        return {};
    // A line of its own, so that turning and moving it leaves the drawn element untouched.
    const auto line = std::make_shared<LineElement>(element->mathStart(), element->mathEnd());
    const double way = line->start().radiansTo(line->end());
    line->rotate(line->mid(), skewOfSides(*drawingContext(), line->mid(), way));
    line->finalizeGeometry();
    // A line picked for its direction lies apart from the reference point, so it is brought there
    // and finalized a second time.
    if (index == 1) {
        line->offsetToPoint(_selectedElements[0].point, true);
        line->finalizeGeometry();
    }
    return line;
}

// Needs _dropIn and at least one pick. The element is centred on the picked point, turned around
// it and only then moved towards the side, so the turn does not affect the distance.
std::shared_ptr<DropInElement> DropInAddCommand::placeDropIn(Point side) const
{
    const Point origin = _selectedElements[0].point;
    const auto placed = std::make_shared<DropInElement>(*_dropIn->dropInElement);
    // A stored drop-in can use edge styles that are not active in the current set; those elements
    // get the reference style instead.
    for (const ElementPtr &element : *placed->elements())
        if (!edgeStyleSet()->isEdgeStyleActive(element->edgeStyle))
            element->setEdgeStyle(edgeStyleSet()->getReferenceEdgeStyle().styleId);
    placed->addElementCompleted();
    placed->centerDropOriginOnPoint(origin);
    placed->initialOriginSnapPoint = origin;

    const auto line = alignmentLine();
    const auto setBack = getSetting<float>("setBack");
    // The quarter turn nearest to the side, plus one more, gives the way along the edge. With the
    // side at 100 degrees, 100 / 90 rounds to 1, and 1 + 1 quarters make 180 degrees.
    const double across = (std::nearbyint(origin.radiansTo(side) / kPiOver2) + 1) * kPiOver2;
    const double direction
        = line ? line->start().radiansTo(line->end()) : skewOfSides(*drawingContext(), origin, across);
    // The angle setting comes on top of the direction and is in radians like it. It does not
    // change the way in which the drop-in is moved below.
    placed->rotate(origin, getSetting<float>("angle") + direction);
    if (line || direction != 0) {
        // The way of the nearest of the four arrows
        const double turn = std::nearbyint((origin.radiansTo(side) - direction) / kPiOver2) * kPiOver2;
        // With a direction of 10 degrees and the side at 95, 85 / 90 rounds to one quarter, so the
        // drop-in moves along 100 degrees by the set back.
        const Point target = pointFromAngleDistance(origin, float(direction + turn), setBack);
        placed->offset(target.x - origin.x, target.y - origin.y);
    } else if (drawing()->countElements() > 0) {
        // With no line, no skew and nothing drawn yet, no offset applies and the drop-in stays
        // centred on the picked point.
        placed->offset(side, setBack);
    }
    placed->finalizeGeometry();
    return placed;
}

void DropInAddCommand::executeCommand(bool)
{
    // load() calls this as well, possibly before the picks are complete.
    if (!isReadyToExecute())
        return;
    std::vector<std::shared_ptr<DropInElement>> existing;
    for (const ElementPtr &element : drawing()->elements)
        if (element->type() == ElementType::DropIn && !element->isDeleted)
            existing.push_back(std::static_pointer_cast<DropInElement>(element));
    const auto found = getDropInsAtSnapPoint(_selectedElements[0].point, existing);
    if (found.empty())
        return commit({});
    await([this, found]() -> QCoro::Task<> {
        const PromptText question = PromptText::yesNo(
            textOf("DropInAddCommand_ReplaceDropinTitle"), textOf("DropInAddCommand_ReplaceDropinMessage"));
        const PopupResult answer = co_await designer().prompt(question);
        // An undo may have taken a pick away during the question, and commit() reads the picks
        // again. Any answer but Primary adds the new drop-in and leaves the old ones in place.
        if (isCurrent() && isReadyToExecute())
            commit(answer == PopupResult::Primary ? found : std::vector<std::shared_ptr<DropInElement>>());
    });
}

void DropInAddCommand::commit(const std::vector<std::shared_ptr<DropInElement>> &replaced)
{
    const auto placed = placeDropIn(_selectedElements.last().point);
    for (const auto &dropIn : replaced)
        _changes.remove(dropIn);
    _changes.add(*drawing(), placed);
    drawingUpdate(DrawingChange::Geometry);
    TemplatingCommand::executeCommand(true);
}

void DropInAddCommand::undoLastStep()
{
    selectedRemoveLastElement();
    TemplatingCommand::undoLastStep();
}

void DropInAddCommand::updateInputRequirementAndHint()
{
    // The step about to be taken. After a reference point it is 2 of 3 and asks for a line; after
    // another snap point it is 2 of 2 and asks for the side.
    const int step = int(_selectedElements.size()) + 1;
    if (step > maxSteps())
        return;
    if (step == 1) {
        _requiredCommandInput = Input::SnapPointWithElementOverlay;
        notifyHint(description(), step);
    } else if (step < maxSteps()) {
        _requiredCommandInput = Input::ElementOrChildElement;
        notifyHint(textOf("DropInAddCommand_Hint1"), step);
    } else {
        _requiredCommandInput = Input::PagePoint;
        notifyHint(textOf("DropInAddCommand_Hint2"), step);
    }
}

void DropInAddCommand::updateVisualAidInfo()
{
    // The first pick exists here, because the aids are shown one step before the last and there
    // are at least two steps.
    markWays(
        DesignCommandVisualAidType::AllQuadrants, alignmentLine(), _selectedElements[0].point,
        ElementPointType::Origin);
}

ElementPtr DropInAddCommand::previewElement() const
{
    if (!_dropIn)
        return {};
    const auto shown = std::make_shared<DropInElement>(*_dropIn->dropInElement);
    shown->edgeStyle = edgeStyleIdentifier();
    shown->finalizeGeometry();
    return shown;
}

static QString describe(const QString &name, float setBack, float angle, const Units &units)
{
    return textOf("QuickActionDropIn_Add").arg(name, units.formatWithUnit(setBack), units.formatAngle(angle));
}

QuickAction DropInAddCommand::createQuickAction() const
{
    // A drop-in that came through use() has no stored id to find it by later, so it gives no quick
    // action.
    return _dropIn && !chosen().isNull() ? TemplatingCommand::createQuickAction() : QuickAction();
}

QString DropInAddCommand::quickActionDescription() const
{
    return _dropIn
        ? describe(_dropIn->name, getSetting<float>("setBack"), getSetting<float>("angle"), session().units())
        : textOf("QuickActionDropIn_None");
}

std::vector<QuickAction> DropInAddCommand::defaultQuickActions(const Store &store, const Units &units)
{
    const QUuid id("e89dfcda-c819-11eb-b7d9-86dc3ba90d50");
    const Response<DropinEntity> stored = dropins::get(store, id);
    if (!stored || stored->isDeleted())
        return {};
    QuickAction action;
    action.commandId = kRow.type;
    // The name spells out the distance and angle, so it has to be built from the same numbers as
    // the values below.
    action.name = describe(stored->name, kSetBack, 0, units);
    action.values = {{"setBack", kSetBack}, {"angle", 0.f}, {"resourceId", id}};
    return {action};
}

} // namespace vardel
