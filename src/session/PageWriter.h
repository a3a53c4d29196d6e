#pragma once

#include "storage/Response.h"

#include <QFuture>
#include <stop_token>

namespace vardel {

class DrawingEntity;
struct Store;

// Pages are stored one by one on a thread of their own: writing a large one takes longer than a frame. What a
// newer state has superseded before its turn came is left out.
QFuture<Response<>> storePage(const Store &store, DrawingEntity page, std::stop_token isSuperseded);

// For what the UI thread stores itself, with Database::Flush::Later: the user goes on while the disk works.
void flushSoon(const Store &store);

// Before pages are read again, from any thread. To be called before asking for a result, too: a future that
// is waited for runs its function at once, ahead of those before it.
void waitForStoredPages();

} // namespace vardel
