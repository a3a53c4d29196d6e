#pragma once

#include "model/entities/Event.h"
#include "storage/Response.h"

#include <stop_token>

namespace vardel {

class Cloud;
struct Store;
struct SyncResult;

// Sends the events that wait in the database with the files attached to them, and removes those that the
// cloud has stored. A row that cannot be sent stays and holds up no other. Blocks.
Response<> uploadEvents(Cloud &cloud, const Store &store, std::stop_token stop = {});

// How a synchronisation ended, as an event. Its type is that of success; the next two stand for a failure and
// for a run that found nothing new.
Response<> logSynchronization(const Store &store, EventType type, const SyncResult &result);

} // namespace vardel
