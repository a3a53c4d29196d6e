/*
 * Copies rows, with the images of photos among them, below another parent, and deletes the sources
 * if asked to. copyToJob() checks the rights and the rows, then copy() gives out all new ids,
 * writes the image files and stores the rows in one transaction. The files come first and are kept
 * only after the commit, so that no stored row lacks its file. hasItsImages() tells beforehand
 * whether the files of a photo are there.
 */
#include "storage/Copies.h"

#include "model/entities/AssetEntity.h"
#include "storage/Entities.h"

#include <QHash>
#include <QRegularExpression>

namespace vardel::entities {

namespace {

using NewIds = QHash<QUuid, QUuid>; // by the old ones

// Exchanges ids in the text itself: everything else stays as it is, understood or not.
QByteArray withNewIds(const QByteArray &attributes, const NewIds &ids)
{
    static const QRegularExpression id(
        "[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}", QRegularExpression::CaseInsensitiveOption);
    QString text = QString::fromUtf8(attributes);
    // The matches refer to the text as it was at the start. Their positions stay right because an
    // id without braces always has 36 characters, the old as well as the new.
    for (auto match = id.globalMatch(text); match.hasNext();) {
        const QRegularExpressionMatch found = match.next();
        // Only ids of rows that are copied along are exchanged. References to anything else still
        // point to the same row.
        if (const auto fresh = ids.find(QUuid(found.captured())); fresh != ids.end())
            text.replace(
                found.capturedStart(), found.capturedLength(), fresh->toString(QUuid::WithoutBraces));
    }
    return text.toUtf8();
}

Response<std::vector<AssetEntity>> imagesOf(const Store &store, const Entity &photo)
{
    return list<AssetEntity>(
        store,
        {.parentId = photo.id,
         .types = {EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail},
         .statuses = {EntityStatus::Active}});
}

} // namespace

// Parents must come before their children in the rows, and no row may come twice. The change is
// applied to the given rows, not to the images added here.
Response<std::vector<Entity>> copy(
    const Store &store, const Entity &parent, std::vector<Entity> rows, bool removeSources,
    const CopyChange &change)
{
    // Images are appended behind the given rows, and this number keeps the two apart: two photos
    // with two images each give a count of 2 and 6 rows in the end.
    const size_t count = rows.size();
    for (size_t i = 0; i < count; ++i) {
        if (rows[i].typeId != EntityType::Photo)
            continue;
        const auto images = imagesOf(store, rows[i]);
        if (!images)
            return images;
        for (const AssetEntity &image : *images)
            rows.push_back(image.row());
    }
    NewIds ids;
    QHash<QUuid, size_t> places;
    // All new ids exist before any attributes are rewritten, since a row may refer to one that
    // comes later. The number of ids so far is the row's index, which holds only without
    // duplicates.
    for (const Entity &row : rows) {
        places[row.id] = size_t(ids.size());
        ids[row.id] = QUuid::createUuid();
    }

    std::vector<Entity> copies = rows;
    // Looks for the parent by its old id. If it is copied too, its copy is the parent, otherwise
    // the target is.
    const auto parentOf = [&](const Entity &row) -> const Entity & {
        const auto place = places.find(parentIdOfPath(row.path));
        return place == places.end() ? parent : copies[*place];
    };
    NewAssetFiles files(store.files);
    for (size_t i = 0; i < rows.size(); ++i) { // parents come before their children
        copies[i].id = ids[rows[i].id];
        copies[i].path = formatChildPath(parentOf(rows[i]));
        copies[i].setAttributes(withNewIds(rows[i].attributes(), ids));
        if (i < count) {
            // Runs once id, path and attributes are new, so the change sees the copy as it will be
            // stored.
            if (const Response<> changed = change ? change(copies[i]) : Response<>(); !changed)
                return changed;
            continue;
        }
        AssetEntity from, to;
        from.assign(rows[i]);
        to.assign(copies[i]);
        const auto content = store.files.read(from);
        if (!content)
            return {
                RequestResult::Invalid,
                "Not all of its photos are on this computer. Tap Sync on its Photos page first."};
        if (!files.save(to, *content))
            return notWritten();
    }

    Database::Transaction transaction(store.db);
    for (size_t i = 0; i < rows.size(); ++i)
        if (const Response<> stored = import(store, &parentOf(rows[i]), copies[i]); !stored)
            return stored;
    // Only the given rows are named, as setPathStatus() takes what they hold along. Being in the
    // same transaction, a move never ends with the copies stored and the sources half deleted.
    for (size_t i = 0; removeSources && i < count; ++i)
        if (const Response<> removed = setPathStatus(store, rows[i].id, EntityStatus::Deleted); !removed)
            return removed;
    if (!transaction.commit())
        return notWritten();
    files.keep();
    // Cuts off the images: the caller gets one copy for each given row, in the same order.
    copies.resize(count);
    return copies;
}

Response<QList<QUuid>> copyToJob(
    const Store &store, EntityType type, QUuid sourceJobId, QUuid targetJobId, const QList<QUuid> &ids,
    bool removeFromSource, const CopyChange &change)
{
    if (!store.user->access.canRead(sourceJobId) || !store.user->access.canCreate(targetJobId))
        return unauthorized();
    const auto target = get<Entity>(store, targetJobId);
    if (!target)
        return target;
    std::vector<Entity> rows;
    for (QUuid id : ids) { // one by one: large ones keep nobody else from the database for long
        Response<Entity> row = get<Entity>(store, id);
        if (!row)
            return row;
        // Each row has to lie directly in the source job, because the right to read was checked
        // for that job only. An id given twice would upset the indexes in copy().
        if (row->typeId != type || parentIdOfPath(row->path) != sourceJobId || ids.count(id) > 1)
            return notFound();
        rows.push_back(std::move(*row));
    }
    const auto copies = copy(store, *target, std::move(rows), removeFromSource, change);
    if (!copies)
        return copies;
    QList<QUuid> copied;
    for (const Entity &copy : *copies)
        copied << copy.id;
    return copied;
}

bool hasItsImages(const Store &store, const Entity &photo)
{
    const auto images = imagesOf(store, photo);
    if (!images)
        return true; // nobody knows: copying it will fail and say so
    // A photo without images counts as complete.
    return std::all_of(
        images->begin(), images->end(), [&](const AssetEntity &image) { return store.files.exists(image); });
}

} // namespace vardel::entities
