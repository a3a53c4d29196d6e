/*
 * Draws the labels of pieces and remnants, laid out in units of 1/96 inch, and puts them out on a
 * page each. drawLabel picks the layout for a size of label. A LabelPage keeps in _y where the
 * next part begins: title and piece are drawn from the top and move it down, and the fields start
 * from it and shrink when room is short. drawLabels scales the painter to these units and goes on
 * when a label fails.
 */
#include "exchange/LabelPage.h"

#include "core/Colors.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/PdfDocument.h"
#include "render/PaperPainter.h"
#include "render/PaperPiece.h"

#include <QLocale>
#include <qrcodegen/qrcodegen.hpp>

namespace vardel {

namespace {

constexpr double kPoint = 96 / 72.0; // sizes of fonts are told in points

// Takes points and gives units of the label: 10 points are 13.3 units.
PaperText font(double points, QFont::Weight weight = QFont::Normal)
{
    return {points * kPoint, weight, Qt::black};
}

void drawLogo(QPainter &painter, const QRectF &area)
{
    const QPolygonF left({{0, 0}, {31.4, 0}, {48.1, 42}, {48.1, 88}, {36, 88}});
    const QPolygonF right({{100, 0}, {68.6, 0}, {51.9, 42}, {51.9, 88}, {64, 88}});
    // The shape is 100 wide and 88 high. The smaller scale keeps its proportions: in an area of 30
    // x 28 it takes 0.3 and becomes 30 x 26.4.
    const double scale = std::min(area.width() / 100, area.height() / 88);
    painter.save();
    painter.translate(area.center() - QPointF(50, 44) * scale);
    painter.scale(scale, scale);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::black);
    painter.drawPolygon(left);
    painter.setBrush(QColor("#1F6BC2"));
    painter.drawPolygon(right);
    painter.restore();
}

// With the free rim that readers need. Modules in a row are one rectangle.
void drawCode(QPainter &painter, const QString &text, const QRectF &area)
{
    constexpr int kRim = 4;
    constexpr double kOverlap = 1.02; // no hairlines between the rows
    using namespace qrcodegen;
    // Takes the smallest of the versions 1 to 40 that holds the text; -1 leaves the mask to the
    // library, and false keeps the medium error correction as it is. A text too long for version
    // 40 throws.
    const QrCode code = QrCode::encodeSegments(
        QrSegment::makeSegments(text.toUtf8().constData()), QrCode::Ecc::MEDIUM, 1, 40, -1, false);
    // A code of 21 modules takes 29 with its rim, so at a width of 110 a module is 3.8 wide. Only
    // the width counts: the area has to be square.
    const double module = area.width() / (code.getSize() + 2 * kRim);
    const QPointF origin = area.topLeft() + QPointF(kRim, kRim) * module;
    for (int y = 0; y < code.getSize(); ++y)
        for (int x = 0; x < code.getSize(); ++x) {
            int end = x;
            while (code.getModule(end, y)) // false beyond the code
                ++end;
            if (end > x)
                painter.fillRect(
                    QRectF(origin + QPointF(x, y) * module, QSizeF(end - x, kOverlap) * module), Qt::black);
            // The module at end is light, so the loop may step over it: with 3 to 6 dark, one
            // rectangle 4 wide is drawn and x goes on at 8.
            x = end;
        }
}

struct Field {
    const char *title;
    QString value;
    bool isLarge = false;
    double right = 0; // where its value ends; 0: where all others do
};

class LabelPage
{
public:
    LabelPage(QPainter &painter, const ExportJob &job, const PrintLabel &label, QSizeF size)
        : _painter(painter)
        , _job(job)
        , _label(label)
        , _width(size.width())
        , _height(size.height())
    {
    }

    void drawCountertop()
    {
        constexpr double kCode = 110, kLogoWidth = 116;
        drawTitle(42, _label.partNumber());
        drawPiece(PieceMeasures::Edges, _width, _height * 0.45);
        _y += 10;
        // The unit may reach up to here, 110 further right than the other values, which end 6
        // before the logo.
        const double right = _width - kCode - 24;
        const QRectF logo(right + 12 - kLogoWidth, _height - 92, kLogoWidth, 62);
        drawFields(
            {{"PrintLabel_Unit", _label.unit, true, right},
             {"PrintLabel_JobName", _job.job.name},
             {"PrintLabel_Material", _label.materialEdge},
             {"PrintLabel_DatePrinted", datePrinted()}},
            25, logo.left() - 6);
        drawLogo(_painter, {logo.left(), logo.top() + 17, 30, 28});
        font(18, QFont::DemiBold)
            .draw(_painter, {logo.left() + 37, logo.center().y()}, "Vardel", Qt::AlignVCenter);
        drawCode(kCode);
    }

