/*
 * Fills the job form, waits while it is open and stores what the user confirms. Creating,
 * duplicating and both ways of editing end in show, which puts the starting values into _job and
 * _companies, emits opened and cleans up once the dialog is gone. Saving lays the changes over
 * _job. For the open job they go straight into the session's entity; otherwise storeJob writes
 * them to the database through onWorker. Since those calls suspend, the code checks after each of
 * them that the dialog object still exists.
 */
#include "ui/home/JobDialog.h"

#include "core/TextOf.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobEntity.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Containers.h"
#include "storage/Database.h"
#include "storage/Drawings.h"
#include "storage/EdgeStyleSets.h"
#include "storage/Entities.h"
#include "storage/HeldJob.h"
#include "storage/Jobs.h"
#include "storage/UserState.h"
#include "ui/Shell.h"

#include <QPointer>

namespace vardel {

namespace {

// Ids are texts for QML, which compares them.
QString text(QUuid id)
{
    // A null id becomes an empty text, which toUuid in apply turns back into a null id.
    return id.isNull() ? QString() : id.toString(QUuid::WithoutBraces);
}

// The id keeps its type: a number for statuses, a text for places and edge styles. A comparison
// with the value in the job's map needs the same type on both sides.
QVariant choice(const QVariant &id, const QString &name)
{
    return QVariantMap{{"id", id}, {"name", name}};
}

QList<Address> stagingAddresses(const CompanyBootstrap &company)
{
    QList<Address> places = company.addresses;
    places.removeIf([](const Address &place) { return place.addressType != AddressType::Staging; });
    return places;
}

// Whose edge styles a job may have: the company's own, then those that others share with it.
QVariantList readCompanies(const Store &store)
{
    // Gathers the usable sets of one company, even when they come from several containers.
    struct Company {
        QUuid id;
        QString name;
        QVariantList sets;
    };
    // A vector keeps the order of adding. Because a company enters only with its first usable set,
    // no entry has an empty list, and show can take the first set of the first entry for a new
    // job.
    std::vector<Company> companies;
    const auto add = [&](QUuid id, const QString &name, const EdgeStyleSetEntity &set) {
        if (set.isDeleted() || set.isInactive())
            return;
        auto company = std::ranges::find(companies, id, &Company::id);
        // Inserting may move the elements, so the iterator has to be taken from the result of
        // insert.
        if (company == companies.end())
            company = companies.insert(company, {id, name, {}});
        company->sets << choice(text(set.id), set.name);
    };
    const CompanyBootstrap &own = *store.user->company;
    for (const auto &set : store.user->edgeStyleSets)
        add(own.id, own.name, *set);

    // Either query may fail. Its result then counts as empty, and the user still gets the sets of
    // the own company.
    const auto related = relations::queryEntities(store, EntityType::Company);
    const auto containers = relations::queryEntities(store, EntityType::ContainerSharedConfig);
    for (const Entity &container : containers ? *containers : std::vector<Entity>()) {
        // The owner is the part of the path before the first dot: "a.b.c" gives "a". Sets whose
        // owner is not among the related companies are left out, as there is no name to show them
        // under.
        const QUuid id = parseCanonical(container.path.section('.', 0, 0));
        const auto sets = edgeStyleSets::queryShared(store, container.id);
        for (const Entity &company : related ? *related : std::vector<Entity>())
            for (const EdgeStyleSetEntity &set : sets ? *sets : std::vector<EdgeStyleSetEntity>())
                if (company.id == id)
                    add(id, company.name, set);
    }

    QVariantList list;
    for (const Company &company : companies)
        list << QVariantMap{{"name", company.name}, {"sets", company.sets}};
    return list;
}

// Overwrites these fields whether or not the key is there: a missing one would clear its field.
// The map must therefore be complete, which save ensures by starting from _job.
void apply(const QVariantMap &values, JobEntity &job)
{
    job.name = values["name"].toString();
    job.reference = values["reference"].toString();
    job.description = values["description"].toString();
    job.jobStatusId = values["statusId"].toInt();
    job.stagingAddressId = values["locationId"].toUuid();
    job.edgeStyleSetId = values["edgeStyleSetId"].toUuid();
}

// With what the user has names and references of new jobs begin
QString beginning(const UserSettings &settings, const char *key, int number)
{
    // With number 12, "J-{job#}" becomes "J-12". A text without the placeholder stays as it is, so
    // then new jobs all begin alike.
    return settings.company.get<QString>(key).replace("{job#}", QString::number(number));
}

using Held = std::shared_ptr<const HeldJob>;

Held hold(Database &db, QUuid jobId)
{
    return std::make_shared<const HeldJob>(db, jobId);
}

// What storeJob hands back for the signals after saving. The count stays 0 unless the job was
// duplicated.
struct StoredJob {
    JobEntity job;
    int missingPhotos = 0; // in a copy
};

// All or nothing, so that a refused job can be confirmed again.
Response<StoredJob> storeJob(const Store &store, JobDialog::Purpose purpose, const QVariantMap &values)
{
    const QUuid id = values["id"].toUuid();
    if (purpose == JobDialog::Duplicate) {
        // The callback puts the form's values on the copy. This path returns before the
        // transaction below is begun.
        const auto clone = jobs::clone(store, id, [&](JobEntity &copy) { apply(values, copy); });
        return clone ? Response(StoredJob{clone->job, clone->missingPhotos}) : Response<StoredJob>(clone);
    }
    const bool isNew = purpose == JobDialog::Create;
    Database::Transaction transaction(store.db);
    // An edited job is read again instead of being built from the form, so that fields the form
    // doesn't have keep their stored values.
    Response<JobEntity> job = isNew ? JobEntity() : jobs::get(store, id);
    if (!job)
        return job;
    apply(values, *job);
    if (const auto stored = isNew ? jobs::create(store, *job) : jobs::update(store, *job); !stored)
        return stored;
    if (isNew) {
        DrawingEntity page;
        // This key is not among those show fills in, so it has to come with the changes from the
        // form. Without it the page counts as not calibrated.
        page.isNonCalibratedDrawing = !values["isCalibrated"].toBool();
        if (const auto stored = drawings::create(store, *job, page); !stored)
            return stored;
    }
    // Comes after the page is created, so that the summary of a new job is updated when its page
    // is already there.
    if (const auto updated = jobs::updateSummary(store, job->id); !updated)
        return updated;
    if (!transaction.commit())
        return entities::notWritten();
    return StoredJob{*job};
}

} // namespace

JobDialog::JobDialog(Services &services)
    : _services(services)
{
}

// Needs an active company. Without a status to begin with no form opens, and notOpened carries a
// null id because there is no job yet.
void JobDialog::create(int number)
{
    const std::optional<int> status = _services.store.user->company->getInitialJobStatusId();
    if (!status)
        return emit notOpened({}, textOf("JobDialog_NoActiveStatus"));
    JobEntity job;
    job.name = beginning(_services.userSettings, "jobPrefixName", number);
    job.reference = beginning(_services.userSettings, "jobPrefixReference", number);
    job.jobStatusId = *status;
    start("create job", [this, job] { return show(job, Create); });
}

void JobDialog::duplicate(const QString &id)
{
    read(id, Duplicate);
}

void JobDialog::edit(const QString &id)
{
    read(id, Edit);
}

// The form works on a copy of the entity. The session is kept until the dialog closes, because
// save writes into its job.
void JobDialog::edit(const std::shared_ptr<SessionContext> &session)
{
    _session = session;
    start("edit open job", [this, job = session->job->entity] { return show(job, EditOpen); });
}

void JobDialog::read(const QString &id, Purpose purpose)
{
    start("read job", [this, id = QUuid(id), purpose]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        Held held;
        // Held before it is read, so that the form begins with the job as it is under the hold.
        // The other purposes don't write to the job read here.
        if (purpose == Edit)
            held = co_await onWorker(&hold, std::ref(store.db), id);
        const Response<JobEntity> job = co_await onWorker(&jobs::get, store, id);
        if (!self)
            co_return;
        if (!job)
            co_return emit notOpened(id, job.message);
        // Handed over only after a successful read. After a failed one the local pointer lets go
        // at the end of the coroutine.
        _held = std::move(held);
        co_await show(*job, purpose);
    });
}

