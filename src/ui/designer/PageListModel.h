#pragma once

#include <QAbstractListModel>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

class DrawingContext;
class SessionContext;

// The pages of the open job with their pictures, in order.
class PageListModel : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
public:
    enum Role { Name = Qt::UserRole, Thumbnail, Current, Mark };
    using QAbstractListModel::QAbstractListModel;

    void setSession(const std::shared_ptr<SessionContext> &session);

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    void reload();
    void update(DrawingContext *drawing);

    std::shared_ptr<SessionContext> _session;
    std::vector<std::shared_ptr<DrawingContext>> _drawings; // as last told to the view
};

} // namespace vardel
