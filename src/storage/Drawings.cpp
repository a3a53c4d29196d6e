/*
 * Answers requests about the drawings of a job. The arguments are checked first, under the name of
 * the request, and a refusal is returned before the store is used. The rest is left to the
 * functions for entities, with the type fixed to drawings where rows are listed, counted or
 * copied. Lists come back by age, and queryNames() then applies the sequence of the job.
 */
#include "storage/Drawings.h"

#include "model/entities/DrawingEntity.h"
#include "model/entities/JobEntity.h"
#include "storage/Entities.h"
#include "storage/LoadedJob.h"
#include "storage/Request.h"

namespace vardel::drawings {

Response<DrawingEntity> get(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Drawing.Get", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::get<DrawingEntity>(store, id);
}

Response<> create(const Store &store, const JobEntity &job, DrawingEntity &drawing)
{
    if (const auto valid
        = checkRequest("Drawing.Create", {validJob(job), ofType("Drawing", drawing, EntityType::Drawing)});
        !valid)
        return valid;
    return entities::create(store, job, drawing);
}

Response<> update(const Store &store, DrawingEntity &drawing)
{
    if (const auto valid = checkRequest("Drawing.Update", {ofType("Drawing", drawing, EntityType::Drawing)});
        !valid)
        return valid;
    return entities::update(store, drawing);
}

// Sets a status instead of erasing the row here.
Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Drawing.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::setStatus(store, id, EntityStatus::Deleted);
}

Response<QList<QUuid>> copy(
    const Store &store, QUuid sourceJobId, QUuid targetJobId, const QList<QUuid> &ids, bool removeFromSource,
    const entities::CopyChange &change)
{
    // An empty list of ids is refused, too, not answered as a copy of nothing.
    if (const auto valid = checkRequest(
            "Drawing.Copy",
            {notEmpty("SourceJobId", sourceJobId), notEmpty("TargetJobId", targetJobId),
             notEmpty("DrawingIds", ids)});
        !valid)
        return valid;
    return entities::copyToJob(
        store, EntityType::Drawing, sourceJobId, targetJobId, ids, removeFromSource, change);
}

// Whoever opens a job first finds new pages of others in the order in which they were added.
static void sortByAge(std::vector<DrawingEntity> &pages)
{
    // Stable, so that pages with the same time keep the order in which the database gave them.
    std::ranges::stable_sort(pages, {}, &DrawingEntity::createdAt); // in SQL it would copy all that they hold
}

Response<std::vector<DrawingEntity>> query(
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses)
{
    if (const auto valid = checkRequest("Drawing.Query", {notEmpty("JobId", jobId)}); !valid)
        return valid;
    auto pages = entities::list<DrawingEntity>(
        store, {.parentId = jobId, .types = {EntityType::Drawing}, .statuses = statuses});
    // A failed answer holds no pages to sort and is returned as it is.
    if (pages)
        sortByAge(*pages);
    return pages;
}

// Selects three columns only, to spare reading what the pages hold. The other members of the
// returned drawings keep their defaults and say nothing about the stored rows.
Response<std::vector<DrawingEntity>> queryNames(const Store &store, const JobEntity &job)
{
    if (const auto valid = checkRequest("Drawing.QueryNames", {validJob(job)}); !valid)
        return valid;
    const auto rows = entities::condition(
        store, {.parentId = job.id, .types = {EntityType::Drawing}, .statuses = {EntityStatus::Active}});
    if (!rows)
        return rows;
    auto pages = store.db.list<DrawingEntity>(
        "select id, name, created_at from entity where " + rows->where, rows->args);
    // Empty only when the query failed: a job without active drawings gives a list with no pages,
    // which is a valid answer.
    if (!pages)
        return entities::notRead();
    // By age first, since orderPages() starts from this order.
    sortByAge(*pages);
    // Serves only to lend its orderPages(); the pages are moved in and out again.
    LoadedJob named;
    named.drawings = std::move(*pages);
    named.orderPages(job.drawingSequence);
    // A member is not moved by a plain return: without std::move the whole list would be copied.
    return std::move(named.drawings);
}

Response<int> queryCount(const Store &store, QUuid jobId, const QList<EntityStatus> &statuses)
{
    if (const auto valid = checkRequest("Drawing.QueryCount", {notEmpty("JobId", jobId)}); !valid)
        return valid;
    // Takes the same filter as query().
    return entities::count(store, {.parentId = jobId, .types = {EntityType::Drawing}, .statuses = statuses});
}

} // namespace vardel::drawings