QCoro::Task<> JobDialog::show(JobEntity job, Purpose purpose)
{
    // A second request while a form is open, as by a double tap, ends here without a signal and
    // leaves the first form's values alone.
    if (std::exchange(_isOpen, true))
        co_return;
    const QPointer self(this);
    const Store store = _services.store;
    const QVariantList companies = co_await onWorker(&readCompanies, store);
    if (!self)
        co_return;
    _companies = companies;
    _purpose = purpose;
    // A new job begins with the first set listed, which belongs to a sharing company if the own
    // one has no usable set. The default set serves when nothing is listed.
    if (purpose == Create) {
        const QVariantList sets = companies.value(0).toMap().value("sets").toList();
        job.edgeStyleSetId = sets.isEmpty() ? store.user->firstOrDefaultEdgeStyleSet()->id
                                            : sets[0].toMap().value("id").toUuid();
    }
    // The same keys are read by apply. The location may differ from the stored one, since
    // locationOf replaces a place that can't be chosen any more.
    _job
        = {{"id", text(job.id)},
           {"name", job.name},
           {"reference", job.reference},
           {"description", job.description},
           {"statusId", job.jobStatusId},
           {"locationId", text(locationOf(job))},
           {"edgeStyleSetId", text(job.edgeStyleSetId)}};
    // Clears the error of an earlier attempt before the form appears.
    setState(false, {});
    emit opened();
    Shell &shell = *Shell::instance();
    // Shown when both sides agree: at home for everything but EditOpen, elsewhere for EditOpen
    // alone. If an Edit finishes reading after the user has left home, false meets true and no
    // dialog comes up, but the cleanup below still runs and closed is emitted.
    if ((shell.page() == QLatin1String("home")) == (purpose != EditOpen)) // the user may have gone elsewhere
        co_await shell.dialogs.showDialog("JobDialog", *this);
    if (!self)
        co_return;
    // All is reset before closed is emitted, so that a handler can open the next form at once.
    _isOpen = false;
    _held.reset();
    _session.reset();
    emit closed();
}

