/*
 * Small helpers without state for the interface: they measure and shorten names, derive initials
 * and a colour for a person, look up icons and send keys to controls. nameWidth and cutName
 * measure with the same font, and personColor builds on initials.
 */
#include "ui/kit/Looks.h"

#include "core/Colors.h"

#include <QCoreApplication>
#include <QFile>
#include <QFontMetricsF>
#include <QKeyEvent>

namespace vardel {

QColor Looks::shownEdgeColor(const QColor &stored, bool dark)
{
    return vardel::shownEdgeColor(stored, dark);
}

bool Looks::hasIcon(const QString &name)
{
    return !name.isEmpty() && QFile::exists(":/icons/" + name + ".svg");
}

QString Looks::initials(const QString &person)
{
    QString letters;
    // Two words at most: "red green blue" gives RG, and an empty name gives no letters.
    for (const QString &word : person.split(' ', Qt::SkipEmptyParts).mid(0, 2))
        letters += word[0].toUpper();
    return letters;
}

QColor Looks::personColor(const QString &person)
{
    static constexpr QRgb colors[] = {0x5A5F8A, 0x3E6B8F, 0x7A5A1E, 0x4D6B3A, 0x1F7370, 0x8A4B6B};
    uint sum = 0;
    for (const QChar letter : initials(person))
        sum += letter.unicode();
    // The same initials get the same colour in each run: AB is 65 + 66 = 131, and 131 % 6 = 5
    // picks the last one.
    return colors[sum % std::size(colors)];
}

static QFontMetricsF lettersOf(int pixels)
{
    QFont font("Open Sans");
    font.setPixelSize(pixels);
    font.setWeight(QFont::DemiBold);
    return QFontMetricsF(font);
}

qreal Looks::nameWidth(const QString &name, int pixels)
{
    return lettersOf(pixels).horizontalAdvance(name);
}

QString Looks::cutName(const QString &name, int pixels, qreal room)
{
    const QFontMetricsF letters = lettersOf(pixels);
    if (letters.horizontalAdvance(name) <= room)
        return name;
    // For "Plan (12)" the part " (12)" is set aside, and only "Plan" is shortened, to the room
    // that the number leaves.
    const qsizetype last = name.endsWith(')') ? name.lastIndexOf(" (") : -1;
    const QString number = last < 0 ? QString() : name.mid(last);
    return letters.elidedText(
               name.chopped(number.size()), Qt::ElideRight, room - letters.horizontalAdvance(number))
        + number;
}

void Looks::pressSpace(QObject *control)
{
    // Qt's buttons click when the space bar is released, so the press alone would leave them held
    // down.
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        QKeyEvent event(type, Qt::Key_Space, Qt::NoModifier, " ");
        QCoreApplication::sendEvent(control, &event);
    }
}

void Looks::pressReturnAround(QQuickItem *control)
{
    QKeyEvent event(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
    // A new event counts as accepted, which would end the loop before the first parent.
    event.ignore();
    for (QQuickItem *item = control->parentItem(); item && !event.isAccepted(); item = item->parentItem()) {
        // An item that has no use for the key ignores it again, and the next parent gets it.
        event.accept();
        QCoreApplication::sendEvent(item, &event);
    }
}

} // namespace vardel
