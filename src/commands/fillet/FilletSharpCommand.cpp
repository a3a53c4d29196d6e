/*
 * Brings two elements to their common corner and adds nothing between them. It has no setting, so
 * its row carries no inputs.
 */
#include "commands/fillet/FilletSharpCommand.h"

#include "core/TextOf.h"
#include "model/elements/Fillet.h"
#include "session/settings/UserSettings.h"

namespace vardel {

const CommandRow FilletSharpCommand::kRow
    = commandRow<FilletSharpCommand>("FilletSharpCommand", CommandGroup::Fillet, "sharp", {}, "");

FilletSharpCommand::FilletSharpCommand(SessionContext &session, const CommandRow &row)
    : FilletCommand(session, row, {nullptr, nullptr, "FilletCommand_Error2"})
{
}

std::optional<ElementPtr> FilletSharpCommand::join(
    Element &first, Point at1, Element &second, Point at2) const
{
    // Checked first, so that elements without a valid corner stay unchanged.
    if (!cornerOf(first, second, at2).isValid())
        return {};
    createSharpFillet(first, at1, second, at2);
    // Present but null: the corner was made and there is no element to add. An empty optional
    // would report failure.
    return ElementPtr();
}

QString FilletSharpCommand::quickActionDescription() const
{
    return textOf("QuickActionFilletSharp");
}

std::vector<QuickAction> FilletSharpCommand::createDefaultQuickActions()
{
    QuickAction action;
    action.commandId = kRow.type;
    action.name = textOf("QuickActionFilletSharp");
    return {action};
}

} // namespace vardel
