#pragma once

#include "storage/Response.h"

namespace vardel {

// An old file stays until the new one is whole and on the disk. Blocks: for workers.
Response<> writeFile(const QString &path, const QByteArray &content);

} // namespace vardel
