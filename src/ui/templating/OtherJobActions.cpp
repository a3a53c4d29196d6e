// Pages of other jobs, and of files with whole jobs
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/PageCopies.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/WorkSign.h"
#include "ui/templating/OtherJobPages.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QPointer>

namespace vardel {

using Page = TemplatingPageModel;

// Those of a file are nobody else's.
static std::vector<DrawingEntity> takePages(const DrawingList &pages, const QHash<int, int> &styles)
{
    // The entities are moved out, not copied, so the list passed in holds emptied pages afterwards
    // and must not be used again.
    std::vector<DrawingEntity> taken;
    for (const auto &page : pages)
        replaceEdgeStyles(taken.emplace_back(std::move(page->entity)), styles);
    return taken;
}

static QCoro::Task<> insertPages(QPointer<Page> self, QString file)
{
    // Only a weak hold, so that waiting here does not keep a session alive that the user has left.
    // It also tells later whether the page still shows the same one.
    const std::weak_ptr<SessionContext> opened = self->session();
    OtherJobPages other(self->services(), *self->session()->job, file);
    co_await self->showDialog("OtherJobDialog", other);
    if (!self || self->session() != opened.lock() || !other.isConfirmed)
        co_return;
    const WorkSign sign(self->session());
    // Remembered apart from the page, which may be gone when the copying ends while the shell is
    // still there.
    const QPointer<Shell> shell(&self->shell());
    const QUuid target = self->session()->job->entity.id;
    DrawingList picked = other.pages()->picked();
    // Without a style map the open job has all styles that are used, so nothing is replaced.
    const QHash<int, int> styles = other.styles() ? other.styles()->replacements() : QHash<int, int>();
    Response<DrawingList> added(RequestResult::Unavailable);
    if (file.isEmpty()) {
        QList<QUuid> ids;
        for (const auto &page : picked)
            ids << page->entity.id;
        const QUuid source(other.jobId());
        // Read before letGo(), which sets removes back to false: a move would become a copy
        // otherwise.
        const bool isMove = other.removes;
        // The ids are enough for the worker, and this list would keep the pages alive past
        // letGo().
        picked.clear();
        other.letGo(); // while the worker copies: taking a large job apart takes its time
        added = co_await copyPagesToJob(opened, source, ids, isMove, styles);
    } else {
        std::vector<DrawingEntity> pages = takePages(picked, styles);
        added = co_await addPagesToJob(opened, std::move(pages));
    }
    if (self && !added)
        self->toasts()->error(textOf("OtherJob_NotCopied"), added.message);
    if (shell && shell->session && shell->session != opened.lock()
        && shell->session->job->entity.id == target) // the user has left the job and is back already
        co_await shell->session->job->loadDrawings();
    if (!self || added->empty())
        co_return;
    logEvent(
        "Template.Job", {{"Import", {}}},
        {{"fileName", other.fileName()}, {"drawingCount", QString::number(added->size())}});
    // Only the session that the pages were meant for jumps to the first of them.
    if (self->session() == opened.lock())
        self->showNew(added->front());
}

void TemplatingPageModel::insertFromJob(const QString &file)
{
    // An empty file leads to the choice of a stored job. The QPointer lets insertPages() notice
    // that the page has gone while it waited.
    start("insert pages of a job", [self = QPointer(this), file]() -> QCoro::Task<> {
        co_await insertPages(self, file);
    });
}

static void insertFromStoredJob(Page &page)
{
    page.insertFromJob();
}

std::vector<ActionCode> otherJobActions()
{
    return {{"insertFromJob", insertFromStoredJob, &Page::canTemplate}};
}

} // namespace vardel
