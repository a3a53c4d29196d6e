#pragma once

#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobEntity.h"
#include "model/entities/LayoutEntity.h"

#include <memory>
#include <vector>

namespace vardel {

class HeldJob;

// What a session is built from: read and parsed on any thread, then handed over whole.
struct LoadedJob {
    JobEntity job;
    std::vector<DrawingEntity> drawings; // as stored: the job knows their order
    int missingPages = 0; // that the job names and its file lacks
    std::vector<LayoutEntity> layouts; // the newest first
    std::shared_ptr<const EdgeStyleSetEntity> edgeStyles; // null: none that is stored, or it is unreadable
    bool areEdgeStylesUnreadable = false; // they stay the job's
    std::shared_ptr<const HeldJob> held; // kept until the job's last save

    // The stored order first; pages that it does not know follow. Those that can be read are numbered.
    void orderPages(const QList<QUuid> &order);
};

} // namespace vardel
