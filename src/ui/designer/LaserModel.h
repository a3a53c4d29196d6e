#pragma once

#include "hardware/HardwareManager.h"

#include <QBluetoothLocalDevice>
#include <QPointer>
#include <QTimer>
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
    Q_PROPERTY(QVariantList devices READ devices NOTIFY changed) // name and icon, while none is connected
    Q_PROPERTY(bool isFound READ isFound NOTIFY changed)
    Q_PROPERTY(bool isConnected READ isConnected NOTIFY changed)
    Q_PROPERTY(QString state READ state NOTIFY changed)
    Q_PROPERTY(QString icon READ icon NOTIFY changed)
    Q_PROPERTY(bool isRadioOff READ isRadioOff NOTIFY changed) // that of Bluetooth
    Q_PROPERTY(bool isMeasuring READ isMeasuring NOTIFY changed) // for so long that the user should know
    Q_PROPERTY(QStringList takenNames READ takenNames NOTIFY changed) // by renamed heads
    // A head that has to be prepared before it connects: what to do, and whether it is connecting by now
    Q_PROPERTY(QString preparation READ preparation NOTIFY changed)
    Q_PROPERTY(bool isPrepared READ isPrepared NOTIFY changed)
    // A head did not connect, and the user has not read yet what may help.
    Q_PROPERTY(bool hasFailed READ hasFailed NOTIFY changed)
    Q_PROPERTY(QString failedName MEMBER _failedName NOTIFY changed)
    Q_PROPERTY(QStringList failureHints MEMBER _failureHints NOTIFY changed)
public:
    LaserModel(HardwareManager &hardware, AppSettings &settings, QObject *parent);
    ~LaserModel() override;

    Device *device() const; // null unless it is connected
    QVariantList devices() const;
    bool isFound() const { return !_hardware.devices().isEmpty(); }
    bool isConnected() const { return device(); }
    bool isMeasuring() const { return _isMeasuring; }
    QString state() const;
    QString icon() const;
    QStringList takenNames() const;
    QString displayName(const Device &device) const; // as the user renamed it

    bool hasFailed() const { return _hasFailed; }
    QString preparation() const;
    bool isPrepared() const { return _isPrepared; }
    bool isRadioOff() const { return _isRadioOff; }

    Q_INVOKABLE void connectTo(int index); // of devices
    Q_INVOKABLE void continueConnect();
    Q_INVOKABLE void cancelConnect();
    Q_INVOKABLE void forgetFailure();
    Q_INVOKABLE void rename(const QString &name); // empty: back to its own
    Q_INVOKABLE void disconnectDevice();
    void measure(); // nothing happens without a connected head
    bool isShotAwaited() const { return _measuring.isActive(); }

signals:
    void changed();

private:
    void endMeasuring();
    void explainFailure(const Device &device);
    void lookForRadio();
    void readRadio();
    QList<Device *> choices() const; // renamed ones first

    HardwareManager &_hardware;
    AppSettings &_settings;
    std::unique_ptr<QBluetoothLocalDevice> _radio; // null while the system's Bluetooth does not run
    bool _isRadioOff = false;
    QTimer _nextLook; // for a radio
    QPointer<Device> _asking; // waits for the user
    bool _isPrepared = false;
    bool _hasFailed = false;
    QString _failedName;
    QStringList _failureHints;
    QTimer _measuring; // runs out when a shot takes long
    bool _isMeasuring = false;
};

} // namespace vardel
