/*
 * Lays out the pieces of the job's slabs anew, one slab product after another. executeCommand()
 * fills a shared Work, a worker changes the layout in it, and finish() gets the result if the
 * command is still current. Products that failed are collected by name on the way and shown in one
 * warning.
 */
#include "commands/layout/OptimizeShapesOnSlabForJobCommand.h"

#include "core/TextOf.h"
#include "session/BusySession.h"
#include "shapes/SlabBuilder.h"

namespace vardel {

const CommandRow OptimizeShapesOnSlabForJobCommand::kRow = commandRow<OptimizeShapesOnSlabForJobCommand>(
    "OptimizeShapesOnSlabForJobCommand", CommandGroup::SlabRelayout, "nest");

std::span<const SettingRow> OptimizeShapesOnSlabForJobCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"thickness", 2.f},
           {"width", 381.f},
           {"height", 190.5f},
           {"reserveSplashMode", false},
           {"layoutTemplateMode", false},
           {"layoutClusterMode", false}};
    return rows;
}

// What one product's pieces cannot do leaves them as they lie, and does not keep the others from it.
void OptimizeShapesOnSlabForJobCommand::optimizeShapesAcrossSlabs(std::shared_ptr<Work> work)
{
    LayoutEntity &layout = work->layout;
    // Listed before the loop, as the layout changes while the products are worked through.
    const QStringList products = layout.uniqueProductUuids();
    for (const QString &uuid : products) {
        const SlabProduct *product = layout.findSlabProductByUuid(uuid);
        if (!product)
            continue;
        try {
            // The product is passed as a copy, because the pointer leads into the very layout that
            // the call changes.
            relayoutShapesOnSlabsForSlabProduct(
                layout, SlabProduct(*product), {work->pages, *work->styles}, work->configuration);
        } catch (const std::exception &error) {
            logException("Service.Layout", product->name, error);
            work->failedProducts << product->name;
        }
    }
    // Slabs that the new layout has left empty go after the last product, so the setup below runs
    // on those that stay.
    layout.removeEmptySlabs();
    for (const LayoutEntity::Slab &slab : layout.slabs)
        slab->completeShapeSetup(*work->styles);
}

void OptimizeShapesOnSlabForJobCommand::executeCommand(bool)
{
    if (!layout())
        return;
    const auto optimize = [this]() -> QCoro::Task<> {
        const BusySession busy(session());
        const auto work = std::make_shared<Work>();
        begin(*work);
        co_await onWorker(&optimizeShapesAcrossSlabs, work);
        if (!isCurrent())
            co_return;
        // Comes before finish(), so the user hears of the failed products even when the result is
        // not accepted.
        if (!work->failedProducts.isEmpty())
            notifyWarning(
                textOf("OptimizeShapesOnSlabForJobCommand_NotLaidOut").arg(work->failedProducts.join(", ")));
        if (finish(*work))
            LayoutCommand::executeCommand(false);
        editShapes();
    };
    await(optimize);
}

} // namespace vardel
