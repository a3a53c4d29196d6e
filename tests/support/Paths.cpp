/*
 * Puts SOURCE_DIR and a slash before the path, without looking for the file.
 */
#include "support/Paths.h"

namespace vardel {

QString projectFile(const QString &path)
{
    return QStringLiteral(SOURCE_DIR "/") + path;
}

} // namespace vardel
