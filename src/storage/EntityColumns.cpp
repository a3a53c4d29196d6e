/*
 * Holds the one table of entity columns from which the SQL definition, the column lists, the bound
 * values and the reading of a row are all made. A new column therefore needs one more entry here,
 * and its place in the table matters when rows are read. Columns that an EntityColumns leaves out
 * are missing from its lists and its args alike, so the placeholders and values of a statement
 * match.
 */
#include "storage/EntityColumns.h"

#include "model/entities/Entity.h"
#include "storage/DatabaseRow.h"

namespace vardel {

namespace {

// A column knows its SQL name and type, how to get its value from an entity and how to put a
// stored one back.
struct Column {
    const char *name, *type;
    QVariant (*value)(const Entity &entity);
    void (*read)(const DatabaseRow &row, const char *name, Entity &entity);
};

// Makes both functions from a pointer to the member. Enums are written as their number. The
// lambdas capture nothing, which lets them become plain function pointers in a constant table.
template <auto member> constexpr Column column(const char *name, const char *type)
{
    return {
        name, type,
        [](const Entity &entity) {
            if constexpr (std::is_enum_v<std::remove_cvref_t<decltype(entity.*member)>>)
                return QVariant(int(entity.*member));
            else
                return QVariant(entity.*member);
        },
        [](const DatabaseRow &row, const char *name, Entity &entity) { row.read(name, entity.*member); }};
}

// The attributes hold some of the other columns, too: they decide on name and description, the columns that
// follow on who created and changed the row.
void readAttributes(const DatabaseRow &row, const char *name, Entity &entity)
{
    QByteArray attributes;
    row.read(name, attributes);
    // Null attributes leave the entity as the columns before have filled it.
    if (!attributes.isNull())
        entity.setAttributes(attributes);
}

// Keep "attributes" after name and description and before the columns on creation and change,
// because later entries overwrite what earlier ones have set.
constexpr Column kColumns[]
    = {column<&Entity::id>("id", "varchar(36) not null primary key"),
       column<&Entity::typeId>("type_id", "integer"),
       column<&Entity::path>("path", "varchar"),
       column<&Entity::name>("name", "varchar"),
       column<&Entity::description>("description", "varchar"),
       column<&Entity::tags>("tags", "varchar"),
       {"attributes", "varchar", [](const Entity &entity) { return QVariant(entity.attributes()); },
        &readAttributes},
       column<&Entity::attachments>("attachments", "varchar"),
       column<&Entity::version>("version", "varchar"),
       column<&Entity::status>("status", "integer"),
       column<&Entity::createdAt>("created_at", "bigint"),
       column<&Entity::createdBy>("created_by", "varchar(36)"),
       column<&Entity::createdByName>("created_by_name", "varchar"),
       column<&Entity::updatedAt>("updated_at", "bigint"),
       column<&Entity::updatedBy>("updated_by", "varchar(36)"),
       column<&Entity::updatedByName>("updated_by_name", "varchar"),
       column<&Entity::revision>("revision", "varchar(36)"),
       column<&Entity::localRevision>("local_revision", "varchar(36)")};

} // namespace

// Gives all columns, also those that some instances leave out: "id varchar(36) not null primary
// key, type_id integer" and so on.
std::string EntityColumns::definition()
{
    std::string text;
    for (const Column &column : kColumns)
        text += std::string(text.empty() ? "" : ", ") + column.name + ' ' + column.type;
    return text;
}

QString EntityColumns::joined(const char *form) const
{
    QStringList texts;
    for (const Column &column : kColumns)
        if (!_without.contains(QLatin1String(column.name)))
            texts << QString::fromLatin1(form).replace("%1", QLatin1String(column.name));
    return texts.join(", ");
}

QVariantMap EntityColumns::args(const Entity &entity) const
{
    QVariantMap args;
    for (const Column &column : kColumns)
        if (!_without.contains(QLatin1String(column.name)))
            args['@' + QString::fromLatin1(column.name)] = column.value(entity);
    return args;
}

void readRow(const DatabaseRow &row, Entity &entity)
{
    for (const Column &column : kColumns)
        column.read(row, column.name, entity);
}

} // namespace vardel
