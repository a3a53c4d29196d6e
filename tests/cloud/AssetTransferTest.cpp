#include "cloud/AssetTransfer.h"

#include "Client.h"
#include "model/entities/AssetEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Assets.h"
#include "storage/Conflicts.h"
#include "storage/HeldJob.h"
#include "storage/Photos.h"

#include <atomic>
#include <future>
#include <set>

using namespace vardel;

namespace {

class AssetTransferTest : public testing::Test
{
protected:
    void SetUp() override
    {
        for (Client *client : {&moss, &ortiz})
            client->signIn();
        job = moss.createJob("Kitchen");
        ASSERT_TRUE(moss.synchronizeWork());
        ASSERT_TRUE(photos::create(moss.store, job.id, photo, "large", "small"));
    }
    SyncResult synchronizeAll(Client &client)
    {
        SyncRequest request;
        request.rootEntityId = client.store.user->company->id;
        request.typeIds = syncTypes::Photos;
        request.downloadAssetTypeIds = EntityTypes{EntityType::AssetJpgThumbnail};
        return synchronize(client.cloud, client.store, request);
    }
    int queued(Client &client) { return client.db.value("select count(*) from asset")->toInt(); }
    QByteArray content(Client &client, EntityType type) { return content(client, type, photo.id); }
    QByteArray content(Client &client, EntityType type, QUuid photo)
    {
        const auto images = assets::query(client.store, photo, {type});
        return images && images->size() == 1 ? images->front().content : "none";
    }

    DevCloud server;
    const bool isUp = server.start();
    Client moss{server}, ortiz{server, {.email = "l.ortiz@vardel.example"}};
    JobEntity job;
    PhotoEntity photo{"North wall"};
};

TEST_F(AssetTransferTest, PhotosReachOthersWithTheFilesTheyWant)
{
    server.disturb({.request = "asset", .status = 500, .times = 1});
    ASSERT_TRUE(synchronizeAll(moss)); // one image stays in the queue
    EXPECT_EQ(queued(moss), 1);
    ASSERT_TRUE(synchronizeAll(moss));
    EXPECT_EQ(queued(moss), 0);

    ASSERT_TRUE(ortiz.synchronizeWork());
    ASSERT_TRUE(synchronizeAll(ortiz));
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgThumbnail), "small");
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgOriginal), "none");

    const QList<EntityType> types(syncTypes::Assets.begin(), syncTypes::Assets.end());
    ASSERT_TRUE(assets::syncLocal(ortiz.cloud, ortiz.store, job.id, types));
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgOriginal), "large");
    server.takeCalls();
    ASSERT_TRUE(assets::syncLocal(ortiz.cloud, ortiz.store, job.id, types));
    EXPECT_EQ(server.takeCalls().size(), 0u);
}

TEST_F(AssetTransferTest, AGuestNetworksPageTakesNoPhoto)
{
    server.disturb({.request = "asset", .text = "<html>Welcome to our guest network</html>"});
    ASSERT_TRUE(synchronizeAll(moss));
    EXPECT_EQ(queued(moss), 2);
    server.calm();
    ASSERT_TRUE(synchronizeAll(moss));
    EXPECT_EQ(queued(moss), 0);
}

TEST_F(AssetTransferTest, AFileGoesOnlyWhenTheCloudShowsThatItHasIt)
{
    const auto tidyUp = [this] {
        return assets::removeLocalPhotos(moss.store, assets::askingCloud(moss.cloud, moss.store));
    };
    server.disturb({.request = "asset", .text = "{}"}); // somebody who says yes to everything
    ASSERT_TRUE(synchronizeAll(moss));
    ASSERT_EQ(queued(moss), 0);
    EXPECT_FALSE(tidyUp());
    EXPECT_EQ(content(moss, EntityType::AssetJpgOriginal), "large");
    server.calm();
    EXPECT_FALSE(tidyUp()); // which sends it
    EXPECT_EQ(content(moss, EntityType::AssetJpgOriginal), "large");
    EXPECT_TRUE(tidyUp());
    EXPECT_EQ(content(moss, EntityType::AssetJpgOriginal), "none");
}

