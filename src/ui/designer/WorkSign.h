#pragma once

#include "session/SessionContext.h"

#include <QCursor>
#include <QGuiApplication>

namespace vardel {

// Shows that something is being made or read, for as long as it lives.
class WorkSign
{
public:
    explicit WorkSign(const std::shared_ptr<SessionContext> &session)
        : _session(session)
    {
        QGuiApplication::setOverrideCursor(QCursor(Qt::BusyCursor));
        emit session->events.workStarted();
    }
    ~WorkSign()
    {
        QGuiApplication::restoreOverrideCursor();
        if (const auto session = _session.lock())
            emit session->events.workCompleted();
    }
    Q_DISABLE_COPY(WorkSign)

private:
    const std::weak_ptr<SessionContext> _session; // the user may leave the job meanwhile
};

} // namespace vardel
