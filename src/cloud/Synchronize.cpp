/*
 * Offers the entry points for synchronizing and decides how the outcomes of rows and files
 * combine. synchronize first moves the rows, under the lock cloud.synchronization, and then the
 * files, each with a SyncRun of its own. The functions for system, user and company only fill in a
 * request with a fixed root and set of types. Failures of either half pass through nameLocalCause,
 * which may replace the message but leaves the result code. isDatabaseResetRequired stands apart
 * and only compares fingerprints.
 */
#include "cloud/Synchronize.h"

#include "cloud/Cloud.h"
#include "cloud/SyncRun.h"
#include "core/JsonText.h"
#include "storage/Database.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QStorageInfo>
#include <QTemporaryFile>
#include <nlohmann/json.hpp>
#include <unistd.h>

namespace vardel {

using enum EntityType;

namespace syncTypes {
// These vectors are filled when the program starts, so static initialisers in other files must not
// rely on them.
const EntityTypes SystemBootstrap = {BootstrapSystem};
const EntityTypes UserBootstrap = {BootstrapUser, User, Relation, ContainerProfile};
const EntityTypes CompanyBootstrap
    = {BootstrapCompany, Company,      Relation,      ContainerSettings,     ContainerProfile,
       ContainerConfig,  EdgeStyleSet, ContainerWork, ContainerSharedConfig, ContainerSharedDropins};
const EntityTypes Work = {Job, Drawing, Layout, JobDetail};
const EntityTypes Dropins = {ContainerDropins, Dropin};
const EntityTypes Photos = {Photo, AssetJpgThumbnail, AssetJpgOriginal};
const EntityTypes Assets = {AssetJpgThumbnail, AssetJpgOriginal};
const EntityTypes Shared = {Company,      ContainerSharedConfig,  ContainerConfig,
                            EdgeStyleSet, ContainerSharedDropins, ContainerDropins,
                            Dropin};
const EntityTypes SharedStyles = {Company, ContainerSharedConfig, ContainerConfig, EdgeStyleSet};
} // namespace syncTypes

// A failing disk may only seem to take what is not flushed.
static bool canStore(const QString &folder)
{
    QTemporaryFile file(folder + "/XXXXXX");
    // Each step reaches further: write may stop in Qt's buffer, flush hands the byte to the
    // system, and fsync waits for the disk. The file is removed when it goes out of scope.
    return file.open() && file.write("x") == 1 && file.flush() && ::fsync(file.handle()) == 0;
}

void nameLocalCause(Response<> &failure, const Cloud &cloud, const Store &store)
{
    constexpr qint64 kLeastRoom = 16 << 20;
    // Only when the cloud is connected and something was still unavailable can the cause lie here.
    if (failure.result != RequestResult::Unavailable || !cloud.isConnected())
        return;
    // Room is checked before the trial write, since a full disk would fail that too and get the
    // less exact message. The limit is 16 MiB.
    if (QStorageInfo(store.db.dataFolder()).bytesAvailable() < kLeastRoom)
        failure.message = "Sync_DiskFull";
    else if (!canStore(store.db.dataFolder()))
        failure.message = "Sync_DiskRefuses";
    else if (store.db.isDamaged())
        failure.message = "Sync_Damaged";
}

SyncResult synchronizeRows(
    Cloud &cloud, const Store &store, const SyncRequest &request, std::stop_token stop,
    const SyncProgress &progress)
{
    // Turned away before the lock, so a useless request does not wait for a running one.
    if (request.typeIds.empty() || request.rootEntityId.isNull())
        return {RequestResult::Invalid, QStringLiteral("A synchronization needs a root and types")};
    // Held until the function returns, so a second caller waits for the whole run.
    const std::lock_guard oneAtATime(cloud.synchronization);
    SyncResult result = SyncRun(cloud, store, request, std::move(stop), progress).run();
    nameLocalCause(result, cloud, store);
    return result;
}

Response<> transferFiles(
    Cloud &cloud, const Store &store, const SyncRequest &request, std::stop_token stop,
    const SyncProgress &progress)
{
    // This run shares no members with the one that moved the rows; what waits for transfer has to
    // come from the database.
    Response<> result = SyncRun(cloud, store, request, std::move(stop), progress).transferFiles();
    nameLocalCause(result, cloud, store);
    return result;
}

SyncResult synchronize(
    Cloud &cloud, const Store &store, const SyncRequest &request, std::stop_token stop,
    const SyncProgress &progress)
{
    // `stop` is copied here, not moved, because the files need it as well.
    SyncResult result = synchronizeRows(cloud, store, request, stop, progress);
    // Unavailable rows do not keep the files from being tried; other failures, such as Invalid,
    // end it here.
    if (result.result != RequestResult::Ok && result.result != RequestResult::Unavailable)
        return result;
    // A row that the cloud does not take holds up no file.
    if (const Response<> files = transferFiles(cloud, store, request, stop, progress); result && !files) {
        // Reached only when the rows went well; otherwise their own failure stays the one
        // reported. The statistics and lastSyncTime of the rows are kept, as only the files
        // failed.
        result.result = files.result;
        result.message = files.message;
    }
    return result;
}

static SyncResult synchronizeTypes(
    Cloud &cloud, const Store &store, QUuid root, const EntityTypes &types, std::stop_token stop,
    const SyncProgress &progress)
{
    // The other members keep their defaults: no limit in days or rows, and no files downloaded.
    SyncRequest request;
    request.rootEntityId = root;
    request.typeIds = types;
    return synchronize(cloud, store, request, std::move(stop), progress);
}

SyncResult synchronizeSystem(
    Cloud &cloud, const Store &store, std::stop_token stop, const SyncProgress &progress)
{
    return synchronizeTypes(
        cloud, store, CompanyBootstrap::SystemId, syncTypes::SystemBootstrap, stop, progress);
}

SyncResult synchronizeUser(
    Cloud &cloud, const Store &store, std::stop_token stop, const SyncProgress &progress)
{
    // store.user has to be set. A null id in it comes back as Invalid from synchronizeRows.
    return synchronizeTypes(cloud, store, store.user->user.id, syncTypes::UserBootstrap, stop, progress);
}

SyncResult synchronizeCompany(
    Cloud &cloud, const Store &store, QUuid companyId, std::stop_token stop, const SyncProgress &progress)
{
    return synchronizeTypes(cloud, store, companyId, syncTypes::CompanyBootstrap, stop, progress);
}

Response<bool> isDatabaseResetRequired(Cloud &cloud, const Store &store)
{
    // Three cases must be told apart: no result when the read fails, an invalid value when there
    // is no such row, and an empty text when the row has no fingerprint. json_valid is there
    // because json_extract fails on malformed text.
    const auto fingerprint = store.db.value(
        "select coalesce(json_extract(attributes, '$.database.fingerprint'), '') from entity "
        "where type_id = @TypeId and path = @Path and json_valid(attributes)",
        {{"@TypeId", int(BootstrapSystem)}, {"@Path", formatCanonical(CompanyBootstrap::SystemId)}});
    if (!fingerprint)
        return {RequestResult::Unavailable, QStringLiteral("The local database cannot be read")};
    if (!fingerprint->isValid())
        return false; // nothing is stored yet
    const CloudResponse response = cloud.get("api/client2/sync/fingerprint");
    // Other error codes go on: without a fingerprint in the answer they end as "no reset".
    if (!response.isAvailable || response.status >= 500)
        return {RequestResult::Unavailable, response.reason};
    const Json *answer = response.json ? findKey(*response.json, "fingerprint") : nullptr;
    const QString current = answer ? stringOf(*answer) : QString();
    // A reset needs a fingerprint from the cloud. With "a" stored, "a" gives false, "b" gives true
    // and an empty one false; with an empty one stored, "b" gives true.
    return !current.isEmpty() && current != fingerprint->toString();
}

} // namespace vardel
