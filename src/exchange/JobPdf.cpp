/*
 * Makes PDF documents of a job's pages: one page, all pages, or one page beside a column of
 * details. addPage does the work they share: it measures the legend, begins a sheet, fits the
 * drawing, keeps it clear of the legend and adds the footer. In the document of the whole job a
 * page that fails is logged and its name answered with the file; in the other two the error goes
 * on to the caller.
 */
#include "exchange/JobPdf.h"

#include "adornments/Adornments.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/PdfDocument.h"
#include "model/edges/EdgeAdornments.h"
#include "model/entities/JobDetailsEntity.h"
#include "render/PaperPainter.h"
#include "session/JobDetailsExportHelper.h"
#include "shapes/MaterialArea.h"
#include "storage/JobDetails.h"

#include <QDateTime>
#include <QLocale>

namespace vardel {

namespace {

constexpr double kDetailsWidth = 300; // of the column beside a page

// Area and finished edges of a page
class Legend
{
public:
    // Measures all texts at once, since addPage must know the size before it can place the
    // drawing. Without area or finished edges nothing is filled in, and the size stays QSizeF's
    // default, which counts as empty.
    Legend(const ExportJob &job, const Adornments &adornments)
    {
        const Units &units = job.options.units;
        const auto stone = stoneOf(adornments, *job.styles);
        const float area = calculateTotalMaterialArea(stone);
        const StyleLengths lengths = calcFinishedEdgeStyleLinearLengthForShapes(stone);
        if (area <= 0 || lengths.empty())
            return;
        _title = textOf("Measurement_TotalArea").arg(units.formatAreaWithUnit(area, 2));
        double width = _titleFont.measure(_title).width();
        for (const auto &[id, length] : lengths) {
            const EdgeStyle *style = job.styles->getEdgeStyle(id);
            const QString name = (style ? *style : job.styles->getReferenceEdgeStyle()).name;
            _rows.push_back({id, name + ": " + units.formatLinearWithUnit(length, 2)});
            width = std::max(width, kText + _font.measure(_rows.back().text).width());
        }
        // One row more than there are edge styles, for the title: three styles take four rows.
        _size = {width, double(_rows.size() + 1) * _rowHeight};
    }

    QSizeF size() const { return _size; }

    void draw(const PaperPainter &paper, QPainter &painter, QPointF at) const
    {
        _titleFont.draw(painter, at, _title);
        for (const Row &row : _rows) {
            at.ry() += _rowHeight;
            painter.fillRect(
                QRectF(at + QPointF(0, 2), QSizeF(kSwatch, _rowHeight - 4)),
                paper.penOf(row.edgeStyle).color());
            _font.draw(painter, at + QPointF(kText, 0), row.text);
        }
    }

private:
    static constexpr double kSwatch = 5, kText = kSwatch + 3;
    struct Row {
        int edgeStyle;
        QString text;
    };
    // Members are set in the order of their declaration, so the fonts must stand above the row
    // height measured with one of them.
    const PaperText _font{8, QFont::Normal, "#5A5A5A"}, _titleFont{8, QFont::DemiBold, "#5A5A5A"};
    const double _rowHeight = _font.measure("X").height() + 1;
    QString _title;
    std::vector<Row> _rows;
    QSizeF _size;
};

void drawFooter(PdfDocument &pdf, const ExportJob &job, const QString &page)
{
    const QDate date
        = job.job.updatedAt ? timeOf(job.job.updatedAt).toLocalTime().date() : QDate::currentDate();
    pdf.drawFooter(job.title(), page, QLocale().toString(date, "MMMM dd yyyy"));
}

// A page within the left part of the paper. It gives way to its legend in the lower right corner.
void addPage(PdfDocument &pdf, const ExportJob &job, const DrawingEntity &page, double beside = 0)
{
    constexpr double kRoomForLengths = 20;
    const Adornments &adornments = job.adornmentsOf(page);
    const Legend legend(job, adornments);
    // Begun only after the legend is worked out, so that a page whose measuring fails adds no
    // sheet to the document.
    QPainter &painter = pdf.newPage();
    const QPointF corner(pdf.size().width() - 10 - beside, pdf.size().height() - 18);
    const QPointF at = corner - QPointF(legend.size().width(), legend.size().height());

    const Rect &box = page.boundingBox();
    // 842 is the width of A4 paper on its side in points; with the details beside it 542 are left.
    QRectF area(0, 0, 842 - beside, 575);
    QTransform map = fitOnPaper(box, area);
    const QRectF drawn = map.mapRect(QRectF(QPointF(box.left, box.top), QPointF(box.right, box.bottom)));
    // The first fit uses the whole area. Only when the drawing, taken 20 larger to the right and
    // below, would touch the legend is it fitted again above it, so other drawings keep their
    // size.
    if (!legend.size().isEmpty()
        && drawn.adjusted(0, 0, kRoomForLengths, kRoomForLengths).intersects({at, corner})) {
        area.setBottom(at.y());
        map = fitOnPaper(box, area);
    }
    PaperPainter paper(
        painter, *job.styles, job.options.units, {}, map, {0, 0, pdf.size().width() - beside, corner.y()});
    // Has to come before drawPage, as it can only count for what is drawn after it.
    paper.keepFree({at, corner});
    paper.drawPage(page, adornments, job.options.shown);
    legend.draw(paper, painter, at);

    drawFooter(pdf, job, page.displayName());
}

// What was noted about the job and this page, as large as there is room
class DetailsColumn
{
public:
    DetailsColumn(const JobDetailsExportHelper &details, QUuid page)
    {
        // These values get a line even when they are empty; those of a cutout below only with a
        // text.
        for (const auto *values : {&details.jobInfo, &details.accountInfo, &details.customerInfo})
            for (const PropertyValue &value : *values)
                _lines.push_back({value.label + ": " + details.propertyToString(value)});
        for (const auto &material : details.findMaterialsForDrawing(page)) {
            _lines.push_back({"Material", true});
            _lines.push_back({details.enteredInOneLine(material)});
        }
        for (const auto &[name, values] : details.findCutoutsForDrawing(page)) {
            _lines.push_back({name + " Info:", true});
            for (const PropertyValue &value : values) {
                const QString text = details.propertyToString(value).trimmed();
                if (!text.isEmpty())
                    _lines.push_back({value.label + ": " + text});
            }
        }
    }

