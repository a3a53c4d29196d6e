/*
 * Packs logs, settings, attachments and the open job into a zip in memory and writes it below the
 * data folder in one go. addFiles reads files into a folder of the archive, with freeName keeping
 * their names apart, and answers what it left out. build and remove both get the path from pathOf,
 * so the id of a report is enough to delete it.
 */
#include "exchange/SupportReport.h"

#include "core/Logger.h"
#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "exchange/OutputFile.h"
#include "exchange/Zip.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSet>

namespace vardel::supportReport {

namespace {

constexpr int kDaysOfLogs = 1;

// In small letters, since the path goes with the event and is looked for as it stands there.
QString pathOf(QUuid report)
{
    return QStringLiteral("issues/%1.zip").arg(report.toString(QUuid::WithoutBraces));
}

// Files from different folders may share a name: a second photo.png becomes photo (2).png, a third
// photo (3).png. Small letters are compared, since Photo.png and photo.png would meet when
// unpacked where case does not count.
QString freeName(const QFileInfo &file, QSet<QString> &taken)
{
    QString name = file.fileName();
    for (int copy = 2; taken.contains(name.toLower()); ++copy) {
        const QString ending = file.suffix().isEmpty() ? QString() : '.' + file.suffix();
        name = QStringLiteral("%1 (%2)%3").arg(file.completeBaseName(), QString::number(copy), ending);
    }
    taken << name.toLower();
    return name;
}

// Answers what cannot be read and is left out: the rest still helps.
QStringList addFiles(ZipWriter &zip, const QString &folder, const QStringList &paths)
{
    QSet<QString> taken;
    QStringList missing;
    for (const QString &path : paths) {
        QFile file(path);
        const QByteArray content = file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
        // Covers failure to open as well as to read, while an empty file has no error and is
        // added.
        if (file.error() == QFile::NoError) {
            zip.add(folder + freeName(QFileInfo(path), taken), content);
            continue;
        }
        logError("InternalError", QStringLiteral("%1: %2").arg(path, file.errorString()));
        missing << path;
    }
    return missing;
}

} // namespace

Response<Report> build(const QString &dataFolder, const QStringList &attachments, const ExportJob *job)
{
    const QString path = pathOf(QUuid::createUuid());
    try {
        QDir(dataFolder).mkpath("issues");
        ZipWriter zip(ZipWriter::Speed::Fast);
        addFiles(zip, "Logging/", Logger::instance().recentFiles(kDaysOfLogs));
        for (const char *name : {"Settings/AppSettings.json", "Settings/UserSettings.json"}) {
            QFile file(QDir(dataFolder).filePath(name));
            // A settings file that cannot be read leaves an empty entry.
            zip.add(name, file.open(QFile::ReadOnly) ? file.readAll() : QByteArray());
        }
        const QStringList missing = addFiles(zip, "Attachments/", attachments);
        if (job) {
            const Export &package = *findExport("saveJobCollection");
            zip.add(
                suggestedFileName(package, job->job, job->options.fileNameFormat),
                package.make(*job, 0).content);
        }
        if (const Response<> written = writeFile(QDir(dataFolder).filePath(path), zip.finish()); !written)
            return written;
        return Report{path, missing};
    } catch (const std::exception &error) {
        // The zip functions throw on failure; the caller gets that as a response instead of an
        // exception.
        logCritical(
            "Service.Database",
            QStringLiteral("Error creating issue attachment '%1': %2").arg(path, error.what()));
        return {RequestResult::Unavailable, QString::fromUtf8(error.what())};
    }
}

void remove(const QString &dataFolder, QUuid report)
{
    QFile file(QDir(dataFolder).filePath(pathOf(report)));
    // A report that is already gone is no error.
    if (file.exists() && !file.remove())
        logError("InternalError", QStringLiteral("%1: %2").arg(file.fileName(), file.errorString()));
}

} // namespace vardel::supportReport
