/*
 * Checks in which order queued tasks run, which ones are dropped, and how running ones are told to
 * stop.
 */
#include "session/TaskQueue.h"

#include "session/Worker.h"

#include <QTest>
#include <gtest/gtest.h>

using namespace vardel;

namespace {

// Slow enough for the first task to be still running while the others are added.
int slowly(int value)
{
    QThread::msleep(5);
    return value;
}

TEST(TaskQueueTest, RunsOneByOneAndEachWaitingTaskOnce)
{
    TaskQueue queue;
    QList<int> done;
    const auto task = [&](int value) {
        return
            [&done, value](std::stop_token) -> QCoro::Task<> { done << co_await onWorker(&slowly, value); };
    };
    queue.add("a", task(0));
    queue.add("a", task(1)); // in the same event
    QCoreApplication::processEvents();
    queue.add("a", task(2)); // the first one runs already
    queue.add("a", task(3));
    queue.add("fails", [](std::stop_token) -> QCoro::Task<> { throw std::runtime_error("expected"); });
    queue.add("b", task(4));
    queue.add("c", task(5), TaskQueue::Turn::Next);
    ASSERT_TRUE(QTest::qWaitFor([&] { return queue.isIdle(); }));
    // 1 and 3 are dropped because an "a" was already waiting. 5 goes ahead of the waiting 2, and
    // the exception does not keep 4 from running.
    EXPECT_EQ(done, (QList{0, 5, 2, 4}));
}

TEST(TaskQueueTest, AsksLongTasksToStop)
{
    const auto waitForStop = [](std::stop_token stop) {
        for (int i = 0; i < 2000 && !stop.stop_requested(); ++i)
            QThread::msleep(1);
        return stop.stop_requested();
    };
    TaskQueue queue(std::chrono::milliseconds(10));
    int stopped = 0;
    // The plus turns the lambda into a plain function pointer.
    const auto task
        = [&](std::stop_token stop) -> QCoro::Task<> { stopped += co_await onWorker(+waitForStop, stop); };
    queue.add("over budget", task);
    ASSERT_TRUE(QTest::qWaitFor([&] { return queue.isIdle(); }));
    queue.add("cleared", task);
    queue.add("waiting", task);
    QCoreApplication::processEvents();
    queue.clear();
    ASSERT_TRUE(QTest::qWaitFor([&] { return queue.isIdle(); }));
    // One stop came from the budget of 10 ms, one from clear; "waiting" was removed before it
    // started.
    EXPECT_EQ(stopped, 2);
}

} // namespace
