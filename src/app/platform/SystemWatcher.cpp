/*
 * Listens on the system bus for sleep and network changes and holds the computer's sleep back
 * while there is work to do. The constructor subscribes and at once asks logind for a delay lock,
 * whose descriptor arrives later and is kept in _delay. Before sleep, suspending() goes out and
 * the lock stays until letSleep() closes it. After waking, a new lock is asked for, and so the
 * round begins again.
 */
#include "app/platform/SystemWatcher.h"

#include "core/Logger.h"

#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

namespace vardel {

static const QString kService = QStringLiteral("org.freedesktop.login1"),
                     kPath = QStringLiteral("/org/freedesktop/login1"),
                     kInterface = QStringLiteral("org.freedesktop.login1.Manager");

SystemWatcher::SystemWatcher(const QDBusConnection &system)
    : _system(system)
{
    if (!_system.isConnected()) {
        logDebug("System.Event", "No system bus: nothing tells of sleep and network");
        return;
    }
    _system.connect(
        kService, kPath, kInterface, QStringLiteral("PrepareForSleep"), this, SLOT(onPrepareForSleep(bool)));
    _system.connect(
        QStringLiteral("org.freedesktop.NetworkManager"), QStringLiteral("/org/freedesktop/NetworkManager"),
        QStringLiteral("org.freedesktop.NetworkManager"), QStringLiteral("StateChanged"), this,
        SIGNAL(networkChanged()));
    delaySleep();
}

void SystemWatcher::delaySleep()
{
    QDBusMessage call
        = QDBusMessage::createMethodCall(kService, kPath, kInterface, QStringLiteral("Inhibit"));
    call << "sleep"
         << "Vardel"
         << "Stores what is open"
         << "delay";
    auto *answer = new QDBusPendingCallWatcher(_system.asyncCall(call), this);
    // Until the answer comes, and also after an error, nothing holds the sleep back, though the
    // signals still arrive.
    connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
        const QDBusPendingReply<QDBusUnixFileDescriptor> reply = *answer;
        if (reply.isError())
            logDebug("System.Event", "The computer's sleep cannot be delayed: " + reply.error().message());
        else
            _delay = reply.value();
        answer->deleteLater();
    });
}

void SystemWatcher::letSleep()
{
    // An empty descriptor takes the place of the held one, which closes it.
    _delay = {};
}

void SystemWatcher::onPrepareForSleep(bool isBefore)
{
    if (isBefore)
        return emit suspending();
    // letSleep() has given the last lock away, and each one serves for a single sleep.
    delaySleep();
    emit resuming();
}

} // namespace vardel
