/*
 * Checks that copying, moving and importing jobs and their parts leaves no reference to the wrong
 * job. SetUp stores a job whose photo, details, layout and page order all name the same page by
 * id. A clone must replace that id wherever it occurs, while moves and imports that fail must
 * leave the store as it was. The results are read back through the storage functions and not taken
 * from the returned values alone.
 */
#include "StoredCompany.h"
#include "model/elements/LineElement.h"
#include "model/entities/AssetEntity.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/JobDetailsEntity.h"
#include "model/entities/JobEntity.h"
#include "model/entities/LayoutEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Assets.h"
#include "storage/Drawings.h"
#include "storage/JobDetails.h"
#include "storage/Jobs.h"
#include "storage/Layouts.h"
#include "storage/Photos.h"

using namespace vardel;

namespace {

// A kitchen with two pages, a photo of the second, and details that name it.
class CopiesTest : public testing::Test
{
protected:
    // The pages are created first because the other parts take the id of the wall page. The job is
    // updated last, when the ids of its pages and details are known.
    void SetUp() override
    {
        job.name = "Kitchen";
        job.edgeStyleSetId = company.stylesId;
        ASSERT_TRUE(jobs::create(store, job));
        for (DrawingEntity *page : {&island, &wall}) {
            page->addElement(std::make_shared<LineElement>(Point{0, 0}, Point{10, 20}));
            ASSERT_TRUE(drawings::create(store, job, *page));
        }
        photo.assignedDrawing = wall.id;
        ASSERT_TRUE(photos::create(store, job.id, photo, "large", "small"));
        Property pages{PropertyValueType::DrawingIds, QList{wall.id}};
        details.jobInfo = Category{"JobInfo", {{"drawings", pages}}};
        ASSERT_TRUE(jobDetails::create(store, job, details));
        const auto shape = std::make_shared<SlabShapeElement>();
        shape->jobDrawingUuid = wall.id;
        layout.unassignedSlabShapes = {shape};
        ASSERT_TRUE(layouts::create(store, job, layout));
        // The wall comes first although the island was created first, so a copy that merely
        // followed creation order would be noticed.
        job.drawingSequence = {wall.id, island.id};
        job.jobDetailsId = details.id;
        ASSERT_TRUE(jobs::update(store, job));
    }

    StoredCompany company;
    Store &store = company.store;
    JobEntity job;
    DrawingEntity island, wall;
    PhotoEntity photo{"North wall"};
    JobDetailsEntity details;
    LayoutEntity layout;
};

TEST_F(CopiesTest, ACopiedJobRefersToItsOwnParts)
{
    // The callback changes the copy before it is stored, so the new name is read back below while
    // the original keeps its own.
    const auto cloned = jobs::clone(store, job.id, [](JobEntity &copy) { copy.name = "Pantry"; });
    ASSERT_TRUE(cloned) << cloned.message.toStdString();
    const Response<JobEntity> copy = jobs::get(store, cloned->job.id);
    EXPECT_EQ(copy->name, "Pantry");
    EXPECT_EQ(jobs::get(store, job.id)->name, "Kitchen");
    EXPECT_EQ(copy->path, job.path);
    EXPECT_EQ(jobs::summary(store, copy->id)->drawingCount, 2);

    ASSERT_EQ(copy->drawingSequence.size(), 2);
    // The sequence was wall, island, so index 0 is the copy of the wall. The layout, photo and
    // details below must name this id.
    const QUuid wallCopy = copy->drawingSequence[0];
    EXPECT_NE(wallCopy, wall.id);
    EXPECT_EQ(drawings::get(store, wallCopy)->elements.size(), 1u);
    EXPECT_EQ(parentIdOfPath(drawings::get(store, copy->drawingSequence[1])->path), copy->id);

    const LayoutEntity layoutCopy = layouts::query(store, copy->id)->front();
    EXPECT_EQ(layoutCopy.unassignedSlabShapes[0]->jobDrawingUuid, wallCopy);

    const PhotoEntity photoCopy = photos::query(store, copy->id)->front();
    EXPECT_EQ(photoCopy.assignedDrawing, wallCopy);
    EXPECT_EQ(assets::query(store, photoCopy.id, {EntityType::AssetJpgOriginal})->front().content, "large");

    JobDetailsEntity detailsCopy = *jobDetails::get(store, copy->jobDetailsId);
    EXPECT_EQ(std::get<QList<QUuid>>(detailsCopy.jobInfo->properties[0].second.value), QList{wallCopy});
    // Emptying the details of the copy shows that the two jobs do not share one details row.
    detailsCopy.jobInfo.reset();
    ASSERT_TRUE(jobDetails::update(store, detailsCopy));
    EXPECT_TRUE(jobDetails::get(store, details.id)->jobInfo); // the original's are its own
}

TEST_F(CopiesTest, ACopyLeavesOutWhatIsDeletedOrNotHere)
{
    ASSERT_TRUE(drawings::remove(store, island.id));
    // Only the file goes; the row of the photo stays. The clone therefore still meets the photo,
    // counts it as missing and leaves it out.
    ASSERT_TRUE(store.files.remove(assets::query(store, photo.id, {EntityType::AssetJpgOriginal})->front()));
    const auto copy = jobs::clone(store, job.id);
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->missingPhotos, 1);
    EXPECT_EQ(*drawings::queryCount(store, copy->job.id), 1);
    EXPECT_EQ(*photos::queryCount(store, copy->job.id), 0);
}

