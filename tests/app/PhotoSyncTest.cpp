/*
 * Sends photos of a job to the cloud and fetches what others changed, while the user leaves the
 * page, changes company, signs out or closes the program. The fixture stores photos that were not
 * sent yet; openPhotos has to come before press, which starts the transfer and returns while it
 * runs. The cloud delays chosen requests, so that the tests can act in the middle of a transfer.
 * Afterwards they compare the files in the store with those in the cloud and count the warnings.
 */
#include "app/Program.h"

#include "cloud/AssetTransfer.h"
#include "core/TextOf.h"
#include "model/entities/AssetEntity.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "storage/Entities.h"
#include "storage/Photos.h"

#include <QBuffer>
#include <QSignalSpy>

namespace vardel {

// Photos of a job that travel for a while, since their user pressed "Sync" on their page.
class PhotoSyncTest : public ProgramWithJob
{
protected:
    void SetUp() override
    {
        ProgramWithJob::SetUp();
        // Each photo has two files, which makes 80. The number in the large one lets a test pick
        // out the request of a single photo by its body.
        for (int i = 0; i < 40; ++i) {
            PhotoEntity photo("Wall");
            ASSERT_TRUE(photos::create(store(), job.id, photo, "large " + QByteArray::number(i), "small"));
        }
        ASSERT_EQ(files().size(), 80u);
    }
    std::vector<AssetEntity> files()
    {
        return *entities::list<AssetEntity>(
            store(),
            {.parentId = job.id,
             .types = {EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail},
             .isDeep = true});
    }
    bool areAllInCloud()
    {
        // Asks the cloud itself about each file, so a local note that a file was sent is not
        // enough.
        const assets::IsInCloud isInCloud = assets::askingCloud(app->shell().services.cloud, store());
        return std::ranges::all_of(files(), isInCloud);
    }
    void openPhotos()
    {
        app->shell().openJob(job.id.toString());
        app->shell().showDesigner("photos");
        ASSERT_TRUE(ui->item("syncPhotos"));
    }
    void press()
    {
        ui->click("syncPhotos");
        // Checked without waiting: the state has to be set as soon as the click is handled.
        ASSERT_TRUE(app->shell().isSyncingPhotos());
    }
    // Taking the calls also clears them, so each call of this method covers only the uploads since
    // the one before.
    std::vector<QString> sentFiles()
    {
        std::vector<QString> paths;
        for (const DevCloud::Call &call : cloud.takeCalls())
            if (call.method == "POST" && call.path.contains("/asset/"))
                paths.push_back(call.path);
        return paths;
    }
};

TEST_F(PhotoSyncTest, AllGoUpThoughTheirPageIsLeftAndNobodyWaits)
{
    Shell &shell = app->shell();
    const QSignalSpy warnings(&shell, &Shell::warned);
    // Four uploads that take a second each keep the transfer going during the steps below.
    cloud.disturb({.request = "/asset/", .delayMs = 1000, .times = 4});
    openPhotos();
    press();
    ui->click("home");
    ASSERT_TRUE(isHome());
    const QDateTime lastSync = shell.lastSync();
    ui->click("sync");
    EXPECT_TRUE(QTest::qWaitFor([&] { return shell.lastSync() > lastSync; }) && isIdle());
    // Copied, as the company in the store is replaced by the change that follows.
    const QUuid first = store().user->company->id;
    for (const UserCompany &company : store().user->user.companies)
        if (company.id != first)
            emit shell.activateCompany(company.id);
    EXPECT_TRUE(QTest::qWaitFor([&] { return store().user->company->id != first; }) && isIdle());
    // isIdle was true just before, so photos on their way do not count as work in the background.
    EXPECT_TRUE(shell.isSyncingPhotos()) << "they still travel";
    EXPECT_EQ(ui->item("syncState")->property("text"), textOf("Home_Syncing"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !shell.isSyncingPhotos(); }, kPatience));
    // As many uploads as files, and all files in the cloud: none was sent twice.
    EXPECT_EQ(sentFiles().size(), 80u);
    EXPECT_TRUE(areAllInCloud());
    EXPECT_EQ(warnings.count(), 0);
}

