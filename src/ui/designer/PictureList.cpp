/*
 * Finds the first chosen row through the subclass's data() and names the roles for QML, so that
 * one grid can show each kind of list.
 */
#include "ui/designer/PictureList.h"

namespace vardel {

int PictureList::firstChosen() const
{
    for (int row = 0; row < rowCount(); ++row)
        if (data(index(row), Chosen).toBool())
            return row;
    return -1;
}

QHash<int, QByteArray> PictureList::roleNames() const
{
    return {{ItemId, "itemId"}, {Name, "name"},   {Thumbnail, "thumbnail"}, {Chosen, "chosen"},
            {Marks, "marks"},   {Group, "group"}, {MarkUps, "markUps"}};
}

} // namespace vardel
