/*
 * Decides which edges get their style's name, and where it stands. labelsOfShape and
 * labelsOfLooseEdge split an edge into parts, labelsOf rules out those that need no name and cuts
 * the others at seams and notches, and place finds a spot for each piece; seams go through
 * labelsOfSeam. Both entries set _polygon, on which the helpers rely. Labels in _placed make later
 * ones give way, so the order of calls matters. Shapes have to come before loose edges, because
 * seams remembered from them are not named again.
 */
#include "adornments/EdgeLabeller.h"

#include "adornments/AdornmentRun.h"
#include "adornments/DrawnEdges.h"
#include "adornments/OutsideSide.h"
#include "adornments/ShapeEdgeLines.h"
#include "adornments/SmoothCurves.h"
#include "adornments/ToldEdges.h"
#include "model/edges/EdgeAdornments.h"
#include "model/elements/ArcElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

namespace {

// The four sides of an ellipse are measured against this instead of kShortestSide.
constexpr float kShortestEllipseSide = 0.1f;
constexpr float kReachOfTexts = 6; // within which a text already names the style of an edge
constexpr int kArcsOfEllipse = 8; // and no straight side, unlike a top with as many rounded corners

ElementList seamLines(const ElementList &page)
{
    ElementList seams;
    for (const ElementPtr &element : page)
        if (element->type() == ElementType::SeamLine && isLive(*element))
            seams.push_back(element);
    return seams;
}

std::vector<Rect> boxesOf(const PolygonEdges &polygons)
{
    std::vector<Rect> boxes;
    for (const auto &[polygon, edges] : polygons)
        boxes.push_back(polygon->boundingBox());
    return boxes;
}

// Shifts a label along its own line of text, toward that short side of its box which is nearer to
// the direction. Corners 0 and 3 are at one end of the text, 1 and 2 at the other, as makeLabel
// builds them. Box and start move by the same amount. A label without a box stays where it is.
void moveToward(EdgeStyleLabel &label, Point direction, float offset)
{
    const Points &box = label.polygon.points();
    if (box.size() != 4)
        return;
    const bool isSecondNearer = distance(box[0], direction) > distance(box[1], direction);
    const Point target = isSecondNearer ? midPoint(box[1], box[2]) : midPoint(box[0], box[3]);
    const Point center = calculatePoint(label.start, target, offset);
    label.polygon.offset(center.x - label.start.x, center.y - label.start.y);
    label.start = center;
    label.updateBoundingBox();
}

// Away from the corner at which their edges meet, in growing steps.
void pushApart(EdgeStyleLabel &a, EdgeStyleLabel &b)
{
    // Parallel edges have no corner, and their labels stay as they are.
    const Point corner = findLineIntersection(a.baseLineStart, a.baseLineEnd, b.baseLineStart, b.baseLineEnd);
    if (!corner.isValid())
        return;
    const auto away = [corner](const EdgeStyleLabel &label) {
        const bool isEnd = distance(corner, label.baseLineEnd) > distance(corner, label.baseLineStart);
        return isEnd ? label.baseLineEnd : label.baseLineStart;
    };
    // The steps add up. A label 8 wide moves by 2, 4, 6 and 8, at most 20 in all, and stops as
    // soon as the two are clear of each other. After the fourth step they may still overlap.
    for (int step = 1; step <= 4 && a.isOverlapped(b); ++step)
        for (EdgeStyleLabel *label : {&a, &b})
            moveToward(*label, away(*label), 0.25f * label->width * float(step));
}

// The edge through the ends of elements in a row, with its outside marked.
LineEdge edgeOf(ElementList elements, const PolygonPtr &polygon)
{
    LineEdge edge = createLineEdgeFromElements(std::move(elements));
    const auto [a, b] = getOffsetLine(edge.start, edge.end, kReferenceLineOffset);
    const auto [c, d] = getOffsetLine(edge.start, edge.end, -kReferenceLineOffset);
    const Point one = midPoint(a, b);
    // One side is probed; if it lies within the polygon, the outside is the other one. Without a
    // polygon the probed side is taken.
    edge.refDrawPoint = polygon && polygon->containsPoint(one) ? midPoint(c, d) : one;
    return edge;
}

// Where pieces touch, the side of the other one lies on the edge, too.
LineEdge withoutSidesOfOthers(LineEdge edge, const QSet<QUuid> &ofShape)
{
    const auto isOwn = [&ofShape](const ElementPtr &element) { return ofShape.contains(element->uuid); };
    // The copy is needed because erase_if moves elements about while the condition still compares
    // with them. A foreign element goes just when its middle lies on one of the shape's own; where
    // the shape has nothing of its own, it stays.
    const ElementList all = edge.elements;
    std::erase_if(edge.elements, [&](const ElementPtr &element) {
        return !isOwn(element) && std::ranges::any_of(all, [&](const ElementPtr &other) {
            return isOwn(other)
                && other->shortestDistanceToPoint(element->mid()) <= kPointDistanceEqualityTolerance;
        });
    });
    return edge;
}

} // namespace

