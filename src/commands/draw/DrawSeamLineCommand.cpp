/*
 * Draws a seam in two picks: a snap point to start from, then, depending on the mode, a second
 * snap point or a side to end on. Pointer moves and clicks both start in look(), and their hits
 * pass through onHitResult() on the way to the selection handlers, which preview the seam on a
 * move and settle _seam on a click. Either way of ending leads to executeCommand(), which adds the
 * seam and then cuts the outline where its ends lie. A click on a side waits until the drawing is
 * adorned, so endOn() checks the picks afresh.
 */
#include "commands/draw/DrawSeamLineCommand.h"

#include "adornments/DrawnEdges.h"
#include "commands/base/Preview.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "session/settings/UserSettings.h"
#include "shapes/Gaps.h"

namespace vardel {

using Input = DesignCommandInputTypes;

std::span<const SettingRow> DrawSeamLineCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"length", 3.175f}, {"radius", 5.08f}, {"seamLineMode", int(SeamLineMode::StraightToEdge)}};
    return rows;
}

// One bit for each mode, at the position of its enum value: EuropeanRight is 3, as the assert in
// quickActionDescription() requires, and so adds 1 << 3 = 8.
static constexpr unsigned kEuropean
    = 1u << int(SeamLineMode::EuropeanLeft) | 1u << int(SeamLineMode::EuropeanRight);
static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Choice, "seamLineMode", 4},
       {CommandInputRow::Length, "length", 0, "", "seamLineMode", kEuropean},
       {CommandInputRow::Length, "radius", 0, "", "seamLineMode", kEuropean}};

const CommandRow DrawSeamLineCommand::kRow = commandRow<DrawSeamLineCommand>(
    "DrawSeamLineCommand", CommandGroup::Draw, "seam", kInputs, "seamLineMode length radius");

DrawSeamLineCommand::DrawSeamLineCommand(SessionContext &session, const CommandRow &row)
    : TemplatingCommand(session, row)
{
    _requiredCommandInput = Input::SnapPoint;
}

SeamStyle DrawSeamLineCommand::style() const
{
    return {
        getSetting<SeamLineMode>("seamLineMode"), getSetting<float>("length"), getSetting<float>("radius"),
        edgeStyleSet()->getSeamEdgeStyle().styleId};
}

// Lost picks go first, so that the hit is not weighed against a start that is gone.
void DrawSeamLineCommand::look(Point point, bool isMouseMove)
{
    dropLostPicks();
    requestHit(filter::kSnapPoints, point, isMouseMove);
}

void DrawSeamLineCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    if (!runsToPoint()) // measured points and ovals have no edge that the seam could leave
        std::erase_if(hits, [](const HitResult &hit) {
            const ElementType type = hit.element->type();
            return type == ElementType::CapturedPoint || type == ElementType::Ellipse;
        });
    // With nothing under the pointer no handler would replace the last preview, so it is cleared
    // here.
    if (hits.empty())
        clearHighlightedElements();
    TemplatingCommand::onHitResult(request, std::move(hits));
}

// Clearing comes first, so a null seam leaves no preview standing.
void DrawSeamLineCommand::showPreview(const std::shared_ptr<SeamLineElement> &seam)
{
    clearHighlightedElements();
    if (seam)
        selectionHighlightedElements({seam});
}

void DrawSeamLineCommand::preview(DisplayList &list) const
{
    addLengths(list, highlightedElements(), session().units());
}

// Takes the first point in every mode, and the second when the seam runs to a point. On the first
// pick there is no start yet, so seam stays null and the closing executeCommand() returns without
// drawing; on the second the seam is there and gets drawn at once.
void DrawSeamLineCommand::onSnapPointSelected(const HitResult &hit, const HitRequest &request)
{
    const std::shared_ptr<SeamLineElement> seam = _selectedElements.isEmpty()
        ? nullptr
        : makeStraightSeam(_selectedElements[0].point, hit.point, style().edgeStyle);
    if (request.isMouseMove) {
        selectionRollOverElement(hit.element, hit.pointType, hit.point);
        return showPreview(seam);
    }
    if (!hasUsableSizes())
        return;
    // A null seam is normal for the first pick; with a start already chosen it means that no seam
    // could be made between the two points.
    if (!_selectedElements.isEmpty() && !seam)
        return notifyInformation(textOf("DrawSeamLineCommand_SamePoint"));
    _seam = seam;
    selectionAddElementPoint(hit.element, hit.pointType, hit.point);
    executeCommand(true);
}

