/*
 * Checks how the chosen people, statuses and dates become the filter of the job list. The first
 * two tests save choices through JobFilters and read back the filter or the user settings; the
 * other two work the dialogs of a shown home page and look at its rows and chips. JobFilters is
 * handed no window, yet it works on the settings of the one that stands, so the window is made
 * first.
 */
#include "core/JsonText.h"
#include "ui/home/HomeWindow.h"

using namespace vardel;

namespace {

const QUuid kColleague("{00000000-0000-0000-0000-0000000000aa}"),
    kGone("{00000000-0000-0000-0000-0000000000bb}");

// The company has one more user, as a synchronisation tells.
void addColleague(PageWindow &page, QUuid id = kColleague)
{
    // The company and the user are copied, changed and put back as new objects, so whoever still
    // holds the old pointers keeps the old list of users.
    auto company = std::make_shared<CompanyBootstrap>(*page.services.store.user->company);
    // An empty list first gets the signed-in user, who is thus people[0] in the tests. A second
    // call finds the list filled and only appends.
    if (company->users.isEmpty())
        company->users = {{page.company.userId, {}, "Ada", "Stone"}};
    company->users.append({id, {}, "Max", "Quartz"});
    auto user = std::make_shared<UserState>(*page.services.store.user);
    user->company = company;
    page.services.store.user = user;
}

void changeBy(HomeWindow &home, QUuid job, QUuid user, const QDateTime &at = QDateTime::currentDateTimeUtc())
{
    // An ASSERT in a helper leaves only the helper, so after a failure here the test itself goes
    // on.
    ASSERT_TRUE(home.company.db.execute(
        "update entity set created_by = @User, updated_by = @User, updated_at = @At where id = @Id",
        {{"@User", user}, {"@At", ticksOf(at)}, {"@Id", job}}));
    // The row was changed behind the back of the storage functions, so the summary of the job has
    // to be brought up to date too.
    ASSERT_TRUE(jobs::updateSummary(home.company.store, job));
}

} // namespace

TEST(JobFilters, DatesBeginInLocalTime)
{
    using enum JobFilterTypeByDate;
    // Today is passed in, which keeps the expected days independent of the clock. Last45Days, for
    // example, goes back from 4 March 2026 by 4 days to 28 February, by 28 to 31 January and by 13
    // more to 18 January.
    const struct {
        JobFilterTypeByDate dates;
        QDate today, first;
    } cases[] = {
        {Today, {2026, 3, 4}, {2026, 3, 4}},
        {ThisWeek, {2026, 3, 4}, {2026, 3, 1}}, // a Wednesday; weeks begin on Sunday
        {ThisWeek, {2026, 3, 1}, {2026, 3, 1}},
        {Last7Days, {2026, 3, 4}, {2026, 2, 25}},
        {ThisMonth, {2026, 3, 1}, {2026, 2, 28}}, // with the day before
        {ThisQuarter, {2026, 5, 10}, {2026, 3, 31}},
        {ThisQuarter, {2028, 3, 10}, {2027, 12, 31}},
        {ThisYear, {2026, 1, 1}, {2025, 12, 31}},
        {Last45Days, {2026, 3, 4}, {2026, 1, 18}},
        {Last90Days, {2026, 3, 4}, {2025, 12, 4}},
    };
    PageWindow page;
    JobFilters filters;
    // With nothing saved yet the filter equals an empty one.
    EXPECT_EQ(filters.current(), JobFilter());
    for (const auto &[dates, today, first] : cases) {
        page.userSettings.company.set("jobFilterByDateType", dates);
        // The end is expected to stay 0 for each of these choices, unlike for the single day
        // below.
        const JobFilter filter = filters.current(today);
        EXPECT_EQ(filter.from, ticksOf(first.startOfDay())) << int(dates);
        EXPECT_EQ(filter.to, 0);
    }

    // A single day is a whole one.
    const QDateTime day = QDate(2026, 3, 4).startOfDay();
    filters.save({{"dates", int(Custom)}, {"firstDay", day}, {"lastDay", day}});
    // Sends the settings through their stored form and back, so the two days are read as they
    // would be after a restart and not as the values just saved.
    page.userSettings.setContent(page.userSettings.content());
    const JobFilter filter = filters.current();
    EXPECT_EQ(filter.from, ticksOf(day));
    // The end belongs to the range: it is the last tick before 5 March begins. Without the added
    // day, a range from a day to itself would hold a single moment.
    EXPECT_EQ(filter.to, ticksOf(day.addDays(1)) - 1);
}

