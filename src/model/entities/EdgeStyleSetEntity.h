#pragma once

#include "model/entities/TypedEntity.h"

namespace vardel {

// The edge styles that jobs choose from.
class EdgeStyleSetEntity : public TypedEntity
{
public:
    EdgeStyleSetEntity()
        : TypedEntity(EntityType::EdgeStyleSet)
    {
    }

protected:
    void write(Json &) const override { }
    void read(const Json &) override { }
};

} // namespace vardel
