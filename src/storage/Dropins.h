#pragma once

#include "model/entities/EntityType.h"
#include "storage/Response.h"

#include <QList>
#include <QUuid>
#include <vector>

namespace vardel {

class DropinEntity;
class DropinFolderEntity;
struct Store;

// Lists are sorted by name and hold deleted rows, too, which tell so.
namespace dropins {

Response<DropinEntity> get(const Store &store, QUuid id);
Response<> create(const Store &store, const DropinFolderEntity &folder, DropinEntity &dropin);
Response<> update(const Store &store, DropinEntity &dropin);
Response<> remove(const Store &store, QUuid id); // marks it as deleted
Response<std::vector<DropinEntity>> query(const Store &store, QUuid folderId);
Response<int> queryCount(const Store &store, QUuid folderId); // without deleted ones
// Anywhere in the active company:
Response<std::vector<DropinEntity>> queryFavorites(const Store &store);
Response<std::vector<DropinEntity>> querySearch(
    const Store &store, const QString &text); // folders, too: see their types

} // namespace dropins

namespace dropinFolders {

Response<> create(const Store &store, const DropinFolderEntity &parent, DropinFolderEntity &folder);
Response<> update(const Store &store, DropinFolderEntity &folder);
Response<> remove(const Store &store, QUuid id); // marks it and all that it holds as deleted
Response<std::vector<DropinFolderEntity>> query(const Store &store, QUuid parentId);
Response<std::vector<DropinFolderEntity>> queryRoot(
    const Store &store, QUuid companyId, const QList<EntityType> &types);

} // namespace dropinFolders
} // namespace vardel
