/*
 * Runs queued coroutines one after another: add() stores an entry and, if no loop is running,
 * starts one that drains the deque and then reports idle. Tasks added meanwhile join the same
 * loop, since _running stays set while it is suspended.
 */
#include "session/TaskQueue.h"

#include "core/Logger.h"
#include "session/Worker.h"

#include <QCoroTimer>
#include <QPointer>
#include <QTimer>

namespace vardel {

TaskQueue::TaskQueue(std::chrono::milliseconds budget)
    : _budget(budget)
{
}

TaskQueue::~TaskQueue()
{
    clear();
}

void TaskQueue::clear()
{
    _waiting.clear();
    _stop.request_stop();
}

void TaskQueue::add(const QString &key, Task task, Turn turn)
{
    for (const Entry &entry : _waiting)
        if (entry.key == key)
            return;
    _waiting.insert(turn == Turn::Next ? _waiting.begin() : _waiting.end(), {key, std::move(task)});
    if (_running)
        return;
    _running = true;
    start("task queue", [self = QPointer(this)]() -> QCoro::Task<> {
        co_await QCoro::sleepFor(std::chrono::milliseconds(0)); // what one event asks for twice is done once
        // The queue may be destroyed during a suspension, so the guarded pointer is tested again
        // after it.
        if (!self)
            co_return;
        emit self->started();
        for (int done = 1; self && !self->_waiting.empty(); ++done) {
            const Entry entry = std::move(self->_waiting.front());
            self->_waiting.pop_front();
            // The total can grow: three waiting tasks give 1 of 3, and one more added meanwhile
            // gives 2 of 4.
            emit self->progress(done, done + int(self->_waiting.size()));
            // Each task has its own stop state, so a late timer cannot stop its successor.
            std::stop_source stop;
            self->_stop = stop;
            if (self->_budget.count() > 0)
                QTimer::singleShot(self->_budget, self, [stop]() mutable { stop.request_stop(); });
            logInfo("App.Session", entry.key);
            try {
                co_await entry.task(stop.get_token());
            } catch (const std::exception &error) {
                if (!stop.stop_requested())
                    logTaskFailure(qPrintable(entry.key), error);
            }
        }
        if (!self)
            co_return;
        self->_running = false;
        emit self->idle();
    });
}

} // namespace vardel
