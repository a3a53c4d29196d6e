#pragma once

#include <QBluetoothDeviceDiscoveryAgent>
#include <QObject>
#include <QSet>
#include <QTimer>

namespace vardel {

// Looks for Bluetooth devices, classic and low energy, over and over while it is started. Without a radio
// it says so in the log and tries again now and then.
class BluetoothWatcher : public QObject
{
    Q_OBJECT

public:
    explicit BluetoothWatcher(QObject *parent = nullptr);

    void start();
    void stop();

signals:
    void found(const QBluetoothDeviceInfo &device); // again in each pass
    void passed(const QSet<QString> &addresses); // all that were found in the pass that ended

private:
    void report(const QBluetoothDeviceInfo &device);

    QBluetoothDeviceDiscoveryAgent *_agent = nullptr;
    QTimer _nextPass;
    QSet<QString> _seen;
    bool _isMissingLogged = false;
};

} // namespace vardel
