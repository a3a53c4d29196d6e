#pragma once

#include "hardware/link/Link.h"

#include <QBluetoothAddress>
#include <QBluetoothSocket>
#include <QTimer>

namespace vardel {

// The serial channel of a classic Bluetooth device.
class RfcommLink : public Link
{
    Q_OBJECT

public:
    explicit RfcommLink(const QBluetoothAddress &address, QObject *parent = nullptr);
    ~RfcommLink() override;

    void open() override;
    void close() override;
    bool write(const QByteArray &bytes) override;

private:
    void fail(const QString &reason);

    QBluetoothAddress _address;
    QBluetoothSocket *_socket = nullptr;
    QTimer _timeLimit; // of opening
};

} // namespace vardel
