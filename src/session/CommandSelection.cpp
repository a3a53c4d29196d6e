/*
 * Keeps three lists, of what the user has chosen, what lies under the pointer and what is
 * emphasised, and lets the running command react when they change. A change normally ends in
 * selectionChanged, which rebuilds the visual aid, has the derived command renew its input
 * requirement if the choice itself has changed, and then redraws. Chosen entries are stamped with
 * the requirement in force when they are added, so they are appended before it is renewed.
 */
#include "session/CommandSelection.h"

#include "model/elements/Element.h"

namespace vardel {

bool DesignElementWrapper::isPoint() const
{
    // A reference point counts even when it was chosen as a whole element, without a point of its
    // own.
    return point.isValid() || (element && element->type() == ElementType::ReferencePoint);
}

QString DesignElementWrapper::toString() const
{
    QStringList parts;
    if (element)
        parts << element->toShortString();
    if (point.isValid())
        parts << point.toString() << QString::number(int(pointType));
    return parts.join(' ');
}

void CommandSelection::refreshVisualAid()
{
    // Reset first, so that no old marks stay when aids are not allowed or the command sets none.
    _visualAidInfo.reset();
    if (canShowVisualAids())
        updateVisualAidInfo();
}

void CommandSelection::markWays(
    DesignCommandVisualAidType type, const ElementPtr &element, Point at, ElementPointType pointType)
{
    // The whole record is replaced: a caller that needs selectedPoints or isBetweenAxes sets them
    // after this call.
    _visualAidInfo
        = {.type = type,
           .element = element,
           .point = at,
           .pointType = pointType,
           .selectedPoints = {},
           .isBetweenAxes = false};
}

void CommandSelection::markSides(const ElementPtr &line)
{
    markWays(DesignCommandVisualAidType::TopBottomQuadrants, line, line->mid(), ElementPointType::Mid);
}

// A command that is ready is about to execute: nothing is drawn in between.
void CommandSelection::selectionChanged(bool updateInput)
{
    // The aid is built before the requirement is renewed, so updateVisualAidInfo still sees the
    // requirement of the step just answered.
    refreshVisualAid();
    if (updateInput)
        updateInputRequirementAndHint();
    if (!isReadyToExecute())
        showSelection();
}

void CommandSelection::selectionAddElement(const ElementPtr &element)
{
    selectionAddElements({element});
}

void CommandSelection::selectionAddElements(const ElementList &elements)
{
    if (elements.empty())
        return;
    for (const ElementPtr &element : elements)
        _selectedElements.append({.element = element, .requiredInput = _requiredCommandInput});
    selectionChanged(true);
}

void CommandSelection::selectionAddElementPoint(const ElementPtr &element, ElementPointType type, Point point)
{
    _selectedElements.append(
        {.element = element, .point = point, .pointType = type, .requiredInput = _requiredCommandInput});
    selectionChanged(true);
}

void CommandSelection::selectionAddPoint(Point point, bool updateInput, ElementPointType type)
{
    _selectedElements.append({.point = point, .pointType = type, .requiredInput = _requiredCommandInput});
    selectionChanged(updateInput);
}

void CommandSelection::selectionClearAndAddElement(const ElementPtr &element)
{
    // Silent, since the add that follows gives the notice; otherwise the command would react to an
    // empty selection in between.
    selectionClear(false);
    selectionAddElement(element);
}

void CommandSelection::selectionClear(bool notify)
{
    if (_selectedElements.isEmpty())
        return;
    _selectedElements.clear();
    if (notify)
        selectionChanged(true);
    _rollOverElements.clear();
}

void CommandSelection::selectionRemoveElement(const ElementPtr &element)
{
    const auto entry
        = std::find_if(_selectedElements.begin(), _selectedElements.end(), [&](const auto &entry) {
              // Compared by uuid, so another copy of the element matches too. Only the first match
              // goes; bare points have no element and are passed over.
              return entry.element && element && entry.element->uuid == element->uuid;
          });
    if (entry == _selectedElements.end())
        return;
    _selectedElements.erase(entry);
    selectionChanged(true);
}

void CommandSelection::selectedRemoveLastElement()
{
    if (_selectedElements.isEmpty())
        return;
    _selectedElements.removeLast();
    clearHighlightedElements();
    selectionChanged(true);
}

void CommandSelection::selectedReplaceElementAt(int position, const DesignElementWrapper &entry)
{
    // The position must lie within the list, which does not grow here. The entry is stored as
    // given, with its own requiredInput.
    _selectedElements[position] = entry;
    selectionChanged(true);
}

void CommandSelection::selectionFromPreviousCommand(const DesignElementList &previous)
{
    _selectedElements += previous;
    if (!_selectedElements.isEmpty())
        selectionChanged(true);
}

// Compares addresses, unlike selectionRemoveElement: a copy with the same uuid is not found.
bool CommandSelection::isElementInList(const Element *element) const
{
    return std::any_of(_selectedElements.begin(), _selectedElements.end(), [&](const auto &entry) {
        return entry.element && entry.element.get() == element;
    });
}

int CommandSelection::selectionElementsWithPointSelectionCount() const
{
    return int(std::count_if(
        _selectedElements.begin(), _selectedElements.end(), std::mem_fn(&DesignElementWrapper::isPoint)));
}

// A bare point of type None, the default of selectionAddPoint, is left out here though isPoint
// counts it. With a whole reference point, a line's Mid point and such a bare point chosen, the
// count is 3 but this list holds 2: the reference point's origin and the Mid point.
Points CommandSelection::selectionPointElementsList() const
{
    Points points;
    for (const DesignElementWrapper &entry : _selectedElements) {
        if (entry.element && entry.element->type() == ElementType::ReferencePoint)
            points.push_back(entry.point.isValid() ? entry.point : entry.element->origin());
        else if (entry.point.isValid() && entry.pointType != ElementPointType::None)
            points.push_back(entry.point);
    }
    return points;
}

bool CommandSelection::selectionLastEntryWasJustAnElement() const
{
    return !_selectedElements.isEmpty() && !_selectedElements.last().point.isValid();
}

bool CommandSelection::selectionLastEntryWasPointSelection() const
{
    return !_selectedElements.isEmpty() && _selectedElements.last().point.isValid();
}

void CommandSelection::selectionRollOverElement(
    const ElementPtr &element, ElementPointType type, Point point, std::shared_ptr<const Polygon> polygon)
{
    _rollOverElements
        = {{.element = element, .point = point, .pointType = type, .polygon = std::move(polygon)}};
    selectionChanged(false);
}

void CommandSelection::selectionRollOverElements(
    const ElementList &elements, std::shared_ptr<const Polygon> polygon)
{
    // An empty list leaves the former rollover in place; clearRolloverElements removes it.
    if (elements.empty())
        return;
    _rollOverElements.clear();
    for (const ElementPtr &element : elements)
        _rollOverElements.append({.element = element, .polygon = polygon});
    selectionChanged(false);
}

void CommandSelection::clearRolloverElements()
{
    _rollOverElements.clear();
    selectionChanged(false);
}

void CommandSelection::selectionHighlightedElement(
    const ElementPtr &element, ElementPointType type, Point point)
{
    if (!element)
        return;
    // Highlights add up over calls, whereas a rollover replaces the one before.
    _highlightedElements.append({.element = element, .point = point, .pointType = type});
    selectionChanged(false);
}

void CommandSelection::selectionHighlightedElements(const ElementList &elements)
{
    for (const ElementPtr &element : elements)
        _highlightedElements.append({.element = element, .pointType = ElementPointType::Unknown});
    selectionChanged(false);
}

void CommandSelection::removeLastSelectionHighlightedElement()
{
    // Gives no notice, so the page shows the removal only at the next redraw.
    if (!_highlightedElements.isEmpty())
        _highlightedElements.removeLast();
}

void CommandSelection::clearHighlightedElements()
{
    _highlightedElements.clear();
    selectionChanged(false);
}

} // namespace vardel
