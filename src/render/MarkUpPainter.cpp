#include "render/MarkUpPainter.h"

#include <QBuffer>
#include <QFontMetricsF>
#include <QImageReader>
#include <QPainter>
#include <QPainterPath>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

namespace vardel {

namespace {

QPointF qt(Point point)
{
    return {point.x, point.y};
}

// Pixels that lie in the text itself; a drawing in there could have links of its own.
bool isEmbeddedPicture(const QStringView &link)
{
    const auto begin = link.indexOf(u"base64,");
    if (!link.trimmed().startsWith(u"data:") || begin < 0)
        return false;
    QByteArray data = QByteArray::fromBase64(link.mid(begin + 7).toLatin1());
    QBuffer buffer(&data);
    const QByteArray format = QImageReader(&buffer).format();
    return !format.isEmpty() && !format.startsWith("svg");
}

// Stencils come from others, too: what they link to is read from this machine, and is none of theirs.
QByteArray withoutLinks(const QString &svg)
{
    QByteArray result;
    QXmlStreamReader reader(svg);
    QXmlStreamWriter writer(&result);
    while (!reader.atEnd()) {
        const auto token = reader.readNext();
        if (token == QXmlStreamReader::ProcessingInstruction || token == QXmlStreamReader::DTD)
            continue;
        if (token != QXmlStreamReader::StartElement) {
            if (token != QXmlStreamReader::Invalid)
                writer.writeCurrentToken(reader);
            continue;
        }
        writer.writeStartElement(reader.qualifiedName().toString());
        for (const QXmlStreamNamespaceDeclaration &name : reader.namespaceDeclarations())
            writer.writeAttribute(
                name.prefix().isEmpty() ? QStringLiteral("xmlns") : "xmlns:" + name.prefix().toString(),
                name.namespaceUri().toString());
        for (const QXmlStreamAttribute &attribute : reader.attributes())
            if (attribute.name() != u"href" || attribute.value().startsWith(u'#')
                || isEmbeddedPicture(attribute.value()))
                writer.writeAttribute(attribute.qualifiedName().toString(), attribute.value().toString());
    }
    return result;
}

class MarkUpPainter
{
public:
    MarkUpPainter(QPainter &painter, const MarkUp &markUp)
        : _painter(painter)
        , _markUp(markUp)
    {
        _painter.setPen(QPen(markUp.color, markUp.size, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        _painter.setBrush(Qt::NoBrush);
    }

    void operator()(const InkStroke &stroke) const
    {
        if (stroke.type == MarkUpType::Highlighter) { // the photo stays visible under it
            QPen pen = _painter.pen();
            QColor color = pen.color();
            color.setAlphaF(0.4f * color.alphaF());
            pen.setColor(color);
            _painter.setPen(pen);
        }
        QPolygonF line;
        for (const InkPoint &point : stroke.inkPoints)
            line << qt(point.position);
        if (line.size() == 1)
            _painter.drawPoint(line.first());
        else
            _painter.drawPolyline(line);
    }
    void operator()(const MarkUpPolygon &polygon) const
    {
        QPolygonF outline;
        for (const Point point : polygon.points)
            outline << qt(point);
        _painter.drawPolygon(outline);
    }
    void operator()(const MarkUpEllipse &ellipse) const
    {
        const auto &at = ellipse.transform;
        _painter.translate(at.translateX + at.centerX, at.translateY + at.centerY);
        _painter.rotate(at.rotation);
        _painter.drawEllipse(QRectF(-at.centerX, -at.centerY, ellipse.width, ellipse.height));
    }
    void operator()(const MarkUpTextBox &box) const
    {
        QFont font("Open Sans");
        font.setPixelSize(std::max(1, int(std::lround(_markUp.size))));
        const QFontMetricsF metrics(font);
        QPainterPath path;
        QPointF at = qt(box.position) + QPointF(0, metrics.ascent());
        for (const QString &line : box.text.split('\n')) {
            path.addText(at, font, line);
            at.ry() += metrics.lineSpacing();
        }
        _painter.strokePath(
            path, QPen(Qt::white, _markUp.size / 5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        _painter.fillPath(path, _markUp.color);
    }
    void operator()(const MarkUpPath &path) const
    {
        for (const MarkUpPath::Line &line : path.lines)
            _painter.drawLine(qt(line.startPoint), qt(line.endPoint));
    }
    void operator()(const MarkUpSvgImage &stencil) const
    {
        const QRectF place(qt(stencil.position), QSizeF(stencil.width, stencil.height));
        QByteArray content = withoutLinks(stencil.content);
        QBuffer buffer(&content);
        QImageReader reader(&buffer, "svg");
        reader.setScaledSize(_painter.transform().mapRect(place).size().toSize());
        _painter.drawImage(place, reader.read());
    }

private:
    QPainter &_painter;
    const MarkUp &_markUp;
};

} // namespace

void paintMarkUps(QPainter &painter, const std::vector<MarkUp> &markUps, QSizeF size)
{
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    for (const MarkUp &markUp : markUps) {
        if (markUp.canvasWidth <= 0 || markUp.canvasHeight <= 0)
            continue;
        const double scale = std::min(size.width() / markUp.canvasWidth, size.height() / markUp.canvasHeight);
        painter.save();
        painter.scale(scale, scale);
        std::visit(MarkUpPainter(painter, markUp), markUp.shape);
        painter.restore();
    }
}

} // namespace vardel
