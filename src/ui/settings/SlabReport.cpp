/*
 * Asks the user for a CSV file and lets a worker write the slab layout report into it. save only
 * asks; write does the work once a path is known and tells QML through changed when it starts and
 * ends.
 */
#include "ui/settings/SlabReport.h"

#include "exchange/SlabLayoutReport.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/designer/FileQuestion.h"

#include <QPointer>

namespace vardel {

static Store &store()
{
    return Shell::instance()->services.store;
}

bool SlabReport::hasCompany() const
{
    return store().user->company != nullptr;
}

void SlabReport::save()
{
    start("slab report", [this]() -> QCoro::Task<> {
        const QPointer self(this);
        const QStringList suffixes{"csv"};
        const QString name = slabLayoutReportName(store()), none;
        Dialogs &dialogs = Shell::instance()->dialogs;
        const QStringList files
            = co_await askForFiles(dialogs, FileQuestion::SaveFile, suffixes, name, none, this);
        // This object may be gone once the dialog closes. Without a chosen file nothing is started
        // and no error is set.
        if (self && !files.isEmpty())
            write(files.front());
    });
}

static Response<> writeReport(const Store &store, const QString &path)
{
    return writeSlabLayoutReport(store, path);
}

void SlabReport::write(const QString &path)
{
    // The flag is set before the task starts, so a second request during a run is dropped.
    if (_isRunning)
        return;
    _isRunning = true;
    _error.clear();
    emit changed();
    // The task holds its own store and path and needs this object only to report the result.
    start("slab report", [self = QPointer(this), store = store(), path]() -> QCoro::Task<> {
        const Response<> written = co_await onWorker(&writeReport, store, path);
        if (!self)
            co_return;
        self->_isRunning = false;
        if (!written)
            self->_error = written.message;
        emit self->changed();
    });
}

} // namespace vardel
