#pragma once

#include "session/Designer.h"
#include "storage/Response.h"

#include <QHash>
#include <QList>
#include <QUuid>
#include <memory>

namespace vardel {

class DrawingEntity;
class DropinEntity;
class SessionContext;

// From one edge style to another in all that is on the page; -1 takes the style away.
void replaceEdgeStyles(DrawingEntity &page, const QHash<int, int> &styles);

// Copies pages of another job into the open one, behind its own, or moves them there. The styles are replaced
// on the copies. Answers these.
QCoro::Task<Response<DrawingList>> copyPagesToJob(
    std::shared_ptr<SessionContext> session, QUuid sourceJob, QList<QUuid> pages, bool removeFromSource,
    QHash<int, int> styles = {});

// The page as something to be placed on others. It is not stored.
DropinEntity pageToDropIn(const DrawingEntity &page);

} // namespace vardel
