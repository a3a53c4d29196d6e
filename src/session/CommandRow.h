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

// An input that the command bar shows for a command, in the order shown.
struct CommandInputRow {
    enum Kind {
        Choice, // one of `most`; texts are Input_<setting>_<number>
        NewElement, // a button: what is captured next starts apart
        Toggle, // a switch
        Length, // centimetres, typed on a keypad with favourites (see getFloatFavorites)
        PlainLength, // the same without favourites
        Number, // up to `most`
        Angle, // radians, set on a dial
        Text, // typed in a dialog with favourites
        FontSize, // a named size, or any other up to `most`
        DropIn, // the id of a drop-in, chosen from those stored
        Execute // a button that executes the command
    };

    Kind kind;
    const char *setting; // that it changes; its text is Input_<setting>, or Input_<command>_<setting>
    int most = 0;
    const char *icon = "";
    // Shown only while that setting of the command, a mode, has one of these values: bit 0 stands for 0.
    const char *mode = nullptr;
    unsigned modes = 0;
};

// How the user ends a command without another one, by a button of the command bar or Escape.
enum class CommandEnd {
    Cancel,
    Done, // there is nothing to take back
    None // it rests on its page
};

// What a command is beside its code; each command states its own. Type names are stored in settings and quick
// actions and never change.
struct CommandRow {
    const char *type;
    CommandGroup group;
    const char *icon;
    std::shared_ptr<DesignCommand> (*make)(SessionContext &, const CommandRow &);
    std::span<const SettingRow> (*settings)(); // what commands of this type remember, with the defaults
    std::span<const CommandInputRow> inputs = {};
    // The settings that a quick action keeps, with a space between; "" for none. Null: it cannot be one.
    const char *quickActionKeys = nullptr;
    CommandEnd end = CommandEnd::Cancel;
};

template <class C>
constexpr CommandRow commandRow(
    const char *type, CommandGroup group, const char *icon, std::span<const CommandInputRow> inputs = {},
    const char *quickActionKeys = nullptr, CommandEnd end = CommandEnd::Cancel)
{
    return {
        type,
        group,
        icon,
        [](SessionContext &session, const CommandRow &row) -> std::shared_ptr<DesignCommand> {
            return std::make_shared<C>(session, row);
        },
        &C::settingRows,
        inputs,
        quickActionKeys,
        end};
}

} // namespace vardel
