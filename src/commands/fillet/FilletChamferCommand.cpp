/*
 * Joins two elements with a straight line set back from their corner by the setting "offset". join
 * first runs both to a sharp corner, then cuts each back by the offset, and the two new ends
 * become the ends of the line. An invalid corner, or an offset as long as the shortest length in
 * question or longer, gives an empty result.
 */
#include "commands/fillet/FilletChamferCommand.h"

#include "core/TextOf.h"
#include "model/elements/Fillet.h"
#include "session/SessionContext.h"

namespace vardel {

std::span<const SettingRow> FilletChamferCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"offset", 5.08f},
           {"offsetImperialFavorites", cornerSizes(false)},
           {"offsetMetricFavorites", cornerSizes(true)}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "offset"}};

const CommandRow FilletChamferCommand::kRow = commandRow<FilletChamferCommand>(
    "FilletChamferCommand", CommandGroup::Fillet, "chamfer", kInputs, "offset");

FilletChamferCommand::FilletChamferCommand(SessionContext &session, const CommandRow &row)
    : FilletCommand(session, row, {"offset", "Command_Error_InvalidOffset", "FilletChamferCommand_Error3"})
{
}

// Cuts the element back from the corner, where it ends, and answers its new end.
static Point cutBack(Element &element, Point corner, float offset)
{
    // Asked before the cut, while the element still ends at the corner.
    const bool isStart = corner.distance(element.start()) < corner.distance(element.end());
    element.adjustNearestEndToOffsetFromPoint(corner, offset);
    element.finalizeGeometry();
    return isStart ? element.start() : element.end();
}

std::optional<ElementPtr> FilletChamferCommand::join(
    Element &first, Point at1, Element &second, Point at2) const
{
    const float offset = getSetting<float>("offset");
    const Point corner = cornerOf(first, second, at2);
    // Measured before the sharp fillet changes the elements, so that lengthening one does not make
    // room for a larger offset. With lines drawn 3 and 8 long, an offset of 3 is refused, however
    // far they were extended to meet.
    const float drawn = std::min(first.length(), second.length());
    createSharpFillet(first, at1, second, at2);
    // Where they cross, less may stay than was drawn.
    if (!corner.isValid() || offset >= std::min({drawn, first.linearLength(), second.linearLength()}))
        return {};
    const Point end1 = cutBack(first, corner, offset), end2 = cutBack(second, corner, offset);
    return std::make_shared<LineElement>(end1, end2);
}

QString FilletChamferCommand::quickActionDescription() const
{
    return textOf("QuickActionFilletChamfer").arg(lengthText("offset"));
}

} // namespace vardel
