/*
 * Runs the choice between local and cloud versions from reading the conflicts to storing the
 * decisions. Opening a job loads its conflicts on a worker and fills the list model, whose change
 * of current conflict then triggers a comparison. Updating sends the decisions to a worker and
 * either closes the dialog or leaves what was not stored in the list. Members are touched only
 * outside the worker functions, which get the store and their input as arguments. After each wait
 * the code checks that the dialog still exists before using it.
 */
#include "ui/home/conflicts/ConflictDialog.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/entities/DrawingEntity.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Drawings.h"
#include "storage/Entities.h"
#include "storage/HeldJob.h"
#include "storage/Jobs.h"
#include "ui/JobName.h"

#include <QPointer>

namespace vardel {

namespace {

struct Conflicts {
    std::shared_ptr<const HeldJob> held;
    ConflictedJob job;
    std::vector<EntityConflict> list;
};

// Entity types that give no value here are left out of the list by load.
std::optional<EntityConflictType> typeOf(EntityType type)
{
    switch (type) {
    case EntityType::Job:
        return EntityConflictType::Job;
    case EntityType::Drawing:
        return EntityConflictType::Drawing;
    case EntityType::Layout:
        return EntityConflictType::Layout;
    case EntityType::JobDetail:
        return EntityConflictType::Note;
    case EntityType::Photo:
        return EntityConflictType::Attachment;
    default:
        return {};
    }
}

// Runs on a worker. The hold on the job is taken before the first query and travels with the
// result, so it spans reading and deciding.
Response<Conflicts> load(const Store &store, QUuid jobId)
{
    auto held = std::make_shared<const HeldJob>(store.db, jobId);
    auto stored = conflicts::query(store, jobId);
    if (!stored)
        return stored;
    if (!stored->localJob)
        return entities::notFound();
    const Response<std::vector<DrawingEntity>> pages = drawings::queryNames(store, *stored->localJob);
    if (!pages)
        return pages;
    Conflicts result{std::move(held), {std::move(*stored->localJob), {}}, {}};
    for (const DrawingEntity &page : *pages)
        result.job.pageNames[page.id] = page.displayName();
    for (const ConflictSummary &summary : stored->conflicts) {
        const auto type = typeOf(summary.typeId);
        if (!type)
            continue;
        EntityConflict conflict{summary.id, *type, summary.local.name};
        // A deletion on either side counts, whichever side it is.
        conflict.isDeletion
            = EntityStatus::Deleted == summary.local.status || EntityStatus::Deleted == summary.cloud.status;
        if (*type == EntityConflictType::Job) {
            conflict.displayName = textOf(conflict.isDeletion ? "Conflicts_WholeJob" : "Conflicts_JobData");
        } else if (*type == EntityConflictType::Note) {
            conflict.displayName = textOf("Conflicts_Details");
        } else if (*type == EntityConflictType::Drawing) {
            const auto page = std::ranges::find(*pages, summary.id, &DrawingEntity::id);
            // A page that is not among the job's pages gets the number after their count: with 4
            // pages it becomes 5.
            conflict.pageNumber = page == pages->end() ? int(pages->size()) + 1 : page->sequenceIndex;
            conflict.displayName = result.job.pageNames.value(summary.id, summary.local.name);
        }
        if (conflict.displayName.isEmpty())
            conflict.displayName = textOf("Conflicts_Unnamed");
        result.list.push_back(std::move(conflict));
    }
    return result;
}

struct Resolved {
    QList<QUuid> ids;
    int failures = 0;
    QString reason; // of the last failure
    bool isJobDeleted = false;
};

// Each conflict is stored on its own, so one failure does not stop the rest. Only the ids that
// succeeded are returned, and undecided conflicts count neither as stored nor as failed.
Resolved resolve(const Store &store, QUuid jobId, const std::vector<EntityConflict> &conflicts)
{
    Resolved result;
    for (const EntityConflict &conflict : conflicts) {
        if (conflict.resolution == Resolution::None)
            continue;
        if (const Response<> answer = conflicts::resolve(store, conflict.id, conflict.resolution)) {
            result.ids << conflict.id;
            continue;
        } else {
            ++result.failures;
            result.reason = answer.message;
        }
        logError(
            "Service.Database",
            QString("Conflict resolution for job %1 failed").arg(conflict.id.toString(QUuid::WithoutBraces)),
            {{"reason", result.reason}});
    }
    (void)jobs::updateSummary(store, jobId); // whether the list still marks the job
    // The job is read after the decisions are stored, because one of them may have deleted it. If
    // reading fails, it counts as not deleted.
    const Response<JobEntity> job = jobs::get(store, jobId);
    result.isJobDeleted = job && job->isDeleted();
    return result;
}

} // namespace

ConflictDialog::ConflictDialog(Services &services)
    : _services(services)
{
    // Every change of the current conflict leads to a comparison, including those that the model
    // reports from reset and remove.
    connect(&_conflicts, &ConflictListModel::currentChanged, this, &ConflictDialog::compare);
}

QString ConflictDialog::jobName() const
{
    if (!_job)
        return {};
    return nameOf(_job->entity);
}

void ConflictDialog::open(QUuid jobId)
{
    start("read conflicts", [this, jobId]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        Response<Conflicts> conflicts = co_await onWorker(&load, store, jobId);
        if (!self)
            co_return;
        if (!conflicts)
            co_return emit notOpened(conflicts.message);
        _held = std::move(conflicts->held);
        // The job must be in place before the list is reset below, since the reset starts a
        // comparison that dereferences it. The old comparison is cleared first, so nothing of the
        // previous job stays visible.
        _job = std::make_shared<const ConflictedJob>(std::move(conflicts->job));
        _isJobDeleted = false;
        _comparison = {};
        emit compared();
        _conflicts.reset(std::move(conflicts->list));
        setState(false, {});
        emit opened();
    });
}

