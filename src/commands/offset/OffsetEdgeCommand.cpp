/*
 * Offsets a whole edge, made of connected lines and arcs, to the tapped side. A hover or tap finds
 * the edge that holds the element through the page's adornments, and the picked elements later
 * reach offsetEdge. That closes small gaps, finds a point beside each element on the wanted side,
 * moves the elements one after another and joins neighbours again. Arcs change their radius, and
 * one that would shrink to nothing is removed.
 */
#include "commands/offset/OffsetEdgeCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/PagePieces.h"
#include "commands/offset/OffsetElementCommand.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/Fillet.h"
#include "session/SessionContext.h"

namespace vardel {

std::span<const SettingRow> OffsetEdgeCommand::settingRows()
{
    return OffsetElementCommand::settingRows();
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "duplicateMode"},
       {CommandInputRow::Toggle, "reviseStyleMode"},
       {CommandInputRow::Length, "offset"}};

const CommandRow OffsetEdgeCommand::kRow = commandRow<OffsetEdgeCommand>(
    "OffsetEdgeCommand", CommandGroup::Offset, "offEdge", kInputs, "offset duplicateMode reviseStyleMode");

OffsetEdgeCommand::OffsetEdgeCommand(SessionContext &session, const CommandRow &row)
    : OffsetCommand(session, row, filter::kLineEdge, Input::ElementAndReferenceOnTop)
{
}

static LineEdgePtr findEdge(const DrawingContext &page, const Element &element)
{
    // Before the page has adornments there is no edge to find; a hover then falls back on the
    // single element.
    return page.adornments ? page.adornments->findEdgeContaining(element) : nullptr;
}

void OffsetEdgeCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    const LineEdgePtr edge = request.isMouseMove ? findEdge(*drawingContext(), *hit.element) : nullptr;
    if (!edge)
        return OffsetCommand::onElementSelected(hit, request);
    clearRolloverElements();
    selectionRollOverElements(edge->elements);
}

void OffsetEdgeCommand::pick(const HitResult &hit)
{
    if (hit.element->type() == ElementType::SeamLine) // with its bend, not just one of its lines
        return pickElements({{hit.element, hit.container}}, hit);
    whenAdorned([this, hit] {
        if (canUndoLastStep())
            return; // an earlier tap has waited, too
        std::vector<FoundElement> live;
        // The elements of the edge are looked up on the page again, and an empty result ends in a
        // message instead of a pick.
        if (const LineEdgePtr edge = findEdge(*drawingContext(), *hit.element))
            live = findLive(*drawingContext(), edge->elements);
        if (live.empty())
            return notifyInformation(textOf("OffsetEdgeCommand_Error"));
        pickElements(live, hit);
    });
}

static bool hasToShrink(const ArcElement &arc, Point toward)
{
    // With a radius of 5, a point 3 from the origin makes the arc shrink, while one 7 away on the
    // concave side makes it grow. An invalid point counts as growing.
    return toward.isValid()
        && (!arc.isPointOnConcaveSide(toward) || toward.distance(arc.origin()) < arc.radius());
}

// A point right beside each element, all on the tapped side of the edge. Where it bends, the tap itself can
// lie on the other side of what runs on.
static Points besideEach(const ElementList &edge, Point toward)
{
    // A single element needs no walk, so the tap itself serves.
    if (edge.size() < 2 || !toward.isValid())
        return Points(edge.size(), toward);
    constexpr float kBeside = 0.1f;
    Points right, left; // as one walks along
    Point last{0, 0};
    // The walk starts at the free end of the first element, the one that the second does not
    // touch.
    Point at = edge[1]->isCloseToEndpoint(edge[0]->start()) ? edge[0]->end() : edge[0]->start();
    for (const ElementPtr &element : edge) {
        const Point to = element->findFarthestLineSegmentPoint(at);
        const float part = kBeside / float(at.distance(to));
        // The step turned by a quarter and cut to a length of 0.1: from (0, 0) to (4, 0) it is (0,
        // -0.1).
        Point aside{(to.y - at.y) * part, (at.x - to.x) * part};
        const bool isLine = element->type() == ElementType::Line;
        // A negative dot product means that the walk turned by more than a right angle. The sides
        // are then swapped, so that right stays on the same side of the edge.
        if (isLine && aside.x * last.x + aside.y * last.y < 0)
            aside = {-aside.x, -aside.y}; // it leads back on the one before, as where two tops touch
        // Only neighbouring lines are compared; after an arc the zero vector switches the test
        // off.
        last = isLine ? aside : Point(0, 0);
        right.push_back(element->mid().moved(aside.x, aside.y));
        left.push_back(element->mid().moved(-aside.x, -aside.y));
        at = to;
    }
    const auto distanceTo
        = [toward](const ElementPtr &each) { return each->shortestDistanceToPoint(toward); };
    // The element nearest to the tap decides for the whole edge: an arc by whether both points
    // make it shrink or grow alike, a line by which point is closer.
    const auto nearest = std::ranges::min_element(edge, {}, distanceTo);
    const auto i = std::size_t(nearest - edge.begin());
    const auto *arc = as<ArcElement>(*nearest);
    const bool isRight = arc ? hasToShrink(*arc, toward) == hasToShrink(*arc, right[i])
                             : toward.distance(right[i]) < toward.distance(left[i]);
    return isRight ? right : left;
}

