/*
 * Moves the whole set by the "offset" setting toward one of four sides. A tap is compared with the
 * centre of the set's bounding box to get a direction, and the matching unit vector in kAway,
 * times the offset, shifts the elements. The direction is kept for the log, and the visual aid
 * marks ways from the same centre.
 */
#include "commands/multi/MultiOffsetCommand.h"

#include "core/TextOf.h"
#include "model/elements/Lists.h"
#include "model/elements/ReferencePointElement.h"

namespace vardel {

std::span<const SettingRow> MultiOffsetCommand::settingRows()
{
    static const SettingRow rows[] = {{"offset", 5.08f}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "offset"}};

const CommandRow MultiOffsetCommand::kRow
    = commandRow<MultiOffsetCommand>("MultiOffsetCommand", CommandGroup::Multi, "offElement", kInputs);

MultiOffsetCommand::MultiOffsetCommand(SessionContext &session, const CommandRow &row)
    : SetCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::PagePointWithElementOverlay;
}

void MultiOffsetCommand::updateVisualAidInfo()
{
    const Point centre = boundingBoxOf(set()).center();
    markWays(
        DesignCommandVisualAidType::AllQuadrants, std::make_shared<ReferencePointElement>(centre), centre,
        ElementPointType::Origin);
}

void MultiOffsetCommand::onPagePointClicked(Point point)
{
    const ElementList moved = set();
    if (moved.empty() || !point.isValid())
        return;
    if (!hasValidInputValue("offset"))
        return notifyInformation(textOf("Command_Error_InvalidOffset"));
    const float offset = getSetting<float>("offset");
    // The direction is the index, so the order must match the enum. At index 2 an offset of 5.08
    // moves the elements by (5.08, 0); the side coordinate stays unchanged.
    static constexpr Point kAway[] = {{-1, 0}, {0, -1}, {1, 0}, {0, 1}}; // by direction
    static_assert(std::size(kAway) == int(geometry::QuadrantIndicator::Top) + 1);
    _direction = geometry::getQuadrantIndicator(boundingBoxOf(moved).center(), point);
    const Point away = kAway[int(_direction)];
    changeSet([&](Element &element) { element.offset(away.x * offset, away.y * offset); });
    executeCommand(true);
}

LogProperties MultiOffsetCommand::parameters() const
{
    static constexpr const char *kNames[] = {"Undefined", "Left", "Bottom", "Right", "Top"};
    // Names sit one place higher than in the enum, since Undefined takes slot 0.
    static_assert(std::size(kNames) == int(geometry::QuadrantIndicator::Top) + 2);
    return SetCommand::parameters() + LogProperties{{"direction", kNames[int(_direction) + 1]}};
}

} // namespace vardel
