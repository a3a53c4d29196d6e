#pragma once

#include <QDateTime>
#include <QStringList>
#include <vector>

namespace vardel {

// What lies in a folder: other folders first, names in the order of their numbers.
struct FolderContents {
    struct Entry {
        QString name;
        QDateTime changed;
        bool isFolder;
    };
    QString path, error; // why it could not be read
    std::vector<Entry> entries;
    bool isWritable = false;
};

// Where the user keeps his files, the sticks that are plugged in, and what he opened in the file manager.
struct FilePlace {
    QString name, path, icon;

    bool operator==(const FilePlace &) const = default;
};
using FilePlaces = std::vector<FilePlace>;

// As the user knows it: a share or a phone by its own name. Looks at no disk.
QString folderName(const QString &path);

// These wait for disks, maybe for good: they are neither for the UI thread nor for workers.
// With the files that have one of these suffixes, "*" for any; an empty path: the folder of the user's
// documents, or his home if he has none.
FolderContents readFolder(QString path, QStringList suffixes);
FilePlaces findFilePlaces();

} // namespace vardel
