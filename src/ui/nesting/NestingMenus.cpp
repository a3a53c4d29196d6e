#include "ui/nesting/NestingMenus.h"

namespace vardel {

std::span<const ActionRow> nestingMenus()
{
    // clang-format off
    static const ActionRow table[] = {
        // App bar
        acts("start", "home", "home"),
        acts("history", "undo", "undo"),
        acts("history", "redo", "redo"),

        // Menus
        acts("menuFile", "jobProperties", "description"),
        acts("menuFile", "jobDetails", "assignment"),
        first(acts("menuFile", "closeJob", "close")),
    };
    // clang-format on
    return table;
}

} // namespace vardel
