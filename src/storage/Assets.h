#pragma once

#include "model/entities/EntityType.h"
#include "storage/Response.h"

#include <QList>
#include <QUuid>
#include <functional>
#include <vector>

namespace vardel {

class AssetEntity;
struct JobSummary;
struct Store;

// Files that belong to other rows, such as the images of photos. Sending and fetching them is up to cloud/.
namespace assets {

Response<AssetEntity> get(const Store &store, QUuid id); // with its content
Response<std::vector<AssetEntity>> query( // with their content
    const Store &store, QUuid parentId, const QList<EntityType> &types);
// The type, name, extension and content are given. When this fails, neither row nor file is left.
Response<> create(const Store &store, QUuid parentId, AssetEntity &asset);
Response<> remove(const Store &store, QUuid id); // marks the row as deleted, then removes the file

// Whether the cloud shows that it has this file: an answer to an upload may have come from somebody else.
using IsInCloud = std::function<bool(const AssetEntity &asset)>;
// Files that were written longer ago can be fetched again when they are looked at. Those that the cloud does
// not have stay. With 0 days all stay.
Response<> removeOldFiles(const Store &store, int days, const IsInCloud &isInCloud);

// The photos of all jobs whose files lie on this device.
struct LocalPhotos {
    int count = 0;
    int unsent = 0; // of them, those that the cloud does not have yet
    qint64 bytes = 0; // of all files
};
Response<LocalPhotos> countLocalPhotos(const Store &store);
// Jobs of the company with photos that are on their way to the cloud and whose files lie on this device, or
// that were changed since they went up. Those that were never sent count for a week: some users send none.
Response<std::vector<JobSummary>> queryUnsentJobs(const Store &store);
Response<> removeLocalPhotos(const Store &store, const IsInCloud &isInCloud); // but those that it lacks

} // namespace assets
} // namespace vardel
