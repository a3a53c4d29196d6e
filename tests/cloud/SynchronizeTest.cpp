/*
 * Starts a cloud server for each test, lets one or more clients with stores of their own
 * synchronise with it, and checks what is left on both sides. An edit goes into one client's store
 * first; a run carries it to the cloud, and a later run of another client fetches it from there.
 * So the order in which the clients run is part of each case: who goes up first sets the cloud's
 * version, and who comes second has to merge, ask or give way. Failures are scripted on the server
 * with disturb(), lifted with calm(), and the requests made are read with takeCalls(). Some tests
 * also go to the database directly, to set up or count what the entity functions do not show.
 */
#include "Client.h"

#include "cloud/AssetTransfer.h"
#include "cloud/DataReset.h"
#include "core/JsonText.h"
#include "model/entities/AssetEntity.h"
#include "model/entities/DropinEntity.h"
#include "model/entities/JobDetailsEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Assets.h"
#include "storage/Conflicts.h"
#include "storage/Containers.h"
#include "storage/Dropins.h"
#include "storage/HeldJob.h"
#include "storage/JobDetails.h"
#include "storage/Photos.h"

#include <csignal>
#include <future>
#include <set>
#include <sys/resource.h>

using namespace vardel;

namespace {

// One signed-in client, for what needs no second installation. Tests that want a colleague create
// another Client on the same server.
class SynchronizeTest : public testing::Test
{
protected:
    void SetUp() override
    {
        // The tests follow store.user and its company without looking, so the assertion below
        // stands here: a fatal failure in SetUp() keeps the test body from running.
        client.signIn();
        ASSERT_TRUE(client.store.user->company);
    }

    DevCloud server;
    // Members are built in the order of their declaration: the server first, then this initialiser
    // starts it, then the client gets it. Moving the client up would hand it a server that has not
    // been started.
    const bool isUp = server.start();
    Client client{server};
};

TEST_F(SynchronizeTest, TheCompanysJobsArriveAndASecondRunChangesNothing)
{
    const UserState &user = *client.store.user;
    EXPECT_EQ(user.user.fullName(), "J. Moss");
    EXPECT_EQ(user.company->name, "Acme Countertops");
    EXPECT_EQ(user.edgeStyleSets.size(), 2u);
    EXPECT_TRUE(user.access.canCreateJob());

    // With .times = 1 only the first batch comes back empty and the next one is answered properly.
    // All twelve jobs below must therefore arrive within this one run, without a second one to
    // make up for the gap.
    server.disturb(
        {.request = "sync/batch", .text = "[]", .times = 1}); // what it left out is asked for again
    const SyncResult first = client.synchronizeWork();
    ASSERT_TRUE(first) << first.message.toStdString();
    EXPECT_TRUE(first.statistics.counts.anyUpdates());
    // An optional: runs that fail or leave something out give none, as other tests here check. The
    // second run below starts from it, so it has to be there.
    ASSERT_TRUE(first.lastSyncTime);

    const auto jobs = jobs::summaries(client.store);
    ASSERT_EQ(jobs->size(), 12u);
    const JobSummary &newest = jobs->front();
    EXPECT_EQ(newest.name, "Miller kitchen");
    EXPECT_EQ(newest.reference, "A-104");
    EXPECT_EQ(newest.updatedByName, "J. Moss");
    EXPECT_EQ(newest.jobStatus, "Templated");
    EXPECT_EQ(newest.drawingCount, 3);
    EXPECT_FALSE(newest.isDirty);

    // Takes away the calls of the first run, so that the count below is that of the second run
    // alone.
    server.takeCalls();
    const SyncResult second = client.synchronizeWork(*first.lastSyncTime);
    EXPECT_FALSE(second.statistics.counts.anyUpdates());
    EXPECT_EQ(server.takeCalls().size(), 1u); // the listing alone

    // Runs are given their starting time in ticks, while the cloud is asked in milliseconds since
    // the epoch. The check is "at most" and not "equal", because asking from somewhat earlier
    // merely lists more, but asking from later would miss changes.
    const QDateTime yearAgo = timeOf(*first.lastSyncTime).addYears(-1);
    client.synchronizeWork(ticksOf(yearAgo));
    const qint64 since = server.takeCalls().front().query.queryItemValue("epoch").toLongLong();
    EXPECT_LE(since, yearAgo.toMSecsSinceEpoch()) << "all that it missed";
}

TEST_F(SynchronizeTest, WhoseDiskTakesNothingIsNotToldThatAllIsSafe)
{
    rlimit before;
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &before), 0);
    // Writing beyond the limit raises SIGXFSZ, which ends the process by default. Ignored, it
    // leaves the write to fail with an error that the client can report.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    // Lowers the soft limit alone. The hard one stays as it was, for without privileges it could
    // not be raised again afterwards. Sockets are not subject to this limit, so the cloud can
    // still be reached.
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
    const SyncResult refused = client.synchronizeWork();
    // The limit holds for the whole process, so it is lifted before anything is checked.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(refused.message, "Sync_DiskRefuses");

    // The counterpart: the disk takes everything again and it is the listing that fails, so the
    // message must not be one of those that begin with Sync_.
    server.disturb({.request = "/query", .status = 500, .times = 1});
    const SyncResult failed = client.synchronizeWork();
    EXPECT_FALSE(failed);
    EXPECT_FALSE(failed.message.startsWith("Sync_")) << "it is the cloud's trouble";
}

TEST_F(SynchronizeTest, CompaniesGiveEachOtherWhatTheyShareAndNothingElse)
{
    SyncRequest request;
    request.rootEntityId = client.store.user->company->id;
    request.typeIds = syncTypes::Shared;
    request.relations.emplace();
    ASSERT_TRUE(synchronize(client.cloud, client.store, request));
    // Puts a state made after the run in place of the one from the sign-in, so that the queries
    // below work with what has just been shared.
    client.store.user = *bootstrap::refreshUser(client.store);
    const auto shared = relations::queryEntities(client.store, EntityType::ContainerSharedDropins);
    ASSERT_TRUE(shared && shared->size() == 1) << shared.message.toStdString();
    EXPECT_EQ(dropins::query(client.store, shared->front().id)->size(), 2u);
    EXPECT_EQ(relations::queryEntities(client.store, EntityType::Company)->size(), 1u) << "who shares it";

    // Taken from the first user's own list of companies. The colleague's user has a single
    // company, which makes the same request a different matter for the two.
    const QUuid otherCompany = client.store.user->user.companies.first().id;
    Client colleague(server, {"l.ortiz@vardel.example", "countertop"});
    colleague.signIn();
    EXPECT_EQ(colleague.store.user->user.companies.size(), 1);
    request.rootEntityId = otherCompany;
    request.typeIds = syncTypes::Work;
    for (Client *asking : {&client, &colleague})
        ASSERT_TRUE(synchronize(asking->cloud, asking->store, request));
    // The request succeeds for both, so success says nothing about what was handed out. Only the
    // rows show it: 3 for the one who has this company in the list, 0 for the colleague.
    EXPECT_EQ(client.db.value("select count(*) from entity where type_id = 400")->toInt(), 3);
    EXPECT_EQ(colleague.db.value("select count(*) from entity where type_id = 400")->toInt(), 0);
}

