#pragma once

#include "core/Notification.h"
#include "hardware/Measurement.h"

#include <QObject>
#include <functional>
#include <optional>

namespace vardel {

enum class HardwareConnectionType { Unknown, None, Bluetooth, Usb, BleUsbCombo, BtClassicUsbCombo, Mock };
const char *nameOf(HardwareConnectionType type);

enum class HardwareOperation { LaserOn, LaserOff, Reset };

enum class HardwareCapability { Session = 1, BatteryLevel = 2, ShouldAutoConnect = 8 };
Q_DECLARE_FLAGS(HardwareCapabilities, HardwareCapability)

// A measuring head, whatever its family and link. It lives on the UI thread and never keeps it waiting:
// every call answers at once, and what comes of it arrives through the signals. Whoever uses heads listens
// to the HardwareManager, which hands these reports on from the event loop.
class Device : public QObject
{
    Q_OBJECT

public:
    using Done = std::function<void(bool isDone)>;

    using QObject::QObject;

    QString identifier() const; // model name and serial id, as the menus show it
    QString modelName() const { return _modelName; }
    QString imageResource() const { return _imageResource; } // file name of its picture
    virtual QString serialId() const { return _serialId; }
    virtual bool isConnected() const { return _phase == Phase::Connected; }
    bool isIdle() const { return _phase == Phase::Disconnected; } // neither connected nor connecting
    QString disconnectReason() const { return _disconnectReason; }
    HardwareConnectionType connectionType() const { return _connectionType; }
    HardwareType hardwareType() const { return _hardwareType; }
    HardwareCapabilities capabilities() const { return _capabilities; }
    int batteryLevel() const { return _batteryLevel; }
    const DeviceInformation &information() const { return _information; }
    const std::optional<ConfigurationSession> &session() const { return _session; } // of this connection

    // Ends in connected() or connectFailure(). Some heads first ask with beforeConnect() and wait for
    // continueConnect() or cancelConnect().
    virtual void connectDevice() = 0;
    virtual void continueConnect() { }
    virtual void cancelConnect() { }
    virtual void disconnectDevice() = 0;
    virtual void measure() = 0; // answered by measured() or a notification
    virtual void deviceOperation(HardwareOperation) { }
    virtual void readCalibration(Done done) { done(false); } // anew from the head

    // What happens to the program, for heads that have something to do then
    virtual void appResuming() { }
    virtual void appSuspending() { }
    virtual void appLeavingBackground() { }
    virtual void appEnteringBackground() { }

signals:
    void beforeConnect();
    void connectCancelled(); // by the user, who is told nothing more
    void connecting();
    void connectFailure();
    void connected();
    void disconnected();
    void statusChanged();
    void notification(const vardel::Notification &notification);
    void measured(
        const vardel::Measurement &measurement, const vardel::ConfigurationSession &session,
        const vardel::DeviceInformation &information);

protected:
    enum class Phase { Disconnected, Connecting, Connected };

    void report(const Measurement &measurement);
    void notify(
        const char *titleKey, const char *messageKey, NotificationPopupType type,
        NotificationPopupMode mode = NotificationPopupMode::Transient, int seconds = 5);

    // The end of a connection. One that nobody asked for is a failure while connecting, after that a loss
    // with a notice.
    void endConnection();
    void loseConnection(const char *messageKey, const QString &reason = {});

    Phase _phase = Phase::Disconnected;
    QString _modelName, _imageResource, _serialId, _disconnectReason;
    HardwareConnectionType _connectionType = HardwareConnectionType::None;
    HardwareType _hardwareType = HardwareType::Unknown;
    HardwareCapabilities _capabilities;
    int _batteryLevel = 0;
    DeviceInformation _information;
    std::optional<ConfigurationSession> _session;
};

} // namespace vardel