    void draw(QPainter &painter, const QRectF &area) const
    {
        constexpr double kSmallest = 0.3;
        // One column, then two, at full size, then the same with the scale 0.05 lower, and so on.
        // Once the scale is down to 0.3, two columns are drawn whether all fits or not, which ends
        // the loop.
        for (double scale = 1;; scale -= 0.05)
            for (const int columns : {1, 2})
                if (layOut(nullptr, area, scale, columns) || (scale <= kSmallest && columns == 2)) {
                    layOut(&painter, area, scale, columns);
                    return;
                }
    }

private:
    struct Line {
        QString text;
        bool isHeading = false;
    };

    // Without a painter it only measures. Both passes take the same steps, so what was found to
    // fit is drawn just so.
    bool layOut(QPainter *painter, const QRectF &area, double scale, int columns) const // whether all fits
    {
        constexpr double kGap = 10;
        // An area 280 wide gives one column of 280 or two of 135 with 10 between them.
        const double width = (area.width() + kGap) / columns - kGap;
        QPointF at = area.topLeft();
        // Also tells how many columns the next one lies from the left, as it counts from 1.
        int column = 1;
        for (const Line &line : _lines) {
            const PaperText font{
                (line.isHeading ? 11 : 8) * scale, line.isHeading ? QFont::DemiBold : QFont::Normal,
                "#333333"};
            const QString text = font.wrapped(line.text, width);
            const double height = font.measure(text).height();
            // A heading stays with the line below it.
            if (at.y() + height * (line.isHeading ? 2 : 1) > area.bottom() && column < columns)
                at = {area.left() + column++ * (width + kGap), area.top()};
            else if (line.isHeading)
                at.ry() += 4 * scale;
            if (painter)
                font.draw(*painter, at, text);
            at.ry() += height + scale;
        }
        // An earlier column is left before it overflows, so the end of the last one decides.
        return at.y() <= area.bottom();
    }

    std::vector<Line> _lines;
};

JobDetailsExportHelper detailsOf(const ExportJob &exported)
{
    const QUuid id = exported.job.jobDetailsId;
    // No id means that nothing was noted, which gives empty details; a read that fails throws.
    const auto read = id.isNull() ? JobDetailsEntity() : jobDetails::get(exported.store, id);
    if (!read)
        throw std::runtime_error("The job details cannot be read: " + read.message.toStdString());
    return {exported.job, &*read, exported.store.user, exported.options.units};
}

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
    // Pages that were unreadable from the start are reported along with those that fail below.
    QStringList missing = job.unreadable;
    for (const DrawingEntity &page : job.pages) {
        try {
            addPage(pdf, job, page);
        } catch (const std::exception &error) {
            logException("InternalError", page.displayName(), error);
            missing << page.displayName();
        }
    }
    if (!pdf.hasPages()) { // a document has at least one
        pdf.newPage();
        drawFooter(pdf, job, {});
    }
    return {pdf.finish(), missing};
}

ExportedFile shopSheet(const ExportJob &job, std::size_t index)
{
    constexpr double kMargin = 10, kFooter = 20;
    const DrawingEntity &page = job.pages.at(index);
    PdfDocument pdf(QPageSize(QPageSize::A4), QPageLayout::Landscape, {5, 5, 5, 5}, page.displayName());
    // Comes first, because it begins the sheet that pdf.painter() then draws the details on.
    addPage(pdf, job, page, kDetailsWidth);
    const QSizeF size = pdf.size();
    const DetailsColumn details(detailsOf(job), page.id);
    details.draw(
        pdf.painter(),
        {size.width() - kDetailsWidth + kMargin, kMargin, kDetailsWidth - 2 * kMargin,
         size.height() - kMargin - kFooter});
    return pdf.finish();
}

} // namespace vardel
