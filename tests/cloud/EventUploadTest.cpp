/*
 * Checks that events logged in the local database reach the cloud and leave the queue only when
 * they are done with. Tests log events, make the server refuse or fail some requests, run
 * uploadEvents() and then compare what still waits with what the server received. Issue reports
 * also carry a file, which goes up ahead of its event.
 */
#include "cloud/EventUpload.h"

#include "Client.h"
#include "core/JsonText.h"
#include "storage/Events.h"

#include <QDir>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

class EventUploadTest : public testing::Test
{
protected:
    void SetUp() override
    {
        client.signIn();
        // Drops the calls of signing in, so that a test finds only its own.
        server.takeCalls();
    }

    void log(EventType type)
    {
        // The null entry is there to show that values without content are left out of what is
        // sent.
        ASSERT_TRUE(events::log(client.store, type, {{"note", "x"}, {"none", nullptr}}));
    }
    // Writes past events::log() to get a detail that it would not produce. The row is found by its
    // type, so exactly one event of that type may be waiting.
    void setDetail(EventType type, const char *detail)
    {
        ASSERT_EQ(
            client.db.execute(
                "update event set detail = @Detail where type_id = @Type",
                {{"@Detail", QString(detail)}, {"@Type", int(type)}}),
            1);
    }
    // The types of the events still in the queue, in the order of the query.
    std::vector<int> waiting()
    {
        const auto found = events::query(client.store);
        std::vector<int> types;
        for (const Event &event : *found)
            types.push_back(int(event.typeId));
        return types;
    }
    // Empties the record of calls too, so a second count covers only what came later.
    int sentBatches()
    {
        int count = 0;
        for (const DevCloud::Call &call : server.takeCalls())
            count += call.path.endsWith("upload2");
        return count;
    }

    DevCloud server;
    const bool isUp = server.start();
    Client client{server};
};

// With nothing logged there is no call at all. After a 503 the event, type 2000, keeps waiting and
// goes up with the next run, and the sent row names the company and the user and has the machine's
// description added to its detail.
TEST_F(EventUploadTest, SendsEachEventOnceWithWhereItComesFrom)
{
    ASSERT_TRUE(uploadEvents(client.cloud, client.store));
    EXPECT_EQ(sentBatches(), 0);

    log(EventType::ClientSession);
    server.disturb({.request = "upload2", .status = 503, .times = 1});
    EXPECT_FALSE(uploadEvents(client.cloud, client.store));
    EXPECT_EQ(waiting(), std::vector{2000});
    server.takeCalls();

    ASSERT_TRUE(uploadEvents(client.cloud, client.store));
    EXPECT_TRUE(waiting().empty());
    const auto calls = server.takeCalls();
    ASSERT_EQ(calls.size(), 1u);
    const Json sent = parseJson(calls[0].body).at(0);
    EXPECT_EQ(sent["companyId"], jsonOf(client.store.user->company->id));
    EXPECT_EQ(sent["entityId"], jsonOf(client.store.user->user.id));
    EXPECT_EQ(sent["attachmentPath"], nullptr);
    EXPECT_EQ(sent["detail"]["note"], "x");
    EXPECT_FALSE(sent["detail"].contains("none"));
    EXPECT_TRUE(sent["detail"]["machineInfo"].contains("machineOS"));
}

// One row holds broken JSON, the other is refused by the server whenever its text is in the body.
// In both rounds the two fresh events must get through, while types 3000 and 3010 stay and the run
// reports failure. A refusal of a whole batch must therefore not stop the good events in it.
TEST_F(EventUploadTest, OneBadRowHoldsUpNoOther)
{
    log(EventType::ClientDatabaseReset);
    log(EventType::ClientDatabaseResync);
    setDetail(EventType::ClientDatabaseReset, "{no JSON");
    setDetail(EventType::ClientDatabaseResync, R"({"refuse":"this"})");
    for (int status : {400, 500}) {
        server.calm();
        server.disturb({.request = "upload2", .body = R"("refuse")", .status = status});
        log(EventType::ClientSession);
        log(EventType::ClientSystemApplyPatch);
        EXPECT_FALSE(uploadEvents(client.cloud, client.store));
        EXPECT_EQ(waiting(), (std::vector{3000, 3010})) << status;
    }
}

