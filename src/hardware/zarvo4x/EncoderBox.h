#pragma once

#include "hardware/EncoderReading.h"

#include <QTimer>
#include <chrono>
#include <functional>

namespace vardel {

class Link;

// The box with the two encoders of a 4.0 or 4.1 head, on a USB serial port.
class EncoderBox : public QObject
{
    Q_OBJECT

public:
    EncoderBox(
        Link *link, const QString &portName, QObject *parent = nullptr,
        std::chrono::milliseconds timeLimit = std::chrono::seconds(1)); // of an answer

    QString portName() const { return _portName; }

    void open(std::function<void(bool isOpen)> done); // clears the counts, too
    void close(); // without answers to what was asked
    void requestEncoderValues(std::function<void(const EncoderReading &reading)> done);

    bool isTaken = false; // by a head that is connected or connecting

signals:
    void closed(); // the cable was pulled

private:
    void ask(char command);
    void collect(const QByteArray &bytes);
    void answer();

    Link *_link;
    QString _portName;
    std::function<void(bool)> _opened;
    std::function<void(const EncoderReading &)> _done;
    QByteArray _reply;
    QTimer _timeLimit, _pause;
};

} // namespace vardel
