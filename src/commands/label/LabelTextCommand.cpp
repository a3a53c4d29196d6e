/*
 * Places a new text where the user taps, or picks the text under the tap and then writes changed
 * settings and drags back into it. _text holds the picked one; while it is null the settings
 * describe the next text to place. A placement, a changed setting and a drag take the same way:
 * the change is recorded in _changes, the drawing is told, and executeCommand() runs. The command
 * that follows takes over _text in initializeWithPreviousCommand(), so an edit goes on across many
 * commands. Undo and redo therefore have to refresh the running command, not the one that they are
 * called on.
 */
#include "commands/label/LabelTextCommand.h"

#include "commands/base/NewText.h"
#include "commands/base/Preview.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

#include <QScopedValueRollback>

namespace vardel {

using namespace std::chrono_literals;

static const auto kText = QStringLiteral("text"), kFontSize = QStringLiteral("fontSize"),
                  kAngle = QStringLiteral("angle");

std::span<const SettingRow> LabelTextCommand::settingRows()
{
    static const SettingRow rows[] = {{"fontSize", 7.f}, {"text", QString("")}, {"angle", 0.f}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Text, "text"},
       {CommandInputRow::FontSize, "fontSize", kLargestText},
       {CommandInputRow::Angle, "angle"}};

const CommandRow LabelTextCommand::kRow = commandRow<LabelTextCommand>(
    "LabelTextCommand", CommandGroup::Label, "title", kInputs, "fontSize text angle");

LabelTextCommand::LabelTextCommand(SessionContext &session, const CommandRow &row)
    : TemplatingCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::ElementOrMousePosition;
}

// Each change starts a fresh command, which goes on with the same text.
void LabelTextCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    // Rows are compared by address. The cast below relies on it: a previous command with the same
    // row is of this class.
    if (!previous || &previous->row() != &row() || !drawing())
        return;
    const ElementPtr text = static_cast<LabelTextCommand *>(previous)->_text;
    // The uuid must still lead to this very object. A text that has left the drawing, or another
    // object under its uuid, is not taken over.
    if (text && !text->isDeleted && drawingContext()->find(text->uuid).element == text)
        edit(text);
}

// _text can still point at an element that has been deleted. It then counts as no text, and
// showSettings() answers that by ending the edit.
TextElement *LabelTextCommand::edited() const
{
    return _text && !_text->isDeleted ? as<TextElement>(_text) : nullptr;
}

void LabelTextCommand::edit(const ElementPtr &text)
{
    _text = text;
    selectionClearAndAddElement(text);
    showSettings();
}

// Ends a drag together with the edit, so that a later pointer up finds neither a start point nor a
// text to move.
void LabelTextCommand::stopEditing()
{
    _text.reset();
    lastSelected.reset();
    onPointerCancel();
    selectionClear(true);
}

void LabelTextCommand::showSettings()
{
    const TextElement *text = edited();
    // onSettingSet() may undo the previous command, and that undo comes back here through
    // refreshRunning(). Loading the old value at that moment would overwrite the one that the user
    // has just entered.
    if (_isApplying)
        return;
    if (!text)
        return stopEditing();
    // An angle that differs from the text's by whole turns stays as the user entered it.
    if (!isAsSet(*text, kAngle))
        setSetting(kAngle, text->angle);
    if (text->textFontSize() > 0)
        setSetting(kFontSize, text->textFontSize());
    setSetting(kText, text->text);
}

// A text that is merely near the point does not count: the distance has to be 0. Of several texts
// under the point the first in the list wins.
void LabelTextCommand::onHitResult(const HitRequest &, std::vector<HitResult> hits)
{
    const auto isUnder
        = [](const HitResult &hit) { return as<TextElement>(hit.element) && hit.distanceToElement == 0; };
    const auto hit = std::ranges::find_if(hits, isUnder);
    _hit = hit == hits.end() ? nullptr : hit->element;
}

// Relies on onHitResult() having run by the time the request returns. The exchange empties _hit,
// so an old hit cannot pass for the answer to the next request.
ElementPtr LabelTextCommand::textAt(Point point)
{
    onHitRequest({.pagePoint = point, .elementTypes = filter::kText, .inputType = _requiredCommandInput});
    return std::exchange(_hit, nullptr);
}

