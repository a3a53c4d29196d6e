#pragma once

#include "hardware/link/Link.h"

#include <QSerialPort>
#include <QSocketNotifier>

namespace vardel {

// 8 data bits, no parity, one stop bit, no flow control.
class SerialLink : public Link
{
    Q_OBJECT

public:
    SerialLink(const QString &path, int baudRate, QObject *parent = nullptr);

    void open() override;
    void close() override;
    bool write(const QByteArray &bytes) override;

private:
    void fail(const QString &reason);

    QSerialPort _port;
    QSocketNotifier _unplugged{QSocketNotifier::Exception};
};

} // namespace vardel
