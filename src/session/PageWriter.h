#pragma once

#include "storage/Response.h"

#include <QFuture>
#include <memory>
#include <stop_token>

namespace vardel {

class DrawingEntity;
class LayoutEntity;
class PhotoEntity;
struct Store;

// Pages, layouts and photos are stored one by one on a thread of their own: writing a large one takes longer
// than a frame. One is left out when a newer state of it comes before its turn.
QFuture<Response<>> storePage(
    const Store &store, std::shared_ptr<const DrawingEntity> page, std::stop_token isSuperseded);
QFuture<Response<>> storeLayout(const Store &store, LayoutEntity layout, std::stop_token isSuperseded);
QFuture<Response<>> storePhoto(const Store &store, PhotoEntity photo, std::stop_token isSuperseded);
QFuture<Response<>> storeInTurn(std::function<Response<>()> change); // any other change among these

// A small row from the UI thread: the user goes on while the disk works.
Response<> storeAtOnce(const Store &store, const std::function<Response<>()> &change);

// Before pages are read again, from any thread. To be called before asking for a result, too: a future that
// is waited for runs its function at once, ahead of those before it.
void waitForStoredPages();

} // namespace vardel
