/*
 * Mirrors the layouts of a session's job as rows of a list. setSession() moves the connections
 * from the old session to the new one; from then on added or removed layouts rebuild all rows,
 * while a changed layout or a new thumbnail updates a single row. data() reads the layouts
 * themselves, so _layouts only settles which there are and in what order.
 */
#include "ui/designer/LayoutListModel.h"

#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"

namespace vardel {

void LayoutListModel::setSession(const std::shared_ptr<SessionContext> &session)
{
    // Others may keep the old session alive, and its signals would still reach this model.
    if (_session)
        _session->events.disconnect(this);
    _session = session;
    reload();
    if (!session)
        return;
    const SessionEvents &events = session->events;
    for (auto signal : {&SessionEvents::layoutAdded, &SessionEvents::layoutRemoved})
        connect(&events, signal, this, &LayoutListModel::reload);
    connect(&events, &SessionEvents::layoutChanged, this, &LayoutListModel::update);
    connect(&events, &SessionEvents::layoutThumbnail, this, &LayoutListModel::update);
    connect(&events, &SessionEvents::layoutActivated, this, [this] {
        // The row chosen before changes as well as the new one, so the role is announced for all.
        emit dataChanged(index(0), index(rowCount() - 1), {Chosen});
    });
}

void LayoutListModel::reload()
{
    beginResetModel();
    _layouts = _session ? _session->job->layouts().list() : LayoutList();
    endResetModel();
    // Asked for after the reset, so that a thumbnail that is ready finds its row.
    for (const auto &layout : _layouts)
        if (layout->thumbnail.isNull())
            layout->updateThumbnail();
}

QString LayoutListModel::idOf(const LayoutContext &layout)
{
    // The address tells layouts apart only while they live, so the id must not be stored.
    return QString::number(quintptr(&layout));
}

int LayoutListModel::rowCount(const QModelIndex &) const
{
    return int(_layouts.size());
}

QVariant LayoutListModel::data(const QModelIndex &index, int role) const
{
    const LayoutContext &layout = *_layouts.at(index.row());
    switch (role) {
    case ItemId:
        return idOf(layout);
    case Name:
        return layout.entity.name;
    case Thumbnail:
        return layout.thumbnail;
    case Chosen:
        return &layout == layout.job.layouts().active().get();
    case Marks:
        return QStringList();
    default:
        return {};
    }
}

} // namespace vardel
