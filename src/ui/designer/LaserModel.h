#pragma once

#include "hardware/HardwareManager.h"

#include <QVariantMap>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class AppSettings;

// The measuring heads in reach and the one connected, as title bar and laser menu show them.
class LaserModel : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
    Q_PROPERTY(QStringList devices READ devices NOTIFY changed) // to choose from while none is connected
    Q_PROPERTY(bool isFound READ isFound NOTIFY changed)
    Q_PROPERTY(bool isConnected READ isConnected NOTIFY changed)
    Q_PROPERTY(QString state READ state NOTIFY changed)
    Q_PROPERTY(QString icon READ icon NOTIFY changed)
public:
    LaserModel(HardwareManager &hardware, const AppSettings &settings, QObject *parent);

    Device *device() const; // null unless it is connected
    QStringList devices() const;
    bool isFound() const { return !_hardware.devices().isEmpty(); }
    bool isConnected() const { return device(); }
    QString state() const;
    QString icon() const;
    QString displayName(const Device &device) const; // as the user renamed it

    Q_INVOKABLE void connectTo(int index); // of devices
    void disconnectDevice();
    void measure(); // nothing happens without a connected head

signals:
    void changed();

private:
    QList<Device *> choices() const; // renamed ones first

    HardwareManager &_hardware;
    const AppSettings &_settings;
};

} // namespace vardel
