/*
 * Describes a stored file by its extension and checksum, and names it after its id.
 */
#include "model/entities/AssetEntity.h"

#include "model/FieldArchive.h"

#include <QCryptographicHash>

namespace vardel {

AssetEntity::AssetEntity(EntityType type)
    : TypedEntity(type)
{
}

QString AssetEntity::fileName() const
{
    return id.toString(QUuid::WithoutBraces) + QLatin1Char('.') + fileExtension;
}

void AssetEntity::fields(FieldArchive &ar)
{
    ar("fileExtension", fileExtension);
    ar("checksum", checksum);
}

// The digest has 32 bytes, so the Base64 text has 44 characters, even for empty content.
QString checksumOf(const QByteArray &content)
{
    return QString::fromLatin1(QCryptographicHash::hash(content, QCryptographicHash::Sha256).toBase64());
}

} // namespace vardel
