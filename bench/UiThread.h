#pragma once

#include <QApplication>
#include <benchmark/benchmark.h>
#include <functional>

namespace vardel {

// Notes how long the UI thread works and how long one event holds it. A program stays fluent as long as none
// takes more than a few milliseconds.
class UiThread : public QApplication
{
public:
    using QApplication::QApplication;
    bool notify(QObject *receiver, QEvent *event) override;

    // Runs an action and then events until it is done. The time is what the UI thread worked; the counters
    // say how that ("ratio") and the longest event compare with a fixed piece of work measured in between,
    // how long the longest event took, also in time on the processor alone ("longestCpuMs", which other
    // programs do not lengthen), and how long all took on the clock, in milliseconds.
    static void measure(
        benchmark::State &state, const std::function<void()> &action, const std::function<bool()> &isDone,
        const std::function<void()> &prepare = {}); // before each run, not measured

private:
    int _depth = 0;
    double _worked = 0, _longest = 0, _longestOnProcessor = 0; // seconds
};

double fixedWork(); // the seconds that a fixed piece of work takes now: what others take compares with it

} // namespace vardel