// As older versions stored it. Who works for the owner, too, may have changed more.
TEST_F(SynchronizeTest, AStarOnASharedSinkLeavesNoSecondOne)
{
    Client colleague(server, {"l.ortiz@vardel.example", "countertop"});
    colleague.signIn();
    // The number is how many sinks the folder must still hold after the second run. Were the
    // starred one stored as a copy beside the original, the colleague would find 3 instead of 2,
    // and the client 4 instead of 3.
    for (const auto &[partner, sinks] : {std::pair{&colleague, 2}, {&client, 3}}) {
        SyncRequest request;
        request.rootEntityId = partner->store.user->company->id;
        request.typeIds = syncTypes::Shared;
        request.relations.emplace();
        ASSERT_TRUE(synchronize(partner->cloud, partner->store, request));
        partner->store.user = *bootstrap::refreshUser(partner->store);
        const QUuid folder
            = relations::queryEntities(partner->store, EntityType::ContainerSharedDropins)->front().id;
        // The star is set here but not sent yet. Together with the edit in the cloud below, the
        // same row has changed on both sides when the second run starts.
        DropinEntity starred = dropins::query(partner->store, folder)->front();
        starred.favorite = true;
        ASSERT_TRUE(dropins::update(partner->store, starred));

        // Changes the record in the cloud itself, as if somebody else had done it. The new
        // description must arrive in the same row that carries the star.
        server.edit(starred.id.toString(QUuid::WithoutBraces), R"({"attributes":{"description":"New"}})");
        ASSERT_TRUE(synchronize(partner->cloud, partner->store, request));
        EXPECT_EQ(dropins::query(partner->store, folder)->size(), sinks);
        EXPECT_EQ(dropins::get(partner->store, starred.id)->description, "New");
    }
}

TEST_F(SynchronizeTest, OnlyAnotherFingerprintAsksForNewData)
{
    // What is stored, what the cloud answers, and whether that calls for a reset. The comparison
    // minds upper and lower case: "dev" against "Dev" is another fingerprint. An answer with null
    // or one that is no JSON is no other fingerprint, so it must not cost anybody the data.
    struct Case {
        const char *stored, *answer;
        bool isResetRequired;
    };
    const Case cases[] = {
        {"dev", R"({"fingerprint":"dev"})", false},
        {"dev", R"({"fingerprint":"Dev"})", true},
        {"", R"({"fingerprint":"dev"})", true},
        {"dev", R"({"fingerprint":null})", false},
        {"", "{}", false}, // a cloud that has none must not ask for it again and again
        {"dev", "<html>", false},
    };
    for (const Case &test : cases) {
        // A disturbance without .times stays in force, so the answer of the case before has to be
        // lifted first.
        server.calm();
        server.disturb({.request = "fingerprint", .text = test.answer});
        // The fingerprint lies within the JSON attributes of the row of type 10. json_set()
        // replaces this one value and leaves the rest of the attributes as they are.
        ASSERT_TRUE(client.db.execute(
            "update entity set attributes = json_set(attributes, '$.database.fingerprint', @Stored) where "
            "type_id = 10",
            {{"@Stored", test.stored}}));
        EXPECT_EQ(*isDatabaseResetRequired(client.cloud, client.store), test.isResetRequired)
            << test.stored << test.answer;
    }

    // Without an answer nobody knows: that must not pass for "no reset is due".
    for (const DevCloud::Disturbance &failure :
         {DevCloud::Disturbance{.request = "fingerprint", .status = 503},
          DevCloud::Disturbance{.request = "fingerprint", .cut = true}}) {
        server.calm();
        server.disturb(failure);
        // countUnsent() gives a result that may have failed, not a bare number. Both a 503 and a
        // connection that is cut must come out as such a failure, because a count would read as if
        // the question had been answered.
        EXPECT_FALSE(dataReset::countUnsent(client.cloud, client.store)) << failure.status;
    }
}

// Two installations, signed in as different users of one company.
class TwoClientsTest : public testing::Test
{
protected:
    // Both fetch the company's data first. Then one job with one page goes up from moss and down
    // to ortiz, in that order, so that every test begins with the same job on both sides and
    // nothing left to send.
    void SetUp() override
    {
        for (Client *client : {&moss, &ortiz}) {
            client->signIn();
            ASSERT_TRUE(client->synchronizeWork());
        }
        job = moss.createJob("Harbour view 12");
        page = moss.createPage(job, "Kitchen");
        ASSERT_TRUE(moss.synchronizeWork());
        ASSERT_TRUE(ortiz.synchronizeWork());
    }
    // Looks up whatever the member job is at the moment. Tests that put a new job there get that
    // one from here on, but it must already have reached the given client, for the result is taken
    // without a check.
    JobSummary summary(Client &client) { return *jobs::summary(client.store, job.id); }
    // Reads the job from the client's own store right before the edit. The member job may be older
    // than what the last run brought, and storing that copy would undo others' changes along with
    // making one's own.
    void change(Client &client, const std::function<void(JobEntity &)> &how)
    {
        JobEntity changed = *jobs::get(client.store, job.id);
        how(changed);
        ASSERT_TRUE(jobs::update(client.store, changed));
    }
    static constexpr int kApproved = 3;

    DevCloud server;
    const bool isUp = server.start();
    // The first one signs in with the default account, which shows as J. Moss. For the second only
    // the address is given and the other fields of the account keep their defaults; it shows as L.
    // Ortiz.
    Client moss{server}, ortiz{server, {.email = "l.ortiz@vardel.example"}};
    JobEntity job;
    DrawingEntity page;
};

TEST_F(TwoClientsTest, WhatOneStoresTheOtherShows)
{
    EXPECT_EQ(summary(ortiz).name, "Harbour view 12");
    EXPECT_EQ(summary(ortiz).createdByName, "J. Moss");
    EXPECT_FALSE(summary(moss).isDirty);

    ortiz.renamePage(page.id, "Kitchen, north wall");
    // Counts are kept by type and direction. Renaming one page must send exactly that page, and
    // the other side must fetch exactly one.
    EXPECT_EQ(ortiz.synchronizeWork().statistics.counts[EntityType::Drawing].uploads, 1);
    EXPECT_EQ(moss.synchronizeWork().statistics.counts[EntityType::Drawing].downloads, 1);
    EXPECT_EQ(moss.pageName(page.id), "Kitchen, north wall");

    EXPECT_TRUE(jobs::remove(moss.store, job.id));
    EXPECT_TRUE(moss.synchronizeWork());
    EXPECT_TRUE(ortiz.synchronizeWork());
    // A deletion travels as a status and not as a missing row, so the job can still be read here
    // and says that it is deleted.
    EXPECT_EQ(jobs::get(ortiz.store, job.id)->status, EntityStatus::Deleted);
}

TEST_F(TwoClientsTest, AWrongClockHidesNobodysWork)
{
    using namespace std::chrono_literals;
    // Three cases: a cloud that is three days behind, one that is three days ahead, and a client
    // whose own last run lies three days in the future. In none of them may a time taken from one
    // clock filter out rows dated by another.
    for (const auto
             &[cloudClock, lastSync] : // against those of the clients; they may have been set right since
         {std::pair{-72h, 0h}, {72h, 0h}, {0h, 72h}}) {
        SCOPED_TRACE(cloudClock.count());
        server.setClock(cloudClock);
        ASSERT_TRUE(moss.synchronizeWork());
        // Created after moss has run, so that only the listing of moss's next run can bring it.
        job = ortiz.createJob("Harbour view 14");
        EXPECT_TRUE(ortiz.synchronizeWork());
        // Ticks are units of 100 nanoseconds, hence the division. 72 hours are 259,200 seconds,
        // which makes 2,592,000,000,000 ticks to be added to the present time.
        EXPECT_TRUE(moss.synchronizeWork(ticksNow() + std::chrono::nanoseconds(lastSync).count() / 100));
        EXPECT_TRUE(jobs::get(moss.store, job.id));
    }
}

