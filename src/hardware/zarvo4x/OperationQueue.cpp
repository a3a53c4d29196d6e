/*
 * Lends out a single turn as a shared pointer and starts waiting callers in order as it comes
 * free.
 */
#include "hardware/zarvo4x/OperationQueue.h"

namespace vardel {

OperationQueue::Turn OperationQueue::tryTake()
{
    if (!_current.expired())
        return {};
    // The deleter runs when the last copy goes. It starts the next caller from the event loop, not
    // inside the code that dropped the turn.
    const Turn turn(new int, [self = QPointer(this)](int *token) {
        delete token;
        if (self)
            QMetaObject::invokeMethod(self, &OperationQueue::startNext, Qt::QueuedConnection);
    });
    _current = turn;
    return turn;
}

void OperationQueue::wait(QObject *context, std::function<void(Turn)> start)
{
    _waiting.emplace_back(context, std::move(start));
    startNext();
}

void OperationQueue::startNext()
{
    while (!_waiting.empty()) {
        if (!_waiting.front().first) {
            _waiting.pop_front();
            continue;
        }
        Turn turn = tryTake();
        if (!turn)
            return;
        const auto start = std::move(_waiting.front().second);
        _waiting.pop_front();
        return start(std::move(turn));
    }
}

} // namespace vardel
