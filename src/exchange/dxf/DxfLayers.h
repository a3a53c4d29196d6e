#pragma once

#include <QColor>
#include <QString>
#include <vector>

namespace vardel {

class DxfDocument;
struct EdgeStyle;
class EdgeStyleSetEntity;

// Layers of this program's own files
namespace dxfLayers {
inline constexpr char kConstruction[] = "CONSTRUCTION", kDimensions[] = "DIMENSIONS", kText[] = "TEXT",
                      kUnknown[] = "TROVI_BAD_UNKOWN", kGeometry[] = "APS_GEOMETRY",
                      kEdgeStyleLabels[] = "adornment_edgestylelabels", kContinuous[] = "CONTINUOUS";
}

QString cleanLayerName(const QString &name);
QString layerNameOf(const EdgeStyle &style);

// A layer of the files of one import, and what becomes of it
struct DxfLayerToEdge {
    QString layerName;
    int edgeStyleId = 0; // 0: no style was found
    int occurrences = 1; // things that lie on it
    QRgb layerColor = 0;
    bool included = true;
};
using DxfLayers = std::vector<DxfLayerToEdge>;

// Adds the layers on which something lies, and proposes styles for all of them.
void analyzeLayers(DxfLayers &layers, const DxfDocument &document, const EdgeStyleSetEntity &styles);

// For things on layers that were not analysed
int edgeStyleOfUnlistedLayer(const QString &layer, int color, const EdgeStyleSetEntity &styles);

} // namespace vardel
