#pragma once

#include "hardware/link/Link.h"

namespace vardel {

// Carries packets over a stream, each after a byte with its length.
class PacketLink : public Link
{
    Q_OBJECT

public:
    explicit PacketLink(Link *stream, QObject *parent = nullptr);

    void open() override;
    void close() override { _stream->close(); }
    bool write(const QByteArray &packet) override;

    static QByteArray framed(const QByteArray &packet) { return char(packet.size()) + packet; }
    static QList<QByteArray> takePackets(QByteArray &buffer); // the whole ones

private:
    Link *_stream;
    QByteArray _buffer;
};

} // namespace vardel
