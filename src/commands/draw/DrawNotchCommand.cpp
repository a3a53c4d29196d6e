/*
 * Cuts a rectangle out of the corner of two lines or adds one to it. The first two picks are lines
 * that meet almost square, checked as they are picked; the third is a point that tells the side.
 * notchToward computes the two new lines from the picks and settings and changes nothing, so it
 * serves both the highlight under the mouse and executeCommand. The latter then moves the corner
 * ends of the picked lines to the new lines and adds these beside them.
 */
#include "commands/draw/DrawNotchCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "session/TemplatingCommandHelpers.h"

namespace vardel {

using namespace geometry;
using Input = DesignCommandInputTypes;

std::span<const SettingRow> DrawNotchCommand::settingRows()
{
    static const SettingRow rows[] = {{"depth", 0.635f}, {"offset", 2.54f}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Length, "depth"}, {CommandInputRow::Length, "offset"}};

const CommandRow DrawNotchCommand::kRow
    = commandRow<DrawNotchCommand>("DrawNotchCommand", CommandGroup::Draw, "notch", kInputs, "depth offset");

DrawNotchCommand::DrawNotchCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
{
    _requiredCommandInput = Input::Element;
}

// The end of the first line that lies at an end of the second.
static Point cornerOf(const Element &first, const Element &second)
{
    const auto gap = [&](Point end) { return distance(end, second.findClosestLineSegmentPoint(end)); };
    // When both ends are equally near, the start is taken.
    const Point end = gap(first.end()) < gap(first.start()) ? first.end() : first.start();
    // Lines that do not meet give a default Point, which callers recognize by isValid().
    return gap(end) <= Element::kMeasuredApart ? end : Point();
}

bool DrawNotchCommand::areLengthsValid() const
{
    // With both lengths bad the depth alone is reported, as the second check is not reached.
    return requireLength("depth", "Command_Error_InvalidDepth")
        && requireLength("offset", "Command_Error_InvalidNotchOffset");
}

void DrawNotchCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    // Moving the mouse only highlights; the checks and their messages wait for a click.
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    if (!areLengthsValid())
        return;
    const Element &line = *hit.element;
    const auto meets = [&](const Element &first) {
        return cornerOf(first, line).isValid()
            && areLinesCloseToPerpendicular(first.start(), first.end(), line.start(), line.end());
    };
    // A seam is refused as either pick, while the test for a shared corner needs a first line and
    // so is skipped for the first pick.
    if (isSeam(line))
        refuse("DrawNotchCommand_Error2");
    else if (!_selectedElements.isEmpty() && !meets(*_selectedElements.first().element))
        refuse("DrawNotchCommand_Error");
    else
        selectionAddElement(hit.element);
}

void DrawNotchCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    if (request.isMouseMove) {
        clearHighlightedElements();
        return selectionHighlightedElements(notchToward(point));
    }
    if (_selectedElements.size() != 2 || !areLengthsValid())
        return;
    // The offset is taken from the second line and the depth from the first. An equal length is
    // refused as well, since cutting it off would leave nothing of the line.
    if (getSetting<float>("offset") >= _selectedElements[1].element->length()) {
        refuse("DrawNotchCommand_Error1");
    } else if (getSetting<float>("depth") >= _selectedElements[0].element->length()) {
        refuse("DrawNotchCommand_Error3");
    } else {
        // Stored as the third pick before executing, because executeCommand is ready at three and
        // reads the side from it.
        selectionAddPoint(point, true);
        executeCommand(true);
    }
}

