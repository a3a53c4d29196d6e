#pragma once

#include "hardware/link/Link.h"

#include <QTimer>

namespace vardel {

// Makes packets of the byte stream of a serial line: at 600 baud they arrive in pieces. The head expects a
// line feed after each request.
class PelmarUsbLink : public Link
{
    Q_OBJECT

public:
    explicit PelmarUsbLink(Link *serial, QObject *parent = nullptr);

    void open() override;
    void close() override;
    bool write(const QByteArray &bytes) override;

private:
    void collect(const QByteArray &bytes);
    void handOn(qsizetype length);

    Link *_serial;
    QByteArray _buffer;
    QTimer _pause;
};

} // namespace vardel
