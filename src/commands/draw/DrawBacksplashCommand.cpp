/*
 * Lays out a backsplash as four lines beside a base, which is either a whole edge found from one
 * tapped line or the way between two picked points. In edge mode onElementSelected gets the base
 * from wholeEdgeOf and the side from sideOf; in two-point mode two snap points give the base and a
 * page point the side. Both ways meet in build, which checks the lengths, turns away a piece that
 * is already there and stores _base and _side for executeCommand. Preview, repeat check and
 * execution all take their lines from pieceBeside, so they agree on the shape.
 */
#include "commands/draw/DrawBacksplashCommand.h"

#include "adornments/DrawnEdges.h"
#include "adornments/OutsideSide.h"
#include "commands/base/Tapers.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/edges/EdgeAdornments.h"
#include "model/elements/DropInElement.h"
#include "model/elements/SlabElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/DrawingContext.h"

namespace vardel {

using namespace geometry;
using Input = DesignCommandInputTypes;

static const auto kMode = QStringLiteral("backsplashMode");

std::span<const SettingRow> DrawBacksplashCommand::settingRows()
{
    static const QVariantList metric{1.f, 2.f, 3.f, 4.f, 5.f, 10.f, 20.f};
    static const SettingRow rows[]
        = {{"offset", slabLayout::kBacksplashDefaultHeightCm},
           {"height", 15.24f},
           {"backsplashMode", int(BacksplashMode::Edge)},
           {"offsetImperialFavorites", QVariantList{2.54f, 5.08f, 10.16f}},
           {"offsetMetricFavorites", metric},
           {"heightImperialFavorites", QVariantList{2.54f, 5.08f, 7.62f, 10.16f, 12.7f, 15.24f}},
           {"heightMetricFavorites", metric}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Choice, "backsplashMode", 2},
       {CommandInputRow::Length, "height"},
       {CommandInputRow::Length, "offset"}};

const CommandRow DrawBacksplashCommand::kRow = commandRow<DrawBacksplashCommand>(
    "DrawBacksplashCommand", CommandGroup::Draw, "backsplash", kInputs, "offset height backsplashMode");

bool DrawBacksplashCommand::isEdgeMode() const
{
    return getSetting<BacksplashMode>(kMode) == BacksplashMode::Edge;
}

// One of these characteristics is enough. In edge mode a tap on a line with none of them is
// refused.
bool DrawBacksplashCommand::mayCarrySplash(const Element &line) const
{
    for (const EdgeCharacteristic each : {kSplash, kUnfinished, kMitered, kReference})
        if (edgeStyleSet()->is(line.edgeStyle, each))
            return true;
    return false;
}

bool DrawBacksplashCommand::isStone(Point point) const
{
    const AdornmentsPtr &adornments = drawingContext()->adornments;
    return adornments && std::ranges::any_of(adornments->shapeAdornments, [&](const auto &shape) {
               return shape->polygon && hasEdges(shape->outline, *edgeStyleSet())
                   && shape->polygon->containsPoint(point);
           });
}

// A scribe line stands off the edge that the splash is made for, and leads back to it in tapers.
Segment DrawBacksplashCommand::wholeEdgeOf(const ElementPtr &line) const
{
    const auto edges = drawingContext()->edges;
    const LineEdgePtr edge = edges ? edges->findEdgeByLine(line) : nullptr;
    // Callers test the result with allValid, so an empty segment stands for a line that is on no
    // edge.
    if (!edge)
        return {};
    if (const auto original = edges->findOriginalEdgeFromScribeline(*edge))
        return {original->start, original->end};
    const LineEdge whole = edges->findExtendedEdges(edge, true, 10).edge;
    Segment base{whole.measurementStart, whole.measurementEnd};
    // Fixed before the loop, which moves base.a and base.b: both ends must be examined with the
    // same inward direction.
    const Point inside = insideOf(*line, base.a, base.b), inward = inside - midPoint(base.a, base.b);
    if (inside.isValid())
        for (Point *end : {&base.a, &base.b}) {
            const FoundElement side = drawingContext()->find(whole.findClosestElementTo(*end)->uuid);
            // Where the neighbouring side at this end is a taper, the end moves on to the far
            // point of that taper, so the base covers the tapers as well.
            if (const FoundElement taper
                = taperOf(side, *end, end->moved(inward.x, inward.y), *drawingContext());
                taper.element)
                *end = taper.element->findFarthestLineSegmentPoint(*end);
        }
    return base;
}

// On the edge itself a finger cannot choose: there the splash stands beside the stone, not on it, also at an
// old wall a little behind that. Else the tapped line tells, since the whole edge may lie beyond the tap.
Point DrawBacksplashCommand::sideOf(const Segment &base, const HitResult &hit, Point tapped) const
{
    const Element &line = *hit.element;
    const Point middle = midPoint(base.a, base.b),
                foot = getLinePointPerpendicularToPoint(line.start(), line.end(), tapped);
    if (hit.distance <= designer().fingerWidth()) {
        // Looks two inches to either side of the foot. Only stone on one side and none on the
        // other settles it; the result then lies equally far from the middle, away from the stone.
        for (const float away : {2 * kOneInch, -2 * kOneInch}) {
            const Point one = getPerpendicularOffsetPoint(line.start(), line.end(), away, foot);
            if (isStone(one) && !isStone(one.rotated(foot, kPi)))
                return middle - (one - foot);
        }
        // With stone on both sides or on neither, the inside of the edge decides, turned half
        // round the middle to get outside.
        if (const Point inside = insideOf(line, base.a, base.b); inside.isValid())
            return inside.rotated(middle, kPi);
    }
    // Carries the offset of the tap from its line over to the middle of the base: with the foot at
    // (5, 0), the tap at (5, 3) and the middle at (20, 0), the side is (20, 3).
    return middle - (foot - tapped);
}

ElementList DrawBacksplashCommand::pieceBeside(const Segment &base, Point side) const
{
    const float offset = getSetting<float>("offset"), height = getSetting<float>("height");
    // The offset is the gap to the base, and the height comes on top of it: with 5 and 10 the near
    // line runs 5 away and the far one 15.
    const auto [near1, near2] = findOutsideOfEdgeElementByLineAndReferencePoint(base.a, base.b, side, offset);
    if (!allValid(near1, near2) || !hasValidInputValue("offset") || !hasValidInputValue("height"))
        return {};
    const Point far1 = calculatePoint(base.a, near1, offset + height);
    const Point far2 = calculatePoint(base.b, near2, offset + height);
    ElementList piece;
    const Segment sides[] = {{far1, far2}, {far2, near2}, {near2, near1}, {near1, far1}};
    for (const auto &[from, to] : sides) {
        piece.push_back(std::make_shared<LineElement>(from, to));
        piece.back()->edgeStyle = edgeStyleSet()->getSplashStyle().styleId;
    }
    return piece;
}

void DrawBacksplashCommand::showPreview(const Segment &base, Point side)
{
    clearHighlightedElements();
    selectionHighlightedElements(pieceBeside(base, side));
}

// Centerlines and the rims of sinks are no edges. Walls and cabinets that were grouped are.
void DrawBacksplashCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    // Only edge mode drops them, so two-point mode can still snap to them. This has to happen
    // before the hits are moved on.
    if (isEdgeMode())
        std::erase_if(hits, [this](const HitResult &hit) {
            const auto *dropIn = as<DropInElement>(hit.container);
            return dropIn && dropIn->initialOriginSnapPoint.isValid()
                && edgeStyleSet()->is(hit.element->edgeStyle, kReference);
        });
    EdgeWorkCommand::onHitResult(request, std::move(hits));
}

void DrawBacksplashCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    const bool canCarry = mayCarrySplash(*hit.element);
    const Segment base = canCarry ? wholeEdgeOf(hit.element) : Segment();
    const bool isOnEdge = allValid(base.a, base.b);
    const Point side = isOnEdge ? sideOf(base, hit, request.pagePoint) : Point();
    if (!request.isMouseMove) {
        if (isOnEdge)
            build(base, side);
        else
            refuse("DrawBacksplashCommand_Error");
        return;
    }
    clearRolloverElements();
    showPreview(base, side);
    if (!isOnEdge)
        return;
    // Made just for the rollover, so that the whole edge is shown and not only the line under the
    // pointer. It is not added to the drawing.
    const auto edge = std::make_shared<LineElement>(base.a, base.b);
    edge->edgeStyle = hit.element->edgeStyle;
    selectionRollOverElement(edge, hit.pointType, request.pagePoint);
}

void DrawBacksplashCommand::onSnapPointSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove)
        selectionRollOverElement(hit.element, hit.pointType, hit.point);
    else if (!as<LineElement>(hit.element))
        refuse("DrawBacksplashCommand_Error3");
    else if (!_selectedElements.isEmpty() && _selectedElements.first().point.equals(hit.point))
        refuse("DrawBacksplashCommand_Error1");
    else
        selectionAddElementPoint(hit.element, hit.pointType, hit.point);
}

void DrawBacksplashCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    // pickedWay reads the first two picks, so nothing may happen before both are there.
    if (_selectedElements.size() == 2)
        request.isMouseMove ? showPreview(pickedWay(), point) : build(pickedWay(), point);
}

void DrawBacksplashCommand::build(const Segment &base, Point side)
{
    if (!requireLength("height", "Command_Error_InvalidHeight")
        || !requireLength("offset", "DrawBacksplashCommand_Error4"))
        return;
    // Compares the finished lines and not the picks, so it does not matter which mode led to them.
    if (isOnPage(pieceBeside(base, side))) {
        refuse("Command_Error_Repeated");
        return;
    }
    // Stored only after the checks above, because isReadyToExecute looks at nothing but these two.
    _base = base;
    _side = side;
    executeCommand(true);
}

void DrawBacksplashCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    for (const ElementPtr &line : pieceBeside(_base, _side))
        _changes.add(*drawing(), line);
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

void DrawBacksplashCommand::updateInputRequirementAndHint()
{
    static constexpr const char *kHints[]
        = {"DrawBacksplashCommand_Hint1", "DrawBacksplashCommand_Hint2", "DrawBacksplashCommand_Hint3"};
    // Capped at 2, the last index of kHints.
    const int picks = std::min(int(_selectedElements.size()), 2);
    _requiredCommandInput = isEdgeMode() ? Input::Element
        : picks < 2                      ? Input::SnapPointWithElementOverlay
                                         : Input::PagePoint;
    if (isEdgeMode())
        notifyHint(description(), 1);
    else
        notifyHint(textOf(kHints[picks]), picks + 1);
    designer().uxUpdate(UxDesignerUpdateType::Selection);
}

void DrawBacksplashCommand::updateVisualAidInfo()
{
    markSides(std::make_shared<LineElement>(pickedWay().a, pickedWay().b));
}

void DrawBacksplashCommand::onSettingSet(const QString &)
{
    // Whichever setting changed, the picks are dropped and the command asks again from the start.
    // The hint comes last because it goes by the number of picks.
    clearHighlightedElements();
    forgetPicks();
    updateInputRequirementAndHint();
}

LogProperties DrawBacksplashCommand::parameters() const
{
    // Edge mode makes no picks, so the base is logged instead.
    if (isEdgeMode())
        return {{"selectedEdge", _base.toString()}};
    return buildParameterList("element", _selectedElements);
}

QString DrawBacksplashCommand::quickActionDescription() const
{
    return textOf(isEdgeMode() ? "QuickActionBacksplash_Edge" : "QuickActionBacksplash_2Points")
        .arg(lengthText("height"), lengthText("offset"));
}

} // namespace vardel
