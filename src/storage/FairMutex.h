#pragma once

#include <atomic>
#include <mutex>
#include <thread>

namespace vardel {

// A recursive mutex whose owner, when it takes it again at once, queues behind those who wait already.
class FairMutex
{
public:
    void lock()
    {
        const auto thread = std::this_thread::get_id();
        if (_owner != thread) {
            const std::lock_guard next(_next);
            _mutex.lock();
            _owner = thread;
        }
        ++_depth;
    }
    void unlock()
    {
        if (--_depth)
            return;
        _owner = std::thread::id();
        _mutex.unlock();
    }

private:
    std::mutex _next, _mutex;
    std::atomic<std::thread::id> _owner;
    int _depth = 0;
};

} // namespace vardel
