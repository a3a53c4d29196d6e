/*
 * Works out which elements to add and remove when a gap or notch is cut into a countertop's front
 * edge. FrontAxes turns page points into a distance along that edge and one into the stone, and
 * the sides are placed and compared in those two numbers. The cut first places its two sides,
 * looks up the back edge behind each where the mode needs one, and returns an error code at the
 * first check that fails. The two result lists are filled only after both sides have passed, so a
 * refusal leaves them as they were.
 */
#include "commands/base/MeasuredOpening.h"

#include "core/Geometry.h"
#include "model/elements/LineElement.h"
#include "model/elements/SeamLineElement.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <algorithm>

namespace vardel {

using LinePtr = std::shared_ptr<LineElement>;
static constexpr double kSamePlace = geometry::kDoublePointDistanceEqualityTolerance;

namespace {

// Places told by the way along the front edge and into the countertop.
class FrontAxes
{
public:
    // Needs a front edge with a length above zero, as its direction is divided by it. _inward
    // still holds 1 when the inside point is tested, and turns to -1 if that point lies on the
    // other side. For a front from (0, 0) to (100, 0) and an inside point (50, -20) the first
    // result is -20, so the sign flips and inward gives 20 from then on.
    FrontAxes(const LineElement &front, Point inside)
        : _start(front.start())
        , _x((double(front.end().x) - _start.x) / front.length())
        , _y((double(front.end().y) - _start.y) / front.length())
    {
        if (inward(inside) < 0)
            _inward = -1;
    }

