#include "ui/kit/Texts.h"
#include "support/Paths.h"

#include <QDirIterator>
#include <QFile>
#include <QRegularExpression>
#include <gtest/gtest.h>

using namespace vardel;

TEST(Texts, EveryKeyInTheSourcesHasAText)
{
    EXPECT_EQ(textOf("Kit_Close").toStdString(), "Close");
    EXPECT_EQ(textOf("Truck 2 laser").toStdString(), "Truck 2 laser") << "what is no key is shown itself";

    static const QRegularExpression use("(?:Texts\\.of|textOf)\\(\"([^\"]+)\"\\)");
    for (QDirIterator it(projectFile("src"), {"*.qml", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
         it.hasNext();) {
        QFile file(it.next());
        ASSERT_TRUE(file.open(QFile::ReadOnly));
        for (auto uses = use.globalMatch(QString::fromUtf8(file.readAll())); uses.hasNext();) {
            const auto key = uses.next().captured(1);
            EXPECT_NE(textOf(key), key) << file.fileName().toStdString();
        }
    }
}

TEST(Texts, TellHowLargeAFileIs)
{
    const std::pair<qint64, const char *> cases[]
        = {{0, "0 bytes"},        {1024, "1,024 bytes"}, {1025, "1 KB"},
           {1 << 20, "1,024 KB"}, {5 << 20, "5 MB"},     {qint64(3) << 29, "1.5 GB"}};
    for (const auto &[bytes, text] : cases)
        EXPECT_EQ(Texts::fileSize(bytes).toStdString(), text);
}

TEST(Texts, TellHowLongAgo)
{
    const QDateTime now({2026, 1, 2}, {15, 0});
    const struct {
        QDateTime time;
        const char *text;
    } cases[] = {
        {now.addSecs(20), "Just now"}, // another device's clock
        {now.addSecs(-20), "Just now"},
        {now.addSecs(-120), "2 min ago"},
        {now.addSecs(-59 * 60), "59 min ago"},
        {now.addSecs(-59 * 60 - 40), "1 h ago"},
        {now.addSecs(-21 * 3600), "21 h ago"},
        {now.addSecs(-23 * 3600), "Yesterday"},
        {now.addDays(-1).addSecs(-14 * 3600), "Yesterday"},
        {now.addDays(-2), "Dec 31, 2025"},
        {now.addDays(1), "Jan 3, 2026"},
        {QDateTime({2026, 1, 1}, {0, 0}).addDays(-16).toUTC(), "Dec 16, 2025"},
    };
    for (const auto &[time, text] : cases)
        EXPECT_EQ(Texts::ago(time, now).toStdString(), text);
    EXPECT_EQ(Texts::ago(now, now.addDays(40)), "Jan 2");
    EXPECT_EQ(Texts::exactly(now, now.addDays(40)), "Jan 2, 3:00 PM");
    EXPECT_EQ(Texts::exactly(now, now.addDays(-40)), "Jan 2, 2026, 3:00 PM");
}
