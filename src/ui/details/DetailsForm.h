#pragma once

#include "ui/details/DetailsField.h"

#include <QAbstractListModel>

namespace vardel {

// A part of the details: the fields of one template with what is stored for them.
class DetailsForm : public DetailsField
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the details have them")
public:
    // stored: null for a new one
    DetailsForm(const QString &category, const DetailsHost &host, const Category *stored = nullptr);

    Category category() const;
    Q_INVOKABLE QString line() const; // tells what is in it now

private:
    Category _category;
};

// Any number of forms of one sort, such as a job's materials.
class DetailsEntries : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the details have them")
    Q_PROPERTY(QString name READ name CONSTANT) // of one
public:
    DetailsEntries(const QString &category, const DetailsHost &host, const std::vector<Category> &stored);

    const QString category;
    QString name() const;
    std::vector<Category> categories() const;
    Q_INVOKABLE void add();
    Q_INVOKABLE void remove(int row);
    Q_INVOKABLE void clear();
    bool check();
    bool isChanged() const; // one of them, or how many there are

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    const DetailsHost _host;
    const std::size_t _countStored;
    std::vector<std::unique_ptr<DetailsForm>> _forms, _removed; // which outlive what shows them
};

} // namespace vardel
