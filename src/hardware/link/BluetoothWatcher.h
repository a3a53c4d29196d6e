#pragma once

#include <QBluetoothDeviceDiscoveryAgent>
#include <QObject>
#include <QSet>
#include <QTimer>
#include <chrono>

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
    void setResting(
        bool isResting); // with long pauses, which spare the battery and the link of a head in use

signals:
    void found(const QBluetoothDeviceInfo &device); // again in each pass
    void passed(const QSet<QString> &addresses); // all that were found in the pass that ended

private:
    void pass();
    void reportConnected();
    void report(const QBluetoothDeviceInfo &device);
    void endWithout(const QString &reason);

    QBluetoothDeviceDiscoveryAgent *_agent = nullptr; // made once its service runs
    QTimer _nextPass;
    std::chrono::seconds _pause{1};
    QSet<QString> _seen;
    bool _isMissingLogged = false;
};

} // namespace vardel
