/*
 * Turns the set while the angle setting changes. Each new angle reaches turnTo, which takes back
 * the turn before and applies the full angle afresh about a pivot that stays fixed. The first turn
 * puts the command on the undo stack, and _isTurning tells that this step is open. It closes with
 * abandon, which reports the command as completed, or with undo.
 */
#include "commands/multi/MultiRotateCommand.h"

#include "core/Geometry.h"
#include "core/Polygon.h"
#include "model/elements/Lists.h"
#include "render/DrawingDisplay.h"
#include "session/SessionContext.h"

namespace vardel {

static const auto kAngle = QStringLiteral("angle");

std::span<const SettingRow> MultiRotateCommand::settingRows()
{
    static const SettingRow rows[] = {{"angle", 0.f}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Angle, "angle"}};

const CommandRow MultiRotateCommand::kRow
    = commandRow<MultiRotateCommand>("MultiRotateCommand", CommandGroup::Multi, "rotate_left", kInputs);

MultiRotateCommand::MultiRotateCommand(SessionContext &session, const CommandRow &row)
    : SetCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::DesignTimeValueWithElementOverlay;
}

void MultiRotateCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    setSetting(kAngle, 0.f, None); // each set starts anew
    SetCommand::initializeWithPreviousCommand(previous);
}

void MultiRotateCommand::onSettingSet(const QString &key)
{
    if (key == kAngle)
        turnTo(getSetting<float>(kAngle));
}

static void addPoints(Polygon &outline, const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        // Groups are followed down to their members. Points that an element lacks are invalid and
        // left out, as they would distort the outline.
        if (element->isDeleted)
            continue;
        if (const ElementList *members = element->elements())
            addPoints(outline, *members);
        Points points = element->snapPoints();
        points.insert(points.end(), {element->start(), element->mid(), element->end()});
        for (const Point point : points)
            if (point.isValid())
                outline.addNode(point);
    }
}

// The middle of the smallest rectangle around the set, in whatever direction it lies.
Point MultiRotateCommand::findPivot() const
{
    const ElementList elements = set();
    Polygon outline;
    // A single element adds no points here; without four corners the centre of the upright
    // bounding box is used. Corners 0 and 2 are taken as opposite ones: (0, 0) and (4, 2) give (2,
    // 1).
    if (elements.size() > 1)
        addPoints(outline, elements);
    const Points corners = outline.minimumBoundingBoxPoints();
    return corners.size() == 4 ? geometry::midPoint(corners[0], corners[2])
                               : boundingBoxOf(elements).center();
}

void MultiRotateCommand::turnTo(double radians)
{
    // _radians starts at 0, so setting the angle to 0 at the beginning opens no undo step.
    if (radians == _radians || set().empty())
        return;
    if (_isTurning) {
        _changes.undo(); // many small turns would add up their rounding
        _changes = {};
    } else {
        // Runs once for each step: the pivot is taken while the set still lies as at first, and
        // later angles share this undo entry. After 0.5, an angle of 0.75 turns the original by
        // 0.75, not the turned set by 0.25 more.
        _pivot = findPivot();
        _isTurning = true;
        pushUndo(shared_from_this());
    }
    _radians = radians;
    changeSet([this](Element &element) {
        if (_radians != 0)
            element.rotate(_pivot, _radians);
    });
}

// However it ends, a turn that was seen stays.
void MultiRotateCommand::abandon()
{
    // The exchange makes a second call do nothing, as does a command that never turned.
    if (!std::exchange(_isTurning, false))
        return;
    emit session().events.commandCompleted(this);
    journal("Template.Command", buildJournalParams());
}

void MultiRotateCommand::undo()
{
    // Cleared first, so that an abandon after this reports no completed turn.
    _isTurning = false;
    SetCommand::undo();
    if (isCurrent()) // what is turned next is a step of its own
        session().commands.createCommand(type());
}

void MultiRotateCommand::updateVisualAidInfo()
{
    // The middle of a turned set may differ from the first one, and a new pivot would make the
    // next angle jump.
    if (!_isTurning)
        _pivot = findPivot();
    DesignCommandVisualAidInfo &aid = _visualAidInfo.emplace();
    aid.type = DesignCommandVisualAidType::ListOfPoints;
    aid.selectedPoints = {_pivot};
}

void MultiRotateCommand::preview(DisplayList &list) const
{
    if (!set().empty())
        addSnapPoint(list, _pivot, DrawingStyle::Highlighted);
}

LogProperties MultiRotateCommand::parameters() const
{
    return SetCommand::parameters()
        + LogProperties{{"center", _pivot.toString()}, {"rotation", QString::number(_radians)}};
}

} // namespace vardel
