/*
 * Writes entries of each kind through the shared logger into a temporary folder, then reads the
 * file back and compares its rows.
 */
#include "core/Logger.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace vardel;

TEST(Logger, WritesOneRowPerEntryFromItsLevelUp)
{
    QTemporaryDir folder;
    QDir(folder.path()).mkdir("Logging");
    Logger &logger = Logger::instance();
    logger.openFile(folder.path());

    logDebug("Dev", "unseen");
    logError("Service.Database", "a, b", {{"file", "x,\"y\""}, {"flag", ""}});
    logApp("App.Session", "Started\r\n2026-01-01 00:00:00,app,forged", {{"Build", "1"}});
    logEvent("Template.Drawing", {}, {{"k", "v"}});

    QFile file(logger.filePath());
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QList<QByteArray> rows = file.readAll().split('\n');
    // A header, three entries and the empty piece after the last line break; the debug entry is
    // left out.
    ASSERT_EQ(rows.size(), 5);
    EXPECT_EQ(rows[0], "Time,Type,Category,Info\r");
    // The first 19 characters are the time, which changes with each run. A field with a comma is
    // quoted, its inner quotes are dropped, and an empty value leaves only the key.
    EXPECT_EQ(rows[1].mid(19), ",console,Service.Database,Error,\"a, b\",\"file:x,y\",flag\r");
    EXPECT_EQ(rows[2].mid(19), ",app,App.Session,Started  2026-01-01 00:00:00,app,forged,Build:1\r");
    EXPECT_EQ(rows[3].mid(19), ",event,Template.Drawing,k:v\r");
    EXPECT_EQ(splitAtNonEscapedCommas("a,\"b,c\",d"), QStringList({"a", "b,c", "d"}));
}
