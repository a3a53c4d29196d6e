#include "exchange/JobPdf.h"

#include "adornments/Adornments.h"
#include "core/JsonText.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/JobDetailTexts.h"
#include "exchange/PdfDocument.h"
#include "model/edges/EdgeAdornments.h"
#include "render/PaperPainter.h"
#include "shapes/MaterialArea.h"

#include <QDateTime>
#include <QLocale>

namespace vardel {

namespace {

constexpr double kDetailsWidth = 300; // of the column beside a page

// Area and finished edges of a page, with the lower right corner there
void drawLegend(QPainter &painter, const ExportJob &job, const Adornments &adornments, QPointF corner)
{
    constexpr double kSwatch = 5, kGap = 3;
    const float area = calculateTotalMaterialArea(adornments.shapes);
    const StyleLengths lengths = calcFinishedEdgeStyleLinearLengthForShapes(adornments.shapes);
    if (area <= 0 || lengths.empty())
        return;
    const Units &units = job.options.units;
    const PaperText font{8, QFont::Normal, "#5A5A5A"}, titleFont{8, QFont::DemiBold, "#5A5A5A"};
    const QString title = textOf("Measurement_TotalArea").arg(units.formatAreaWithUnit(area, 2));
    QStringList rows;
    double width = titleFont.measure(title).width();
    for (const auto &[id, length] : lengths) {
        const EdgeStyle *style = job.styles->getEdgeStyle(id);
        rows << (style ? *style : job.styles->getReferenceEdgeStyle()).name + ": "
                + units.formatLinearWithUnit(length, 2);
        width = std::max(width, kSwatch + kGap + font.measure(rows.back()).width());
    }
    const double height = font.measure(title).height() + 1;
    const PaperPainter paper(painter, *job.styles, units, {}, {});
    QPointF at = corner - QPointF(width, double(rows.size() + 1) * height);
    titleFont.draw(painter, at, title);
    for (qsizetype i = 0; i < rows.size(); ++i) {
        at.ry() += height;
        painter.fillRect(
            QRectF(at + QPointF(0, 2), QSizeF(kSwatch, height - 4)),
            paper.penOf(lengths[std::size_t(i)].first).color());
        font.draw(painter, at + QPointF(kSwatch + kGap, 0), rows[i]);
    }
}

// A page within the left part of the paper, with its legend
void addPage(PdfDocument &pdf, const ExportJob &job, const DrawingEntity &page, double beside = 0)
{
    constexpr QSizeF kCanvas(842, 575);
    const Adornments &adornments = job.adornmentsOf(page);
    QPainter &painter = pdf.newPage();
    PaperPainter paper(
        painter, *job.styles, job.options.units, {},
        fitOnPaper(page.boundingBox(), {0, 0, kCanvas.width() - beside, kCanvas.height()}));
    paper.drawPage(page, adornments, job.options.shown);
    drawLegend(painter, job, adornments, {pdf.size().width() - 10 - beside, pdf.size().height() - 18});
    const QDate date = timeOf(job.job.updatedAt).toLocalTime().date();
    pdf.drawFooter(
        job.job.reference + " - " + job.job.name, page.displayName(),
        QLocale().toString(date, "MMMM dd yyyy"));
}

// What was noted about the job and this page, as large as there is room
class DetailsColumn
{
public:
    DetailsColumn(const JobDetailTexts &details, QUuid page)
    {
        for (const auto *lines : {&details.job, &details.account, &details.customer})
            for (const auto &[label, text] : *lines)
                _lines.push_back({label + ": " + text});
        for (const auto &material : details.materials)
            if (material.pages.contains(page)) {
                _lines.push_back({material.title, true});
                QStringList texts;
                for (const auto &[label, text] : material.lines)
                    texts << text;
                texts.removeAll(QString());
                _lines.push_back({texts.join(' ')});
            }
        for (const auto &cutout : details.cutouts)
            if (cutout.pages.contains(page)) {
                _lines.push_back({cutout.title, true});
                for (const auto &[label, text] : cutout.lines)
                    if (!text.trimmed().isEmpty())
                        _lines.push_back({label + ": " + text});
            }
    }

    void draw(QPainter &painter, const QRectF &area) const
    {
        double scale = 1;
        while (layOut(nullptr, area, scale) > area.height() && scale > 0.3)
            scale -= 0.05;
        layOut(&painter, area, scale);
    }

private:
    struct Line {
        QString text;
        bool isHeading = false;
    };

    double layOut(QPainter *painter, const QRectF &area, double scale) const
    {
        double y = area.top();
        for (const Line &line : _lines) {
            const PaperText font{
                (line.isHeading ? 11 : 8) * scale, line.isHeading ? QFont::DemiBold : QFont::Normal,
                "#333333"};
            const QString text = font.wrapped(line.text, area.width());
            if (line.isHeading)
                y += 4 * scale;
            if (painter)
                font.draw(*painter, {area.left(), y}, text);
            y += font.measure(text).height() + scale;
        }
        return y - area.top();
    }

    std::vector<Line> _lines;
};

} // namespace

ExportedFile pagePdf(const ExportJob &job, std::size_t page)
{
    PdfDocument pdf(
        QPageSize(QPageSize::A4), QPageLayout::Landscape, {5, 5, 5, 5}, job.pages.at(page).displayName());
    addPage(pdf, job, job.pages.at(page));
    return pdf.finish();
}

ExportedFile jobPdf(const ExportJob &job, std::size_t)
{
    PdfDocument pdf(QPageSize(QPageSize::A4), QPageLayout::Landscape, {5, 5, 5, 5}, job.job.name);
    for (const DrawingEntity &page : job.pages)
        addPage(pdf, job, page);
    return {pdf.finish(), job.unreadable};
}

ExportedFile shopSheet(const ExportJob &job, std::size_t index)
{
    constexpr double kMargin = 10, kFooter = 20;
    const DrawingEntity &page = job.pages.at(index);
    PdfDocument pdf(QPageSize(QPageSize::A4), QPageLayout::Landscape, {5, 5, 5, 5}, page.displayName());
    addPage(pdf, job, page, kDetailsWidth);
    const QSizeF size = pdf.size();
    const DetailsColumn details(JobDetailTexts(job), page.id);
    details.draw(
        pdf.painter(),
        {size.width() - kDetailsWidth + kMargin, kMargin, kDetailsWidth - 2 * kMargin,
         size.height() - kMargin - kFooter});
    return pdf.finish();
}

} // namespace vardel
