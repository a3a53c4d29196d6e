/*
 * Follows the photos and details of an open job from the store into memory and back. Photos are
 * put into the store directly, and the job sees them after loadPhotos(), which is called again
 * after each change made behind its back. Many tests let a load, a deletion or a failing disk
 * overlap with a save, and then compare the object in memory with the stored record. A photo
 * object may outlive its place in the list, because commands still hold it.
 */
#include "session/JobPhotos.h"

#include "OpenJob.h"
#include "cloud/AssetTransfer.h"
#include "model/entities/AssetEntity.h"
#include "session/JobDetailsContext.h"
#include "session/PhotoContext.h"
#include "storage/Assets.h"
#include "storage/Entities.h"
#include "storage/JobDetails.h"
#include "storage/Photos.h"

#include <QBuffer>
#include <QCoroTask>
#include <QPainter>
#include <QTest>

using namespace vardel;

namespace {

// The tests tell original and thumbnail apart by their size alone, so a black picture will do.
QByteArray jpeg(QSize size)
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::black);
    QBuffer buffer;
    image.save(&buffer, "jpg");
    return buffer.data();
}

MarkUp line(Point from, Point to)
{
    return {100, 50, 6, Qt::red, MarkUpPath{{}, {{from, to}}}};
}

// Each test gets a job of its own, with no photos until newPhoto() has stored some.
class JobPhotosTest : public testing::Test
{
protected:
    // Stores a photo with an original of 1000 x 500 and a thumbnail of 100 x 50. The open job does
    // not list it before the next load().
    QUuid newPhoto(const QString &name, QUuid page = {})
    {
        PhotoEntity photo(name);
        photo.assignedDrawing = page;
        EXPECT_TRUE(photos::create(open.company.store, open.id, photo, jpeg({1000, 500}), jpeg({100, 50})));
        return photo.id;
    }
    bool load() { return bool(QCoro::waitFor(open.job().photos.loadPhotos())); }
    const JobPhotos::List &all() { return open.job().photos.all(); }
    Response<PhotoEntity> stored(QUuid id) { return photos::get(open.company.store, id); }
    // Calls have to alternate between true and false, as each one renames the table that the other
    // has left behind.
    void breakDatabase(bool isBroken)
    {
        EXPECT_TRUE(open.company.db.execute(
            isBroken ? "alter table entity rename to elsewhere" : "alter table elsewhere rename to entity"));
    }

    OpenJob open;
};

TEST_F(JobPhotosTest, ComeWhenTheyAreAskedForAndKnowTheirPage)
{
    const auto page = open.job().createDrawingWithName({}, "Island");
    newPhoto("North", page->entity.id);
    // This page does not exist, so the photo is loaded with an empty page name.
    newPhoto("South", QUuid::createUuid());
    const QUuid strange = QUuid::createUuid();
    const QByteArray unknown = R"({"serializableMarkUps":[{"type":3}]})";
    open.company.insert(405, strange, {open.company.companyId, open.company.workId, open.id}, unknown);
    EXPECT_TRUE(all().empty());
    ASSERT_TRUE(load());
    ASSERT_EQ(all().size(), 2u);
    EXPECT_EQ(all()[0]->entity.assignedDrawingName, "Island (P1)");
    EXPECT_EQ(all()[1]->entity.assignedDrawingName, "");
    EXPECT_EQ(open.designer.popups.size(), 1) << "one that cannot be read is named";
    EXPECT_EQ(open.company.attributes(strange), unknown);

    // Commands that can be undone know their photo: it is the same one after a synchronisation.
    const auto first = all()[0];
    newPhoto("East");
    ASSERT_TRUE(load());
    EXPECT_EQ(all().size(), 3u);
    EXPECT_EQ(all()[0], first);

    // The record is removed in the store only, so it takes the next load to drop the photo from
    // the list. The object in `first` lives on, and its late save must not make the record active
    // again.
    ASSERT_TRUE(photos::remove(open.company.store, first->entity.id)); // by a synchronisation
    ASSERT_TRUE(load());
    first->save(false); // by a command that still has it
    EXPECT_TRUE(open.session->close());
    EXPECT_EQ(stored(first->entity.id)->status, EntityStatus::Deleted);

    breakDatabase(true);
    EXPECT_FALSE(load());
    // A failed load leaves the list as it was, with South and East.
    EXPECT_EQ(all().size(), 2u);
    // Four fits one notice for each of the three loads that met the unreadable photo, and one for
    // the load that failed.
    EXPECT_EQ(open.designer.popups.size(), 4);
    breakDatabase(false);
}

TEST_F(JobPhotosTest, AChangeDuringLoadingIsNotLost)
{
    const QUuid id = newPhoto("North");
    ASSERT_TRUE(load());
    // The load is begun but not awaited, so the change falls in between. What was read before it
    // must not overwrite the new description.
    auto loading = open.job().photos.loadPhotos();
    all()[0]->entity.description = "Window";
    all()[0]->save(true);
    ASSERT_TRUE(QCoro::waitFor(std::move(loading)));
    EXPECT_EQ(all()[0]->entity.description, "Window");
    ASSERT_TRUE(open.job().waitUntilSaved());
    EXPECT_EQ(stored(id)->description, "Window");
}

