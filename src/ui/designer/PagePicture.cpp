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
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    painter->drawImage(QRectF(QPointF(width() - size.width(), height() - size.height()) / 2, size), _image);
}

} // namespace vardel
