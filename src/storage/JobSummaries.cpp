/*
 * Counts and lists jobs, and refreshes the summaries that the list shows. A query starts from
 * entities::condition(), which limits it to the active company, and addFilter() appends SQL and
 * named arguments to that. queryCount() and queryModifiedCount() read the table entity, the others
 * the view. summaries() and list() share read() and differ in whether the jobs on all pages are
 * counted. Both update functions write local_summary through storeSummaries(); since filters read
 * the pending merge from there, a job is found by what was stored last.
 */
#include "core/JsonText.h"
#include "storage/Entities.h"
#include "storage/Jobs.h"
#include "storage/Request.h"

#include <QStringList>

// The job list: its lines come from the view job_summary, which reads what updateSummaries() has stored.
namespace vardel::jobs {

namespace {

constexpr int kJobsAtOnce = 20; // then the database is free for others: nobody waits for a whole company

// The columns that the filter compares: the list shows a job's last change, whoever changed a page of it;
// the count looks at the job's row alone.
struct FilterColumns {
    const char *reference, *status, *isPendingMerge;
};
constexpr FilterColumns kSummaryColumns{"reference", "job_status_id", "is_pending_merge"};
// json_extract() raises an error on malformed JSON, and one bad row would fail the whole
// statement. The case gives null for it instead, so that row just doesn't match.
constexpr FilterColumns kEntityColumns{
    "case when json_valid(attributes) then json_extract(attributes, '$.reference') end",
    "case when json_valid(attributes) then json_extract(attributes, '$.jobStatusId') end",
    "case when json_valid(local_summary) then json_extract(local_summary, '$.isPendingMerge') end"};

QString quoted(QUuid id)
{
    // Hex digits and hyphens are all that this text holds, so nothing in it can end the SQL
    // literal. Lists of ids go into statements this way because their length varies.
    return QLatin1Char('\'') + id.toString(QUuid::WithoutBraces) + QLatin1Char('\'');
}

// Each part is joined with "and", and a field that isn't set adds nothing. The arguments are named
// @Job, @From, @To and @Text, so the condition passed in must not use these names for something
// else. The same columns must be passed as the statement's table has: kSummaryColumns for the
// view, kEntityColumns for entity.
void addFilter(entities::Condition &condition, const JobFilter &filter, const FilterColumns &columns)
{
    if (!filter.id.isNull()) {
        condition.where += " and id = @Job";
        condition.args["@Job"] = filter.id;
    }
    if (filter.users) { // first what leaves few jobs whose JSON must be read
        QStringList ids;
        for (QUuid id : *filter.users)
            ids << quoted(id);
        // SQLite takes "in ()" as false, so an empty list leaves only the jobs that wait for a
        // merge.
        condition.where += QStringLiteral(" and (created_by in (%1) or updated_by in (%1) or %2)")
                               .arg(ids.join(','), QLatin1String(columns.isPendingMerge));
    }
    if (filter.statuses) {
        QStringList ids;
        for (int id : *filter.statuses)
            ids << QString::number(id);
        // Statuses 3 and 5 give "and (job_status_id in (3,5) or is_pending_merge)" on the view.
        condition.where
            += QStringLiteral(" and (%1 in (%2) or %3)")
                   .arg(QLatin1String(columns.status), ids.join(','), QLatin1String(columns.isPendingMerge));
    }
    if (filter.from || filter.to) { // read once: it comes from JSON
        condition.where += QStringLiteral(" and (updated_at between @From and @To or %1)")
                               .arg(QLatin1String(columns.isPendingMerge));
        condition.args["@From"] = filter.from;
        // An open end becomes the largest number, so one "between" serves all cases: from 100 and
        // to 0 search from 100 without an end. An open start is 0 already.
        condition.args["@To"] = filter.to ? filter.to : std::numeric_limits<qint64>::max();
    }
    if (!filter.text.isEmpty()) {
        condition.where += QStringLiteral(" and (has_text(name, @Text) or has_text(%1, @Text))")
                               .arg(QLatin1String(columns.reference));
        condition.args["@Text"] = filter.text;
    }
}

// What a JobSummary reads. A window lays out each letter of a name, also those that it has no room for: one
// can have millions. The view doesn't cut them, since searches look at all jobs.
constexpr QLatin1StringView kColumns(
    "id, substr(name, 1, 1000) as name, substr(reference, 1, 1000) as reference, job_status_id, "
    "drawing_count, is_dirty, is_pending_merge, created_at, created_by, created_by_name, updated_at, "
    "updated_by, updated_by_name");

// Indexed by SortField, so both must keep the same order. The assertion below notices a missing
// entry, but not two that are swapped.
constexpr const char *kSortColumns[]
    = {"substr(name, 1, 1000) collate names",
       "substr(reference, 1, 1000) collate names",
       "created_by_name collate names",
       "created_at",
       "updated_by_name collate names",
       "updated_at",
       "job_status_id",
       "drawing_count"};
static_assert(std::size(kSortColumns) == int(SortField::DrawingCount) + 1);

// Needs a company at work, as the statuses are the company's own. Both callers have made sure of
// one before they get here.
JobSummary withStatus(const Store &store, JobSummary summary)
{
    summary.setJobStatus(store.user->company->getJobStatus(summary.jobStatusId));
    return summary;
}

QUuid activeCompanyId(const Store &store)
{
    return store.user->company ? store.user->company->id : QUuid();
}

} // namespace

Response<int> queryCount(const Store &store, const JobFilter &filter)
{
    const QUuid companyId = activeCompanyId(store);
    if (const auto valid = checkRequest("Job.QueryCount", {notEmpty("CompanyId", companyId)}); !valid)
        return valid;
    // Jobs lie in a container below the company, not directly under it, hence the deep search.
    auto condition = entities::condition(
        store,
        {.parentId = companyId,
         .types = {EntityType::Job},
         .statuses = {EntityStatus::Active},
         .isDeep = true});
    if (!condition)
        return condition;
    addFilter(*condition, filter, kEntityColumns);
    const auto count
        = store.db.value("select count(*) from entity where " + condition->where, condition->args);
    if (!count)
        return entities::notRead();
    return count->toInt();
}

Response<int> queryUnsentCount(Database &db, QUuid companyId)
{
    checkRequest("Job.QueryUnsentCount");
    // The path of a job begins with its company's id, so a prefix is enough. Without a company the
    // pattern "%" counts the jobs of all of them.
    const QString path = companyId.isNull() ? "%" : formatCanonical(companyId) + "%";
    const auto count
        = db.value("select count(*) from job_summary where is_dirty and path like @Path", {{"@Path", path}});
    if (!count)
        return entities::notRead();
    return count->toInt();
}

Response<int> queryModifiedCount(const Store &store, int maxDaysOld)
{
    constexpr qint64 kTicksPerDay = 24LL * 60 * 60 * 10'000'000;
    checkRequest("Job.QueryModifiedCount");
    auto condition = entities::condition(
        store, {.parentId = activeCompanyId(store), .types = {EntityType::Job}, .isDeep = true});
    if (!condition)
        return condition;
    // A local revision other than zeros marks a change made here. The summary's isDirty uses the
    // same test but also looks at pages and layouts; this looks at the job's row alone.
    condition->where += " and local_revision <> @None and updated_at >= @Since";
    condition->args["@None"] = QUuid();
    // A day has 864,000,000,000 ticks of 100 ns, so 7 days reach back 6,048,000,000,000 ticks.
    // With 0 or less, the bound is 0 and age doesn't matter.
    condition->args["@Since"] = maxDaysOld > 0 ? ticksNow() - maxDaysOld * kTicksPerDay : 0;
    const auto count
        = store.db.value("select count(*) from entity where " + condition->where, condition->args);
    if (!count)
        return entities::notRead();
    return count->toInt();
}

Response<JobSummary> summary(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Job.Summary.Get", {notEmpty("JobId", id)}); !valid)
        return valid;
    const auto rows = store.db.list<JobSummary>(
        QStringLiteral("select %1 from job_summary where id = @Id").arg(kColumns), {{"@Id", id}});
    if (!rows)
        return entities::notRead();
    if (rows->empty())
        return entities::notFound();
    // Rights are checked after the row was found: an unknown id is answered with "not found", a
    // job that the user may not read with "unauthorized".
    if (!store.user->company || !store.user->access.canRead(id))
        return entities::unauthorized();
    return withStatus(store, rows->front());
}

namespace {

struct ListedJob : JobSummary {
    int found = 0; // jobs on all pages
};
void readRow(const DatabaseRow &row, ListedJob &job)
{
    vardel::readRow(row, static_cast<JobSummary &>(job));
    // A query without a limit selects no such column; read() then counts the rows instead.
    row.read("found", job.found);
}

constexpr const char *kCount = "count(*) over ()"; // looks at all jobs, not only at those of the page

// The last parameter is an SQL expression for the column found: kCount, or "0" where the caller
// doesn't need the total and the database can stop after the page.
Response<ListedJobs> read(const Store &store, const JobFilter &filter, const JobPage &page, const char *found)
{
    const QUuid companyId = activeCompanyId(store);
    if (const auto valid = checkRequest("Job.Summary.Query", {notEmpty("CompanyId", companyId)}); !valid)
        return valid;
    auto condition = entities::condition(store, {.parentId = companyId, .isDeep = true});
    if (!condition)
        return condition;
    addFilter(*condition, filter, kSummaryColumns);
    // The id comes last to settle ties: without it, jobs of the same name could change places
    // between two queries and appear on two pages or on none.
    const QString order = QStringLiteral("order by %1 %2, id")
                              .arg(
                                  QLatin1String(kSortColumns[int(page.sortBy)]),
                                  QLatin1String(page.direction == SortDirection::Ascending ? "asc" : "desc"));
    QString sql
        = QStringLiteral("select %3 from job_summary where %1 %2").arg(condition->where, order, kColumns);
    // The inner select picks the ids of the page, and the join reads the rest for these alone.
    // SQLite keeps the order of tables in a cross join, so the page drives it. The sorting is
    // repeated outside, as a join promises no order. The window is computed before the limit
    // applies: with 250 matches and a limit of 50, each of the 50 rows says 250.
    if (page.limit != 0) // the other columns are read from JSON, too: only those of the page
        sql = QStringLiteral("select found, %6 from (select id, %5 as found from job_summary where %1 %2 "
                             "limit %3 offset %4) cross join job_summary using (id) %2")
                  .arg(condition->where, order)
                  .arg(page.limit)
                  .arg(std::max(page.offset, 0))
                  .arg(QLatin1String(found), kColumns);
    auto rows = store.db.list<ListedJob>(sql, condition->args);
    if (!rows)
        return entities::notRead();
    ListedJobs listed;
    // Each row carries the same total, so the first one will do. A page beyond the last job has no
    // row to tell it and gives 0.
    listed.found = page.limit == 0 ? int(rows->size()) : rows->empty() ? 0 : rows->front().found;
    for (ListedJob &row : *rows)
        listed.rows.push_back(withStatus(store, std::move(row)));
    return listed;
}

} // namespace

Response<std::vector<JobSummary>> summaries(const Store &store, const JobFilter &filter, const JobPage &page)
{
    // The namespace is needed: within its own initializer, the variable read hides the function.
    auto read = jobs::read(store, filter, page, "0");
    return read ? Response(std::move(read->rows)) : Response<std::vector<JobSummary>>(read);
}

Response<ListedJobs> list(const Store &store, const JobFilter &filter, const JobPage &page)
{
    return read(store, filter, page, kCount);
}

namespace {

// One job's row and its pages and layouts decide. With one max() alone, the other columns come from its row.
// Job details and photos can be in a conflict, too.
constexpr const char *kUpdateSummary = R"(
update entity set local_summary = (
    select json_object(
        'drawingCount', count(case when part.type_id = 401 then 1 end),
        'isPendingMerge', exists (select 1 from conflict join entity part on part.id = conflict.id
            where (part.id = entity.id
                    or part.path = coalesce(entity.path || '.', '') || replace(entity.id, '-', ''))
                and part.type_id in (400, 401, 402, 404, 405) and part.status = 1),
        'isDirty', count(case when part.local_revision <> '00000000-0000-0000-0000-000000000000' then 1 end) > 0,
        'lastUpdatedAt', max(part.updated_at),
        'lastUpdatedBy', part.updated_by,
        'lastUpdatedByName', part.updated_by_name)
    from entity part
    where (part.id = entity.id
            or part.path = coalesce(entity.path || '.', '') || replace(entity.id, '-', ''))
        and +part.type_id in (400, 401, 402) and +part.status = 1)
where +type_id = 400 and +status = 1 and id in (%1))";

// Nobody waits for the disk: they can be had again.
Response<> storeSummaries(const Store &store, const QString &ids, const QVariantMap &args = {})
{
    Database::Transaction transaction(store.db, Database::Flush::Later);
    // The statement compares whole paths, so it takes in the job and what lies directly below it:
    // job j with path "c.w" looks for rows with path "c.w.j". The plus signs before type_id and
    // status keep SQLite from choosing an index on these columns. commit() is reached only when
    // the update succeeded.
    const bool isStored = store.db.execute(QString(kUpdateSummary).arg(ids), args) && transaction.commit();
    return isStored ? Response<>() : entities::notWritten();
}

} // namespace

