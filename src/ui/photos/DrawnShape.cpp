/*
 * Turns hand-drawn strokes into a clean ellipse or polygon. A line is cut where its ends meet,
 * closed and resampled to evenly spaced points; an ellipse is then fitted from the moments of the
 * area and a polygon from corners and straight sides. Both fits give an error relative to the size
 * of the shape, so that the two can be compared and the better one taken. When the last stroke
 * alone gives nothing, earlier strokes are joined to its end one by one, and the joined line is
 * tried after each.
 */
#include "ui/photos/DrawnShape.h"

#include "core/Geometry.h"

#include <QLineF>

namespace vardel {

namespace {

using geometry::kPi;

constexpr int kSamples = 64;
// Counts the last stroke too, so at most five others are joined to it.
constexpr std::size_t kMostStrokes = 6;

double distance(QPointF a, QPointF b)
{
    return std::hypot(b.x() - a.x(), b.y() - a.y());
}

// Positive or negative by the side to which b turns from a, zero when they are parallel. Its size
// is twice the area of the triangle between them.
double cross(QPointF a, QPointF b)
{
    return a.x() * b.y() - a.y() * b.x();
}

double diagonal(const QRectF &box)
{
    return std::hypot(box.width(), box.height());
}

double diagonal(const QPolygonF &line)
{
    return diagonal(line.boundingRect());
}

double length(const QPolygonF &line)
{
    double sum = 0;
    for (qsizetype i = 1; i < line.size(); ++i)
        sum += distance(line[i - 1], line[i]);
    return sum;
}

// Points at equal distances along a line, with its ends.
QPolygonF resampled(const QPolygonF &line, int count)
{
    // Needs a line that is not empty and a count of at least 2. A length of 10 and a count of 5
    // give a step of 2.5: the loop adds the points at 2.5, 5 and 7.5, and the end is added after
    // it.
    const double step = length(line) / (count - 1);
    QPolygonF samples{line.first()};
    double along = 0; // to the end of the part looked at
    for (qsizetype i = 1; i < line.size(); ++i) {
        const double part = distance(line[i - 1], line[i]);
        along += part;
        while (part > 0 && samples.size() < count - 1 && double(samples.size()) * step <= along) {
            // The share of this part to go back from its end: for a part from 4 to 8 and a sample
            // at 5 it is 3 / 4. Parts without length are skipped, as they would divide by zero.
            const double back = (along - double(samples.size()) * step) / part;
            samples << line[i] + (line[i - 1] - line[i]) * back;
        }
    }
    // The end is added as it is, so rounding cannot lose it. A line without length becomes copies
    // of its end.
    while (samples.size() < count)
        samples << line.last();
    return samples;
}

// A hand rarely ends where it began: what reaches beyond the place where the ends come closest goes.
QPolygonF withoutOverlap(const QPolygonF &line)
{
    const QPolygonF fine = resampled(line, 2 * kSamples);
    // Of 128 points, the first 18 are compared with the last 18, so the greater part of the line
    // stays whatever is cut.
    const qsizetype reach = fine.size() / 7, size = fine.size();
    const double step = length(line) / double(size);
    qsizetype from = 0, to = size - 1;
    double least = std::numeric_limits<double>::max();
    for (qsizetype i = 0; i < reach; ++i) {
        for (qsizetype j = size - reach; j < size; ++j) {
            // What is cut costs a fifth of its length: dropping 50 pays only if it brings the ends
            // closer by more than 10. Without this, long pieces would go for a tiny gain.
            const double cut = step * double(i + size - 1 - j);
            if (const double value = distance(fine[i], fine[j]) + 0.2 * cut; value < least)
                least = value, from = i, to = j;
        }
    }
    return fine.mid(from, to - from + 1);
}

// Adds the signed turns at the points of a closed outline. One round gives 2 pi in either
// direction, while a figure of eight gives about 0 because its halves cancel out.
double turning(const QPolygonF &outline)
{
    double sum = 0;
    const qsizetype size = outline.size();
    for (qsizetype i = 0; i < size; ++i) {
        const QPointF in = outline[i] - outline[(i + size - 1) % size];
        const QPointF out = outline[(i + 1) % size] - outline[i];
        sum += std::atan2(cross(in, out), QPointF::dotProduct(in, out));
    }
    return std::abs(sum);
}

struct Moments {
    double area = 0; // not negative
    QPointF center;
    double xx = 0, yy = 0, xy = 0; // about the centre, by the area
};

// Sums over the triangles between each edge and an origin. The origin is the middle of the
// bounding box, which keeps the products small and so the rounding errors too.
Moments moments(const QPolygonF &outline)
{
    double area = 0, x = 0, y = 0, xx = 0, yy = 0, xy = 0;
    const QPointF origin = outline.boundingRect().center();
    for (qsizetype i = 0; i < outline.size(); ++i) {
        const QPointF a = outline[i] - origin, b = outline[(i + 1) % outline.size()] - origin;
        const double c = cross(a, b);
        area += c / 2;
        x += (a.x() + b.x()) * c / 6, y += (a.y() + b.y()) * c / 6;
        xx += (a.x() * a.x() + a.x() * b.x() + b.x() * b.x()) * c / 12;
        yy += (a.y() * a.y() + a.y() * b.y() + b.y() * b.y()) * c / 12;
        xy += (a.x() * b.y() + 2 * a.x() * a.y() + 2 * b.x() * b.y() + b.x() * a.y()) * c / 24;
    }
    if (area == 0)
        return {};
    // The area is still signed here. The sums carry the same sign, so dividing cancels it and the
    // direction of drawing does not matter; the products taken off move the second moments from
    // the origin to the centre.
    x /= area, y /= area;
    return {std::abs(area), origin + QPointF(x, y), xx / area - x * x, yy / area - y * y, xy / area - x * y};
}

struct FoundEllipse {
    double error = std::numeric_limits<double>::max(); // by its size
    MarkUpEllipse shape;
};

FoundEllipse findEllipse(const QPolygonF &outline, const Moments &of)
{
    // The variances along the two main axes are mean + spread and mean - spread. A filled ellipse
    // has a quarter of the squared half axis as its variance: half axes of 100 and 50 give 2500
    // and 625, and twice the root leads back to them.
    const double mean = (of.xx + of.yy) / 2, spread = std::hypot((of.xx - of.yy) / 2, of.xy);
    if (mean - spread <= 0)
        return {};
    double a = 2 * std::sqrt(mean + spread), b = 2 * std::sqrt(mean - spread); // half the axes
    const double angle = std::atan2(2 * of.xy, of.xx - of.yy) / 2;
    // Nearly equal axes are taken for a circle. The root of their product keeps the area: 100 and
    // 90 become about 94.9.
    const bool isCircle = b > 0.85 * a;
    if (isCircle)
        a = b = std::sqrt(a * b);

    // For each point, how far it lies off the ellipse as a share of the way from the centre: 0 on
    // it, 0.1 when a tenth outside. The error is the root mean square of these.
    double sum = 0;
    for (const QPointF point : outline) {
        const QPointF at = point - of.center;
        const double along = at.x() * std::cos(angle) + at.y() * std::sin(angle);
        const double across = at.y() * std::cos(angle) - at.x() * std::sin(angle);
        const double off = std::hypot(along / a, across / b) - 1;
        sum += off * off;
    }
    FoundEllipse found{std::sqrt(sum / double(outline.size())), {}};
    found.shape.tag = QUuid::createUuid();
    found.shape.width = 2 * a;
    found.shape.height = 2 * b;
    // Turned about its corner: other programs leave the pivot where it is when they show a photo larger or
    // smaller.
    const double turn = isCircle ? 0 : angle;
    // The corner at (-a, -b) from the centre, turned with the shape. With half axes of 100 and 50
    // and a quarter turn it lies at (50, -100) from the centre.
    const QPointF corner = of.center
        - QPointF(a * std::cos(turn) - b * std::sin(turn), a * std::sin(turn) + b * std::cos(turn));
    found.shape.transform = {0, 0, corner.x(), corner.y(), turn * 180 / kPi};
    return found;
}

// The corners of a closed outline, as positions in it: first the two ends of its longest extent, then what
// stands out from the lines between them.
void addCorners(
    const QPolygonF &outline, qsizetype from, qsizetype to, double tolerance, QList<qsizetype> &corners)
{
    // Positions may run past the end and are wrapped when read, so a stretch can cross the start
    // of the outline; from must be less than to.
    const qsizetype size = outline.size();
    const QPointF start = outline[from % size], end = outline[to % size];
    qsizetype farthest = -1;
    // Starting at the tolerance leaves out what stands out no more than that, which also ends the
    // recursion.
    double most = tolerance;
    for (qsizetype i = from + 1; i < to; ++i) {
        const QPointF at = outline[i % size] - start;
        const double away = std::abs(cross(at, end - start)) / std::max(1e-9, distance(start, end));
        if (away > most)
            most = away, farthest = i;
    }
    if (farthest < 0)
        return;
    // The part before, the point itself, then the part after: this keeps the corners in the order
    // of the outline.
    addCorners(outline, from, farthest, tolerance, corners);
    corners << farthest % size;
    addCorners(outline, farthest, to, tolerance, corners);
}

qsizetype farthestFrom(const QPolygonF &outline, QPointF point)
{
    const auto found
        = std::ranges::max_element(outline, {}, [point](QPointF each) { return distance(each, point); });
    return found - outline.begin();
}

QList<qsizetype> findCorners(const QPolygonF &outline, QPointF center)
{
    const double size = diagonal(outline);
    const qsizetype first = farthestFrom(outline, center), second = farthestFrom(outline, outline[first]);
    QList<qsizetype> corners{first};
    // The second end gets a whole round added if it comes earlier: from 50 to 18 of 64 points
    // becomes 50 to 82. The other half then goes from 18 to 50.
    addCorners(outline, first, second > first ? second : second + outline.size(), 0.06 * size, corners);
    corners << second;
    addCorners(outline, second, first > second ? first : first + outline.size(), 0.06 * size, corners);

    // One after the other, the least of them first: what is hardly a corner, and one of two close ones
    while (corners.size() > 3) {
        qsizetype least = -1;
        // Corners that turn by less than 20 degrees may go. Each removal changes the turns at the
        // neighbours, so all are measured again before the next one.
        double leastTurn = 20 * kPi / 180;
        for (qsizetype i = 0; i < corners.size(); ++i) {
            const QPointF before = outline[corners[(i + corners.size() - 1) % corners.size()]];
            const QPointF at = outline[corners[i]], after = outline[corners[(i + 1) % corners.size()]];
            double turn = std::abs(
                std::atan2(cross(at - before, after - at), QPointF::dotProduct(at - before, after - at)));
            // Next to a side shorter than a tenth of the diagonal, even a turn of 180 degrees
            // counts as 1.8, so such a corner falls below the limit.
            if (std::min(distance(before, at), distance(at, after)) < 0.1 * size)
                turn /= 100;
            if (turn < leastTurn)
                leastTurn = turn, least = i;
        }
        if (least < 0)
            break;
        corners.removeAt(least);
    }
    return corners;
}

// Through the middle three quarters of a side: near its ends a hand cuts the corners.
QLineF fittedSide(const QPolygonF &outline, qsizetype from, qsizetype to)
{
    // A side of 16 steps loses 2 at each end.
    const qsizetype margin = (to - from) / 8;
    QPolygonF side;
    for (qsizetype i = from + margin; i <= to - margin; ++i)
        side << outline[i % outline.size()];
    QPointF center;
    for (const QPointF point : side)
        center += point / double(side.size());
    double xx = 0, yy = 0, xy = 0;
    for (const QPointF point : side) {
        const QPointF at = point - center;
        xx += at.x() * at.x(), yy += at.y() * at.y(), xy += at.x() * at.y();
    }
    // The direction in which the points spread most. Unlike a fit of y by x, this also works for
    // upright sides. The line returned is one unit long and stands for an endless one.
    const double angle = std::atan2(2 * xy, xx - yy) / 2;
    return {center, center + QPointF(std::cos(angle), std::sin(angle))};
}

struct FoundPolygon {
    double error = std::numeric_limits<double>::max(); // by its size
    QPolygonF corners;
};

FoundPolygon findPolygon(const QPolygonF &outline, const Moments &of)
{
    const QList<qsizetype> at = findCorners(outline, of.center);
    const qsizetype count = at.size();
    if (count < 3 || count > 6)
        return {};
    QList<QLineF> sides;
    for (qsizetype i = 0; i < count; ++i) {
        const qsizetype next = at[(i + 1) % count];
        sides << fittedSide(outline, at[i], next > at[i] ? next : next + outline.size());
    }
    QPolygonF corners;
    for (qsizetype i = 0; i < count; ++i) {
        QPointF corner;
        // Sides are extended until they meet, so only parallel ones have no intersection. Nearly
        // parallel ones meet far away, which the distance from the drawn corner catches.
        if (sides[(i + count - 1) % count].intersects(sides[i], &corner) == QLineF::NoIntersection
            || distance(corner, outline[at[i]]) > 0.25 * diagonal(outline))
            return {};
        corners << corner;
    }
    // Two successive turns in opposite directions mean a dent, and such a polygon is not accepted.
    double way = 0; // round which it goes
    for (qsizetype i = 0; i < count; ++i) {
        const QPointF in = corners[(i + 1) % count] - corners[i];
        const QPointF out = corners[(i + 2) % count] - corners[(i + 1) % count];
        const double turn = cross(in, out);
        if (turn * way < 0)
            return {};
        way = turn;
    }
    double sum = 0;
    for (const QPointF point : outline) {
        double off = std::numeric_limits<double>::max();
        for (qsizetype i = 0; i < count; ++i) {
            const QPointF start = corners[i], side = corners[(i + 1) % count] - start;
            // Held between the two ends, so that the distance is to the side itself and not to its
            // extension.
            const double along = std::clamp(
                QPointF::dotProduct(point - start, side) / QPointF::dotProduct(side, side), 0., 1.);
            off = std::min(off, distance(point, start + side * along));
        }
        sum += off * off;
    }
    // Divided by the radius of a circle of the same area, to be comparable with the error of the
    // ellipse: 5 off at a radius of 100 gives 0.05.
    return {std::sqrt(sum / double(outline.size())) / std::sqrt(of.area / kPi), corners};
}

} // namespace

std::optional<CleanShape> recognizeShape(const QPolygonF &line)
{
    if (line.size() < 3 || diagonal(line) < 40)
        return {};
    QPolygonF loop = withoutOverlap(line);
    // The ends may stay apart by 15% of the length: up to 60 for a line of 400.
    if (distance(loop.first(), loop.last()) > 0.15 * length(loop))
        return {};
    // Closed first, then sampled with one point more, which falls on the start again and is
    // dropped. The 64 left do not repeat the start; the fits wrap round from the last to the
    // first.
    loop << loop.first();
    const QPolygonF outline = resampled(loop, kSamples + 1).first(kSamples);
    if (std::abs(turning(outline) - 2 * kPi) > 0.6)
        return {};
    const Moments of = moments(outline);
    const FoundEllipse ellipse = findEllipse(outline, of);
    const FoundPolygon polygon = findPolygon(outline, of);
    // Five or six corners come close to any round line, so the ellipse wins there with up to 1.8
    // times the error: against 0.04 for a hexagon, 0.072 is still enough. A polygon that was not
    // found has the largest error and loses to any acceptable ellipse.
    const double preference = polygon.corners.size() > 4 ? 1.8 : 1;
    if (ellipse.error < 0.09 && ellipse.error <= preference * polygon.error)
        return ellipse.shape;
    if (polygon.error >= 0.085)
        return {};
    MarkUpPolygon shape{QUuid::createUuid(), {}};
    for (const QPointF corner : polygon.corners)
        shape.points.push_back({float(corner.x()), float(corner.y())});
    return shape;
}

std::optional<DrawnShape> recognizeShape(const std::vector<QPolygonF> &others, const QPolygonF &last)
{
    // No other stroke is used then, so the list of used ones stays empty.
    if (const auto shape = recognizeShape(last))
        return DrawnShape{*shape, {}};
    // Each time the stroke that goes on closest to where the line ends
    DrawnShape found;
    QPolygonF line = last;
    while (found.used.size() + 1 < kMostStrokes) {
        // Gaps are measured as a share of the reach, so 1 is the limit. Strokes that together fill
        // 300 by 400 have a diagonal of 500 and may be up to 60 apart.
        double least = 1;
        std::size_t next = 0;
        bool isTurned = false;
        for (std::size_t i = 0; i < others.size(); ++i) {
            if (others[i].isEmpty() || std::ranges::count(found.used, i))
                continue;
            const double reach = 0.12 * diagonal(line.boundingRect() | others[i].boundingRect());
            // A stroke may have been drawn either way, so both of its ends are tried.
            for (const bool turned : {false, true}) {
                const QPointF start = turned ? others[i].last() : others[i].first();
                if (const double gap = distance(line.last(), start) / reach; gap < least)
                    least = gap, next = i, isTurned = turned;
            }
        }
        // Still exactly the starting value, so no stroke left is within reach.
        if (least == 1)
            break;
        found.used.push_back(next);
        QPolygonF stroke = others[next];
        if (isTurned)
            std::ranges::reverse(stroke);
        // The line grows only at its end, and the next search starts from the new one. Trying
        // after each join stops at the first shape found, before further strokes are drawn in.
        line += stroke;
        if (const auto shape = recognizeShape(line)) {
            found.shape = *shape;
            return found;
        }
    }
    return {};
}

} // namespace vardel
