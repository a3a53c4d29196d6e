/*
 * Draws a page with its sizes, radii, angles and edge names onto paper through a QPainter, with
 * one transform from page to paper. Places are shared through _room: cut-outs are entered first,
 * edges as they are drawn and texts once they have a place, and what comes later looks for a spot
 * that is still free. The order in drawPage() is therefore one of priority: elements, lengths of
 * sides, radii, angles and last the names of edges. Content for reference is painted pale, by an
 * opacity that is set for a while and then restored.
 */
#include "render/PaperPainter.h"

#include "adornments/ShapeEdgeLines.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/elements/SlabShapeElement.h"
#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/EdgeStyleQueries.h"
#include "render/AdornmentDisplay.h"
#include "render/PainterParts.h"
#include "render/TextMeasure.h"

#include <numbers>

namespace vardel {

namespace {

constexpr double kPi = std::numbers::pi;
constexpr double kReferenceOpacity = 0.35;
constexpr double kFurthest = 10000; // that a text is moved; no paper is wider

} // namespace

QTransform fitOnPaper(
    const Rect &box, const QRectF &area, double share, double smallestZoom, double largestZoom)
{
    const double width = box.width(), height = box.height();
    // Stays for a box without width or height, whatever the limits are.
    double zoom = 1;
    if (width > 0 && height > 0)
        zoom = std::max(
            smallestZoom,
            std::min(largestZoom, std::min(area.width() / width, area.height() / height) * share));
    const double x = (double(box.left) + box.right) / 2, y = (double(box.top) + box.bottom) / 2;
    return {zoom, 0, 0, -zoom, area.center().x() - x * zoom, area.center().y() + y * zoom};
}

PaperPainter::PaperPainter(
    QPainter &painter, const EdgeStyleSetEntity &styles, const Units &units, const PaperLook &look,
    const QTransform &pageToPaper, const QRectF &area)
    : _painter(painter)
    , _styles(styles)
    , _units(units)
    , _look(look)
    , _edges(styles, false)
    , _map(pageToPaper)
    , _zoom(std::hypot(pageToPaper.m11(), pageToPaper.m12()))
    , _room(area)
{
    painter.setRenderHint(QPainter::Antialiasing);
}

// Pens are kept under the style that was asked for, so a replacement is looked up once for each.
QPen PaperPainter::penOf(int edgeStyle) const
{
    if (const auto known = _pens.constFind(edgeStyle); known != _pens.cend())
        return *known;
    int shown = edgeStyle;
    const auto isKnown = [this](int id) { return _styles.isEdgeStyleActive(id) && _edges.knows(id); };
    // A style that is not active or has no pen becomes 0, and if that is not known either, the
    // reference style, which is taken unchecked.
    for (int other : {0, _styles.getReferenceEdgeStyle().styleId})
        if (!isKnown(shown))
            shown = other;
    QPen pen = _edges.pen(shown, DrawingStyle::Normal);
    pen.setWidthF(_look.edgeWidth);
    QList<qreal> dashes = pen.dashPattern();
    for (qreal &dash : dashes)
        dash = std::max(dash, 1.0); // dots are as long as they are wide
    if (dashes.isEmpty())
        pen.setStyle(Qt::SolidLine);
    else
        pen.setDashPattern(dashes);
    // Round caps would add half a width to both ends of each dash and so close short gaps.
    pen.setCapStyle(dashes.isEmpty() ? Qt::RoundCap : Qt::FlatCap);
    return *_pens.insert(edgeStyle, pen);
}

void PaperPainter::drawPage(
    const DrawingEntity &drawing, const Adornments &adornments, const AdornmentAids &aids)
{
    _isEdgeStyleShowing = aids.isEdgeStyleShowing;
    // Before all else, as texts and lengths can only avoid cut-outs that _room already has.
    for (const auto &piece : stoneOf(adornments, _styles))
        keepOthersOut(*piece);
    const auto drawAll = [&] {
        draw(drawing.elements);
        drawAdornments(drawing, adornments, aids);
    };
    if (!drawing.isReferenceOnly)
        return drawAll();
    // Has to come before drawForReference(), which lowers the opacity: shadeForReference() paints
    // nothing then.
    shadeForReference(drawing.boundingBox());
    drawForReference(drawing.boundingBox(), drawAll);
}

// Goes over the elements several times, since texts and shades must be there before the first line
// is drawn. Containers come back here with their children by way of draw(const Element &).
void PaperPainter::draw(const ElementList &elements)
{
    const auto isSeen = [](const ElementPtr &element) { return !element->isDeleted && element->isValid(); };
    for (const ElementPtr &element : elements) // what the user wrote has its place; all else makes room
        if (const auto *text = as<TextElement>(element); text && isSeen(element))
            _room.take(boxOf(*text).corners, PaperRoom::Text);
    for (const ElementPtr &element : elements) // nothing vanishes below them
        if (element->type() == ElementType::ReferenceNote && isSeen(element))
            shadeForReference(element->boundingBox());
    std::vector<Length> lengths; // that the user wants to see; they look for room between all others
    for (const ElementPtr &element : elements)
        if (isSeen(element) && element->type() == ElementType::AnnotationLineMeasurement)
            lengths.push_back({element->start(), element->end(), {}, 0.5, true});
        else if (isSeen(element))
            draw(*element);
    // Last, when the edges of this list are in _room and can be avoided.
    drawLengths(lengths);
}

void PaperPainter::draw(const Element &element)
{
    const auto isShowing = [this](int style) { return !_isEdgeStyleShowing || _isEdgeStyleShowing(style); };
    const ElementList *children = element.elements();
    switch (element.type()) {
    case ElementType::Line:
        if (isShowing(element.edgeStyle)) {
            const QLineF line(map(element.start()), map(element.end()));
            _painter.setPen(penOf(element.edgeStyle));
            _painter.drawLine(line);
            _room.take(line, PaperRoom::Edge);
        }
        break;
    case ElementType::Arc:
        if (const auto *arc = as<ArcElement>(&element); isShowing(element.edgeStyle)) {
            _painter.setPen(penOf(element.edgeStyle));
            // The curve is painted as a whole, but _room gets 16 chords. For a quarter circle with
            // a radius of 100 on paper these are at most 0.12 off the curve, for a full circle
            // about 2.
            drawArc(_painter, {arc->origin(), arc->radius(), arc->angleStart(), arc->sweep()}, _map);
            constexpr int kParts = 16;
            const auto at = [&](int part) {
                return map(geometry::pointFromAngleDistance(
                    arc->origin(), arc->angleStart() + arc->sweep() * float(part) / kParts, arc->radius()));
            };
            for (int part = 0; part < kParts; ++part)
                _room.take(QLineF(at(part), at(part + 1)), PaperRoom::Edge);
        }
        break;
    case ElementType::Ellipse: // shown or hidden as a whole
        if (!children->empty() && isShowing(children->front()->edgeStyle))
            draw(*children);
        break;
    case ElementType::Text:
        drawText(*as<TextElement>(&element));
        break;
    case ElementType::ReferencePoint:
        drawReferencePoint(element.origin());
        break;
    case ElementType::AnnotationAngleMeasurement:
        drawAngle(element);
        break;
    case ElementType::ReferenceNote:
        // The opacity is set and not multiplied, so a note on a page that is itself for reference
        // gets no paler.
        drawForReference(element.boundingBox(), [&] { draw(*children); });
        break;
    // Containers are drawn by their children; what has none and no case above is passed over.
    default:
        if (children)
            draw(*children);
    }
}

// Grows with the page within the limits of the look, so on a much reduced page a text is larger
// than its share. boxOf() and drawText() both ask here, which keeps the reserved box as large as
// the painted text.
PaperText PaperPainter::fontOf(const TextElement &text) const
{
    return {std::clamp(text.textFontSize() * _zoom, _look.smallestText, _look.largestText)};
}

PaperBox PaperPainter::boxOf(const TextElement &text) const
{
    const QSizeF size = fontOf(text).measure(text.text);
    const double c = std::cos(text.angle), s = std::sin(text.angle);
    // Diagonal of the turned text from its start. Angles run the other way on paper, where y
    // points down: 40 x 10 at 90 degrees gives (10, -40), so the middle is 5 to the right of the
    // start and 20 above it.
    const QPointF toMiddle(size.width() * c + size.height() * s, size.height() * c - size.width() * s);
    return {map(text.start()) + toMiddle / 2, size, -text.angle};
}

void PaperPainter::drawText(const TextElement &text)
{
    fontOf(text).draw(_painter, map(text.start()), text.text, Qt::AlignLeft, -text.angle);
}

void PaperPainter::drawReferencePoint(Point point)
{
    // On paper, thus the same at every zoom.
    constexpr double kArm = 5, kRadius = 2.5;
    const QPointF at = map(point);
    _painter.setPen(QPen(_edges.reference, _look.ruleWidth));
    _painter.setBrush(Qt::NoBrush);
    _painter.drawLine(QLineF(at.x(), at.y() - kArm, at.x(), at.y() + kArm));
    _painter.drawLine(QLineF(at.x() - kArm, at.y(), at.x() + kArm, at.y()));
    _painter.drawEllipse(at, kRadius, kRadius);
}

void PaperPainter::drawAngle(const Element &measurement)
{
    constexpr float kArrow = 1; // centimetres on the page
    const auto &angle = *as<AnnotationAngleMeasurementElement>(&measurement);
    QPen pen(_look.length.color, _look.ruleWidth);
    // Both strokes of an arrowhead are turned from the radius, by 70 and 120 degrees, which puts
    // them on either side of the tangent at 90. At the end of the arc side is -1, so that this
    // head opens the other way.
    for (const auto &[tip, direction, side] :
         {std::tuple(angle.start(), angle.angleStart(), 1), std::tuple(angle.end(), angle.angleEnd(), -1)})
        for (double spread : {70, 120}) {
            _painter.setPen(pen);
            const float turned = direction + float(side * geometry::degreesToRadians(spread));
            _painter.drawLine(QLineF(map(tip), map(geometry::pointFromAngleDistance(tip, turned, kArrow))));
        }
    // Set after the arrowheads, which stay solid.
    pen.setStyle(Qt::DashDotDotLine);
    pen.setCapStyle(Qt::FlatCap);
    _painter.setPen(pen);
    drawArc(_painter, {angle.origin(), angle.radius(), angle.angleStart(), angle.sweep()}, _map);
    // The number is painted by drawAnglesAsText() once the lengths have their places. By then the
    // opacity of a note is restored, so that of now is kept with it. The address is kept too: the
    // element has to live until then.
    _angles.push_back({&angle, _painter.opacity()});
}

// Behind the lengths of the sides, which cross at inner corners
void PaperPainter::drawAnglesAsText()
{
    constexpr double kStep = 2, kLastStep = 40;
    const double opacity = _painter.opacity();
    PaperText font = _look.length;
    font.size *= 0.7;
    // Taking the list leaves it empty, so no angle is told twice.
    for (const auto &[angle, angleOpacity] : std::exchange(_angles, {})) {
        const QString text = _units.formatAngle(geometry::degreesToRadians(angle->angle()));
        const QPointF outward = unit(map(angle->mid()) - map(angle->origin()));
        const double turned = readableAngle({-outward.y(), outward.x()});
        const QPointF nearest = map(angle->mid()) + outward * font.size;
        QPointF center = nearest;
        // Moves outwards along the radius in 20 steps, from 0 to 38. If none is free, the number
        // stands at the nearest place and covers what is there, so no angle goes without its
        // number.
        for (double away = 0; away < kLastStep; away += kStep)
            if (const QPointF place = nearest + outward * away;
                _room.isFree(PaperBox(place, font.measure(text), turned))) {
                center = place;
                break;
            }
        _painter.setOpacity(angleOpacity);
        drawCentered(font, center, text, turned);
    }
    _painter.setOpacity(opacity);
}

void PaperPainter::shadeForReference(const Rect &box)
{
    // Inside content that is already pale the shade is left out. The corners are normalized
    // because the flipped y may give the rectangle a negative height.
    if (_painter.opacity() == 1)
        _painter.fillRect(QRectF(map(box.topLeft()), map(box.bottomRight())).normalized(), "#F7F7F7");
}

// Pale, and named so
void PaperPainter::drawForReference(const Rect &box, const std::function<void()> &content)
{
    const double opacity = _painter.opacity();
    _painter.setOpacity(kReferenceOpacity);
    content();
    constexpr double kSmallest = 8, kLargest = 25;
    const QString text = textOf("Pdf_JobDrawingReferenceOnly");
    PaperText font{kLargest, QFont::Bold, "#5A5A5A"};
    const double room = 0.7 * std::abs(box.width()) * _zoom; // names of edges and sizes stand beside it
    // Measured at the largest size and reduced in proportion: a text of 250 in a room of 210 gets
    // 25 * 210 / 250 = 21. Below 8 it is not reduced further and may be wider than the box.
    font.size = std::clamp(kLargest * room / font.measure(text).width(), kSmallest, kLargest);
    font.draw(_painter, map(box.center()), text, Qt::AlignCenter);
    _painter.setOpacity(opacity);
}

// Enters the convex hull of each cut-out, so the notch of one shaped like an L is kept free as
// well.
void PaperPainter::keepOthersOut(const SlabShapeElement &piece)
{
    for (const ElementPtr &cutout : piece.unfinishedCutouts) {
        const ElementList *outline = cutout->elements();
        const Rect box = outline ? boundingBoxOf(*outline) : Rect();
        if (!(box.width() > 0 && box.height() > 0))
            continue; // of a damaged file
        Points points;
        // The middle counts too: an arc bulges beyond the line between its ends.
        for (const ElementPtr &element : *outline)
            points.insert(points.end(), {element->start(), element->mid(), element->end()});
        std::vector<QPointF> corners;
        for (const Point corner : Polygon(points).monotoneChainConvexHull())
            corners.push_back(map(corner));
        _room.take(corners, PaperRoom::Cutout);
    }
}

// Turns page lengths into wishes for placeLengths(), which finds all places together and enters
// them in _room, then paints the result.
void PaperPainter::drawLengths(const std::vector<Length> &lengths)
{
    std::vector<PaperLength> wanted;
    for (const Length &length : lengths) {
        if (!allValid(length.start, length.end))
            continue;
        const auto [first, second] = geometry::reorderPointsByLeftMost(length.start, length.end);
        const QLineF side(map(first), map(second));
        const QPointF along = unit(side.p2() - side.p1());
        QPointF outward;
        if (length.aside.isValid())
            outward = QPointF(-along.y(), along.x());
        // The normal may point to either side; this turns it towards the point aside. For a side
        // from (0, 0) to (10, 0) it is (0, 1), and a point at (5, -4) gives -4, so it becomes (0,
        // -1). Without such a point it stays null and the number goes on the line.
        if (QPointF::dotProduct(map(length.aside) - side.p1(), outward) < 0)
            outward = -outward;
        // Measured on the page, not on paper, so the zoom does not change what is told.
        wanted.push_back(
            {side, outward, _units.formatWithUnit(float(first.distance(second))), length.position,
             length.isAskedFor});
    }
    const std::vector<PlacedLength> placed = placeLengths(std::move(wanted), _look.length, _room);
    _painter.setPen(QPen(_look.rule, _look.ruleWidth));
    // All rules come before the first number: a number may lie on the rule of another length, and
    // its white ground has to cover that.
    for (const PlacedLength &length : placed)
        for (const QLineF &rule : length.rules)
            _painter.drawLine(rule);
    for (const PlacedLength &length : placed) {
        const PaperBox digits(length.center, length.digits + QSizeF(2, 0), length.angle);
        _painter.setPen(Qt::NoPen);
        _painter.setBrush(Qt::white); // of all that it covers
        _painter.drawConvexPolygon(digits.corners.data(), int(digits.corners.size()));
        length.font.draw(_painter, length.center, length.text, Qt::AlignCenter, length.angle);
    }
}

// Painting and reserving belong together here: a text painted without this is not avoided by those
// that follow.
void PaperPainter::drawCentered(const PaperText &font, QPointF center, const QString &text, double angle)
{
    font.draw(_painter, center, text, Qt::AlignCenter, angle);
    _room.take(PaperBox(center, font.measure(text), angle).corners, PaperRoom::Text);
}

// Puts a name into its box, made smaller where needed to fill at most 0.9 of the length it runs
// along.
void PaperPainter::drawName(const Rect &box, const QString &text)
{
    constexpr double kStep = 3, kFull = 0.9;
    PaperText font;
    const QSizeF room = QSizeF(box.width(), box.height()) * _zoom;
    const double length = font.measure(text).width();
    // Turned only if it is too wide and the box is higher than wide. A name of 200 in a box of 100
    // x 300 stands upright at full size, as 270 are enough; in one of 100 x 80 it stays level at
    // 90 / 200 = 0.45 of its size.
    const bool isUpright = length > room.width() * kFull && room.height() > room.width();
    font.size *= std::min(1.0, (isUpright ? room.height() : room.width()) * kFull / length);
    const QSizeF level = font.measure(text), size = isUpright ? level.transposed() : level;
    const QPointF middle = map(box.center());
    const double angle = isUpright ? -kPi / 2 : 0;
    // How far the name can move and stay in the box. Below 0 no place is tried, and the name goes
    // to the middle.
    const double right = std::min((room.width() - size.width()) / 2, kFurthest),
                 up = std::min((room.height() - size.height()) / 2, kFurthest);
    // From the middle outwards, to all four sides alike. Up and down is tried before sideways, in
    // finer steps: 3 against 12.
    for (double x = 0; x <= right; x += 4 * kStep)
        for (double y = 0; y <= up; y += kStep)
            for (const QPointF away : {QPointF(x, y), {x, -y}, {-x, y}, {-x, -y}})
                if (_room.isFree(PaperBox(middle + away, size, 0)))
                    return drawCentered(font, middle + away, text, angle);
    // A name is never left out, even if it covers something.
    drawCentered(font, middle, text, angle);
}

// Where there is no room for it, one corner tells the radius of all around it that are alike.
void PaperPainter::drawRadii(const ElementList &round, const Adornments &adornments)
{
    constexpr double kAround = 150;
    QHash<QUuid, PolygonPtr> pieces; // by the elements of their edges
    for (const auto &[polygon, edges] : adornments.polygons)
        for (const LineEdgePtr &edge : edges)
            for (const ElementPtr &element : edge->elements)
                pieces.insert(element->uuid, polygon);
    std::vector<std::pair<QPointF, float>> told;
    const std::vector<std::vector<ToldArc>> radii = arcsWithRadius(round);
    // First each arc tries for a free place. In the second round, where lines may be covered, an
    // arc is passed over if its radius is told within 150 on paper, also by itself. Of four equal
    // corners of a square of 100 without free places, one gets its number, as even the opposite
    // one is only 141 away.
    for (const bool coversOthers : {false, true})
        for (const std::vector<ToldArc> &arcs : radii)
            for (const ToldArc &each : arcs) {
                const QPointF middle = map(each.arc->mid());
                const float radius = each.arc->radius();
                const auto tellsIt = [&](const std::pair<QPointF, float> &other) {
                    return std::abs(other.second - radius) < kEqualityTolerance
                        && QLineF(other.first, middle).length() < kAround;
                };
                if (!(coversOthers && std::ranges::any_of(told, tellsIt))
                    && drawRadius(*each.arc, pieces.value(each.arc->uuid), coversOthers))
                    told.emplace_back(middle, radius);
            }
}

bool PaperPainter::drawRadius(const ArcElement &arc, const PolygonPtr &piece, bool coversOthers)
{
    const QString text = "R " + _units.formatWithUnit(arc.radius());
    const QPointF inward = unit(map(arc.origin()) - map(arc.mid()));
    const QSizeF size = _look.note.measure(text);
    // Half of what the level text measures in this direction, and 2 more, so that it clears the
    // arc. A text of 30 x 10 gets 17 sideways, but 7 up or down.
    double away = (std::abs(inward.x()) * size.width() + std::abs(inward.y()) * size.height()) / 2 + 2;
    if (piece && !piece->containsPoint(arc.origin())) // behind the lengths of the sides that meet there
        away += 1.5 * size.height();
    // Radii may stand in cut-outs in either round, but never on another text.
    const int kinds = coversOthers ? PaperRoom::Text : PaperRoom::Anything & ~PaperRoom::Cutout;
    // Six places, up to 2.5 heights further in. If none is free the caller decides whether another
    // corner tells it.
    for (double further = 0; further < 3; further += 0.5)
        if (const QPointF center = map(arc.mid()) + inward * (away + further * size.height());
            _room.isFree(PaperBox(center, size), kinds)) {
            drawCentered(_look.note, center, text);
            return true;
        }
    return false;
}

// Across it where there is room on either side of the middle, else along two of its sides
void PaperPainter::addSizes(std::vector<Length> &lengths, const EllipseElement &ellipse)
{
    const Point middle = ellipse.origin(), right = ellipse.getPointAtAngle(0), top = ellipse.top();
    const Point left = ellipse.getPointAtAngle(kPi), bottom = ellipse.bottom();
    const bool isCircle = ellipse.isCircle(kEqualityTolerance); // whose sizes are one
    // Tells whether the number fits into one half of the line across, clear of the middle. One
    // that is 40 wide needs 40 * 0.8 + 6 = 38, so the line has to be longer than 76 on paper.
    const auto fits = [this](float size) {
        const QSizeF figure = _look.length.measure(_units.formatWithUnit(size));
        return figure.width() * 0.8 + 6 < size * _zoom / 2;
    };
    if (isCircle || (fits(ellipse.width()) && fits(ellipse.height()))) {
        if (!isCircle) {
            _room.take(PaperBox(map(middle), {2, 2}).corners, PaperRoom::Text); // where they cross
            // Off the middle, where the other line crosses.
            lengths.push_back({top, bottom, {}, 0.3});
        }
        return lengths.push_back({left, right, {}, 0.3});
    }
    // Moves a point by the way from the middle to a side. With the middle at (0, 0), right at (30,
    // 0) and top at (0, 10), the first length runs from (-30, 10) to (30, 10), and the point
    // aside, (0, 20), lies beyond it and so puts the number outside.
    const auto beyond = [&](Point at, Point side) { return at.moved(side.x - middle.x, side.y - middle.y); };
    lengths.push_back({beyond(left, top), beyond(right, top), beyond(top, top)});
    lengths.push_back({beyond(top, right), beyond(bottom, right), beyond(right, right)});
}

// Labels are laid out on the page, so sizes on paper are divided by the zoom: a gap of 3 is 1.5 at
// a zoom of 2.
LabelLook PaperPainter::labelLook() const
{
    constexpr double kGap = 3, kShortest = 4; // a name would be wider than such an edge
    return {float(_look.note.size / _zoom), 1, float(kGap / _zoom), float(kShortest / _zoom)};
}

void PaperPainter::draw(const EdgeStyleLabel &label)
{
    constexpr double kStep = 6;
    if (!label.isValid())
        return;
    const QPointF at = map(label.start), first = map(label.baseLineStart), last = map(label.baseLineEnd);
    const QPointF along = unit(last - first), middle = (first + last) / 2;
    // Points from the edge to the side on which the label was placed.
    QPointF inward(-along.y(), along.x());
    if (QPointF::dotProduct(at - middle, inward) < 0)
        inward = -inward;
    const double angle = readableAngle({std::cos(label.angle), -std::sin(label.angle)});
    PaperText font = _look.note;
    QPointF nearest = at;
    // A label that was placed in a cut-out may stay there; for others cut-outs are taken.
    const int own = _room.isFree(PaperBox(at, {1, 1}), PaperRoom::Cutout) ? 0 : PaperRoom::Cutout;
    const int all = PaperRoom::Anything & ~own;
    // Every size is tried at the edge before the name moves 1.2 and then 2.4 of its heights behind
    // it. Covering the rules of lengths comes last, again at the edge.
    for (const auto &[kinds, behind] :
         {std::pair(all, 0.0), {all, 1.2}, {all, 2.4}, {all & ~PaperRoom::Rule, 0.0}})
        for (const double scale : {1.0, 0.8, 0.6, 0.5}) { // smaller ones lie nearer to the edge
            font.size = _look.note.size * scale;
            const QSizeF size = font.measure(label.text);
            const QSizeF letters(size.width(), size.height() * (scale < 1 ? 0.7 : 1)); // they are capitals
            // Keeps the gap in proportion: a name 10 away from its edge is 6 away at a scale of
            // 0.6.
            nearest = at - inward * QPointF::dotProduct(at - middle, inward) * (1 - scale);
            // The centre may be this far from the middle of the edge: 30 for a name of 40 on an
            // edge of 100. If it starts at 10, steps go up to 40, which reaches -30 at the other
            // end.
            const double reach = (QLineF(first, last).length() - size.width()) / 2,
                         away = behind * size.height(),
                         from = QPointF::dotProduct(nearest - middle, along); // others may have moved it
            for (double step = 0; step <= std::clamp(reach + std::abs(from), 0.0, kFurthest); step += kStep)
                for (const int side : {1, -1}) {
                    if (step > 0 && std::abs(from + step * side) > reach)
                        continue; // beyond the end
                    const QPointF center = nearest + inward * away + along * step * side;
                    // The second box is a thin strip from the nearest place to this one. An edge
                    // across it would make the name look like that of the other edge.
                    if (_room.isFree(PaperBox(center, letters, angle), kinds)
                        && _room.isFree(
                            PaperBox(center - inward * away / 2, {1, away}, angle), PaperRoom::Edge))
                        return drawCentered(font, center, label.text, angle);
                }
        }
    // Without a free place the label gives way to its substitute, if it has one, or is left out.
    if (label.otherwise)
        draw(*label.otherwise);
}

// Lines for reference around a cutout, where their lengths would be taken for its own: the rim of a sink.
// Groups were not placed on a point, and cabinets have no cutout.
static QSet<QUuid> linesAroundCutouts(const ElementList &page, const EdgeStyleSetEntity &styles)
{
    QSet<QUuid> lines;
    for (const ElementPtr &element : page) {
        const auto *dropIn = as<DropInElement>(element);
        if (!dropIn || !dropIn->initialOriginSnapPoint.isValid())
            continue;
        const ElementList parts = flattenElements({element});
        if (hasEdges(parts, styles))
            for (const ElementPtr &part : parts)
                if (!hasNonDefaultEdge(*part, styles))
                    lines.insert(part->uuid);
    }
    return lines;
}

// Every step enters its texts in _room, so the next one has to make do with what is left. Lengths
// go first, names of edges last.
void PaperPainter::drawAdornments(
    const DrawingEntity &drawing, const Adornments &adornments, const AdornmentAids &aids)
{
    const ElementList &page = drawing.elements;
    if (drawing.hasProjector() && aids.dimensions) {
        const QSet<QUuid> rims = linesAroundCutouts(page, _styles);
        const auto isTold = [&](const ElementPtr &element) {
            return aids.isEdgeStyleShowing(element->edgeStyle) && !rims.contains(element->uuid);
        };
        const QHash<QUuid, QUuid> ellipses = ellipsesOfArcs(page);
        const auto isOfEllipse
            = [&ellipses](const ElementPtr &element) { return ellipses.contains(element->uuid); };
        LineEdges measured;
        for (const auto &shape : adornments.shapeAdornments)
            std::ranges::copy_if(shape->toldEdges, std::back_inserter(measured), [&](const auto &edge) {
                // Roundings are told by their radius and ellipses by addSizes(), so neither
                // belongs here. One element that is shown and no rim is enough for an edge to be
                // told.
                return edge->kind != ToldEdge::Rounding && std::ranges::none_of(edge->elements, isOfEllipse)
                    && std::ranges::any_of(edge->elements, isTold);
            });
        std::vector<Length> lengths;
        for (const LineEdgePtr &edge : withoutRepeated(measured))
            lengths.push_back({edge->measurementStart, edge->measurementEnd, edge->refDrawPoint});
        // Added to the same list, because placeLengths() can weigh only the lengths of one call
        // against each other.
        for (const ElementPtr &element : page)
            if (const auto *ellipse = as<EllipseElement>(element); ellipse && isLive(*ellipse))
                addSizes(lengths, *ellipse);
        drawLengths(lengths);
    }
    if (drawing.hasProjector() && aids.radius) {
        ElementList round;
        std::ranges::copy_if(page, std::back_inserter(round), [](const ElementPtr &element) {
            return element->type() == ElementType::Arc || element->type() == ElementType::DropIn;
        });
        drawRadii(round, adornments);
    }
    // Needed even if neither lengths nor radii are wanted, and before the return below: draw() has
    // left the numbers of the angles to this call.
    drawAnglesAsText();
    if (!aids.edgeStyleLabels)
        return;
    std::vector<Rect> notes;
    for (const ElementPtr &element : page)
        if (element->type() == ElementType::ReferenceNote && isLive(*element))
            notes.push_back(element->boundingBox());
    const AdornmentContext context{drawing, _styles, &measureText, aids.isEdgeStyleShowing};
    for (const EdgeStyleLabelPtr &label : edgeStyleLabelsOf(context, adornments, labelLook())) {
        // A label that starts inside a note for reference is painted as pale as the note.
        const bool isReference = std::any_of(notes.begin(), notes.end(), [&label](const Rect &box) {
            return box.containsPoint(label->start);
        });
        const double opacity = _painter.opacity();
        if (isReference)
            _painter.setOpacity(kReferenceOpacity);
        draw(*label);
        _painter.setOpacity(opacity);
    }
}

} // namespace vardel
