/*
 * Computes the adornments of a page and answers questions about them. calculateAdornments()
 * flattens the page into an AdornmentRun and sends that through the steps, which all add to the
 * one result. The caller gets the result as a shared constant object, or null after a stop or an
 * error. The lookups go through finished lists, and withoutShapesOf() makes a reduced copy instead
 * of changing what others may hold.
 */
#include "adornments/AdornmentRun.h"
#include "core/Logger.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/elements/Lists.h"
#include "model/elements/SeamLineElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/EdgeStyleQueries.h"

#include <QElapsedTimer>

namespace vardel {

static void addChildren(ElementList &list, const ElementList &children)
{
    // Goes down to any depth and adds only elements that hold no others.
    for (const ElementPtr &child : children)
        if (const ElementList *inner = child->elements())
            addChildren(list, *inner);
        else
            list.push_back(child);
}

static ElementPtr longestLineOf(const ElementList &children)
{
    // Stays null if there is no line longer than 0. Of equally long ones the first is kept.
    ElementPtr longest;
    for (const ElementPtr &child : children)
        if (child->type() == ElementType::Line
            && child->linearLength() > (longest ? longest->linearLength() : 0))
            longest = child;
    return longest;
}

ElementList flattenElements(const ElementList &page)
{
    // Elements from containers come after the loose ones, whatever their place on the page: A, a
    // group of B and C, then D give A, D, B, C. A seam line is represented by its longest line
    // alone.
    ElementList list, inContainers;
    for (const ElementPtr &element : page) {
        if (!isLive(*element))
            continue;
        const ElementList *children = element->elements();
        if (!children)
            list.push_back(element);
        else if (element->type() != ElementType::SeamLine)
            addChildren(inContainers, *children);
        else if (const ElementPtr line = longestLineOf(*children))
            inContainers.push_back(line);
    }
    list.insert(list.end(), inContainers.begin(), inContainers.end());
    return list;
}

ElementList findAllTextElements(const ElementList &page)
{
    // Looks only one level into containers, unlike flattenElements(), but skips children that are
    // not live as well.
    ElementList texts, inContainers;
    for (const ElementPtr &element : page) {
        if (!isLive(*element))
            continue;
        if (element->type() == ElementType::Text)
            texts.push_back(element);
        if (const ElementList *children = element->elements())
            for (const ElementPtr &child : *children)
                if (child->type() == ElementType::Text && isLive(*child))
                    inContainers.push_back(child);
    }
    texts.insert(texts.end(), inContainers.begin(), inContainers.end());
    return texts;
}

std::vector<LineAngle> Adornments::allLineAngles() const
{
    std::vector<LineAngle> angles;
    for (const auto &shape : shapeAdornments)
        angles.insert(angles.end(), shape->lineAngles.begin(), shape->lineAngles.end());
    return angles;
}

std::vector<std::shared_ptr<const EdgeStyleLabel>> Adornments::allEdgeStyleLabels() const
{
    std::vector<std::shared_ptr<const EdgeStyleLabel>> labels;
    for (const auto &shape : shapeAdornments)
        labels.insert(labels.end(), shape->edgeStyleLabels.begin(), shape->edgeStyleLabels.end());
    return labels;
}

static LineEdgePtr findEdge(const LineEdges &edges, const Element &element)
{
    for (const LineEdgePtr &edge : edges)
        if (edge->containsElement(element))
            return edge;
    return {};
}

PolygonPtr Adornments::findPolygonContaining(const Element &element) const
{
    // A side that a seam cuts is one edge, which belongs to one of the pieces alone.
    for (const auto &shape : shapeAdornments)
        if (std::ranges::find(shape->outline, element.uuid, &Element::drawnAs) != shape->outline.end())
            return shape->polygon;
    // Reached only if no outline has a side drawn as this element; then the edges noted for each
    // polygon decide.
    for (const auto &[polygon, edges] : polygons)
        if (findEdge(edges, element))
            return polygon;
    return {};
}

LineEdgePtr Adornments::findEdgeContaining(const Element &element) const
{
    return findEdge(edges, element);
}

// The run keeps a reference to the context, which must outlive it, but its own flattened list of
// elements.
AdornmentRun::AdornmentRun(const AdornmentContext &context)
    : context(context)
    , elements(flattenElements(context.drawing.elements))
{
}

void AdornmentRun::checkStop() const
{
    if (context.stop.stop_requested())
        throw AdornmentsStopped();
}

AdornmentsPtr calculateAdornments(const AdornmentContext &context)
{
    // The order matters, as a step reads what earlier ones have added. The names appear in the log
    // with the times.
    static constexpr std::pair<const char *, void (*)(AdornmentRun &)> kSteps[]
        = {{"Shapes", &findShapes},
           {"Edge lines", &findEdgeLines},
           {"Breaks", &findContiguousBreaks},
           {"Line angles", &findLineAngles},
           {"Intersections", &findIntersections},
           {"Labels", &findEdgeStyleLabels},
           {"Dimensions", &findDimensions}};
    QElapsedTimer timer;
    timer.start();
    try {
        AdornmentRun run(context);
        QString times;
        for (const auto &[name, step] : kSteps) {
            // With onlyEdges just the first two steps run, and the labels too if text is to be
            // measured.
            if (context.onlyEdges && step != &findShapes && step != &findEdgeLines
                && !(context.measureText && step == &findEdgeStyleLabels))
                continue;
            const qint64 started = timer.elapsed();
            step(run);
            // Also asked after the last step, so that a stop noticed by then gives no result even
            // if the step itself did not look for one.
            run.checkStop();
            times += QString("%1: %2ms, ").arg(name).arg(timer.elapsed() - started);
        }
        logDebug("Template.Adornments", times + QString("Total: %1ms").arg(timer.elapsed()));
        return std::make_shared<const Adornments>(std::move(run.result));
    } catch (const AdornmentsStopped &) {
        // This handler must come before the next, which would also catch AdornmentsStopped and log
        // it as an error.
        logDebug("Template.Adornments", QString("Stopped after %1ms").arg(timer.elapsed()));
    } catch (const std::exception &error) {
        logException("Template.Drawing", "The adornments could not be computed", error);
    }
    return {};
}

AdornmentsPtr withoutShapesOf(const AdornmentsPtr &adornments, const ElementList &modified)
{
    QSet<QUuid> ids;
    for (const ElementPtr &element : modified)
        ids << element->uuid;
    const auto isModified = [&ids](const ElementPtr &element) { return ids.contains(element->uuid); };
    // A shape is touched if a modified element is among its own elements or in one of its edges.
    const auto isTouched = [&](const std::shared_ptr<ShapeAdornments> &shape) {
        return shape->elements.intersects(ids)
            || std::ranges::any_of(shape->lineEdges, [&](const LineEdgePtr &edge) {
                   return std::ranges::any_of(edge->elements, isModified);
               });
    };
    // With nothing to take away the same object goes back, without a copy; null stays null.
    if (!adornments
        || std::none_of(adornments->shapeAdornments.begin(), adornments->shapeAdornments.end(), isTouched))
        return adornments;
    // The copy shares its remaining shapes with the original. Only shapeAdornments shrinks: the
    // lists of edges and polygons stay whole, so findEdgeContaining() still finds edges of the
    // shapes taken out.
    auto left = std::make_shared<Adornments>(*adornments);
    std::erase_if(left->shapeAdornments, isTouched);
    return left;
}

} // namespace vardel
