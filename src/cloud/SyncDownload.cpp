/*
 * Lists what has changed in the cloud and takes over the rows that need no decision. The listing
 * goes into the table `sync`; entries are struck out as soon as the local row has the same
 * revision, so what remains is what still differs. Rows are then fetched in batches and handed one
 * by one to a store method, either the plain one here or the one for conflicts. Each step sets
 * _databaseError before it touches the database, because that text is what a failing statement
 * throws.
 */
#include "cloud/Cloud.h"
#include "cloud/SyncRun.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/JsonMembers.h"
#include "storage/Database.h"
#include "storage/Entities.h"
#include "storage/EntityColumns.h"
#include "storage/HeldJob.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QElapsedTimer>

namespace vardel {

namespace {

// The first is how far back a listing goes when the request names no days. The second is asked for
// again before the last run; what is known already drops out in removeKnownRevisions().
constexpr int kAllDays = 3650, kOverlapDays = 1;
// Ten million ticks to the second make 864,000,000,000 a day. That is too much for a 32-bit int,
// hence the LL on the first factor.
constexpr qint64 kTicksPerDay = 24LL * 60 * 60 * 10'000'000;
constexpr int kPageRows = 15000; // of a listing
constexpr int kBatchBytes = 2 * 1024 * 1024; // of a download
// Others wait while the database is held.
constexpr size_t kInsertedRows = 250;

// Gives nothing for a row that cannot be read, so that the rest of its batch is still stored. Its
// entry stays in `sync`; if the row is missing or unchanged here, run() then does not set
// lastSyncTime.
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
        // A JSON null counts as absent. Dumped, it would be stored as the text "null".
        if (const Json *attributes = findKey(json, "attributes"); attributes && !attributes->is_null())
            entity.setAttributes(dumpJson(*attributes));
        if (const Json *attachments = findKey(json, "attachments"); attachments && !attachments->is_null())
            entity.attachments = QString::fromUtf8(dumpJson(*attachments));
        // The id is the key of the upsert, so a row without one is dropped like one that cannot be
        // parsed.
        if (entity.id.isNull())
            throw std::invalid_argument("no id");
        return entity;
    } catch (const std::exception &error) {
        logError("InternalError", QStringLiteral("Row of the cloud: ") + QString::fromUtf8(error.what()));
        return {};
    }
}

} // namespace

// The types are repeated parameters: 3 and 7 become "&types=3&types=7". A listing by relations has
// its own address and sends neither parent type nor activeOnly.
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
    // A usable last sync time replaces this start, whatever the days say: the listing then begins
    // one day before that time. Listings by relations never use it and go by days alone.
    qint64 since = ticksNow() - kTicksPerDay * (_request.days > 0 ? _request.days : kAllDays);
    const bool isFuture = _request.lastSyncTime > ticksNow(); // the clock was set back since
    if (!_request.relations && _request.lastSyncTime > 0 && !isFuture)
        since = _request.lastSyncTime - kTicksPerDay * kOverlapDays;
    // The device's time is moved by the offset between its clock and the cloud's, so that a wrong
    // clock here does not cut off changes.
    const qint64 epoch = dateTimeToUnixTimeMilliseconds(timeOf(since)) + _cloud.clockOffset().count();
    logDebug(
        "Service.Cloud",
        QStringLiteral("Syncing types [%1] since %2")
            .arg(joined(_request.typeIds), timeOf(since).toLocalTime().toString(Qt::ISODate)));

    report("CheckingForUpdates");
    const char *failure
        = _request.relations ? "GetRelationEntityRevisions failed: " : "GetEntityRevisions failed: ";
    const int limit = _request.relations ? 0 : _request.limit;
    // A limit of 100 makes pages of 100 rows; 0 or 20,000 makes pages of 15,000. A limit above the
    // page size ends the loop after the page that reaches it.
    const int pageRows = limit >= 1 && limit <= kPageRows ? limit : kPageRows;
    for (int count = 0;;) {
        const CloudResponse response = _cloud.get(revisionsPath(epoch, count, pageRows), {}, _stop);
        const Json &rows = contentOf(response, failure);
        insertRevisions(rows);
        count += int(rows.size());
        // A short page is the last one. If the last page happens to be full, one more request is
        // made, which brings no rows and ends the loop.
        if (int(rows.size()) < pageRows || (limit >= 1 && count >= limit))
            return;
    }
}

