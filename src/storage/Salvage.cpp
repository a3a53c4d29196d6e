#include "storage/Salvage.h"

#include "core/Logger.h"

#include <SQLiteCpp/SQLiteCpp.h>
#include <sqlite3.h>

namespace vardel {

static constexpr const char *kCategory = "Service.Database";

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

static int salvageTable(SQLite::Database &db, const std::string &table)
{
    SQLite::Statement copy(
        db,
        "insert or ignore into main." + table + " select * from damaged." + table
            + " where rowid = ? and local_revision <> '00000000-0000-0000-0000-000000000000'");
    int count = 0;
    for (int64_t row = 1, last = lastRow(db, table); row <= last; ++row) {
        copy.bind(1, row);
        try {
            count += copy.exec();
        } catch (const SQLite::Exception &error) {
            if (error.getErrorCode() != SQLITE_CORRUPT) // else the next row may lie on a whole page
                throw;
        }
        copy.tryReset();
    }
    return count;
}

int salvageUnsent(const QString &damaged, const QString &fresh)
{
    constexpr int kBusyTimeoutMs = 5000;
    int count = 0;
    try {
        SQLite::Database db(fresh.toStdString(), SQLite::OPEN_READWRITE, kBusyTimeoutMs);
        SQLite::Statement attach(db, "attach database ? as damaged");
        attach.bind(1, damaged.toStdString());
        attach.exec();
        for (const char *table : {"entity", "asset"})
            count += salvageTable(db, table);
        logInfo(kCategory, QStringLiteral("%1 rows were salvaged from %2").arg(count).arg(damaged));
    } catch (const SQLite::Exception &error) { // it is kept
        logException(kCategory, QStringLiteral("salvaging %1").arg(damaged), error);
    }
    return count;
}

} // namespace vardel
