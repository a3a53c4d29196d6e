#include "adornments/AdornmentRun.h"
#include "adornments/EdgeRuns.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

// Lines and arcs of the page, then those directly inside its containers.
static ElementList flattenForBreaks(const ElementList &page)
{
    ElementList list, inContainers;
    for (const ElementPtr &element : page) {
        if (!isLive(*element))
            continue;
        if (element->isLinear())
            list.push_back(element);
        if (const ElementList *children = element->elements())
            for (const ElementPtr &child : *children)
                if (child->isLinear() && isLive(*child))
                    inContainers.push_back(child);
    }
    list.insert(list.end(), inContainers.begin(), inContainers.end());
    return list;
}

static void addFreeEnds(std::vector<ElementPoint> &breaks, const ElementPtr &element, const ElementList &all)
{
    const Rect reach = reachOf(*element);
    for (Point end : {element->start(), element->end()})
        if (std::none_of(all.begin(), all.end(), [&](const ElementPtr &other) {
                return other != element && reach.intersectRect(other->boundingBox())
                    && (other->isCloseToEndpoint(end) || other->containsPoint(end));
            }))
            breaks.push_back({element, end});
}

void findContiguousBreaks(AdornmentRun &run)
{
    const ElementList elements = flattenForBreaks(run.context.drawing.elements);
    std::vector<ElementPoint> &breaks = run.result.contiguousBreaks;
    QSet<QUuid> processed, onEdges;
    LineEdges edges; // of the whole page at once, whatever it makes
    for (const ElementPtr &element : elements)
        addEdgeOf(element, processed, edges, elements, run.context.styles);
    for (const LineEdgePtr &edge : edges) {
        run.checkStop();
        addFreeEnds(breaks, edge->elements.front(), elements);
        if (edge->elements.size() > 1)
            addFreeEnds(breaks, edge->elements.back(), elements);
        for (const ElementPtr &element : edge->elements)
            onEdges.insert(element->uuid);
    }
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::Arc || !onEdges.contains(element->uuid)) {
            run.checkStop();
            addFreeEnds(breaks, element, elements);
        }
}

} // namespace vardel
