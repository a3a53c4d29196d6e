/*
 * Turns the slabs and loose pieces of a layout into DXF drawings and puts them into a zip.
 * addSawFiles decides which drawings there are and names them. Each is built by its own SawFile,
 * whose public add methods set the writer's offset for a place in the drawing and then draw there,
 * until finish gives the bytes. allSlabs and piecesOnNoSlab work out those places for drawings
 * that hold several slabs or pieces. A drawing that fails is logged and listed as missing, and the
 * others are still made.
 */
#include "exchange/dxf/SawFiles.h"

#include "adornments/EdgeStyleLabels.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/ExportNames.h"
#include "exchange/PrintLabel.h"
#include "exchange/Zip.h"
#include "exchange/dxf/DxfLayers.h"
#include "exchange/dxf/DxfWriter.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/elements/ArcElement.h"
#include "model/elements/TextElement.h"
#include "model/outline/EdgeStyleQueries.h"
#include "render/LayoutDisplay.h"
#include "render/TextMeasure.h"

#include <cmath>

namespace vardel {

namespace {

using Shape = LayoutEntity::Shape;
using Slab = LayoutEntity::Slab;

constexpr float kSlabGap = 40, kPieceGap = 10, kLongestRow = 1000; // centimetres

class SawFile
{
public:
    // The job and the layout are kept by reference and must outlive the SawFile. The methods below
    // draw on no other layers than the four registered here.
    SawFile(const ExportJob &job, const LayoutEntity &layout)
        : _job(job)
        , _layout(layout)
        , _writer(job.options.units)
    {
        for (const char *name :
             {dxfLayers::kText, dxfLayers::kDimensions, dxfLayers::kGeometry, dxfLayers::kConstruction})
            _writer.addLayer(name, 0);
    }

    // With its upper left corner at this place
    void add(const SlabElement &slab, Point at, bool noDimensions)
    {
        const Rect &stone = slab.physicalRectangle;
        // Must be set before anything is drawn, as it shifts all that follows. A stone at left =
        // 20 that belongs at x = 100 gets an offset of 80.
        _writer.offset = {at.x - stone.left, at.y - stone.top};
        addRectangle(stone, dxfLayers::kConstruction);
        addRectangle(slab.workAreaRectangle, dxfLayers::kConstruction);
        addProduct(slab);
        std::vector<Shape> inRows; // the saw cuts their whole row first
        if (slab.isReserveSplashRowConfigured()) {
            for (const SlabRow &row : slab.backsplashRows()) {
                // Pieces of an overloaded row stay out of inRows, so each keeps its own outline
                // and texts.
                if (row.isRowOverloaded)
                    continue;
                inRows.insert(inRows.end(), row.shapesInRow.begin(), row.shapesInRow.end());
                // A rectangle has no element whose style add could test, so the reference style is
                // checked here.
                if (!_job.styles->getUnfinishedStyle().is(kReference))
                    addRectangle(row.rowRectangle, dxfLayers::kGeometry);
            }
        }
        for (const Shape &shape : slab.shapes) {
            // The row's rectangle replaces the outlines of its pieces. It does not replace their
            // cutouts, which are drawn for pieces in rows too.
            const bool isInRow = std::ranges::find(inRows, shape) != inRows.end();
            if (!noDimensions) {
                if (!isInRow)
                    addOutline(shape->finishedOutline, dxfLayers::kDimensions);
                add(shape->finishedCutouts, dxfLayers::kDimensions);
            }
            if (!isInRow)
                addOutline(shape->unfinishedOutline, dxfLayers::kGeometry);
            add(shape->unfinishedCutouts, dxfLayers::kGeometry);
            if (!isInRow)
                addTexts(*shape);
        }
    }

    // One that lies on no slab
    void add(const SlabShapeElement &shape, Point at)
    {
        _writer.offset = {at.x - shape.boundingBox().left, at.y - shape.boundingBox().top};
        const bool isSawnAsDrawn = shape.finishedOutline.empty(); // such as a splash
        // Outline and cutouts share one layer here, and the outline goes edge by edge whatever
        // usesPolylines says.
        add(isSawnAsDrawn ? shape.unfinishedOutline : shape.finishedOutline, dxfLayers::kDimensions);
        add(shape.finishedCutouts, dxfLayers::kDimensions);
        // Beside a finished outline only the unfinished cutouts that need no offset are added; a
        // piece sawn as drawn gets them all.
        for (const ElementPtr &cutout : shape.unfinishedCutouts)
            if (isSawnAsDrawn || requiresNoOffset(*cutout, *_job.styles))
                add({cutout}, dxfLayers::kDimensions);
        addTexts(shape);
    }