// Seams are indexed just when they get two labels. Otherwise _seams is empty, and cutAtSeams
// leaves edges whole.
EdgeLabeller::EdgeLabeller(
    const LabelInput &input, const std::vector<std::shared_ptr<ShapeAdornments>> &shapes,
    const PolygonEdges &polygons, const PolygonEdges &sharpOutlines)
    : _in(input)
    , _polygons(polygons)
    , _places(boxesOf(polygons))
    , _sharpOutlines(sharpOutlines)
    , _seams(input.twoLabelsForSeam ? seamLines(input.page) : ElementList())
    , _chains(input.elements)
    , _all(input.elements)
    , _texts(input.texts)
    , _placed(input.look.fontSize)
{
    for (const ElementPtr &seam : seamLines(input.page))
        for (const ElementPtr &child : *seam->elements())
            _seamChildren.insert(child->uuid);
    for (const auto &shape : shapes) {
        if (isForReference(shape->outline, input.styles))
            _forReference.insert(shape->polygon);
        // Keyed by the line of the page that a side was drawn as. One line can have several sides,
        // also of different shapes, when it was interrupted.
        for (const ElementPtr &side : shape->outline)
            _sidesOf[side->drawnAs].push_back(side);
    }
}

EdgeStyleLabels EdgeLabeller::labelsOfShape(const ShapeAdornments &shape)
{
    const LineEdges &edges = shape.lineEdges;
    _polygon = shape.polygon;
    EdgeStyleLabels labels;
    const auto add
        = [&labels](const EdgeStyleLabels &more) { labels.insert(labels.end(), more.begin(), more.end()); };
    const auto arcs = std::count_if(
        edges.begin(), edges.end(), [](const LineEdgePtr &edge) { return edge->isEdgeAnArcElement(); });
    // At least eight arcs and nothing else are taken for an ellipse. Eight arcs with one straight
    // side among them go the other way.
    if (arcs >= kArcsOfEllipse && size_t(arcs) == edges.size()) {
        // An ellipse gets a name at up to four places: its smallest and largest x, then its
        // smallest and largest y.
        for (bool horizontal : {true, false})
            for (bool largest : {false, true}) {
                const LineEdge side = sideOfEllipse(edges, largest, horizontal);
                add(labelsOf(side, kShortestEllipseSide, side.isEdgeAnArcElement()));
            }
        if (labels.empty())
            return labels;
    } else {
        if (shape.toldEdges.empty()) // a small ellipse
            for (const LineEdgePtr &arc : edges)
                add(labelsOf(*arc, kShortestSide, true));
        for (const auto &edge : shape.toldEdges)
            for (const LineEdge &part : partsWithNames(withoutSidesOfOthers(*edge, shape.elements)))
                add(labelsOf(part, kShortestSide, edge->kind != ToldEdge::Straight));
    }
    for (const LineEdgePtr &edge : edges)
        remember(*edge);
    return labels;
}

