#pragma once

#include "hardware/Device.h"

#include <QList>

namespace vardel {

class HardwareDiscovery;

// Knows every measuring head in reach, connects one at a time and hands on what the heads report. All
// signals come from the event loop, never from within a call to a head.
class HardwareManager : public QObject
{
    Q_OBJECT

public:
    explicit HardwareManager(QObject *parent = nullptr);
    ~HardwareManager() override;

    const QList<Device *> &devices() const { return _devices; }
    Device *connectedDevice() const { return _connectedDevice; } // connected or connecting; may be null

    bool isDiscovering() const { return false; } // no search ever keeps anybody waiting
    void startDiscovery();
    void stopDiscovery();
    void startDeprecatedDiscovery(); // only the Pelmar heads
    void stopDeprecatedDiscovery();

    // Heads that replay the sample files below this folder; by default the one that came with the program.
    void setupDebugMocks(const QString &devicesFolder = {});
    void startDebugMockDiscovery();
    void stopDebugMockDiscovery();

    // Does nothing while another head is connected or connecting. The outcome is a signal.
    void connectTo(Device *device);

    void addDiscovery(HardwareDiscovery *discovery); // takes it over
    void addDevice(Device *device);
    void removeDevice(Device *device);

signals:
    void hardwareAdded(vardel::Device *device);
    void hardwareRemoved(vardel::Device *device); // it is deleted once it is disconnected, too

    void beforeConnect(vardel::Device *device); // answer with its continueConnect() or cancelConnect()
    void connectCancelled(vardel::Device *device); // by the user
    void connecting(vardel::Device *device);
    void connectFailure(vardel::Device *device);
    void connected(vardel::Device *device);
    void disconnected(vardel::Device *device);
    void status(vardel::Device *device);
    // The device may be null.
    void notification(vardel::Device *device, const vardel::Notification &notification);
    void measurement(
        vardel::Device *device, const vardel::Measurement &measurement,
        const vardel::ConfigurationSession &session, const vardel::DeviceInformation &information);

private:
    bool concerns(Device *device) const { return !_connectedDevice || _connectedDevice == device; }
    void setupDiscovery();
    void listenTo(HardwareDiscovery *discovery);
    void deleteIfGone(Device *device);

    QList<HardwareDiscovery *> _discoveries; // of the Pelmar heads at the end
    HardwareDiscovery *_mocks = nullptr;
    QList<Device *> _devices;
    Device *_connectedDevice = nullptr;
};

} // namespace vardel
