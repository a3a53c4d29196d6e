#pragma once

#include <QString>

namespace vardel {

// Brings what the cloud lacks from a damaged database that was set aside into a new one, row by row, as far
// as it can be read. The number of rows. Blocks.
int salvageUnsent(const QString &damaged, const QString &fresh);

} // namespace vardel
