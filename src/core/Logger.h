#pragma once

#include <QList>
#include <QString>
#include <atomic>
#include <exception>
#include <mutex>
#include <utility>

namespace vardel {

enum class LoggerLevel { Info = 1, Debug, Error, Critical, Exception };

using LogProperties = QList<std::pair<QString, QString>>; // a value may be empty: the key alone is written

// The log of this start: one CSV file in the folder "Logging" below the data folder. Callable from any
// thread; no failure to write reaches the caller.
class Logger
{
public:
    static Logger &instance();

    void openFile(const QString &dataFolder); // until then entries are dropped
    LoggerLevel level() const { return _level; }
    void setLevel(LoggerLevel level) { _level = level; }
    bool writes(LoggerLevel level) const { return level >= _level; }
    QString filePath() const;

    // Full paths of the logs used within the last days.
    QStringList recentFiles(int days) const;

    void write(
        LoggerLevel level, const char *category, const QString &message, const LogProperties &properties);
    void writeApp(const char *category, const QString &message, const LogProperties &properties);
    void writeEvent(const QString &name, const LogProperties &metrics, const LogProperties &journal);

private:
    Logger() = default;
    void writeRow(QString row);

    mutable std::mutex _mutex;
    QString _folder, _filePath;
    std::atomic<LoggerLevel> _level = LoggerLevel::Error;
};

// Diagnostic entries, written from the logger's level up. Categories are dotted: "Service.Database".
inline void logInfo(const char *category, const QString &message, const LogProperties &properties = {})
{
    Logger::instance().write(LoggerLevel::Info, category, message, properties);
}
inline void logDebug(const char *category, const QString &message, const LogProperties &properties = {})
{
    Logger::instance().write(LoggerLevel::Debug, category, message, properties);
}
inline void logError(const char *category, const QString &message, const LogProperties &properties = {})
{
    Logger::instance().write(LoggerLevel::Error, category, message, properties);
}
inline void logCritical(const char *category, const QString &message, const LogProperties &properties = {})
{
    Logger::instance().write(LoggerLevel::Critical, category, message, properties);
}
void logException(const char *category, const QString &message, const std::exception &error);
void logDebugException(const char *category, const QString &message, const std::exception &error);

// Application notes and usage events, written at every level.
inline void logApp(const char *category, const QString &message, const LogProperties &properties = {})
{
    Logger::instance().writeApp(category, message, properties);
}
inline void logEvent(const QString &name, const LogProperties &metrics, const LogProperties &journal = {})
{
    Logger::instance().writeEvent(name, metrics, journal);
}

// The properties as they stand in a row: "a:1,b"; quoted where a text holds a comma, without quotes of its
// own.
QString commaSeparated(const LogProperties &properties);
QString spaceSeparated(const LogProperties &properties); // the same to be read: "a:1 b"
QStringList splitAtNonEscapedCommas(const QString &text);

} // namespace vardel
