// Drop-ins that are made of a page or a drawing
#include "commands/dropin/DropInAddCommand.h"
#include "core/TextOf.h"
#include "exchange/PageCopies.h"
#include "model/elements/DropInElement.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/FileQuestion.h"
#include "ui/dropins/SaveDropIn.h"
#include "ui/import/ImportAssistant.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QPointer>

namespace vardel {

namespace {

using Page = TemplatingPageModel;

// Meant for a worker: it gets the page as a shared snapshot and touches nothing of the user
// interface. Both outcomes travel back in the Response, the finished drop-in or a message for the
// user.
Response<DropinEntity> dropInOfPage(std::shared_ptr<const DrawingEntity> shown, const QString &name)
{
    // A copy, because the snapshot is const and shared, while the next step changes the page it
    // works on.
    DrawingEntity page = *shown;
    page.finalizeForRendering();
    DropinEntity dropIn = pageToDropIn(page);
    dropIn.name = name; // the page alone does not know its number
    // The test comes after the conversion, so it judges what the drop-in holds and not what the
    // page held.
    if (dropIn.dropInElement->elements()->empty())
        return {RequestResult::Invalid, textOf("DropIn_EmptyPage")};
    return dropIn;
}

// Has the user file it, and goes on with placing it.
QCoro::Task<> fileAndPlace(QPointer<Page> page, DropinEntity dropIn, bool isUsedUnsaved)
{
    // The dialog lives in the frame of this coroutine, so it is still there to be read once the
    // wait for the user is over.
    SaveDropIn dialog(page->services().store, page->services().settings, *page->toasts(), std::move(dropIn));
    if (isUsedUnsaved)
        dialog.cancelText = textOf("SaveDropIn_UseOnce");
    const bool isShown = co_await page->showDialog("SaveDropInDialog", dialog);
    // The page comes first, since it may have gone while the dialog was open. A drop-in that was
    // not stored ends here after savePage(), which passes false, but goes on to be placed after
    // importDxf(), which passes true.
    if (!page || !isShown || (dialog.savedId().isNull() && !isUsedUnsaved))
        co_return;
    const auto command = page->session()->commands.createCommand(DropInAddCommand::kRow.type, true);
    // Without an id there is nothing in the store to refer to, so the command gets the drop-in
    // itself. The cast relies on the command having been created with the type of
    // DropInAddCommand.
    if (dialog.savedId().isNull())
        static_cast<DropInAddCommand &>(*command).use(dialog.dropIn);
    else
        command->setSetting("resourceId", dialog.savedId());
}

void savePage(Page &page)
{
    start("save a page as drop-in", [page = QPointer(&page)]() -> QCoro::Task<> {
        // Snapshot and name are both taken before the first wait, while the page is known to
        // exist; the worker then needs neither the page nor its drawing.
        const std::shared_ptr<const DrawingEntity> shown = page->drawing()->snapshot();
        const QString name = page->pageName();
        const Response<DropinEntity> dropIn = co_await onWorker(&dropInOfPage, shown, name);
        if (!page)
            co_return;
        if (dropIn)
            co_await fileAndPlace(page, *dropIn, false);
        else
            page->toasts()->warning(textOf("DropIn_Empty"), dropIn.message);
    });
}

void importDxf(Page &page)
{
    start("import a drop-in", [page = QPointer(&page)]() -> QCoro::Task<> {
        const QStringList suffixes{"dxf"};
        const QStringList files
            = co_await askForFiles(page->shell().dialogs, FileQuestion::OpenFile, suffixes);
        if (!page || files.isEmpty())
            co_return;
        // Store, units and styles are copied into the coroutine, which leaves the assistant
        // independent of a page that closes meanwhile.
        const Store store = page->services().store;
        const Units units = page->session()->units();
        const EdgeStyles styles = page->session()->job->edgeStyleSet;
        ImportAssistant assistant(store, units, styles, files, ImportAssistant::DropIn);
        const bool isWanted = co_await assistant.run(page->shell().dialogs);
        if (!page || !isWanted)
            co_return;
        co_await fileAndPlace(page, *std::move(assistant.made.dropIn), true);
    });
}

} // namespace

// Saving needs the right to templating on top of an open page; the import below asks only for the
// page.
static bool canSavePage(Page &page)
{
    return page.hasPage() && page.may(FeatureType::Templating);
}

std::vector<ActionCode> dropInActions()
{
    return {
        {"dropInSavePage", savePage, canSavePage},
        {"dropInImportDxf", importDxf, &Page::hasPage},
    };
}

} // namespace vardel
