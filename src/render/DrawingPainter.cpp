/*
 * Paints a display list kind by kind: fills, lines, arcs, markers, labels and at last the titles
 * of boxes, each above the ones before. Points are mapped to device pixels first and the painter
 * itself is not scaled, so pens, markers and title letters keep their size at every zoom. The
 * helpers set the pen and brush they need and do not restore them, so a caller that relies on its
 * own painter state must save it. Nothing is kept between calls; the list and the look are only
 * read.
 */
#include "render/DrawingPainter.h"

#include "render/DrawingLook.h"
#include "render/Glyphs.h"
#include "render/LabelPainter.h"
#include "render/PainterParts.h"

#include <QFontMetricsF>
#include <QPainter>

namespace vardel {

namespace {

// The outline and filling of one fill; either may be none.
struct Surface {
    QPen pen;
    QBrush brush;
};

Surface surfaceOf(const DisplayList::Fill &fill, const DrawingLook &look)
{
    switch (fill.kind) {
    case DisplayList::Fill::Stone:
        return {Qt::NoPen, look.stone};
    // A cutout is no hole but the ground colour painted over what is there, so it must come after
    // its stone in the list.
    case DisplayList::Fill::Cutout:
        return {Qt::NoPen, look.ground};
    case DisplayList::Fill::Slab:
        return {QPen(look.ink2, 1.5), look.slab};
    case DisplayList::Fill::TemplateSlab:
        return {QPen(look.accent, 1.5), look.slab};
    case DisplayList::Fill::SplashSlab:
        return {QPen(look.reference, 1.5), look.slab};
    case DisplayList::Fill::WorkArea:
        return {QPen(look.ink2, 1, Qt::DashLine), Qt::NoBrush};
    case DisplayList::Fill::SplashRoom:
        return {QPen(look.reference, 1), QBrush(tint(look.reference, 0.5f), Qt::BDiagPattern)};
    case DisplayList::Fill::Marquee:
    case DisplayList::Fill::VisualAid:
        return {QPen(look.accent, 1.5), tint(look.accent, 0.2f)};
    case DisplayList::Fill::Rollover:
        return {Qt::NoPen, tint(look.accent, 0.2f)};
    case DisplayList::Fill::Chosen: // the edges lie above it
        // The pen is centred on the outline: of its 9 pixels, 3 remain visible on each side of an
        // edge 3 pixels wide.
        return {QPen(look.accent, 9), Qt::NoBrush};
    case DisplayList::Fill::Overlapping:
        return {Qt::NoPen, tint(look.err, 0.35f)};
    case DisplayList::Fill::OffSlab: // its colour for texts is too dark for a tint
        // Only the hue of the warning colour is kept; saturation and brightness are raised and the
        // alpha is 0.35, so what lies below shows through.
        return {Qt::NoPen, QColor::fromHsvF(look.warn.hsvHueF(), 1, 0.95f, 0.35f)};
    case DisplayList::Fill::Faulty:
        return {QPen(look.err, 3), tint(look.err, 0.35f)};
    case DisplayList::Fill::SeamedTop:
        // The numbers wrap around: with 19 colours, number 19 gets the first one again. A look
        // made by the default constructor has no such colours, and the fill then draws nothing.
        if (!look.seamedTops.isEmpty())
            return {Qt::NoPen, tint(look.seamedTops[fill.number % look.seamedTops.size()], 0.5f)};
    }
    return {Qt::NoPen, Qt::NoBrush};
}

void drawFills(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    for (const DisplayList::Fill &fill : list.fills) {
        QPolygonF outline;
        outline.reserve(fill.outline.size());
        for (Point p : fill.outline)
            outline << point(map, p);
        const Surface surface = surfaceOf(fill, look);
        painter.setPen(surface.pen);
        painter.setBrush(surface.brush);
        // The polygon closes itself, so an outline need not repeat its first point.
        painter.drawPolygon(outline);
    }
}

// Neighbours of one look are drawn in one call: setting a pen costs more than a line.
void drawLines(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    // Collects mapped lines until the next one has another edge style or drawing style. Styles A A
    // B A give three calls, not two, because only neighbours are joined and the order of the list
    // is kept.
    std::vector<QLineF> run;
    for (std::size_t i = 0; i < list.lines.size(); ++i) {
        const DisplayList::Line &line = list.lines[i];
        run.emplace_back(point(map, line.start), point(map, line.end));
        const bool last = i + 1 == list.lines.size();
        // The test for the last line must come first, as it keeps the look at the next one inside
        // the vector.
        if (!last && list.lines[i + 1].edgeStyle == line.edgeStyle && list.lines[i + 1].style == line.style)
            continue;
        painter.setPen(look.pen(line.edgeStyle, line.style));
        painter.drawLines(run.data(), int(run.size()));
        run.clear();
    }
}

void drawArcs(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    // Fills may have left a brush behind, which must not fill the arcs.
    painter.setBrush(Qt::NoBrush);
    for (const DisplayList::Arc &arc : list.arcs) {
        painter.setPen(look.pen(arc.edgeStyle, arc.style));
        drawArc(painter, arc, map);
    }
}

// The arm is measured from the middle, so 12 gives a cross 24 pixels wide.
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
        // Sizes here are radii in pixels, and the marks are painted in list order, so later ones
        // cover earlier ones.
        switch (marker.mark) {
        case Mark::Captured:
            painter.setPen(QPen(look.accent, 1.5));
            painter.setBrush(look.stone);
            painter.drawEllipse(at, 5, 5);
            break;
        case Mark::Capturing:
        case Mark::LastCaptured: {
            // The newest point is a full disc with a light or dark letter to suit it; the others
            // of the command are discs in the stone colour with a coloured letter.
            const bool solid = marker.mark == Mark::LastCaptured;
            painter.setPen(QPen(solid ? look.fill : look.accent, 2));
            painter.setBrush(solid ? look.fill : look.stone);
            painter.drawEllipse(at, 10, 10);
            // The path is laid out around its own origin, so moving it to the point centres the
            // letter in the disc.
            painter.fillPath(
                glyphs(marker.letter, 13, QFont::Bold).path.translated(at), solid ? look.inkFill : look.fill);
            break;
        }
        case Mark::Reference:
            // In any style but Normal the pen is that of edge style 0, or the fallback pen if the
            // look does not know that style. The cross reaches 4 pixels beyond the circle.
            painter.setPen(
                marker.style == DrawingStyle::Normal ? QPen(look.reference, 1.5) : look.pen(0, marker.style));
            painter.setBrush(Qt::NoBrush);
            painter.drawEllipse(at, 8, 8);
            drawCross(painter, at, 12);
            break;
        case Mark::Snap:
            painter.setPen(QPen(look.accent, marker.style == DrawingStyle::Rollover ? 3 : 1.5));
            // Hollow when Normal, full when Running, and filled with the stone colour in other
            // styles, Rollover among them, which also has the thicker line.
            painter.setBrush(
                marker.style == DrawingStyle::Normal        ? QBrush(Qt::NoBrush)
                    : marker.style == DrawingStyle::Running ? look.accent
                                                            : look.stone);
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

// A slab that fits its piece, or one with a row at its lower edge
void drawSign(QPainter &painter, const QRectF &box, DisplayList::Fill::Kind slab, const DrawingLook &look)
{
    const bool isTemplate = slab == DisplayList::Fill::TemplateSlab;
    const QColor color = isTemplate ? look.accent : look.reference;
    // In the box of 18 by 14 that drawTitles passes, a template slab gets an inner block of 12 by
    // 8, any other kind a bar of 5 pixels along the bottom.
    painter.fillRect(isTemplate ? box.adjusted(3, 3, -3, -3) : box.adjusted(0, 9, 0, 0), color);
    painter.setPen(QPen(color, 1.5));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(box);
}

void drawTitles(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    constexpr double kRoom = 28, kLeast = 12;
    // All boxes are collected before any title is drawn, because each is compared with every
    // other, whatever their order in the list. They are normalized because the page's y axis
    // points up and the canvas's down, and top() must be the upper edge below.
    std::vector<std::pair<const DisplayList::Caption *, QRectF>> titles;
    for (const DisplayList::Caption &caption : list.captions)
        if (caption.place == DisplayList::Caption::Above)
            titles.emplace_back(
                &caption,
                QRectF(point(map, caption.box.topLeft()), point(map, caption.box.bottomRight()))
                    .normalized());
    for (const auto &[caption, box] : titles) {
        // The room is the gap to the nearest box that lies wholly above and overlaps sideways.
        // With a box top at 100 and another ending at 82 it is 18: the title is centred at 91 in
        // 13 pixel letters. A gap of 10 leaves the title out. A box never limits itself, since its
        // bottom is not above its top.
        double room = kRoom; // up to what lies above
        for (const auto &[other, above] : titles)
            if (above.bottom() < box.top() && above.left() < box.right() && above.right() > box.left())
                room = std::min(room, box.top() - above.bottom());
        if (room < kLeast)
            continue;
        const double middle = box.top() - room / 2;
        const int pixels = room < 20 ? 13 : 16;
        // 18 pixels for the sign and 6 between it and the text. The sign is drawn before the text
        // is measured, so it stays even where no text fits.
        const double sign = caption->slab == DisplayList::Fill::Slab ? 0 : 24;
        if (sign > 0)
            drawSign(painter, {box.left(), middle - 7, 18, 14}, caption->slab, look);
        const QFontMetricsF metrics(canvasFont(pixels, QFont::DemiBold));
        const auto fits = [&, width = box.width() - sign](const QString &text) {
            return metrics.horizontalAdvance(text) <= width;
        };
        // For "A1 - Verde (300 x 200)" the number is "A1"; without " - " it is the whole text.
        QString name = caption->text, number = name.section(" - ", 0, 0);
        // Where there is no " (", indexOf gives -1 and left(-1) returns the whole name.
        if (!fits(name)) // its size goes first
            name = name.left(name.indexOf(" ("));
        // "Grey" only serves as a measure of the least worth showing: if "A1 - Grey" would fit, a
        // longer name is cut with an ellipsis, otherwise "A1" stands alone.
        if (!fits(name) && !fits(number + " - Grey")) // then a stone of which only a letter or two are left
            name = number;
        if (!fits(number))
            continue;
        // glyphs() returns by value; binding the result to a const reference keeps it alive until
        // the end of this round.
        const Glyphs &text
            = glyphs(metrics.elidedText(name, Qt::ElideRight, box.width() - sign), pixels, QFont::DemiBold);
        // The path is centred on its origin, so half its width is added to make the text begin
        // right after the sign.
        painter.fillPath(text.path.translated(box.left() + sign + text.size.width() / 2, middle), look.ink);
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
    paintLabels(painter, list, look, pageToDevice);
    drawTitles(painter, list, look, pageToDevice);
}

} // namespace vardel
