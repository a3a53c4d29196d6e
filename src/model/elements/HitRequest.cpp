/*
 * Sorts the inputs that a command asks for into snapping, selecting elements, or a mix of both, by
 * testing groups of flags. The four flags of the mixed group rule out a snap selection, so those
 * two answers never hold together.
 */
#include "model/elements/HitRequest.h"

#include <initializer_list>

namespace vardel {

namespace {

using Input = DesignCommandInputTypes;

bool hasAny(Input input, std::initializer_list<Input> flags)
{
    for (Input flag : flags)
        if (has(input, flag))
            return true;
    return false;
}

} // namespace

bool isSnapSelection(Input input)
{
    return has(input, Input::SnapPoint)
        && !hasAny(
               input,
               {Input::ElementOrSnapPointOnLastElement, Input::ElementOnPointWithoutIntersections,
                Input::SnapPointOnLastElement, Input::SnapPointWithElementOverlay});
}

bool isElementSelection(Input input)
{
    // Only three of the four mixed flags are excluded here; SnapPointWithElementOverlay does not
    // stop an element selection. SnapPoint together with Element passes both as snap and as
    // element selection.
    return hasAny(
               input,
               {Input::Element, Input::ElementOnShiftKey, Input::ChildElement, Input::ReferencePointElement,
                Input::MousePositionWithElementOverlay, Input::PagePointWithElementOverlay,
                Input::ElementOnShiftKeyOrMousePosition, Input::DesignTimeValueWithElementOverlay})
        && !hasAny(
               input,
               {Input::ElementOrElementPoint, Input::ElementOrSnapPointOnLastElement,
                Input::ElementOnPointWithoutIntersections, Input::SnapPointOnLastElement});
}

bool isSnapAndElementSelection(Input input)
{
    return hasAny(
        input,
        {Input::SnapPointWithElementOverlay, Input::ElementOrSnapPointOnLastElement,
         Input::ElementOnPointWithoutIntersections, Input::SnapPointOnLastElement});
}

} // namespace vardel
