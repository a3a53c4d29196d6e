#include "storage/Database.h"

#include "core/Logger.h"
#include "core/NameOrder.h"
#include "core/TextSearch.h"
#include "model/entities/Entity.h"
#include "storage/Salvage.h"
#include "storage/Schema.h"

#include <QDateTime>
#include <QDir>
#include <QElapsedTimer>
#include <QFileInfo>
#include <SQLiteCpp/SQLiteCpp.h>
#include <fcntl.h>
#include <sqlite3.h>

namespace vardel {

namespace {

constexpr const char *kCategory = "Service.Database";
constexpr int kBusyTimeoutMs = 5000; // another program may read the file
constexpr int kCheckpointPages = 1000, kLongJournalPages = 4000; // 4 kB each

void bindValue(SQLite::Statement &statement, const std::string &name, const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return statement.bind(name);
    case QMetaType::Bool:
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong:
        return statement.bind(name, int64_t(value.toLongLong()));
    case QMetaType::Double:
        return statement.bind(name, value.toDouble());
    case QMetaType::QUuid:
        return statement.bind(name, value.toUuid().toByteArray(QUuid::WithoutBraces).toStdString());
    case QMetaType::QByteArray: {
        const QByteArray text = value.toByteArray();
        return text.isNull() ? statement.bind(name) : statement.bind(name, text.toStdString());
    }
    case QMetaType::QString: {
        const QString text = value.toString();
        return text.isNull() ? statement.bind(name) : statement.bind(name, text.toStdString());
    }
    default:
        throw std::invalid_argument("cannot bind a " + std::string(value.typeName()) + " to " + name);
    }
}

void bindAll(SQLite::Statement &statement, const QVariantMap &args)
{
    for (auto arg = args.begin(); arg != args.end(); ++arg)
        bindValue(statement, arg.key().toStdString(), arg.value());
}

QVariant valueOf(const SQLite::Column &column)
{
    if (column.isInteger())
        return qlonglong(column.getInt64());
    if (column.isFloat())
        return column.getDouble();
    if (column.isNull())
        return {};
    return QString::fromStdString(column.getString());
}

void logTimed(const QString &sql, const QElapsedTimer &timer)
{
    if (Logger::instance().writes(LoggerLevel::Info))
        logInfo(kCategory, QStringLiteral("%1 ms, %2").arg(timer.elapsed()).arg(sql.simplified()));
}

void logFailure(const char *operation, const std::exception &error, const QString &sql)
{
    logCritical(
        kCategory,
        QStringLiteral("%1() %2 %3")
            .arg(QLatin1String(operation), QString::fromUtf8(error.what()), sql.simplified()));
}

// has_text(name, text): whether a search for the text finds the name
void hasText(sqlite3_context *context, int, sqlite3_value **args)
{
    const auto textOf = [](sqlite3_value *value) { // of endless names the first 1,000 letters at least
        const auto *text = reinterpret_cast<const char *>(sqlite3_value_text(value));
        return QString::fromUtf8(text, std::min(sqlite3_value_bytes(value), 4000));
    };
    auto *kept = static_cast<TextSearch *>(sqlite3_get_auxdata(context, 1));
    auto *search = kept ? kept : new TextSearch(textOf(args[1]));
    sqlite3_result_int(context, search->finds(textOf(args[0])));
    if (!kept) // for the next rows
        sqlite3_set_auxdata(context, 1, search, [](void *made) { delete static_cast<TextSearch *>(made); });
}

// parent_id(path): the last id of a path, as the column id has it
void parentId(sqlite3_context *context, int, sqlite3_value **args)
{
    const QLatin1StringView path(reinterpret_cast<const char *>(sqlite3_value_text(args[0])));
    const QByteArray id = parentIdOfPath(QString(path)).toByteArray(QUuid::WithoutBraces);
    sqlite3_result_text(context, id.constData(), int(id.size()), SQLITE_TRANSIENT);
}

int compareUtf8(void *, int firstSize, const void *first, int secondSize, const void *second)
{
    const auto textOf
        = [](const void *text, int size) { return QByteArrayView(static_cast<const char *>(text), size); };
    return compareUtf8Names(textOf(first, firstSize), textOf(second, secondSize));
}

// Moves a database out of the way, then its journal. Returns the new path.
QString moveAway(const QString &path, const char *reason)
{
    const QString stamp = QDateTime::currentDateTime().toString(QStringLiteral("yyyyMMdd-HHmmss-zzz"));
    const QString target = path + QStringLiteral(".%1-%2").arg(QLatin1String(reason), stamp);
    for (const char *suffix : {"", "-wal", "-shm"}) {
        const QString from = path + QLatin1String(suffix);
        if (QFileInfo::exists(from) && !QFile::rename(from, target + QLatin1String(suffix)))
            return {};
    }
    return target;
}

// A new database is filled beside a damaged one. It is whole once that is gone: whoever is stopped at any
// time finds one of them.
constexpr const char *kNew = ".new";

bool putNewInPlace(const QString &path)
{
    const QString fresh = path + kNew;
    if (QFileInfo::exists(path))
        return !QFileInfo::exists(fresh) || QFile::remove(fresh);
    moveAway(path, "old"); // what is left of its journal
    return !QFileInfo::exists(fresh) || QFile::rename(fresh, path);
}

} // namespace

