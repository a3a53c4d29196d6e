/*
 * Waits for the user to choose a slab product, then adds as many new slabs of it as the count
 * setting says. The question runs in a coroutine that executeCommand() starts, and add() makes the
 * whole change once the answer is there.
 */
#include "commands/layout/AddSlabCommand.h"

#include "session/LayoutSequence.h"

namespace vardel {

const CommandRow AddSlabCommand::kRow
    = commandRow<AddSlabCommand>("AddSlabCommand", CommandGroup::SlabAdd, "addSlab");

std::span<const SettingRow> AddSlabCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"count", 1},
           {"thickness", 5.08f},
           {"width", 381.f},
           {"height", 190.5f},
           {"reserveSplashMode", false},
           {"layoutTemplateMode", false},
           {"layoutClusterMode", false},
           {"layoutSlabProductUuid"}};
    return rows;
}

void AddSlabCommand::executeCommand(bool)
{
    const auto ask = [this]() -> QCoro::Task<> {
        const QString chosen = co_await designer().selectSlab();
        // Another command may have started while the choice was open. This one then leaves the
        // layout alone.
        if (!isCurrent())
            co_return;
        // An answer that matches no product of the layout adds nothing.
        if (const SlabProduct *product = layout() ? layout()->findSlabProductByUuid(chosen) : nullptr)
            add(*product);
        editShapes();
    };
    await(ask);
}

void AddSlabCommand::add(const SlabProduct &product)
{
    _changes.modify(*layout());
    for (int i = getSetting<int>("count"); i > 0; --i) {
        const auto slab = SlabElement::createSlabForProduct(product);
        if (getSetting<bool>("reserveSplashMode"))
            slab->configuration = SlabConfiguration::ReserveSplashRow;
        layout()->addSlab(slab);
        _slabs.push_back(slab);
    }
    // Once for the whole batch, when the last slab is in the layout.
    updateSlabSequence(*layout());
    layoutUpdate(LayoutChange::SlabAdd, true);
    LayoutCommand::executeCommand(false);
}

} // namespace vardel
