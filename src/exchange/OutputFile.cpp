#include "exchange/OutputFile.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "core/WholeFile.h"

#include <QDir>
#include <fcntl.h>
#include <unistd.h>

namespace vardel {

// Only a broken disk counts: network shares, and folders that one may not read, refuse.
static bool flush(const QString &path)
{
    const int handle = ::open(QFile::encodeName(path).constData(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    const bool isBroken = handle >= 0 && ::fsync(handle) != 0 && errno == EIO;
    ::close(handle);
    return !isBroken;
}

Response<> writeFile(const QString &path, const QByteArray &content)
{
    QString reason = writeWholeFile(path, content);
    // Its new name takes up to a minute to reach a stick, which may be pulled before. FAT keeps one part of
    // it with the file, another with the folder.
    if (reason.isEmpty() && !(flush(path) && flush(QFileInfo(path).canonicalPath())))
        reason = qt_error_string(EIO);
    if (reason.isEmpty())
        return {};
    logError("Service.FileIO", "File not written", {{"path", path}, {"reason", reason}});
    return {
        RequestResult::Unavailable, textOf("Export_NotWritten").arg(QDir::toNativeSeparators(path), reason)};
}

} // namespace vardel
