#include "simulators/PelmarSimulator.h"

#include <QtEndian>
#include <QtMath>

namespace vardel {

namespace {

template <class... T> QByteArray little(T... values)
{
    QByteArray bytes;
    const auto append = [&](auto value) {
        char raw[sizeof value];
        qToLittleEndian(value, raw);
        bytes.append(raw, sizeof value);
    };
    (append(values), ...);
    return bytes;
}

} // namespace

void PelmarSimulator::lookAt(const std::vector<QVector3D> &points)
{
    shots.clear();
    _nextShot = 0;
    for (const QVector3D &point : points) {
        const float distance = point.length();
        const double azimuth = qRadiansToDegrees(std::atan2(-point.x(), point.y()));
        shots.push_back(
            {float(qRadiansToDegrees(std::acos(-point.z() / distance))),
             float(azimuth < 0 ? azimuth + 360 : azimuth), distance});
    }
}

void PelmarSimulator::receive(const QByteArray &bytes)
{
    _buffer += bytes;
    while (_buffer.size() >= 2) {
        const int length = _buffer[1] == 2 ? 26 : 2;
        if (_buffer.size() < length)
            return;
        reply(_buffer.left(length));
        _buffer.remove(0, length);
        if (_buffer.startsWith('\n')) // the serial line adds one
            _buffer.remove(0, 1);
    }
}

void PelmarSimulator::send(char code, const QByteArray &values)
{
    answer(code + QByteArray(1, fault == Fault::WrongChecksum ? 0 : char(0xf0)) + values);
}

void PelmarSimulator::reply(const QByteArray &request)
{
    if (request[1] == 2) {
        for (int i = 0; i < 6; ++i)
            calibration[i] = qFromLittleEndian<float>(request.constData() + 2 + 4 * i);
        return send(7, {});
    }
    switch (request[0]) {
    case 0:
        return send(1, QByteArray("\x4b\0\0\0", 4));
    case 1: {
        const Shot &shot = shots[_nextShot++ % shots.size()];
        send(2, little(quint32(9), shot.azimuth, shot.altitude, shot.distance));
        return send(12, QByteArray(1, quality) + little(20.0f, qint32(fault == Fault::ErrorReply ? 3 : 0)));
    }
    case 5:
        return send(3, QByteArray(8, 0) + QByteArray("\x04\x01\x02\x07\x0c\0", 6));
    case 7:
        send(5, little(calibration[0], calibration[1], calibration[2], calibration[3]));
        return send(13, little(calibration[4], calibration[5]));
    case 8:
        return send(8, little(quint32(0), quint32(0), quint32(9), quint32(0)));
    default:
        return send(7, {});
    }
}

} // namespace vardel