// Where an appliance interrupts a side, the name of the side would stand beside the appliance.
std::vector<LineEdge> EdgeLabeller::partsWithNames(const LineEdge &edge) const
{
    // The edge is split just when a part of another style is long enough for a label of its own.
    // Shorter ones would cost the main name its place in the middle without getting a name
    // themselves. An edge with a seam in it stays whole if seams have two labels, since
    // labelsOfSeam splits it.
    const int mainStyle = getMainEdgeStyleFromElements(edge.elements, _in.styles, false);
    std::vector<LineEdge> parts = splitLineEdgeByEdgeStyle(edge);
    const bool hasOthers = std::ranges::any_of(parts, [mainStyle](const LineEdge &part) {
        return part.elements[0]->edgeStyle != mainStyle && part.edgeLength() >= kShortestSide;
    });
    const bool hasOwnLabels
        = _in.twoLabelsForSeam && std::ranges::any_of(edge.elements, [this](const ElementPtr &element) {
              return _in.styles.is(element->edgeStyle, kSeam);
          });
    return hasOthers && !hasOwnLabels ? parts : std::vector{edge};
}

// Just edges with a seam in them are kept, for comparison with loose edges.
void EdgeLabeller::remember(const LineEdge &edge)
{
    if (std::any_of(edge.elements.begin(), edge.elements.end(), [this](const ElementPtr &element) {
            return _in.styles.is(element->edgeStyle, kSeam);
        }))
        _processed.push_back(edge);
}

EdgeStyleLabels EdgeLabeller::labelsOfLooseEdge(const ToldEdge &edge, const PolygonPtr &polygon)
{
    _polygon = polygon;
    EdgeStyleLabels labels;
    // Seams that a shape or an earlier loose edge has named are not named again.
    if (std::any_of(_processed.begin(), _processed.end(), [&](const LineEdge &known) {
            return known.areLineEdgesIdenticalSplitBySeam(edge, _in.styles);
        }))
        return labels;
    for (const LineEdge &part : splitLineEdgeByEdgeStyle(edge)) {
        const EdgeStyleLabels more = labelsOf(part, kShortestSide, edge.kind != ToldEdge::Straight);
        labels.insert(labels.end(), more.begin(), more.end());
    }
    remember(edge);
    return labels;
}

// An edge passes several tests before it is named: it must be long enough, be no rounded corner,
// have a style that is showing and not for reference, and have no text beside it that says the
// same. Each piece that remains after cutting gets a label, or none if place finds no room.
EdgeStyleLabels EdgeLabeller::labelsOf(const LineEdge &edge, float minLength, bool isBowed)
{
    if (!edge.isValid() || edge.edgeLength() < std::max(minLength, _in.look.shortestEdge)
        || isRoundedCorner(edge))
        return {};
    const int styleId = getMainEdgeStyleFromElements(edge.elements, _in.styles, false);
    const EdgeStyle *style = _in.styles.getEdgeStyle(styleId);
    if (!style || style->is(kReference) || (_in.isEdgeStyleShowing && !_in.isEdgeStyleShowing(styleId)))
        return {};
    const QString text = style->displayShortName();
    const auto besideIt = [&](const Segment &part) { // however far it bulges
        const Point bulge = bulgeOf(edge, part);
        return Segment{part.a.moved(bulge.x, bulge.y), part.b.moved(bulge.x, bulge.y)};
    };
    // A bowed edge is named along its own ends, a straight one along its measured ends, which may
    // lie at the corner beyond a rounding.
    const Segment straight
        = isBowed ? Segment{edge.start, edge.end} : Segment{edge.measurementStart, edge.measurementEnd};
    const Segment chord = isBowed ? besideIt(straight) : straight;
    if (text.isEmpty() || isNamedByText(chord, text))
        return {};
    if (style->is(kSeam) && _in.twoLabelsForSeam) {
        const EdgeStyleLabels labels = labelsOfSeam(edge, chord, text, minLength);
        // Parts that labelsOf has named on the way have their own style already. Just the labels
        // with the seam's name get it here.
        for (const EdgeStyleLabelPtr &label : labels)
            if (label->text == text)
                label->edgeStyle = styleId;
        return labels;
    }
    EdgeStyleLabels labels;
    for (const Segment &part : cutAtSeams(straight, edge.elements))
        for (const Segment &side : cutAtNotches(part, edge.elements)) {
            // The bulged piece looks for the polygon even when the edge counts as straight, while
            // the label follows the straight piece.
            const Segment bulged = besideIt(side), piece = isBowed ? bulged : side;
            const PolygonPtr polygon = polygonBeside(bulged, edge.refDrawPoint); // no wall is quite straight
            const Point inside = !polygon && isBowed ? insideOfRounding(edge) : Point();
            if (const auto label = place(piece, text, minLength, inside, polygon)) {
                label->edgeStyle = styleId;
                labels.push_back(label);
                // Entered at once, so that the next piece of the same edge gives way to it.
                _placed.add(label);
            }
        }
    return labels;
}

