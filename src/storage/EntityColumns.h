#pragma once

#include <QStringList>
#include <QVariantMap>

namespace vardel {

class DatabaseRow;
class Entity;

// The columns that the tables entity, conflict and asset share: all of them, or all but some.
class EntityColumns
{
public:
    explicit EntityColumns(const QStringList &without = {})
        : _without(without)
    {
    }
    static std::string definition(); // as the tables are made

    QString joined(const char *form = "%1") const; // with ", " between them; a form may be "%1 = @%1"
    QVariantMap args(const Entity &entity) const; // by "@" and the column's name

private:
    const QStringList _without;
};

void readRow(const DatabaseRow &row, Entity &entity);

} // namespace vardel
