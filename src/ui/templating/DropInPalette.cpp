/*
 * Keeps the list of stored drop-ins in step with what the user searches, stars, renames, deletes
 * and picks. Changes to the store run on a worker, which reads the entity anew by its id, and the
 * list is reloaded afterwards whether or not the change succeeded. Stars of shared drop-ins go to
 * the user settings instead, without a worker. A choice is only shown at first; accept() turns it
 * into the result, which open() clears again.
 */
#include "ui/templating/DropInPalette.h"

#include "model/entities/DropinEntity.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/UserSettings.h"
#include "storage/Dropins.h"
#include "storage/Entities.h"
#include "storage/UserState.h"

namespace vardel {

// The base is initialised before the members, so session can still be read here and is moved from
// only afterwards.
DropInPalette::DropInPalette(std::shared_ptr<SessionContext> session, Toasts &toasts)
    : DropInList(session->store, session->settings, toasts, ToUse)
    , _session(std::move(session))
{
}

void DropInPalette::open()
{
    // Forgets the result of the last time, but not _shown: accept() without a new choice takes the
    // earlier one again.
    _accepted = QUuid();
    _styles = _session->job->edgeStyleSet;
    _sharedFavorites = _session->userSettings.sharedFavorites(_store.user->company->id);
    reload();
}

QString DropInPalette::chosenName() const
{
    return _shown ? _shown->name : QString();
}

void DropInPalette::search(const QString &text)
{
    // Outer spaces don't count: after "door", the text "door " causes no reload.
    if (text.trimmed() == _searchText)
        return;
    _searchText = text.trimmed();
    reload();
}

void DropInPalette::choose(std::shared_ptr<const DropinEntity> dropIn)
{
    show(std::move(dropIn));
}

// As it is stored by then: the second of two quick taps takes the first one back.
static Response<> toggleFavorite(const Store &store, QUuid id)
{
    Database::Transaction transaction(store.db);
    Response<DropinEntity> dropIn = dropins::get(store, id);
    if (!dropIn)
        return dropIn;
    dropIn->favorite = !dropIn->favorite;
    const Response<> stored = dropins::update(store, *dropIn);
    // If the update failed, the commit is not tried and the error of the update is returned. A
    // failed commit gives notWritten() instead.
    return !stored || transaction.commit() ? stored : entities::notWritten();
}

void DropInPalette::star(int row, QPointF at)
{
    const auto &dropIn = _rows.at(std::size_t(row)).dropIn;
    if (!dropIn || _taps.isRest(at))
        return;
    if (isShared(*dropIn)) { // its owner's next version would take a star in the row away
        // removeOne() tells whether the id was there, which makes this a toggle: with a and b
        // starred, a tap on b leaves a, and the next one appends b again.
        if (!_sharedFavorites.removeOne(dropIn->id))
            _sharedFavorites << dropIn->id;
        _session->userSettings.setSharedFavorites(_store.user->company->id, _sharedFavorites);
        return reload();
    }
    // dropIn refers into _rows, but the lambda holds its own copy, so the rows may be replaced
    // while the worker is busy.
    start("star a drop-in", [self = QPointer(this), store = _store, dropIn]() -> QCoro::Task<> {
        const Response<> stored = co_await onWorker(&toggleFavorite, store, dropIn->id);
        if (!self)
            co_return;
        if (!stored)
            self->tellFailure(dropIn->name, stored);
        self->reload(); // shows what is stored
    });
}

// Sets the name on the entity as stored now, not on the one in the list, so other fields keep
// their stored values.
static Response<> renameStored(const Store &store, QUuid id, QString name)
{
    Response<DropinEntity> dropIn = dropins::get(store, id);
    if (!dropIn)
        return dropIn;
    dropIn->name = name;
    return dropins::update(store, *dropIn);
}

void DropInPalette::rename(const QString &id, const QString &name)
{
    start(
        "rename a drop-in", [self = QPointer(this), store = _store, id = QUuid(id), name]() -> QCoro::Task<> {
            const Response<> stored = co_await onWorker(&renameStored, store, id, name);
            if (!self)
                co_return;
            if (!stored)
                self->tellFailure(name, stored);
            self->reload();
        });
}

void DropInPalette::remove(const QString &id, const QString &name)
{
    start(
        "delete a drop-in", [self = QPointer(this), store = _store, id = QUuid(id), name]() -> QCoro::Task<> {
            const Response<> deleted = co_await onWorker(&dropins::remove, store, id);
            if (!self)
                co_return;
            // The choice is dropped only if it is the deleted drop-in; otherwise chosenName()
            // would go on naming one that is gone. After a failure it stays.
            if (!deleted)
                self->tellFailure(name, deleted);
            else if (self->_shown && self->_shown->id == id)
                self->show(nullptr);
            self->reload();
        });
}

void DropInPalette::accept()
{
    // Copies the id, so a later choice does not change the result until this is called again. With
    // nothing chosen the result is null.
    _accepted = _shown ? _shown->id : QUuid();
}

} // namespace vardel
