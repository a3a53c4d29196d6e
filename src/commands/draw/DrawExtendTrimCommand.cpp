/*
 * Changes a picked line or arc so that it ends at a second picked element. bringToBoundary does
 * the work for both paths: make runs it on a clone, executeCommand on the element in the drawing.
 * refusal calls make as a trial, so a pair of picks is turned down before the drawing is touched.
 */
#include "commands/draw/DrawExtendTrimCommand.h"

#include "commands/base/Tapers.h"
#include "core/TextOf.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Fillet.h"
#include "model/elements/LineElement.h"
#include "model/elements/SeamLineElement.h"
#include "session/DrawingContext.h"
#include "session/TemplatingCommandHelpers.h"

namespace vardel {

const CommandRow DrawExtendTrimCommand::kRow
    = commandRow<DrawExtendTrimCommand>("DrawExtendTrimCommand", CommandGroup::Draw, "extend", {}, "");

DrawExtendTrimCommand::DrawExtendTrimCommand(SessionContext &session, const CommandRow &row)
    : DrawCommand(session, row)
{
    begin();
}

QString DrawExtendTrimCommand::nextHint() const
{
    return _selectedElements.isEmpty() ? description() : textOf("DrawExtendTrimCommand_Hint2");
}

// Of a seam its long line counts.
void DrawExtendTrimCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    // The hit is const, so a copy carries the swapped element; a seam without a long line goes on
    // as it is.
    HitResult chosen = hit;
    if (const auto *seam = as<SeamLineElement>(hit.element); seam && seam->longLine())
        chosen.element = seam->longLine();
    DrawCommand::onElementSelected(chosen, request);
}

bool DrawExtendTrimCommand::bringToBoundary(Element &target, const DesignElementList &picks) const
{
    const DesignElementWrapper &picked = picks.first(), &boundary = picks.last();
    // The target may be a clone that is not in the drawing, so the drawing's own element and its
    // container are looked up by uuid.
    followWall(
        target, drawingContext()->find(picked.element->uuid), *boundary.element, boundary.point,
        *drawingContext());
    return extendOrTrimToElement(target, picked.point, *boundary.element, boundary.point);
}

ElementList DrawExtendTrimCommand::make(const DesignElementList &picks) const
{
    const ElementPtr result = picks.first().element->clone();
    result->finalizeGeometry();
    if (!bringToBoundary(*result, picks))
        return {};
    return {result};
}

QString DrawExtendTrimCommand::refusal(const DesignElementList &picks) const
{
    // The last pick is the one being judged: with one pick the element to change, with two the
    // boundary.
    const ElementPtr &element = picks.last().element;
    const bool isLineOrArc = element->isLinear();
    if (picks.size() == 1)
        return isLineOrArc ? "" : "DrawExtendTrimCommand_Error";
    const auto *ellipse = as<EllipseElement>(element);
    // An ellipse serves as boundary when it is a circle: 25.4 by 25.4 passes, 25.4 by 12.7 does
    // not.
    if (!isLineOrArc && !(ellipse && ellipse->width() == ellipse->height()))
        return "DrawExtendTrimCommand_Error2";
    if (element == picks.first().element)
        return "DrawExtendTrimCommand_Error3";
    const ElementList result = make(picks);
    if (result.empty())
        return "DrawExtendTrimCommand_Error4";
    // A trial that leaves the element where it was is refused too, as the command would change
    // nothing.
    return areInOnePlace(*result.front(), *picks.first().element) ? "DrawExtendTrimCommand_Error5" : "";
}

void DrawExtendTrimCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    const auto [element, container] = drawingContext()->find(_selectedElements.first().element->uuid);
    if (!element)
        return;
    // Recorded before its geometry changes, so the change set meets the element in its old state.
    _changes.modify(element, container);
    bringToBoundary(*element, _selectedElements);
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

QString DrawExtendTrimCommand::quickActionDescription() const
{
    return textOf("QuickActionExtend");
}

} // namespace vardel
