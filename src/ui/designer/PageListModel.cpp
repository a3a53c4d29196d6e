#include "ui/designer/PageListModel.h"

#include "session/DrawingContext.h"
#include "session/JobContext.h"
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
    for (auto signal : {&SessionEvents::drawingChanged, &SessionEvents::drawingThumbnail})
        connect(&events, signal, this, &PageListModel::update);
    connect(&events, &SessionEvents::drawingActivated, this, [this] {
        emit dataChanged(index(0), index(rowCount() - 1), {Current});
    });
}

void PageListModel::reload()
{
    beginResetModel();
    _drawings = _session ? _session->job->drawings() : DrawingList();
    endResetModel();
}

void PageListModel::update(DrawingContext *drawing)
{
    for (int row = 0; row < rowCount(); ++row)
        if (_drawings[row].get() == drawing)
            emit dataChanged(index(row), index(row));
}

int PageListModel::rowCount(const QModelIndex &) const
{
    return int(_drawings.size());
}

QVariant PageListModel::data(const QModelIndex &index, int role) const
{
    const DrawingContext &drawing = *_drawings.at(index.row());
    switch (role) {
    case Name:
        return drawing.entity.displayName();
    case Thumbnail:
        return drawing.thumbnail;
    case Current:
        return _drawings.at(index.row()) == _session->job->drawing();
    case Mark:
        return drawing.entity.isReferenceOnly ? "bookmark"
            : drawing.entity.isCNCSawPage     ? "precision_manufacturing"
                                              : "";
    default:
        return {};
    }
}

QHash<int, QByteArray> PageListModel::roleNames() const
{
    return {{Name, "name"}, {Thumbnail, "thumbnail"}, {Current, "current"}, {Mark, "mark"}};
}

} // namespace vardel
