/*
 * Turns the user's stored choice of dates, statuses and people into lists for the filter form and
 * into the JobFilter that selects jobs. The choice itself lives in the user settings: the getters
 * read it from there each time, and save writes it back. A changed setting starts a timer, whose
 * timeout emits changed. Throughout, an empty choice of statuses or people means all of them.
 */
#include "ui/home/JobFilters.h"

#include "core/Colors.h"
#include "core/JsonText.h"
#include "core/TextOf.h"
#include "session/Services.h"
#include "session/settings/UserSettings.h"
#include "storage/UserState.h"
#include "ui/Shell.h"

#include <QLocale>

namespace vardel {

namespace {

// The first holds a number of JobFilterTypeByDate, the second a list of two days, which counts
// only while the first says Custom.
constexpr const char *kDates = "jobFilterByDateType", *kRange = "jobFilterCustomDates";

// One entry of the date choice. Without daysBack the row sets no first day itself: all time has
// none, and a custom range brings its own.
struct DatesRow {
    JobFilterTypeByDate dates;
    const char *text;
    int (*daysBack)(QDate today); // the first day shown; a month, quarter or year begins with the day before
};
// Weeks begin on Sunday: Qt counts Monday as 1 and Sunday as 7, so % 7 gives 3 on a Wednesday and
// 0 on a Sunday. For the quarter, May gives (5 - 1) / 3 * 3 + 1 = 4, so April 1; May 20 is 49 days
// later, and one more makes 50, which leads back to March 31. The last 7 days are today and the
// seven before it.
constexpr DatesRow kDatesRows[] = {
    // as the user sees them
    {JobFilterTypeByDate::AllTime, "JobFilter_All", nullptr},
    {JobFilterTypeByDate::Today, "JobFilter_Today", [](QDate) { return 0; }},
    {JobFilterTypeByDate::ThisWeek, "JobFilter_ThisWeek", [](QDate day) { return day.dayOfWeek() % 7; }},
    {JobFilterTypeByDate::Last7Days, "JobFilter_Last7Days", [](QDate) { return 7; }},
    {JobFilterTypeByDate::ThisMonth, "JobFilter_ThisMonth", [](QDate day) { return day.day(); }},
    {JobFilterTypeByDate::Last45Days, "JobFilter_Last45Days", [](QDate) { return 45; }},
    {JobFilterTypeByDate::Last90Days, "JobFilter_Last90Days", [](QDate) { return 90; }},
    {JobFilterTypeByDate::ThisQuarter, "JobFilter_ThisQuarter",
     [](QDate day) { return int(QDate(day.year(), (day.month() - 1) / 3 * 3 + 1, 1).daysTo(day)) + 1; }},
    {JobFilterTypeByDate::ThisYear, "JobFilter_ThisYear", [](QDate day) { return day.dayOfYear(); }},
    {JobFilterTypeByDate::Custom, "JobFilter_Range", nullptr},
};

// A number without a row counts as the first row, all time, so that an unknown setting hides no
// jobs.
const DatesRow &rowOf(int dates)
{
    const auto row = std::ranges::find(kDatesRows, JobFilterTypeByDate(dates), &DatesRow::dates);
    return row == std::end(kDatesRows) ? kDatesRows[0] : *row;
}

// Days are stored as when they begin, without a time zone; the first day of all stands for none.
QDate dayOf(const QString &text)
{
    // A text with a time zone is moved to local time first, which may change the day. One that
    // can't be read gives an invalid date, whose year is 0, and so ends as none too.
    const QDate day = QDateTime::fromString(text, Qt::ISODate).toLocalTime().date();
    return day.year() > 1 ? day : QDate();
}

// Always in English, whatever the system's language: "Mar 5" in the current year, with the year
// added for others.
QString shown(QDate day)
{
    const bool isThisYear = day.year() == QDate::currentDate().year();
    return QLocale(QLocale::English).toString(day, isThisYear ? "MMM d" : "MMM d, yyyy");
}

// Without a choice all are chosen.
QVariantList withChoice(QVariantList entries, const QVariantList &chosen)
{
    const auto isChosen = [&](const QVariant &entry) { return chosen.contains(entry.toMap().value("id")); };
    // Only ids that are still listed count. With entries 1 and 2, a choice of 2 marks just that
    // one, while a choice of 7 matches nothing and marks both, so that a removed status or person
    // can't leave the list empty.
    const bool isAny = std::ranges::any_of(entries, isChosen);
    for (QVariant &entry : entries) {
        QVariantMap values = entry.toMap();
        values["isChosen"] = !isAny || isChosen(entry);
        entry = values;
    }
    return entries;
}

// None: no restriction. All stand for those of tomorrow, too.
template <class T> std::optional<QList<T>> chosenOf(const QVariantList &entries)
{
    QList<T> ids;
    for (const QVariant &entry : entries)
        if (const QVariantMap values = entry.toMap(); values["isChosen"].toBool())
            ids << values["id"].value<T>();
    // An empty list of entries also gives no restriction, as 0 equals 0. Entries of which none is
    // chosen give an empty list instead, which is not the same as none.
    return ids.size() == entries.size() ? std::nullopt : std::optional(ids);
}

// Keeps the type of the ids, since withChoice compares them as QVariants with those of the
// entries.
template <class T> QVariantList variants(const QList<T> &values)
{
    return QVariantList(values.begin(), values.end());
}

} // namespace

JobFilters::JobFilters(QObject *parent)
    : QObject(parent)
    , _services(Shell::instance()->services)
{
    _soon.setSingleShot(true);
    connect(&_soon, &QTimer::timeout, this, &JobFilters::changed);
    // Starting a running timer begins its wait anew, so several filter settings changed in a row
    // end in one signal and the jobs need not be listed for each.
    connect(&_services.userSettings.company, &SettingsGroup::changed, this, [this](const QString &key) {
        if (key.startsWith("jobFilter"))
            _soon.start();
    });
}

QUuid JobFilters::companyId() const
{
    const auto &company = _services.store.user->company;
    return company ? company->id : QUuid();
}

QVariantList JobFilters::dateChoices() const
{
    QVariantList list;
    for (const DatesRow &row : kDatesRows)
        list << QVariantMap{{"id", int(row.dates)}, {"name", textOf(row.text)}};
    return list;
}

// Goes through rowOf, so that the result is always one of the ids in dateChoices.
int JobFilters::dates() const
{
    return int(rowOf(_services.userSettings.company.get<int>(kDates)).dates);
}

// Nothing unless Custom is chosen and both days can be read. A custom choice with a broken range
// thus restricts no dates.
std::optional<JobFilters::Range> JobFilters::range() const
{
    const auto days = _services.userSettings.company.getArray<QString>(kRange);
    if (dates() != int(JobFilterTypeByDate::Custom) || days.size() != 2)
        return {};
    const Range range{dayOf(days[0]), dayOf(days[1])};
    return range.first.isValid() && range.last.isValid() ? std::optional(range) : std::nullopt;
}

QString JobFilters::datesText() const
{
    if (const DatesRow &row = rowOf(dates()); row.daysBack)
        return textOf(row.text);
    const auto days = range();
    if (!days)
        return {};
    const QString first = shown(days->first), last = shown(days->last);
    // A range of one day shows that day once. Without a usable range the text is empty, as it is
    // for all time.
    return first == last ? first : textOf("JobFilter_FromTo").arg(first, last);
}

// Where the range to choose begins: the stored first day or, without a range, three months before
// today.
QDateTime JobFilters::firstDay() const
{
    const auto days = range();
    return (days ? days->first : QDate::currentDate().addMonths(-3)).startOfDay();
}

QDateTime JobFilters::lastDay() const
{
    const auto days = range();
    return (days ? days->last : QDate::currentDate()).startOfDay();
}

QVariantList JobFilters::statuses() const
{
    QVariantList list;
    // Inactive statuses are listed as well, since jobs may still have them.
    if (const auto &company = _services.store.user->company)
        for (const JobStatus &status : company->jobStatuses)
            list << QVariantMap{
                {"id", status.id}, {"name", status.name}, {"color", storedColor(status.bgColor)}};
    return withChoice(list, variants(_services.userSettings.jobFilterStatus(companyId())));
}

QVariantList JobFilters::people() const
{
    const UserBootstrap &me = _services.store.user->user;
    QVariantList list;
    // The user comes first and is skipped in the loop below, so nobody is listed twice. A user
    // with a blank name is not listed at all; a choice of only that id then matches nobody and
    // counts as everyone.
    if (!me.fullName().trimmed().isEmpty())
        list << QVariantMap{{"id", me.id}, {"name", me.fullName()}, {"isMe", true}};
    if (const auto &company = _services.store.user->company)
        for (const CompanyUser &user : company->users)
            if (user.id != me.id)
                list << QVariantMap{{"id", user.id}, {"name", user.fullName()}, {"isMe", false}};
    return withChoice(list, variants(_services.userSettings.jobFilterUsers(companyId())));
}

JobFilter JobFilters::current(QDate today) const
{
    JobFilter filter;
    // This and the range below exclude each other, as range needs the Custom row, which has no
    // daysBack. Only the range sets an end.
    if (const DatesRow &row = rowOf(dates()); row.daysBack)
        filter.from = ticksOf(today.addDays(-row.daysBack(today)).startOfDay());
    if (const auto days = range()) {
        filter.from = ticksOf(days->first.startOfDay());
        // The last day counts in full: for March 3 to 5 the end is one tick before March 6 begins.
        // Going by the start of the next day also suits days that don't have 24 hours.
        filter.to = ticksOf(days->last.addDays(1).startOfDay()) - 1;
    }
    // Built from the lists with their marks, so that outdated ids and the rule that no choice
    // means all are already dealt with.
    filter.statuses = chosenOf<int>(statuses());
    filter.users = chosenOf<QUuid>(people());
    return filter;
}

// Begins with the user's own jobs where nothing was stored for this company yet. A choice made
// earlier stays.
void JobFilters::open()
{
    UserSettings &settings = _services.userSettings;
    if (!companyId().isNull() && !settings.hasJobFilterUsers(companyId()))
        showPeople({_services.store.user->user.id});
}

void JobFilters::showPeople(const QList<QUuid> &ids)
{
    _services.userSettings.setJobFilterUsers(companyId(), ids);
}

void JobFilters::showStatuses(const QList<int> &ids)
{
    _services.userSettings.setJobFilterStatus(companyId(), ids);
}

void JobFilters::save(const QVariantMap &choice)
{
    UserSettings &settings = _services.userSettings;
    // All and none are both stored as an empty list, so unmarking everything brings every status
    // back, and likewise with the people below.
    showStatuses(chosenOf<int>(choice["statuses"].toList()).value_or(QList<int>()));
    const int dates = choice["dates"].toInt();
    settings.company.set(kDates, dates);
    QVariantList days;
    if (dates == int(JobFilterTypeByDate::Custom))
        for (const char *key : {"firstDay", "lastDay"})
            days << choice[key].toDateTime().toLocalTime().date().toString(Qt::ISODate) + "T00:00:00";
    settings.company.set(kRange, days.isEmpty() ? QVariant() : days);
    showPeople(chosenOf<QUuid>(choice["people"].toList()).value_or(QList<QUuid>()));
}

} // namespace vardel