// Four events of a little over 100,000 bytes each take two calls, so neither a call per event nor
// one call for everything would pass.
TEST_F(EventUploadTest, LargeEventsTravelInBatches)
{
    const std::string large(100'000, 'x');
    for (int i = 0; i < 4; ++i)
        ASSERT_TRUE(events::log(client.store, EventType::ClientSession, {{"text", large}}));
    ASSERT_TRUE(uploadEvents(client.cloud, client.store));
    EXPECT_EQ(sentBatches(), 2);
    EXPECT_TRUE(waiting().empty());
}

// The name has a space and a hash sign, which must be escaped to arrive whole in an address; the
// server sees them unchanged, under a folder name in lower case. The second issue has no file on
// disk and goes up without one.
TEST_F(EventUploadTest, IssuesWaitUntilTheirFileIsUp)
{
    QDir(client.folder.path()).mkpath("Issues");
    QFile file(client.folder.filePath("Issues/a b#1.zip"));
    ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write("zip") == 3);
    file.close();
    const QUuid company = client.store.user->company->id;
    IssueDetail issue;
    issue.jobName = "Kitchen";
    for (const char *path : {"Issues/a b#1.zip", "Issues/gone.zip"})
        ASSERT_TRUE(events::logIssue(client.store, company, {}, issue, path));

    // Both answers are taken as passing troubles: the issue and its file stay for the next run.
    for (int status : {503, 429}) {
        server.disturb({.request = "attachment", .status = status, .times = 1});
        EXPECT_FALSE(uploadEvents(client.cloud, client.store));
        EXPECT_EQ(waiting().size(), 1u) << status; // the one without a file is not held up
        EXPECT_TRUE(file.exists());
    }
    server.takeCalls();
    ASSERT_TRUE(uploadEvents(client.cloud, client.store));
    EXPECT_TRUE(waiting().empty());
    EXPECT_FALSE(file.exists());
    const auto calls = server.takeCalls();
    // The file comes first and the event second. Once both are up, the local file is deleted.
    ASSERT_EQ(calls.size(), 2u);
    EXPECT_EQ(calls[0].path, "/api/client2/event/attachment/issues/a b#1.zip");
    EXPECT_EQ(calls[0].body, "zip");
    EXPECT_EQ(parseJson(calls[1].body).at(0).at("detail").at("jobName"), "Kitchen");
}

// Status 413 is final, whether it meets the file or the event: the file is gone after the first
// run. The result of that run is left open; the next one must succeed and leave nothing waiting,
// so a report that is too large does not come back with every upload.
TEST_F(EventUploadTest, AReportThatTheCloudDoesNotTakeIsSentOnce)
{
    QDir(client.folder.path()).mkpath("Issues");
    for (const char *refused : {"attachment", "upload2"}) {
        QFile file(client.folder.filePath("Issues/large.zip"));
        ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write("zip") == 3);
        file.close();
        ASSERT_TRUE(
            events::logIssue(client.store, client.store.user->company->id, {}, {}, "Issues/large.zip"));
        server.disturb({.request = refused, .status = 413, .times = 1});
        (void)uploadEvents(client.cloud, client.store);
        EXPECT_FALSE(file.exists()) << refused;
        ASSERT_TRUE(uploadEvents(client.cloud, client.store));
        EXPECT_TRUE(waiting().empty()) << refused;
    }
}

// The same type is passed in each time, but the result decides what is stored: 3030 for the first
// run, 3032 for a repeat right after it and 3031 when the server is down. The failure also keeps
// its reason in the detail.
TEST_F(EventUploadTest, TellsHowASynchronisationEnded)
{
    const auto logged = [&] {
        EXPECT_TRUE(
            logSynchronization(client.store, EventType::ClientDatabaseSyncWork, client.synchronizeWork()));
        return waiting().back();
    };
    EXPECT_EQ(logged(), 3030);
    EXPECT_EQ(logged(), 3032);
    server.stop();
    EXPECT_EQ(logged(), 3031);
    EXPECT_TRUE(
        events::query(client.store)->back().detail.contains("\"reason\": \"GetEntityRevisions failed"));
}

} // namespace
