#include "render/DrawingPainter.h"

#include "render/DrawingLook.h"

#include <QFontMetricsF>
#include <QPainter>
#include <QPainterPath>
#include <cmath>
#include <numbers>

namespace vardel {

namespace {

QPointF point(const QTransform &map, Point p)
{
    return map.map(QPointF(p.x, p.y));
}

QFont font(int pixels, QFont::Weight weight)
{
    QFont font("Open Sans");
    font.setPixelSize(pixels);
    font.setWeight(weight);
    return font;
}

struct Glyphs {
    QPainterPath path; // centred on the origin
    QSizeF size;
};

// Laying out a text costs far more than filling its outline; the same few lengths return in every frame.
const Glyphs &glyphs(const QString &text, int pixels, QFont::Weight weight)
{
    static thread_local QHash<std::pair<QString, int>, Glyphs> cache;
    if (cache.size() > 5000)
        cache.clear();
    Glyphs &found = cache[{text, pixels * 1000 + int(weight)}];
    if (found.size.isEmpty()) {
        const QFont used = font(pixels, weight);
        const QFontMetricsF metrics(used);
        found.size = {metrics.horizontalAdvance(text), metrics.height()};
        found.path.addText(-found.size.width() / 2, metrics.capHeight() / 2, used, text);
    }
    return found;
}

void drawFills(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    for (const DisplayList::Fill &fill : list.fills) {
        QPolygonF outline;
        outline.reserve(fill.outline.size());
        for (Point p : fill.outline)
            outline << point(map, p);
        QColor color = look.accent;
        switch (fill.kind) {
        case DisplayList::Fill::Stone:
            color = look.stone;
            break;
        case DisplayList::Fill::Cutout:
            color = look.ground;
            break;
        case DisplayList::Fill::Rollover:
        case DisplayList::Fill::Marquee:
        case DisplayList::Fill::VisualAid:
            color.setAlphaF(0.2f);
        }
        painter.setPen(Qt::NoPen);
        painter.setBrush(color);
        painter.drawPolygon(outline);
    }
}

// Neighbours of one look are drawn in one call: setting a pen costs more than a line.
void drawLines(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    std::vector<QLineF> run;
    for (std::size_t i = 0; i < list.lines.size(); ++i) {
        const DisplayList::Line &line = list.lines[i];
        run.emplace_back(point(map, line.start), point(map, line.end));
        const bool last = i + 1 == list.lines.size();
        if (!last && list.lines[i + 1].edgeStyle == line.edgeStyle && list.lines[i + 1].style == line.style)
            continue;
        painter.setPen(look.pen(line.edgeStyle, line.style));
        painter.drawLines(run.data(), int(run.size()));
        run.clear();
    }
}

void drawArcs(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    constexpr double kSixteenths = 16 * 180 / std::numbers::pi;
    painter.setBrush(Qt::NoBrush);
    for (const DisplayList::Arc &arc : list.arcs) {
        const double radius = std::hypot(map.m11(), map.m12()) * arc.radius;
        const QPointF center = point(map, arc.center);
        // A turned view turns its arcs; Qt counts counter-clockwise on a canvas whose y grows downwards.
        const double turn = std::atan2(-map.m12(), map.m11());
        painter.setPen(look.pen(arc.edgeStyle, arc.style));
        painter.drawArc(
            QRectF(center.x() - radius, center.y() - radius, 2 * radius, 2 * radius),
            int(std::lround((arc.startAngle + turn) * kSixteenths)),
            int(std::lround(arc.sweep * kSixteenths)));
    }
}

void drawCross(QPainter &painter, QPointF at, double arm)
{
    painter.drawLine(QLineF(at.x() - arm, at.y(), at.x() + arm, at.y()));
    painter.drawLine(QLineF(at.x(), at.y() - arm, at.x(), at.y() + arm));
}

void drawMarkers(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    using Mark = DisplayList::Mark;
    for (const DisplayList::Marker &marker : list.markers) {
        const QPointF at = point(map, marker.at);
        switch (marker.mark) {
        case Mark::Captured:
            painter.setPen(QPen(look.accent, 1.5));
            painter.setBrush(look.stone);
            painter.drawEllipse(at, 5, 5);
            break;
        case Mark::Capturing:
        case Mark::LastCaptured: {
            const bool solid = marker.mark == Mark::LastCaptured;
            painter.setPen(QPen(solid ? look.fill : look.accent, 2));
            painter.setBrush(solid ? look.fill : look.stone);
            painter.drawEllipse(at, 10, 10);
            painter.fillPath(
                glyphs(marker.letter, 13, QFont::Bold).path.translated(at), solid ? look.inkFill : look.fill);
            break;
        }
        case Mark::Reference:
            painter.setPen(
                marker.style == DrawingStyle::Normal ? QPen(look.reference, 1.5) : look.pen(0, marker.style));
            painter.setBrush(Qt::NoBrush);
            painter.drawEllipse(at, 8, 8);
            drawCross(painter, at, 12);
            break;
        case Mark::Snap:
            painter.setPen(QPen(look.accent, marker.style == DrawingStyle::Rollover ? 3 : 1.5));
            painter.setBrush(marker.style == DrawingStyle::Normal ? QBrush(Qt::NoBrush) : QBrush(look.stone));
            painter.drawEllipse(at, 6, 6);
            break;
        case Mark::Origin:
            painter.setPen(QPen(look.ink2, 1.5));
            painter.setBrush(look.soft);
            painter.drawEllipse(at, 5, 5);
            break;
        case Mark::Calibration:
            painter.setPen(QPen(look.ink2, 3));
            drawCross(painter, at, 9);
            break;
        case Mark::Break:
            painter.setPen(QPen(look.warn, 1.5));
            painter.setBrush(look.stone);
            painter.drawEllipse(at, 7, 7);
            break;
        }
    }
}

void drawLabels(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    using Tag = DisplayList::Tag;
    for (const DisplayList::Label &label : list.labels) {
        const bool note = label.tag == Tag::Note, running = label.tag == Tag::RunningLength;
        const Glyphs &text = glyphs(label.text, note ? 13 : 16, QFont::DemiBold);
        const double width = text.size.width() + 16, height = running ? 28 : 22;
        const double line = -label.angle + std::atan2(map.m12(), map.m11());
        QPointF at = point(map, label.at);
        double angle = 0;
        if (running) { // upright beside its line, which stays whole
            QPointF aside(std::abs(std::sin(line)), std::cos(line) * (std::sin(line) > 0 ? -1 : 1));
            at += aside * (std::abs(aside.x()) * width / 2 + std::abs(aside.y()) * height / 2 + 12);
        } else { // readable from below or from the right
            angle = std::remainder(line, std::numbers::pi);
            if (angle > std::numbers::pi / 2 - 0.01)
                angle -= std::numbers::pi;
        }
        QTransform turned = QTransform::fromTranslate(at.x(), at.y()).rotateRadians(angle);
        if (label.height > 0) {
            const double scale = std::hypot(map.m11(), map.m12()) * label.height / 13;
            turned.scale(scale, scale);
        }
        if (!note) {
            QPainterPath ground;
            ground.addRoundedRect(-width / 2, -height / 2, width, height, running ? 4 : 11, running ? 4 : 11);
            painter.fillPath(turned.map(ground), running ? look.fill : look.stone);
        }
        painter.fillPath(turned.map(text.path), note ? look.ink2 : running ? look.inkFill : look.ink);
    }
}

} // namespace

void paint(
    QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &pageToDevice)
{
    painter.setRenderHint(QPainter::Antialiasing);
    drawFills(painter, list, look, pageToDevice);
    drawLines(painter, list, look, pageToDevice);
    drawArcs(painter, list, look, pageToDevice);
    drawMarkers(painter, list, look, pageToDevice);
    drawLabels(painter, list, look, pageToDevice);
}

} // namespace vardel
