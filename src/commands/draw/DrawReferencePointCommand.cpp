/*
 * Places a reference point on the point that was hit, or at a set offset from it. Without a valid
 * offset the first pick is enough; with one, a second pick on the page shows the direction. That
 * direction is not used as tapped: make() passes it to wayToward(), which compares what wayAt()
 * finds for the sides near the anchor, and wayAt() snaps it to a side's own axes with the help of
 * skewOf().
 */
#include "commands/draw/DrawReferencePointCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/Preview.h"
#include "commands/base/SkewOfSides.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/ReferencePointElement.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "shapes/Tolerances.h"

namespace vardel {

std::span<const SettingRow> DrawReferencePointCommand::settingRows()
{
    // Static, because the returned span only points at the rows and has to outlive the call.
    static const SettingRow rows[]
        = {{"offset", 5.08f},
           {"offsetImperialFavorites", QVariantList{2.54f, 5.08f, 10.16f}},
           {"offsetMetricFavorites", QVariantList{1.f, 2.f, 3.f, 4.f, 5.f, 10.f, 20.f}}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "offset"}};

const CommandRow DrawReferencePointCommand::kRow = commandRow<DrawReferencePointCommand>(
    "DrawReferencePointCommand", CommandGroup::Draw, "refPoint", kInputs, "offset");

DrawReferencePointCommand::DrawReferencePointCommand(SessionContext &session, const CommandRow &row)
    : DrawCommand(session, row)
{
    begin();
}

void DrawReferencePointCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    preferMarks(hits, true);
    if (isOffset()) // else it would lie right on another one
        for (HitResult &hit : hits)
            if (hit.element->type() == ElementType::ReferencePoint)
                hit.distanceToElement = 0; // as for the middle of a line, on which fingers are, too
    DrawCommand::onHitResult(request, std::move(hits));
}

DesignCommandInputTypes DrawReferencePointCommand::nextInput() const
{
    return _selectedElements.isEmpty() ? Input::SnapPoint : Input::PagePoint;
}

QString DrawReferencePointCommand::nextHint() const
{
    return _selectedElements.isEmpty() ? description() : textOf("DrawAnchorCommand_Hint1");
}

// Has to agree with maxSteps(): with an offset, one pick still lacks the direction.
bool DrawReferencePointCommand::isComplete(const DesignElementList &picks) const
{
    return picks.size() == 2 || (picks.size() == 1 && !isOffset());
}

// For example, 45 degrees goes to 0 and 135 degrees to 180.
static double toNearestAxis(double radians) // halves go to the even axis
{
    return std::nearbyint(radians / geometry::kPiOver2) * geometry::kPiOver2;
}

// How far the element is turned from the nearest axis of the page.
double DrawReferencePointCommand::skewOf(const ElementPtr &element) const
{
    double angle = 0;
    const ElementPtr container = drawingContext()->find(element->uuid).container;
    // An element inside an ellipse takes the angle of that container. What is neither elliptic nor
    // linear counts as not turned. A line at 100 degrees gives 10.
    if (const auto *ellipse = as<EllipseElement>(as<EllipseElement>(element) ? element : container))
        angle = ellipse->angle();
    else if (element->isLinear())
        angle = element->start().radiansTo(element->end());
    return angle - toNearestAxis(angle);
}

// With a side skewed by 10 degrees and no further correction, a tap toward 50 gives 10 and one
// toward 60 gives 100. The sides are consulted again for the chosen way, since the first answer
// was for the skew alone.
double DrawReferencePointCommand::wayAt(const ElementPtr &side, Point place, double toward) const
{
    double skew = skewOf(side);
    skew += skewOfSides(*drawingContext(), place, skew);
    const double way = toNearestAxis(toward - skew) + skew;
    return way + skewOfSides(*drawingContext(), place, way);
}

double DrawReferencePointCommand::wayToward(Point point, const DesignElementWrapper &anchor) const
{
    const double toward = anchor.point.radiansTo(point);
    // The remainder takes the short way round, so 350 and 10 degrees are 20 apart, not 340.
    const auto missedBy
        = [toward](double way) { return std::abs(std::remainder(way - toward, geometry::kTwoPi)); };
    double best = wayAt(anchor.element, anchor.point, toward);
    for (const ElementPtr &side : flattenElements(drawingContext()->entity.elements)) {
        if (side->isDeleted || side->type() != ElementType::Line
            || side->shortestDistanceToPoint(anchor.point) > kWidestGap)
            continue;
        const double way = wayAt(side, anchor.point, toward);
        // Another side has to be better by more than 10 degrees. For a tap toward 40, a way of 15
        // replaces one of 0, as 25 + 10 is below 40, but a way of 5 does not.
        if (missedBy(way) + 10 * geometry::kToRadians < missedBy(best))
            best = way;
    }
    return best;
}

ElementList DrawReferencePointCommand::make(const DesignElementList &picks) const
{
    const DesignElementWrapper &anchor = picks.first();
    const auto point = std::make_shared<ReferencePointElement>(anchor.point);
    if (isOffset())
        point->extendFromOrigin(getSetting<float>("offset"), float(wayToward(picks.last().point, anchor)));
    point->finalizeGeometry();
    return {point};
}

void DrawReferencePointCommand::updateVisualAidInfo()
{
    const DesignElementWrapper &anchor = _selectedElements.first();
    const auto way = std::make_shared<LineElement>(anchor.point, anchor.point);
    // The line starts without length, so its direction comes from the angle alone: the way nearest
    // to 0.
    way->extendFromStart(geometry::kOneFoot, float(wayAt(anchor.element, anchor.point, 0)));
    markWays(DesignCommandVisualAidType::AllQuadrants, way, anchor.point, anchor.pointType);
}

void DrawReferencePointCommand::preview(DisplayList &list) const
{
    DrawCommand::preview(list);
    if (!_preview.empty() && !_selectedElements.isEmpty())
        addGuide(list, _selectedElements.first().point, _preview.front()->origin(), session().units());
}

QString DrawReferencePointCommand::quickActionDescription() const
{
    return textOf("QuickActionDrawReference").arg(lengthText("offset"));
}

} // namespace vardel
