// Files of the open job for customer, shop and saw
#include "core/FailureText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/SlabQuestion.h"
#include "ui/designer/UnstoredRecords.h"
#include "ui/designer/WorkSign.h"

#include <QPointer>

namespace vardel {

namespace {

using Page = DesignerPageModel;
using enum FeatureType;

// What is made, for a worker
struct Order {
    const Export *which;
    Store store;
    ExportOptions options;
    QUuid jobId;
    // Stays null for an export into a folder, where make() takes the id of each page instead.
    QUuid pageOrLayout = {}; // that is exported, unless it is the job
    QList<QUuid> pages = {}; // that were picked; none: all
    QString target = {}; // a file, or a folder with one for each page
    // read() lays these over the job from the store, so they have to be collected before the order
    // goes to a worker.
    UnstoredRecords unstored = {};
};

// Files and errors can both be filled: if one of three picked pages fails, there are two files and
// one error.
struct Outcome {
    QStringList files, missing, errors;
};

// Loads the job afresh for whyNothing(), slabProblems() and make(), so that none of them touches
// the page's own objects from a worker. Throws when the job can't be loaded: whyNothing() turns
// that into a reason, slabProblems() into silence, and make() lets it pass to its caller.
ExportJob read(const Order &order)
{
    Response<LoadedJob> loaded = SessionContext::loadJob(order.store, order.jobId);
    if (!loaded)
        throw std::runtime_error(loaded.message.toStdString());
    // Has to come first, as the next line moves the job away.
    order.unstored.putInto(*loaded);
    ExportJob job(std::move(*loaded), order.store, order.options);
    if (!order.pages.isEmpty())
        std::erase_if(job.pages, [&](const DrawingEntity &page) { return !order.pages.contains(page.id); });
    return job;
}

// One for each page that was picked
bool savesFolder(const Export &which)
{
    return which.subject == Export::Page && which.offer.pickPages;
}

// Why there is nothing to save; empty when there is something.
QString whyNothing(Order order)
try {
    const ExportJob job = read(order);
    // For an export of a page or of the whole job no layout matches, and the index passed below is
    // the number of layouts, one past the last. With three layouts, that is 3.
    const auto layout = std::ranges::find(job.layouts, order.pageOrLayout, &LayoutEntity::id);
    const char *reason = order.which->offer.whyNothing(job, std::size_t(layout - job.layouts.begin()));
    return reason ? textOf(reason) : QString();
} catch (const std::exception &error) {
    return failureText(error);
}

Outcome make(Order order)
{
    // Read once for all files, so every page of a folder comes from the same state of the job.
    const ExportJob job = read(order);
    Outcome outcome;
    // A failure is noted and the next page still gets its turn. A file with something missing
    // counts as saved.
    const auto save = [&](QUuid id, const QString &path) {
        const Response<QStringList> saved = saveExport(*order.which, job, id, path);
        if (saved) {
            outcome.files << path;
            outcome.missing += *saved;
        } else {
            outcome.errors << saved.message;
        }
    };
    if (!savesFolder(*order.which)) {
        save(order.pageOrLayout, order.target);
        return outcome;
    }
    // read() has already cut the pages down to those picked. The names come from the same function
    // as those that save() gives to the file question, which warns of old files by these names.
    for (const DrawingEntity &page : job.pages)
        save(
            page.id,
            order.target + '/'
                + suggestedFileName(*order.which, job.job, order.options.fileNameFormat, &page));
    return outcome;
}

// The user has left the job meanwhile: only what went wrong is worth a word on the page that shows now.
void tellLater(const Order &order, const Outcome &outcome)
{
    Shell &shell = *Shell::instance();
    if (!outcome.errors.isEmpty())
        emit shell.warned(textOf("Save_Failed"), outcome.errors.join('\n'));
    if (!outcome.missing.isEmpty())
        emit shell.warned(
            textOf(QString("Saved_") + order.which->name),
            textOf("Save_Missing").arg(outcome.missing.join(", ")));
}

// One export can show two messages: with two pages saved and a third failed, the saved files are
// listed first, then the error.
void tell(Page &page, const Order &order, const Outcome &outcome)
{
    // One saved file is enough for a success, even if others failed.
    if (order.which->offer.event)
        logEvent(
            order.which->offer.eventArea,
            {{order.which->offer.event, outcome.files.isEmpty() ? "Failure" : "Success"}});
    const QString title = textOf(QString("Saved_") + order.which->name);
    // A silent export leaves out only the good news; missing things and errors are still told.
    if (!outcome.files.isEmpty() && outcome.missing.isEmpty() && !order.which->offer.isSilent)
        page.toasts()->fileSaved(title, outcome.files.join('\n'));
    else if (!outcome.missing.isEmpty())
        page.toasts()->warning(title, textOf("Save_Missing").arg(outcome.missing.join(", ")));
    if (!outcome.errors.isEmpty())
        page.toasts()->error(textOf("Save_Failed"), outcome.errors.join('\n'));
}

// The layout that is active at this moment. Another one may be after a co_await, so callers ask
// again instead of keeping the first.
std::shared_ptr<LayoutContext> layoutOf(const Page &page)
{
    return page.session()->job->layouts().active();
}

QString slabProblems(Order order)
try {
    // With its namespace, the name means the function outside that takes three arguments; the bare
    // name given to onWorker() below means this one.
    return vardel::slabProblems(*order.which, read(order), order.pageOrLayout);
} catch (const std::exception &) {
    return {}; // whoever saves the file tells
}

// Slabs that are not as they should be go to the shop only when the user says so.
QCoro::Task<bool> areSlabsWanted(QPointer<Page> page, Order order)
{
    // The order is a copy, so what is filled in here doesn't reach save(), which collects it again
    // before the file is made.
    QStringList problems;
    if (order.which->offer.asksAboutIssues && layoutOf(*page)->hasIssues())
        problems << textOf("Nesting_SeparatedHalves");
    {
        // The block ends the sign before the user is asked anything.
        const WorkSign sign(page->session());
        order.unstored = co_await unstoredRecords(page->session());
        if (!page)
            co_return false;
        order.pageOrLayout = layoutOf(*page)->entity.id;
        problems << co_await onWorker(&slabProblems, order);
    }
    // An empty text stands for no problem, or for a job that couldn't be read. Left in the list,
    // it would bring up a question without content.
    problems.removeAll(QString());
    if (!page || problems.isEmpty())
        co_return !page.isNull();
    const PromptText question = slabQuestion(problems.join('\n'));
    const PopupResult answer = co_await page->prompt(question);
    // Any other answer than the primary one, such as closing the question, keeps the file from
    // being made.
    co_return !page.isNull() && answer == PopupResult::Primary;
}

// Asks for the pages where there is a choice, and where the file goes.
QCoro::Task<> save(QPointer<Page> page, const Export *which)
{
    const Shell &shell = *Shell::instance();
    // The options are copied once, so the suggested names and the files made later follow the same
    // settings even if these change meanwhile.
    Order order{which, page->services().store, shell.exportOptions(), page->session()->job->entity.id};
    const bool isFolder = savesFolder(*which);
    QStringList forFolder;
    if (which->offer.pickPages) {
        const DrawingSelectArgs choice(
            DrawingSelectMode::Multiple, textOf(which->offer.pickPages),
            isFolder ? QString() : textOf("Save_PickHint"), true);
        const DrawingList picked = co_await page->session()->designer().selectDrawings(choice);
        if (!page || picked.empty())
            co_return;
        for (const auto &drawing : picked) {
            // With pages picked into one file only the ids are needed; a folder also needs the
            // name of each file to come.
            order.pages << drawing->entity.id;
            if (isFolder)
                forFolder << suggestedFileName(
                    *which, page->session()->job->entity, order.options.fileNameFormat, &drawing->entity);
        }
    } else if (which->subject == Export::Page) {
        order.pageOrLayout = page->drawing()->entity.id;
    } else if (which->subject == Export::Layout) {
        order.pageOrLayout = layoutOf(*page)->entity.id;
    }
    // Asked before any question about slabs or files, so that nobody chooses a place for a file
    // that can't be made. The page is checked after both waits, because the worker needs only the
    // order.
    if (which->offer.whyNothing) {
        order.unstored = co_await unstoredRecords(page->session());
        const QString reason = co_await onWorker(&whyNothing, order);
        if (!page)
            co_return;
        if (!reason.isEmpty()) {
            page->toasts()->error(textOf("Save_Failed"), reason);
            co_return;
        }
    }
    if (which->hasSlabs()) {
        const bool isWanted = co_await areSlabsWanted(page, order);
        if (!isWanted)
            co_return;
    }

    const QString name = suggestedFileName(
        *which, page->session()->job->entity, order.options.fileNameFormat,
        which->subject == Export::Page ? &page->drawing()->entity : nullptr);
    // A folder question takes the whole names of the new files, any other the bare suffix:
    // "Kitchen.pdf" gives "pdf".
    const QStringList suffixes = isFolder ? forFolder : QStringList(name.section('.', -1));
    const auto kind = isFolder ? FileQuestion::Folder : FileQuestion::SaveFile;
    const QStringList target = co_await askForFiles(page->shell().dialogs, kind, suffixes, name);
    if (!page || target.isEmpty())
        co_return;
    order.target = target.front();
    // The user may have turned to another layout while the question was open; the one active now
    // is exported.
    if (which->subject == Export::Layout)
        order.pageOrLayout = layoutOf(*page)->entity.id;
    Outcome outcome;
    {
        const WorkSign sign(page->session());
        try {
            // Collected again, since more may have been changed while the questions were open.
            order.unstored = co_await unstoredRecords(page->session());
            outcome = co_await onWorker(&make, order);
        } catch (const std::exception &error) {
            logException("InternalError", which->name, error);
            outcome.errors << failureText(error);
        }
    }
    // The worker finishes even if the page is gone by now, so the result then goes to the shell.
    page ? tell(*page, order, outcome) : tellLater(order, outcome);
}

// The action of an export, for users with one of these rights, and with one more if there is one
ActionCode saves(
    const char *name, std::initializer_list<FeatureType> rights, std::optional<FeatureType> oneMore = {})
{
    // The export is looked up when the table is built, not at each click. The action holds the
    // page weakly, because the coroutine can outlive it.
    return {
        name,
        [which = findExport(name)](Page &page) {
            start(which->name, [page = QPointer(&page), which]() -> QCoro::Task<> {
                co_await save(page, which);
            });
        },
        [which = findExport(name), rights = std::vector(rights), oneMore](Page &page) {
            // Exports of the whole job need a drawing too, only those of a layout do without. One
            // of the rights is enough, but the extra one is needed besides: saveJobPdf takes
            // SharePdf and ShareDxf, saveJobZip any one of its three.
            return (which->subject == Export::Layout ? page.isOpen() : page.drawing() != nullptr)
                && (!oneMore || page.may(*oneMore))
                && std::ranges::any_of(rights, [&](FeatureType right) { return page.may(right); });
        }};
}

} // namespace

std::vector<ActionCode> exportActions()
{
    return {
        saves("savePageDxf", {ShareDxf}),
        saves("savePagePdf", {SharePdf}),
        saves("savePageJpg", {SharePdf}),
        saves("savePageExchange", {ShareExchange}),
        saves("saveJobPdf", {SharePdf}, ShareDxf),
        saves("saveManifest", {SharePdf}),
        saves("saveJobZip", {ShareDxf, SharePdf, ShareExchange}),
        saves("saveJobCollection", {ShareExchange}),
        saves("saveShopSheet", {SharePdf}),
        saves("saveLayoutManifest", {SharePdf}),
        saves("saveCutSheet", {SharePdf}),
        saves("saveManufacturingZip", {SharePdf}),
    };
}

} // namespace vardel
