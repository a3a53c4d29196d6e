#pragma once

#include "ui/designer/ActionTable.h"

namespace vardel {

// What the menus and bars of the templating page offer, in their order.
std::span<const ActionRow> templatingMenus();

} // namespace vardel
