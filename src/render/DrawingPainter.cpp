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
        painter.setPen(Qt::NoPen);
        switch (fill.kind) {
        case DisplayList::Fill::Stone:
            color = look.stone;
            break;
        case DisplayList::Fill::Cutout:
            color = look.ground;
            break;
        case DisplayList::Fill::Slab:
            color = look.slab;
            painter.setPen(QPen(look.ink2, 1.5));
            break;
        case DisplayList::Fill::Marquee:
        case DisplayList::Fill::VisualAid:
            painter.setPen(QPen(look.accent, 1.5));
            [[fallthrough]];
        case DisplayList::Fill::Rollover:
            color.setAlphaF(0.2f);
        }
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

double along(QPointF direction, QSizeF size) // half of what a box covers in that direction
{
    return std::abs(direction.x()) * size.width() / 2 + std::abs(direction.y()) * size.height() / 2;
}

// Writes the texts; those that only help give way to what stands there already.
class LabelPainter
{
public:
    LabelPainter(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
        : _painter(painter)
        , _list(list)
        , _look(look)
        , _map(map)
        , _scale(std::hypot(map.m11(), map.m12()))
    {
    }

    void keepFree(QPointF center, double radius)
    {
        const QPointF reach(radius, radius);
        _taken.push_back(QRectF(center - reach, center + reach));
    }

    void draw(const DisplayList::Label &label)
    {
        switch (label.tag) {
        case DisplayList::Tag::Length:
            if ((label.span > 0
                 && label.span * _scale < glyphs(label.text, 16, QFont::DemiBold).size.width() + 40)
                || !drawOnLine(label))
                drawBeside(label, 1) || drawBeside(label, -1);
            break;
        case DisplayList::Tag::RunningLength:
            drawRunning(label);
            break;
        case DisplayList::Tag::Note:
            if (label.aside.isValid())
                drawBeside(label, std::numbers::sqrt2); // clear of both sides of a rounded corner
            else
                drawOnLine(label);
            break;
        case DisplayList::Tag::EdgeName:
            drawEdgeName(label);
        }
    }

    // A thin line between two ticks, beside the drawing and clear of its texts
    void draw(const DisplayList::Extent &extent)
    {
        constexpr double kAway = 38, kTick = 6;
        const QLineF side(point(_map, extent.start), point(_map, extent.end));
        const QPointF along = unit(side.p2() - side.p1()), aside(along.y(), -along.x());
        const QLineF line = side.translated(aside * kAway);
        const Glyphs &text = glyphs(extent.text, 14, QFont::DemiBold);
        const double gap = text.size.width() / 2 + 8;
        if (line.length() < 2 * gap + 2 * kTick)
            return;
        _painter.setPen(QPen(_look.ink2, 1.5));
        for (QPointF end : {line.p1(), line.p2()})
            _painter.drawLine(QLineF(end - aside * kTick, end + aside * kTick));
        _painter.drawLine(QLineF(line.p1(), line.center() - along * gap));
        _painter.drawLine(QLineF(line.center() + along * gap, line.p2()));
        const QTransform turned = QTransform::fromTranslate(line.center().x(), line.center().y())
                                      .rotateRadians(std::atan2(along.y(), along.x()));
        _painter.fillPath(turned.map(text.path), _look.ink2);
    }

    // A small arc between the arms, and the angle behind it.
    void draw(const DisplayList::Corner &corner)
    {
        constexpr double kRadius = 24;
        const QPointF at = point(_map, corner.at);
        const QLineF arm1(at, point(_map, corner.end1)), arm2(at, point(_map, corner.end2));
        const double shorter = std::min(arm1.length(), arm2.length());
        const QPointF middle = unit(arm1.p2() - at) + unit(arm2.p2() - at);
        const double halfAngle = std::acos(std::clamp(std::hypot(middle.x(), middle.y()) / 2, 0.0, 1.0));
        const Glyphs &text = glyphs(corner.text, 13, QFont::DemiBold);
        const double extent = along(unit(middle), text.size);
        const double away = std::max(kRadius + 4 + extent, (extent + 4) / std::sin(halfAngle));
        const QPointF center = at + unit(middle) * away;
        const auto endsOnText = [&](const QLineF &arm) {
            return !isFree(box(at + unit(arm.p2() - at) * kRadius, {2, 2}));
        };
        if (shorter < 3 * kRadius || !(away < shorter) || endsOnText(arm1) || endsOnText(arm2)
            || !take(box(center, text.size)))
            return;
        _painter.setPen(QPen(_look.ink2, 1.5));
        _painter.setBrush(Qt::NoBrush);
        const double sweep = std::remainder(arm2.angle() - arm1.angle(), 360);
        _painter.drawArc(
            QRectF(at.x() - kRadius, at.y() - kRadius, 2 * kRadius, 2 * kRadius),
            int(std::lround(arm1.angle() * 16)), int(std::lround(sweep * 16)));
        _painter.fillPath(text.path.translated(center), _look.ink2);
    }

private:
    static QPointF unit(QPointF vector)
    {
        const double length = std::hypot(vector.x(), vector.y());
        return length > 0 ? vector / length : QPointF();
    }
    static QPolygonF box(QPointF center, QSizeF size)
    {
        return QRectF(center - QPointF(size.width() / 2, size.height() / 2), size);
    }
    bool isFree(const QPolygonF &place) const
    {
        return std::none_of(_taken.begin(), _taken.end(), [&place](const QPolygonF &other) {
            return place.boundingRect().intersects(other.boundingRect()) && place.intersects(other);
        });
    }
    bool take(const QPolygonF &place)
    {
        if (!isFree(place))
            return false;
        _taken.push_back(place);
        return true;
    }
    const QColor &inkOf(const DisplayList::Label &label, const QColor &normal) const
    {
        return label.style == DrawingStyle::Differing ? _look.reference : normal;
    }
    double lineAngle(const DisplayList::Label &label) const
    {
        return -label.angle + std::atan2(_map.m12(), _map.m11());
    }

    bool drawOnLine(const DisplayList::Label &label) // readable from below or from the right
    {
        const bool note = label.tag == DisplayList::Tag::Note;
        const Glyphs &text = glyphs(label.text, note ? 13 : 16, QFont::DemiBold);
        const QPointF at = point(_map, label.at);
        double angle = std::remainder(lineAngle(label), std::numbers::pi);
        if (angle > std::numbers::pi / 2 - 0.2) // measured lines are never quite upright
            angle -= std::numbers::pi;
        QTransform turned = QTransform::fromTranslate(at.x(), at.y()).rotateRadians(angle);
        if (label.height > 0)
            turned.scale(_scale * label.height / 13, _scale * label.height / 13);
        const QRectF ground(-text.size.width() / 2 - 8, -11, text.size.width() + 16, 22);
        const bool isFree = take(turned.map(QPolygonF(ground)));
        if (!isFree && label.span > 0)
            return false;
        if (!note) {
            QPainterPath path;
            path.addRoundedRect(ground, 11, 11);
            _painter.fillPath(turned.map(path), _look.stone);
        }
        _painter.fillPath(turned.map(text.path), inkOf(label, note ? _look.ink2 : _look.ink));
        return true;
    }

    bool drawBeside(const DisplayList::Label &label, double distance) // below 0: on the other side
    {
        constexpr double kShortest = 16; // pixels; the text would tell nothing about such a spot
        if (label.span > 0 && label.span * _scale < kShortest)
            return false;
        const Glyphs &text = glyphs(label.text, 13, QFont::DemiBold);
        const QPointF at = point(_map, label.at);
        const QPointF outward = label.aside.isValid() ? unit(point(_map, label.aside) - at) : QPointF();
        const QPointF center = at + outward * (along(outward, text.size) + 5) * distance;
        if (outward.isNull() || !take(box(center, text.size)))
            return false;
        _painter.fillPath(text.path.translated(center), inkOf(label, _look.ink2));
        return true;
    }

    void drawRunning(const DisplayList::Label &label) // upright beside its line, which stays whole
    {
        const Glyphs &text = glyphs(label.text, 16, QFont::DemiBold);
        const QSizeF size(text.size.width() + 16, 28);
        const double line = lineAngle(label);
        const QPointF aside(std::abs(std::sin(line)), std::cos(line) * (std::sin(line) > 0 ? -1 : 1));
        const QPointF center = point(_map, label.at) + aside * (along(aside, size) + 12);
        drawTag(text, box(center, size), _look.fill, _look.inkFill);
        take(box(center, size));
    }

    void drawEdgeName(const DisplayList::Label &label) // upright inside its edge, at the nearest free spot
    {
        constexpr double kStep = 12;
        const Glyphs &text = glyphs(label.text, 13, QFont::DemiBold);
        const QSizeF size(text.size.width() + 10, 18);
        const QPointF at = point(_map, label.at), inward = unit(point(_map, label.aside) - at);
        const QPointF direction(std::cos(lineAngle(label)), std::sin(lineAngle(label)));
        const double room = label.span * _scale / 2 - along(direction, size) - 6;
        const std::vector<QLineF> lines = linesNear(at, label.span * _scale / 2 + 40);
        QColor ground = _look.pen(label.edgeStyle, DrawingStyle::Normal).color();
        ground.setAlphaF(0.16f);
        for (double gap : {6, 16}) // beside the length, then behind it
            for (int step = 0; step * kStep <= room; ++step)
                for (int side : {1, -1}) {
                    const QPointF center
                        = at + inward * (along(inward, size) + gap) + direction * (side * step * kStep);
                    const QPolygonF place = box(center, size);
                    const auto crosses = [&place](const QLineF &line) { return meets(place, line); };
                    if (std::ranges::none_of(lines, crosses) && take(place))
                        return drawTag(text, place, ground, _look.ink);
                }
    }

    std::vector<QLineF> linesNear(QPointF center, double radius) const
    {
        std::vector<QLineF> lines;
        const QRectF reach = QRectF(center, QSizeF()).adjusted(-radius, -radius, radius, radius);
        for (const DisplayList::Line &drawn : _list.lines) {
            const QLineF line(point(_map, drawn.start), point(_map, drawn.end));
            if (std::max(line.x1(), line.x2()) >= reach.left()
                && std::min(line.x1(), line.x2()) <= reach.right()
                && std::max(line.y1(), line.y2()) >= reach.top()
                && std::min(line.y1(), line.y2()) <= reach.bottom())
                lines.push_back(line);
        }
        return lines;
    }
    static bool meets(const QPolygonF &place, const QLineF &line)
    {
        for (int i = 1; i < place.size(); ++i)
            if (line.intersects(QLineF(place[i - 1], place[i])) == QLineF::BoundedIntersection)
                return true;
        return place.boundingRect().contains(line.p1());
    }

    void drawTag(const Glyphs &text, const QPolygonF &place, const QColor &ground, const QColor &ink)
    {
        QPainterPath path;
        path.addRoundedRect(place.boundingRect(), 4, 4);
        _painter.fillPath(path, ground);
        _painter.fillPath(text.path.translated(place.boundingRect().center()), ink);
    }

    QPainter &_painter;
    const DisplayList &_list;
    const DrawingLook &_look;
    const QTransform &_map;
    const double _scale;
    std::vector<QPolygonF> _taken;
};

void drawLabels(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    LabelPainter labels(painter, list, look, map);
    for (const DisplayList::Marker &marker : list.markers)
        if (marker.mark == DisplayList::Mark::Capturing || marker.mark == DisplayList::Mark::LastCaptured)
            labels.keepFree(point(map, marker.at), 11);
    // Names of edges find room almost anywhere, so they come last.
    const auto isName
        = [](const DisplayList::Label &label) { return label.tag == DisplayList::Tag::EdgeName; };
    for (const DisplayList::Label &label : list.labels)
        if (!isName(label))
            labels.draw(label);
    for (const DisplayList::Corner &corner : list.corners)
        labels.draw(corner);
    for (const DisplayList::Extent &extent : list.extents)
        labels.draw(extent);
    for (const DisplayList::Label &label : list.labels)
        if (isName(label))
            labels.draw(label);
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
