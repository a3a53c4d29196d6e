/*
 * Draws one line in one of three modes: between two points, from one point at a set angle and
 * length, or from a point on a line square to that line. The mode is a setting read on each use,
 * and it steers which elements can be hit, what input comes next, how many picks are needed and
 * how make finds the end. Because a mode can change between picks, onSettingSet drops picks that
 * would mean something else. refusal also limits points that hit no element while snapping is on.
 */
#include "commands/draw/DrawLineCommand.h"

#include "commands/base/SkewOfSides.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/LineElement.h"
#include "model/entities/DrawingEntity.h"
#include "session/SessionContext.h"

namespace vardel {

std::span<const SettingRow> DrawLineCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"length", 25.4f},
           {"angle", 0.f},
           {"snappingMode", true},
           {"lineMode", int(LineMode::TwoPoint)},
           {"lengthImperialFavorites", QVariantList{2.54f, 5.08f, 10.16f}},
           {"lengthMetricFavorites", QVariantList{1.f, 2.f, 3.f, 4.f, 5.f, 10.f, 20.f}}};
    return rows;
}

// The masks have one bit per LineMode value: 0b101 is OnePointAngle (0) and TwoPoint (2), 0b011
// the two modes with a set length, 0b001 OnePointAngle alone.
static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "snappingMode", 0, "", "lineMode", 0b101},
       {CommandInputRow::Choice, "lineMode", 3},
       {CommandInputRow::Length, "length", 0, "", "lineMode", 0b011},
       {CommandInputRow::Angle, "angle", 0, "", "lineMode", 0b001}};

const CommandRow DrawLineCommand::kRow = commandRow<DrawLineCommand>(
    "DrawLineCommand", CommandGroup::Draw, "line", kInputs, "length angle snappingMode lineMode");

DrawLineCommand::DrawLineCommand(SessionContext &session, const CommandRow &row)
    : DrawCommand(session, row)
{
    begin();
}

LineMode DrawLineCommand::lineMode() const
{
    return getSetting<LineMode>("lineMode");
}

bool DrawLineCommand::isSnapping() const
{
    // The perpendicular mode needs a line under its first point, so it snaps whatever the setting
    // says.
    return lineMode() == LineMode::OnePointPerpendicular || getSetting<bool>("snappingMode");
}

ElementTypes DrawLineCommand::elementTypes() const
{
    if (lineMode() == LineMode::OnePointPerpendicular)
        return filter::kLine;
    return filter::kSnapPointsAndSeams;
}

DesignCommandInputTypes DrawLineCommand::nextInput() const
{
    // The second point only tells the side of the line, so it is taken as a plain page point.
    if (lineMode() == LineMode::OnePointPerpendicular)
        return _selectedElements.isEmpty() ? Input::SnapPointWithElementOverlay : Input::PagePoint;
    return isSnapping() ? Input::PagePointOrSnapPoint : Input::PagePoint;
}

QString DrawLineCommand::nextHint() const
{
    const bool isFirst = _selectedElements.isEmpty();
    if (lineMode() == LineMode::OnePointPerpendicular)
        return textOf(
            isFirst ? "DrawLineCommand_Hint3_Perpendicular" : "DrawLineCommand_Hint4_Perpendicular");
    if (isFirst)
        return description();
    return textOf(isSnapping() ? "DrawLineCommand_Hint2" : "DrawLineCommand_Hint2_NoSnap");
}

