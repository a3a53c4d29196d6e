#include "adornments/AdornmentRun.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

void findIntersections(AdornmentRun &run)
{
    // Crossing tests reach a little beyond the ends, the farther the longer the element.
    std::vector<std::pair<ElementPtr, Rect>> elements;
    for (const ElementPtr &element : run.elements)
        if (element->isIntersectable() && isLive(*element)) {
            Rect reach = element->boundingBox();
            reach.inflate(2 * (kPointDistanceEqualityTolerance + 1e-4f * element->length()));
            elements.emplace_back(element, reach);
        }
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