TEST_F(PhotoSyncTest, WhatOthersChangedArrivesWhereverOneIsByThen)
{
    Shell &shell = app->shell();
    const auto goHome = [&] {
        ui->click("home");
        ASSERT_TRUE(isHome());
    };
    const auto isDone = [&] { return QTest::qWaitFor([&] { return !shell.isSyncingPhotos(); }, kPatience); };
    const struct {
        const char *place;
        std::function<void()> go;
    } cases[]
        = {{"another page of the job", [&] { shell.showDesigner("templating"); }},
           {"home", goHome},
           {"the job, opened anew",
            [&] {
                goHome();
                openPhotos();
            }},
           {"another job", [&] {
                goHome();
                shell.openJob(jobs::summaries(store())->back().id.toString());
            }}};
    // One complete transfer first, so that the cloud knows the photos it is to change below.
    openPhotos();
    press();
    ASSERT_TRUE(isDone());
    std::vector<PhotoEntity> all = *photos::query(store(), job.id);
    std::ranges::sort(all, {}, &PhotoEntity::id); // as the cloud lists them
    auto next = all.begin();
    for (const auto &[place, go] : cases) {
        SCOPED_TRACE(place);
        if (!isOn("home", 0))
            goHome();
        openPhotos();
        // They are so large that each comes by itself. What is open is asked for twice: then, between the
        // two, the user goes.
        const QByteArray much = R"("attributes":{"much":")" + QByteArray(2 << 20, 'x') + '"';
        // Two neighbours in the sorted list for each case. The marked one comes first, so it has
        // arrived by the time the request for the deleted one is held.
        const QUuid marked = next++->id, deleted = next++->id;
        cloud.edit(
            marked.toString(QUuid::WithoutBraces),
            R"({"description":"Gap",)" + much + R"(,"serializableMarkUps":[{"type":32,"text":"Sink"}]}})");
        cloud.edit(deleted.toString(QUuid::WithoutBraces), R"({"status":10,)" + much + "}}");
        std::atomic<bool> isHalfDone = false;
        // Set up twice, for one request each: the first lets the first request for this photo
        // through without delay, the second holds the next one for a second and reports that it
        // has come.
        DevCloud::Disturbance late{
            .request = "sync/batch", .body = deleted.toByteArray(QUuid::WithoutBraces), .times = 1};
        cloud.disturb(late);
        late.delayMs = 1000;
        late.meanwhile = [&] { isHalfDone = true; };
        cloud.disturb(late);
        press();
        ASSERT_TRUE(QTest::qWaitFor([&] { return isHalfDone.load(); }, kPatience));
        go();
        ASSERT_TRUE(isDone());
        // Looks in the store and not on the screen, since the page with the photos may be closed
        // by now.
        EXPECT_EQ(photos::get(store(), marked)->description, "Gap");
        EXPECT_EQ(photos::get(store(), marked)->markUps.size(), 1u);
        // A deleted photo is still found by its id; only its status tells.
        EXPECT_TRUE(photos::get(store(), deleted)->isDeleted());
    }
}

TEST_F(PhotoSyncTest, TheRestWaitsForTheNextUserWhoWantsIt)
{
    std::atomic<bool> isHalfDone = false;
    // Only the photo numbered 20 has this body. Its upload hangs for a minute, so the user signs
    // out with some files sent and others not.
    cloud.disturb({.request = "/asset/", .body = "large 20", .delayMs = 60'000, .times = 1, .meanwhile = [&] {
                       isHalfDone = true;
                   }});
    openPhotos();
    press();
    ui->click("home");
    ASSERT_TRUE(QTest::qWaitFor([&] { return isHalfDone.load(); }, kPatience) && isHome());
    const QSignalSpy warnings(&app->shell(), &Shell::warned);
    emit app->shell().signOut();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !warnings.empty(); }));
    EXPECT_EQ(warnings.front()[0], textOf("Photos_NotSynced").arg(job.name));
    EXPECT_EQ(warnings.front()[1], textOf("Photos_NotSent"));
    // Throws away the uploads of the first user, so that the counts below are those of the second
    // alone.
    sentFiles();

    signIn("l.ortiz@vardel.example", account.password);
    ASSERT_TRUE(hasJobs());
    EXPECT_TRUE(QTest::qWaitFor([&] { return warnings.count() == 2; })) << "once more after signing in";
    EXPECT_EQ(warnings.back()[1], textOf("Photos_UnsentHelp").arg(job.name));
    // Signing in only tells of the unsent files; they are not sent until somebody presses the
    // button.
    EXPECT_TRUE(isIdle() && sentFiles().empty());
    openPhotos();
    press();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !app->shell().isSyncingPhotos(); }, kPatience));
    // What went up before the first user left is not sent again, and still all files are in the
    // cloud in the end.
    EXPECT_LT(sentFiles().size(), 80u);
    EXPECT_TRUE(areAllInCloud());

    const auto photos = photos::query(store(), job.id);
    // All photos get the note, so it does not matter which one the page shows.
    for (const PhotoEntity &photo : *photos)
        cloud.edit(photo.id.toString(QUuid::WithoutBraces), R"({"description":"Gap"})");
    press();
    EXPECT_TRUE(QTest::qWaitFor([&] { return ui->item("photoNotes")->property("text") == "Gap"; }));
}

