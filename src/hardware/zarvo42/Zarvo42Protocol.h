#pragma once

#include "hardware/zarvo42/Zarvo42Replies.h"
#include "hardware/zarvo42/Zarvo42Values.h"

#include <QDeadlineTimer>
#include <QObject>
#include <QTimer>
#include <chrono>
#include <deque>

namespace vardel {

class Link;

// The conversation with a 4.2 head: one command at a time, each answered by one line that begins with its
// code, or by an error.
class Zarvo42Protocol : public QObject
{
    Q_OBJECT

public:
    using Done = std::function<void(bool answered)>; // the answer itself may have been an error

    // The time limit holds for the wait behind other commands, and again for the answer.
    Zarvo42Protocol(Link *link, std::chrono::milliseconds timeLimit, QObject *parent = nullptr);

    const Zarvo42Values &values() const { return _values; }

    // Any code of Zarvo42Replies.cpp. What the answer brought is in the values once it is done.
    void request(const QByteArray &code, Done done = {});
    void requestWrite(const QByteArray &code, int value, Done done = {}); // not sent when out of range
    void requestWrite(const QByteArray &code, const QString &value, Done done = {});

    void reset(); // for a new connection; waiting commands end unanswered

signals:
    void measured(bool withOffset); // both encoders, distance and temperature of one shot are in the values
    void failed(const vardel::Zarvo42Error &error);
    void timedOut();

private:
    struct Command {
        QByteArray text;
        Done done;
        QDeadlineTimer latestStart;
    };
    void sendNext();
    void finish(bool answered);
    void processInput(const QByteArray &bytes);
    void processLine(const QByteArray &code, const QByteArray &line, bool isAnswer);

    Link *_link;
    std::chrono::milliseconds _timeLimit;
    std::deque<Command> _commands; // the first one is under way
    bool _isWaiting = false;
    QTimer _timer;
    QByteArray _buffer;
    Zarvo42Values _values;
};

} // namespace vardel
