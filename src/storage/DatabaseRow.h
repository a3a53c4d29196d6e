#pragma once

#include <QByteArray>
#include <QString>
#include <QUuid>
#include <type_traits>
#include <vector>

namespace SQLite {
class Statement;
}

namespace vardel {

class Entity;
struct Event;

// One row of a query. `read` fills a member from the column of that name; the member keeps its value when
// the query has no such column, when it is NULL, or when it holds something else (which is logged).
class DatabaseRow
{
public:
    explicit DatabaseRow(SQLite::Statement &statement);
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
    // Calls `take` with the column unless it is missing or NULL; logs when it answers false.
    template <class Take> void with(const char *column, Take take) const;

    SQLite::Statement &_statement;
    std::vector<const char *> _columns;
};

void readRow(const DatabaseRow &row, Entity &entity);
void readRow(const DatabaseRow &row, Event &event);

} // namespace vardel
