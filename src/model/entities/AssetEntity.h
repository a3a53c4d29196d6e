#pragma once

#include "model/entities/TypedEntity.h"

namespace vardel {

// A file that belongs to another row: so far the image of a photo and its thumbnail.
class AssetEntity : public TypedEntity
{
public:
    explicit AssetEntity(EntityType type = {});

    QString fileExtension; // without the dot
    QString checksum; // see checksumOf
    QByteArray content; // while it is read or stored; not part of the row

    QString fileName() const;

protected:
    void fields(FieldArchive &ar) override;
};

QString checksumOf(const QByteArray &content); // SHA-256 as Base64, 44 characters

} // namespace vardel
