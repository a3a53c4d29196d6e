/*
 * Copies an SVG text token by token from a reader to a writer and leaves out src and href
 * attributes that point outside it. Links to a place in the same text and embedded PNG or JPEG
 * data pass.
 */
#include "render/SvgText.h"

#include "core/Logger.h"

#include <QXmlStreamReader>
#include <QXmlStreamWriter>

namespace vardel {

namespace {

// Another SVG in the text would be read with links of its own.
bool isEmbeddedPicture(QStringView link)
{
    constexpr QStringView kBegin = u"base64,";
    const qsizetype begin = link.lastIndexOf(kBegin); // as the renderer finds it
    if (!link.startsWith(u"data:") || begin < 0)
        return false;
    // The first bytes of the decoded content decide, whatever media type the link names.
    const QByteArray content = QByteArray::fromBase64(link.sliced(begin + kBegin.size()).toLatin1());
    return content.startsWith("\x89PNG\r\n\x1a\n") || content.startsWith("\xff\xd8\xff"); // or a JPEG
}

bool isOutsideLink(const QXmlStreamAttribute &attribute)
{
    // Blanks in front would otherwise hide the # or data: that the tests look for.
    const QStringView name = attribute.qualifiedName(), value = attribute.value().trimmed();
    const bool isLink = name == u"src" || name.endsWith(u"href", Qt::CaseInsensitive); // "xlink:href"
    return isLink && !value.startsWith(u'#') && !isEmbeddedPicture(value);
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
            // The element itself stays when it loses a link.
            for (const QXmlStreamAttribute &attribute : reader.attributes())
                if (!isOutsideLink(attribute))
                    writer.writeAttribute(attribute.qualifiedName().toString(), attribute.value().toString());
            break;
        }
        default:
            // A parse error ends the loop with this token, which has nothing to write.
            if (reader.tokenType() != QXmlStreamReader::Invalid)
                writer.writeCurrentToken(reader);
        }
    }
    // What was written before an error is dropped too, so that half a picture does not get out.
    if (!reader.hasError())
        return text;
    logError(
        "Service.FileIO", QStringLiteral("Failed to parse SVG file content: %1").arg(reader.errorString()));
    return {};
}

} // namespace vardel
