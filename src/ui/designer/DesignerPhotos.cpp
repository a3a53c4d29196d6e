// What commands ask the user about photos
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/PhotoFile.h"
#include "session/DesignCommand.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/Photos.h"
#include "ui/Shell.h"
#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/WorkSign.h"
#include "ui/photos/PhotoCapture.h"
#include "ui/photos/PhotoPicker.h"

#include <QCoroTimer>
#include <QFileInfo>
#include <QPointer>
#include <QScopeGuard>
#include <QStandardPaths>

namespace vardel {

namespace {

using Page = QPointer<DesignerPageModel>;

// A job's photos stay as they are when the job was closed meanwhile.
bool isOpen(const Page &page, const std::weak_ptr<SessionContext> &session)
{
    // The middle test matters: a page without a session and an expired pointer are both null and
    // would count as equal.
    return page && page->session() && page->session() == session.lock();
}

// Now, and again when the job closes before all photos are in
void tell(SessionContext &session, UxDesignerPopupType type, const char *title, const QString &trouble)
{
    // The list keeps the trouble for endImports(), which shows it again before the page goes.
    session.job->photos.imports.errors << trouble;
    session.designer().popup(type, textOf(title), trouble);
}

// Goes on when the user leaves the page meanwhile; whoever leaves the job waits. False: not all are in the
// job.
QCoro::Task<bool> addPhotosFrom(
    std::shared_ptr<SessionContext> session, QStringList files, std::shared_ptr<DesignCommand> command)
{
    const WorkSign sign(session);
    // Store and job id are copied here because the session is let go below, while storing still
    // needs both.
    const Store store = session->store;
    const QUuid job = session->job->entity.id;
    // Imports may overlap. The one that raises the count from 0 to 1 clears the old errors; a
    // second finds 1 and keeps what the first has reported.
    if (auto &imports = session->job->photos.imports; !imports.running++)
        imports.errors.clear();
    // From here on the session has to be locked anew after each wait, and may turn out to be gone.
    const std::weak_ptr<SessionContext> opened = std::exchange(session, nullptr);
    // Runs on every way out, a cancelled command included. endImports() waits until this count is
    // back at 0.
    const auto end = qScopeGuard([&] {
        if (const auto session = opened.lock())
            --session->job->photos.imports.running;
    });
    bool areAllIn = true;
    for (const QString &path : files) {
        const Response<PhotoFile> file = co_await onWorker(&PhotoFile::read, path);
        // A cancel drops the file just read and those after it; photos stored before stay in the
        // job.
        if (command && command->hasBeenCancelled())
            co_return false;
        const auto photo = std::make_shared<PhotoEntity>();
        photo->name = QFileInfo(path).fileName();
        // A failed read is carried over as the result, so storing is skipped and both kinds of
        // failure are reported below.
        Response<> stored = file;
        if (file) {
            const QFuture<Response<>> storing = storeInTurn([photo, file, store, job] {
                return photos::create(store, job, *photo, file->original, file->thumbnail);
            });
            co_await storing;
            stored = storing.result();
        }
        const auto shown = opened.lock();
        if (stored) {
            // The photo is stored, but there is no open job to list it in. The remaining files
            // still follow.
            if (!shown)
                continue;
            const QString name = photo->name;
            shown->job->photos.addPhoto(std::move(*photo));
            // A photo that is cut off is reported but still counts as in, so areAllIn stays true.
            if (file->isCutOff)
                tell(
                    *shown, UxDesignerPopupType::Issue, "Photos_NotWhole", textOf("Photos_CutOff").arg(name));
            continue;
        }
        areAllIn = false;
        logError(
            "Photo.Command",
            "Failed to create new photo " + photo->name + ", Response message " + stored.message);
        if (!shown)
            continue;
        // The file name is put in front only when storing failed; after a failed read the message
        // stands alone.
        const QString reason = file ? photo->name + ": " + stored.message : stored.message;
        tell(*shown, UxDesignerPopupType::Error, "Photos_NotImported", reason);
    }
    co_return areAllIn;
}

QCoro::Task<bool> importPhotos(Page page)
{
    const QStringList kinds{"jpg", "jpeg", "png"};
    const QString none, folder = QStandardPaths::writableLocation(QStandardPaths::PicturesLocation);
    const QStringList files
        = co_await askForFiles(page->shell().dialogs, FileQuestion::OpenFiles, kinds, none, folder);
    if (!page || !page->session() || files.isEmpty())
        co_return false;
    // The running command goes along so that its cancel ends the import; without one there is
    // nothing to ask.
    co_return co_await addPhotosFrom(page->session(), files, page->running());
}

QCoro::Task<bool> capturePhotos(Page page)
{
    logEvent("App.Action", {{"Show", "CapturePhotosDialog"}});
    PhotoCapture model(page->session(), page->shell());
    co_await page->showDialog("CapturePhotosDialog", model);
    // Photos may still be on their way to the store when the dialog closes, so the count is read
    // only after this wait.
    co_await model.whenStored();
    logInfo("Photo.Command", QStringLiteral("Photos added: %1").arg(model.count()));
    co_return model.count() > 0;
}

QCoro::Task<bool> deletePhotos(Page page)
{
    const std::weak_ptr<SessionContext> opened = page->session();
    const Response<> isLoaded = co_await page->session()->job->photos.loadPhotos();
    // Loading and the dialog both take time in which the job can change, hence the same test after
    // each.
    if (!isLoaded || !isOpen(page, opened))
        co_return false;
    PhotoPicker choice(*page->session()->job);
    choice.title = textOf("Photos_Delete");
    choice.confirmText = textOf("Button_Delete");
    co_await page->showDialog("DeletePhotosDialog", choice);
    if (!choice.isConfirmed || !isOpen(page, opened))
        co_return false;
    const JobPhotos::List picked = choice.picked();
    const QString what = picked.size() == 1 ? textOf("Photos_DeleteOneAsk").arg(picked.front()->entity.name)
                                            : textOf("Photos_DeleteAsk").arg(picked.size());
    PromptText question(textOf("Photos_Delete"), what, textOf("Button_Delete"));
    question.canBeCancelled = question.isDangerous = true;
    const PopupResult answer = co_await page->prompt(question);
    if (answer != PopupResult::Primary)
        co_return false;
    bool areGone = true;
    for (const auto &photo : picked) { // also when another page is shown by now
        const auto session = opened.lock();
        // The lock holds the session during one deletion only. Leaving the job between two photos
        // ends the loop with false, though the earlier ones are already deleted.
        if (!session || session->isLeft())
            co_return false;
        const bool isGone = co_await session->job->photos.deletePhoto(photo);
        // One failure does not stop the rest; it only turns the final answer to false.
        areGone = areGone && isGone;
    }
    co_return areGone;
}

} // namespace

QCoro::Task<> DesignerPageModel::endImports()
{
    const Page self(this);
    const auto &imports = _session->job->photos.imports;
    if (!imports.running)
        co_return;
    _toasts.info(textOf("Photos_StillImported"), textOf("Photos_StillImportedHelp"));
    // Looks again every 50 ms. self has to be tested before imports, which refers into the session
    // held by this page.
    while (self && imports.running)
        co_await QCoro::sleepFor(std::chrono::milliseconds(50));
    if (!self || imports.errors.isEmpty())
        co_return;
    // Shows the errors gathered by all imports since the count last rose from 0, one to a line.
    const PromptText text(textOf("Photos_NotAllWhole"), imports.errors.join('\n'), textOf("Button_OK"));
    co_await prompt(text);
}

QCoro::Task<bool> DesignerPageModel::photos(PhotoAction action)
{
    if (action == PhotoAction::Import)
        return importPhotos(this);
    if (action == PhotoAction::Delete)
        return deletePhotos(this);
    return capturePhotos(this);
}

} // namespace vardel
