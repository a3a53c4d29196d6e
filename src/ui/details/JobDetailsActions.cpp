// What is noted about the open job beside its pages
#include "core/Logger.h"
#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/JobDetailsContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/Entities.h"
#include "ui/designer/ActionTable.h"
#include "ui/details/DetailsSources.h"
#include "ui/details/JobDetails.h"

#include <QPointer>

namespace vardel {

namespace {

using Page = DesignerPageModel;

// For a job that names none: those below it, else a null id.
Response<QUuid> findDetails(const Store &store, QUuid jobId)
{
    const auto below = entities::list<JobDetailsEntity>(
        store, entities::Below{jobId, {EntityType::JobDetail}, {EntityStatus::Active}});
    if (!below)
        return below;
    return below->empty() ? QUuid() : below->front().id;
}

QCoro::Task<> showDetails(QPointer<Page> page)
{
    logEvent("App.Action", {{"Show", "JobDetailsDialog"}});
    const auto session = page->session();
    JobContext &job = *session->job;
    const Store store = session->store;
    const auto sources = co_await onWorker(&DetailsSources::read, store);
    Response<QUuid> known = job.entity.jobDetailsId;
    if (known->isNull())
        known = co_await onWorker(&findDetails, store, job.entity.id);
    if (!page || page->session() != session)
        co_return;

    if (!job.entity.jobDetailsId.isNull()) // by now, after a second tap
        known = job.entity.jobDetailsId;
    const auto refuse
        = [&](const QString &reason) { page->toasts()->error(textOf("Details_Title"), reason); };
    if (!sources || !known)
        co_return refuse(sources ? known.message : sources.message);
    if (known->isNull()) {
        JobDetailsContext made(job, {});
        if (const Response<> response = made.save(); !response)
            co_return refuse(response.message);
        known = made.entity.id;
    }
    if (job.entity.jobDetailsId != *known) {
        job.entity.jobDetailsId = *known;
        job.save();
    }
    if (!job.jobDetails()) // the user is told
        co_return;
    JobDetails details({job, *sources}, page->jobTitle());
    co_await page->showDialog("JobDetailsDialog", details);
}

} // namespace

std::vector<ActionCode> jobDetailsActions()
{
    return {{"jobDetails", [](Page &page) {
                 start("job details", [page = QPointer(&page)]() -> QCoro::Task<> {
                     co_await showDetails(page);
                 });
             }}};
}

} // namespace vardel