TEST_F(AssetTransferTest, TheOpenJobsPhotosTravelWithAllTheirFiles)
{
    ASSERT_TRUE(ortiz.synchronizeWork());
    const HeldJob open(ortiz.db, job.id);
    for (const char *request : {"sync/new", "sync/updated"})
        server.disturb({.request = request, .times = 1, .refusesRows = true});
    EXPECT_EQ(moss.synchronizePhotos(job.id).message, "Photos_Refused");
    server.disturb({.request = "asset", .status = 413, .times = 1});
    EXPECT_EQ(moss.synchronizePhotos(job.id).message, "Photos_NotSent");
    ASSERT_TRUE(moss.synchronizePhotos(job.id));
    const auto fetch = [this](AssetSyncType files) { return ortiz.synchronizePhotos(job.id, files); };
    ASSERT_TRUE(fetch(AssetSyncType::None) && fetch(AssetSyncType::Thumbnails));
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgOriginal), "none");
    ASSERT_TRUE(fetch(AssetSyncType::Both));
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgThumbnail), "small");
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgOriginal), "large");
    server.stop();
    EXPECT_FALSE(moss.synchronizePhotos(job.id)) << "though all files are here";
}

// No synchronisation replaces rows of an open job: whoever has it open does.
TEST_F(AssetTransferTest, WhatOthersChangeOfAnOpenJobsPhotoIsHandedBack)
{
    const auto synchronizeBoth = [this] {
        EXPECT_TRUE(moss.synchronizePhotos(job.id));
        SynchronizedPhotos done = ortiz.synchronizePhotos(job.id);
        EXPECT_TRUE(done) << done.message.toStdString();
        return done;
    };
    const auto annotate = [this](Client &client, const QString &notes) {
        PhotoEntity changed = *photos::get(client.store, photo.id);
        changed.description = notes;
        ASSERT_TRUE(photos::update(client.store, changed));
    };
    const auto theirs = [this] { return *photos::get(ortiz.store, photo.id); };
    ASSERT_TRUE(ortiz.synchronizeWork());
    const HeldJob open(ortiz.db, job.id);
    ASSERT_TRUE(synchronizeBoth().changed.empty());

    annotate(moss, "gap");
    const SynchronizedPhotos changed = synchronizeBoth();
    ASSERT_EQ(changed.changed.size(), 1u);
    EXPECT_EQ(theirs().description, "");
    ASSERT_TRUE(photos::takeOver(ortiz.store, changed.changed[0].rows));
    EXPECT_EQ(theirs().description, "gap");
    EXPECT_TRUE(synchronizeBoth().changed.empty());

    annotate(moss, "wide gap");
    const SynchronizedPhotos late = synchronizeBoth();
    annotate(ortiz, "no gap");
    ASSERT_EQ(late.changed.size(), 1u);
    EXPECT_FALSE(photos::takeOver(ortiz.store, late.changed[0].rows));
    EXPECT_EQ(theirs().description, "no gap");
    EXPECT_EQ(synchronizeBoth().conflicts, 1);
    ASSERT_TRUE(conflicts::resolve(ortiz.store, photo.id, Resolution::KeepCloud));

    // Deleted here, changed there: it comes back with its images.
    annotate(moss, "none");
    ASSERT_TRUE(photos::remove(ortiz.store, photo.id));
    const SynchronizedPhotos back = synchronizeBoth();
    ASSERT_EQ(back.changed.size(), 1u);
    const AssetEntity image = assets::query(moss.store, photo.id, {EntityType::AssetJpgOriginal})->front();
    EXPECT_TRUE(server.record(image.id.toString(QUuid::WithoutBraces)).contains("\"status\":1,"))
        << "nobody else has to wait for it";
    ASSERT_TRUE(photos::takeOver(ortiz.store, back.changed[0].rows));
    EXPECT_EQ(theirs().status, EntityStatus::Active);
    ASSERT_TRUE(ortiz.synchronizePhotos(job.id));
    EXPECT_TRUE(synchronizeBoth().changed.empty());
    for (Client *client : {&moss, &ortiz})
        EXPECT_EQ(content(*client, EntityType::AssetJpgOriginal), "large");

    ASSERT_TRUE(photos::remove(moss.store, photo.id));
    const SynchronizedPhotos gone = synchronizeBoth();
    ASSERT_EQ(gone.changed.size(), 1u);
    EXPECT_EQ(gone.changed[0].rows.size(), 3u) << "with its images";
    ASSERT_TRUE(photos::takeOver(ortiz.store, gone.changed[0].rows));
    EXPECT_TRUE(theirs().isDeleted());
    EXPECT_TRUE(synchronizeBoth().changed.empty());
}

