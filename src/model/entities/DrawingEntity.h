#pragma once

#include "model/entities/TypedEntity.h"

namespace vardel {

// A page of a job.
class DrawingEntity : public TypedEntity
{
public:
    DrawingEntity()
        : TypedEntity(EntityType::Drawing)
    {
    }

protected:
    void write(Json &) const override { }
    void read(const Json &) override { }
};

} // namespace vardel
