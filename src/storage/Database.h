#pragma once

#include "storage/DatabaseRow.h"
#include "storage/FairMutex.h"

#include <QString>
#include <QVariantMap>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <type_traits>
#include <vector>

namespace SQLite {
class Database;
} // namespace SQLite

namespace vardel {

struct SchemaVersion {
    int major = 0, minor = 0, patch = 0;

    int toInt() const { return (((major << 12) | minor) << 12) | patch; }
    static SchemaVersion fromInt(int version);
    bool isNewlyCreated() const { return !major && !minor && !patch; }
    QString toString() const;
    bool operator==(const SchemaVersion &) const = default;
};

// The local database of the signed-in company: one file, one connection, callable from any thread.
// Statements name their parameters "@Id"; ids, texts, whole numbers and UTF-8 text as QByteArray are bound,
// an invalid variant, a null text and a null QByteArray as NULL. Failures are logged here.
class Database
{
public:
    enum class State { Unknown, Disconnected, Connected, Deleted };

    struct Opened {
        QString error; // empty when the database can be used
        bool isNew = false; // holds no rows yet: stored times of synchronisations mean nothing
        QString setAside; // where an unreadable file was moved to
        explicit operator bool() const { return error.isEmpty(); }
    };

    explicit Database(const QString &dataFolder);
    ~Database();
    Database(const Database &) = delete;

    Opened open(); // creates the file when it is missing and brings an old one up to date
    void close();
    bool deleteDatabase();
    QString setAside(); // renames the file, for a new one to begin; its new path, empty when that failed

    State state() const;
    QString dataFolder() const { return _dataFolder; }
    QString filePath() const { return _filePath; }
    static constexpr SchemaVersion schemaVersion() { return {1, 1, 0}; }

    // The number of rows changed; none when the statement failed. Without arguments also a script.
    [[nodiscard]] std::optional<int> execute(const QString &sql, const QVariantMap &args = {});

    // The first column of the first row, invalid when there is no row; none when the query failed.
    [[nodiscard]] std::optional<QVariant> value(const QString &sql, const QVariantMap &args = {});

    // All rows, read by readRow(const DatabaseRow &, Row &); none when the query failed.
    template <class Row>
    [[nodiscard]] std::optional<std::vector<Row>> list(const QString &sql, const QVariantMap &args = {})
    {
        static_assert(std::is_nothrow_move_constructible_v<Row>, "rows move when the list grows");
        std::vector<Row> rows;
        const auto add = [&rows](const DatabaseRow &row) { readRow(row, rows.emplace_back()); };
        if (!forEachRow(sql, args, add))
            return std::nullopt;
        return rows;
    }

    [[nodiscard]] bool doesTableExist(const QString &name);

    // Owns the connection until its end, other threads wait. Without commit() everything is rolled back.
    // One inside another leaves both to the outer one; when it ends without commit(), the outer one fails.
    // No cloud call, file transfer, signal or prompt while one is alive.
    class Transaction
    {
    public:
        explicit Transaction(Database &db);
        ~Transaction();
        Transaction(const Transaction &) = delete;
        [[nodiscard]] bool commit(); // false: nothing was stored

    private:
        bool end(bool keep);

        Database &_db;
        std::unique_lock<FairMutex> _lock;
        bool _isOuter, _isDone = false;
    };

private:
    void connect();
    bool run(const char *statement);
    bool isTransactionOpen() const;
    bool forEachRow(
        const QString &sql, const QVariantMap &args, const std::function<void(const DatabaseRow &)> &add);

    const QString _dataFolder, _filePath;
    mutable FairMutex _mutex;
    std::unique_ptr<SQLite::Database> _connection;
    State _state = State::Unknown;
    bool _inTransaction = false;
    bool _hasFailed = false; // the open transaction can no longer be committed
};

} // namespace vardel