TEST_F(AssetTransferTest, APhotoInQuestionKeepsItsImages)
{
    const auto count = [](Client &client, const PhotoEntity &photo) {
        return assets::query(client.store, photo.id, {EntityType::AssetJpgOriginal})->size();
    };
    for (const bool isOpen : {false, true})
        for (const auto resolution : {Resolution::KeepLocal, Resolution::KeepCloud}) {
            SCOPED_TRACE(isOpen ? "its job is open" : "");
            PhotoEntity sink("Sink");
            ASSERT_TRUE(photos::create(moss.store, job.id, sink, "large", "small"));
            ASSERT_TRUE(moss.synchronizeWork() && ortiz.synchronizeWork());
            for (Client *client : {&moss, &ortiz})
                ASSERT_TRUE(client->synchronizePhotos(job.id));
            ASSERT_TRUE(photos::remove(ortiz.store, sink.id));
            ASSERT_TRUE(ortiz.synchronizePhotos(job.id));
            sink = *photos::get(moss.store, sink.id);
            sink.name = "Sink, 80 cm";
            ASSERT_TRUE(photos::update(moss.store, sink));
            {
                std::optional<HeldJob> open;
                if (isOpen)
                    open.emplace(moss.db, job.id);
                const SynchronizedPhotos done = moss.synchronizePhotos(job.id);
                EXPECT_EQ(done.conflicts, 1);
                for (const ChangedPhoto &changed : done.changed)
                    EXPECT_TRUE(photos::takeOver(moss.store, changed.rows));
            }
            EXPECT_EQ(count(moss, sink), 1u);
            ASSERT_TRUE(conflicts::resolve(moss.store, sink.id, resolution));
            for (Client *client : {&moss, &ortiz, &moss, &ortiz})
                ASSERT_TRUE(client->synchronizePhotos(job.id));
            for (Client *client : {&moss, &ortiz})
                EXPECT_EQ(count(*client, sink), size_t(resolution == Resolution::KeepLocal));
        }
}

TEST_F(AssetTransferTest, AnImageThatWentWithItsPhotoComesBackWithIt)
{
    ASSERT_TRUE(ortiz.synchronizeWork());
    for (Client *client : {&moss, &ortiz})
        ASSERT_TRUE(client->synchronizePhotos(job.id));
    photo = *photos::get(moss.store, photo.id);
    photo.name = "North wall, 2 m";
    ASSERT_TRUE(photos::update(moss.store, photo));
    ASSERT_TRUE(moss.synchronizePhotos(job.id));
    ASSERT_TRUE(photos::remove(ortiz.store, photo.id));
    server.disturb({.request = "/query", .text = "[]", .times = 1}); // as the cloud was before
    server.disturb({.request = "sync/updated", .cut = true, .times = 1});
    EXPECT_FALSE(ortiz.synchronizePhotos(job.id));
    for (Client *client : {&moss, &ortiz, &moss}) {
        ASSERT_TRUE(client->synchronizePhotos(job.id));
        EXPECT_EQ(photos::get(client->store, photo.id)->name, photo.name);
        EXPECT_EQ(content(*client, EntityType::AssetJpgOriginal), "large");
    }
}

TEST_F(AssetTransferTest, APhotoInQuestionIsSentByNobody)
{
    Client elsewhere(server); // another computer of the first user
    elsewhere.signIn();
    const auto synchronizeAllThree = [&] {
        for (Client *client : {&moss, &ortiz, &elsewhere})
            ASSERT_TRUE(client->synchronizePhotos(job.id));
    };
    ASSERT_TRUE(ortiz.synchronizeWork() && elsewhere.synchronizeWork());
    synchronizeAllThree();
    ASSERT_TRUE(photos::remove(ortiz.store, photo.id));
    ASSERT_TRUE(ortiz.synchronizePhotos(job.id));
    photo = *photos::get(moss.store, photo.id);
    photo.name = "North wall, 2 m";
    ASSERT_TRUE(photos::update(moss.store, photo));
    for (int i = 0; i < 2; ++i)
        synchronizeAllThree();
    EXPECT_EQ(moss.synchronizePhotos(job.id).conflicts, 1);
    server.takeCalls();
    synchronizeAllThree();
    for (const DevCloud::Call &call : server.takeCalls())
        EXPECT_EQ(call.method, "GET") << call.body.toStdString();
}

TEST_F(AssetTransferTest, ADeadLineIsTriedOnceAndABadFileGoesLast)
{
    ASSERT_TRUE(photos::create(moss.store, job.id, photo, "other", "tiny"));
    server.disturb({.request = "asset", .body = "large", .cut = true});
    for (const size_t files : {1u, 4u, 1u}) { // the bad one, all others before it, and it alone
        server.takeCalls();
        EXPECT_EQ(moss.synchronizePhotos(job.id).message, "Photos_NotSent");
        std::set<QString> sent;
        for (const DevCloud::Call &call : server.takeCalls())
            if (call.path.contains("asset"))
                sent.insert(call.path);
        EXPECT_EQ(sent.size(), files);
    }
}

