/*
 * Replaces or accompanies the edges of a piece with scribe lines, in one of two manners. In
 * straight mode each picked edge gets one line parallel to it through its highest point, with
 * tapers at the ends of the row, and the old edge becomes a reference line. In the tips modes the
 * part between two tips is moved sideways by a depth and the old lines are removed. Taps fill
 * _picks, _tips and _sides, and showPicks() rebuilds the selection, preview and hint from these
 * after a change. The same functions compute the lines for preview and for the drawing, and
 * executeCommand() does nothing until the picks suffice.
 */
#include "commands/draw/DrawScribeLineCommand.h"

#include "adornments/DrawnEdges.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/edges/EdgeAdornments.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"

#include <array>
#include <limits>
#include <ranges>

namespace vardel {

using namespace geometry;
using Input = DesignCommandInputTypes;
using Path = std::vector<Segment>;

static constexpr float kCornerReach = 5; // within which a tap means a corner, not the line behind it
static constexpr double kLineReach = 5; // within which it means a line, not a side of it

std::span<const SettingRow> DrawScribeLineCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"scribeLineMode", int(ScribeLineMode::StraightLineOffset)},
           {"maxDepth", 2.54f},
           {"taperLength", 5.08f},
           {"depth", 0.635f},
           {"offset", 2.54f}};
    return rows;
}

// Depth and offset belong to the tips modes, maxDepth and taperLength to the straight one, which
// is the split lengthFault() makes too.
static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Choice, "scribeLineMode", 3},
       {CommandInputRow::Length, "depth", 0, "", "scribeLineMode", 0b110},
       {CommandInputRow::Length, "offset", 0, "", "scribeLineMode", 0b110},
       {CommandInputRow::Length, "maxDepth", 0, "", "scribeLineMode", 0b001},
       {CommandInputRow::Length, "taperLength", 0, "", "scribeLineMode", 0b001}};

const CommandRow DrawScribeLineCommand::kRow = commandRow<DrawScribeLineCommand>(
    "DrawScribeLineCommand", CommandGroup::Draw, "scribe", kInputs,
    "maxDepth taperLength depth offset scribeLineMode");

DrawScribeLineCommand::DrawScribeLineCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
    , _mode(getSetting<ScribeLineMode>("scribeLineMode"))
{
}

// What the user has picked

void DrawScribeLineCommand::forgetPicks()
{
    // The mode is read again only here, so a change of the setting cannot mix picks of two modes.
    _mode = getSetting<ScribeLineMode>("scribeLineMode");
    _picks.clear();
    _tips.clear();
    _sides.clear();
    showPicks();
}

void DrawScribeLineCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    // Steps go back in reverse: side, tip, line. In straight mode the side belongs to the first
    // edge, so unless isOneRun() holds, the last edge is dropped before it. Clearing inside and
    // high makes the first pick ask for its side again.
    if (!_sides.empty() && (!isStraight() || isOneRun())) {
        _sides.pop_back();
        _picks.front().inside = _picks.front().high = {};
    } else if (!_tips.empty())
        _tips.pop_back();
    else if (!_picks.empty())
        _picks.pop_back();
    showPicks();
}

// The selection is derived from the three lists and thrown away on each call, so changes belong in
// the lists, followed by this call.
void DrawScribeLineCommand::showPicks()
{
    _selectedElements.clear();
    _rollOverElements.clear();
    for (const Pick &pick : _picks) {
        for (const ElementPtr &line : pick.lines)
            _selectedElements.append({.element = line, .requiredInput = Input::ElementOrElementPoint});
        if (pick.high.isValid())
            _selectedElements.append({.point = pick.high, .pointType = ElementPointType::None});
    }
    for (const Tip &tip : _tips)
        _selectedElements.append({.element = tip.line, .point = tip.point, .pointType = tip.type});
    for (const Point side : _sides)
        _selectedElements.append({.point = side, .pointType = ElementPointType::None});

    // The next tip is asked for on the last selected element. Once one tip lies on the last line
    // of the chain, that has to be the first line.
    lastSelected = _picks.empty() ? nullptr : _picks.back().lines.back();
    if (_tips.size() == 1 && _tips[0].line == lastSelected) // the other tip lies at the other end
        lastSelected = _picks.front().lines.front();
    showLines(straightLines(_picks));
    refreshVisualAid();
    updateInputRequirementAndHint();
    designer().uxUpdate(UxDesignerUpdateType::Selection);
}

