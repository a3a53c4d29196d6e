/*
 * Streams a device through SHA-256 between two rewinds; a failure of any step, even the last
 * rewind, gives a null text.
 */
#include "core/Checksum.h"

#include <QCryptographicHash>
#include <QIODevice>

namespace vardel {

QString checksum(QIODevice &content)
{
    QCryptographicHash hash(QCryptographicHash::Sha256);
    const bool isRead = content.isReadable() && content.seek(0) && hash.addData(&content) && content.seek(0);
    return isRead ? QString::fromLatin1(hash.result().toBase64()) : QString();
}

} // namespace vardel