TEST_F(TwoClientsTest, AChangeOnBothSidesKeepsBothCopies)
{
    moss.renamePage(page.id, "Mine");
    ortiz.renamePage(page.id, "Theirs");
    // The colleague goes up first. From here on the cloud has "Theirs", and moss is the one who
    // meets the conflict.
    EXPECT_TRUE(ortiz.synchronizeWork());

    for (bool isListed : {true, false}) { // the other change, after some days
        if (!isListed)
            server.disturb({.request = "/query", .text = "[]", .times = 1});
        // Forgets the calls made so far, so that the loop below sees those of this run. In the
        // second round the listing comes back empty, and the client must hold back its page
        // because of the conflict it has stored, not because it was told again.
        server.takeCalls();
        const SyncResult result = moss.synchronizeWork();
        ASSERT_TRUE(result);
        for (const DevCloud::Call &call : server.takeCalls())
            EXPECT_EQ(call.method, "GET") << "a cloud may take what is outdated";
        // The copy gives the access by type an object that is not const, while the result itself
        // is.
        EXPECT_EQ(SyncCounts(result.statistics.counts)[EntityType::Drawing].conflicts, 1);
        EXPECT_EQ(moss.pageName(page.id), "Mine");
        // One's own version stays in its place and the other one is kept under the same id in the
        // table conflict, so neither is lost while the question is open.
        EXPECT_EQ(moss.value("select name from conflict where id = @Id", page.id), "Theirs");
        EXPECT_TRUE(summary(moss).isPendingMerge);
        EXPECT_TRUE(summary(moss).isDirty);
    }

    // It stays for the user to decide, also during a run and after one that failed, until it is settled.
    server.disturb({.request = "/query", .status = 503, .times = 1});
    EXPECT_FALSE(moss.synchronizeWork());
    server.disturb({.request = "sync/batch", .text = "[]", .times = 1}); // it hands out less than it listed
    EXPECT_TRUE(moss.synchronizeWork());
    EXPECT_EQ(moss.value("select name from conflict where id = @Id", page.id), "Theirs");
    // Deleting the page while its conflict is open gives up one's own version and not the page.
    // The next run must bring "Theirs" instead of sending the deletion, and the question is
    // settled with it.
    EXPECT_TRUE(drawings::remove(moss.store, page.id));
    EXPECT_TRUE(moss.synchronizeWork());
    EXPECT_EQ(moss.pageName(page.id), "Theirs");
    EXPECT_FALSE(summary(moss).isPendingMerge);
}

TEST_F(TwoClientsTest, TwoEqualChangesAreNoConflict)
{
    for (Client *client : {&ortiz, &moss}) { // as both open the job and find the page that was added
        JobEntity opened = *jobs::get(client->store, job.id);
        // Both set the same sequence independently. When moss runs, the cloud already has an equal
        // one from ortiz, so the job differs in who changed it and when, but not in what it says.
        opened.drawingSequence = {page.id};
        ASSERT_TRUE(jobs::update(client->store, opened));
        ASSERT_TRUE(client->synchronizeWork());
    }
    EXPECT_FALSE(summary(moss).isPendingMerge);
    EXPECT_FALSE(summary(moss).isDirty);
    // The equal change is taken over from the cloud rather than sent once more, which would have
    // put moss's name here.
    EXPECT_EQ(summary(moss).updatedByName, "L. Ortiz");
}

// As a note on a photo stores its job.
TEST_F(TwoClientsTest, AJobStoredAsItWasStandsAgainstNoChange)
{
    // Stores the job even if the name is the one it already has, for that is the case in question:
    // it counts as changed, though it says the same as before.
    const auto store = [this](Client &client, const QString &name) {
        JobEntity changed = *jobs::get(client.store, job.id);
        changed.name = name;
        ASSERT_TRUE(jobs::update(client.store, changed));
    };
    // Either one goes first, with two names each. The names alternate, so what ortiz stores
    // differs from the name of the round before and is a real change every time.
    for (Client *first : {&moss, &ortiz})
        for (const QString name : {"Harbour view 14", "Harbour view 16"}) {
            Client *second = first == &moss ? &ortiz : &moss;
            store(moss, summary(moss).name);
            // The second time starts from a row that is already waiting to be sent. Its state from
            // before the first time must still be known, or the unchanged job would look like a
            // change.
            store(moss, summary(moss).name);
            store(ortiz, name);
            // The first one runs again at the end because the second one's change reached the
            // cloud only after its first run.
            for (Client *client : {first, second, first}) {
                ASSERT_TRUE(client->synchronizeWork());
                EXPECT_FALSE(summary(*client).isPendingMerge);
            }
            for (Client *client : {&moss, &ortiz}) {
                EXPECT_EQ(summary(*client).name, name);
                EXPECT_FALSE(summary(*client).isDirty);
            }
        }
}

TEST_F(TwoClientsTest, NewPagesOnBothSidesAreNoConflictButTwoOrdersAre)
{
    // Sets the whole sequence, so a page that is left out of the list is taken out of the job's
    // order.
    const auto arrange = [&](Client &client, const QList<QUuid> &pages) {
        JobEntity opened = *jobs::get(client.store, job.id);
        opened.drawingSequence = pages;
        ASSERT_TRUE(jobs::update(client.store, opened));
    };
    const QUuid theirs = ortiz.createPage(job, "Island").id, ours = moss.createPage(job, "Bar").id;
    arrange(ortiz, {page.id, theirs});
    arrange(moss, {page.id, ours});
    // ortiz has to run twice: the first time moss's page is not in the cloud yet. Both lists begin
    // with the old page and add one at the end, which can be joined to three pages without a
    // question.
    for (Client *client : {&ortiz, &moss, &ortiz})
        ASSERT_TRUE(client->synchronizeWork());
    for (Client *client : {&ortiz, &moss}) {
        EXPECT_FALSE(summary(*client).isPendingMerge);
        EXPECT_EQ(summary(*client).drawingCount, 3);
    }

    // Now ortiz moves the old page behind another one, while moss puts its own page before theirs.
    // Neither list is the common one with something added at the end, so somebody has to choose.
    arrange(ortiz, {theirs, page.id});
    arrange(moss, {page.id, ours, theirs}); // not at the end, where it would come otherwise
    for (Client *client : {&ortiz, &moss})
        ASSERT_TRUE(client->synchronizeWork());
    EXPECT_TRUE(summary(moss).isPendingMerge);
}

TEST_F(TwoClientsTest, WhoOnlyAddedPagesLeavesTheRestOfTheJobToOthers)
{
    using Change = void (*)(JobEntity &);
    // Lambdas without a capture turn into plain function pointers, and these can be compared. That
    // is what tells the case of a deletion from the others below; a std::function could not be
    // compared that way.
    const Change approve = [](JobEntity &job) { job.jobStatusId = kApproved; };
    const Change deleteIt = [](JobEntity &job) { job.status = EntityStatus::Deleted; };
    // What ortiz does to the job, what moss does to it besides adding pages, and whether anybody
    // has to be asked. No function for moss means that it adds pages and nothing else, and only
    // then may the other change go through silently.
    const struct {
        const char *name;
        Change theirs, ours; // beside a page
        bool isAsked;
    } cases[] = {
        {"a page", approve, nullptr, false},
        {"a name", approve, [](JobEntity &job) { job.name = "Mine"; }, true},
        {"job details", approve, [](JobEntity &job) { job.jobDetailsId = QUuid::createUuid(); }, true},
        {"a page in a deleted job", deleteIt, nullptr, true},
    };
    for (const auto &[name, theirs, ours, isAsked] : cases)
        for (Client *first : {&ortiz, &moss})
            for (const bool isFirst : {true, false}) { // of two pages
                SCOPED_TRACE(std::string(name) + (isFirst ? ", first" : ", last"));
                job = moss.createJob("Harbour view 14");
                moss.createPage(job, "Kitchen");
                for (Client *client : {&moss, &ortiz})
                    ASSERT_TRUE(client->synchronizeWork());
                // Adds two pages in two separate edits, and the further change goes with one of
                // them. If isFirst is true, the values are true, false and it comes with the first
                // page; otherwise they are false, true. One edit that only adds a page must not
                // hide that the other did more.
                for (const bool isOther : {isFirst, !isFirst})
                    change(moss, [&](JobEntity &opened) {
                        opened.drawingSequence << moss.createPage(job, "Island").id;
                        if (isOther && ours)
                            ours(opened);
                    });
                // A deletion goes through remove(), like one that a user makes, and not through a
                // status that is merely set.
                if (theirs == deleteIt)
                    ASSERT_TRUE(jobs::remove(ortiz.store, job.id));
                else
                    change(ortiz, theirs);
                Client *second = first == &moss ? &ortiz : &moss;
                for (Client *client : {first, second, first})
                    ASSERT_TRUE(client->synchronizeWork());
                // If moss goes first, its pages are in the cloud before ortiz sends the deletion.
                // The job then comes back by itself and nobody is asked. If ortiz goes first, moss
                // finds its job deleted and has to answer.
                const bool comesBack = theirs == deleteIt && first == &moss;
                // It is the second one who finds the other's version in the cloud, so a question
                // can come up there.
                EXPECT_EQ(summary(*second).isPendingMerge, isAsked && !comesBack);
                for (Client *client : {&ortiz, &moss}) {
                    EXPECT_TRUE(isAsked || jobs::get(client->store, job.id)->jobStatusId == kApproved);
                    // The page called Kitchen and the two called Island. With a deleted job the
                    // number depends on the answer, so it is not checked.
                    EXPECT_TRUE(theirs == deleteIt || summary(*client).drawingCount == 3);
                }
            }
}

