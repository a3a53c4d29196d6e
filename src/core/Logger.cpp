/*
 * Appends log rows as comma-separated text to a file named after the minute in which openFile ran.
 * write, writeApp and writeEvent build a row from the time, a type and their texts; writeRow makes
 * it a single line and appends it under the mutex. openFile has to come first, since rows are
 * dropped while the path is empty; it also clears out old logs. The functions at the end turn
 * properties into text and split such text again.
 */
#include "core/Logger.h"

#include <QDateTime>
#include <QDir>
#include <QFile>

namespace vardel {

namespace {

constexpr int kDaysToKeep = 30;
constexpr size_t kMaxException = 4096; // one can quote all of what could not be read

QString quotedIfNeeded(const QString &text)
{
    return text.contains(',') ? '"' + text + '"' : text;
}

QString withComma(const QString &text)
{
    return text.isEmpty() ? text : ',' + text;
}

QString now()
{
    return QDateTime::currentDateTime().toString("yyyy-MM-dd HH:mm:ss");
}

QDateTime lastUsed(const QFileInfo &file)
{
    return std::max(file.lastRead(), file.lastModified()); // not every file system keeps the first
}

} // namespace

Logger &Logger::instance()
{
    static Logger logger;
    return logger;
}

void Logger::openFile(const QString &dataFolder)
{
    {
        // The block ends before the header row is written: writeRow takes the same mutex, which
        // one thread must not lock twice.
        std::lock_guard lock(_mutex);
        _folder = dataFolder + "/Logging";
        _filePath
            = _folder + '/' + QDateTime::currentDateTime().toString("yyyy-MM-dd_HH-mm") + "-vardel-log.csv";
    }
    writeRow("Time,Type,Category,Info");
    // Reading a log counts as use, so one that is opened now and then outlives the 30 days.
    const QDateTime oldest = QDateTime::currentDateTime().addDays(-kDaysToKeep);
    for (const QFileInfo &file : QDir(_folder).entryInfoList(QDir::Files))
        if (lastUsed(file) < oldest)
            QFile::remove(file.filePath());
}

QString Logger::filePath() const
{
    std::lock_guard lock(_mutex);
    return _filePath;
}

QStringList Logger::recentFiles(int days) const
{
    if (filePath().isEmpty()) // else it would be those of the working folder
        return {};
    QStringList files;
    const QDateTime oldest = QDateTime::currentDateTime().addDays(-days);
    const QString current = filePath();
    if (current.isEmpty()) // else whatever lies in the working directory would count
        return files;
    for (const QFileInfo &file : QFileInfo(current).dir().entryInfoList(QDir::Files))
        if (lastUsed(file) > oldest)
            files << file.filePath();
    return files;
}

void Logger::write(
    LoggerLevel level, const char *category, const QString &message, const LogProperties &properties)
{
    // Indexed by the level's number, which starts at 1, hence the empty first entry. A level added
    // before Exception without its name here fails the assertion.
    static constexpr const char *names[] = {"", "Info", "Debug", "Error", "Critical", "Exception"};
    static_assert(std::size(names) == int(LoggerLevel::Exception) + 1);
    if (!writes(level))
        return;
    // An error in Service.Database with the message "a,b" and the property id of 7 becomes:
    // time,console,Service.Database,Error,"a,b",id:7
    writeRow(
        now() + ",console," + category + ',' + names[int(level)] + withComma(quotedIfNeeded(message))
        + withComma(commaSeparated(properties)));
}

void Logger::writeApp(const char *category, const QString &message, const LogProperties &properties)
{
    writeRow(now() + ",app," + category + withComma(message) + withComma(commaSeparated(properties)));
}

void Logger::writeEvent(const QString &name, const LogProperties &metrics, const LogProperties &journal)
{
    writeRow(
        now() + ",event," + name + withComma(commaSeparated(metrics)) + withComma(commaSeparated(journal)));
}

void Logger::writeRow(QString row)
{
    row.replace('\r', ' ').replace('\n', ' '); // no message may forge a row
    std::lock_guard lock(_mutex);
    if (_filePath.isEmpty())
        return;
    // Opened for each row, so that reports can read the file at any time.
    QFile file(_filePath);
    if (file.open(QIODevice::Append))
        file.write(row.toUtf8() + "\r\n");
}

static void writeError(
    LoggerLevel level, const char *category, const QString &message, const std::exception &error)
{
    // The text is cut at 4096 bytes before it is decoded. Without a message it fills that column
    // too.
    const QString what = QString::fromUtf8(error.what(), qsizetype(qstrnlen(error.what(), kMaxException)));
    Logger::instance().write(level, category, message.isEmpty() ? what : message, {{"exception", what}});
}

void logException(const char *category, const QString &message, const std::exception &error)
{
    writeError(LoggerLevel::Exception, category, message, error);
}

void logDebugException(const char *category, const QString &message, const std::exception &error)
{
    writeError(LoggerLevel::Debug, category, message, error);
}

static QStringList textsOf(const LogProperties &properties)
{
    QStringList texts;
    for (const auto &[key, value] : properties)
        texts << (value.isEmpty() ? key : key + ':' + value);
    return texts;
}

QString commaSeparated(const LogProperties &properties)
{
    QStringList texts = textsOf(properties);
    // Quotes inside a text are removed first, so that a quote in the result marks nothing but the
    // ends of a text with a comma.
    for (QString &text : texts)
        text = quotedIfNeeded(text.remove('"'));
    return texts.join(',');
}

QString spaceSeparated(const LogProperties &properties)
{
    return textsOf(properties).join(' ');
}

// Pieces at odd places stood between quotes and stay whole; the others are split and lose their
// empty items. The text "a:1,2",b falls into an empty piece, a:1,2 and ,b which gives the items
// a:1,2 and b.
QStringList splitAtNonEscapedCommas(const QString &text)
{
    QStringList items;
    const QStringList pieces = text.split('"');
    for (int i = 0; i < pieces.size(); ++i)
        items += i % 2 ? QStringList(pieces[i]) : pieces[i].split(',', Qt::SkipEmptyParts);
    return items;
}

} // namespace vardel
