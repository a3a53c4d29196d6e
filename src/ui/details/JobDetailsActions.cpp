// What is noted about the open job beside its pages
#include "core/Logger.h"
#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/JobDetailsContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/JobDetails.h"
#include "ui/designer/ActionTable.h"
#include "ui/details/DetailsSources.h"
#include "ui/details/JobDetails.h"

#include <QPointer>

namespace vardel {

namespace {

using Page = DesignerPageModel;

QCoro::Task<> showDetails(QPointer<Page> page)
{
    logEvent("App.Action", {{"Show", "JobDetailsDialog"}});
    const auto session = page->session();
    JobContext &job = *session->job;
    const Store store = session->store;
    const QUuid named = job.entity.jobDetailsId;
    const auto sources = co_await onWorker(&DetailsSources::read, store);
    Response<QUuid> known = co_await onWorker(&jobDetails::find, store, job.entity);
    if (!page || page->session() != session)
        co_return;

    const auto refuse
        = [&](const QString &reason) { page->toasts()->error(textOf("Details_Title"), reason); };
    if (!sources || !known)
        co_return refuse(sources ? known.message : sources.message);
    if (job.entity.jobDetailsId != named) // after a second tap
        known = job.entity.jobDetailsId;
    if (known->isNull()) {
        JobDetailsContext made(job, {});
        const Response<> response = made.save();
        if (!response && response.result != RequestResult::Unauthorized) // who may only look sees empty ones
            co_return refuse(response.message);
        known = made.entity.id;
    }
    job.entity.jobDetailsId = *known; // stored with the job's next change: who only looks changes nothing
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