TEST_F(TwoClientsTest, WhoGoesOnFromTheirPagesKeepsTheirOrderAndGoesUpAtOnce)
{
    // The list has the newest job in front, so the last one is the oldest: one that came with the
    // cloud's data and was not created by this client.
    job = *jobs::get(moss.store, jobs::summaries(moss.store)->back().id); // as another program wrote it
    QList<QUuid> pages = job.drawingSequence;
    pages << moss.createPage(job, "Island").id << moss.createPage(job, "Bar").id;
    // Turns the two new pages around, so that Bar comes before Island. The old pages still stand
    // in front in their order, so this is still a matter of adding pages, but the order of the new
    // ones has to survive.
    pages.swapItemsAt(pages.size() - 1, pages.size() - 2);
    change(moss, [&](JobEntity &job) { job.drawingSequence = pages; });
    ASSERT_TRUE(moss.synchronizeWork());
    change(ortiz, [](JobEntity &job) { job.jobStatusId = kApproved; });
    {
        // While the job is held, the run reports the newer version instead of storing it. ortiz
        // thus keeps a changed job that is based on the version before moss's pages.
        const HeldJob open(ortiz.db, job.id);
        EXPECT_TRUE(ortiz.synchronizeWork().newerRows.contains(job.id));
    }
    // One run each must do: ortiz joins its status with moss's pages and sends the result in the
    // same run, or moss would not have the status right after it.
    for (Client *client : {&ortiz, &moss})
        ASSERT_TRUE(client->synchronizeWork());
    EXPECT_EQ(jobs::get(moss.store, job.id)->jobStatusId, kApproved);
    EXPECT_EQ(jobs::get(moss.store, job.id)->drawingSequence, pages);
}

TEST_F(TwoClientsTest, NewPagesAskNobodyHoweverTheConnectionFails)
{
    for (const bool arrives : {true, false}) {
        change(moss, [&](JobEntity &job) { job.drawingSequence << moss.createPage(job, "Island").id; });
        // In the first round the connection is cut without an error status, so the cloud may have
        // the row though moss hears nothing of it. In the second round the cloud answers 503. Both
        // runs fail for moss, which must still know afterwards that it has added pages and nothing
        // else.
        server.disturb({.request = "sync/updated", .status = arrives ? 0 : 503, .cut = arrives, .times = 1});
        EXPECT_FALSE(moss.synchronizeWork());
    }
    ASSERT_TRUE(ortiz.synchronizeWork());
    // Changed on top of what the cloud has by now, while moss still waits with its second page.
    // Its run below has to join the two instead of asking.
    change(ortiz, [](JobEntity &job) { job.jobStatusId = kApproved; });
    for (Client *client : {&ortiz, &moss})
        ASSERT_TRUE(client->synchronizeWork());
    EXPECT_EQ(jobs::get(moss.store, job.id)->jobStatusId, kApproved);
}

TEST_F(TwoClientsTest, WhatOneSetBackStaysWhenItsFirstAnswerWasLost)
{
    const int before = jobs::get(ortiz.store, job.id)->jobStatusId;
    change(ortiz, [](JobEntity &job) { job.jobStatusId = kApproved; });
    server.disturb({.request = "sync/updated", .cut = true, .times = 1});
    EXPECT_FALSE(ortiz.synchronizeWork());
    ASSERT_TRUE(moss.synchronizeWork());
    change(moss, [&](JobEntity &job) { job.drawingSequence << moss.createPage(job, "Island").id; });
    ASSERT_TRUE(moss.synchronizeWork());
    // ortiz goes back to the status of the last version that it knows the cloud to have confirmed.
    // Compared with that one nothing has changed, yet the cloud holds the approval, on which moss
    // has built since. The run must send the old status rather than fetch the approval again.
    change(ortiz, [&](JobEntity &job) { job.jobStatusId = before; });
    ASSERT_TRUE(ortiz.synchronizeWork());
    EXPECT_EQ(jobs::get(ortiz.store, job.id)->jobStatusId, before);
}

// By the version before and by this one in turn
TEST_F(TwoClientsTest, AnUpdateInTheMiddleOfTheWorkAsksNoMoreThanBefore)
{
    for (const bool isOnlyPages : {true, false}) {
        change(moss, [&](JobEntity &job) { job.drawingSequence << moss.createPage(job, "Island").id; });
        // Creates the table by hand, as another version of the program would leave it. The second
        // round creates it again without "if not exists", so it must be gone by then, or the
        // assertion fails.
        ASSERT_TRUE(moss.db.execute("create table pages_revision (revision text primary key)"));
        // The parameter stands in the condition: if it is true, the job's revision is entered, and
        // if it is false, the table stays empty. Empty means here that the change is not known to
        // be one of pages only.
        ASSERT_TRUE(moss.db.execute(
            "insert into pages_revision select local_revision from entity where @IsOnlyPages and id = @Id",
            {{"@IsOnlyPages", isOnlyPages}, {"@Id", job.id}}));
        // Closing and opening again is what makes the client meet the table as it would after an
        // update.
        moss.db.close();
        ASSERT_TRUE(moss.db.open());
        change(ortiz, [&](JobEntity &job) { job.name = QString("Harbour view %1").arg(14 + isOnlyPages); });
        for (Client *client : {&ortiz, &moss})
            ASSERT_TRUE(client->synchronizeWork());
        // Both names are new, "Harbour view 15" in the first round and "Harbour view 14" in the
        // second, so there is a change of the colleague's each time. If moss's is marked as pages
        // only, the two are joined; otherwise the user is asked.
        EXPECT_EQ(summary(moss).isPendingMerge, !isOnlyPages);
    }
}

TEST_F(TwoClientsTest, TwoPagesDeletedByTwoPeopleAreNoConflict)
{
    const QList<QUuid> pages{page.id, moss.createPage(job, "Island").id, moss.createPage(job, "Bar").id};
    JobEntity opened = *jobs::get(moss.store, job.id);
    opened.drawingSequence = pages;
    ASSERT_TRUE(jobs::update(moss.store, opened));
    for (Client *client : {&moss, &ortiz})
        ASSERT_TRUE(client->synchronizeWork());
    for (Client *client : {&ortiz, &moss}) {
        // The comparison serves as an index: ortiz gets 0 and deletes the first page, moss gets 1
        // and deletes Island. Only Bar remains, hence the count of 1 below.
        const QUuid deleted = pages[client == &moss];
        EXPECT_TRUE(drawings::remove(client->store, deleted));
        opened = *jobs::get(client->store, job.id);
        opened.drawingSequence.removeOne(deleted);
        ASSERT_TRUE(jobs::update(client->store, opened));
    }
    // ortiz runs once more to hear of moss's deletion, which goes up only after its first run.
    for (Client *client : {&ortiz, &moss, &ortiz})
        ASSERT_TRUE(client->synchronizeWork());
    for (Client *client : {&ortiz, &moss}) {
        EXPECT_FALSE(summary(*client).isPendingMerge);
        EXPECT_EQ(summary(*client).drawingCount, 1);
    }
}