void SyncRun::insertRevisions(const Json &rows)
{
    _databaseError = "DB error adding revisions to sync table";
    // Each piece is a transaction of its own: 600 rows go in as 250, 250 and 100.
    for (size_t at = 0; at < rows.size(); at += kInsertedRows) {
        const auto end = rows.begin() + std::ptrdiff_t(std::min(rows.size(), at + kInsertedRows));
        // The values go in by position, so their order has to be that of the columns: id,
        // revision, status, size.
        execute(
            "insert into sync select json_extract(value, '$.id'), json_extract(value, '$.revision'), "
            "json_extract(value, '$.status'), json_extract(value, '$.size') from json_each(@Rows)",
            {{"@Rows", dumpJson(Json(rows.begin() + std::ptrdiff_t(at), end))}});
    }
}

void SyncRun::settleRevisions()
{
    // Whoever is still being asked about a row has it in conflict, however long ago the cloud listed it.
    _databaseError = "DB error adding conflicts to sync table";
    // An entry from the listing wins over the revision kept in `conflict`. Rows missing here are
    // left out, since there is nothing to decide about them. The length of the attributes serves
    // as the size by which download() fills its batches.
    execute(
        "insert into sync select id, revision, status, length(attributes) from conflict "
        "where instr(path, @Root) and type_id in "
            + typeSet() + " and id in (select id from entity) and id not in (select entity_id from sync)",
        {{"@Root", formatCanonical(_request.rootEntityId)}});

    // It is among what was sent: only the answer was lost.
    _databaseError = "DB error settling what was sent";
    // Id and revision have to match as a pair: if the cloud has gone on to another revision since,
    // the row is not settled here. The list is read in full first because accept() deletes from
    // `unanswered`.
    const auto sent
        = _store.db.list<Entity>("select entity_id as id, revision from unanswered "
                                 "where (entity_id, revision) in (select entity_id, revision from sync)");
    if (!sent)
        throw std::runtime_error(_databaseError);
    for (const Entity &row : *sent)
        accept(row.id, row.revision);
    // Has to follow accept(), which gives local rows the listed revision and so makes their
    // entries known.
    removeKnownRevisions();
}

// The cloud has this revision, and ours goes on from it: what was changed since still has to be sent.
void SyncRun::accept(QUuid id, QUuid revision)
{
    // The cloud's differs from it in pages only: see uploadBatch().
    execute(
        "update job_before set revision = @Revision "
        "where id = @Id and revision = (select revision from entity where id = @Id)",
        {{"@Revision", revision}, {"@Id", id}});
    // If the local revision is the accepted one, nothing was changed after sending and the row
    // becomes clean. If B was sent and the row has since become C, it now goes on from B and C
    // still has to go up. The update of `job_before` has to come first, as it finds its row by the
    // revision that is overwritten here.
    execute(
        "update entity set revision = @Revision, "
        "local_revision = case local_revision when @Revision then @EmptyGuid else local_revision end "
        "where id = @Id and local_revision <> @EmptyGuid",
        {{"@Revision", revision}, {"@EmptyGuid", QUuid()}, {"@Id", id}});
    execute("delete from unanswered where entity_id = @Id", {{"@Id", id}});
}

// Runs after the listing and again after the plain download, so that downloadConflictEntities()
// finds only what still differs.
void SyncRun::removeKnownRevisions()
{
    _databaseError = "DB error pruning synced entities from sync table";
    inPieces("sync", [this](const QVariantMap &piece) {
        execute(
            QStringLiteral("delete from sync where %1 and exists (select 1 from entity where entity.id = "
                           "sync.entity_id and entity.revision = sync.revision)")
                .arg(QLatin1String(kPiece)),
            piece);
    });
}

