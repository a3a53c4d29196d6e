/*
 * Shows and settles conflicts between a row in the entity table and the cloud's version, kept
 * under the same id in the conflict table. query() and get() only read. resolve() rewrites the
 * local row, drops the cloud's version and then adjusts the rows around it, so that nothing active
 * is left in a deleted job; all this is one transaction. The revision tells which cloud version a
 * row is based on, and a local revision that is not empty tells that the cloud has yet to hear of
 * a change. updated_at doubles as the mark of what was deleted together.
 */
#include "storage/Conflicts.h"

#include "core/JsonText.h"
#include "storage/Entities.h"
#include "storage/EntityColumns.h"
#include "storage/Request.h"

namespace vardel {

// The names are the aliases that conflicts::query() gives its columns, so both have to change
// together.
void readRow(const DatabaseRow &row, ConflictSummary &summary)
{
    row.read("id", summary.id);
    row.read("type_id", summary.typeId);
    row.read("cloud_name", summary.cloud.name);
    row.read("cloud_status", summary.cloud.status);
    row.read("cloud_updated_by_name", summary.cloud.updatedByName);
    row.read("cloud_updated_at", summary.cloud.updatedAt);
    row.read("local_name", summary.local.name);
    row.read("local_status", summary.local.status);
    row.read("local_updated_by_name", summary.local.updatedByName);
    row.read("local_updated_at", summary.local.updatedAt);
}

const char *textKey(Resolution resolution)
{
    static constexpr const char *keys[]
        = {"Resolution_None", "Resolution_KeepLocal", "Resolution_KeepCloud", "Resolution_KeepBoth"};
    // The keys are found by the number of the enum value, so their order must follow it. KeepBoth
    // has to stay the last value for this check to notice a missing key.
    static_assert(std::size(keys) == int(Resolution::KeepBoth) + 1);
    return keys[int(resolution)];
}

namespace conflicts {

Response<Conflicts> query(const Store &store, QUuid rootId)
{
    if (const auto valid = checkRequest("Conflict.Query", {notEmpty("RootEntityId", rootId)}); !valid)
        return valid;
    // Paths name the ancestors, so looking for the root anywhere in them finds rows at any depth.
    // The root itself is matched by its id. The join leaves out conflicts without a local row.
    auto found = store.db.list<ConflictSummary>(
        R"(select c.id, c.type_id, c.name as cloud_name, c.status as cloud_status,
               c.updated_by_name as cloud_updated_by_name, c.updated_at as cloud_updated_at,
               e.name as local_name, e.status as local_status,
               e.updated_by_name as local_updated_by_name, e.updated_at as local_updated_at
           from conflict c join entity e on e.id = c.id
           where c.id = @Id or instr(c.path, @Root))",
        {{"@Id", rootId}, {"@Root", formatCanonical(rootId)}});
    auto jobs = store.db.list<JobEntity>(
        "select * from entity where id = @Id and type_id = 400", {{"@Id", rootId}});
    if (!found || !jobs)
        return entities::notRead();
    Conflicts result{std::move(*found), {}};
    // A root of another type gives an empty list, which is no error: localJob just stays unset.
    if (!jobs->empty())
        result.localJob = std::move(jobs->front());
    return result;
}

Response<Versions> get(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Conflict.Get", {notEmpty("EntityId", id)}); !valid)
        return valid;
    const auto cloud = store.db.list<Entity>("select * from conflict where id = @Id", {{"@Id", id}});
    if (!cloud)
        return entities::notRead();
    if (cloud->empty())
        return entities::notFound();
    const Response<Entity> local = entities::get<Entity>(store, id);
    if (!local)
        return local;
    return Versions{cloud->front(), *local};
}

std::optional<int> copyLocal(Database &db, QUuid id)
{
    // These three get new values, and all other columns are copied as they are. The placeholder
    // stands twice in the statement, so that the target and source columns line up.
    const QString kept = EntityColumns({"id", "revision", "local_revision"}).joined();
    return db.execute(
        QStringLiteral("insert into entity (id, revision, local_revision, %1) "
                       "select @CopyId, @EmptyGuid, @NewGuid, %1 from entity where id = @Id")
            .arg(kept),
        {{"@CopyId", QUuid::createUuid()},
         {"@NewGuid", QUuid::createUuid()},
         {"@EmptyGuid", QUuid()},
         {"@Id", id}});
}

// Of the job, only id, path and updatedAt are used, so a partly read row will do. An empty answer
// means failure. Zero rows is a success, as there may be nothing to bring back.
std::optional<int> bringBack(const Store &store, const Entity &deletedJob, BringBack what)
{
    // The time of deletion decides what belongs together: with a job deleted at 500, a photo
    // deleted with it at 500 returns, while one deleted at 300 stays deleted. All rows that need
    // sending share one new local revision, since it is bound once for the whole statement.
    const UserBootstrap &user = store.user->user;
    // A row that the user had only deleted, and of which the cloud does not know it, is as it was: sent once
    // more, it would stand against what others change.
    return store.db.execute(
        R"(update entity set status = @Active, updated_at = @Now, updated_by = @User,
               updated_by_name = @UserName, local_revision = case
                   when local_revision in (select revision from deletion_revision)
                       and (id, local_revision) not in unanswered then @EmptyGuid
                   else @NewGuid end
           where status = @Deleted and updated_at = @DeletedAt and (@All or local_revision <> @EmptyGuid)
               and (id = @Id or path >= @Path and path < @Path || '/')
               and id not in (select entity_id from sync where sync.revision <> entity.revision))",
        {{"@Active", int(EntityStatus::Active)},
         {"@Deleted", int(EntityStatus::Deleted)},
         {"@DeletedAt", deletedJob.updatedAt},
         {"@All", what == BringBack::All},
         {"@EmptyGuid", QUuid()},
         {"@Now", ticksNow()},
         {"@User", user.id},
         {"@UserName", user.fullName()},
         {"@NewGuid", QUuid::createUuid()},
         {"@Id", deletedJob.id},
         {"@Path", formatChildPath(deletedJob)}});
}

