/*
 * Runs the job and page functions against a real SQLite database that is seeded and signed in anew
 * for each test. Jobs and pages are made through the create calls and then read back by load, get,
 * query or count. Job lists come from stored summaries, which the tests refresh with updateSummary
 * or updateSummaries after changing pages. Raw SQL brings about the rarer states, such as an
 * unreadable page or a conflict.
 */
#include "storage/Jobs.h"

#include "StoredCompany.h"
#include "model/elements/LineElement.h"
#include "storage/Drawings.h"
#include "storage/LoadedJob.h"

using namespace vardel;

namespace {

class JobsTest : public testing::Test
{
protected:
    // The style set is filled in because create refuses a job without one. A failure is only
    // recorded here, as a function that returns a value cannot use ASSERT. Status 1 is "To
    // template" and 2 "Templated" in the seeded company.
    JobEntity newJob(const QString &name, const QString &reference = {}, int status = 1)
    {
        JobEntity job;
        job.name = name;
        job.reference = reference;
        job.jobStatusId = status;
        job.edgeStyleSetId = company.stylesId;
        const Response<> made = jobs::create(store, job);
        EXPECT_TRUE(made) << made.message.toStdString();
        return job;
    }
    DrawingEntity newPage(const JobEntity &job)
    {
        DrawingEntity page;
        page.name = "Island";
        const Response<> made = drawings::create(store, job, page);
        EXPECT_TRUE(made) << made.message.toStdString();
        return page;
    }