// Between two sides of its style, which have the name already
bool EdgeLabeller::isRoundedCorner(const LineEdge &edge) const
{
    // The arcs must be small and turn by no more than 95 degrees together. Two of 45 pass with 90,
    // two of 60 do not with 120. In addition a line of the same style, itself long enough for a
    // name, has to touch either end; otherwise the arc would be left without one.
    double sweep = 0;
    for (const ElementPtr &element : edge.elements) {
        const auto *arc = as<ArcElement>(element);
        if (!arc || arc->radius() >= kLargestCorner)
            return false;
        sweep += arc->sweep();
    }
    if (sweep > kPiOver2 + kFiveDegrees)
        return false;
    const auto meetsSide = [&](Point end) {
        const ElementList near = _all.touching(end);
        return std::any_of(near.begin(), near.end(), [&edge](const ElementPtr &other) {
            return other->type() == ElementType::Line && other->edgeStyle == edge.elements[0]->edgeStyle
                && other->length() >= kShortestSide;
        });
    };
    return meetsSide(edge.start) && meetsSide(edge.end);
}

// Whether the user has written the style's name beside the edge.
bool EdgeLabeller::isNamedByText(const Segment &chord, const QString &text) const
{
    const Point middle = midPoint(chord.a, chord.b);
    // The search is wider than the final test, which takes the middle of the text within 12 of the
    // middle of the edge and one of its corners within 6 of the edge.
    const ElementList near = _texts.near(reachOf(middle, 2 * kReachOfTexts));
    return std::any_of(near.begin(), near.end(), [&](const ElementPtr &element) {
        const auto *note = as<TextElement>(element);
        if (!note || !note->isValid() || note->text.compare(text, Qt::CaseInsensitive) != 0)
            return false;
        const Points corners = note->boundingBoxCornerPoints();
        return corners.size() == 4 && distance(middle, midPoint(corners[0], corners[2])) < 2 * kReachOfTexts
            && std::any_of(
                   corners.begin(), corners.end(),
                   [&chord](Point corner) {
                       return distanceToLine(corner, chord.a, chord.b) <= kReachOfTexts;
                   });
    });
}

std::vector<Segment> EdgeLabeller::cutAtSeams(const Segment &chord, const ElementList &elements) const
{
    // Both ends stay in place, and cuts are inserted before the last one.
    Points cuts{chord.a, chord.b};
    Rect reach = reachOf(LineElement(chord.a, chord.b));
    for (const ElementPtr &element : elements)
        reach.adjustRectangle(reachOf(*element));
    for (const ElementPtr &seam : _seams.near(reach)) {
        // As measured it may end just before the edge.
        const Point start = calculatePoint(seam->start(), seam->end(), -kOneSixteenthInch),
                    end = calculatePoint(seam->end(), seam->start(), -kOneSixteenthInch);
        const Point cut = findLineIntersection(chord.a, chord.b, start, end);
        const auto crosses = [&](Point a, Point b) { return doLinesIntersect(a, b, start, end); };
        // The cut is where the endless lines meet, so it counts just when the seam really crosses
        // the chord or one of the elements, which may lie beside the chord. A cut at an end would
        // leave an empty piece.
        if (cut.isValid() && !cut.equals(chord.a) && !cut.equals(chord.b)
            && (crosses(chord.a, chord.b)
                || std::any_of(elements.begin(), elements.end(), [&](const ElementPtr &element) {
                       return crosses(element->start(), element->end());
                   })))
            cuts.insert(cuts.end() - 1, cut);
    }
    // Seams come in the order of the index. With cuts at 70 and 30 on a chord of 100, sorting
    // gives pieces of 0 to 30, 30 to 70 and 70 to 100.
    std::stable_sort(cuts.begin() + 1, cuts.end() - 1, [&chord](Point a, Point b) {
        return distance(chord.a, a) < distance(chord.a, b);
    });
    std::vector<Segment> pieces;
    for (size_t i = 1; i < cuts.size(); ++i)
        pieces.push_back({cuts[i - 1], cuts[i]});
    return pieces;
}

