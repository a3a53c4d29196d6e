// Files of the open job for customer, shop and saw
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "exchange/PrintLabel.h"
#include "model/entities/JobDetailsEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/JobDetails.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/FileQuestion.h"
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
    QList<QUuid> pages = {}; // none: all
    QString target = {}; // a file, or a folder with one for each page
    QUuid layout = {}; // of which it is made; null: of the job or its pages
    UnstoredRecords unstored = {};

    bool is(const char *name) const { return !qstrcmp(which->name, name); }
};

struct Outcome {
    QStringList files, missing, errors;
};

bool hasDetails(const ExportJob &job)
{
    if (job.job.jobDetailsId.isNull())
        return false;
    const auto details = jobDetails::get(job.store, job.job.jobDetailsId);
    return details && details->categories && !details->categories->empty();
}

bool hasPieces(const ExportJob &job)
{
    const PrintLabelManifest pieces = jobManifest(job);
    return !pieces.printCountertops.empty() || !pieces.printBacksplashes.empty();
}

ExportJob read(const Order &order)
{
    Response<LoadedJob> loaded = SessionContext::loadJob(order.store, order.jobId);
    if (!loaded)
        throw std::runtime_error(loaded.message.toStdString());
    order.unstored.putInto(*loaded);
    ExportJob job(std::move(*loaded), order.store, order.options);
    if (!order.pages.isEmpty())
        std::erase_if(job.pages, [&](const DrawingEntity &page) { return !order.pages.contains(page.id); });
    return job;
}

// Why there is nothing to save; empty when there is something.
QString whyNothing(Order order)
try {
    const ExportJob job = read(order);
    if (order.is("saveManifest") && !hasPieces(job))
        return textOf("Save_NoPieces");
    return order.is("saveShopSheet") && !hasDetails(job) ? textOf("Save_NoDetails") : QString();
} catch (const std::exception &error) {
    return QString::fromUtf8(error.what());
}

Outcome make(Order order)
{
    const ExportJob job = read(order);
    const bool isFolder = order.is("saveShopSheet");
    Outcome outcome;
    const auto layout = std::ranges::find(job.layouts, order.layout, &LayoutEntity::id);
    const std::size_t first = order.layout.isNull() ? 0 : std::size_t(layout - job.layouts.begin());
    const std::size_t count = isFolder ? job.pages.size() : 1;
    for (std::size_t i = first; i < first + count; ++i) {
        const QString path = !isFolder ? order.target
                                       : order.target + '/'
                + suggestedFileName(*order.which, job.job, order.options.fileNameFormat, &job.pages[i]);
        const Response<QStringList> saved = saveExport(*order.which, job, i, path);
        if (saved) {
            outcome.files << path;
            outcome.missing += *saved;
        } else {
            outcome.errors << saved.message;
        }
    }
    return outcome;
}

// The user has left the job meanwhile: only what went wrong is worth a word on the page that shows now.
void tellLater(const Order &order, const Outcome &outcome)
{
    Shell &shell = *Shell::create(nullptr, nullptr);
    if (!outcome.errors.isEmpty())
        emit shell.warned(textOf("Save_Failed"), outcome.errors.join('\n'));
    if (!outcome.missing.isEmpty())
        emit shell.warned(
            textOf(QString("Saved_") + order.which->name),
            textOf("Save_Missing").arg(outcome.missing.join(", ")));
}

void tell(Page &page, const Order &order, const Outcome &outcome)
{
    const QString result = outcome.files.isEmpty() ? "Failure" : "Success";
    if (order.is("savePageDxf"))
        logEvent("Template.Drawing", {{"Export DXF", result}});
    else if (order.is("saveManufacturingZip"))
        logEvent("Layout.Share", {{"Export Manufacturing", result}});
    else if (order.is("saveLayoutManifest"))
        logEvent("Layout.Share", {{"Export PDF", result}});
    const QString title = textOf(QString("Saved_") + order.which->name);
    const bool isSilent = order.is("saveManifest"); // as long as all goes well
    if (!outcome.files.isEmpty() && outcome.missing.isEmpty() && !isSilent)
        page.toasts()->info(title, textOf("Save_Finished").arg(outcome.files.join('\n')));
    else if (!outcome.missing.isEmpty())
        page.toasts()->warning(title, textOf("Save_Missing").arg(outcome.missing.join(", ")));
    if (!outcome.errors.isEmpty())
        page.toasts()->error(textOf("Save_Failed"), outcome.errors.join('\n'));
}

