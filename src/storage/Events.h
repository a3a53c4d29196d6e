#pragma once

#include "core/Json.h"
#include "model/entities/Event.h"
#include "storage/Response.h"

#include <exception>
#include <vector>

namespace vardel {

struct Store;

// What the cloud is told of. Rows wait here until it has them: see uploadEvents().
namespace events {

// Of the user and the company at work, with program and machine added to the detail, a JSON object. Members
// that are null are left out.
Response<> log(const Store &store, EventType type, const Json &detail);
Response<> logException(const Store &store, const std::exception &error);

// The attached file is named by its path below the data folder.
Response<> logIssue(
    const Store &store, QUuid companyId, QUuid jobId, IssueDetail detail, const QString &attachmentPath);

Response<std::vector<Event>> query(const Store &store);
Response<> remove(const Store &store, const std::vector<QUuid> &ids);

} // namespace events
} // namespace vardel
