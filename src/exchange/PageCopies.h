#pragma once

#include "session/Designer.h"
#include "storage/Response.h"

#include <QHash>
#include <QList>
#include <QUuid>
#include <memory>
#include <vector>

namespace vardel {

class DrawingEntity;
class DropinEntity;
class SessionContext;

// From one edge style to another in all that is on the page; -1 takes the style away.
void replaceEdgeStyles(DrawingEntity &page, const QHash<int, int> &styles);

// Both store pages behind those of the open job, on a worker, and answer them as they are open there. If the
// user leaves the job meanwhile, all are stored, but those that come later are in no session.

// Copies of another job's pages, with other styles. With removeFromSource they are moved.
QCoro::Task<Response<DrawingList>> copyPagesToJob(
    std::weak_ptr<SessionContext> opened, QUuid sourceJob, QList<QUuid> pages, bool removeFromSource,
    QHash<int, int> styles = {});
// New ones. When one cannot be stored, the value holds those before it.
QCoro::Task<Response<DrawingList>> addPagesToJob(
    std::weak_ptr<SessionContext> opened, std::vector<DrawingEntity> pages);

// The page as something to be placed on others. It is not stored.
DropinEntity pageToDropIn(const DrawingEntity &page);

} // namespace vardel
