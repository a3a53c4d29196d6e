#include "cloud/SyncRun.h"
#include "core/JsonText.h"
#include "model/entities/JobEntity.h"
#include "storage/Conflicts.h"
#include "storage/Database.h"
#include "storage/Entities.h"
#include "storage/EntityColumns.h"
#include "storage/HeldJob.h"
#include "storage/Photos.h"
#include "storage/Store.h"

#include <nlohmann/json.hpp>

namespace vardel {

// Job details are stored as soon as somebody looks at them.
static bool areEmptyDetails(const Entity &row)
{
    if (row.typeId != EntityType::JobDetail || row.isDeleted())
        return false;
    const Json content = entities::contentOf(row);
    return content.is_object()
        && std::ranges::all_of(content.at("attributes").items(), [](const auto &entry) {
               return entry.key() == "formatVersion" || entry.value().is_null();
           });
}

void SyncRun::downloadConflictEntities()
{
    const auto revisions = _store.db.list<SyncRevision>("select entity_id, size from sync");
    if (!revisions)
        throw std::runtime_error("DB error reading sync table");
    _databaseError = "DB error upserting conflict entities from server";
    download(*revisions, "MergingChanges", &SyncRun::storeConflict);
}

bool SyncRun::isAny(const QString &rows, const QVariantMap &args)
{
    const auto count = _store.db.value("select count(*) from " + rows, args);
    return count && count->toInt() > 0;
}

// By us, and the cloud has not accepted it, as far as we know.
bool SyncRun::wasSent(QUuid id, QUuid revision)
{
    return isAny(
        "unanswered where entity_id = @Id and revision = @Revision", {{"@Id", id}, {"@Revision", revision}});
}

// Whether this version of a job, ours or the cloud's, has only other pages than the one from which both go
// on. Whoever opens the job finds those that its list lacks.
bool SyncRun::hasOnlyOtherPages(const Entity &version, const Entity &local)
{
    const auto before = _store.db.list<JobEntity>(
        "select * from job_before where id = @Id and revision = @Revision",
        {{"@Id", local.id}, {"@Revision", local.revision}});
    if (!before)
        throw std::runtime_error(_databaseError);
    JobEntity job; // as we write it: other programs leave out what is empty
    return !before->empty() && job.assign(version)
        && entities::isSameButForPages(job, before->front(), deletedPages(job));
}

// Ours goes on from the cloud's, in which others have only changed the pages. Where they added some, it takes
// over their order.
bool SyncRun::takeOverPages(const Entity &cloudCopy, JobEntity ours)
{
    JobEntity theirs;
    theirs.assign(cloudCopy);
    if (theirs.drawingSequence.mid(0, ours.drawingSequence.size()) == ours.drawingSequence)
        ours.drawingSequence = theirs.drawingSequence;
    static const QString sql
        = "update entity set attributes = @Attributes where id = @Id and not " + HeldJob::condition("entity");
    if (!execute(sql, {{"@Attributes", ours.attributes()}, {"@Id", ours.id}}))
        return false;
    accept(cloudCopy.id, cloudCopy.revision);
    _isOutdated = true;
    return true;
}

std::vector<Json> SyncRun::deletedPages(const Entity &job)
{
    const auto pages = _store.db.list<Entity>(
        "select id from entity where path = @Path and type_id = @Drawing and status = @Deleted",
        {{"@Path", formatChildPath(job)},
         {"@Drawing", int(EntityType::Drawing)},
         {"@Deleted", int(EntityStatus::Deleted)}});
    if (!pages)
        throw std::runtime_error(_databaseError);
    std::vector<Json> ids;
    for (const Entity &page : *pages)
        ids.push_back(jsonOf(page.id));
    return ids;
}

// What becomes of a row that the cloud still holds otherwise. The local one is judged as it is now, not as it
// was at the listing.
//
// here                in the cloud                   what happens
// missing             changed                        taken over
// missing             deleted                        kept in `conflict`, where nobody sees it
// changed or deleted  ours, though its answer was    ours goes on from it
//                     lost
// as it was, deleted  changed, deleted               taken over; a job with all that was deleted with it
// changed             changed alike                  taken over
// empty job details   changed                        taken over
// a job's pages only  changed                        taken over
// changed             a job's pages only             ours goes up in this run
// changed             empty job details; an image    ours goes up with the next run
// changed drop-in     changed, deleted               both are kept: see keepBoth()
// changed             changed, deleted               a conflict: the user is asked
//
// What lies in an open job is never taken over: see holdBack().
void SyncRun::storeConflict(const Entity &cloudCopy, SyncCounts &counts)
{
    const auto rows = _store.db.list<Entity>("select * from entity where id = @Id", {{"@Id", cloudCopy.id}});
    if (!rows)
        throw std::runtime_error(_databaseError);
    const Entity *local = rows->empty() ? nullptr : &rows->front();
    const EntityType type = cloudCopy.typeId;
    const bool isImage = type == EntityType::AssetJpgOriginal || type == EntityType::AssetJpgThumbnail;

    if (local && local->revision == cloudCopy.revision) {
        // in step already
    } else if (local && local->isDirty() && wasSent(cloudCopy.id, cloudCopy.revision)) {
        accept(cloudCopy.id, cloudCopy.revision);
    } else if (local ? !local->isDirty() || local->isDeleted() : !cloudCopy.isDeleted()) {
        const int before = counts[type].downloads;
        storeEntity(cloudCopy, counts);
        if (counts[type].downloads == before)
            return holdBack(cloudCopy, *local);
    } else if (
        local
        && (entities::isSameButForPages(*local, cloudCopy, deletedPages(cloudCopy)) || areEmptyDetails(*local)
            || (!cloudCopy.isDeleted() && hasOnlyOtherPages(*local, *local)))) {
        static const QString sql = upsertSql("entity", "not " + HeldJob::condition("entity"));
        if (!execute(sql, EntityColumns().args(cloudCopy)))
            return holdBack(cloudCopy, *local);
    } else if (JobEntity ours; local && hasOnlyOtherPages(cloudCopy, *local) && ours.assign(*local)) {
        if (!takeOverPages(cloudCopy, std::move(ours)))
            return holdBack(cloudCopy, *local);
    } else if (local && (areEmptyDetails(cloudCopy) || isImage)) {
        accept(cloudCopy.id, cloudCopy.revision);
    } else if (local && type == EntityType::Dropin) {
        keepBoth(cloudCopy);
        ++counts[type].conflicts;
    } else {
        if (local && cloudCopy.isDeleted() && hasType(EntityType::Job)
            && wasSent(cloudCopy.id, local->localRevision))
            _isOutdated = true;
        execute("delete from unanswered where entity_id = @Id", {{"@Id", cloudCopy.id}});
        _conflicts << cloudCopy.id.toString(QUuid::WithoutBraces);
        if (!isAny(
                "conflict where id = @Id and revision = @Revision",
                {{"@Id", cloudCopy.id}, {"@Revision", cloudCopy.revision}}))
            tellNewer(cloudCopy);
        static const QString sql = upsertSql("conflict", "not " + HeldJob::condition("conflict"));
        if (!execute(sql, EntityColumns().args(cloudCopy)))
            return;
        if (type == EntityType::Job && cloudCopy.isDeleted()) // whoever is asked sees all that it holds
            bringBack(cloudCopy);
        ++counts[type].conflicts;
    }
    execute("delete from sync where entity_id = @Id", {{"@Id", cloudCopy.id}});
}

// Its job is open: the next run settles it. Only photos never come while it is not: whoever has it open takes
// them over.
void SyncRun::holdBack(const Entity &cloudCopy, const Entity &local)
{
    if (std::ranges::count(syncTypes::Photos, cloudCopy.typeId))
        _heldBack.push_back({cloudCopy, local.localRevision});
    else if (!isJsonEquivalent(entities::contentOf(local), entities::contentOf(cloudCopy)))
        tellNewer(cloudCopy);
}

void SyncRun::tellNewer(const Entity &cloudCopy)
{
    _newerRows << cloudCopy.id << parentIdOfPath(cloudCopy.path);
}

// Nobody is asked about drop-ins: the local one becomes a new one beside the cloud's. But of a company for
// which nobody here works, one that kept its name was only starred: older versions took that for a change.
void SyncRun::keepBoth(const Entity &cloudCopy)
{
    const bool isOnlyStarred = isAny(
        "entity where id = @Id and name = @Name and not exists (select 1 from relation "
        "where type_id = @User and instr(entity.path, replace(with_entity_id, '-', '')) = 1)",
        {{"@Id", cloudCopy.id}, {"@Name", cloudCopy.name}, {"@User", int(EntityType::User)}});
    if (!isOnlyStarred && !conflicts::copyLocal(_store.db, cloudCopy.id))
        throw std::runtime_error(_databaseError);
    execute(upsertSql("entity"), EntityColumns().args(cloudCopy));
}

// Until now they stayed, so that the user can decide while a run goes on or after one that failed.
void SyncRun::removeSettledConflicts()
{
    _databaseError = "DB error clearing conflict table";
    execute(
        QStringLiteral("delete from conflict where instr(path, @Root) and type_id in %1 and not %2 and "
                       "id not in ('%3') and id not in (select entity_id from sync)")
            .arg(typeSet(), HeldJob::condition("conflict"), _conflicts.join("','")),
        {{"@Root", formatCanonical(_request.rootEntityId)}});
}

// A job was deleted here or elsewhere while somebody else worked in it: nobody would see that work.
void SyncRun::bringBackJobs()
{
    if (!hasType(EntityType::Job))
        return;
    const auto jobs = _store.db.list<Entity>(
        QStringLiteral(
            "select id, path, updated_at from entity where type_id = @Job and status = @Deleted and not %1 "
            "and exists (select 1 from entity part where part.path = entity.path || '.' || "
            "replace(entity.id, '-', '') and part.status = @Active and (part.type_id in (@Drawing, @Layout, "
            "@JobDetail) or part.type_id = @Photo and part.local_revision <> @EmptyGuid))")
            .arg(HeldJob::condition("entity")),
        {{"@Job", int(EntityType::Job)},
         {"@Drawing", int(EntityType::Drawing)},
         {"@Layout", int(EntityType::Layout)},
         {"@JobDetail", int(EntityType::JobDetail)},
         {"@Photo", int(EntityType::Photo)},
         {"@Active", int(EntityStatus::Active)},
         {"@Deleted", int(EntityStatus::Deleted)},
         {"@EmptyGuid", QUuid()}});
    if (!jobs)
        throw std::runtime_error(_databaseError);
    for (const Entity &job : *jobs) {
        bringBack(job);
        askAbout(job);
    }
}

// Who is asked about a page that went with its job is asked about the job, too: with a revision that the
// cloud does not have, it stays in conflict until the user has decided. Photos are synchronised later: who
// has changed one is asked at once.
void SyncRun::askAbout(const Entity &job)
{
    const int asked = execute(
        "update entity set revision = @Unknown where id = @Id and exists (select 1 from entity part where "
        "part.path = @Path and part.status = @Active and (part.id in (select entity_id from sync where "
        "status = @Deleted) or part.type_id = @Photo and part.local_revision <> @EmptyGuid))",
        {{"@Id", job.id},
         {"@Path", formatChildPath(job)},
         {"@Active", int(EntityStatus::Active)},
         {"@Deleted", int(EntityStatus::Deleted)},
         {"@Photo", int(EntityType::Photo)},
         {"@EmptyGuid", QUuid()},
         {"@Unknown", QUuid::createUuid()}});
    if (asked)
        execute(
            "insert into sync values (@Id, @EmptyGuid, @Deleted, 0)",
            {{"@Id", job.id}, {"@EmptyGuid", QUuid()}, {"@Deleted", int(EntityStatus::Deleted)}});
}

void SyncRun::bringBack(const Entity &deletedJob, conflicts::BringBack what)
{
    if (!conflicts::bringBack(_store, deletedJob, what))
        throw std::runtime_error(_databaseError);
}

void SyncRun::bringBackImages()
{
    _databaseError = "DB error bringing back images";
    if (hasType(EntityType::Photo) && !photos::bringBackImages(_store.db, _request.rootEntityId))
        throw std::runtime_error(_databaseError);
}

} // namespace vardel
