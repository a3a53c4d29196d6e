#include "exchange/PhotoFile.h"

#include "core/TextOf.h"

#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <QImageReader>
#include <QPainter>

namespace vardel {

static QByteArray jpegOf(const QImage &picture, int quality)
{
    QImage opaque(picture.size(), QImage::Format_RGB32);
    opaque.fill(Qt::white);
    QPainter(&opaque).drawImage(0, 0, picture);
    QBuffer jpeg;
    opaque.save(&jpeg, "jpg", quality);
    return jpeg.data();
}

static constexpr QSize kThumbnail(360, 360);

static QImage smallerThan(QSize size, const QImage &picture)
{
    return picture.width() > size.width() || picture.height() > size.height()
        ? picture.scaled(size, Qt::KeepAspectRatio, Qt::SmoothTransformation)
        : picture;
}

PhotoFile PhotoFile::of(const QImage &shot)
{
    PhotoFile photo;
    photo.original = jpegOf(shot, 95);
    photo.thumbnail = jpegOf(smallerThan(kThumbnail, shot), 85);
    return photo;
}

Response<PhotoFile> PhotoFile::read(const QString &path)
{
    constexpr qint64 kLargest = 100 << 20; // bytes
    const auto notRead = [&path](const QString &reason) {
        return Response<PhotoFile>(
            RequestResult::Invalid, textOf("Import_NotRead").arg(QFileInfo(path).fileName(), reason));
    };
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return notRead(file.errorString());
    if (file.size() > kLargest)
        return notRead(textOf("Import_TooLarge"));
    PhotoFile photo;
    photo.original = file.readAll();

    QBuffer content(&photo.original);
    QImageReader reader(&content);
    reader.setAutoTransform(true);
    const bool isJpeg = reader.format() == "jpeg";
    const QSize size = reader.size();
    if (isJpeg && (size.width() > kThumbnail.width() || size.height() > kThumbnail.height()))
        reader.setScaledSize(size.scaled(kThumbnail, Qt::KeepAspectRatio));
    QImage picture = reader.read();
    if (picture.isNull())
        return notRead(reader.errorString());
    if (isJpeg)
        photo.thumbnail = jpegOf(picture, 85);
    else
        photo = of(picture);
    if (photo.original.isEmpty() || photo.thumbnail.isEmpty()) // JPEG has no room for such a width or height
        return notRead(textOf("Import_TooLarge"));
    return photo;
}

} // namespace vardel
