/*
 * Builds one circle or ellipse around a single picked point, sized from the stored settings. The
 * mode is read anew on each use, and it decides which sizes are checked in refusal, used in make
 * and named in the quick action text. These three have to agree: a size used in make but not
 * checked in refusal would let a bad input through to the shape.
 */
#include "commands/draw/DrawEllipseCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"

namespace vardel {

std::span<const SettingRow> DrawEllipseCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"width", 12.7f},
           {"height", 12.7f},
           {"ellipseMode", int(EllipseMode::Circle)},
           {"snappingMode", true},
           {"radius", 12.7f}};
    return rows;
}

// The last number is a bit mask over the values of ellipseMode: 0b01 shows a row for Ellipse (0),
// 0b10 for Circle (1). Reordering the enum would show the wrong lengths.
static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "snappingMode"},
       {CommandInputRow::Choice, "ellipseMode", 2},
       {CommandInputRow::Length, "height", 0, "", "ellipseMode", 0b01},
       {CommandInputRow::Length, "width", 0, "", "ellipseMode", 0b01},
       {CommandInputRow::Length, "radius", 0, "", "ellipseMode", 0b10}};

const CommandRow DrawEllipseCommand::kRow = commandRow<DrawEllipseCommand>(
    "DrawEllipseCommand", CommandGroup::Draw, "ellipse", kInputs,
    "width height radius ellipseMode snappingMode");

DrawEllipseCommand::DrawEllipseCommand(SessionContext &session, const CommandRow &row)
    : DrawCommand(session, row)
{
    begin();
}

ElementList DrawEllipseCommand::make(const DesignElementList &picks) const
{
    const DesignElementWrapper &center = picks.first();
    const float diameter = 2 * getSetting<float>("radius");
    // A point picked on a line gives the shape that line's direction from start to end; anything
    // else leaves it at angle 0.
    const auto *line = as<LineElement>(center.element);
    const auto ellipse = std::make_shared<EllipseElement>(
        center.point, line ? geometry::angleBetweenPoints(line->start(), line->end()) : 0,
        isCircle() ? diameter : getSetting<float>("width"),
        isCircle() ? diameter : getSetting<float>("height"));
    if (!ellipse->isValid())
        return {};
    ellipse->createArcElements();
    ellipse->setEdgeStyle(edgeStyleIdentifier());
    ellipse->finalizeGeometry();
    return {ellipse};
}

QString DrawEllipseCommand::refusal(const DesignElementList &picks) const
{
    // A bad size left over from the other mode does not count: an invalid radius does not stop an
    // ellipse.
    if (isCircle() && !hasValidInputValue("radius"))
        return "Command_Error_InvalidRadius";
    if (!isCircle() && !hasValidInputValue("width"))
        return "Command_Error_InvalidWidth";
    if (!isCircle() && !hasValidInputValue("height"))
        return "Command_Error_InvalidHeight";
    return DrawCommand::refusal(picks);
}

QString DrawEllipseCommand::quickActionDescription() const
{
    if (isCircle())
        return textOf(isSnapping() ? "QuickActionDrawCircle_WithSnap" : "QuickActionDrawCircle_IgnoreSnap")
            .arg(lengthText("radius"));
    return textOf(isSnapping() ? "QuickActionDrawEllipse_WithSnap" : "QuickActionDrawEllipse_IgnoreSnap")
        .arg(lengthText("height"), lengthText("width"));
}

} // namespace vardel