// Its side along the second line, and the one that leads back to that: toward a point beyond the second line
// the notch is added, else it is cut out.
ElementList DrawNotchCommand::notchToward(Point side) const
{
    const float depth = getSetting<float>("depth"), offset = getSetting<float>("offset");
    // Checked again here without a message, since a mouse move comes here without the checks of a
    // click.
    if (_selectedElements.size() < 2 || !hasValidInputValue("depth") || !hasValidInputValue("offset"))
        return {};
    const Element &first = *_selectedElements[0].element, &second = *_selectedElements[1].element;
    const Point corner = cornerOf(first, second);
    if (!corner.isValid() || depth >= first.length() || offset >= second.length())
        return {};
    const Point firstFar = first.findFarthestLineSegmentPoint(corner);
    const Point secondFar = second.findFarthestLineSegmentPoint(corner);
    const Point secondNear = second.findClosestLineSegmentPoint(corner);

    // Opposite signs mean that the point and the far end of the first line lie on different sides
    // of the second. A point exactly on the second line gives 0 and so a cut.
    const bool isOutward = isLeft(side, secondNear, secondFar) * isLeft(firstFar, secondNear, secondFar) < 0;
    // The ends may lie slightly apart, so the notch is measured from where the two lines would
    // cross.
    const Point crossing = findLineIntersection(firstFar, corner, secondNear, secondFar);
    const Point moved = calculatePoint(crossing, firstFar, isOutward ? -depth : depth);
    const Point along = secondFar - secondNear, across = corner - firstFar;
    // With the second line from (0,0) to (10,0), the first from (0,10) to (0,0), depth 2 and
    // offset 3, a point inside gives moved (0,2), outer (3,2) and inner (3,0). A point below the
    // second line gives (0,-2), (3,-2) and (3,0).
    const Point outer = calculatePoint(moved, moved.moved(along.x, along.y), offset);
    const Point inner = findLineIntersection(outer, outer.moved(across.x, across.y), secondNear, secondFar);
    const auto parallel = std::make_shared<LineElement>(moved, outer);
    // Each new line takes the style of the picked line it is added beside.
    parallel->edgeStyle = first.edgeStyle;
    const auto back = std::make_shared<LineElement>(inner, outer);
    back->edgeStyle = second.edgeStyle;
    return {parallel, back};
}

static void moveEnd(Element &line, Point from, Point to)
{
    // The point must be one of the line's ends: if it is not the start, the end is moved.
    line.start().equals(from) ? line.setStart(to) : line.setEnd(to);
}

void DrawNotchCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    const ElementList notch = notchToward(_selectedElements[2].point);
    if (notch.empty())
        return;
    const ElementPtr first = _selectedElements[0].element, second = _selectedElements[1].element;
    // Both corner points are taken before an end moves, as the first move would shift what they
    // are measured from. The corner is valid, or notchToward would have returned nothing.
    const Point corner = cornerOf(*first, *second);
    const Point secondNear = second->findClosestLineSegmentPoint(corner);
    modify(first);
    // Both new lines start where a picked line has to stop: the first at the moved corner, the
    // second on the second line.
    moveEnd(*first, corner, notch[0]->start());
    modify(second);
    moveEnd(*second, secondNear, notch[1]->start());
    addBeside(*first, notch[0]);
    addBeside(*second, notch[1]);
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

void DrawNotchCommand::updateInputRequirementAndHint()
{
    switch (_selectedElements.size()) {
    case 0:
        _requiredCommandInput = Input::Element;
        return notifyHint(description(), 1);
    case 1:
        _requiredCommandInput = Input::Element;
        return notifyHint(textOf("DrawNotchCommand_Hint2"), 2);
    case 2:
        _requiredCommandInput = Input::PagePoint;
        return notifyHint(textOf("DrawNotchCommand_Hint3"), 3);
    default:
        return;
    }
}

void DrawNotchCommand::updateVisualAidInfo()
{
    // Aids are shown with two picks, so the last one is the second line, whose sides decide
    // between adding and cutting.
    markSides(_selectedElements.last().element);
}

LogProperties DrawNotchCommand::parameters() const
{
    LogProperties properties = buildParameterList("element", _selectedElements);
    if (!_selectedElements.isEmpty())
        properties.append({"directionPoint", _selectedElements.last().point.toString()});
    return properties;
}

QString DrawNotchCommand::quickActionDescription() const
{
    return textOf("QuickActionNotch").arg(lengthText("depth"), lengthText("offset"));
}

} // namespace vardel