TEST_F(TwoClientsTest, ALostAnswerIsNoConflict)
{
    // The request whose answer gets lost, and the change that causes it. The function gives back
    // the id of the page, since one case creates a new page in every round.
    struct Case {
        const char *request;
        std::function<QUuid()> change;
    };
    const Case cases[] = {
        {"sync/new", [&] { return moss.createPage(job, "Pantry").id; }},
        {"sync/updated",
         [&] {
             moss.renamePage(page.id, "Kitchen 2");
             return page.id;
         }},
    };
    for (const Case &test : cases)
        for (const char *goesOn : {"", "Kitchen 3"}) { // with the page, before the next run
            SCOPED_TRACE(std::string(test.request) + goesOn);
            const QUuid id = test.change();
            server.disturb({.request = test.request, .cut = true, .times = 1});
            const SyncResult failed = moss.synchronizeWork();
            EXPECT_EQ(failed.result, RequestResult::Unavailable);
            // Without a time the next run lists from the earlier one again. That is how it can
            // find its own row, which the cloud may have taken without being heard.
            EXPECT_FALSE(failed.lastSyncTime);
            // What is needed to recognise one's own lost upload has to be in the database: nothing
            // that was kept in an open connection helps after this.
            moss.db.close(); // the program starts anew
            ASSERT_TRUE(moss.db.open());
            if (*goesOn)
                moss.renamePage(id, goesOn);
            // Read after the possible renaming, so it is the last name given here. The colleague
            // must get this one and not the one from the lost upload.
            const QString name = moss.pageName(id);
            const SyncResult next = moss.synchronizeWork();
            EXPECT_TRUE(next);
            EXPECT_FALSE(summary(moss).isPendingMerge);
            EXPECT_FALSE(summary(moss).isDirty);
            EXPECT_TRUE(ortiz.synchronizeWork());
            EXPECT_EQ(ortiz.pageName(id), name);
        }

    // The cloud lists it only after the next try.
    moss.renamePage(page.id, "Kitchen 4");
    server.disturb({.request = "sync/updated", .cut = true, .times = 1});
    EXPECT_FALSE(moss.synchronizeWork());
    moss.renamePage(page.id, "Kitchen 5");
    server.disturb({.request = "/query", .text = "[]", .times = 1});
    // In the first of the two runs the listing is empty, so moss cannot know that the cloud has
    // "Kitchen 4" already. The page has to stay unsent, without a question and without being
    // reported as refused. The second run lists it and settles the matter.
    for (bool isDirty : {true, false}) {
        const SyncResult result = moss.synchronizeWork();
        EXPECT_TRUE(result && result.refusedJobs.isEmpty());
        EXPECT_FALSE(summary(moss).isPendingMerge);
        EXPECT_EQ(summary(moss).isDirty, isDirty);
    }

    moss.renamePage(page.id, "Kitchen 6");
    server.disturb({.request = "sync/updated", .times = 1, .refusesRows = true});
    // The refused row is a page, but what is reported is the name of its job, which is what a user
    // finds in the list.
    EXPECT_EQ(moss.synchronizeWork().refusedJobs, QStringList(summary(moss).name)) << "that of the page";
}

TEST_F(TwoClientsTest, OnlyTheCloudsOwnAnswersCount)
{
    const DrawingEntity pantry = ortiz.createPage(job, "Pantry");
    EXPECT_TRUE(ortiz.synchronizeWork());
    // Leaves something to do in both directions: a page of moss's to fetch and one of its own to
    // send. Otherwise a run would not make all the requests disturbed below. As every run fails,
    // the renamed page is still waiting when the last case comes to sync/updated.
    ortiz.renamePage(pantry.id, "Scullery");
    moss.renamePage(page.id, "Kitchen 2");
    EXPECT_TRUE(moss.synchronizeWork());
    const std::pair<const char *, const char *> strange[] = {
        {"/query", "<html>Welcome to our guest network</html>"},
        {"/query", "{\"error\":\"none\"}"},
        {"/query", "[{\"id\":"},
        {"sync/batch", "<html>"},
        {"sync/updated", "<html>"},
    };
    for (const auto &[request, answer] : strange) {
        SCOPED_TRACE(answer);
        server.disturb({.request = request, .text = answer});
        const SyncResult result = ortiz.synchronizeWork();
        EXPECT_EQ(result.result, RequestResult::Unavailable);
        EXPECT_TRUE(result.message.endsWith("unexpected answer")) << result.message.toStdString();
        // A strange answer must not move the time forward, or what it should have listed would be
        // skipped from then on.
        EXPECT_FALSE(result.lastSyncTime);
        server.calm();
    }
}

TEST_F(TwoClientsTest, ARowOnWhichTheCloudFailsHoldsUpNoOther)
{
    ortiz.renamePage(page.id, "Theirs");
    EXPECT_TRUE(ortiz.synchronizeWork());
    for (int status : {413, 500}) {
        server.calm();
        // The field body limits the trouble to requests that contain this text. Pages sent
        // together with the bad one fail along with it, so the run has to send them apart for
        // "Pantry" to arrive.
        server.disturb({.request = "sync/", .body = "Too much", .status = status});
        moss.createPage(job, "Too much");
        const QUuid pantry = moss.createPage(job, "Pantry").id;
        // The run reports the failure, although it has fetched and sent everything else. The page
        // that failed stays for the next one: in the second round two such pages are waiting.
        EXPECT_EQ(moss.synchronizeWork().result, RequestResult::Unavailable);
        EXPECT_EQ(moss.pageName(page.id), "Theirs");
        EXPECT_TRUE(ortiz.synchronizeWork());
        EXPECT_EQ(ortiz.pageName(pantry), "Pantry");
    }
    server.calm();
    EXPECT_TRUE(moss.synchronizeWork());
    EXPECT_FALSE(summary(moss).isDirty);
}

TEST_F(TwoClientsTest, ARowWhoseIdIsDamagedStaysHere)
{
    const QUuid damaged = moss.createPage(job, "Damaged").id, pantry = moss.createPage(job, "Pantry").id;
    // With an "x" in front the text is no UUID any more. The number of changed rows is checked,
    // because an update that found nothing would let the test pass without testing anything.
    ASSERT_EQ(moss.db.execute("update entity set id = 'x' || id where id = @Id", {{"@Id", damaged}}), 1);
    EXPECT_TRUE(moss.synchronizeWork());
    EXPECT_TRUE(ortiz.synchronizeWork());
    EXPECT_EQ(ortiz.pageName(pantry), "Pantry");
    // Qt turns text that is no UUID into the null id. If the damaged row were sent, it would end
    // up under that id, where the cloud must have no record.
    EXPECT_EQ(server.record(QUuid().toString(QUuid::WithoutBraces)), "null");
}

TEST_F(TwoClientsTest, AnOpenJobIsLeftAlone)
{
    ortiz.renamePage(page.id, "Theirs");
    EXPECT_TRUE(ortiz.synchronizeWork());
    {
        const HeldJob open(moss.db, job.id);
        const SyncResult result = moss.synchronizeWork();
        EXPECT_TRUE(result);
        EXPECT_FALSE(result.lastSyncTime); // it has to be listed again
        EXPECT_TRUE(result.newerRows.contains(job.id));
        // The page belongs to the job that is held, so it is left alone as well, not just the row
        // of the job.
        EXPECT_EQ(moss.pageName(page.id), "Kitchen");
    }
    const SyncResult result = moss.synchronizeWork();
    EXPECT_TRUE(result.lastSyncTime);
    EXPECT_TRUE(result.newerRows.empty());
    EXPECT_EQ(moss.pageName(page.id), "Theirs");

    // Held until the end of the test, so all the runs below meet an open job.
    const HeldJob open(moss.db, job.id);
    ortiz.renamePage(page.id, "Theirs"); // stored as it was
    EXPECT_TRUE(ortiz.synchronizeWork());
    // The colleague's row is newer but says the same, and that is no news to anybody who has the
    // job open.
    EXPECT_FALSE(moss.synchronizeWork().newerRows.contains(job.id));
    ortiz.renamePage(page.id, "Theirs, too");
    moss.renamePage(page.id, "Mine");
    EXPECT_TRUE(ortiz.synchronizeWork());
    // The first run reports the other version and the second one must not do so again, though it
    // still differs from the one here.
    for (const bool isNews : {true, false}) // afterwards the user knows
        EXPECT_EQ(moss.synchronizeWork().newerRows.contains(job.id), isNews);
}

