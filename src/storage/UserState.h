#pragma once

#include "model/bootstrap/UserBootstrap.h"
#include "storage/Access.h"

#include <memory>
#include <vector>

namespace vardel {

class EdgeStyleSetEntity;

// The signed-in user at work. Never changed once shared: signing in, loading the user and changing the
// company make a new one.
struct UserState {
    UserBootstrap user;
    std::shared_ptr<const CompanyBootstrap> company; // null until one is activated
    Access access;
    std::vector<std::shared_ptr<const EdgeStyleSetEntity>> edgeStyleSets; // of the company, deleted ones too

    std::vector<std::shared_ptr<const EdgeStyleSetEntity>> activeEdgeStyleSets() const;
    std::shared_ptr<const EdgeStyleSetEntity> firstOrDefaultEdgeStyleSet() const; // an active one if possible
};

} // namespace vardel
