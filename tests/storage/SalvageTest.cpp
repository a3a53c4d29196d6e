/*
 * Damages SQLite files on purpose and checks what a new database takes over from them: the rows
 * with a local revision, which the cloud lacks, and none that were sent. makeFile fills and closes
 * a database, a test spoils pages or values, and then setAside, or open on its own, puts the old
 * file away and brings the rows across. The database has to be closed before its bytes are changed
 * from outside.
 */
#include "storage/Database.h"

#include <QElapsedTimer>
#include <QFile>
#include <QTemporaryDir>
#include <functional>
#include <gtest/gtest.h>
#include <random>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace vardel;

namespace {

constexpr int kRows = 300, kPage = 4096;

// Every other row is sent. Names tell where a row lies in the file.
QByteArray makeFile(Database &db)
{
    EXPECT_TRUE(db.open());
    // This makes 411 bytes of text, so a page of 4096 holds at most nine rows and the loss of one
    // page costs only a few.
    const QString text = "{\"text\":\"" + QString(400, 'x') + "\"}";
    Database::Transaction all(db);
    // Odd rows get a local revision and are the unsent ones. The dot after the number keeps a
    // search for "row 1." from finding "row 11.".
    for (int i = 0; i < kRows; ++i)
        EXPECT_TRUE(db.execute(
            "insert into entity (id, name, attributes, local_revision) values (@Id, @Name, @Text, @Revision)",
            {{"@Id", QUuid::createUuid()},
             {"@Name", QString("row %1.").arg(i)},
             {"@Text", text},
             {"@Revision", i % 2 ? QUuid::createUuid() : QUuid()}}));
    EXPECT_TRUE(all.commit());
    // Closed before the file is read, so that no change is still outside of it.
    db.close();
    QFile file(db.filePath());
    EXPECT_TRUE(file.open(QFile::ReadOnly));
    return file.readAll();
}

void overwritePage(QByteArray &file, const char *row)
{
    // Rounds down to the start of the page: 10000 / 4096 * 4096 = 8192. A name that is not found
    // gives -1 and so 0, which the next check refuses, as it does the first page.
    const auto at = file.indexOf(row) / kPage * kPage;
    ASSERT_GT(at, 0);
    file.replace(at, kPage, QByteArray(kPage, 'x'));
}

void write(const QString &path, const QByteArray &content)
{
    QFile file(path);
    ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write(content) == content.size());
}

int count(Database &db, const QString &where)
{
    return db.value("select count(*) from entity where " + where)->toInt();
}

struct Damage {
    const char *name;
    std::function<void(QByteArray &)> make;
    int least; // of the unsent rows that come along
    std::vector<const char *> kept, lost;
};

void PrintTo(const Damage &damage, std::ostream *out)
{
    *out << damage.name;
}

class SalvageTest : public testing::Test
{
protected:
    QTemporaryDir folder;
    Database db{folder.path()};
};
class DamagedFileTest : public SalvageTest, public testing::WithParamInterface<Damage>
{
};

TEST_P(DamagedFileTest, AllThatTheCloudLacksComesAlongExceptWhatWasDamaged)
{
    QByteArray file = makeFile(db);
    GetParam().make(file);
    write(db.filePath(), file);
    EXPECT_TRUE(db.isDamaged());
    ASSERT_NE(db.setAside(true), QString());
    const Database::Opened opened = db.open();
    ASSERT_TRUE(opened);
    EXPECT_TRUE(opened.isNew) << "the cloud has still to send all else";
    EXPECT_EQ(opened.setAside, QString());
    EXPECT_FALSE(db.isDamaged());
    EXPECT_GE(count(db, "true"), GetParam().least);
    EXPECT_LE(count(db, "true"), kRows / 2);
    for (const char *row : GetParam().kept)
        EXPECT_EQ(count(db, QString("name = '%1'").arg(row)), 1) << row;
    for (const char *row : GetParam().lost)
        EXPECT_EQ(count(db, QString("name = '%1'").arg(row)), 0) << row;
}
// Even rows such as row 2 were sent and have to be missing in any case. The first page holds no
// rows, so all 150 unsent ones must come; another page may cost up to 10. Row 275 is more than
// nine rows away from row 299 and so lies on another page. A cut at row 151 leaves at most 75
// unsent rows, of which 60 must come.
INSTANTIATE_TEST_SUITE_P(
    , DamagedFileTest,
    testing::Values(
        Damage{
            "TheFirstPage",
            [](QByteArray &file) { file.replace(0, kPage, QByteArray(kPage, 'x')); },
            kRows / 2,
            {"row 1.", "row 299."},
            {"row 2."}},
        Damage{
            "APageInTheMiddle",
            [](QByteArray &file) { overwritePage(file, "row 151."); },
            kRows / 2 - 10,
            {"row 1.", "row 299."},
            {"row 2.", "row 151."}},
        Damage{
            "TheLastPage",
            [](QByteArray &file) { overwritePage(file, "row 299."); },
            kRows / 2 - 10,
            {"row 1.", "row 275."},
            {"row 299."}},
        Damage{
            "CutOff",
            [](QByteArray &file) { file.truncate(file.indexOf("row 151.") / kPage * kPage); },
            60,
            {"row 1.", "row 121."},
            {"row 2.", "row 151."}}),
    [](const auto &info) { return info.param.name; });

