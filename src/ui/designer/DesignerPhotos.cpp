// Photos that come from files
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/PhotoFile.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/Photos.h"
#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/WorkSign.h"

#include <QFileInfo>
#include <QPointer>

namespace vardel {

namespace {

using Page = QPointer<DesignerPageModel>;

// A job's photos stay as they are when the job was closed meanwhile.
bool isOpen(const Page &page, const std::weak_ptr<SessionContext> &session)
{
    return page && page->session() && page->session() == session.lock();
}

// False: not all are in the job.
QCoro::Task<bool> addPhotosFrom(Page page, QStringList files)
{
    const std::weak_ptr<SessionContext> opened = page->session();
    const WorkSign sign(page->session());
    bool areAllIn = true;
    for (const QString &path : files) {
        const Response<PhotoFile> file = co_await onWorker(&PhotoFile::read, path);
        if (!isOpen(page, opened))
            co_return false;
        const auto photo = std::make_shared<PhotoEntity>();
        photo->name = QFileInfo(path).fileName();
        Response<> stored = file;
        if (file) {
            const QFuture<Response<>> storing = storeInTurn(
                [photo, file, store = page->session()->store, job = page->session()->job->entity.id] {
                    return photos::create(store, job, *photo, file->original, file->thumbnail);
                });
            co_await storing;
            if (!isOpen(page, opened))
                co_return false;
            stored = storing.result();
        }
        if (stored) {
            page->session()->job->photos.addPhoto(std::move(*photo));
            continue;
        }
        areAllIn = false;
        logError(
            "Photo.Command",
            "Failed to create new photo " + photo->name + ", Response message " + stored.message);
        page->toasts()->error(textOf("Photos_NotImported"), stored.message);
    }
    co_return areAllIn;
}

QCoro::Task<bool> importPhotos(Page page)
{
    const QStringList kinds{"jpg", "jpeg", "png"};
    const QStringList files = co_await askForFiles(*page, FileQuestion::OpenFiles, kinds);
    if (!page || !page->session() || files.isEmpty())
        co_return false;
    co_return co_await addPhotosFrom(page, files);
}

} // namespace

QCoro::Task<bool> DesignerPageModel::photos(PhotoAction action)
{
    if (action == PhotoAction::Import)
        return importPhotos(this);
    return Designer::photos(action);
}

} // namespace vardel
