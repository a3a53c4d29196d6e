/*
 * Reads and writes rows of the entity table with the user's rights, whatever their kind. Rows hang
 * together by path: the children of a row carry the path that formatChildPath makes of it, so a
 * whole branch is one range of paths. Functions that start from an id let placeOf find the row and
 * check the right before they act. Each local write stamps the row with user, time and a new local
 * revision, and an update first compares the stored revision with the one that was read, inside
 * the transaction that writes.
 */
#include "storage/Entities.h"

#include "core/JsonText.h"
#include "model/entities/JobEntity.h"
#include "storage/EntityColumns.h"
#include "storage/HeldJob.h"

#include <QStringList>
#include <nlohmann/json.hpp>

namespace vardel::entities {

namespace {

// Who changed a row and when.
struct Stamp {
    // Remembers the stamp an entity has, so that a refused update can put it back.
    explicit Stamp(const Entity &entity)
        : at(entity.updatedAt)
        , by(entity.updatedBy)
        , byName(entity.updatedByName)
        , localRevision(entity.localRevision)
    {
    }
    // A new stamp for the current user. Each one gets its own local revision, so two changes can
    // be told apart even at the same time.
    explicit Stamp(const Store &store)
        : at(ticksNow())
        , by(store.user->user.id)
        , byName(store.user->user.fullName())
        , localRevision(QUuid::createUuid())
    {
    }
    qint64 at;
    QUuid by;
    QString byName;
    QUuid localRevision;
};

void stampUpdate(const Stamp &stamp, Entity &entity)
{
    entity.updatedAt = stamp.at;
    entity.updatedBy = stamp.by;
    entity.updatedByName = stamp.byName;
    entity.localRevision = stamp.localRevision;
}

// Nothing comes between reading and writing a held job. Else the row has to be the one that was read, or the
// work of others would be lost.
Response<> checkUnchanged(const Store &store, Entity &entity, QUuid localRevision)
{
    // Has to run inside the transaction of the update, or the revision could change between this
    // check and the write.
    const auto revision = store.db.value("select revision from entity where id = @Id", {{"@Id", entity.id}});
    if (!revision)
        return notRead();
    if (revision->isNull())
        return notFound();
    const QUuid stored = QUuid::fromString(revision->toString());
    // The stored revision may have become the local revision that the caller read: then it is the
    // caller's own state and no foreign change. Read with revision A and local revision L, a row
    // passes with A or L but not with B, unless its job is held.
    const bool isUploaded = stored == localRevision;
    if (stored != entity.revision && !isUploaded && !HeldJob::isHeld(store.db, entity))
        return {RequestResult::Invalid, "Someone else changed it in the meantime. Open it again."};
    // The caller goes on with the stored revision, so its next update compares with the right one.
    entity.revision = stored;
    return {};
}

// A note on a photo stores its job, too: that must not stand against what others change of the job. Nor must
// new pages.
Response<> chooseRevisionOfJob(const Store &store, Entity &entity)
{
    if (entity.typeId != EntityType::Job)
        return {};
    // Must come before the update statement, as it needs the row as it was. The caller's
    // transaction keeps the two together.
    const auto stored = store.db.list<JobEntity>("select * from entity where id = @Id", {{"@Id", entity.id}});
    if (!stored || stored->empty())
        return notRead();
    const JobEntity &before = stored->front();
    // Nothing but the stamp would change, so the job keeps its old local revision and does not
    // count as changed anew.
    if (isJsonEquivalent(contentOf(before), contentOf(entity))) {
        entity.localRevision = before.localRevision;
        return {};
    }
    // The columns are named on both sides, so the two tables need not have them in the same order.
    static const QString keep
        = QStringLiteral("insert or replace into job_before (%1) select %1 from entity where id = @Id")
              .arg(EntityColumns().joined());
    // A job that is not yet dirty is first copied to job_before, as it was before this change. If
    // only pages differ, that copy then moves along to the new attributes and local revision, so
    // the copy must exist before the second statement. Its condition lets it move only while it
    // still matches the stored job. If it finds no such copy, that is no failure: execute answers
    // zero rows then, and only a missing answer means that the database failed.
    const bool isWritten = (before.isDirty() || store.db.execute(keep, {{"@Id", entity.id}}))
        && (!isSameButForPages(entity, before, {})
            || store.db.execute(
                "update job_before set attributes = @Attributes, local_revision = @New "
                "where id = @Id and local_revision = @Before",
                {{"@Attributes", entity.attributes()},
                 {"@New", entity.localRevision},
                 {"@Id", entity.id},
                 {"@Before", before.localRevision}}));
    return isWritten ? Response<>() : notWritten();
}

// Tells a failed statement, which has no number, from one that ran but met no row: that row is
// gone.
Response<> written(std::optional<int> changed)
{
    if (!changed)
        return notWritten();
    return *changed > 0 ? Response<>() : notFound();
}

// The place of a stored row, if the user has this right on it.
Response<Entity> placeOf(const Store &store, QUuid id, char permission)
{
    // Only these columns are selected, so callers must not rely on the name, status or other
    // fields of the result. They suffice to judge the right and to form the path of the children.
    auto rows = store.db.list<Entity>("select id, type_id, path from entity where id = @Id", {{"@Id", id}});
    if (!rows)
        return notRead();
    if (rows->empty())
        return notFound();
    if (!store.user->access.can(permission, rows->front()))
        return unauthorized();
    return std::move(rows->front());
}

// Everything below a row: its path continues with "." or ends. Unlike a pattern, this uses the index.
constexpr const char *kDeep = "path >= @Path and path < @Path || '/'";

// The values go into the SQL as plain numbers, so they need neither quotes nor binding: two values
// 3 and 5 give "3,5".
template <class Enum> QString numbers(const QList<Enum> &values)
{
    QStringList texts;
    for (Enum value : values)
        texts << QString::number(int(value));
    return texts.join(QLatin1Char(','));
}

Response<> writeStatus(const Store &store, QUuid id, EntityStatus status, bool andBelow)
{
    const Response<Entity> row = placeOf(store, id, Permission::Delete);
    if (!row)
        return row;
    const Stamp stamp(store);
    // A row that has no local revision yet gets this one, which deletion_revision records. So it
    // can later be told from a row that had other local changes, too; such a row gets the revision
    // of the stamp.
    const QUuid noOtherChange = QUuid::createUuid();
    QString sql = "update entity set status = @Status, updated_at = @UpdatedAt, updated_by = @UpdatedBy, "
                  "updated_by_name = @UpdatedByName, local_revision = case local_revision when @None "
                  "then @NoOtherChange else @LocalRevision end where id = @Id";
    QVariantMap args{
        {"@Id", id},
        {"@Status", int(status)},
        {"@UpdatedAt", stamp.at},
        {"@UpdatedBy", stamp.by},
        {"@UpdatedByName", stamp.byName},
        {"@None", QUuid()},
        {"@NoOtherChange", noOtherChange},
        {"@LocalRevision", stamp.localRevision}};
    if (andBelow) {
        // What has the status already keeps the time at which it got it: a synchronisation may undo this
        // call.
        sql += QStringLiteral(" or (%1 and status <> @Status)").arg(QLatin1String(kDeep));
        args["@Path"] = formatChildPath(*row);
    }
    // The recorded revision and the rows that carry it are written together or not at all.
    Database::Transaction transaction(store.db);
    if (!store.db.execute("insert into deletion_revision values (@Id)", {{"@Id", noOtherChange}}))
        return notWritten();
    const Response<> changed = written(store.db.execute(sql, args));
    // Commits only if a row was changed; otherwise the reason is returned and the transaction
    // stays uncommitted.
    return !changed || transaction.commit() ? changed : notWritten();
}

} // namespace

Json contentOf(const Entity &row)
{
    // With exceptions switched off, damaged text gives a discarded value, which is no object and
    // so ends in the null answer below.
    Json attributes = Json::parse(row.attributes().toStdString(), nullptr, false);
    if (!attributes.is_object())
        return {};
    // The attributes repeat who created and changed the row, in either spelling. Left in, they
    // would make equal contents differ after every save.
    for (const char *key :
         {"CreatedAt", "CreatedBy", "CreatedByName", "UpdatedAt", "UpdatedBy", "UpdatedByName", "createdAt",
          "createdBy", "createdByName", "updatedAt", "updatedBy", "updatedByName"})
        attributes.erase(key);
    return {
        {"status", int(row.status)},
        {"name", row.name.toStdString()},
        {"description", row.description.toStdString()},
        {"tags", row.tags.toStdString()},
        {"attributes", std::move(attributes)}};
}

// Whether our list of pages has those of the other one in the same order, and then perhaps new ones
static bool onlyGoesOn(const Json &ours, const Json &theirs)
{
    const auto shared = [](const Json &pages, const Json &others) {
        std::vector<Json> ids;
        std::ranges::copy_if(pages, std::back_inserter(ids), [&](const Json &id) {
            return std::ranges::find(others, id) != others.end();
        });
        return ids;
    };
    const std::vector<Json> known = shared(ours, theirs);
    return known == shared(theirs, ours) && std::equal(known.begin(), known.end(), ours.begin());
}

bool isSameButForPages(const Entity &local, const Entity &other, const std::vector<Json> &deletedPages)
{
    constexpr const char *kPages = "documentSequence";
    Json ours = contentOf(local), theirs = contentOf(other);
    // The list of pages is dropped from both sides only if ours just goes on. Otherwise it stays
    // in and makes the comparison below fail. Deleted pages are left out beforehand, so they
    // neither break the order nor count as new.
    if (local.typeId == EntityType::Job && ours.is_object() && theirs.is_object()) {
        const auto living = [&](const Json &job) {
            Json pages = Json::array();
            if (const Json *all = findKey(job.at("attributes"), kPages))
                std::ranges::copy_if(*all, std::back_inserter(pages), [&](const Json &id) {
                    return std::ranges::find(deletedPages, id) == deletedPages.end();
                });
            return pages;
        };
        if (onlyGoesOn(living(ours), living(theirs)))
            for (Json *job : {&ours, &theirs})
                job->at("attributes").erase(kPages);
    }
    // Two unreadable rows are both null and would compare as equal, hence the test for an object.
    return ours.is_object() && isJsonEquivalent(ours, theirs);
}

Response<> unauthorized()
{
    return {RequestResult::Unauthorized, "You don't have permission to do this"};
}
Response<> notFound()
{
    return {RequestResult::Invalid, "It no longer exists."};
}
Response<> notRead()
{
    return {
        RequestResult::Invalid,
        "The data on this computer can't be read. Restart the computer. If that doesn't help, tap Reset in "
        "Settings, Sync."};
}

Response<> notUnderstood()
{
    return {RequestResult::Invalid, "This version of Vardel can't read it. It is kept as it is."};
}

Response<> notWritten()
{
    return {
        RequestResult::Invalid,
        "It couldn't be saved. Check that the disk isn't full. If it isn't, restart the computer."};
}

// Refuses unless the user may read the parent; list and count rely on this and do not check single
// rows. For direct children with one type and one status the text is like "path = @Path and
// +type_id in (3) and status in (1)", followed by the order. Only the path is bound.
Response<Condition> condition(const Store &store, const Below &rows)
{
    const Response<Entity> parent = placeOf(store, rows.parentId, Permission::Read);
    if (!parent)
        return parent;
    Condition condition{rows.isDeep ? kDeep : "path = @Path", {{"@Path", formatChildPath(*parent)}}};
    if (!rows.types.isEmpty())
        // The "+" keeps SQLite from starting with all rows of the type where a parent has few children.
        condition.where
            += QStringLiteral(" and %1type_id in (%2)").arg(rows.isDeep ? "" : "+", numbers(rows.types));
    if (!rows.statuses.isEmpty())
        condition.where += QStringLiteral(" and status in (%1)").arg(numbers(rows.statuses));
    condition.where += QLatin1Char(' ') + QLatin1String(rows.order);
    return condition;
}

Response<int> count(const Store &store, const Below &rows)
{
    const Response<Condition> below = condition(store, rows);
    if (!below)
        return below;
    const auto number = store.db.value("select count(*) from entity where " + below->where, below->args);
    if (!number)
        return notRead();
    return number->toInt();
}

Response<> create(const Store &store, const Entity &parent, Entity &entity)
{
    entity.id = QUuid::createUuid();
    const Response<> made = import(store, &parent, entity);
    // The id had to be set before the insert. It is cleared after a failure, so that the entity
    // does not pass for a stored one.
    if (!made)
        entity.id = {};
    return made;
}

Response<> import(const Store &store, const Entity *parent, Entity &entity)
{
    // A company is the root of its tree: it alone may have no parent, and its path is empty.
    if (!parent && entity.typeId != EntityType::Company)
        return {
            RequestResult::Invalid,
            QStringLiteral("Entity path is null parent: for entity:%1 of id:%2")
                .arg(entity.name, QString::number(int(entity.typeId)))};
    const Stamp stamp(store);
    entity.path = parent ? formatChildPath(*parent) : QString();
    entity.status = EntityStatus::Active;
    entity.createdAt = stamp.at;
    entity.createdBy = stamp.by;
    entity.createdByName = stamp.byName;
    // The caller's status, path, stamps and revision are overwritten: an imported row starts as
    // active and without a revision.
    entity.revision = {};
    stampUpdate(stamp, entity);
    // Asked only now, so that the rights are judged by the path at which the row will be.
    if (!store.user->access.canCreate(entity))
        return unauthorized();
    static const EntityColumns columns;
    static const QString sql
        = QStringLiteral("insert into entity (%1) values (%2)").arg(columns.joined(), columns.joined("@%1"));
    return written(store.db.execute(sql, columns.args(entity)));
}

Response<> update(const Store &store, Entity &entity)
{
    if (!entity.isReadable()) // its stored text holds more than this program understands
        return notUnderstood();
    if (!store.user->access.canUpdate(entity))
        return unauthorized();
    // Kept because checkUnchanged needs the local revision that was read, which the next line
    // replaces.
    const Stamp before(entity);
    stampUpdate(Stamp(store), entity);
    // These columns keep their stored values: an update neither moves a row nor changes its kind,
    // creator or revision.
    static const EntityColumns changing(
        {"type_id", "path", "created_at", "created_by", "created_by_name", "revision"});
    static const QString sql = "update entity set " + changing.joined("%1 = @%1") + " where id = @id";
    QVariantMap args = changing.args(entity); // large ones take their time: others need not wait
    Database::Transaction transaction(store.db);
    if (const Response<> unchanged = checkUnchanged(store, entity, before.localRevision); !unchanged) {
        // The caller keeps the entity as it was read, with the local revision that a further
        // attempt is compared with.
        stampUpdate(before, entity);
        return unchanged;
    }
    if (const Response<> chosen = chooseRevisionOfJob(store, entity); !chosen)
        return chosen;
    // The args were made before the transaction, and chooseRevisionOfJob may since have gone back
    // to the old local revision.
    args["@local_revision"] = entity.localRevision;
    const Response<> updated = written(store.db.execute(sql, args));
    if (!updated)
        return updated;
    return transaction.commit() ? updated : notWritten();
}

Response<> setStatus(const Store &store, QUuid id, EntityStatus status)
{
    return writeStatus(store, id, status, false);
}

Response<> setPathStatus(const Store &store, QUuid id, EntityStatus status)
{
    return writeStatus(store, id, status, true);
}

Response<> remove(const Store &store, QUuid id)
{
    // The right is checked on the top row alone and then holds for everything below it. One
    // statement deletes them all, so no part of the branch can remain.
    const Response<Entity> row = placeOf(store, id, Permission::Delete);
    if (!row)
        return row;
    return written(store.db.execute(
        QStringLiteral("delete from entity where id = @Id or (%1)").arg(QLatin1String(kDeep)),
        {{"@Id", id}, {"@Path", formatChildPath(*row)}}));
}

Response<QString> nameOf(const Store &store, QUuid id)
{
    if (const Response<Entity> row = placeOf(store, id, Permission::Read); !row)
        return row;
    const auto name = store.db.value("select name from entity where id = @Id", {{"@Id", id}});
    return name ? Response<QString>(name->toString()) : Response<QString>(notRead());
}

Response<Entity> getParent(const Store &store, const Entity &entity)
{
    const QUuid id = parentIdOfPath(entity.path);
    // A row at the root has no parent id in its path, which is answered like a parent that is
    // gone.
    return id.isNull() ? Response<Entity>(notFound()) : get<Entity>(store, id);
}

Response<Entity> getContainer(const Store &store, QUuid parentId, EntityType type)
{
    Response<std::vector<Entity>> found = list<Entity>(store, {.parentId = parentId, .types = {type}});
    if (!found)
        return found;
    // Containers of any other status count, which a list of active ones alone would miss. None or
    // several left is an error, since a caller could not know which to take.
    std::erase_if(*found, [](const Entity &container) { return container.isDeleted(); });
    if (found->size() != 1)
        return {
            RequestResult::Invalid,
            QStringLiteral("Found %1 type %2 containers, 1 expected").arg(found->size()).arg(int(type))};
    return std::move(found->front());
}

} // namespace vardel::entities
