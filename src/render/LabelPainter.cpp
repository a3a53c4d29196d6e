/*
 * Decides where the texts of a drawing go and paints them, in one pass per call. Points come in
 * page units and are mapped to pixels, where texts are measured, while edges are looked up by
 * mapping the searched area back to the page. A text that must not be covered claims a polygon in
 * a shared list of taken places, and later ones test against it, so the order of calls in
 * paintLabels is the order of priority. Lengths beside their edges claim a place at once but are
 * painted only after the other labels, since some still change sides.
 */
#include "render/LabelPainter.h"

#include "core/BoxIndex.h"
#include "core/Geometry.h"
#include "render/DrawingLook.h"
#include "render/Glyphs.h"
#include "render/PainterParts.h"
#include "render/ToldLengths.h"

#include <QPainter>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>
#include <ranges>

namespace vardel {

namespace {

double along(QPointF direction, QSizeF size) // half of what a box covers in that direction
{
    return std::abs(direction.x()) * size.width() / 2 + std::abs(direction.y()) * size.height() / 2;
}

// Writes the texts; those that only help give way to what stands there already.
class LabelPainter
{
public:
    // Painter, list, look and map are kept as references and must outlive this object. The scale
    // is the length of the mapped x unit, so a turned map gives the same value as a level one; it
    // stands for both axes, which therefore have to be scaled alike.
    LabelPainter(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
        : _painter(painter)
        , _list(list)
        , _look(look)
        , _map(map)
        , _toPage(map.inverted())
        , _scale(std::hypot(map.m11(), map.m12()))
    {
    }

    // Has to run before texts are placed. The square keeps texts off the mark, while the centre
    // alone serves stepPastMarks, which moves a length along its line instead of giving it up.
    void keepFree(const DisplayList::Marker &marker)
    {
        const QPointF center = point(_map, marker.at), reach(kMark, kMark);
        keepFree(QRectF(center - reach, center + reach));
        _marks.push_back(center);
    }

    void draw(const DisplayList::Label &label)
    {
        // The scale is in pixels per page unit. A label left out here claims no place either, so
        // others may use its room.
        if (_scale < label.fromZoom)
            return;
        // For a note with an aside, the chain stops at the first drawBeside that returns true. The
        // last two calls may cover lines, but still no taken place, so a note can end up not drawn
        // at all.
        switch (label.tag) {
        case DisplayList::Tag::Length:
            drawLength(label);
            break;
        case DisplayList::Tag::RunningLength:
            drawRunning(label);
            break;
        case DisplayList::Tag::Note:
            if (!label.aside.isValid())
                drawOnLine(label);
            else // clear of both sides of a rounded corner, outside it rather than across other edges
                drawBeside(label, std::numbers::sqrt2) || drawBeside(label, 1) || drawBeside(label, -1)
                    || drawBeside(label, std::numbers::sqrt2, true) || drawBeside(label, 1, true);
            break;
        case DisplayList::Tag::Radius:
            drawRadius(label);
            break;
        case DisplayList::Tag::Text:
            drawOnLine(label);
            break;
        case DisplayList::Tag::Watermark:
            drawWatermark(label);
            break;
        case DisplayList::Tag::EdgeName:
            drawEdgeName(label);
        }
    }

    void draw(const DisplayList::Extent &extent)
    {
        if (extent.place == DisplayList::Extent::Beside)
            drawBeside(extent);
        else
            drawBetween(extent);
    }

    // Once all have their places. Of two so close that they read as one, the later goes to its edge's other
    // side, or else the first.
    void drawLengthsBeside()
    {
        // Extra pixels between neighbours in a row. Two texts of 30 by 14 read as one when their
        // centres are less than 14 apart in height and less than 30 + 8 = 38 in width.
        constexpr double kApart = 8;
        // An entry is told from the others by its address, so the argument has to be a reference
        // into _lengthsBeside; a copy would clash with itself.
        const auto isAlone = [this](const LengthBeside &length, QPointF center) {
            return std::ranges::none_of(_lengthsBeside, [&](const LengthBeside &other) {
                const QPointF way = other.center - center;
                const QSizeF reach = (length.text.size + other.text.size) / 2;
                return std::abs(way.y()) < reach.height() && std::abs(way.x()) < reach.width() + kApart
                    && &other != &length;
            });
        };
        // Going backwards gives the later of two the first chance to move. Once it has moved, the
        // earlier one finds itself alone and stays; if it could not, the earlier one tries. Each
        // is painted right after its decision and does not move again.
        for (LengthBeside &length : _lengthsBeside | std::views::reverse) {
            // The centre mirrored at the point on the edge: with the edge at (100, 50) and the
            // text at (100, 35) it becomes (100, 65).
            const QPointF across = 2 * length.at - length.center;
            const QPolygonF place = box(across, length.text.size);
            // The length's own claim does not stand in the way of isFree, as both spots are at
            // least 5 pixels clear of the edge point on opposite sides.
            if (!isAlone(length, length.center) && isAlone(length, across) && isFree(place)
                && !meetsLine(box(across, length.text.size + QSizeF(6, 0)), length.at)
                && !isBehindOther(length.at, across)) {
                // Replaces the old claim, so the spot left behind is free for the corners and
                // captions that follow. The index still fits because _taken only grows at its end.
                _taken[length.place] = {place.boundingRect(), place};
                length.center = across;
            }
            _painter.fillPath(length.text.path.translated(length.center), length.ink);
        }
    }

    // An arc with an arrow at each end and the figure on its middle, or outside it where it is too short.
    void draw(const DisplayList::Angle &angle)
    {
        // Arrow length in pixels, and the turn of each barb from the arrow's axis in radians.
        constexpr double kArrow = 10, kSpread = 0.4;
        const DisplayList::Arc &arc = angle.arc;
        const double radius = arc.radius * _scale, length = radius * arc.sweep;
        // Takes an angle counted from the start of the arc and gives the pixel on it, so 0 and the
        // sweep are the two tips.
        const auto at = [&](double turned) {
            return point(
                _map,
                {arc.center.x + arc.radius * float(std::cos(arc.startAngle + turned)),
                 arc.center.y + arc.radius * float(std::sin(arc.startAngle + turned))});
        };
        _painter.setPen(measurePen(arc.style));
        _painter.setBrush(Qt::NoBrush);
        drawArc(_painter, arc, _map);
        // Both arrows together take at most half of the arc: on one 24 pixels long each gets 6
        // instead of 10.
        const double reach = std::min(kArrow, length / 4);
        // An angle of reach / radius spans an arc of just that many pixels, so each arrow points
        // along the curve near its tip and not along the chord.
        for (const auto &[tip, inside] :
             {std::pair(at(0), at(reach / radius)), std::pair(at(arc.sweep), at(arc.sweep - reach / radius))})
            for (double turn : {kSpread, -kSpread}) {
                const QPointF barb = QTransform().rotateRadians(turn).map(unit(inside - tip) * reach);
                _painter.drawLine(QLineF(tip, tip + barb));
            }
        // The function returns by value; binding the result to a const reference keeps it alive
        // until the end of the scope.
        const Glyphs &text = glyphs(angle.text, 16, QFont::DemiBold);
        const QPointF middle = at(arc.sweep / 2), outward = unit(middle - point(_map, arc.center));
        // The chord has to hold the text and the 8 pixels of ground on either side that groundOf
        // adds.
        const bool fits = QLineF(at(0), at(arc.sweep)).length() >= text.size.width() + 16;
        const QPointF away = fits ? QPointF() : outward * (along(outward, text.size) + 16);
        // The figure lies along the tangent. At the top of an arc outward is (0, -1), which gives
        // atan2(0, 1) = 0, a level text. Outside the arc it is level in any case.
        writeFigure(text, middle + away, fits ? std::atan2(outward.x(), -outward.y()) : 0, arc.style);
    }

    // Lengths stay clear of the overall sizes.
    void keepFree(const DisplayList::Extent &extent)
    {
        // Claims only the strip between the ends of the ticks. It comes from the same placeBeside
        // that the painting uses, so the claim and the line drawn later agree.
        const QLineF line = placeBeside(extent);
        const QPointF along = unit(line.p2() - line.p1()), aside(along.y() * kTick, -along.x() * kTick);
        keepFree(QPolygonF({line.p1() - aside, line.p2() - aside, line.p2() + aside, line.p1() + aside}));
    }

    // A thin line between two ticks
    void drawBeside(const DisplayList::Extent &extent)
    {
        const QLineF line = placeBeside(extent);
        const QPointF along = unit(line.p2() - line.p1()), aside(along.y(), -along.x());
        const Glyphs &text = glyphs(extent.text, 14, QFont::DemiBold);
        // Half of the break in the line. For a text 40 wide it is 28, and the line needs 2 * 28 +
        // 2 * 6 = 68 pixels to keep the text between its ticks.
        const double gap = text.size.width() / 2 + 8;
        _painter.setPen(QPen(_look.ink2, 1.5));
        for (QPointF end : {line.p1(), line.p2()})
            _painter.drawLine(QLineF(end - aside * kTick, end + aside * kTick));
        QPointF at = line.center();
        if (line.length() < 2 * gap + 2 * kTick) { // behind its end
            _painter.drawLine(line);
            at = line.p2() + along * gap;
        } else {
            _painter.drawLine(QLineF(line.p1(), at - along * gap));
            _painter.drawLine(QLineF(at + along * gap, line.p2()));
        }
        // The text runs from the start of the extent to its end, as readable is not applied here;
        // the order of the two points decides which way up it stands.
        _painter.fillPath(placeOf(at, std::atan2(along.y(), along.x())).map(text.path), _look.ink2);
    }

    // A small arc between the arms, and the angle behind it.
    void draw(const DisplayList::Corner &corner)
    {
        constexpr double kRadius = 24;
        const QPointF at = point(_map, corner.at);
        const QLineF arm1(at, point(_map, corner.end1)), arm2(at, point(_map, corner.end2));
        const double shorter = std::min(arm1.length(), arm2.length());
        // The sum of two unit vectors points along the bisector and is 2 * cos(half the angle)
        // long. For a right angle that is 1.414, and acos(0.707) gives 45 degrees. The clamp keeps
        // rounding from leaving the range of acos.
        const QPointF middle = unit(arm1.p2() - at) + unit(arm2.p2() - at);
        const double halfAngle = std::acos(std::clamp(std::hypot(middle.x(), middle.y()) / 2, 0.0, 1.0));
        const Glyphs &text = glyphs(corner.text, 13, QFont::DemiBold);
        const double extent = along(unit(middle), text.size);
        // Far enough to clear the arc, and to keep 4 pixels from both arms, whose distance from a
        // point on the bisector is away * sin(halfAngle). With an extent of 10, a half angle of 30
        // degrees gives max(38, 28) = 38, one of 15 degrees gives about 54: the sharper the
        // corner, the further out.
        const double away = std::max(kRadius + 4 + extent, (extent + 4) / std::sin(halfAngle));
        const QPolygonF place = box(at + unit(middle) * away, text.size + QSizeF(6, 0));
        const QPointF center = place.boundingRect().center();
        const auto endsOnText
            = [&](const QLineF &arm) { return !isFree(box(at + unit(arm.p2() - at) * kRadius, {2, 2})); };
        // The negated comparison also refuses infinity and NaN, which arms lying on each other can
        // lead to. The claim is made last, so a corner that is refused for another reason leaves
        // nothing in _taken.
        if (shorter < 3 * kRadius || !(away < shorter) || endsOnText(arm1) || endsOnText(arm2)
            || meetsLine(place) || !take(place))
            return;
        _painter.setPen(QPen(_look.ink2, 1.5));
        _painter.setBrush(Qt::NoBrush);
        // Brings the difference into -180 to 180, so the arc goes the short way: from 350 to 20
        // degrees it is 30 and not -330. QPainter counts angles in sixteenths of a degree.
        const double sweep = std::remainder(arm2.angle() - arm1.angle(), 360);
        _painter.drawArc(
            QRectF(at.x() - kRadius, at.y() - kRadius, 2 * kRadius, 2 * kRadius),
            int(std::lround(arm1.angle() * 16)), int(std::lround(sweep * 16)));
        _painter.fillPath(text.path.translated(center), _look.ink2);
    }

    // In one line or two, level or upright: as there is room. It stays away where there is none.
    void draw(const DisplayList::Caption &caption)
    {
        constexpr double kLine = 20, kMargin = 8;
        // Normalized because a map that turns or mirrors may swap the corners, and the size is
        // compared with the texts below.
        const QRectF box
            = QRectF(point(_map, caption.box.topLeft()), point(_map, caption.box.bottomRight())).normalized();
        // A caption of this kind neither asks for room nor claims it; it is painted over whatever
        // is there.
        if (caption.place == DisplayList::Caption::Over) {
            const Glyphs &text = glyphs(caption.text, 16, QFont::DemiBold);
            return drawTag(
                text, this->box(box.center(), {text.size.width() + 2 * kMargin, 28}), _look.fill,
                _look.inkFill);
        }
        const QString parting = " - ";
        // Split at the last parting only: "A - B - C" becomes "A - B" and "C". Without one the
        // index is -1, and at 0 the first line would be empty, so both keep just the single line.
        const auto at = caption.text.lastIndexOf(parting);
        QList<QStringList> ways = {{caption.text}};
        if (at > 0)
            ways << QStringList{caption.text.left(at), caption.text.mid(at + parting.size())};
        // The order is the preference: level in one line, level in two, then upright in one and in
        // two. The first that fits is painted and ends the search.
        for (const bool isUpright : {false, true})
            for (const QStringList &lines : ways) {
                double width = 0;
                for (const QString &line : lines)
                    width = std::max(width, glyphs(line, 16, QFont::DemiBold).size.width() + 2 * kMargin);
                const QSizeF size(width, double(lines.size()) * kLine);
                const QSizeF room = isUpright ? box.size().transposed() : box.size();
                // The lines are laid out level around the origin and this transform turns them as
                // a whole, so the room is transposed for the comparison instead of the text.
                const QTransform place = placeOf(box.center(), isUpright ? -std::numbers::pi / 2 : 0);
                // The size is checked before the claim, so a way that does not fit leaves no place
                // behind to block the next one.
                if (size.width() > room.width() || size.height() > room.height()
                    || !take(place.map(this->box({}, size))))
                    continue;
                for (qsizetype i = 0; i < lines.size(); ++i) {
                    // Centres the lines on the box: two of them stand at -10 and 10, a single one
                    // at 0.
                    const double y = (double(i) - double(lines.size() - 1) / 2) * kLine;
                    const Glyphs &text = glyphs(lines[i], 16, QFont::DemiBold);
                    _painter.fillPath(place.map(text.path.translated(0, y)), _look.ink);
                }
                return;
            }
    }

private:
    static constexpr double kTick = 6; // half of it
    static constexpr double kMark = 11; // radius of a point
    static constexpr double kStroke = 3; // of an edge

    // A length that has claimed its place but waits to be painted until the places of all the
    // others are known.
    struct LengthBeside {
        Glyphs text;
        QPointF at, center; // on its edge, and where it stands
        QColor ink;
        std::size_t place; // in _taken
    };

    // The shift is in pixels, so the distance from the side is the same at any zoom. It goes to
    // the left of the way from start to end: above a side that runs to the right on the screen.
    QLineF placeBeside(const DisplayList::Extent &extent) const // the drawing, clear of its texts
    {
        constexpr double kAway = 38;
        const QLineF side(point(_map, extent.start), point(_map, extent.end));
        const QPointF along = unit(side.p2() - side.p1());
        return side.translated(QPointF(along.y(), -along.x()) * kAway);
    }

    // The figure lies on the line, or behind its end where it is too short. Sizes that only help stay away
    // where there is no room.
    void drawBetween(const DisplayList::Extent &extent)
    {
        constexpr double kShortest = 16;
        const bool isAcross = extent.place == DisplayList::Extent::Across;
        const QLineF line(point(_map, extent.start), point(_map, extent.end));
        const QPointF along = unit(line.p2() - line.p1()), aside(along.y(), -along.x());
        const Glyphs &text = glyphs(extent.text, 16, QFont::DemiBold);
        const double half = text.size.width() / 2 + 8, angle = std::atan2(along.y(), along.x());
        // How far the text can move from the middle before its margin reaches a tick. For a line
        // of 100 and a text of 40 it is 50 - 28 - 6 = 16, and beyond the end the centre stands at
        // 50 + 28 + 4 = 82. Below 0 the text does not fit between the ticks.
        const double room = line.length() / 2 - half - kTick;
        const double behind = line.length() / 2 + half + 4;
        double fromMiddle = room < 0 ? behind : isAcross ? std::min(room, line.length() / 4) : 0;
        // Only the letters have to be clear of taken places, while the wider ground around them
        // must be clear of lines.
        const auto isFreeAt = [&](double away) {
            const QRectF letters(-text.size.width() / 2, -7, text.size.width(), 14);
            const QTransform place = placeOf(line.center() + along * away, readable(angle));
            return isFree(place.map(QPolygonF(letters))) && !meetsLine(place.map(groundOf(text)));
        };
        // Tries the line itself, then beyond its end, then beyond its start. Nothing has been
        // painted yet, so returning here leaves no line without its figure. Other extents skip all
        // this and are drawn in any case.
        if (isAcross) {
            const std::array places{fromMiddle, behind, -behind};
            const auto free = std::ranges::find_if(places, isFreeAt);
            if (line.length() < kShortest || free == places.end())
                return;
            fromMiddle = *free;
        }
        _painter.setPen(measurePen(extent.style));
        _painter.drawLine(line);
        for (QPointF end : {line.p1(), line.p2()})
            _painter.drawLine(QLineF(end - aside * kTick, end + aside * kTick));
        writeFigure(text, line.center() + along * fromMiddle, angle, extent.style);
    }

    QPen measurePen(DrawingStyle style) const
    {
        return style == DrawingStyle::Normal ? QPen(_look.ink2, 1.5) : _look.pen(0, style);
    }

    // On a ground, since lines run below it. Where the mouse is, the one under the mark stays to be read.
    void writeFigure(const Glyphs &text, QPointF at, double angle, DrawingStyle style)
    {
        if (text.path.isEmpty() || style == DrawingStyle::Rollover
            || style == DrawingStyle::SelectedFromHighlights)
            return;
        const QTransform place = placeOf(at, readable(angle));
        // The result is not asked for: the figure is written even on a taken place, but then adds
        // no claim of its own.
        take(place.map(groundOf(text)));
        write(text, place, style == DrawingStyle::Normal ? _look.ink : measurePen(style).color(), true);
    }

    static double readable(double angle) // from below or from the right
    {
        // First brings the angle into -pi/2 to pi/2, where a text is not upside down. What is
        // steeper than about 78.5 degrees is then turned over, so nearly upright texts on both
        // sides of the vertical read the same way: 1.5 becomes -1.64, while 1.3 stays.
        angle = std::remainder(angle, std::numbers::pi);
        // Measured lines are never quite upright.
        return angle > std::numbers::pi / 2 - 0.2 ? angle - std::numbers::pi : angle;
    }
    static QTransform placeOf(QPointF at, double angle)
    {
        // Operations added to a QTransform apply before those already in it: a point is turned
        // around the origin first and then moved. A scale added later works on the text around its
        // own centre for the same reason.
        return QTransform::fromTranslate(at.x(), at.y()).rotateRadians(angle);
    }
    static QPolygonF groundOf(const Glyphs &text) // around the origin
    {
        // Short texts still get a ground 22 high, for which the corner radius of 11 in write makes
        // round ends.
        const double height = std::max(22., text.size.height());
        return QRectF(-text.size.width() / 2 - 8, -height / 2, text.size.width() + 16, height);
    }
    void write(const Glyphs &text, const QTransform &place, const QColor &ink, bool hasGround)
    {
        if (hasGround) {
            QPainterPath ground;
            ground.addRoundedRect(groundOf(text).boundingRect(), 11, 11);
            _painter.fillPath(place.map(ground), _look.stone);
        }
        _painter.fillPath(place.map(text.path), ink);
    }

    static QPolygonF box(QPointF center, QSizeF size)
    {
        // The conversion from a rectangle gives a closed polygon with its first point repeated at
        // the end. The method meets relies on that, as it walks from point to point.
        return QRectF(center - QPointF(size.width() / 2, size.height() / 2), size);
    }
    void keepFree(const QPolygonF &place) { _taken.emplace_back(place.boundingRect(), place); }
    bool isFree(const QPolygonF &place) const
    {
        // The boxes are compared first since intersecting polygons costs far more and most places
        // lie far apart.
        return std::ranges::none_of(_taken, [&place, box = place.boundingRect()](const auto &other) {
            return box.intersects(other.first) && place.intersects(other.second);
        });
    }
    // Claims only on success, so callers can try one spot after another and test this last.
    bool take(const QPolygonF &place)
    {
        if (!isFree(place))
            return false;
        keepFree(place);
        return true;
    }
    QColor inkOf(const DisplayList::Label &label, const QColor &normal) const
    {
        if (label.tag == DisplayList::Tag::Text)
            return _look.pen(label.edgeStyle, label.style).color();
        return label.style == DrawingStyle::Differing ? _look.reference : normal;
    }
    double lineAngle(const DisplayList::Label &label) const
    {
        // The label's angle counts the other way round from the painter's, hence the sign; the
        // turn of the map is added. An angle of 0.2 on a map turned by 0.5 gives 0.3.
        return -label.angle + std::atan2(_map.m12(), _map.m11());
    }

    // How far a length moves along its line to stand clear of all points on that
    double stepPastMarks(QPointF at, double lineAngle, double halfText) const
    {
        const QPointF direction(std::cos(lineAngle), std::sin(lineAngle)),
            normal(-direction.y(), direction.x());
        // Half the text, the mark and 10 pixels between them. Only marks nearer to the line than
        // their radius count, and each offers a spot on either side of it.
        const double reach = halfText + 10 + kMark;
        std::vector<double> ahead, steps{0};
        for (const QPointF &mark : _marks)
            if (std::abs(QPointF::dotProduct(mark - at, normal)) < kMark) {
                ahead.push_back(QPointF::dotProduct(mark - at, direction));
                steps.insert(steps.end(), {ahead.back() + reach, ahead.back() - reach});
            }
        // The 0.1 forgives rounding, or a spot exactly at reach from a mark would be refused by
        // that same mark.
        const auto meetsMark = [&](double step) {
            return std::ranges::any_of(
                ahead, [&](double mark) { return std::abs(mark - step) < reach - 0.1; });
        };
        if (!meetsMark(0))
            return 0;
        // False sorts before true, so clear spots win, and among them the nearest. With a reach of
        // 41, a mark at 5 offers 46 and -36, and -36 is taken; a mark at 0 offers 41 and -41, and
        // the 1 tips it to 41. A clear spot exists in any case, beyond the farthest mark.
        return *std::ranges::min_element(steps, {}, [&](double step) {
            return std::pair(meetsMark(step), std::abs(step - 1)); // rather forward
        });
    }

    // On its line, beside it where that is too short or others pass, and over those only as a last resort
    void drawLength(DisplayList::Label label)
    {
        const QPointF at = point(_map, label.at);
        // Taken before the label is moved, so lengths are compared by the middles of their edges
        // and not by where their texts end up.
        const ToldLengths::Side side{
            at, label.aside.isValid() ? unit(point(_map, label.aside) - at) : QPointF(), label.text};
        if (_told.isToldAcross(side))
            return;
        const double width = glyphs(label.text, 16, QFont::DemiBold).size.width();
        const double step = stepPastMarks(at, lineAngle(label), width / 2);
        const bool isMarked = step != 0;
        // A step counts twice because it takes the text off the middle, leaving less line on one
        // side. A text 50 wide needs 90 pixels without a step and 172 with one of 41.
        const bool isShort = label.span > 0 && label.span * _scale < width + 40 + 2 * std::abs(step);
        // A short edge leaves no room to step aside, so the text stays level with the mark and
        // goes further out instead.
        const double away = isMarked && isShort ? 1.6 : 1;
        // The point and its aside move together, which keeps the direction between them. The step
        // is in pixels and is divided by the scale for the page.
        if (!isShort)
            for (Point *moved : {&label.at, &label.aside})
                *moved = geometry::pointFromAngleDistance(*moved, label.angle, float(step / _scale));
        const auto findRoom = [&] {
            return drawBeside(label, away) || drawBeside(label, -away)
                || (!isShort && !isMarked && drawOnLine(label, true));
        };
        // A repeated length is written on its line or not at all. Only what was really written
        // counts as told, so a length that found no room does not silence its counterpart.
        if ((!isShort && drawOnLine(label)) || (!label.isRepeated && findRoom()))
            _told.add(side);
    }

    // Texts of the page just where they lie
    bool drawOnLine(const DisplayList::Label &label, bool coversOthers = false)
    {
        const bool isLength = label.tag == DisplayList::Tag::Length;
        const Glyphs &text = glyphs(label.text, isLength ? 16 : 13, QFont::DemiBold);
        const double angle = lineAngle(label);
        QTransform place
            = placeOf(point(_map, label.at), label.tag == DisplayList::Tag::Text ? angle : readable(angle));
        // Texts with a height of their own grow with the zoom: the outline is made for 13 pixels,
        // so at a scale of 2 a height of 13 doubles it. The ground is mapped by the same transform
        // and grows along.
        if (label.height > 0)
            place.scale(_scale * label.height / 13, _scale * label.height / 13);
        const QPolygonF ground = place.map(groundOf(text));
        const QRectF withStroke = groundOf(text).boundingRect().adjusted(-2, -2, 2, 2); // of lines beside it
        // Passing the label's point makes meetsLine overlook the line on which the length stands.
        if (isLength && label.span > 0 && !coversOthers
            && meetsLine(place.map(QPolygonF(withStroke)), point(_map, label.at)))
            return false;
        // With a span, a taken place refuses the text even when it may cover lines. Without one
        // the text is written regardless, and only its claim depends on the place being free.
        const bool isFree = take(ground);
        if (!isFree && label.span > 0)
            return false;
        write(text, place, inkOf(label, isLength ? _look.ink : _look.ink2), isLength);
        return true;
    }

    void drawWatermark(const DisplayList::Label &label)
    {
        const Glyphs &text = glyphs(label.text, 30, QFont::Normal);
        QTransform place = placeOf(point(_map, label.at), 0);
        if (label.height > 0) { // a number to be found by: names give way to it
            place.scale(_scale * label.height / 30, _scale * label.height / 30);
            take(place.map(QPolygonF(text.path.boundingRect())));
        }
        write(text, place, tint(_look.ink, label.height > 0 ? 0.6f : 0.33f), false);
    }

    // A distance below 0 is on the other side.
    bool drawBeside(const DisplayList::Label &label, double distance, bool coversLines = false)
    {
        // Too short an edge is refused before anything is claimed.
        constexpr double kShortest = 16; // pixels; the text would tell nothing about such a spot
        if (label.span > 0 && label.span * _scale < kShortest)
            return false;
        const Glyphs &text = glyphs(label.text, 13, QFont::DemiBold);
        const QPointF at = point(_map, label.at);
        const QPointF outward = label.aside.isValid() ? unit(point(_map, label.aside) - at) : QPointF();
        // For a text of 40 by 14 above a level edge this is 7 + 5 = 12 pixels up; a distance of -1
        // puts it 12 below, and 1.6 puts it 19.2 up.
        const QPointF center = at + outward * (along(outward, text.size) + 5) * distance;
        const QPolygonF place = box(center, text.size);
        const QPolygonF withRim = box(center, text.size + QSizeF(6, 0)); // its ends touch no line
        const bool isLength = label.tag == DisplayList::Tag::Length;
        // Without an aside there is no direction to go, so such a label is refused here.
        if (outward.isNull() || !isFree(place) || (!coversLines && meetsLine(withRim, at))
            || (isLength && isBehindOther(at, center)))
            return false;
        take(place);
        // The last entry of _taken is the one just claimed, as the place was found free above.
        // Lengths are only queued here and appear once drawLengthsBeside runs.
        if (isLength)
            _lengthsBeside.push_back({text, at, center, inkOf(label, _look.ink2), _taken.size() - 1});
        else
            _painter.fillPath(text.path.translated(center), inkOf(label, _look.ink2));
        return true;
    }

    // In a quarter of its circle, or just outside where that is too small: the lines of its sizes are
    // between.
    void drawRadius(const DisplayList::Label &label)
    {
        constexpr double kGap = 5, kSmallest = 8;
        const Glyphs &text = glyphs(label.text, 13, QFont::DemiBold);
        const double width = text.size.width(), height = text.size.height(), radius = label.span / 2 * _scale;
        // The span is the diameter. The text with its gaps has to fit between the centre and the
        // circle: 30 by 14 needs a radius above hypot(40, 24) = 46.6 pixels.
        const bool isInside = std::hypot(width + 2 * kGap, height + 2 * kGap) < radius;
        // Outside, the corner of the text nearest to the centre lies on the diagonal, just beyond
        // the circle: a radius of 20 gives a gap of 16.1 both ways, a distance of 22.8.
        const double gap = isInside ? kGap : radius / std::numbers::sqrt2 + 2;
        if (radius < kSmallest)
            return;
        for (const QPointF side :
             {QPointF(-1, 1), {1, 1}, {-1, -1}, {1, -1}}) { // sizes stand right and above
            const QPointF center = point(_map, label.at)
                + QPointF(side.x() * (width / 2 + gap), side.y() * (height / 2 + gap));
            if (const QPolygonF place = box(center, text.size); !meetsLine(place) && take(place))
                return _painter.fillPath(text.path.translated(center), _look.ink2);
        }
    }

    // Upright beside its line, which stays whole; small pieces have room for but one within
    void drawRunning(const DisplayList::Label &label)
    {
        const QPointF normal(std::sin(lineAngle(label)), -std::cos(lineAngle(label)));
        // Asked and remembered with both normals, so the same length is recognised from either
        // side of its line.
        const ToldLengths::Side side{point(_map, label.at), normal, label.text},
            turned{side.middle, -normal, label.text};
        if (_toldRunning.isToldAcross(side) || _toldRunning.isToldAcross(turned))
            return;
        _toldRunning.add(side);
        _toldRunning.add(turned);
        const Glyphs &text = glyphs(label.text, 16, QFont::DemiBold);
        const QSizeF size(text.size.width() + 16, 28);
        const double line = lineAngle(label);
        // Square to the line, and the same whichever way the line runs: x is never negative, so
        // the tag goes to the right, and below a level line, where it is (0, 1).
        const QPointF aside(std::abs(std::sin(line)), std::cos(line) * (std::sin(line) > 0 ? -1 : 1));
        const QPointF at = point(_map, label.at), away = aside * (along(aside, size) + 12);
        // Changes sides only if that helps. With both sides taken the tag stays on the first and
        // is painted there all the same.
        const bool isTaken = !isFree(box(at + away, size)) && isFree(box(at - away, size));
        const QPolygonF place = box(isTaken ? at - away : at + away, size);
        drawTag(text, place, _look.fill, _look.inkFill);
        take(place);
    }

    // Upright inside its edge, at the nearest free spot; outside a strip that is too narrow for it
    void drawEdgeName(const DisplayList::Label &label)
    {
        constexpr double kStep = 12;
        const Glyphs &text = glyphs(label.text, 13, QFont::DemiBold);
        const QSizeF size(text.size.width() + 10, 18);
        const QPointF at = point(_map, label.at), inward = unit(point(_map, label.aside) - at);
        const QPointF direction(std::cos(lineAngle(label)), std::sin(lineAngle(label)));
        // How far the name may move from the middle of its edge. An edge of 200 pixels and a level
        // tag 60 wide leave 100 - 30 - 6 = 64, so steps 0 to 5 are tried. Below 0 the loops do not
        // run and the edge stays without a name.
        const double room = label.span * _scale / 2 - along(direction, size) - 6;
        // Fetched once here, since the loops below may test many spots against the same lines.
        const std::vector<QLineF> lines = linesNear(at, label.span * _scale / 2 + 40);
        // Refuses a spot if a caption's box holds the point on the edge but not the centre of the
        // name. The boxes are in page units, so both points are mapped back.
        const auto isOnOneSlab = [&](QPointF center) {
            const QPointF edge = _toPage.map(at), name = _toPage.map(center);
            return std::ranges::none_of(_list.captions, [&](const DisplayList::Caption &title) {
                return title.place == DisplayList::Caption::Above
                    && title.box.containsPoint({float(edge.x()), float(edge.y())})
                    && !title.box.containsPoint({float(name.x()), float(name.y())});
            });
        };
        // Small cutouts would be full of one word.
        const auto repeatsNeighbour = [&](const QRectF &place) {
            constexpr double kRim = 12;
            return std::ranges::any_of(_names, [&](const std::pair<QString, QRectF> &name) {
                return name.first == label.text
                    && name.second.adjusted(-kRim, -kRim, kRim, kRim).intersects(place);
            });
        };
        QColor ground = _look.pen(label.edgeStyle, DrawingStyle::Normal).color();
        ground.setAlphaF(0.16f);
        // Whether another line runs within the depth of the tag and a stroke on either side; for a
        // level edge and a tag 18 high that is 24 pixels. Only then is the outside tried.
        const bool isStrip = isApart(lines, at, at + inward * (2 * along(inward, size) + 2 * kStroke));
        for (const QPointF aside : {inward, -inward})
            for (double gap : {6, 16}) // beside the length, then behind it
                for (int step = 0; step * kStep <= room && (aside == inward || isStrip); ++step)
                    for (int side : {1, -1}) {
                        const QPointF foot = at + direction * (side * step * kStep);
                        const QPointF center = foot + aside * (along(inward, size) + gap);
                        const QPolygonF place = box(center, size);
                        const auto crosses = [&place](const QLineF &line) { return meets(place, line); };
                        // Taking the place comes last, so the spots tried in vain leave no claims.
                        if (std::ranges::none_of(lines, crosses) && !isApart(lines, foot, center)
                            && isOnOneSlab(center) && !repeatsNeighbour(place.boundingRect())
                            && take(place)) {
                            _names.emplace_back(label.text, place.boundingRect());
                            return drawTag(text, place, ground, _look.ink);
                        }
                    }
    }

    // Behind another edge a text would tell of that one.
    static bool isApart(const std::vector<QLineF> &lines, QPointF foot, QPointF center)
    {
        // Starts a stroke's width away from the foot, or the edge itself would count as lying
        // between.
        const QLineF way(foot + unit(center - foot) * kStroke, center);
        return std::ranges::any_of(lines, [&way](const QLineF &line) {
            return way.intersects(line) == QLineF::BoundedIntersection;
        });
    }

    bool isBehindOther(QPointF edge, QPointF center) const
    {
        return isApart(linesNear(edge, QLineF(edge, center).length()), edge, center);
    }

    // Other than one on which it stands
    bool meetsLine(const QPolygonF &place, std::optional<QPointF> standing = {}) const
    {
        constexpr double kOn = 2;
        const QRectF reach = place.boundingRect();
        const std::vector<QLineF> lines
            = linesNear(reach.center(), std::max(reach.width(), reach.height()) / 2);
        // A line is the text's own if its distance from the standing point, the cross product with
        // its unit direction, is below 2 pixels. The line counts as endless here, so other edges
        // in the same row are overlooked too.
        return std::ranges::any_of(lines, [&](const QLineF &line) {
            const QPointF along = unit(line.p2() - line.p1()), way = standing.value_or(QPointF()) - line.p1();
            const bool isOwn = standing && std::abs(along.x() * way.y() - along.y() * way.x()) < kOn;
            return !isOwn && meets(place, line);
        });
    }
    std::vector<QLineF> linesNear(QPointF center, double radius) const
    {
        // Built at the first search and kept, as the list and the map stay the same for the life
        // of this object.
        if (!_lineBoxes) {
            std::vector<Rect> boxes;
            // Both vectors grow together, so an index found in _lineBoxes is also the one into
            // _lines. The boxes are in page units, the lines in pixels.
            const auto add = [&](Point start, Point end) {
                _lines.emplace_back(point(_map, start), point(_map, end));
                boxes.emplace_back(start, start).adjustRectangle(end);
            };
            for (const DisplayList::Line &line : _list.lines)
                add(line.start, line.end);
            for (const DisplayList::Extent &extent : _list.extents)
                if (extent.place == DisplayList::Extent::Pinned)
                    add(extent.start, extent.end);
            for (const DisplayList::Arc &arc : _list.arcs) {
                // Within a pixel of the arc, unless it is far larger than the view
                const double partsOfCircle = std::clamp(2.5 * std::sqrt(arc.radius * _scale), 16.0, 512.0);
                // A radius of 100 pixels gives 25 parts to the full circle, which stray from it by
                // 100 * (1 - cos(pi / 25)) = 0.8 pixels. Half of that circle gets 1 + 12 parts,
                // and the smallest arc still gets one.
                const int parts = 1 + int(partsOfCircle * arc.sweep / (2 * std::numbers::pi));
                const auto at = [&](int part) {
                    const float angle = arc.startAngle + arc.sweep * float(part) / float(parts);
                    return geometry::pointFromAngleDistance(arc.center, angle, arc.radius);
                };
                for (int part = 0; part < parts; ++part)
                    add(at(part), at(part + 1));
            }
            _lineBoxes.emplace(std::move(boxes));
        }
        // On a turned map this is the upright box around the searched area, so lines from somewhat
        // further away may come along; the callers test them exactly.
        const QRectF reach
            = _toPage.mapRect(QRectF(center, QSizeF()).adjusted(-radius, -radius, radius, radius));
        std::vector<QLineF> lines;
        for (const std::size_t found : _lineBoxes->find(
                 {float(reach.top()), float(reach.left()), float(reach.bottom()), float(reach.right())}))
            lines.push_back(_lines[found]);
        return lines;
    }
    static bool meets(const QPolygonF &place, const QLineF &line)
    {
        // A line that crosses no side may still lie wholly inside, which the test of its first
        // point finds. That test uses the box around the place, so for a turned place it refuses
        // rather more than the polygon alone would.
        for (int i = 1; i < place.size(); ++i)
            if (line.intersects(QLineF(place[i - 1], place[i])) == QLineF::BoundedIntersection)
                return true;
        return place.boundingRect().contains(line.p1());
    }

    void drawTag(const Glyphs &text, const QPolygonF &place, const QColor &ground, const QColor &ink)
    {
        QPainterPath path;
        // Tags are level, so the box around the place is the place itself.
        path.addRoundedRect(place.boundingRect(), 4, 4);
        _painter.fillPath(path, ground);
        _painter.fillPath(text.path.translated(place.boundingRect().center()), ink);
    }

    QPainter &_painter;
    const DisplayList &_list;
    const DrawingLook &_look;
    const QTransform &_map;
    const QTransform _toPage;
    const double _scale;
    mutable std::vector<QLineF> _lines; // of edges, the round ones in parts, and pinned lengths
    mutable std::optional<BoxIndex> _lineBoxes; // both are made when something looks for them
    // Entries are added at the end or replaced, not removed, as LengthBeside keeps indices into
    // this.
    std::vector<std::pair<QRectF, QPolygonF>> _taken; // places and the boxes around them
    std::vector<QPointF> _marks;
    std::vector<LengthBeside> _lengthsBeside;
    std::vector<std::pair<QString, QRectF>> _names; // of edges
    // Kept apart, so a running length does not silence an ordinary one of the same text, nor the
    // other way round.
    ToldLengths _told{40}, _toldRunning{100};
};

} // namespace

void paintLabels(QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &map)
{
    // Made anew for each painting, so no claims carry over from one view to the next.
    LabelPainter labels(painter, list, look, map);
    // Marks come first because the steps of the lengths depend on them.
    for (const DisplayList::Marker &marker : list.markers)
        if (marker.mark == DisplayList::Mark::Capturing || marker.mark == DisplayList::Mark::LastCaptured
            || marker.mark == DisplayList::Mark::Reference)
            labels.keepFree(marker);
    // Pinned sizes are drawn before the labels and get their places in any case. Those beside the
    // drawing only reserve their strip now and are drawn further down.
    for (const DisplayList::Extent &extent : list.extents)
        if (extent.place == DisplayList::Extent::Pinned)
            labels.draw(extent);
        else if (extent.place == DisplayList::Extent::Beside)
            labels.keepFree(extent);
    for (const DisplayList::Angle &angle : list.angles)
        labels.draw(angle);
    // Names of edges find room almost anywhere, so they come last.
    const auto isName
        = [](const DisplayList::Label &label) { return label.tag == DisplayList::Tag::EdgeName; };
    for (const DisplayList::Label &label : list.labels)
        if (!isName(label))
            labels.draw(label);
    // Has to follow the last length, as those beside their edges are only queued until here, and
    // precede the corners, which then see the final places.
    labels.drawLengthsBeside();
    for (const DisplayList::Corner &corner : list.corners)
        labels.draw(corner);
    for (const DisplayList::Extent &extent : list.extents)
        if (extent.place != DisplayList::Extent::Pinned)
            labels.draw(extent);
    // Captions above their box are not painted here; their boxes only guide the names of edges.
    for (const DisplayList::Caption &caption : list.captions)
        if (caption.place != DisplayList::Caption::Above)
            labels.draw(caption);
    for (const DisplayList::Label &label : list.labels)
        if (isName(label))
            labels.draw(label);
}

} // namespace vardel
