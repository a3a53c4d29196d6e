#include "ui/home/JobDialog.h"

#include "core/TextOf.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobEntity.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Database.h"
#include "storage/Drawings.h"
#include "storage/HeldJob.h"
#include "storage/Jobs.h"
#include "storage/UserState.h"

#include <QPointer>

namespace vardel {

namespace {

// Ids are texts for QML, which compares them.
QString text(QUuid id)
{
    return id.isNull() ? QString() : id.toString(QUuid::WithoutBraces);
}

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

QString nameOf(const Address &place)
{
    QStringList parts{place.streetLine1, place.streetLine2, place.city};
    parts.removeAll(QString());
    return parts.join(", ");
}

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
    return settings.company.get<QString>(key).replace("{job#}", QString::number(number));
}

using Held = std::shared_ptr<const HeldJob>;

Held hold(Database &db, QUuid jobId)
{
    return std::make_shared<const HeldJob>(db, jobId);
}

// All or nothing, so that a refused job can be confirmed again.
Response<JobEntity> storeJob(const Store &store, const QVariantMap &values)
{
    const QUuid id = values["id"].toUuid();
    const bool isNew = id.isNull();
    Database::Transaction transaction(store.db);
    Response<JobEntity> job = isNew ? JobEntity() : jobs::get(store, id);
    if (!job)
        return job;
    apply(values, *job);
    if (const auto stored = isNew ? jobs::create(store, *job) : jobs::update(store, *job); !stored)
        return stored;
    if (isNew) {
        DrawingEntity page;
        page.isNonCalibratedDrawing = !values["isCalibrated"].toBool();
        if (const auto stored = drawings::create(store, *job, page); !stored)
            return stored;
    }
    if (const auto updated = jobs::updateSummary(store, job->id); !updated)
        return updated;
    if (!transaction.commit())
        return {RequestResult::Invalid, textOf("JobDialog_NotWritten")};
    return job;
}

} // namespace

JobDialog::JobDialog(Services &services)
    : _services(services)
{
}

void JobDialog::create(int number)
{
    const UserState &user = *_services.store.user;
    const std::optional<int> status = user.company->getInitialJobStatusId();
    if (!status)
        return emit notOpened(textOf("JobDialog_NoActiveStatus"));
    const auto styles = user.activeEdgeStyleSets();
    JobEntity job;
    job.name = beginning(_services.userSettings, "jobPrefixName", number);
    job.reference = beginning(_services.userSettings, "jobPrefixReference", number);
    job.edgeStyleSetId = styles.empty() ? user.firstOrDefaultEdgeStyleSet()->id : styles.front()->id;
    job.jobStatusId = *status;
    open(job);
}

void JobDialog::edit(const QString &id)
{
    start("edit job", [this, id = QUuid(id)]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        const Held held = co_await onWorker(&hold, std::ref(store.db), id);
        const Response<JobEntity> job = co_await onWorker(&jobs::get, store, id);
        if (!self)
            co_return;
        if (!job)
            co_return emit notOpened(job.message);
        _held = held;
        open(*job);
    });
}

void JobDialog::open(const JobEntity &job)
{
    _job
        = {{"name", job.name},
           {"reference", job.reference},
           {"description", job.description},
           {"statusId", job.jobStatusId},
           {"locationId", text(locationOf(job))},
           {"edgeStyleSetId", text(job.edgeStyleSetId)}};
    if (!job.id.isNull())
        _job["id"] = text(job.id);
    setState(false, {});
    emit opened();
}

// Where the finished tops are fetched: as the job says, else the usual place, else the only one there is.
QUuid JobDialog::locationOf(const JobEntity &job) const
{
    const CompanyBootstrap &company = *_services.store.user->company;
    const QList<Address> places = stagingAddresses(company);
    const QUuid usual = _services.userSettings.stagingLocation(company.id);
    for (const QUuid id : {job.stagingAddressId, usual})
        if (std::any_of(places.begin(), places.end(), [id](const Address &place) { return place.id == id; }))
            return id;
    return places.size() == 1 ? places.front().id : QUuid();
}

QString JobDialog::companyName() const
{
    const auto &company = _services.store.user->company;
    return company ? company->name : QString();
}

QVariantList JobDialog::statuses() const
{
    QVariantList list;
    if (const auto &company = _services.store.user->company)
        for (const JobStatus &status : company->jobStatuses)
            if (status.isActive || status.id == _job["statusId"].toInt())
                list << choice(status.id, status.name);
    return list;
}

QVariantList JobDialog::locations() const
{
    QVariantList list{choice(QString(), textOf("JobDialog_NoLocation"))};
    if (const auto &company = _services.store.user->company)
        for (const Address &place : stagingAddresses(*company))
            list << choice(text(place.id), nameOf(place));
    return list;
}

QVariantList JobDialog::edgeStyleSets() const
{
    QVariantList list;
    for (const auto &set : _services.store.user->activeEdgeStyleSets())
        list << choice(text(set->id), set->name);
    return list;
}

void JobDialog::save(const QVariantMap &changes)
{
    if (_isSaving)
        return;
    QVariantMap values = _job;
    for (auto it = changes.begin(); it != changes.end(); ++it)
        if (it->isValid())
            values[it.key()] = *it;
    setState(true, {});
    start("store job", [this, values]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        const Response<JobEntity> job = co_await onWorker(&storeJob, store, values);
        if (!self)
            co_return;
        setState(false, job ? QString() : job.message);
        if (!job)
            co_return;
        _services.userSettings.setStagingLocation(store.user->company->id, job->stagingAddressId);
        _services.settings.designerTemplate.set("edgeStyleId", 0);
        leave();
        emit closed();
        if (!values.contains("id"))
            emit created(job->id, job->name);
        else
            emit changed();
    });
}

void JobDialog::setState(bool isSaving, const QString &error)
{
    _isSaving = isSaving;
    _error = error;
    emit stateChanged();
}

} // namespace vardel
