/*
 * Counts the running works of a session and reports them as shown once they have gone on for 500
 * ms without a pause between them.
 */
#include "ui/designer/WorkProgress.h"

#include "session/SessionContext.h"

namespace vardel {

static constexpr std::chrono::milliseconds kLong{500};

WorkProgress::WorkProgress(QObject *parent)
    : QObject(parent)
{
    _delay.setSingleShot(true);
    _delay.setInterval(kLong);
    connect(&_delay, &QTimer::timeout, this, [this] {
        _isShown = true;
        emit changed();
    });
}

void WorkProgress::setSession(const SessionContext &session)
{
    connect(&session.events, &SessionEvents::workStarted, this, &WorkProgress::begin);
    connect(&session.events, &SessionEvents::workCompleted, this, &WorkProgress::end);
    connect(&session.events, &SessionEvents::workProgress, this, [this](int done, int steps) {
        // Integer division: 3 of 8 steps give 37. Work of a single step stays at 0.
        _percent = steps > 1 ? 100 * done / steps : 0;
        if (_isShown)
            emit changed();
    });
}

void WorkProgress::begin()
{
    // Only the first work starts the delay, so overlapping ones do not put it off.
    if (++_running == 1)
        _delay.start();
}

void WorkProgress::end()
{
    if (_running == 0 || --_running > 0) // 0: it began under the designer before
        return;
    _delay.stop();
    _percent = 0;
    if (std::exchange(_isShown, false))
        emit changed();
}

} // namespace vardel
