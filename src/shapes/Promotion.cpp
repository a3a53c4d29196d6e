/*
 * Brings what is nested in cutouts and ellipses up to the top level of a page and turns cutouts
 * that are really small round holes into ellipses. Small cutouts are dissolved into their parts,
 * while large ones are rebuilt from the closed outlines found among their lines and arcs. Replaced
 * containers are first marked as deleted, so that the loops pass over them, and swept from the
 * list at the end of each function.
 */
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Circles.h"
#include "shapes/CleanUp.h"
#include "shapes/Grouping.h"
#include "shapes/OutlineOrder.h"
#include "shapes/ShapeBuilder.h"
#include "shapes/Tolerances.h"

namespace vardel {

using namespace geometry;

static constexpr size_t kLargeDropIn = 100; // lines and arcs

template <class Kind> static std::vector<std::shared_ptr<Kind>> liveOnes(const ElementList &elements)
{
    // The answer is a list of its own that shares ownership, so callers can add to the elements or
    // mark some as deleted while they go through it.
    std::vector<std::shared_ptr<Kind>> found;
    for (const ElementPtr &element : elements)
        if (Kind::isKind(element->type()) && !element->isDeleted)
            found.push_back(std::static_pointer_cast<Kind>(element));
    return found;
}

static ElementList takeTapHoles(ElementList &parts, const EdgeStyleSetEntity &styles)
{
    ElementList tapHoles;
    for (const auto &ellipse : liveOnes<EllipseElement>(parts))
        if (ellipse->isATapHole(styles))
            tapHoles.push_back(ellipse);
    removeAll(parts, tapHoles);
    return tapHoles;
}

static ElementList sinkClipArcs(const ElementList &parts, const EdgeStyleSetEntity &styles)
{
    ElementList arcs;
    // Both must hold: a radius below a quarter inch and the style of a drill hole or a seam. Other
    // small arcs remain ordinary parts of the outline.
    for (const auto &arc : liveOnes<ArcElement>(parts))
        if (arc->radius() < kOneQuarterInch
            && (hasStyle(*arc, kDrillHole, styles) || hasStyle(*arc, kSeam, styles)))
            arcs.push_back(arc);
    return arcs;
}

// A side that is missing from a cutout may stand beside it on the page.
static bool addElementsToIncompleteDropIn(ElementList &parts, ElementList &page, const ShapeProblem &problem)
{
    // With several open places, or a problem of another kind, one more side is not tried.
    if (problem.status != ShapeBuildStatus::GapInOutline || problem.locations.size() != 1)
        return false;
    const Point gap = problem.locations.front();
    const auto side = std::find_if(page.begin(), page.end(), [gap](const ElementPtr &element) {
        return element->isLinear() && isLive(*element)
            && (element->start().closeTo(gap, kMeets) || element->end().closeTo(gap, kMeets));
    });
    if (side == page.end())
        return false;
    // The side changes lists, so it cannot be found a second time. As the page has one element
    // fewer after each success, the repeated attempts come to an end.
    parts.push_back(*side);
    page.erase(side);
    return true;
}

// Each closed outline among the parts as one cutout. Stray lines between them fall out with the stone.
static std::vector<std::shared_ptr<DropInElement>> rebuildDropIn(
    ElementList parts, ElementList &page, const BuildContext &context)
{
    std::vector<std::shared_ptr<DropInElement>> cutouts;
    const auto add = [&](const ElementList &loop) {
        const OutlineAndPolygon ordered
            = buildOrderedOutlineAndBoundingPolygonFromElements(loop, context.drawing);
        const auto cutout = createDropInFromElementList(ordered.outline);
        if (!cutout)
            return;
        cutout->boundingPolygon = ordered.polygon;
        cutout->tolerance = ordered.pointSize;
        cutouts.push_back(cutout);
    };
    while (!parts.empty()) {
        try {
            add(parts);
            break;
        } catch (const ShapeBuilderException &exception) {
            const ShapeProblem &problem = exception.problem;
            // The problem names the elements outside the outline that was found. Without them the
            // parts form that one outline, which is added at once; the next round then works on
            // the named ones alone.
            if (problem.status == ShapeBuildStatus::MultipleGeometries) {
                removeAll(parts, problem.elements);
                add(parts);
                parts = problem.elements;
            } else if (!addElementsToIncompleteDropIn(parts, page, problem)) {
                // One or two leftover parts are dropped if a cutout has already been found.
                // Otherwise the exception goes on to the caller.
                if (cutouts.empty() || parts.size() > 2)
                    throw;
                break;
            }
        }
    }
    std::erase_if(cutouts, [&](const auto &inner) { // falls out with the one around it
        return std::any_of(cutouts.begin(), cutouts.end(), [&](const auto &outer) {
            return outer != inner && outer->boundingPolygon->containsNestedPolygon(*inner->boundingPolygon);
        });
    });
    return cutouts;
}

void promoteDropInToATopLevelElement(ElementList &elements, const BuildContext &context)
{
    // The flag is cleared on entering a round, and a further round follows only if a small cutout
    // has come to light in this one.
    for (bool isAgain = true; std::exchange(isAgain, false);) {
        for (const auto &dropIn : liveOnes<DropInElement>(elements)) {
            ElementList &parts = *dropIn->elements();
            // Tap holes leave first and the sink clips are made next, since both steps work on the
            // parts from which the outline is then picked.
            append(elements, takeTapHoles(parts, context.styles));
            if (const ElementList arcs = sinkClipArcs(parts, context.styles); !arcs.empty())
                convertArcsIntoSinkClips(parts, arcs, context);
            ElementList outlineParts;
            for (const ElementPtr &part : parts)
                if (part->type() == ElementType::Line || part->type() == ElementType::Arc)
                    outlineParts.push_back(part);
            // Only lines and arcs count here, but all remaining parts are released, nested cutouts
            // included. With 99 lines and arcs a cutout is dissolved; with 100 it is rebuilt, and
            // it stays as it is if no cutout comes of that.
            if (outlineParts.size() < kLargeDropIn) {
                append(elements, std::exchange(parts, {}));
                dropIn->isDeleted = true;
            } else if (const auto cutouts = rebuildDropIn(outlineParts, elements, context);
                       !cutouts.empty()) {
                elements.insert(elements.end(), cutouts.begin(), cutouts.end());
                dropIn->isDeleted = true;
            }
        }
        for (const auto &dropIn : liveOnes<DropInElement>(elements)) {
            const size_t count = dropIn->elements()->size();
            // Empty ones have nothing to release. One with 1 to 99 parts of any kind has fewer
            // than 100 lines and arcs as well, so the next round is sure to dissolve it.
            if (count == 0 || count >= kLargeDropIn)
                continue;
            isAgain = true;
            publishFix(
                {.title = "Recursively defined drop-in",
                 .description = "Drop-in found within a parent drop-in",
                 .reason = AutoFixReason::RecursivelyDefinedDropIn,
                 .drawing = context.drawing,
                 .callingFunction = "PromoteDropInToATopLevelElement"},
                {dropIn.get()});
        }
    }
    removeElementsMarkedForDeletion(elements);
}

void promoteEllipseToATopLevelElement(ElementList &elements, const EdgeStyleSetEntity &styles)
{
    for (const auto &ellipse : liveOnes<EllipseElement>(elements)) {
        // Circles in the drill hole style stay whole; any other ellipse is replaced by the
        // elements it holds.
        if (ellipse->isCircle(kReasonableEqualityTolerance) && hasStyle(*ellipse, kDrillHole, styles))
            continue;
        append(elements, std::exchange(*ellipse->elements(), {}));
        ellipse->isDeleted = true;
    }
    removeElementsMarkedForDeletion(elements);
}

// A large cutout may be nothing but a small circle of very many arcs.
static ElementPtr smallHoleOf(const WorkShape &shape, const EdgeStyleSetEntity &styles)
{
    const ElementList &outline = shape.finishedOutline;
    if (!shapeComprisingOnlyArcs(outline))
        return {};
    const auto &first = *as<ArcElement>(outline.front());
    // Every arc is measured against the first, not against its neighbour, so small differences
    // cannot add up along the outline. The hole takes its centre and radius from that first arc.
    const auto isOfTheSameCircle = [&](const ElementPtr &arc) {
        return std::abs(as<ArcElement>(arc)->radius() - first.radius()) <= kEqualityTolerance;
    };
    if (hasStyle(first, kReference, styles) || first.radius() > kLargestDrill
        || !std::all_of(outline.begin(), outline.end(), isOfTheSameCircle))
        return {};
    auto hole = std::make_shared<EllipseElement>(first.origin(), first.radius());
    hole->edgeStyle = styles.getDrillHoleStyle().styleId;
    hole->createArcElements();
    return hole;
}

void fixSmallHoles(ElementList &elements, const BuildContext &context)
{
    for (const auto &dropIn : liveOnes<DropInElement>(elements))
        for (const WorkShapePtr &shape : buildShapesFromElementList(*dropIn->elements(), context)) {
            try {
                buildFinishedOutline(*shape);
            } catch (const ShapeBuilderException &) {
                // A shape without a closed outline is no hole; the remaining shapes and cutouts
                // are still looked at.
                continue;
            }
            if (const ElementPtr hole = smallHoleOf(*shape, context.styles)) {
                elements.push_back(hole);
                dropIn->isDeleted = true;
            }
        }
    removeElementsMarkedForDeletion(elements);
}

} // namespace vardel
