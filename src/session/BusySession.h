#pragma once

#include "session/SessionContext.h"

namespace vardel {

// Keeps a session busy for as long as it lives.
class BusySession
{
public:
    explicit BusySession(SessionContext &session)
        : _session(session.weak_from_this())
    {
        session.setBusy(true);
    }
    ~BusySession()
    {
        if (const auto session = _session.lock())
            session->setBusy(false);
    }
    Q_DISABLE_COPY(BusySession)

private:
    const std::weak_ptr<SessionContext> _session; // the user may leave the job meanwhile
};

} // namespace vardel
