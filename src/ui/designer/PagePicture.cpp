/*
 * Shows an image with its mark-ups, scaled to fit the item and with rounded corners if a radius is
 * set. The setters and a change of geometry ask for a polish; updatePolish() leaves the scaling to
 * a worker and stores the result in _fitted, from which updatePaintNode() makes the node. Until a
 * new picture is ready the one before stays in place.
 */
#include "ui/designer/PagePicture.h"

#include "render/MarkUpPainter.h"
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

void PagePicture::setMarkUps(const SharedMarkUps &markUps)
{
    if (markUps == _markUps)
        return;
    _markUps = markUps;
    polish();
    emit imageChanged();
}

void PagePicture::geometryChange(const QRectF &newGeometry, const QRectF &oldGeometry)
{
    QQuickItem::geometryChange(newGeometry, oldGeometry);
    polish();
}

// Drawn straight into a much smaller place, thin lines would be missing.
static QImage fit(const QImage &image, const SharedMarkUps &markUps, QSize size, double scale, double radius)
{
    QImage scaled = image.scaled(size, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    if (markUps && !markUps->empty()) {
        QPainter painter(&scaled);
        painter.scale(scale, scale);
        // The painter is scaled already, so the size is given in unscaled units: at scale 2, 400
        // pixels become 200.
        paintMarkUps(painter, *markUps, QSizeF(scaled.size()) / scale);
    }
    if (radius == 0)
        return scaled;
    QImage fitted(scaled.size(), QImage::Format_ARGB32_Premultiplied);
    fitted.fill(Qt::transparent);
    QPainter painter(&fitted);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    // With the picture as brush the round corners are smoothed by antialiasing.
    painter.setBrush(scaled);
    painter.drawRoundedRect(fitted.rect(), radius, radius);
    return fitted;
}

void PagePicture::updatePolish()
{
    const double scale = window()->effectiveDevicePixelRatio();
    // The number marks this request; each later polish raises _requests above it.
    start("fit picture", [self = QPointer(this), scale, request = ++_requests]() -> QCoro::Task<> {
        const QSize pixels = (self->size() * scale).toSize();
        QImage fitted;
        // Without an image or a size the result stays null, and updatePaintNode() then shows
        // nothing.
        if (!self->_image.isNull() && !pixels.isEmpty())
            fitted
                = co_await onWorker(&fit, self->_image, self->_markUps, pixels, scale, self->_radius * scale);
        // While the worker ran, the item may have been destroyed or a newer request begun. If
        // request 2 starts before 1 is done, 1 is dropped here, so an old size can't replace the
        // new one.
        if (!self || self->_requests != request)
            co_return;
        self->_fitted = fitted;
        // With this ratio deviceIndependentSize() gives item units: 400 pixels at scale 2 take up
        // 200.
        self->_fitted.setDevicePixelRatio(scale);
        self->update();
    });
}

QSGNode *PagePicture::updatePaintNode(QSGNode *before, UpdatePaintNodeData *)
{
    // The node is made anew each time, and deleting the old one also takes it out of its parent.
    delete before;
    if (_fitted.isNull())
        return nullptr;
    const QSizeF size = _fitted.deviceIndependentSize();
    // Keeping the aspect ratio can leave room on two sides, which is split evenly: a 100 by 100
    // picture in a 200 by 100 item starts at 50, 0.
    const QPointF corner = QPointF(width() - size.width(), height() - size.height()) / 2;
    QSGImageNode *node = window()->createImageNode();
    node->setOwnsTexture(true);
    node->setTexture(window()->createTextureFromImage(_fitted, QQuickWindow::TextureHasAlphaChannel));
    node->setRect({corner.toPoint(), size}); // pixel on pixel, so that it stays sharp
    return node;
}

} // namespace vardel
