/*
 * Connects QML to the mark-up command that is running on a page. Data goes two ways: what QML
 * writes into the settings map is passed to the command, while events of the session bring the
 * command's photo and settings back into the picker and the map. A page has to be set first and
 * its session must be there before anything is listed; until then there is no picker. With no
 * mark-up command running, writes to the settings change nothing in a command.
 */
#include "ui/photos/MarkUpModel.h"

#include "commands/photos/DeletePhotosCommand.h"
#include "commands/photos/MarkUpPhotoCommand.h"
#include "core/JsonText.h"
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "ui/kit/Texts.h"

namespace vardel {

MarkUpModel::MarkUpModel(QObject *parent)
    : QObject(parent)
{
    // Tool goes by the same numbers as the mode of the command, so a value inserted before Stencil
    // in just one of the enums stops the build here.
    static_assert(int(Stencil) == int(PhotoMarkUpMode::Stencil));
    for (const SettingRow &row : MarkUpPhotoCommand::settingRows())
        _settings.insert(row.key, row.byDefault); // so that QML can bind to them
    // QQmlPropertyMap emits valueChanged for writes from QML but not for insert(). So the values
    // that showSetting() puts in don't come back here and get stored again.
    connect(
        &_settings, &QQmlPropertyMap::valueChanged, this, [this](const QString &key, const QVariant &value) {
            const auto settings = command();
            if (!settings)
                return;
            // As it was: numbers of QML may be fractions, and colours are kept as texts.
            const QVariant before = settings->getSetting<QVariant>(key);
            // The type of the stored value decides, not that of the new one. A half-transparent
            // red from QML, for instance, is stored as the text "#80ff0000", with alpha first.
            if (before.typeId() == QMetaType::Bool)
                settings->setSetting(key, value.toBool());
            else if (before.typeId() == QMetaType::QString)
                settings->setSetting(
                    key,
                    value.typeId() == QMetaType::QColor ? value.value<QColor>().name(QColor::HexArgb)
                                                        : value.toString());
            else
                settings->setSetting(key, value.toInt());
        });
}

void MarkUpModel::setPage(DesignerPageModel *page)
{
    _page = page;
    connect(_page, &DesignerPageModel::sessionChanged, this, &MarkUpModel::followSession);
    // The page may have its session already, and then sessionChanged would come too late to start
    // the listing. The page must not be null, since followSession() reads it directly.
    followSession();
    emit pageChanged();
}

// A page has one session for as long as it lives.
void MarkUpModel::followSession()
{
    if (!_page->session())
        return;
    const JobContext &job = *_page->session()->job;
    // The picker has to exist before listPhotos(), which fills it without a check.
    _photos = std::make_unique<PhotoPicker>(job);
    const SessionEvents *events = &job.session.events;
    connect(events, &SessionEvents::photosLoaded, this, &MarkUpModel::listPhotos);
    for (auto signal : {&SessionEvents::photoAdded, &SessionEvents::photoRemoved})
        connect(events, signal, this, &MarkUpModel::listPhotos);
    connect(events, &SessionEvents::commandStarted, this, &MarkUpModel::showCommand);
    connect(events, &SessionEvents::drawingThumbnail, this, &MarkUpModel::photoChanged);
    connect(
        events, &SessionEvents::commandParameterChanged, this,
        [this](DesignCommand *, const QString &key) { showSetting(key); });
    // Photos that were loaded before these connections were made raise no event here, so they are
    // listed now.
    listPhotos();
    emit photosChanged();
}

// Null without a page or while another kind of command runs. Callers take that as "nothing is
// marked up".
std::shared_ptr<MarkUpPhotoCommand> MarkUpModel::command() const
{
    return _page ? std::dynamic_pointer_cast<MarkUpPhotoCommand>(_page->running()) : nullptr;
}

std::shared_ptr<PhotoContext> MarkUpModel::photo() const
{
    if (const auto running = command())
        return running->photoContext();
    // What is shown stays behind the dialog.
    const auto deletion = std::dynamic_pointer_cast<DeletePhotosCommand>(_page ? _page->running() : nullptr);
    return deletion ? deletion->photoBefore() : nullptr;
}

// The picker gets the new list before showCommand() picks in it. If photos A and B are there and
// the one shown, A, is removed, the command goes on with B; when none is left it gets null.
void MarkUpModel::listPhotos()
{
    const JobPhotos::List &all = _page->session()->job->photos.all();
    _photos->setPhotos(all);
    if (command() && !std::ranges::count(all, photo())) // the one shown has gone
        select(all.empty() ? nullptr : all.front());
    showCommand();
}

void MarkUpModel::choose(int row)
{
    const JobPhotos::List &all = _page->session()->job->photos.all();
    if (!command() || photo() == all.at(row))
        return;
    select(all[row]);
    showCommand();
}

// Needs a running mark-up command, which both callers check. A null photo reaches the command but
// isn't announced as a selection.
void MarkUpModel::select(const std::shared_ptr<PhotoContext> &photo)
{
    command()->selectPhoto(photo);
    if (photo)
        emit _page->session()->events.photosSelected({photo}); // the page goes on with it afterwards
}

// photoChanged is emitted even when no mark-up command runs, so that QML reads isRunning, photo
// and facts again after another command has started.
void MarkUpModel::showCommand()
{
    if (const auto running = command()) {
        for (const SettingRow &row : MarkUpPhotoCommand::settingRows())
            showSetting(row.key);
        _photos->pick({running->photoContext()});
    }
    emit photoChanged();
}

void MarkUpModel::showSetting(const QString &key)
{
    if (const auto running = command())
        _settings.insert(key, running->getSetting<QVariant>(key));
}

// Without a photo the facts come from an empty entity, so each key is still there for QML to bind
// to. A photo without a page shows the general text as its page, and an update time of 0 gives an
// empty text.
QVariantMap MarkUpModel::facts() const
{
    const auto shown = photo();
    const PhotoEntity entity = shown ? shown->entity : PhotoEntity();
    const auto page = shown ? shown->job.findDrawing(entity.assignedDrawing) : nullptr;
    return {
        {"name", entity.name},
        {"page", page ? page->entity.displayName() : textOf("AssignToDrawing_General")},
        {"hasPagePicture", page && !page->thumbnail.isNull()},
        {"pagePicture", page ? page->thumbnail : QImage()},
        {"time", entity.updatedAt ? Texts::exactly(timeOf(entity.updatedAt)) : QString()},
        {"author", entity.createdByName},
        {"notes", entity.description}};
}

} // namespace vardel
