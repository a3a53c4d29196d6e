/*
 * Builds a support report from a prepared folder, opens the resulting zip file and compares what
 * is in it with what was put there. The fixture writes settings, logs and attachments, and borrows
 * a drawing and a job from the exporter fixture. A second test starts from a place where no folder
 * can be made.
 */
#include "exchange/SupportReport.h"

#include "core/Logger.h"
#include "exchange/ExportedJob.h"
#include "exchange/Packages.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QMap>

#include <zip.h>

using namespace vardel;

namespace {

// Reads each entry into memory by its name. An archive that cannot be opened gives an empty map,
// which the comparison then shows.
QMap<QString, QByteArray> contentOf(const QString &path)
{
    QMap<QString, QByteArray> files;
    zip_t *zip = ::zip_open(QFile::encodeName(path), ZIP_RDONLY, nullptr);
    for (zip_int64_t i = 0; zip && i < ::zip_get_num_entries(zip, 0); ++i) {
        zip_stat_t stat;
        ::zip_stat_index(zip, zip_uint64_t(i), 0, &stat);
        QByteArray content(qsizetype(stat.size), 0);
        zip_file_t *file = ::zip_fopen_index(zip, zip_uint64_t(i), 0);
        ::zip_fread(file, content.data(), stat.size);
        ::zip_fclose(file);
        files[stat.name] = content;
    }
    if (zip)
        ::zip_discard(zip);
    return files;
}

class SupportReport : public Exporter
{
protected:
    QString write(const QString &name, const QByteArray &text, int daysOld = 0)
    {
        const QString path = folder.filePath(name);
        QDir().mkpath(QFileInfo(path).path());
        QFile file(path);
        EXPECT_TRUE(file.open(QFile::WriteOnly) && file.write(text) == text.size() && file.flush());
        // Set after the flush, since a later write would make the file new again.
        for (auto time : {QFile::FileAccessTime, QFile::FileModificationTime})
            EXPECT_TRUE(file.setFileTime(QDateTime::currentDateTime().addDays(-daysOld), time));
        return path;
    }
};

TEST_F(SupportReport, HoldsWhatSupportNeeds)
{
    // Three days old and missing from the expected files below: old logs stay out.
    write("Logging/old.csv", "old", 3);
    Logger::instance().openFile(folder.path());
    write("Settings/UserSettings.json", "{}");
    // The last one is never written and must turn up in missing; the two a.txt must not overwrite
    // each other.
    const QStringList attachments{
        write("one/a.txt", "1"), write("two/a.txt", "2"), folder.filePath("gone.txt")};
    LoadedJob open;
    open.job.reference = "A-1";
    open.drawings = {page("Bar", rectangle(0, 0, 100, 50))};
    const ExportJob job = exported(open);
    const auto report = supportReport::build(folder.path(), attachments, &job);
    ASSERT_TRUE(report) << report.message.toStdString();
    EXPECT_EQ(report->missing, QStringList(folder.filePath("gone.txt")));
    EXPECT_EQ(QDir(folder.filePath("issues")).entryList(QDir::AllEntries | QDir::NoDotAndDotDot).size(), 1);
    auto files = contentOf(folder.filePath(report->path));
    const QString log = "Logging/" + QFileInfo(Logger::instance().filePath()).fileName();
    // take() removes the entry, so that the rest can be compared as a whole.
    EXPECT_TRUE(files.take(log).startsWith("Time,Type"));
    const auto package = readJobFile(saved(files.take("Job_A-1.trovic"), "read.trovic"));
    ASSERT_TRUE(package) << package.message.toStdString();
    EXPECT_EQ(package->drawings.size(), 1u);
    const QMap<QString, QByteArray> expected{
        {"Attachments/a (2).txt", "2"},
        {"Attachments/a.txt", "1"},
        {"Settings/AppSettings.json", ""},
        {"Settings/UserSettings.json", "{}"}};
    EXPECT_EQ(files, expected) << files.keys().join(' ').toStdString();

    supportReport::remove(folder.path(), QUuid(QFileInfo(report->path).completeBaseName()));
    EXPECT_FALSE(QFile::exists(folder.filePath(report->path)));
}

TEST_F(SupportReport, WhatCannotBeWrittenIsNoReport)
{
    // A plain file stands where the folder should be.
    EXPECT_FALSE(supportReport::build(write("a file", ""), {}));
}

} // namespace
