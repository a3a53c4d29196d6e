#pragma once

#include <QString>
#include <optional>

namespace vardel {

// The whole text of a file; none when it cannot be read, which is logged.
std::optional<QString> readTextFile(const QString &path);

} // namespace vardel
