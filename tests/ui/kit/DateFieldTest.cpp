/*
 * Puts a day field alone in a window, opens its calendar by mouse, touch and keys, and compares
 * the days it reports with those expected. Each test makes its signal spy before the first click,
 * then lets openCalendar() set a day and open the calendar. The last test does this in a time zone
 * where some days have no midnight.
 */
#include "ui/PageWindow.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

struct Cairo {
    Cairo() { qputenv("TZ", "Africa/Cairo"); }
    ~Cairo() { zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", zone); }

    // Read before the constructor's body sets the variable; null means there was none, and the
    // destructor then removes it.
    const QByteArray zone = qgetenv("TZ");
};

// A field for a day, alone in its window
class DateField : public testing::Test, protected PageWindow
{
protected:
    DateField()
    {
        open("DateField", {800, 700});
        field = ui().item("DateField");
    }
    void openCalendar(QDate day)
    {
        // So late that west of Greenwich UTC already has the next day: a day read in UTC would be
        // wrong.
        field->setProperty("date", QDateTime(day, {23, 30}));
        ui().click(Ui::centre(field));
        ASSERT_TRUE(ui().item("day1"));
    }
    std::string month() { return ui().item("month")->property("text").toString().toStdString(); }

    QQuickItem *field;
};

// Cairo is the first base, so the zone is set before the window opens and restored after it has
// gone.
class DateFieldInCairo : private Cairo, public DateField
{
};

} // namespace

TEST_F(DateField, ADayIsPickedOnTheCalendar)
{
    QSignalSpy picked(field, SIGNAL(picked(QDateTime)));
    EXPECT_EQ(field->property("text").toString().toStdString(), "") << "no day yet";
    openCalendar({2026, 12, 22});
    EXPECT_EQ(field->property("text").toString().toStdString(), "Dec 22, 2026");
    EXPECT_EQ(month(), "December 2026");
    ui().click("laterMonth");
    EXPECT_EQ(month(), "January 2027");
    ui().tap("day31");
    EXPECT_TRUE(ui().waitGone("day1"));
    ASSERT_EQ(picked.count(), 1);
    EXPECT_EQ(picked[0][0].toDateTime().toLocalTime().date(), QDate(2027, 1, 31));
}

TEST_F(DateField, KeysGoFromDayToDay)
{
    QSignalSpy picked(field, SIGNAL(picked(QDateTime)));
    openCalendar({2028, 1, 31});
    ui().key(Qt::Key_PageDown);
    EXPECT_EQ(month(), "February 2028") << "which has no 31st";
    // From 29 February a week leads to 7 March, and Left to the 6th.
    ui().key(Qt::Key_Down);
    ui().key(Qt::Key_Left);
    EXPECT_EQ(month(), "March 2028");
    ui().key(Qt::Key_Return);
    EXPECT_TRUE(ui().waitGone("day1"));
    ASSERT_EQ(picked.count(), 1);
    EXPECT_EQ(picked[0][0].toDateTime().toLocalTime().date(), QDate(2028, 3, 6));

    openCalendar({2028, 1, 31});
    ui().key(Qt::Key_Escape);
    EXPECT_TRUE(ui().waitGone("day1"));
    EXPECT_EQ(picked.count(), 1);
}

// There summer time begins at midnight: the 24th of April 2026 has none, nor has the last day of April 2027.
TEST_F(DateFieldInCairo, EachDayIsThereOnce)
{
    QSignalSpy picked(field, SIGNAL(picked(QDateTime)));
    openCalendar({2026, 4, 20});
    ui().click("day24");
    EXPECT_TRUE(ui().waitGone("day1"));
    ASSERT_EQ(picked.count(), 1);
    EXPECT_EQ(picked[0][0].toDateTime().toLocalTime().date(), QDate(2026, 4, 24));

    // April has no 31st, so PageDown leads to the 30th, whose midnight is missing.
    openCalendar({2027, 3, 31});
    ui().key(Qt::Key_PageDown);
    ui().key(Qt::Key_Return);
    ASSERT_EQ(picked.count(), 2);
    EXPECT_EQ(picked[1][0].toDateTime().toLocalTime().date(), QDate(2027, 4, 30));
}
