#pragma once

#include "model/edges/EdgeAdornments.h"

#include <QString>

namespace vardel {

class LayoutEntity;
class Units;

// What the pieces of a layout take. They are those on its slabs and those that lie on none yet. Areas are
// square centimetres.
struct LayoutSummary {
    int shapeCount = 0, slabCount = 0;
    float totalMaterialArea = 0; // of the finished pieces
    float totalArea = 0; // as sawn
    float totalSlabArea = 0;
    float totalYield = 0; // whole per cent of the slabs; 0 without any
    StyleLengths edgeStyleToLinearLength;
    std::vector<std::pair<QString, int>> productMap; // ids of the products with their slabs
    bool allProductsSameSize = true;
    QString slabUsage; // to be read: a line for each product, divided by "\r"
};

// Also writes the size of each product that is used as it is shown.
LayoutSummary summarize(LayoutEntity &layout, const Units &units);

QString layoutOverview(const LayoutEntity &layout); // in one line

} // namespace vardel
