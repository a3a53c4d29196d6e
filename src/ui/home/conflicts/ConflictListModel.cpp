/*
 * Presents conflicts as a flat list in which each type has a header followed by its conflicts,
 * unless it is folded. The rows refer to conflicts by index, so replacing or removing conflicts
 * has to be followed by a rebuild, while folding and deciding leave the indexes valid. The current
 * conflict is remembered by id and therefore survives folding and rebuilding. Decisions are kept
 * in the conflicts themselves, from where the dialog takes them for storing.
 */
#include "ui/home/conflicts/ConflictListModel.h"

#include "core/TextOf.h"

namespace vardel {

namespace {

enum Role { IsHeader = Qt::UserRole, Text, Note, Count, IsFolded, IsDecided };

// Indexed by conflict type, so the order must follow that enum. The assertion below checks only
// the number of entries.
constexpr const char *kHeaders[]
    = {"Conflicts_Jobs", "Conflicts_Drawings", "Conflicts_Layouts", "Conflicts_Details", "Conflicts_Photos"};
static_assert(std::size(kHeaders) == int(EntityConflictType::Attachment) + 1);

} // namespace

void ConflictListModel::reset(std::vector<EntityConflict> conflicts)
{
    // Sorting by type is what lets rebuild make one header per type. Within a type the page number
    // decides, and equal ones keep their incoming order: drawing 2, job, drawing 1 become job,
    // drawing 1, drawing 2.
    std::ranges::stable_sort(conflicts, {}, [](const EntityConflict &conflict) {
        return std::pair(conflict.type, conflict.pageNumber);
    });
    _conflicts = std::move(conflicts);
    _isFolded.fill(false);
    _current = _conflicts.empty() ? QUuid() : _conflicts.front().id;
    rebuild();
}

void ConflictListModel::remove(const QList<QUuid> &ids)
{
    std::erase_if(_conflicts, [&ids](const EntityConflict &conflict) { return ids.contains(conflict.id); });
    // The current conflict stays if it was not removed; otherwise the first one left takes its
    // place.
    if (!current())
        _current = _conflicts.empty() ? QUuid() : _conflicts.front().id;
    rebuild();
}

void ConflictListModel::rebuild()
{
    beginResetModel();
    _rows.clear();
    for (int i = 0; i < total(); ++i) {
        const EntityConflictType type = _conflicts[i].type;
        // A header is added whenever the type changes. It also stays the last row while its type
        // is folded, so three folded drawings give one row, not three headers.
        if (_rows.empty() || _rows.back().type != type)
            _rows.push_back({type});
        if (!_isFolded[int(type)])
            _rows.push_back({type, i});
    }
    endResetModel();
    emit changed();
    // Sent even if the same conflict is still current, which makes the dialog compare it again.
    emit currentChanged();
}

void ConflictListModel::activate(int row)
{
    if (row < 0 || row >= rowCount())
        return;
    if (_rows[row].conflict < 0)
        return toggle(row);
    const QUuid id = _conflicts[_rows[row].conflict].id;
    // Choosing the current conflict again would only start a needless comparison.
    if (id == _current)
        return;
    _current = id;
    emit currentChanged();
    emit changed(); // the decision shown is another one's
}

void ConflictListModel::toggle(int header)
{
    const EntityConflictType type = _rows[header].type;
    std::vector<Row> rows;
    for (int i = 0; i < total(); ++i)
        if (_conflicts[i].type == type)
            rows.push_back({type, i});
    bool &isFolded = _isFolded[int(type)];
    // A header at row 2 with three conflicts covers rows 3 to 5. There is at least one, since
    // headers exist only for types that have conflicts.
    const int first = header + 1, last = header + int(rows.size());
    if (isFolded) {
        beginInsertRows({}, first, last);
        _rows.insert(_rows.begin() + first, rows.begin(), rows.end());
        isFolded = false;
        endInsertRows();
    } else {
        // Qt needs the range announced before the rows change, and its last row is inclusive,
        // whereas erase wants the position after it.
        beginRemoveRows({}, first, last);
        _rows.erase(_rows.begin() + first, _rows.begin() + last + 1);
        isFolded = true;
        endRemoveRows();
    }
    emit dataChanged(index(header), index(header), {IsFolded});
    emit changed();
}

void ConflictListModel::choose(Choice choice)
{
    // The decision goes to the current conflict, even if its row is folded away. The cast needs
    // both enums to use the same values.
    const auto chosen = std::ranges::find(_conflicts, _current, &EntityConflict::id);
    if (chosen == _conflicts.end() || (Resolution(choice) == Resolution::KeepBoth && !canKeepBoth()))
        return;
    chosen->resolution = Resolution(choice);
    tellAll();
}

void ConflictListModel::chooseAll(Choice choice)
{
    // Goes over the conflicts instead of the rows, so folded ones are decided too.
    for (EntityConflict &conflict : _conflicts)
        conflict.resolution = Resolution(choice);
    tellAll();
}

void ConflictListModel::tellAll()
{
    // Without rows there would be no valid index to report.
    if (!_rows.empty())
        emit dataChanged(index(0), index(rowCount() - 1), {Note, IsDecided});
    emit changed();
}

// Null if the list is empty. The pointer leads into the vector, so it must not be kept across
// changes of the list.
const EntityConflict *ConflictListModel::current() const
{
    const auto found = std::ranges::find(_conflicts, _current, &EntityConflict::id);
    return found == _conflicts.end() ? nullptr : &*found;
}

int ConflictListModel::openCount() const
{
    return int(std::ranges::count(_conflicts, Resolution::None, &EntityConflict::resolution));
}

// Gives -1 also when the current conflict exists but its type is folded, since it then has no row.
int ConflictListModel::currentRow() const
{
    const auto isCurrent
        = [this](const Row &row) { return row.conflict >= 0 && _conflicts[row.conflict].id == _current; };
    const auto found = std::ranges::find_if(_rows, isCurrent);
    return found == _rows.end() ? -1 : int(found - _rows.begin());
}

ConflictListModel::Choice ConflictListModel::resolution() const
{
    const EntityConflict *conflict = current();
    return conflict ? Choice(conflict->resolution) : Open;
}

bool ConflictListModel::canKeepBoth() const
{
    const EntityConflict *conflict = current();
    return conflict && conflict->canKeepBoth();
}

QString ConflictListModel::consequence() const
{
    const EntityConflict *conflict = current();
    if (!conflict)
        return {};
    const Resolution resolution = conflict->resolution;
    const EntityConflictType type = conflict->type;
    // The text for layouts serves every type other than drawings.
    if (resolution == Resolution::KeepBoth)
        return textOf(
            type == EntityConflictType::Drawing ? "Conflicts_BecomesPage" : "Conflicts_BecomesLayout");
    if (resolution == Resolution::KeepCloud && type == EntityConflictType::Job && conflict->isDeletion)
        return textOf("Conflicts_JobGoes");
    return {};
}

int ConflictListModel::rowCount(const QModelIndex &parent) const
{
    // A flat list has no children, so a valid parent has to report zero rows.
    return parent.isValid() ? 0 : int(_rows.size());
}

QVariant ConflictListModel::data(const QModelIndex &index, int role) const
{
    const Row &row = _rows.at(index.row());
    const bool isHeader = row.conflict < 0;
    const EntityConflict conflict = isHeader ? EntityConflict() : _conflicts[row.conflict];
    switch (role) {
    case IsHeader:
        return isHeader;
    case Text:
        return isHeader ? textOf(kHeaders[int(row.type)]) : conflict.displayName;
    case Note:
        return isHeader ? QString() : textOf(textKey(conflict.resolution));
    case Count:
        // Counts conflicts instead of rows, so the number stays right while the type is folded.
        return int(std::ranges::count(_conflicts, row.type, &EntityConflict::type));
    case IsFolded:
        return _isFolded[int(row.type)];
    case IsDecided:
        return conflict.resolution != Resolution::None;
    default:
        return {};
    }
}

QHash<int, QByteArray> ConflictListModel::roleNames() const
{
    return {{IsHeader, "isHeader"}, {Text, "text"},         {Note, "note"},
            {Count, "count"},       {IsFolded, "isFolded"}, {IsDecided, "isDecided"}};
}

} // namespace vardel