TEST_F(JobPhotosTest, WhatOthersChangedIsTakenOverUnlessSomethingIsNotStoredYet)
{
    const QUuid id = newPhoto("North");
    ASSERT_TRUE(load());
    const auto photo = all()[0];
    // Plays a change that came from elsewhere: the stored photo with new notes, together with the
    // revision it had before. The photo's own revision is emptied by the exchange.
    const auto take = [&](const QString &notes, EntityStatus status = EntityStatus::Active) {
        PhotoEntity theirs = *stored(id);
        const QUuid before = std::exchange(theirs.localRevision, QUuid());
        theirs.description = notes;
        theirs.status = status;
        ChangedPhoto changed{id, theirs, {{theirs.row(), before}}};
        open.job().photos.takeOver(changed);
    };
    take("Window");
    EXPECT_EQ(photo->entity.description, "Window");
    // From here on the photo has something to store, so "Door" is turned down as a whole. "Window"
    // and the mark-up are what reaches the disk.
    photo->entity.markUps = {line({0, 25}, {100, 25})};
    photo->save(false);
    take("Door");
    ASSERT_TRUE(open.job().waitUntilSaved());
    EXPECT_EQ(stored(id)->description, "Window");
    EXPECT_EQ(stored(id)->markUps.size(), 1u);

    // Everything is stored by now, so the deletion is taken over and the photo leaves the list.
    take("Door", EntityStatus::Deleted);
    EXPECT_TRUE(all().empty());
    photo->save(false); // a command that still has it
    ASSERT_TRUE(open.job().waitUntilSaved());
    EXPECT_EQ(stored(id)->status, EntityStatus::Deleted);
}

TEST_F(JobPhotosTest, OnlyOnePictureIsLarge)
{
    newPhoto("North"), newPhoto("South");
    ASSERT_TRUE(load());
    const auto first = all()[0], second = all()[1];
    first->updateThumbnail();
    first->updateOriginalImage();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    EXPECT_EQ(first->originalImageSize, QSize(1000, 500));
    ASSERT_EQ(first->originalImage.size(), QSize(1000, 500));
    ASSERT_EQ(first->thumbnail.size(), QSize(100, 50));
    // Asking for the second original lets go of the first, which keeps memory small; the first
    // thumbnail stays.
    second->updateOriginalImage();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    EXPECT_FALSE(second->originalImage.isNull());
    EXPECT_TRUE(first->originalImage.isNull());
    EXPECT_FALSE(first->thumbnail.isNull());

    const auto file = assets::query(open.company.store, second->entity.id, {EntityType::AssetJpgOriginal});
    // With the file gone the original cannot be read. The thumbnail takes its place, and the empty
    // originalImageSize shows that it is not the real one.
    ASSERT_TRUE(open.company.store.files.remove(file->front()));
    second->updateOriginalImage();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    EXPECT_EQ(second->originalImage.size(), QSize(100, 50)) << "the thumbnail is better than nothing";
    EXPECT_TRUE(second->originalImageSize.isEmpty());
}

TEST_F(JobPhotosTest, OneThatIsBroughtBackWhileItsPictureIsAwaitedGetsIt)
{
    const QUuid id = newPhoto("North");
    ASSERT_TRUE(load());
    bool isFree = false; // until then pictures wait
    // Keeps the queue busy so that the requests for pictures pile up behind it. `isFree` is
    // captured by reference, so the test has to wait for the idle queue before it ends.
    open.session->work.add("busy", [&](std::stop_token) -> QCoro::Task<> {
        while (!isFree)
            co_await QCoro::sleepFor(std::chrono::milliseconds(1));
    });
    const auto before = all()[0];
    before->updateThumbnail();
    // Loading after the removal drops the photo, and loading after its return lists it again. The
    // request made through `before` is still waiting then, and must not stand in for the one that
    // follows.
    ASSERT_TRUE(photos::remove(open.company.store, id) && load());
    ASSERT_TRUE(entities::setPathStatus(open.company.store, id, EntityStatus::Active) && load());
    all()[0]->updateThumbnail();
    isFree = true;
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    EXPECT_FALSE(all()[0]->thumbnail.isNull());
}

