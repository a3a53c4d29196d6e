/*
 * Builds shapes from the elements of a page. It works on copies, leads them through the stages in
 * fixed order and gathers shapes, fixes and errors in one result. For ordinary builds failures
 * become errors in that result, while cancelling is thrown on to the caller. The build for
 * adornments shares the same stages but only logs a caught exception and returns what had been
 * gathered by then.
 */
#include "shapes/ShapeBuilder.h"

#include "core/Logger.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"
#include "shapes/ShapeBuild.h"

namespace vardel {

// Damaged files may hold what is no number.
static bool hasPlace(const Element &element)
{
    const Rect &box = element.boundingBox();
    const float sides[] = {box.left, box.right, box.top, box.bottom};
    // One bad edge is enough to refuse the element, and infinity counts as bad just like NaN.
    return std::all_of(std::begin(sides), std::end(sides), [](float side) { return std::isfinite(side); });
}

// Goes down into containers, so that each line within a cutout or seam also knows the identity it
// was drawn with.
static void rememberLines(const ElementList &copies)
{
    for (const ElementPtr &copy : copies) {
        copy->drawnAs = copy->uuid;
        if (const ElementList *children = copy->elements())
            rememberLines(*children);
    }
}

// Copies that carry the identities of the page's elements, also inside containers.
static ElementList cloneElements(const ElementList &page, QUuid drawing)
{
    ElementList copies;
    for (const ElementPtr &element : page) {
        if (element->isDeleted || !element->isValid())
            continue;
        const ElementPtr copy = element->clone();
        // Must come before rememberLines, which stores the identity the copy has at that moment.
        completeCopies({copy}, {element});
        rememberLines({copy});
        // Only the copy's list is thinned out; the page keeps its invalid children.
        if (ElementList *children = copy->elements())
            std::erase_if(*children, [](const ElementPtr &child) { return !child->isValid(); });
        copy->finalizeGeometry();
        if (hasPlace(*copy))
            copies.push_back(copy);
        else
            publishFix(
                {.title = "Remove invalid element",
                 .description = "invalid element: " + copy->toString(),
                 .reason = AutoFixReason::ElementIsInvalid,
                 .drawing = drawing,
                 .callingFunction = "CloneElementsFromJobDrawing"},
                {copy.get()});
    }
    return copies;
}

// Errors to display are written straight into the result, so they are kept even if a later stage
// throws.
static void build(
    const ElementList &page, const BuildOptions &options, const BuildContext &context, BuildResult &result)
{
    ShapeBuild build{options, context, cloneElements(page, context.drawing)};
    cleanUpElements(build);
    identifyAndCreateShapes(build);
    processShapes(build, result.errorsToDisplay);
    inflate(build);
    generateShapeElements(build, result);
}

BuildResult buildShapes(const ElementList &page, const BuildOptions &options, const BuildContext &context)
{
    BuildResult result;
    const auto fail
        = [&](const ShapeProblem &problem) { result.errors.push_back({problem, context.drawing}); };
    // Has to exist before the build starts, since cloning already publishes fixes.
    const FixListener listener([&](const Fix &fix) { result.fixes.push_back(fix); });
    try {
        build(page, options, context, result);
    } catch (const BuildCancelled &) {
        // Stands ahead of the general handler so that a cancelled build is not reported as an
        // internal error.
        throw;
    } catch (const ShapeBuilderException &error) {
        // The option silences the log only; the error reaches the result either way.
        if (options.shouldLogErrors)
            logDebug("Service.Layout.Shape", error.problem.detailedError);
        fail(error.problem);
    } catch (const std::exception &error) {
        logException("Service.Layout", {}, error);
        fail(
            {.error = "ShapeBuilder_InternalError_UnhandledException",
             .messageIsDismissable = false,
             .messageTimeout = 0});
    }
    return result;
}

static BuildContext contextOf(
    const DrawingEntity &drawing, const EdgeStyleSetEntity &styles, std::stop_token stop)
{
    return {styles, drawing.id, std::move(stop)};
}

BuildResult buildShapesFromDrawing(
    const DrawingEntity &drawing, const EdgeStyleSetEntity &styles, BuildOptions options,
    std::stop_token stop)
{
    // A page for reference gives an empty result and no error.
    if (drawing.isReferenceOnly)
        return {};
    // The drawing decides this, whatever the caller has set.
    options.isCNCSawPage = drawing.isCNCSawPage;
    BuildResult result = buildShapes(drawing.elements, options, contextOf(drawing, styles, std::move(stop)));
    // The build knows its drawing by id only, so the name is added afterwards.
    for (BuildError &error : result.errors)
        error.drawingName = drawing.displayName();
    return result;
}

BuildResult buildShapesForDrawingAdornments(
    const DrawingEntity &drawing, const EdgeStyleSetEntity &styles, bool removeElementsWithDefaultEdgeStyle,
    std::stop_token stop)
{
    BuildResult result;
    try {
        // No listener is set up here, so fixes published on the way are not collected in this
        // result.
        build(
            drawing.elements,
            {.ignoreErrors = true,
             .shouldLogErrors = false,
             .removeElementsWithDefaultEdgeStyle = removeElementsWithDefaultEdgeStyle,
             .keepFinishedOutlinesForBacksplash = true,
             .isCNCSawPage = drawing.isCNCSawPage},
            contextOf(drawing, styles, std::move(stop)), result);
    } catch (const std::exception &error) {
        logException("Service.Layout", {}, error);
    }
    return result;
}

} // namespace vardel
