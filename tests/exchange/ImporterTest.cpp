/*
 * Follows files on their way into stored jobs: they are sorted, read, given the company's edge
 * styles and a status, and only then stored. A package made by the Exporter fixture is read
 * against a separate StoredCompany, as if it came from elsewhere. The steps up to storeJobs must
 * leave the database alone, and storeJobs must store a job whole or not at all.
 */
#include "exchange/Importer.h"

#include "exchange/ExportedJob.h"
#include "exchange/Exports.h"
#include "exchange/Packages.h"
#include "storage/Jobs.h"
#include "storage/StoredCompany.h"

using namespace vardel;

TEST(Importer, PagesComeInTheirOrder)
{
    // Neither folder nor case decides: the file in /b leads, and Job_2 stands before job_9.
    // Numbers count by value, so 9 precedes 10, and names that don't end in a plain number follow.
    const QStringList sorted{"/b/ab_1.trovip",   "/a/abc_1.trovip",  "/a/Job_2.TROVIP", "/a/job_9.trovip",
                             "/a/job_10.trovip", "/a/job_1a.trovip", "/a/job_x.trovip", "/a/sink.trovip"};
    QStringList files = sorted;
    for (int i = 0; i < 200; ++i) {
        std::next_permutation(files.begin(), files.end());
        QStringList again = files;
        sortPageFiles(again);
        ASSERT_EQ(again, sorted) << files.join(' ').toStdString();
    }
}

TEST(Importer, DrawingsGetAJobOfTheirOwn)
{
    StoredCompany company;
    ASSERT_TRUE(company.db.execute("update entity set status = 10 where type_id = 301"));
    const QUuid newStyles = QUuid::createUuid();
    company.insert(301, newStyles, {company.companyId}, R"({"name":"Since May","styles":[]})");
    // The rows were changed behind the store's back, so it has to read them anew before a job can
    // take the new set.
    company.restart();
    const auto job = createJobFromFiles(company.store, {"/tmp/x.kvd", "/tmp/y.dxf"});
    ASSERT_TRUE(job) << job.message.toStdString();
    EXPECT_EQ(jobs::get(company.store, job->id)->description, "Added x.kvd, Added y.dxf");
    EXPECT_EQ(job->edgeStyleSetId, newStyles);
}

TEST_F(Exporter, FilesBecomeJobsThatAreStoredWhole)
{
    StoredCompany company;
    const EdgeStyles styles = company.store.user->firstOrDefaultEdgeStyleSet();
    LoadedJob job;
    job.job.name = "Smith";
    job.job.jobStatusId = 77; // of another company, as its edge styles
    job.job.edgeStyleSetId = QUuid::createUuid();
    job.job.jobDetailsId = QUuid::createUuid(); // stay there
    job.drawings = {page("Kitchen", rectangle(0, 0, 100, 50)), page("Bath", {line({0, 0}, {9, 0}, 7)})};
    job.layouts.emplace_back();
    const QString whole = saved(jobPackage(exported(job)).content, "smith.trovic");

    Response<Importer> file = Importer::read(company.store, whole, styles);
    ASSERT_TRUE(file) << file.message.toStdString();
    EXPECT_EQ(file->usedStyles(), (std::vector{4, 7}));
    // Style 7 is exchanged for 2, while 4 has no entry and stays as it is.
    std::vector<LoadedJob> made{std::move(*file).makeJob(styles, {{7, 2}})};
    EXPECT_EQ(*jobs::queryCount(company.store), 0) << "nothing is stored yet";
    Response<LoadedJob> ofPages
        = newJobFor(company.store, {"/a/bar.kvd"}, {page("Bar", {}), page("Island", {})});
    made.push_back(std::move(*ofPages));
    // Storing moves the jobs away, so the second attempt below needs its own copy.
    std::vector<LoadedJob> again = made;
    const StoredJobs stored = storeJobs(company.store, std::move(made));
    ASSERT_EQ(stored.jobs.size(), 2u) << stored.errors.join('\n').toStdString();

    const auto read = jobs::load(company.store, stored.jobs[0].id);
    ASSERT_EQ(read->drawings.size(), 2u);
    EXPECT_EQ(read->job.edgeStyleSetId, styles->id);
    EXPECT_EQ(read->job.jobStatusId, 1);
    EXPECT_TRUE(read->job.jobDetailsId.isNull());
    for (const DrawingEntity &page : read->drawings)
        EXPECT_EQ(page.elements.front()->edgeStyle, page.name == "Bath" ? 2 : 4);
    EXPECT_TRUE(read->layouts.empty()) << "their pieces had other styles";
    EXPECT_EQ(jobs::load(company.store, stored.jobs[1].id)->job.drawingSequence.size(), 2);

    // The trigger refuses pages but not jobs, so storing fails halfway, after a job's own row
    // could be written.
    ASSERT_TRUE(company.db.execute(
        "create trigger full before insert on entity when new.type_id = 401 begin select raise(abort, 'the "
        "disk is full'); end"));
    // With fresh ids these count as new jobs, not as the two already stored.
    for (LoadedJob &other : again)
        other.job.id = QUuid::createUuid();
    EXPECT_EQ(storeJobs(company.store, std::move(again)).errors.size(), 2);
    EXPECT_EQ(*jobs::queryCount(company.store), 2) << "nothing half-made stays";
}
