#include "ui/settings/SlabReport.h"

#include "exchange/SlabLayoutReport.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/UserState.h"
#include "ui/Shell.h"

#include <QPointer>

namespace vardel {

static Store &store()
{
    return Shell::create(nullptr, nullptr)->services.store;
}

bool SlabReport::hasCompany() const
{
    return store().user->company != nullptr;
}

FileQuestion *SlabReport::askForFile()
{
    auto *question = new FileQuestion(FileQuestion::SaveFile, {"csv"}, slabLayoutReportName(store()), this);
    connect(question, &FileQuestion::answered, this, [this, question] {
        if (!question->files.isEmpty())
            write(question->files.front());
    });
    return question;
}

static Response<> writeReport(const Store &store, const QString &path)
{
    return writeSlabLayoutReport(store, path);
}

void SlabReport::write(const QString &path)
{
    if (_isRunning)
        return;
    _isRunning = true;
    _error.clear();
    emit changed();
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