TEST_F(TwoClientsTest, WhoHoldsNoJobOverwritesNobodysWork)
{
    DrawingEntity read = *drawings::get(moss.store, page.id);
    ortiz.renamePage(page.id, "Theirs");
    EXPECT_TRUE(ortiz.synchronizeWork());
    EXPECT_TRUE(moss.synchronizeWork());
    // The copy was read before the run brought "Theirs". update() notices that the stored row is a
    // newer one and refuses, instead of putting the old name back.
    EXPECT_EQ(drawings::update(moss.store, read).result, RequestResult::Invalid);
    EXPECT_EQ(moss.pageName(page.id), "Theirs");

    read = *drawings::get(moss.store, page.id);
    // The same copy is stored three times without being read again, with a run after the first and
    // the second time. Those runs change the state of the row but not its content, so they must
    // not make the copy count as outdated.
    for (int i = 0; i < 3; ++i) { // an upload between two edits changes nothing
        EXPECT_TRUE(drawings::update(moss.store, read));
        EXPECT_TRUE(i == 2 || moss.synchronizeWork());
    }
}

TEST_F(TwoClientsTest, WorkInADeletedJobBringsItBack)
{
    // Deleted before the job was, and not along with it. When the job comes back, this page must
    // stay away.
    const DrawingEntity old = moss.createPage(job, "Deleted long ago");
    EXPECT_TRUE(drawings::remove(moss.store, old.id));
    EXPECT_TRUE(moss.synchronizeWork());

    EXPECT_TRUE(jobs::remove(moss.store, job.id));
    const DrawingEntity island = ortiz.createPage(job, "Island");
    EXPECT_TRUE(moss.synchronizeWork());
    // ortiz hears of the deletion while it has an unsent page in the job, and so brings the job
    // back. moss takes that over, and the last run shows that things stay that way. Two pages
    // remain: Kitchen and Island.
    for (Client *client : {&ortiz, &moss, &ortiz})
        EXPECT_TRUE(client->synchronizeWork());
    for (Client *client : {&moss, &ortiz}) {
        EXPECT_EQ(jobs::get(client->store, job.id)->status, EntityStatus::Active);
        EXPECT_EQ(drawings::query(client->store, job.id)->size(), 2u);
        EXPECT_FALSE(summary(*client).isDirty);
    }
}

