#pragma once

#include "storage/Store.h"

#include <vector>

namespace vardel {

struct QuickAction;
class Units;

// The quick actions of a new user, in the order shown.
std::vector<QuickAction> defaultQuickActions(const Store &store, const Units &units);

} // namespace vardel
