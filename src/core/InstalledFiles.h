#pragma once

#include <QString>

namespace vardel {

// A folder of data files that come with the program: "devices", "dropins", "templates".
QString installedFolder(const char *name);

} // namespace vardel
