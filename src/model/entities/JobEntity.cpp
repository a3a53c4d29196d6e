#include "model/entities/JobEntity.h"

#include "model/JsonMembers.h"

namespace vardel {

JobEntity::JobEntity()
    : TypedEntity(EntityType::Job, BaseKeys::Capital)
{
}

void JobEntity::write(Json &json) const
{
    Json sequence = Json::array();
    for (QUuid page : drawingSequence)
        sequence.push_back(jsonOf(page));
    json["documentSequence"] = std::move(sequence);
    json["edgeStyleSetId"] = jsonOf(edgeStyleSetId);
    json["formatVersion"] = formatVersion;
    json["jobStatusId"] = jobStatusId;
    json["reference"] = jsonOf(reference);
    json["stagingAddressId"] = jsonOf(stagingAddressId);
    json["jobDetailsId"] = jsonOf(jobDetailsId);
    json["jobNotes"] = notes.isNull() ? omitted() : jsonOf(notes);
}

void JobEntity::read(const Json &json)
{
    readMembers(
        json, "documentSequence", drawingSequence, "edgeStyleSetId", edgeStyleSetId, "formatVersion",
        formatVersion, "jobStatusId", jobStatusId, "reference", reference, "stagingAddressId",
        stagingAddressId, "jobDetailsId", jobDetailsId, "jobNotes", notes);
}

} // namespace vardel
