/*
 * Checks how a conflict between the stored version of an entity and the cloud's is shown and
 * settled. SetUp stores a job with one drawing, then copies both rows into the conflict table and
 * changes the copies, so entity holds the local side and conflict the cloud's. The tests read the
 * two sides back through conflicts, resolve them, and look at the outcome through drawings and
 * jobs.
 */
#include "storage/Conflicts.h"

#include "StoredCompany.h"
#include "model/entities/DrawingEntity.h"
#include "storage/Drawings.h"
#include "storage/Jobs.h"

using namespace vardel;

namespace {

class ConflictsTest : public testing::Test
{
protected:
    void SetUp() override
    {
        job.name = "Kitchen";
        job.edgeStyleSetId = company.stylesId;
        ASSERT_TRUE(jobs::create(store, job));
        page.name = "Mine";
        ASSERT_TRUE(drawings::create(store, job, page));
        // As a synchronisation leaves it.
        ASSERT_TRUE(
            store.db.execute("insert into conflict select * from entity where type_id in (400, 401)"));
        // Without a where clause this changes both copied rows. The name goes into the column and
        // the JSON alike, so neither still holds the local one.
        ASSERT_TRUE(store.db.execute(
            "update conflict set name = 'Theirs', attributes = '{\"name\":\"Theirs\"}', revision = @Cloud, "
            "local_revision = @None",
            {{"@Cloud", cloudRevision}, {"@None", QUuid()}}));
    }
    int countConflicts() { return int(conflicts::query(store, job.id)->conflicts.size()); }

    StoredCompany company;
    Store &store = company.store;
    JobEntity job;
    DrawingEntity page;
    const QUuid cloudRevision = QUuid::createUuid();
};

TEST_F(ConflictsTest, ShowBothVersions)
{
    const auto all = conflicts::query(store, job.id);
    ASSERT_TRUE(all);
    EXPECT_EQ(all->conflicts.size(), 2u);
    EXPECT_EQ(all->localJob->name, "Kitchen");
    const auto onPage = conflicts::query(store, page.id);
    ASSERT_EQ(onPage->conflicts.size(), 1u);
    EXPECT_EQ(onPage->conflicts[0].cloud.name, "Theirs");
    EXPECT_EQ(onPage->conflicts[0].local.name, "Mine");
    EXPECT_FALSE(onPage->localJob);
    EXPECT_EQ(conflicts::get(store, page.id)->cloud.name, "Theirs");
    EXPECT_FALSE(conflicts::get(store, company.stylesId));
}

TEST_F(ConflictsTest, AreResolvedAsTheUserDecides)
{
    const struct {
        Resolution resolution;
        const char *name;
        bool isDirty;
        int pages;
    } cases[] = {
        {Resolution::KeepLocal, "Mine", true, 1},
        {Resolution::KeepCloud, "Theirs", false, 1},
        {Resolution::KeepBoth, "Theirs", false, 2},
    };
    for (const auto &[resolution, name, isDirty, pages] : cases) {
        // It is never committed, so its end rolls the resolution back and the next case starts
        // with the same two conflicts.
        Database::Transaction undone(store.db);
        ASSERT_TRUE(conflicts::resolve(store, page.id, resolution));
        const DrawingEntity kept = *drawings::get(store, page.id);
        EXPECT_EQ(kept.name, name);
        // Even a kept local version takes over the cloud's revision; it then stays dirty on top of
        // it.
        EXPECT_EQ(kept.revision, cloudRevision);
        EXPECT_EQ(kept.isDirty(), isDirty);
        EXPECT_EQ(*drawings::queryCount(store, job.id), pages);
        // Of the two conflicts the job's remains, and a second resolve of the page finds none.
        EXPECT_EQ(countConflicts(), 1);
        EXPECT_FALSE(conflicts::resolve(store, page.id, resolution));
    }
}

TEST_F(ConflictsTest, AJobIsNeverKeptTwice)
{
    // A refused resolution must leave both conflicts and the local job as they were.
    EXPECT_FALSE(conflicts::resolve(store, job.id, Resolution::KeepBoth));
    EXPECT_FALSE(conflicts::resolve(store, job.id, Resolution::None));
    EXPECT_EQ(countConflicts(), 2);
    EXPECT_EQ(jobs::get(store, job.id)->name, "Kitchen");
}

} // namespace
