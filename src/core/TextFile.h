#pragma once

#include <QString>
#include <optional>

namespace vardel {

// The whole text of a file; none when it cannot be read, which is logged.
std::optional<QString> readTextFile(const QString &path);

// A data file by a path with either separator, such as those in packaged lists. Nothing for an empty path;
// throws when the file cannot be read.
std::optional<QString> readFileData(const QString &path, bool adjustPath);
QString adjustPathForOperatingSystem(const QString &path);

} // namespace vardel
