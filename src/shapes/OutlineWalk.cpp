#include "shapes/OutlineWalk.h"

#include "model/outline/ShapeBuilderException.h"
#include "shapes/Gaps.h"

namespace vardel {

static bool touches(Point point, const Element &element)
{
    return point.closeTo(element.start(), kMeets) || point.closeTo(element.end(), kMeets);
}

std::optional<Point> otherEndOfElement(const Element &element, Point point, float tolerance)
{
    if (point.closeTo(element.start(), tolerance))
        return element.end();
    if (point.closeTo(element.end(), tolerance))
        return element.start();
    return {};
}

std::optional<Point> otherEndOfElementSpanningGaps(const Element &element, Point point)
{
    for (float tolerance = kMeets; tolerance > 0; tolerance = nextTolerance(tolerance))
        if (const auto end = otherEndOfElement(element, point, tolerance))
            return end;
    return {};
}

// Where the walk leaves the first element.
static Point firstExit(const ElementList &outline)
{
    const Element &first = *outline.front(), &next = *outline[1 % outline.size()];
    const Point exit = elementEndPoint(first);
    return touches(exit, next) ? exit : elementStartPoint(first); // an arc may run either way
}

ElementList traverseOutlineReturningElements(
    const ElementList &outline, Point start, Point end, const char *failure)
{
    if (start.closeTo(end, kMeets))
        return {};
    const size_t count = outline.size();
    if (count < 2)
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_InternalError_CannotTraverseOutline",
             .detailedError
             = QString("TraverseOutlineReturningElements: outlineCount = %1, cannot traverse outline")
                   .arg(count),
             .locations = {start, end}});
    ElementList passed;
    bool isUnderway = false;
    Point current = firstExit(outline);
    // Once round to find the start, and once more to come to the end.
    for (size_t i = 1; i <= 2 * count + 1; ++i) {
        if (!isUnderway && current.closeTo(start, kMeets))
            isUnderway = true;
        else if (isUnderway && current.closeTo(end, kMeets))
            return passed;
        const ElementPtr &element = outline[i % count];
        if (isUnderway)
            passed.push_back(element);
        current = otherEndOfElementSpanningGaps(*element, current).value_or(current);
    }
    if (!isUnderway)
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_FailedSplitCheckBothEnds",
             .detailedError = "FindIndexOfElementAfterPointInOutline: failed to find the pointToFind",
             .elements = outline,
             .locations = {start}});
    throw ShapeBuilderException(
        {.error = failure,
         .detailedError
         = QString("TraverseOutlineReturningElements: failed to traverse the outline between %1 "
                   "and %2")
               .arg(start.toString(), end.toString()),
         .elements = outline,
         .locations = {start, end}});
}

float traverseOutlineReturningDistance(const ElementList &outline, Point start, Point end)
{
    float total = 0;
    for (const ElementPtr &element : traverseOutlineReturningElements(outline, start, end))
        total += element->length();
    return total;
}

void traverseGeometryOutlineCheckingForGaps(const ElementList &outline)
{
    if (outline.empty())
        return;
    Point current = firstExit(outline);
    for (size_t i = 1; i <= outline.size(); ++i) {
        const Element &next = *outline[i % outline.size()];
        const auto end = otherEndOfElement(next, current);
        if (!end)
            throw ShapeBuilderException(
                {.error = "ShapeBuilder_Inflation_GapInOutline",
                 .detailedError = "TraverseGeometryOutlineCheckingForGaps: found a gap while traversing a "
                                  "completed outline",
                 .status = ShapeBuildStatus::GapInCompletedOutline,
                 .badElements = outline,
                 .locations = {next.start(), next.end()}});
        current = *end;
    }
}

} // namespace vardel
