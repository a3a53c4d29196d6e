/*
 * Fills a list model with folders and drop-ins read from the store on a worker, and paints a
 * picture of the one shown. reload() passes copies of the folder, search text and favourites to
 * readSorted(), and its rows go to install(), which resets the model only if the ids or their
 * order differ. activate() extends _path by a folder and reads again, or passes a drop-in to the
 * choose() of the derived class. show() keeps a drop-in in _shown and has it painted. Results that
 * come too late are dropped: _reads tells this for rows, _shown for pictures.
 */
#include "ui/dropins/DropInList.h"

#include "core/NameOrder.h"
#include "core/TextOf.h"
#include "core/TextSearch.h"
#include "model/elements/DropInElement.h"
#include "model/elements/Lists.h"
#include "model/entities/DropinEntity.h"
#include "render/DrawingDisplay.h"
#include "render/TextMeasure.h"
#include "render/Thumbnail.h"
#include "session/ElementMigration.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Containers.h"
#include "storage/Dropins.h"
#include "storage/UserState.h"
#include "ui/kit/Toasts.h"

#include <algorithm>

namespace vardel {

using Rows = std::vector<DropInRow>;

// readRows() knows by this id that it must query favourites, readSorted() puts its row first, and
// data() marks it as a favourite.
static const QUuid kFavorites("{5d3c5b2e-7f0a-4c0e-9a53-2f1d7c0b8e11}"); // a folder that is not stored

// The settings are kept by reference and must outlive the list; the toasts may go earlier, since a
// QPointer holds them. The edge styles are fetched once, here, and serve all pictures of this
// list.
DropInList::DropInList(const Store &store, const AppSettings &settings, Toasts &toasts, Purpose purpose)
    : _store(store)
    , _styles(store.user->firstOrDefaultEdgeStyleSet())
    , _settings(settings)
    , _toasts(&toasts)
    , _purpose(purpose)
{
}

static void add(Rows &rows, std::vector<DropinFolderEntity> folders)
{
    for (DropinFolderEntity &folder : folders)
        if (!folder.isDeleted()) {
            // The entity is moved away here, so the row takes its id and name from the kept one.
            // The row has no drop-in, which makes it a folder, and its folder pointer says that it
            // can take drop-ins.
            const auto kept = std::make_shared<const DropinFolderEntity>(std::move(folder));
            rows.push_back({kept->id, kept->name, kept->description, nullptr, kept});
        }
}

static void add(Rows &rows, std::vector<DropinEntity> dropIns)
{
    // isReadable() is asked before the element is dereferenced below; what fails a test is left
    // out without a message.
    for (DropinEntity &dropIn : dropIns)
        if (!dropIn.isDeleted() && dropIn.isReadable() && dropIn.typeId == EntityType::Dropin) {
            // This changes the elements in place, so it comes before the entity is shared as const
            // with the painting worker.
            migrateDropInForTextFontSize(*dropIn.dropInElement->elements(), &measureText);
            const auto kept = std::make_shared<const DropinEntity>(std::move(dropIn));
            rows.push_back({kept->id, kept->name, kept->description, kept});
        }
}

// Folders that other companies share with this one lie below theirs.
static Response<std::vector<Entity>> sharedFolders(const Store &store)
{
    return relations::queryEntities(store, EntityType::ContainerSharedDropins);
}

static Response<> addSharedMatches(Rows &rows, const Store &store, const QString &text)
{
    // Each shared folder is queried in turn and filtered here by name; descriptions are not
    // searched. The first query that fails ends the search, and the caller then returns the
    // failure instead of the rows found so far.
    const TextSearch search(text);
    const auto folders = sharedFolders(store);
    if (!folders)
        return folders;
    for (const Entity &folder : *folders) {
        auto dropIns = dropins::query(store, folder.id);
        if (!dropIns)
            return dropIns;
        // Done before add(), so that only matches are migrated and measured.
        std::erase_if(*dropIns, [&](const DropinEntity &dropIn) { return !search.finds(dropIn.name); });
        add(rows, std::move(*dropIns));
    }
    return {};
}

static Response<Rows> readTop(const Store &store, bool isToSave)
{
    Rows rows;
    QList<EntityType> types{EntityType::ContainerDropins, EntityType::ContainerLocalDropins};
    // Neither favourites nor shared folders are offered as a place to save in.
    if (!isToSave) {
        rows.push_back({kFavorites, textOf("DropInPalette_Favorites"), {}});
        types << EntityType::ContainerSharedDropins;
    }
    const QUuid company = store.user->company ? store.user->company->id : QUuid();
    auto folders = dropinFolders::queryRoot(store, company, types);
    if (!folders)
        return folders;
    add(rows, std::move(*folders));
    if (isToSave)
        return rows;
    const auto shared = sharedFolders(store);
    if (!shared)
        return shared;
    // A shared folder can already be among the root folders, so ids are compared: with A and B
    // from the root and B and C shared, only C is added. Such a row has no folder entity, so
    // nothing can be saved in it.
    for (const Entity &entity : *shared)
        if (std::ranges::none_of(rows, [&](const DropInRow &row) { return row.id == entity.id; }))
            rows.push_back({entity.id, entity.name, entity.description});
    return rows;
}

// Of the folder, of the top without one, or what the search finds.
static Response<Rows> readRows(
    const Store &store, QUuid folder, const QString &search, bool isToSave,
    const QList<QUuid> &sharedFavorites)
{
    if (folder.isNull() && search.isEmpty())
        return readTop(store, isToSave);
    Rows rows;
    // A search text wins over the folder: with one, the whole store is searched, wherever the user
    // is. The ids of shared favourites count only when the favourites are listed without a search.
    if (!search.isEmpty() || folder == kFavorites) {
        auto found = search.isEmpty() ? dropins::queryFavorites(store) : dropins::querySearch(store, search);
        if (!found)
            return found;
        if (search.isEmpty())
            for (const QUuid id : sharedFavorites)
                if (auto dropIn = dropins::get(store, id)) // else nobody shares it any more
                    found->push_back(std::move(*dropIn));
        add(rows, std::move(*found));
        if (!search.isEmpty())
            if (const Response<> shared = addSharedMatches(rows, store, search); !shared)
                return shared;
        return rows;
    }
    auto folders = dropinFolders::query(store, folder);
    if (!folders)
        return folders;
    add(rows, std::move(*folders));
    auto dropIns = dropins::query(store, folder);
    if (!dropIns)
        return dropIns;
    add(rows, std::move(*dropIns));
    return rows;
}

// Folders before drop-ins, each as people look for them: "sink 9" before "Sink 10"
static Response<Rows> readSorted(
    const Store &store, QUuid folder, const QString &search, bool isToSave,
    const QList<QUuid> &sharedFavorites)
{
    Response<Rows> rows = readRows(store, folder, search, isToSave, sharedFavorites);
    const auto group = [](const DropInRow &row) { return row.id == kFavorites ? 0 : row.dropIn ? 2 : 1; };
    // Favourites are group 0, folders 1 and drop-ins 2, and names decide only within a group:
    // "Sink 10", the folder "Worktops" and the favourites become favourites, "Worktops", "Sink
    // 10". The sort is stable, so rows whose names compare as equal stay in the order in which
    // they were read.
    std::ranges::stable_sort(rows.value, [&](const DropInRow &a, const DropInRow &b) {
        return group(a) != group(b) ? group(a) < group(b) : compareNames(a.name, b.name) < 0;
    });
    return rows;
}

void DropInList::reload(bool choosesFirst)
{
    const QUuid folder = _path.empty() ? QUuid() : _path.back().id;
    _isReading = true;
    start(
        "list drop-ins",
        [self = QPointer(this), store = _store, folder, search = _searchText, choosesFirst,
         isToSave = _purpose == ToSave, favorites = _sharedFavorites, read = ++_reads]() -> QCoro::Task<> {
            Response<Rows> rows = co_await onWorker(&readSorted, store, folder, search, isToSave, favorites);
            // Only the latest read counts. If read 4 ends after read 5 was started, _reads is 5
            // and the rows of 4 are dropped; _isReading stays true until 5 is back.
            if (!self || self->_reads != read)
                co_return;
            self->_isReading = false;
            if (!rows) {
                self->tellFailure(textOf("DropInPalette_Title"), rows);
                emit self->changed();
                co_return;
            }
            self->install(std::move(*rows));
            // Folders sort before drop-ins, so nothing is chosen in a folder that has subfolders.
            if (choosesFirst && !self->_rows.empty() && self->_rows.front().dropIn)
                self->choose(self->_rows.front().dropIn);
        });
}

void DropInList::install(Rows rows)
{
    // Ids are compared in order: a renamed drop-in that keeps its place only causes dataChanged,
    // while A, B turned into B, A resets the model. A reset makes views drop their state, such as
    // the current row.
    const bool isSame = std::ranges::equal(rows, _rows, {}, &DropInRow::id, &DropInRow::id);
    if (!isSame)
        beginResetModel();
    _rows = std::move(rows);
    for (const DropInRow &row : _rows)
        if (_shown && row.id == _shown->id)
            _shown = row.dropIn; // it may have another name
    if (!isSame) {
        endResetModel();
        _taps.rowsChanged();
    } else if (!_rows.empty()) {
        emit dataChanged(index(0), index(count() - 1));
    }
    emit changed();
}

QString DropInList::folder() const
{
    return _path.empty() || !_searchText.isEmpty() ? QString() : _path.back().name;
}

// Measures the elements as stored, while paintDropIn() works on a copy after
// finalizeDropInCreation().
QString DropInList::size() const
{
    if (!_shown)
        return {};
    const Rect box = boundingBoxOf(*_shown->dropInElement->elements());
    const Units units = _settings.units();
    return units.formatWithUnit(box.width()) + " × " + units.formatWithUnit(box.height());
}

void DropInList::tap(int row, QPointF at)
{
    if (!_taps.isRest(at))
        activate(row);
}

void DropInList::activate(int row)
{
    // A copy, which stays valid whatever choose() or a reload does to _rows. A row out of range
    // throws, as at() checks it.
    const DropInRow chosen = _rows.at(std::size_t(row));
    if (chosen.dropIn)
        choose(chosen.dropIn);
    else if (_path.empty() || _path.back().id != chosen.id) // else it was opened, and is still being read
        openFolder(chosen);
}

void DropInList::openFolder(const DropInRow &folder)
{
    // Comes before reload(), which reads the last folder of the path. When saving, the first
    // drop-in is not chosen, as that would overwrite the name given by the user.
    _path.push_back(folder);
    reload(_purpose == ToUse);
}

void DropInList::goUp()
{
    if (_path.empty())
        return;
    _path.pop_back();
    _taps = {}; // another folder may lie where the one left was tapped
    reload();
}

static QImage paintDropIn(
    std::shared_ptr<const DropinEntity> dropIn, std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark)
{
    // The entity is shared and const, and finalizing changes the element, so it is done on a copy.
    // An empty bounding box gives a null image.
    DropInElement shown = *dropIn->dropInElement;
    shown.finalizeDropInCreation();
    if (shown.boundingBox().isEmpty())
        return {};
    const auto list = std::make_shared<DisplayList>();
    addElement(*list, shown, DrawingStyle::Normal);
    return paintThumbnail(list, shown.boundingBox(), styles, isDark);
}

void DropInList::show(std::shared_ptr<const DropinEntity> dropIn)
{
    _shown = std::move(dropIn);
    // The old picture goes at once, so that it is not seen beside the size of the new drop-in.
    _picture = QImage();
    // Both the row chosen before and the new one change, so the role is announced for all rows.
    if (!_rows.empty())
        emit dataChanged(index(0), index(count() - 1), {IsChosen});
    emit changed();
    if (!_shown)
        return;
    const bool isDark = _settings.general.get<bool>("themeMode");
    start(
        "paint a drop-in",
        [self = QPointer(this), dropIn = _shown, styles = _styles, isDark]() -> QCoro::Task<> {
            const QImage picture = co_await onWorker(&paintDropIn, dropIn, styles, isDark);
            // Another drop-in may have been shown while this one was painted; its picture must not
            // be replaced by the late one.
            if (!self || self->_shown != dropIn)
                co_return;
            self->_picture = picture;
            emit self->changed();
        });
}

void DropInList::tellFailure(const QString &name, const ResponseState &failure)
{
    if (_toasts)
        _toasts->error(name, failure.message);
}

bool DropInList::isShared(const DropinEntity &dropIn) const
{
    return rootIdOfPath(dropIn.path) != _store.user->company->id;
}

int DropInList::firstChosen() const
{
    const auto row = std::ranges::find(_rows, _shown ? _shown->id : QUuid(), &DropInRow::id);
    return row == _rows.end() ? -1 : int(row - _rows.begin());
}

int DropInList::rowCount(const QModelIndex &parent) const
{
    // The list is flat: Qt asks for children with a valid parent, and a row has none.
    return parent.isValid() ? 0 : count();
}

QVariant DropInList::data(const QModelIndex &index, int role) const
{
    const DropInRow &row = _rows.at(std::size_t(index.row()));
    switch (role) {
    case ItemId:
        return row.id.toString();
    case Name:
        return row.name;
    case Note:
        return row.note;
    case IsFolder:
        return !row.dropIn;
    // A folder counts only if it is the favourites row. For a drop-in of another company the ids
    // in _sharedFavorites decide, and its own flag is ignored.
    case IsFavorite:
        return !row.dropIn          ? row.id == kFavorites
            : isShared(*row.dropIn) ? _sharedFavorites.contains(row.id)
                                    : row.dropIn->favorite;
    case IsChosen:
        return _shown && row.id == _shown->id;
    default:
        return {};
    }
}

QHash<int, QByteArray> DropInList::roleNames() const
{
    return {{ItemId, "itemId"},         {Name, "name"},        {Note, "note"}, {IsFolder, "isFolder"},
            {IsFavorite, "isFavorite"}, {IsChosen, "isChosen"}};
}

} // namespace vardel
