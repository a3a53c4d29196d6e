/*
 * Plays three installations that edit the same jobs at random while the server delays, cuts,
 * repeats or refuses requests, and then proves that no edit has vanished. Each edit gets a text of
 * its own, which the worker notes in a set and takes out again when the user replaces or deletes
 * it. At the end the server is calmed, everybody synchronises until nothing moves, and every noted
 * text must be in the server's journal. The choices come from one seeded generator, so a failing
 * seed can be run again.
 */
#include "Client.h"

#include "cloud/AssetTransfer.h"
#include "core/JsonText.h"
#include "model/entities/AssetEntity.h"
#include "model/entities/DropinEntity.h"
#include "model/entities/LayoutEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Assets.h"
#include "storage/Conflicts.h"
#include "storage/Dropins.h"
#include "storage/HeldJob.h"
#include "storage/Layouts.h"
#include "storage/Photos.h"
#include "support/Option.h"

#include <QElapsedTimer>
#include <QFile>

#include <random>
#include <set>
#include <thread>

using namespace vardel;

namespace {

// A user at work on an installation.
struct Worker {
    explicit Worker(const DevCloud &server, const DevAccount &account)
        : client(server, account)
    {
    }

    // A run that brings no new time keeps the old one, so the next run asks from the same point
    // again.
    void synchronize(std::stop_token stop = {})
    {
        const SyncResult result = client.synchronizeWork(lastSync, std::move(stop));
        lastSync = result.lastSyncTime.value_or(lastSync);
    }

    void synchronizeDropins()
    {
        SyncRequest request;
        request.rootEntityId = client.store.user->company->id;
        request.typeIds = syncTypes::Dropins;
        vardel::synchronize(client.cloud, client.store, request);
    }

    // As the photos page does for its job.
    void synchronizePhotos(QUuid jobId)
    {
        // The job is held while its rows are fetched and taken over, and let go before the files
        // move. From then on the transfer and an ordinary synchronisation run side by side on the
        // same database, and neither may disturb the other.
        std::optional<HeldJob> open(std::in_place, client.db, jobId);
        const SynchronizedPhotos done = vardel::synchronizePhotos(client.cloud, client.store, jobId);
        for (const ChangedPhoto &changed : done.changed)
            EXPECT_TRUE(photos::takeOver(client.store, changed.rows));
        open.reset();
        std::thread files([&] { (void)transferPhotos(client.cloud, client.store, jobId, done); });
        synchronize(); // the user has gone home
        // Must come before the end of the method, since the thread works on its local variables.
        files.join();
    }

    // As the user decides in the dialog of conflicts.
    void resolve(QUuid jobId, Resolution resolution)
    {
        const auto found = conflicts::query(client.store, jobId);
        ASSERT_TRUE(found);
        for (const ConflictSummary &conflict : found->conflicts) {
            const bool isPage = conflict.typeId == EntityType::Drawing; // only of these both can be kept
            if (resolution == Resolution::KeepCloud) {
                lost.erase(conflict.local.name); // thrown away on purpose
                // The cloud's side is a deletion of the whole job, so whatever is in the job goes
                // with it. The names are collected before the conflict is resolved, while the rows
                // are still there.
                if (conflict.typeId == EntityType::Job && conflict.cloud.status == EntityStatus::Deleted)
                    forgetContent(jobId);
            }
            EXPECT_TRUE(conflicts::resolve(
                client.store, conflict.id,
                !isPage && resolution == Resolution::KeepBoth ? Resolution::KeepLocal : resolution));
        }
    }

    // Finds the job by its id and its content by the job's id within the path. Call it before the
    // job is removed.
    void forgetContent(QUuid jobId)
    {
        const auto rows = client.db.list<Entity>(
            "select name from entity where id = @Id or path like @Path",
            {{"@Id", jobId}, {"@Path", '%' + formatCanonical(jobId) + '%'}});
        for (const Entity &row : *rows)
            lost.erase(row.name);
    }

