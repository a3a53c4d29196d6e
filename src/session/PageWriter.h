#pragma once

#include "storage/Response.h"

#include <QFuture>

namespace vardel {

class DrawingEntity;
struct Store;

// Pages are stored one by one on a thread of their own: writing a large one takes longer than a frame.
QFuture<Response<>> storePage(const Store &store, DrawingEntity page);

// Before pages are read again, from any thread. To be called before asking for a result, too: a future that
// is waited for runs its function at once, ahead of those before it.
void waitForStoredPages();

} // namespace vardel
