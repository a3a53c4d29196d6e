#pragma once

#include <QString>

namespace vardel {

// What a code of a head means, by its number or name; one without a text stays as it is.
QString codeText(const char *kind, const QString &code);

} // namespace vardel
