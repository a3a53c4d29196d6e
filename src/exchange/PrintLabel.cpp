/*
 * Gathers the pieces of stone of pages or layouts and makes labels and manifests of them. Pieces
 * are either built from the page and numbered here, or taken from the layout for the saw with the
 * numbers they have there. labelOf fills in what depends on the piece and its page, putOnSlab what
 * depends on the slab. Labels point to pages and products without owning them, so the job and the
 * layout must outlive them.
 */
#include "exchange/PrintLabel.h"

#include "core/Colors.h"
#include "core/TextOf.h"
#include "exchange/Bundles.h"
#include "shapes/NestedPieces.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

using Shape = std::shared_ptr<SlabShapeElement>;

QSizeF labelPageSize(PrintSlabLabelSize size)
{
    // 96 units are an inch: 384 x 288 is 4 x 3 inches, 384 x 72 is 4 x 0.75, and 576 x 384 is 6 x
    // 4.
    switch (size) {
    case PrintSlabLabelSize::Size3x4:
    case PrintSlabLabelSize::Size3x4Remnant:
        return {384, 288};
    case PrintSlabLabelSize::SizeSmallEdge:
        return {384, 72};
    default:
        return {576, 384};
    }
}

static QColor colorOf(const QString &text)
{
    // No colour at all shows as magenta, a text that is no colour as grey, so the two can be told
    // apart.
    if (text.trimmed().isEmpty())
        return Qt::magenta;
    const QColor color = storedColor(text);
    return color.isValid() ? color : QColor(Qt::gray);
}

PickupLocation getJobLocation(const ExportJob &job)
{
    // Takes the first address that has both the job's id and a city. Without a company or such an
    // address, the text says that the place is unknown.
    if (const auto &company = job.store.user->company)
        for (const Address &address : company->addresses)
            if (address.id == job.job.stagingAddressId && !address.city.isNull())
                return {address.city, colorOf(address.color)};
    return {textOf("PrintLabel_UnknownPickupLocation"), QColor(125, 125, 125)};
}

QString PrintLabel::partNumber() const
{
    // Pieces that were never numbered show the kind alone.
    if (totalLabels == 0)
        return partNumberPrefix;
    return QString("%1 %2 of %3")
        .arg(partNumberPrefix, QString::number(currentNumber), QString::number(totalLabels));
}

QString PrintLabel::slabNumber() const
{
    // No number means that no slab was asked for, which differs from the invalid number that
    // stands for a custom slab.
    if (!slabSequence)
        return {};
    return slabSequence == SlabElement::kInvalidSlabSequence ? "Slab Custom"
                                                             : QString("Slab %1").arg(*slabSequence);
}

std::vector<Shape> numberedPieces(const ExportJob &job, const DrawingEntity &drawing)
{
    const std::vector<Shape> pieces = buildShapesForDrawingAdornments(drawing, *job.styles).shapes;
    // One round for each kind, so that they are counted apart: two countertops and a splash get 1
    // of 2, 2 of 2 and 1 of 1.
    for (const bool isBacksplash : {false, true}) {
        const auto isOfKind
            = [isBacksplash](const Shape &piece) { return piece->isBacksplashShape == isBacksplash; };
        const auto total = std::ranges::count_if(pieces, isOfKind);
        int number = 0;
        for (const Shape &piece : pieces)
            if (isOfKind(piece)) {
                // Written into the shared piece itself, where labelOf reads it later.
                piece->partSequence = ++number;
                piece->totalParts = int(total);
            }
    }
    return pieces;
}

QString pageNameOf(const ExportJob &job, const SlabShapeElement &piece)
{
    const DrawingEntity *page = job.findPage(piece.jobDrawingUuid);
    if (!page)
        return {};
    // Copies of a page often keep its name, also mirrored ones.
    const bool isAlone = std::ranges::count(job.pages, page->name, &DrawingEntity::name) == 1;
    // The plain name serves only if no other page has it and it is not blank. Two pages named
    // Kitchen both get their display names.
    return isAlone && !page->name.trimmed().isEmpty() ? page->name : page->displayName();
}

static PrintLabel labelOf(const ExportJob &job, const PickupLocation &location, const Shape &shape)
{
    PrintLabel label;
    // Stays null when the page is gone. The callers that make labels for pieces leave such labels
    // out.
    label.drawing = job.findPage(shape->jobDrawingUuid);
    label.shape = shape;
    label.location = location;
    if (label.drawing)
        label.unit = label.drawing->displayName();
    label.partNumberPrefix = shape->isBacksplashShape ? "Splash" : "Countertop";
    label.currentNumber = shape->partSequence;
    label.totalLabels = shape->totalParts;
    return label;
}

static void putOnSlab(PrintLabel &label, const LayoutEntity &layout, const LayoutEntity::Slab &slab)
{
    // Without a slab the label gets the invalid number and thus reads Slab Custom. Labels that
    // never pass through here keep no number, and slabNumber is empty for them.
    label.slabSequence = slab ? slab->slabSequence : SlabElement::kInvalidSlabSequence;
    if (!slab)
        return;
    label.slab = slab;
    label.product = layout.findSlabProductByUuid(slab->productUuid);
    if (label.product)
        label.materialEdge = label.product->displayName();
}

