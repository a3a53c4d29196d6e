/*
 * Checks how names of jobs and pages turn into file names, from the cleaning of one text up to the
 * full name an export suggests. The cases build their entities in memory and compare whole names,
 * so each rule on separators, length and order shows in the result.
 */
#include "exchange/ExportNames.h"
#include "exchange/Exports.h"

#include "model/entities/DrawingEntity.h"
#include "model/entities/JobEntity.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(ExportNames, AreSafeOnEverySystem)
{
    // A run of unfit characters becomes one underscore, as ": " does in the first case. Dots are
    // replaced only at the end, and a reserved device name gets its underscore before the
    // extension.
    const std::pair<const char *, const char *> cases[]
        = {{"Smith: Kitchen.", "Smith_Kitchen_"},
           {"a<>b", "a_b"},
           {"Notes...", "Notes_"},
           {"   ", ""},
           {"../../etc", ".._.._etc"},
           {"con", "con_"},
           {"NUL.x", "NUL_.x"},
           {"Console", "Console"}};
    for (const auto &[name, clean] : cases)
        EXPECT_EQ(cleanFileName(name).toStdString(), clean);
}

TEST(ExportNames, OfJobsFollowTheSetting)
{
    JobEntity job;
    job.name = "Smith Kitchen";
    EXPECT_EQ(jobFileName(job, 0), "Job_");
    EXPECT_EQ(jobFileName(job, 2), "SmithKitchen");
    job.reference = "R 12/4";
    EXPECT_EQ(jobFileName(job, 0), "Job_R12_4");
    EXPECT_EQ(jobFileName(job, 2), "R12_4_SmithKitchen");
    job.name = QString(10, ' ') + QString(60, 'x');
    EXPECT_EQ(jobFileName(job, 1), QString(50, 'x'));
    job.name.clear();
    EXPECT_EQ(jobFileName(job, 1), "Job_R12_4") << "not a hidden file";
}

TEST(ExportNames, OfPagesKeepTheirNumberHoweverLongTheyAre)
{
    DrawingEntity page;
    // One copy takes 11 bytes in UTF-8, so 40 make 440 and the name must be shortened ahead of its
    // number.
    page.name = QString::fromUtf8("Küche 🪨").repeated(40);
    page.sequenceIndex = 12;
    const QString name = pageFileName(page);
    EXPECT_TRUE(name.endsWith("(P12)"));
    EXPECT_LE(name.toUtf8().size(), 200);
    EXPECT_EQ(QString::fromUtf8(name.toUtf8()), name) << "a character was cut in half";
}

TEST(ExportNames, OfPagesMayHoldPercentSigns)
{
    JobEntity job;
    job.name = "Bar 50%2";
    DrawingEntity page;
    page.name = "Oak 100%1";
    page.sequenceIndex = 1;
    const auto name = [&](const char *which) { return suggestedFileName(*findExport(which), job, 1, &page); };
    EXPECT_EQ(name("savePageDxf"), "Bar50%2_Oak100%1(P1).dxf");
    EXPECT_EQ(name("saveShopSheet"), "ShopSheet_Oak100%1(P1).pdf");
}
