#pragma once

#include <QString>

namespace vardel {

// Makes a new database file with what the cloud lacks of a damaged one, row by row, as far as it can be read.
// False when the new one could not be written. Blocks.
bool salvageUnsent(const QString &damaged, const QString &fresh);

} // namespace vardel
