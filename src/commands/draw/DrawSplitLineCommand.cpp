/*
 * Cuts a line in two at a set offset from one of its ends or from a point along it. An end is
 * enough by itself, while a point between the ends needs a second pick to show the side. make()
 * works out both parts without touching the drawing, so refusal() can use it as a trial and
 * executeCommand() for the real cut.
 */
#include "commands/draw/DrawSplitLineCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/LineElement.h"
#include "session/DrawingContext.h"

namespace vardel {

std::span<const SettingRow> DrawSplitLineCommand::settingRows()
{
    static const SettingRow rows[] = {{"offset", 5.08f}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "offset"}};

const CommandRow DrawSplitLineCommand::kRow = commandRow<DrawSplitLineCommand>(
    "DrawSplitLineCommand", CommandGroup::Draw, "split", kInputs, "offset");

DrawSplitLineCommand::DrawSplitLineCommand(SessionContext &session, const CommandRow &row)
    : DrawCommand(session, row)
{
    begin();
}

static bool isEnd(const DesignElementWrapper &pick)
{
    return pick.pointType == ElementPointType::Start || pick.pointType == ElementPointType::End;
}

DesignCommandInputTypes DrawSplitLineCommand::nextInput() const
{
    return _selectedElements.isEmpty() ? Input::SnapPointWithElementOverlay : Input::PagePoint;
}

QString DrawSplitLineCommand::nextHint() const
{
    return _selectedElements.isEmpty() ? description() : textOf("DrawSplitLineCommand_Hint1");
}

// From an end the offset can only run inward, so one pick settles the cut. From any other point it
// could go either way, and a second pick must decide.
bool DrawSplitLineCommand::isComplete(const DesignElementList &picks) const
{
    return picks.size() == 2 || (picks.size() == 1 && isEnd(picks.first()));
}

ElementList DrawSplitLineCommand::make(const DesignElementList &picks) const
{
    const DesignElementWrapper &from = picks.first();
    const Point start = from.element->start(), end = from.element->end();
    const double length = start.distance(end), offset = getSetting<float>("offset");
    double along = offset; // from the start
    if (from.pointType == ElementPointType::End) {
        along = length - offset;
    } else if (!isEnd(from)) {
        const Point toSide = picks.last().point - from.point, direction = end - start;
        // The sign of the dot product tells the side, so the second point need not be on the line.
        // At exactly 0 the cut goes toward the end.
        const bool isTowardStart = toSide.x * direction.x + toSide.y * direction.y < 0;
        along = start.distance(from.point) + (isTowardStart ? -offset : offset);
    }
    constexpr double kShortest = geometry::kDoublePointDistanceEqualityTolerance;
    // Both parts must be longer than the tolerance. Written as a negation, the test also turns
    // away a value that is not a number.
    if (!(along > kShortest && along < length - kShortest))
        return {};
    const Point cut = geometry::calculatePoint(start, end, float(along));
    const auto part = [&](Point start, Point end) {
        const auto part = std::make_shared<LineElement>(start, end);
        part->finalizeGeometry();
        part->edgeStyle = from.element->edgeStyle;
        return part;
    };
    return {part(start, cut), part(cut, end)};
}

QString DrawSplitLineCommand::refusal(const DesignElementList &picks) const
{
    const DesignElementWrapper &from = picks.first();
    if (!as<LineElement>(from.element))
        return "DrawSplitLineCommand_Error";
    if (getSetting<float>("offset") > from.element->length())
        return "DrawSplitLineCommand_Error1";
    // Asked for end picks only: from a point between the ends, an offset of 0 still gives a cut,
    // at the point itself.
    if (isEnd(from) && !hasValidInputValue("offset"))
        return "DrawSplitLineCommand_Error3";
    return isComplete(picks) && make(picks).empty() ? "DrawSplitLineCommand_Error2" : "";
}

void DrawSplitLineCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    // The parts are worked out before the line is changed, because make() measures the line by its
    // present ends.
    const ElementList parts = make(_selectedElements);
    const auto [line, container] = drawingContext()->find(_selectedElements.first().element->uuid);
    if (parts.empty() || !line)
        return;
    _changes.modify(line, container);
    // The line itself lives on as the first part and keeps its identity; only the second part is
    // new, and it joins the same container or else the drawing.
    line->setEnd(parts[0]->end());
    line->finalizeGeometry();
    if (container)
        _changes.addBeside(*line, *container, parts[1]);
    else
        _changes.add(*drawing(), parts[1]);
    drawingUpdate(DrawingChange::Geometry);
    TemplatingCommand::executeCommand(true);
}

void DrawSplitLineCommand::updateVisualAidInfo()
{
    markWaysFromFirst(DesignCommandVisualAidType::LeftRightQuadrants, ElementPointType::Mid);
}

QString DrawSplitLineCommand::quickActionDescription() const
{
    return textOf("QuickActionSplitLine").arg(lengthText("offset"));
}

} // namespace vardel