// The parts of an edge that stone has: a sink with an apron interrupts the front of its top, a pipe does not.
std::vector<Segment> EdgeLabeller::cutAtNotches(const Segment &chord, const ElementList &elements) const
{
    constexpr float kShortestNotch = 10;
    if (!_polygon) // the edge closes nothing
        return {chord};
    const auto length = float(chord.length());
    const Point way = chord.b - chord.a;
    // Projects a point onto the chord and keeps it between its ends.
    const auto along = [&](Point point) { // from the beginning
        const Point to = point - chord.a;
        return std::clamp((to.x * way.x + to.y * way.y) / length, 0.f, length);
    };
    std::vector<std::pair<float, float>> sides, parts;
    for (const ElementPtr &element : elements)
        for (const ElementPtr &side : _sidesOf.value(element->uuid))
            if (const auto [from, to] = std::minmax({along(side->start()), along(side->end())}); from < to)
                sides.emplace_back(from, to);
    std::ranges::sort(sides);
    // Gaps shorter than 10 are closed. Sides at 0 to 30, 32 to 40 and 70 to 100 become 0 to 40 and
    // 70 to 100. This needs the sorting above, as each side is compared with the last part alone.
    for (const auto &[from, to] : sides)
        if (parts.empty() || from - parts.back().second >= kShortestNotch)
            parts.emplace_back(from, to);
        else
            parts.back().second = std::max(parts.back().second, to);
    // A single part that covers the middle leaves the chord whole, because that is where the label
    // goes. If it lies to one side, the name moves there with it.
    if (parts.empty() || (parts.size() == 1 && parts[0].first < length / 2 && parts[0].second > length / 2))
        return {chord};
    std::vector<Segment> pieces;
    for (const auto &[from, to] : parts)
        pieces.push_back({calculatePoint(chord.a, chord.b, from), calculatePoint(chord.a, chord.b, to)});
    return pieces;
}

// That of the shape at hand or, beyond a seam, of the next one. What lies outside of the edge, such as a
// splash, comes last.
PolygonPtr EdgeLabeller::polygonBeside(const Segment &piece, Point outside) const
{
    constexpr float kMissed = 0.2f; // by which a measured line may lie outside the shape that it became
    const Point middle = midPoint(piece.a, piece.b);
    // One point is probed on either side of the middle. The exchange puts the one that is nearer
    // to the outside last.
    std::array sides{
        getPerpendicularOffsetPoint(piece.a, piece.b, kMissed, middle),
        getPerpendicularOffsetPoint(piece.a, piece.b, -kMissed, middle)};
    if (distance(sides[0], outside) < distance(sides[1], outside))
        std::swap(sides[0], sides[1]);
    // The shape at hand is preferred, whichever of the points it holds. It is also the answer when
    // no other shape is found, and may be null then.
    if (_polygon
        && (_polygon->pointOnOutlineOrContained(sides[0]) || _polygon->pointOnOutlineOrContained(sides[1])))
        return _polygon;
    for (const Point side : sides)
        for (const size_t i : _places.find(reachOf(middle, kMissed)))
            if (_polygons[i].first->pointOnOutlineOrContained(side))
                return _polygons[i].first;
    return _polygon;
}

// An arc that rounds a corner lies within the sharp outline when the corner points outward.
Point EdgeLabeller::insideOfRounding(const LineEdge &edge) const
{
    // The arc in the middle of the row speaks for all of it. Without one, or without sharp
    // outlines, the point is missing and textLine chooses the side by other means.
    const auto *middle = as<ArcElement>(edge.elements[edge.elements.size() / 2]);
    if (_sharpOutlines.empty() || !middle)
        return {};
    const Point origin = middle->origin(), mid = middle->mid();
    const bool isWithin = std::ranges::any_of(
        _sharpOutlines, [mid](const auto &outline) { return outline.first->containsPoint(mid); });
    // For a corner that points inward, the centre is turned half round about the middle of the
    // arc: a centre at (0, 0) with the middle at (5, 0) gives (10, 0).
    return isWithin ? origin : origin.rotated(mid, kPi);
}

