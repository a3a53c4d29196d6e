/*
 * Measures the work of the UI thread by timing the events that pass through notify(). measure()
 * sets the sums to zero, posts the action as an event, lets events run until the end condition
 * holds and then reads the sums. Its counters are medians over the runs, set against fixedWork().
 */
#include "UiThread.h"

#include <QElapsedTimer>
#include <QThread>
#include <QtTest>
#include <ctime>
#include <random>

namespace vardel {

namespace {

double secondsOf(const QElapsedTimer &timer)
{
    return double(timer.nsecsElapsed()) / 1e9;
}

double secondsOnProcessor() // of this thread
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

double median(std::vector<double> values)
{
    // Puts only the middle value in its place, without sorting the rest. Of four values it is the
    // third; there must be at least one.
    const auto middle = values.begin() + std::ptrdiff_t(values.size() / 2);
    std::ranges::nth_element(values, middle);
    return *middle;
}

} // namespace

double fixedWork()
{
    // The same seed gives the same numbers each time, and only the sorting is timed.
    std::mt19937 random(1);
    std::vector<unsigned> numbers(100000);
    std::ranges::generate(numbers, random);
    QElapsedTimer timer;
    timer.start();
    std::ranges::sort(numbers);
    benchmark::DoNotOptimize(numbers.data());
    return secondsOf(timer);
}

bool UiThread::notify(QObject *receiver, QEvent *event)
{
    // An event sent while another is handled is already part of that one's time: 8 ms with 3 ms
    // inside count as 8, not 11. Other threads must not touch the sums.
    if (QThread::currentThread() != thread() || _depth > 0)
        return QApplication::notify(receiver, event);
    QElapsedTimer timer;
    timer.start();
    const double before = secondsOnProcessor();
    ++_depth;
    const bool isHandled = QApplication::notify(receiver, event);
    --_depth;
    _longestOnProcessor = std::max(_longestOnProcessor, secondsOnProcessor() - before);
    const double seconds = secondsOf(timer);
    _worked += seconds;
    _longest = std::max(_longest, seconds);
    return isHandled;
}

void UiThread::measure(
    benchmark::State &state, const std::function<void()> &action, const std::function<bool()> &isDone,
    const std::function<void()> &prepare)
{
    // The cast is unchecked: the application object must be a UiThread.
    auto *thread = static_cast<UiThread *>(qApp);
    std::vector<double> worked, longest, onProcessor, fixed, clock;
    for (auto _ : state) {
        if (prepare)
            prepare();
        fixed.push_back(fixedWork());
        thread->_worked = thread->_longest = thread->_longestOnProcessor = 0;
        bool hasBegun = false;
        QElapsedTimer timer;
        timer.start();
        const auto begin = [&] {
            action();
            // Until the posted action has run, isDone() could still answer for the state before
            // it.
            hasBegun = true;
        };
        QMetaObject::invokeMethod(thread, begin, Qt::QueuedConnection); // as an event, so that it is counted
        if (!QTest::qWaitFor([&] { return hasBegun && isDone(); }, 60000)) {
            state.SkipWithError("not done in time");
            return;
        }
        clock.push_back(secondsOf(timer));
        worked.push_back(thread->_worked);
        longest.push_back(thread->_longest);
        onProcessor.push_back(thread->_longestOnProcessor);
        state.SetIterationTime(thread->_worked);
    }
    state.counters["ratio"] = median(worked) / median(fixed);
    state.counters["longestRatio"] = median(longest) / median(fixed);
    state.counters["longestMs"] = median(longest) * 1000;
    state.counters["longestCpuMs"] = median(onProcessor) * 1000;
    state.counters["clockMs"] = median(clock) * 1000;
}

} // namespace vardel
