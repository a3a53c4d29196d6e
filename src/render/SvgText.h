#pragma once

#include <QByteArray>
#include <QSize>

namespace vardel {

// SVG text that comes with a job may name files of this machine, which would then be drawn. What is embedded
// in the text itself stays, all other links go. Empty when it cannot be read.
QByteArray withoutOutsideLinks(const QByteArray &svg);

} // namespace vardel
