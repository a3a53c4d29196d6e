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
    const LayoutList &layouts() const { return _layouts; } // as last told to the view
    static QString idOf(const LayoutContext &layout); // also of one that is not stored yet

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;

private:
    void reload();
    void update(LayoutContext *layout) { updateRow(_layouts, layout); }

    LayoutList _layouts;
    std::shared_ptr<SessionContext> _session;
};

} // namespace vardel
