#pragma once

#include <QObject>

namespace vardel {

// A way to a piece of hardware: a serial port, a Bluetooth channel, or a simulated one. Nothing here waits.
// A link can be opened again after it was closed.
class Link : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    virtual void open() = 0; // ends in opened() or closed()
    virtual void close() = 0; // without a signal
    virtual bool write(const QByteArray &bytes) = 0; // false: nothing was sent

signals:
    void opened();
    void received(const QByteArray &bytes); // a stream delivers pieces, Bluetooth LE one value at a time
    void closed(const QString &reason); // not opened, or lost
};

} // namespace vardel
