/*
 * Holds the picked rows as a list in the order of picking, answers Chosen from it and leaves the
 * other roles to valueOf(). Each way to pick builds a new list for pickRows(), which stores and
 * announces it.
 */
#include "ui/designer/PicturePicker.h"

#include <numeric>

namespace vardel {

void PicturePicker::toggle(int row)
{
    std::vector<int> rows = _picked;
    // Picking a row again puts it last: 2, 5 becomes 5, then 5, 2.
    if (std::erase(rows, row) == 0)
        rows.push_back(row);
    pickRows(std::move(rows));
}

void PicturePicker::toggleAll()
{
    pickRows(_picked.empty() ? allRows() : std::vector<int>());
}

void PicturePicker::pickOnly(int row)
{
    pickRows(row >= 0 && row < count() ? std::vector{row} : std::vector<int>());
}

void PicturePicker::pickRows(std::vector<int> rows)
{
    _picked = std::move(rows);
    if (count())
        emit dataChanged(index(0), index(count() - 1), {Chosen});
    emit pickedChanged();
}

std::vector<int> PicturePicker::allRows() const
{
    std::vector<int> rows(count());
    std::iota(rows.begin(), rows.end(), 0);
    return rows;
}

QVariant PicturePicker::data(const QModelIndex &index, int role) const
{
    return role == Chosen ? std::ranges::count(_picked, index.row()) > 0 : valueOf(index.row(), role);
}

} // namespace vardel