// Lines that are measured one by one miss each other by a hair. Those that hardly bend would cross anywhere.
static void closeGaps(const ElementList &edge)
{
    const auto cornerAt = [&edge](Point end) {
        const auto endsHere = [end](const ElementPtr &each) { return each->isCloseToEndpoint(end); };
        // The first element in order that ends here gives the corner, so two lines that meet get
        // the identical point. A free end finds itself.
        return (*std::ranges::find_if(edge, endsHere))->findClosestLineSegmentPoint(end);
    };
    for (const ElementPtr &element : edge)
        if (element->type() == ElementType::Line) {
            element->setStart(cornerAt(element->start()));
            element->setEnd(cornerAt(element->end()));
            element->finalizeGeometry();
        }
}

namespace {

// Remembers where an element lay, since neighbours can only be told by their old ends once one of
// them has moved.
struct Moved {
    ElementPtr element;
    Point start, end; // before it was moved

    bool touched(Point point) const
    {
        return point.closeTo(start, geometry::kPointDistanceEqualityTolerance)
            || point.closeTo(end, geometry::kPointDistanceEqualityTolerance);
    }
    bool touched(const Moved &other) const { return touched(other.start) || touched(other.end); }
};

// Pieces of one straight line still meet. Where they would cross is nothing but rounding.
void join(const Moved &previous, const Moved &next)
{
    // The old ends tell which end was shared, but the point taken is where that end lies now.
    const Point met = next.touched(previous.start) ? previous.element->start() : previous.element->end();
    if (!next.element->isConnectedToEndpoint(met))
        createSharpFillet(*previous.element, previous.element->mid(), *next.element, next.element->mid());
}

} // namespace

ElementList OffsetEdgeCommand::offsetEdge(const ElementList &elements, Point toward, float distance)
{
    // Comes first, because the search for neighbours below compares ends within a small tolerance.
    closeGaps(elements);
    const Points beside = besideEach(elements, toward);
    auto side = beside.begin();
    ElementList removed;
    std::vector<Moved> moved;
    for (const ElementPtr &element : elements) {
        // Advances for removed arcs too, which keeps the points in step with the elements.
        const Point aside = *side++;
        const Moved before{element, element->start(), element->end()};
        if (const auto *arc = as<ArcElement>(element)) {
            const float growth = hasToShrink(*arc, aside) ? -distance : distance;
            // Shrinking a radius of 8 by 5 leaves 3, but a radius of 3 would become -2, so that
            // arc goes.
            if (arc->radius() + growth <= 0) {
                element->isDeleted = true;
                removed.push_back(element);
                continue; // its neighbours meet each other
            }
            element->offsetAndResize(growth);
        } else {
            element->offset(aside, distance);
        }
        element->finalizeGeometry();
        // Checking all earlier elements also joins the last one of a closed edge to the first.
        // Once something was removed, the latest survivor is joined even without a shared end: for
        // line, dropped arc, line, the two lines meet in a sharp corner.
        for (const Moved &other : moved)
            if (before.touched(other) || (!removed.empty() && &other == &moved.back()))
                join(other, before);
        // Added after the loop, so that an element is never joined to itself.
        moved.push_back(before);
    }
    return removed;
}

bool OffsetEdgeCommand::offsetElements(const ElementList &elements, Point toward, float distance)
{
    // Succeeds as long as at least one element is left.
    return offsetEdge(elements, toward, distance).size() < elements.size();
}

void OffsetEdgeCommand::updateVisualAidInfo()
{
    ElementPtr shown = lastSelected;
    // An arc is marked as it is; anything else is marked by the straight line between its ends.
    if (shown->type() != ElementType::Arc)
        shown = std::make_shared<LineElement>(shown->start(), shown->end());
    markSides(shown);
}

QString OffsetEdgeCommand::quickActionDescription() const
{
    return describeOffset(
        "QuickActionOffset_Edge", session().units(), getSetting<float>("offset"),
        getSetting<bool>("duplicateMode"), getSetting<bool>("reviseStyleMode"));
}

} // namespace vardel
