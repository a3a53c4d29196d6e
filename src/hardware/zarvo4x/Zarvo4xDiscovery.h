#pragma once

#include "hardware/HardwareDiscovery.h"
#include "hardware/link/BluetoothPairings.h"
#include "hardware/link/SerialPorts.h"
#include "hardware/zarvo4x/OperationQueue.h"

#include <QBluetoothDeviceInfo>

namespace vardel {

class BluetoothWatcher;
class EncoderBox;
class LaserMeter;
class Link;
class Zarvo4xDevice;

// Finds laser meters and encoder boxes. Nothing tells which belong together, so each free pair is tried, and
// every one that answers is a head.
class Zarvo4xDiscovery : public HardwareDiscovery
{
    Q_OBJECT

public:
    struct Links {
        std::function<Link *(const QString &path)> box;
        std::function<Link *(const QBluetoothDeviceInfo &info)> classicMeter, lowEnergyMeter;
    };

    Zarvo4xDiscovery(
        SerialPortWatcher *ports, BluetoothWatcher *radio, Links links,
        std::chrono::milliseconds testInterval = std::chrono::seconds(5), QObject *parent = nullptr);

    void start() override;
    void stop() override;

private:
    struct Meter {
        LaserMeter *meter;
        bool isLowEnergy;
        bool isPresent = true;
        int missed = 0; // passes in a row
    };
    struct Box {
        EncoderBox *box;
        QString path;
        bool isPresent = true;
    };

    void addBox(const SerialPort &port);
    void removeBox(const SerialPort &port);
    void addMeter(const QBluetoothDeviceInfo &info);
    void lookForMissing(const QSet<QString> &addresses);
    bool isNewPair(const LaserMeter *meter, const Box &box) const; // and may be a head
    void testPairs();
    void testNext(QList<Zarvo4xDevice *> candidates);
    void remove(Zarvo4xDevice *device);

    SerialPortWatcher *_ports;
    BluetoothWatcher *_radio;
    Links _links;
    BluetoothPairings _pairings;
    OperationQueue _operations;
    QTimer _nextTest;
    bool _isStarted = false, _isPairedNoticeShown = false;
    // Kept when they go: the same meter or box comes back as the same object.
    QList<Meter> _meters;
    QList<Box> _boxes;
    QList<Zarvo4xDevice *> _devices;
};

} // namespace vardel