// Whoever is new tomorrow was not left out today.
TEST(JobFilters, AllIsNoListOfTodays)
{
    HomeWindow home;
    addColleague(home);
    JobFilters filters;
    QVariantList people = filters.people(), statuses = filters.statuses();
    ASSERT_EQ(people.size(), 2);
    ASSERT_GT(statuses.size(), 1);
    filters.save({{"people", people}, {"statuses", statuses}});
    const QUuid company = home.company.companyId;
    // An empty list of users has two readings, all people or no choice made yet. This flag tells
    // them apart.
    EXPECT_TRUE(home.userSettings.hasJobFilterUsers(company)) << "else it is one's own jobs again";
    EXPECT_TRUE(home.userSettings.jobFilterUsers(company).isEmpty());
    EXPECT_TRUE(home.userSettings.jobFilterStatus(company).isEmpty());

    // The replaced entry loses its id as well, which does no harm since only the ids of chosen
    // entries are stored. The expectations below name one id each, so they count on lists of two
    // entries.
    for (QVariantList *entries : {&people, &statuses})
        entries->last() = QVariantMap{{"isChosen", false}};
    filters.save({{"people", people}, {"statuses", statuses}});
    EXPECT_EQ(home.userSettings.jobFilterUsers(company), QList{people[0].toMap()["id"].toUuid()});
    EXPECT_EQ(filters.current().statuses, QList{statuses[0].toMap()["id"].toInt()});
}

TEST(JobFilters, TheSettingsSetTheStatusOfTheList)
{
    HomeWindow home;
    home.add("Kitchen"); // of the first status
    home.show();
    Ui ui = home.ui();
    ASSERT_TRUE(ui.item("job:Kitchen"));
    home.shell.showDialog("SettingsDialog", "sync");
    // Index 0 stands for all, so the statuses of the company begin at 1.
    const auto shown = [&] { return ui.item("statuses")->property("currentIndex").toInt(); };
    const auto choose = [&](const QList<Qt::Key> &keys) {
        ui.click("statuses");
        for (const Qt::Key key : keys)
            ui.key(key);
        ui.key(Qt::Key_Return);
    };
    ASSERT_TRUE(ui.item("statuses"));
    EXPECT_EQ(shown(), 0) << "all";
    // Two steps down from 0 lead to the second status. Kitchen has the first, so it must leave the
    // list while the settings are still open.
    choose({Qt::Key_Down, Qt::Key_Down});
    EXPECT_TRUE(ui.waitGone("job:Kitchen"));
    EXPECT_EQ(shown(), 2);
    EXPECT_EQ(ui.item("statusesChip")->property("text"), "Templated");
    choose({Qt::Key_Up, Qt::Key_Up});
    EXPECT_TRUE(ui.item("job:Kitchen"));
    EXPECT_EQ(shown(), 0);
}

TEST(JobFilters, TheListShowsWhatTheChipsSay)
{
    HomeWindow home;
    addColleague(home);
    const QDateTime yesterday = QDateTime::currentDateTimeUtc().addDays(-1);
    changeBy(home, home.add("Mine"), home.company.userId);
    // Two days back is before the start of today even on a day of 25 hours.
    changeBy(home, home.add("Old"), home.company.userId, yesterday.addDays(-1));
    changeBy(home, home.add("Of a colleague"), kColleague);
    changeBy(home, home.add("Of one who left"), kGone);
    home.show();
    Ui ui = home.ui();
    ASSERT_TRUE(ui.item("job:Of one who left"));
    EXPECT_FALSE(ui.has("peopleChip"));

    ui.click("jobCount"); // at first one's own jobs, also when nothing is chosen
    ASSERT_TRUE(ui.item("filter:Ada Stone"));
    EXPECT_TRUE(ui.item("filter:Ada Stone")->property("checked").toBool());
    EXPECT_FALSE(ui.item("filter:Max Quartz")->property("checked").toBool());
    ui.key(Qt::Key_Escape);
    ASSERT_TRUE(ui.waitGone("filter:Ada Stone"));
    EXPECT_TRUE(ui.waitGone("job:Of a colleague"));
    EXPECT_EQ(ui.item("peopleChip")->property("text"), "Ada Stone");

    ui.tap("peopleChip");
    ui.tap("allPeople"); // also those who are in no list any more
    ui.tap("dates2"); // today
    // The dialog was filled before this user came. All must still mean all, so no chip for people
    // may appear afterwards.
    addColleague(home, QUuid::createUuid()); // while the user chooses
    ui.tap("confirm");
    ASSERT_TRUE(ui.item("job:Of one who left"));
    EXPECT_TRUE(ui.has("job:Of a colleague"));
    EXPECT_FALSE(ui.has("job:Old"));
    EXPECT_FALSE(ui.has("peopleChip"));
    EXPECT_EQ(ui.item("datesChip")->property("text"), "Today");
    // Only Old drops out, by its date; the job of the user who left counts among the three.
    EXPECT_EQ(ui.item("jobCount")->property("text"), "3 of 4 jobs");
    EXPECT_EQ(home.shell.listedJobs.from, ticksOf(QDate::currentDate().startOfDay()));
}
