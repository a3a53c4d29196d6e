#pragma once

#include <QDBusConnection>
#include <QObject>

namespace vardel {

// Keeps the screen on while it is needed, where the desktop allows that.
class ScreenKeeper : public QObject
{
public:
    explicit ScreenKeeper(const QDBusConnection &session = QDBusConnection::sessionBus());

    void keep(bool isNeeded);

private:
    void update();

    QDBusConnection _session;
    bool _isNeeded = false;
    bool _isAsking = false;
    uint _cookie = 0; // of the desktop, while it keeps the screen on
};

} // namespace vardel
