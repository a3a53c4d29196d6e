/*
 * Places the angle between two lines in three steps: two taps pick the lines, the third picks the
 * side on which the angle is drawn. updateInputRequirementAndHint asks for elements until two are
 * picked, then for a page point. The preview and the final label both come from angleToward, the
 * one fed with the pointer and the other with the tapped side, so they follow the same rules.
 */
#include "commands/label/LabelAngleCommand.h"

#include "commands/base/Measured.h"
#include "commands/base/Preview.h"
#include "core/TextOf.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "session/SessionContext.h"
#include "session/TemplatingCommandHelpers.h"

namespace vardel {

using namespace geometry;
using Input = DesignCommandInputTypes;

std::span<const SettingRow> LabelAngleCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"offset", 5.08f},
           {"offsetImperialFavorites", QVariantList{1.27f, 2.54f, 3.81f, 5.08f}},
           {"offsetMetricFavorites", QVariantList{0.5f, 1.f, 2.f, 3.f}}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "offset"}};

const CommandRow LabelAngleCommand::kRow
    = commandRow<LabelAngleCommand>("LabelAngleCommand", CommandGroup::Label, "angle", kInputs);

LabelAngleCommand::LabelAngleCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
{
    _requiredCommandInput = Input::Element;
}

// The far end of the arm that a line makes at the corner. Where it runs on to both sides, the tap decides.
static Point armOf(const DesignElementWrapper &pick, Point corner)
{
    const Point start = pick.element->start(), end = pick.element->end();
    // With the corner on one end, the arm can only run to the other, wherever the tap was.
    if (start.closeTo(corner, kDoublePointDistanceEqualityTolerance))
        return end;
    if (end.closeTo(corner, kDoublePointDistanceEqualityTolerance))
        return start;
    // The sign of the dot product tells on which side of the corner the tap lies. With the corner
    // at (0, 0), start at (-4, 0) and end at (6, 0), a tap at (2, 0) gives 2 * -4 = -8, so the end
    // is answered. A tap right on the corner gives 0 and picks the start.
    const Point toTap = pick.point - corner, toStart = start - corner;
    return toTap.x * toStart.x + toTap.y * toStart.y >= 0 ? start : end;
}

// Its arms are in the order of the angle between them, whichever line was tapped first.
std::optional<LineAngle> LabelAngleCommand::cornerOf(
    const DesignElementWrapper &first, const DesignElementWrapper &second) const
{
    const Element &a = *first.element, &b = *second.element;
    const auto reaches = [](const Element &line, const Element &other) { // as measured ones do
        return std::min(
                   other.shortestDistanceToPoint(line.start()), other.shortestDistanceToPoint(line.end()))
            <= kDoublePointDistanceEqualityTolerance;
    };
    bool doCross = false;
    const Point corner = findLineIntersection(a.start(), a.end(), b.start(), b.end(), &doCross);
    // An intersection point alone is not enough: doCross must hold, or an end of one line must
    // touch the other within the tolerance.
    if (!corner.isValid() || !(doCross || reaches(a, b) || reaches(b, a)))
        return {};
    return findLineAngle(armOf(first, corner), corner, armOf(second, corner), corner);
}

void LabelAngleCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    const ElementPtr line = measuredLine(hit, request.pagePoint);
    if (!line)
        return;
    // Moved onto the line before it is stored, because armOf reads this point to choose between
    // the two arms.
    const Point onLine = as<LineElement>(line)->getClosestPoint(request.pagePoint, true);
    const DesignElementWrapper pick{.element = line, .point = onLine, .pointType = ElementPointType::Page};
    // The first line has no partner yet and is accepted as it is; the second must form a corner
    // with it.
    const bool isCorner = _selectedElements.isEmpty() || cornerOf(_selectedElements.first(), pick);
    if (request.isMouseMove)
        return isCorner ? selectionRollOverElement(line, ElementPointType::None, {})
                        : clearRolloverElements();
    if (!requireLength("offset", "LabelAngleCommand_Error"))
        return;
    if (!isCorner) {
        // The same hint that is shown after the first pick, which stays selected so that another
        // second line can be tapped.
        refuse("LabelAngleCommand_Hint1");
        return;
    }
    clearRolloverElements();
    selectionAddElementPoint(line, ElementPointType::Page, onLine);
}

void LabelAngleCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    if (request.isMouseMove) {
        // Kept apart from _side, since isReadyToExecute looks at _side: hovering feeds the preview
        // without making the command ready.
        _pointer = point;
        return selectionChanged(false);
    }
    if (!requireLength("offset", "LabelAngleCommand_Error"))
        return;
    _side = point;
    executeCommand(true);
}

ElementPtr LabelAngleCommand::angleToward(Point side) const
{
    if (_selectedElements.size() != 2 || !side.isValid())
        return {};
    const auto corner = cornerOf(_selectedElements[0], _selectedElements[1]);
    if (!corner)
        return {};
    const float radius = getSetting<float>("offset");
    const Point at = corner->intersection;
    Point start = calculatePoint(at, corner->end1, radius), end = calculatePoint(at, corner->end2, radius);
    // The middle between both ends, seen from the corner, shows where the inner angle opens. With
    // the corner at (0, 0), arms to the right and along y and a radius of 2, inward is (1, 1). A
    // side at (-3, 1) gives -3 + 1 = -2, so the ends are swapped.
    const Point inward = midPoint(start, end) - at, toSide = side - at;
    if (inward.x * toSide.x + inward.y * toSide.y <= 0)
        std::swap(start, end); // the outer angle
    const auto angle = std::make_shared<AnnotationAngleMeasurementElement>();
    angle->setRadius(radius);
    angle->setStart(start);
    angle->setEnd(end);
    angle->setOrigin(at);
    angle->finalizeGeometry();
    return angle;
}

void LabelAngleCommand::executeCommand(bool)
{
    if (isReadyToExecute() && drawing())
        addLabel(angleToward(_side));
}

void LabelAngleCommand::forgetPicks()
{
    // _side must go with the picks, or the command would still count as ready with no lines
    // selected.
    _pointer = _side = {};
    EdgeWorkCommand::forgetPicks();
}

void LabelAngleCommand::updateInputRequirementAndHint()
{
    const int picked = int(_selectedElements.size());
    _requiredCommandInput = picked < 2 ? Input::Element : Input::PagePoint;
    // The key is built from the count: two picks give LabelAngleCommand_Hint2 and step 3.
    notifyHint(
        picked == 0 ? description() : textOf(QString("LabelAngleCommand_Hint%1").arg(picked)), picked + 1);
}

// A short line across the corner, between the inner and the outer side
void LabelAngleCommand::updateVisualAidInfo()
{
    constexpr float kArm = 5;
    const auto corner = cornerOf(_selectedElements[0], _selectedElements[1]);
    if (!corner)
        return;
    const Point at = corner->intersection;
    const Point end1 = calculatePoint(at, corner->end1, kArm), end2 = calculatePoint(at, corner->end2, kArm);
    // The offset is the distance from the corner to the middle between the arm ends, with the
    // corner as reference. For arms of 5 at a right angle, that middle is at (2.5, 2.5) and the
    // offset about 3.54.
    const auto across
        = getOffsetLineByReferencePoint(end1, end2, float(distance(midPoint(end1, end2), at)), at);
    markSides(std::make_shared<LineElement>(across.start, across.end));
}

void LabelAngleCommand::onPointerCancel()
{
    EdgeWorkCommand::onPointerCancel();
    // Ends the preview, as angleToward answers null for an invalid side.
    _pointer = {};
}

void LabelAngleCommand::preview(DisplayList &list) const
{
    if (const ElementPtr angle = angleToward(_pointer); angle && angle->isValid())
        addPreview(list, {angle}, session().units());
}

LogProperties LabelAngleCommand::parameters() const
{
    return buildParameterList("element", _selectedElements) + LogProperties{{"point", _side.toString()}};
}

} // namespace vardel
