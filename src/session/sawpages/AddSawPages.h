#pragma once

#include <QCoroTask>
#include <memory>
#include <vector>

namespace vardel {

class DrawingEntity;
class SessionContext;

// Puts the pages behind the others of the open job and shows the first. When they are stored, earlier saw
// pages go if they are to be replaced. False: nothing has changed; the user was told why.
QCoro::Task<bool> addSawPages(
    std::weak_ptr<SessionContext> session, std::vector<DrawingEntity> pages, bool replacesEarlierPages);

} // namespace vardel