void DrawScribeLineCommand::showLines(const Lines &lines)
{
    ElementList shown;
    for (const Line &each : lines)
        shown.push_back(each.line);
    // Cleared first, so passing no lines removes the preview.
    _highlightedElements.clear();
    selectionHighlightedElements(shown);
}

void DrawScribeLineCommand::onPointerCancel()
{
    // A hover may have shown lines for an edge that was not picked; this returns to those of the
    // actual picks.
    EdgeWorkCommand::onPointerCancel();
    showLines(straightLines(_picks));
}

bool DrawScribeLineCommand::isPicked(const Element &line) const
{
    return std::ranges::any_of(_picks, [&](const Pick &pick) { return containsElement(pick.lines, line); });
}

// Null when the lengths can be used. It stays silent, so a hover can ask it, while
// areLengthsValid() reports the fault for a tap.
const char *DrawScribeLineCommand::lengthFault() const
{
    if (!hasValidInputValue(isStraight() ? "maxDepth" : "depth"))
        return "Command_Error_InvalidDepth";
    if (!isStraight())
        return hasValidInputValue("offset") ? nullptr : "Command_Error_InvalidNotchOffset";
    const float taper = getSetting<float>("taperLength");
    // A taper of 0 means none. Otherwise it is the slanted side of a right triangle whose height
    // is the depth, so it has to be longer than the greatest depth: 5.08 goes with 2.54, but 2
    // does not.
    return taper == 0 || taper > getSetting<float>("maxDepth") ? nullptr : "DrawScribelineCommand_Error6";
}

bool DrawScribeLineCommand::areLengthsValid() const
{
    const char *fault = lengthFault();
    return !fault || refuse(fault);
}

LineEdge DrawScribeLineCommand::extendedEdgeOf(const Element &line) const
{
    const auto edge = edgeOf(line);
    const auto &edges = drawingContext()->edges;
    // Between tips a chain has no place for the notches of an older scribe line.
    LineEdge extended = edge && edges ? edges->findExtendedEdges(edge, isStraight(), 10).edge : LineEdge();
    // A taper leads to where a round corner begins. Without one the line runs on to the sharp corner.
    if (extended.isValid() && getSetting<float>("taperLength") > 0)
        for (Point *end : {&extended.start, &extended.end}) {
            // The last element is looked up from the old end before that is overwritten by the
            // nearer end of the element. An edge extended to 10 whose last line stops at 9 then
            // ends at 9.
            const ElementPtr last = extended.findClosestElementTo(*end);
            *end = findClosestPointToPoints(*end, last->start(), last->end());
        }
    return extended;
}

void DrawScribeLineCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove) {
        clearRolloverElements();
        if (_mode == ScribeLineMode::ScribeTipsLineSegment)
            return selectionRollOverElement(hit.element, hit.pointType, hit.point);
        const LineEdge edge = extendedEdgeOf(*hit.element);
        selectionRollOverElements(edge.elements);
        // A hover tries the edge on a copy, so _picks changes only with a tap.
        std::vector<Pick> picks = _picks;
        if (isStraight() && edge.isValid() && !lengthFault() && !addEdge(picks, *hit.element, edge))
            showLines(straightLines(picks));
        else
            showLines(straightLines(_picks));
        return;
    }
    if (!areLengthsValid())
        return;
    // Seams are turned away first. The corner is tried before the line, as a tap near the open end
    // may hit the neighbouring line, which pickLine() would add to the chain.
    if (isSeam(*hit.element))
        refuse("DrawScribelineCommand_Error5");
    else if (isStraight())
        pickStraightEdge(*hit.element);
    else if (!pickTipAtCorner(hit, request))
        pickLine(hit.element);
}

bool DrawScribeLineCommand::isOnLine(Point point) const
{
    // The marks of the sides begin beyond half a finger, however near that is.
    const double finger = designer().fingerWidth();
    // A finger width of 6 gives a reach of 3 and one of 20 gives 5. Without a finger width the
    // reach is 5.
    const double reach = finger > 0 ? std::min(finger / 2, kLineReach) : kLineReach;
    return std::ranges::any_of(flattenElements(drawing()->elements), [&](const ElementPtr &each) {
        return each->isLinear() && each->shortestDistanceToPoint(point) < reach;
    });
}

void DrawScribeLineCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    if (request.isMouseMove && _tips.size() == 2) {
        Points sides = _sides;
        // Sides already given stay and the missing ones are filled with the pointer's place, so
        // the preview shows the result of a tap there.
        sides.resize(sidesWanted(), point);
        return showLines(lengthFault() ? Lines() : tipLines(sides));
    }
    if (lacksSide(_picks)) {
        // The point is tried on a copy, so a refused one leaves the first pick still asking for
        // its side.
        std::vector<Pick> picks = _picks;
        picks[0].inside = point;
        const char *fault = isOnLine(point) ? "DrawScribelineCommand_Hint6" : findHighPoint(picks[0]);
        if (request.isMouseMove)
            return showLines(fault ? Lines() : straightLines(picks));
        if (fault) {
            refuse(fault);
            return;
        }
        _picks = std::move(picks);
        _sides = {point};
        return showPicks();
    }
    if (request.isMouseMove)
        return showLines(straightLines(_picks));
    if (!areLengthsValid())
        return;
    // In straight mode no tips exist, so a tap beside the picked edges goes on to finish the
    // command. With two tips it adds a side, and the call below has no effect while another side
    // is wanted.
    if (_tips.size() == 2) {
        _sides.push_back(point);
        showPicks();
    }
    executeCommand(true);
}

void DrawScribeLineCommand::done()
{
    if (enableDoneButton())
        executeCommand(true);
}

bool DrawScribeLineCommand::isReadyToExecute() const
{
    return isStraight() ? !_picks.empty() && !lacksSide(_picks)
                        : _tips.size() == 2 && _sides.size() == sidesWanted();
}

