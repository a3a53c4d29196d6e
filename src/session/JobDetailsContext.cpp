/*
 * Reads the details record of a job and writes it back at once, as a new row or over the existing
 * one. A record that cannot be read yields a warning and null instead of an empty record that
 * could be mistaken for the stored one.
 */
#include "session/JobDetailsContext.h"

#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "storage/JobDetails.h"

namespace vardel {

std::shared_ptr<JobDetailsContext> JobDetailsContext::open(JobContext &job, QUuid id)
{
    Response<JobDetailsEntity> read = jobDetails::get(job.session.store, id);
    if (read)
        return std::make_shared<JobDetailsContext>(job, std::move(*read));
    job.session.designer().popup(
        UxDesignerPopupType::Warning, job.entity.name, textOf("Job_DetailsNotRead"), read.message);
    return nullptr;
}

JobDetailsContext::JobDetailsContext(JobContext &job, JobDetailsEntity details)
    : job(job)
    , entity(std::move(details))
{
}

Response<> JobDetailsContext::save()
{
    if (job.isMemoryOnly || job.entity.isDeleted())
        return {RequestResult::Invalid, textOf("Job_NotKept")};
    const Store &store = job.session.store;
    const bool isNew = entity.id.isNull();
    const Response<> response = storeAtOnce(store, [&] {
        return isNew ? jobDetails::create(store, job.entity, entity) : jobDetails::update(store, entity);
    });
    // A successful write is taken as a chance to repeat others that failed. After a failed
    // creation the id is cleared, so that the next save creates the record and does not update a
    // row that was never stored.
    if (response)
        job.saveAgain(); // there is room on the disk
    else if (isNew)
        entity.id = {};
    return response;
}

} // namespace vardel
