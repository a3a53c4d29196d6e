#include "adornments/AdornmentRun.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

Rect reachOf(const Element &element, float distance)
{
    Rect reach = element.boundingBox();
    reach.inflate(2 * (distance + 1e-4f * element.length()));
    return reach;
}

void findIntersections(AdornmentRun &run)
{
    std::vector<std::pair<ElementPtr, Rect>> elements;
    for (const ElementPtr &element : run.elements)
        if (element->isIntersectable() && isLive(*element))
            elements.emplace_back(element, reachOf(*element));
    std::vector<ElementPoint> &found = run.result.intersections;
    for (const auto &[element, reach] : elements) {
        run.checkStop();
        const size_t first = found.size();
        for (const auto &[other, otherReach] : elements) {
            if (other == element || !reach.intersectRect(otherReach))
                continue;
            for (Point point : element->getIntersections(*other, true))
                if (std::none_of(found.begin() + first, found.end(), [point](const ElementPoint &known) {
                        return known.point.closeTo(point, kPointDistanceEqualityTolerance);
                    }))
                    found.push_back({element, point});
        }
    }
}

} // namespace vardel