// The side is chosen by the best that is known: inside the polygon, else toward the reference
// point, else by the neighbouring elements, and last opposite to the outside that the page
// suggests. The ends are put in reading order so that the angle of the text can be taken from
// them.
Segment EdgeLabeller::textLine(
    const Segment &piece, float offset, Point refPoint, const PolygonPtr &polygon) const
{
    const auto [a, b] = reorderPointsByLeftMost(piece.a, piece.b);
    Segment line;
    if (polygon) {
        line = findInsideOffsetLine(a, b, *polygon, offset);
    } else if (refPoint.isValid()) {
        const SideOffset moved = getOffsetLineByReferencePoint(a, b, offset, refPoint);
        line = {moved.start, moved.end};
    } else {
        const LineElement edge(a, b);
        line = findSideOfEdgeElementByLine(edge, edge, _chains, offset, _in.box, false);
        if (!allValid(line.a, line.b)) {
            const int outside = findOutsideOfEdgeLineElement(edge, _in.page, _in.box);
            // With an offset of 3, an outside of 1 gives -3 and one of -1 gives 3. When the
            // outside is unknown, it is -3.
            line = getOffsetLine(a, b, outside == 0 ? -offset : -outside * offset);
        }
    }
    return reorderPointsByLeftTopMost(line.a, line.b);
}

// The label remembers the piece as its base line, from which pushApart later finds the corner and
// the way out.
EdgeStyleLabelPtr EdgeLabeller::makeLabel(
    const Segment &piece, const Segment &textLine, const QString &text, float angle) const
{
    const Rect size = measured(text);
    const float width = size.width(), height = size.height();
    const auto label = std::make_shared<EdgeStyleLabel>();
    const Point center = midPoint(textLine.a, textLine.b);
    label->start = center;
    label->text = text;
    label->textFontSize = _in.look.fontSize;
    label->angle = angle;
    label->baseLineStart = piece.a;
    label->baseLineEnd = piece.b;
    label->setWidthHeight(width, height);

    // Its box, the first side facing the edge
    const Point left = calculatePoint(center, textLine.a, width / 2);
    const Point right = calculatePoint(center, textLine.b, width / 2);
    Segment one = getOffsetLine(left, right, height / 2), other = getOffsetLine(left, right, -height / 2);
    const Point middle = midPoint(piece.a, piece.b);
    if (distance(middle, one.a) > distance(middle, other.a))
        std::swap(one, other);
    // Without a size or valid corners the label has no box, and moveToward does not move it.
    if (allValid(one.a, one.b, other.a, other.b) && width > 0 && height > 0)
        label->polygon = Polygon(Points{one.a, one.b, other.b, other.a});
    return label;
}

// 1 or -1 when another side of a narrow shape is so near that its label would stand beside this one.
int EdgeLabeller::sideOfNearEdge(Point center, const Segment &piece, float height) const
{
    // Needs _polygon, which place has tested. A side with the same middle as the piece is the
    // piece itself. The first other side whose middle is within two text heights of the label
    // decides.
    const Points &corners = _polygon->points();
    for (size_t i = 0; i < corners.size(); ++i) {
        const Point a = corners[i], b = corners[(i + 1) % corners.size()], middle = midPoint(a, b);
        if (middle.equals(midPoint(piece.a, piece.b)) || distance(middle, center) > 2 * height)
            continue;
        const auto [s1, s2] = reorderPointsByLeftTopMost(a, b);
        // The sign tells on which side of that edge the label lies, so for two facing sides it
        // differs.
        const double cross = (double(s2.y) - center.y) * (double(s1.x) - center.x)
            - (double(s1.y) - center.y) * (double(s2.x) - center.x);
        return cross < 0 ? -1 : 1;
    }
    return 0;
}