    void drawBacksplash()
    {
        drawTitle(30, _label.partNumber());
        drawPiece(PieceMeasures::OverallSize, _width * 0.9, _height * 0.35);
        drawFields(
            {{"PrintLabel_Unit", _label.unit, true},
             {"PrintLabel_JobName", _job.job.name},
             {"PrintLabel_Material", _label.materialEdge},
             {"PrintLabel_DatePrinted", datePrinted()}},
            20, _width - 87);
        drawCode(75);
    }

    void drawRemnant()
    {
        // No piece is shown: a message takes its place, and _y is moved on by hand as drawPiece
        // would do.
        const double height = _height * 0.35;
        drawTitle(30, {});
        font(24, QFont::DemiBold)
            .draw(
                _painter, {_width / 2, _y + height / 2}, textOf("PrintLabel_RemnantMessage"),
                Qt::AlignCenter);
        _y += height;
        QString material = _label.materialEdge;
        // A known product replaces the material text. If one of its parts is empty, the double
        // space goes when layOutFields simplifies the value.
        if (_label.product)
            material = QStringList{_label.product->thickness, _label.product->name, _label.product->brandName}
                           .join(' ');
        drawFields(
            {{"PrintLabel_JobName", _job.job.name, true},
             {"PrintLabel_Material", material, true},
             {"PrintLabel_DatePrinted", datePrinted(), true}},
            20, _width - 12);
    }

    // Has its own small title instead of drawTitle: a bar only 2 high and without text. So _y and
    // the measures of the fields are set here, and this must happen before drawFields reads them.
    void drawSmallEdge()
    {
        constexpr double kCode = 40, kMiddle = 13.5;
        drawLogo(_painter, {6, 6, 15, 15});
        drawTitleTexts(27, kMiddle, _label.partNumber());
        _painter.fillRect(QRectF(6, 21, _width - 12, 2), _label.location.color);
        _y = 24;
        _titleSize = _valueSize = 7;
        _left = 6;
        _titleWidth = 70;
        drawFields(
            {{"PrintLabel_JobName", _job.job.name},
             {"PrintLabel_Unit", _label.unit},
             {"PrintLabel_Material", _label.materialEdge}},
            13, _width - kCode - 12);
        ::vardel::drawCode(_painter, codeText(), {_width - 46, 25, kCode, kCode});
    }

private:
    QString datePrinted() const { return QLocale().toString(_label.datePrinted, QLocale::ShortFormat); }
    QString codeText() const { return _label.scanCode.isEmpty() ? _job.options.labelText : _label.scanCode; }

    // Hides the free drawCode inside this class, so that one is called by its full name.
    void drawCode(double size) // in the lower right corner
    {
        ::vardel::drawCode(_painter, codeText(), {_width - size - 6, _height - size - 6, size, size});
    }

    void drawTitleTexts(double left, double middle, const QString &partNumber)
    {
        const PaperText title = font(10, QFont::DemiBold);
        // The part number is kept whole; slab number and reference get what is left of the line
        // and are cut to fit.
        const double right = _width - 12, room = right - title.measure(partNumber).width() - 12 - left;
        const QString slab = (_label.slabNumber() + ' ' + _job.job.reference).trimmed();
        title.draw(_painter, {left, middle}, title.fitted(slab, room), Qt::AlignVCenter);
        title.draw(_painter, {right, middle}, partNumber, Qt::AlignRight | Qt::AlignVCenter);
    }

    // With a logo of 42 the bar lies from 48 to 78 and _y ends at 84.
    void drawTitle(double logo, const QString &partNumber)
    {
        constexpr double kBar = 30;
        drawLogo(_painter, QRectF(12, 6, logo, logo).adjusted(3, 3, -3, -3));
        drawTitleTexts(logo + 18, 6 + logo / 2, partNumber);
        const QRectF bar(6, 6 + logo, _width - 12, kBar);
        const QColor &color = _label.location.color;
        _painter.fillRect(bar, color);
        PaperText text = font(10, QFont::DemiBold);
        text.color = readableOn(color);
        text.draw(
            _painter, bar.center(), text.fitted(_label.location.text, bar.width() - 12), Qt::AlignCenter);
        _y = bar.bottom() + 6;
    }

    void drawPiece(PieceMeasures measures, double width, double height)
    {
        constexpr double kRim = 20; // for the lengths
        static const PaperLook look{
            .edgeWidth = kPoint, .length = font(8.5, QFont::DemiBold), .note = font(8), .largestText = 25};
        const auto piece = levelledPiece(*_label.shape, *_job.styles);
        // The room at the sides is worked out for this piece and the font of its lengths; above
        // and below it is fixed.
        const double rim = sideRim(*piece, *_job.styles, _job.options.units, look.length);
        const QRectF area((_width - width) / 2, _y + 6, width, height);
        PaperPainter paper(
            _painter, *_job.styles, _job.options.units, look,
            fitOnPaper(piece->boundingBox(), area.adjusted(rim, kRim, -rim, -kRim), 1),
            area.adjusted(0, -6, 0, 4));
        const AdornmentAids &shown = _job.options.shown;
        ::vardel::drawPiece(
            paper, *piece, measures,
            piece->isBacksplashShape ? shown.edgeStyleSplashLabels : shown.edgeStyleLabels);
        // Moves on by the given height, not by that of the piece, so the fields begin at the same
        // place on all labels of a size.
        _y += height;
    }

