#pragma once

#include "model/entities/JobEntity.h"
#include "storage/JobSummary.h"
#include "storage/Response.h"

#include <functional>
#include <vector>

namespace vardel {

class Database;
class Entity;
struct LoadedJob;
struct Store;

// Each function checks its arguments and the user's right first. What is created or updated gets its id, path
// and stamps when the answer is Ok.
namespace jobs {

Response<JobEntity> get(const Store &store, QUuid id);
Response<> create(const Store &store, JobEntity &job); // in the active company
Response<> update(const Store &store, JobEntity &job);
Response<> remove(const Store &store, QUuid id); // marks it and everything below it as deleted
Response<> removeHard(const Store &store, QUuid id); // removes the rows
// A copy beside it with all its pages, layouts, details and those photos whose images are on this device.
// `change` sees it before anything is stored.
struct ClonedJob {
    JobEntity job;
    int missingPhotos = 0;
};
Response<ClonedJob> clone(const Store &store, QUuid id, const std::function<void(JobEntity &)> &change = {});
// Stores a job of another origin in the active company. It and its children keep their ids.
Response<> import(const Store &store, JobEntity &job, std::vector<Entity> children);
Response<int> queryCount(const Store &store, const JobFilter &filter = {});
// As the lists mark them: of this company or, without one, of all on this device
Response<int> queryUnsentCount(Database &db, QUuid companyId = {});
Response<int> queryModifiedCount(const Store &store, int maxDaysOld = 0); // not uploaded yet; 0: of any age

// The job with its pages, layouts and edge-style set, read and parsed; the session is built from them.
Response<LoadedJob> load(const Store &store, QUuid id);

Response<JobSummary> summary(const Store &store, QUuid id);
Response<std::vector<JobSummary>> summaries(
    const Store &store, const JobFilter &filter = {}, const JobPage &page = {});
Response<ListedJobs> list(const Store &store, const JobFilter &filter, const JobPage &page);
// Page count, last change and change state that the list shows: of one job, or of all of a company.
Response<> updateSummary(const Store &store, QUuid jobId);
Response<> updateSummaries(const Store &store, QUuid companyId);

} // namespace jobs
} // namespace vardel
