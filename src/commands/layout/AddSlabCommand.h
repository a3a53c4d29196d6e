/*
 * Declares the command that adds slabs and remembers them for the log.
 */
#pragma once

#include "session/LayoutCommand.h"

namespace vardel {

// Adds empty slabs of a product that the user chooses.
class AddSlabCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    bool isAutoRun() const override { return true; }
    // Nothing has to be picked beforehand, as executeCommand() itself asks for the product.
    bool isReadyToExecute() const override { return true; }
    void executeCommand(bool shouldContinue) override;

protected:
    LogProperties parameters() const override { return buildParameterList("slab", _slabs); }

private:
    void add(const SlabProduct &product);

    // Those that add() has created, in that order.
    ElementList _slabs;
};

} // namespace vardel
