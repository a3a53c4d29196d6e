/*
 * Sends locally changed rows to the cloud in batches and stores what it answers for each row.
 * queryEntities picks the rows, upload cuts them into batches, and uploadBatch notes each row in
 * the table `unanswered` before it sends it; storeResults then works through the answers in short
 * transactions. Refused rows stay changed, so a later phase or findRefusedJobs can still find
 * them. _databaseError is shared along the way: each step sets it before its statements, so that
 * whatever throws names the right step.
 */
#include "cloud/Cloud.h"
#include "cloud/SyncRun.h"
#include "core/JsonText.h"
#include "model/JsonMembers.h"
#include "storage/Database.h"
#include "storage/Store.h"

#include <QElapsedTimer>

namespace vardel {

namespace {

constexpr qsizetype kBatchBytes = 256 * 1024;

qsizetype approximateBytes(const Entity &entity)
{
    // Only an estimate to cut batches by: it leaves out the tags and what JSON adds by escaping.
    return 350 + entity.path.size() + entity.name.size() + entity.description.size()
        + entity.attributes().size();
}

Json toJson(const Entity &entity)
{
    // The attributes travel as one string that holds JSON text, not as nested JSON; null
    // attributes become a JSON null.
    return {
        {"entityId", jsonOf(entity.id)},
        {"typeId", int(entity.typeId)},
        {"path", jsonOf(entity.path)},
        {"name", jsonOf(entity.name)},
        {"description", jsonOf(entity.description)},
        {"tags", jsonOf(entity.tags)},
        {"attributes", entity.attributes().isNull() ? Json() : Json(entity.attributes().toStdString())},
        {"version", jsonOf(entity.version)},
        {"status", int(entity.status)},
        {"createdAt", jsonOf(isoFromTicks(entity.createdAt))},
        {"createdBy", jsonOf(entity.createdBy)},
        {"updatedAt", jsonOf(isoFromTicks(entity.updatedAt))},
        {"updatedBy", jsonOf(entity.updatedBy)},
        {"revision", jsonOf(entity.revision)},
        {"localRevision", jsonOf(entity.localRevision)},
    };
}

} // namespace

// Jobs that a colleague deleted, and of which the user has changed something: he is asked. And photos that
// were changed elsewhere: only afterwards is known what becomes of their images.
Json SyncRun::rowsInQuestion()
{
    // `and` binds more tightly than `or`, so photos count whatever their status. A job counts when
    // it was changed itself, or when an active row directly below it was: with the path "a" and
    // the id "b-c", such rows have the path "a.bc". Rows below it that the cloud has never had,
    // with an empty revision, do not make it a question.
    const auto rows = _store.db.list<Entity>(
        R"(select row.id from sync join entity row on row.id = sync.entity_id
           where row.type_id = @Photo or sync.status = @Deleted and row.type_id = @Job and row.status = @Active
               and (row.local_revision <> @EmptyGuid or exists (
                   select 1 from entity part where part.path = row.path || '.' || replace(row.id, '-', '')
                       and part.status = @Active and part.local_revision <> @EmptyGuid
                       and part.revision <> @EmptyGuid)))",
        {{"@Job", int(EntityType::Job)},
         {"@Photo", int(EntityType::Photo)},
         {"@Active", int(EntityStatus::Active)},
         {"@Deleted", int(EntityStatus::Deleted)},
         {"@EmptyGuid", QUuid()}});
    if (!rows)
        throw std::runtime_error(_databaseError);
    Json ids = Json::array();
    for (const Entity &row : *rows)
        ids.push_back(jsonOf(formatCanonical(row.id)));
    return ids;
}

