/*
 * Mirrors the pages of a session's job as rows of a list, and supplies the values and marks that a
 * page shows. After setSession() the session's signals drive it: added, removed or reordered pages
 * go through reload(), changes of one page through update(). move() reorders the rows during a
 * drag without touching the job, and the next reload() brings both together again.
 */
#include "ui/designer/PageListModel.h"

#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"

namespace vardel {

void PageListModel::setSession(const std::shared_ptr<SessionContext> &session)
{
    if (_session)
        _session->events.disconnect(this);
    _session = session;
    reload();
    if (!session)
        return;
    const SessionEvents &events = session->events;
    for (auto signal : {&SessionEvents::drawingAdded, &SessionEvents::drawingRemoved})
        connect(&events, signal, this, &PageListModel::reload);
    connect(&events, &SessionEvents::jobChanged, this, &PageListModel::reload); // with it their order
    for (auto signal :
         {&SessionEvents::drawingChanged, &SessionEvents::drawingThumbnail,
          &SessionEvents::drawingValidation})
        connect(&events, signal, this, &PageListModel::update);
    connect(&events, &SessionEvents::drawingActivated, this, [this] {
        // Both the page left and the page entered change, so the role is announced for all rows.
        emit dataChanged(index(0), index(rowCount() - 1), {Chosen});
    });
}

// One change is told by several signals, and the view takes its time to make all rows anew.
void PageListModel::reload()
{
    const DrawingList pages = _session ? _session->job->drawings() : DrawingList();
    // The same pages in the same order need no reset, which would make the view build its rows
    // again.
    if (_pages == pages) {
        if (!pages.empty()) // after a drag the view has the order already, but not the new numbers
            emit dataChanged(index(0), index(rowCount() - 1), {Name});
        return;
    }
    beginResetModel();
    _pages = pages;
    endResetModel();
}

void PageListModel::move(int from, int to)
{
    // beginMoveRows() wants the row before which the moved one lands, counted before the move. To
    // bring B of A, B, C, D from 1 to 3 it needs 4, and the result is A, C, D, B. It refuses rows
    // out of range, and then nothing is changed.
    if (from == to || !beginMoveRows({}, from, from, {}, to > from ? to + 1 : to))
        return;
    const auto page = _pages[from];
    _pages.erase(_pages.begin() + from);
    // With the page already taken out, its final row is the right index in both directions.
    _pages.insert(_pages.begin() + to, page);
    endMoveRows();
}

int PageListModel::rowCount(const QModelIndex &) const
{
    return int(_pages.size());
}

bool PageListModel::isInLayout(const DrawingContext &page)
{
    const auto &layout = page.job.layouts().active();
    // Only the active layout counts; a page placed in another one alone gets no mark.
    return layout && layout->entity.isJobDrawingReferencedBySlabShape(page.entity.id);
}

QStringList PageListModel::marksOf(const DrawingContext &page)
{
    QStringList icons;
    if (page.entity.isReferenceOnly)
        icons << "bookmark";
    if (page.entity.isCNCSawPage)
        icons << "precision_manufacturing";
    if (isInLayout(page))
        icons << "nest";
    if (page.hasErrors())
        icons << "error";
    return icons;
}

// Static and taking the page itself, so that PagePicker shows its rows with the same values.
QVariant PageListModel::valueOf(const DrawingContext &page, int role)
{
    switch (role) {
    case ItemId:
        return page.entity.id.toString();
    case Name:
        return page.entity.displayName();
    case Thumbnail:
        return page.thumbnail;
    case Chosen:
        return &page == page.job.drawing().get();
    case Marks:
        return marksOf(page);
    default:
        return {};
    }
}

QVariant PageListModel::data(const QModelIndex &index, int role) const
{
    return valueOf(*_pages.at(index.row()), role);
}

} // namespace vardel
