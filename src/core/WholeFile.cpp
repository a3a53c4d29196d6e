#include "core/WholeFile.h"

#include <QFile>
#include <QFileInfo>
#include <QSaveFile>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace vardel {

static QString reasonOf(const QFileDevice &file)
{
    return file.error() == QFileDevice::NoError ? qt_error_string() : file.errorString();
}

// Nobody waits for a reader of a pipe that has none.
static QString writeInto(const QString &path, const QByteArray &content)
{
    const int handle = ::open(QFile::encodeName(path).constData(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);
    if (handle < 0)
        return qt_error_string();
    ::fcntl(handle, F_SETFL, 0);
    QFile file;
    const bool isWritten = file.open(handle, QFile::WriteOnly, QFile::AutoCloseHandle)
        && file.write(content) == content.size() && file.flush();
    return isWritten ? QString() : reasonOf(file);
}

// Only a broken disk counts: network shares, and folders that one may not read, refuse.
static bool flush(const QString &path)
{
    const int handle = ::open(QFile::encodeName(path).constData(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    const bool isBroken = handle >= 0 && ::fsync(handle) != 0 && errno == EIO;
    ::close(handle);
    return !isBroken;
}

QString writeWholeFile(const QString &path, const QByteArray &content)
{
    struct stat known;
    if (::stat(QFile::encodeName(path).constData(), &known) == 0 && !S_ISREG(known.st_mode))
        return writeInto(path, content);
    QSaveFile file(path);
    // commit() alone does not notice a full disk.
    const bool isWritten = file.open(QFile::WriteOnly) && file.write(content) == content.size()
        && file.flush() && ::fsync(file.handle()) == 0 && file.commit();
    if (!isWritten)
        return reasonOf(file);
    // FAT keeps one part of the new name with the file, another with the folder.
    return flush(path) && flush(QFileInfo(path).canonicalPath()) ? QString() : qt_error_string(EIO);
}

} // namespace vardel
