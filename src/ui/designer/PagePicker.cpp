/*
 * Shows a given list of pages and lets some be picked. The picks are kept as row numbers by the
 * base class; picked() turns them into pages and pick() turns pages into rows. setPages() may be
 * called again with another list and then starts without picks.
 */
#include "ui/designer/PagePicker.h"

#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "shapes/NestedPieces.h"
#include "ui/designer/PageListModel.h"

namespace vardel {

DrawingList withOwnPieces(DrawingList pages)
{
    // Pages with own pieces move to the front in their old order, and the rest is cut off: A
    // without, B and C with them give B, C. If none has any, the list stays whole.
    const auto others
        = std::ranges::stable_partition(pages, [](const auto &page) { return hasOwnPieces(page->entity); });
    if (others.begin() != pages.begin())
        pages.erase(others.begin(), pages.end());
    return pages;
}

PagePicker::PagePicker(const DrawingList &pages, bool arePicked)
{
    setPages(pages);
    if (arePicked)
        pickRows(allRows());
}

void PagePicker::setPages(const DrawingList &pages)
{
    beginResetModel();
    _pages = pages;
    endResetModel();
    // Picked rows are numbers into the old list and would now mean other pages.
    pickRows({});
    if (pages.empty() || !pages.back())
        return;
    const SessionEvents &events = pages.back()->job.session.events;
    // Unique, since a second call for the same session would otherwise connect update() twice.
    for (auto signal : {&SessionEvents::drawingChanged, &SessionEvents::drawingThumbnail})
        connect(&events, signal, this, &PagePicker::update, Qt::UniqueConnection);
}

DrawingList PagePicker::picked() const
{
    DrawingList picked;
    for (const int row : pickedRows())
        picked.push_back(_pages[row]);
    return picked;
}

void PagePicker::pick(const DrawingList &pages)
{
    std::vector<int> rows;
    // Pages that are not in the list are skipped.
    for (const auto &page : pages)
        if (const auto found = std::ranges::find(_pages, page); found != _pages.end())
            rows.push_back(int(found - _pages.begin()));
    pickRows(std::move(rows));
}

int PagePicker::rowCount(const QModelIndex &) const
{
    return int(_pages.size());
}

QVariant PagePicker::valueOf(int row, int role) const
{
    return PageListModel::valueOf(*_pages.at(row), role);
}

} // namespace vardel
