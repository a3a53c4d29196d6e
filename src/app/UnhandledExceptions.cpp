/*
 * Turns a fatal end of the program into a report. An exception that nobody catches reaches the
 * terminate handler, which logs it and tries to store an event at once. A signal only leaves its
 * name and the call stack in a file, which reportCrash later turns into a log entry and an event.
 * The handlers get neither store nor path as arguments, so the constructor puts both into static
 * variables before it installs what uses them.
 */
#include "app/UnhandledExceptions.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "storage/Database.h"
#include "storage/Events.h"
#include "storage/Store.h"

#include <QFile>

#include <array>
#include <csignal>
#include <cstring>
#include <execinfo.h>
#include <fcntl.h>
#include <nlohmann/json.hpp>
#include <unistd.h>

namespace vardel {

static const Store *theStore = nullptr;
static char theCrashFile[4096] = "";
static constexpr int kSignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};

static QString crashFile(const Store &store)
{
    return store.db.dataFolder() + QStringLiteral("/Internal/crash.txt");
}

static void logAndAbort()
{
    std::set_terminate(std::abort); // for what goes wrong here
    try {
        // Null if terminate was called without an exception; abort then leaves the report to the
        // handler of SIGABRT.
        if (const std::exception_ptr unhandled = std::current_exception())
            std::rethrow_exception(unhandled);
    } catch (const std::exception &error) {
        logException("InternalError", "UNHANDLED", error);
        // With the event stored, SIGABRT loses its handler, or the next start would report the
        // same end again. Otherwise the handler stays and abort still writes the file.
        if (events::logException(*theStore, error))
            std::signal(SIGABRT, SIG_DFL); // all is told
    }
    std::abort();
}

// Anything may be broken by now: only calls that are allowed here, and neither memory nor locks.
static void writeCrash(int signal)
{
    const int file = ::open(theCrashFile, O_CREAT | O_WRONLY | O_TRUNC | O_CLOEXEC, 0600);
    if (file >= 0) {
        // Gives the name without its prefix: "SEGV" after "SIG" makes "SIGSEGV", the first line,
        // which reportCrash takes as the signal.
        const char *name = ::sigabbrev_np(signal);
        const bool isNamed = ::write(file, "SIG", 3) == 3 && ::write(file, name, std::strlen(name)) > 0
            && ::write(file, "\n", 1) == 1;
        std::array<void *, 64> calls;
        if (isNamed)
            ::backtrace_symbols_fd(calls.data(), ::backtrace(calls.data(), int(calls.size())), file);
        ::close(file);
    }
    ::raise(signal); // takes its course now
}

static void handleSignals()
{
    std::array<void *, 1> first;
    ::backtrace(first.data(), 1); // loads what it needs
    // After a stack overflow the usual stack has no room left for a handler.
    static char stackForOverflows[1 << 16];
    const stack_t stack{stackForOverflows, 0, sizeof stackForOverflows};
    ::sigaltstack(&stack, nullptr);
    struct sigaction action = {};
    action.sa_handler = writeCrash;
    // SA_RESETHAND restores the default before the handler runs, so that raise at its end stops
    // the program instead of entering it again.
    action.sa_flags = int(SA_RESETHAND | SA_ONSTACK);
    for (int signal : kSignals)
        ::sigaction(signal, &action, nullptr);
}

UnhandledExceptions::UnhandledExceptions(const Store &store)
{
    theStore = &store;
    std::set_terminate(logAndAbort);
    const QByteArray path = QFile::encodeName(crashFile(store));
    // The terminating zero must fit, too: 4095 bytes are the longest path. With a longer one the
    // signals keep their defaults.
    if (path.size() < qsizetype(sizeof theCrashFile)) {
        qstrcpy(theCrashFile, path);
        handleSignals();
    }
}

UnhandledExceptions::~UnhandledExceptions()
{
    std::set_terminate(std::abort);
    for (int signal : kSignals)
        std::signal(signal, SIG_DFL);
}

void UnhandledExceptions::reportCrash(const Store &store)
{
    QFile file(crashFile(store));
    if (!file.open(QFile::ReadOnly))
        return;
    const QString report = QString::fromUtf8(file.readAll());
    const QString signal = report.section('\n', 0, 0);
    logCritical("InternalError", "The last start ended by " + report);
    // The file goes only once the event is logged; else a later start tries again.
    if (events::log(
            store, EventType::ClientExceptionUnhandled,
            {{"ex", jsonOf(signal)}, {"exDetail", jsonOf(report)}}))
        file.remove();
}

} // namespace vardel
