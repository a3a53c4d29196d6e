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

// The layers on which something lies, with the styles proposed for them
DxfLayers layersOf(const DxfDocument &document, const EdgeStyleSetEntity &styles);
void addLayers(DxfLayers &layers, const DxfLayers &more); // those of another file; equal names are one layer

// For things on layers that were not analysed
int edgeStyleOfUnlistedLayer(const QString &layer, int color, const EdgeStyleSetEntity &styles);

} // namespace vardel
