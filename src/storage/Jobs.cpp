/*
 * Checks requests about whole jobs and passes them on to the functions in entities, which do the
 * storing. New and imported jobs go into the company's work container, found by containerOfNew(),
 * while a clone goes where its source lies. clone() and import() write the job with its children
 * and then refresh its summary, whose failure doesn't fail the request. load() gathers all that is
 * needed to open a job and holds it meanwhile.
 */
#include "storage/Jobs.h"

#include "storage/Copies.h"
#include "storage/Drawings.h"
#include "storage/EdgeStyleSets.h"
#include "storage/Entities.h"
#include "storage/HeldJob.h"
#include "storage/Layouts.h"
#include "storage/LoadedJob.h"
#include "storage/Request.h"

namespace vardel::jobs {

Response<JobEntity> get(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Job.Get", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::get<JobEntity>(store, id);
}

static Response<Entity> containerOfNew(const Store &store, const JobEntity &job, const char *request)
{
    const QUuid companyId = store.user->company ? store.user->company->id : QUuid();
    // Without a company at work the id stays null and is refused here, before a container is
    // looked for.
    if (const auto valid = checkRequest(request, {notEmpty("CompanyId", companyId), validJob(job)}); !valid)
        return valid;
    return entities::getContainer(store, companyId, EntityType::ContainerWork);
}

Response<> create(const Store &store, JobEntity &job)
{
    const Response<Entity> container = containerOfNew(store, job, "Job.Create");
    if (!container)
        return container;
    return entities::create(store, *container, job);
}

Response<> update(const Store &store, JobEntity &job)
{
    if (const auto valid = checkRequest("Job.Update", {notEmpty("Job.Id", job.id), validJob(job)}); !valid)
        return valid;
    return entities::update(store, job);
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Job.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    // This sets the status Deleted, which clone() and load() look at; removeHard() calls
    // entities::remove() instead.
    return entities::setPathStatus(store, id, EntityStatus::Deleted);
}

Response<> removeHard(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Job.DeleteHard", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::remove(store, id);
}

// Copies are generic rows, so the job is unpacked, changed and packed again. It is checked only
// after the change, since the change may have made it invalid.
static Response<> changeJob(Entity &row, const std::function<void(JobEntity &)> &change)
{
    JobEntity job;
    if (!job.assign(row))
        return entities::notUnderstood();
    change(job);
    row = job.row();
    return checkRequest("Job.Clone", {validJob(job)});
}

Response<ClonedJob> clone(const Store &store, QUuid id, const std::function<void(JobEntity &)> &change)
{
    if (const auto valid = checkRequest("Job.Clone", {notEmpty("Id", id)}); !valid)
        return valid;
    const Response<Entity> job = entities::get<Entity>(store, id);
    if (!job)
        return job;
    const Response<Entity> container = entities::getParent(store, *job);
    if (!container)
        return container;
    const auto children = entities::list<Entity>(store, {.parentId = id});
    if (!children)
        return children;
    ClonedJob clone;
    // The job must come first: the front of the copies is taken for the new job below.
    std::vector<Entity> rows{*job};
    for (const Entity &child : *children) {
        if (child.isDeleted())
            continue;
        // A photo whose images aren't here is left out and counted. Of 5 photos with 2 lacking
        // theirs, the clone gets 3 and missingPhotos is 2.
        if (child.typeId != EntityType::Photo || entities::hasItsImages(store, child))
            rows.push_back(child);
        else
            ++clone.missingPhotos;
    }
    const auto copies = entities::copy(store, *container, std::move(rows), false, [&](Entity &copy) {
        // The change is optional and meant for the job's row alone; children are copied without
        // it.
        return change && copy.typeId == EntityType::Job ? changeJob(copy, change) : Response<>();
    });
    if (!copies)
        return copies;
    clone.job.assign(copies->front());
    (void)updateSummary(store, clone.job.id); // the next synchronisation makes up for it
    return clone;
}

Response<> import(const Store &store, JobEntity &job, std::vector<Entity> children)
{
    const Response<Entity> container = containerOfNew(store, job, "Job.Import");
    if (!container)
        return container;
    Database::Transaction transaction(store.db);
    // The job goes before its children, which are given it as their parent. Any failure returns
    // before the commit, so a job isn't committed with only some of its children.
    if (const Response<> stored = entities::import(store, &*container, job); !stored)
        return stored;
    for (Entity &child : children)
        if (const Response<> stored = entities::import(store, &job, child); !stored)
            return stored;
    if (!transaction.commit())
        return entities::notWritten();
    (void)updateSummary(store, job.id);
    return {};
}

Response<LoadedJob> load(const Store &store, QUuid id)
{
    // Until the end this is the only reference, so each early return lets go of the job. On
    // success it moves into the result, and the job stays held for as long as someone keeps that.
    auto held = std::make_shared<const HeldJob>(store.db, id);
    Response<JobEntity> job = get(store, id);
    if (!job)
        return job;
    if (job->isDeleted()) // nothing that is done in it would be stored
        return {RequestResult::Invalid, "It was deleted in the meantime."};
    auto pages = drawings::query(store, id);
    if (!pages)
        return pages;
    auto slabLayouts = layouts::query(store, id);
    if (!slabLayouts)
        return slabLayouts;
    LoadedJob loaded;
    if (!job->edgeStyleSetId.isNull()) {
        auto styles = edgeStyleSets::get(store, job->edgeStyleSetId);
        if (styles) {
            loaded.edgeStyles = std::make_shared<const EdgeStyleSetEntity>(std::move(*styles));
        } else {
            // Styles that can't be had don't keep the job from opening. The count tells two cases
            // apart: a row that exists but couldn't be read sets the flag, while a set that isn't
            // stored here leaves it false.
            const auto stored = store.db.value(
                "select count(*) from entity where id = @Id", {{"@Id", job->edgeStyleSetId}});
            if (!stored)
                return entities::notRead();
            loaded.areEdgeStylesUnreadable = stored->toInt() > 0;
        }
    }
    loaded.job = std::move(*job);
    loaded.drawings = std::move(*pages);
    loaded.layouts = std::move(*slabLayouts);
    loaded.held = std::move(held);
    return loaded;
}

} // namespace vardel::jobs
