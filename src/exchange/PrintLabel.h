#pragma once

#include "exchange/ExportJob.h"

#include <QColor>
#include <QDate>
#include <QSizeF>
#include <optional>

namespace vardel {

enum class PrintSlabLabelSize {
    Size4x6, // countertops
    Size3x4, // backsplashes
    Size3x4Remnant, // what is left of a slab
    SizeSmallEdge // sticks on the edge of a piece
};
QSizeF labelPageSize(PrintSlabLabelSize size); // in 1/96 inch

// Where the customer's stone is picked up.
struct PickupLocation {
    QString text;
    QColor color;
};
PickupLocation getJobLocation(const ExportJob &job);

// What the shop reads on one piece of stone.
struct PrintLabel {
    QString partNumber() const; // "Countertop 2 of 3", without a number until it has lain on a slab
    QString slabNumber() const; // empty for pieces of pages, which may lie on any slab or on none

    const DrawingEntity *drawing = nullptr; // null: its page is gone, or it is a remnant
    std::shared_ptr<const SlabElement> slab; // null: on none
    std::shared_ptr<const SlabShapeElement> shape; // null: a remnant
    const SlabProduct *product = nullptr; // of the slab
    PickupLocation location;
    QString unit; // the page's name
    QString materialEdge;
    QString partNumberPrefix;
    std::optional<int> slabSequence;
    int currentNumber = 0, totalLabels = 0; // among the pieces of its kind
    QString scanCode; // empty: the text that all labels share
    QString notes;
    QDate datePrinted = QDate::currentDate();
};
using PrintLabels = std::vector<PrintLabel>;

struct PrintLabelManifest {
    PrintLabels printCountertops, printBacksplashes;
};

// The pieces of a page, numbered among those of their kind. Lines for reference make none.
std::vector<std::shared_ptr<SlabShapeElement>> numberedPieces(
    const ExportJob &job, const DrawingEntity &drawing);

// The name of the page that a piece comes from; empty when it is gone
QString pageNameOf(const ExportJob &job, const SlabShapeElement &piece);

PrintLabels slabLabels(
    const ExportJob &job, const LayoutEntity &layout, const std::vector<LayoutEntity::Slab> &slabs,
    bool includeUnassignedShapes, PrintSlabLabelSize size);
// The pieces of all pages that get such a label
std::vector<std::shared_ptr<SlabShapeElement>> piecesForLabels(const ExportJob &job, PrintSlabLabelSize size);
PrintLabels drawingShapeLabels(
    const ExportJob &job, const std::vector<std::shared_ptr<SlabShapeElement>> &shapes,
    PrintSlabLabelSize size);

PrintLabelManifest jobManifest(const ExportJob &job);
PrintLabelManifest layoutManifest(const LayoutEntity &layout);

} // namespace vardel