// A click is put off until the adornments are there, and the lambda keeps its own copy of the
// element for that time. A move does not wait: without adornments it simply shows no seam. It
// makes the same tests as endOn(), but without messages.
void DrawSeamLineCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    if (!request.isMouseMove)
        return whenAdorned([this, target = hit.element] { endOn(target); });
    selectionRollOverElement(hit.element, hit.pointType, hit.point);
    const auto *line = as<LineElement>(hit.element);
    const bool isPossible = line && drawingContext()->isAdorned()
        && line->uuid != _selectedElements[0].element->uuid && seamStart().canRunTo(*line);
    showPreview(isPossible ? findCourse(hit.element).seam : nullptr);
}

// Needs a first pick. While there are no adornments an empty list of edges takes their place; it
// is static, so it lives on after the return.
SeamStart DrawSeamLineCommand::seamStart() const
{
    static const LineEdges none;
    const auto &adornments = drawingContext()->adornments;
    const DesignElementWrapper &from = _selectedElements[0];
    return {from.element, from.point, adornments ? adornments->edges : none, style().edgeStyle};
}

// The edge of the target is looked up only when the context has edges; otherwise the search gets a
// null edge and has just the line to go by.
SeamCourse DrawSeamLineCommand::findCourse(const ElementPtr &target) const
{
    const auto &edges = drawingContext()->edges;
    return findSeamCourse(seamStart(), target, edges ? edges->findEdgeByLine(target) : nullptr, style());
}

// Runs after the wait for adornments, so it cannot rely on what held at the click. The tests go
// from the plainest to the costliest, each with its own message, and a refusal leaves the start
// picked, so that another side can be tried.
void DrawSeamLineCommand::endOn(const ElementPtr &target)
{
    if (_selectedElements.size() != 1 || !hasUsableSizes()) // a step was taken back meanwhile
        return;
    const auto *line = as<LineElement>(target);
    if (!line)
        return notifyInformation(textOf("DrawSeamLineCommand_Error"));
    if (line->uuid == _selectedElements[0].element->uuid)
        return notifyInformation(textOf("DrawSeamLineCommand_Error1"));
    if (!seamStart().canRunTo(*line))
        return notifyInformation(textOf("DrawSeamLineCommand_Error6"));
    const SeamCourse course = findCourse(target);
    if (!course.seam)
        return notifyInformation(textOf("DrawSeamLineCommand_Error2"));
    _seam = course.seam;
    // The end recorded is the one the course arrived at, not the place clicked, since splitAt()
    // later cuts at exactly this point.
    selectionAddElementPoint(course.target, ElementPointType::Intersection, course.end);
    executeCommand(true);
}

// Straight seams pass whatever the two sizes are. For the European ones the radius may be at most
// twice the length: with the defaults 2 * 3.175 = 6.35 covers 5.08, while a radius of 7 would be
// refused. Only the first fault is told.
bool DrawSeamLineCommand::hasUsableSizes() const
{
    const SeamStyle seam = style();
    if (!isEuropean(seam.mode))
        return true;
    const char *fault = !hasValidInputValue("length") ? "DrawSeamLineCommand_Error3"
        : !hasValidInputValue("radius")               ? "DrawSeamLineCommand_Error4"
        : 2 * seam.length < seam.radius               ? "DrawSeamLineCommand_Error5"
                                                      : nullptr;
    if (fault)
        notifyInformation(textOf(fault));
    return !fault;
}

void DrawSeamLineCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    // A seam that is already on the page is refused and its end dropped. The start stays, and with
    // one pick left isReadyToExecute() is false until a new end is chosen.
    if (isOnPage({_seam})) {
        selectedRemoveLastElement();
        return notifyInformation(textOf("Command_Error_Repeated"));
    }
    // The seam and the cuts at its two ends go into the same _changes, and the drawing is updated
    // once, after all of them.
    _changes.add(*drawing(), _seam);
    for (const DesignElementWrapper &end : _selectedElements)
        splitAt(end);
    drawingUpdate(DrawingChange::Geometry);
    TemplatingCommand::executeCommand(true);
}

// An outline has a corner where the seam meets it. Half a side of a sink stays with the sink.
void DrawSeamLineCommand::splitAt(const DesignElementWrapper &end)
{
    // The pick is looked up again by its id, to get the element as it is in the drawing now, with
    // its container. Nothing is cut if it is gone, is not linear, belongs to a container other
    // than a drop-in, or no longer holds the point. Within kWidestGap of an end there is a corner
    // already, and a cut would leave a sliver.
    const auto [element, container] = drawingContext()->find(end.element->uuid);
    if (!element || !element->isLinear() || (container && container->type() != ElementType::DropIn)
        || end.point.closeTo(element->start(), kWidestGap) || end.point.closeTo(element->end(), kWidestGap)
        || !element->containsPoint(end.point))
        return;
    // Noted while the element still has its full length, since splitByPoint() shortens it and
    // hands back the remainder.
    _changes.modify(element, container);
    const ElementPtr rest = element->splitByPoint(end.point, *edgeStyleSet());
    rest->finalizeGeometry();
    if (container)
        _changes.addBeside(*element, *container, rest);
    else
        _changes.add(*drawing(), rest);
}

void DrawSeamLineCommand::undoLastStep()
{
    selectedRemoveLastElement();
    TemplatingCommand::undoLastStep();
}

// The first step is the same in every mode; the mode decides only what the second asks for. With
// two picks nothing more is wanted, and the last requirement stands.
void DrawSeamLineCommand::updateInputRequirementAndHint()
{
    if (_selectedElements.isEmpty()) {
        _requiredCommandInput = Input::SnapPoint;
        notifyHint(description(), 1);
    } else if (_selectedElements.size() == 1) {
        _requiredCommandInput = runsToPoint() ? Input::SnapPoint : Input::Element;
        notifyHint(textOf(runsToPoint() ? "DrawSeamLineCommand_Hint2" : "DrawSeamLineCommand_Hint1"), 2);
    }
}

void DrawSeamLineCommand::onSettingSet(const QString &)
{
    clearHighlightedElements();
    updateInputRequirementAndHint(); // another mode may want another end
}

QuickAction DrawSeamLineCommand::createQuickAction() const
{
    QuickAction action = TemplatingCommand::createQuickAction();
    // Straight seams do not depend on these sizes, so their quick action does not carry them.
    if (!isEuropean(style().mode))
        for (const char *key : {"length", "radius"})
            action.values.remove(key);
    return action;
}

QString DrawSeamLineCommand::quickActionDescription() const
{
    // Indexed by the mode, so the order must follow SeamLineMode. The assert catches a changed
    // count, but not two texts that have traded places.
    static constexpr const char *kTexts[]
        = {"QuickActionDrawSeamLine_Straight", "QuickActionDrawSeamLine_Point",
           "QuickActionDrawSeamLine_EuroLeft", "QuickActionDrawSeamLine_EuroRight"};
    static_assert(std::size(kTexts) == int(SeamLineMode::EuropeanRight) + 1);
    const SeamStyle seam = style();
    const QString text = textOf(kTexts[int(seam.mode)]);
    const Units units = session().units();
    return isEuropean(seam.mode)
        ? text.arg(units.formatWithUnit(seam.length), units.formatWithUnit(seam.radius))
        : text;
}

} // namespace vardel
