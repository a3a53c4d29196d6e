#include "storage/Salvage.h"

#include "core/Logger.h"
#include "storage/Schema.h"

#include <QFile>
#include <SQLiteCpp/SQLiteCpp.h>
#include <sqlite3.h>
#include <unistd.h>

namespace vardel {

static constexpr const char *kCategory = "Service.Database";

// Whether it can go better another time. All else comes of the damage.
static bool isPassing(int extendedCode)
{
    const int code = extendedCode & 0xff;
    const bool isReading = extendedCode == SQLITE_IOERR_READ || extendedCode == SQLITE_IOERR_SHORT_READ
        || extendedCode == SQLITE_IOERR_CORRUPTFS;
    return code == SQLITE_FULL || code == SQLITE_BUSY || (code == SQLITE_IOERR && !isReading);
}

// Where the damage hides the last row, the index of ids knows it; else it is more than there can be.
static int64_t lastRow(SQLite::Database &db, const std::string &table)
{
    constexpr int kRowsOnPage = 64;
    for (const std::string &last :
         {"max(rowid) from damaged." + table, "max(+rowid) from damaged." + table + " where id > ''"})
        try {
            return db.execAndGet("select " + last).getInt64();
        } catch (const SQLite::Exception &) {
        }
    return db.execAndGet("pragma damaged.page_count").getInt64() * kRowsOnPage;
}

// For "glob": x is any digit, y one that only random ids have.
static std::string idPattern(QString form)
{
    return form.replace('y', "[89abAB]").replace('x', "[0-9a-fA-F]").toStdString();
}

// Damage can leave anything in a row: one that only seems to be unsent would keep the cloud's from coming.
// Revisions of unsent rows are random ids, which a damaged "sent" is not.
static int salvageTable(SQLite::Database &db, const std::string &table)
{
    const std::string columns = sharedColumns(db, table, "damaged");
    SQLite::Statement copy(
        db,
        "insert or ignore into main." + table + " (" + columns + ") select " + columns + " from damaged."
            + table
            + " where rowid = ?1 and id glob ?2 and local_revision glob ?3 and json_valid(attributes)");
    copy.bind(2, idPattern("xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx"));
    copy.bind(3, idPattern("xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx"));
    int count = 0;
    for (int64_t row = 1, last = lastRow(db, table); row <= last; ++row) {
        copy.bind(1, row);
        if (copy.tryExecuteStep() == SQLITE_DONE)
            count += copy.getChanges();
        else if (isPassing(db.getExtendedErrorCode())) // else the next row may lie on a whole page
            throw SQLite::Exception(db.getHandle());
        copy.tryReset();
    }
    return count;
}

// False where the tables are not found. Reads a copy of the damaged file in its place, if there is one.
static bool salvageAll(const QString &damaged, const QString &fresh, QByteArray copy = {})
{
    constexpr int kBusyTimeoutMs = 5000;
    SQLite::Database db(fresh.toStdString(), SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE, kBusyTimeoutMs);
    // Nobody uses it half made.
    db.exec("pragma synchronous = off; pragma journal_mode = memory; pragma main.locking_mode = exclusive");
    migrate(db);
    try {
        db.exec("pragma writable_schema = on"); // else a file that was cut off gives back nothing
        SQLite::Statement attach(db, "attach database ? as damaged");
        attach.bind(1, copy.isEmpty() ? damaged.toStdString() : ":memory:");
        attach.exec();
        if (!copy.isEmpty())
            sqlite3_deserialize(
                db.getHandle(), "damaged", reinterpret_cast<unsigned char *>(copy.data()), copy.size(),
                copy.size(), SQLITE_DESERIALIZE_READONLY);
        SQLite::Statement lock(db, "select 1 from damaged.sqlite_schema");
        lock.executeStep(); // stays open: else the file is locked anew for each row, which takes minutes
        int count = 0;
        for (const char *table : {"entity", "asset"})
            count += salvageTable(db, table);
        logInfo(kCategory, QStringLiteral("%1 rows were salvaged from %2").arg(count).arg(damaged));
        return true;
    } catch (const SQLite::Exception &error) {
        if (isPassing(error.getExtendedErrorCode()))
            throw;
        logException(kCategory, QStringLiteral("salvaging %1").arg(damaged), error);
        return false;
    }
}

// A damaged first page hides all others. It only tells which of them describe the tables, as that of a new
// file does: where these are other pages, no table is found, but never a wrong one.
static QByteArray copyWithFirstPage(const QString &damaged, const QString &fresh)
{
    constexpr int kPageSize = 4096, kIsLengthKnown = 92;
    constexpr qint64 kMost = 1 << 30; // bytes: the system ends a program that takes a tablet's whole memory
    QFile file(damaged), first(fresh);
    if (!file.open(QFile::ReadOnly) || !first.open(QFile::ReadOnly) || file.size() > kMost)
        return {};
    try {
        QByteArray copy = file.readAll();
        copy.replace(0, kPageSize, first.read(kPageSize));
        return copy.replace(kIsLengthKnown, 4, QByteArray(4, 0));
    } catch (const std::bad_alloc &) {
        return {};
    }
}

bool salvageUnsent(const QString &damaged, const QString &fresh)
{
    QFile file(fresh);
    file.remove();
    try {
        if (!salvageAll(damaged, fresh))
            if (QByteArray copy = copyWithFirstPage(damaged, fresh); !copy.isEmpty())
                salvageAll(damaged, fresh, std::move(copy));
    } catch (const SQLite::Exception &error) {
        logException(kCategory, QStringLiteral("filling %1").arg(fresh), error);
        file.remove(); // the disk may be full of it
        return false;
    }
    return file.open(QFile::ReadOnly) && ::fsync(file.handle()) == 0;
}

} // namespace vardel
