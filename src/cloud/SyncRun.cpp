/*
 * Carries out one synchronisation from the first listing to the result, and holds the helpers that
 * its phases share. The phases pass their work on through the table `sync`, so their order
 * matters. A failure anywhere is thrown and becomes a result in attempt(); what was committed
 * before it stays. Long work on the database is cut into short transactions so that others get
 * their turn, with flushing left for later.
 */
#include "cloud/SyncRun.h"

#include "cloud/Cloud.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/bootstrap/SystemBootstrap.h"
#include "storage/Database.h"
#include "storage/DatabaseRow.h"
#include "storage/EntityColumns.h"
#include "storage/HeldJob.h"
#include "storage/Jobs.h"
#include "storage/Store.h"

#include <QElapsedTimer>

#include <nlohmann/json.hpp>

namespace vardel {

void readRow(const DatabaseRow &row, SyncRevision &revision)
{
    row.read("entity_id", revision.id);
    row.read("size", revision.size);
}

SyncRun::SyncRun(
    Cloud &cloud, const Store &store, const SyncRequest &request, std::stop_token stop,
    const SyncProgress &progress)
    : _cloud(cloud)
    , _store(store)
    , _request(request)
    , _stop(std::move(stop))
    , _progress(progress)
    , _statistics{
          request.rootEntityId, request.days, request.lastSyncTime, SyncCounts(request.typeIds), 0, {}}
{
}

SyncResult SyncRun::run()
{
    logInfo(
        "Service.Sync",
        QStringLiteral("Sync, id %1, types [%2], %3 days")
            .arg(_request.rootEntityId.toString(QUuid::WithoutBraces), joined(_request.typeIds))
            .arg(_request.days));
    QElapsedTimer timer;
    timer.start();
    // Taken before the listing, so that what changes in the cloud during the run is listed by the
    // next one.
    const qint64 begun = ticksNow();

    SyncResult result;
    const Response<> outcome = attempt([&] {
        runPhases();
        // Set when something settled in the first pass has to go up in this run. The flag is
        // cleared before the second pass, and there is no third.
        if (std::exchange(_isOutdated, false))
            runPhases();
        result.refusedJobs = findRefusedJobs();
        // The time moves on only if the listing had no limit, nothing that could simply be taken
        // over is left, and the data is flushed. Otherwise the next run would skip what this one
        // missed.
        if (!_request.limit && queryNonConflictRevisions().empty() && _store.db.flush())
            result.lastSyncTime = begun;
    });
    result.result = outcome.result;
    result.message = outcome.message;
    // Done after a failed run, too, since its earlier pieces are already stored.
    if (hasType(EntityType::Job))
        (void)jobs::updateSummaries(_store, _request.rootEntityId);
    _statistics.durationSec = double(timer.elapsed()) / 1000;
    // The results are moved out, so an object serves for one run only.
    result.statistics = std::move(_statistics);
    result.heldBack = std::move(_heldBack);
    result.newerRows = std::move(_newerRows);
    return result;
}

// A cancellation is recorded but not reported as progress; other failures are both. Forbidden
// alone becomes Unauthorized.
Response<> SyncRun::attempt(const std::function<void()> &part)
{
    Response<> result;
    try {
        part();
    } catch (const Canceled &) {
        result = {RequestResult::Canceled, QStringLiteral("Sync canceled")};
        _statistics.errors += result.message;
    } catch (const std::exception &error) {
        const QString message = QString::fromUtf8(error.what());
        const bool isForbidden = dynamic_cast<const Forbidden *>(&error);
        result
            = {isForbidden ? RequestResult::Unauthorized : RequestResult::Unavailable,
               QStringLiteral("Sync failed: ") + message};
        _statistics.errors += message;
        report(result.message);
    }
    return result;
}

void SyncRun::runPhases()
{
    // downloadConflictEntities() fetches all that is still in `sync`, so known rows have to be
    // struck out before it. bringBackJobs() may add entries and therefore comes earlier, while
    // removeSettledConflicts() spares what is still listed and has to come later.
    clearRevisions();
    downloadRevisions();
    settleRevisions();
    uploadNewEntities();
    downloadNonConflictEntities();
    removeKnownRevisions();
    bringBackJobs();
    uploadModifiedEntities();
    downloadConflictEntities();
    removeSettledConflicts();
    bringBackImages();
    // Thrown only here, so that a refusal does not keep the other phases from running.
    if (!_refusal.empty())
        throw std::runtime_error(_refusal);
}

void SyncRun::clearRevisions()
{
    _databaseError = "DB error clearing sync table";
    if (!HeldJob::prepare(_store.db))
        throw std::runtime_error(_databaseError);
    execute("delete from sync where true");
}

void SyncRun::endIfStopped() const
{
    if (_stop.stop_requested())
        throw Canceled();
}

// The result may refer into the response, so the caller has to keep that alive while it uses the
// rows.
const Json &SyncRun::contentOf(const CloudResponse &response, const char *failure) const
{
    // Asked first, so that a request broken off by the stop ends as canceled and not as a failure.
    endIfStopped();
    if (isForbidden(response.status))
        throw Forbidden(failure + response.reason.toStdString());
    if (!response.isOk())
        throw std::runtime_error(failure + response.reason.toStdString());
    // Such as the page on which a hotel's network wants its password.
    if (!response.json || !(response.json->is_array() || response.json->is_null()))
        throw std::runtime_error(failure + std::string("unexpected answer"));
    static const Json nothing = Json::array();
    return response.json->is_null() ? nothing : *response.json;
}

// Walks the rowids in windows that adapt to the time they take: while they are quick, 0 to 64, 64
// to 192, 192 to 448. A slow one halves the next, but never below one row, so that the loop
// advances. An empty table has no highest rowid, which reads as 0, and no piece runs.
void SyncRun::inPieces(const char *table, const std::function<void(const QVariantMap &)> &piece)
{
    const auto last = _store.db.value(QStringLiteral("select max(rowid) from ") + QLatin1String(table));
    if (!last)
        throw std::runtime_error(_databaseError);
    qint64 rows = 64; // they differ in size by a factor of a thousand
    for (qint64 from = 0; from < last->toLongLong();) {
        endIfStopped();
        QElapsedTimer timer;
        timer.start();
        piece({{"@From", from}, {"@To", from + rows}});
        from += rows;
        rows = timer.elapsed() < kPieceMs ? std::min(2 * rows, kMaxRows) : std::max(rows / 2, qint64(1));
    }
}

// Returns the number of changed rows; callers take 0 to mean that a condition kept the row as it
// was.
int SyncRun::execute(const QString &sql, const QVariantMap &args)
{
    Database::Transaction piece(_store.db, Database::Flush::Later);
    const auto changed = _store.db.execute(sql, args);
    if (!changed || !piece.commit())
        throw std::runtime_error(_databaseError);
    return *changed;
}

void SyncRun::flush()
{
    if (!_store.db.flush())
        throw std::runtime_error(_databaseError);
}

bool SyncRun::hasType(EntityType type) const
{
    return std::find(_request.typeIds.begin(), _request.typeIds.end(), type) != _request.typeIds.end();
}

QString SyncRun::joined(const EntityTypes &types)
{
    QStringList ids;
    for (EntityType type : types)
        ids += QString::number(int(type));
    return ids.join(',');
}

void SyncRun::report(const QString &message, qsizetype current, qsizetype total) const
{
    if (_progress)
        _progress(message, int(current), int(total));
}

// The condition guards only the update: a row whose id is not in the table yet is inserted
// regardless. In it, `excluded` is the incoming row and the table's name the stored one.
QString upsertSql(const QString &table, const QString &condition)
{
    static const EntityColumns columns;
    return QStringLiteral("insert into %1 (%2) values (%3) on conflict (id) do update set %4 where %5")
        .arg(table, columns.joined(), columns.joined("@%1"), columns.joined("%1 = excluded.%1"), condition);
}

// A null revision marks such a file in `asset`. Its row is replaced only by one whose revision is
// null as well.
void SyncRun::queueAsset(const Entity &entity)
{
    // A file that still has to go up is not asked for.
    static const QString sql = upsertSql(
        "asset",
        QStringLiteral("asset.revision <> '%1' or excluded.revision = '%1'")
            .arg(QUuid().toString(QUuid::WithoutBraces)));
    if (_store.system->isAssetEntity(entity.typeId))
        execute(sql, EntityColumns().args(entity));
}

} // namespace vardel
