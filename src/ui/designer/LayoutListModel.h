#pragma once

#include "session/JobLayouts.h"
#include "ui/designer/PictureList.h"

namespace vardel {

class SessionContext;

// The layouts of the open job, up to date. The one shown is the chosen one.
class LayoutListModel : public PictureList
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
public:
    using PictureList::PictureList;

    void setSession(const std::shared_ptr<SessionContext> &session);
    // As last told to the view; new ones have no id yet.
    const LayoutList &layouts() const { return _layouts; }

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;

private:
    void reload();
    void update(LayoutContext *layout) { updateRow(_layouts, layout); }

    LayoutList _layouts;
    std::shared_ptr<SessionContext> _session;
};

} // namespace vardel
