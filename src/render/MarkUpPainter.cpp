/*
 * Paints marks that were drawn on a canvas of their own onto a page of a given size.
 * paintMarkUps() scales the painter for each mark so that all measures stay in units of its
 * canvas, then std::visit picks the overload of MarkUpPainter for its shape. The overloads change
 * pen and transform freely, as the painter is saved before and restored after each mark.
 * highlighterColor(), markUpFont() and textSizeOf() give others the same colours, font and
 * measures that are used here.
 */
#include "render/MarkUpPainter.h"

#include "render/SvgText.h"

#include <QBuffer>
#include <QFontMetricsF>
#include <QImageReader>
#include <QPainter>
#include <QPainterPath>

namespace vardel {

namespace {

QPointF qt(Point point)
{
    return {point.x, point.y};
}

class MarkUpPainter
{
public:
    MarkUpPainter(QPainter &painter, const MarkUp &markUp, double thinnest)
        : _painter(painter)
        , _markUp(markUp)
        , _thinnest(thinnest)
    {
        // The pen is scaled along with the mark. At a scale of 0.5 the thinnest line is 4 units,
        // so a mark of size 1 still shows 2 wide.
        _painter.setPen(
            QPen(markUp.color, std::max(markUp.size, thinnest), Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        _painter.setBrush(Qt::NoBrush);
    }

    void operator()(const InkStroke &stroke) const
    {
        if (stroke.inkPoints.empty())
            return;
        // The stroke is then painted as one path, so it does not get darker where it crosses
        // itself.
        if (stroke.type == MarkUpType::Highlighter) {
            QPen pen = _painter.pen();
            pen.setColor(highlighterColor(pen.color()));
            _painter.setPen(pen);
        }
        QPolygonF line;
        for (const InkPoint &point : stroke.inkPoints)
            line << qt(point.position);
        // A single point has no line to draw; the round cap of the pen makes it a dot.
        if (line.size() == 1)
            _painter.drawPoint(line.first());
        else if (stroke.type == MarkUpType::Pencil)
            drawPressed(line, stroke.inkPoints);
        else
            _painter.drawPath(rounded(line));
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
        // Puts the origin at the centre, so that the ellipse turns about it. Moved by (10, 20)
        // with its centre at (50, 30), it turns about (60, 50).
        _painter.translate(at.translateX + at.centerX, at.translateY + at.centerY);
        _painter.rotate(at.rotation);
        _painter.drawEllipse(QRectF(-at.centerX, -at.centerY, ellipse.width, ellipse.height));
    }
    void operator()(const MarkUpTextBox &box) const
    {
        const QFont font = markUpFont(_markUp.size);
        const QFontMetricsF metrics(font);
        QPainterPath path;
        // The position is the upper left corner of the text, but addText() wants the baseline.
        QPointF at = qt(box.position) + QPointF(0, metrics.ascent());
        for (const QString &line : box.text.split('\n')) {
            path.addText(at, font, line);
            at.ry() += metrics.lineSpacing();
        }
        // The white goes first and the fill covers its inner half. At size 20 the pen is 4 wide,
        // which leaves a rim of 2 around the letters.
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
        QByteArray content = withoutOutsideLinks(stencil.content);
        QBuffer buffer(&content);
        QImageReader reader(&buffer, "svg");
        // Has the drawing rendered at the size it takes up on the device: 100 by 50 units at a
        // scale of 2 become 200 by 100 pixels. If it cannot be read, the image is null and nothing
        // is painted.
        reader.setScaledSize(_painter.transform().mapRect(place).size().toSize());
        _painter.drawImage(place, reader.read());
    }

private:
    // A quick hand leaves few points: the line bends between them. Corners between longer parts stay. Where
    // only a part is painted, the path has gaps beyond it.
    QPainterPath rounded(const QPolygonF &line) const
    {
        constexpr double kShort = 30;
        // In the units of the line, as the painter maps the clip back through its transform.
        // Without a clip it is null, and nothing counts as beyond.
        const QRectF part = _painter.hasClipping() ? _painter.clipBoundingRect() : QRectF();
        const double width = _painter.pen().widthF();
        const auto isBeyond = [&](QPointF start, QPointF corner, QPointF end) {
            // Widened by the pen, since a thick line reaches into the part from outside and the
            // box of a level line has no height of its own.
            const QRectF box = QPolygonF({start, corner, end}).boundingRect();
            return !part.isNull() && !box.adjusted(-width, -width, width, width).intersects(part);
        };
        QPainterPath path(line.value(0));
        for (qsizetype i = 1; i + 1 < line.size(); ++i) {
            const QLineF before(line[i - 1], line[i]), after(line[i], line[i + 1]);
            // One long neighbour is enough to keep the corner sharp.
            const bool isCorner = before.length() > kShort || after.length() > kShort;
            const QPointF end = isCorner ? line[i] : after.center();
            if (isBeyond(path.currentPosition(), line[i], end)) {
                // Jumps to where the skipped stretch would have ended, so the next one starts in
                // the right place.
                path.moveTo(end);
            } else if (isCorner) {
                path.lineTo(line[i]);
            } else {
                // Needed behind the start or a corner; behind another bend the path is already
                // there. The points (0, 0), (10, 0), (10, 10) run straight to (5, 0), bend to (10,
                // 5) and end straight.
                path.lineTo(before.center());
                path.quadTo(line[i], after.center());
            }
        }
        path.lineTo(line.last());
        return path;
    }

    // The harder it was pressed, the wider; a finger counts as half of what is possible.
    void drawPressed(const QPolygonF &line, const std::vector<InkPoint> &points) const
    {
        QPen pen = _painter.pen();
        // One line for each pair of points, as a pen has a single width. The pressure at its end
        // decides: at size 4 a pressure of 0.5 gives 4, and 1 gives 6.
        for (qsizetype i = 1; i < line.size(); ++i) {
            pen.setWidthF(std::max(_markUp.size * (0.5 + points[i].pressure), _thinnest));
            _painter.setPen(pen);
            _painter.drawLine(line[i - 1], line[i]);
        }
    }

    QPainter &_painter;
    const MarkUp &_markUp;
    const double _thinnest; // line, in units of the mark
};

} // namespace

// The smaller ratio, so that the whole canvas fits undistorted: 1000 by 500 on 500 by 500 gives
// 0.5. Both canvas measures must be above zero.
double scaleOf(const MarkUp &markUp, QSizeF size)
{
    return std::min(size.width() / markUp.canvasWidth, size.height() / markUp.canvasHeight);
}

QColor highlighterColor(QColor color)
{
    color.setAlphaF(0.4f * color.alphaF());
    return color;
}

QFont markUpFont(double size)
{
    QFont font("Open Sans");
    font.setWeight(QFont::DemiBold);
    // Whole pixels, and at least one, because Qt does not accept a pixel size of zero.
    font.setPixelSize(std::max(1, int(std::lround(size))));
    return font;
}

// Only for marks that hold a text box; std::get throws for others. The answer is in units of the
// canvas, and empty lines count in the height.
QSizeF textSizeOf(const MarkUp &markUp)
{
    const QFontMetricsF metrics(markUpFont(markUp.size));
    double width = 0;
    const QStringList lines = std::get<MarkUpTextBox>(markUp.shape).text.split('\n');
    for (const QString &line : lines)
        width = std::max(width, metrics.horizontalAdvance(line));
    return {width, metrics.lineSpacing() * double(lines.size())};
}

void paintMarkUps(QPainter &painter, const std::vector<MarkUp> &markUps, QSizeF size)
{
    constexpr double kThinnest = 2;
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    for (const MarkUp &markUp : markUps) {
        const double largest
            = std::max(markUp.canvasWidth, markUp.canvasHeight); // beyond it, painting takes minutes
        // Comes before scaleOf(), which divides by both measures.
        if (markUp.canvasWidth <= 0 || markUp.canvasHeight <= 0 || markUp.size > largest)
            continue;
        const double scale = scaleOf(markUp, size);
        painter.save();
        painter.scale(scale, scale);
        std::visit(MarkUpPainter(painter, markUp, kThinnest / scale), markUp.shape);
        painter.restore();
    }
}

} // namespace vardel