namespace {

// For KeepLocal: the content and the local revision stay, but the row now counts as based on the
// cloud's latest version, the one the user has just decided against.
constexpr const char *kTakeCloudRevision
    = "update entity set revision = (select revision from conflict where id = @Id) where id = @Id";

QString takeCloudVersion(const Entity &cloud)
{
    QStringList kept{"id", "type_id", "path"};
    // Keeping the local time sets the row apart from its job. If the cloud deleted both at 500 and
    // the row was last changed here at 450, it keeps 450, and bringBack() for 500 passes it by.
    if (cloud.isDeleted() && cloud.typeId != EntityType::Job)
        kept << "updated_at"; // it stays deleted when its job comes back
    return QStringLiteral("update entity set (%1) = (select %1 from conflict where id = @Id) where id = @Id")
        .arg(EntityColumns(kept).joined());
}

// All that a deleted job or photo holds goes with it, as bringBack() knows it. About what is in conflict
// itself the user decides there.
std::optional<int> removeBelow(const Store &store, const Entity &deleted)
{
    // The time is read from the row itself, not from the cloud's version, because
    // takeCloudVersion() keeps the local time for a photo. So this must run after that update.
    // Rows deleted earlier are left alone and keep their own time, by which bringBack() tells them
    // apart.
    return store.db.execute(
        R"(update entity set status = @Deleted, local_revision = @NewGuid,
               updated_at = (select updated_at from entity where id = @Id)
           where path >= @Path and path < @Path || '/' and status = @Active
               and id not in (select id from conflict))",
        {{"@Active", int(EntityStatus::Active)},
         {"@Deleted", int(EntityStatus::Deleted)},
         {"@Id", deleted.id},
         {"@NewGuid", QUuid::createUuid()},
         {"@Path", formatChildPath(deleted)}});
}

// What stays needs its job.
bool bringBackJobOf(const Store &store, const Entity &row)
{
    // Finds the job only if it is deleted while the row, after the decision, is active. The
    // columns are just those that bringBack() needs.
    const auto jobs = store.db.list<Entity>(
        "select id, path, updated_at from entity where id = @Job and status = @Deleted "
        "and exists (select 1 from entity where id = @Id and status = @Active)",
        {{"@Job", parentIdOfPath(row.path)},
         {"@Id", row.id},
         {"@Active", int(EntityStatus::Active)},
         {"@Deleted", int(EntityStatus::Deleted)}});
    // No job found means there is nothing to do, which is a success. Only a failed read or update
    // gives false.
    return jobs && (jobs->empty() || bringBack(store, jobs->front()));
}

} // namespace

Response<> resolve(const Store &store, QUuid id, Resolution resolution)
{
    if (const auto valid = checkRequest(
            "Conflict.Resolve",
            {notEmpty("EntityId", id),
             resolution == Resolution::None ? "'Resolution' must not be equal to 'None'." : QString()});
        !valid)
        return valid;
    // The steps count only together: every failure below returns before the commit.
    Database::Transaction transaction(store.db);
    const auto copies = store.db.list<Entity>(
        "select id, type_id, path, status, updated_at from conflict where id = @Id", {{"@Id", id}});
    if (!copies)
        return entities::notRead();
    const bool isJob = !copies->empty() && copies->front().typeId == EntityType::Job;
    // A conflict that was settled in the meantime ends here too, so a second call changes nothing.
    if (copies->empty() || (isJob && resolution == Resolution::KeepBoth))
        return entities::notFound();
    const Entity &cloud = copies->front();
    // The local version can only live on if what was deleted with the row at that time returns as
    // well. This goes by the cloud's time of deletion.
    if (cloud.isDeleted() && resolution == Resolution::KeepLocal && !bringBack(store, cloud))
        return entities::notWritten();
    // Has to come before the update, which overwrites the local values that are to be copied.
    if (resolution == Resolution::KeepBoth && copyLocal(store.db, id) != 1)
        return entities::notWritten();
    const bool holdsOthers = isJob || cloud.typeId == EntityType::Photo;
    const bool isRemoved = holdsOthers && cloud.isDeleted() && resolution == Resolution::KeepCloud;
    // With KeepBoth the old id takes the cloud's version too, as the local one lives on in the
    // copy.
    const QString update = resolution == Resolution::KeepLocal ? kTakeCloudRevision : takeCloudVersion(cloud);
    // The order matters. The update reads the conflict row, so that can only be deleted
    // afterwards. removeBelow() needs the row's new time, and bringBackJobOf() its new status. The
    // first failure skips all that follows, the commit included.
    if (store.db.execute(update, {{"@Id", id}}) != 1
        || store.db.execute("delete from conflict where id = @Id", {{"@Id", id}}) != 1
        || (isRemoved && !removeBelow(store, cloud)) || !bringBackJobOf(store, cloud)
        || !transaction.commit())
        return entities::notWritten();
    return {};
}

} // namespace conflicts
} // namespace vardel
