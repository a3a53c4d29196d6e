#pragma once

#include "session/Designer.h"

#include <QAbstractListModel>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class SessionContext;

// Pages with their pictures: those of the open job, in order and up to date.
class PageListModel : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
public:
    enum Role { Id = Qt::UserRole, Name, Thumbnail, Current, Marks, Picked };
    using QAbstractListModel::QAbstractListModel;

    void setSession(const std::shared_ptr<SessionContext> &session);
    const DrawingList &pages() const { return _pages; } // as last told to the view
    static bool isInLayout(const DrawingContext &page); // a piece of it lies on a slab
    Q_INVOKABLE void move(int from, int to); // for the view alone, while the user drags
    static QStringList marksOf(const DrawingContext &page); // icons

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

protected:
    DrawingList _pages;

private:
    void reload();
    void update(DrawingContext *page);

    std::shared_ptr<SessionContext> _session;
};

// Pages of which the user picks some in a dialog.
class PagePicker : public PageListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QString title MEMBER title CONSTANT)
    Q_PROPERTY(QString message MEMBER message CONSTANT)
    Q_PROPERTY(QString confirmText MEMBER confirmText CONSTANT)
    Q_PROPERTY(int count READ count CONSTANT)
    Q_PROPERTY(int pickedCount READ pickedCount NOTIFY pickedChanged)
    Q_PROPERTY(bool isConfirmed MEMBER isConfirmed NOTIFY pickedChanged)
public:
    PagePicker(const DrawingList &pages, bool arePicked);

    DrawingList picked() const;
    int count() const { return int(_pages.size()); }
    int pickedCount() const { return int(std::ranges::count(_isPicked, true)); }
    Q_INVOKABLE void toggle(int row);
    Q_INVOKABLE void toggleAll(); // clears if any is picked
    Q_INVOKABLE void pickOnly(int row); // none if there is no such row

    QVariant data(const QModelIndex &index, int role) const override;

    QString title, message, confirmText; // of the dialog
    bool isConfirmed = false; // it was not cancelled

signals:
    void pickedChanged();

private:
    std::vector<bool> _isPicked;
};

} // namespace vardel