std::shared_ptr<LayoutContext> layoutOf(const Page &page)
{
    return page.session()->job->layouts().active();
}

// A layout with halves of one top on several slabs goes to the saw only when the user says so.
QCoro::Task<bool> isLayoutWanted(QPointer<Page> page, const Export &which)
{
    if (qstrcmp(which.name, "saveManufacturingZip") || !layoutOf(*page)->hasIssues())
        co_return true;
    const PromptText question
        = PromptText::yesNo(textOf("ProblemFoundWithLayout_Title"), textOf("ProblemFoundWithLayout_Content"));
    const PopupResult answer = co_await page->prompt(question);
    co_return page &&answer == PopupResult::Primary;
}

// Asks for the pages where there is a choice, and where the file goes.
QCoro::Task<> save(QPointer<Page> page, const Export *which)
{
    const Shell &shell = *Shell::create(nullptr, nullptr);
    Order order{which, page->services().store, shell.exportOptions(), page->session()->job->entity.id};
    const bool isFolder = order.is("saveShopSheet");
    if (isFolder || order.is("saveManifest")) {
        const DrawingSelectArgs choice(
            DrawingSelectMode::Multiple, textOf(isFolder ? "Save_PickForShopSheet" : "Save_PickForManifest"),
            isFolder ? QString() : textOf("Save_PickHint"), true);
        const DrawingList picked = co_await page->session()->designer().selectDrawings(choice);
        if (!page || picked.empty())
            co_return;
        for (const auto &drawing : picked)
            order.pages << drawing->entity.id;
        order.unstored = co_await unstoredRecords(page->session());
        const QString reason = co_await onWorker(&whyNothing, order);
        if (!page)
            co_return;
        if (!reason.isEmpty()) {
            page->toasts()->error(textOf("Save_Failed"), reason);
            co_return;
        }
    } else if (which->subject == Export::Page) {
        order.pages << page->drawing()->entity.id;
    } else if (which->subject == Export::Layout && !co_await isLayoutWanted(page, *which)) {
        co_return;
    }

    const QString name = suggestedFileName(
        *which, page->session()->job->entity, order.options.fileNameFormat,
        which->subject == Export::Page ? &page->drawing()->entity : nullptr);
    const QStringList suffixes{name.section('.', -1)};
    const auto kind = isFolder ? FileQuestion::Folder : FileQuestion::SaveFile;
    const QStringList target = co_await askForFiles(page->shell().dialogs, kind, suffixes, name);
    if (!page || target.isEmpty())
        co_return;
    order.target = target.front();
    if (which->subject == Export::Layout)
        order.layout = layoutOf(*page)->entity.id;
    Outcome outcome;
    {
        const WorkSign sign(page->session());
        try {
            order.unstored = co_await unstoredRecords(page->session());
            outcome = co_await onWorker(&make, order);
        } catch (const std::exception &error) {
            logException("InternalError", which->name, error);
            outcome.errors << QString::fromUtf8(error.what());
        }
    }
    page ? tell(*page, order, outcome) : tellLater(order, outcome);
}

// The action of an export, for users with one of these rights
ActionCode saves(const char *name, std::initializer_list<FeatureType> rights)
{
    return {
        name,
        [which = findExport(name)](Page &page) {
            start(which->name, [page = QPointer(&page), which]() -> QCoro::Task<> {
                co_await save(page, which);
            });
        },
        [which = findExport(name), rights = std::vector(rights)](Page &page) {
            return (which->subject == Export::Layout ? page.isOpen() : page.drawing() != nullptr)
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
        saves("saveJobPdf", {SharePdf}),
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
