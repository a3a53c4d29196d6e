#include "ui/templating/OpenPage.h"

using namespace vardel;

// What the dialog stores must not be undone by the next change of the open job, and its new status counts at
// once.
TEST(JobProperties, OfTheOpenJobAreStoredThroughIt)
{
    OpenPage open;
    JobContext &job = *open.page->session()->job;
    job.showDrawing(job.createBlankDrawing());
    open.page->session()->commands.createCommand("DrawRectangleCommand", true);
    Ui ui = open.ui();
    const auto company = std::make_shared<CompanyBootstrap>(*open.services.store.user->company);
    company->jobStatuses[1].id = 3; // a new one, since the job was opened
    const auto user = std::make_shared<UserState>(*open.services.store.user);
    user->company = company;
    open.shell.setUser(user);
    QObject *properties = open.page->action("jobProperties");
    QMetaObject::invokeMethod(properties, "trigger");
    ASSERT_TRUE(ui.item("jobName"));
    EXPECT_FALSE(ui.item("jobEdgeStyles", 100)->isEnabled());
    ui.type(" and pantry");
    ui.item("jobStatus")->setProperty("currentIndex", 1); // forbids to change the job
    ui.click("confirm");
    ASSERT_TRUE(ui.waitGone("jobName"));

    const auto stored = [&] { return *jobs::get(open.company.store, job.entity.id); };
    EXPECT_EQ(stored().name, "Kitchen and pantry");
    EXPECT_EQ(stored().jobStatusId, 3);
    EXPECT_TRUE(open.page->jobTitle().endsWith("Kitchen and pantry"));
    job.save();
    EXPECT_EQ(stored().name, "Kitchen and pantry");
    EXPECT_FALSE(open.page->running());
    EXPECT_FALSE(properties->property("enabled").toBool());
}
