#pragma once

#include <QCoroTask>
#include <QObject>
#include <QString>
#include <chrono>
#include <deque>
#include <functional>
#include <stop_token>

namespace vardel {

// Tasks one by one, each a coroutine of the UI thread that copies what it needs, awaits onWorker(...),
// looks whether its subject is still there and installs the result.
class TaskQueue : public QObject
{
    Q_OBJECT
public:
    using Task = std::function<QCoro::Task<>(std::stop_token)>;

    // budget: a task that runs longer is asked to stop; zero for none.
    explicit TaskQueue(std::chrono::milliseconds budget = {});
    ~TaskQueue() override;

    enum class Turn { Next, Last };
    // A task whose key is already waiting is dropped; the running one does not count.
    void add(const QString &key, Task task, Turn turn = Turn::Last);
    void clear(); // waiting tasks go, the running one is asked to stop
    bool isIdle() const { return !_running && _waiting.empty(); }

signals:
    void started();
    void progress(int done, int steps);
    void idle();

private:
    struct Entry {
        QString key;
        Task task;
    };

    std::chrono::milliseconds _budget;
    std::deque<Entry> _waiting;
    std::stop_source _stop;
    bool _running = false;
};

} // namespace vardel
