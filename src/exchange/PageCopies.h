#pragma once

#include "storage/Response.h"

#include <QCoro/QCoroTask>
#include <QList>
#include <QUuid>
#include <memory>

namespace vardel {

class DrawingEntity;
class DropinEntity;
class SessionContext;

// Copies pages of another job into the open one, behind its own, or moves them there.
QCoro::Task<Response<>> copyPagesToJob(
    std::shared_ptr<SessionContext> session, QUuid sourceJob, QList<QUuid> pages, bool removeFromSource);

// The page as something to be placed on others. It is not stored.
DropinEntity pageToDropIn(const DrawingEntity &page);

} // namespace vardel
