/*
 * Hands the content to writeWholeFile and turns any reason it gives for failing into a log entry
 * and an Unavailable response with path and reason.
 */
#include "exchange/OutputFile.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "core/WholeFile.h"

#include <QDir>

namespace vardel {

Response<> writeFile(const QString &path, const QByteArray &content)
{
    const QString reason = writeWholeFile(path, content);
    if (reason.isEmpty())
        return {};
    logError("Service.FileIO", "File not written", {{"path", path}, {"reason", reason}});
    return {
        RequestResult::Unavailable, textOf("Export_NotWritten").arg(QDir::toNativeSeparators(path), reason)};
}

} // namespace vardel
