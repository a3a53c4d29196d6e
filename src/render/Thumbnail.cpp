/*
 * Paints small pictures into transparent images. A page or slab is drawn from a display list,
 * scaled to its box inside a margin; the picture for pieces without a slab is made of three
 * centred texts.
 */
#include "render/Thumbnail.h"

#include "core/TextOf.h"
#include "model/elements/SlabElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/DrawingLook.h"
#include "render/DrawingPainter.h"
#include "render/LayoutDisplay.h"
#include "render/PaperText.h"

#include <QPainter>

namespace vardel {

QImage paintThumbnail(
    std::shared_ptr<const DisplayList> page, const Rect &box,
    std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark)
{
    constexpr double kWidth = 352, kHeight = 240, kMargin = 8;
    // The smaller ratio lets both directions fit. A box of 100 by 50 gets min(3.36, 4.48), so the
    // image is 352 by 184 pixels.
    const double scale
        = std::min((kWidth - 2 * kMargin) / box.width(), (kHeight - 2 * kMargin) / box.height());
    const QSizeF size(box.width() * scale + 2 * kMargin, box.height() * scale + 2 * kMargin);
    QImage image(size.toSize(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    const double left = std::min(box.left, box.right), top = std::max(box.top, box.bottom);
    // The page's y points up and the image's down, hence the minus: the top of the box lands on
    // the margin.
    paint(
        painter, *page, DrawingLook(*styles, isDark),
        {scale, 0, 0, -scale, kMargin - left * scale, kMargin + top * scale});
    return image;
}

QImage paintSlabThumbnail(
    std::shared_ptr<const SlabElement> slab, std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark)
{
    // The list is filled first, since that also gives the box to which the picture is scaled.
    const auto list = std::make_shared<DisplayList>();
    const Rect box = addSlab(*list, *slab);
    return paintThumbnail(list, box, std::move(styles), isDark);
}

QImage paintUnassignedShapesThumbnail(int count, bool isDark)
{
    // Places and sizes below are in 128ths of the side: 48 units make 90 pixels.
    constexpr double kSide = 240, kUnit = kSide / 128;
    QImage image(QSizeF(kSide, kSide).toSize(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    const QColor ink = isDark ? Qt::white : Qt::black;
    const PaperText number{48 * kUnit, QFont::DemiBold, ink}, words{16 * kUnit, QFont::Normal, ink};
    number.draw(painter, {kSide / 2, 36 * kUnit}, QString::number(count), Qt::AlignCenter);
    words.draw(painter, {kSide / 2, 78 * kUnit}, textOf("SlabSelection_Unassigned"), Qt::AlignCenter);
    // Zero takes the plural as well.
    const char *pieces = count == 1 ? "SlabSelection_Shape" : "SlabSelection_Shapes";
    words.draw(painter, {kSide / 2, 97 * kUnit}, textOf(pieces), Qt::AlignCenter);
    return image;
}

} // namespace vardel
