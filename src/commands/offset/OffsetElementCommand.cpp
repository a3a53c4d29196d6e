/*
 * Offsets one picked element, handing it with its container to the base class. When the offset is
 * made, the element's type decides whether it is resized or moved toward the point, and false is
 * returned if a shrinking arc has no room. Settings, input rows, descriptions and quick actions
 * look values up by the same setting names, so a renamed one must change in all of them.
 */
#include "commands/offset/OffsetElementCommand.h"

#include "core/Units.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "session/SessionContext.h"
#include "session/settings/UserSettings.h"

namespace vardel {

std::span<const SettingRow> OffsetElementCommand::settingRows()
{
    static const SettingRow rows[] = {{"offset", 5.08f}, {"duplicateMode", true}, {"reviseStyleMode", false}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "duplicateMode"},
       {CommandInputRow::Toggle, "reviseStyleMode"},
       {CommandInputRow::Length, "offset"}};

const CommandRow OffsetElementCommand::kRow = commandRow<OffsetElementCommand>(
    "OffsetElementCommand", CommandGroup::Offset, "offElement", kInputs,
    "offset duplicateMode reviseStyleMode");

OffsetElementCommand::OffsetElementCommand(SessionContext &session, const CommandRow &row)
    : OffsetCommand(session, row, filter::kSansLabel, Input::ElementAndReferenceOnTop)
{
}

void OffsetElementCommand::pick(const HitResult &hit)
{
    pickElements({{hit.element, hit.container}}, hit);
}

bool OffsetElementCommand::offsetElements(const ElementList &elements, Point toward, float distance)
{
    Element &element = *elements.front();
    if (const auto *arc = as<ArcElement>(&element)) {
        // An arc grows only if the point is on its concave side and at least a radius from the
        // centre. With radius 5, a point 6 away there makes it grow, and one 3 away makes it
        // shrink.
        const bool grows
            = arc->isPointOnConcaveSide(toward) && toward.distance(arc->origin()) >= arc->radius();
        // Shrinking by the whole radius would leave nothing: radius 5 and distance 5.08 end here,
        // before the element is touched.
        if (!grows && arc->radius() <= distance)
            return false;
        element.offsetAndResize(grows ? distance : -distance);
    } else if (auto *ellipse = as<EllipseElement>(&element)) {
        return offsetEllipse(*ellipse, toward, distance);
    } else if (element.isResizeable()) {
        // The point has no say here, only the distance.
        element.offsetAndResize(distance);
    } else {
        element.offset(toward, distance);
    }
    return true;
}

QString OffsetElementCommand::quickActionDescription() const
{
    return describeOffset(
        "QuickActionOffset_Element", session().units(), getSetting<float>("offset"),
        getSetting<bool>("duplicateMode"), getSetting<bool>("reviseStyleMode"));
}

std::vector<QuickAction> OffsetElementCommand::createDefaultQuickActions(const Units &units)
{
    // Both arrays need the same length, or the conditional in the loop below would yield a
    // pointer, which cannot be looped over.
    static constexpr float kImperial[] = {0.15875f, 0.3175f, 2.54f, 3.81f, 5.08f, 7.62f},
                           kMetric[] = {0.2f, 1, 2, 4, 10, 30};
    std::vector<QuickAction> actions;
    for (const float offset : units.isMetric() ? kMetric : kImperial) {
        QuickAction &action = actions.emplace_back();
        action.commandId = kRow.type;
        action.name = describeOffset("QuickActionOffset_Element", units, offset, true, false);
        action.values = {{"offset", offset}, {"duplicateMode", true}, {"reviseStyleMode", false}};
    }
    return actions;
}

} // namespace vardel
