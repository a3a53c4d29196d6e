/*
 * Holds one editable set of name, notes and page for the selected photos and writes it back to
 * them. A setter only notes the edit and restarts a one-second timer; its timeout, a choice of
 * page or a switch to other photos leads to save(), which writes the edited fields and then calls
 * fill() to show what the photos now hold. fill() also follows session events, yet leaves a name
 * or notes with pending edits alone. A session must be set before photos are shown, since fill()
 * looks up their pages there.
 */
#include "ui/photos/PhotoProperties.h"

#include "core/JsonText.h"
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "ui/kit/Texts.h"

namespace vardel {

PhotoProperties::PhotoProperties(QObject *parent)
    : QObject(parent)
{
    connect(&_page, &PhotoPageChoice::chosen, this, [this](QUuid page) {
        _newPage = page;
        _isPageNew = true;
        save();
    });
    constexpr std::chrono::seconds kPause(1); // of somebody who types
    _pause.setSingleShot(true);
    _pause.setInterval(kPause);
    // While a word is being composed the timer starts over. A blank new name holds back even
    // pending notes, until show() or a choice of page calls save(), which drops the blank name.
    connect(&_pause, &QTimer::timeout, this, [this] {
        if (_isComposing)
            _pause.start();
        else if (!_isNameNew || !_name.trimmed().isEmpty()) // else another one follows
            save();
    });
}

void PhotoProperties::setSession(const std::shared_ptr<SessionContext> &session)
{
    _session = session;
    _page.setSession(session);
    const SessionEvents &events = session->events;
    connect(&events, &SessionEvents::photoOriginalImage, this, [this](const PhotoContext *photo) {
        // Only a single photo has its picture shown, so answers for others are ignored.
        if (count() != 1 || _photos.front().get() != photo)
            return;
        _isMissing = photo->originalImage.isNull();
        emit imageChanged();
    });
    connect(&events, &SessionEvents::photoTakenOver, this, [this](PhotoContext *photo) {
        if (std::ranges::count(_photos, photo->shared_from_this()))
            fill(); // at once: who types next goes on from there
    });
    connect(&events, &SessionEvents::photosLoaded, this, [this] {
        fill();
        if (count() == 1 && _photos.front()->originalImageSize.isEmpty()) // the cloud may have sent it
            _photos.front()->updateOriginalImage();
    });
}

void PhotoProperties::show(const JobPhotos::List &photos)
{
    // Pending edits belong to the photos shown so far, so they are written before _photos is
    // replaced.
    save();
    if (photos == _photos)
        return;
    _photos = photos;
    _isMissing = false;
    fill();
    if (count() == 1 && _photos.front()->originalImage.isNull())
        _photos.front()->updateOriginalImage();
}

// What all photos have in common, else nothing
template <class T> static std::optional<T> common(const JobPhotos::List &photos, T Entity::*field)
{
    // Each is compared with the first: A, A gives A, while A, B gives nothing.
    const auto isSame
        = [&](const auto &photo) { return photo->entity.*field == photos.front()->entity.*field; };
    return photos.empty() || !std::ranges::all_of(photos, isSame)
        ? std::nullopt
        : std::optional(photos.front()->entity.*field);
}

void PhotoProperties::fill()
{
    const auto name = common(_photos, &Entity::name), notes = common(_photos, &Entity::description);
    if (!_isNameNew)
        _name = name.value_or(QString());
    if (!_areNotesNew)
        _notes = notes.value_or(QString());
    _areNamesMixed = !_photos.empty() && !name;
    _areNotesMixed = !_photos.empty() && !notes;
    // A page that is gone counts as none.
    const auto pageOf
        = [this](const auto &photo) { return _session->job->findDrawing(photo->entity.assignedDrawing); };
    // Photos whose pages are gone give null here and so count as being on the same page, the job
    // in general.
    const auto isOnFirstPage = [&](const auto &photo) { return pageOf(photo) == pageOf(_photos.front()); };
    if (std::ranges::all_of(_photos, isOnFirstPage))
        _page.show(_photos.empty() ? QUuid() : _photos.front()->entity.assignedDrawing);
    else
        _page.showText(textOf("PhotoPropertiesMultiplePages"));
    emit changed();
    emit imageChanged();
}

void PhotoProperties::setName(const QString &name)
{
    if (name == _name)
        return;
    _name = name;
    _isNameNew = true;
    _pause.start();
    emit changed();
}

void PhotoProperties::setNotes(const QString &notes)
{
    if (notes == _notes)
        return;
    _notes = notes;
    _areNotesNew = true;
    _pause.start();
    emit changed();
}

void PhotoProperties::save()
{
    if (!_isNameNew && !_areNotesNew && !_isPageNew)
        return;
    // The flags are cleared before anything is stored, so that a save() called meanwhile returns
    // at once and fill() takes the stored values again. A blank name counts as no change.
    const bool isNameNew = std::exchange(_isNameNew, false) && !_name.trimmed().isEmpty();
    const bool areNotesNew = std::exchange(_areNotesNew, false), isPageNew = std::exchange(_isPageNew, false);
    const QString newName = _name, newNotes = _notes; // each photo stored may sort the list anew and fill()
    bool isAny = false;
    // The loop runs over a copy, so that a change of _photos during a save doesn't disturb it.
    for (const auto &photo : JobPhotos::List(_photos)) {
        PhotoEntity &entity = photo->entity;
        const QString name = isNameNew ? newName : entity.name;
        const QString notes = areNotesNew ? newNotes : entity.description;
        const QUuid page = isPageNew ? _newPage : entity.assignedDrawing;
        // With photos named A, B and A selected and A typed, only the second one is written.
        if (name == entity.name && notes == entity.description && page == entity.assignedDrawing)
            continue;
        entity.name = name;
        entity.description = notes;
        entity.assignedDrawing = page;
        // The page's name is stored beside its id and must change with it; without a page it is
        // empty.
        const auto drawing = _session->job->findDrawing(page);
        entity.assignedDrawingName = drawing ? drawing->entity.displayName() : QString();
        photo->save(true, false);
        isAny = true;
    }
    if (isAny)
        _session->job->save();
    fill(); // a name that was emptied comes back
}

QImage PhotoProperties::image() const
{
    if (count() != 1)
        return {};
    const PhotoContext &photo = *_photos.front();
    return photo.originalImage.isNull() ? photo.thumbnail : photo.originalImage; // until that is read
}

SharedMarkUps PhotoProperties::markUps() const
{
    return count() == 1 ? std::make_shared<const std::vector<MarkUp>>(_photos.front()->entity.markUps)
                        : nullptr;
}

QStringList PhotoProperties::facts() const
{
    if (count() != 1)
        return {};
    const PhotoContext &photo = *_photos.front();
    const QSize size = photo.originalImageSize;
    QStringList facts{Texts::exactly(timeOf(photo.entity.createdAt)), photo.entity.createdByName};
    // A size not known yet is left out; a known one goes before time and author.
    if (!size.isEmpty())
        facts.prepend(textOf("Photos_Size").arg(size.width()).arg(size.height()));
    facts.removeAll(QString());
    return facts;
}

} // namespace vardel
