/*
 * Replaces the stretch between two points of an edge with an arc that bulges by a set size. Two
 * snap points come first, then a page point that tells to which side of the chord the arc goes.
 * arcToward builds the arc both for the preview and for the drawing, and executeCommand clears the
 * way for it by splitting, shortening or removing the old lines. Because those lines are cut,
 * areOnOneEdge makes sure beforehand that both picks belong to the same line or edge.
 */
#include "commands/draw/DrawBumpoutCommand.h"

#include "adornments/Adornments.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/ArcElement.h"
#include "session/DrawingContext.h"

namespace vardel {

using namespace geometry;
using Input = DesignCommandInputTypes;

static constexpr float kReachFromChord = 1; // of the middles of lines between the picks

std::span<const SettingRow> DrawBumpoutCommand::settingRows()
{
    static const SettingRow rows[] = {{"size", 10.16f}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "size"}};

const CommandRow DrawBumpoutCommand::kRow
    = commandRow<DrawBumpoutCommand>("DrawBumpoutCommand", CommandGroup::Draw, "bumpout", kInputs, "size");

DrawBumpoutCommand::DrawBumpoutCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
{
    _requiredCommandInput = Input::SnapPointWithElementOverlay;
}

// A corner belongs to two edges: the picks move onto lines of the one that both lie on.
bool DrawBumpoutCommand::areOnOneEdge(DesignElementWrapper &first, DesignElementWrapper &second) const
{
    const auto ownEdge = edgeOf(*first.element);
    if (first.element == second.element || (ownEdge && ownEdge->containsElement(*second.element)))
        return true;
    const auto &adornments = drawingContext()->adornments;
    if (!adornments)
        return false;
    for (const auto &edge : adornments->edges) {
        const ElementPtr line1 = edge->findElementAt(first.point);
        const ElementPtr line2 = edge->findElementAt(second.point);
        if (!as<LineElement>(line1) || !as<LineElement>(line2))
            continue;
        // Both lines must be found in the drawing, where executeCommand will cut them; otherwise
        // the next edge is tried.
        if (const ElementList lines = findDrawingElements({line1, line2}); lines.size() == 2) {
            first.element = lines[0];
            second.element = lines[1];
            return true;
        }
    }
    return false;
}

void DrawBumpoutCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    preferLines(hits);
    EdgeWorkCommand::onHitResult(request, std::move(hits));
}

void DrawBumpoutCommand::onSnapPointSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    if (!requireLength("size", "Command_Error_InvalidSize"))
        return;
    // Kept apart from the hit because areOnOneEdge may put another line into it; from then on
    // pick.element counts and not hit.element.
    DesignElementWrapper pick{.element = hit.element, .point = hit.point, .pointType = hit.pointType};
    if (!as<LineElement>(hit.element))
        refuse("DrawBumpoutCommand_Error");
    else if (!_selectedElements.isEmpty() && !areOnOneEdge(_selectedElements.first(), pick))
        refuse("DrawBumpoutCommand_Error1");
    else if (!_selectedElements.isEmpty() && _selectedElements.first().point.equals(pick.point))
        refuse("DrawBumpoutCommand_Error2");
    else
        selectionAddElementPoint(pick.element, pick.pointType, pick.point);
}

void DrawBumpoutCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    if (request.isMouseMove) {
        clearHighlightedElements();
        if (const ElementPtr arc = arcToward(point))
            selectionHighlightedElements({arc});
        return;
    }
    if (!requireLength("size", "Command_Error_InvalidSize"))
        return;
    // Tried before the point becomes the third pick, so that a refused one is never added.
    if (!arcToward(point)) { // too flat to be one
        refuse("Command_Error_InvalidSize");
        return;
    }
    selectionAddPoint(point, true);
    executeCommand(true);
}

ElementPtr DrawBumpoutCommand::arcToward(Point side) const
{
    const float size = getSetting<float>("size");
    // A size of 0 would put the apex on the chord, and three points on a line have no circle.
    if (_selectedElements.size() < 2 || !side.isValid() || size == 0)
        return {};
    const Point start = _selectedElements[0].point, end = _selectedElements[1].point;
    const Point mid = midPoint(start, end);
    const Point a = getPerpendicularOffsetPoint(start, end, size, mid);
    const Point b = getPerpendicularOffsetPoint(start, end, -size, mid);
    // Takes whichever of the two possible apexes is nearer to the side. For ends at (0, 0) and
    // (20, 0) and a size of 5 they are (10, 5) and (10, -5), and the circle gets a radius of 12.5.
    const Point apex = distance(b, side) > distance(a, side) ? a : b;
    const auto [center, radius] = findCircle(start, apex, end);
    if (!center.isValid())
        return {};
    const auto arc = std::make_shared<ArcElement>();
    arc->setStart(start);
    arc->setEnd(end);
    arc->finalizeInitialArcGeometry(center, radius, apex);
    arc->edgeStyle = _selectedElements[0].element->edgeStyle;
    return arc;
}

void DrawBumpoutCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    const DesignElementWrapper first = _selectedElements[0], second = _selectedElements[1];
    const ElementPtr arc = arcToward(_selectedElements[2].point);
    if (!arc)
        return;
    // Goes in while the first line is still there, since the cutting below may remove that line.
    addBeside(*first.element, arc);
    if (first.element == second.element) {
        cutOut(first.element, first.point, second.point);
    } else {
        // Has to run before cutBack: it finds the edge through the first line, which cutBack may
        // remove.
        removeBetween(first.element, second.element, first.point, second.point);
        cutBack(first.element, first.point, second.point);
        cutBack(second.element, second.point, first.point);
    }
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

// What is left of the line at both sides; an end that a pick lies on is used up.
void DrawBumpoutCommand::cutOut(const ElementPtr &line, Point p1, Point p2)
{
    // Sorts the picks along the line, whichever came first. On a line from 0 to 100 with picks at
    // 50 and 30, toStart is 30 and toEnd 50: the line keeps 0 to 30 and a clone takes 50 to 100.
    const Point toStart = findClosestPointToPoints(line->start(), p1, p2);
    const Point toEnd = toStart.equals(p1) ? p2 : p1;
    const bool hasStart = !line->start().closeTo(toStart, kPointDistanceEqualityTolerance);
    const bool hasEnd = !line->end().closeTo(toEnd, kPointDistanceEqualityTolerance);
    if (!hasStart && !hasEnd)
        return remove(line);
    if (hasStart && hasEnd) {
        // Cloned before the line is shortened, so the copy still has the old end.
        const ElementPtr rest = line->clone();
        rest->setStart(toEnd);
        addBeside(*line, rest);
    }
    modify(line);
    hasStart ? line->setEnd(toStart) : line->setStart(toEnd);
}

// Keeps the part that lies away from the other pick.
void DrawBumpoutCommand::cutBack(const ElementPtr &line, Point point, Point otherPoint)
{
    // The end nearer to the other pick is given up. A line from (0, 0) to (40, 0), picked at (30,
    // 0) with the other pick at (40, 20), keeps the part from (0, 0) to (30, 0).
    const bool cutsStart = distance(otherPoint, line->start()) < distance(otherPoint, line->end());
    // A pick on the end that would stay leaves nothing of the line.
    if (point.closeTo(cutsStart ? line->end() : line->start(), kPointDistanceEqualityTolerance))
        return remove(line);
    modify(line);
    cutsStart ? line->setStart(point) : line->setEnd(point);
}

void DrawBumpoutCommand::removeBetween(const ElementPtr &first, const ElementPtr &second, Point p1, Point p2)
{
    const auto edge = edgeOf(*first);
    if (!edge)
        return;
    // The middle of an element decides: within kReachFromChord of the chord it goes, farther out
    // it stays. The two picked lines are spared, as cutBack deals with them.
    for (const ElementPtr &element : findDrawingElements(edge->elements)) {
        const Point foot = getLinePointPerpendicularToPointBetweenEnds(p1, p2, element->mid());
        if (element != first && element != second && foot.closeTo(element->mid(), kReachFromChord))
            remove(element);
    }
}

void DrawBumpoutCommand::updateInputRequirementAndHint()
{
    switch (_selectedElements.size()) {
    case 0:
        _requiredCommandInput = Input::SnapPointWithElementOverlay;
        return notifyHint(description(), 1);
    case 1:
        _requiredCommandInput = Input::SnapPointWithElementOverlay;
        return notifyHint(textOf("DrawBumpoutCommand_Hint1"), 2);
    case 2:
        _requiredCommandInput = Input::PagePoint;
        return notifyHint(textOf("DrawBumpoutCommand_Hint2"), 3);
    // The third pick is followed at once by executeCommand, so there is nothing more to ask for.
    default:
        return;
    }
}

void DrawBumpoutCommand::updateVisualAidInfo()
{
    const DesignElementWrapper &from = _selectedElements[0];
    markWays(
        DesignCommandVisualAidType::TopBottomQuadrants, from.element,
        midPoint(from.point, _selectedElements[1].point), ElementPointType::Mid);
}

LogProperties DrawBumpoutCommand::parameters() const
{
    return buildParameterList("point", selectionPointElementsList());
}

QString DrawBumpoutCommand::quickActionDescription() const
{
    return textOf("QuickActionBumpout").arg(lengthText("size"));
}

} // namespace vardel