void DrawScribeLineCommand::executeCommand(bool)
{
    // Callers try this after a step without checking whether it was the last one.
    if (!isReadyToExecute())
        return;
    isStraight() ? addStraightLines() : addTipLines();
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

// One straight line for each edge

// The picks from one end to the other, each turned to begin where the one before ends; none when one of them
// touches no other.
std::vector<DrawScribeLineCommand::Pick> DrawScribeLineCommand::inARow(const std::vector<Pick> &picks)
{
    // Ends are compared with a tolerance, as neighbouring edges need not share exactly equal
    // points.
    const auto touch = [](Point a, Point b) { return a.closeTo(b, Element::kMeasuredApart); };
    std::vector<Pick> row;
    for (Pick pick : picks) {
        LineEdge &edge = pick.edge;
        if (row.empty()) {
            row.push_back(std::move(pick));
            continue;
        }
        // The row grows at either end around the first pick, which keeps its direction. If it runs
        // from A to B and the next edge from C to B, that edge is reversed and appended, giving A,
        // B, C. An edge touching both ends is appended. Each pick has to touch the row made by
        // those before it, so the order of picking matters.
        const Point start = row.front().edge.start, end = row.back().edge.end;
        const bool isLast = touch(edge.start, end) || touch(edge.end, end);
        if (!isLast && !touch(edge.start, start) && !touch(edge.end, start))
            return {};
        if (isLast ? !touch(edge.start, end) : !touch(edge.end, start))
            edge.reverse();
        row.insert(isLast ? row.end() : row.begin(), std::move(pick));
    }
    return row;
}

void DrawScribeLineCommand::pickStraightEdge(const Element &line)
{
    const LineEdge edge = extendedEdgeOf(line);
    if (!edge.isValid()) {
        // A tap on something that has no edge is an error at first, but ends the command once
        // edges are picked.
        if (_picks.empty())
            refuse("DrawScribelineCommand_Error10");
        return executeCommand(true);
    }
    std::vector<Pick> picks = _picks;
    if (const char *fault = addEdge(picks, line, edge)) {
        refuse(fault);
        return;
    }
    _picks = std::move(picks);
    showPicks();
}

// On the left of the way when the turn is above 0
static Point besideMiddle(Point start, Point end, double turn)
{
    // The point lies as far from the middle as the line is long. From (0, 0) to (10, 0), a turn of
    // 1 gives (5, 10) and a turn of -1 gives (5, -10). A turn of 0 is treated like a negative one.
    const Point way = turn > 0 ? end - start : start - end;
    return midPoint(start, end).moved(-way.y, way.x);
}

const char *DrawScribeLineCommand::addEdge(
    std::vector<Pick> &picks, const Element &line, const LineEdge &edge) const
{
    // The new edge is appended even if a fault is returned, so callers pass a copy and keep it
    // only on null.
    picks.push_back({findDrawingElements(edge.elements), edge, insideOf(line, edge.start, edge.end)});
    const std::vector<Pick> row = inARow(picks);
    // isPicked() looks at the member _picks, which does not yet hold the new edge; the argument
    // already does.
    if (isPicked(line) || row.empty())
        return "DrawScribelineCommand_Error8";
    // Each end may get a taper, so each has half of the edge. An edge 8 long refuses a taper of
    // 5.08, as only 4 is available.
    if (getSetting<float>("taperLength") > edge.edgeLength() / 2)
        return "DrawScribelineCommand_Error7";
    Pick &pick = picks.back();
    if (!pick.inside.isValid() && picks.size() > 1) { // all walls of a row have the room on one side
        const auto hasSide = [](const Pick &each) { return each.inside.isValid(); };
        // Left and right can be carried over because inARow() has turned the edges to run the same
        // way. An earlier edge needs to have its side by now, which is why a page point is asked
        // for while the first one lacks it.
        const auto other = std::ranges::find_if(row, hasSide), added = std::ranges::find_if_not(row, hasSide);
        pick.inside = besideMiddle(
            added->edge.start, added->edge.end, isLeft(other->inside, other->edge.start, other->edge.end));
    }
    // Without a known side there is no high point yet. That is no fault: the user is asked for the
    // side next, and onPagePointSelected() then finds the point.
    return pick.inside.isValid() ? findHighPoint(pick) : nullptr;
}

const char *DrawScribeLineCommand::findHighPoint(Pick &pick) const
{
    const LineEdge &edge = pick.edge;
    // Distances are taken from a line set off toward the inside, so the end that reaches farthest
    // in comes out nearest. Of equal ones the first is kept. If ends lie 0, 1.2 and 0.4 inward
    // from the edge, the one at 1.2 wins, and its distance from the edge becomes the depth of the
    // scribe line.
    const auto [side, a, b] = getOffsetLineByReferencePoint(edge.start, edge.end, kBeside, pick.inside);
    double nearest = std::numeric_limits<double>::max();
    for (const ElementPtr &element : pick.lines)
        for (const Point end : {element->start(), element->end()})
            if (const double away = distanceToLine(end, a, b); away < nearest) {
                nearest = away;
                pick.high = end;
            }
    const bool isTooDeep = distanceToLine(pick.high, edge.start, edge.end) > getSetting<float>("maxDepth");
    return isTooDeep ? "DrawScribelineCommand_Error9" : nullptr;
}

DrawScribeLineCommand::Lines DrawScribeLineCommand::straightLines(const std::vector<Pick> &picks) const
{
    if (!isStraight() || lacksSide(picks))
        return {};
    // The root in cutTaper() needs a taper longer than the depth, and a taper of 0 turns tapering
    // off here as well.
    const bool canTaper = getSetting<float>("taperLength") > getSetting<float>("maxDepth");
    const std::vector<Pick> row = inARow(picks);
    Lines lines;
    std::shared_ptr<LineElement> previous;
    for (const Pick &pick : row) {
        const LineEdge &edge = pick.edge;
        const float depth = float(distanceToLine(pick.high, edge.start, edge.end));
        const auto [side, start, end]
            = getOffsetLineByReferencePoint(edge.start, edge.end, depth, pick.inside);
        const auto line = std::make_shared<LineElement>(start, end);
        line->edgeStyle = edge.elements.front()->edgeStyle;
        // With no depth the line lies on the edge itself, so there is nothing to lead back to.
        const bool tapers = canTaper && depth > kReasonableEqualityTolerance;
        // Decided while the line still has its full length, before a corner or taper moves its
        // ends. Only the outer ends of the row can taper; the inner ones are joined to each other.
        const bool tapersStart = tapers && &pick == &row.front() && meetsOther(*line, start, end, edge);
        const bool tapersEnd = tapers && &pick == &row.back() && meetsOther(*line, end, start, edge);
        // Neighbouring lines are lengthened or cut to their crossing: one along y = 1 and one
        // along x = 9 meet at (9, 1). Parallel ones have no crossing and keep their ends. The
        // previous line is already in the list, but shared, so the change reaches it there.
        if (previous && !areLinesParallel(previous->start(), previous->end(), start, end)) {
            const Point corner = findLineIntersection(previous->start(), previous->end(), start, end);
            previous->setEnd(corner);
            line->setStart(corner);
        }
        const ElementPtr &neighbour = pick.lines.front();
        lines.push_back({neighbour, line});
        if (tapersStart)
            lines.push_back({neighbour, cutTaper(*line, true, edge.start)});
        if (tapersEnd)
            lines.push_back({neighbour, cutTaper(*line, false, edge.end)});
        previous = line;
    }
    // Done last, because a line's end may still move when the next edge is handled.
    for (const Line &each : lines)
        each.line->finalizeGeometry();
    return lines;
}

void DrawScribeLineCommand::addStraightLines()
{
    // The new lines come first: they take their style from the edge, and meetsOther() passes over
    // reference lines, so restyling the edge earlier could change both.
    for (const Line &each : straightLines(_picks))
        addBeside(*each.neighbour, each.line);
    for (const Pick &pick : _picks)
        for (const ElementPtr &element : pick.lines) {
            modify(element);
            element->setEdgeStyle(edgeStyleSet()->getReferenceEdgeStyle().styleId);
        }
}

// Whether the piece goes on at that end.
bool DrawScribeLineCommand::meetsOther(
    const LineElement &line, Point near, Point far, const LineEdge &edge) const
{
    return std::ranges::any_of(drawing()->elements, [&](const ElementPtr &element) {
        if (element->isDeleted || !element->isIntersectable() || edge.containsElement(*element)
            || edgeStyleSet()->is(element->edgeStyle, kReference))
            return false;
        // A crossing counts for the end it is nearer to. On a line from 0 to 10, one at 2 counts
        // for the start and one at 8 for the end, while one at exactly 5 counts for neither.
        const Point crossing = line.findPointOfIntersectionWith(*element, near, false);
        return crossing.isValid() && distance(crossing, near) < distance(crossing, far);
    });
}

// Leads from the line, shortened for it, back to the corner of the edge.
std::shared_ptr<LineElement> DrawScribeLineCommand::cutTaper(
    LineElement &line, bool isAtStart, Point corner) const
{
    const float length = getSetting<float>("taperLength");
    const Point foot = getLinePointPerpendicularToPoint(line.start(), line.end(), corner);
    const double height = distance(corner, foot);
    const Point from = isAtStart ? line.start() : line.end(), to = isAtStart ? line.end() : line.start();
    // With a taper of 5 and the corner 3 away from the line, the line is shortened by 4, the root
    // of 25 - 9. The height has to stay below the taper length, which the checks of the depth and
    // of the taper provide for.
    const Point begin = calculatePoint(from, to, float(std::sqrt(length * length - height * height)));
    isAtStart ? line.setStart(begin) : line.setEnd(begin);
    const auto taper = std::make_shared<LineElement>(begin, corner);
    taper->edgeStyle = line.edgeStyle;
    return taper;
}

// The edge itself, moved between two tips

// Whether the other lines begin or end where the chain is open.
static bool goesOn(const ElementList &chain, const ElementList &next)
{
    // The end shared with the line before the last is closed. With a chain of one line both ends
    // are open. Neither list may be empty.
    const Element &last = *chain.back();
    const Element *before = chain.size() > 1 ? chain[chain.size() - 2].get() : nullptr;
    return std::ranges::any_of(std::array{last.start(), last.end()}, [&](Point end) {
        return !(before && before->isCloseToEndpoint(end))
            && (next.front()->isCloseToEndpoint(end) || next.back()->isCloseToEndpoint(end));
    });
}

// Where another line begins at the end of those picked, the tap may have hit either.
bool DrawScribeLineCommand::pickTipAtCorner(const HitResult &hit, const HitRequest &request)
{
    if (_picks.empty())
        return false;
    const float reach = std::min(kCornerReach, hit.element->length() / 4);
    for (const ElementPtr &line : {_picks.front().lines.front(), _picks.back().lines.back()})
        for (const auto type : {ElementPointType::Start, ElementPointType::End}) {
            const Point end = type == ElementPointType::Start ? line->start() : line->end();
            if (hit.element->isCloseToEndpoint(end) && request.pagePoint.closeTo(end, reach)) {
                HitResult tip;
                // The tip is put on the picked line and not on the one hit, since
                // onElementPointSelected() takes tips only on the outer lines of the chain. The
                // tap counts as used even if the tip is refused there.
                tip.element = line;
                tip.pointType = type;
                tip.point = end;
                onElementPointSelected(tip, request);
                return true;
            }
        }
    return false;
}

void DrawScribeLineCommand::pickLine(const ElementPtr &line)
{
    // The single line stands unless the edge mode finds a whole edge around it.
    Pick pick{{line}};
    if (_mode == ScribeLineMode::ScribeTipsEdge)
        if (const LineEdge edge = extendedEdgeOf(*line); edge.isValid())
            pick = {findDrawingElements(edge.elements), edge};
    if (pick.lines.empty()) {
        refuse("DrawScribelineCommand_Error10");
        return;
    }
    if (!_picks.empty()) {
        ElementList chain;
        for (const Pick &each : _picks)
            chain.insert(chain.end(), each.lines.begin(), each.lines.end());
        // A single pick has no fixed direction yet, so it may be continued from either end: if the
        // new line touches a in a, b, c, the chain becomes c, b, a. With more picks the order is
        // settled. If neither end fits, the old order is restored before linesBetween() uses the
        // last line.
        if (!goesOn(chain, pick.lines) && _picks.size() == 1) { // perhaps from its other end
            std::ranges::reverse(chain);
            if (goesOn(chain, pick.lines))
                _picks[0].lines = chain;
            else
                std::ranges::reverse(chain);
        }
        if (!goesOn(chain, pick.lines))
            pick.lines = linesBetween(*chain.back(), line);
        if (pick.lines.empty()
            || std::ranges::any_of(pick.lines, [&](const ElementPtr &each) { return isPicked(*each); })) {
            refuse("DrawScribelineCommand_Error");
            return;
        }
        const Element &next = *pick.lines.front();
        // The lines of the new pick have to begin where the chain ends, since the outer lines and
        // runsBetweenTips() rely on one continuous order.
        if (!chain.back()->isCloseToEndpoint(next.start()) && !chain.back()->isCloseToEndpoint(next.end()))
            std::ranges::reverse(pick.lines);
    }
    _picks.push_back(std::move(pick));
    showPicks();
}

// A line farther along the same edge takes those before it along.
ElementList DrawScribeLineCommand::linesBetween(const Element &last, const ElementPtr &line) const
{
    const auto edge = edgeOf(last);
    if (!edge || !edge->containsElement(*line))
        return {};
    ElementList lines = findDrawingElements(edge->elements);
    const auto place = [&](const Element *element) {
        return std::ranges::find(lines, element, [](const ElementPtr &each) { return each.get(); });
    };
    // Turned if need be so that the tapped line comes after the last one. In an edge a, b, c, d,
    // going from b to d gives c, d, and from d to b gives c, b. Tapping the last line itself gives
    // nothing, which pickLine() refuses.
    if (place(line.get()) < place(&last))
        std::ranges::reverse(lines);
    return {place(&last) + 1, place(line.get()) + 1};
}

void DrawScribeLineCommand::onElementPointSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    // A tip needs a line to lie on, and a third one is ignored.
    if (_picks.empty() || _tips.size() > 1 || !areLengthsValid())
        return;
    if (hit.element != _picks.front().lines.front() && hit.element != _picks.back().lines.back()) {
        refuse("DrawScribelineCommand_Error2");
        return;
    }
    _tips.push_back({hit.element, hit.point, hit.pointType});
    if (_tips.size() == 2) {
        // Only the second tip is taken back, so the user can try another place for it and keep the
        // first.
        if (!areLongEnough(runsBetweenTips())) {
            _tips.pop_back();
            refuse("DrawScribelineCommand_Error4");
            return;
        }
        if (_mode == ScribeLineMode::ScribeTipsEdge)
            findSides();
    }
    showPicks();
    executeCommand(true);
}

