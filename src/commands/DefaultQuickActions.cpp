#include "commands/DefaultQuickActions.h"

#include "session/settings/UserSettings.h"

namespace vardel {

std::vector<QuickAction> defaultQuickActions(const Store &, const Units &)
{
    return {};
}

} // namespace vardel
