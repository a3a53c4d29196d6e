#include "render/Thumbnail.h"

#include "core/Rect.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/DrawingLook.h"
#include "render/DrawingPainter.h"

#include <QPainter>

namespace vardel {

QImage paintThumbnail(
    std::shared_ptr<const DisplayList> page, const Rect &box,
    std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark)
{
    constexpr double kWidth = 352, kHeight = 240, kMargin = 8;
    const double scale
        = std::min((kWidth - 2 * kMargin) / box.width(), (kHeight - 2 * kMargin) / box.height());
    const QSizeF size(box.width() * scale + 2 * kMargin, box.height() * scale + 2 * kMargin);
    QImage image(size.toSize(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    const double left = std::min(box.left, box.right), top = std::max(box.top, box.bottom);
    paint(
        painter, *page, DrawingLook(*styles, isDark),
        {scale, 0, 0, -scale, kMargin - left * scale, kMargin + top * scale});
    return image;
}

} // namespace vardel
