#include "core/InstalledFiles.h"

#include <QCoreApplication>
#include <QDir>

namespace vardel {

QString installedFolder(const char *name)
{
    // Beside the program or a test in the build folder, or installed with it.
    const QDir program = QCoreApplication::applicationDirPath();
    for (const char *place : {"", "../", "../share/vardel/"})
        if (const QString folder = QLatin1String(place) + QLatin1String(name); program.exists(folder))
            return program.filePath(folder);
    return program.filePath(QLatin1String(name));
}

} // namespace vardel
