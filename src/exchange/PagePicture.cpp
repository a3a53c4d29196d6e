/*
 * Draws one page of a job as a JPEG in memory. The size of the paper follows from the page's
 * bounding box, and the bitmap from the paper; the painter is scaled so that all drawing counts in
 * points. Failures are thrown as runtime errors.
 */
#include "exchange/PagePicture.h"

#include "exchange/ExportJob.h"
#include "render/PaperPainter.h"

#include <QBuffer>
#include <QImageWriter>
#include <cstdlib>
#include <sys/mman.h>

namespace vardel {

namespace {

constexpr double kDotsPerInch = 300, kPoint = kDotsPerInch / 72; // in dots

// In points: at least this large, more for pages that need it at a centimetre for 1/96 inch
QSizeF paperFor(const Rect &box)
{
    // Sizes below are in 1/96 inch until kUnit turns them into points: the smallest paper, 1366 x
    // 768, is 1024.5 x 576 points.
    constexpr double kUnit = 72 / 96.0, kShare = 1 / 1.4;
    constexpr QSizeF kSmallest(1366, 768), kLargest(5178.56, 5242.56);
    const auto bounded = [&](QSizeF size) {
        const bool isTooLarge = size.width() > kLargest.width() || size.height() > kLargest.height();
        // Scaling down keeps the proportions, but the smallest size is then applied to each side
        // alone: 20000 x 1000 becomes 5178.56 x 259 and ends as 5178.56 x 768.
        return (isTooLarge ? size.scaled(kLargest, Qt::KeepAspectRatio) : size).expandedTo(kSmallest);
    };
    const QSizeF page(box.width(), box.height());
    // A box without width or height would be divided by below.
    if (page.isEmpty())
        return kSmallest * kUnit;
    const double longest = std::max(page.width(), page.height());
    const QSizeF canvas = bounded(page + QSizeF(longest, longest) * 0.2);
    const double zoom = std::clamp(
        std::min(canvas.width() / page.width(), canvas.height() / page.height()) * kShare, 1.0, 10.0);
    // The larger of both sizes wins on each side. A page of 1000 x 500 has a canvas of 1366 x 768
    // and a zoom of 1, as 0.98 is raised to that; 1400 x 900 is larger, which makes 1050 x 675
    // points.
    return canvas.expandedTo(bounded((page + QSizeF(longest, longest) * 0.4) * zoom)) * kUnit;
}

// A white picture. Its memory comes in large pages where the system has them: it is filled ten times as fast.
QImage newPicture(QSize size)
{
    constexpr std::size_t kLargePage = 2 << 20;
    const auto line = std::size_t(size.width()) * sizeof(QRgb);
    // Rounded up to whole large pages, as aligned_alloc wants a multiple of the alignment.
    const std::size_t bytes = (line * std::size_t(size.height()) + kLargePage - 1) / kLargePage * kLargePage;
    void *memory = std::aligned_alloc(kLargePage, bytes);
    if (!memory)
        throw std::runtime_error("There is not enough memory for the picture");
    (void)::madvise(memory, bytes, MADV_HUGEPAGE);
    // The image uses this memory without a copy and frees it when its last copy goes.
    QImage image(
        static_cast<uchar *>(memory), size.width(), size.height(), qsizetype(line), QImage::Format_RGB32,
        &std::free, memory);
    image.fill(Qt::white);
    return image;
}

} // namespace

ExportedFile pageJpg(const ExportJob &job, std::size_t index)
{
    constexpr double kStrip = 48; // free at the right
    const DrawingEntity &page = job.pages.at(index);
    const QSizeF paper = paperFor(page.boundingBox());
    // The strip widens the bitmap by 200 dots but is not part of the paper given to the painter
    // below.
    QImage image = newPicture(((paper + QSizeF(kStrip, 0)) * kPoint).toSize());
    image.setDotsPerMeterX(int(std::lround(kDotsPerInch / 0.0254)));
    image.setDotsPerMeterY(image.dotsPerMeterX());
    QPainter painter(&image);
    painter.scale(kPoint, kPoint);
    PaperPainter(
        painter, *job.styles, job.options.units, {},
        fitOnPaper(page.boundingBox(), QRectF({0, 0}, paper), 1 / 1.4, 0.01, 7.5), {{0, 0}, paper})
        .drawPage(page, job.adornmentsOf(page), job.options.shown);
    // The drawing has to be finished before the image is written.
    painter.end();

    QBuffer content;
    content.open(QIODevice::WriteOnly);
    QImageWriter writer(&content, "jpg");
    if (!writer.write(image))
        throw std::runtime_error("The picture could not be written: " + writer.errorString().toStdString());
    return content.data();
}

} // namespace vardel
