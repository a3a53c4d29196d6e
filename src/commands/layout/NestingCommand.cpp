/*
 * Builds pieces from the pages that the user picks and lays them out on slabs of the chosen
 * product. nest() leads through the steps: it fills a shared Nesting, has a worker build the
 * shapes page by page, has another call lay them out together, and passes the result to finish().
 * After each wait it stops if the command is no longer current, so an abandoned run does not reach
 * finish(). When finish() accepts the result, report() tells the user what was done and what
 * failed.
 */
#include "commands/layout/NestingCommand.h"

#include "adornments/Adornments.h"
#include "core/TextOf.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/BusySession.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "shapes/ShapeBuilder.h"
#include "shapes/SlabBuilder.h"
#include "storage/Drawings.h"

namespace vardel {

const CommandRow NestingCommand::kRow
    = commandRow<NestingCommand>("NestingCommand", CommandGroup::Slab, "nest");

std::span<const SettingRow> NestingCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"thickness", 5.08f},
           {"width", 381.f},
           {"height", 190.5f},
           {"reserveSplashMode", false},
           {"layoutTemplateMode", false},
           {"layoutClusterMode", false},
           {"layoutSlabProductUuid"}};
    return rows;
}

// What one run needs and produces. The coroutine and the workers share it through a shared_ptr, so
// it stays alive for a worker even when the coroutine has ended.
struct NestingCommand::Nesting {
    Work work;
    SlabProduct product;
    SlabShapes shapes;
    QList<QUuid> drawings; // whose pieces are replaced
    QStringList shapeErrors, slabErrors;
    std::vector<std::pair<LayoutEntity::Slab, int>> numbers; // that the slabs had before
    int slabsAdded = 0, shapesAdded = 0, unassignedShapesAdded = 0;
    std::size_t tooLarge = 0; // pieces
};

void NestingCommand::executeCommand(bool)
{
    await([this] { return nest(); });
}

QCoro::Task<> NestingCommand::nest()
{
    const LayoutChoice choice = co_await designer().layoutAssistant();
    if (!isCurrent())
        co_return;
    const SlabProduct *product = layout() ? layout()->findSlabProductByUuid(choice.slabProduct) : nullptr;
    if (choice.drawings.empty() || !product) {
        editShapes();
        co_return;
    }
    const auto nesting = std::make_shared<Nesting>();
    // A copy, as the pointer leads into the session's layout, which may change during the waits
    // below.
    nesting->product = *product;
    {
        // The block ends the busy state before finish() and the messages.
        const BusySession busy(session());
        begin(nesting->work);
        for (const auto &drawing : choice.drawings) {
            const auto page = std::find_if(
                nesting->work.pages.begin(), nesting->work.pages.end(),
                [&](const DrawingEntity &page) { return page.id == drawing->entity.id; });
            // A chosen page that begin() has not put into the work is passed over.
            if (page == nesting->work.pages.end())
                continue;
            *page = drawing->entity; // one at a time: large pages take a while to copy
            // The worker gets a pointer into work.pages, so that list must not change its size
            // while the worker runs.
            co_await onWorker(&buildShapes, nesting, &*page);
            if (!isCurrent())
                co_return;
        }
        co_await onWorker(&layOut, nesting, session().store, jobContext()->entity.id);
        if (!isCurrent())
            co_return;
    }
    // If the result is not accepted, there is neither a report nor an execution, but editShapes()
    // still follows.
    if (finish(nesting->work)) {
        report(*nesting);
        LayoutCommand::executeCommand(false);
    }
    editShapes();
}

// Asked when a page gave neither pieces nor errors. The order matters: a reference page is named
// as such whatever it holds, then come edges without a closed outline, then lines of which none is
// an edge, and last a page without lines.
static QString whyNoPieces(const DrawingEntity &page, const EdgeStyleSetEntity &styles)
{
    if (page.isReferenceOnly)
        return textOf("NestingCommand_ReferencePage");
    if (hasEdges(page.elements, styles))
        return textOf("NestingCommand_OpenOutline");
    const bool hasLines = std::ranges::any_of(
        page.elements, [](const ElementPtr &element) { return isLive(*element) && element->isLinear(); });
    return hasLines ? textOf("Check_NoStoneHelp").arg(styles.getReferenceEdgeStyle().name)
                    : textOf("NestingCommand_EmptyPage");
}

