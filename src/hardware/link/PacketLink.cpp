/*
 * Puts a length byte before each packet that goes out and cuts the incoming stream into packets
 * again. Pieces gather in the buffer until a packet is whole.
 */
#include "hardware/link/PacketLink.h"

namespace vardel {

PacketLink::PacketLink(Link *stream, QObject *parent)
    : Link(parent)
    , _stream(stream)
{
    stream->setParent(this);
    connect(stream, &Link::opened, this, &Link::opened);
    connect(stream, &Link::closed, this, &Link::closed);
    connect(stream, &Link::received, this, [this](const QByteArray &bytes) {
        _buffer += bytes;
        for (const QByteArray &packet : takePackets(_buffer))
            emit received(packet);
    });
}

void PacketLink::open()
{
    // Half a packet from the last session would shift all that follow.
    _buffer.clear();
    _stream->open();
}

bool PacketLink::write(const QByteArray &packet)
{
    return _stream->write(framed(packet));
}

QList<QByteArray> PacketLink::takePackets(QByteArray &buffer)
{
    QList<QByteArray> packets;
    // The length is read unsigned, so 0 to 255. From 02 41 42 01 it takes 41 42; the 01 stays
    // until its byte comes. A length of 0 gives an empty packet.
    while (!buffer.isEmpty() && buffer.size() > quint8(buffer[0])) {
        packets << buffer.mid(1, quint8(buffer[0]));
        buffer.remove(0, packets.last().size() + 1);
    }
    return packets;
}

} // namespace vardel