// Picks the entries that can be taken over without asking: active in the cloud and missing here,
// unchanged here, or deleted here. Rows changed here and still active are left for
// storeConflict(). run() calls this again at the end to see whether anything was left behind.
std::vector<SyncRevision> SyncRun::queryNonConflictRevisions()
{
    _databaseError = "DB error reading sync table";
    std::vector<SyncRevision> revisions;
    inPieces("sync", [&](QVariantMap args) {
        args["@ActiveStatus"] = int(EntityStatus::Active);
        args["@Deleted"] = int(EntityStatus::Deleted);
        args["@EmptyGuid"] = QUuid();
        // Both joined tables have a rowid, so each mention in kPiece needs the prefix: the first
        // gets it from the format, later ones from the replacement.
        const auto rows = _store.db.list<SyncRevision>(
            QStringLiteral(
                "select sync.entity_id, sync.size from sync left join entity on entity.id = sync.entity_id "
                "where sync.%1 and (entity.id is null and sync.status = @ActiveStatus "
                "or entity.local_revision = @EmptyGuid or entity.status = @Deleted)")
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
    // Set after the query, which sets a text of its own.
    _databaseError = "DB error upserting entities from server";
    download(revisions, "DownloadingUpdates", &SyncRun::storeEntity);
}

void SyncRun::download(const std::vector<SyncRevision> &revisions, const QString &progress, StoreEntity store)
{
    for (size_t at = 0; at < revisions.size();) {
        report(progress, qsizetype(at), qsizetype(revisions.size()));
        Json ids = Json::array();
        // The size is checked before a row is added, so a batch has at least one row and may
        // exceed the limit by its last. Rows of 1,500,000 and 1,000,000 bytes go together; the
        // next one waits.
        for (int bytes = 0; at < revisions.size() && bytes < kBatchBytes; ++at) {
            ids.push_back(jsonOf(revisions[at].id));
            bytes += revisions[at].size;
        }
        const CloudResponse response = _cloud.get("api/client2/sync/batch", dumpJson(ids), _stop);
        const Json &rows = contentOf(response, "GetServerEntityBatch failed ");

        // All rows are parsed before the transaction begins, so that the database is not held
        // meanwhile.
        std::vector<Entity> entities;
        for (const Json &row : rows)
            if (auto entity = readEntity(row))
                entities.push_back(std::move(*entity));
        // One transaction takes as many rows as fit into kPieceMs. A stop is noticed only between
        // transactions, so that it never cuts one in half.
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
            // Added only after the commit: rows of a failed transaction are not counted.
            _statistics.counts.add(counts);
        }
        flush();
    }
}

// Takes the cloud's row over, unless the local one was changed or opened since the listing.
void SyncRun::storeEntity(const Entity &entity, SyncCounts &counts)
{
    // Read before the upsert, which overwrites the deleted status. An empty list means that there
    // is nothing to bring back, no list at all that the query failed.
    std::optional<std::vector<Entity>> deleted = std::vector<Entity>();
    if (entity.typeId == EntityType::Job && entity.status == EntityStatus::Active)
        deleted = _store.db.list<Entity>(
            "select id, path, updated_at, local_revision from entity where id = @Id and status = @Deleted",
            {{"@Id", entity.id}, {"@Deleted", int(EntityStatus::Deleted)}});
    if (!deleted)
        throw std::runtime_error(_databaseError);
    // A missing row is inserted; an existing one is replaced only if it is unchanged or deleted
    // here and its job is not open.
    static const QString sql = upsertSql(
        "entity",
        QStringLiteral("(entity.local_revision = '%1' or entity.status = %2) and not %3")
            .arg(QUuid().toString(QUuid::WithoutBraces))
            .arg(int(EntityStatus::Deleted))
            .arg(HeldJob::condition("entity")));
    // Nothing was changed, so the download is not counted either. storeConflict() compares that
    // count to learn that the row was held back.
    if (!execute(sql, EntityColumns().args(entity)))
        return;
    // Somebody worked on in it before the cloud heard of its end, or brought it back afterwards. Of the end
    // of its photos the cloud would hear only now, when the job is opened.
    using enum conflicts::BringBack;
    for (const Entity &job : *deleted)
        bringBack(job, job.isDirty() ? All : Unsent);
    queueAsset(entity);
    ++counts[entity.typeId].downloads;
}

} // namespace vardel