    // Long values make all of them smaller, so that the last one still fits on the label.
    void drawFields(const std::vector<Field> &fields, double step, double right)
    {
        constexpr double kMargin = 4;
        double scale = 1;
        // Measures in steps of 0.05 until the end lies 4 above the lower edge. At half size it
        // stops, and the fields are drawn even if they are still too long.
        while (scale > 0.5 && layOutFields(fields, step, right, scale, false) > _height - kMargin)
            scale -= 0.05;
        layOutFields(fields, step, right, scale, true);
    }

    // Answers where they end. A value without room takes a second line.
    double layOutFields(
        const std::vector<Field> &fields, double step, double right, double scale, bool isDrawn)
    {
        double y = _y;
        for (const Field &field : fields) {
            const double left = _left + _titleWidth, middle = y + step * scale / 2;
            const PaperText title = font(_titleSize * scale, QFont::DemiBold);
            const PaperText value
                = field.isLarge ? font(12 * scale, QFont::DemiBold) : font(_valueSize * scale);
            const QString text = field.value.simplified();
            const double room = (field.right > 0 ? field.right : right) - left;
            QStringList lines = value.wrapped(text, room).split('\n');
            // More than two lines: the text after the first one is put together again and
            // shortened to fit the second.
            if (lines.size() > 2)
                lines = {lines[0], value.fitted(text.mid(lines[0].size()).trimmed(), room)};
            // The height of one line keeps the first line level with the title; a second hangs
            // below it and pushes the next field down.
            const double height = value.measure("X").height();
            if (isDrawn) {
                title.draw(_painter, {_left, middle}, textOf(field.title), Qt::AlignVCenter);
                value.draw(_painter, {left, middle - height / 2}, lines.join('\n'));
            }
            y += step * scale + height * double(lines.size() - 1);
        }
        return y;
    }

    QPainter &_painter;
    const ExportJob &_job;
    const PrintLabel &_label;
    const double _width, _height;
    double _y = 0; // of what comes next
    double _left = 12, _titleWidth = 85, _titleSize = 10, _valueSize = 10; // of fields
};

} // namespace

void drawLabel(QPainter &painter, const ExportJob &job, const PrintLabel &label, PrintSlabLabelSize size)
{
    LabelPage page(painter, job, label, labelPageSize(size));
    switch (size) {
    case PrintSlabLabelSize::Size4x6:
        return page.drawCountertop();
    case PrintSlabLabelSize::Size3x4:
        return page.drawBacksplash();
    case PrintSlabLabelSize::Size3x4Remnant:
        return page.drawRemnant();
    case PrintSlabLabelSize::SizeSmallEdge:
        return page.drawSmallEdge();
    }
}

QStringList drawLabels(
    const ExportJob &job, const PrintLabels &labels, PrintSlabLabelSize size, double dotsPerInch,
    const std::function<QPainter &()> &newPage)
{
    QStringList missing;
    for (const PrintLabel &label : labels) {
        QPainter &painter = newPage();
        painter.save();
        // At 72 dots per inch the factor is 0.75: a label 384 units wide becomes 288 dots, which
        // is 4 inches.
        painter.scale(dotsPerInch / 96, dotsPerInch / 96);
        try {
            drawLabel(painter, job, label, size);
        } catch (const std::exception &error) {
            logException("InternalError", label.partNumber(), error);
            missing << label.partNumber();
        }
        // Reached after an error too. Otherwise the scale would still apply to the next label if
        // it gets the same painter.
        painter.restore();
    }
    return missing;
}

QPageSize labelPaper(PrintSlabLabelSize size)
{
    // ExactMatch keeps Qt from taking a standard size that is merely close.
    return QPageSize(labelPageSize(size) / 96, QPageSize::Inch, {}, QPageSize::ExactMatch);
}

ExportedFile labelsPdf(const ExportJob &job, const PrintLabels &labels, PrintSlabLabelSize size)
{
    PdfDocument pdf(labelPaper(size), QPageLayout::Portrait, {}, job.job.name);
    const QStringList missing
        = drawLabels(job, labels, size, 72, [&pdf]() -> QPainter & { return pdf.newPage(); });
    return {pdf.finish(), missing};
}

} // namespace vardel
