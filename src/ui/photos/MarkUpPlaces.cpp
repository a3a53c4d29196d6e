/*
 * Works out how far marks are from a point and which of them the eraser means. Lines turns a shape
 * into polylines in the mark's own units, and scaleOf() gives the factor from these to a photo of
 * the given size. Distances and boxes are built on that, and the two find functions choose by
 * them. Nothing is kept between calls; positions returned are indexes into the list passed in and
 * hold as long as that list is unchanged.
 */
#include "ui/photos/MarkUpPlaces.h"

#include "render/MarkUpPainter.h"

#include <QPolygonF>
#include <QTransform>
#include <limits>

namespace vardel {

namespace {

// Both reaches are in units of the size passed in, not of the mark, since distances are scaled
// before they are compared.
constexpr double kReach = 30; // of a tap with the eraser
constexpr double kTipReach = 6;

// The lines that a mark consists of, as it was drawn. Texts and stencils have none.
struct Lines {
    std::vector<QPolygonF> operator()(const InkStroke &stroke) const
    {
        QPolygonF line;
        for (const InkPoint &point : stroke.inkPoints)
            line << QPointF(point.position.x, point.position.y);
        return {line};
    }
    std::vector<QPolygonF> operator()(const MarkUpPolygon &polygon) const
    {
        QPolygonF line;
        for (const Point point : polygon.points)
            line << QPointF(point.x, point.y);
        // Repeating the first point closes the outline, so that the side from the last point back
        // to the first can be hit too.
        if (!line.isEmpty())
            line << line.first();
        return {line};
    }
    std::vector<QPolygonF> operator()(const MarkUpEllipse &ellipse) const
    {
        // The ellipse is laid out in a box that starts at the origin, then turned about its centre
        // and moved. QTransform applies the last call first: centre to the origin, rotation, then
        // back with the translation added.
        const auto &at = ellipse.transform;
        const QTransform place
            = QTransform::fromTranslate(at.translateX + at.centerX, at.translateY + at.centerY)
                  .rotate(at.rotation)
                  .translate(-at.centerX, -at.centerY);
        constexpr int kSides = 64;
        QPolygonF line;
        // Runs up to and including kSides, so the last point meets the first and closes the curve.
        // With width 100 and height 50, i = 0 gives (100, 25) and i = 16, a quarter turn, gives
        // (50, 50).
        for (int i = 0; i <= kSides; ++i) {
            const double angle = 2 * M_PI * i / kSides;
            line << QPointF(
                ellipse.width * (1 + std::cos(angle)) / 2, ellipse.height * (1 + std::sin(angle)) / 2);
        }
        return {place.map(line)};
    }
    std::vector<QPolygonF> operator()(const MarkUpPath &path) const
    {
        std::vector<QPolygonF> lines;
        // Each line stays a polyline of its own. Joined into one, the gaps between them would
        // count as drawn.
        for (const MarkUpPath::Line &line : path.lines)
            lines.push_back({{line.startPoint.x, line.startPoint.y}, {line.endPoint.x, line.endPoint.y}});
        return lines;
    }
    std::vector<QPolygonF> operator()(const MarkUpTextBox &) const { return {}; }
    std::vector<QPolygonF> operator()(const MarkUpSvgImage &) const { return {}; }
};

double distance(const QPolygonF &line, QPointF point)
{
    double least = std::numeric_limits<double>::max();
    for (qsizetype i = 0; i < line.size(); ++i) {
        // The last point is paired with itself, which gives a side of length 0. So a line of one
        // point, a dot, still has a distance.
        const QPointF start = line[i], side = line[std::min(i + 1, line.size() - 1)] - start;
        const double square = QPointF::dotProduct(side, side);
        // Clamping keeps the nearest place within the side. For a side from (0, 0) to (10, 0) and
        // the point (13, 4), 1.3 becomes 1, the offset is (3, 4) and the distance 5.
        const double along
            = square > 0 ? std::clamp(QPointF::dotProduct(point - start, side) / square, 0., 1.) : 0;
        const QPointF off = point - start - side * along;
        least = std::min(least, std::hypot(off.x(), off.y()));
    }
    return least;
}

double distance(const MarkUp &markUp, QPointF point, QSizeF size)
{
    const double scale = scaleOf(markUp, size);
    double least = std::numeric_limits<double>::max();
    // The point is brought into the mark's units and the result back into those of the photo. At
    // scale 2 a tap at (20, 20) is tested at (10, 10), and 4 away there counts as 8.
    for (const QPolygonF &line : std::visit(Lines(), markUp.shape))
        least = std::min(least, distance(line, point / scale) * scale);
    // A text has no lines, so the middle of its box stands for it. A stencil has none either and
    // keeps the largest value, which no reach lets through.
    if (markUp.type() == MarkUpType::Text) {
        const QPointF off = boxOf(markUp, size).center() - point;
        least = std::hypot(off.x(), off.y());
    }
    return least;
}

// The nearest of those that are wanted and closer than the reach
template <class Wanted>
qsizetype nearest(const std::vector<MarkUp> &markUps, QPointF at, QSizeF size, double reach, Wanted isWanted)
{
    qsizetype found = -1;
    for (std::size_t i = 0; i < markUps.size(); ++i) {
        if (!isWanted(markUps[i]))
            continue;
        // The reach shrinks to each mark found, so a later one must be strictly closer. Of two
        // equally far the earlier in the list wins.
        if (const double away = distance(markUps[i], at, size); away < reach)
            reach = away, found = qsizetype(i);
    }
    return found;
}

qsizetype topmostUnder(const std::vector<MarkUp> &markUps, QPointF at, QSizeF size, MarkUpType type)
{
    // Goes from the end, so where boxes overlap the later mark in the list is taken.
    for (std::size_t i = markUps.size(); i-- > 0;)
        if (markUps[i].type() == type && boxOf(markUps[i], size).contains(at))
            return qsizetype(i);
    return -1;
}

} // namespace

QRectF boxOf(const MarkUp &markUp, QSizeF size)
{
    QRectF box;
    if (const auto *text = std::get_if<MarkUpTextBox>(&markUp.shape))
        box = {QPointF(text->position.x, text->position.y), textSizeOf(markUp)};
    else if (const auto *stencil = std::get_if<MarkUpSvgImage>(&markUp.shape))
        box = {stencil->position.x, stencil->position.y, double(stencil->width), double(stencil->height)};
    for (const QPolygonF &line : std::visit(Lines(), markUp.shape)) {
        const double half = markUp.size / 2;
        // Half the line width is added on each side: a level line from (0, 0) to (10, 0) of size 4
        // covers (-2, -2) to (12, 2). The box starts out null, which a union ignores, so the
        // origin isn't drawn in.
        box |= line.boundingRect().adjusted(-half, -half, half, half);
    }
    const double scale = scaleOf(markUp, size);
    return {box.topLeft() * scale, box.size() * scale};
}

// A line that was hit is meant. Else ink comes first, then what lies nearest; stencils come last, since they
// are large and often hold a text.
qsizetype findErased(const std::vector<MarkUp> &markUps, QPointF tap, QSizeF size)
{
    const auto isShape
        = [](const MarkUp &markUp) { return !markUp.isInkStroke() && markUp.type() != MarkUpType::Text; };
    // Hit means that the tap lies on the line as thick as it is drawn. At size 8 and scale 0.5
    // that is within 2 of its middle.
    const auto isHit = [&](const MarkUp &markUp) {
        return isShape(markUp) && distance(markUp, tap, size) <= markUp.size / 2 * scaleOf(markUp, size);
    };
    qsizetype found = nearest(markUps, tap, size, kReach, isHit);
    if (found < 0)
        found
            = nearest(markUps, tap, size, kReach, [](const MarkUp &markUp) { return markUp.isInkStroke(); });
    if (found < 0)
        found = topmostUnder(markUps, tap, size, MarkUpType::Text);
    // By now no text lies under the tap and no ink is within reach. What remains are shapes near
    // the tap and texts whose middle is near it.
    if (found < 0)
        found = nearest(markUps, tap, size, kReach, [](const MarkUp &) { return true; });
    return found < 0 ? topmostUnder(markUps, tap, size, MarkUpType::SvgImage) : found;
}

// Measured to the middle of the stroke, whatever its width: ink 5 away is found, ink 7 away is
// not.
qsizetype findRubbed(const std::vector<MarkUp> &markUps, QPointF at, QSizeF size)
{
    return nearest(markUps, at, size, kTipReach, [](const MarkUp &markUp) { return markUp.isInkStroke(); });
}

} // namespace vardel