    // The page's name stands for all that is drawn on it.
    void write(DrawingEntity &page, const QString &text)
    {
        EXPECT_EQ(client.pageName(page.id), page.name) << "replaces what nobody has seen";
        lost.erase(page.name);
        page.name = text;
        // "edit 15" thus gets 150,000 characters and "edit 16" none, which also empties a page
        // that was large before.
        page.description.fill('x', text.endsWith('5') ? 150'000 : 0); // two of these do not go up at once
        if (drawings::update(client.store, page))
            lost.insert(text);
    }

    void takePhoto(QUuid jobId, const QString &text)
    {
        PhotoEntity photo(text);
        const QByteArray content = text.toUtf8();
        // Both images contain the text, but with different beginnings, so a mix-up of the two
        // shows when the files are compared.
        if (photos::create(client.store, jobId, photo, "large " + content, "small " + content))
            lost.insert(text);
    }
    // Takes the entity by value, so the row in the caller's list keeps its old name. The pointer
    // to the update function lets photos, layouts, drop-ins and jobs share this.
    template <class Kind>
    void change(Kind entity, const QString &text, Response<> (*update)(const Store &, Kind &))
    {
        lost.erase(entity.name);
        entity.name = text;
        if (update(client.store, entity))
            lost.insert(text);
    }

    Client client;
    qint64 lastSync = 0;
    std::set<QString> lost; // until the cloud is found to have it
};

// Runs one hunt from one seed: run() prepares jobs, takes random steps and ends in settle(), which
// does the checking. The server, its journal and the list of jobs are shared by the workers, while
// each worker has a database of its own.
class Hunt
{
public:
    explicit Hunt(unsigned seed)
        : random(seed)
    {
    }

    // The first worker creates three jobs with three pages each. It is also the first to
    // synchronise in the loop that follows, so the others get the jobs in that same round.
    void run(int steps)
    {
        for (auto &worker : workers)
            worker->client.signIn();
        workers[0]->synchronize();
        for (int i = 0; i < 3; ++i) {
            const JobEntity job = workers[0]->client.createJob(QString("Job %1").arg(i));
            jobIds.push_back(job.id);
            for (int page = 0; page < 3; ++page)
                workers[0]->client.createPage(job, QString("Page %1.%2").arg(i).arg(page));
        }
        for (auto &worker : workers) {
            worker->synchronize();
            worker->synchronizeDropins();
        }
        for (int i = 0; i < steps && !testing::Test::HasFatalFailure(); ++i)
            step(*workers[size_t(pick(int(workers.size())))]);
        settle();
    }

private:
    // The count must not be 0. Since all choices are drawn from one generator, an added or removed
    // call changes everything that a seed does afterwards.
    int pick(int count) { return int(random() % unsigned(count)); }

