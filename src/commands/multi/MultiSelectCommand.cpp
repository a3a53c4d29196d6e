/*
 * Builds the selection by taps or by a rubber band. A tap asks for hits and toggles the element
 * found. A press stores the elements that can be chosen and the selection so far; each move then
 * rebuilds the selection from those inside the band, release keeps the result and cancel restores
 * the old one. A valid _from is the sign that a drag is on, for the hint and the preview too.
 */
#include "commands/multi/MultiSelectCommand.h"

#include "core/TextOf.h"
#include "model/entities/DrawingEntity.h"
#include "render/DisplayList.h"
#include "session/SessionContext.h"
#include "session/TemplatingCommandHelpers.h"
#include "session/settings/AppSettings.h"

namespace vardel {

using Input = DesignCommandInputTypes;

static const auto kOneByOne = QStringLiteral("singleSelectMode");

std::span<const SettingRow> MultiSelectCommand::settingRows()
{
    static const SettingRow rows[] = {{"singleSelectMode", false}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Toggle, "singleSelectMode"}};

const CommandRow MultiSelectCommand::kRow
    = commandRow<MultiSelectCommand>("MultiSelectCommand", CommandGroup::Multi, "highlight_alt", kInputs);

MultiSelectCommand::MultiSelectCommand(SessionContext &session, const CommandRow &row)
    : SetCommand(session, row)
{
    _requiredCommandInput = Input::ElementOnShiftKeyOrMousePosition;
    if (getSetting<bool>(kOneByOne))
        _hintText = textOf("MultiSelectCommand_Hint2");
}

bool MultiSelectCommand::isPointerInteractionEnabled() const
{
    // One-by-one mode leaves only taps; onPointerDown asks this as well, so no band can begin.
    return !getSetting<bool>(kOneByOne);
}

void MultiSelectCommand::onPagePointClicked(Point point)
{
    onHitRequest(
        {.pagePoint = point,
         .elementTypes = filter::kAny,
         .inputType = Input::ElementOnShiftKeyOrMousePosition,
         .operatesOn = DesignCommandOperatesOn::All});
}

// Reference notes cover what lies below them: those are chosen by a band.
void MultiSelectCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    std::erase_if(
        hits, [](const HitResult &hit) { return hit.element->type() == ElementType::ReferenceNote; });
    SetCommand::onHitResult(request, std::move(hits));
}

void MultiSelectCommand::onElementSelected(const HitResult &hit, const HitRequest &)
{
    if (isElementInList(hit.element.get()))
        selectionRemoveElement(hit.element);
    else
        selectionAddElement(hit.element);
}

void MultiSelectCommand::onPointerDown(Point point, const HitResult *)
{
    if (!isPointerInteractionEnabled() || !drawing() || !point.isValid())
        return;
    const auto isShowing = session().settings.designerTemplate.edgeStylesShowing();
    // Gathered once per drag, so that moves need not filter the whole page again: deleted, invalid
    // and hidden elements are out.
    _candidates.clear();
    for (const ElementPtr &element : drawing()->elements)
        if (!element->isDeleted && element->isValid() && isElementEnabledByEdgeStyle(*element, isShowing))
            _candidates.push_back(element);
    // Saved before the first move below clears the selection.
    _before = _selectedElements;
    _from = point;
    updateInputRequirementAndHint();
    // Starts with a band of no size, which replaces the old selection at once.
    onPointerMove(point, {});
}

Rect MultiSelectCommand::band() const
{
    // The order is top, left, bottom, right, and min and max allow a drag in any direction: from
    // (5, 1) to (2, 4) gives 1, 2, 4, 5.
    return Rect(
        std::min(_from.y, _to.y), std::min(_from.x, _to.x), std::max(_from.y, _to.y),
        std::max(_from.x, _to.x));
}

void MultiSelectCommand::onPointerMove(Point point, std::chrono::milliseconds)
{
    if (!_from.isValid() || !point.isValid())
        return;
    _to = point;
    // Rebuilt from nothing, so elements drop out again when the band shrinks. The whole bounding
    // box must lie inside; touching the band is not enough.
    _selectedElements.clear();
    for (const ElementPtr &element : _candidates)
        if (!element->isDeleted && element->boundingBox().containedBy(band()))
            _selectedElements.append({.element = element});
    selectionChanged(false);
}

void MultiSelectCommand::onPointerUp(Point point, std::chrono::milliseconds)
{
    // An invalid point is ignored there, and the last good band then stands.
    onPointerMove(point, {});
    endDrag();
}

void MultiSelectCommand::onPointerCancel()
{
    // Without a drag _before is empty, and copying it would wipe the selection.
    if (_from.isValid())
        _selectedElements = _before;
    endDrag();
}

void MultiSelectCommand::endDrag()
{
    // Making _from invalid is what ends the drag; later moves then return early.
    _from = _to = {};
    _candidates.clear();
    _before.clear();
    selectionChanged(true);
}

void MultiSelectCommand::preview(DisplayList &list) const
{
    if (!_from.isValid())
        return;
    const auto corners = band().points();
    list.fills.push_back({DisplayList::Fill::Marquee, {corners.begin(), corners.end()}});
}

void MultiSelectCommand::updateInputRequirementAndHint()
{
    const bool isDragging = _from.isValid();
    _requiredCommandInput
        = isDragging ? Input::MousePositionWithElementOverlay : Input::ElementOnShiftKeyOrMousePosition;
    // The one-by-one hint goes before the one for dragging.
    notifyHint(
        getSetting<bool>(kOneByOne) ? textOf("MultiSelectCommand_Hint2")
            : isDragging            ? textOf("MultiSelectCommand_Hint1")
                                    : description(),
        1);
}

void MultiSelectCommand::onSettingSet(const QString &key)
{
    if (key == kOneByOne)
        updateInputRequirementAndHint();
}

} // namespace vardel
