/*
 * Tests the SQLite database class from creating and upgrading its file to threads, refused flushes
 * and killed programs. The functions write, pwrite64 and fdatasync are replaced for the whole test
 * program, so SQLite's own calls pass through here too. They record which journal pages are
 * written and let a test act during a flush or make it fail. The hook and the disk state are
 * global, so a test that sets them has to put them back before the next one runs.
 */
#include "storage/Database.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <SQLiteCpp/SQLiteCpp.h>
#include <future>
#include <gtest/gtest.h>
#include <random>
#include <set>
#include <signal.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace vardel;

// In place of the system's, also for SQLite.
static std::function<void()> whileTheDiskWorks;

// What the disk refuses the system takes for written.
static struct {
    // These are atomic because flushes may come from several threads. The first turns on the
    // recording of journal pages, the second makes flushes fail.
    std::atomic<bool> isWatched = false, refuses = false;
    std::mutex mutex;
    // A written page is cached until the next flush. If that flush is refused the page becomes
    // lacking, and it stays so until it is written again and flushed with success.
    std::set<qint64> cached, lacking; // pages of the journal
} disk;

// The path behind a descriptor is found through /proc. Asking isWatched first spares other tests
// this lookup on each write.
static bool isJournal(int file)
{
    return disk.isWatched
        && QFile::symLinkTarget(QStringLiteral("/proc/self/fd/%1").arg(file)).endsWith("-wal");
}

static void noteWriting(int file, qint64 at, qint64 size)
{
    if (!isJournal(file))
        return;
    const std::lock_guard lock(disk.mutex);
    // Marks each page the range touches, even in part: 4096 bytes written at 4120 reach up to 8216
    // and mark pages 1 and 2.
    for (qint64 page = at / 4096; page * 4096 < at + size; ++page)
        disk.cached.insert(page);
}

extern "C" ssize_t write(int file, const void *data, size_t size)
{
    // A plain write carries no offset, so the current position is asked for before the data moves
    // it. For a pipe there is none, but noteWriting drops what is not the journal.
    noteWriting(file, ::lseek(file, 0, SEEK_CUR), qint64(size));
    // The system call is made directly, since calling write by name would end up in this function
    // again.
    return ::syscall(SYS_write, file, data, size);
}

extern "C" ssize_t pwrite64(int file, const void *data, size_t size, off64_t at)
{
    noteWriting(file, at, qint64(size));
    return ::syscall(SYS_pwrite64, file, data, size, at);
}

extern "C" int fdatasync(int file)
{
    // The hook runs before the lock is taken, so it may use the database in other threads and wait
    // for them.
    if (whileTheDiskWorks)
        whileTheDiskWorks();
    if (isJournal(file)) {
        const std::lock_guard lock(disk.mutex);
        // The cache is emptied even when the flush is refused, as the system then takes the pages
        // for written. A later flush would succeed without them, which is the trap the power cut
        // test sets.
        for (const qint64 page : std::exchange(disk.cached, {})) {
            disk.lacking.erase(page);
            if (disk.refuses)
                disk.lacking.insert(page);
        }
    }
    // Set beforehand for the refused case; a failing fsync puts its own value there. fsync stands
    // in because fdatasync would call itself.
    errno = EIO;
    return disk.refuses ? -1 : fsync(file);
}

namespace {

const QString kInsert = "insert into sync (entity_id, status) values (@Id, @Number)";

// True only when exactly one row was inserted, so a failed statement counts as not added.
bool add(Database &db, int number)
{
    return db.execute(kInsert, {{"@Id", QUuid::createUuid()}, {"@Number", number}}) == 1;
}

// The table name is joined to the text because SQL cannot bind it as a parameter. The result is
// used unchecked, so the database must be open and the table there.
int count(Database &db, const char *table = "sync")
{
    return db.value(QStringLiteral("select count(*) from ") + table)->toInt();
}

// The database is left closed so that a test can put a file in its place first. The folder is
// declared before it and thus removed after it is destroyed.
class DatabaseTest : public testing::Test
{
protected:
    // Makes a file by hand, as an older program left it.
    void make(const char *sql)
    {
        QDir().mkpath(QFileInfo(db.filePath()).path());
        // The connection closes at the end of the method, before the test opens the file itself.
        // An existing file is changed, not replaced.
        SQLite::Database file(db.filePath().toStdString(), SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE);
        file.exec(sql);
    }
    // Replaces the whole content of the file. Inside the tests this name hides the system's
    // function, which therefore needs its leading colons.
    void write(const QByteArray &bytes)
    {
        QDir().mkpath(QFileInfo(db.filePath()).path());
        QFile file(db.filePath());
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(bytes);
    }