PrintLabels slabLabels(
    const ExportJob &job, const LayoutEntity &layout, const std::vector<LayoutEntity::Slab> &slabs,
    bool includeUnassignedShapes, PrintSlabLabelSize size)
{
    const PickupLocation location = getJobLocation(job);
    PrintLabels labels;
    // A remnant label belongs to a slab and not to a piece: there is one for each slab given, and
    // the unassigned pieces play no part.
    if (size == PrintSlabLabelSize::Size3x4Remnant) {
        for (const auto &slab : slabs) {
            labels.emplace_back().location = location;
            putOnSlab(labels.back(), layout, slab);
        }
        return labels;
    }
    // Labels come out slab by slab in the order given, with the unassigned pieces last.
    std::vector<Shape> shapes;
    for (const auto &slab : slabs)
        shapes.insert(shapes.end(), slab->shapes.begin(), slab->shapes.end());
    if (includeUnassignedShapes)
        shapes.insert(shapes.end(), layout.unassignedSlabShapes.begin(), layout.unassignedSlabShapes.end());
    for (const Shape &shape : shapes) {
        PrintLabel label = labelOf(job, location, shape);
        if (!label.drawing || shape->isBacksplashShape != (size == PrintSlabLabelSize::Size3x4))
            continue;
        // The list no longer tells which slab a piece came from, so the layout is asked.
        putOnSlab(label, layout, layout.findSlabForShape(*shape));
        labels.push_back(std::move(label));
    }
    return labels;
}

static bool isForBacksplashes(PrintSlabLabelSize size)
{
    return size == PrintSlabLabelSize::Size3x4 || size == PrintSlabLabelSize::SizeSmallEdge;
}

// As the papers of the slabs number them, if the page still draws the pieces that lie there.
static std::vector<Shape> piecesAsNested(const ExportJob &job, const DrawingEntity &page)
{
    const std::size_t index = layoutForSaw(job);
    // An index behind the last layout means that there is none to go by.
    if (index >= job.layouts.size())
        return numberedPieces(job, page);
    const LayoutEntity &layout = job.layouts[index];
    // The numbers of the layout count only while it holds pieces of this page and they still match
    // the drawing. Otherwise the page is built and numbered anew.
    if (!layout.isJobDrawingReferencedBySlabShape(page.id) || !areNestedAsDrawn(layout, page, *job.styles))
        return numberedPieces(job, page);
    std::vector<Shape> pieces;
    const auto add = [&](const std::vector<Shape> &shapes) {
        std::ranges::copy_if(shapes, std::back_inserter(pieces), [&page](const Shape &shape) {
            return shape->jobDrawingUuid == page.id;
        });
    };
    // Slabs first, then the unassigned pieces, and of each only those of this page.
    for (const LayoutEntity::Slab &slab : layout.slabs)
        add(slab->shapes);
    add(layout.unassignedSlabShapes);
    return pieces;
}

std::vector<Shape> piecesForLabels(const ExportJob &job, PrintSlabLabelSize size)
{
    std::vector<Shape> pieces;
    // Goes page by page, so the pieces of one page stay together.
    for (const DrawingEntity &page : job.pages)
        std::ranges::copy_if(
            piecesAsNested(job, page), std::back_inserter(pieces),
            [size](const Shape &piece) { return piece->isBacksplashShape == isForBacksplashes(size); });
    return pieces;
}

PrintLabels drawingShapeLabels(
    const ExportJob &job, const std::vector<Shape> &shapes, PrintSlabLabelSize size)
{
    const PickupLocation location = getJobLocation(job);
    PrintLabels labels;
    for (const Shape &shape : shapes) {
        PrintLabel label = labelOf(job, location, shape);
        // Leaving out a piece does not renumber the others: a label may say 2 of 3 without a label
        // for 1.
        if (label.drawing && shape->isBacksplashShape == isForBacksplashes(size))
            labels.push_back(std::move(label));
    }
    return labels;
}

static void add(PrintLabelManifest &manifest, const Shape &shape, const LayoutEntity::Slab &slab)
{
    PrintLabel label;
    label.shape = shape;
    label.slab = slab;
    (shape->isBacksplashShape ? manifest.printBacksplashes : manifest.printCountertops).push_back(label);
}

PrintLabelManifest jobManifest(const ExportJob &job)
{
    PrintLabelManifest manifest;
    const bool hasOthers = std::ranges::any_of(job.pages, &hasOwnPieces); // then each piece is listed once
    // Pages without pieces of their own count only if no page has any; else the manifest of such a
    // job would be empty.
    for (const DrawingEntity &page : job.pages)
        if (hasOwnPieces(page) || !hasOthers)
            for (const Shape &shape : piecesAsNested(job, page))
                add(manifest, shape, {});
    return manifest;
}

PrintLabelManifest layoutManifest(const LayoutEntity &layout)
{
    PrintLabelManifest manifest;
    // A deleted slab is passed over together with its pieces. Unassigned pieces follow at the end,
    // with no slab in their labels.
    for (const auto &slab : layout.slabs)
        if (!slab->isDeleted)
            for (const Shape &shape : slab->shapes)
                add(manifest, shape, slab);
    for (const Shape &shape : layout.unassignedSlabShapes)
        add(manifest, shape, {});
    return manifest;
}

} // namespace vardel
