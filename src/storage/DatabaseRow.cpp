#include "storage/DatabaseRow.h"

#include "core/Logger.h"
#include "model/entities/Entity.h"
#include "model/entities/Event.h"

#include <SQLiteCpp/SQLiteCpp.h>
#include <cstring>

namespace vardel {

DatabaseRow::DatabaseRow(SQLite::Statement &statement)
    : _statement(statement)
{
    for (int i = 0; i < statement.getColumnCount(); ++i)
        _columns.push_back(statement.getColumnName(i));
}

template <class Take> void DatabaseRow::with(const char *column, Take take) const
{
    for (size_t i = 0; i < _columns.size(); ++i) {
        if (std::strcmp(_columns[i], column) != 0)
            continue;
        const SQLite::Column value = _statement.getColumn(int(i));
        if (!value.isNull() && !take(value))
            logCritical(
                "Service.Database",
                QStringLiteral("unexpected value in column %1: %2")
                    .arg(QLatin1String(column), QString::fromUtf8(value.getText()).left(100)));
        return;
    }
}

void DatabaseRow::read(const char *column, QByteArray &member) const
{
    with(column, [&](const SQLite::Column &value) {
        if (!value.isText())
            return false;
        const char *text = value.getText(); // before its size: this may convert the value
        member = QByteArray(text, value.getBytes());
        return true;
    });
}

void DatabaseRow::read(const char *column, QString &member) const
{
    QByteArray text;
    read(column, text);
    if (!text.isNull())
        member = QString::fromUtf8(text);
}

void DatabaseRow::read(const char *column, QUuid &member) const
{
    with(column, [&](const SQLite::Column &value) {
        const QByteArray text = value.getText();
        const QUuid id = QUuid::fromString(QLatin1String(text));
        if (id.isNull() && text != QUuid().toByteArray(QUuid::WithoutBraces))
            return false;
        member = id;
        return true;
    });
}

void DatabaseRow::read(const char *column, qint64 &member) const
{
    with(column, [&](const SQLite::Column &value) {
        if (!value.isInteger())
            return false;
        member = value.getInt64();
        return true;
    });
}

void DatabaseRow::read(const char *column, int &member) const
{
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

void readRow(const DatabaseRow &row, Entity &entity)
{
    row.read("id", entity.id);
    row.read("type_id", entity.typeId);
    row.read("path", entity.path);
    row.read("name", entity.name);
    row.read("description", entity.description);
    row.read("tags", entity.tags);
    // The attributes hold some of the other columns, too: they decide on name and description,
    // the columns that follow on who created and changed the row.
    QByteArray attributes;
    row.read("attributes", attributes);
    if (!attributes.isNull())
        entity.setAttributes(attributes);
    row.read("attachments", entity.attachments);
    row.read("version", entity.version);
    row.read("status", entity.status);
    row.read("created_at", entity.createdAt);
    row.read("created_by", entity.createdBy);
    row.read("created_by_name", entity.createdByName);
    row.read("updated_at", entity.updatedAt);
    row.read("updated_by", entity.updatedBy);
    row.read("updated_by_name", entity.updatedByName);
    row.read("revision", entity.revision);
    row.read("local_revision", entity.localRevision);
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