    QTemporaryDir folder;
    Database db{folder.path()};
};

TEST_F(DatabaseTest, CreatesTheSchemaOnceAndKeepsRows)
{
    Database::Opened opened = db.open();
    ASSERT_TRUE(opened) << opened.error.toStdString();
    EXPECT_TRUE(opened.isNew);
    EXPECT_EQ(db.value("pragma user_version")->toInt(), 16781312);
    for (const char *table : {"entity", "asset", "conflict", "event", "sync"})
        EXPECT_TRUE(db.doesTableExist(table)) << table;
    EXPECT_EQ(count(db, "job_summary") + count(db, "relation"), 0);

    // Other programs read and write the file, too.
    const char *rows
        = "id type_id path name description tags attributes attachments version status created_at "
          "created_by created_by_name updated_at updated_by updated_by_name revision "
          "local_revision local_summary";
    const std::pair<const char *, const char *> columns[] = {
        {"entity", rows},
        {"asset", rows},
        {"conflict", rows},
        {"event", "id type_id company_id entity_id detail attachment_path created_at created_by"},
        {"sync", "entity_id revision status size"},
        {"job_summary",
         "id path name reference job_status_id drawing_count is_dirty is_pending_merge created_at created_by "
         "created_by_name updated_at updated_by updated_by_name"},
        {"relation", "entity_id name type_id attributes with_entity_id with_name with_type_id"}};
    // The names are joined in the order of the table, so a column that is missing, added or moved
    // fails here.
    for (const auto &[table, names] : columns)
        EXPECT_EQ(
            db.value("select group_concat(name, ' ') from pragma_table_info(@Table)", {{"@Table", table}})
                ->toString(),
            names);

    // A path with a single id belongs to no relation, malformed attributes to no status.
    ASSERT_TRUE(db.execute("insert into entity (id, type_id, path, status, attributes) values "
                           "('a', 1, 'x', 1, '{}'), ('b', 400, 'x', 1, '{\"reference\":'), "
                           "('c', 400, 'x', 1, '{\"reference\":\"R7\"}'), ('d', 400, 'x', 10, '{}')"));
    db.close();
    EXPECT_FALSE(db.execute("delete from entity"));
    opened = db.open();
    EXPECT_TRUE(opened && !opened.isNew);
    EXPECT_EQ(count(db, "relation"), 1);
    // Rows b and c count, b in spite of its broken JSON; d is left out for its status 10.
    EXPECT_EQ(count(db, "job_summary"), 2);
    EXPECT_EQ(db.value("select reference from job_summary where id = 'c'")->toString(), "R7");
}

TEST_F(DatabaseTest, BringsOldFilesUpToDateWithTheirRows)
{
    // An old table lacks most of today's columns and has one that is unknown today. Opening must
    // cope with both and keep the rows.
    const QByteArray columns
        = "(id varchar(36) not null primary key, type_id integer, detail varchar, gone int, "
          "local_revision varchar(36))";
    const struct {
        const char *version;
        int after;
    } cases[] = {
        {"16777216", 16781312}, // 1.0.0
        {"0", 16781312}, // never finished, but in use
        {"33554432", 33554432}, // 2.0.0: nobody knows how, so it stays
    };
    for (const auto &[version, after] : cases) {
        make(
            "create table event " + columns
            + "; insert into event values ('e', 2000, 'waits', 1, null);"
              "create table asset "
            + columns
            + "; insert into asset values ('a', 2001, '', 1, null);"
              "create table entity "
            + columns
            + "; insert into entity values ('j', 400, '', 1, null);"
              "pragma user_version = "
            + version);
        const Database::Opened opened = db.open();
        ASSERT_TRUE(opened) << opened.error.toStdString();
        EXPECT_FALSE(opened.isNew);
        EXPECT_EQ(db.value("pragma user_version")->toInt(), after);
        EXPECT_EQ(db.value("select detail from event where id = 'e'")->toString(), "waits");
        EXPECT_EQ(db.value("select type_id from asset where id = 'a'")->toInt(), 2001);
        EXPECT_EQ(count(db, "entity"), 1);
        for (const char *table :
             {"unanswered", "deletion_revision", "job_before"}) // without them nothing is stored
            EXPECT_EQ(count(db, table), 0) << version;
        // The next case creates the same tables, which would fail if they were still there.
        EXPECT_TRUE(db.deleteDatabase());
    }
}

TEST_F(DatabaseTest, OneMalformedJobHidesNoOtherOfAnOldFile)
{
    ASSERT_TRUE(db.open());
    db.close();
    // json_extract raises an error on malformed JSON, so with this old view row b would spoil the
    // whole query. Opening has to replace the view; group_concat then skips the null of b and
    // gives R7 alone.
    make("drop view job_summary; create view job_summary as select id, json_extract(attributes, "
         "'$.reference') as reference from entity; insert into entity (id, type_id, status, attributes) "
         "values ('b', 400, 1, '{\"reference\":'), ('c', 400, 1, '{\"reference\":\"R7\"}')");
    ASSERT_TRUE(db.open());
    const auto references = db.value("select group_concat(reference) from job_summary");
    ASSERT_TRUE(references);
    EXPECT_EQ(references->toString(), "R7");
}

TEST_F(DatabaseTest, SetsAnUnreadableFileAsideAndSaysSo)
{
    ASSERT_TRUE(db.open());
    // 500 rows of 4000 hex digits make about 2 MB, so the first 5000 bytes taken below are a mere
    // fragment of the file.
    ASSERT_TRUE(db.execute("with recursive n(i) as (select 1 union select i + 1 from n where i < 500) "
                           "insert into entity (id, attributes) select i, hex(randomblob(2000)) from n"));
    db.close();
    QFile file(db.filePath());
    ASSERT_TRUE(file.open(QFile::ReadOnly));
    const QByteArray whole = file.readAll();

    // The first content is no SQLite file at all; the second begins like one but lacks nearly all
    // its pages.
    for (const QByteArray &broken : {QByteArray(5000, 'x'), whole.left(5000)}) {
        write(broken);
        const Database::Opened opened = db.open();
        ASSERT_TRUE(opened) << opened.error.toStdString();
        EXPECT_TRUE(opened.isNew);
        QFile kept(opened.setAside);
        ASSERT_TRUE(kept.open(QFile::ReadOnly)) << opened.setAside.toStdString();
        EXPECT_EQ(kept.readAll(), broken);
        EXPECT_EQ(count(db, "entity"), 0);
        db.close();
    }
}

TEST_F(DatabaseTest, SaysWhenTheFileCannotBeOpened)
{
    QDir().mkpath(db.filePath()); // a folder in its place
    const Database::Opened opened = db.open();
    EXPECT_FALSE(opened);
    EXPECT_EQ(opened.setAside, QString());
    EXPECT_FALSE(db.execute("delete from entity"));
    EXPECT_FALSE(db.value("select 1"));
}

TEST_F(DatabaseTest, SaysAtOnceWhatCanOnlyBeRead)
{
    ASSERT_TRUE(db.open());
    db.close();
    const QString data = QFileInfo(db.filePath()).path();
    // Both keep the right to execute, without which a folder could not be entered; the second
    // lacks writing for everyone.
    const QFile::Permissions all(0x7777), read(0x5555);
    ASSERT_TRUE(QFile::setPermissions(folder.path(), all) && QFile::setPermissions(data, all));
    const auto isToldOf = [&](const QString &path) {
        EXPECT_TRUE(QFile::setPermissions(path, read));
        // A child process does the opening because giving up root cannot be undone.
        const pid_t program = fork();
        if (program == 0) {
            constexpr uid_t kNobody = 65534; // root may write everywhere
            const bool isUser = ::getuid() != 0 || ::setuid(kNobody) == 0;
            const Database::Opened opened = db.open();
            // _exit skips the destructors, which would otherwise remove the temporary folder under
            // the parent. The code 0 is the only answer that counts as success.
            _exit(isUser && !opened && opened.isReadOnly && opened.error == path ? 0 : 1);
        }
        int status = 0;
        ::waitpid(program, &status, 0);
        EXPECT_TRUE(QFile::setPermissions(path, all));
        return status == 0;
    };
    EXPECT_TRUE(isToldOf(db.filePath()));
    EXPECT_TRUE(isToldOf(data));
    EXPECT_TRUE(db.open());
}

TEST_F(DatabaseTest, ARolledBackBatchTakesNothingOfOtherThreads)
{
    ASSERT_TRUE(db.open());
    std::atomic<bool> stop = false;
    std::thread batches([&] {
        while (!stop) {
            // The five rows vanish with each round. An add of the main thread that slipped into
            // this transaction would vanish too, and the final count would fall below 50.
            Database::Transaction batch(db);
            for (int i = 0; i < 5; ++i)
                EXPECT_TRUE(add(db, 1));
        } // without commit
    });
    int saved = 0;
    for (int i = 0; i < 50; ++i)
        saved += add(db, 0);
    stop = true;
    batches.join();
    EXPECT_EQ(saved, 50);
    EXPECT_EQ(count(db), 50);
}

TEST_F(DatabaseTest, NobodyWaitsForTheDiskOfOthers)
{
    ASSERT_TRUE(db.open());
    ASSERT_TRUE(add(db, 1));
    std::mutex mutex;
    std::vector<std::future<int>> readers;
    std::atomic<int> flushes = 0, served = 0;
    whileTheDiskWorks = [&] {
        const std::lock_guard lock(mutex);
        if (flushes == 4)
            return;
        // The future is kept because destroying one made by std::async waits for its task. If the
        // reader waited for this very flush, the test would hang instead of counting it as not
        // served.
        readers.push_back(std::async(std::launch::async, [&] { return count(db); }));
        served += readers.back().wait_for(std::chrono::seconds(5)) == std::future_status::ready;
        ++flushes;
    };
    EXPECT_TRUE(add(db, 2));
    EXPECT_TRUE(db.execute("with recursive n(i) as (select 1 union select i + 1 from n where i < 2000) "
                           "insert into entity (id, attributes) select i, hex(randomblob(2000)) from n"));
    // Two commits, and the large one makes another thread copy the journal into the file, which takes two.
    for (int i = 0; i < 2000 && flushes < 4; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    EXPECT_EQ(flushes, 4);
    EXPECT_EQ(served, 4);
    db.close(); // nobody is at the disk any more
    // The hook refers to locals of this test, so it must not outlive them.
    whileTheDiskWorks = nullptr;
}

TEST_F(DatabaseTest, APowerCutTakesNothingThatWasStoredAfterTheDiskRefused)
{
    // The first round goes on with the same connection, the second closes it and opens the file
    // anew.
    for (const bool isRestarted : {false, true}) {
        ASSERT_TRUE(db.open());
        ASSERT_TRUE(db.execute("delete from sync") && add(db, 1));
        disk.isWatched = disk.refuses = true;
        EXPECT_FALSE(add(db, 2));
        EXPECT_FALSE(add(db, 3));
        if (isRestarted)
            db.close();
        disk.refuses = false;
        Database next(folder.path());
        ASSERT_TRUE(!isRestarted || next.open());
        EXPECT_TRUE(add(isRestarted ? next : db, 4));
        // Recording ends here so that copying and damaging the journal below leaves the list of
        // lacking pages alone.
        disk.isWatched = false;

        const QTemporaryDir afterwards;
        Database cut(afterwards.path());
        QDir().mkpath(QFileInfo(cut.filePath()).path());
        for (const char *part : {"", "-wal"})
            ASSERT_TRUE(QFile::copy(db.filePath() + part, cut.filePath() + part));
        QFile journal(cut.filePath() + "-wal");
        ASSERT_TRUE(journal.open(QFile::ReadWrite));
        // Zeros take the place of the pages that never reached the disk, as a power cut might
        // leave them.
        for (const qint64 page : disk.lacking)
            EXPECT_TRUE(journal.seek(page * 4096) && journal.write(QByteArray(4096, 0)));
        journal.close();
        ASSERT_TRUE(cut.open());
        // All four rows are expected, even 2 and 3 whose adds reported failure: they are in the
        // journal, and the success of 4 must bring them to the disk as well.
        EXPECT_EQ(count(cut), 4) << isRestarted;
        next.close();
        db.close();
    }
}

TEST_F(DatabaseTest, WhatTheDiskRefusesOneThreadMayBeOfAnother)
{
    ASSERT_TRUE(db.open());
    ASSERT_TRUE(add(db, 1));
    // Only the first flush starts the second writer, whose own flush comes through here again. The
    // flag sits behind a shared pointer because std::function needs a hook it can copy, and an
    // atomic cannot be copied.
    whileTheDiskWorks = [&, isFirst = std::make_shared<std::atomic<bool>>(true)] {
        if (!isFirst->exchange(false))
            return;
        disk.refuses = true;
        EXPECT_FALSE(std::async(std::launch::async, [&] { return add(db, 2); }).get());
        disk.refuses = false;
    };
    // The flush of this add succeeds itself, yet the refused one just before it may have taken its
    // pages along, so it must not report success.
    EXPECT_FALSE(add(db, 3));
    EXPECT_TRUE(add(db, 4));
    db.close();
    whileTheDiskWorks = nullptr;
}

TEST_F(DatabaseTest, TheJournalOfABusyWriterStaysShort)
{
    ASSERT_TRUE(db.open());
    constexpr int megabytes = 60;
    for (int i = 0; i < megabytes; ++i)
        ASSERT_TRUE(
            db.execute("insert into entity (id, attributes) values (@Id, zeroblob(1000000))", {{"@Id", i}}));
    // 60 MB are written and less than 30 MB may be left in the journal, so its space must be
    // reused on the way.
    EXPECT_LT(QFileInfo(db.filePath() + "-wal").size(), megabytes * 1000000 / 2);
}

TEST_F(DatabaseTest, AnInnerTransactionHandsItsFailureToTheOuterOne)
{
    ASSERT_TRUE(db.open());
    const auto nested = [&](bool isInnerGood) {
        Database::Transaction outer(db);
        EXPECT_TRUE(add(db, 1));
        {
            Database::Transaction inner(db);
            EXPECT_TRUE(add(db, 2));
            if (isInnerGood) {
                EXPECT_TRUE(inner.commit());
            }
        }
        // Once the inner transaction has ended without commit, the outer one takes no more rows
        // and its commit fails, so not even row 1 remains.
        EXPECT_EQ(add(db, 3), isInnerGood);
        return outer.commit();
    };
    EXPECT_FALSE(nested(false));
    EXPECT_EQ(count(db), 0);
    EXPECT_TRUE(nested(true));
    EXPECT_EQ(count(db), 3);
}

TEST_F(DatabaseTest, WhatWasAnsweredOkSurvivesAKilledProgram)
{
    ASSERT_TRUE(db.open());
    db.close();
    // The fixed seed makes the number of awaited answers the same in each run.
    std::mt19937 random(7);
    int answered = 0;
    for (int round = 0; round < 8; ++round) {
        int pipe[2];
        ASSERT_EQ(::pipe(pipe), 0);
        const pid_t writer = fork();
        if (writer == 0) {
            Database own(folder.path());
            bool isGood = bool(own.open());
            // Both rows of a pair carry the same number, which goes into the pipe only after the
            // commit. What the parent reads was thus reported as stored.
            for (int number = answered; isGood; ++number) {
                Database::Transaction pair(own);
                isGood = add(own, number) && add(own, number) && pair.commit()
                    && ::write(pipe[1], &number, sizeof number) == sizeof number;
            }
            _exit(1);
        }
        ::close(pipe[1]);
        int last = answered - 1;
        for (int reads = 1 + random() % 40; reads > 0; --reads)
            ASSERT_EQ(::read(pipe[0], &last, sizeof last), ssize_t(sizeof last));
        ::kill(writer, SIGKILL);
        // Answers sent before the kill may still be in the pipe and count as well. The loop ends
        // because the parent closed its writing end and the writer is gone.
        while (::read(pipe[0], &last, sizeof last) == sizeof last) { }
        ::close(pipe[0]);
        ::waitpid(writer, nullptr, 0);

        // Not by `db`: it would end a thread just before the next fork, which can hang the writer.
        SQLite::Database file(db.filePath().toStdString());
        answered = file.execAndGet("select count(distinct status) from sync");
        // Numbers start at 0, so a last answer of 11 demands 12 of them. There may be one more,
        // committed but killed before its answer was sent.
        EXPECT_GE(answered, last + 1);
        EXPECT_EQ(file.execAndGet("select count(*) from sync").getInt(), 2 * answered) << "half a pair";
    }
}

} // namespace