SchemaVersion SchemaVersion::fromInt(int version)
{
    return {(version >> 24) & 0xff, (version >> 12) & 0xfff, version & 0xfff};
}

QString SchemaVersion::toString() const
{
    return QStringLiteral("%1.%2.%3").arg(major).arg(minor).arg(patch);
}

Database::Database(const QString &dataFolder)
    : _dataFolder(dataFolder)
    , _filePath(QDir(dataFolder).filePath(QStringLiteral("Database/tarsk.v5.db")))
{
}

Database::~Database()
{
    close();
}

Database::Opened Database::open()
{
    const std::lock_guard lock(_mutex);
    Opened opened;
    // SQLite opens what it can only read: the first edit would fail.
    for (const QString &path :
         {QFileInfo(_filePath).path(), _filePath, _filePath + "-wal", _filePath + "-shm"}) {
        if (const QFileInfo file(path); file.exists() && !file.isWritable()) {
            opened.error = path;
            opened.isReadOnly = true;
            return opened;
        }
    }
    for (;;) {
        try {
            connect();
            migrate(*_connection);
            openJournal();
            opened.isNew = !_connection->tableExists("entity")
                || !_connection
                        ->execAndGet("select exists(select 1 from entity where local_revision is null "
                                     "or local_revision = '00000000-0000-0000-0000-000000000000')")
                        .getInt();
            _state = State::Connected;
            return opened;
        } catch (const SQLite::Exception &error) {
            logFailure("Open", error, _filePath);
            close();
            const bool isUnreadable
                = error.getErrorCode() == SQLITE_NOTADB || error.getErrorCode() == SQLITE_CORRUPT;
            if (isUnreadable && opened.setAside.isEmpty()) {
                opened.setAside = setAside(true);
                if (!opened.setAside.isEmpty())
                    continue;
            }
            opened.error = QString::fromUtf8(error.what());
            return opened;
        }
    }
}

void Database::connect()
{
    if (_connection)
        return;
    QDir().mkpath(QFileInfo(_filePath).path());
    if (!putNewInPlace(_filePath)) // the program was stopped before it did
        throw SQLite::Exception((_filePath + kNew).toStdString() + " cannot be moved");
    if (QFileInfo(_filePath + "-wal").size()) // of a killed program: nobody knows what the disk refused it
        ++_refusals;
    _connection = std::make_unique<SQLite::Database>(
        _filePath.toStdString(), SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE, kBusyTimeoutMs);
    _connection->createFunction("has_text", 2, true, nullptr, &hasText);
    _connection->createFunction("parent_id", 1, true, nullptr, &parentId);
    sqlite3_create_collation(_connection->getHandle(), "names", SQLITE_UTF8, nullptr, &compareUtf8);
    _connection->exec("pragma journal_mode = wal; pragma synchronous = full");
}

// What was answered Ok outlives a power cut: the journal is flushed after every commit, and copied into the
// file now and then. SQLite would do both while everybody waits for the mutex.
void Database::openJournal()
{
    if (_connection->execAndGet("pragma journal_mode").getString() != "wal")
        return; // not every file system can; then SQLite flushes
    _connection->exec("pragma synchronous = normal; pragma journal_size_limit = 16000000");
    sqlite3_file_control(_connection->getHandle(), "main", SQLITE_FCNTL_JOURNAL_POINTER, &_journal);
    sqlite3_wal_hook(_connection->getHandle(), &Database::onCommit, this); // replaces its own checkpoints
    _checkpoints.setMaxThreadCount(1);
    _checkpointedPages = 0;
}

