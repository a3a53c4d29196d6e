#pragma once

#include "storage/Response.h"

#include <QUuid>

namespace vardel {

class JobDetailsEntity;
class JobEntity;
struct Store;

namespace jobDetails {

Response<JobDetailsEntity> get(const Store &store, QUuid id);
// The id of the record that the job names or, when that is none, of one that lies below it; null: it has
// none.
Response<QUuid> find(const Store &store, const JobEntity &job);
Response<> create(const Store &store, const JobEntity &job, JobDetailsEntity &details);
Response<> update(const Store &store, JobDetailsEntity &details);
Response<> remove(const Store &store, QUuid id); // marks them as deleted
Response<JobDetailsEntity> copy(const Store &store, QUuid sourceJobId, QUuid targetJobId, QUuid id);

} // namespace jobDetails
} // namespace vardel