Response<> updateSummary(const Store &store, QUuid jobId)
{
    if (const auto valid = checkRequest("Job.Summary.Update", {notEmpty("JobId", jobId)}); !valid)
        return valid;
    // The argument's name takes the place of the list, which makes it "in (@Id)".
    return storeSummaries(store, "@Id", {{"@Id", jobId}});
}

Response<> updateSummaries(const Store &store, QUuid companyId)
{
    if (const auto valid = checkRequest("Job.Summary.Update", {notEmpty("CompanyId", companyId)}); !valid)
        return valid;
    // Only the id is selected, so nothing else of these entities may be used.
    const auto found = store.db.list<Entity>(
        "select id from entity where type_id = 400 and status = 1 and path like @Path",
        {{"@Path", formatCanonical(companyId) + ".%"}});
    if (!found)
        return entities::notRead();
    QStringList ids;
    for (const Entity &job : *found)
        ids << quoted(job.id);
    // mid() stops at the end of the list: 45 jobs are stored as 20, 20 and 5. Each batch has its
    // own transaction, so after a failure the earlier ones stay stored.
    for (qsizetype i = 0; i < ids.size(); i += kJobsAtOnce) {
        if (const auto stored = storeSummaries(store, ids.mid(i, kJobsAtOnce).join(',')); !stored)
            return stored;
    }
    return {};
}

} // namespace vardel::jobs
