#pragma once

#include "model/entities/JobDetailsEntity.h"
#include "storage/Response.h"

#include <memory>

namespace vardel {

class JobContext;

// What is noted about the open job beside its drawings.
class JobDetailsContext
{
public:
    static std::shared_ptr<JobDetailsContext> open(JobContext &job, QUuid id); // null: the user is told why

    JobDetailsContext(JobContext &job, JobDetailsEntity entity);

    Response<> save(); // a record without id becomes a new one

    JobContext &job;
    JobDetailsEntity entity;
};

} // namespace vardel