// The inside of the piece. Beside loose lines the user shows it.
void DrawScribeLineCommand::findSides()
{
    for (const ElementPtr &line : {_picks.front().lines.front(), _picks.back().lines.back()}) {
        const Point inside = insideOf(*line, line->start(), line->end());
        if (!inside.isValid()) {
            // If either outer line has no known inside, a side already found is dropped too, and
            // the user shows the sides from the beginning.
            _sides.clear();
            return;
        }
        if (_sides.size() < sidesWanted())
            _sides.push_back(inside);
    }
}

static double lengthOf(const Path &path)
{
    double length = 0;
    for (const Segment &line : path)
        length += line.length();
    return length;
}

// What lies between two distances along the path.
static Path partOf(const Path &path, double from, double to)
{
    Path part;
    for (const Segment &line : path) {
        // Both distances are counted from the start of the current segment, hence the subtraction
        // at the end of the loop. With segments of 4 and 6, the part from 3 to 7 is the last 1 of
        // the first and the first 3 of the second. Pieces of almost no length are left out.
        const double length = line.length(), begin = std::max(from, 0.0), end = std::min(to, length);
        if (end - begin > kReasonableEqualityTolerance)
            part.push_back(
                {begin > 0 ? calculatePoint(line.a, line.b, float(begin)) : line.a,
                 end < length ? calculatePoint(line.a, line.b, float(end)) : line.b});
        from -= length;
        to -= length;
    }
    return part;
}