void ConflictDialog::compare()
{
    // Only one comparison loop runs at a time; further calls just raise the counter. If a second
    // conflict is chosen during the first comparison, the counter goes from 1 to 2, the result for
    // 1 is dropped and the loop runs again for 2.
    if (++_wanted; std::exchange(_isComparing, true))
        return; // the one that is chosen when the worker is done comes next
    start("compare versions", [this]() -> QCoro::Task<> {
        const QPointer self(this);
        int compared = 0;
        while (compared != _wanted) {
            compared = _wanted;
            ConflictComparison comparison;
            if (const EntityConflict *current = _conflicts.current()) {
                // Conflict, job and units are copied into the coroutine, because the list or the
                // job may be replaced during the wait. The shared pointer also keeps the job alive
                // for the reference given to the worker.
                const EntityConflict conflict = *current;
                const Store store = _services.store;
                const auto job = _job;
                const Units units = _services.settings.units();
                comparison = co_await onWorker(&compareVersions, store, std::cref(*job), conflict, units);
                if (!self)
                    co_return;
            }
            if (compared == _wanted)
                _comparison = std::move(comparison);
        }
        // Cleared before the signal, so that a listener that causes another comparison can start a
        // new loop.
        _isComparing = false;
        emit this->compared();
    });
}

void ConflictDialog::update()
{
    // When every conflict is still open, or the list is empty, there is nothing to store.
    if (_isBusy || _conflicts.openCount() == _conflicts.total())
        return;
    setState(true, {});
    start("resolve conflicts", [this]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        const QUuid jobId = _job->entity.id;
        const std::vector<EntityConflict> conflicts = _conflicts.conflicts();
        const auto held = _held; // also when the page goes away
        const Resolved resolved = co_await onWorker(&resolve, store, jobId, conflicts);
        if (!self)
            co_return;
        // Busy has to end before close is called, which does nothing while decisions are being
        // stored.
        setState(false, {});
        _isJobDeleted = resolved.isJobDeleted;
        if (resolved.failures == 0)
            co_return close(ConflictDialogResult::Update);
        // Stored conflicts leave the list; failed and undecided ones stay, so the user can try
        // again.
        _conflicts.remove(resolved.ids);
        setState(false, textOf("Conflicts_NotStored").arg(resolved.failures).arg(resolved.reason));
    });
}

void ConflictDialog::close(ConflictDialogResult result)
{
    if (_isBusy)
        return;
    _held.reset();
    emit closed(result);
}

void ConflictDialog::setState(bool isBusy, const QString &error)
{
    _isBusy = isBusy;
    _error = error;
    emit stateChanged();
}

} // namespace vardel
