#include "ui/designer/FolderContents.h"

#include "core/NameOrder.h"
#include "core/TextOf.h"

#include <QDirIterator>

#include <mntent.h>

namespace vardel {

QString userFolder(QStandardPaths::StandardLocation kind)
{
    const QString folder = QStandardPaths::writableLocation(kind);
    return QDir(folder).exists() ? folder : QDir::homePath();
}

FolderContents readFolder(QString path, QStringList suffixes)
{
    FolderContents folder;
    if (path.isEmpty())
        path = userFolder(QStandardPaths::DocumentsLocation);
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
    FilePlaces places{{textOf("Files_Home"), QDir::homePath(), "home"}};
    for (const auto &[name, location] :
         {std::pair{"Files_Documents", QStandardPaths::DocumentsLocation},
          {"Files_Downloads", QStandardPaths::DownloadLocation},
          {"Files_Pictures", QStandardPaths::PicturesLocation}}) {
        const QString path = QStandardPaths::writableLocation(location);
        if (path != QDir::homePath() && QDir(path).exists())
            places.push_back({textOf(name), path, "folder"});
    }
    // By their names alone: a network share out of reach never answers who looks at it.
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
