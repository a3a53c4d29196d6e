/*
 * Takes a build through its last stages, from touching outlines to finished pieces with their
 * cutouts and seams. The stages share the one ShapeBuild and work on what those before them left
 * in it, so their order matters. Contiguous breaks do not stop the work; they are added to the
 * errors to display.
 */
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Gaps.h"
#include "shapes/ShapeBuild.h"

namespace vardel {

// Where only one of the counted elements ends.
static DisplayError identifyContiguousBreaks(const ShapeBuild &build)
{
    const auto isCounted = [&](const ElementPtr &element) {
        switch (build.options.contiguousBreaksToCheck) {
        case ContiguousBreakMode::DefaultOnly:
            return hasStyle(*element, kReference, build.context.styles);
        case ContiguousBreakMode::NonDefaultOnly:
            return hasNonDefaultEdge(*element, build.context.styles);
        case ContiguousBreakMode::AllElements:
            return true;
        }
        return false;
    };
    DisplayError breaks{DisplayError::ContiguousBreak, "One or more Contiguous Breaks found"};
    // A vertex with one counted element is a break even if others that are not counted end there
    // too; with two counted ones it is none.
    for (const auto &[vertex, elements] : build.vertexMap.entries())
        if (std::count_if(elements.begin(), elements.end(), isCounted) == 1) {
            breaks.points.push_back({vertex.x, vertex.y});
            breaks.elements.push_back(*std::find_if(elements.begin(), elements.end(), isCounted));
        }
    return breaks;
}

// An outline begins with the element that leaves its leftmost corner, of several the lowest, whatever was
// drawn first.
static void beginAtLeftmostCorner(ElementList &outline)
{
    size_t first = 0;
    Point corner;
    for (size_t i = 0; i < outline.size(); ++i) {
        // The first element is paired with the last, so its entry is the closing corner of the
        // outline.
        const Point entry = Joint(*outline[(i + outline.size() - 1) % outline.size()], *outline[i]).entry;
        const float left = entry.x - corner.x;
        // Corners within kMeets of each other count as equally far left, and then the smaller y
        // decides. The first round has no corner to compare with.
        if (i == 0 || left < -kMeets || (left <= kMeets && entry.y < corner.y)) {
            first = i;
            corner = entry;
        }
    }
    std::rotate(outline.begin(), outline.begin() + int(first), outline.end());
}

void processShapes(ShapeBuild &build, std::vector<DisplayError> &errorsToDisplay)
{
    build.checkCancelToken();
    if (DisplayError breaks = identifyContiguousBreaks(build); !breaks.points.empty())
        errorsToDisplay.push_back(std::move(breaks));
    separateTouchingOutlines(build);
    reorderVerticesClockwiseAndBuildPolygon(build);
    convertCounterTopCutOutsToDropIns(build);
    addTopLevelDropInsAndEllipsesToNonOutlineElements(build);
    convertIncompleteShapesToNonOutlineElements(build);
    addNonOutlineElementsToShapes(build);
    returnSeamsWithinPieces(build);
    splitShapesWithSeams(build);
    seamCommonSides(build);
    // Done last, when the stages above no longer change the outlines. Rotating keeps the order
    // round the piece.
    for (const WorkShapePtr &shape : build.shapes)
        beginAtLeftmostCorner(shape->finishedOutline);
}

} // namespace vardel
