#pragma once

#include "model/entities/JobEntity.h"

#include <memory>
#include <vector>

namespace vardel {

class DrawingEntity;
class EdgeStyleSetEntity;

// What a session is built from: read and parsed on any thread, then handed over whole.
struct LoadedJob {
    JobEntity job;
    std::vector<DrawingEntity> drawings; // in page order
    std::vector<Entity> layouts; // the newest first
    std::shared_ptr<const EdgeStyleSetEntity> edgeStyles;
};

} // namespace vardel
