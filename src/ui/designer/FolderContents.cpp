/*
 * Gathers what a file dialog shows: the entries of one folder, and the places from which the user
 * can start. Both are returned by value and share no state with the caller, so they can be
 * collected on another thread. readFolder() reports a failure as text in its result, while
 * findFilePlaces() leaves out what it can't find.
 */
#include "ui/designer/FolderContents.h"

#include "core/NameOrder.h"
#include "core/TextOf.h"

#include <QDirIterator>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QUrl>

#include <mntent.h>

namespace vardel {

// By their names alone: a network share out of reach never answers who looks at it. Without QDir::System, Qt
// would follow links.
static QStringList namesIn(const QString &folder)
{
    return QDir(folder).entryList(
        QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot, QDir::Unsorted);
}

QString folderName(const QString &path)
{
    // The path ".../gvfs/smb-share:server=nas,share=plans" gives "plans". A folder within the
    // share doesn't match, as no slash may follow, and goes by its own file name.
    static const QRegularExpression share("/gvfs/[^/]*[:,](?:share|host)=([^,/]+)[^/]*$");
    const QRegularExpressionMatch match = share.match(path);
    return match.hasMatch() ? QUrl::fromPercentEncoding(match.captured(1).toUtf8())
                            : QFileInfo(path).fileName();
}

FolderContents readFolder(QString path, QStringList suffixes)
{
    FolderContents folder;
    if (path.isEmpty()) {
        path = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
        if (!QDir(path).exists())
            path = QDir::homePath();
    }
    folder.path = path;
    // Reading permission lists the names; the files behind them can be looked at only with the
    // permission to execute.
    if (const QFileInfo info(path); !info.isDir())
        folder.error = textOf("Files_FolderGone");
    else if (!info.isReadable() || !info.isExecutable())
        folder.error = textOf("Files_FolderClosed");
    folder.isWritable = folder.error.isEmpty() && QFileInfo(path).isWritable();

    QDirIterator files(path, QDir::AllDirs | QDir::Files | QDir::NoDotAndDotDot);
    while (folder.error.isEmpty() && files.hasNext()) {
        files.next();
        const QFileInfo file = files.fileInfo();
        // Folders pass whatever the suffixes are, so an empty list gives folders alone. Only the
        // part after the last dot counts.
        if (file.isDir() || suffixes.contains("*") || suffixes.contains(file.suffix(), Qt::CaseInsensitive))
            folder.entries.push_back({file.fileName(), file.lastModified(), file.isDir()});
    }
    std::ranges::sort(folder.entries, [](const auto &a, const auto &b) {
        // When just one of the two is a folder, it comes first.
        return a.isFolder != b.isFolder ? a.isFolder : compareNames(a.name, b.name) < 0;
    });
    return folder;
}

FilePlaces findFilePlaces()
{
    const QString home = QDir::homePath();
    const QStringList inHome = namesIn(home);
    FilePlaces places{{textOf("Files_Home"), home, "home"}};
    for (const auto &[name, location] :
         {std::pair{"Files_Documents", QStandardPaths::DocumentsLocation},
          {"Files_Downloads", QStandardPaths::DownloadLocation},
          {"Files_Pictures", QStandardPaths::PicturesLocation}}) {
        const QFileInfo folder(QStandardPaths::writableLocation(location));
        const bool isInHome = folder.path() == home;
        // Qt gives the home folder for a location that isn't set up, which would list it twice. A
        // folder directly in home must be among the names read above; one elsewhere is taken
        // unseen, because a look at it might hang.
        if (folder.filePath() != home && (!isInHome || inHome.contains(folder.fileName())))
            places.push_back({textOf(name), folder.filePath(), "folder"});
    }
    // If the table can't be opened, the loop is skipped and the other places still appear.
    FILE *mounts = setmntent("/proc/self/mounts", "re");
    mntent mount;
    char line[8192];
    while (mounts && getmntent_r(mounts, &mount, line, sizeof line)) {
        // The entry points into the line buffer, which the next round overwrites, so the path is
        // copied out here.
        const QString path = QFile::decodeName(mount.mnt_dir);
        const auto liesIn = [&path](const char *folder) { return path.startsWith(QLatin1String(folder)); };
        if (liesIn("/media/") || liesIn("/run/media/") || liesIn("/mnt/"))
            places.push_back({QFileInfo(path).fileName(), path, "usb"});
    }
    if (mounts)
        endmntent(mounts);
    const QString opened = qEnvironmentVariable("XDG_RUNTIME_DIR") + "/gvfs/"; // in the file manager
    // Each share or device that is open has a folder of its own here, and its name is enough to
    // list it.
    for (const QString &name : namesIn(opened))
        places.push_back({folderName(opened + name), opened + name, "devices"});
    return places;
}

} // namespace vardel
