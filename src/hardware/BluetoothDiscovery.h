#pragma once

#include "hardware/HardwareDiscovery.h"

#include <QBluetoothDeviceInfo>
#include <QHash>
#include <QSet>

namespace vardel {

class BluetoothWatcher;

// Finds heads by their Bluetooth name. One that is connected no longer makes itself known: it stays in the
// list until its link is lost.
class BluetoothDiscovery : public HardwareDiscovery
{
    Q_OBJECT

public:
    using Make = std::function<Device *(const QBluetoothDeviceInfo &info)>;
    BluetoothDiscovery(BluetoothWatcher *watcher, const QString &name, Make make, QObject *parent = nullptr);

    void start() override;
    void stop() override;

private:
    void add(const QBluetoothDeviceInfo &info);
    void removeMissing(const QSet<QString> &addresses);

    struct Found {
        Device *device;
        int missed = 0; // passes in a row
    };
    BluetoothWatcher *_watcher;
    QString _name;
    Make _make;
    QHash<QString, Found> _found; // by address
};

} // namespace vardel
