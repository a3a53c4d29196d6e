/*
 * Times the way through the program: start, first frame, sign-in, list of jobs, an open job and
 * back, and at last a long run for memory and idle load. startProgram and firstFrame read the
 * clock themselves. showSignIn, signIn and visitJob hand an action, an end condition and a
 * preparation to UiThread::measure, which reports the work of the UI thread instead. Waiting runs
 * the event loop, as the program under test lives in this same thread.
 */
#include "StockedProgram.h"
#include "UiThread.h"

#include <QFile>
#include <QQmlApplicationEngine>
#include <ctime>
#include <unistd.h>

using namespace vardel;

namespace {

// From the start of the program over the sign-in to the list of jobs
void startProgram(benchmark::State &state)
{
    StockedProgram program(1000);
    if (!program.isStocked)
        return state.SkipWithError("no jobs");
    double fixed = 0, spent = 0;
    for (auto _ : state) {
        // The last program ends before the timer starts, so neither its end nor the fixed work
        // counts as part of the start.
        program.app.reset();
        fixed += fixedWork();
        QElapsedTimer timer;
        timer.start();
        program.start();
        if (!QTest::qWaitFor([&] { return program.isUsable(); }, 60000))
            return state.SkipWithError("no list of jobs");
        const double seconds = double(timer.nsecsElapsed()) / 1e9;
        spent += seconds;
        state.SetIterationTime(seconds);
    }
    // Both sums cover the same runs, so their number cancels out: 5 starts of 2 s against 5 pieces
    // of 5 ms give 10 / 0.025 = 400.
    state.counters["ratio"] = spent / fixed;
}
BENCHMARK(startProgram)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

void waitForFrame(QObject *window)
{
    // Only a frame swapped after this call ends the wait. Without one the timer ends it after a
    // minute, and the caller is not told which it was. Anything but a QQuickWindow also waits that
    // minute, as there is nothing to connect to.
    QEventLoop loop;
    QObject::connect(
        qobject_cast<QQuickWindow *>(window), &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit);
    QTimer::singleShot(std::chrono::minutes(1), &loop, &QEventLoop::quit);
    loop.exec();
}

// The program's window and its first frame; "timesEmpty" compares with a window that shows nothing
void firstFrame(benchmark::State &state)
{
    double empty = 0, spent = 0;
    for (auto _ : state) {
        QElapsedTimer timer;
        timer.start();
        {
            // The time is taken inside the block, before the engine and its window go, so that
            // their end is not counted and they are gone when the program opens.
            QQmlApplicationEngine engine;
            engine.loadData("import QtQuick; Window { visible: true; width: 1600; height: 1000 }");
            waitForFrame(engine.rootObjects().constFirst());
            empty += double(timer.nsecsElapsed()) / 1e9;
        }
        // Made before the timer starts again, and before the program, so that it outlives it.
        QTemporaryDir folder;
        timer.start();
        Application program({folder.path()});
        program.open();
        waitForFrame(program.window());
        const double seconds = double(timer.nsecsElapsed()) / 1e9;
        spent += seconds;
        state.SetIterationTime(seconds);
    }
    state.counters["timesEmpty"] = spent / empty;
}
BENCHMARK(firstFrame)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

// From there to the sign-in
void showSignIn(benchmark::State &state)
{
    std::optional<QTemporaryDir> folder;
    std::unique_ptr<Application> program;
    const auto open = [&] {
        // The program goes first: emplace() deletes the old folder, which it would still be using.
        program.reset();
        folder.emplace();
        program = std::make_unique<Application>(Application::Options{folder->path()});
        program->open();
        waitForFrame(program->window());
    };
    // There is no action: what counts is the work that the program does by itself between its
    // first frame and the sign-in.
    UiThread::measure(state, [] {}, [&] { return Ui(program->window()).has("email"); }, open);
}
BENCHMARK(showSignIn)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

// From there to the list of jobs
void signIn(benchmark::State &state)
{
    StockedProgram program(1000);
    if (!program.isStocked)
        return state.SkipWithError("no jobs");
    const DevAccount account;
    // Sends the start page's own signal, so that no typing or clicking is measured.
    const auto go = [&] { emit program.app->startPage().signIn(account.email, account.password, false); };
    const auto prepare = [&] {
        program.launch();
        (void)QTest::qWaitFor([&] { return program.ui->has("email"); }, 60000);
    };
    UiThread::measure(state, go, [&] { return program.isUsable(); }, prepare);
}
BENCHMARK(signIn)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

// From the list of jobs to an open job and back
void visitJob(benchmark::State &state)
{
    StockedProgram program(10);
    if (!program.isStocked || !QTest::qWaitFor([&] { return program.isUsable(); }, 60000))
        return state.SkipWithError("no list of jobs");
    Shell &shell = program.app->shell();
    const QString id = jobs::summaries(shell.services.store)->front().id.toString();
    // With 0 the way into the job is measured, with 1 the way out.
    const bool isLeaving = state.range(0);
    const auto isOpen = [&] { return program.ui->has("pageSelector") && shell.services.work.isIdle(); };
    // Brings about the opposite of what go() does: the job is open before leaving is measured, and
    // the home page is shown before opening is.
    const auto settle = [&] {
        isLeaving ? shell.openJob(id) : shell.showHome();
        (void)QTest::qWaitFor([&] { return isOpen() == isLeaving; }, 60000);
        // Late events of the preparation run here, before measure() sets its sums to zero.
        QTest::qWait(300);
    };
    const auto go = [&] { isLeaving ? shell.showHome() : shell.openJob(id); };
    UiThread::measure(
        state, go,
        [&] {
            if (isOpen() == isLeaving)
                return false;
            // Events that follow the change still run here and count as work. The wait itself adds
            // 100 ms to "clockMs", but not to the work.
            QTest::qWait(100);
            return true;
        },
        settle);
}
BENCHMARK(visitJob)->ArgName("leave")->Arg(0)->Arg(1)->Iterations(10)->UseManualTime()->Unit(
    benchmark::kMillisecond);

double residentMb()
{
    // The second number is the resident memory in pages: 25,000 pages of 4,096 bytes are 102.4 MB.
    QFile file("/proc/self/statm");
    return file.open(QFile::ReadOnly) ? file.readAll().split(' ')[1].toDouble() * double(getpagesize()) / 1e6
                                      : 0;
}

// 300 jobs opened and left one after the other: at most 150 MB stay in memory, if no other benchmark ran
// before. Then nothing is done with a job open: less than 0.2 % of a processor.
void longDay(benchmark::State &state)
{
    StockedProgram program(0);
    Shell &shell = program.app->shell();
    if (!program.isStocked || !QTest::qWaitFor([&] { return shell.lastSync().isValid(); }, 60000))
        return state.SkipWithError("no jobs");
    const auto all = *jobs::summaries(shell.services.store);
    const auto visit = [&](int number, bool isEntering) {
        // Starts again from the first job when the list is shorter than the number: with 40 jobs,
        // number 45 opens the one at index 5.
        isEntering ? shell.openJob(all[std::size_t(number) % all.size()].id.toString()) : shell.showHome();
        return QTest::qWaitFor(
            [&] { return program.ui->has("pageSelector") == isEntering && shell.services.work.isIdle(); },
            60000);
    };
    for (auto _ : state) {
        for (int i = 0; i < 300; ++i)
            if (!visit(i, true) || !visit(i, false))
                return state.SkipWithError("no way into a job or back");
        state.counters["residentMb"] = residentMb();
    }
    // A job stays open for the idle measurement, which lies outside the timed loop.
    visit(0, true);
    const auto rest = [](int seconds) { // QTest::qWait() would look for events all the time
        QEventLoop loop;
        QTimer::singleShot(std::chrono::seconds(seconds), &loop, &QEventLoop::quit);
        loop.exec();
    };
    // What opening the job has left to do can end before the counting begins.
    rest(10);
    constexpr int kSeconds = 20;
    // This counts processor time of the whole process, with all its threads: 0.04 s within 20 s
    // are 0.2 %.
    const std::clock_t before = std::clock();
    rest(kSeconds);
    state.counters["idlePercent"] = double(std::clock() - before) / CLOCKS_PER_SEC / kSeconds * 100;
}
BENCHMARK(longDay)->Iterations(1)->Unit(benchmark::kSecond);

} // namespace
