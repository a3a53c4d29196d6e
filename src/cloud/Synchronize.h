#pragma once

#include "cloud/SyncStatistics.h"
#include "model/entities/EntityType.h"
#include "storage/Photos.h"
#include "storage/Response.h"

#include <QSet>
#include <QUuid>

#include <functional>
#include <optional>
#include <stop_token>
#include <vector>

namespace vardel {

class Cloud;
struct Store;

using EntityTypes = std::vector<EntityType>;

namespace syncTypes {
extern const EntityTypes SystemBootstrap, UserBootstrap, CompanyBootstrap;
extern const EntityTypes Work, Dropins, Photos, Assets, Shared, SharedStyles;
} // namespace syncTypes

struct SyncRequest {
    static constexpr int InitialLimit = 250; // of the home page's first look at a company's jobs

    QUuid rootEntityId; // everything below it, of these types:
    EntityTypes typeIds;
    std::optional<EntityTypes> downloadAssetTypeIds; // none: no files are downloaded
    int parentTypeId = 0; // rows of this type come with all that lies below them
    int days = 0; // how far back; 0: all
    qint64 lastSyncTime = 0; // 100 ns since the year 1, UTC
    int limit = 0; // rows to list; 0: all
    bool activeOnly = false;
    std::optional<std::vector<QUuid>> relations; // given, even empty: also what others share
};

struct SyncResult : Response<> {
    using Response<>::Response;
    SyncStatistics statistics;
    QStringList refusedJobs; // names of those with changes that the cloud does not take from this user
    // What to store as the root's last synchronisation. None when something was left for the next one.
    std::optional<qint64> lastSyncTime;
    std::vector<HeldBackRow> heldBack; // what others changed of photos of open jobs
    QSet<QUuid> newerRows; // what else others changed that did not arrive, and the jobs that hold it
};

// The message is a text key.
using SyncProgress = std::function<void(const QString &message, int current, int total)>;

// Brings the local rows and the cloud's into step: uploads, downloads, and keeps what both sides changed as a
// conflict. Their files follow. Blocks until it is done or stopped, and holds the database for short pieces
// only.
SyncResult synchronize(
    Cloud &cloud, const Store &store, const SyncRequest &request, std::stop_token stop = {},
    const SyncProgress &progress = {});

// Its two halves, each one run at a time. Files can take long: nobody who only wants rows waits for them.
SyncResult synchronizeRows(
    Cloud &cloud, const Store &store, const SyncRequest &request, std::stop_token stop = {},
    const SyncProgress &progress = {});
Response<> transferFiles(
    Cloud &cloud, const Store &store, const SyncRequest &request, std::stop_token stop = {},
    const SyncProgress &progress = {});

// Says so when this computer cannot store what comes; else the trouble is elsewhere.
void nameLocalCause(Response<> &failure, const Cloud &cloud, const Store &store);

// The records that the functions of `bootstrap` read.
SyncResult synchronizeSystem(
    Cloud &cloud, const Store &store, std::stop_token stop = {}, const SyncProgress &progress = {});
SyncResult synchronizeUser(
    Cloud &cloud, const Store &store, std::stop_token stop = {}, const SyncProgress &progress = {});
SyncResult synchronizeCompany(
    Cloud &cloud, const Store &store, QUuid companyId, std::stop_token stop = {},
    const SyncProgress &progress = {});

// Whether the local database belongs to another state of the cloud and has to be built anew.
Response<bool> isDatabaseResetRequired(Cloud &cloud, const Store &store);

} // namespace vardel
