/*
 * Finds the layers used in a DXF file and the edge style that fits each. layersOf counts the
 * entities on each layer and proposes a style by name through StyleNames; addLayers joins such
 * lists from several files. edgeStyleOfUnlistedLayer decides for a single layer by name and color,
 * and always comes to some style, whereas StyleNames answers 0 when nothing fits. Both compare
 * with the name from layerNameOf first, so a layer named like a style's export finds its way back
 * to that style.
 */
#include "exchange/dxf/DxfLayers.h"

#include "core/Logger.h"
#include "exchange/dxf/DxfDocument.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <QHash>
#include <QRegularExpression>

namespace vardel {

namespace {

QString normalized(const QString &name)
{
    return name.toLower().remove(' ');
}

// Of the standard palette
QRgb colorOfIndex(int index)
{
    static constexpr QRgb kFirst[] = {0xff000000, 0xffff0000, 0xffffff00, 0xff00ff00, 0xff00ffff,
                                      0xff0000ff, 0xffff00ff, 0xffffffff, 0xff808080, 0xffc0c0c0};
    static constexpr int kGreys[] = {51, 91, 132, 173, 214, 255};
    static constexpr int kValues[] = {255, 189, 129, 104, 79}; // each twice: full, and paler
    // Indices outside the palette become white, which also keeps the table lookups below within
    // bounds.
    if (index < 0 || index > 255)
        return kFirst[7];
    if (index < 10)
        return kFirst[index];
    if (index >= 250)
        return qRgb(kGreys[index - 250], kGreys[index - 250], kGreys[index - 250]);
    // From 10 on, each ten share a hue and the last digit sets the shade. 35 has hue (3 - 1) * 15
    // = 30, is pale as 5 is odd, and has the value kValues[2] = 129. The last hue, for 240 to 249,
    // is 345.
    const int shade = index % 10;
    return QColor::fromHsv((index / 10 - 1) * 15, shade % 2 ? 85 : 255, kValues[shade / 2]).rgb();
}

const EdgeStyle *findExported(const EdgeStyleSetEntity &styles, const QString &layer)
{
    for (const EdgeStyle &style : styles.styles()) {
        if (layerNameOf(style).compare(layer, Qt::CaseInsensitive) == 0)
            return &style;
    }
    return nullptr;
}

// By what a layer's name is compared with the styles; files may have very many layers.
class StyleNames
{
public:
    // Prepares the names once, so that match needn't clean and fold those of all styles again for
    // each layer.
    explicit StyleNames(const EdgeStyleSetEntity &styles)
    {
        for (const EdgeStyle &style : styles.styles())
            _styles.push_back(
                {style.styleId, layerNameOf(style).toCaseFolded(),
                 style.isActive ? normalized(style.name) : QString(),
                 style.import.dxfLayerNames + QStringList(style.export_.dxfLayerName)});
    }
    // The stages go from sure to vague: the export name, the style's own name, then an import name
    // within the layer's. The first style that passes a stage wins, and 0 means none.
    int match(const QString &layer) const
    {
        if (layer.isEmpty())
            return 0;
        const auto find = [this](auto test) {
            const auto style = std::ranges::find_if(_styles, test);
            return style == _styles.end() ? nullptr : &*style;
        };
        const QString folded = layer.toCaseFolded(), key = normalized(layer);
        if (const Names *style = find([&](const Names &s) { return s.exported == folded; }))
            return style->id;
        // For CUT_Polished the names tried are cut_polished, cut and polished, in this order. An
        // earlier part goes before a later one, whatever the order of the styles.
        QStringList names{key};
        names += key.split('_');
        // A name such as A__B has an empty part, and styles that are not active have an empty own
        // name. Without the check for empty names these two would match.
        for (const QString &name : names)
            if (const Names *style = find([&](const Names &s) { return !name.isEmpty() && s.own == name; }))
                return style->id;
        const Names *style = find([&](const Names &s) {
            return std::ranges::any_of(
                s.imported, [&key](const QString &name) { return !name.isEmpty() && key.contains(name); });
        });
        return style ? style->id : 0;
    }

private:
    struct Names {
        int id;
        QString exported, own; // own: only while it is active
        QStringList imported;
    };
    std::vector<Names> _styles;
};

} // namespace

QString cleanLayerName(const QString &name)
{
    // Each forbidden character becomes one underscore: Edge 1/2 turns into Edge 1_2. Different
    // names can thus end up the same.
    static const QRegularExpression forbidden(R"([<>/\\";:?*|,='\x00-\x1f])");
    return QString(name).replace(forbidden, "_");
}

QString layerNameOf(const EdgeStyle &style)
{
    // Only a null export name gives way to the style's name; one that is set but empty is used as
    // it is.
    return cleanLayerName(style.export_.dxfLayerName.isNull() ? style.name : style.export_.dxfLayerName);
}

DxfLayers layersOf(const DxfDocument &document, const EdgeStyleSetEntity &styles)
{
    // The keys are views that are kept after the visit ends, so document must live until the names
    // are decoded. Spellings that differ in case are counted apart. The map has no order of its
    // own, hence the list beside it, by first appearance.
    std::unordered_map<std::string_view, int> counts;
    std::vector<std::string_view> order;
    DxfDocument::forEach(document.entities(), [&](const DxfEntity &entity) {
        const DxfTag *layer = entity.find(8);
        if (layer && counts[layer->text]++ == 0)
            order.push_back(layer->text);
    });
    const StyleNames names(styles);
    DxfLayers layers;
    for (const std::string_view text : order) {
        const QString name = document.decode(text);
        if (name.startsWith("adornment_") || name.startsWith(dxfLayers::kDimensions))
            continue;
        DxfLayerToEdge layer{.layerName = name, .occurrences = counts[text]};
        // A layer that entities name but the file's table lacks keeps the defaults for color and
        // inclusion.
        if (const DxfDocument::Layer *known = document.findLayer(text)) {
            layer.layerColor = colorOfIndex(known->color);
            layer.included = !known->isHidden;
        }
        layer.edgeStyleId = names.match(name);
        layers.push_back(std::move(layer));
    }
    return layers;
}

void addLayers(DxfLayers &layers, const DxfLayers &more)
{
    QHash<QString, std::size_t> places;
    // Indices, not pointers, because push_back may move the entries of layers.
    for (std::size_t i = 0; i < layers.size(); ++i)
        places[layers[i].layerName] = i;
    for (const DxfLayerToEdge &layer : more) {
        const auto place = places.find(layer.layerName);
        if (place == places.end()) {
            // The size before push_back is the index of the new entry. Noting it here also joins
            // names that come twice within more.
            places[layer.layerName] = layers.size();
            layers.push_back(layer);
            continue;
        }
        // Counts of 3 and 4 make 7, and a layer shown in one file is included though hidden in
        // another. The style proposed first stays, while the last known color wins.
        DxfLayerToEdge &same = layers[*place];
        same.occurrences += layer.occurrences;
        same.included |= layer.included;
        if (layer.layerColor)
            same.layerColor = layer.layerColor;
    }
}

int edgeStyleOfUnlistedLayer(const QString &layer, int color, const EdgeStyleSetEntity &styles)
{
    if (const EdgeStyle *exported = findExported(styles, layer))
        return exported->styleId;
    // Numbers outside this range are not looked up, so a style with index 0 is never found by
    // color.
    if (color >= 1 && color <= 255) {
        const auto style = std::ranges::find(
            styles.styles(), color, [](const EdgeStyle &s) { return s.export_.dxfColorIndex; });
        if (style != styles.styles().end())
            return style->styleId;
    }
    if (const EdgeStyle *style = styles.findByName(layer))
        return style->styleId;
    using Finder = const EdgeStyle &(EdgeStyleSetEntity::*)() const;
    // Names must match exactly, upper and lower case included. The table holds getters instead of
    // styles, so that one static copy serves every style set.
    static const QHash<QString, Finder> known{
        {"adornment_area", &EdgeStyleSetEntity::getReferenceEdgeStyle},
        {"adornment_angles", &EdgeStyleSetEntity::getReferenceEdgeStyle},
        {"adornment_linear", &EdgeStyleSetEntity::getReferenceEdgeStyle},
        {"adornment_dimensions", &EdgeStyleSetEntity::getReferenceEdgeStyle},
        {"adornment_radius", &EdgeStyleSetEntity::getReferenceEdgeStyle},
        {"BLACK_BLACK", &EdgeStyleSetEntity::getSeamEdgeStyle},
        {"BLACK_MISC_", &EdgeStyleSetEntity::getSeamEdgeStyle},
        {"BLACK_TEXT__DIMENSIONS_AND_SEAM", &EdgeStyleSetEntity::getTextEdgeStyle},
        {"GREEN_GREEN", &EdgeStyleSetEntity::getFinishedStyle},
        {"FINISHED_EDGE", &EdgeStyleSetEntity::getFinishedStyle},
        {"RED_RED", &EdgeStyleSetEntity::getUnfinishedStyle}};
    // A name that is not in the table gives a null getter. It is logged, and the reference style
    // is used.
    const Finder find = known.value(layer);
    if (!find)
        logInfo("InternalError", "Unknown Dxf Layer Value: " + layer);
    return (styles.*(find ? find : &EdgeStyleSetEntity::getReferenceEdgeStyle))().styleId;
}

} // namespace vardel