std::vector<DrawScribeLineCommand::Run> DrawScribeLineCommand::runsBetweenTips() const
{
    ElementList chain;
    for (const Pick &pick : _picks)
        chain.insert(chain.end(), pick.lines.begin(), pick.lines.end());
    std::vector<Run> runs;
    size_t next = 0;
    Point last;
    for (const Pick &pick : _picks) {
        Run run{pick.lines, {}};
        for (const ElementPtr &line : pick.lines) {
            Point start = line->start(), end = line->end();
            // Counts over the whole chain, so the last line of one pick is turned toward the first
            // line of the next.
            const Element *after = ++next < chain.size() ? chain[next].get() : nullptr;
            const auto gap = [after](Point point) {
                return std::min(distance(point, after->start()), distance(point, after->end()));
            };
            // A line is turned when its start is the end that meets the next line. The last line
            // has no next one and is compared with the end before it; a single line keeps its
            // direction.
            if (after ? gap(start) < gap(end) : last.isValid() && distance(last, end) < distance(last, start))
                std::swap(start, end);
            run.path.push_back({start, end});
            last = end;
        }
        run.to = lengthOf(run.path);
        runs.push_back(std::move(run));
    }

    Point first = _tips[0].point, second = _tips[1].point;
    const Point begin = runs.front().path.front().a;
    // The tips may have been tapped in either order. On several lines the line tells which comes
    // first, on a single one the distance from its beginning.
    if (chain.size() > 1 ? _tips[0].line != chain.front() : distance(begin, second) < distance(begin, first))
        std::swap(first, second);
    // With runs of 10 and 8, a first tip 2 from the beginning and a second 1 from the end, the
    // runs go from 2 to 10 and from 0 to 7.
    runs.front().from = distance(begin, first);
    runs.back().to -= distance(runs.back().path.back().b, second);
    // With the tip at its corner, a run stays as it is.
    const auto isOver = [](const Run &run) { return run.to - run.from <= kPointDistanceEqualityTolerance; };
    if (runs.size() > 1 && isOver(runs.front()))
        runs.erase(runs.begin());
    if (runs.size() > 1 && isOver(runs.back()))
        runs.pop_back();
    return runs;
}

