/*
 * Loads the texts of the forms from one JSON file into a table by key and answers look-ups from
 * it. A failed load is logged and leaves the table empty; look-ups then still answer, falling back
 * from print label to translation to the key itself.
 */
#include "model/templates/TemplateTexts.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/templates/CategoryTemplate.h"

#include <QFile>
#include <nlohmann/json.hpp>

namespace vardel {

namespace {

// A missing node or one that is no object gives an empty table, so an entry may lack either kind
// of text.
QHash<QString, QString> byLanguage(const Json *json)
{
    QHash<QString, QString> texts;
    if (json && json->is_object())
        for (auto it = json->begin(); it != json->end(); ++it)
            texts[QString::fromStdString(it.key())] = stringOf(*it);
    return texts;
}

} // namespace

TemplateTexts TemplateTexts::load(const QString &path)
{
    QFile file(path.isEmpty() ? jobDetailsFolder() + QStringLiteral("/Resources.json") : path);
    if (!file.open(QFile::ReadOnly))
        logError(
            "JobDetails", QStringLiteral("Failed to load %1: %2").arg(file.fileName(), file.errorString()));
    // Empty bytes after a failed open make the constructor return at once, without a second log
    // entry.
    return TemplateTexts(file.isOpen() ? file.readAll() : QByteArray());
}

TemplateTexts::TemplateTexts(const QByteArray &text)
{
    if (text.isEmpty())
        return;
    try {
        const Json json = parseJson(text);
        const Json *strings = findKey(json, "strings");
        for (const Json &entry : strings ? *strings : Json::array()) {
            const Json *key = findKey(entry, "key");
            // The first entry with a key wins; later ones and those without a name are passed
            // over.
            if (const QString name = key ? stringOf(*key) : QString();
                !name.isEmpty() && !_texts.contains(name))
                _texts[name]
                    = {byLanguage(findKey(entry, "translations")), byLanguage(findKey(entry, "printLabels"))};
        }
    } catch (const std::exception &error) {
        // Drops what was stored before the failure, so no half-read set of texts remains.
        _texts.clear();
        logException("JobDetails", QStringLiteral("Loading Resources"), error);
    }
}

QString TemplateTexts::getStringResource(const QString &key, const QString &language) const
{
    return _texts.value(key).translations.value(language, key);
}

QString TemplateTexts::getPrintLabel(const QString &key, const QString &language) const
{
    return _texts.value(key).printLabels.value(language, getStringResource(key, language));
}

bool TemplateTexts::hasTranslation(const QString &key, const QString &language) const
{
    return _texts.value(key).translations.contains(language);
}

} // namespace vardel
