#include "session/PhotoPicture.h"

#include "core/Logger.h"
#include "model/entities/AssetEntity.h"
#include "storage/Entities.h"

#include <QFile>
#include <QImageReader>

namespace vardel {

PhotoPicture readPhoto(const Store &store, QUuid photoId, const QList<EntityType> &images, QSize largest)
{
    const auto files = entities::list<AssetEntity>(store, {.parentId = photoId, .types = images});
    for (const EntityType kind : images) {
        for (const AssetEntity &file : files.value) {
            const QString path = store.files.path(file);
            if (file.typeId != kind || !QFile::exists(path))
                continue;
            QImageReader reader(path);
            if (isDrawing(reader))
                continue;
            reader.setAutoTransform(true);
            const bool isUpright = reader.transformation() & QImageIOHandler::TransformationRotate90;
            const QSize size = reader.size(), room = isUpright ? largest.transposed() : largest;
            if (size.width() > room.width() || size.height() > room.height())
                reader.setScaledSize(size.scaled(room, Qt::KeepAspectRatio));
            if (const QImage image = reader.read(); !image.isNull())
                return {
                    image.convertToFormat(QImage::Format_RGB32), isUpright ? size.transposed() : size,
                    kind == EntityType::AssetJpgOriginal};
            logError("Service.FileIO", QStringLiteral("%1: %2").arg(path, reader.errorString()));
        }
    }
    return {};
}

bool isDrawing(const QImageReader &file)
{
    return file.format().startsWith("svg"); // or "svgz"
}

} // namespace vardel
