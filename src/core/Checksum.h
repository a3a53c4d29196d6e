#pragma once

#include <QString>

class QIODevice;

namespace vardel {

// SHA-256 of everything in the device as Base64; leaves it at its start. Empty when it cannot be read.
QString checksum(QIODevice &content);

} // namespace vardel
