#pragma once

#include "core/Json.h"
#include "model/entities/EntityType.h"

#include <QStringList>
#include <QUuid>

#include <vector>

namespace vardel {

struct SyncRequest;

// How many rows of each kind went up, came down or were changed on both sides.
class SyncCounts
{
public:
    struct Counts {
        EntityType type;
        int uploads = 0, downloads = 0, conflicts = 0;
    };

    SyncCounts() = default;
    explicit SyncCounts(const std::vector<EntityType> &types); // these are listed even when nothing happens

    Counts &operator[](EntityType type);
    void add(const SyncCounts &other);
    bool anyUpdates() const;
    Json summarize() const;

private:
    std::vector<Counts> _counts;
};

// What a run did, for the event log.
struct SyncStatistics {
    QUuid rootEntityId;
    int daysToSync = 0;
    qint64 lastTimeSynced = 0; // 100 ns since the year 1, UTC
    SyncCounts counts;
    double durationSec = 0;
    QStringList errors;

    Json summarize() const;
};

} // namespace vardel
