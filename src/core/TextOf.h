#pragma once

#include <QString>

namespace vardel {

// The text shown for a key, from assets/strings/; a key without text is shown itself.
QString textOf(const QString &key);

} // namespace vardel
