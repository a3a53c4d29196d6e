#include "Client.h"

using namespace vardel;

namespace {

class SynchronizeTest : public testing::Test
{
protected:
    void SetUp() override
    {
        client.signIn();
        ASSERT_TRUE(client.store.user->company);
    }

    DevCloud server;
    const bool isUp = server.start();
    Client client{server};
};

} // namespace

TEST_F(SynchronizeTest, TheCompanysJobsArriveAndASecondRunChangesNothing)
{
    const UserState &user = *client.store.user;
    EXPECT_EQ(user.user.fullName(), "J. Moss");
    EXPECT_EQ(user.company->name, "Acme Countertops");
    EXPECT_EQ(user.edgeStyleSets.size(), 1u);
    EXPECT_TRUE(user.access.canCreateJob());

    const SyncResult first = client.synchronizeWork();
    ASSERT_TRUE(first) << first.message.toStdString();
    EXPECT_TRUE(first.statistics.counts.anyUpdates());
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

    server.takeCalls();
    const SyncResult second = client.synchronizeWork(*first.lastSyncTime);
    EXPECT_FALSE(second.statistics.counts.anyUpdates());
    EXPECT_EQ(server.takeCalls().size(), 1u); // the listing alone
}
