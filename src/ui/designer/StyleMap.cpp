/*
 * Turns a list of edge styles or DXF layers into rows that a view can edit, and reads the user's
 * choices back from them. StyleMap owns the rows: setData writes a new style or the included flag
 * into a row, and replacements derives the mapping from the rows whenever it is asked.
 * LayerStyleMap makes its rows from layers and later writes them back into a copy of those layers,
 * matching both by position.
 */
#include "ui/designer/StyleMap.h"

#include "core/Colors.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "ui/designer/EdgeStyleChoices.h"

#include <set>

namespace vardel {

std::vector<int> usedStyles(const DrawingList &pages)
{
    std::set<int> ids;
    for (const auto &page : pages)
        for (const int id : page->entity.getAllElementEdgeStyles())
            ids.insert(id);
    return {ids.begin(), ids.end()};
}

StyleMap::StyleMap(std::shared_ptr<const EdgeStyleSetEntity> styles, std::vector<MappedStyle> rows)
    : _styles(std::move(styles))
    , _choices(styleChoices(*_styles))
    , _rows(std::move(rows))
{
}

void StyleMap::setRows(std::vector<MappedStyle> rows)
{
    beginResetModel();
    _rows = std::move(rows);
    endResetModel();
    // A model reset does not notify the includedCount property, which needs its own signal.
    emit includedChanged();
}

QHash<int, int> StyleMap::replacements() const
{
    QHash<int, int> replacements;
    for (const MappedStyle &row : _rows) {
        // A row with id 4 set to style 7 gives 4: 7. Left out, it gives 4: -1 whatever its style,
        // and a row that keeps its own id is absent.
        if (!row.isIncluded)
            replacements[row.id] = -1;
        else if (row.styleId != row.id)
            replacements[row.id] = row.styleId;
    }
    return replacements;
}

int StyleMap::rowCount(const QModelIndex &) const
{
    return int(_rows.size());
}

QVariant StyleMap::data(const QModelIndex &index, int role) const
{
    const MappedStyle &row = _rows.at(index.row());
    switch (role) {
    case Id:
        return row.id;
    case Name:
        return row.name;
    case Color:
        return storedColor(row.color);
    case StyleId:
        return row.styleId;
    case StyleName: // of one that is offered no more, too
        return unmappedStyle(_styles.get(), row.styleId).name;
    case Included:
        return row.isIncluded;
    default:
        return {};
    }
}

bool StyleMap::setData(const QModelIndex &index, const QVariant &value, int role)
{
    MappedStyle &row = _rows.at(index.row());
    if (role == StyleId)
        row.styleId = value.toInt();
    else if (role == Included)
        row.isIncluded = value.toBool();
    else
        return false;
    emit dataChanged(index, index);
    if (role == Included)
        emit includedChanged();
    return true;
}

QHash<int, QByteArray> StyleMap::roleNames() const
{
    return {{Id, "styleOf"},      {Name, "name"},           {Color, "color"},
            {StyleId, "styleId"}, {StyleName, "styleName"}, {Included, "included"}};
}

static std::vector<MappedStyle> rowsOf(const DxfLayers &layers, const EdgeStyleSetEntity &styles)
{
    const auto first = std::ranges::find(styles.styles(), true, &EdgeStyle::isActive);
    std::vector<MappedStyle> rows;
    for (const DxfLayerToEdge &layer : layers) {
        // A layer whose style is not active falls back on the first active one. With no active
        // style at all it keeps its id, and first is not dereferenced.
        const bool isOffered = first == styles.styles().end() || styles.isEdgeStyleActive(layer.edgeStyleId);
        rows.push_back(
            {int(rows.size()), layer.layerName, QColor(layer.layerColor).name(),
             isOffered ? layer.edgeStyleId : first->styleId, layer.included});
    }
    return rows;
}

// The base is built before the members, so rowsOf reads the layers before they are moved into
// _layers.
LayerStyleMap::LayerStyleMap(std::shared_ptr<const EdgeStyleSetEntity> styles, DxfLayers layers)
    : StyleMap(styles, rowsOf(layers, *styles))
    , _layers(std::move(layers))
{
}

DxfLayers LayerStyleMap::layers() const
{
    DxfLayers layers = _layers;
    for (std::size_t i = 0; i < layers.size(); ++i) {
        layers[i].edgeStyleId = rows()[i].styleId;
        layers[i].included = rows()[i].isIncluded;
    }
    return layers;
}

} // namespace vardel
