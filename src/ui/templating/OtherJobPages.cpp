/*
 * Finds jobs by typed text, reads a chosen job or a job file on a worker and turns the result into
 * pages to pick from. Without a file, listJobs() fills the list and choose() starts read(); with
 * one, the constructor starts it directly. read() first drops the earlier result, then take()
 * opens a session for the loaded job, makes its thumbnails and proposes replacements where the
 * edge styles do not fit the open job. A running number lets only the latest reading deliver its
 * result.
 */
#include "ui/templating/OtherJobPages.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "core/TextSearch.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/Jobs.h"
#include "storage/UserState.h"
#include "ui/home/JobListModel.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QPointer>
#include <array>

namespace vardel {

void OtherJobs::setJobs(std::vector<JobSummary> jobs)
{
    // These point into _jobs, so they must go before the jobs are replaced. The text typed so far
    // is then applied to the new list.
    _found.clear();
    _jobs = std::move(jobs);
    search(_text);
}

void OtherJobs::search(const QString &text)
{
    _text = text;
    const TextSearch typed(text);
    const auto isFound = [&](const JobSummary &job) {
        return std::ranges::any_of(
            std::array{&job.name, &job.reference, &job.createdByName, &job.updatedByName},
            [&](const QString *value) { return typed.finds(*value); });
    };
    beginResetModel();
    _found.clear();
    for (const JobSummary &job : _jobs)
        if (isFound(job))
            _found.push_back(&job);
    endResetModel();
}

QVariant OtherJobs::data(const QModelIndex &index, int role) const
{
    return JobListModel::valueOf(*_found.at(index.row()), role);
}

QHash<int, QByteArray> OtherJobs::roleNames() const
{
    return JobListModel::namesOfRoles();
}

// A job that is only looked at
struct OtherSession {
    const std::shared_ptr<SessionContext> session;
};

// Its pages with their pictures, which go before it does
class OtherJobPages::Source : public OtherSession, public PagePicker
{
public:
    // The session is in the first base, so it is there before the picker and is destroyed after
    // it.
    Source(std::shared_ptr<SessionContext> session, const DrawingList &pages)
        : OtherSession{std::move(session)}
        , PagePicker(pages, true)
    {
    }
};

OtherJobPages::OtherJobPages(const SessionServices &services, const JobContext &openJob, const QString &file)
    : _services(services)
    , _target(openJob.edgeStyleSet)
    , _file(file)
{
    if (_file.isEmpty())
        listJobs(openJob.entity.id);
    else
        read();
}

// Defined here because unique_ptr needs the complete Source to delete it, and the header only
// declares that class.
OtherJobPages::~OtherJobPages() = default;

QString OtherJobPages::fileName() const
{
    return QFileInfo(_file).fileName();
}

PagePicker *OtherJobPages::pages() const
{
    return _source.get();
}

static Response<std::vector<JobSummary>> readJobs(const Store &store, QUuid without)
{
    auto jobs
        = jobs::summaries(store, {}, {.sortBy = SortField::Name, .direction = SortDirection::Ascending});
    std::erase_if(jobs.value, [=](const JobSummary &job) { return job.id == without; });
    return jobs;
}

void OtherJobPages::listJobs(QUuid openJob)
{
    start("list other jobs", [self = QPointer(this), openJob]() -> QCoro::Task<> {
        const Store store = self->_services.store;
        Response<std::vector<JobSummary>> jobs = co_await onWorker(&readJobs, store, openJob);
        if (!self)
            co_return;
        if (jobs)
            self->_jobs.setJobs(std::move(*jobs));
        else
            self->_error = jobs.message;
        emit self->changed();
    });
}

void OtherJobPages::search(const QString &text)
{
    _jobs.search(text);
    // The job chosen before may not be in the new list, so the choice is cleared: an empty text
    // gives a null id, and read() then stops after letting go.
    choose({});
}

void OtherJobPages::choose(const QString &jobId)
{
    if (const QUuid id(jobId); id != _jobId) {
        _jobId = id;
        read();
    }
}

// Released first, so that pages() and styles() give null at once, while the objects live on until
// the event loop deletes them. Nothing is emitted here; read() does that itself afterwards.
void OtherJobPages::letGo()
{
    // The view lets go of them after it has heard of it.
    if (Source *source = _source.release())
        source->deleteLater();
    if (StyleMap *styles = _styles.release())
        styles->deleteLater();
    _canRemove = removes = false;
    _progress.clear();
    _error.clear();
}

static bool mayRemovePages(const Store &store, QUuid job)
{
    return store.user->access.can(Permission::Delete, job, EntityType::Drawing);
}

void OtherJobPages::read()
{
    letGo();
    emit changed();
    // Counted even when nothing is chosen, so that a reading under way is dropped. If one job is
    // request 1 and the next is request 2, the first finds on arrival that 1 is not 2 and is
    // ignored.
    const int request = ++_lastRequest;
    if (_file.isEmpty() && _jobId.isNull())
        return;
    start("read other job", [self = QPointer(this), request]() -> QCoro::Task<> {
        const ImportProgress tell = [self](const QString &message, int current, int total) {
            // Passed on to the application's thread, where self can be checked. A message that
            // comes after the pages are there is dropped.
            QMetaObject::invokeMethod(qApp, [=] {
                if (!self || self->_source)
                    return;
                self->_progress = textOf("OtherJob_Progress")
                                      .arg(message, QString::number(current), QString::number(total));
                emit self->changed();
            });
        };
        const Store store = self->_services.store;
        const QString file = self->_file;
        const QUuid id = self->_jobId;
        Response<LoadedJob> job(RequestResult::Unavailable);
        bool canRemove = false;
        if (file.isEmpty()) {
            job = co_await onWorker(&SessionContext::loadJob, store, id);
            canRemove = co_await onWorker(&mayRemovePages, store, id);
        } else {
            job = co_await onWorker(&readJobFile, file, tell);
            logEvent(
                "Template.Job", {{"Import KVDC", job ? "Success" : "Failure"}},
                {{"fileName", QFileInfo(file).fileName()}});
        }
        if (!self || request != self->_lastRequest)
            co_return;
        self->_progress.clear();
        if (job)
            self->take(std::move(*job), canRemove);
        else
            self->_error = job.message;
        emit self->changed();
    });
}

void OtherJobPages::take(LoadedJob loaded, bool canRemove)
{
    static Designer viewer; // silent, but pages have pictures for it
    // A file without edge styles is shown with those of the open job.
    if (!_file.isEmpty() && !loaded.edgeStyles)
        loaded.edgeStyles = _target;
    // Noted now, because loaded is moved from in the next step.
    const bool areStylesKnown = !loaded.areEdgeStylesUnreadable;
    const auto session = SessionContext::open(_services, std::move(loaded), true);
    const JobContext &job = *session->job;
    session->attach(&viewer);
    session->job->updateDrawingThumbnails();

    DrawingList pages = job.drawings();
    // Pages for reference go last and the order is kept otherwise: A, reference R, B becomes A, B,
    // R.
    std::ranges::stable_partition(pages, [](const auto &page) { return !page->entity.isReferenceOnly; });
    _source = std::make_unique<Source>(session, pages);
    // With 12 pages in the sequence and 10 read, the message speaks of 2.
    if (const auto missing = job.entity.drawingSequence.size() - qsizetype(pages.size()); missing > 0)
        _source->message = textOf("Job_PagesNotRead").arg(missing);
    _canRemove = canRemove && job.canTemplate();

    const std::vector<int> used = usedStyles(pages);
    const EdgeStyleSetEntity *styles = areStylesKnown ? job.edgeStyleSet.get() : nullptr;
    // Styles count as the same only if both jobs use the set with the same id and the open job's
    // set has each style used. Otherwise, or when the styles could not be read, a map with
    // proposed replacements is made.
    const bool fits = styles && styles->id == _target->id
        && std::ranges::all_of(used, [this](int id) { return _target->getEdgeStyle(id); });
    if (!fits)
        _styles = std::make_unique<StyleMap>(_target, proposeStyles(styles, *_target, used));
}

} // namespace vardel
