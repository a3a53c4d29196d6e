/*
 * Draws four lines as a rectangle of set width and height from one corner. A corner on an element
 * needs a second point, which picks one of four quadrants; a corner on free page is complete by
 * itself. directionAt finds the line the width follows, and both make and the visual aid use it,
 * so the quadrants shown match those that are drawn. make chooses the quadrant, corrects the angle
 * for skewed sides, lays out an upright box and turns it about the corner.
 */
#include "commands/draw/DrawRectangleCommand.h"

#include "commands/base/SkewOfSides.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

std::span<const SettingRow> DrawRectangleCommand::settingRows()
{
    static const QVariantList imperial{25.4f, 50.8f, 76.2f, 101.6f, 127.f, 152.4f, 177.8f, 203.2f, 254.f};
    static const QVariantList metric{10.f, 20.f, 30.f, 40.f, 50.f, 60.f, 70.f, 80.f, 90.f, 100.f};
    static const SettingRow rows[]
        = {{"width", 101.6f},
           {"height", 50.8f},
           {"snappingMode", true},
           {"widthImperialFavorites", imperial},
           {"heightImperialFavorites", imperial},
           {"widthMetricFavorites", metric},
           {"heightMetricFavorites", metric}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "snappingMode"},
       {CommandInputRow::Length, "height"},
       {CommandInputRow::Length, "width"}};

const CommandRow DrawRectangleCommand::kRow = commandRow<DrawRectangleCommand>(
    "DrawRectangleCommand", CommandGroup::Draw, "rectangle", kInputs, "width height snappingMode");

DrawRectangleCommand::DrawRectangleCommand(SessionContext &session, const CommandRow &row)
    : DrawCommand(session, row)
{
    begin();
}

// The second point only tells the side: were it to snap, it would mostly snap to the corner itself.
DesignCommandInputTypes DrawRectangleCommand::nextInput() const
{
    return isSnapping() && _selectedElements.isEmpty() ? Input::PagePointOrSnapPoint : Input::PagePoint;
}

QString DrawRectangleCommand::nextHint() const
{
    return _selectedElements.isEmpty() ? description() : textOf("DrawRectangleCommand_Hint1");
}

bool DrawRectangleCommand::isComplete(const DesignElementList &picks) const
{
    // Without an element there are no sides to choose between, so one pick is enough.
    return picks.size() == 2 || (picks.size() == 1 && !picks.first().element);
}

// That of the most level line which ends where the picked one does: at the corner of a rectangle the width
// lies along its width. A mark has none, but the sides there do.
double DrawRectangleCommand::directionAt(const DesignElementWrapper &corner) const
{
    const Element *level = as<LineElement>(corner.element);
    if (!level)
        return skewOfSides(*drawingContext(), corner.point, 0);
    // The sine's size is 0 for a level line and 1 for an upright one, whichever way the line was
    // drawn.
    const auto slope
        = [](const Element &line) { return std::abs(std::sin(line.start().radiansTo(line.end()))); };
    const ElementList *beside = findListOf(*level, drawing()->elements);
    // Looks through the list that holds the picked line, or the drawing's own when there is none.
    // A line replaces the current one only if it is clearly more level, so on a tie the picked
    // line stays.
    for (const ElementPtr &element : beside ? *beside : drawing()->elements)
        if (element->type() == ElementType::Line && !element->isDeleted
            && element->isCloseToEndpoint(corner.point)
            && slope(*element) < slope(*level) - geometry::kEqualityTolerance)
            level = element.get();
    return level->start().radiansTo(level->end());
}