std::vector<Entity> SyncRun::queryEntities(const QString &condition)
{
    _databaseError = "DB error reading changed entities";
    // What lies in a row in question waits: it would bring a deleted job back to everybody.
    const QString sql
        = QStringLiteral("select * from entity where %1 and instr(path, @Root) and type_id in %2 and "
                         "local_revision <> @EmptyGuid and %3 and id not in (select entity_id from sync) and "
                         "not exists (select 1 from json_each(@InQuestion) where instr(entity.path, value))")
              .arg(QLatin1String(kPiece), typeSet(), condition);
    // Read once, before the pieces, so that all of them leave out the same rows.
    const QByteArray inQuestion = dumpJson(rowsInQuestion());
    std::vector<Entity> entities;
    inPieces("entity", [&](QVariantMap args) {
        args["@Root"] = formatCanonical(_request.rootEntityId);
        args["@EmptyGuid"] = QUuid();
        args["@InQuestion"] = inQuestion;
        auto rows = _store.db.list<Entity>(sql, args);
        if (!rows)
            throw std::runtime_error(_databaseError);
        // Answers are matched to rows by id, which a null id would spoil.
        std::erase_if(*rows, [](const Entity &row) { return row.id.isNull(); }); // it is damaged
        std::move(rows->begin(), rows->end(), std::back_inserter(entities));
    });
    return entities;
}

void SyncRun::uploadNewEntities()
{
    report("UploadingChanges");
    // An empty revision marks what the cloud has not accepted yet.
    upload(queryEntities("revision = @EmptyGuid"), true);
}

void SyncRun::uploadModifiedEntities()
{
    report("UploadingChanges");
    // No further condition, so new rows that uploadNewEntities could not get accepted are offered
    // here again.
    std::vector<Entity> entities = queryEntities("true");
    // Whoever hears of a job's end has to know of all that went with it.
    std::ranges::stable_partition(entities, [](const Entity &entity) {
        // Deleted jobs move to the end and the order stays otherwise: deleted job, photo, drawing
        // becomes photo, drawing, deleted job.
        return entity.typeId != EntityType::Job || !entity.isDeleted();
    });
    upload(entities, false);
}

void SyncRun::upload(const std::vector<Entity> &entities, bool asNew)
{
    SyncCounts counts;
    for (size_t at = 0; at < entities.size();) {
        report("UploadingChanges", qsizetype(at), qsizetype(entities.size()));
        const size_t first = at;
        // The limit is tested before a row is added, so even a huge row gets into a batch and the
        // loop always advances. Rows of 100,000 bytes go in threes: 200,000 is still below the
        // limit of 262,144, and the third ends the batch at 300,000.
        for (qsizetype bytes = 0; at < entities.size() && bytes <= kBatchBytes; ++at)
            bytes += approximateBytes(entities[at]);
        uploadBatch(std::span(entities).subspan(first, at - first), asNew, counts);
        // storeResults commits with Flush::Later, so a batch is flushed once, here, and not after
        // each of its short transactions.
        flush();
    }
    _statistics.counts.add(counts);
}

void SyncRun::uploadBatch(std::span<const Entity> batch, bool asNew, SyncCounts &counts)
{
    Json body = Json::array(), revisions = Json::array();
    _databaseError = "QueueNewAssetsForUpload failed";
    for (const Entity &entity : batch) {
        body.push_back(toJson(entity));
        revisions.push_back(Json::array({jsonOf(entity.id), jsonOf(entity.localRevision)}));
        if (entity.revision.isNull())
            queueAsset(entity);
    }
    _databaseError = "DB error storing what is sent";
    // This has to happen before the request. If the answer gets lost, the pair of id and revision
    // still tells what may have reached the cloud. Halves of a split batch come through here again
    // with the same pairs, hence `or ignore`.
    execute(
        "insert or ignore into unanswered select value ->> 0, value ->> 1 from json_each(@Revisions)",
        {{"@Revisions", dumpJson(revisions)}});
    // What others change from now on may go on from more than our pages, whether or not we hear of it.
    execute(
        "delete from job_before where id in (select value ->> 0 from json_each(@Revisions)) and "
        "(id, local_revision) not in (select value ->> 0, value ->> 1 from json_each(@Revisions))",
        {{"@Revisions", dumpJson(revisions)}});
    const QByteArray text = dumpJson(body);
    const CloudResponse response = asNew ? _cloud.post("api/client2/sync/new", text, _stop)
                                         : _cloud.put("api/client2/sync/updated", text, _stop);
    const char *failure = asNew ? "UploadNewEntities failed " : "UploadNonConflictEntities failed ";
    // Asked first, because contentOf throws without content, and one unwanted row would then end
    // the whole upload.
    if (!_refusals.isOfContent(response)) {
        storeResults(batch, contentOf(response, failure), asNew, counts);
    } else if (batch.size() > 1) {
        // Halving finds the unwanted row while the others get through. If one of eight rows is at
        // fault, batches of 8, 4, 4, 2, 2, 1 and 1 are sent, and seven rows are accepted.
        uploadBatch(batch.first(batch.size() / 2), asNew, counts);
        uploadBatch(batch.subspan(batch.size() / 2), asNew, counts);
    } else { // it stays, and all others go on
        // A later refusal overwrites this one.
        _refusal = failure + response.reason.toStdString();
    }
}

