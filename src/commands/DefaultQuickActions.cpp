/*
 * Joins the default quick actions of four commands into one list, sharp fillets first and drop-ins
 * last, and stamps each with the type of the given units.
 */
#include "commands/DefaultQuickActions.h"

#include "commands/dropin/DropInAddCommand.h"
#include "commands/fillet/FilletRadiusCommand.h"
#include "commands/fillet/FilletSharpCommand.h"
#include "commands/offset/OffsetElementCommand.h"
#include "core/Units.h"
#include "session/settings/UserSettings.h"

namespace vardel {

std::vector<QuickAction> defaultQuickActions(const Store &store, const Units &units)
{
    std::vector<QuickAction> actions = FilletSharpCommand::createDefaultQuickActions();
    for (const std::vector<QuickAction> &more :
         {FilletRadiusCommand::createDefaultQuickActions(units),
          OffsetElementCommand::createDefaultQuickActions(units),
          DropInAddCommand::defaultQuickActions(store, units)})
        actions.insert(actions.end(), more.begin(), more.end());
    // Runs after the joining, so that it also covers the sharp fillets, whose factory is given no
    // units.
    for (QuickAction &action : actions)
        action.nameUnit = int(units.type());
    return actions;
}

} // namespace vardel
