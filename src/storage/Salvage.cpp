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
static bool isPassing(const SQLite::Exception &error)
{
    return error.getErrorCode() == SQLITE_FULL || error.getErrorCode() == SQLITE_BUSY
        || error.getExtendedErrorCode() == SQLITE_IOERR_WRITE;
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

// Damage can leave anything in a row: one that only seems to be unsent would keep the cloud's from coming.
static int salvageTable(SQLite::Database &db, const std::string &table)
{
    const std::string columns = sharedColumns(db, table, "damaged");
    SQLite::Statement copy(
        db,
        "insert or ignore into main." + table + " (" + columns + ") select " + columns + " from damaged."
            + table
            + " where rowid = ?1 and local_revision <> ?2 and json_valid(attributes) "
              "and local_revision glob replace(?2, '0', '[0-9a-fA-F]')");
    copy.bind(2, "00000000-0000-0000-0000-000000000000");
    int count = 0;
    for (int64_t row = 1, last = lastRow(db, table); row <= last; ++row) {
        copy.bind(1, row);
        try {
            count += copy.exec();
        } catch (const SQLite::Exception &error) {
            if (isPassing(error)) // else the next row may lie on a whole page
                throw;
        }
        copy.tryReset();
    }
    return count;
}

static int salvageAll(SQLite::Database &db, const QString &damaged)
{
    int count = 0;
    try {
        db.exec("pragma writable_schema = on"); // else a file that was cut off gives back nothing
        SQLite::Statement attach(db, "attach database ? as damaged");
        attach.bind(1, damaged.toStdString());
        attach.exec();
        for (const char *table : {"entity", "asset"})
            count += salvageTable(db, table);
    } catch (const SQLite::Exception &error) {
        if (isPassing(error))
            throw;
        logException(kCategory, QStringLiteral("salvaging %1").arg(damaged), error);
    }
    return count;
}

bool salvageUnsent(const QString &damaged, const QString &fresh)
{
    constexpr int kBusyTimeoutMs = 5000;
    QFile file(fresh);
    file.remove();
    try {
        SQLite::Database db(
            fresh.toStdString(), SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE, kBusyTimeoutMs);
        db.exec("pragma synchronous = off; pragma journal_mode = memory"); // nobody uses it half made
        migrate(db);
        const int count = salvageAll(db, damaged);
        logInfo(kCategory, QStringLiteral("%1 rows were salvaged from %2").arg(count).arg(damaged));
    } catch (const SQLite::Exception &error) {
        logException(kCategory, QStringLiteral("filling %1").arg(fresh), error);
        file.remove(); // the disk may be full of it
        return false;
    }
    return file.open(QFile::ReadOnly) && ::fsync(file.handle()) == 0;
}

} // namespace vardel