EdgeStyleLabelPtr EdgeLabeller::place(
    const Segment &piece, const QString &text, float minLength, Point refPoint, const PolygonPtr &polygon)
{
    const float length = float(piece.length());
    if (!allValid(piece.a, piece.b) || length < minLength)
        return {};
    const Rect size = measured(text);
    const Segment line = textLine(piece, offsetFor(size.height()), refPoint, polygon);
    const Point center = midPoint(line.a, line.b);
    // A label whose centre would leave its polygon is not drawn, which happens where the shape is
    // too narrow for the offset.
    if (!center.isValid() || (polygon && !polygon->pointOnOutlineOrContained(center)))
        return {};
    float angle = float(normalizeAngleRadians(findAngleBetweenPoints(line.a, line.b)));
    // Keeps the text from standing on its head: 170 degrees become -10.
    if (isAngleInQuadrant2or3(angle))
        angle = float(angle - kPi);
    const auto label = makeLabel(piece, line, text, angle);
    // In a narrow shape with four corners, the labels of facing sides would meet in the middle.
    // They are moved in opposite directions, each by one and a half text widths: with a width of
    // 8, by 12 each and so 24 apart. The piece has to be longer than six widths to have room for
    // this.
    if (_polygon && _polygon->points().size() == 4 && length > 6 * size.width())
        if (const int side = sideOfNearEdge(center, piece, size.height())) {
            const Point moved = calculatePoint(center, line.a, -1.5f * size.width() * float(side));
            label->polygon.offset(moved.x - center.x, moved.y - center.y);
            label->start = moved;
            label->updateBoundingBox();
        }
    // Where the same name stands already, this one is superfluous. A different name is pushed
    // aside together with the new one. The older label is shared with the result that holds it, so
    // it moves there as well, and it is entered again for its new place. The new label is entered
    // by the caller.
    for (const auto &other : _placed.findOverlapped(*label)) {
        if (other->text == text)
            return {};
        pushApart(*other, *label);
        _placed.add(other);
    }
    return label;
}

// A seam that lies by itself, or is a side of stone, gets a label on either side. An edge that is
// a seam in part is split, and each part goes back through labelsOf. If nothing can be split and
// no side of stone was drawn from it, it gets no label.
EdgeStyleLabels EdgeLabeller::labelsOfSeam(
    const LineEdge &edge, const Segment &chord, const QString &text, float minLength)
{
    const bool isSide = std::ranges::any_of( // as drawn; those that a seam has cut are named with it
        edge.elements, [this](const ElementPtr &element) { return _sidesOf.contains(element->uuid); });
    const std::vector<LineEdge> parts = splitAtSeamStyle(edge);
    if (isSeamAlone(edge) || parts.size() == 1 || (parts.empty() && isSide))
        return labelsBesideSeam(chord, text, isSide);
    EdgeStyleLabels labels;
    for (const LineEdge &part : parts) {
        const EdgeStyleLabels more = labelsOf(part, minLength);
        labels.insert(labels.end(), more.begin(), more.end());
    }
    return labels;
}

bool EdgeLabeller::isSeamAlone(const LineEdge &edge) const
{
    return std::all_of(edge.elements.begin(), edge.elements.end(), [this](const ElementPtr &element) {
        // When the page has no seam lines, the style alone decides. Otherwise the elements have to
        // come from one of them.
        return _in.styles.is(element->edgeStyle, kSeam)
            && (_seamChildren.isEmpty() || _seamChildren.contains(element->uuid));
    });
}

std::vector<LineEdge> EdgeLabeller::splitAtSeamStyle(const LineEdge &edge) const
{
    const auto isSeamStyle
        = [&](const ElementPtr &element) { return _in.styles.is(element->edgeStyle, kSeam); };
    // Nothing to split is answered by an empty list, which labelsOfSeam tells from a single part.
    if (edge.elements.size() < 2 || std::none_of(edge.elements.begin(), edge.elements.end(), isSeamStyle))
        return {};
    std::vector<LineEdge> parts;
    ElementList run;
    for (const ElementPtr &element : edge.elements) {
        // A change of style cuts just where a seam is on one side of it. The styles A, B, seam, A
        // give three parts: A with B, the seam, and the last A.
        if (!run.empty() && run.back()->edgeStyle != element->edgeStyle
            && (isSeamStyle(element) || isSeamStyle(run.back())))
            parts.push_back(edgeOf(std::exchange(run, {}), _polygon));
        run.push_back(element);
    }
    parts.push_back(edgeOf(run, _polygon));
    return parts;
}

