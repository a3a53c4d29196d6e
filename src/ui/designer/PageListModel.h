#pragma once

#include "session/Designer.h"
#include "ui/designer/PictureList.h"

namespace vardel {

class SessionContext;

// The pages of the open job, in order and up to date. The one shown is the chosen one.
class PageListModel : public PictureList
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
public:
    using PictureList::PictureList;

    void setSession(const std::shared_ptr<SessionContext> &session);
    const DrawingList &pages() const { return _pages; } // as last told to the view
    static bool isInLayout(const DrawingContext &page); // a piece of it lies on a slab
    static QStringList marksOf(const DrawingContext &page); // icons
    static QVariant valueOf(const DrawingContext &page, int role);
    Q_INVOKABLE void move(int from, int to); // for the view alone, while the user drags

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;

private:
    void reload();
    void update(DrawingContext *page) { updateRow(_pages, page); }

    std::shared_ptr<SessionContext> _session;
    DrawingList _pages;
};

} // namespace vardel
