/*
 * Turns three picks into one arc, either through all of them or with a set radius between the
 * first two, bulging toward the third. Only make builds the geometry; refusal checks the picks and
 * tries out make once they are complete. The mode decides what the third pick means, so the input
 * asked for, the hint, the visual aids and the logged parameters all depend on it. Settings are
 * read anew at each use, so a change between picks applies to those already made.
 */
#include "commands/draw/DrawArcCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/ArcElement.h"
#include "model/elements/LineElement.h"

namespace vardel {

std::span<const SettingRow> DrawArcCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"radius", 5.08f},
           {"arcMode", int(ArcMode::ThreePoint)},
           {"radiusImperialFavorites", QVariantList{2.54f, 5.08f, 10.16f}},
           {"radiusMetricFavorites", QVariantList{1.f, 2.f, 3.f, 4.f, 5.f, 10.f, 20.f}}};
    return rows;
}

// Bits 0 and 1 of the mask match the values of the two modes that use a radius; ThreePoint is 2
// and gets its radius from the picks.
static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Length, "radius", 0, "", "arcMode", 0b011}, {CommandInputRow::Choice, "arcMode", 3}};

const CommandRow DrawArcCommand::kRow
    = commandRow<DrawArcCommand>("DrawArcCommand", CommandGroup::Draw, "arc", kInputs, "radius arcMode");

DrawArcCommand::DrawArcCommand(SessionContext &session, const CommandRow &row)
    : DrawCommand(session, row)
{
    begin();
}

ArcMode DrawArcCommand::arcMode() const
{
    return getSetting<ArcMode>("arcMode");
}

DesignCommandInputTypes DrawArcCommand::nextInput() const
{
    // With a set radius the third pick only tells the side, so it need not snap to anything.
    return arcMode() != ArcMode::ThreePoint && _selectedElements.size() == 2 ? Input::PagePoint
                                                                             : Input::SnapPoint;
}

QString DrawArcCommand::nextHint() const
{
    const bool isThrough = arcMode() == ArcMode::ThreePoint;
    switch (_selectedElements.size()) {
    case 0:
        return description();
    case 1:
        return textOf(isThrough ? "DrawArcCommand_Hint1" : "DrawArcCommand_Hint2");
    default:
        return textOf(isThrough ? "DrawArcCommand_Hint2" : "DrawArcCommand_Hint3");
    }
}

bool DrawArcCommand::isTooFarApart(const DesignElementList &picks) const
{
    // Two points of a circle are at most a diameter apart. With a radius of 5, a distance of 10 or
    // more is too far, the exact half circle included.
    return arcMode() != ArcMode::ThreePoint && picks.size() > 1
        && picks[0].point.distance(picks[1].point) >= 2 * getSetting<float>("radius");
}

ElementList DrawArcCommand::make(const DesignElementList &picks) const
{
    constexpr float kLeastRadius = 0.1f, kGreatestRadius = 1000;
    const Point first = picks[0].point, second = picks[1].point, third = picks[2].point;
    const ArcMode mode = arcMode();
    const bool isThrough = mode == ArcMode::ThreePoint;
    geometry::Circle circle;
    Point through = second;
    if (isThrough) {
        circle = geometry::findCircle(first, second, third);
    } else {
        circle.radius = getSetting<float>("radius");
        const double radius = circle.radius, half = first.distance(second) / 2;
        const double toCenter
            = std::sqrt(radius * radius - half * half); // no number when they are too far apart
        // From the chord to the side of the third point
        const auto beside = geometry::getOffsetLineByReferencePoint(first, second, circle.radius, third);
        const Point chord = geometry::midPoint(first, second);
        const Point side = geometry::midPoint(beside.start, beside.end) - chord;
        const auto away = [&](double distance) {
            return chord.moved(float(side.x * distance / radius), float(side.y * distance / radius));
        };
        // Measured from the middle of the chord toward the third point. With radius 5 and points 8
        // apart, toCenter is 3: clockwise the center lies at 3 and the arc passes through 8, the
        // long way round; counterclockwise they are at -3 and 2, the short way.
        const double center = mode == ArcMode::TwoPointClockwise ? toCenter : -toCenter;
        circle.center = away(center);
        through = away(center + radius);
    }
    // The range is tested in negated form so that a radius that is not a number is turned away
    // too.
    if (!circle.center.isValid() || !(circle.radius >= kLeastRadius && circle.radius <= kGreatestRadius))
        return {};
    const auto arc = std::make_shared<ArcElement>();
    arc->setStart(first);
    arc->setEnd(isThrough ? third : second);
    arc->finalizeInitialArcGeometry(circle.center, circle.radius, through);
    arc->edgeStyle = edgeStyleIdentifier();
    return arc->isValid() ? ElementList{arc} : ElementList();
}

QString DrawArcCommand::refusal(const DesignElementList &picks) const
{
    const DesignElementWrapper &last = picks.last();
    const auto isSame = [&](const DesignElementWrapper &pick) {
        return pick.point.closeTo(last.point, geometry::kDoublePointDistanceEqualityTolerance);
    };
    if (last.element && std::any_of(picks.begin(), picks.end() - 1, isSame))
        return "DrawArcCommand_Error";
    if (arcMode() != ArcMode::ThreePoint && !hasValidInputValue("radius"))
        return "Command_Error_InvalidRadius";
    // Applies from the second pick on, so the user hears of it before choosing a side.
    if (isTooFarApart(picks))
        return "DrawArcCommand_Error3";
    // make reads three picks, so completeness has to be tested first.
    return isComplete(picks) && make(picks).empty() ? "DrawArcCommand_Error2" : "";
}

bool DrawArcCommand::canShowVisualAids() const
{
    // A page point is asked for only at two picks, and updateVisualAidInfo reads both of them.
    return nextInput() == Input::PagePoint && hasValidInputValue("radius");
}

void DrawArcCommand::updateVisualAidInfo()
{
    markSides(std::make_shared<LineElement>(_selectedElements[0].point, _selectedElements[1].point));
}

void DrawArcCommand::onSettingSet(const QString &key)
{
    DrawCommand::onSettingSet(key);
    // Only a message: the picks are kept here, and another radius or mode may suit them again.
    if (_selectedElements.size() == 2 && isTooFarApart(_selectedElements))
        notifyInformation(textOf("DrawArcCommand_Error3"));
}

LogProperties DrawArcCommand::parameters() const
{
    Points points = selectionPointElementsList();
    if (arcMode() == ArcMode::ThreePoint || points.size() < 3)
        return buildParameterList("point", points);
    const LogProperties direction{{"directionPoint", points.back().toString()}};
    points.pop_back();
    return buildParameterList("point", points) + direction;
}

QString DrawArcCommand::quickActionDescription() const
{
    if (arcMode() == ArcMode::ThreePoint)
        return textOf("QuickActionDrawArc_3Point");
    const bool isClockwise = arcMode() == ArcMode::TwoPointClockwise;
    return textOf(isClockwise ? "QuickActionDrawArc_2PointCW" : "QuickActionDrawArc_2PointCCW")
        .arg(lengthText("radius"));
}

} // namespace vardel
