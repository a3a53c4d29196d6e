#include "exchange/Importer.h"

#include "exchange/ExportedJob.h"
#include "exchange/Exports.h"
#include "exchange/Packages.h"
#include "storage/Jobs.h"
#include "storage/StoredCompany.h"

using namespace vardel;

TEST(Importer, PagesComeInTheirOrder)
{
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
    const auto job = createJobFromFiles(company.store, {"/tmp/x.kvd", "/tmp/y.dxf"});
    ASSERT_TRUE(job) << job.message.toStdString();
    EXPECT_EQ(jobs::get(company.store, job->id)->description, "Added x.kvd, Added y.dxf");
}

TEST_F(Exporter, OpenedFilesBecomeJobs)
{
    StoredCompany company;
    LoadedJob job;
    job.job.name = "Smith";
    job.job.jobStatusId = 77; // of another company, as its edge styles
    job.job.edgeStyleSetId = QUuid::createUuid();
    QStringList files{folder.filePath("gone.dxf")};
    for (const char *name : {"kitchen_10.trovip", "kitchen_2.TROVIP"}) {
        job.drawings = {page(name, rectangle(0, 0, 100, 50))};
        files << saved(pagePackage(exported(job), 0).content, name);
    }
    job.drawings.push_back(page("Bath", {}));
    const QString whole = saved(jobPackage(exported(job)).content, "smith.trovic");

    const NewJob made = importPages(company.store, files, Units());
    ASSERT_TRUE(made.job) << made.job.message.toStdString();
    EXPECT_EQ(made.unread.size(), 1);
    EXPECT_TRUE(made.unread.value(0).contains("gone.dxf"));
    auto stored = jobs::load(company.store, made.job->id);
    ASSERT_EQ(stored->drawings.size(), 2u);
    stored->orderPages(stored->job.drawingSequence);
    EXPECT_EQ(stored->drawings[0].name, "kitchen_2.TROVIP");

    const auto imported = importJobFile(company.store, whole);
    ASSERT_TRUE(imported) << imported.message.toStdString();
    const auto read = jobs::load(company.store, imported->id);
    EXPECT_EQ(read->drawings.size(), 2u);
    EXPECT_EQ(read->job.edgeStyleSetId, company.stylesId);
    EXPECT_EQ(read->job.jobStatusId, 1);

    const NewJob none = importPages(company.store, files.first(1), Units());
    EXPECT_FALSE(none.job);
    EXPECT_TRUE(none.job.message.isEmpty()) << "the files' own messages tell all";
    ASSERT_TRUE(company.db.execute(
        "create trigger full before insert on entity begin select raise(abort, 'the disk is full'); end"));
    EXPECT_FALSE(importPages(company.store, files, Units()).job.message.isEmpty());
    EXPECT_EQ(*jobs::queryCount(company.store), 2) << "nothing half-made stays";
}
