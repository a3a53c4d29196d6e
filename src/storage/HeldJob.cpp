/*
 * Keeps the list of held jobs in a temporary table of the connection: the constructor adds a row
 * under its own hold id, and the destructor deletes just that row. The static methods ask the
 * table, and condition() gives the same question as SQL for other statements.
 */
#include "storage/HeldJob.h"

#include "model/entities/Entity.h"
#include "storage/Database.h"

namespace vardel {

// The list lives as long as the connection, so nothing stays held after a crash.
bool HeldJob::prepare(Database &db)
{
    return db.execute("create temp table if not exists held_job (hold_id text primary key, job text)")
        .has_value();
}

QString HeldJob::condition(const QString &table)
{
    // The path and the row's own id are joined, so the job matches as well as all that lies below
    // it: path "c.j" and id "p" give "c.j.p", which contains "j".
    return QStringLiteral("exists (select 1 from held_job where instr(%1.path || '.' || replace(%1.id, '-', "
                          "''), held_job.job))")
        .arg(table);
}

bool HeldJob::isHeld(Database &db, const Entity &row)
{
    const QString sql = QStringLiteral("select ") + condition("entity") + " from entity where id = @Id";
    const auto held = prepare(db) ? db.value(sql, {{"@Id", row.id}}) : std::nullopt;
    return held && held->toBool();
}

bool HeldJob::isAny(Database &db)
{
    const auto count = prepare(db) ? db.value("select count(*) from held_job") : std::nullopt;
    return !count || count->toInt() > 0;
}

HeldJob::HeldJob(Database &db, QUuid jobId)
    : _db(db)
{
    if (prepare(db))
        (void)db.execute(
            "insert into held_job values (@HoldId, @Job)",
            {{"@HoldId", _holdId}, {"@Job", formatCanonical(jobId)}});
}

HeldJob::~HeldJob()
{
    (void)_db.execute("delete from held_job where hold_id = @HoldId", {{"@HoldId", _holdId}});
}

} // namespace vardel
