#pragma once

#include <QObject>
#include <QTimer>
#include <chrono>

namespace vardel {

// A measuring device that speaks its real protocol, whatever line it hangs on. It can be told to misbehave.
class Simulator : public QObject
{
    Q_OBJECT

public:
    enum class Fault { None, Late, WrongChecksum, Moved, ErrorReply, Silent };
    Q_ENUM(Fault)

    Simulator();

    Fault fault = Fault::None;
    std::chrono::milliseconds lateness{1500};

    virtual void receive(const QByteArray &bytes) = 0;

signals:
    void sends(const QByteArray &bytes);
    void streams(const QByteArray &piece); // the same, as a stream may deliver it: never in one piece

protected:
    void answer(const QByteArray &bytes);

private:
    QTimer _stream;
    QList<QByteArray> _pieces;
};

} // namespace vardel