    QByteArray finish() { return _writer.finish(); }

private:
    void add(const ElementList &elements, const QString &layer)
    {
        for (const ElementPtr &element : elements) {
            if (element->isDeleted || !element->isValid())
                continue;
            // The reference style keeps out lines and arcs but not texts. A group is entered
            // whatever its own style, and its children are tested one by one; a deleted or invalid
            // group is skipped with all it holds.
            const bool isEdge = !_job.styles->is(element->edgeStyle, kReference);
            if (element->type() == ElementType::Line && isEdge)
                _writer.addLine(element->start(), element->end(), layer);
            else if (const auto *arc = as<ArcElement>(element); arc && isEdge)
                _writer.addArc(*arc, layer);
            else if (const auto *text = as<TextElement>(element))
                _writer.addText(
                    text->text, text->start(), text->textFontSize(), text->angle, layer,
                    DxfWriter::Anchor::Top);
            else if (element->elements())
                add(*element->elements(), layer);
        }
    }

    void addOutline(const ElementList &outline, const QString &layer)
    {
        // As a polyline the outline goes to the writer whole, without the tests that add makes for
        // each element.
        if (_job.options.usesPolylines)
            _writer.addOutline(outline, layer);
        else
            add(outline, layer);
    }

    void addRectangle(const Rect &rect, const QString &layer)
    {
        const float right = rect.left + rect.width(), bottom = rect.top + rect.height();
        // The first corner is repeated at the end, so five points give four lines and a closed
        // rectangle.
        const Point corners[]
            = {{rect.left, rect.top},
               {right, rect.top},
               {right, bottom},
               {rect.left, bottom},
               {rect.left, rect.top}};
        for (std::size_t i = 1; i < std::size(corners); ++i)
            _writer.addLine(corners[i - 1], corners[i], layer);
    }

    void addProduct(const SlabElement &slab)
    {
        constexpr float kFontSize = 10, kDistance = 15;
        const SlabProduct *product = _layout.findSlabProductByUuid(slab.productUuid);
        if (!product)
            return;
        const QString text = slab.displayName(product->thickness + ' ' + product->description);
        const Rect &stone = slab.physicalRectangle;
        // Each character is reckoned as wide as the text is high. If that makes 200 on a stone 300
        // wide, the text starts 50 from the left edge.
        const float height = DxfWriter::textHeight(kFontSize), length = float(text.size()) * height;
        _writer.addLetters(
            text, {stone.left + (stone.width() - length) / 2, stone.top + stone.height() + kDistance}, height,
            0, dxfLayers::kText);
    }

    void addTexts(const SlabShapeElement &shape)
    {
        constexpr float kReferenceFontSize = 3, kShift = 2.5f, kLabelFontSize = 5;
        const AdornmentAids &shown = _job.options.shown;
        if (shape.isBacksplashShape ? shown.edgeStyleSplashLabels : shown.edgeStyleLabels) {
            for (const EdgeStyleLabelPtr &label :
                 edgeStyleLabelsOf(shape, *_job.styles, &measureText, {.fontSize = kLabelFontSize}))
                _writer.addText(
                    label->text, label->start, kLabelFontSize, label->angle, dxfLayers::kText,
                    DxfWriter::Anchor::Center);
        }
        if (_job.options.showsShapeReference && _job.findPage(shape.jobDrawingUuid)) {
            // The marks go before the length is taken; otherwise they would count as letters and
            // move the text to the left.
            const QString text
                = nameOfPiece(pageNameOf(_job, shape), shape).remove(kLeftToRightMark); // saws know none
            const Rect &box = shape.boundingBox();
            const float height = DxfWriter::textHeight(kReferenceFontSize),
                        length = float(text.size()) * height;
            // In a box 100 wide, a text reckoned at 40 starts 30 + 2.5 = 32.5 from the left edge.
            _writer.addLetters(
                text, {box.left + (box.width() - length) / 2 + kShift, box.top + (box.height() - height) / 2},
                height, 0, dxfLayers::kText);
        }
        // The piece's own labels are drawn whatever the options above say.
        add(shape.labels, dxfLayers::kText);
    }