int Database::onCommit(void *self, sqlite3 *, const char *, int journalPages)
{
    auto &db = *static_cast<Database *>(self);
    db._isFlushNeeded = true;
    db._journalPages = journalPages;
    if (journalPages < db._checkpointedPages) // it began anew
        db._checkpointedPages = 0;
    if (journalPages - db._checkpointedPages >= kCheckpointPages) {
        db._checkpointedPages = journalPages;
        db._checkpoints.start([&db] { db.checkpoint(); });
    }
    return SQLITE_OK;
}

// Returns once the disk has what was committed under this lock, and leaves the database to others meanwhile.
bool Database::flush(std::unique_lock<FairMutex> &lock)
{
    if (_inTransaction || !std::exchange(_isFlushNeeded, false))
        return true;
    std::shared_lock use(_journalUse); // before others can close the database
    const int refusals = _refusals;
    lock.unlock();
    if (_journal->pMethods->xSync(_journal, SQLITE_SYNC_NORMAL) != SQLITE_OK) {
        ++_refusals;
        logCritical(kCategory, QStringLiteral("%1: the journal cannot be flushed").arg(_filePath));
        return false;
    }
    if (refusals != _refusals) // only one of those who flush at the same time is told
        return false;
    if (refusals != _mendedRefusals) {
        use.unlock();
        _checkpoints.waitForDone(); // they read it
        lock.lock();
        return mendJournal() && flush(lock);
    }
    // It begins anew only once all of it is copied: whoever writes all the time must pause for that.
    if (_journalPages > kLongJournalPages) {
        _checkpoints.start([this] { checkpoint(); });
        _checkpoints.waitForDone();
    }
    return true;
}

// What the disk refused the system takes for written: the journal would go on behind a hole, where it ends
// after a power cut. So all of it is written again.
bool Database::mendJournal()
{
    const int refusals = _refusals;
    QFile file(_filePath + "-wal");
    if (!_journal || !file.open(QFile::ReadWrite | QFile::Unbuffered))
        return false;
    if (!run("begin immediate")) // nor does another program write
        return false;
    for (QByteArray part; !(part = file.read(1 << 18)).isEmpty();) {
        const qint64 at = file.pos() - part.size();
        // Linux 6.12 writes in vain what it still remembers.
        ::posix_fadvise(file.handle(), at, part.size(), POSIX_FADV_DONTNEED);
        if (!file.seek(at) || file.write(part) != part.size())
            break;
    }
    if (!run("rollback") || !file.atEnd())
        return false;
    _mendedRefusals = refusals;
    _journalPages = kLongJournalPages + 1; // so that it is copied at once, and begins anew
    _isFlushNeeded = true;
    return true;
}

bool Database::flush()
{
    std::unique_lock lock(_mutex);
    _isFlushNeeded = _journal; // another thread may be about to do it, but not done
    return flush(lock);
}

void Database::checkpoint()
{
    if (_refusals != _mendedRefusals) // a power cut would leave the file half changed
        return;
    try {
        SQLite::Database connection(_filePath.toStdString(), SQLite::OPEN_READWRITE, kBusyTimeoutMs);
        connection.exec("pragma wal_checkpoint");
    } catch (const SQLite::Exception &error) { // the next one makes up for it
        logFailure("Checkpoint", error, _filePath);
    }
}

