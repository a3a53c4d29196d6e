/*
 * Fills a store with one job and checks the CSV that writeSlabLayoutReport makes of it. The job,
 * its drawings and the changed names are stored first, and the summary is updated after them. Each
 * call of rows() then writes the report anew and splits it into lines.
 */
#include "exchange/SlabLayoutReport.h"

#include "model/elements/LineElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/JobEntity.h"
#include "storage/Drawings.h"
#include "storage/Jobs.h"
#include "storage/StoredCompany.h"

#include <QFile>
#include <gtest/gtest.h>

using namespace vardel;

TEST(SlabLayoutReport, TellsWhatCannotBeBuiltOrPlaced)
{
    StoredCompany company;
    const QString path = company.folder.filePath("report.csv");
    const auto rows = [&] {
        EXPECT_TRUE(writeSlabLayoutReport(company.store, path));
        QFile file(path);
        EXPECT_TRUE(file.open(QFile::ReadOnly));
        return QString::fromUtf8(file.readAll()).split('\n', Qt::SkipEmptyParts);
    };
    EXPECT_TRUE(rows().isEmpty()); // no jobs

    JobEntity job;
    // A comma in the name would open another column, so the report leaves it out, while the % in
    // the reference has to come through unchanged.
    job.name = "Kitchen, upstairs";
    job.reference = "K%3";
    job.jobStatusId = 1;
    job.edgeStyleSetId = company.stylesId;
    ASSERT_TRUE(jobs::create(company.store, job));
    for (float width : {100.f, 900.f}) { // the second is larger than the slab
        DrawingEntity page;
        const Points corners{{0, 0}, {width, 0}, {width, 60}, {0, 60}};
        for (std::size_t i = 0; i < 4; ++i)
            page.addElement(std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
        ASSERT_TRUE(drawings::create(company.store, job, page));
    }
    DrawingEntity reference;
    reference.isReferenceOnly = true;
    ASSERT_TRUE(drawings::create(company.store, job, reference));
    // Makes the last editor differ from the author, so that a mix-up of columns 9 and 11 would
    // show.
    ASSERT_TRUE(company.store.db.execute("update entity set updated_by_name = 'Bo Miller'"));
    ASSERT_TRUE(jobs::updateSummary(company.store, job.id));

    const QStringList report = rows();
    // A heading, one row without a shape number and two rows with one; the drawing for reference
    // adds none.
    ASSERT_EQ(report.size(), 4);
    EXPECT_TRUE(report[0].startsWith("job_ref, job_name"));
    EXPECT_TRUE(report[1].startsWith("K%3,Kitchen upstairs,,,,1,1,,A piece fits on no slab ,"))
        << report[1].toStdString();
    for (int i : {1, 2})
        EXPECT_EQ(
            report[i].split(',')[9] + " after " + report[i].split(',')[11], "Bo Miller after Ada Stone");
    for (int i : {2, 3}) {
        EXPECT_EQ(report[i].split(',')[3], "1") << report[i].toStdString(); // shape
        EXPECT_TRUE(report[i].contains(",Doc,0, "));
        EXPECT_EQ(report[i].count(','), report[0].count(','));
    }
}
