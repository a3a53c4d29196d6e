/*
 * Stores photos and checks both places they live in, the rows of the database and the image files
 * in the folder of the store. A photo made by newPhoto has two images of five bytes each, so the
 * expected numbers of files and bytes follow from the number of photos. Revisions, ages and rights
 * are set by hand to reach states that would otherwise take a cloud or days of waiting.
 */
#include "storage/Photos.h"

#include "StoredCompany.h"
#include "core/JsonText.h"
#include "model/entities/AssetEntity.h"
#include "model/entities/JobEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Assets.h"
#include "storage/Jobs.h"

#include <QDirIterator>
#include <csignal>
#include <sys/resource.h>

using namespace vardel;

namespace {

const QList<EntityType> kImages{EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail};

class PhotosTest : public testing::Test
{
protected:
    JobEntity newJob()
    {
        JobEntity job;
        job.edgeStyleSetId = company.stylesId;
        EXPECT_TRUE(jobs::create(store, job));
        return job;
    }
    PhotoEntity newPhoto(const JobEntity &job)
    {
        PhotoEntity photo("North wall");
        const Response<> made = photos::create(store, job.id, photo, "large", "small");
        EXPECT_TRUE(made) << made.message.toStdString();
        return photo;
    }
    int countFiles()
    {
        int count = 0;
        for (QDirIterator it(store.files.folder(), QDir::Files, QDirIterator::Subdirectories); it.hasNext();
             ++count)
            it.next();
        return count;
    }
    int countRows() { return store.db.value("select count(*) from entity")->toInt(); }

