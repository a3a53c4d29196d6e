#include "render/SvgText.h"

#include "core/Logger.h"

#include <QXmlStreamReader>
#include <QXmlStreamWriter>

namespace vardel {

namespace {

bool isOutsideLink(const QXmlStreamAttribute &attribute)
{
    const QStringView name = attribute.qualifiedName(), value = attribute.value().trimmed();
    const bool isLink = name == u"src" || name.endsWith(u"href", Qt::CaseInsensitive); // "xlink:href"
    return isLink && !value.startsWith(u'#') && !value.startsWith(u"data:", Qt::CaseInsensitive);
}

} // namespace

QByteArray withoutOutsideLinks(const QString &svg)
{
    QByteArray text;
    QXmlStreamReader reader(svg);
    reader.setNamespaceProcessing(false); // names stay as they are written
    QXmlStreamWriter writer(&text);
    while (!reader.atEnd()) {
        switch (reader.readNext()) {
        case QXmlStreamReader::DTD: // names others, too
        case QXmlStreamReader::ProcessingInstruction: // such as style sheets
            break;
        case QXmlStreamReader::StartElement: {
            writer.writeStartElement(reader.qualifiedName().toString());
            for (const QXmlStreamAttribute &attribute : reader.attributes())
                if (!isOutsideLink(attribute))
                    writer.writeAttribute(attribute.qualifiedName().toString(), attribute.value().toString());
            break;
        }
        default:
            if (reader.tokenType() != QXmlStreamReader::Invalid)
                writer.writeCurrentToken(reader);
        }
    }
    if (!reader.hasError())
        return text;
    logError(
        "Service.FileIO", QStringLiteral("Failed to parse SVG file content: %1").arg(reader.errorString()));
    return {};
}

} // namespace vardel
