// Pages that come from files
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/Importer.h"
#include "exchange/PageCopies.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/WorkSign.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QFileInfo>
#include <QPointer>

namespace vardel {

namespace {

using Page = TemplatingPageModel;

Response<ImportedPages> makePagesOf(Importer file, EdgeStyles styles, DxfChoices choices)
{
    return std::move(file).makePages(styles, choices);
}

QCoro::Task<> addPagesFrom(QPointer<Page> page, QStringList files)
{
    const std::weak_ptr<SessionContext> opened = page->session();
    const WorkSign sign(page->session());
    const Store store = page->services().store;
    const EdgeStyles styles = page->session()->job->edgeStyleSet;
    const auto isHere = [&] { return page && page->session() == opened.lock(); };
    std::vector<Importer> arrived;
    for (const QString &path : files) {
        Response<Importer> file = co_await onWorker(&Importer::read, store, path, styles);
        if (!isHere())
            co_return;
        if (file)
            arrived.push_back(std::move(*file));
        else
            page->toasts()->error(textOf("Import_Title"), file.message);
    }
    const DxfChoices choices = proposeChoices(arrived, page->session()->units());
    QUuid first;
    for (Importer &file : arrived) {
        const bool isJob = file.isJob();
        const QString name = QFileInfo(file.path()).fileName();
        Response<ImportedPages> made = co_await onWorker(&makePagesOf, std::move(file), styles, choices);
        if (!isHere())
            co_return;
        const auto count = made->pages.size();
        Response<DrawingList> added(made.result, made.message);
        if (made)
            added = co_await addPagesToJob(opened, std::move(made->pages));
        if (first.isNull() && !added->empty())
            first = added->front()->entity.id;
        if (made && isJob)
            logEvent(
                "Template.Job", {{"Import", {}}},
                {{"fileName", name}, {"drawingCount", QString::number(count)}});
        if (!isHere())
            co_return;
        if (!added)
            page->toasts()->error(textOf("Import_Title"), added.message);
    }
    if (first.isNull())
        co_return;
    if (const auto drawing = page->session()->job->findDrawing(first))
        page->showNew(drawing);
    emit page->session()->events.jobChanged();
}

void insertFrom(Page &page, FileQuestion::Kind kind, const QStringList &suffixes)
{
    start("insert pages", [page = QPointer(&page), kind, suffixes]() -> QCoro::Task<> {
        const QStringList files = co_await askForFiles(page->shell().dialogs, kind, suffixes);
        if (page)
            page->importFiles(files);
    });
}

void insertFromDxf(Page &page)
{
    insertFrom(page, FileQuestion::OpenFiles, {"dxf"});
}

void insertFromFile(Page &page)
{
    insertFrom(page, FileQuestion::OpenFile, {"trovic", "trovip", "kvdc", "kvd"});
}

} // namespace

void TemplatingPageModel::importFiles(QStringList files)
{
    if (files.isEmpty() || !takesFiles())
        return;
    if (files.size() == 1 && isJobFile(kindOfFile(files.front())))
        return insertFromJob(files.front());
    sortFiles(files);
    start("import files", [page = QPointer(this), files]() -> QCoro::Task<> {
        co_await addPagesFrom(page, files);
    });
}

void TemplatingPageModel::importOpenedFiles()
{
    const QStringList files = shell().takeFiles();
    const bool isOneJob = files.size() == 1 && isJobFile(kindOfFile(files.front()));
    if (isOneJob || services().store.user->access.canCreateJob())
        importFiles(files);
    else
        toasts()->warning(textOf("Import_Title"), textOf("Import_NoRight"));
}

std::vector<ActionCode> importActions()
{
    return {
        {"insertFromDxf", insertFromDxf, &Page::canTemplate},
        {"insertFromFile", insertFromFile, &Page::canTemplate},
    };
}

} // namespace vardel