    StoredCompany company;
    Store &store = company.store;
    // Made by newJob, which uses company and store, so it has to stay below both.
    const JobEntity job = newJob();
};

TEST_F(PhotosTest, APhotoHasTwoImagesInTheFolderOfItsCompany)
{
    const PhotoEntity photo = newPhoto(job);
    EXPECT_EQ(photos::get(store, photo.id)->name, "North wall");
    EXPECT_EQ(*photos::queryCount(store, job.id), 1);

    const auto images = assets::query(store, photo.id, kImages);
    ASSERT_TRUE(images);
    ASSERT_EQ(images->size(), 2u);
    for (const AssetEntity &image : *images) {
        EXPECT_EQ(image.content, image.typeId == EntityType::AssetJpgOriginal ? "large" : "small");
        EXPECT_EQ(image.checksum.size(), 44);
        // The folder is the company's id without hyphens, the file name the image's own id with
        // them.
        EXPECT_TRUE(QFile::exists(company.folder.filePath(
            "Store/0000000000000000000000000000000b/" + StoredCompany::text(image.id) + ".jpg")));
    }

    ASSERT_TRUE(photos::remove(store, photo.id));
    EXPECT_EQ(photos::query(store, job.id)->size(), 0u);
    EXPECT_EQ(assets::query(store, photo.id, kImages)->size(), 0u);
    // remove only marks the rows, so an image that query no longer lists can still be had by its
    // id.
    EXPECT_EQ(assets::get(store, images->front().id)->status, EntityStatus::Deleted);
}

TEST_F(PhotosTest, AFailureLeavesNothingBehind)
{
    const int rows = countRows();
    PhotoEntity photo("North wall");
    EXPECT_FALSE(photos::create(store, QUuid::createUuid(), photo, "large", "small"));
    EXPECT_FALSE(photos::create(store, job.id, photo, "large", ""));
    // The arguments are fine this time and the database refuses the row of one image type, so
    // whatever create had written by then has to be undone, files included.
    ASSERT_TRUE(store.db.execute("create trigger full before insert on entity when new.type_id = 2001 "
                                 "begin select raise(abort, 'disk full'); end"));
    EXPECT_FALSE(photos::create(store, job.id, photo, "large", "small"));
    EXPECT_TRUE(photo.id.isNull());
    EXPECT_EQ(countRows(), rows);
    EXPECT_EQ(countFiles(), 0);
}

TEST_F(PhotosTest, CopiesAndMovesTakeTheImagesAlong)
{
    const JobEntity target = newJob();
    const PhotoEntity first = newPhoto(job), second = newPhoto(job);
    const auto copied = photos::copy(store, job.id, target.id, {second.id, first.id});
    ASSERT_TRUE(copied) << copied.message.toStdString();
    const auto moved = photos::copy(store, job.id, target.id, {first.id}, true);
    ASSERT_TRUE(moved);
    EXPECT_EQ(*photos::queryCount(store, job.id), 1);
    EXPECT_EQ(*photos::queryCount(store, target.id), 3);
    for (QUuid id : *copied + *moved)
        EXPECT_EQ(assets::query(store, id, kImages)->size(), 2u);

    // A copy that lacks its image would be worth nothing.
    const AssetEntity image = assets::query(store, second.id, kImages)->front();
    ASSERT_TRUE(store.files.remove(image));
    EXPECT_FALSE(assets::get(store, image.id));
    EXPECT_FALSE(photos::copy(store, job.id, target.id, {second.id}, true));
    EXPECT_FALSE(photos::copy(store, job.id, target.id, {second.id, first.id}));
    EXPECT_FALSE(photos::copy(store, job.id, target.id, {target.id}));
    EXPECT_EQ(*photos::queryCount(store, job.id), 1);
    EXPECT_EQ(*photos::queryCount(store, target.id), 3);
    // Two photos, two copies and the moved one make ten files, less the one removed above. A move
    // makes new files and leaves those of the original in place, or there would be two fewer.
    EXPECT_EQ(countFiles(), 9);
}

TEST_F(PhotosTest, RowsFromOutsideNameNoOtherFiles)
{
    const QString root(32, 'a');
    // Each case spoils one part: an extension that climbs out of the folder, is empty or ends in a
    // line break, or a path that climbs, has 33 characters or is empty.
    const struct {
        QString path, extension;
    } cases[] = {{root, "../../x"},    {root, ""},          {root, "jpg\n"},
                 {"../../etc", "jpg"}, {root + "a", "jpg"}, {"", "jpg"}};
    for (const auto &[path, extension] : cases) {
        AssetEntity asset;
        asset.path = path;
        asset.fileExtension = extension;
        EXPECT_EQ(store.files.path(asset), QString());
        EXPECT_FALSE(store.files.save(asset, "x"));
        EXPECT_FALSE(store.files.remove(asset));
    }
    EXPECT_EQ(countFiles(), 0);
}

TEST_F(PhotosTest, AFullDiskRefusesAPhotoAndLeavesNoEmptyFile)
{
    rlimit before;
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &before), 0);
    // A write beyond the limit raises SIGXFSZ, which would end the test program. Once the signal
    // is ignored, the write fails with an error instead.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    // The hard limit stays as it was, since a process without privileges could not raise it again.
    const rlimit full{100, before.rlim_max};
    AssetEntity asset(EntityType::AssetJpgOriginal);
    asset.path = QString(32, 'a');
    asset.fileExtension = "jpg";
    setrlimit(RLIMIT_FSIZE, &full);
    const bool isSaved = store.files.save(asset, QByteArray(10'000, 'x'));
    // Lifted before anything is checked, because it holds for all files this process writes, a log
    // included.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_FALSE(isSaved);
    EXPECT_FALSE(store.files.exists(asset));
}

TEST_F(PhotosTest, OldFilesGoOnceTheCloudHasThem)
{
    const PhotoEntity sent = newPhoto(job), unsent = newPhoto(job), recent = newPhoto(job);
    // A revision makes a row look sent. An image has the id of its photo in its path, so this
    // leaves out the images of unsent.
    ASSERT_TRUE(store.db.execute(
        "update entity set revision = id where path not like @Unsent",
        {{"@Unsent", '%' + formatCanonical(unsent.id)}}));
    for (const PhotoEntity &photo : {sent, unsent}) {
        const auto images = assets::query(store, photo.id, kImages);
        for (const AssetEntity &image : *images) {
            QFile file(store.files.path(image));
            ASSERT_TRUE(file.open(QFile::ReadWrite));
            ASSERT_TRUE(
                file.setFileTime(QDateTime::currentDateTime().addDays(-46), QFile::FileModificationTime));
        }
    }
    const auto isInCloud = [](const AssetEntity &) { return true; };
    // 0 days removes nothing. With 45, the two files of sent go, being 46 days old; unsent is as
    // old but has no revision, and recent has one but is new, which leaves 6 - 2 = 4.
    ASSERT_TRUE(assets::removeOldFiles(store, 0, isInCloud));
    EXPECT_EQ(countFiles(), 6);
    ASSERT_TRUE(assets::removeOldFiles(store, 45, isInCloud));
    EXPECT_EQ(countFiles(), 4);
    EXPECT_TRUE(assets::query(store, unsent.id, kImages));

    const auto local = assets::countLocalPhotos(store);
    ASSERT_TRUE(local);
    EXPECT_EQ(local->count, 2);
    EXPECT_EQ(local->unsent, 1);
    // Two photos of 5 + 5 bytes are left. removeLocalPhotos does not look at the age, so recent
    // goes as well and only the two files of unsent stay.
    EXPECT_EQ(local->bytes, 20);
    ASSERT_TRUE(assets::removeLocalPhotos(store, isInCloud));
    EXPECT_EQ(countFiles(), 2);
    EXPECT_TRUE(assets::query(store, unsent.id, kImages));
}

TEST_F(PhotosTest, AJobIsUnsentWhileAFileOfItWaitsHere)
{
    const auto unsent = [this] { return assets::queryUnsentJobs(store)->size(); };
    newPhoto(job);
    const PhotoEntity lost = newPhoto(newJob()), deleted = newPhoto(newJob());
    EXPECT_EQ(unsent(), 3u);
    ASSERT_TRUE(store.db.execute(
        "update entity set updated_at = @Then",
        {{"@Then", ticksOf(QDateTime::currentDateTime().addDays(-8))}}));
    EXPECT_EQ(unsent(), 0u) << "nobody wants them to go up";
    // Image rows in entity no longer counted at an age of eight days, but the same rows in asset
    // do.
    ASSERT_TRUE(store.db.execute("insert into asset select * from entity where type_id in (2000, 2001)"));
    EXPECT_EQ(unsent(), 3u);
    // A photo without its files has nothing left to send and a deleted one need not go, so one job
    // of three remains.
    const auto images = assets::query(store, lost.id, kImages);
    for (const AssetEntity &image : *images)
        ASSERT_TRUE(store.files.remove(image));
    ASSERT_TRUE(photos::remove(store, deleted.id));
    ASSERT_EQ(unsent(), 1u);
    EXPECT_EQ(assets::queryUnsentJobs(store)->front().id, job.id);

    // Type 400 had "crud" at the end of its list and is left with "c", while 301 gets "r". The
    // "crude" further up does not match, as the pattern starts and ends the word with a quote.
    // Rights are kept in memory, so signIn has to follow.
    ASSERT_TRUE(store.db.execute( // takes the right to read jobs
        "update entity set attributes = replace(attributes, '\"crud\"}]', "
        "'\"c\"},{\"id\":301,\"permissions\":\"r\"}]') where type_id = 10"));
    company.signIn();
    EXPECT_EQ(unsent(), 0u);
}

TEST_F(PhotosTest, AJobIsUnsentWhileNotesOnASentPhotoWaitHere)
{
    const auto unsent = [this] { return assets::queryUnsentJobs(store)->size(); };
    const QUuid id = newPhoto(job).id;
    // SQL takes the old values on the right-hand side, so revision receives the local one before
    // that is cleared, as if the photo had been sent.
    ASSERT_TRUE(store.db.execute(
        "update entity set revision = local_revision, local_revision = @None", {{"@None", QUuid()}}));
    EXPECT_EQ(unsent(), 0u);
    PhotoEntity photo = *photos::get(store, id);
    photo.description = "Gap";
    ASSERT_TRUE(photos::update(store, photo));
    EXPECT_EQ(unsent(), 1u);
}

} // namespace
