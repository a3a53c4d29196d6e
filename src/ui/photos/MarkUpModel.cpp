#include "ui/photos/MarkUpModel.h"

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
    : PictureList(parent)
{
    static_assert(int(Stencil) == int(PhotoMarkUpMode::Stencil));
    for (const SettingRow &row : MarkUpPhotoCommand::settingRows())
        _settings.insert(row.key, row.byDefault); // so that QML can bind to them
    connect(
        &_settings, &QQmlPropertyMap::valueChanged, this, [this](const QString &key, const QVariant &value) {
            const auto settings = command();
            if (!settings)
                return;
            // As it was: numbers of QML may be fractions, and colours are kept as texts.
            const QVariant before = settings->getSetting<QVariant>(key);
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
    if (page == _page)
        return;
    if (_page)
        _page->disconnect(this);
    _page = page;
    if (_page)
        connect(_page, &DesignerPageModel::sessionChanged, this, &MarkUpModel::followSession);
    followSession();
    emit pageChanged();
}

void MarkUpModel::followSession()
{
    reload();
    if (!_page || !_page->session())
        return;
    const SessionEvents *events = &_page->session()->events;
    connect(events, &SessionEvents::photosLoaded, this, &MarkUpModel::reload);
    for (auto signal : {&SessionEvents::photoAdded, &SessionEvents::photoRemoved})
        connect(events, signal, this, &MarkUpModel::reload);
    for (auto signal : {&SessionEvents::photoUpdated, &SessionEvents::photoThumbnail})
        connect(events, signal, this, [this](const PhotoContext *photo) {
            updateRow(_photos, photo);
            if (photo == this->photo().get())
                emit photoChanged();
        });
    connect(events, &SessionEvents::commandStarted, this, &MarkUpModel::showCommand);
    connect(
        events, &SessionEvents::commandParameterChanged, this,
        [this](DesignCommand *, const QString &key) { showSetting(key); });
    showCommand();
}

std::shared_ptr<MarkUpPhotoCommand> MarkUpModel::command() const
{
    return _page ? std::dynamic_pointer_cast<MarkUpPhotoCommand>(_page->running()) : nullptr;
}

std::shared_ptr<PhotoContext> MarkUpModel::photo() const
{
    const auto running = command();
    return running ? running->photoContext() : nullptr;
}

void MarkUpModel::reload()
{
    beginResetModel();
    _photos = _page && _page->session() ? _page->session()->job->photos.all() : JobPhotos::List();
    _asked.clear();
    endResetModel();
    // The one shown may have gone.
    if (const auto running = command(); running && !std::ranges::count(_photos, running->photoContext()))
        select(_photos.empty() ? nullptr : _photos.front());
    emit photoChanged();
}

void MarkUpModel::showCommand()
{
    if (const auto running = command())
        for (const SettingRow &row : MarkUpPhotoCommand::settingRows())
            showSetting(row.key);
    emit photoChanged();
    if (!_photos.empty())
        emit dataChanged(index(0), index(rowCount() - 1), {Chosen});
}

void MarkUpModel::showSetting(const QString &key)
{
    if (const auto running = command())
        _settings.insert(key, running->getSetting<QVariant>(key));
}

void MarkUpModel::choose(int row)
{
    if (!isRunning() || photo() == _photos.at(row))
        return;
    select(_photos[row]);
    showCommand();
}

void MarkUpModel::select(const std::shared_ptr<PhotoContext> &photo)
{
    command()->selectPhoto(photo);
    if (photo)
        emit _page->session()->events.photosSelected({photo}); // the page goes on with it afterwards
}

QVariantMap MarkUpModel::facts() const
{
    const auto shown = photo();
    const PhotoEntity entity = shown ? shown->entity : PhotoEntity();
    const auto page = shown ? shown->job.findDrawing(entity.assignedDrawing) : nullptr;
    return {
        {"name", entity.name},
        {"page", page ? page->entity.displayName() : textOf("AssignToDrawing_General")},
        {"pagePicture", page ? page->thumbnail : QImage()},
        {"time", entity.updatedAt ? Texts::exactly(timeOf(entity.updatedAt)) : QString()},
        {"author", entity.createdByName},
        {"notes", entity.description}};
}

QVariant MarkUpModel::data(const QModelIndex &index, int role) const
{
    const auto &photo = _photos.at(std::size_t(index.row()));
    switch (role) {
    case ItemId:
        return photo->entity.id.toString(QUuid::WithoutBraces);
    case Name:
        return photo->entity.name;
    case Thumbnail:
        if (photo->thumbnail.isNull() && !_asked.contains(photo.get())) {
            _asked << photo.get();
            photo->updateThumbnail();
        }
        return photo->thumbnail;
    case Chosen:
        return photo == this->photo();
    case Marks:
        return QStringList();
    default:
        return {};
    }
}

} // namespace vardel