bool DrawScribeLineCommand::areLongEnough(const std::vector<Run> &runs) const
{
    // The offset is taken off at each tip, and a single run has both. With an offset of 2.54 it
    // has to be longer than 5.08, while each of several needs more than 2.54. tipLines() counts on
    // a part being left, as it reads the first and last segment.
    const float kept = getSetting<float>("offset") * (runs.size() == 1 ? 2 : 1);
    return std::ranges::all_of(
        runs, [&](const Run &run) { return run.to - run.from > kept + kPointDistanceEqualityTolerance; });
}

DrawScribeLineCommand::Lines DrawScribeLineCommand::tipLines(const Points &sides) const
{
    const float depth = getSetting<float>("depth"), offset = getSetting<float>("offset");
    const std::vector<Run> runs = runsBetweenTips();
    Path lines;
    const auto add = [&lines](const Path &more) { lines.insert(lines.end(), more.begin(), more.end()); };
    std::vector<Path> moved;
    double turn = 0; // above 0: they move to the left of their way
    for (const Run &run : runs) {
        const bool isFirst = &run == &runs.front(), isLast = &run == &runs.back();
        const double length = lengthOf(run.path);
        // A straight run of 20 with tips at 2 and 18 and an offset of 3 is moved from 5 to 15. The
        // rests from 0 to 5 and from 15 to 20 stay in place, and a short line across joins each to
        // the moved part.
        const double from = isFirst ? run.from + offset : 0, to = isLast ? run.to - offset : length;
        Path path = partOf(run.path, from, to);
        const Point start = path.front().a, end = path.back().b;
        // The user or the piece gives a side for the outer runs only. Those between take the turn
        // of the first, so it has to be set before they are reached.
        const Point side = isFirst ? sides.front() : isLast ? sides.back() : besideMiddle(start, end, turn);
        if (isFirst)
            turn = isLeft(side, start, end);
        // One shift serves the whole run, so its shape is kept.
        const Point by = getOffsetLineByReferencePoint(start, end, depth, side).start - start;
        for (Segment &line : path)
            line = {line.a.moved(by.x, by.y), line.b.moved(by.x, by.y)};
        if (isFirst) {
            add(partOf(run.path, 0, from));
            lines.push_back({start, path.front().a});
        }
        if (isLast) {
            add(partOf(run.path, to, length));
            lines.push_back({path.back().b, end});
        }
        if (!moved.empty()) {
            // Moving leaves a gap or an overlap at the corner between two runs, so both are
            // brought to their crossing. This touches only inner ends, and the lines across at the
            // tips still fit.
            Segment &before = moved.back().back(), &after = path.front();
            if (!areLinesParallel(before.a, before.b, after.a, after.b))
                before.b = after.a = findLineIntersection(before.a, before.b, after.a, after.b);
        }
        moved.push_back(std::move(path));
    }
    // Added only now, because a run's last segment can change when the next run is joined to it.
    for (const Path &path : moved)
        add(path);

    const ElementPtr &first = _picks.front().lines.front();
    Lines made;
    for (const auto &[a, b] : lines) {
        // Lines without length, such as those across when the depth is next to nothing, are not
        // made.
        if (a.closeTo(b, kReasonableEqualityTolerance))
            continue;
        made.push_back({first, std::make_shared<LineElement>(a, b)});
        made.back().line->edgeStyle = first->edgeStyle;
    }
    return made;
}

