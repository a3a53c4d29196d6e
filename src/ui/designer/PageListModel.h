#pragma once

#include "session/Designer.h"
#include "ui/designer/Picker.h"

namespace vardel {

class SessionContext;

// Pages with their pictures: those of the open job, in order and up to date.
class PageListModel : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
public:
    using enum Picker::Role;
    using QAbstractListModel::QAbstractListModel;

    void setSession(const std::shared_ptr<SessionContext> &session);
    const DrawingList &pages() const { return _pages; } // as last told to the view
    static QStringList marksOf(const DrawingContext &page); // icons
    Q_INVOKABLE void move(int from, int to); // for the view alone, while the user drags

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return Picker::roles(); }

private:
    void reload();
    void update(DrawingContext *page);

    std::shared_ptr<SessionContext> _session;
    DrawingList _pages;
};

// Pages of which the user picks some in a dialog.
class PagePicker : public Picker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
public:
    PagePicker(const DrawingList &pages, bool arePicked)
        : Picker(int(pages.size()), arePicked)
        , _pages(pages)
    {
    }
    DrawingList picked() const { return pickedOf(_pages); }
    QVariant data(const QModelIndex &index, int role) const override;

private:
    const DrawingList _pages;
};

} // namespace vardel