// The office lacks them, though all else is synchronised by itself.
TEST_F(PhotoSyncTest, WhoForgetsThemHearsOfItAtHome)
{
    const QSignalSpy warnings(&app->shell(), &Shell::warned);
    const auto goHome = [&] {
        ui->click("home");
        ASSERT_TRUE(isHome() && isIdle());
    };
    // Sends what there is and then adds a photo, so that one is left unsent after a transfer that
    // the user did ask for.
    const auto sendAllButOne = [&] {
        openPhotos();
        press();
        ASSERT_TRUE(QTest::qWaitFor([&] { return !app->shell().isSyncingPhotos(); }, kPatience));
        PhotoEntity photo("Sink");
        ASSERT_TRUE(photos::create(store(), job.id, photo, "large", "small"));
    };
    openPhotos();
    emit app->shell().sync(); // as if the one at home took long
    EXPECT_TRUE(isIdle());
    EXPECT_EQ(warnings.count(), 0) << "he may be about to send them";
    goHome();
    ASSERT_EQ(warnings.count(), 1);
    EXPECT_EQ(warnings.front()[1], textOf("Photos_UnsentHelp").arg(job.name));
    // A second visit without a transfer stays silent. Only a user who has sent photos since is
    // told again, hence the count of 2 further down.
    openPhotos();
    goHome();
    EXPECT_EQ(warnings.count(), 1) << "some never send any";
    sendAllButOne();
    goHome();
    EXPECT_EQ(warnings.count(), 2);
    sendAllButOne();
    app->window()->close();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !app->window()->isVisible(); }, kPatience));
    EXPECT_EQ(warnings.count(), 2) << "he would not see it: the next start tells";
}

// On a slow line these take minutes.
TEST_F(PhotoSyncTest, ThumbnailsShowWhileLargePicturesTravel)
{
    // A real picture is needed here, as the thumbnail has to be decoded before it can be shown.
    QByteArray picture;
    QBuffer file(&picture);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && QImage(40, 30, QImage::Format_RGB32).save(&file, "JPG"));
    // The fixture's methods work on this member; another job keeps the 40 photos of SetUp out of
    // the way.
    job = jobs::summaries(store())->back();
    PhotoEntity photo("Sink");
    ASSERT_TRUE(photos::create(store(), job.id, photo, picture, picture));
    Cloud &client = app->shell().services.cloud;
    // Brings records and files to the cloud without the page: synchronizePhotos runs first, and
    // its result tells transferPhotos what to do.
    ASSERT_TRUE(transferPhotos(client, store(), job.id, synchronizePhotos(client, store(), job.id)));
    for (const AssetEntity &image : files()) {
        // The record stays and only the file goes, so the program has to fetch it again. The large
        // one is held for a minute, the thumbnail is not.
        ASSERT_TRUE(store().files.remove(image)); // as if a colleague had taken it
        if (image.typeId == EntityType::AssetJpgOriginal)
            cloud.disturb(
                {.request = "GET /api/client2/entity/" + image.id.toString(QUuid::WithoutBraces),
                 .delayMs = 60'000});
    }
    openPhotos();
    const JobPhotos &photos = app->shell().session->job->photos;
    ASSERT_TRUE(QTest::qWaitFor([&] { return !photos.all().empty(); }));
    press();
    // The thumbnail has to appear within five seconds, long before the large picture can arrive;
    // the transfer is therefore still running afterwards.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !photos.all().front()->thumbnail.isNull(); }));
    EXPECT_TRUE(app->shell().isSyncingPhotos());
}

// Else many would cover the list of jobs.
TEST_F(PhotoSyncTest, OneWordNamesAllJobsThatHaveSomeLeft)
{
    const JobSummary other = jobs::summaries(store())->back();
    PhotoEntity photo("Sink");
    ASSERT_TRUE(photos::create(store(), other.id, photo, "large", "small"));
    // As if the program had been closed before their files went up, or before the cloud had answered at all
    ASSERT_TRUE(synchronizePhotos(app->shell().services.cloud, store(), job.id));
    cloud.disturb({.request = "sync", .cut = true});
    ASSERT_FALSE(synchronizePhotos(app->shell().services.cloud, store(), other.id));
    cloud.calm();
    // The new program uses the same folder, so it finds the photos that the old one left behind.
    launch();
    // Set up before signing in, so that an early warning is not missed.
    const QSignalSpy warnings(&app->shell(), &Shell::warned);
    signIn();
    ASSERT_TRUE(hasJobs() && QTest::qWaitFor([&] { return !warnings.empty(); }, kPatience) && isIdle());
    // Counted only when the work is done, so that a second warning for the other job would show.
    ASSERT_EQ(warnings.count(), 1);
    QStringList names{job.name, other.name};
    names.sort();
    EXPECT_EQ(warnings.front()[1], textOf("Photos_UnsentHelp").arg(names.join(", ")));
}

} // namespace vardel
