/*
 * Asks the desktop's screen saver service over D-Bus to hold off, and later withdraws that. What
 * is wanted and what is held are kept apart, and update brings them together, with one Inhibit
 * under way at a time.
 */
#include "app/platform/ScreenKeeper.h"

#include "core/Logger.h"

#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

namespace vardel {

ScreenKeeper::ScreenKeeper(const QDBusConnection &session)
    : _session(session)
{
}

void ScreenKeeper::keep(bool isNeeded)
{
    _isNeeded = isNeeded;
    update();
}

void ScreenKeeper::update()
{
    // A cookie of 0 means that nothing is held. While an answer is due, changes only reach
    // _isNeeded.
    if (_isAsking || _isNeeded == (_cookie != 0) || !_session.isConnected())
        return;
    const QString service = QStringLiteral("org.freedesktop.ScreenSaver");
    QDBusMessage call = QDBusMessage::createMethodCall(
        service, QStringLiteral("/org/freedesktop/ScreenSaver"), service,
        _isNeeded ? "Inhibit" : "UnInhibit");
    if (!_isNeeded) {
        // Cleared at once, so that the same cookie isn't given back twice.
        call << std::exchange(_cookie, 0);
        _session.asyncCall(call);
        return;
    }
    call << "Vardel"
         << "The camera runs";
    _isAsking = true;
    auto *answer = new QDBusPendingCallWatcher(_session.asyncCall(call), this);
    connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
        const QDBusPendingReply<uint> reply = *answer;
        answer->deleteLater();
        _isAsking = false;
        if (reply.isError()) {
            logDebug("System.Event", "The screen may turn dark: " + reply.error().message());
            return;
        }
        _cookie = reply.value();
        // After keep(true) and a quick keep(false), this sends the UnInhibit that had to wait for
        // the cookie.
        update(); // it may be needed no more
    });
}

} // namespace vardel