void DrawScribeLineCommand::addTipLines()
{
    // The new lines are placed beside a line that the second loop may remove, so they have to go
    // in first. Runs dropped because a tip lay at their corner are not in that loop and stay.
    for (const Line &each : tipLines(_sides))
        addBeside(*each.neighbour, each.line);
    for (const Run &run : runsBetweenTips())
        for (const ElementPtr &line : run.lines)
            remove(line);
}

// For the command bar

int DrawScribeLineCommand::maxSteps() const
{
    if (_mode == ScribeLineMode::ScribeTipsLineSegment)
        return isOneRun() && _tips.size() == 2 ? 4 : 6;
    // In straight mode a side known from the piece saves the user a step. The step numbers in
    // updateInputRequirementAndHint() are capped by this, so its step 3 is shown as 2 in that
    // case.
    return isStraight() && _sides.empty() && !lacksSide(_picks) ? 2 : 3;
}

void DrawScribeLineCommand::updateInputRequirementAndHint()
{
    const auto ask = [this](const char *hint, int step, Input input) {
        _requiredCommandInput = input;
        notifyHint(textOf(hint), std::min(step, maxSteps()));
    };
    const bool isEdge = _mode == ScribeLineMode::ScribeTipsEdge;
    // The order of the tests matters, as each takes for granted that those before it failed.
    if (isStraight() && _picks.empty())
        ask("DrawScribelineCommand_Hint9", 1, Input::Element);
    else if (lacksSide(_picks))
        ask("DrawScribelineCommand_Hint6", 2, Input::PagePoint);
    else if (isStraight())
        ask("DrawScribelineCommand_Hint10", 3, Input::ElementOrPagePoint);
    else if (_picks.empty())
        ask(isEdge ? "DrawScribelineCommand_Hint7" : "DrawScribeLineCommand_Hint", 1, Input::Element);
    else if (_tips.empty())
        ask(isEdge ? "DrawScribelineCommand_Hint8" : "DrawScribelineCommand_Hint2", 2,
            Input::ElementOrSnapPointOnLastElement);
    else if (_tips.size() == 1)
        ask("DrawScribelineCommand_Hint3", 3, Input::SnapPointOnLastElement);
    else if (isOneRun())
        ask("DrawScribelineCommand_Hint6", 4, Input::PagePoint);
    else if (_sides.empty())
        ask("DrawScribelineCommand_Hint4", 5, Input::PagePoint);
    else
        ask("DrawScribelineCommand_Hint5", 6, Input::PagePoint);
}

void DrawScribeLineCommand::updateVisualAidInfo()
{
    if (isStraight())
        return markSides(std::make_shared<LineElement>(_picks[0].edge.start, _picks[0].edge.end));
    // The first side is asked for at the beginning of the chain, the second at its end.
    markSides(_sides.empty() ? _picks.front().lines.front() : _picks.back().lines.back());
}

LogProperties DrawScribeLineCommand::parameters() const
{
    return buildParameterList("element", _selectedElements);
}

QString DrawScribeLineCommand::quickActionDescription() const
{
    if (isStraight())
        return textOf("QuickActionScribeline_StraightOffsetLineMode")
            .arg(lengthText("maxDepth"), lengthText("taperLength"));
    return textOf(
               _mode == ScribeLineMode::ScribeTipsEdge ? "QuickActionScribeline_PlacementMode"
                                                       : "QuickActionScribeline")
        .arg(lengthText("depth"), lengthText("offset"));
}

} // namespace vardel
