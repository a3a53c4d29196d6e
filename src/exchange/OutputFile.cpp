#include "exchange/OutputFile.h"

#include "core/Logger.h"
#include "core/TextOf.h"

#include <QDir>
#include <QSaveFile>
#include <unistd.h>

namespace vardel {

Response<> writeFile(const QString &path, const QByteArray &content)
{
    QSaveFile file(path);
    if (file.open(QFile::WriteOnly) && file.write(content) == content.size() && file.flush()
        && ::fsync(file.handle()) == 0 && file.commit())
        return {};
    const QString reason = file.error() == QFileDevice::NoError ? qt_error_string() : file.errorString();
    logError("Service.FileIO", "File not written", {{"path", path}, {"reason", reason}});
    return {
        RequestResult::Unavailable, textOf("Export_NotWritten").arg(QDir::toNativeSeparators(path), reason)};
}

} // namespace vardel