ElementList DrawLineCommand::make(const DesignElementList &picks) const
{
    const Point start = picks.first().point;
    const float length = getSetting<float>("length");
    // In the angle mode there is one pick, so first and last are the same and the line has no
    // length until extendFromStart gives it its end.
    const auto line = std::make_shared<LineElement>(start, picks.last().point);
    if (lineMode() == LineMode::OnePointAngle) {
        line->extendFromStart(length, getSetting<float>("angle"));
    } else if (lineMode() == LineMode::OnePointPerpendicular) {
        const auto *base = as<LineElement>(picks.first().element);
        if (!base)
            return {};
        // The end is found on a copy of the base line set off by the length toward the second
        // pick, as far along as the start is on the base. For a base from (0,0) to (10,0), a start
        // at (4,0), a second pick above and length 5, the copy runs from (0,5) to (10,5) and the
        // end is (4,5).
        const auto beside
            = geometry::getOffsetLineByReferencePoint(base->start(), base->end(), length, picks.last().point);
        const auto along = float(base->start().distance(start));
        const double skew = skewOfSides(*drawingContext(), base->mid(), base->start().radiansTo(base->end()));
        // The skew turns the end about the start, so the start stays on the base and the length is
        // kept.
        line->setEnd(geometry::calculatePoint(beside.start, beside.end, along).rotated(start, skew));
    }
    if (!line->isValid())
        return {};
    line->finalizeGeometry();
    line->edgeStyle = edgeStyleIdentifier();
    return {line};
}

QString DrawLineCommand::refusal(const DesignElementList &picks) const
{
    const LineMode mode = lineMode();
    if (mode != LineMode::TwoPoint && !hasValidInputValue("length"))
        return "Command_Error_InvalidLength";
    // With a single pick first and last are the same point, hence the test of the size.
    if (picks.size() > 1 && picks.last().point.equals(picks.first().point))
        return "DrawLineCommand_Error";
    const bool isFree = !picks.last().element && isSnapping();
    // In the perpendicular mode the second pick has no element by design, so it must not count as
    // a free point.
    if (!isFree || mode == LineMode::OnePointPerpendicular)
        return DrawCommand::refusal(picks);
    // Where nothing is drawn there is nothing to snap to.
    const bool isByHand = drawing()->isNonCalibratedDrawing;
    if (mode == LineMode::TwoPoint && isByHand)
        return "DrawLineCommand_Error3";
    // A free point passes just in the angle mode, for the first line of a non-calibrated drawing
    // without elements.
    return isByHand && drawing()->countElements() == 0 ? "" : "DrawLineCommand_Error2";
}

void DrawLineCommand::updateVisualAidInfo()
{
    if (lineMode() == LineMode::OnePointPerpendicular) {
        markWaysFromFirst(
            DesignCommandVisualAidType::TopBottomQuadrants, _selectedElements.first().pointType);
    } else if (!isSnapping()) {
        DesignCommandVisualAidInfo &aid = _visualAidInfo.emplace();
        aid.type = DesignCommandVisualAidType::ListOfPoints;
        aid.selectedPoints = selectionPointElementsList();
    }
}

// A point taken for a line between two means something else in the other modes.
void DrawLineCommand::onSettingSet(const QString &key)
{
    // Cleared before the base handles the setting. A change to TwoPoint keeps the picked point,
    // which serves there as the start.
    if (key == "lineMode" && lineMode() != LineMode::TwoPoint)
        selectionClear(false);
    DrawCommand::onSettingSet(key);
}

ElementPtr DrawLineCommand::previewElement() const
{
    if (lineMode() != LineMode::OnePointAngle)
        return {};
    // Shows the length alone: the sample lies level, whatever the angle setting.
    const auto line = std::make_shared<LineElement>(Point{0, 0}, Point{getSetting<float>("length"), 0});
    line->finalizeGeometry();
    line->edgeStyle = edgeStyleIdentifier();
    return line;
}

QString DrawLineCommand::quickActionDescription() const
{
    switch (lineMode()) {
    case LineMode::OnePointPerpendicular:
        return textOf("QuickActionDrawLine_1PointWithSnapAndPerpendicularLine").arg(lengthText("length"));
    case LineMode::OnePointAngle:
        return textOf(
                   isSnapping() ? "QuickActionDrawLine_1PointWithSnap"
                                : "QuickActionDrawLine_1PointIgnoreSnap")
            .arg(lengthText("length"), session().units().formatAngle(getSetting<float>("angle")));
    default:
        return textOf(
            isSnapping() ? "QuickActionDrawLine_2PointWithSnap" : "QuickActionDrawLine_2PointIgnoreSnap");
    }
}

} // namespace vardel
