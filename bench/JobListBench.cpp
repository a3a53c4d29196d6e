/*
 * Measures the queries behind the list of jobs: its first page in each order, the same with
 * filters, and a search by text. They share one store with 20,000 jobs, which SQL fills when it is
 * first asked for. Each benchmark fetches the store before its timed loop, so the filling does not
 * count.
 */
#include "storage/Jobs.h"
#include "storage/StoredCompany.h"

#include <benchmark/benchmark.h>

using namespace vardel;

namespace {

// A company with 20,000 jobs of three pages each.
StoredCompany &bigCompany()
{
    static StoredCompany company;
    // Runs once in the process, after company is constructed. The order matters: the pages are
    // derived from the jobs inserted before them, and the summaries are updated when both are
    // there. The names are shuffled but unique, as 7919 and 20,000 have no common divisor: jobs 1,
    // 2 and 3 are called Job 7919, Job 15838 and Job 3757.
    static const bool isFilled = [] {
        Database &db = company.db;
        return db.execute(
                   R"(with recursive n(i) as (select 1 union all select i + 1 from n where i < 20000)
                      insert into entity (id, type_id, path, name, attributes, status, created_at, created_by,
                          created_by_name, updated_at, updated_by, updated_by_name, local_revision)
                      select printf('%08x-0000-4000-8000-000000000000', i), 400, @Path,
                          'Job ' || (i * 7919 % 20000),
                          json_object('reference', 'R-' || i, 'jobStatusId', 1 + i % 2), 1, i,
                          iif(i % 3, @None, @User), 'Ada Stone', i, iif(i % 5, @None, @User), 'Ada Stone',
                          @None from n)",
                   {{"@Path", formatCanonical(company.companyId) + '.' + formatCanonical(company.workId)},
                    {"@User", company.userId},
                    {"@None", QUuid()}})
            && db.execute(
                R"(insert into entity (id, type_id, path, attributes, status, updated_at, local_revision)
                   select replace(job.id, '000000000000', printf('%012x', page.value)), 401,
                       job.path || '.' || replace(job.id, '-', ''), hex(zeroblob(4000)), 1, job.updated_at,
                       job.local_revision
                   from entity job, json_each('[1,2,3]') page where job.type_id = 400)")
            && jobs::updateSummaries(company.store, company.companyId);
    }();
    if (!isFilled)
        std::abort();
    return company;
}

// What the list reads: a page and how many jobs there are in all.
void readFirstPage(benchmark::State &state, const JobFilter &filter)
{
    const Store &store = bigCompany().store;
    // The argument of the benchmark is the number of the field to sort by, so DenseRange makes one
    // benchmark for each field up to DrawingCount.
    const JobPage page{SortField(state.range(0)), SortDirection::Descending, 0, 100};
    for (auto _ : state)
        if (const auto jobs = jobs::list(store, filter, page); jobs->rows.size() != 100)
            state.SkipWithError("no full page");
}

void firstPageOfJobs(benchmark::State &state)
{
    readFirstPage(state, {});
}
BENCHMARK(firstPageOfJobs)->DenseRange(0, int(SortField::DrawingCount))->Unit(benchmark::kMillisecond);

void firstPageOfFilteredJobs(benchmark::State &state)
{
    // Times in this store are just the numbers 1 to 20,000, so the range cuts off about 1000 jobs
    // at either end. The user created every third job and changed every fifth, which leaves far
    // more than the 100 rows that readFirstPage demands.
    readFirstPage(
        state,
        {.from = 1000, .to = 19'000, .statuses = QList<int>{1}, .users = QList<QUuid>{bigCompany().userId}});
}
BENCHMARK(firstPageOfFilteredJobs)
    ->DenseRange(0, int(SortField::DrawingCount))
    ->Unit(benchmark::kMillisecond);

void searchJobs(benchmark::State &state)
{
    const Store &store = bigCompany().store;
    for (auto _ : state)
        benchmark::DoNotOptimize(jobs::summaries(store, {.text = "123"}, {.limit = 100}));
}
BENCHMARK(searchJobs)->Unit(benchmark::kMillisecond);

} // namespace