void Database::close()
{
    const std::lock_guard lock(_mutex);
    if (!_connection)
        return;
    _checkpoints.waitForDone();
    if (_refusals != _mendedRefusals && !flush()) // the next start tries again
        sqlite3_db_config(_connection->getHandle(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    const std::unique_lock unused(_journalUse);
    _journal = nullptr;
    _connection.reset();
    _state = State::Disconnected;
}

bool Database::deleteDatabase()
{
    const std::lock_guard lock(_mutex);
    close();
    for (const char *suffix : {"-shm", "-wal", ""}) {
        QFile file(_filePath + QLatin1String(suffix));
        if (file.exists() && !file.remove()) {
            logError("InternalError", file.fileName() + QStringLiteral(": ") + file.errorString());
            return false;
        }
    }
    _state = State::Deleted;
    return true;
}

QString Database::setAside(bool isDamaged)
{
    const std::lock_guard lock(_mutex);
    close();
    if (isDamaged && !salvageUnsent(_filePath, _filePath + kNew))
        return {};
    const QString target = moveAway(_filePath, isDamaged ? "unreadable" : "old");
    if (target.isEmpty() || !putNewInPlace(_filePath))
        logError("InternalError", _filePath + QStringLiteral(": cannot be renamed"));
    else
        _state = State::Deleted;
    return target;
}

Database::State Database::state() const
{
    const std::lock_guard lock(_mutex);
    return _state;
}

bool Database::isDamaged()
{
    try { // in a connection of its own: nobody waits meanwhile
        SQLite::Database connection(_filePath.toStdString(), SQLite::OPEN_READWRITE, kBusyTimeoutMs);
        return connection.execAndGet("pragma quick_check(1)").getString() != "ok";
    } catch (const SQLite::Exception &error) {
        logFailure("Check", error, _filePath);
        return error.getErrorCode() == SQLITE_NOTADB || error.getErrorCode() == SQLITE_CORRUPT;
    }
}

std::optional<int> Database::execute(const QString &sql, const QVariantMap &args)
{
    std::unique_lock lock(_mutex);
    if (_state != State::Connected)
        return std::nullopt;
    try {
        // Once the transaction is gone, what follows must not be stored on its own.
        if (_inTransaction && (_hasFailed || !isTransactionOpen())) {
            _hasFailed = true;
            throw std::runtime_error("the transaction has failed");
        }
        QElapsedTimer timer;
        timer.start();
        int changed;
        if (args.isEmpty()) {
            changed = _connection->exec(sql.toStdString());
        } else {
            SQLite::Statement statement(*_connection, sql.toStdString());
            bindAll(statement, args);
            changed = statement.exec();
        }
        logTimed(sql, timer);
        return flush(lock) ? std::optional(changed) : std::nullopt;
    } catch (const std::exception &error) {
        logFailure("Execute", error, sql);
        return std::nullopt;
    }
}

std::optional<QVariant> Database::value(const QString &sql, const QVariantMap &args)
{
    const std::lock_guard lock(_mutex);
    if (_state != State::Connected)
        return std::nullopt;
    try {
        QElapsedTimer timer;
        timer.start();
        SQLite::Statement statement(*_connection, sql.toStdString());
        bindAll(statement, args);
        const QVariant value = statement.executeStep() ? valueOf(statement.getColumn(0)) : QVariant();
        logTimed(sql, timer);
        return value;
    } catch (const std::exception &error) {
        logFailure("ExecuteQuery", error, sql);
        return std::nullopt;
    }
}

std::optional<DatabaseRows> Database::query(const QString &sql, const QVariantMap &args)
{
    const std::lock_guard lock(_mutex);
    if (_state != State::Connected)
        return std::nullopt;
    try {
        QElapsedTimer timer;
        timer.start();
        SQLite::Statement statement(*_connection, sql.toStdString());
        bindAll(statement, args);
        DatabaseRows rows(statement);
        logTimed(sql, timer);
        return rows;
    } catch (const std::exception &error) {
        logFailure("ListQuery", error, sql);
        return std::nullopt;
    }
}

bool Database::doesTableExist(const QString &name)
{
    const auto count = value(
        QStringLiteral("select count(*) from sqlite_master where type = 'table' and name = @Name"),
        {{QStringLiteral("@Name"), name}});
    return count && count->toInt() == 1;
}

Database::Transaction::Transaction(Database &db, Flush flush)
    : _db(db)
    , _lock(db._mutex)
    , _flush(flush)
    , _isOuter(!db._inTransaction)
{
    if (!_isOuter)
        return;
    _db._inTransaction = true;
    _db._hasFailed = !_db.run("begin immediate");
}

Database::Transaction::~Transaction()
{
    if (_isDone)
        return;
    if (_isOuter)
        end(false);
    else
        _db._hasFailed = true;
}

bool Database::Transaction::commit()
{
    if (_isDone)
        return false;
    _isDone = true;
    return _isOuter ? end(true) : !_db._hasFailed;
}

bool Database::Transaction::end(bool keep)
{
    const bool isStored = keep && !_db._hasFailed && _db.run("commit");
    if (!isStored && _db.isTransactionOpen())
        _db.run("rollback");
    _db._inTransaction = false;
    _db._hasFailed = false;
    if (_flush == Flush::Later)
        _db._isFlushNeeded = false;
    const bool isFlushed = _db.flush(_lock);
    if (_lock)
        _lock.unlock();
    return isStored && isFlushed;
}

bool Database::run(const char *statement)
{
    if (_state != State::Connected)
        return false;
    if (_connection->tryExec(statement) == SQLITE_OK)
        return true;
    logCritical(
        kCategory,
        QStringLiteral("%1: %2").arg(
            QLatin1String(statement), QString::fromUtf8(_connection->getErrorMsg())));
    return false;
}

// SQLite ends a transaction by itself when the disk is full, for one.
bool Database::isTransactionOpen() const
{
    return _connection && !sqlite3_get_autocommit(_connection->getHandle());
}

} // namespace vardel
