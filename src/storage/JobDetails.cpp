/*
 * Checks requests about the details of a job and passes them on to the functions in entities,
 * which read and write the rows. A job should have one such record: create() derives its id from
 * the job's, and find() looks for it under the id that the job names before it searches below the
 * job. A failed check or read is returned as it is, before anything is written.
 */
#include "storage/JobDetails.h"

#include "model/entities/JobDetailsEntity.h"
#include "model/entities/JobEntity.h"
#include "storage/Copies.h"
#include "storage/Entities.h"
#include "storage/Request.h"

namespace vardel::jobDetails {

Response<JobDetailsEntity> get(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("JobDetails.Get", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::get<JobDetailsEntity>(store, id);
}

Response<QUuid> find(const Store &store, const JobEntity &job)
{
    const auto status
        = store.db.value("select status from entity where id = @Id", {{"@Id", job.jobDetailsId}});
    if (!status)
        return entities::notRead();
    // A null status or a deleted record doesn't end the search: the job may name a record that is
    // gone while another lies below it.
    if (!status->isNull() && status->toInt() != int(EntityStatus::Deleted))
        return job.jobDetailsId;
    const auto below = entities::list<Entity>(
        store, entities::Below{job.id, {EntityType::JobDetail}, {EntityStatus::Active}});
    if (!below)
        return below;
    // Of several active records the first one listed is taken.
    return below->empty() ? QUuid() : below->front().id;
}

Response<> create(const Store &store, const JobEntity &job, JobDetailsEntity &details)
{
    if (const auto valid = checkRequest(
            "JobDetails.Create", {validJob(job), ofType("JobDetails", details, EntityType::JobDetail)});
        !valid)
        return valid;
    // Whoever begins the details of a job begins the same record, on every device: of two, one would be lost.
    details.id = QUuid::createUuidV5(job.id, QStringLiteral("JobDetails"));
    // A version 5 uuid depends only on its two inputs, so the same job gives the same id
    // everywhere. If a row has it already, or if that can't be found out, entities::create() takes
    // over; import() is used only for an id known to be free.
    const auto known = store.db.value("select count(*) from entity where id = @Id", {{"@Id", details.id}});
    if (!known || known->toInt()) // one that was deleted
        return entities::create(store, job, details);
    const Response<> made = entities::import(store, &job, details);
    // A failed import leaves the caller's details without an id, so they don't name a record that
    // was never stored.
    if (!made)
        details.id = {};
    return made;
}

Response<> update(const Store &store, JobDetailsEntity &details)
{
    if (const auto valid
        = checkRequest("JobDetails.Update", {ofType("JobDetails", details, EntityType::JobDetail)});
        !valid)
        return valid;
    return entities::update(store, details);
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("JobDetails.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::setStatus(store, id, EntityStatus::Deleted);
}

Response<JobDetailsEntity> copy(const Store &store, QUuid sourceJobId, QUuid targetJobId, QUuid id)
{
    if (const auto valid = checkRequest(
            "JobDetails.Copy",
            {notEmpty("SourceJobId", sourceJobId), notEmpty("TargetJobId", targetJobId),
             notEmpty("JobDetailsId", id)});
        !valid)
        return valid;
    const auto copied
        = entities::copyToJob(store, EntityType::JobDetail, sourceJobId, targetJobId, {id}, false);
    // One id was given, so the first of the result is the copy; it is read again to return the
    // whole record.
    return copied ? get(store, copied->first()) : Response<JobDetailsEntity>(copied);
}

} // namespace vardel::jobDetails
