#pragma once

#include "exchange/StyleProposals.h"
#include "exchange/dxf/DxfLayers.h"
#include "session/Designer.h"

#include <QAbstractListModel>
#include <QHash>
#include <QVariant>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

std::vector<int> usedStyles(const DrawingList &pages); // their ids in order, each once

// Edge styles, each with the one that takes its place. What a row shows is what counts.
class StyleMap : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QVariantList choices MEMBER _choices CONSTANT) // maps of id, name and color
    Q_PROPERTY(int includedCount READ includedCount NOTIFY includedChanged)
public:
    // What the view changes are StyleId and Included.
    enum Role { Id = Qt::UserRole, Name, Color, StyleId, StyleName, Included };

    StyleMap(std::shared_ptr<const EdgeStyleSetEntity> styles, std::vector<MappedStyle> rows);

    const std::vector<MappedStyle> &rows() const { return _rows; }
    QHash<int, int> replacements() const; // of styles that do not stay; -1 for those left out
    int includedCount() const { return int(std::ranges::count(_rows, true, &MappedStyle::isIncluded)); }

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void includedChanged();

protected:
    void setRows(std::vector<MappedStyle> rows);

private:
    const std::shared_ptr<const EdgeStyleSetEntity> _styles;
    const QVariantList _choices;
    std::vector<MappedStyle> _rows;
};

// The same for the layers of drawings that come in. One without a style of this set takes the first.
class LayerStyleMap : public StyleMap
{
public:
    LayerStyleMap(std::shared_ptr<const EdgeStyleSetEntity> styles, DxfLayers layers);

    DxfLayers layers() const; // as the user wants them

private:
    const DxfLayers _layers;
};

} // namespace vardel