void LabelTextCommand::onPagePointClicked(Point point)
{
    if (!drawing())
        return;
    // Checked before the hit, so with an invalid size a tap neither places a text nor picks one.
    if (!hasValidInputValue(kFontSize))
        return notifyInformation(textOf("Command_Error_InvalidTextSize"));
    if (const ElementPtr text = textAt(point))
        edit(text);
    else
        place(point);
}

void LabelTextCommand::place(Point point)
{
    // Trimming is for the test alone: a text of nothing but blanks is refused, while blanks around
    // a word are placed as typed.
    const QString text = getSetting<QString>(kText);
    if (text.trimmed().isEmpty())
        return notifyInformation(textOf("LabelTextCommand_Error"));
    // Without this _text would still be the text edited before, and the next command would go on
    // with that one instead of placing another.
    stopEditing();
    const auto label = newText(text, getSetting<float>(kFontSize), point, *edgeStyleSet());
    label->angle = getSetting<float>(kAngle);
    label->finalizeGeometry();
    // The add can be refused, by the message for a duplicate. The command then stays unexecuted.
    if (!_changes.add(*drawing(), label))
        return notifyInformation(textOf("LabelText_DuplicateError"));
    drawingUpdate(DrawingChange::Annotation);
    executeCommand(true);
}

void LabelTextCommand::executeCommand(bool)
{
    if (isReadyToExecute())
        TemplatingCommand::executeCommand(true);
}

bool LabelTextCommand::isAsSet(const TextElement &text, const QString &key) const
{
    // The remainder is the shortest way between the two angles, in radians. A setting of 6.28 and
    // a text at 0 are about 0.003 apart, not 6.28.
    if (key == kAngle)
        return std::abs(std::remainder(getSetting<float>(kAngle) - text.angle, geometry::kTwoPi))
            <= kEqualityTolerance;
    if (key == kFontSize)
        return getSetting<float>(kFontSize) == text.textFontSize();
    // A key other than the three counts as set already, so it does not get as far as apply(),
    // which takes what is neither angle nor size for the text.
    return key != kText || getSetting<QString>(kText) == text.text;
}

void LabelTextCommand::apply(TextElement &text, const QString &key) const
{
    if (key == kAngle) {
        const float angle = getSetting<float>(kAngle);
        // rotate() wants the turn that is still missing, not the new angle: from 0.5 to 0.8 it
        // turns by 0.3 about the centre. A text that is not valid just has the angle stored.
        if (text.isValid())
            text.rotate(text.center(), angle - text.angle);
        else
            text.angle = angle;
    } else if (key == kFontSize) {
        chooseFontSize(text, getSetting<float>(kFontSize));
        measure(text);
    } else {
        text.text = getSetting<QString>(kText);
        measure(text);
    }
    text.finalizeGeometry();
}

void LabelTextCommand::onSettingSet(const QString &key)
{
    TextElement *text = edited();
    // A value that the text already has is no change. This also holds for the values that
    // showSettings() copies from the text.
    if (!text || !isCurrent() || isAsSet(*text, key))
        return;
    if (key == kFontSize && !hasValidInputValue(kFontSize))
        return notifyInformation(textOf("Command_Error_InvalidTextSize"));
    const QScopedValueRollback applying(_isApplying, true);
    takeBackUnfinished(key);
    // The undo may have brought back the very value that is wanted. When a size goes from 7 to 8
    // and quickly back to 7, the undo is enough and no step is recorded.
    if (isAsSet(*text, key))
        return;
    // Recorded before apply() touches the text, so that the state to return to is the old one.
    _changes.modify(_text, drawingContext()->find(_text->uuid).container);
    apply(*text, key);
    // For the next command, whose takeBackUnfinished() compares the key and the time.
    _changedKey = key;
    _changedAt = Clock::now();
    drawingUpdate(DrawingChange::Geometry);
    executeCommand(true);
}

// Each key of a number reaches the command. Together they are one step.
void LabelTextCommand::takeBackUnfinished(const QString &key)
{
    constexpr auto kPause = 2s; // between two numbers
    CommandUndoRedo &history = drawingContext()->undoRedo;
    if (history.undoCommands().empty() || &history.undoCommands().back()->row() != &row())
        return;
    const auto &last = static_cast<const LabelTextCommand &>(*history.undoCommands().back());
    // Typing 12 sends 1 and then 12. The second change finds the first one less than two seconds
    // old, on the same text and key, and undoes it, so the step left leads from the original value
    // straight to 12. The time counts from the last change, so a long number may take longer in
    // all.
    if (last._text == _text && last._changedKey == key && Clock::now() - last._changedAt < kPause)
        history.undo();
}

