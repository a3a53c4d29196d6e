#include "commands/CommandTable.h"

#include <algorithm>

namespace vardel {

// Commands that menus and bars already name. A row here counts until the command has a file of its own.
// clang-format off
static constexpr CommandRow kUnbuilt[] = {
    unbuilt("CombinePagesCommand", CommandGroup::Unknown, "merge"),
};
// clang-format on

std::span<const CommandRow> commandTable()
{
    static const std::vector<CommandRow> table = [] {
        std::vector<CommandRow> rows = builtCommands();
        for (const CommandRow &row : kUnbuilt)
            if (std::ranges::none_of(
                    rows, [&](const CommandRow &built) { return !qstrcmp(built.type, row.type); }))
                rows.push_back(row);
        return rows;
    }();
    return table;
}

} // namespace vardel
