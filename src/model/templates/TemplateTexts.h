#pragma once

#include <QHash>
#include <QString>

namespace vardel {

// What the templates of job details show, by language; a shorter form for print where there is one.
class TemplateTexts
{
public:
    static TemplateTexts load(const QString &file = {}); // without a file the installed one is used
    explicit TemplateTexts(
        const QByteArray &json = {}); // text that cannot be read is logged and leaves it empty

    // A key without text is answered itself.
    QString getStringResource(const QString &key, const QString &language = QStringLiteral("en")) const;
    QString getPrintLabel(const QString &key, const QString &language = QStringLiteral("en")) const;
    bool hasTranslation(const QString &key, const QString &language) const;

private:
    struct Text {
        QHash<QString, QString> translations, printLabels; // by language
    };
    QHash<QString, Text> _texts;
};

} // namespace vardel