void SyncRun::storeResults(std::span<const Entity> sent, const Json &results, bool asNew, SyncCounts &counts)
{
    _databaseError = "DB error storing accepted revisions";
    for (auto result = results.begin(); result != results.end();) {
        // Each round is a transaction of its own that takes results for about kPieceMs; the next
        // one goes on at the same iterator. When a commit fails, the earlier rounds stay stored.
        Database::Transaction transaction(_store.db, Database::Flush::Later);
        QElapsedTimer held;
        held.start();
        for (; result != results.end() && held.elapsed() < kPieceMs; ++result) {
            QUuid id;
            // The id may come under either name. An answer whose id matches no row that was sent
            // is passed over.
            readMembers(*result, "uuid", id, "id", id);
            const auto entity
                = std::find_if(sent.begin(), sent.end(), [id](auto &entity) { return entity.id == id; });
            if (entity != sent.end())
                storeResult(*entity, *result, asNew, counts);
        }
        if (!transaction.commit())
            throw std::runtime_error(_databaseError);
    }
}

void SyncRun::storeResult(const Entity &sent, const Json &result, bool asNew, SyncCounts &counts)
{
    auto outcome = RequestResult::Ok;
    QString message;
    readMembers(result, "result", outcome, "message", message);
    if (outcome == RequestResult::Ok) {
        // This is the revision that was sent, not necessarily the row's present one: the user may
        // have edited it during the request.
        accept(sent.id, sent.localRevision);
        ++counts[sent.typeId].uploads;
    } else if (asNew) { // offered again as a changed one
        _statistics.errors += sent.id.toString(QUuid::WithoutBraces) + ',' + message;
    } else { // the next phase fetches the cloud's copy and keeps both
        // Being listed also keeps the row out of queryEntities. Active keeps rowsInQuestion from
        // taking it for a deleted job, and the size is estimated from our own copy because the
        // cloud's is not known here.
        execute(
            "insert into sync values (@Id, @EmptyGuid, @Active, @Size)",
            {{"@Id", sent.id},
             {"@EmptyGuid", QUuid()},
             {"@Active", int(EntityStatus::Active)},
             {"@Size", qlonglong(approximateBytes(sent))}});
    }
}

// Of what the cloud refused, most is a conflict by now, or settled. What it does not want at all, the user
// has to hear of.
QStringList SyncRun::findRefusedJobs()
{
    // A row counts while it still has the revision that was sent, so one edited since is left out.
    // The job is the row itself or its direct parent, and `distinct` names a job with three
    // refused drawings once. `cross join` makes SQLite start from `unanswered` instead of
    // searching all entities.
    const auto jobs = _store.db.list<Entity>(
        "select distinct coalesce(nullif(job.name, ''), json_extract(job.attributes, '$.reference')) as name "
        "from unanswered sent cross join entity row on row.id = entity_id and row.local_revision = "
        "sent.revision join entity job on job.id in (row.id, parent_id(row.path)) "
        "where job.type_id = @Job and instr(row.path, @Root) and row.type_id in "
            + typeSet() + " and not exists (select 1 from conflict where id in (row.id, job.id))",
        {{"@Job", int(EntityType::Job)}, {"@Root", formatCanonical(_request.rootEntityId)}});
    QStringList names;
    // A failed read gives an empty list and does not throw, unlike the queries above.
    for (const Entity &job : jobs.value_or(std::vector<Entity>()))
        names << job.name;
    return names;
}

} // namespace vardel
