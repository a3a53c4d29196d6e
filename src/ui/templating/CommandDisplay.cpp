/*
 * Turns the state of a design command into entries of a display list. addCommand goes from the
 * chosen elements over those under the pointer and the highlighted ones to the debug elements, and
 * ends with the command's own preview. addDirections adds triangles around a point for the
 * directions that the visual aid offers. It returns false before it touches the list, so a caller
 * can tell whether there are marks that depend on the zoom.
 */
#include "ui/templating/CommandDisplay.h"

#include "core/Geometry.h"
#include "core/Polygon.h"
#include "core/Units.h"
#include "model/elements/EllipseElement.h"
#include "render/DrawingDisplay.h"
#include "session/DesignCommand.h"
#include "session/SessionContext.h"

namespace vardel {

using Input = DesignCommandInputTypes;
using AidType = DesignCommandVisualAidType;

namespace {

// The styles for an entry and for the points it offers. addEntry also reads from the first one
// whether the entry is chosen or only under the pointer.
struct Look {
    DrawingStyle element, snapPoints;
};

// Where only a point of an element counts, the element itself stays as it is.
void addEntry(
    DisplayList &list, const DesignElementWrapper &entry, Input input, const Look &look, const Units &units)
{
    const bool offersPoints = isSnapAndElementSelection(input);
    // Without a valid point the element is shown whatever the input, or nothing would tell what is
    // meant.
    const bool showsElement = offersPoints || isElementSelection(input)
        || isElementPointAndElementSelection(input) || !entry.point.isValid();
    if (entry.element && showsElement)
        addElement(list, *entry.element, look.element, &units);
    if (entry.element && offersPoints && !entry.element->isDeleted)
        for (Point point : entry.element->snapPoints())
            addSnapPoint(list, point, look.snapPoints);
    const bool isChosen = look.element == DrawingStyle::Selected;
    addSnapPoint(
        list, entry.point,
        isChosen           ? DrawingStyle::Running
            : offersPoints ? DrawingStyle::Selected
                           : DrawingStyle::Rollover);
}

// The marks lie around the centre, along and across the way to the end.
struct BaseLine {
    Point center, end;
};

BaseLine baseLineOf(const Element &element, Point at, AidType type)
{
    if (type == AidType::AllQuadrants && !element.canOffsetWithAngle()) {
        // Corners 0 and 2 lie opposite each other, so their middle is the centre, and the middle
        // of 1 and 2 is that of a side. For (0,0), (4,0), (4,2), (0,2) this gives (2,1) and (4,1),
        // a way along the text. Without four corners the marks follow the axes of the page.
        const Points corners
            = element.type() == ElementType::Text ? element.boundingBoxCornerPoints() : Points();
        if (corners.size() != 4)
            return {at, at.moved(1, 0)};
        return {geometry::midPoint(corners[0], corners[2]), geometry::midPoint(corners[1], corners[2])};
    }
    const auto *ellipse = as<EllipseElement>(&element);
    // An ellipse gives its direction by the way from its origin to its top, other elements by that
    // from start to end.
    const Point along = ellipse ? ellipse->top() - ellipse->origin() : element.end() - element.start();
    return {at, at.moved(along.x, along.y)};
}

} // namespace

bool addDirections(DisplayList &list, const DesignCommandVisualAidInfo &aid, float pixel)
{
    const bool isAlong = aid.type == AidType::AllQuadrants || aid.type == AidType::LeftRightQuadrants;
    const bool isAcross = aid.type == AidType::AllQuadrants || aid.type == AidType::TopBottomQuadrants;
    if (!aid.element || !aid.point.isValid() || !(isAlong || isAcross))
        return false;
    const auto [center, end] = baseLineOf(*aid.element, aid.point, aid.type);
    const float length = float(center.distance(end));
    // Asked as a negation because a length that is not a number fails every comparison and has to
    // end here as well.
    if (!(length > 0)) // also for an element without ends
        return false;
    // A step of one pixel along the way, so the sizes below count in pixels. A way of (3,4) has
    // length 5; with a pixel of 0.02 the step is (0.012, 0.016).
    Point along{(end.x - center.x) / length * pixel, (end.y - center.y) / length * pixel};
    if (aid.isBetweenAxes)
        along = along.rotated({0, 0}, geometry::kPiOver2 / 2);

    // Triangles that point away from the centre; four of them leave room for each other.
    struct Size {
        float base, tip, halfWidth;
    };
    const Size size = isAlong && isAcross ? Size{35, 63, 27} : Size{15, 60, 45};
    const auto add = [&, center = center](Point away) {
        // aside runs at right angles to away. For a step of (1,0) and the larger marks the tip
        // lies at (60,0) and the base at (15,45) and (15,-45) from the centre.
        const auto at = [&](float distance, float aside) {
            return center.moved(away.x * distance - away.y * aside, away.y * distance + away.x * aside);
        };
        list.fills.push_back(
            {DisplayList::Fill::VisualAid,
             {at(size.base, size.halfWidth), at(size.tip, 0), at(size.base, -size.halfWidth)}});
    };
    if (isAlong) {
        add(along);
        add({-along.x, -along.y});
    }
    if (isAcross) {
        add({-along.y, along.x});
        add({along.y, -along.x});
    }
    return true;
}

void addCommand(DisplayList &list, const DesignCommand &command)
{
    const Input now = command.requiredCommandInput();
    const Units units = command.session().units();
    // A chosen element is drawn for the input it was chosen for, which may differ from what the
    // command asks for now.
    for (const DesignElementWrapper &chosen : command.selectedElements())
        addEntry(
            list, chosen, chosen.requiredInput == Input::None ? now : chosen.requiredInput,
            {DrawingStyle::Selected, DrawingStyle::Normal}, units);

    const DesignElementList &under = command.rollOverElements();
    // A single shape under the pointer is filled as a whole; in other cases the entries are drawn
    // one by one.
    if (isShapePolygonSelection(now) && under.size() == 1 && under.front().polygon)
        list.fills.push_back({DisplayList::Fill::Rollover, under.front().polygon->points()});
    else
        for (const DesignElementWrapper &entry : under)
            addEntry(list, entry, now, {DrawingStyle::Rollover, DrawingStyle::Selected}, units);

    for (const DesignElementWrapper &highlighted : command.highlightedElements()) {
        if (!highlighted.element || highlighted.element->isDeleted)
            continue;
        addElement(list, *highlighted.element, DrawingStyle::SelectedFromHighlights);
    }

    const ElementList &debugged = command.shownDebugElements();
    // The styles alternate so that neighbours can be told apart.
    for (std::size_t i = 0; i < debugged.size(); ++i)
        addElement(list, *debugged[i], i % 2 ? DrawingStyle::Rollover : DrawingStyle::SelectedFromHighlights);
    command.preview(list);
}

} // namespace vardel
