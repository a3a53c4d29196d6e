#include "ui/designer/PagePicture.h"

#include <QPainter>

namespace vardel {

void PagePicture::setImage(const QImage &image)
{
    if (image == _image)
        return;
    _image = image;
    update();
    emit imageChanged();
}

void PagePicture::paint(QPainter *painter)
{
    if (_image.isNull())
        return;
    const QSizeF size = QSizeF(_image.size()).scaled(this->size(), Qt::KeepAspectRatio);
    // Drawn straight into a much smaller place, thin lines would be missing.
    const QSize pixels = (size * painter->device()->devicePixelRatio()).toSize().expandedTo({1, 1});
    const QImage fitted = _image.scaled(pixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    painter->drawImage(QRectF(QPointF(width() - size.width(), height() - size.height()) / 2, size), fitted);
}

} // namespace vardel