    // Takes one of 24 equally likely actions for one worker and one job. The job may have been
    // deleted, or not yet have reached this worker; isOpen covers both and also means that there
    // is a page to work on.
    void step(Worker &worker)
    {
        const QUuid jobId = jobIds[size_t(pick(int(jobIds.size())))];
        Client &client = worker.client;
        const auto job = jobs::get(client.store, jobId);
        auto pages = drawings::query(client.store, jobId);
        const bool isOpen = job && !job->isDeleted() && pages && !pages->empty();
        const QString text = QString("edit %1").arg(++edits);
        const auto photos = photos::query(client.store, jobId);
        const auto layouts = layouts::query(client.store, jobId);
        switch (pick(24)) {
        case 0:
        case 1:
        case 2:
            return worker.synchronize();
        case 3: { // a page is open while a synchronisation runs
            if (!isOpen)
                return;
            // Held until the thread has been joined, as an open page would hold it.
            const HeldJob held(client.db, jobId);
            DrawingEntity page = *drawings::get(client.store, pages->front().id);
            if (pick(2))
                worker.write(page, text);
            // The server waits 15 ms with this answer and the write below comes after 0 to 24 ms,
            // so it may fall before, during or after that wait. Whatever the moment, the page must
            // still be as it was left.
            server.disturb({.request = "sync/updated", .delayMs = 15, .times = 1});
            std::stop_source stop;
            std::thread synchronization([&] { worker.synchronize(stop.get_token()); });
            std::this_thread::sleep_for(std::chrono::milliseconds(pick(25)));
            worker.write(page, text + " and more");
            if (pick(3) == 0)
                stop.request_stop(); // as when another company is chosen
            return synchronization.join();
        }
        case 4:
            if (!isOpen)
                return;
            worker.lost.erase(pages->back().name); // thrown away on purpose
            EXPECT_TRUE(drawings::remove(client.store, pages->back().id));
            return;
        case 5:
            if (!isOpen || pick(3) != 0)
                return;
            worker.forgetContent(jobId);
            EXPECT_TRUE(jobs::remove(client.store, jobId));
            return;
        case 6:
            if (job && !job->isDeleted()) {
                JobEntity longer = *job;
                longer.drawingSequence << client.createPage(*job, text).id;
                // In half of the cases the page is made but the job's sequence is not updated, so
                // the page must also survive without being listed there.
                EXPECT_TRUE(pick(2) || jobs::update(client.store, longer));
                worker.lost.insert(text);
            }
            return;
        case 7:
        case 8:
            // Two of 24 steps prepare trouble for whichever request comes next.
            return disturb();
        case 9:
            return worker.resolve(jobId, Resolution(1 + pick(3)));
        case 10:
            return worker.synchronizePhotos(jobId);
        case 11:
            if (isOpen)
                worker.takePhoto(jobId, text);
            return;
        case 12:
            if (isOpen && !photos->empty())
                worker.change((*photos)[size_t(pick(int(photos->size())))], text, &photos::update);
            return;
        case 13:
            if (isOpen && !photos->empty() && pick(2)) {
                worker.lost.erase(photos->front().name); // thrown away on purpose
                EXPECT_TRUE(photos::remove(client.store, photos->front().id));
            }
            return;
        case 14: {
            if (!isOpen)
                return;
            // A job gets one layout here; later steps rename it.
            if (!layouts->empty())
                return worker.change(layouts->front(), text, &layouts::update);
            LayoutEntity layout;
            layout.name = text;
            if (layouts::create(client.store, *job, layout))
                worker.lost.insert(text);
            return;
        }
        case 15: {
            const auto folders = dropinFolders::queryRoot(
                client.store, client.store.user->company->id, {EntityType::ContainerDropins});
            ASSERT_TRUE(folders && !folders->empty());
            const auto dropins = dropins::query(client.store, folders->front().id);
            // Two out of three times an existing drop-in is renamed, unless the chosen one is
            // deleted, in which case nothing happens. Otherwise a new one is created.
            if (!dropins->empty() && pick(3)) {
                const DropinEntity &dropin = (*dropins)[size_t(pick(int(dropins->size())))];
                return dropin.isDeleted() ? void() : worker.change(dropin, text, &dropins::update);
            }
            DropinEntity dropin;
            dropin.name = text;
            if (dropins::create(client.store, folders->front(), dropin))
                worker.lost.insert(text);
            return;
        }
        case 16:
            return worker.synchronizeDropins();
        case 17:
            // There are three jobs at first, so at most three copies are added and the rounds at
            // the end stay short.
            if (isOpen && jobIds.size() < 6) {
                const auto copy
                    = jobs::clone(client.store, jobId, [&](JobEntity &copy) { copy.name = text; });
                ASSERT_TRUE(copy) << copy.message.toStdString();
                worker.lost.insert(text);
                jobIds.push_back(copy->job.id);
            }
            return;
        case 18:
        case 19: { // to another job
            const QUuid target = jobIds[size_t(pick(int(jobIds.size())))];
            const auto other = jobs::get(client.store, target);
            if (!isOpen || target == jobId || !other || other->isDeleted())
                return;
            // Copies or moves a page or a photo. Its name stays the same, so the set of expected
            // texts needs no change.
            const bool isMoved = pick(2);
            if (pick(2))
                (void)drawings::copy(client.store, jobId, target, {pages->front().id}, isMoved);
            else if (!photos->empty())
                (void)photos::copy(client.store, jobId, target, {photos->front().id}, isMoved);
            return;
        }
        case 20:
            if (isOpen && pick(2)) {
                worker.change(*job, text, &jobs::update);
            } else if (isOpen) { // as a mark on a photo does
                // Saves the job without a change, which must do no harm either.
                JobEntity same = *job;
                EXPECT_TRUE(jobs::update(client.store, same));
            }
            return;
        case 21: // the program starts anew
            // The rows have to come back from the disk; the worker's last time of synchronisation
            // is kept in memory here.
            client.db.close();
            ASSERT_TRUE(client.db.open());
            return;
        // Takes the two numbers that are left, 22 and 23: a random page is written.
        default:
            if (isOpen)
                worker.write((*pages)[size_t(pick(int(pages->size())))], text);
        }
    }

    // Prepares one fault for one kind of request. Only the first two, which send rows, can have
    // rows refused; a refusal keeps status 0 so that the 503 does not hide it. Without repeat or
    // refusal the connection is cut.
    void disturb()
    {
        const char *requests[] = {"sync/new", "sync/updated", "sync/batch", "/query", "/asset"};
        const int request = pick(5);
        const bool isRepeated = pick(2), isRefused = request < 2 && pick(2);
        server.disturb(
            {.request = requests[request],
             .status = isRefused || pick(2) ? 0 : 503,
             .delayMs = pick(5),
             .cut = !isRepeated && !isRefused,
             .times = 1,
             .isRepeated = isRepeated,
             .refusesRows = isRefused});
        // One time in four the server is also gone for a while, and the first worker synchronises
        // in vain.
        if (pick(4) == 0) {
            server.stop();
            workers[0]->synchronize();
            ASSERT_TRUE(server.start());
        }
    }

