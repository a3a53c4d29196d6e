/*
 * Joins two elements with an arc whose radius comes from the setting "radius", and offers
 * ready-made quick actions for a row of radii. createRadiusFillet does the work on the elements.
 * The names of the quick actions and the description of the current setting go through the same
 * helper, so both read alike.
 */
#include "commands/fillet/FilletRadiusCommand.h"

#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/Fillet.h"
#include "session/SessionContext.h"
#include "session/settings/UserSettings.h"

namespace vardel {

std::span<const SettingRow> FilletRadiusCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"radius", 5.08f},
           {"radiusImperialFavorites", cornerSizes(false)},
           {"radiusMetricFavorites", cornerSizes(true)}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "radius"}};

const CommandRow FilletRadiusCommand::kRow = commandRow<FilletRadiusCommand>(
    "FilletRadiusCommand", CommandGroup::Fillet, "radius", kInputs, "radius");

FilletRadiusCommand::FilletRadiusCommand(SessionContext &session, const CommandRow &row)
    : FilletCommand(session, row, {"radius", "Command_Error_InvalidRadius", "FilletRadiusCommand_Error2"})
{
}

std::optional<ElementPtr> FilletRadiusCommand::join(
    Element &first, Point at1, Element &second, Point at2) const
{
    // A null arc must not be passed on as it is: an optional that holds a null pointer still
    // counts as a result, which is how FilletSharpCommand reports a corner with nothing to add.
    if (const auto arc = createRadiusFillet(first, at1, second, at2, getSetting<float>("radius")))
        return arc;
    return {};
}

static QString describe(float radius, const Units &units)
{
    return textOf("QuickActionFilletRadius").arg(units.formatWithUnit(radius));
}

QString FilletRadiusCommand::quickActionDescription() const
{
    return describe(getSetting<float>("radius"), session().units());
}

std::vector<QuickAction> FilletRadiusCommand::createDefaultQuickActions(const Units &units)
{
    // Both lists hold five values because the choice below needs arrays of one type; with
    // different sizes they would decay to pointers, which a range-based for cannot walk.
    static constexpr float kImperial[] = {2.54f, 3.81f, 5.08f, 6.35f, 7.62f}, kMetric[] = {0.5f, 1, 2, 5, 10};
    std::vector<QuickAction> actions;
    for (const float radius : units.isMetric() ? kMetric : kImperial) {
        QuickAction &action = actions.emplace_back();
        action.commandId = kRow.type;
        action.name = describe(radius, units);
        action.values["radius"] = radius;
    }
    return actions;
}

} // namespace vardel
