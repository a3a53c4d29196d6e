#pragma once

#include "storage/DatabaseRow.h"
#include "storage/FairMutex.h"

#include <QString>
#include <QThreadPool>
#include <QVariantMap>
#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <shared_mutex>
#include <type_traits>
#include <vector>

namespace SQLite {
class Database;
} // namespace SQLite
struct sqlite3;
struct sqlite3_file;

namespace vardel {

struct SchemaVersion {
    int major = 0, minor = 0, patch = 0;

    int toInt() const { return (((major << 12) | minor) << 12) | patch; }
    static SchemaVersion fromInt(int version);
    bool isNewlyCreated() const { return !major && !minor && !patch; }
    QString toString() const;
    bool operator==(const SchemaVersion &) const = default;
};

// The local database of the signed-in company: one file, one connection, callable from any thread. What is
// answered as stored has reached the disk; other threads go on while it does.
// Statements name their parameters "@Id"; ids, texts, whole numbers and UTF-8 text as QByteArray are bound,
// an invalid variant, a null text and a null QByteArray as NULL. Failures are logged here.
class Database
{
public:
    enum class State { Unknown, Disconnected, Connected, Deleted };

    struct Opened {
        QString error; // empty when the database can be used
        bool isReadOnly = false; // the error names the file or folder
        bool isNew = false; // holds nothing of the cloud: stored times of synchronisations mean nothing
        QString setAside; // where an unreadable file was moved to
        explicit operator bool() const { return error.isEmpty(); }
    };

    explicit Database(const QString &dataFolder);
    ~Database();
    Database(const Database &) = delete;

    Opened open(); // creates the file when it is missing and brings an old one up to date
    void close();
    bool deleteDatabase();
    // Renames the file, for a new one to begin; its new path, empty when that failed. What the cloud lacks of
    // a damaged one goes on in the new one.
    QString setAside(bool isDamaged);

    State state() const;
    QString dataFolder() const { return _dataFolder; }
    QString filePath() const { return _filePath; }
    std::atomic<bool> hasDBMigrated = false; // for those who want to remember it: nothing here looks at it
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
        const std::optional<DatabaseRows> found = query(sql, args);
        if (!found)
            return std::nullopt;
        std::vector<Row> rows;
        for (size_t i = 0; i < found->count(); ++i)
            readRow(DatabaseRow(*found, i), rows.emplace_back());
        return rows;
    }

    [[nodiscard]] bool doesTableExist(const QString &name);
    bool isDamaged(); // reads the whole file

    [[nodiscard]] bool flush(); // true: the disk has all that was committed

    enum class Flush { AtCommit, Later };

    // Owns the connection until its end, other threads wait. Without commit() everything is rolled back.
    // One inside another leaves both to the outer one; when it ends without commit(), the outer one fails.
    // No cloud call, file transfer, signal or prompt while one is alive. What can be had again, such as rows
    // of the cloud, is flushed later, with the next commit of others or flush(): the program's end loses
    // nothing of it, a power cut may.
    class Transaction
    {
    public:
        explicit Transaction(Database &db, Flush flush = Flush::AtCommit);
        ~Transaction();
        Transaction(const Transaction &) = delete;
        [[nodiscard]] bool commit(); // false: it is not stored for sure

    private:
        bool end(bool keep);

        Database &_db;
        std::unique_lock<FairMutex> _lock;
        const Flush _flush;
        bool _isOuter, _isDone = false;
    };

private:
    void connect();
    void openJournal();
    static int onCommit(void *self, sqlite3 *, const char *, int journalPages);
    bool flush(std::unique_lock<FairMutex> &lock);
    bool mendJournal();
    void checkpoint();
    bool run(const char *statement);
    bool isTransactionOpen() const;
    std::optional<DatabaseRows> query(const QString &sql, const QVariantMap &args);

    const QString _dataFolder, _filePath;
    mutable FairMutex _mutex;
    std::unique_ptr<SQLite::Database> _connection;
    State _state = State::Unknown;
    bool _inTransaction = false;
    bool _hasFailed = false; // the open transaction can no longer be committed

    // The disk can take long: it is waited for without the mutex.
    sqlite3_file *_journal = nullptr;
    std::shared_mutex _journalUse; // shared while the journal is flushed
    bool _isFlushNeeded = false;
    std::atomic<int> _journalPages = 0;
    int _checkpointedPages = 0; // of the journal, when it was last copied into the file
    QThreadPool _checkpoints;
    std::atomic<int> _refusals = 0, _mendedRefusals = 0; // by the disk, to write the journal
};

} // namespace vardel