void NestingCommand::buildShapes(std::shared_ptr<Nesting> nesting, const DrawingEntity *nested)
{
    const DrawingEntity &page = *nested;
    const BuildOptions options{.isTemplateLayout = nesting->work.configuration.isTemplateLayout()};
    const BuildResult built = buildShapesFromDrawing(page, *nesting->work.styles, options);
    // Edges that cannot be built leave the pieces that were laid out before.
    if (!built.shapes.empty() || page.isReferenceOnly
        || !hasEdges(flattenElements(page.elements), *nesting->work.styles))
        nesting->drawings << page.id;
    // Pages are built one after another, each awaited before the next, so adding to the shared
    // lists needs no lock.
    nesting->shapes.insert(nesting->shapes.end(), built.shapes.begin(), built.shapes.end());
    for (const BuildError &error : built.errors) {
        const bool isOpen = error.error == "ShapeBuilder_ExtraElementsFound"; // whose text points at marks
        nesting->shapeErrors << page.displayName() + ": "
                + textOf(isOpen ? "NestingCommand_OpenOutline" : error.error);
    }
    // Without this a page that gives nothing and reports nothing would leave the user without a
    // reason.
    if (built.shapes.empty() && built.errors.empty())
        nesting->shapeErrors << page.displayName() + ": " + whyNoPieces(page, *nesting->work.styles);
}

void NestingCommand::layOut(std::shared_ptr<Nesting> nesting, Store store, QUuid job)
{
    Work &work = nesting->work;
    LayoutEntity &layout = work.layout;
    // Called with -1 before the work and with 1 after it, so the totals are differences. Three
    // slabs before and five after give -3 + 5 = 2. A total can be negative, as when unassigned
    // pieces find a slab.
    const auto count = [&](int sign) {
        nesting->slabsAdded += sign * int(layout.slabs.size());
        nesting->unassignedShapesAdded += sign * int(layout.unassignedSlabShapes.size());
        for (const LayoutEntity::Slab &slab : layout.slabs)
            nesting->shapesAdded += sign * int(slab->shapes.size());
    };
    count(-1);
    // Taken before the removals below, since the catch block returns to it.
    const LayoutEntity before = layout;
    for (const QUuid drawing : nesting->drawings)
        layout.removeAllShapesForJobDrawing(drawing);
    // Nobody can nest a deleted page again. One that isn't there may still come from the cloud.
    const auto deletedPages = drawings::query(store, job, {EntityStatus::Deleted});
    // If the pages cannot be read, the message is kept for the report and the nesting goes on,
    // with the pieces of deleted pages left in place.
    if (!deletedPages)
        nesting->slabErrors << deletedPages.message;
    else
        for (const DrawingEntity &page : *deletedPages)
            layout.removeAllShapesForJobDrawing(page.id);
    // Without new pieces the removals above still stand, so a page that has since been emptied
    // loses its old ones.
    if (!nesting->shapes.empty()) {
        try {
            nesting->tooLarge = layoutShapesOnSlab(
                                    layout, nesting->product, nesting->shapes, {work.pages, *work.styles},
                                    work.configuration)
                                    .size();
        } catch (const std::exception &error) {
            logException("Service.Layout", nesting->product.name, error);
            nesting->slabErrors << textOf("NestingCommand_NotLaidOut");
            layout = before; // with the pieces that these were to replace
            // Keeps report() from announcing pieces that were not laid out.
            nesting->shapes.clear();
        }
    }
    for (const LayoutEntity::Slab &slab : layout.slabs) {
        slab->completeShapeSetup(*work.styles);
        // The number is noted next to the slab itself, so that report() can compare it with the
        // one that the slab has by then.
        if (slab->slabSequence != SlabElement::kInvalidSlabSequence) // else it is new
            nesting->numbers.emplace_back(slab, slab->slabSequence);
    }
    count(1);
}

void NestingCommand::report(const Nesting &nesting)
{
    // parameters() returns these. nest() calls report() before the base class executes the
    // command, so they are filled by then.
    _layoutParams
        = {{"productName", nesting.product.name},
           {"slabsAdded", QString::number(nesting.slabsAdded)},
           {"shapesAdded", QString::number(nesting.shapesAdded)},
           {"unassignedShapesAdded", QString::number(nesting.unassignedShapesAdded)},
           {"slabErrors", QString::number(nesting.slabErrors.size())},
           {"shapeErrors", QString::number(nesting.shapeErrors.size())}};
    // Stays silent at zero, which is also the count after a failed layout.
    if (const std::size_t pieces = nesting.shapes.size())
        notifySuccess(
            textOf("NestingCommand_Success").arg(QString::number(pieces), pieces == 1 ? "piece" : "pieces"));
    if (!nesting.shapeErrors.isEmpty())
        notifyError(textOf("NestingCommand_ShapeErrors") + nesting.shapeErrors.join('\n') + '\n');
    if (!nesting.slabErrors.isEmpty())
        notifyError(textOf("NestingCommand_SlabErrors") + nesting.slabErrors.join('\n') + '\n');
    if (nesting.tooLarge)
        notifyWarning(textOf("NestingCommand_Unplaced").arg(nesting.tooLarge));
    // One popup however many slabs have a new number: a single slab that went from 3 to 2 is
    // enough.
    if (std::ranges::any_of(
            nesting.numbers, [](const auto &slab) { return slab.first->slabSequence != slab.second; }))
        designer().popup(UxDesignerPopupType::Issue, name(), textOf("NestingCommand_NewNumbers"));
}

} // namespace vardel