TEST_F(JobPhotosTest, ADeletedPhotoStaysDeleted)
{
    const QUuid id = newPhoto("North");
    ASSERT_TRUE(load());
    const auto photo = all()[0];
    breakDatabase(true);
    EXPECT_FALSE(QCoro::waitFor(open.job().photos.deletePhoto(photo)));
    // A deletion that failed must not leave the photo marked as having something to store.
    EXPECT_FALSE(photo->saver.isBusy()) << "it did not change";
    EXPECT_EQ(open.designer.popups.size(), 1);

    // The change is made while the deletion is under way. As both fail, the photo has to stay with
    // its change unsaved.
    auto deletion = open.job().photos.deletePhoto(photo);
    photo->entity.description = "Window";
    photo->save(false);
    EXPECT_FALSE(QCoro::waitFor(std::move(deletion)));
    EXPECT_TRUE(QTest::qWaitFor([&] { return photo->saver.isUnsaved(); }));
    breakDatabase(false);
    open.job().save(); // all that could not be stored goes along
    EXPECT_TRUE(QTest::qWaitFor([&] { return stored(id)->description == "Window"; }));

    // This save is begun just before the deletion, which has to have the last word.
    photo->save(false);
    EXPECT_TRUE(QCoro::waitFor(open.job().photos.deletePhoto(photo)));
    photo->save(false); // a command that still has it
    EXPECT_TRUE(open.session->close());
    EXPECT_TRUE(all().empty());
    EXPECT_EQ(stored(id)->status, EntityStatus::Deleted);
}

TEST_F(JobPhotosTest, WhatCouldNotBeStoredIsStoredOnLeaving)
{
    const QUuid id = newPhoto("North");
    ASSERT_TRUE(load());
    breakDatabase(true);
    all()[0]->entity.description = "Window";
    all()[0]->save(false);
    // Closing fails as long as the change cannot be stored. The second close below stores it
    // without another save of the photo.
    EXPECT_FALSE(open.session->close());
    ASSERT_TRUE(QTest::qWaitFor([&] { return !open.designer.popups.isEmpty(); }));
    breakDatabase(false);
    EXPECT_TRUE(open.session->close());
    EXPECT_EQ(stored(id)->description, "Window");
}

TEST_F(JobPhotosTest, WhatCouldNotBeStoredStaysWhenPhotosAreReadAgain)
{
    const QUuid id = newPhoto("North");
    ASSERT_TRUE(load());
    // The trigger blocks updates only, so photos can still be read, unlike with breakDatabase().
    const char *full = "create trigger full before update on entity begin select raise(abort, 'full'); end";
    ASSERT_TRUE(open.company.db.execute(full));
    all()[0]->entity.markUps = {line({0, 25}, {100, 25})};
    all()[0]->save(false);
    // The load succeeds with a record that lacks the mark-up. The unsaved one in memory has to
    // win.
    ASSERT_TRUE(load());
    EXPECT_FALSE(open.session->isSaved());
    EXPECT_EQ(all()[0]->entity.markUps.size(), 1u);
    ASSERT_TRUE(open.company.db.execute("drop trigger full"));
    // Now the load overlaps with a save that works. It may have read the record from before that
    // save, and still must not take the mark-up away.
    auto loading = open.job().photos.loadPhotos();
    open.job().save(); // all that could not be stored goes along
    ASSERT_TRUE(QCoro::waitFor(std::move(loading)));
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.session->isSaved(); }));
    EXPECT_EQ(all()[0]->entity.markUps.size(), 1u);
    EXPECT_EQ(stored(id)->markUps.size(), 1u);
}

TEST_F(JobPhotosTest, WhatWaitsIsStoredOnceAPhotoOrDetailsWere)
{
    newPhoto("North");
    ASSERT_TRUE(load());
    // The photo left unsaved is not saved again by the test. Adding another photo, and in the
    // second round saving details, has to take it along.
    for (const bool isPhoto : {true, false}) {
        breakDatabase(true);
        all()[0]->save(false);
        ASSERT_TRUE(QTest::qWaitFor([&] { return !open.session->isSaved(); }));
        breakDatabase(false);
        if (isPhoto)
            open.job().photos.addPhoto(*stored(newPhoto("South")));
        else
            EXPECT_TRUE(JobDetailsContext(open.job(), {}).save());
        EXPECT_TRUE(QTest::qWaitFor([&] { return open.session->isSaved(); })) << isPhoto;
    }
}

TEST_F(JobPhotosTest, DetailsAreThoseThatTheJobNames)
{
    // A job without an id for its details gets an empty object and not null.
    EXPECT_TRUE(open.job().jobDetails()->entity.id.isNull()) << "nobody has begun them";
    JobDetailsContext made(open.job(), {});
    ASSERT_TRUE(made.save());
    open.job().entity.jobDetailsId = made.entity.id;
    const auto details = open.job().jobDetails();
    ASSERT_TRUE(details);
    details->entity.account = Category{"Account", {}};
    EXPECT_TRUE(details->save());
    // While the job names the same id the same object is returned, so changes made through it are
    // not lost.
    EXPECT_EQ(open.job().jobDetails(), details);
    EXPECT_TRUE(jobDetails::get(open.company.store, made.entity.id)->account);

    const QUuid strange = QUuid::createUuid();
    open.company.insert(404, strange, {open.company.companyId, open.company.workId, open.id}, "{");
    open.job().entity.jobDetailsId = strange;
    // Details that cannot be read give null and a notice, so that empty ones are not taken for
    // them.
    EXPECT_EQ(open.job().jobDetails(), nullptr);
    EXPECT_EQ(open.designer.popups.size(), 1);
}

} // namespace
