/*
 * Makes the printed lists of a job's pieces: manifests of a job or a layout, and the cut sheet for
 * the strips of backsplashes in a layout. All are built with a ShopList, which keeps in _y how far
 * the current page is filled and collects drawings for each page. Nothing is painted before
 * finish, so what these drawings refer to has to live until then. The exports of a layout throw
 * when it has neither slabs nor unassigned pieces.
 */
#include "exchange/Manifest.h"

#include "core/Colors.h"
#include "core/Geometry.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/PdfDocument.h"
#include "exchange/PrintLabel.h"
#include "render/LayoutDisplay.h"
#include "render/PaperPainter.h"
#include "render/PaperPiece.h"

#include <QLocale>

namespace vardel {

namespace {

constexpr double kBarHeight = 30, kFooterHeight = 18, kCountertopHeight = 120, kBacksplashHeight = 80;
constexpr double kNextPageTop = 10;

PaperText font(double size, QFont::Weight weight = QFont::Normal)
{
    return {size, weight, Qt::black};
}

// Rows of boxes from the top of the first page on. They are drawn at the end, when the footers can tell how
// many pages there are.
class ShopList
{
public:
    ShopList(const ExportJob &job, std::size_t pieces)
        : _job(job)
        , _pdf(QPageSize(QPageSize::A4), QPageLayout::Portrait, {10, 30, 10, 20}, job.job.name)
        , _width(_pdf.size().width())
        , _height(_pdf.size().height())
        , _pages(1)
    {
        // This drawing, like those of the pieces, holds a pointer to the list, so the list must
        // not be copied or moved before finish.
        add([this, pieces](QPainter &painter) { drawTitle(painter, pieces); });
        // The title ends at 60, after two rows of 30, which leaves a gap of 12.5.
        _y = 72.5;
    }

    // On one page with the first row of it
    void addSection(const QString &title, double rowHeight)
    {
        const PaperText text = font(14, QFont::DemiBold);
        const QString lines = text.wrapped(title, _width - 10);
        const double height = text.measure(lines).height() + 5;
        // Title and first row are reserved together; the new page, if one begins, has to come
        // before _y is taken for the drawing.
        reserve(height + rowHeight);
        // y is copied now, as _y will have moved on when the drawing runs.
        add([text, lines, y = _y](QPainter &painter) { text.draw(painter, {5, y}, lines); });
        _y += height;
    }
    void skip(double height) { _y += height; }

    // Begins a new page when there is no room for so much.
    void reserve(double height)
    {
        // The footer's 18 stay free: on a page 700 high a row of 120 fits at 562 but no longer at
        // 563.
        if (_y + height + kFooterHeight <= _height)
            return;
        _pages.emplace_back();
        _y = kNextPageTop;
    }

    // Three in a row; the texts name the pieces.
    void addPieces(
        const PrintLabels &labels, double height, const std::function<QString(const PrintLabel &)> &nameOf,
        int signOffs)
    {
        constexpr std::size_t kPerRow = 3;
        for (std::size_t i = 0; i < labels.size(); ++i) {
            // Once for a row, so that its boxes stay on one page, and before box is made, since it
            // may change _y.
            if (i % kPerRow == 0)
                reserve(height);
            const double width = _width / kPerRow;
            const QRectF box(width * double(i % kPerRow), _y, width, height);
            add([this, box, name = nameOf(labels[i]), shape = labels[i].shape, signOffs](QPainter &painter) {
                drawPieceBox(painter, box, *shape, name, signOffs);
            });
            // After a full row or the last piece: five pieces move down after the third and the
            // fifth, and a short row takes the full height.
            if (i % kPerRow == kPerRow - 1 || i + 1 == labels.size())
                _y += height;
        }
    }

