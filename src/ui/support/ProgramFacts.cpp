/*
 * Gathers what support asks about the program and the computer. Most answers are read from Qt, the
 * installation or the shell at the moment of the call, but the two job counts come from a worker.
 * The constructor starts the first count and a change of the jobs starts another; counted tells
 * when both numbers are in place.
 */
#include "ui/support/ProgramFacts.h"

#include "core/Installation.h"
#include "core/TextOf.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/Jobs.h"
#include "storage/UserState.h"
#include "ui/Shell.h"

#include <QCoreApplication>
#include <QPointer>
#include <QProcess>
#include <QSysInfo>

namespace vardel {

static std::pair<Response<int>, Response<int>> countJobs(const Store &store)
{
    return {jobs::queryCount(store), jobs::queryUnsentCount(store.db)};
}

ProgramFacts::ProgramFacts(QObject *parent)
    : QObject(parent)
    , _shell(*Shell::instance())
{
    connect(&_shell, &Shell::jobsChanged, this, &ProgramFacts::count);
    count();
}

void ProgramFacts::count()
{
    start("count jobs", [self = QPointer(this)]() -> QCoro::Task<> {
        const Store store = self->_shell.services.store;
        // The object may be gone by the time the worker answers, so self is tested before a member
        // is touched again.
        const auto [jobs, unsent] = co_await onWorker(&countJobs, store);
        if (!self)
            co_return;
        // The two queries can fail apart from each other, and a failed one gives -1, as before the
        // first count.
        self->_jobCount = jobs ? *jobs : -1;
        self->_unsentJobs = unsent ? *unsent : -1;
        emit self->counted();
    });
}

QString ProgramFacts::version()
{
    return QCoreApplication::applicationVersion();
}

QString ProgramFacts::system()
{
    return QSysInfo::prettyProductName();
}

QString ProgramFacts::kernel()
{
    return QSysInfo::kernelVersion();
}

QString ProgramFacts::computer()
{
    return QSysInfo::machineHostName();
}

QString ProgramFacts::computerModel()
{
    return Installation::here().modelName;
}

QString ProgramFacts::id()
{
    return Installation::here().clientId;
}

bool ProgramFacts::canStartRemoteSupport() const
{
    return !_shell.remoteSupport.isEmpty();
}

void ProgramFacts::startRemoteSupport()
{
    _error = QProcess::startDetached(_shell.remoteSupport, {})
        ? QString()
        : textOf("Support_RemoteFailed").arg(_shell.remoteSupport);
    // Emitted after a success too, so that the text of an earlier failure goes away.
    emit failed();
}

bool ProgramFacts::canSyncJobs() const
{
    return _shell.services.store.user->access.canSyncJobs();
}

} // namespace vardel