    // With a calm server all must agree, and the cloud must have had every edit.
    void settle()
    {
        server.calm();
        synchronizeAll(5);
        // Five rounds are for catching up. Then the record is emptied, and in three further rounds
        // only GET may occur: any other call would mean that a worker still sends something
        // although nobody has edited.
        server.takeCalls();
        synchronizeAll(3);
        for (const DevCloud::Call &call : server.takeCalls())
            EXPECT_EQ(call.method, "GET") << "all was sent: " << call.body.toStdString();

        QFile journal(folder.filePath("cloud"));
        ASSERT_TRUE(journal.open(QIODevice::ReadOnly));
        const QByteArray accepted = journal.readAll();
        for (auto &worker : workers)
            for (const QString &text : worker->lost)
                EXPECT_TRUE(accepted.contains("\"name\":\"" + text.toUtf8() + '"')) << text.toStdString();
        for (size_t i = 1; i < workers.size(); ++i)
            EXPECT_EQ(rows(*workers[0]), rows(*workers[i]));
        for (auto &worker : workers)
            expectFilesInCloud(worker->client);
        // The text goes behind "from", so an entry may bring its own condition or join. All three
        // counts must be 0 for each worker: no unsent rows, no open conflicts and no files still
        // to be sent.
        for (const char *table :
             {"entity where local_revision not like '00000000-0000-%'", "conflict join entity using (id)",
              "asset where revision like '00000000-0000-%'"})
            for (auto &worker : workers)
                EXPECT_EQ(worker->client.db.value(QString("select count(*) from ") + table)->toInt(), 0)
                    << table;
    }

    // One round is not enough: what the last worker sends reaches the first one only in the next
    // round, and so does the outcome of a resolved conflict.
    void synchronizeAll(int rounds)
    {
        for (int i = 0; i < rounds; ++i)
            for (auto &worker : workers) {
                worker->synchronize();
                worker->synchronizeDropins();
                for (QUuid job : jobIds) {
                    worker->synchronizePhotos(job);
                    worker->resolve(job, Resolution::KeepLocal);
                }
            }
    }

    void expectFilesInCloud(Client &client)
    {
        for (QUuid job : jobIds) {
            const auto photos = photos::query(client.store, job);
            for (const PhotoEntity &photo : *photos) {
                // Each photo has an original and a thumbnail, and the server's copies must equal
                // the local ones byte for byte.
                const auto images = assets::query(
                    client.store, photo.id, {EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail});
                EXPECT_EQ(images->size(), 2u) << photo.name.toStdString();
                for (const AssetEntity &image : *images) {
                    QFile file(folder.filePath("cloud.files/" + image.id.toString(QUuid::WithoutBraces)));
                    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << photo.name.toStdString();
                    EXPECT_EQ(file.readAll(), image.content);
                }
            }
        }
    }

    // Puts the rows into one text, sorted by id, so that two databases can be compared and a
    // difference can be read in the failure message.
    std::string rows(Worker &worker)
    {
        QStringList texts;
        const auto entities = worker.client.db.list<Entity>(
            "select * from entity where type_id in (400, 401, 402, 403, 405) and (status = "
            "1 or local_revision not like '00000000-0000-%') order by id");
        for (const Entity &entity : *entities)
            texts += QString("%1 %2 %3 %4")
                         .arg(entity.id.toString(), entity.name)
                         .arg(int(entity.status))
                         .arg(entity.isDirty());
        return texts.join('\n').toStdString();
    }

    // The order of these members counts: the server needs the folder for its journal and must be
    // running before the workers read its address. On destruction the workers go first.
    std::mt19937 random;
    QTemporaryDir folder;
    DevCloud server{{}, folder.filePath("cloud")};
    const bool isUp = server.start();
    std::array<std::unique_ptr<Worker>, 3> workers // the first user has two computers
        = {std::make_unique<Worker>(server, DevAccount()),
           std::make_unique<Worker>(server, DevAccount{.email = "l.ortiz@vardel.example"}),
           std::make_unique<Worker>(server, DevAccount())};
    std::vector<QUuid> jobIds;
    int edits = 0;
};

// For a longer hunt: test_cloud --gtest_filter='Nothing*' --seconds 600 [--seed 1]
TEST(NothingIsLostTest, WhateverTheConnectionDoes)
{
    const unsigned seconds = option("--seconds", 0);
    // Without --seconds the seed is 1 and the test does the same choices each time; a longer hunt
    // starts at a random seed unless --seed is given.
    unsigned seed = option("--seed", seconds ? std::random_device()() : 1);
    QElapsedTimer timer;
    timer.start();
    do {
        Hunt(seed).run(150);
        // Stops at the first seed that fails and names it, so that it can be passed to --seed.
        ASSERT_FALSE(HasFailure()) << "seed " << seed;
        // The loop runs at least once, so 0 seconds make exactly one hunt of 150 steps. The
        // product is formed in 64 bits, where long times do not overflow.
        ++seed;
    } while (timer.elapsed() < 1000 * qint64(seconds));
}

} // namespace
