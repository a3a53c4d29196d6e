/*
 * Looks up texts by key in one table, which the first call fills from all JSON files of a resource
 * folder and later calls only read.
 */
#include "core/TextOf.h"

#include <QDir>
#include <QHash>
#include <QJsonDocument>
#include <QJsonObject>

namespace vardel {

static QHash<QString, QString> readTexts()
{
    QHash<QString, QString> texts;
    for (const auto &entry : QDir(":/strings/en").entryInfoList({"*.json"})) {
        QFile file(entry.filePath());
        QJsonParseError error;
        const auto page = file.open(QFile::ReadOnly)
            ? QJsonDocument::fromJson(file.readAll(), &error).object()
            : QJsonObject();
        if (page.isEmpty())
            qWarning("No texts in %s: %s", qPrintable(entry.filePath()), qPrintable(error.errorString()));
        for (auto it = page.begin(); it != page.end(); ++it) {
            // The later file wins. A key repeated within one file goes unnoticed, as the parsed
            // object holds it once.
            if (texts.contains(it.key()))
                qWarning("%s: text %s exists twice", qPrintable(entry.fileName()), qPrintable(it.key()));
            // A value that is no string becomes an empty text, and textOf then returns that
            // instead of the key.
            texts.insert(it.key(), it.value().toString());
        }
    }
    return texts;
}

QString textOf(const QString &key)
{
    // Filled once, even when several threads ask first at the same time.
    static const auto texts = readTexts();
    return texts.value(key, key);
}

} // namespace vardel
