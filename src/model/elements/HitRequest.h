/*
 * Describes a hit test: the request carries a page point, the kinds of input wanted and a
 * tolerance, and each result tells which element was hit and how far away it lies. The wanted
 * kinds are bits that can be combined, and the helpers test them through has. Elements answer the
 * request with results, and the list or container that asked may fill in the container afterwards.
 */
#pragma once

#include "core/Point.h"
#include "model/elements/ElementType.h"

#include <limits>
#include <memory>

namespace vardel {

class Element;

// What a command wants from the next tap or pointer move; flags and the combinations that commands use.
enum class DesignCommandInputTypes {
    None = 0,
    Element = 2,
    PagePoint = 4,
    SnapPoint = 8,
    SnapPointOnLastElement = 16,
    MousePosition = 32,
    DesignTimeValue = 64,
    ElementOnShiftKey = 128,
    ChildElement = 512,
    ElementPoint = 1024,
    ReferencePointElement = 2048,
    ElementOverlay = 8192,
    ShapePolygon = 16384,

    ElementOrPagePoint = 6,
    PagePointOrSnapPoint = 12,
    ElementOrSnapPointOnLastElement = 18,
    ElementOrMousePosition = 34,
    ElementOnShiftKeyOrMousePosition = 162,
    ElementOrChildElement = 514,
    ChildElementAndSnapPoint = 520,
    ElementOrElementPoint = 1026,
    ElementOnPointWithoutIntersections = 1032,
    ElementAndReferenceOnTop = 2050,
    PagePointWithElementOverlay = 8196,
    SnapPointWithElementOverlay = 8200,
    MousePositionWithElementOverlay = 8224,
    DesignTimeValueWithElementOverlay = 8256
};

// The order of the arguments matters: has(ElementOrPagePoint, Element) holds because 6 & 2 is 2,
// but has(Element, ElementOrPagePoint) fails because 2 & 6 is 2 and not 6. Passing None as the
// flag holds for every value.
constexpr bool has(DesignCommandInputTypes value, DesignCommandInputTypes flag) // every bit of it
{
    return (int(value) & int(flag)) == int(flag);
}

bool isSnapSelection(DesignCommandInputTypes input);
bool isElementSelection(DesignCommandInputTypes input);
bool isSnapAndElementSelection(DesignCommandInputTypes input);
// Needs both bits: 1026 passes, while Element (2) or ElementPoint (1024) alone does not.
constexpr bool isElementPointAndElementSelection(DesignCommandInputTypes input)
{
    return has(input, DesignCommandInputTypes::ElementOrElementPoint);
}
constexpr bool isPagePointSelection(DesignCommandInputTypes input)
{
    return has(input, DesignCommandInputTypes::PagePoint);
}
constexpr bool isShapePolygonSelection(DesignCommandInputTypes input)
{
    return has(input, DesignCommandInputTypes::ShapePolygon);
}

// All is 1 | 2, so both operatesOn tests in HitRequest hold for it.
enum class DesignCommandOperatesOn { Element = 1, Container = 2, All = 3 };

// Asks what lies at a page point.
struct HitRequest {
    static constexpr double kStandardTolerance = 50, kSmallTolerance = 15;

    Point pagePoint;
    ElementTypes elementTypes;
    DesignCommandInputTypes inputType = DesignCommandInputTypes::None;
    double hitTolerance = kStandardTolerance; // page centimetres
    DesignCommandOperatesOn operatesOn = DesignCommandOperatesOn::Element;
    bool includeCapturedPoints = false;
    bool isMouseMove = false;

    bool wants(DesignCommandInputTypes flag) const { return has(inputType, flag); }
    bool operatesOnElement() const { return int(operatesOn) & int(DesignCommandOperatesOn::Element); }
    bool operatesOnContainer() const { return int(operatesOn) & int(DesignCommandOperatesOn::Container); }
};

struct HitResult {
    std::shared_ptr<Element> element;
    double distance = 0; // to the point that was hit, or to the element
    ElementPointType pointType = ElementPointType::Unknown;
    Point point; // the snap point hit; missing for an element
    std::shared_ptr<Element> container; // whose member was hit
    // Left unset, it makes sumOfDistances enormous, so such a hit loses to any measured one when
    // the smallest sum is sought.
    double distanceToElement = std::numeric_limits<double>::max();

    double sumOfDistances() const { return distanceToElement + distance; }
};

} // namespace vardel
