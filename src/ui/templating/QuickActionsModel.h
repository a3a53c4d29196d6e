#pragma once

#include "ui/templating/TemplatingPageModel.h"

#include <QAbstractListModel>

namespace vardel {

struct QuickAction;
class UserSettings;

// The user's quick actions: buttons that start a command with stored values. Every change is stored at once.
class QuickActionsModel : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(vardel::TemplatingPageModel *page READ page WRITE setPage REQUIRED)
    Q_PROPERTY(bool canAdd READ canAdd NOTIFY canAddChanged) // the running command, as it is set
    Q_PROPERTY(int chosen MEMBER _chosen) // with which the editor opens; -1: none
public:
    enum Role { Name = Qt::UserRole, Icon, EdgeColor, CanStart };
    using QAbstractListModel::QAbstractListModel;

    TemplatingPageModel *page() const { return _page; }
    void setPage(TemplatingPageModel *page);
    bool canAdd() const;

    Q_INVOKABLE void run(int index);
    Q_INVOKABLE void add();
    Q_INVOKABLE void edit(int index); // opens the editor; -1: with none chosen
    Q_INVOKABLE QString nameOf(int index) const; // empty for -1
    Q_INVOKABLE void rename(int index, const QString &name);
    Q_INVOKABLE void move(int from, int to);
    Q_INVOKABLE void remove(int index);
    Q_INVOKABLE void reset(); // asks first

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void canAddChanged();

private:
    UserSettings &user() const;
    std::vector<QuickAction> defaults() const;
    QList<QUuid> ids() const;
    void findNameUnits();
    void open();

    TemplatingPageModel *_page = nullptr;
    int _chosen = -1;
    QList<QUuid> _listed; // when all were listed last
};

} // namespace vardel
