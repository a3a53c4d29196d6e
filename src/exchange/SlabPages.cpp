/*
 * Draws the slabs of one layout into a PDF document, one landscape A4 page for each slab that is
 * not deleted. Each page fits the slab's physical rectangle to the canvas, draws the slab and its
 * work area as frames, then the pieces that lie on it, and ends with a footer.
 */
#include "exchange/SlabPages.h"

#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/PdfDocument.h"
#include "exchange/PrintLabel.h"
#include "render/LayoutDisplay.h"
#include "render/PaperPainter.h"
#include "render/PaperPiece.h"

namespace vardel {

namespace {

constexpr QSizeF kCanvas(842, 575);

void drawRectangle(QPainter &painter, const PaperPainter &paper, const Rect &box)
{
    painter.setPen(QPen(QColor("#5A5A5A"), 1));
    painter.setBrush(Qt::NoBrush);
    // Mapping can swap the corners of a box, which would give a negative width or height;
    // normalized() turns it back.
    painter.drawRect(QRectF(paper.map(box.topLeft()), paper.map(box.bottomRight())).normalized());
}

void drawSlab(QPainter &painter, const ExportJob &job, const SlabElement &slab)
{
    const AdornmentAids &shown = job.options.shown;
    PaperPainter paper(
        painter, *job.styles, job.options.units, {}, fitOnPaper(slab.physicalRectangle, {{0, 0}, kCanvas}),
        {{0, 0}, kCanvas});
    drawRectangle(painter, paper, slab.physicalRectangle);
    drawRectangle(painter, paper, slab.workAreaRectangle);
    // A shape whose page is not found in the job is still drawn, with an empty name.
    for (const auto &shape : slab.shapes)
        drawPiece(
            paper, *shape, PieceMeasures::None,
            shape->isBacksplashShape ? shown.edgeStyleSplashLabels : shown.edgeStyleLabels,
            job.findPage(shape->jobDrawingUuid) ? nameOfPiece(pageNameOf(job, *shape), *shape) : QString());
}

} // namespace

ExportedFile slabPagesPdf(const ExportJob &job, std::size_t index)
{
    const LayoutEntity &layout = job.layouts.at(index);
    std::vector<LayoutEntity::Slab> slabs;
    // Deleted slabs go before counting, so that of three slabs with one deleted the footers read 1
    // of 2 and 2 of 2.
    std::ranges::copy_if(
        layout.slabs, std::back_inserter(slabs), [](const auto &slab) { return !slab->isDeleted; });
    if (slabs.empty())
        throw std::runtime_error(textOf("ExportSlabLayoutManifestError_NoValidData").toStdString());
    PdfDocument pdf(QPageSize(QPageSize::A4), QPageLayout::Landscape, {5, 5, 5, 5}, layout.name);
    for (std::size_t i = 0; i < slabs.size(); ++i) {
        drawSlab(pdf.newPage(), job, *slabs[i]);
        const SlabProduct *product = layout.findSlabProductByUuid(slabs[i]->productUuid);
        pdf.drawFooter(
            job.title(), product ? product->description : QString(),
            QString("%1 of %2").arg(i + 1).arg(slabs.size()));
    }
    return pdf.finish();
}

} // namespace vardel
