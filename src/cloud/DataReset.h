#pragma once

#include "storage/Response.h"

#include <QString>

#include <optional>
#include <stop_token>

namespace vardel {

class Cloud;
struct Store;

// The cloud can start anew, and tells it by another fingerprint. What this device holds then belongs to the
// former state: it is set aside, never deleted, and only when no job is open and nothing has still to be
// sent. All of these block.
namespace dataReset {

// What stands in the way: an open job, edits and files that the cloud still has to get. None: no reset is
// due. A failure: the cloud did not tell. The system's record must then stay as it is, since a new one would
// bring the new fingerprint and hide the change.
Response<std::optional<int>> countUnsent(Cloud &cloud, const Store &store);
// What still stands in the way after sending what is there, of all companies.
int sendAll(Cloud &cloud, const Store &store, std::stop_token stop = {});
// The new path of the database; empty when it could not be moved. What a damaged one still holds for the
// cloud goes on in the new one.
QString setAside(Cloud &cloud, const Store &store);

} // namespace dataReset
} // namespace vardel
