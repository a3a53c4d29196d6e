/*
 * Checks the program's texts from both ends: keys used in the sources must have a text, and the
 * texts themselves must follow common rules of spelling and numbering. The key checks rest on
 * textOf giving back an unknown key unchanged. Names in bold on the help pages are then looked up
 * among the texts collected from the string files. The last tests cover the wording of failures,
 * file sizes and times.
 */
#include "ui/kit/Texts.h"
#include "core/FailureText.h"
#include "core/TextFile.h"
#include "support/Paths.h"

#include <QDirIterator>
#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QSet>
#include <gtest/gtest.h>

using namespace vardel;

// The first group of the pattern must capture the bare key, without quotes. A key whose text is
// spelled exactly like it would be reported as missing too.
static void expectTexts(const QRegularExpression &keys)
{
    for (QDirIterator it(
             projectFile("src"), {"*.qml", "*.cpp", "*.h"}, QDir::Files, QDirIterator::Subdirectories);
         it.hasNext();) {
        QFile file(it.next());
        ASSERT_TRUE(file.open(QFile::ReadOnly));
        for (auto uses = keys.globalMatch(QString::fromUtf8(file.readAll())); uses.hasNext();) {
            const auto key = uses.next().captured(1);
            EXPECT_NE(textOf(key), key) << file.fileName().toStdString();
        }
    }
}

TEST(Texts, EveryKeyInTheSourcesHasAText)
{
    EXPECT_EQ(textOf("Kit_Close").toStdString(), "Close");
    EXPECT_EQ(textOf("Truck 2 laser").toStdString(), "Truck 2 laser") << "what is no key is shown itself";
    // The closing bracket must follow the quote, so a key put together from parts is not matched
    // here.
    expectTexts(QRegularExpression("(?:Texts\\.of|textOf)\\(\"([^\"]+)\"\\)"));
}

// Also a key that another function looks up, as in refuse("DrawNotchCommand_Error"). Only the beginning of
// one, to which a variable is added, has no text.
TEST(Texts, EveryKeyThatIsHandedOnHasAText)
{
    // The last character must be a letter or digit, so a beginning such as "Kit_" is passed over,
    // as is a string followed by a plus. A capital and then a small letter are required at the
    // start, which leaves out names all in capitals.
    expectTexts(QRegularExpression("\"([A-Z][a-z]\\w*_\\w*[^\\W_])\"(?!\\s*\\+)"));
}

// What a page of help calls by its name in bold type can be found in the program.
TEST(Texts, AreWrittenAlike)
{
    // The bold pattern takes as little as it can, so two names on one line stay two. A straight
    // quote after a digit is let through as an inch mark, as in 25".
    static const QRegularExpression number("%([1-9])"), boldType("<b>(.+?)</b>"),
        hint("Command_Hint[0-9]*(_\\w+)?$"), straightQuote("(?<![0-9])\""),
        british(
            "\\b(colour\\w*|\\w*centres?|\\w*metres?|grey|towards|afterwards|favourites?|cancelled|levelled|"
            "licences?|"
            "mitres?|e-mails?|(synchron|organ|recogn|maxim|minim)is\\w+)\\b",
            QRegularExpression::CaseInsensitiveOption);
    QSet<QString> texts;
    for (const QFileInfo &file : QDir(":/strings/en").entryInfoList({"*.json"})) {
        const QJsonObject page = QJsonDocument::fromJson(readTextFile(file.filePath())->toUtf8()).object();
        for (auto it = page.begin(); it != page.end(); ++it) {
            const QString text = it.value().toString();
            SCOPED_TRACE((it.key() + ": " + text).toStdString());
            texts << text;
            QSet<int> numbers;
            for (auto found = number.globalMatch(text); found.hasNext();)
                numbers << found.next().captured(1).toInt();
            // The distinct numbers must run from 1 without a gap, because QString::arg fills the
            // lowest one left. "%1 of %3" has two numbers but no 2, so it fails; a repeated %1
            // counts once.
            for (int i = 1; i <= numbers.size(); ++i)
                EXPECT_TRUE(numbers.contains(i)) << "an argument would go to the wrong place";
            EXPECT_FALSE(text.contains(british));
            EXPECT_FALSE(text.contains(straightQuote) && !text.contains("{\""))
                << "names stand in curly quotes";
            EXPECT_FALSE(it.key().contains(hint) && (text.endsWith('.') || text.contains(" is to ")))
                << "a hint names a thing to do, in as few words as it takes";
        }
    }
    // Without this, string files that are not found or not readable as JSON would let the loop
    // above pass with nothing checked.
    ASSERT_GT(texts.size(), 1000);
    for (const QFileInfo &file : QDir(":/help/en").entryInfoList({"*.html"}, QDir::Files)) {
        const QString page = *readTextFile(file.filePath());
        EXPECT_FALSE(page.contains(british)) << file.fileName().toStdString();
        for (auto found = boldType.globalMatch(page); found.hasNext();) {
            const QString name = found.next().captured(1);
            // The name must equal a whole text, not just occur in one.
            EXPECT_TRUE(texts.contains(name) || name == "dialout")
                << file.fileName().toStdString() << ": " << name.toStdString();
        }
    }
}

TEST(Texts, TellNoNamesOfExceptions)
{
    // A message of a runtime_error is shown, or its text if it is a key. Messages from the
    // standard library's own exceptions mean nothing to a user and give way to a general text.
    EXPECT_EQ(failureText(std::runtime_error("The disk is full")), "The disk is full");
    EXPECT_EQ(failureText(std::runtime_error("Import_Damaged")), textOf("Import_Damaged"));
    EXPECT_EQ(failureText(std::bad_alloc()), textOf("Failure_Memory"));
    EXPECT_EQ(failureText(std::out_of_range("vector::_M_range_check")), textOf("Failure_Unexpected"));
}

TEST(Texts, TellHowLargeAFileIs)
{
    // A unit is kept up to and including 1,024 of it: 1,024 bytes stay bytes and 1,025 become 1
    // KB, just as 1 << 20 is still 1,024 KB.
    const std::pair<qint64, const char *> cases[]
        = {{0, "0 bytes"},        {1024, "1,024 bytes"}, {1025, "1 KB"},
           {1 << 20, "1,024 KB"}, {5 << 20, "5 MB"},     {qint64(3) << 29, "1.5 GB"}};
    for (const auto &[bytes, text] : cases)
        EXPECT_EQ(Texts::fileSize(bytes).toStdString(), text);
}

TEST(Texts, TellHowLongAgo)
{
    // The hours win over the calendar at first: 21 hours back is 18:00 the day before, yet still
    // told in hours, while 23 hours back is "Yesterday". 59 min 40 s rounds up to 1 h. The last
    // case is midnight local time given in UTC, which may fall on another date there, so it must
    // be turned back into local time first.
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
    // 40 days on is February 11 of the same year, so the year is dropped. 40 days back is November
    // 2025, which makes the time one of another year.
    EXPECT_EQ(Texts::ago(now, now.addDays(40)), "Jan 2");
    EXPECT_EQ(Texts::exactly(now, now.addDays(40)), "Jan 2, 3:00 PM");
    EXPECT_EQ(Texts::exactly(now, now.addDays(-40)), "Jan 2, 2026, 3:00 PM");
}
