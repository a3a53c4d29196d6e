/*
 * Turns the work shapes of a build into the slab shapes of its result. Each one is a deep copy
 * with its setup completed, is classed as backsplash or not, and may then lose finished parts.
 * Only when all shapes exist are the backsplashes compared with the countertops, to choose the
 * side at which their outlines begin.
 */
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "shapes/Backsplash.h"
#include "shapes/ShapeBuild.h"

namespace vardel {

static bool isDrillHole(const Element &element, const EdgeStyleSetEntity &styles)
{
    if (styles.is(element.edgeStyle, kDrillHole))
        return true;
    const ElementList *children = element.elements();
    // A group counts when all its children are drill holes, which also holds for a group without
    // children.
    return children && std::all_of(children->begin(), children->end(), [&](const ElementPtr &child) {
               return styles.is(child->edgeStyle, kDrillHole);
           });
}

static std::shared_ptr<SlabShapeElement> createShape(const WorkShape &work)
{
    auto shape = std::make_shared<SlabShapeElement>();
    shape->jobDrawingUuid = work.context.drawing;
    shape->finishedOutline = cloneTree(work.finishedOutline, true);
    shape->labels = cloneTree(work.nonOutlineElements, true);
    shape->finishedCutouts = cloneTree(work.finishedCutouts, true);
    shape->unfinishedOutline = cloneTree(work.unfinishedOutline, true);
    shape->unfinishedCutouts = cloneTree(work.unfinishedCutouts, true);
    shape->splitSeamedShapeUuid = work.splitSeamedShapeUuid;
    // Comes after the outlines and cutouts are filled in; generateShapeElements() reads the edges
    // right after this.
    shape->completeShapeSetup(work.context.styles);
    return shape;
}

// Papers show a backsplash as it stands on the countertop: its outline begins with the side there.
static void beginAtCountertop(
    SlabShapeElement &splash, const std::vector<std::shared_ptr<SlabShapeElement>> &shapes,
    const EdgeStyleSetEntity &styles)
{
    const auto away = [&shapes](const ShapeEdge &edge) {
        const Point middle = geometry::midPoint(edge.start(), edge.end());
        double nearest = std::numeric_limits<double>::max();
        for (const auto &shape : shapes)
            if (!shape->isBacksplashShape)
                nearest = std::min(
                    nearest, shape->unfinishedPolygon().findClosestPolygonEdgeAtPoint(middle).distance);
        return nearest;
    };
    // Takes a strip with at least four edges, where i and i + 2 are opposite sides. Lengths of 10,
    // 200, 10, 200 give i = 1, so the long sides 1 and 3 are compared and the one nearer to a
    // countertop wins.
    const std::vector<ShapeEdge> &edges = splash.unfinishedEdges();
    const std::size_t i = edges[0].length < edges[1].length ? 1 : 0;
    const double first = away(edges[i]), second = away(edges[i + 2]);
    // Without a countertop both distances keep the largest double. Sides equally far away leave
    // the outline as it is, too.
    if (first == second) // no countertop
        return;
    ElementList &outline = splash.unfinishedOutline;
    // The order round the outline is kept; only its beginning moves. The edge must hold the
    // outline's own element pointers, as find() compares those.
    std::ranges::rotate(
        outline, std::ranges::find(outline, edges[first < second ? i : i + 2].elements.front()));
    splash.completeShapeSetup(styles);
}

void generateShapeElements(const ShapeBuild &build, BuildResult &result)
{
    build.checkCancelToken();
    const EdgeStyleSetEntity &styles = build.context.styles;
    for (const WorkShapePtr &work : build.shapes) {
        // Skipped before either list grows, so that shapes and sources keep matching by index.
        if (work->unfinishedOutline.empty())
            continue;
        const auto shape = createShape(*work);
        // Judged before the finished outline is thinned out below, since the test reads it.
        shape->isBacksplashShape
            = isBacksplashShape(shape->finishedOutline, shape->unfinishedEdges(), styles);
        if (shape->isBacksplashShape || build.options.isTemplateLayout) {
            const auto isNoDrillHole
                = [&](const ElementPtr &element) { return !isDrillHole(*element, styles); };
            std::erase_if(shape->finishedCutouts, isNoDrillHole);
            if (!build.options.keepFinishedOutlinesForBacksplash)
                std::erase_if(shape->finishedOutline, isNoDrillHole);
        }
        result.shapes.push_back(shape);
        result.sources.push_back(work->elements);
    }
    // A second pass, because a backsplash may come before the countertop it stands on.
    for (const auto &shape : result.shapes)
        if (shape->isBacksplashShape)
            beginAtCountertop(*shape, result.shapes, styles);
}

} // namespace vardel
