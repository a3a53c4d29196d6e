/*
 * Builds a key such as HardwareErrorCodes_12; getting the key itself back means no text exists.
 */
#include "hardware/CodeText.h"

#include "core/TextOf.h"

namespace vardel {

QString codeText(const char *kind, const QString &code)
{
    const QString key = QStringLiteral("Hardware%1Codes_%2").arg(kind, code);
    const QString text = textOf(key);
    return text == key ? code : text;
}

} // namespace vardel
