// Pages of other jobs, and of files with whole jobs
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/PageCopies.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/WorkSign.h"
#include "ui/templating/OtherJobPages.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QCoroTimer>
#include <QPointer>

namespace vardel {

using Page = TemplatingPageModel;

// Those of a file are nobody else's.
static QCoro::Task<DrawingList> takePages(
    std::shared_ptr<SessionContext> session, DrawingList pages, QHash<int, int> styles)
{
    DrawingList added;
    for (const auto &page : pages) {
        DrawingEntity entity = std::move(page->entity);
        entity.id = {};
        replaceEdgeStyles(entity, styles);
        if (const auto drawing = session->job->addDrawing(std::move(entity), true))
            added.push_back(drawing);
        co_await QCoro::sleepFor(std::chrono::milliseconds(0));
    }
    co_return added;
}

static QCoro::Task<> insertPages(QPointer<Page> self, QString file)
{
    const std::weak_ptr<SessionContext> opened = self->session();
    OtherJobPages other(self->services(), *self->session()->job, file);
    co_await self->showDialog("OtherJobDialog", other);
    const auto session = opened.lock();
    if (!self || !session || self->session() != session || !other.isConfirmed)
        co_return;
    const WorkSign sign(session);
    DrawingList picked = other.pages()->picked();
    const QHash<int, int> styles = other.styles() ? other.styles()->replacements() : QHash<int, int>();
    DrawingList added;
    if (file.isEmpty()) {
        QList<QUuid> ids;
        for (const auto &page : picked)
            ids << page->entity.id;
        const QUuid source(other.jobId());
        const bool isMove = other.removes;
        picked.clear();
        other.letGo(); // while the worker copies: taking a large job apart takes its time
        const Response<DrawingList> copied = co_await copyPagesToJob(session, source, ids, isMove, styles);
        if (self && !copied)
            self->toasts()->error(textOf("OtherJob_NotCopied"), copied.message);
        added = copied.value;
    } else {
        added = co_await takePages(session, picked, styles);
    }
    if (!self || added.empty())
        co_return;
    logEvent(
        "Template.Job", {{"Import", {}}},
        {{"fileName", other.fileName()}, {"drawingCount", QString::number(added.size())}});
    if (self->session() == session)
        self->showNew(added.front());
}

void TemplatingPageModel::insertFromJob(const QString &file)
{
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
