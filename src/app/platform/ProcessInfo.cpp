/*
 * Collects figures about the running process from getrusage and /proc and writes them as one log
 * entry. A static counter, shared by all callers, decides which calls get that far.
 */
#include "app/platform/ProcessInfo.h"

#include "core/Logger.h"

#include <QFile>
#include <QHash>

#include <sys/resource.h>

namespace vardel {

// The numbers of files such as "VmRSS:   1234 kB", by name.
static QHash<QByteArray, qint64> numbersOf(const char *path)
{
    QHash<QByteArray, qint64> numbers;
    QFile file(path);
    // "VmRSS:   1234 kB" becomes "1234 kB" and then 1234. Values that aren't numbers become 0, and
    // a file that can't be opened leaves the hash empty.
    if (file.open(QFile::ReadOnly))
        for (const QByteArray &line : file.readAll().split('\n'))
            numbers[line.left(line.indexOf(':'))]
                = line.mid(line.indexOf(':') + 1).simplified().split(' ').first().toLongLong();
    return numbers;
}

void logProcessInfo(bool isForced)
{
    constexpr int interval = 10;
    static int calls = 0;
    if (++calls < interval && !isForced)
        return;
    // A forced entry restarts the count as well: the next unforced one comes ten calls later.
    calls = 0;

    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    const auto memory = numbersOf("/proc/self/status"), disk = numbersOf("/proc/self/io");
    const auto seconds = [](const timeval &time) {
        // The whole division cuts to milliseconds: 2 s and 345678 µs give "2.345s".
        return QString::number(double(time.tv_sec) + double(time.tv_usec / 1000) / 1000) + 's';
    };
    // From kB, rounded down: 2047 gives "1MB". A name that wasn't found gives 0.
    const auto megabytes = [&](const char *name) { return QString::number(memory[name] >> 10) + "MB"; };
    const auto count = [&](const char *name) { return QString::number(disk[name]); };
    logInfo(
        "System.Event", "System Info",
        {{"kt", seconds(usage.ru_stime)},
         {"ut", seconds(usage.ru_utime)},
         {"ws", megabytes("VmRSS")},
         {"pws", megabytes("VmHWM")},
         {"vm", megabytes("VmSize")},
         {"pvm", megabytes("VmPeak")},
         {"pfc", QString::number(usage.ru_majflt + usage.ru_minflt)},
         {"pf", megabytes("VmSwap")},
         {"dur", count("read_bytes")},
         {"duw", count("write_bytes")},
         {"ob", "0"}, // Linux does not count others
         {"oo", "0"},
         {"ro", count("syscr")},
         {"wo", count("syscw")}});
}

} // namespace vardel
