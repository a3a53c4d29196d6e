#pragma once

#include <QByteArray>
#include <QString>

namespace vardel {

// Writes a file and answers why that failed; empty when the disk has it, with its name: else the old one may
// be back after a power cut, and a stick that is pulled may lack the new one. An old file stays until the new
// one is whole. A device or a pipe is written into. Blocks: for workers.
QString writeWholeFile(const QString &path, const QByteArray &content);

} // namespace vardel
