#pragma once

#include <QList>
#include <QString>

namespace vardel {

class FieldArchive;

// What an edge is; bits of EdgeStyle::edgeType.
enum EdgeCharacteristic : int {
    kDropin = 0x1,
    kText = 0x2,
    kMeasurement = 0x4,
    kSplash = 0x8,
    kDrillHole = 0x10,
    kSeam = 0x20,
    kMitered = 0x40,
    kCutout = 0x80,
    kReference = 0x10000,
    kUnfinished = 0x20000,
    kFinished = 0x40000
};

struct EdgeStroke {
    void fields(FieldArchive &ar);

    QString style; // "continuous", "dashed", ...
    float width = 0;
    QList<float> pattern; // dash and gap lengths
};

struct EdgeRendering {
    void fields(FieldArchive &ar);

    EdgeStroke stroke;
    bool showEdgeLabel = false;
};

struct EdgeSlabLayout {
    void fields(FieldArchive &ar);

    float gap = 0; // only stored
    float kerf = 0; // the room between pieces on a slab
    float offset = 0; // the stone that the saw leaves on an edge
};

struct EdgeImport {
    void fields(FieldArchive &ar);

    QStringList dxfLayerNames; // whose lines take this style
};

struct EdgeExport {
    void fields(FieldArchive &ar);

    QString dxfLayerName;
    int dxfColorIndex = 0;
};

// How an edge of the countertop is finished, drawn, cut and exchanged.
struct EdgeStyle {
    void fields(FieldArchive &ar);
    bool is(EdgeCharacteristic characteristic) const { return (edgeType & characteristic) != 0; }
    QString displayShortName() const { return rendering.showEdgeLabel ? shortName : QString(""); }
    bool internalOnly() const { return is(kMeasurement) || is(kText); }

    int styleId = 0;
    QString name, shortName;
    int edgeType = 0;
    QString color; // "#" and alpha, red, green, blue in hexadecimal digits
    EdgeRendering rendering;
    EdgeSlabLayout slabLayout;
    EdgeImport import;
    EdgeExport export_;
    bool isActive = false;
};

// A style of old job files.
struct EdgeStyleModel {
    void fields(FieldArchive &ar);
    QString colorText() const; // of its components
    void copyTo(EdgeStyle &style) const; // what it knows of one

    int styleId = 0;
    QString name, shortName, localizationName;
    QString color; // repeats the four components
    int colorAlpha = 255, colorRed = 0, colorGreen = 0, colorBlue = 0;
    int dxfIndex = 0;
    float edgeOffset = 0, cutterKerf = 0;
    bool isActive = true;
};

} // namespace vardel