// Else the cloud's rows would never come back.
TEST_F(SalvageTest, WhatTheDamageOnlyMakesSeemUnsentStaysBehind)
{
    makeFile(db);
    ASSERT_TRUE(db.open());
    const char *damages[]
        = {"local_revision = 'xx'",
           "local_revision = replace(local_revision, '-', 'x')",
           "local_revision = 7",
           "local_revision = '00000000-0000-0000-0040-000000000000'", // was sent
           "attributes = '{\"text\":\"'",
           "id = replace(id, '-', 'x')"};
    // The six damages go to the odd rows 1 to 11, which leaves row at 13, the one unsent row that
    // stays intact.
    int row = 1;
    for (const char *damage : damages) {
        ASSERT_EQ(db.execute(QString("update entity set %1 where name = 'row %2.'").arg(damage).arg(row)), 1);
        row += 2;
    }
    // Row n has rowid n + 1, so rows 0 to 13 remain.
    ASSERT_TRUE(db.execute(QString("delete from entity where rowid > %1").arg(row + 1)));
    ASSERT_TRUE(db.execute("insert into asset select * from entity")); // photos likewise
    ASSERT_NE(db.setAside(true), QString());
    ASSERT_TRUE(db.open());
    for (const char *table : {"entity", "asset"})
        EXPECT_EQ(
            db.value(QStringLiteral("select group_concat(name) from ") + table)->toString(),
            QString("row %1.").arg(row));
}

// An older file has its tables on other pages than the new one.
TEST_F(SalvageTest, WithoutItsFirstPageNoTableIsTakenForAnother)
{
    makeFile(db);
    ASSERT_TRUE(db.open());
    ASSERT_TRUE(db.execute("pragma writable_schema = on"));
    // Swaps the two root pages, as the sum less the own page is the other one: with 4 and 6, 10 -
    // 4 = 6. The rows written to entity now belong to asset and have to come back there.
    ASSERT_TRUE(
        db.execute("update sqlite_schema set rootpage = (select sum(rootpage) from sqlite_schema where "
                   "name in ('entity', 'asset')) - rootpage where name in ('entity', 'asset')"));
    db.close();
    QFile file(db.filePath());
    ASSERT_TRUE(file.open(QFile::ReadWrite) && file.write(QByteArray(kPage, 'x')) == kPage);
    file.close();
    ASSERT_NE(db.open().setAside, QString());
    EXPECT_EQ(count(db, "true"), 0);
    EXPECT_EQ(db.value("select count(*) from asset")->toInt(), kRows / 2);
}

// Else each start would end there.
TEST_F(SalvageTest, AHugeFileWithoutItsFirstPageDoesNotFillTheMemory)
{
    makeFile(db);
    QFile file(db.filePath());
    ASSERT_TRUE(file.open(QFile::ReadWrite) && file.write(QByteArray(kPage, 'x')) == kPage);
    ASSERT_TRUE(file.resize((qint64(1) << 30) + kPage));
    file.close();
    const auto peak = [] {
        rusage used;
        ::getrusage(RUSAGE_SELF, &used);
        // Linux gives ru_maxrss in kilobytes. It is a peak that never falls, so the difference
        // below is what open added to it.
        return used.ru_maxrss / 1024; // MB
    };
    const auto before = peak();
    ASSERT_NE(db.open().setAside, QString());
    EXPECT_LT(peak() - before, 500);
}

TEST_F(SalvageTest, WhoeverIsKilledMeanwhileLosesNothing)
{
    QByteArray file = makeFile(db);
    overwritePage(file, "row 2.");
    write(db.filePath(), file);
    QElapsedTimer timer;
    timer.start();
    ASSERT_NE(db.open().setAside, QString());
    // Microseconds that one undisturbed recovery takes; the kills below are spread at random over
    // this time.
    const auto whole = timer.nsecsElapsed() / 1000;
    const int all = count(db, "true");
    EXPECT_GT(all, kRows / 2 - 20);
    db.close();

    std::mt19937 random(3);
    for (int round = 0; round < 20; ++round) {
        write(db.filePath(), file);
        for (int start = 0; start < 2; ++start) { // the next one can be killed, too
            // The parent has no connection open here. The child opens its own and leaves by _exit,
            // which spares the folder both use.
            const pid_t program = fork();
            if (program == 0) {
                Database own(folder.path());
                _exit(own.open() ? 0 : 1);
            }
            ::usleep(random() % whole);
            ::kill(program, SIGKILL);
            ::waitpid(program, nullptr, 0);
        }
        ASSERT_TRUE(db.open());
        // Whether the recovery was cut short once, twice or not at all, the rows have to be as
        // many as without a kill.
        EXPECT_EQ(count(db, "true"), all) << round;
        db.close();
    }
}

} // namespace
