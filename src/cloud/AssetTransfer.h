#pragma once

#include "cloud/Synchronize.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Assets.h"

#include <QDeadlineTimer>
#include <QList>

namespace vardel {

class AssetEntity;

// Files of assets between this device and the cloud. All of these block.
namespace assets {

Response<> upload(Cloud &cloud, const Store &store, const AssetEntity &asset, std::stop_token stop = {});
Response<> download(
    Cloud &cloud, const Store &store, const AssetEntity &asset, std::stop_token stop = {},
    const SyncProgress &progress = {}); // told when it fails
// Downloads what is missing of everything below the root, and answers the last failure.
Response<> syncLocal(
    Cloud &cloud, const Store &store, QUuid rootId, const QList<EntityType> &types,
    std::stop_token stop = {});

// Asks the cloud for the beginning of a file, while there is time. One that it lacks is sent once more.
IsInCloud askingCloud(
    Cloud &cloud, const Store &store, std::stop_token stop = {},
    QDeadlineTimer time = QDeadlineTimer::Forever);

} // namespace assets

enum class AssetSyncType {
    None,
    Thumbnails,
    Originals,
    Both
}; // files of photos to fetch, as the settings say

// What others changed of a photo of the open job, for JobPhotos::takeOver()
struct ChangedPhoto {
    QUuid id;
    std::optional<PhotoEntity> photo; // none: only its images changed
    std::vector<HeldBackRow> rows; // of both
};

struct SynchronizedPhotos : Response<> {
    using Response<>::Response;
    std::vector<ChangedPhoto> changed;
    int conflicts = 0; // photos that were changed here, too
};

// The photos below a job, both ways, without their files.
SynchronizedPhotos synchronizePhotos(
    Cloud &cloud, const Store &store, QUuid jobId, std::stop_token stop = {});
// Then their files, however that ended. Answers why some photos are left on either side; after a failure,
// too, others may have arrived. Thumbnails come before large pictures, which may take minutes.
Response<> transferPhotos(
    Cloud &cloud, const Store &store, QUuid jobId, const Response<> &synchronized, std::stop_token stop = {},
    AssetSyncType fetched = AssetSyncType::Both, const std::function<void()> &thumbnailsArrived = {});

} // namespace vardel
