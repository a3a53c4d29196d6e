#pragma once

#include "session/settings/SettingRow.h"

#include <memory>
#include <span>

namespace vardel {

class DesignCommand;
class SessionContext;

enum class CommandGroup {
    Unknown,
    Capture,
    Draw,
    DropIn,
    Style,
    Erase,
    Fillet,
    Offset,
    Rotate,
    Measure,
    Label,
    Multi,
    Slab,
    SlabAdd,
    SlabRemove,
    SlabRelayout,
    EditShape,
    PhotoCapture,
    PhotoEdit,
    PhotoView
};

// One row of the command table. Type names are stored in settings and quick actions and never change.
struct CommandRow {
    const char *type;
    CommandGroup group;
    const char *icon;
    std::shared_ptr<DesignCommand> (*make)(SessionContext &, const CommandRow &); // null: not built yet
    std::span<const SettingRow> (*settings)(); // what commands of this type remember, with the defaults
};

template <class C> constexpr CommandRow row(const char *type, CommandGroup group, const char *icon)
{
    return {
        type, group, icon,
        [](SessionContext &session, const CommandRow &row) -> std::shared_ptr<DesignCommand> {
            return std::make_shared<C>(session, row);
        },
        &C::settingRows};
}

constexpr CommandRow unbuilt(const char *type, CommandGroup group, const char *icon)
{
    return {type, group, icon, nullptr, [] { return std::span<const SettingRow>(); }};
}

} // namespace vardel
