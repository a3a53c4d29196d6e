/*
 * Checks that opened page files are sorted by name and number whatever order they come in, and
 * that opened drawings get a stored job.
 */
#include "exchange/OpenedFiles.h"

#include "model/entities/JobEntity.h"
#include "storage/Jobs.h"
#include "storage/StoredCompany.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(OpenedFiles, PagesComeInTheirOrder)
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

TEST(OpenedFiles, DrawingsGetAJobOfTheirOwn)
{
    StoredCompany company;
    const auto job = createJobFromFiles(company.store, {"/tmp/x.kvd", "/tmp/y.dxf"});
    ASSERT_TRUE(job) << job.message.toStdString();
    // The description is read back from the store and names the files without their folders, in
    // the order given.
    EXPECT_EQ(jobs::get(company.store, job->id)->description, "Added x.kvd, Added y.dxf");
}
