#pragma once

#include "ui/designer/PictureList.h"

#include <QPointer>
#include <QSortFilterProxyModel>
#include <QVariantList>

namespace vardel {

// The pictures of one group, in their order in the whole list.
class PictureGroup : public QSortFilterProxyModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("see PictureGroups")
    Q_PROPERTY(QString name READ name CONSTANT)
    Q_PROPERTY(int count READ count NOTIFY countChanged)
public:
    PictureGroup(PictureList &pictures, const QString &name, QObject *parent);

    QString name() const { return _name; }
    int count() const { return rowCount(); }
    Q_INVOKABLE int firstChosen() const; // row, or -1
    Q_INVOKABLE int rowInList(int row) const { return mapToSource(index(row, 0)).row(); }

signals:
    void countChanged();

protected:
    bool filterAcceptsRow(int row, const QModelIndex &parent) const override;

private:
    const QString _name;
};

// The groups of a list of pictures, in the order in which the list names them first.
class PictureGroups : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(PictureGroupsModel)
    Q_PROPERTY(vardel::PictureList *pictures READ pictures WRITE setPictures NOTIFY changed)
    Q_PROPERTY(QVariantList groups READ groups NOTIFY changed)
public:
    using QObject::QObject;

    PictureList *pictures() const { return _pictures; }
    void setPictures(PictureList *pictures);
    QVariantList groups() const;

signals:
    void changed();

private:
    void update();
    void replace(const QStringList &names);

    QPointer<PictureList> _pictures;
    QList<PictureGroup *> _groups;
};

} // namespace vardel
