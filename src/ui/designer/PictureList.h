#pragma once

#include <QAbstractListModel>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// Pages, layouts or slabs with their pictures, as a PictureGrid shows them.
class PictureList : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("each kind has its own")
public:
    enum Role {
        ItemId = Qt::UserRole,
        Name,
        Thumbnail,
        Chosen,
        Marks,
        Group, // by its name
        MarkUps // of photos
    };
    using QAbstractListModel::QAbstractListModel;

    Q_INVOKABLE int firstChosen() const; // row, or -1
    QHash<int, QByteArray> roleNames() const override;

protected:
    // Tells what is new in the row of this item, if it has one.
    template <class Items, class Item> void updateRow(const Items &items, const Item *item)
    {
        for (int row = 0; row < int(items.size()); ++row)
            if (items[row].get() == item)
                emit dataChanged(index(row), index(row));
    }
};

} // namespace vardel