ElementList DrawRectangleCommand::make(const DesignElementList &picks) const
{
    const Point corner = picks.first().point;
    const float width = getSetting<float>("width"), height = getSetting<float>("height");
    // Used as it stands with a single pick: 315 lies in the fourth quadrant, so the rectangle goes
    // right and down from the corner.
    double angle = 0, toward = 315; // degrees, from the line of the corner
    if (picks.size() == 2) {
        angle = directionAt(picks.first());
        const double degrees = geometry::radiansToDegrees(corner.radiansTo(picks.last().point) - angle);
        // Rounding can lift a value just under 360 to 360 itself; the remainder turns that into 0,
        // so it counts as above and not below.
        toward = std::fmod(geometry::roundToEven(geometry::normalizeAngleDegrees(degrees), 3), 360);
    }
    // Borders fall to one side: 0 and 90 give right and above, 180 left and above, 270 left and
    // below.
    const bool isLeft = toward > 90 && toward <= 270, isBelow = toward > 180;
    if (picks.size() == 2) {
        // Its longer side lies along the wall, unless an end is slanted on purpose.
        double along = skewOfSides(*drawingContext(), corner, angle + (isLeft ? geometry::kPi : 0));
        double across = skewOfSides(
            *drawingContext(), corner, angle + (isBelow ? -geometry::kPiOver2 : geometry::kPiOver2));
        // From here on the first value is the skew of the longer side.
        if (width < height)
            std::swap(along, across);
        // Up to 3 degrees apart, the longer side's skew wins. Beyond that the smaller one does:
        // with 5 degrees along the longer side and 1 across, the rectangle turns by 1.
        const bool isSlanted = std::abs(along - across) > 3 * geometry::kToRadians;
        angle += isSlanted && std::abs(across) < std::abs(along) ? across : along;
    }
    // Still upright here: for a corner at (0,0), width 100, height 50 and the default quadrant, x
    // runs from 0 to 100 and y from -50 to 0.
    const float left = isLeft ? corner.x - width : corner.x, right = isLeft ? corner.x : corner.x + width;
    const float bottom = isBelow ? corner.y - height : corner.y, top = isBelow ? corner.y : corner.y + height;
    const auto line = [&, style = edgeStyleIdentifier()](Point start, Point end) {
        // Turning about the corner leaves the picked point in place, and the sides keep meeting
        // since shared ends turn alike.
        const auto line
            = std::make_shared<LineElement>(start.rotated(corner, angle), end.rotated(corner, angle));
        line->finalizeGeometry();
        line->edgeStyle = style;
        return line;
    };
    const Point topLeft{left, top}, topRight{right, top}, bottomLeft{left, bottom},
        bottomRight{right, bottom};
    return {
        line(topLeft, topRight), line(bottomLeft, topLeft), line(bottomLeft, bottomRight),
        line(bottomRight, topRight)};
}

QString DrawRectangleCommand::refusal(const DesignElementList &picks) const
{
    if (!hasValidInputValue("width"))
        return "Command_Error_InvalidWidth";
    if (!hasValidInputValue("height"))
        return "Command_Error_InvalidHeight";
    return DrawCommand::refusal(picks);
}

void DrawRectangleCommand::updateVisualAidInfo()
{
    const DesignElementWrapper &corner = _selectedElements.first();
    // A guide that is not added to the drawing: it starts without length and is then drawn out in
    // the direction of the width.
    const auto width = std::make_shared<LineElement>(corner.point, corner.point);
    width->extendFromStart(geometry::kOneFoot, float(directionAt(corner)));
    markWays(DesignCommandVisualAidType::AllQuadrants, width, corner.point, ElementPointType::Origin);
    // Must follow markWays, as the aid info has to exist before it is written through.
    _visualAidInfo->isBetweenAxes = true;
}

LogProperties DrawRectangleCommand::parameters() const
{
    if (_selectedElements.isEmpty())
        return {};
    return {
        {"point", _selectedElements.first().point.toString()},
        {"edgeStyle", QString::number(edgeStyleIdentifier())}};
}

QString DrawRectangleCommand::quickActionDescription() const
{
    return textOf(isSnapping() ? "QuickActionDrawRectangle_WithSnap" : "QuickActionDrawRectangle_IgnoreSnap")
        .arg(lengthText("height"), lengthText("width"));
}

} // namespace vardel