    QByteArray finish()
    {
        for (std::size_t page = 0; page < _pages.size(); ++page) {
            QPainter &painter = _pdf.newPage();
            for (const Drawing &draw : _pages[page])
                draw(painter);
            const PaperText text{10, QFont::Normal, "#808080"};
            const double y = _height - kFooterHeight;
            painter.setPen(QPen(text.color, 1));
            painter.drawLine(QLineF(5, y, _width - 5, y));
            text.draw(painter, {10, y + 4}, text.fitted(_job.job.reference, _width / 3));
            text.draw(
                painter, {_width / 2, y + 4},
                textOf("PrintLabel_PageFooter").arg(page + 1).arg(_pages.size()), Qt::AlignHCenter);
            text.draw(
                painter, {_width - 10, y + 4},
                textOf("PrintLabel_PageFooterDate").arg(QDate::currentDate().toString("MM/dd/yyyy")),
                Qt::AlignRight);
        }
        return _pdf.finish();
    }

private:
    using Drawing = std::function<void(QPainter &)>;
    void add(Drawing drawing) { _pages.back().push_back(std::move(drawing)); }

    static void drawFrame(QPainter &painter, const QRectF &box)
    {
        painter.setPen(QPen(QColor("#808080"), 1));
        // drawRect also fills with the current brush; without this line the frame could cover the
        // bar under it.
        painter.setBrush(Qt::NoBrush);
        painter.drawRect(box);
    }

    // Where the stone is picked up, and below it the job
    void drawTitle(QPainter &painter, std::size_t pieces) const
    {
        const PickupLocation location = getJobLocation(_job);
        const QRectF bar(0, 0, _width, kBarHeight);
        painter.fillRect(bar, location.color);
        drawFrame(painter, bar);
        PaperText place = font(16, QFont::DemiBold);
        place.color = readableOn(location.color);
        place.draw(painter, bar.center(), place.fitted(location.text, _width - 10), Qt::AlignCenter);

        const PaperText text = font(12, QFont::DemiBold);
        const double quarter = _width / 4;
        const auto drawCell = [&](double x, double width, const QString &content) {
            drawFrame(painter, {x, kBarHeight, width, kBarHeight});
            text.draw(painter, {x + 5, 1.5 * kBarHeight}, text.fitted(content, width - 10), Qt::AlignVCenter);
        };
        drawCell(0, quarter, _job.job.reference);
        drawCell(quarter, 2 * quarter, _job.job.name);
        drawCell(3 * quarter, quarter, textOf("SlabPDFManifest_TotalPieces") + ' ' + QString::number(pieces));
    }

    void drawPieceBox(
        QPainter &painter, const QRectF &box, const SlabShapeElement &shape, const QString &name,
        int signOffs) const
    {
        // From the top: the name, the piece within its rim, the lines to sign on. A box 120 high
        // leaves 60 for the piece, one of 80 leaves 20.
        constexpr double kHeader = 20, kSignOff = 16, kRim = 12, kLargestZoom = 1.7;
        static const PaperLook look{.length = font(6.5), .note = {6, QFont::Normal, "#6B6B6B"}};
        drawFrame(painter, box);
        const PaperText text = font(8);
        text.draw(
            painter, {box.center().x(), box.top() + 4}, text.fitted(name, box.width() - 10),
            Qt::AlignHCenter);

        const auto piece = levelledPiece(shape, *_job.styles);
        const double rim = sideRim(*piece, *_job.styles, _job.options.units, look.length);
        const QRectF area = box.adjusted(rim, kHeader + kRim, -rim, -kSignOff - kRim);
        PaperPainter paper(
            painter, *_job.styles, _job.options.units, look,
            fitOnPaper(piece->boundingBox(), area, 1, 0.01, kLargestZoom),
            box.adjusted(0, kHeader, 0, -kSignOff));
        // False leaves out the labels of edge styles, which the printed labels show by the
        // export's options.
        drawPiece(
            paper, *piece, shape.isBacksplashShape ? PieceMeasures::OverallSize : PieceMeasures::Edges,
            false);
        drawSignOffs(painter, box, signOffs);
    }