    double along(Point p) const { return (p.x - _start.x) * _x + (p.y - _start.y) * _y; }
    double inward(Point p) const { return _inward * ((p.y - _start.y) * _x - (p.x - _start.x) * _y); }
    // Reverses along and inward: in the example above, at(30, 20) gives (30, -20).
    Point at(double along, double inward) const
    {
        inward *= _inward;
        return {float(_start.x + along * _x - inward * _y), float(_start.y + along * _y + inward * _x)};
    }

private:
    // Has to stay declared ahead of _x and _y, whose initializers read it.
    Point _start;
    double _x, _y; // of the front edge's direction
    int _inward = 1;
};

struct Side {
    double along;
    int outward; // -1: the front edge's start lies on this side
    Point front = {}, back = {}; // its ends
    LinePtr backEdge = {}; // behind it, and where it would meet that
    Point meeting = {};
};

// The first edge of stone behind the place. None when it is an arc: that can't be cut.
std::pair<LinePtr, Point> findBackEdge(
    const FrontAxes &axes, Point from, const LineElement &front, const ElementList &elements,
    const EdgeStyleSetEntity &styles)
{
    constexpr double kDeepest = 1000;
    const double start = axes.inward(from);
    const LineElement probe(from, axes.at(axes.along(from), start + kDeepest));
    std::pair<LinePtr, Point> nearest;
    double distance = kDeepest;
    for (const auto &element : elements) {
        if (!element->isLinear() || element->isDeleted || element->uuid == front.uuid
            || styles.is(element->edgeStyle, kReference) || !element->canFilletTo(probe))
            continue;
        // An arc takes part in the search too: when it is the nearest, the cast below yields null
        // and the caller sees no back edge, rather than one further behind. Crossings within
        // kSamePlace of the start are skipped, so an edge the probe starts on does not count.
        for (const Point crossing : element->getIntersections(probe, false)) {
            const double away = axes.inward(crossing) - start;
            if (element->containsPoint(crossing) && away > kSamePlace && away < distance) {
                distance = away;
                nearest = {std::dynamic_pointer_cast<LineElement>(element), crossing};
            }
        }
    }
    return nearest;
}

bool isStartOutside(const FrontAxes &axes, const LineElement &line, const Side &side)
{
    // With outward -1, a line that starts at 0 and ends at 100 gives -1 * (0 - 100) = 100, so its
    // start is the outer end.
    return side.outward * (axes.along(line.start()) - axes.along(line.end())) > 0;
}

LinePtr outerPart(const FrontAxes &axes, const LineElement &line, const Side &side, Point cut)
{
    auto part = std::make_shared<LineElement>(line);
    isStartOutside(axes, line, side) ? part->setEnd(cut) : part->setStart(cut);
    part->finalizeGeometry();
    return part;
}

Point innerEnd(const FrontAxes &axes, const Side &side)
{
    return isStartOutside(axes, *side.backEdge, side) ? side.backEdge->end() : side.backEdge->start();
}

// The back may run in steps. What joins the two edges that the sides meet lies in the opening.
ElementList findLinesBetween(
    const FrontAxes &axes, const Side &left, const Side &right, const ElementList &elements)
{
    const auto [low, high] = std::minmax(left.along, right.along);
    std::vector<LinePtr> inside;
    for (const auto &element : elements) {
        const auto isInside = [&, low = low, high = high](Point end) {
            return axes.along(end) > low - kSamePlace && axes.along(end) < high + kSamePlace;
        };
        if (element->type() == ElementType::Line && !element->isDeleted && isInside(element->start())
            && isInside(element->end()))
            inside.push_back(std::static_pointer_cast<LineElement>(element));
    }
    ElementList found;
    // Both directions are walked, and a line found twice is kept once.
    for (const auto &[from, to] : {std::pair(&left, &right), std::pair(&right, &left)})
        for (const LinePtr &line : LineElement::findConnectingLinesBetween(
                 *from->backEdge, innerEnd(axes, *from), *to->backEdge, innerEnd(axes, *to), inside))
            if (std::ranges::find(found, line) == found.end())
                found.push_back(line);
    return found;
}

ElementPtr seamBetween(Point start, Point end, int style)
{
    const auto seam = std::make_shared<SeamLineElement>(style);
    const auto line = std::make_shared<LineElement>(start, end);
    line->edgeStyle = style;
    seam->elements()->push_back(line);
    seam->finalizeGeometry();
    return seam;
}

} // namespace

const char *MeasuredOpening::cut(const ElementList &elements, const EdgeStyleSetEntity &styles)
{
    const bool isNotch = mode != OpeningMode::Width;
    const Point middle = geometry::midPoint(left, right);
    // Without a valid inside point the middle of the two places has to tell the inward side; if it
    // lies on the front edge, the check for _Error5 stops the cut.
    const Point within = isNotch ? back : inside.isValid() ? inside : middle;
    const FrontAxes axes(*front, within);
    if (std::abs(axes.along(left) - axes.along(right)) < width)
        return "_Error";
    if (isNotch && axes.inward(back) < depth)
        return "_Error2";
    if (!isNotch && axes.inward(within) < kSamePlace)
        return "_Error5"; // which way is the countertop?
    const int leftward = axes.along(left) < axes.along(right) ? -1 : 1;
    // With left at 20, right at 80 and a width of 40, the middle is 50, so the sides come to 30
    // with outward -1 and 70 with outward 1.
    Side sides[]
        = {{axes.along(middle) + leftward * width / 2, leftward},
           {axes.along(middle) - leftward * width / 2, -leftward}};
    for (Side &side : sides) {
        if (side.along < kSamePlace || side.along > front->length() - kSamePlace)
            return "_Error4";
        side.front = axes.at(side.along, 0);
        side.back = axes.at(side.along, depth);
        if (mode == OpeningMode::WidthDepth)
            continue;
        // A notch looks for the back from its own rear corner, a gap from the front edge, where
        // the crossing found becomes the side's far end.
        std::tie(side.backEdge, side.meeting)
            = findBackEdge(axes, isNotch ? side.back : side.front, *front, elements, styles);
        if (!side.backEdge)
            return "_Error3";
        if (!isNotch)
            side.back = side.meeting;
    }

    const auto addOuterPart = [&](const LineElement &line, const Side &side, Point cut) {
        if (const LinePtr part = outerPart(axes, line, side, cut); part->length() > kSamePlace)
            added.push_back(part);
    };
    const auto addLine = [&](Point start, Point end) {
        added.push_back(std::make_shared<LineElement>(start, end));
        added.back()->edgeStyle = edgeStyle;
    };
    removed = {front};
    for (const Side &side : sides)
        addOuterPart(*front, side, side.front);
    if (!isNotch) {
        for (const Side &side : sides)
            addOuterPart(*side.backEdge, side, side.back);
        removed.push_back(sides[0].backEdge);
        // When both sides meet one back edge, it is removed once and its outer parts stay. With
        // two edges, the steps between them would be left hanging in the gap, so they go as well.
        if (sides[0].backEdge != sides[1].backEdge) {
            removed.push_back(sides[1].backEdge);
            std::ranges::copy(
                findLinesBetween(axes, sides[0], sides[1], elements), std::back_inserter(removed));
        }
    }
    if (mode == OpeningMode::WidthDepthWithAutoSeam)
        for (const Side &side : sides)
            added.push_back(seamBetween(side.back, side.meeting, styles.getSeamEdgeStyle().styleId));
    for (const Side &side : sides)
        addLine(side.front, side.back);
    if (isNotch)
        addLine(sides[0].back, sides[1].back);
    return nullptr;
}

} // namespace vardel
