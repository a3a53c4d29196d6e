/*
 * Ties the members of a job to the keys they are stored under, some of which differ from the
 * member names.
 */
#include "model/entities/JobEntity.h"

#include "model/FieldArchive.h"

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
    // An empty text is kept; only a null one has its key omitted.
    if (notes.isNull())
        ar.omit("jobNotes");
}

} // namespace vardel