TEST_F(TwoClientsTest, AJobWhoseEndWasHalfHeardComesBackWhole)
{
    moss.renamePage(page.id, QString(300'000, 'x')); // more than goes at once
    for (Client *client : {&moss, &ortiz})
        ASSERT_TRUE(client->synchronizeWork());
    ASSERT_TRUE(jobs::remove(ortiz.store, job.id));
    // Only the first request is cut. Since the long name makes the deletion take more than one,
    // the run breaks off when the cloud has heard only a part of it.
    server.disturb({.request = "sync/updated", .cut = true, .times = 1});
    EXPECT_FALSE(ortiz.synchronizeWork());
    job = *jobs::get(moss.store, job.id);
    job.name = "Harbour view 14";
    ASSERT_TRUE(jobs::update(moss.store, job));
    // The name is checked right after each run: neither the half that the cloud heard nor the rest
    // that ortiz still wants to send may win over moss's change.
    for (Client *client : {&moss, &ortiz, &moss}) {
        ASSERT_TRUE(client->synchronizeWork());
        EXPECT_EQ(summary(*client).name, job.name);
    }
    for (Client *client : {&moss, &ortiz})
        EXPECT_EQ(summary(*client).drawingCount, 1);
}

TEST_F(TwoClientsTest, AFirstRunThatBreaksOffListsTheJobsThatCame)
{
    // This page goes up and is then deleted, so the cloud lists a row that belongs to no visible
    // page. Its id picks out the request that fails below.
    const QUuid deleted = moss.createPage(job, "Island").id;
    EXPECT_TRUE(drawings::remove(moss.store, deleted));
    ASSERT_TRUE(moss.synchronizeWork());
    // The default account again, so the same user as moss, but with an empty store that has to
    // fetch everything.
    Client elsewhere(server);
    elsewhere.signIn();
    server.disturb(
        {.request = "sync/batch", .body = deleted.toByteArray(QUuid::WithoutBraces), .status = 503});
    EXPECT_FALSE(elsewhere.synchronizeWork());
    // The run has failed, yet the job must already be complete enough to be listed, with the name
    // of who changed it and the number of its pages.
    EXPECT_EQ(summary(elsewhere).updatedByName, "J. Moss");
    EXPECT_EQ(summary(elsewhere).drawingCount, 1);
}

TEST_F(TwoClientsTest, WhoeverKeepsHisDeletedJobGetsItsPagesBack)
{
    JobEntity renamed = *jobs::get(moss.store, job.id);
    renamed.name = "Harbour view 14";
    EXPECT_TRUE(jobs::update(moss.store, renamed));
    EXPECT_TRUE(jobs::remove(ortiz.store, job.id));
    for (Client *client : {&ortiz, &moss})
        EXPECT_TRUE(client->synchronizeWork());
    EXPECT_TRUE(summary(moss).isPendingMerge);
    // Keeping one's own job must undo the whole deletion. The page was deleted along with the job,
    // and moss never touched it, so it has to come back without a question of its own.
    EXPECT_TRUE(conflicts::resolve(moss.store, job.id, Resolution::KeepLocal));
    for (Client *client : {&moss, &ortiz}) {
        EXPECT_TRUE(client->synchronizeWork());
        EXPECT_EQ(summary(*client).name, "Harbour view 14");
        EXPECT_EQ(summary(*client).drawingCount, 1);
        EXPECT_FALSE(summary(*client).isPendingMerge);
    }
}

TEST_F(TwoClientsTest, AJobDeletedDuringTheOthersRunIsKeptWithItsPages)
{
    JobEntity renamed = *jobs::get(moss.store, job.id);
    renamed.name = "Harbour view 14";
    EXPECT_TRUE(jobs::update(moss.store, renamed));
    EXPECT_TRUE(jobs::remove(ortiz.store, job.id));
    EXPECT_TRUE(ortiz.synchronizeWork());
    // The listing says nothing of the deletion, so moss sends its new name unaware. That the job
    // is deleted can come to light only after that, and the question must arise all the same.
    server.disturb({.request = "/query", .text = "[]", .times = 1}); // as the cloud was before
    EXPECT_TRUE(moss.synchronizeWork());
    EXPECT_TRUE(conflicts::resolve(moss.store, job.id, Resolution::KeepLocal));
    for (Client *client : {&moss, &ortiz}) {
        EXPECT_TRUE(client->synchronizeWork());
        EXPECT_EQ(summary(*client).drawingCount, 1);
    }
}

// One draws in a job that the other one deletes. Whatever is answered counts for both, also when the other
// one synchronises before that.
TEST_F(TwoClientsTest, WhoHasDrawnInADeletedJobDecidesForBoth)
{
    using enum Resolution;
    // The answers for the job and for the page, and the pages that both must have in the end. None
    // means that the question is left open at first. One's own page cannot exist without its job,
    // so keeping the page outweighs giving up the job.
    const struct {
        const char *name;
        Resolution job, page;
        QStringList pages; // in the end; none: the job is deleted
    } cases[] = {
        {"the deleted job", KeepCloud, KeepCloud, {}},
        {"my job", KeepLocal, KeepLocal, {"Bar", "Mine", "Pantry"}},
        {"my page needs its job", KeepCloud, KeepLocal, {"Bar", "Mine", "Pantry"}},
        {"my job without the page", KeepLocal, KeepCloud, {"Bar", "Pantry"}},
        {"the job's end, before the page", KeepCloud, None, {"Bar", "Mine", "Pantry"}},
        {"the page's end, before the job", None, KeepCloud, {"Bar", "Pantry"}},
    };
    for (const auto &[name, ofJob, ofPage, pages] : cases)
        for (const bool isRenamed : {false, true}) { // then the job itself was changed on both sides, too
            SCOPED_TRACE(std::string(name) + (isRenamed ? ", renamed" : ""));
            job = moss.createJob("Harbour view 14");
            page = moss.createPage(job, "Kitchen");
            moss.createPage(job, "Pantry");
            for (Client *client : {&moss, &ortiz})
                ASSERT_TRUE(client->synchronizeWork());

            // The deletion is in the cloud before moss draws anything, so it is moss who finds out
            // and is asked.
            ASSERT_TRUE(jobs::remove(ortiz.store, job.id));
            ASSERT_TRUE(ortiz.synchronizeWork());
            moss.renamePage(page.id, "Mine");
            moss.createPage(job, "Bar");
            // The job is read in either case but stored only if it is to be renamed. Without that,
            // moss has changed pages alone and must be asked about the job nevertheless.
            if (JobEntity renamed = *jobs::get(moss.store, job.id); isRenamed) {
                renamed.name = "Harbour view 16";
                ASSERT_TRUE(jobs::update(moss.store, renamed));
            }
            // Two rounds, so that repeated runs on either side neither settle the question nor ask
            // it twice. The three pages are Mine, Pantry and Bar; the two questions are the job
            // and the renamed page.
            for (Client *client : {&moss, &ortiz, &moss, &ortiz}) {
                ASSERT_TRUE(client->synchronizeWork());
                EXPECT_EQ(jobs::get(ortiz.store, job.id)->status, EntityStatus::Deleted);
                EXPECT_TRUE(summary(moss).isPendingMerge);
                EXPECT_EQ(summary(moss).drawingCount, 3) << "nothing goes before the answer";
                EXPECT_EQ(conflicts::query(moss.store, job.id)->conflicts.size(), 2u);
            }

            // resolve() with None settles nothing and reports that as a failure, so the expected
            // value follows from the answer itself.
            EXPECT_EQ(bool(conflicts::resolve(moss.store, job.id, ofJob)), ofJob != None);
            EXPECT_EQ(bool(conflicts::resolve(moss.store, page.id, ofPage)), ofPage != None);
            if (ofJob == None || ofPage == None) { // the rest is asked again
                ASSERT_TRUE(moss.synchronizeWork());
                EXPECT_TRUE(summary(moss).isPendingMerge);
                const auto left = conflicts::query(moss.store, job.id);
                // Whatever is left is answered in favour of moss. If the job was given up first,
                // keeping the page brings all three pages back; if the page was given up first,
                // keeping the job brings back Bar and Pantry without it.
                for (const ConflictSummary &conflict : left->conflicts)
                    EXPECT_TRUE(conflicts::resolve(moss.store, conflict.id, KeepLocal));
            }
            for (Client *client : {&moss, &ortiz, &moss}) {
                ASSERT_TRUE(client->synchronizeWork());
                const auto stored = drawings::query(client->store, job.id);
                QStringList found;
                for (const DrawingEntity &each : *stored)
                    found << each.name;
                // The order in which the pages are stored does not matter here; the expected lists
                // are in alphabetical order.
                found.sort();
                EXPECT_EQ(found.join(", ").toStdString(), pages.join(", ").toStdString());
                EXPECT_EQ(jobs::get(client->store, job.id)->isDeleted(), pages.isEmpty());
            }
            EXPECT_EQ(moss.db.value("select count(*) from conflict")->toInt(), 0);
        }
}

TEST_F(TwoClientsTest, WhoHasChangedOrTakenAPhotoOfADeletedJobIsAskedToo)
{
    // First a photo that the cloud has and that is changed afterwards, then one that was never
    // sent. Photos have a run of their own, so in the second round synchronizeWork() must notice
    // it from the store alone.
    for (const bool isSent : {true, false}) {
        job = moss.createJob("Harbour view 14");
        moss.createPage(job, "Kitchen");
        ASSERT_TRUE(moss.synchronizeWork() && ortiz.synchronizeWork());
        PhotoEntity photo("Sink");
        ASSERT_TRUE(photos::create(moss.store, job.id, photo, "large", "small"));
        if (isSent) {
            ASSERT_TRUE(moss.synchronizePhotos(job.id));
            photo = *photos::get(moss.store, photo.id);
            photo.name = "Sink, 80 cm";
            ASSERT_TRUE(photos::update(moss.store, photo));
        }
        ASSERT_TRUE(jobs::remove(ortiz.store, job.id));
        for (Client *client : {&ortiz, &moss, &ortiz, &moss})
            ASSERT_TRUE(client->synchronizeWork());
        EXPECT_TRUE(summary(moss).isPendingMerge) << isSent;
        // Giving up the job settles the photo as well: no run after it may bring the job back on
        // its account.
        EXPECT_TRUE(conflicts::resolve(moss.store, job.id, Resolution::KeepCloud));
        for (Client *client : {&moss, &ortiz, &moss}) {
            ASSERT_TRUE(client->synchronizeWork());
            EXPECT_TRUE(jobs::get(client->store, job.id)->isDeleted());
        }
    }
}

TEST_F(TwoClientsTest, ADeletedJobComesBackWithItsPhotos)
{
    PhotoEntity photo("Sink");
    ASSERT_TRUE(photos::create(moss.store, job.id, photo, "large", "small"));
    for (Client *client : {&moss, &ortiz})
        ASSERT_TRUE(client->synchronizePhotos(job.id));
    ASSERT_TRUE(jobs::remove(ortiz.store, job.id));
    ASSERT_TRUE(ortiz.synchronizeWork());
    // New work in the deleted job. It brings the job back without a question, and the photo, which
    // was deleted along with it, has to follow on both sides.
    moss.createPage(job, "Island");
    for (Client *client : {&moss, &moss, &ortiz})
        ASSERT_TRUE(client->synchronizeWork());
    for (Client *client : {&ortiz, &moss}) {
        ASSERT_TRUE(client->synchronizePhotos(job.id));
        EXPECT_EQ(photos::query(client->store, job.id)->size(), 1u);
        // Looks for the picture itself and not just for the photo's entry, since an entry without
        // its original would be of no use.
        EXPECT_EQ(assets::query(client->store, photo.id, {EntityType::AssetJpgOriginal})->size(), 1u);
    }
}

TEST_F(TwoClientsTest, NobodyIsAskedAboutAPhotoThatWasDeletedBeforeItCame)
{
    PhotoEntity photo("Sink");
    ASSERT_TRUE(photos::create(moss.store, job.id, photo, "large", "small"));
    ASSERT_TRUE(moss.synchronizePhotos(job.id));
    ASSERT_TRUE(photos::remove(moss.store, photo.id));
    ASSERT_TRUE(moss.synchronizePhotos(job.id));
    // ortiz has never had this photo and gets it as deleted already. There is nothing here that
    // the deletion could stand against.
    EXPECT_EQ(ortiz.synchronizePhotos(job.id).conflicts, 0);
}

// Whoever deleted it has changed nothing else: that must not stand against what was changed meanwhile.
TEST_F(TwoClientsTest, WhatComesBackWithItsJobIsNoChange)
{
    PhotoEntity photo("Sink");
    ASSERT_TRUE(photos::create(moss.store, job.id, photo, "large", "small"));
    for (Client *client : {&moss, &ortiz})
        ASSERT_TRUE(client->synchronizePhotos(job.id));
    for (const bool isHeard : {true, false}) { // whether the cloud hears of the job's end
        ASSERT_TRUE(jobs::remove(ortiz.store, job.id));
        // In the first round the deletion reaches the cloud before moss renames the job, in the
        // second it still waits with ortiz. This is why only the first round has a question to
        // resolve below.
        EXPECT_TRUE(!isHeard || ortiz.synchronizeWork());
        JobEntity renamed = *jobs::get(moss.store, job.id);
        renamed.name += " b";
        ASSERT_TRUE(jobs::update(moss.store, renamed));
        ASSERT_TRUE(moss.synchronizeWork());
        EXPECT_TRUE(!isHeard || conflicts::resolve(moss.store, job.id, Resolution::KeepLocal));
        photo = *photos::get(moss.store, photo.id);
        photo.name += ", 80 cm";
        ASSERT_TRUE(photos::update(moss.store, photo));
        const QString kitchen = isHeard ? "Kitchen, north wall" : "Kitchen, south wall";
        // moss sends its job and photo first, then ortiz gets back what it had deleted. The rows
        // restored there must count as unchanged from now on.
        for (Client *client : {&moss, &ortiz})
            ASSERT_TRUE(client->synchronizeWork());
        moss.renamePage(page.id, kitchen);
        // ortiz runs before moss has sent the new page name. If it took the restored page for a
        // change of its own, it would send it now, and moss would run into a conflict.
        for (Client *client : {&ortiz, &moss, &ortiz}) {
            ASSERT_TRUE(client->synchronizeWork());
            EXPECT_EQ(client->synchronizePhotos(job.id).conflicts, 0);
            EXPECT_FALSE(summary(*client).isPendingMerge) << isHeard;
        }
        EXPECT_EQ(photos::get(ortiz.store, photo.id)->name, photo.name);
        EXPECT_EQ(ortiz.pageName(page.id), kitchen);
    }
}

TEST_F(TwoClientsTest, AConflictOfJobDetailsShowsInTheJobList)
{
    JobDetailsEntity details;
    details.name = "Access";
    ASSERT_TRUE(jobDetails::create(moss.store, job, details));
    for (Client *client : {&moss, &ortiz})
        EXPECT_TRUE(client->synchronizeWork());
    // Both change the same record, and ortiz sends its version first, so the conflict arises with
    // moss. It belongs to the details and not to the job, but it has to show in the job's summary.
    for (Client *client : {&ortiz, &moss}) {
        JobDetailsEntity changed = *jobDetails::get(client->store, details.id);
        changed.name = client == &moss ? "Mine" : "Theirs";
        EXPECT_TRUE(jobDetails::update(client->store, changed));
        EXPECT_TRUE(client->synchronizeWork());
    }
    EXPECT_TRUE(summary(moss).isPendingMerge);
}

TEST_F(TwoClientsTest, JobDetailsBegunOnBothSidesAreTwoVersionsOfOneRecord)
{
    // Does what opening the details for the first time does: creates a record, enters it in the
    // job and sends both. An empty account stands for somebody who has looked at the details
    // without filling anything in.
    const auto begin = [&](Client &client, const QString &account) {
        JobEntity opened = *jobs::get(client.store, job.id);
        JobDetailsEntity details;
        const Property name{PropertyValueType::Text, account};
        if (!account.isEmpty())
            details.account = Category{"Account", {{"name", name}}};
        ASSERT_TRUE(jobDetails::create(client.store, opened, details));
        opened.jobDetailsId = details.id;
        ASSERT_TRUE(jobs::update(client.store, opened));
        ASSERT_TRUE(client.synchronizeWork());
    };
    begin(ortiz, "Hill Homes");
    begin(moss, "Hill Homes");
    // Both records were created separately and the job points to another one on each side. With
    // equal content that must be joined silently.
    EXPECT_FALSE(summary(moss).isPendingMerge) << "they say the same";

    const auto beginBoth = [&](const QString &theirs, const QString &ours) {
        job = moss.createJob("Harbour view 14");
        for (Client *client : {&moss, &ortiz})
            ASSERT_TRUE(client->synchronizeWork());
        begin(ortiz, theirs);
        begin(moss, ours);
    };
    for (const bool isMine : {true, false}) { // the other one has only looked at them
        // One side has the account and the other has an empty record. In both directions the
        // filled one must win, whoever sent first, for an empty record contradicts nothing.
        beginBoth(isMine ? "" : "Hill Homes", isMine ? "Hill Homes" : "");
        for (Client *client : {&moss, &ortiz}) {
            ASSERT_TRUE(client->synchronizeWork());
            EXPECT_FALSE(summary(*client).isPendingMerge);
            const QUuid id = jobs::get(client->store, job.id)->jobDetailsId;
            EXPECT_TRUE(jobDetails::get(client->store, id)->account) << isMine;
        }
    }

    beginBoth("Hill Homes", "Harbour Ltd");
    EXPECT_TRUE(summary(moss).isPendingMerge);
    // The only question is about the details. That the job points to two different records is not
    // put to the user as a conflict of its own.
    EXPECT_EQ(moss.db.value("select group_concat(type_id) from conflict")->toString(), "404");
    // Read from the job after the run, because the two records have become one and the job tells
    // which id it has now. The same id must lead to the record at ortiz below.
    const QUuid details = jobs::get(moss.store, job.id)->jobDetailsId;
    ASSERT_TRUE(conflicts::resolve(moss.store, details, Resolution::KeepLocal));
    for (Client *client : {&moss, &ortiz})
        EXPECT_TRUE(client->synchronizeWork());
    EXPECT_TRUE(jobDetails::get(ortiz.store, details)->attributes().contains("Harbour Ltd"));
}

TEST_F(SynchronizeTest, OthersGetTheDatabaseDuringEveryCallAndBetweenSmallPieces)
{
    Client other{server, {.email = "l.ortiz@vardel.example"}};
    other.signIn();
    {
        // One transaction for 30 jobs with 30 pages each, which makes 930 rows. With 2000
        // characters in each page name, that is 1.8 million characters, enough to make the run go
        // in many pieces.
        Database::Transaction work(other.db);
        for (int i = 0; i < 30; ++i) {
            const JobEntity job = other.createJob(QString("Job %1").arg(i));
            for (int page = 0; page < 30; ++page)
                other.createPage(job, QString(2000, 'x'));
        }
        ASSERT_TRUE(work.commit());
    }
    std::vector<std::future<std::optional<QVariant>>> readers;
    int served = 0;
    const auto read = [&](Client &reader) {
        // The future is kept in the list, because one that comes from std::async waits in its
        // destructor until the thread is done. Dropped here, it would block for as long as the
        // database is locked and the limit of five seconds would mean nothing.
        readers.push_back(
            std::async(std::launch::async, [&] { return reader.db.value("select count(*) from entity"); }));
        // Counts the reader only if it got its result while the cloud still held the call. A
        // client that kept a transaction open across a request would make it wait in vain.
        served += readers.back().wait_for(std::chrono::seconds(5)) == std::future_status::ready;
    };
    server.disturb({.request = "", .meanwhile = [&] { read(other); }});
    ASSERT_TRUE(other.synchronizeWork());
    server.calm();
    // So far it was about sending, with the database of the one who created the jobs. Now the
    // other client fetches them, and its own database is the one to be read.
    server.disturb({.request = "", .meanwhile = [&] { read(client); }});

    std::atomic<bool> isOver = false;
    // Used by the watcher alone until it has been joined, so it needs no lock. Equal counts fall
    // together, and what remains is one entry for each size of the table that was seen.
    std::set<int> states; // of the table, as somebody else sees it who asks all the time
    std::thread watcher([&] {
        while (!isOver)
            states.insert(client.db.value("select count(*) from entity")->toInt());
    });
    // Nothing may leave the test between the start of the watcher and join(), for destroying a
    // thread that can still be joined ends the program. So the result is checked only after that.
    const SyncResult result = client.synchronizeWork();
    isOver = true;
    watcher.join();
    EXPECT_TRUE(result) << result.message.toStdString();
    EXPECT_GE(readers.size(), 6u);
    EXPECT_EQ(served, int(readers.size()));
    // Eight different counts mean that the rows became visible in at least seven steps, with room
    // for others in between. A run that stored everything in one transaction would show two.
    EXPECT_GE(states.size(), 8u);
}

} // namespace
