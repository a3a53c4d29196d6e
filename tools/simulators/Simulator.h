#pragma once

#include <QObject>
#include <chrono>

namespace vardel {

// A measuring device that speaks its real protocol, whatever line it hangs on. It can be told to misbehave.
class Simulator : public QObject
{
    Q_OBJECT

public:
    enum class Fault { None, Late, WrongChecksum, Moved, ErrorReply, Silent };
    Q_ENUM(Fault)

    Fault fault = Fault::None;
    std::chrono::milliseconds lateness{1500};

    virtual void receive(const QByteArray &bytes) = 0;

signals:
    void sends(const QByteArray &bytes);

protected:
    void answer(const QByteArray &bytes);
};

} // namespace vardel
