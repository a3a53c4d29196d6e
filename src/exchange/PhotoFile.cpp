/*
 * Makes the two JPEG images that a photo consists of, from a file or from a picture in memory. A
 * JPEG file keeps its bytes as they are and is decoded only for the thumbnail; another format is
 * decoded in full and both images are encoded anew.
 */
#include "exchange/PhotoFile.h"

#include "core/TextOf.h"
#include "session/PhotoPicture.h"

#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <QImageReader>
#include <QPainter>

namespace vardel {

static QByteArray jpegOf(const QImage &picture, int quality)
{
    // JPEG knows no transparency, so the picture is laid on white first.
    QImage opaque(picture.size(), QImage::Format_RGB32);
    opaque.fill(Qt::white);
    QPainter(&opaque).drawImage(0, 0, picture);
    QBuffer jpeg;
    // When the picture cannot be encoded the result is empty, which read checks for.
    opaque.save(&jpeg, "jpg", quality);
    return jpeg.data();
}

static constexpr QSize kThumbnail(360, 360);

static QImage smallerThan(QSize size, const QImage &picture)
{
    // Never enlarges: 720 x 540 becomes 360 x 270, while 200 x 100 stays.
    return picture.width() > size.width() || picture.height() > size.height()
        ? picture.scaled(size, Qt::KeepAspectRatio, Qt::SmoothTransformation)
        : picture;
}

// Whether the mark at the end of the picture is missing. Small pictures within the file have marks of their
// own, and other data may follow.
static bool isCutOff(const QByteArray &jpeg)
{
    // Behind the end this gives 0, so a length that is cut off needs no check of its own.
    const auto byte = [&jpeg](qsizetype at) { return at < jpeg.size() ? uchar(jpeg[at]) : 0; };
    for (qsizetype at = 2; (at = jpeg.indexOf('\xff', at)) >= 0;) {
        const int mark = byte(++at);
        if (mark == 0xd9)
            return false;
        const bool isAlone = mark <= 0x01 || mark == 0xff || (mark >= 0xd0 && mark <= 0xd8);
        // Skips the whole block, and with it the marks of pictures inside. The length counts its
        // own two bytes but not the mark: for 16, the search goes on 17 bytes after the mark.
        if (!isAlone) // what it marks begins with its length
            at += 1 + byte(at + 1) * 256 + byte(at + 2);
    }
    return true;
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
    // Checked before the file is read into memory.
    if (file.size() > kLargest)
        return notRead(textOf("Import_TooLarge"));
    PhotoFile photo;
    photo.original = file.readAll();

    QBuffer content(&photo.original);
    QImageReader reader(&content);
    if (isDrawing(reader))
        return notRead(textOf("Import_NoPhoto"));
    reader.setAutoTransform(true);
    const bool isJpeg = reader.format() == "jpeg";
    const QSize size = reader.size();
    // Decoding straight to the small size spares the full picture: 4000 x 3000 is read as 360 x
    // 270. The size is that before turning, which does not matter as the limit is a square.
    if (isJpeg && (size.width() > kThumbnail.width() || size.height() > kThumbnail.height()))
        reader.setScaledSize(size.scaled(kThumbnail, Qt::KeepAspectRatio));
    QImage picture = reader.read();
    if (picture.isNull())
        return notRead(reader.errorString());
    if (isJpeg) {
        photo.thumbnail = jpegOf(picture, 85);
        // The member of the same name hides the function here, hence the namespace.
        photo.isCutOff = vardel::isCutOff(photo.original);
    } else {
        photo = of(picture);
    }
    if (photo.original.isEmpty() || photo.thumbnail.isEmpty()) // JPEG has no room for such a width or height
        return notRead(textOf("Import_TooLarge"));
    return photo;
}

} // namespace vardel
