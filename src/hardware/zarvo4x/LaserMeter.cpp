/*
 * Drives a laser meter through a link: commands queue in _commands and leave at the pace of a
 * timer, while received bytes go to the decode() of the subclass, which emits distanceReceived().
 * The base class keeps the connection and the queue; the subclasses know how a command is framed
 * and how a distance is written. The callback of open() is used up by whichever comes first,
 * opened or closed, and later closings go out as a signal.
 */
#include "hardware/zarvo4x/LaserMeter.h"

#include "core/Logger.h"
#include "hardware/link/Link.h"

#include <QtEndian>
#include <limits>

namespace vardel {

namespace {

constexpr double kNoDistance = std::numeric_limits<double>::quiet_NaN();

// "31..06+00010626 51....+0000+000 ": the unit, 6 for 0.1 mm, and ten characters with the number.
double distanceOf(const QByteArray &line)
{
    bool isNumber;
    const double value = line.mid(6, 10).trimmed().toDouble(&isNumber);
    // The number +00010626 stands for 10626 tenths of a millimetre, so 1.0626 metres. Another
    // length or unit, or text that is no number, gives NaN.
    return line.size() == 32 && line.mid(4, 2).toInt() == 6 && isNumber ? value / 10000 : kNoDistance;
}

} // namespace

LaserMeter::LaserMeter(Link *link, Identity identity, QObject *parent)
    : QObject(parent)
    , _link(link)
    , _identity(std::move(identity))
{
    link->setParent(this);
    connect(link, &Link::opened, this, [this] {
        emit opened();
        if (const auto done = std::exchange(_done, {}))
            done(Status::Connected);
    });
    connect(link, &Link::received, this, [this](const QByteArray &bytes) { decode(bytes); });
    connect(link, &Link::closed, this, [this](const QString &reason) {
        if (const auto done = std::exchange(_done, {}))
            done(Status::NotConnected);
        else
            emit closed(reason);
    });
    _pace.setSingleShot(true);
    _pace.setInterval(100); // the meter misses commands that follow too closely
    connect(&_pace, &QTimer::timeout, this, &LaserMeter::sendNext);
}

void LaserMeter::open(std::function<void(Status)> done)
{
    // This answers before open() returns, and leaves the link untouched.
    if (_identity.isPaired())
        return done(Status::NotConnectedAndPaired);
    _done = std::move(done);
    _link->open();
}

void LaserMeter::close()
{
    _done = {};
    _commands.clear();
    _pace.stop();
    _failedWrites = 0;
    _link->close();
    isTaken = false;
}

void LaserMeter::send(char command)
{
    // With the timer at rest the command leaves at once, else it waits its turn: of two sent
    // together, the second follows 100 ms later.
    _commands << command;
    if (!_pace.isActive())
        sendNext();
}

void LaserMeter::sendNext()
{
    if (_commands.isEmpty())
        return;
    _pace.start();
    // A command that fails is dropped, not repeated; one success sets the count back to zero.
    if (_link->write(frame(_commands.takeFirst()))) {
        _failedWrites = 0;
    } else if (++_failedWrites == 3) {
        logError("Device.Bt", "The laser meter failed to take three commands in a row.");
        close();
        emit closed("Write Failure");
    }
}

ClassicLaserMeter::ClassicLaserMeter(Link *link, Identity identity, QObject *parent)
    : LaserMeter(link, std::move(identity), parent)
{
    connect(link, &Link::opened, this, [this] { _buffer.clear(); });
}

void ClassicLaserMeter::requestDistance()
{
    // Half a line left from before would otherwise be joined to the front of the new answer.
    _buffer.clear();
    LaserMeter::requestDistance();
}

QByteArray ClassicLaserMeter::frame(char command) const
{
    return QByteArray(1, command) + "\r\n";
}

void ClassicLaserMeter::decode(const QByteArray &bytes)
{
    constexpr qsizetype kLongestReply = 4096;
    _buffer += bytes;
    for (qsizetype end; (end = _buffer.indexOf("\r\n")) >= 0;) {
        const QByteArray line = _buffer.left(end);
        // The line is removed before the signals go out, since a receiver may ask for a distance
        // again and so clear the buffer.
        _buffer.remove(0, end + 2);
        logDebug("Device.Bt", "Laser meter: " + QString::fromUtf8(line));
        if (line.startsWith("31"))
            emit distanceReceived(distanceOf(line));
        else if (line.startsWith("@E"))
            emit distanceReceived(kNoDistance);
        else if (line != "?") // an acknowledgement
            logError("Device.Bt", "Invalid command identifier " + QString::fromUtf8(line) + " was found");
    }
    // Only an unfinished line is left here, so this bounds what a stream without line ends can
    // pile up.
    if (_buffer.size() > kLongestReply)
        _buffer.clear();
}

LowEnergyLaserMeter::LowEnergyLaserMeter(Link *link, Identity identity, QObject *parent)
    : LaserMeter(link, std::move(identity), parent)
{
}

void LowEnergyLaserMeter::decode(const QByteArray &bytes)
{
    // The four bytes are a float in metres: 00 00 C0 3F is 1.5.
    emit distanceReceived(bytes.size() == 4 ? qFromLittleEndian<float>(bytes.constData()) : kNoDistance);
}

} // namespace vardel
