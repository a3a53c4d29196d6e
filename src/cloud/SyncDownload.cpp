#include "cloud/Cloud.h"
#include "cloud/SyncRun.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/JsonMembers.h"
#include "storage/Conflicts.h"
#include "storage/Database.h"
#include "storage/Entities.h"
#include "storage/EntityColumns.h"
#include "storage/HeldJob.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QElapsedTimer>

namespace vardel {

namespace {

constexpr int kAllDays = 3650, kOverlapDays = 1;
constexpr qint64 kTicksPerDay = 24LL * 60 * 60 * 10'000'000;
constexpr int kPageRows = 15000; // of a listing
constexpr int kBatchBytes = 2 * 1024 * 1024; // of a download
// Others wait while the database is held.
constexpr size_t kInsertedRows = 250;

std::optional<Entity> readEntity(const Json &json)
{
    try {
        Entity entity;
        readMembers(
            json, "id", entity.id, "typeId", entity.typeId, "path", entity.path, "name", entity.name,
            "description", entity.description, "tags", entity.tags, "version", entity.version, "status",
            entity.status, "createdAt", entity.createdAt, "createdBy", entity.createdBy, "createdByName",
            entity.createdByName, "updatedAt", entity.updatedAt, "updatedBy", entity.updatedBy,
            "updatedByName", entity.updatedByName, "revision", entity.revision);
        if (const Json *attributes = findKey(json, "attributes"); attributes && !attributes->is_null())
            entity.setAttributes(dumpJson(*attributes));
        if (const Json *attachments = findKey(json, "attachments"); attachments && !attachments->is_null())
            entity.attachments = QString::fromUtf8(dumpJson(*attachments));
        if (entity.id.isNull())
            throw std::invalid_argument("no id");
        return entity;
    } catch (const std::exception &error) {
        logError("InternalError", QStringLiteral("Row of the cloud: ") + QString::fromUtf8(error.what()));
        return {};
    }
}

} // namespace

QString SyncRun::revisionsPath(qint64 epoch, int offset, int limit) const
{
    QString types, relations;
    for (EntityType type : _request.typeIds)
        types += QStringLiteral("&types=%1").arg(int(type));
    const QString root = _request.rootEntityId.toString(QUuid::WithoutBraces);
    if (!_request.relations)
        return QStringLiteral(
                   "api/client2/sync/%1/query?%2&parentType=%3&epoch=%4&activeOnly=%5&offset=%6&limit=%7")
            .arg(root, types)
            .arg(_request.parentTypeId)
            .arg(epoch)
            .arg(int(_request.activeOnly))
            .arg(offset)
            .arg(limit);
    for (QUuid relation : *_request.relations)
        relations += QStringLiteral("&relations=") + relation.toString(QUuid::WithoutBraces);
    return QStringLiteral("api/client2/sync/%1/query-relations?%2%3&epoch=%4&offset=%5&limit=%6")
        .arg(root, types, relations)
        .arg(epoch)
        .arg(offset)
        .arg(limit);
}

void SyncRun::downloadRevisions()
{
    qint64 since = ticksNow() - kTicksPerDay * (_request.days > 0 ? _request.days : kAllDays);
    const bool isFuture = _request.lastSyncTime > ticksNow(); // the clock was set back since
    if (!_request.relations && _request.lastSyncTime > since && !isFuture)
        since = _request.lastSyncTime - kTicksPerDay * kOverlapDays;
    const qint64 epoch = dateTimeToUnixTimeMilliseconds(timeOf(since)) + _cloud.clockOffset().count();
    logDebug(
        "Service.Cloud",
        QStringLiteral("Syncing types [%1] since %2")
            .arg(joined(_request.typeIds), timeOf(since).toLocalTime().toString(Qt::ISODate)));

    report("CheckingForUpdates");
    const char *failure
        = _request.relations ? "GetRelationEntityRevisions failed: " : "GetEntityRevisions failed: ";
    const int limit = _request.relations ? 0 : _request.limit;
    const int pageRows = limit >= 1 && limit <= kPageRows ? limit : kPageRows;
    for (int count = 0;;) {
        const CloudResponse response = _cloud.get(revisionsPath(epoch, count, pageRows), {}, _stop);
        const Json &rows = contentOf(response, failure);
        insertRevisions(rows);
        count += int(rows.size());
        if (int(rows.size()) < pageRows || (limit >= 1 && count >= limit))
            return;
    }
}

void SyncRun::insertRevisions(const Json &rows)
{
    _databaseError = "DB error adding revisions to sync table";
    for (size_t at = 0; at < rows.size(); at += kInsertedRows) {
        const auto end = rows.begin() + std::ptrdiff_t(std::min(rows.size(), at + kInsertedRows));
        execute(
            "insert into sync select json_extract(value, '$.id'), json_extract(value, '$.revision'), "
            "json_extract(value, '$.status'), json_extract(value, '$.size') from json_each(@Rows)",
            {{"@Rows", dumpJson(Json(rows.begin() + std::ptrdiff_t(at), end))}});
    }
}

std::vector<SyncRevision> SyncRun::queryNonConflictRevisions()
{
    _databaseError = "DB error reading sync table";
    std::vector<SyncRevision> revisions;
    inPieces("sync", [&](QVariantMap args) {
        args["@ActiveStatus"] = int(EntityStatus::Active);
        args["@Deleted"] = int(EntityStatus::Deleted);
        args["@EmptyGuid"] = QUuid();
        const auto rows = _store.db.list<SyncRevision>(
            QStringLiteral(
                "select sync.entity_id, sync.size from sync left join entity on entity.id = sync.entity_id "
                "where sync.%1 and (entity.id is null and sync.status = @ActiveStatus "
                "or entity.revision <> sync.revision and (entity.local_revision = @EmptyGuid or "
                "entity.status = @Deleted))")
                .arg(QString::fromLatin1(kPiece).replace(" rowid", " sync.rowid")),
            args);
        if (!rows)
            throw std::runtime_error(_databaseError);
        revisions.insert(revisions.end(), rows->begin(), rows->end());
    });
    return revisions;
}

void SyncRun::downloadNonConflictEntities()
{
    const auto revisions = queryNonConflictRevisions();
    _databaseError = "DB error upserting entities from server";
    download(revisions, "DownloadingUpdates", &SyncRun::storeEntity);
}

void SyncRun::download(const std::vector<SyncRevision> &revisions, const QString &progress, StoreEntity store)
{
    for (size_t at = 0; at < revisions.size();) {
        report(progress, qsizetype(at), qsizetype(revisions.size()));
        Json ids = Json::array();
        for (int bytes = 0; at < revisions.size() && bytes < kBatchBytes; ++at) {
            ids.push_back(jsonOf(revisions[at].id));
            bytes += revisions[at].size;
        }
        const CloudResponse response = _cloud.get("api/client2/sync/batch", dumpJson(ids), _stop);
        const Json &rows = contentOf(response, "GetServerEntityBatch failed ");

        std::vector<Entity> entities;
        for (const Json &row : rows)
            if (auto entity = readEntity(row))
                entities.push_back(std::move(*entity));
        for (auto entity = entities.begin(); entity != entities.end();) {
            endIfStopped();
            Database::Transaction transaction(_store.db, Database::Flush::Later);
            SyncCounts counts;
            QElapsedTimer held;
            held.start();
            for (; entity != entities.end() && held.elapsed() < kPieceMs; ++entity)
                (this->*store)(*entity, counts);
            if (!transaction.commit())
                throw std::runtime_error(_databaseError);
            _statistics.counts.add(counts);
        }
        flush();
    }
}

// Takes the cloud's row over, unless the local one was changed or opened since the listing.
void SyncRun::storeEntity(const Entity &entity, SyncCounts &counts)
{
    std::optional<std::vector<Entity>> deleted = std::vector<Entity>();
    const bool holdsOthers = entity.typeId == EntityType::Job || entity.typeId == EntityType::Photo;
    if (holdsOthers && entity.status == EntityStatus::Active)
        deleted = _store.db.list<Entity>(
            "select updated_at, local_revision from entity where id = @Id and status = @Deleted",
            {{"@Id", entity.id}, {"@Deleted", int(EntityStatus::Deleted)}});
    if (!deleted)
        throw std::runtime_error(_databaseError);
    if (!upsertEntity(entity))
        return;
    // Somebody worked on in it before the cloud heard of its end, or brought it back afterwards. Of the end
    // of its photos the cloud would hear only now, when the job is opened.
    using enum conflicts::BringBack;
    for (const Entity &local : *deleted)
        if (!conflicts::bringBack(_store, entity, local.updatedAt, local.isDirty() ? All : Unsent))
            throw std::runtime_error(_databaseError);
    queueAsset(entity);
    ++counts[entity.typeId].downloads;
}

bool SyncRun::upsertEntity(const Entity &entity)
{
    static const QString sql = upsertSql(
        "entity",
        QStringLiteral("(entity.local_revision = '%1' or entity.status = %2) and not %3")
            .arg(QUuid().toString(QUuid::WithoutBraces))
            .arg(int(EntityStatus::Deleted))
            .arg(HeldJob::condition("entity")));
    return execute(sql, EntityColumns().args(entity)) > 0;
}

void SyncRun::determineRemainingEntities()
{
    // A local revision that the cloud has was accepted there, only the answer was lost: it goes up again. So
    // does what the user has made of it since.
    _databaseError = "DB error pruning synced entities from sync table";
    inPieces("sync", [this](QVariantMap args) {
        args["@EmptyGuid"] = QUuid();
        execute(
            QStringLiteral("update entity set revision = sync.revision from sync where sync.%1 and entity.id "
                           "= sync.entity_id and entity.local_revision <> @EmptyGuid and sync.revision in "
                           "(select revision from sent_revision)")
                .arg(QString::fromLatin1(kPiece).replace(" rowid", " sync.rowid")),
            args);
    });
    inPieces("sync", [this](const QVariantMap &piece) {
        execute(
            QStringLiteral("delete from sync where %1 and exists (select 1 from entity where entity.id = "
                           "sync.entity_id and sync.revision in (entity.revision, entity.local_revision))")
                .arg(QLatin1String(kPiece)),
            piece);
    });
    if (hasType(EntityType::Job))
        bringBackJobs();
}

// A job was deleted here or elsewhere while somebody else worked in it: nobody would see that work.
void SyncRun::bringBackJobs()
{
    const auto jobs = _store.db.list<Entity>(
        QStringLiteral(
            "select id, path, updated_at from entity where type_id = @Job and status = @Deleted and not %1 "
            "and "
            "exists ("
            "select 1 from entity below where below.path = entity.path || '.' || replace(entity.id, '-', '') "
            "and below.status = @Active and (below.type_id in (@Drawing, @Layout, @JobDetail) "
            "or below.type_id = @Photo and below.local_revision <> @EmptyGuid))")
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
        bringBack(job, job.updatedAt);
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
        "status = @Deleted union all select id from conflict where status = @Deleted) or part.type_id = "
        "@Photo and part.local_revision <> @EmptyGuid))",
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

void SyncRun::bringBack(const Entity &job, qint64 deletedAt)
{
    if (!conflicts::bringBack(_store, job, deletedAt))
        throw std::runtime_error(_databaseError);
}

void SyncRun::downloadConflictEntities()
{
    const auto revisions = _store.db.list<SyncRevision>("select entity_id, size from sync");
    if (!revisions)
        throw std::runtime_error("DB error reading sync table");
    _databaseError = "DB error upserting conflict entities from server";
    download(*revisions, "MergingChanges", &SyncRun::storeConflict);
}

// Until now they stayed, so that the user can decide while a run goes on or after one that failed.
void SyncRun::removeSettledConflicts()
{
    _databaseError = "DB error clearing conflict table";
    execute(
        QStringLiteral("delete from conflict where instr(path, @Root) and type_id in %1 and not %2 and "
                       "id not in ('%3')")
            .arg(typeSet(), HeldJob::condition("conflict"), _conflicts.join("','")),
        {{"@Root", formatCanonical(_request.rootEntityId)}});
}

// Whether our list of pages has those of the other one in the same order, and then perhaps new ones
static bool onlyGoesOn(const Json &ours, const Json &theirs)
{
    const auto shared = [](const Json &pages, const Json &others) {
        std::vector<Json> ids;
        std::ranges::copy_if(pages, std::back_inserter(ids), [&](const Json &id) {
            return std::ranges::find(others, id) != others.end();
        });
        return ids;
    };
    const std::vector<Json> known = shared(ours, theirs);
    return known == shared(theirs, ours) && std::equal(known.begin(), known.end(), ours.begin());
}

// Jobs that only lost some pages and took in others are the same: whoever opens one finds those that its list
// lacks.
static bool isSameChange(const Entity &local, const Entity &cloudCopy, const std::vector<Json> &deletedPages)
{
    constexpr const char *kPages = "documentSequence";
    Json ours = entities::contentOf(local), theirs = entities::contentOf(cloudCopy);
    if (local.typeId == EntityType::Job && ours.is_object() && theirs.is_object()) {
        const auto living = [&](const Json &job) {
            Json pages = Json::array();
            if (const Json *all = findKey(job.at("attributes"), kPages))
                std::ranges::copy_if(*all, std::back_inserter(pages), [&](const Json &id) {
                    return std::ranges::find(deletedPages, id) == deletedPages.end();
                });
            return pages;
        };
        if (onlyGoesOn(living(ours), living(theirs)))
            for (Json *job : {&ours, &theirs})
                job->at("attributes").erase(kPages);
    }
    return ours.is_object() && isJsonEquivalent(ours, theirs);
}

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

// Its job is open: the next run settles it. Only photos never come while it is not: whoever has it open takes
// them over.
void SyncRun::holdBack(const Entity &cloudCopy, const Entity &local)
{
    if (std::ranges::count(syncTypes::Photos, cloudCopy.typeId))
        _heldBack.push_back({cloudCopy, local.localRevision});
}

// By us, though its answer was lost.
bool SyncRun::wasSent(const Entity &cloudCopy)
{
    const auto count = _store.db.value(
        "select count(*) from sent_revision where revision = @Revision", {{"@Revision", cloudCopy.revision}});
    return count && count->toInt() > 0;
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

// The local row is judged as it is now, not as it was at the listing.
void SyncRun::storeConflict(const Entity &cloudCopy, SyncCounts &counts)
{
    const auto rows = _store.db.list<Entity>("select * from entity where id = @Id", {{"@Id", cloudCopy.id}});
    if (!rows)
        throw std::runtime_error(_databaseError);
    const Entity *local = rows->empty() ? nullptr : &rows->front();
    const EntityType type = cloudCopy.typeId;

    if (local && local->revision == cloudCopy.revision) {
        // in step already
    } else if (local && local->localRevision == cloudCopy.revision) { // accepted, though it said otherwise
        execute(
            "update entity set revision = local_revision, local_revision = @EmptyGuid where id = @Id",
            {{"@EmptyGuid", QUuid()}, {"@Id", cloudCopy.id}});
    } else if (local ? !local->isDirty() || local->isDeleted() : !cloudCopy.isDeleted()) {
        const int before = counts[type].downloads;
        storeEntity(cloudCopy, counts);
        if (counts[type].downloads == before)
            return holdBack(cloudCopy, *local);
    } else if (
        local && (isSameChange(*local, cloudCopy, deletedPages(cloudCopy)) || areEmptyDetails(*local))) {
        static const QString sql = upsertSql("entity", "not " + HeldJob::condition("entity"));
        if (!execute(sql, EntityColumns().args(cloudCopy)))
            return holdBack(cloudCopy, *local);
    } else if (local && (areEmptyDetails(cloudCopy) || wasSent(cloudCopy))) { // ours go up with the next run
        execute(
            "update entity set revision = @Revision where id = @Id",
            {{"@Revision", cloudCopy.revision}, {"@Id", cloudCopy.id}});
    } else if (local && type == EntityType::Dropin) {
        keepBoth(cloudCopy);
        ++counts[type].conflicts;
    } else if (local && (type == EntityType::AssetJpgOriginal || type == EntityType::AssetJpgThumbnail)) {
        execute(
            "update entity set revision = @Revision where id = @Id",
            {{"@Revision", cloudCopy.revision}, {"@Id", cloudCopy.id}});
        ++counts[type].conflicts;
    } else {
        if (cloudCopy.isDeleted() && hasType(EntityType::Job)
            && std::ranges::count(_refused, cloudCopy.id, &Refused::id))
            _isOutdated = true;
        _conflicts << cloudCopy.id.toString(QUuid::WithoutBraces);
        static const QString sql = upsertSql("conflict", "not " + HeldJob::condition("conflict"));
        if (!execute(sql, EntityColumns().args(cloudCopy)))
            return;
        if ((type == EntityType::Job || type == EntityType::Photo)
            && cloudCopy.isDeleted()) // whoever is asked sees all that it holds
            bringBack(cloudCopy, cloudCopy.updatedAt);
        ++counts[type].conflicts;
    }
    execute("delete from sync where entity_id = @Id", {{"@Id", cloudCopy.id}});
}

// Nobody is asked about drop-ins: the local one becomes a new one beside the cloud's.
void SyncRun::keepBoth(const Entity &cloudCopy)
{
    if (!conflicts::copyLocal(_store.db, cloudCopy.id))
        throw std::runtime_error(_databaseError);
    execute(upsertSql("entity"), EntityColumns().args(cloudCopy));
}

} // namespace vardel
