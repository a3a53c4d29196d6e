#pragma once

#include "storage/Jobs.h"

#include <QAbstractListModel>
#include <QSet>
#include <QtQml/qqmlregistration.h>

namespace vardel {

struct Services;

// The jobs of the active company as the list shows them. Pages are read on a worker as the view asks for
// them.
class JobListModel : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("The home page has one")
    Q_PROPERTY(int count READ rowCount NOTIFY countChanged) // read so far
    Q_PROPERTY(int found READ found NOTIFY countChanged) // by search and filter
    Q_PROPERTY(int total READ total NOTIFY countChanged)
    Q_PROPERTY(bool isEmpty READ isEmpty NOTIFY countChanged) // for sure: it has been read
    Q_PROPERTY(bool isFiltered READ isFiltered NOTIFY countChanged) // not only searched
    Q_PROPERTY(bool isUnreadable READ isUnreadable NOTIFY countChanged) // not even its first rows can be read
    Q_PROPERTY(QString search READ search WRITE setSearch NOTIFY searchChanged)
    Q_PROPERTY(Column sortBy READ sortBy NOTIFY sortChanged)
    Q_PROPERTY(bool isAscending READ isAscending NOTIFY sortChanged)
public:
    enum Column {
        Name = int(SortField::Name),
        Reference = int(SortField::Reference),
        UpdatedBy = int(SortField::UpdatedBy),
        UpdatedAt = int(SortField::UpdatedAt),
        Status = int(SortField::Status),
        Pages = int(SortField::DrawingCount)
    };
    Q_ENUM(Column)
    static constexpr int PageSize = 100;

    explicit JobListModel(const Services &services, QObject *parent = nullptr);

    const JobFilter &filter() const { return _filter; }
    // Both count from the next reading on. Another company begins anew, without a search.
    void setFilter(JobFilter filter); // all but the search
    void restart(JobFilter filter);
    void reload(); // what changed; rows that stay keep their place in the view
    Q_INVOKABLE void readOn(); // the next page, if there is one
    static QVariant valueOf(const JobSummary &job, int role); // also for other lists of jobs
    static QHash<int, QByteArray> namesOfRoles();
    const JobSummary *find(QUuid id) const; // null when it is not among those read so far

    int found() const { return _found; }
    int total() const { return _total; }
    bool isEmpty() const { return _isRead && _rows.empty(); }
    bool isFiltered() const { return _filter != JobFilter{.text = _filter.text}; }
    bool isUnreadable() const { return isEmpty() && _hasFailed; }
    QString search() const { return _filter.text; }
    void setSearch(const QString &text);
    Column sortBy() const { return Column(_order.sortBy); }
    bool isAscending() const { return _order.direction == SortDirection::Ascending; }
    Q_INVOKABLE void sort(Column column); // again: the other way round

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return namesOfRoles(); }

signals:
    void countChanged();
    void searchChanged();
    void filterChanged(); // or the search
    void sortChanged();
    void failed(const QString &reason);

private:
    using Rows = std::vector<JobSummary>;
    enum class Reading { Anew, Again, Further };
    void change(JobFilter filter);
    void read(Reading reading);
    void replace(Rows rows);
    void merge(Rows rows);
    void append(Rows rows);

    const Services &_services;
    JobFilter _filter;
    JobPage _order;
    Rows _rows;
    QSet<QUuid> _ids; // of the rows
    int _found = 0, _total = 0;
    int _lastRequest = 0; // answers to earlier ones are dropped
    std::optional<Reading> _reading; // going on
    bool _isRead = false, _hasMore = false, _hasFailed = false;
    bool _isFilterNew = false; // the rows are those of another one
};

} // namespace vardel