    const ExportJob &_job;
    const LayoutEntity &_layout;
    DxfWriter _writer;
};

// All slabs side by side, in about as many rows as columns
QByteArray allSlabs(const ExportJob &job, const LayoutEntity &layout)
{
    // The rounded square root: 5 slabs give 2 columns, 7 give 3. Deleted and empty slabs count
    // here too, although they take no place below.
    const int columns = std::max(1, int(std::lround(std::sqrt(double(layout.slabs.size())))));
    SawFile file(job, layout);
    float x = 0, y = 0, rowHeight = 0;
    int inRow = 0;
    bool isFirstRow = true;
    for (const Slab &slab : layout.slabs) {
        if (slab->isDeleted || slab->shapes.empty())
            continue;
        rowHeight = std::max(rowHeight, slab->height);
        // The first row hangs from y = 0. Each later row stands on y with its lower edges aligned,
        // so the drawing grows towards negative y.
        file.add(*slab, {x, isFirstRow ? y : y - slab->height}, false);
        x += slab->width + kSlabGap;
        if (++inRow < columns)
            continue;
        // The first row reaches away from the later ones, so its height does not matter and the
        // second stands at -40. If the highest slab there is 150, the third stands at -40 - 190 =
        // -230.
        y -= isFirstRow ? kSlabGap : rowHeight + kSlabGap;
        isFirstRow = false;
        x = rowHeight = 0;
        inRow = 0;
    }
    return file.finish();
}

// In rows of one page each, the highest pieces first
QByteArray piecesOnNoSlab(const ExportJob &job, const LayoutEntity &layout)
{
    std::vector<Shape> shapes = layout.unassignedSlabShapes;
    // Pages must lie together, and the highest piece must come first, because a row takes its
    // height from the piece that opens it.
    std::ranges::stable_sort(shapes, {}, [&](const Shape &shape) {
        return std::pair(pageNameOf(job, *shape), -shape->boundingBox().height());
    });
    SawFile file(job, layout);
    float x = 0, y = -kSlabGap;
    QString label;
    bool isRowOpen = false;
    for (const Shape &shape : shapes) {
        const Rect &box = shape->boundingBox();
        const float width = box.width() + kPieceGap;
        const QString page = pageNameOf(job, *shape);
        // The width includes the gap: pieces 300 wide take 310 each, so three reach 930 and a
        // fourth opens a new row. A piece longer than the limit gets a row to itself. isRowOpen
        // makes the first piece open a row whatever its page is called.
        if (!isRowOpen || x + width > kLongestRow || page != label) {
            x = 0;
            // Pieces hang from y. From -40, a piece 60 high moves y to -110 and ends at -50, which
            // leaves the gap to what came before.
            y -= box.height() + kPieceGap;
            isRowOpen = true;
        }
        label = page;
        file.add(*shape, {x, y});
        x += width;
    }
    return file.finish();
}

} // namespace

bool addSawFiles(
    ZipWriter &zip, const QString &folder, const ExportJob &job, const LayoutEntity &layout,
    bool noDimensions, QStringList &missing)
{
    if (layout.slabs.empty())
        return false;
    const QString name = folder + jobFileName(job.job, job.options.fileNameFormat);
    const auto add = [&](const QString &suffix, auto make) {
        const QString path = name + suffix + ".AlphaCam.dxf";
        try {
            // make runs before zip.add is entered, so a drawing that cannot be made adds nothing
            // to the archive.
            zip.add(path, make());
        } catch (const std::exception &error) {
            logException("InternalError", path, error);
            missing << path;
        }
    };
    int number = 0;
    bool hasSlabs = false;
    for (const Slab &slab : layout.slabs) {
        if (slab->isDeleted)
            continue;
        // Counted before the skips below, so the number is the slab's place among those not
        // deleted: if the second of three is empty, the files are _1 and _3.
        ++number;
        if ((noDimensions && slab->isTemplateSlabConfigured()) || slab->shapes.empty())
            continue;
        // Set before the drawing is made, so it stays true even if that fails.
        hasSlabs = true;
        add(QString("_%1_slab_layout").arg(number), [&] {
            SawFile file(job, layout);
            file.add(*slab, {0, 0}, noDimensions);
            return file.finish();
        });
    }
    if (noDimensions)
        return hasSlabs;
    add("_slab_layouts", [&] { return allSlabs(job, layout); });
    if (!layout.unassignedSlabShapes.empty())
        add("_slab_unassigned_layout", [&] { return piecesOnNoSlab(job, layout); });
    return true;
}

ExportedFile sawFiles(const ExportJob &job, std::size_t layout)
{
    ZipWriter zip(ZipWriter::Speed::Fast);
    QStringList missing;
    // With dimensions, false can only mean that the layout has no slabs.
    if (!addSawFiles(zip, {}, job, job.layouts.at(layout), false, missing))
        throw std::runtime_error(textOf("Export_NoSlabs").toStdString());
    return {zip.finish(), missing};
}

} // namespace vardel
