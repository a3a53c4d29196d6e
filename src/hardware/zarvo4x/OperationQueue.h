#pragma once

#include <QObject>
#include <QPointer>
#include <deque>
#include <functional>
#include <memory>

namespace vardel {

// Meters and boxes of the 4.0 and 4.1 heads do one thing at a time, whichever head asks. Who has the turn
// holds it until the turn is dropped, on whatever path that happens.
class OperationQueue : public QObject
{
    Q_OBJECT

public:
    using Turn = std::shared_ptr<void>;

    using QObject::QObject;

    Turn tryTake(); // null while somebody has it
    void wait(QObject *context, std::function<void(Turn)> start); // forgotten when the context is gone

private:
    void startNext();

    std::weak_ptr<void> _current;
    std::deque<std::pair<QPointer<QObject>, std::function<void(Turn)>>> _waiting;
};

} // namespace vardel
