#pragma once

#include <QString>

namespace vardel {

// SVG text that comes with a job may name files of this machine, which would then be drawn. PNG and JPEG
// pictures that are embedded in the text itself stay, all other links go. Empty when it cannot be read. The
// answer is UTF-8, whatever the text says of itself.
QByteArray withoutOutsideLinks(const QString &svg);

} // namespace vardel
