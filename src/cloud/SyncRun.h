#pragma once

#include "cloud/Cloud.h"
#include "cloud/Synchronize.h"
#include "core/Json.h"
#include "model/entities/Entity.h"
#include "storage/Conflicts.h"

#include <QVariantMap>
#include <span>

namespace vardel {

class AssetEntity;
class DatabaseRow;
class JobEntity;

// A row of the table `sync`: what the cloud holds and this run has not settled yet.
struct SyncRevision {
    QUuid id;
    int size = 0; // bytes, roughly
};
void readRow(const DatabaseRow &row, SyncRevision &revision);

// One run of synchronize(). Its phases follow each other; what the finished ones stored stays when a later
// one fails, and the next run starts over from there. Files travel afterwards.
class SyncRun
{
public:
    SyncRun(
        Cloud &cloud, const Store &store, const SyncRequest &request, std::stop_token stop,
        const SyncProgress &progress);
    SyncResult run();
    Response<> transferFiles();

private:
    struct Canceled {
    };
    struct Forbidden : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    Response<> attempt(const std::function<void()> &part); // tells how it ended
    void runPhases();
    void clearRevisions();
    void downloadRevisions();
    void settleRevisions();
    void uploadNewEntities();
    void downloadNonConflictEntities();
    void bringBackJobs();
    void uploadModifiedEntities();
    void downloadConflictEntities();
    void removeSettledConflicts();
    void bringBackImages();
    QStringList findRefusedJobs();

    // SyncDownload.cpp
    QString revisionsPath(qint64 epoch, int offset, int limit) const;
    void insertRevisions(const Json &rows);
    std::vector<SyncRevision> queryNonConflictRevisions();
    using StoreEntity = void (SyncRun::*)(const Entity &, SyncCounts &);
    void download(const std::vector<SyncRevision> &revisions, const QString &progress, StoreEntity store);
    void storeEntity(const Entity &entity, SyncCounts &counts);
    void accept(QUuid id, QUuid revision);
    void removeKnownRevisions();

    // SyncConflicts.cpp
    void storeConflict(const Entity &cloudCopy, SyncCounts &counts);
    bool hasOnlyOtherPages(const Entity &version, const Entity &local);
    bool takeOverPages(const Entity &cloudCopy, JobEntity ours);
    std::vector<Json> deletedPages(const Entity &job);
    void holdBack(const Entity &cloudCopy, const Entity &local);
    void tellNewer(const Entity &cloudCopy);
    bool isAny(const QString &rows, const QVariantMap &args);
    bool wasSent(QUuid id, QUuid revision);
    void keepBoth(const Entity &cloudCopy);
    void askAbout(const Entity &job);
    void bringBack(const Entity &deletedJob, conflicts::BringBack what = conflicts::BringBack::All);

    // SyncUpload.cpp
    std::vector<Entity> queryEntities(const QString &condition);
    Json rowsInQuestion(); // their ids as paths have them
    void upload(const std::vector<Entity> &entities, bool asNew);
    void uploadBatch(std::span<const Entity> batch, bool asNew, SyncCounts &counts);
    void storeResults(std::span<const Entity> sent, const Json &results, bool asNew, SyncCounts &counts);
    void storeResult(const Entity &sent, const Json &result, bool asNew, SyncCounts &counts);

    // AssetTransfer.cpp
    using AssetTransfer = std::function<Response<>(const AssetEntity &)>;
    void transferAssets(const EntityTypes &types, const char *condition, const AssetTransfer &transfer);

    void endIfStopped() const;
    const Json &contentOf(
        const CloudResponse &response, const char *failure) const; // throws when there is none
    // Goes through a table in short pieces, since others wait for the database meanwhile. The statements get
    // @From and @To, and name the rows by kPiece.
    void inPieces(const char *table, const std::function<void(const QVariantMap &)> &piece);
    static constexpr qint64 kPieceMs = 2; // after that others get the database
    static constexpr qint64 kMaxRows = 1024;
    static constexpr const char *kPiece = "rowid > @From and rowid <= @To";
    int execute(
        const QString &sql, const QVariantMap &args = {}); // the number of rows changed; throws on failure
    void flush(); // after each batch, whose pieces are not flushed one by one
    void queueAsset(const Entity &entity);
    void clearAssetTable() { execute("delete from asset where true"); } // forgets what waits
    bool hasType(EntityType type) const;
    QString typeSet() const { return typeSet(_request.typeIds); }
    static QString typeSet(const EntityTypes &types) { return '(' + joined(types) + ')'; }
    static QString joined(const EntityTypes &types); // "400,401"
    void report(const QString &message, qsizetype current = 0, qsizetype total = 0) const;

    Cloud &_cloud;
    const Store &_store;
    const SyncRequest &_request;
    const std::stop_token _stop;
    const SyncProgress &_progress;
    const char *_databaseError = ""; // said when the database fails in this phase
    SyncStatistics _statistics;
    QStringList _conflicts; // ids of the rows that this run has found in one
    std::vector<HeldBackRow> _heldBack;
    QSet<QUuid> _newerRows;
    bool _isOutdated = false; // something was deleted since the listing, or can go up only now
    Refusals _refusals;
    std::string _refusal; // why the cloud took some row not at all
};

// Writes all columns but the local summary into "entity", "asset" or "conflict"; a row with the same id is
// replaced where the condition holds.
QString upsertSql(const QString &table, const QString &condition = QStringLiteral("true"));

} // namespace vardel