    // Lines on which those who have finished the piece sign
    static void drawSignOffs(QPainter &painter, const QRectF &box, int count)
    {
        constexpr double kInset = 10, kGap = 8;
        // Three lines fill the box: at a width of 180 each is 48 long and they begin at 10, 66 and
        // 122. A single one takes the middle place, with the same length; more than three would
        // leave the box.
        const double width = (box.width() - 2 * kInset - 2 * kGap) / 3, y = box.bottom() - 10;
        for (int i = 0; i < count; ++i) {
            const double x
                = count == 1 ? box.center().x() - width / 2 : box.left() + kInset + i * (width + kGap);
            painter.setPen(QPen(QColor("#808080"), 0.6));
            painter.drawLine(QLineF(x, y, x + width, y));
            font(6).draw(
                painter, {x + width / 2, y}, textOf("SlabPDFManifest_Signoff_Initial"), Qt::AlignHCenter);
        }
    }

    const ExportJob &_job;
    PdfDocument _pdf;
    const double _width, _height;
    std::vector<std::vector<Drawing>> _pages;
    double _y = 0; // of what comes next
};

// The page of a piece, and which of its pieces it is
QString compoundLabel(const ExportJob &job, const SlabShapeElement &shape)
{
    constexpr int kLongest = 36;
    // A piece whose page is not in the job is logged and gets an empty name, and the list is made
    // all the same.
    if (!job.findPage(shape.jobDrawingUuid)) {
        logError("Service.Layout", "A piece has no page: " + shape.jobDrawingUuid.toString());
        return {};
    }
    QString page = pageNameOf(job, shape);
    // A name of 40 letters keeps 35 and an ellipsis. Only the page's name is cut, before
    // nameOfPiece makes the whole of it.
    if (page.size() > kLongest)
        page = page.left(kLongest - 1).trimmed() + QChar(0x2026);
    return nameOfPiece(page, shape);
}

QByteArray manifestPdf(const ExportJob &job, const PrintLabelManifest &manifest)
{
    constexpr int kSignOffs = 3;
    const PrintLabels &countertops = manifest.printCountertops, &backsplashes = manifest.printBacksplashes;
    const auto nameOf = [&job](const PrintLabel &label) { return compoundLabel(job, *label.shape); };
    ShopList list(job, countertops.size() + backsplashes.size());
    if (!countertops.empty())
        list.addSection(
            textOf("PrintLabel_Countertop") + ' ' + QString::number(countertops.size()), kCountertopHeight);
    list.addPieces(countertops, kCountertopHeight, nameOf, kSignOffs);
    if (!backsplashes.empty()) {
        list.skip(10);
        list.addSection(
            textOf("PrintLabel_Backsplash") + ' ' + QString::number(backsplashes.size()), kBacksplashHeight);
    }
    list.addPieces(backsplashes, kBacksplashHeight, nameOf, kSignOffs);
    return list.finish();
}

// Backsplashes that are sawn as one strip of a slab
struct SplashStrip {
    int number = 0; // over all slabs
    float height = 0, length = 0;
    PrintLabels labels = {};
    // May be null; the heading of the strip then names no product.
    const SlabProduct *product = nullptr;
};

// Each row of backsplashes that is not overloaded and has pieces gives a strip, on slabs that are
// not deleted and have such a row set up.
std::vector<SplashStrip> groupSplashesBySlabStrips(const LayoutEntity &layout)
{
    std::vector<SplashStrip> strips;
    int number = 0;
    for (const LayoutEntity::Slab &slab : layout.slabs) {
        if (slab->isDeleted || !slab->isReserveSplashRowConfigured())
            continue;
        // Must come before backsplashRows, which gives the rows built here. It changes the slab
        // although the layout is const, because the slab is reached through a pointer.
        slab->buildRowUsage();
        for (const SlabRow &row : slab->backsplashRows()) {
            if (row.isRowOverloaded)
                continue;
            SplashStrip strip{.number = ++number, .product = layout.findSlabProductByUuid(slab->productUuid)};
            for (const auto &shape : row.shapesInRow) {
                const Rect &box = shape->boundingBox();
                // Pieces may lie either way, so the shorter side counts as height. Rounding aside,
                // 4 x 30 and 25 x 4 make a strip 4 high and 55 long; the first piece gives the
                // height.
                const auto [shorter, longer] = std::minmax({box.width(), box.height()});
                if (strip.height == 0)
                    strip.height = float(geometry::roundToEven(shorter, 2));
                strip.length += float(geometry::roundToEven(longer, 2));
                strip.labels.emplace_back().shape = shape;
            }
            if (!strip.labels.empty())
                strips.push_back(std::move(strip));
        }
    }
    // A pass of its own, since the totals are known only when the rows are complete.
    for (SplashStrip &strip : strips)
        for (PrintLabel &label : strip.labels) {
            label.currentNumber = int(&label - strip.labels.data()) + 1;
            label.totalLabels = int(strip.labels.size());
        }
    return strips;
}

const LayoutEntity &layoutOf(const ExportJob &job, std::size_t index)
{
    const LayoutEntity &layout = job.layouts.at(index);
    if (layout.slabs.empty() && layout.unassignedSlabShapes.empty())
        throw std::runtime_error(textOf("ExportSlabLayoutManifestError_NoValidData").toStdString());
    return layout;
}

} // namespace

ExportedFile jobManifestPdf(const ExportJob &job, std::size_t)
{
    return {manifestPdf(job, jobManifest(job)), job.unreadable};
}

ExportedFile layoutManifestPdf(const ExportJob &job, std::size_t layout)
{
    return manifestPdf(job, layoutManifest(layoutOf(job, layout)));
}

// Answers the key of a text, or null when a cut sheet can be made. It groups the strips just as
// cutSheetPdf does, so the two agree.
const char *whyNoCutSheet(const ExportJob &job, std::size_t index)
{
    const LayoutEntity layout = layoutOf(job, index); // a copy, since its rows are built
    return groupSplashesBySlabStrips(layout).empty() ? "ExportSlabSplashCutSheet_NoSplashes" : nullptr;
}

ExportedFile cutSheetPdf(const ExportJob &job, std::size_t index)
{
    const LayoutEntity layout = layoutOf(job, index); // likewise
    const std::vector<SplashStrip> strips = groupSplashesBySlabStrips(layout);
    // Counts all backsplashes on slabs that are not deleted, whether they lie in a strip or not.
    std::size_t pieces = 0;
    for (const auto &slab : layout.slabs)
        if (!slab->isDeleted)
            pieces += std::size_t(std::ranges::count_if(
                slab->shapes, [](const auto &shape) { return shape->isBacksplashShape; }));
    // Checked here too, as the caller need not have asked whyNoCutSheet.
    if (strips.empty())
        throw std::runtime_error(textOf("ExportSlabSplashCutSheet_NoSplashes").toStdString());

    const Units &units = job.options.units;
    ShopList list(job, pieces);
    for (const SplashStrip &strip : strips) {
        QStringList facts{units.formatWithUnit(strip.height)};
        // All three go in at once, so a "%1" within a name is not replaced; simplified closes the
        // gap that an empty part leaves.
        if (strip.product)
            facts << QString("%1 %2 \"%3\"")
                         .arg(strip.product->thickness, strip.product->brandName, strip.product->name)
                         .simplified();
        facts << units.formatWithUnit(strip.length);
        list.addSection(
            textOf("ExportSlabSplashCutSheet_Strip") + QString(" #%1: ").arg(strip.number)
                + facts.join(" / "),
            kBacksplashHeight);
        // The pieces of a strip go by their place in it, such as "2 of 5", and each has one line
        // to sign on.
        list.addPieces(
            strip.labels, kBacksplashHeight,
            [](const PrintLabel &label) {
                return QString("%1 of %2").arg(label.currentNumber).arg(label.totalLabels);
            },
            1);
        list.skip(15);
    }
    return list.finish();
}

} // namespace vardel