TEST_F(CopiesTest, PagesMoveToAnotherJobAllOrNone)
{
    JobEntity other;
    other.edgeStyleSetId = company.stylesId;
    ASSERT_TRUE(jobs::create(store, other));
    // The lists hold an id that is no drawing, a page named twice and a null id. They all begin
    // with a valid page, so a move that stopped halfway would show in the count below.
    for (const QList<QUuid> &ids :
         {QList{wall.id, photo.id}, QList{wall.id, wall.id}, QList{wall.id, QUuid()}})
        EXPECT_FALSE(drawings::copy(store, job.id, other.id, ids, true));
    EXPECT_EQ(*drawings::queryCount(store, job.id), 2);

    const auto moved = drawings::copy(store, job.id, other.id, {wall.id, island.id}, true);
    ASSERT_TRUE(moved);
    EXPECT_EQ(*drawings::queryCount(store, job.id), 0);
    // A move leaves the old pages behind as deleted rows; the other job gets pages of its own.
    EXPECT_EQ(*drawings::queryCount(store, job.id, {EntityStatus::Deleted}), 2);
    EXPECT_EQ(drawings::get(store, moved->first())->elements.size(), 1u);
    EXPECT_EQ(*drawings::queryCount(store, other.id), 2);
    // The list names the wall first, but the island is the older page. Creation times carried over
    // from the originals would fail here, so the new ones must follow the list.
    const auto ageOf = [&](QUuid page) { return drawings::get(store, page)->createdAt; };
    EXPECT_LT(ageOf(moved->first()), ageOf(moved->last())); // by which others order them

    const auto copied = jobDetails::copy(store, job.id, other.id, details.id);
    ASSERT_TRUE(copied);
    EXPECT_EQ(parentIdOfPath(copied->path), other.id);
}

TEST_F(CopiesTest, AnImportedJobKeepsItsIdsOrLeavesNothing)
{
    JobEntity imported;
    imported.id = QUuid::createUuid();
    imported.edgeStyleSetId = company.stylesId;
    DrawingEntity page;
    page.id = QUuid::createUuid();
    // The new page comes before the one that exists, so the import fails after a valid row.
    // Neither the job nor that page may remain.
    EXPECT_FALSE(jobs::import(store, imported, {page.row(), wall.row()})); // one is there already
    EXPECT_FALSE(jobs::get(store, imported.id));
    EXPECT_FALSE(drawings::get(store, page.id));

    ASSERT_TRUE(jobs::import(store, imported, {page.row()}));
    EXPECT_EQ(drawings::query(store, imported.id)->front().id, page.id);
    EXPECT_EQ(jobs::summary(store, imported.id)->drawingCount, 1);

    EXPECT_EQ(*jobs::queryModifiedCount(store), 2);
    // This makes the imported job look synchronised. Both assignments read the old row, so
    // revision receives the former local_revision although that is cleared in the same statement.
    // The count of modified jobs then falls from 2 to 1.
    ASSERT_TRUE(store.db.execute(
        "update entity set revision = local_revision, local_revision = @None where id = @Id",
        {{"@None", QUuid()}, {"@Id", imported.id}}));
    EXPECT_EQ(*jobs::queryModifiedCount(store, 3), 1);
}

} // namespace
