#pragma once

#include "core/Point.h"
#include "model/elements/HitRequest.h"

#include <QList>

#include <memory>
#include <optional>
#include <vector>

namespace vardel {

class Element;
class Polygon;
using ElementPtr = std::shared_ptr<Element>;
using ElementList = std::vector<ElementPtr>;

enum class DesignCommandVisualAidType {
    None,
    AllQuadrants,
    TopBottomQuadrants,
    LeftRightQuadrants,
    ListOfPoints,
    HoveredSlabs,
    ListOfCapturePoints
};

// What the page draws to help with the next step.
struct DesignCommandVisualAidInfo {
    DesignCommandVisualAidType type = DesignCommandVisualAidType::None;
    ElementPtr element;
    Point point;
    ElementPointType pointType = ElementPointType::Unknown;
    Points selectedPoints;
    bool isBetweenAxes = false; // the user chooses a quadrant, not a way along or across
};

// One thing that the user points at: an element, a point of an element, or a bare page point.
struct DesignElementWrapper {
    ElementPtr element = {};
    Point point = {}; // missing when the whole element is meant
    ElementPointType pointType = ElementPointType::None;
    std::shared_ptr<const Polygon> polygon = {}; // the closed shape under the pointer
    DesignCommandInputTypes requiredInput = DesignCommandInputTypes::None; // when it was chosen

    bool isPoint() const; // a chosen point, or an element that is one
    QString toString() const;
};
using DesignElementList = QList<DesignElementWrapper>;

// What the user points at while a command runs: what was chosen, what lies under the pointer, what is
// emphasised, and the marks that help with the next tap.
class CommandSelection
{
public:
    virtual ~CommandSelection() = default;

    DesignCommandInputTypes requiredCommandInput() const { return _requiredCommandInput; }
    virtual bool isReadyToExecute() const = 0; // nothing is missing for the work

    // What the user has chosen as input, in this order
    const DesignElementList &selectedElements() const { return _selectedElements; }
    ElementPtr lastSelected;
    void selectionAddElement(const ElementPtr &element);
    void selectionAddElements(const ElementList &elements);
    void selectionAddElementPoint(const ElementPtr &element, ElementPointType type, Point point);
    void selectionAddPoint(Point point, bool updateInput, ElementPointType type = ElementPointType::None);
    void selectionClearAndAddElement(const ElementPtr &element);
    void selectionClear(bool notify);
    void selectionRemoveElement(const ElementPtr &element);
    void selectedRemoveLastElement();
    void selectedReplaceElementAt(int position, const DesignElementWrapper &entry);
    void selectionChanged(bool updateInput);
    void selectionFromPreviousCommand(const DesignElementList &previous);
    virtual bool isElementInList(const Element *element) const;
    int selectionElementsWithPointSelectionCount() const;
    Points selectionPointElementsList() const;
    bool selectionLastEntryWasJustAnElement() const;
    bool selectionLastEntryWasPointSelection() const;
    virtual bool canRender() const { return !_selectedElements.isEmpty(); }

    // What lies under the pointer, and what the command wants emphasised
    const DesignElementList &rollOverElements() const { return _rollOverElements; }
    void selectionRollOverElement(
        const ElementPtr &element, ElementPointType type, Point point,
        std::shared_ptr<const Polygon> polygon = {});
    void selectionRollOverElements(const ElementList &elements, std::shared_ptr<const Polygon> polygon = {});
    void clearRolloverElements();
    const DesignElementList &highlightedElements() const { return _highlightedElements; }
    void selectionHighlightedElement(const ElementPtr &element, ElementPointType type, Point point);
    void selectionHighlightedElements(const ElementList &elements);
    void removeLastSelectionHighlightedElement();
    void clearHighlightedElements();

    const std::optional<DesignCommandVisualAidInfo> &visualAidInfo() const { return _visualAidInfo; }

protected:
    // What the current step wants: sets the required input and the hint.
    virtual void updateInputRequirementAndHint() { }
    virtual bool canShowVisualAids() const { return false; }
    virtual void updateVisualAidInfo() { }
    void refreshVisualAid();
    // Marks the ways that the next tap chooses from, around a place on an element.
    void markWays(
        DesignCommandVisualAidType type, const ElementPtr &element, Point at, ElementPointType pointType);
    void markSides(const ElementPtr &line); // on either side of its middle

    DesignCommandInputTypes _requiredCommandInput = DesignCommandInputTypes::None;
    DesignElementList _selectedElements, _rollOverElements, _highlightedElements;
    std::optional<DesignCommandVisualAidInfo> _visualAidInfo;

private:
    virtual void showSelection() = 0; // on the page
};

} // namespace vardel
