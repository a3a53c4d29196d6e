#pragma once

#include "model/entities/EntityType.h"

#include <QImage>
#include <QList>
#include <QUuid>

class QImageReader;

namespace vardel {

struct Store;

struct PhotoPicture {
    QImage image; // null: none of the files is on this device
    QSize fileSize; // of the image in the file
    bool isOriginal = false; // not its thumbnail
};

// Reads the first of these images of a photo that is on this device, no larger than this. Callable from any
// thread.
PhotoPicture readPhoto(const Store &store, QUuid photoId, const QList<EntityType> &images, QSize largest);

// Reads any file so. Null: it holds no picture, or a drawing.
PhotoPicture readPictureFile(const QString &path, QSize largest);

// An SVG, whatever its file is called: it would show pictures of this computer that it names.
bool isDrawing(const QImageReader &file);

} // namespace vardel
