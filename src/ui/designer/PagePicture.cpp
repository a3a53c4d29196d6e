#include "ui/designer/PagePicture.h"

#include "session/Worker.h"

#include <QPainter>
#include <QPointer>
#include <QQuickWindow>
#include <QSGImageNode>

namespace vardel {

PagePicture::PagePicture(QQuickItem *parent)
    : QQuickItem(parent)
{
    setFlag(ItemHasContents);
}

void PagePicture::setImage(const QImage &image)
{
    if (image == _image)
        return;
    _image = image;
    polish();
    emit imageChanged();
}

void PagePicture::geometryChange(const QRectF &newGeometry, const QRectF &oldGeometry)
{
    QQuickItem::geometryChange(newGeometry, oldGeometry);
    polish();
}

// Drawn straight into a much smaller place, thin lines would be missing.
static QImage fit(const QImage &image, QSize size, bool crops, double radius)
{
    const QImage scaled = image.scaled(
        size, crops ? Qt::KeepAspectRatioByExpanding : Qt::KeepAspectRatio, Qt::SmoothTransformation);
    if (!crops && radius == 0)
        return scaled;
    QImage fitted(crops ? size : scaled.size(), QImage::Format_ARGB32_Premultiplied);
    fitted.fill(Qt::transparent);
    QPainter painter(&fitted);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(scaled);
    painter.setBrushOrigin((fitted.width() - scaled.width()) / 2, (fitted.height() - scaled.height()) / 2);
    painter.drawRoundedRect(fitted.rect(), radius, radius);
    return fitted;
}

void PagePicture::updatePolish()
{
    const double scale = window()->effectiveDevicePixelRatio();
    start("fit picture", [self = QPointer(this), scale, request = ++_requests]() -> QCoro::Task<> {
        const QSize pixels = (self->size() * scale).toSize();
        QImage fitted;
        if (!self->_image.isNull() && !pixels.isEmpty())
            fitted = co_await onWorker(&fit, self->_image, pixels, self->_crops, self->_radius * scale);
        if (!self || self->_requests != request)
            co_return;
        self->_fitted = fitted;
        self->_fitted.setDevicePixelRatio(scale);
        self->update();
    });
}

QSGNode *PagePicture::updatePaintNode(QSGNode *before, UpdatePaintNodeData *)
{
    delete before;
    if (_fitted.isNull())
        return nullptr;
    const QSizeF size = _fitted.deviceIndependentSize();
    const QPointF corner = QPointF(width() - size.width(), height() - size.height()) / 2;
    QSGImageNode *node = window()->createImageNode();
    node->setOwnsTexture(true);
    node->setTexture(window()->createTextureFromImage(_fitted, QQuickWindow::TextureHasAlphaChannel));
    node->setRect({corner.toPoint(), size}); // pixel on pixel, so that it stays sharp
    return node;
}

} // namespace vardel
