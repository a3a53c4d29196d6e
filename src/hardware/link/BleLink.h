#pragma once

#include "hardware/link/Link.h"

#include <QBluetoothDeviceInfo>
#include <QDeadlineTimer>
#include <QLowEnergyController>
#include <QLowEnergyService>
#include <QTimer>

namespace vardel {

// A Bluetooth LE connection to one service: what is written goes to one characteristic, and another one
// reports values. Each value is one packet.
class BleLink : public Link
{
    Q_OBJECT

public:
    struct Profile {
        QBluetoothUuid service, reports, commands;
        bool isConfirmed; // reports come as indications, and writes are answered
    };

    BleLink(const QBluetoothDeviceInfo &device, const Profile &profile, QObject *parent = nullptr);
    ~BleLink() override;

    void open() override;
    void close() override;
    bool write(const QByteArray &bytes) override;

private:
    void openService();
    void listen();
    void send(const QByteArray &bytes, QDeadlineTimer patience);
    void onServiceError(QLowEnergyService::ServiceError error);
    void fail(const QString &reason);

    QBluetoothDeviceInfo _device;
    Profile _profile;
    QLowEnergyController *_controller = nullptr;
    QLowEnergyService *_service = nullptr;
    bool _isOpen = false;
    int _failedWrites = 0; // in a row
    QTimer _timeLimit; // of opening
};

} // namespace vardel
