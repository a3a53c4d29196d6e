/*
 * Copies the result of an SQLite statement into memory and fills the members of entities and
 * events from it. Database::query() builds the rows while it holds the mutex; Database::list()
 * reads members from them afterwards, when the statement is gone. The reads look their column up
 * by name through with(), which also logs values of the wrong kind. A DatabaseRow only refers to
 * its DatabaseRows, which must outlive it.
 */
#include "storage/DatabaseRow.h"

#include "core/Logger.h"
#include "model/entities/Entity.h"
#include "model/entities/Event.h"

#include <SQLiteCpp/SQLiteCpp.h>
#include <algorithm>

namespace vardel {

// The values of all rows lie in one flat vector: with 3 columns, row 2 begins at index 6. Without
// any row the columns stay empty, too, which count() takes for 0 rows.
DatabaseRows::DatabaseRows(SQLite::Statement &statement)
{
    while (statement.executeStep()) {
        if (columns.empty()) // the first step can still change them
            for (int i = 0; i < statement.getColumnCount(); ++i)
                columns.push_back(statement.getColumnName(i));
        for (int i = 0; i < int(columns.size()); ++i) {
            const SQLite::Column value = statement.getColumn(i);
            if (value.isNull()) {
                values.emplace_back();
            } else if (value.isInteger()) {
                // Only whole numbers become a qint64. A fraction such as 1.5 goes on as the text
                // "1.5", so that reading it into a number is refused.
                values.emplace_back(qint64(value.getInt64()));
            } else {
                const char *text = value.getText(); // before its size: this may convert the value
                values.emplace_back(QByteArray(text, value.getBytes()));
            }
        }
    }
}

template <class Take> void DatabaseRow::with(const char *column, Take take) const
{
    const auto found = std::find(_rows.columns.begin(), _rows.columns.end(), column);
    if (found == _rows.columns.end())
        return;
    const DatabaseRows::Value &value = _rows.values[_first + size_t(found - _rows.columns.begin())];
    // NULL ends here without a log entry; a value of the wrong kind makes `take` answer false and
    // is logged below.
    if (std::holds_alternative<std::monostate>(value) || take(value))
        return;
    const auto *number = std::get_if<qint64>(&value);
    const QByteArray text = number ? QByteArray::number(*number) : std::get<QByteArray>(value);
    logCritical(
        "Service.Database",
        QStringLiteral("unexpected value in column %1: %2")
            .arg(QLatin1String(column), QString::fromUtf8(text).left(100)));
}

void DatabaseRow::read(const char *column, QByteArray &member) const
{
    with(column, [&](const DatabaseRows::Value &value) {
        const auto *text = std::get_if<QByteArray>(&value);
        if (text)
            member = *text;
        return text != nullptr;
    });
}

void DatabaseRow::read(const char *column, QString &member) const
{
    QByteArray text;
    read(column, text);
    // Null here means that nothing was read. An empty text is not null and does replace the
    // member.
    if (!text.isNull())
        member = QString::fromUtf8(text);
}

void DatabaseRow::read(const char *column, QUuid &member) const
{
    with(column, [&](const DatabaseRows::Value &value) {
        const auto *text = std::get_if<QByteArray>(&value);
        const QUuid id = text ? QUuid::fromString(QLatin1String(*text)) : QUuid();
        // fromString() answers a null id for broken text as well as for the null id itself. Only
        // text that spells the latter out, without braces, is accepted; "abc" is logged.
        if (id.isNull() && (!text || *text != QUuid().toByteArray(QUuid::WithoutBraces)))
            return false;
        member = id;
        return true;
    });
}

void DatabaseRow::read(const char *column, qint64 &member) const
{
    with(column, [&](const DatabaseRows::Value &value) {
        const auto *number = std::get_if<qint64>(&value);
        if (number)
            member = *number;
        return number != nullptr;
    });
}

void DatabaseRow::read(const char *column, int &member) const
{
    // Begins with the member's own value, so that it is written back unchanged when the column
    // yields nothing.
    qint64 number = member;
    read(column, number);
    member = int(number);
}

void DatabaseRow::read(const char *column, bool &member) const
{
    qint64 number = member;
    read(column, number);
    member = number != 0;
}

void readRow(const DatabaseRow &row, Event &event)
{
    row.read("id", event.id);
    row.read("type_id", event.typeId);
    row.read("company_id", event.companyId);
    row.read("entity_id", event.entityId);
    row.read("detail", event.detail);
    row.read("attachment_path", event.attachmentPath);
    row.read("created_at", event.createdAt);
    row.read("created_by", event.createdBy);
}

} // namespace vardel
