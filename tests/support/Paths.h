#pragma once

#include <QString>

namespace vardel {

// A file of the project, by its path from the top folder: only one source file knows where that lies, so that
// the compiler cache serves all others in every copy of the project.
QString projectFile(const QString &path);

} // namespace vardel
