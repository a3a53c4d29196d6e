/*
 * Checks that a new job's reference is filled in from the user's setting: with one job stored,
 * "A-{job#}" becomes "A-2", and the name stays empty.
 */
#include "ui/home/HomeWindow.h"

using namespace vardel;

TEST(JobPrefix, BeginsNewJobsAsTheSettingsSay)
{
    HomeWindow home;
    home.add("Kitchen");
    home.userSettings.company.set<QString>("jobPrefixReference", "A-{job#}");
    home.show();
    Ui ui = home.ui();
    ASSERT_TRUE(ui.item("jobRow0"));
    ui.click("newJob");
    ASSERT_TRUE(ui.item("jobReference"));
    EXPECT_EQ(ui.item("jobReference")->property("text"), "A-2");
    EXPECT_EQ(ui.item("jobName")->property("text"), "") << "the default stands for nothing";
}
