/*
 * Splits a list of pictures into one filtered model per group name. The pictures stay in the
 * source list: each PictureGroup lets through the rows whose Group role equals its name.
 * PictureGroups listens to the list, gathers the names anew on a change and rebuilds its groups
 * only if the names or their order differ.
 */
#include "ui/designer/PictureGroups.h"

namespace vardel {

PictureGroup::PictureGroup(PictureList &pictures, const QString &name, QObject *parent)
    : QSortFilterProxyModel(parent)
    , _name(name)
{
    setSourceModel(&pictures);
    for (auto signal : {&PictureGroup::rowsInserted, &PictureGroup::rowsRemoved})
        connect(this, signal, this, &PictureGroup::countChanged);
    connect(this, &PictureGroup::modelReset, this, &PictureGroup::countChanged);
}

int PictureGroup::firstChosen() const
{
    for (int row = 0; row < count(); ++row)
        if (index(row, 0).data(PictureList::Chosen).toBool())
            return row;
    return -1;
}

bool PictureGroup::filterAcceptsRow(int row, const QModelIndex &parent) const
{
    return sourceModel()->index(row, 0, parent).data(PictureList::Group).toString() == _name;
}

void PictureGroups::setPictures(PictureList *pictures)
{
    if (pictures == _pictures)
        return;
    // Without this the former list would go on calling update(), which reads the new one.
    if (_pictures)
        _pictures->disconnect(this);
    _pictures = pictures;
    // No names, so replace() does not touch the list, which may be null here.
    replace({});
    if (!pictures)
        return;
    connect(pictures, &PictureList::modelReset, this, &PictureGroups::update);
    connect(pictures, &PictureList::rowsInserted, this, &PictureGroups::update);
    connect(pictures, &PictureList::rowsRemoved, this, &PictureGroups::update);
    connect(pictures, &PictureList::layoutChanged, this, &PictureGroups::update); // sorted anew
    connect(pictures, &PictureList::dataChanged, this, &PictureGroups::update);
    update();
}

QVariantList PictureGroups::groups() const
{
    QVariantList groups;
    for (PictureGroup *group : _groups)
        groups << QVariant::fromValue(group);
    return groups;
}

void PictureGroups::update()
{
    QStringList names;
    // The first row of a name sets its place: rows of groups B, A, B give B, A.
    for (int row = 0; row < _pictures->rowCount(); ++row)
        if (const QString name = _pictures->index(row).data(PictureList::Group).toString();
            !names.contains(name))
            names << name;
    // Equal names keep their models, so a mere change of a thumbnail does not make the views start
    // over.
    if (!std::ranges::equal(names, _groups, {}, {}, &PictureGroup::name))
        replace(names);
}

void PictureGroups::replace(const QStringList &names)
{
    const QList<PictureGroup *> before = std::exchange(_groups, {});
    for (const QString &name : names)
        _groups << new PictureGroup(*_pictures, name, this);
    emit changed();
    for (PictureGroup *group : before) // until now tiles may have shown them
        group->deleteLater();
}

} // namespace vardel