    StoredCompany company;
    Store &store = company.store;
};

TEST_F(JobsTest, AJobWithAPageSurvivesARestart)
{
    JobEntity job = newJob("Kitchen");
    DrawingEntity page = newPage(job);
    // The order of the pages is stored with the job, so the job needs an update of its own once
    // the page has its id.
    job.drawingSequence = {page.id};
    ASSERT_TRUE(jobs::update(store, job));
    page.addElement(std::make_shared<LineElement>(Point{0, 0}, Point{95.63f, 176}));
    ASSERT_TRUE(drawings::update(store, page));

    // Reopening and signing in again makes load answer from the file and not from the connection
    // that wrote it.
    company.restart();
    const Response<LoadedJob> loaded = jobs::load(store, job.id);
    ASSERT_TRUE(loaded) << loaded.message.toStdString();
    EXPECT_EQ(loaded->job.name, "Kitchen");
    EXPECT_EQ(loaded->job.drawingSequence, QList{page.id});
    EXPECT_EQ(loaded->job.createdByName, "Ada Stone");
    EXPECT_TRUE(loaded->job.isDirty());
    ASSERT_EQ(loaded->drawings.size(), 1u);
    EXPECT_EQ(loaded->drawings[0].id, page.id);
    ASSERT_EQ(loaded->drawings[0].elements.size(), 1u);
    EXPECT_TRUE(loaded->drawings[0].elements[0]->end().equals({95.63f, 176}));
    EXPECT_EQ(loaded->edgeStyles->name, "Shop standard");
}

TEST_F(JobsTest, WhatCannotBeReadIsRefusedAndKept)
{
    const JobEntity job = newJob("Kitchen");
    const QByteArray strange = R"({"elements":[{"type":"FromTheFuture"}]})";
    const QUuid id = QUuid::createUuid();
    company.insert(401, id, {company.companyId, company.workId, job.id}, strange);

    EXPECT_EQ(drawings::get(store, id).result, RequestResult::Invalid);
    auto pages = drawings::query(store, job.id);
    ASSERT_TRUE(pages);
    ASSERT_EQ(pages->size(), 1u);
    // get fails on such a page while the list still carries it, marked as unreadable. The refused
    // update is what keeps its bytes unchanged.
    EXPECT_FALSE(pages->front().isReadable());
    EXPECT_EQ(drawings::update(store, pages->front()).result, RequestResult::Invalid);
    EXPECT_EQ(company.attributes(id), strange);

    // Reads of entities fail from here on, so this has to stay the last step.
    ASSERT_TRUE(store.db.execute("alter table entity rename to elsewhere"));
    EXPECT_EQ(drawings::query(store, job.id).result, RequestResult::Invalid); // not an empty list
}

TEST_F(JobsTest, RemovesAJobWithEverythingBelowIt)
{
    const JobEntity job = newJob("Kitchen"), other = newJob("Bath");
    const DrawingEntity page = newPage(job);
    newPage(other);
    // The page is marked deleted before its job, so removeHard below has to take a page in that
    // state along too.
    ASSERT_TRUE(drawings::remove(store, page.id));
    EXPECT_EQ(*drawings::queryCount(store, job.id), 0);
    EXPECT_EQ(*drawings::queryCount(store, job.id, {EntityStatus::Deleted}), 1);

    ASSERT_TRUE(jobs::remove(store, job.id));
    EXPECT_TRUE(jobs::get(store, job.id)->isDeleted());
    EXPECT_FALSE(jobs::load(store, job.id)) << "or one would work in it for nothing";
    EXPECT_EQ(*jobs::queryCount(store), 1);
    ASSERT_TRUE(jobs::removeHard(store, job.id));
    EXPECT_FALSE(jobs::get(store, job.id));
    EXPECT_FALSE(drawings::get(store, page.id));
    EXPECT_EQ(*drawings::queryCount(store, other.id), 1);
    EXPECT_EQ(jobs::removeHard(store, job.id).result, RequestResult::Invalid);
    EXPECT_EQ(jobs::removeHard(store, {}).result, RequestResult::Invalid);
}

TEST_F(JobsTest, ChecksArgumentsAndRights)
{
    JobEntity job;
    EXPECT_EQ(jobs::create(store, job).message, "'Job.EdgeStyleSetId' must not be empty.");
    EXPECT_TRUE(job.id.isNull());
    EXPECT_EQ(jobs::get(store, {}).result, RequestResult::Invalid);

    StoredCompany readOnly("r");
    // With the style set given, the refusal can only come from the rights and not from the check
    // of arguments.
    job.edgeStyleSetId = readOnly.stylesId;
    EXPECT_EQ(jobs::create(readOnly.store, job).result, RequestResult::Unauthorized);
    EXPECT_TRUE(readOnly.store.user->access.canSyncJobs());
    EXPECT_FALSE(readOnly.store.user->access.canCreateJob());
    EXPECT_EQ(*jobs::queryCount(readOnly.store), 0);
    EXPECT_FALSE(jobs::summaries(Store(store.db))); // nobody is signed in
}

TEST_F(JobsTest, FeaturesNeedTheCompanyToo)
{
    // A feature has to be in both lists. The seeded capability grants 3, 5, 6, 7 and 9 and the
    // company has 1, 3, 6, 7 and 9, so 5 fails on one side and 1 on the other.
    EXPECT_TRUE(store.user->access.hasFeature(FeatureType::Templating));
    EXPECT_FALSE(store.user->access.hasFeature(FeatureType::Nesting)); // the company lacks it
    EXPECT_FALSE(store.user->access.hasFeature(FeatureType::Client)); // the user lacks it
}

TEST_F(JobsTest, ListsJobsBySearchSortAndPage)
{
    const JobEntity bath = newJob("bath", "R-2", 2);
    const JobEntity obrien = newJob("O'Brien", "50%");
    const JobEntity kitchen = newJob("Küche", "R_1");
    for (int i = 0; i < 3; ++i)
        newPage(kitchen);
    ASSERT_TRUE(jobs::updateSummaries(store, company.companyId));

    // Search text is literal: "%" finds only O'Brien, by its reference 50%, and "r_" finds R_1 but
    // not R-2, which an SQL wildcard would match too. A u with a combining diaeresis finds the
    // composed ü. An empty list of statuses or users lets nothing through, unlike no list at all.
    // The last two numbers of a page are offset and limit, so 1, 1 gives the second of bath,
    // Küche, O'Brien.
    const struct {
        JobFilter filter;
        JobPage page;
        std::string names;
    } cases[] = {
        {{}, {SortField::Name, SortDirection::Ascending}, "bath Küche O'Brien"},
        {{}, {SortField::DrawingCount, SortDirection::Descending, 0, 1}, "Küche"},
        {{}, {SortField::Name, SortDirection::Ascending, 1, 1}, "Küche"},
        {{.text = "o'b"}, {}, "O'Brien"},
        {{.text = "%"}, {}, "O'Brien"},
        {{.text = "r_"}, {}, "Küche"},
        {{.text = "KÜCH"}, {}, "Küche"},
        {{.text = "ku\u0308"}, {}, "Küche"},
        {{.statuses = QList{2}}, {}, "bath"},
        {{.statuses = QList<int>()}, {}, ""},
        {{.users = QList{company.userId}},
         {SortField::Reference, SortDirection::Ascending},
         "O'Brien Küche bath"},
        {{.users = QList<QUuid>()}, {}, ""},
        {{.to = 5}, {}, ""},
        {{.from = bath.createdAt, .text = "bath"}, {}, "bath"},
    };
    for (const auto &[filter, page, names] : cases) {
        const auto rows = jobs::summaries(store, filter, page);
        ASSERT_TRUE(rows);
        QStringList found;
        for (const JobSummary &row : *rows)
            found << row.name;
        EXPECT_EQ(found.join(' ').toStdString(), names) << filter.text.toStdString();
        // The count ignores the page: with a limit of 1 one row is found while all three jobs are
        // counted.
        if (!page.limit) {
            EXPECT_EQ(*jobs::queryCount(store, filter), found.size());
        }
    }
}

TEST_F(JobsTest, ListsNamesAsPeopleLookForThem)
{
    for (const char *name : {"Zoe", "kitchen 10", "Kitchen 9", "Özil", "Olsen", "Ozzy"})
        newJob(name);
    const auto rows = jobs::summaries(store, {}, {SortField::Name, SortDirection::Ascending});
    QStringList names;
    for (const JobSummary &job : *rows)
        names << job.name;
    // Digits compare as numbers, so 9 comes before 10. Case is ignored and Ö sorts like O: Özil
    // follows Olsen as z follows l, and precedes Ozzy as i precedes z.
    EXPECT_EQ(names.join(", ").toStdString(), "Kitchen 9, kitchen 10, Olsen, Özil, Ozzy, Zoe");
}

// They may have come from the cloud: a window that laid them out would stand still, at each start.
TEST_F(JobsTest, ListsOnlyTheBeginningOfEndlessNames)
{
    const QString endless(1'000'000, 'W');
    const QUuid id = newJob(endless, endless).id;
    const auto page = jobs::list(store, {.text = "w"}, {.limit = 1});
    for (const JobSummary &job :
         {jobs::summaries(store)->front(), page->rows.at(0), *jobs::summary(store, id)})
        EXPECT_LT(job.name.size() + job.reference.size(), 10'000);
}

TEST_F(JobsTest, TheSummaryFollowsAllPages)
{
    const JobEntity job = newJob("Kitchen", "A-104");
    const DrawingEntity page = newPage(job), gone = newPage(job);
    ASSERT_TRUE(drawings::remove(store, gone.id));
    // Without a local revision all rows look sent, the job and its pages alike.
    ASSERT_TRUE(store.db.execute("update entity set local_revision = @None", {{"@None", QUuid()}}));
    ASSERT_TRUE(jobs::updateSummary(store, job.id));
    JobSummary summary = *jobs::summary(store, job.id);
    EXPECT_EQ(summary.reference, "A-104");
    EXPECT_EQ(summary.drawingCount, 1);
    EXPECT_FALSE(summary.isDirty);
    EXPECT_FALSE(summary.isPendingMerge);
    EXPECT_EQ(summary.updatedAt, page.updatedAt);
    EXPECT_EQ(summary.jobStatus, "To template");
    EXPECT_TRUE(summary.canEdit);
    // The user's own rights on jobs include deleting, but the status "To template" grants only
    // "cru".
    EXPECT_FALSE(summary.canDelete);

    DrawingEntity changed = *drawings::get(store, page.id);
    ASSERT_TRUE(drawings::update(store, changed));
    ASSERT_TRUE(store.db.execute("insert into conflict (id) values (@Id)", {{"@Id", page.id}}));
    // The job misses this filter on each point: it was made long after 5, has status 1 and belongs
    // to another user. It is listed all the same once its summary knows of the conflict.
    const JobFilter others{.to = 5, .statuses = QList{2}, .users = QList{company.companyId}};
    EXPECT_EQ(*jobs::queryCount(store, others), 0);
    ASSERT_TRUE(jobs::updateSummary(store, job.id));
    EXPECT_EQ(*jobs::queryCount(store, others), 1);
    EXPECT_EQ(jobs::summaries(store, others)->size(), 1u) << "or nobody would be asked";
    summary = *jobs::summary(store, job.id);
    EXPECT_TRUE(summary.isDirty);
    EXPECT_TRUE(summary.isPendingMerge);
    EXPECT_EQ(summary.updatedAt, changed.updatedAt);
    EXPECT_EQ(summary.updatedByName, "Ada Stone");
}

} // namespace
