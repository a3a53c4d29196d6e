#include "storage/Schema.h"

#include "core/Logger.h"
#include "storage/Database.h"
#include "storage/EntityColumns.h"

#include <SQLiteCpp/SQLiteCpp.h>

namespace vardel {

namespace {

std::string entityColumns()
{
    return EntityColumns::definition() + ", local_summary varchar";
}

constexpr const char *kEventColumns = R"(
    id varchar(36) not null primary key,
    type_id integer,
    company_id varchar(36),
    entity_id varchar(36),
    detail varchar,
    attachment_path varchar,
    created_at bigint,
    created_by varchar(36))";

constexpr const char *kSyncColumns = R"(
    entity_id varchar(36),
    revision varchar(36),
    status int,
    size int)";

// What was sent to the cloud and not answered: it may have it or not. The others are of rows that were only
// deleted.
constexpr const char *kRevisions = R"(
create table if not exists unanswered (entity_id text, revision text, primary key (entity_id, revision));
create table if not exists deletion_revision (revision text primary key);)";

// What jobs said in the cloud at their `revision` before they were changed here. As long as they only get
// other pages, it follows them: `local_revision` tells how far.
std::string jobsBefore()
{
    return "create table if not exists job_before (" + EntityColumns::definition() + ")";
}

constexpr const char *kIndexes = R"(
create index if not exists entity_path_idx on entity (path);
create index if not exists entity_type_id_idx on entity (type_id);)";

// json_extract fails on text that is no JSON, and one such row would make the whole list fail.
const std::string kJobSummary = R"( view if not exists job_summary as
select id, path, name,
    case when json_valid(attributes) then json_extract(attributes, '$.reference') end as reference,
    case when json_valid(attributes) then json_extract(attributes, '$.jobStatusId') end as job_status_id,
    case when json_valid(local_summary) then json_extract(local_summary, '$.drawingCount') end as drawing_count,
    case when json_valid(local_summary) then json_extract(local_summary, '$.isDirty') end as is_dirty,
    case when json_valid(local_summary) then json_extract(local_summary, '$.isPendingMerge') end
        as is_pending_merge,
    created_at, created_by, created_by_name,
    case when json_valid(local_summary) then json_extract(local_summary, '$.lastUpdatedAt') end as updated_at,
    case when json_valid(local_summary) then json_extract(local_summary, '$.lastUpdatedBy') end as updated_by,
    case when json_valid(local_summary) then json_extract(local_summary, '$.lastUpdatedByName') end
        as updated_by_name
from entity
where type_id = 400 and status = 1)";

const std::string kRelation = R"( view if not exists relation as
select e.id as entity_id, e.name as name, e.type_id as type_id, r.attributes as attributes,
    w.id as with_entity_id, w.name as with_name, w.type_id as with_type_id
from entity r
left join entity e on e.id = substr(r.path, 1, 8) || '-' || substr(r.path, 9, 4) || '-' ||
    substr(r.path, 13, 4) || '-' || substr(r.path, 17, 4) || '-' || substr(r.path, 21, 12)
left join entity w on w.id = substr(r.path, 34, 8) || '-' || substr(r.path, 42, 4) || '-' ||
    substr(r.path, 46, 4) || '-' || substr(r.path, 50, 4) || '-' || substr(r.path, 54, 12)
where r.type_id = 1)";

// Creates the table anew and takes over the rows of an older one, as far as the columns are the same.
void rebuild(SQLite::Database &connection, const std::string &table, const std::string &columns)
{
    const bool isThere = connection.tableExists(table);
    if (isThere)
        connection.exec(
            "create temp table " + table + " as select * from main." + table + "; drop table main." + table);
    connection.exec("create table main." + table + " (" + columns + ")");
    if (!isThere)
        return;
    if (const std::string shared = sharedColumns(connection, table, "temp"); !shared.empty())
        connection.exec(
            "insert into main." + table + " (" + shared + ") select " + shared + " from temp." + table);
    connection.exec("drop table temp." + table);
}

void createAll(SQLite::Database &connection)
{
    connection.exec("drop view if exists job_summary; drop view if exists relation");
    for (const char *table : {"asset", "conflict", "entity"})
        rebuild(connection, table, entityColumns());
    rebuild(connection, "event", kEventColumns);
    rebuild(connection, "sync", kSyncColumns);
    connection.exec(kIndexes);
    connection.exec("create" + kJobSummary);
    connection.exec("create" + kRelation);
}

void renewAssetsAndEvents(SQLite::Database &connection)
{
    rebuild(connection, "asset", entityColumns());
    rebuild(connection, "event", kEventColumns);
}

// The versions before only listed the changes of jobs that are other pages. Whoever has used one of them
// since has sent changes of which `job_before` does not know.
void takeOverPagesRevisions(SQLite::Database &connection)
{
    if (!connection.tableExists("pages_revision"))
        return;
    const std::string columns = EntityColumns().joined().toStdString();
    SQLite::Transaction transaction(connection, SQLite::TransactionBehavior::IMMEDIATE);
    connection.exec(
        "delete from job_before; insert into job_before (" + columns + ") select " + columns
        + " from entity where type_id = 400 and local_revision in pages_revision; drop table pages_revision");
    transaction.commit();
}

struct Migration {
    SchemaVersion from;
    void (*run)(SQLite::Database &);
};
constexpr Migration kMigrations[] = {
    {{0, 0, 0}, createAll},
    {{1, 0, 0}, renewAssetsAndEvents},
};

} // namespace

std::string sharedColumns(SQLite::Database &connection, const std::string &table, const std::string &other)
{
    SQLite::Statement query(
        connection,
        "select group_concat(name, ', ') from pragma_table_info(?1, 'main') where name in "
        "(select name from pragma_table_info(?1, ?2))");
    query.bind(1, table);
    query.bind(2, other);
    query.executeStep();
    return query.getColumn(0).getText();
}

SchemaVersion readSchemaVersion(SQLite::Database &connection)
{
    return SchemaVersion::fromInt(connection.execAndGet("pragma user_version").getInt());
}

void migrate(SQLite::Database &connection)
{
    const SchemaVersion from = readSchemaVersion(connection), to = Database::schemaVersion();
    connection.exec(kRevisions); // also where the rest stays as it is
    connection.exec(jobsBefore());
    if (from != to) {
        const auto *migration
            = std::find_if(std::begin(kMigrations), std::end(kMigrations), [&](const Migration &m) {
                  return m.from == from;
              });
        if (migration == std::end(kMigrations)) {
            logError(
                "Service.Database",
                QStringLiteral("No migration from v%1 to v%2").arg(from.toString(), to.toString()));
            return;
        }
        SQLite::Transaction transaction(connection, SQLite::TransactionBehavior::IMMEDIATE);
        migration->run(connection);
        connection.exec("pragma user_version = " + std::to_string(to.toInt()));
        transaction.commit();
    }
    takeOverPagesRevisions(connection);
    // These hide the views of the file, for us only: those of another program may lack the guards, and a
    // relation that was ended grants and shares nothing any more.
    connection.exec(
        "pragma temp_store = memory; create temp" + kJobSummary + "; create temp" + kRelation
        + " and r.status = 1");
}

} // namespace vardel
