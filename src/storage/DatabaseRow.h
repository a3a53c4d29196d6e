#pragma once

#include <QByteArray>
#include <QString>
#include <QUuid>
#include <type_traits>
#include <variant>
#include <vector>

namespace SQLite {
class Statement;
}

namespace vardel {

class Entity;
struct Event;

// What a query found. Reading members from it can take longer than the query and needs no database any more.
struct DatabaseRows {
    using Value = std::variant<std::monostate, qint64, QByteArray>; // NULL, a whole number, all else as text

    explicit DatabaseRows(SQLite::Statement &statement);
    size_t count() const { return columns.empty() ? 0 : values.size() / columns.size(); }

    std::vector<QByteArray> columns;
    std::vector<Value> values; // row by row
};

// One row of a query. `read` fills a member from the column of that name; the member keeps its value when
// the query has no such column, when it is NULL, or when it holds something else (which is logged).
class DatabaseRow
{
public:
    DatabaseRow(const DatabaseRows &rows, size_t row)
        : _rows(rows)
        , _first(row * rows.columns.size())
    {
    }
    void read(const char *column, QUuid &member) const;
    void read(const char *column, QString &member) const;
    void read(const char *column, QByteArray &member) const; // UTF-8 text
    void read(const char *column, qint64 &member) const;
    void read(const char *column, int &member) const;
    void read(const char *column, bool &member) const; // any number but 0
    template <class Enum, std::enable_if_t<std::is_enum_v<Enum>, int> = 0>
    void read(const char *column, Enum &member) const
    {
        int number = int(member);
        read(column, number);
        member = Enum(number);
    }

private:
    // Calls `take` with the value unless it is missing or NULL; logs when it answers false.
    template <class Take> void with(const char *column, Take take) const;

    const DatabaseRows &_rows;
    const size_t _first;
};

void readRow(const DatabaseRow &row, Entity &entity);
void readRow(const DatabaseRow &row, Event &event);

} // namespace vardel
