/*
 * Reads the form of one category from the JSON file named after it, with fields() pairing keys and
 * members, and then finds single fields in it by name, depth first.
 */
#include "model/templates/CategoryTemplate.h"

#include "core/InstalledFiles.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/FieldArchive.h"

#include <QFile>
#include <nlohmann/json.hpp>

namespace vardel {

QString jobDetailsFolder()
{
    return installedFolder("templates") + QStringLiteral("/JobDetails/Data");
}

std::optional<CategoryTemplate> CategoryTemplate::load(const QString &category, const QString &folder)
{
    QFile file(
        (folder.isEmpty() ? jobDetailsFolder() : folder) + QStringLiteral("/%1_Template.json").arg(category));
    try {
        // Thrown so that a file that cannot be opened takes the same way out as bad JSON: one log
        // entry and no template.
        if (!file.open(QFile::ReadOnly))
            throw std::runtime_error(file.errorString().toStdString());
        CategoryTemplate read;
        readFields(read, parseJson(file.readAll()));
        return read;
    } catch (const std::exception &error) {
        logException(
            "JobDetails", QStringLiteral("Category Template cannot be loaded ") + file.fileName(), error);
        return {};
    }
}

void CategoryTemplate::fields(FieldArchive &ar)
{
    ar("category", category);
    ar("fieldNameId", fieldNameId);
    ar("summary", summary);
    ar("properties", properties);
}

const TemplateField *CategoryTemplate::find(const QString &name) const
{
    // An unnamed field holds an empty fieldNameId, which an empty name would match.
    if (name.trimmed().isEmpty())
        return nullptr;
    for (const TemplateField &field : properties)
        if (const TemplateField *found = field.find(name))
            return found;
    return nullptr;
}

} // namespace vardel
