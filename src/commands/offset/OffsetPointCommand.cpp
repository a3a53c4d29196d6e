/*
 * Moves one end of a line sideways while the other end stays, or shifts a reference point. A
 * snapped point is first checked for being movable: mouse moves only highlight it, while a tap
 * picks it or explains why not. The offset itself then uses the point remembered in the selection
 * to tell which end of the line has to turn.
 */
#include "commands/offset/OffsetPointCommand.h"

#include "commands/base/PagePieces.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "session/SessionContext.h"

namespace vardel {

std::span<const SettingRow> OffsetPointCommand::settingRows()
{
    static const SettingRow rows[] = {{"offset", 5.08f}, {"duplicateMode", true}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "duplicateMode"}, {CommandInputRow::Length, "offset"}};

const CommandRow OffsetPointCommand::kRow = commandRow<OffsetPointCommand>(
    "OffsetPointCommand", CommandGroup::Offset, "offPoint", kInputs, "offset duplicateMode");

OffsetPointCommand::OffsetPointCommand(SessionContext &session, const CommandRow &row)
    : OffsetCommand(session, row, filter::kOffsetPoint, Input::ElementOnPointWithoutIntersections)
{
}

// An end of a line or of a seam, or a reference point. Sinks keep their corners.
static bool canBeMoved(const HitResult &hit)
{
    const bool isEnd = hit.pointType == ElementPointType::Start || hit.pointType == ElementPointType::End;
    if (hit.element->type() == ElementType::ReferencePoint)
        return !hit.container;
    // A line within a container passes only if that is a seam and the point is near the seam's own
    // end, so joints between its members stay put.
    return isEnd && hit.element->type() == ElementType::Line
        && (!hit.container
            || (hit.container->type() == ElementType::SeamLine
                && hit.container->isCloseToEndpoint(hit.point)));
}

void OffsetPointCommand::onSnapPointSelected(const HitResult &found, const HitRequest &request)
{
    const HitResult hit = memberOfSeam(found);
    if (request.isMouseMove) {
        clearRolloverElements();
        if (canBeMoved(hit))
            selectionRollOverElement(hit.element, hit.pointType, hit.point);
    } else if (hasOffset()) {
        // A mouse move over an unfit point stays silent; only a tap is answered.
        if (!canBeMoved(hit))
            return notifyInformation(textOf("OffsetPointCommand_Error1"));
        pick(hit);
    }
}

void OffsetPointCommand::pick(const HitResult &hit)
{
    pickElements({{hit.element, hit.container}}, hit);
}

bool OffsetPointCommand::offsetElements(const ElementList &elements, Point toward, float distance)
{
    Element &element = *elements.front();
    if (element.type() == ElementType::ReferencePoint) {
        element.offset(toward, distance);
        return true;
    }
    // The end aims at the point beside it but keeps the line's length. A line from (0, 0) to (12,
    // 0) with distance 5 upward aims at (12, 5), which is 13 away, and ends near (11.08, 4.62).
    const auto turn = [&](Point fixed, Point moving) {
        const Point beside = geometry::getOffsetLineByReferencePoint(fixed, moving, distance, toward).end;
        return geometry::calculatePoint(fixed, beside, float(fixed.distance(moving)));
    };
    // The start is tested first, and only one end moves.
    const Point picked = _selectedElements.front().point;
    if (picked.closeTo(element.start(), geometry::kPointDistanceEqualityTolerance))
        element.setStart(turn(element.end(), element.start()));
    else if (picked.closeTo(element.end(), geometry::kPointDistanceEqualityTolerance))
        element.setEnd(turn(element.start(), element.end()));
    return true;
}

QString OffsetPointCommand::quickActionDescription() const
{
    // The last argument is fixed, as this command has no setting for revising styles.
    return describeOffset(
        "QuickActionOffset_Point", session().units(), getSetting<float>("offset"),
        getSetting<bool>("duplicateMode"), false);
}

} // namespace vardel
