/*
 * Asks a box for its two encoder counts with one-character commands and reads the colon-separated
 * text it sends back. ask() starts the time limit, collect() gathers bytes until four colons are
 * in, and answer() parses them and calls _done. Both timers end in answer(), so silence, a failed
 * write and a full reply take the same path. There is one _done, so a request made before the last
 * was answered replaces its callback.
 */
#include "hardware/zarvo4x/EncoderBox.h"

#include "core/Logger.h"
#include "hardware/link/Link.h"

#include <charconv>

namespace vardel {

namespace {

std::optional<int> ticksOf(const QByteArray &text)
{
    // Read as unsigned and then turned into int, so that counts below zero come through: FFFFFFFE
    // gives -2. Empty text, stray characters or more than 32 bits give no value.
    quint32 ticks = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), ticks, 16);
    return error == std::errc() && end == text.end() ? std::optional(int(ticks)) : std::nullopt;
}

// "horizontal:?:vertical:?:?"
EncoderReading readingOf(const QByteArray &reply)
{
    const QList<QByteArray> fields = reply.split(':');
    if (fields.size() != 5)
        return {};
    const auto horizontal = ticksOf(fields[0]), vertical = ticksOf(fields[2]);
    return horizontal && vertical ? EncoderReading(*horizontal, *vertical) : EncoderReading();
}

} // namespace

EncoderBox::EncoderBox(
    Link *link, const QString &portName, QObject *parent, std::chrono::milliseconds timeLimit)
    : QObject(parent)
    , _link(link)
    , _portName(portName)
{
    link->setParent(this);
    for (QTimer *timer : {&_timeLimit, &_pause}) {
        timer->setSingleShot(true);
        connect(timer, &QTimer::timeout, this, &EncoderBox::answer);
    }
    _timeLimit.setInterval(timeLimit);
    _pause.setInterval(50); // the last field has no end of its own
    connect(link, &Link::opened, this, [this] {
        _done = [this](const EncoderReading &reading) { std::exchange(_opened, {})(reading.isValid); };
        ask('!');
    });
    connect(link, &Link::received, this, &EncoderBox::collect);
    connect(link, &Link::closed, this, [this] {
        // Taken out before close(), which empties _opened; otherwise a failed open would be
        // reported as closed().
        const auto opened = std::exchange(_opened, {});
        close();
        if (opened)
            opened(false);
        else
            emit closed();
    });
}

void EncoderBox::open(std::function<void(bool)> done)
{
    _opened = std::move(done);
    _link->open();
}

void EncoderBox::close()
{
    _done = {};
    _opened = {};
    _timeLimit.stop();
    _pause.stop();
    _link->close();
    isTaken = false;
}

void EncoderBox::requestEncoderValues(std::function<void(const EncoderReading &)> done)
{
    _done = std::move(done);
    ask('B');
}

void EncoderBox::ask(char command)
{
    _reply.clear(); // what came too late does not answer this
    _pause.stop();
    _timeLimit.start();
    // A failed write is answered through the pause with an empty reply, so the callback does not
    // run inside the request.
    if (!_link->write(QByteArray(1, command)))
        _pause.start();
}

void EncoderBox::collect(const QByteArray &bytes)
{
    if (!_timeLimit.isActive())
        return;
    _reply += bytes;
    // Five fields have four colons; each further chunk restarts the pause.
    if (_reply.count(':') >= 4)
        _pause.start();
}

void EncoderBox::answer()
{
    _timeLimit.stop();
    _pause.stop();
    const EncoderReading reading = readingOf(std::exchange(_reply, {}));
    if (!reading.isValid)
        logError("Device.Usb", "No reading of the encoders", {{"port", _portName}});
    if (const auto done = std::exchange(_done, {}))
        done(reading);
}

} // namespace vardel
