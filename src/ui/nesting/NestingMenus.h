#pragma once

#include "ui/designer/ActionTable.h"

namespace vardel {

// What the menus and bars of the nesting page offer, in their order.
std::span<const ActionRow> nestingMenus();

} // namespace vardel
