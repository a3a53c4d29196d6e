/*
 * Cuts the bytes of a serial line into packets by the length that belongs to their first byte.
 * collect() gathers the pieces, and a pause timer hands on what stays incomplete.
 */
#include "hardware/pelmar/PelmarUsbLink.h"

#include "hardware/pelmar/PelmarPacket.h"

namespace vardel {

PelmarUsbLink::PelmarUsbLink(Link *serial, QObject *parent)
    : Link(parent)
    , _serial(serial)
{
    serial->setParent(this);
    connect(serial, &Link::opened, this, &Link::opened);
    connect(serial, &Link::closed, this, &Link::closed);
    connect(serial, &Link::received, this, &PelmarUsbLink::collect);
    // Nothing for so long: what is there will not become a whole packet.
    _pause.setSingleShot(true);
    // At 600 baud a byte with its start and stop bit takes about 17 ms, so 18 bytes need 300 ms.
    // That is longer than this pause, so collect() has to restart it with each piece.
    _pause.setInterval(250);
    connect(&_pause, &QTimer::timeout, this, [this] { handOn(_buffer.size()); });
}

void PelmarUsbLink::open()
{
    _buffer.clear();
    _serial->open();
}

void PelmarUsbLink::close()
{
    _pause.stop();
    _serial->close();
}

bool PelmarUsbLink::write(const QByteArray &bytes)
{
    return _serial->write(bytes + '\n');
}

void PelmarUsbLink::collect(const QByteArray &bytes)
{
    _pause.stop();
    _buffer += bytes;
    while (!_buffer.isEmpty()) {
        const int length = pelmarPacketLength(quint8(_buffer[0]));
        const bool isKnown = length && (_buffer.size() < 2 || _buffer[1] == kPelmarCheck);
        if (isKnown && _buffer.size() < length)
            return _pause.start();
        // Bytes that begin no known packet are handed on all at once, which also ends the loop.
        handOn(isKnown ? length : _buffer.size());
    }
}

void PelmarUsbLink::handOn(qsizetype length)
{
    // The bytes leave the buffer before the signal, so a receiver that calls open() or close()
    // does not meet them again.
    const QByteArray packet = _buffer.left(length);
    _buffer.remove(0, length);
    emit received(packet);
}

} // namespace vardel
