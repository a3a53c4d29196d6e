#pragma once

#include "exchange/dxf/DxfDocument.h"
#include "exchange/dxf/DxfLayers.h"
#include "model/elements/Element.h"

#include <QHash>
#include <QMap>
#include <QTransform>
#include <optional>

namespace vardel {

class TextElement;

// How long the units of a file are
struct DxfScale {
    double length = 2.54; // centimetres
    double fontSize = 4.9; // of texts that are one unit high
};

// Turns the entities of one file into elements of a page. It is used for one file only.
class DxfConversion
{
public:
    DxfConversion(
        const DxfDocument &document, const EdgeStyleSetEntity &styles, const DxfLayers &layers,
        DxfScale scale);

    ElementList importEntities(); // on layers that are included; throws when a curve cannot be evaluated
    // The kinds of which drop-ins are made, but for layers that are left out; its texts are put into the
    // description.
    ElementList importForDropIn(QString &description);

    QMap<QString, int> skipped; // what could not be taken over, by kind

private:
    struct Layer { // of an entity, or of the reference that it comes from
        std::string_view name;
        int color = 256; // by layer
    };
    using Curve = std::function<QPointF(double)>;
    struct Place {
        double x, y, weight;
    };

    QTransform toPage();
    void addPlaces(
        std::string_view entities, const QTransform &toFile, int depth, std::size_t bytes, double weight,
        std::vector<Place> &places);
    ElementList convert(
        std::string_view entities, const QTransform &toPage, std::optional<Layer> reference, int depth);
    void convert(
        const DxfEntity &entity, const QTransform &toPage, const Layer &layer, int depth, ElementList &to);
    void add(const ElementPtr &element, ElementList &to);
    ElementList withoutShortOnes(const ElementList &elements);
    void addLine(QPointF start, QPointF end, int edgeStyle, ElementList &to);
    // Part of the ellipse around the centre with these half axes, counter-clockwise
    void addCurve(
        const QTransform &toPage, QPointF center, QPointF major, QPointF minor, double start, double end,
        int edgeStyle, ElementList &to);
    void addPartOfEllipse(
        QPointF center, QPointF width, QPointF height, double start, double sweep, int edgeStyle,
        ElementList &to);
    void addArcsAlong(
        const Curve &at, double from, double end, int edgeStyle, ElementList &to, int depth = 0);
    void addArcThrough(Point start, Point mid, Point end, int edgeStyle, ElementList &to);
    void addSegment(
        const QTransform &toPage, QPointF from, QPointF to, double bulge, int edgeStyle, ElementList &list);
    void addPolyline(const DxfEntity &entity, const QTransform &toPage, int edgeStyle, ElementList &to);
    void addSpline(const DxfEntity &entity, const QTransform &toPage, int edgeStyle, ElementList &to);
    void addText(const DxfEntity &entity, const QTransform &toPage, int edgeStyle, ElementList &to);
    void addParagraphs(const DxfEntity &entity, const QTransform &toPage, int edgeStyle, ElementList &to);
    void addReference(
        const DxfEntity &entity, const QTransform &toPage, const Layer &layer, int depth, ElementList &to);
    void addDimension(const DxfEntity &entity, const QTransform &toPage, ElementList &to);
    void addMeasurement(Point start, Point end, ElementList &to);

    struct NamedLayer {
        const DxfLayerToEdge *listed; // null: it was not analysed
        bool isHidden; // in the file
    };
    const NamedLayer &named(std::string_view name);
    const DxfLayerToEdge *findLayer(std::string_view name) { return named(name).listed; }
    bool shouldImport(std::string_view layer);
    bool isHiddenInBlock(std::string_view layer);
    int edgeStyleOf(const Layer &layer);
    void skip(std::string_view kind) { ++skipped[QString::fromLatin1(kind.data(), qsizetype(kind.size()))]; }

    const DxfDocument &_document;
    const EdgeStyleSetEntity &_styles;
    const DxfScale _scale;
    QHash<QString, const DxfLayerToEdge *> _listed; // by name
    std::unordered_map<std::string_view, NamedLayer> _layersByName; // as the file has them
    std::size_t _elements = 0, _letters = 0, _tags = 0; // made and read so far
};

} // namespace vardel
