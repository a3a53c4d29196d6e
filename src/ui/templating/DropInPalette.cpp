#include "ui/templating/DropInPalette.h"

#include "core/TextOf.h"
#include "model/elements/DropInElement.h"
#include "model/elements/Lists.h"
#include "model/entities/DropinEntity.h"
#include "render/DrawingDisplay.h"
#include "render/Thumbnail.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Containers.h"
#include "storage/Dropins.h"
#include "storage/UserState.h"
#include "ui/kit/Toasts.h"

#include <QPointer>
#include <algorithm>

namespace vardel {

using Rows = std::vector<DropInRow>;

static const QUuid kFavorites("{5d3c5b2e-7f0a-4c0e-9a53-2f1d7c0b8e11}"); // a folder that is not stored

DropInPalette::DropInPalette(std::shared_ptr<SessionContext> session, Toasts &toasts)
    : _session(std::move(session))
    , _toasts(toasts)
{
}

static void add(Rows &rows, std::vector<DropinFolderEntity> folders)
{
    for (const DropinFolderEntity &folder : folders)
        if (!folder.isDeleted())
            rows.push_back({folder.id, folder.name, folder.description});
}

static void add(Rows &rows, std::vector<DropinEntity> dropIns)
{
    for (DropinEntity &dropIn : dropIns)
        if (!dropIn.isDeleted() && dropIn.isReadable() && dropIn.typeId == EntityType::Dropin) {
            const auto kept = std::make_shared<const DropinEntity>(std::move(dropIn));
            rows.push_back({kept->id, kept->name, kept->description, kept});
        }
}

// Folders that other companies share with this one lie below theirs.
static Response<std::vector<Entity>> sharedFolders(const Store &store)
{
    return relations::queryEntities(store, EntityType::ContainerSharedDropins);
}

static Response<> addSharedMatches(Rows &rows, const Store &store, const QString &search)
{
    const auto folders = sharedFolders(store);
    if (!folders)
        return folders;
    for (const Entity &folder : *folders) {
        auto dropIns = dropins::query(store, folder.id);
        if (!dropIns)
            return dropIns;
        std::erase_if(*dropIns, [&](const DropinEntity &dropIn) {
            return !dropIn.name.contains(search, Qt::CaseInsensitive);
        });
        add(rows, std::move(*dropIns));
    }
    return {};
}

// Of the folder, of the top without one, or what the search finds.
static Response<Rows> readRows(const Store &store, QUuid folder, const QString &search)
{
    Rows rows;
    if (!search.isEmpty() || folder == kFavorites) {
        auto found = search.isEmpty() ? dropins::queryFavorites(store) : dropins::querySearch(store, search);
        if (!found)
            return found;
        add(rows, std::move(*found));
        if (!search.isEmpty())
            if (const Response<> shared = addSharedMatches(rows, store, search); !shared)
                return shared;
        return rows;
    }
    if (folder.isNull())
        rows.push_back({kFavorites, textOf("DropInPalette_Favorites"), {}});
    const QUuid company = store.user->company ? store.user->company->id : QUuid();
    auto folders = folder.isNull() ? dropinFolders::queryRoot(
                       store, company,
                       {EntityType::ContainerDropins, EntityType::ContainerLocalDropins,
                        EntityType::ContainerSharedDropins})
                                   : dropinFolders::query(store, folder);
    if (!folders)
        return folders;
    add(rows, std::move(*folders));
    if (folder.isNull()) {
        const auto shared = sharedFolders(store);
        if (!shared)
            return shared;
        for (const Entity &entity : *shared)
            if (std::ranges::none_of(rows, [&](const DropInRow &row) { return row.id == entity.id; }))
                rows.push_back({entity.id, entity.name, entity.description});
        return rows;
    }
    auto dropIns = dropins::query(store, folder);
    if (!dropIns)
        return dropIns;
    add(rows, std::move(*dropIns));
    return rows;
}

void DropInPalette::open()
{
    _accepted = QUuid();
    reload();
}

void DropInPalette::reload(bool choosesFirst)
{
    const QUuid folder = _path.empty() ? QUuid() : _path.back().id;
    start(
        "list drop-ins",
        [self = QPointer(this), store = _session->store, folder, search = _searchText, choosesFirst,
         read = ++_reads]() -> QCoro::Task<> {
            Response<Rows> rows = co_await onWorker(&readRows, store, folder, search);
            if (!self || self->_reads != read)
                co_return;
            if (!rows) {
                self->tellFailure(textOf("DropInPalette_Title"), rows);
                co_return;
            }
            self->install(std::move(*rows));
            if (choosesFirst && !self->_rows.empty() && self->_rows.front().dropIn)
                self->choose(self->_rows.front().dropIn);
        });
}

void DropInPalette::install(Rows rows)
{
    const bool isSame = std::ranges::equal(rows, _rows, {}, &DropInRow::id, &DropInRow::id);
    if (!isSame)
        beginResetModel();
    _rows = std::move(rows);
    for (const DropInRow &row : _rows)
        if (_chosen && row.id == _chosen->id)
            _chosen = row.dropIn; // it may have another name
    if (!isSame)
        endResetModel();
    else if (!_rows.empty())
        emit dataChanged(index(0), index(count() - 1));
    emit changed();
}

QString DropInPalette::folder() const
{
    return _path.empty() || !_searchText.isEmpty() ? QString() : _path.back().name;
}

QString DropInPalette::chosenName() const
{
    return _chosen ? _chosen->name : QString();
}

QString DropInPalette::chosenSize() const
{
    if (!_chosen)
        return {};
    const Rect box = boundingBoxOf(*_chosen->dropInElement->elements());
    const Units units = _session->units();
    return units.formatWithUnit(box.width()) + " × " + units.formatWithUnit(box.height());
}

void DropInPalette::activate(int row)
{
    const DropInRow chosen = _rows.at(std::size_t(row));
    if (chosen.dropIn)
        return choose(chosen.dropIn);
    _path.push_back(chosen);
    reload(true);
}

void DropInPalette::goUp()
{
    if (_path.empty())
        return;
    _path.pop_back();
    reload();
}

void DropInPalette::search(const QString &text)
{
    if (text.trimmed() == _searchText)
        return;
    _searchText = text.trimmed();
    reload();
}

void DropInPalette::choose(std::shared_ptr<const DropinEntity> dropIn)
{
    _chosen = std::move(dropIn);
    _picture = QImage();
    if (!_rows.empty())
        emit dataChanged(index(0), index(count() - 1), {IsChosen});
    emit changed();
    if (_chosen)
        paint();
}

static QImage paintDropIn(
    std::shared_ptr<const DropinEntity> dropIn, std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark)
{
    DropInElement shown = *dropIn->dropInElement;
    shown.finalizeDropInCreation();
    if (shown.boundingBox().isEmpty())
        return {};
    const auto list = std::make_shared<DisplayList>();
    addElement(*list, shown, DrawingStyle::Normal);
    return paintThumbnail(list, shown.boundingBox(), styles, isDark);
}

void DropInPalette::paint()
{
    const bool isDark = _session->settings.general.get<bool>("themeMode");
    start(
        "paint a drop-in",
        [self = QPointer(this), dropIn = _chosen, styles = _session->job->edgeStyleSet,
         isDark]() -> QCoro::Task<> {
            const QImage picture = co_await onWorker(&paintDropIn, dropIn, styles, isDark);
            if (!self || self->_chosen != dropIn)
                co_return;
            self->_picture = picture;
            emit self->changed();
        });
}

void DropInPalette::star(int row)
{
    if (const auto &dropIn = _rows.at(std::size_t(row)).dropIn) {
        DropinEntity changed = *dropIn;
        changed.favorite = !changed.favorite;
        store(changed);
    }
}

void DropInPalette::rename(int row, const QString &name)
{
    if (const auto &dropIn = _rows.at(std::size_t(row)).dropIn; dropIn && !name.isEmpty()) {
        DropinEntity changed = *dropIn;
        changed.name = name;
        store(changed);
    }
}

static Response<> update(const Store &store, DropinEntity dropIn)
{
    return dropins::update(store, dropIn);
}

void DropInPalette::store(const DropinEntity &changed)
{
    start("store a drop-in", [self = QPointer(this), store = _session->store, changed]() -> QCoro::Task<> {
        const Response<> stored = co_await onWorker(&update, store, changed);
        if (!self)
            co_return;
        if (!stored)
            self->tellFailure(changed.name, stored);
        self->reload(); // shows what is stored
    });
}

void DropInPalette::remove(int row)
{
    const DropInRow removed = _rows.at(std::size_t(row));
    start("delete a drop-in", [self = QPointer(this), store = _session->store, removed]() -> QCoro::Task<> {
        const Response<> deleted = co_await onWorker(&dropins::remove, store, removed.id);
        if (!self)
            co_return;
        if (!deleted)
            self->tellFailure(removed.name, deleted);
        else if (self->_chosen && self->_chosen->id == removed.id)
            self->choose(nullptr);
        self->reload();
    });
}

void DropInPalette::tellFailure(const QString &name, const ResponseState &failure)
{
    _toasts.error(name, failure.message);
}

void DropInPalette::accept()
{
    _accepted = _chosen ? _chosen->id : QUuid();
}

int DropInPalette::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : count();
}

QVariant DropInPalette::data(const QModelIndex &index, int role) const
{
    const DropInRow &row = _rows.at(std::size_t(index.row()));
    switch (role) {
    case Name:
        return row.name;
    case Note:
        return row.note;
    case IsFolder:
        return !row.dropIn;
    case IsFavorite:
        return row.dropIn ? row.dropIn->favorite : row.id == kFavorites;
    case IsChosen:
        return _chosen && row.id == _chosen->id;
    default:
        return {};
    }
}

QHash<int, QByteArray> DropInPalette::roleNames() const
{
    return {
        {Name, "name"},
        {Note, "note"},
        {IsFolder, "isFolder"},
        {IsFavorite, "isFavorite"},
        {IsChosen, "isChosen"}};
}

} // namespace vardel
