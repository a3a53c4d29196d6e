/*
 * Collects the points where a line or arc of the page ends without touching another one. The
 * elements are first joined into edges, so that of each edge just the first and last element are
 * tested. Arcs, and elements that no edge has taken up, follow one by one. What is found goes into
 * the result of the run, from which the ends of marks are removed last.
 */
#include "adornments/AdornmentRun.h"
#include "adornments/EdgeRuns.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

// Lines and arcs of the page, then those directly inside its containers.
static ElementList flattenForBreaks(const ElementList &page)
{
    ElementList list, inContainers;
    for (const ElementPtr &element : page) {
        // A container that is not live drops out together with its children.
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

// What a drop-in has for reference only, such as the arrow of a centre line, ends where it ends.
static QSet<QUuid> findMarks(const AdornmentContext &context)
{
    // A child whose style is unknown counts as a mark, too.
    QSet<QUuid> marks;
    for (const ElementPtr &element : context.drawing.elements)
        if (const ElementList *children = element->elements())
            for (const ElementPtr &child : *children)
                if (const EdgeStyle *style = context.styles.getEdgeStyle(child->edgeStyle);
                    !style || style->is(kReference))
                    marks.insert(child->uuid);
    return marks;
}

// An end is free when no other element has an endpoint there or passes within tolerance. A line
// that butts against the middle of another is therefore closed at that end. The index also holds
// the element itself, hence the comparison.
static void addFreeEnds(std::vector<ElementPoint> &breaks, const ElementPtr &element, const ElementIndex &all)
{
    for (Point end : {element->start(), element->end()}) {
        const ElementList others = all.near(reachOf(end));
        if (std::none_of(others.begin(), others.end(), [&](const ElementPtr &other) {
                return other != element
                    && (other->isCloseToEndpoint(end)
                        || other->shortestDistanceToPoint(end) <= geometry::kReasonableEqualityTolerance);
            }))
            breaks.push_back({element, end});
    }
}

void findContiguousBreaks(AdornmentRun &run)
{
    const ElementIndex elements(flattenForBreaks(run.context.drawing.elements));
    const QSet<QUuid> marks = findMarks(run.context);
    std::vector<ElementPoint> &breaks = run.result.contiguousBreaks;
    QSet<QUuid> onEdges;
    // Of the whole page at once, whatever it makes
    for (const LineEdgePtr &edge : EdgeRuns(elements, run.context.styles).edgesOf(elements.all())) {
        run.checkStop();
        addFreeEnds(breaks, edge->elements.front(), elements);
        // With one element, first and last are the same, and its free ends would be entered twice.
        if (edge->elements.size() > 1)
            addFreeEnds(breaks, edge->elements.back(), elements);
        for (const ElementPtr &part : edge->elements)
            onEdges.insert(part->uuid);
    }
    for (const ElementPtr &element : elements.all())
        if (element->type() == ElementType::Arc || !onEdges.contains(element->uuid)) {
            run.checkStop();
            addFreeEnds(breaks, element, elements);
        }
    // Marks are removed here and not before the search, because they still close the ends of lines
    // that they touch.
    std::erase_if(breaks, [&marks](const ElementPoint &open) { return marks.contains(open.element->uuid); });
}

} // namespace vardel