// Where the finished tops are fetched: as the job says, else the usual place, else the only one there is.
QUuid JobDialog::locationOf(const JobEntity &job) const
{
    const CompanyBootstrap &company = *_services.store.user->company;
    const QList<Address> places = stagingAddresses(company);
    const QUuid usual = _services.userSettings.stagingLocation(company.id);
    // An id that is not among the staging addresses is passed over, such as that of a place
    // removed since.
    for (const QUuid id : {job.stagingAddressId, usual})
        if (std::any_of(places.begin(), places.end(), [id](const Address &place) { return place.id == id; }))
            return id;
    // With several places and no usable id nothing is guessed: the null id selects the "no
    // location" entry.
    return places.size() == 1 ? places.front().id : QUuid();
}

int JobDialog::company() const
{
    // Both ids were made by text(), so they compare equal as they are. A set that was left out of
    // the list, being inactive for example, leads to -1.
    for (int i = 0; i < _companies.size(); ++i)
        for (const QVariant &set : _companies[i].toMap().value("sets").toList())
            if (set.toMap().value("id") == _job["edgeStyleSetId"])
                return i;
    return -1;
}

QVariantList JobDialog::statuses() const
{
    QVariantList list;
    // An inactive status is listed only if the job has it, so that the form can show the present
    // one without offering the others.
    if (const auto &company = _services.store.user->company)
        for (const JobStatus &status : company->jobStatuses)
            if (status.isActive || status.id == _job["statusId"].toInt())
                list << choice(status.id, status.name);
    return list;
}

QVariantList JobDialog::locations() const
{
    // The empty id equals the text of a null location, which selects this entry for a job without
    // one.
    QVariantList list{choice(QString(), textOf("JobDialog_NoLocation"))};
    if (const auto &company = _services.store.user->company)
        for (const Address &place : stagingAddresses(*company))
            list << choice(text(place.id), place.name());
    return list;
}

void JobDialog::save(const QVariantMap &changes)
{
    if (_isSaving)
        return;
    QVariantMap values = _job;
    // Invalid values are skipped, so that apply finds what the form began with.
    for (auto it = changes.begin(); it != changes.end(); ++it)
        if (it->isValid())
            values[it.key()] = *it;
    const QUuid companyId = _services.store.user->company->id, location = values["locationId"].toUuid();
    if (_purpose == EditOpen) {
        // Past the open job it would be lost with the next change of it.
        JobContext &job = *_session->job;
        apply(values, job.entity);
        // Must follow apply, as it looks up the status by the new id.
        job.updateJobStatus(_services.store.user->company->getJobStatus(job.entity.jobStatusId));
        _services.userSettings.setStagingLocation(companyId, location);
        emit changed();
        return emit stored();
    }
    setState(true, {});
    start("store job", [this, values, companyId, location]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        // Taken before the wait, so that the signals below fit the job that was stored even if
        // _purpose changes meanwhile.
        const Purpose purpose = _purpose;
        const Response<StoredJob> stored = co_await onWorker(&storeJob, store, purpose, values);
        if (!self)
            co_return;
        // After a failure the form stays open with the message, and the hold remains for another
        // try.
        setState(false, stored ? QString() : stored.message);
        if (!stored)
            co_return;
        // Ends the hold as soon as the job is stored, not only when the dialog has closed.
        _held.reset();
        _services.userSettings.setStagingLocation(companyId, location);
        _services.settings.designerTemplate.set("edgeStyleId", 0);
        emit this->stored();
        if (purpose == Create)
            emit created(stored->job);
        else if (purpose == Duplicate)
            emit duplicated(stored->job, stored->missingPhotos);
        else
            emit changed();
    });
}

// One signal for both values, set beforehand, so that QML never sees a new state with an old
// error.
void JobDialog::setState(bool isSaving, const QString &error)
{
    _isSaving = isSaving;
    _error = error;
    emit stateChanged();
}

} // namespace vardel
