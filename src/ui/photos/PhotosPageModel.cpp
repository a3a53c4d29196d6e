/*
 * Connects the photos page to the commands, the photo list and the cloud. onSession() builds the
 * browser for the opened job, hooks up the session's events and queues a first load; later loads
 * follow when a synchronization of this job delivers rows, thumbnails or files. With no command
 * running, rest() starts browsing, which is how the page comes back after another command ends. A
 * change of picks goes through onSelection(), which hands it to the browsing command, the
 * properties and the session. Pending edits are saved when a command starts or ends and before a
 * synchronization begins.
 */
#include "ui/photos/PhotosPageModel.h"

#include "commands/photos/DeletePhotosCommand.h"
#include "commands/photos/MarkUpPhotoCommand.h"
#include "commands/photos/PhotosCommand.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/photos/PhotoSync.h"
#include "ui/photos/PhotosMenus.h"

#include <QPointer>

namespace vardel {

PhotosPageModel::PhotosPageModel(QObject *parent)
    : DesignerPageModel(Photos, photosMenus(), parent)
    , _properties(this)
{
    connect(&shell(), &Shell::cloudChanged, this, &PhotosPageModel::syncChanged);
    // Text typed within the last second may still await its timer, and the app may not get to run
    // again.
    for (auto signal : {&Shell::suspending, &Shell::enteringBackground})
        connect(&shell(), signal, &_properties, &PhotoProperties::save);
}

void PhotosPageModel::onSession(bool)
{
    logEvent("App.Navigate", {{"Photos Designer", {}}});
    JobContext &job = *session()->job;
    _photos = std::make_unique<PhotoBrowser>(job, services().settings.photo);
    _properties.setSession(session());
    connect(_photos.get(), &PhotoBrowser::pickedChanged, this, &PhotosPageModel::onSelection);

    const SessionEvents &events = session()->events;
    connect(&events, &SessionEvents::commandStarted, this, &PhotosPageModel::onCommand);
    connect(&events, &SessionEvents::commandParameterChanged, this, &PhotosPageModel::updateActions);
    connect(&events, &SessionEvents::photosSelected, this, [this](const JobPhotos::List &selected) {
        // onSelection() emits this event too, so a selection equal to the picks comes back here
        // and needs no new pick.
        if (isMarkingUp() && selected != _photos->picked()) // one goes on with it afterwards
            _photos->pick(selected);
    });
    for (auto signal : {&SessionEvents::photoAdded, &SessionEvents::photoRemoved})
        connect(&events, signal, this, &PhotosPageModel::photosChanged);
    connect(&events, &SessionEvents::photosLoaded, this, &PhotosPageModel::photosChanged);
    connect(this, &PhotosPageModel::photosChanged, this, [this] {
        if (const auto command = running())
            command->updateUi(); // it tells how many there are
        updateActions();
    });
    const PhotoSync &sync = *shell().photoSync;
    connect(&sync, &PhotoSync::rowsArrived, this, [this](QUuid id, int conflicts) {
        // PhotoSync serves several jobs, so news of the others is passed over.
        if (id != session()->job->entity.id)
            return;
        if (conflicts)
            toasts()->warning(textOf("Photos_Conflicts"), textOf("Photos_ConflictsHelp").arg(conflicts));
        load(); // also new ones
    });
    connect(&sync, &PhotoSync::thumbnailsArrived, this, [this](QUuid id) {
        if (id == session()->job->entity.id)
            load();
    });
    connect(&sync, &PhotoSync::changed, this, [this](QUuid id) {
        emit syncChanged();
        // The signal comes at the start and at the end; PhotoSync drops the id before the second,
        // so isSyncing() tells them apart.
        if (id == session()->job->entity.id && !isSyncing())
            load(); // some files may have arrived
    });
    emit syncChanged(); // since before this page was opened
    // rest() below browses only if nothing runs, so a command left from before is ended here.
    session()->commands.cancelCommand();
    // Each in an event of its own: this one has finished the whole page.
    for (const auto next : {&PhotosPageModel::photosChanged, &PhotosPageModel::rest, &PhotosPageModel::load})
        QMetaObject::invokeMethod(this, next, Qt::QueuedConnection);
}

void PhotosPageModel::load()
{
    start("photos of a job", [self = QPointer(this)]() -> QCoro::Task<> {
        const Response<> loaded = co_await self->session()->job->photos.loadPhotos();
        if (!self)
            co_return;
        // Both are set before photosChanged goes out, since emptyText() is read then.
        self->_loaded = loaded;
        self->_isLoading = false;
        self->_photos->selectFirst();
        emit self->photosChanged();
    });
}

bool PhotosPageModel::hasPhotos() const
{
    return session() && !session()->job->photos.all().empty();
}

QString PhotosPageModel::emptyText() const
{
    // No text appears while the first load runs, so an empty list isn't announced too early.
    if (hasPhotos() || _isLoading)
        return {};
    return _loaded ? textOf("Photos_None") : textOf("Job_PhotosNotLoaded") + ". " + _loaded.message;
}

QStringList PhotosPageModel::orders()
{
    QStringList names;
    // A name's place in the list equals its enum value, so the values must run from 0 without gaps
    // and LastModifiedDescending must stay the last.
    for (int order = 0; order <= int(SortPhotosBy::LastModifiedDescending); ++order)
        names << textOf(textKey(SortPhotosBy(order)));
    return names;
}

QStringList PhotosPageModel::groupings()
{
    return {textOf(textKey(GroupPhotosBy::Name)), textOf(textKey(GroupPhotosBy::AssignedPage))};
}

bool PhotosPageModel::isMarkingUp() const
{
    const auto command = running();
    const auto *deletion = dynamic_cast<DeletePhotosCommand *>(command.get());
    // A deletion counts as marking up when it has a photoBefore(), and isBrowsing() then excludes
    // it.
    return dynamic_cast<MarkUpPhotoCommand *>(command.get()) || (deletion && deletion->photoBefore());
}

bool PhotosPageModel::isBrowsing() const
{
    const auto command = running();
    return !isMarkingUp()
        && (!command || dynamic_cast<PhotosCommand *>(command.get())
            || dynamic_cast<DeletePhotosCommand *>(command.get()));
}

void PhotosPageModel::onCommand(DesignCommand *command)
{
    _properties.save();
    // rest() looks at running() again when its turn comes, so a command begun meanwhile keeps
    // running.
    if (!command) // unless that was the end of this page
        QMetaObject::invokeMethod(this, &PhotosPageModel::rest, Qt::QueuedConnection);
    else if (auto *removal = dynamic_cast<DeletePhotosCommand *>(command))
        removal->executeCommand(true);
    else if (dynamic_cast<PhotosCommand *>(command)) {
        _photos->update(); // one that was marked up is the latest changed
        onSelection();
    }
    emit photosChanged();
}

void PhotosPageModel::rest()
{
    if (isStaying() && shell().page() == "photos" && !running())
        session()->commands.createCommand(PhotosCommand::kRow.type, true);
}

void PhotosPageModel::onSelection()
{
    const JobPhotos::List selected = _photos->picked();
    if (auto *browsing = dynamic_cast<PhotosCommand *>(running().get())) {
        browsing->selectedPhotos = selected;
        // In single selection an empty pick is replaced by the first photo; the pickedChanged that
        // follows runs this method anew, so the remaining steps are left to that run.
        if (selected.empty() && !services().settings.photo.get<bool>("MultiSelect"))
            return _photos->selectFirst(); // which tells anew
    }
    _properties.show(selected);
    updateActions();
    emit session()->events.photosSelected(selected);
}

void PhotosPageModel::selectAll()
{
    PhotoSettings &settings = services().settings.photo;
    // With 3 of 5 picked the argument is true and all get picked; with 5 of 5, or in an empty
    // list, it is false.
    settings.selectAllPhotos(_photos->pickedCount() < _photos->count());
}

// What others changed of it waits while the user types or draws.
bool PhotosPageModel::isInUse(QUuid photo) const
{
    // A photo that isn't picked can take changes even while the user types.
    return (isMarkingUp() || _properties.isBeingTyped())
        && std::ranges::count(_photos->picked(), photo, [](const auto &picked) { return picked->entity.id; });
}

bool PhotosPageModel::isSyncing() const
{
    return session() && shell().photoSync->isRunning(session()->job->entity.id);
}

bool PhotosPageModel::canSync() const
{
    return !isSyncing() && shell().isCloudConnected() && services().store.user->access.canSyncJobs();
}

void PhotosPageModel::sync()
{
    if (!canSync() || !session())
        return;
    // Edits must be handed over for saving first, because the synchronization waits for saves
    // under way but not for the typing timer.
    _properties.save();
    shell().photoSync->begin(session());
}

} // namespace vardel
