/*
 * Compares random pairs of names with both comparisons, the one for QString and the one for UTF-8,
 * and demands the same order. Only the signs have to agree, not the numbers.
 */
#include "core/NameOrder.h"

#include <QRandomGenerator>
#include <gtest/gtest.h>

using namespace vardel;

// The short cut for long lists must not have an order of its own.
TEST(NameOrder, IsTheSameForLongLists)
{
    const QString letters = "aAbz019 -_.'%äÄßéñ\u0301";
    // The fixed seed gives the same names on each run, so a failure can be repeated.
    QRandomGenerator random(7);
    const auto name = [&] {
        QString text;
        for (int i = random.bounded(7); i > 0; --i)
            text += letters[random.bounded(letters.size())];
        return text;
    };
    for (int i = 0; i < 50'000; ++i) {
        const QString a = name(), b = name();
        const int slow = compareNames(a, b), fast = compareUtf8Names(a.toUtf8(), b.toUtf8());
        ASSERT_EQ(slow > 0, fast > 0) << a.toStdString() << " | " << b.toStdString();
        ASSERT_EQ(slow < 0, fast < 0) << a.toStdString() << " | " << b.toStdString();
    }
}
