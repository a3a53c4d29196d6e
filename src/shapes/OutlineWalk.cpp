/*
 * Walks along an ordered outline from element to element and throws ShapeBuilderException at the
 * first one that does not go on, within kMeets, where the walk has arrived.
 */
#include "shapes/OutlineWalk.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"

namespace vardel {

void traverseGeometryOutlineCheckingForGaps(const ElementList &outline)
{
    if (outline.empty())
        return;
    const Element &first = *outline.front(), &second = *outline[1 % outline.size()];
    Point current = elementEndPoint(first);
    // The second element settles which end of the first leads on. From there the walk enters an
    // element at whichever end it meets and leaves by the other.
    if (!current.closeTo(second.start(), kMeets) && !current.closeTo(second.end(), kMeets))
        current = elementStartPoint(first); // an arc may run either way
    // The last round comes back to the first element and so tests the closing corner: of four
    // elements, i = 4 looks at element 0.
    for (size_t i = 1; i <= outline.size(); ++i) {
        const Element &next = *outline[i % outline.size()];
        if (current.closeTo(next.start(), kMeets))
            current = next.end();
        else if (current.closeTo(next.end(), kMeets))
            current = next.start();
        else {
            Points places{next.start(), next.end()};
            if (!allValid(places[0], places[1])) // a side that lies nowhere leaves the others to mark
                places = buildPointListForErrorMessages(outline);
            std::erase_if(places, [](Point place) { return !place.isValid(); });
            throw ShapeBuilderException(
                {.error = "ShapeBuilder_Inflation_GapInOutline",
                 .detailedError
                 = "TraverseGeometryOutlineCheckingForGaps: found a gap while traversing a completed "
                   "outline",
                 .status = ShapeBuildStatus::GapInCompletedOutline,
                 .badElements = outline,
                 .locations = places});
        }
    }
}

} // namespace vardel
