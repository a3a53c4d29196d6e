/*
 * Keeps one flag for each row, fixed in number from construction, and reports changes twice: to
 * the views through the Picked role, and to the dialog through pickedChanged().
 */
#include "ui/designer/Picker.h"

namespace vardel {

QHash<int, QByteArray> Picker::roles()
{
    return {{Id, "pageId"},       {Name, "name"},   {Thumbnail, "thumbnail"},
            {Current, "current"}, {Marks, "marks"}, {Picked, "picked"}};
}

void Picker::toggle(int row)
{
    _isPicked.at(std::size_t(row)) = !isPicked(row);
    emit dataChanged(index(row), index(row), {Picked});
    emit pickedChanged();
}

void Picker::pickOnly(int row)
{
    // Toggles only rows whose flag has to change, so picking the sole picked row again signals
    // nothing.
    for (int i = 0; i < count(); ++i)
        if (isPicked(i) != (i == row))
            toggle(i);
}

void Picker::toggleAll()
{
    _isPicked.assign(_isPicked.size(), pickedCount() == 0);
    emit dataChanged(index(0), index(count() - 1), {Picked});
    emit pickedChanged();
}

} // namespace vardel
