/*
 * Reads whole files as UTF-8 text, with two ways to fail: one reader logs and returns nothing, the
 * other throws and returns nothing only for a blank path.
 */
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

std::optional<QString> readFileData(const QString &path, bool adjustPath)
{
    if (path.trimmed().isEmpty())
        return {};
    QFile file(adjustPath ? adjustPathForOperatingSystem(path) : path);
    if (!file.open(QFile::ReadOnly))
        throw std::runtime_error(file.fileName().toStdString() + ": " + file.errorString().toStdString());
    return QString::fromUtf8(file.readAll());
}

QString adjustPathForOperatingSystem(const QString &path)
{
    // Replaces each backslash in a copy. On Unix a backslash may belong to a file name, which this
    // would change.
    return QString(path).replace('\\', '/');
}

} // namespace vardel