void LabelTextCommand::onPointerDown(Point point, const HitResult *)
{
    onPointerCancel();
    const ElementPtr under = textAt(point);
    // Pressing on another text picks it at once, and the same movement can go on to drag it.
    if (under && under != _text)
        edit(under);
    // A press beside the texts sets no start point: moves then just highlight, and the pointer up
    // does nothing.
    if (under)
        _dragStart = _dragEnd = point;
}

void LabelTextCommand::onPointerMove(Point point, std::chrono::milliseconds)
{
    constexpr double kShortestDrag = 1; // centimetres
    if (_dragStart.isValid()) {
        // Once set it stays set for this drag. A text dragged 5 cm away and back to 0.5 cm from
        // the start moves by 0.5 cm, while a tap that slips by 0.5 cm moves nothing.
        _isDragged = _isDragged || _dragStart.distance(point) > kShortestDrag;
        _dragEnd = point;
        selectionChanged(false);
    } else if (const ElementPtr under = textAt(point)) {
        selectionRollOverElement(under, ElementPointType::None, {});
    } else {
        clearRolloverElements();
    }
}

void LabelTextCommand::onPointerUp(Point point, std::chrono::milliseconds time)
{
    if (!_dragStart.isValid())
        return;
    // Takes in the final point first. The way and the flag are then read before onPointerCancel()
    // clears the points.
    onPointerMove(point, time);
    const Point way = _dragEnd - _dragStart;
    const bool isMoved = std::exchange(_isDragged, false);
    onPointerCancel();
    TextElement *text = edited();
    if (!text || !isMoved)
        return;
    _changes.modify(_text, drawingContext()->find(_text->uuid).container);
    text->offset(way.x, way.y);
    text->finalizeGeometry();
    drawingUpdate(DrawingChange::Geometry);
    executeCommand(true);
}

void LabelTextCommand::onPointerCancel()
{
    _dragStart = _dragEnd = {};
    _isDragged = false;
}

void LabelTextCommand::undo()
{
    TemplatingCommand::undo();
    refreshRunning();
}

void LabelTextCommand::redo()
{
    TemplatingCommand::redo();
    refreshRunning();
}

void LabelTextCommand::refreshRunning() const
{
    const auto running = session().commands.current();
    // Without a picked text the settings belong to the next text to place and must stay as they
    // are.
    if (running && &running->row() == &row())
        if (auto &command = static_cast<LabelTextCommand &>(*running); command._text)
            command.showSettings();
}

// Offered while a text is edited, and leads back to placing new ones.
void LabelTextCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    stopEditing();
}

void LabelTextCommand::updateInputRequirementAndHint()
{
    // The step matches maxSteps(): 2 while a text is edited, else 1.
    notifyHint(edited() ? textOf("LabelTextEditCommand_Hint1") : description(), edited() ? 2 : 1);
}

void LabelTextCommand::preview(DisplayList &list) const
{
    if (!_isDragged || !edited())
        return;
    // The text itself stays put until the pointer goes up. A clone is moved instead, so a
    // cancelled drag has nothing to restore.
    const ElementPtr moved = _text->clone();
    const Point way = _dragEnd - _dragStart;
    moved->offset(way.x, way.y);
    addPreview(list, {moved}, session().units());
}

// Shows a default wording while none has been entered. The angle setting is not applied here.
ElementPtr LabelTextCommand::previewElement() const
{
    const QString text = getSetting<QString>(kText);
    return newText(
        text.isEmpty() ? textOf("PreviewPopup_Default_TextElement") : text, getSetting<float>(kFontSize),
        {0, 0}, *edgeStyleSet());
}

QString LabelTextCommand::quickActionDescription() const
{
    return textOf("QuickActionLabel_Text")
        .arg(getSetting<QString>(kText), session().units().formatAngle(getSetting<float>(kAngle)));
}

LogProperties LabelTextCommand::parameters() const
{
    // place() has ended the edit by the time a new text is added, so the entry is empty for a
    // placement.
    return {{"textElement", _text ? _text->toShortString() : QString()}};
}

} // namespace vardel
