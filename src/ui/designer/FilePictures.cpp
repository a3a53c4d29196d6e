#include "ui/designer/FilePictures.h"

#include "session/PhotoPicture.h"

namespace vardel {

// In addresses, some letters of a path would mean something else.
constexpr auto kEncoding = QByteArray::Base64UrlEncoding;

FilePictures::FilePictures()
    : QQuickImageProvider(Image)
{
}

QUrl FilePictures::urlOf(const QString &path)
{
    return QUrl("image://files/" + path.toUtf8().toBase64(kEncoding));
}

QImage FilePictures::requestImage(const QString &id, QSize *fileSize, const QSize &largest)
{
    const PhotoPicture picture = readPictureFile(QByteArray::fromBase64(id.toLatin1(), kEncoding), largest);
    *fileSize = picture.fileSize;
    return picture.image;
}

} // namespace vardel
