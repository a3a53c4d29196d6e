/*
 * Holds one open job with its settings, commands and designer, from loading to the last save.
 * loadJob() reads and completes the data, open() or openNewJob() builds the session around it, and
 * close() or whenSaved() waits for what is still to be written. The job is set only after
 * construction, so code here that may run without one tests for it.
 */
#include "session/SessionContext.h"

#include "core/Logger.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DesignCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/PageWriter.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Jobs.h"
#include "storage/LoadedJob.h"
#include "storage/UserState.h"

namespace vardel {

Response<LoadedJob> SessionContext::loadJob(const Store &store, QUuid id)
{
    // Changes may still be queued; without the wait an older state would be read.
    waitForStoredPages();
    Response<LoadedJob> job = jobs::load(store, id);
    if (!job)
        return job;
    const auto styles = job->edgeStyles ? job->edgeStyles : store.user->firstOrDefaultEdgeStyleSet();
    const auto isOfJob = [&](QUuid id) {
        return std::ranges::any_of(job->drawings, [=](const auto &page) { return page.id == id; });
    };
    for (LayoutEntity &layout : job->layouts) {
        if (layout.isReadable())
            completeLayout(layout, *styles, isOfJob);
    }
    return job;
}

std::shared_ptr<SessionContext> SessionContext::open(
    const SessionServices &services, LoadedJob loaded, bool isMemoryOnly)
{
    auto session = std::make_shared<SessionContext>(services);
    // The job's record is moved out first; load() then takes the rest of what was loaded.
    session->job = std::make_unique<JobContext>(*session, std::move(loaded.job), isMemoryOnly);
    session->job->load(std::move(loaded));
    return session;
}

std::shared_ptr<SessionContext> SessionContext::openNewJob(const SessionServices &services)
{
    auto session = std::make_shared<SessionContext>(services);
    JobEntity job;
    job.id = QUuid::createUuid();
    session->job = std::make_unique<JobContext>(*session, std::move(job), false);
    // The style set is known only once the JobContext exists, so the new record gets its id
    // afterwards.
    session->job->entity.edgeStyleSetId = session->job->edgeStyleSet->id;
    session->job->load({});
    return session;
}

SessionContext::SessionContext(const SessionServices &services)
    : store(services.store)
    , settings(services.settings)
    , userSettings(services.userSettings)
    , commands(*this, services.commands)
{
    // With events as the context, the connection ends when that member is destroyed.
    QObject::connect(&settings.general, &SettingsGroup::changed, &events, [this](const QString &key) {
        if (!job)
            return;
        if (AppSettings::isUnitKey(key))
            for (const auto &layout : job->layouts().list())
                layout->updateValidation(); // its figures name sizes
        if (key != "themeMode")
            return;
        job->updateDrawingThumbnails();
        // Only thumbnails that were already made are painted again.
        for (const auto &layout : job->layouts().list())
            if (!layout->thumbnail.isNull())
                layout->updateThumbnail();
    });
    QObject::connect(
        &settings.designerTemplate, &SettingsGroup::changed, &events, [this](const QString &key) {
            if (key == "edgeStylesShowing" && job)
                job->updateDrawingThumbnails();
        });
    QObject::connect(&work, &TaskQueue::started, &events, &SessionEvents::workStarted);
    QObject::connect(&work, &TaskQueue::progress, &events, &SessionEvents::workProgress);
    QObject::connect(&work, &TaskQueue::idle, &events, &SessionEvents::workCompleted);
}

// Waits for the queue unless the job is kept in memory only or the user has left it; a job left
// behind is let go without blocking.
SessionContext::~SessionContext()
{
    if (job && job->isMemoryOnly)
        return;
    if (job && _isLeft) // the user is elsewhere by now
        job->letGo();
    else
        waitForStoredPages(); // the database may be closed next
}

// Takes a weak pointer, so waiting does not keep the session open. If it closes meanwhile, the
// answer is an empty Response.
QCoro::Task<Response<>> SessionContext::whenSaved(std::weak_ptr<SessionContext> session)
{
    if (const auto open = session.lock(); open && open->job)
        open->job->saveAgain();
    // A save may be added while the worker waits, so the job is asked again after each round. The
    // strong pointer lives only within a round and is released before the next wait.
    for (;;) {
        co_await onWorker(&waitForStoredPages);
        const auto open = session.lock();
        if (!open || !open->job)
            co_return Response<>();
        if (!open->job->isSaving())
            co_return open->job->saved();
    }
}

bool SessionContext::isSaved() const
{
    return !job || job->isSaved();
}

Response<> SessionContext::close()
{
    // Comes before the wait, so no command is left running while the job is being saved.
    commands.cancelCommand();
    return job ? job->waitUntilSaved() : Response<>();
}

Units SessionContext::units() const
{
    return settings.units();
}

// Moves the busy state along: the old designer is released before the new one is told. Null stands
// for the headless designer and marks the session as left, which the destructor and the saver's
// retries go by.
void SessionContext::attach(Designer *designer)
{
    if (isBusy())
        _designer->busy(false);
    _designer = designer ? designer : &Designer::headless();
    _isLeft = !designer;
    if (isBusy())
        _designer->busy(true);
}

// Calls are counted, so each true needs its false. After two calls with true, one with false still
// leaves one piece of work open, and the designer hears only of a change of the whole.
void SessionContext::setBusy(bool isBusy)
{
    const bool wasBusy = this->isBusy();
    _busy += isBusy ? 1 : -1;
    if (this->isBusy() != wasBusy)
        _designer->busy(isBusy);
}

} // namespace vardel
