#pragma once

#include "model/entities/JobEntity.h"
#include "storage/Response.h"

#include <optional>
#include <vector>

namespace vardel {

class Database;
class DatabaseRow;
struct Store;

// A row that was changed here and in the cloud, both versions side by side.
struct ConflictSummary {
    struct Version {
        QString name;
        EntityStatus status{};
        QString updatedByName;
        qint64 updatedAt = 0;
    };
    QUuid id;
    EntityType typeId{};
    Version cloud, local;
};
void readRow(const DatabaseRow &row, ConflictSummary &summary);

enum class Resolution : int { None, KeepLocal, KeepCloud, KeepBoth };
const char *textKey(Resolution resolution);

// The cloud's versions are kept beside the local rows, which stay as they are until the user has decided.
namespace conflicts {

struct Conflicts {
    std::vector<ConflictSummary> conflicts;
    std::optional<JobEntity> localJob; // when the root is a job
};
Response<Conflicts> query(const Store &store, QUuid rootId); // of it and all below it

struct Versions {
    Entity cloud, local;
};
Response<Versions> get(const Store &store, QUuid id);

// With KeepBoth, which jobs don't have, the local version becomes a new row.
Response<> resolve(const Store &store, QUuid id, Resolution resolution);

// The local version once more, as a row that the cloud does not know; the number of rows made.
std::optional<int> copyLocal(Database &db, QUuid id);

// Undoes the deletion of a job, since somebody else worked on in it: of what was deleted with it at that
// time, not of what was deleted before. Rows that the cloud has a newer copy of are replaced by that.
enum class BringBack { All, Unsent }; // Unsent: of whose end the cloud has not heard
std::optional<int> bringBack(const Store &store, const Entity &deletedJob, BringBack what = BringBack::All);

} // namespace conflicts
} // namespace vardel
