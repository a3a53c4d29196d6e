#include "model/entities/JobEntity.h"

#include "model/FieldArchive.h"

#include <nlohmann/json.hpp>

namespace vardel {

JobEntity::JobEntity()
    : TypedEntity(EntityType::Job, BaseKeys::Capital)
{
}

void JobEntity::fields(FieldArchive &ar)
{
    ar("documentSequence", drawingSequence);
    ar("edgeStyleSetId", edgeStyleSetId);
    ar("formatVersion", formatVersion);
    ar("jobStatusId", jobStatusId);
    ar("reference", reference);
    ar("stagingAddressId", stagingAddressId);
    ar("jobDetailsId", jobDetailsId);
    ar("jobNotes", notes);
}

void JobEntity::write(Json &json) const
{
    FieldArchive ar = FieldArchive::writer(json);
    const_cast<JobEntity *>(this)->fields(ar); // a writer only looks
    if (notes.isNull())
        json["jobNotes"] = omitted();
}

void JobEntity::read(const Json &json)
{
    FieldArchive ar = FieldArchive::reader(json);
    fields(ar);
}

} // namespace vardel
