/*
 * Sends queued commands one at a time and matches incoming lines to the one under way. request()
 * queues, sendNext() writes the front command and starts the timer, and finish() removes it, runs
 * its callback and goes on to the next. Incoming bytes collect in _buffer until a line is whole;
 * its values and signals go out before finish(), so a callback finds them in place.
 */
#include "hardware/zarvo42/Zarvo42Protocol.h"

#include "core/Logger.h"
#include "hardware/link/Link.h"

namespace vardel {

Zarvo42Protocol::Zarvo42Protocol(Link *link, std::chrono::milliseconds timeLimit, QObject *parent)
    : QObject(parent)
    , _link(link)
    , _timeLimit(timeLimit)
{
    _timer.setSingleShot(true);
    // timedOut goes first so that a listener may call reset(); finish() then finds nothing waiting
    // and returns.
    connect(&_timer, &QTimer::timeout, this, [this] {
        logError("Device", "Response Timeout");
        emit timedOut();
        finish(false);
    });
    connect(link, &Link::received, this, &Zarvo42Protocol::processInput);
}

void Zarvo42Protocol::request(const QByteArray &text, Done done)
{
    _commands.push_back({text, std::move(done), QDeadlineTimer(_timeLimit)});
    sendNext();
}

void Zarvo42Protocol::requestWrite(const QByteArray &code, int value, Done done)
{
    const bool isZeroPoint = code == "WXO" || code == "WYO";
    // Both ends are allowed: for a code other than the two zero points 4096 is sent, while 4097
    // ends in done(false).
    const int minimum = isZeroPoint ? -32000 : 0, maximum = isZeroPoint ? 32000 : 4096;
    if (value >= minimum && value <= maximum)
        request(code + ',' + QByteArray::number(value), std::move(done));
    else if (done)
        done(false);
}

void Zarvo42Protocol::requestWrite(const QByteArray &code, const QString &value, Done done)
{
    // A line break would end this command and begin another one.
    if (std::ranges::none_of(value, [](QChar c) { return c.category() == QChar::Other_Control; }))
        request(code + ',' + value.toUtf8(), std::move(done));
    else if (done)
        done(false);
}

void Zarvo42Protocol::reset()
{
    _buffer.clear();
    _values.isEncoderXCalibrated = _values.isEncoderYCalibrated = false; // must be told anew
    _timer.stop();
    _isWaiting = false;
    // The queue is emptied first, so a callback may call request() without changing the list being
    // walked.
    for (const Command &command : std::exchange(_commands, {}))
        if (command.done)
            command.done(false);
}

void Zarvo42Protocol::sendNext()
{
    if (_isWaiting || _commands.empty())
        return;
    // Set before the early exits below, because finish() does nothing unless a command is waiting.
    _isWaiting = true;
    const Command &command = _commands.front();
    if (command.latestStart.hasExpired()) {
        logError("Device", "Write command timeout error.");
        return finish(false);
    }
    // The sum leaves out the escape character and the checksum field: LP1 is 4C + 50 + 31 = CD,
    // sent as "LP1,chk:CD".
    const QByteArray checksum = QByteArray(1, char(zarvo42Checksum(command.text))).toHex().toUpper();
    if (!_link->write('\x1b' + command.text + ",chk:" + checksum + "\r\n"))
        return finish(false);
    logInfo("Device", "Write: " + QString::fromUtf8(command.text));
    _timer.start(_timeLimit);
}

void Zarvo42Protocol::finish(bool answered)
{
    if (!_isWaiting)
        return;
    _timer.stop();
    _isWaiting = false;
    // Taken out and removed before the call, since the callback may itself call request() or
    // reset().
    const Done done = std::move(_commands.front().done);
    _commands.pop_front();
    if (done)
        done(answered);
    sendNext();
}

void Zarvo42Protocol::processInput(const QByteArray &bytes)
{
    constexpr qsizetype kLongestLine = 4096;
    _buffer += bytes;
    for (qsizetype end; (end = _buffer.indexOf("\r\n")) >= 0;) {
        const QByteArray code = zarvo42ReplyCode(_buffer);
        // Unknown text is cut after its first line feed, even one without a carriage return, so
        // that it does not take a good line behind it along.
        const qsizetype length = code.isEmpty() ? _buffer.indexOf('\n') + 1 : end + 2;
        const QByteArray line = _buffer.left(length).trimmed();
        _buffer.remove(0, length);
        // Noise and late answers to earlier questions leave this one open. With its checksum a line is an
        // answer, even if the code arrived damaged.
        const bool isAnswer = _isWaiting
            && (code.isEmpty() ? line.contains(",chk:")
                               : code.endsWith(" Error") || _commands.front().text.startsWith(code));
        try {
            processLine(code, line, isAnswer);
        } catch (const Zarvo42Error &error) {
            emit failed(error);
        }
        // A line that could not be decoded still ends its command, and the queue goes on.
        if (isAnswer)
            finish(true);
    }
    // The rest has no line end yet; beyond 4096 bytes it is dropped as noise.
    if (_buffer.size() > kLongestLine)
        _buffer.clear();
}

void Zarvo42Protocol::processLine(const QByteArray &code, const QByteArray &line, bool isAnswer)
{
    if (code.isEmpty())
        throw Zarvo42Error{
            Zarvo42Error::CommandReceivedSyntax,
            "Invalid command identifier " + QString::fromUtf8(line) + " was found"};
    // Needs a line with a known code, hence the check above. Late lines update the values too.
    zarvo42Decode(line, _values);
    if (isAnswer && (code == "RAO" || code == "RAR")) // a shot that comes twice or too late is none
        emit measured(code == "RAO");
}

} // namespace vardel
