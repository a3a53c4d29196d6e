/*
 * Checks and logs each request for a layout, returns at once on a fault and otherwise hands the
 * work to the general functions in entities. Nothing is kept between calls: the Store that the
 * caller passes in is all they share. Deleting only changes the status.
 */
#include "storage/Layouts.h"

#include "model/entities/JobEntity.h"
#include "model/entities/LayoutEntity.h"
#include "storage/Entities.h"
#include "storage/Request.h"

namespace vardel::layouts {

Response<LayoutEntity> get(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Layout.Get", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::get<LayoutEntity>(store, id);
}

Response<> create(const Store &store, const JobEntity &job, LayoutEntity &layout)
{
    // The job must be of type Job and name its edge-style set, or nothing is stored.
    if (const auto valid
        = checkRequest("Layout.Create", {validJob(job), ofType("Layout", layout, EntityType::Layout)});
        !valid)
        return valid;
    // A null id marks a new layout. One that brings its id goes through import, with the job as
    // parent, and so keeps it.
    return layout.id.isNull() ? entities::create(store, job, layout) : entities::import(store, &job, layout);
}

Response<> update(const Store &store, LayoutEntity &layout)
{
    if (const auto valid = checkRequest("Layout.Update", {ofType("Layout", layout, EntityType::Layout)});
        !valid)
        return valid;
    return entities::update(store, layout);
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Layout.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::setStatus(store, id, EntityStatus::Deleted);
}

Response<std::vector<LayoutEntity>> query(
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses)
{
    if (const auto valid = checkRequest("Layout.Query", {notEmpty("JobId", jobId)}); !valid)
        return valid;
    // Only direct children of the job count; the order clause puts the last updated first.
    return entities::list<LayoutEntity>(
        store,
        {.parentId = jobId,
         .types = {EntityType::Layout},
         .statuses = statuses,
         .order = "order by updated_at desc"});
}

Response<int> queryCount(const Store &store, QUuid jobId, const QList<EntityStatus> &statuses)
{
    if (const auto valid = checkRequest("Layout.QueryCount", {notEmpty("JobId", jobId)}); !valid)
        return valid;
    return entities::count(store, {.parentId = jobId, .types = {EntityType::Layout}, .statuses = statuses});
}

} // namespace vardel::layouts