// One for either piece; they read from their own side. The side of a piece that was moved away has only one.
EdgeStyleLabels EdgeLabeller::labelsBesideSeam(const Segment &chord, const QString &text, bool isSide)
{
    EdgeStyleLabels labels;
    const float offset = offsetFor(measured(text).height());
    for (bool isSecond : {false, true}) {
        const Segment line = getOffsetLine(chord.a, chord.b, isSecond ? -offset : offset);
        if (!allValid(line.a, line.b))
            continue;
        float angle = float(normalizeAngleRadians(findAngleBetweenPoints(line.a, line.b)));
        if (isSecond || isAngleInQuadrant2or3(angle))
            angle = float(angle - kPi);
        labels.push_back(makeLabel(chord, line, text, angle));
    }
    // Shapes for reference, such as cabinets, do not count as stone.
    const auto isOnStone = [this](const EdgeStyleLabelPtr &label) {
        return std::ranges::any_of(_places.find(reachOf(label->start)), [&](size_t i) {
            const PolygonPtr &polygon = _polygons[i].first;
            return !_forReference.contains(polygon) && polygon->containsPoint(label->start);
        });
    };
    // When just one of the two labels lies on stone, that one is kept and holds the other as its
    // alternative. With both or neither on stone, both stay.
    if (isSide && labels.size() == 2 && isOnStone(labels[0]) != isOnStone(labels[1])) {
        if (isOnStone(labels[1]))
            std::swap(labels[0], labels[1]);
        labels[0]->otherwise = labels[1];
        labels.pop_back();
    }
    // Both are compared with earlier labels before either is entered. They have the same name, so
    // the first could otherwise drive out the second.
    std::erase_if(labels, [this](const EdgeStyleLabelPtr &label) {
        const EdgeStyleLabels overlapped = _placed.findOverlapped(*label);
        return std::ranges::any_of(
            overlapped, [&label](const EdgeStyleLabelPtr &other) { return other->text == label->text; });
    });
    for (const EdgeStyleLabelPtr &label : labels)
        _placed.add(label);
    return labels;
}

// The arc that reaches farthest to one side, or the chord over the two that meet there.
LineEdge EdgeLabeller::sideOfEllipse(const LineEdges &edges, bool largest, bool horizontal) const
{
    // For the smallest coordinate the sign is turned, so that the search for the farthest serves
    // both: an x of -40 then counts as 40. The list must not be empty.
    const auto reach = [&](Point point) { return (horizontal ? point.x : point.y) * (largest ? 1 : -1); };
    const auto reachOf
        = [&](const LineEdgePtr &edge) { return std::max(reach(edge->start), reach(edge->end)); };
    float farthest = reachOf(edges[0]);
    for (const LineEdgePtr &edge : edges)
        farthest = std::max(farthest, reachOf(edge));
    LineEdges there;
    for (const LineEdgePtr &edge : edges)
        if (farthest - reachOf(edge) <= kEqualityTolerance)
            there.push_back(edge);
    // One arc alone has its end at the extreme and stands for this side.
    if (there.size() == 1)
        return *there[0];
    // Otherwise two arcs meet at the extreme, and the chord joins the ends at which they do not
    // meet. It starts from the case that the first ends where the second begins; the tests below
    // exchange ends for arcs that run in other directions. If both end there, the chord leads from
    // the first's start to the second's start.
    const LineEdge &first = *there[0], &second = *there[1];
    Point a = first.start, b = second.end;
    if (touch(first.end, second.end))
        b = second.start;
    if (touch(first.start, second.start))
        a = first.end;
    if (touch(first.start, second.end))
        a = first.end, b = second.start;
    const auto chord = std::make_shared<LineElement>(a, b);
    // The chord is a new line and needs the arc's style, from which labelsOf takes the name.
    chord->edgeStyle = first.elements[0]->edgeStyle;
    return edgeOf({chord}, _polygon);
}

} // namespace vardel
