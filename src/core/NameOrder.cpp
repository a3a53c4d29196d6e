#include "core/NameOrder.h"

#include <QCollator>

namespace vardel {

int compareNames(const QString &first, const QString &second)
{
    thread_local const QCollator names = [] {
        QCollator made(QLocale::English); // that of the system may know neither numbers nor accents
        made.setNumericMode(true);
        made.setCaseSensitivity(Qt::CaseInsensitive);
        return made;
    }();
    const int order = names.compare(first, second);
    return order ? order
                 : first.compare(second); // none are equal that read differently: groups stay together
}

static bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

static int letterOf(char c) // 0: none
{
    const char small = char(c | 0x20);
    return small >= 'a' && small <= 'z' ? small : 0;
}

static QByteArrayView takeNumber(QByteArrayView &text)
{
    const auto end = std::find_if_not(text.begin(), text.end(), &isDigit);
    const auto first = std::find_if(text.begin(), end, [](char c) { return c != '0'; });
    const QByteArrayView number(first, end);
    text = text.sliced(end - text.begin());
    return number;
}

// Where plain letters or numbers differ first, they decide. All else is for the slow way.
int compareUtf8Names(QByteArrayView first, QByteArrayView second)
{
    QByteArrayView a = first, b = second;
    while (!a.isEmpty() && !b.isEmpty()) {
        if (isDigit(a[0]) && isDigit(b[0])) {
            const QByteArrayView ours = takeNumber(a), theirs = takeNumber(b);
            if (ours.size() != theirs.size())
                return ours.size() < theirs.size() ? -1 : 1;
            if (const int order = std::memcmp(ours.data(), theirs.data(), size_t(ours.size())))
                return order;
            continue;
        }
        const int ours = letterOf(a[0]), theirs = letterOf(b[0]);
        if (ours && theirs && ours != theirs)
            return ours - theirs;
        if (a[0] != b[0] && !(ours && theirs))
            break;
        a = a.sliced(1);
        b = b.sliced(1);
    }
    return compareNames(QString::fromUtf8(first), QString::fromUtf8(second));
}

} // namespace vardel
