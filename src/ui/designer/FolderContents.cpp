#include "ui/designer/FolderContents.h"

#include "core/NameOrder.h"
#include "core/TextOf.h"

#include <QDirIterator>
#include <QStandardPaths>

#include <mntent.h>

namespace vardel {

FolderContents readFolder(QString path, QStringList suffixes)
{
    FolderContents folder;
    if (path.isEmpty()) {
        path = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
        if (!QDir(path).exists())
            path = QDir::homePath();
    }
    folder.path = path;
    if (const QFileInfo info(path); !info.isDir())
        folder.error = textOf("Files_FolderGone");
    else if (!info.isReadable() || !info.isExecutable())
        folder.error = textOf("Files_FolderClosed");
    folder.isWritable = folder.error.isEmpty() && QFileInfo(path).isWritable();

    QDirIterator files(path, QDir::AllDirs | QDir::Files | QDir::NoDotAndDotDot);
    while (folder.error.isEmpty() && files.hasNext()) {
        files.next();
        const QFileInfo file = files.fileInfo();
        if (file.isDir() || suffixes.contains("*") || suffixes.contains(file.suffix(), Qt::CaseInsensitive))
            folder.entries.push_back({file.fileName(), file.lastModified(), file.isDir()});
    }
    std::ranges::sort(folder.entries, [](const auto &a, const auto &b) {
        return a.isFolder != b.isFolder ? a.isFolder : compareNames(a.name, b.name) < 0;
    });
    return folder;
}

FilePlaces findFilePlaces()
{
    // By their names alone: a network share out of reach never answers who looks at it. Without QDir::System,
    // Qt would follow links.
    const QString home = QDir::homePath();
    const QStringList inHome
        = QDir(home).entryList(QDir::AllEntries | QDir::Hidden | QDir::System, QDir::Unsorted);
    FilePlaces places{{textOf("Files_Home"), home, "home"}};
    for (const auto &[name, location] :
         {std::pair{"Files_Documents", QStandardPaths::DocumentsLocation},
          {"Files_Downloads", QStandardPaths::DownloadLocation},
          {"Files_Pictures", QStandardPaths::PicturesLocation}}) {
        const QFileInfo folder(QStandardPaths::writableLocation(location));
        const bool isInHome = folder.path() == home;
        if (folder.filePath() != home && (!isInHome || inHome.contains(folder.fileName())))
            places.push_back({textOf(name), folder.filePath(), "folder"});
    }
    FILE *mounts = setmntent("/proc/self/mounts", "re");
    mntent mount;
    char line[8192];
    while (mounts && getmntent_r(mounts, &mount, line, sizeof line)) {
        const QString path = QFile::decodeName(mount.mnt_dir);
        const auto liesIn = [&path](const char *folder) { return path.startsWith(QLatin1String(folder)); };
        if (liesIn("/media/") || liesIn("/run/media/") || liesIn("/mnt/"))
            places.push_back({QFileInfo(path).fileName(), path, "usb"});
    }
    if (mounts)
        endmntent(mounts);
    return places;
}

} // namespace vardel
