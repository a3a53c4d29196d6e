#include "core/TextFile.h"

#include "core/Logger.h"

#include <QFile>

namespace vardel {

std::optional<QString> readTextFile(const QString &path)
{
    QFile file(path);
    if (file.open(QFile::ReadOnly))
        return QString::fromUtf8(file.readAll());
    logError(
        "Service.FileIO", QStringLiteral("Failed to load file content %1: %2").arg(path, file.errorString()));
    return {};
}

} // namespace vardel
