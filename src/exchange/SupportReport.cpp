#include "exchange/SupportReport.h"

#include "core/Logger.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSet>

#include <zip.h>

namespace vardel::supportReport {

namespace {

constexpr int kDaysOfLogs = 1, kFastest = 1;

// In small letters, since the path goes with the event and is looked for as it stands there.
QString pathOf(QUuid report)
{
    return QStringLiteral("issues/%1.zip").arg(report.toString(QUuid::WithoutBraces));
}

class ZipFile
{
public:
    explicit ZipFile(const QString &path)
        : _zip(::zip_open(QFile::encodeName(path), ZIP_CREATE | ZIP_EXCL, nullptr))
    {
        if (!_zip)
            throw std::runtime_error("the file cannot be made");
    }
    ~ZipFile()
    {
        if (_zip)
            ::zip_discard(_zip);
    }
    ZipFile(const ZipFile &) = delete;

    void add(const QString &name, const QByteArray &content)
    {
        _contents << content; // read when the file is written
        const QByteArray &kept = _contents.constLast();
        zip_source_t *source = ::zip_source_buffer(_zip, kept.constData(), zip_uint64_t(kept.size()), 0);
        const auto index = ::zip_file_add(_zip, name.toUtf8(), source, ZIP_FL_ENC_UTF_8);
        if (index < 0) {
            ::zip_source_free(source);
            fail();
        }
        ::zip_set_file_compression(_zip, zip_uint64_t(index), ZIP_CM_DEFLATE, kFastest);
    }
    void write()
    {
        if (::zip_close(_zip) != 0)
            fail();
        _zip = nullptr;
    }

private:
    [[noreturn]] void fail() { throw std::runtime_error(::zip_strerror(_zip)); }

    zip_t *_zip;
    QList<QByteArray> _contents;
};

QString freeName(const QFileInfo &file, QSet<QString> &taken)
{
    QString name = file.fileName();
    for (int copy = 2; taken.contains(name.toLower()); ++copy) {
        const QString ending = file.suffix().isEmpty() ? QString() : '.' + file.suffix();
        name = QStringLiteral("%1 (%2)%3").arg(file.completeBaseName()).arg(copy).arg(ending);
    }
    taken << name.toLower();
    return name;
}

// What cannot be read is left out: the rest still helps.
void addFiles(ZipFile &zip, const QString &folder, const QStringList &paths)
{
    QSet<QString> taken;
    for (const QString &path : paths) {
        QFile file(path);
        if (file.open(QFile::ReadOnly))
            zip.add(folder + freeName(QFileInfo(path), taken), file.readAll());
        else
            logError("InternalError", QStringLiteral("%1: %2").arg(path, file.errorString()));
    }
}

} // namespace

Response<QString> build(const QString &dataFolder, const QStringList &attachments, const JobFile &job)
{
    const QString path = pathOf(QUuid::createUuid());
    try {
        QDir(dataFolder).mkpath("issues");
        ZipFile zip(QDir(dataFolder).filePath(path));
        addFiles(zip, "Logging/", Logger::instance().recentFiles(kDaysOfLogs));
        for (const char *name : {"Settings/AppSettings.json", "Settings/UserSettings.json"}) {
            QFile file(QDir(dataFolder).filePath(name));
            zip.add(name, file.open(QFile::ReadOnly) ? file.readAll() : QByteArray());
        }
        addFiles(zip, "Attachments/", attachments);
        if (job) {
            const auto [name, content] = job();
            zip.add(name, content);
        }
        zip.write();
        return path;
    } catch (const std::exception &error) {
        logCritical(
            "Service.Database",
            QStringLiteral("Error creating issue attachment '%1': %2").arg(path, error.what()));
        return {RequestResult::Unavailable, QString::fromUtf8(error.what())};
    }
}

void remove(const QString &dataFolder, QUuid report)
{
    QFile file(QDir(dataFolder).filePath(pathOf(report)));
    if (file.exists() && !file.remove())
        logError("InternalError", QStringLiteral("%1: %2").arg(file.fileName(), file.errorString()));
}

} // namespace vardel::supportReport
