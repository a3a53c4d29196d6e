/*
 * Lets the user choose a folder, make new ones, and save a given drop-in there under a name.
 * Folders are browsed with the base class, and a tap on a drop-in only takes over its name. If
 * that name exists in the folder, save() emits replaceWanted() and stores nothing until it is
 * called again with replaces set. _isBusy keeps a second write from starting while a worker
 * creates or stores. Ids of folders made here gather in _newFolders, from which discard() removes
 * them.
 */
#include "ui/dropins/SaveDropIn.h"

#include "core/TextOf.h"
#include "model/entities/DropinEntity.h"
#include "session/Worker.h"
#include "storage/Dropins.h"
#include "ui/Shell.h"

#include <algorithm>

namespace vardel {

// Members are initialized in the order of their declaration, so name is copied before the entity
// is moved into the shared pointer.
SaveDropIn::SaveDropIn(const Store &store, const AppSettings &settings, Toasts &toasts, DropinEntity dropIn)
    : DropInList(store, settings, toasts, ToSave)
    , name(dropIn.name)
    , dropIn(std::make_shared<const DropinEntity>(std::move(dropIn)))
{
    // The plain name would be the parameter, which has been moved from.
    show(this->dropIn);
    reload();
}

void SaveDropIn::choose(std::shared_ptr<const DropinEntity> dropIn)
{
    // show() is not called: the picture stays that of the drop-in to be saved.
    name = dropIn->name;
    emit changed();
}

bool SaveDropIn::canSave() const
{
    // While rows are being read, findRow() would look through those of the folder left, and could
    // miss a drop-in of the same name.
    return !_path.empty() && _path.back().folder && !name.trimmed().isEmpty() && !_isBusy && !_isReading;
}

bool SaveDropIn::canAddFolder() const
{
    // The local container takes drop-ins, but no folders.
    return !_path.empty() && _path.back().folder
        && _path.back().folder->typeId != EntityType::ContainerLocalDropins;
}

const DropInRow *SaveDropIn::findRow(const QString &name, bool isFolder) const
{
    // The comparison is exact, so "Sink" and "sink" are two names. The pointer returned is valid
    // only until _rows is replaced.
    const auto found = std::ranges::find_if(
        _rows, [&](const DropInRow &row) { return !row.dropIn == isFolder && row.name == name; });
    return found == _rows.end() ? nullptr : &*found;
}

void SaveDropIn::setBusy(bool isBusy)
{
    _isBusy = isBusy;
    emit changed();
}

static Response<DropinFolderEntity> create(
    const Store &store, DropinFolderEntity parent, DropinFolderEntity folder)
{
    const Response<> created = dropinFolders::create(store, parent, folder);
    if (!created)
        return created;
    return folder;
}

void SaveDropIn::addFolder()
{
    if (!canAddFolder() || _isBusy || _isReading)
        return;
    folderName = folderName.trimmed();
    _folderError = folderName.isEmpty() ? textOf("SaveDropIn_NameFolder")
        : findRow(folderName, true)     ? textOf("SaveDropInDlg_DuplicatedFolderNameMessage").arg(folderName)
                                        : QString();
    if (!_folderError.isEmpty()) {
        emit changed();
        return;
    }
    setBusy(true);
    DropinFolderEntity folder;
    folder.name = folderName;
    start(
        "create a folder",
        [self = QPointer(this), store = _store, parent = *_path.back().folder, folder]() -> QCoro::Task<> {
            const auto created = co_await onWorker(&create, store, parent, folder);
            if (!self)
                co_return;
            // Set directly, without setBusy(), as changed() follows below once the new folder is
            // open.
            self->_isBusy = false;
            if (created) {
                self->_newFolders << created->id;
                self->folderName.clear();
                // The row carries the folder entity, without which canSave() and canAddFolder()
                // would refuse the new folder.
                self->openFolder(
                    {created->id,
                     created->name,
                     {},
                     nullptr,
                     std::make_shared<const DropinFolderEntity>(*created)});
            } else {
                self->_folderError = created.message;
            }
            emit self->changed();
            if (created)
                emit self->folderAdded();
        });
}

static Response<QUuid> store(const Store &store, DropinFolderEntity folder, DropinEntity dropIn)
{
    // A null id means a new drop-in, which goes into the folder. One with an id is updated, and
    // the folder is not used.
    const Response<> stored
        = dropIn.id.isNull() ? dropins::create(store, folder, dropIn) : dropins::update(store, dropIn);
    if (!stored)
        return stored;
    return dropIn.id;
}

void SaveDropIn::save(bool replaces)
{
    if (!canSave())
        return;
    name = name.trimmed();
    const DropInRow *existing = findRow(name, false);
    if (existing && !replaces) {
        emit replaceWanted();
        return;
    }
    // The copy also keeps the old id, which makes store() update that drop-in instead of creating
    // a second one.
    DropinEntity saved
        = existing ? *existing->dropIn : *dropIn; // who likes the old one keeps it as a favourite
    saved.name = name;
    saved.description = dropIn->description;
    saved.dropInElement = dropIn->dropInElement;
    _error.clear();
    setBusy(true);
    start(
        "save a drop-in",
        [self = QPointer(this), store = _store, folder = *_path.back().folder, saved]() -> QCoro::Task<> {
            // Qualified, because the captured store hides the function of that name.
            const Response<QUuid> id = co_await onWorker(&vardel::store, store, folder, saved);
            if (!self)
                co_return;
            if (id)
                self->_savedId = *id;
            else
                self->_error = id.message;
            self->setBusy(false);
            if (id)
                emit self->saved();
            else
                self->reload(); // the one to be replaced may have changed
        });
}

static Response<> removeFolders(const Store &store, const QList<QUuid> &folders)
{
    // A folder that cannot be removed does not stop the others; the last failure is the one
    // returned.
    Response<> result;
    for (const QUuid folder : folders)
        if (const Response<> removed = dropinFolders::remove(store, folder); !removed)
            result = removed;
    return result;
}

void SaveDropIn::discard()
{
    if (_newFolders.isEmpty())
        return;
    // The list is emptied at once, so a second call does nothing. The task does not use the
    // dialog, which may be gone by then, and so a failure is told by the shell.
    start(
        "remove new folders", [store = _store, folders = std::exchange(_newFolders, {})]() -> QCoro::Task<> {
            const Response<> removed = co_await onWorker(&removeFolders, store, folders);
            if (!removed)
                emit Shell::instance()->warned(textOf("SaveDropIn_FolderStays"), removed.message);
        });
}

} // namespace vardel
