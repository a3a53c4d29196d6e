/*
 * Finds a photo's image file on this device and decodes it within a size limit. readPhoto() picks
 * the file from the stored asset records and leaves the decoding to readPictureFile(), which also
 * serves files without a record.
 */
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
    // The order of images decides, not that of the records. A file that is absent or gives no
    // picture is passed over for the next.
    for (const EntityType kind : images) {
        for (const AssetEntity &file : files.value) {
            const QString path = store.files.path(file);
            if (file.typeId != kind || !QFile::exists(path))
                continue;
            const PhotoPicture picture = readPictureFile(path, largest);
            if (!picture.image.isNull())
                return {
                    picture.image.convertToFormat(QImage::Format_RGB32), picture.fileSize,
                    kind == EntityType::AssetJpgOriginal};
        }
    }
    return {};
}

PhotoPicture readPictureFile(const QString &path, QSize largest)
{
    QImageReader reader(path);
    if (isDrawing(reader))
        return {};
    reader.setAutoTransform(true);
    // The scaled size applies before the turn, so the limit is turned instead. A 4000 by 3000 file
    // to be turned, with a limit of 352 by 240, is scaled into 240 by 352, giving 240 by 180, and
    // ends as 180 by 240. Smaller pictures are not enlarged.
    const bool isUpright = reader.transformation() & QImageIOHandler::TransformationRotate90;
    const QSize size = reader.size(), room = isUpright ? largest.transposed() : largest;
    if (size.width() > room.width() || size.height() > room.height())
        reader.setScaledSize(size.scaled(room, Qt::KeepAspectRatio));
    const QImage image = reader.read();
    if (image.isNull())
        logError("Service.FileIO", QStringLiteral("%1: %2").arg(path, reader.errorString()));
    return {image, isUpright ? size.transposed() : size};
}

bool isDrawing(const QImageReader &file)
{
    return file.format().startsWith("svg"); // or "svgz"
}

} // namespace vardel
