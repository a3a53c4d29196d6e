/*
 * Reads the jobs of the list page by page on a worker and turns each answer into row changes that
 * a view can follow. Searching, sorting, reloading and scrolling on all end in read(), which picks
 * offset and limit and later replaces, merges or appends rows. A running request number lets only
 * the latest answer in, and the set of ids mirrors the rows, so that overlapping pages show no job
 * twice. A new filter by itself reads nothing: it waits for the next reading.
 */
#include "ui/home/JobListModel.h"

#include "core/Colors.h"
#include "core/JsonText.h"
#include "session/Services.h"
#include "session/Worker.h"

#include <QPointer>

namespace vardel {

namespace {

// A role's number is Qt::UserRole plus its place in the table below. valueOf() and namesOfRoles()
// both count that way, so a new entry needs nothing else.
struct Role {
    const char *name;
    QVariant (*value)(const JobSummary &);
};
constexpr Role kRoles[] = {
    {"jobId", [](const JobSummary &job) { return QVariant(job.id.toString(QUuid::WithoutBraces)); }},
    {"name", [](const JobSummary &job) { return QVariant(job.name); }},
    {"reference", [](const JobSummary &job) { return QVariant(job.reference); }},
    {"updatedBy", [](const JobSummary &job) { return QVariant(job.updatedByName); }},
    {"updatedAt", [](const JobSummary &job) { return QVariant(timeOf(job.updatedAt)); }},
    {"status", [](const JobSummary &job) { return QVariant(job.jobStatus); }},
    {"statusColor", [](const JobSummary &job) { return QVariant(storedColor(job.jobStatusBgColor)); }},
    {"pageCount", [](const JobSummary &job) { return QVariant(job.drawingCount); }},
    {"isDirty", [](const JobSummary &job) { return QVariant(job.isDirty); }},
    {"isInConflict", [](const JobSummary &job) { return QVariant(job.isPendingMerge); }},
};

struct Answer {
    Response<ListedJobs> jobs;
    Response<int> total;
};

Answer readJobs(const Store &store, const JobFilter &filter, const JobPage &page)
{
    return {jobs::list(store, filter, page), jobs::queryCount(store)};
}

} // namespace

JobListModel::JobListModel(const Services &services, QObject *parent)
    : QAbstractListModel(parent)
    , _services(services)
{
}

void JobListModel::setFilter(JobFilter filter)
{
    // The search is put in before comparing, so a filter that differs in its text alone is no
    // change.
    filter.text = _filter.text;
    if (filter != _filter)
        change(std::move(filter));
}

void JobListModel::restart(JobFilter filter)
{
    change(std::move(filter));
    emit searchChanged(); // also where one is being typed
}

void JobListModel::change(JobFilter filter)
{
    _filter = std::move(filter);
    // Holds until the next reading and forces it to start anew, even if that was asked for as a
    // reload.
    _isFilterNew = true;
    emit filterChanged();
}

void JobListModel::reload()
{
    read(_rows.empty() ? Reading::Anew : Reading::Again);
}

void JobListModel::setSearch(const QString &text)
{
    if (text == _filter.text)
        return;
    JobFilter filter = _filter;
    filter.text = text;
    restart(std::move(filter));
    reload();
}

void JobListModel::sort(Column column)
{
    if (_rows.empty())
        return;
    // Choosing Name twice gives ascending, then descending; a third time ascending again. Another
    // column starts ascending.
    const bool isReversed = column == sortBy() && isAscending();
    _order.sortBy = SortField(column);
    _order.direction = isReversed ? SortDirection::Descending : SortDirection::Ascending;
    emit sortChanged();
    read(Reading::Anew);
}

void JobListModel::read(Reading reading)
{
    // This reading displaces the one under way and must inherit its Anew: a reload during a sort
    // would otherwise merge into rows of the old order.
    if (_reading == Reading::Anew || _isFilterNew)
        reading = Reading::Anew; // what is being read has another order or search than the rows
    _reading = reading;
    _isFilterNew = false;
    start("read job list", [this, reading]() -> QCoro::Task<> {
        const QPointer self(this);
        const int request = ++_lastRequest;
        const Store store = _services.store;
        const JobFilter filter = _filter;
        JobPage page = _order;
        // With 250 rows, Further asks for 100 from offset 250, and Again for all 250 from 0, so
        // that a reload does not shorten the list.
        page.offset = reading == Reading::Further ? rowCount() : 0;
        page.limit = reading == Reading::Again ? std::max(PageSize, rowCount()) : PageSize;
        Answer answer = co_await onWorker(&readJobs, store, filter, page);
        // A dropped answer leaves _reading as it is, since that belongs to the later request by
        // now.
        if (!self || request != _lastRequest)
            co_return;

        _hasFailed = !answer.jobs;
        if (answer.jobs) {
            auto &[rows, found] = *answer.jobs;
            // A full page hints at more. With exactly 200 jobs a third reading comes back empty
            // and ends it.
            _hasMore = int(rows.size()) == page.limit;
            if (reading != Reading::Further || !rows.empty())
                _found = found;
            if (reading == Reading::Anew)
                replace(std::move(rows));
            else if (reading == Reading::Again)
                merge(std::move(rows));
            else
                append(std::move(rows));
        } else {
            _hasMore = false; // until the next reload
            emit failed(answer.jobs.message);
        }
        _total = answer.total.value;
        _isRead = true;
        // Reset after the rows are in: a view that calls readOn() while they are being inserted is
        // refused.
        _reading.reset();
        emit countChanged();
    });
}

void JobListModel::replace(Rows rows)
{
    beginResetModel();
    _rows = std::move(rows);
    _ids.clear();
    for (const JobSummary &row : _rows)
        _ids << row.id;
    endResetModel();
}

// Turns the old rows into the new by single steps; before step i the first i rows are already
// right. From A B C to C D A: B is removed, C moves to the front, D is inserted at 1 and A stays
// at 2. Each id may occur once in the new rows.
void JobListModel::merge(Rows rows)
{
    QSet<QUuid> ids;
    for (const JobSummary &row : rows)
        ids << row.id;
    // From the end, so that a removal does not shift the rows still to be looked at.
    for (int i = rowCount(); i-- > 0;) {
        if (ids.contains(_rows[i].id))
            continue;
        beginRemoveRows({}, i, i);
        _rows.erase(_rows.begin() + i);
        endRemoveRows();
    }
    for (int i = 0; i < int(rows.size()); ++i) {
        // _ids still holds the old rows here, which is how a new job is told from a kept one.
        if (!_ids.contains(rows[i].id)) {
            beginInsertRows({}, i, i);
            _rows.insert(_rows.begin() + i, std::move(rows[i]));
            endInsertRows();
            continue;
        }
        const auto at = _rows.begin() + i;
        const auto old = std::find_if(at, _rows.end(), [&](const auto &row) { return row.id == rows[i].id; });
        if (old != at) {
            beginMoveRows({}, int(old - _rows.begin()), int(old - _rows.begin()), {}, i);
            std::rotate(at, old, old + 1);
            endMoveRows();
        }
        *at = std::move(rows[i]);
    }
    _ids = std::move(ids);
    // Kept rows were overwritten without notice, so the whole range is reported once.
    emit dataChanged(index(0), index(rowCount() - 1));
}

void JobListModel::append(Rows rows)
{
    // Jobs that changed meanwhile may have moved down into this page.
    std::erase_if(rows, [this](const JobSummary &row) { return _ids.contains(row.id); });
    if (rows.empty()) {
        _hasMore = false; // until the reload that follows such changes
        return;
    }
    beginInsertRows({}, rowCount(), rowCount() + int(rows.size()) - 1);
    for (JobSummary &row : rows) {
        _ids << row.id;
        _rows.push_back(std::move(row));
    }
    endInsertRows();
}

void JobListModel::readOn()
{
    if (_hasMore && !_reading)
        read(Reading::Further);
}

// The pointer leads into _rows and does not outlast their next change: copy what is needed before
// a co_await.
const JobSummary *JobListModel::find(QUuid id) const
{
    const auto found
        = std::find_if(_rows.begin(), _rows.end(), [&](const auto &row) { return row.id == id; });
    return found == _rows.end() ? nullptr : &*found;
}

int JobListModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(_rows.size());
}

QVariant JobListModel::data(const QModelIndex &index, int role) const
{
    return index.isValid() ? valueOf(_rows[index.row()], role) : QVariant();
}

QVariant JobListModel::valueOf(const JobSummary &job, int role)
{
    const int number = role - Qt::UserRole;
    return number < 0 || number >= int(std::size(kRoles)) ? QVariant() : kRoles[number].value(job);
}

QHash<int, QByteArray> JobListModel::namesOfRoles()
{
    QHash<int, QByteArray> names;
    for (int i = 0; i < int(std::size(kRoles)); ++i)
        names.insert(Qt::UserRole + i, kRoles[i].name);
    return names;
}

} // namespace vardel
