/*
 * Loads help pages and words file sizes and times in English, whatever the language of the system.
 * Times are compared in local time, so that days change at the user's midnight.
 */
#include "ui/kit/Texts.h"

#include "core/TextFile.h"

#include <QLocale>

namespace vardel {

QString Texts::page(const QString &name)
{
    // A page that cannot be read gives an empty text.
    return readTextFile(":/help/en/" + name + ".html").value_or(QString());
}

QString Texts::fileSize(qint64 bytes)
{
    const QLocale locale(QLocale::English);
    static constexpr std::pair<const char *, int> units[] = {{" TB", 1}, {" GB", 1}, {" MB", 0}, {" KB", 0}};
    // Starts at a terabyte and divides by 1024 each round: 1610612736 bytes pass at GB as "1.5
    // GB". Exactly 1024 are not above a KB and stay "1,024 bytes".
    qint64 unit = qint64(1) << 40;
    for (const auto &[name, decimals] : units) {
        if (bytes > unit)
            return locale.toString(double(bytes) / double(unit), 'f', decimals) + name;
        unit >>= 10;
    }
    return locale.toString(bytes) + " bytes";
}

QString Texts::ago(const QDateTime &time, const QDateTime &now)
{
    const QDateTime local = time.toLocalTime(), today = now.toLocalTime();
    // Negative when the time lies ahead; up to an hour ahead still reads as now.
    const qint64 minutes = qRound(local.secsTo(today) / 60.0), hours = qRound(minutes / 60.0);
    if (minutes < -60) // not just the other device's clock
        return QLocale(QLocale::English).toString(local, "MMM d, yyyy");
    if (minutes < 1)
        return textOf("Ago_Now");
    if (minutes < 60)
        return textOf("Ago_Minutes").arg(minutes);
    // 21 hours ago is told in hours even if that was yesterday; from 22 on, yesterday is named.
    if (hours < 22 || local.date() == today.date())
        return textOf("Ago_Hours").arg(hours);
    if (local.date().addDays(1) == today.date())
        return textOf("Ago_Yesterday");
    return QLocale(QLocale::English)
        .toString(local, local.date().year() == today.date().year() ? "MMM d" : "MMM d, yyyy");
}

QString Texts::exactly(const QDateTime &time, const QDateTime &now)
{
    const QDateTime local = time.toLocalTime();
    const bool isThisYear = local.date().year() == now.toLocalTime().date().year();
    return QLocale(QLocale::English).toString(local, isThisYear ? "MMM d, h:mm AP" : "MMM d, yyyy, h:mm AP");
}

} // namespace vardel