// Large photos on a slow line take many minutes.
TEST_F(AssetTransferTest, NobodyWaitsForFiles)
{
    std::atomic<bool> isUnderWay = false;
    server.disturb({.request = "asset", .delayMs = 60'000, .meanwhile = [&] {
                        isUnderWay = true, isUnderWay.notify_all();
                    }});
    std::stop_source signOut, other;
    const auto send = [&](std::stop_token stop) {
        const auto rows = synchronizePhotos(moss.cloud, moss.store, job.id, stop);
        return std::async(std::launch::async, [=, this] {
            return transferPhotos(moss.cloud, moss.store, job.id, rows, stop);
        });
    };
    auto files = send(signOut.get_token());
    isUnderWay.wait(false);
    moss.createJob("Bath");
    EXPECT_TRUE(moss.synchronizeWork());
    auto more = send(other.get_token()); // of another job, say
    other.request_stop();
    EXPECT_FALSE(more.get());
    EXPECT_EQ(queued(moss), 2) << "they stay where they are";
    EXPECT_EQ(files.wait_for(std::chrono::seconds(0)), std::future_status::timeout);
    signOut.request_stop();
    EXPECT_EQ(files.get().message, "Photos_NotSent");

    server.calm();
    ASSERT_TRUE(moss.synchronizePhotos(job.id) && ortiz.synchronizeWork());
    ASSERT_TRUE(ortiz.synchronizePhotos(job.id));
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgOriginal), "large");
}

TEST_F(AssetTransferTest, ALineLostInALargePictureLeavesTheThumbnailsAndNoHalfPicture)
{
    const QByteArray large(100'000, 'x'); // the cloud packs it
    PhotoEntity sink("Sink");
    ASSERT_TRUE(photos::create(moss.store, job.id, sink, large, "small"));
    ASSERT_TRUE(moss.synchronizePhotos(job.id) && ortiz.synchronizeWork());
    for (const PhotoEntity &each : {photo, sink}) {
        const QUuid id = assets::query(moss.store, each.id, {EntityType::AssetJpgOriginal})->front().id;
        server.disturb(
            {.request = "GET /api/client2/entity/" + id.toString(QUuid::WithoutBraces), .cut = true});
    }
    const auto arrived = [&](EntityType type) {
        QList<QByteArray> files;
        for (const PhotoEntity &each : {photo, sink})
            files << content(ortiz, type, each.id);
        return files;
    };
    EXPECT_FALSE(ortiz.synchronizePhotos(job.id));
    EXPECT_EQ(arrived(EntityType::AssetJpgThumbnail), QList<QByteArray>({"small", "small"}));
    EXPECT_EQ(arrived(EntityType::AssetJpgOriginal), QList<QByteArray>({"none", "none"}));
    server.calm();
    EXPECT_TRUE(ortiz.synchronizePhotos(job.id));
    EXPECT_EQ(arrived(EntityType::AssetJpgOriginal), QList<QByteArray>({"large", large}));
}

TEST_F(AssetTransferTest, AMissingFileHoldsUpNoOther)
{
    const AssetEntity lost = assets::query(moss.store, photo.id, {EntityType::AssetJpgOriginal})->front();
    ASSERT_TRUE(moss.store.files.remove(lost));
    ASSERT_TRUE(synchronizeAll(moss));
    EXPECT_EQ(queued(moss), 1);

    ASSERT_TRUE(synchronizeAll(ortiz));
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgThumbnail), "small");
    QString told;
    const Response<> loaded = assets::download(
        ortiz.cloud, ortiz.store, lost, {}, [&](const QString &message, int, int) { told = message; });
    EXPECT_EQ(loaded.result, RequestResult::Unavailable);
    EXPECT_EQ(loaded.message, "asset download cloud request: NotFound, Not Found");
    EXPECT_EQ(told, loaded.message);
    EXPECT_FALSE(ortiz.store.files.exists(lost));

    ASSERT_TRUE(ortiz.synchronizeWork());
    const AssetEntity small = assets::query(ortiz.store, photo.id, {EntityType::AssetJpgThumbnail})->front();
    ASSERT_TRUE(ortiz.store.files.remove(small));
    const QList<EntityType> types(syncTypes::Assets.begin(), syncTypes::Assets.end());
    EXPECT_FALSE(assets::syncLocal(ortiz.cloud, ortiz.store, job.id, types));
    EXPECT_EQ(content(ortiz, EntityType::AssetJpgThumbnail), "small");
}

} // namespace
