/*
 * Prepares the elements of a page for the search for outlines: marks and specks go, cutouts are
 * dissolved into their parts, and lines that were drawn twice are thinned out. cleanUpElements
 * starts it and sends either one list, or one for stone and one for reference, through sanitize,
 * whose steps build on each other. Elements are usually marked first and erased in one sweep
 * later. Meanwhile build.drawn, build.drawnOver and build.cutoutParts record what the cleaned list
 * no longer tells.
 */
#include "shapes/CleanUp.h"

#include "model/elements/DropInElement.h"
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Gaps.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuild.h"

namespace vardel {

bool elementIsNotRequiredForLayout(const Element &element)
{
    switch (element.type()) {
    case ElementType::AnnotationAngleMeasurement:
    case ElementType::AnnotationLineMeasurement:
    case ElementType::ReferenceNote:
    case ElementType::ReferencePoint:
    case ElementType::CapturedPoint:
        return isLive(element);
    default:
        return false;
    }
}

// Sets the flag on direct children only. They leave the list when removeElementsMarkedForDeletion
// runs over it.
void markChildElementsAsDeleted(Element &container)
{
    if (const ElementList *children = container.elements())
        for (const ElementPtr &child : *children)
            child->isDeleted = true;
}

// Works from the inside out. A container that loses its last child here stays unless it is marked
// itself, so callers have to look for empty ones.
void removeElementsMarkedForDeletion(ElementList &elements)
{
    for (const ElementPtr &element : elements)
        if (ElementList *children = element->elements())
            removeElementsMarkedForDeletion(*children);
    std::erase_if(elements, [](const ElementPtr &element) { return element->isDeleted; });
}

// Nested cutouts stay, without their parts for reference.
static void deleteReferencesFromContainer(Element &container, const EdgeStyleSetEntity &styles)
{
    for (const ElementPtr &part : *container.elements()) {
        if (part->elements())
            deleteReferencesFromContainer(*part, styles);
        if (part->type() != ElementType::DropIn && hasStyle(*part, kReference, styles))
            part->isDeleted = true;
    }
    removeElementsMarkedForDeletion(*container.elements());
}

static void deleteOrFixElements(ElementList &elements, const ShapeBuild &build)
{
    const BuildOptions &options = build.options;
    const EdgeStyleSetEntity &styles = build.context.styles;
    const bool removesDefault = options.removeElementsWithDefaultEdgeStyle;
    for (const ElementPtr &element : elements) {
        if (!isLive(*element))
            continue;
        switch (element->type()) {
        case ElementType::AnnotationAngleMeasurement:
        case ElementType::AnnotationLineMeasurement:
            element->isDeleted = options.removeAnnotations;
            break;
        case ElementType::ReferenceNote:
        case ElementType::ReferencePoint:
            element->isDeleted = options.removeReferences;
            break;
        case ElementType::Line:
        case ElementType::Arc:
            // A line or arc that is no more than a point within kMeets goes with any options, one
            // for reference only if they ask for it.
            element->isDeleted
                = (removesDefault && hasStyle(*element, kReference, styles)) || isAPoint(*element, kMeets);
            break;
        case ElementType::Text:
            if (!hasStyle(*element, kText, styles))
                element->edgeStyle = styles.getTextEdgeStyle().styleId;
            break;
        case ElementType::DropIn:
        case ElementType::Ellipse:
        case ElementType::SeamLine:
            if (removesDefault) {
                deleteReferencesFromContainer(*element, styles);
                // The call above has already erased the parts for reference, so an empty list
                // means that nothing else was in the container.
                element->isDeleted = element->elements()->empty();
            }
            break;
        default:
            break;
        }
    }
    removeElementsMarkedForDeletion(elements);
}

static void checkIfTooManyElementsOnPageToContinue(const ElementList &elements)
{
    // 5000 elements pass, 5001 throw. Cutouts are dissolved before this check, so their parts
    // count as well.
    constexpr size_t kMaximum = 5000;
    if (elements.size() > kMaximum)
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_TooManyDrawingElements",
             .detailedError
             = QString("CheckIfTooManyElementsOnPageToContinue: found a drawing with more than %1 "
                       "elements")
                   .arg(kMaximum)});
}

static void sanitize(ElementList &elements, ShapeBuild &build)
{
    build.checkCancelToken();
    deleteOrFixElements(elements, build);
    promoteDropInToATopLevelElement(elements, build.context);
    promoteEllipseToATopLevelElement(elements, build.context.styles);
    checkIfTooManyElementsOnPageToContinue(elements);
    // Copied ahead of the repairs below, so that build.drawn keeps the lines as they are at this
    // point.
    for (const ElementPtr &element : elements)
        if (element->isLinear())
            append(build.drawn, cloneTree({element}, true));
    removeTextElementsFromSeamLines(elements);
    // The order matters: setAsideSeamsOfSides fills build.seamedSides, which migrateLooseSeams
    // then reads.
    if (!build.options.isCNCSawPage) {
        setAsideSeamsOfSides(elements, build);
        migrateLooseSeams(elements, build.seamedSides, build.context); // else sides along them would go
    }
    ElementList drawnOver = fixOverlappingElements(elements, build.context.drawing);
    fixSmallHoles(elements, build.context);
    removeOverlaidSeamLineElements(elements, build.context.drawing);
    build.checkCancelToken();
    // The first round also splits for what fixOverlappingElements took out, so the split comes
    // before the test for the end. If the first round removes two lines and the second none, the
    // loop ends after two rounds, and the second split gets an empty list.
    for (ElementList gone = drawnOver;; gone.clear()) { // with new corners more of them may lie on each other
        const ElementList removed = removeOverlaidLineAndArcElements(elements, build.context.drawing);
        append(drawnOver, removed);
        append(gone, removed);
        splitWhereOthersTouched(elements, gone);
        if (removed.empty())
            break;
    }
    append(build.drawnOver, drawnOver);
    testForIntersectingColoredLines(elements, build.context.styles);
    trimCrossedCorners(elements, build.context.drawing);
    if (!build.options.isCNCSawPage) {
        // Listed before fixSeamLines, which may turn parts of a seam into sides. Afterwards the
        // seam may be gone from the elements, but this list still leads to its parts.
        const SeamLines seams = buildSeamList(elements);
        fixSeamLines(elements, build.context);
        for (const SeamLinePtr &seam : seams)
            for (const ElementPtr &part : *seam->elements())
                if (contains(elements, part)) // it has become a side
                    append(build.drawn, cloneTree({part}, true));
    }
    removeElementsMarkedForDeletion(elements);
}

// Takes parts at any depth, but not the ids of the top-level elements themselves. It has to run
// before sanitize, which dissolves the cutouts; later these ids tell whether an outline was drawn
// as a cutout.
static void collectParts(const ElementList &elements, QSet<QUuid> &parts)
{
    for (const ElementPtr &element : elements)
        if (element->elements() && element->type() != ElementType::SeamLine)
            for (const ElementPtr &part : *element->elements()) {
                parts.insert(part->uuid);
                collectParts({part}, parts);
            }
}

// What a group holds for reference, as a group of its own; null when there is nothing. The style of the group
// itself tells nothing.
static ElementPtr takeReferences(Element &group, const EdgeStyleSetEntity &styles)
{
    const auto references = std::make_shared<DropInElement>();
    // Parts are moved, not copied: of a group with three parts, one of them for reference, two
    // stay and the answer holds the third. A nested group is split in the same way and erased once
    // nothing is left in it.
    std::erase_if(*group.elements(), [&](const ElementPtr &part) {
        const bool isGroup = part->type() == ElementType::DropIn;
        const ElementPtr reference = isGroup      ? takeReferences(*part, styles)
            : hasStyle(*part, kReference, styles) ? part
                                                  : nullptr;
        if (reference)
            references->elements()->push_back(reference);
        return isGroup ? part->elements()->empty() : reference != nullptr;
    });
    references->finalizeDropInCreation();
    return references->elements()->empty() ? nullptr : references;
}

void cleanUpElements(ShapeBuild &build)
{
    collectParts(build.elements, build.cutoutParts);
    // Lines for reference are deleted in this case, so there is nothing to keep apart and one pass
    // is enough.
    if (build.options.removeElementsWithDefaultEdgeStyle)
        return sanitize(build.elements, build);
    // Lines for reference and all others are repaired among themselves.
    ElementList styled, references;
    for (const ElementPtr &element : build.elements)
        if (element->type() != ElementType::DropIn) {
            (hasStyle(*element, kReference, build.context.styles) ? references : styled).push_back(element);
        } else {
            // A cutout of both kinds ends up in both lists: its reference parts in the new group,
            // the others in the old one.
            if (const ElementPtr reference = takeReferences(*element, build.context.styles))
                references.push_back(reference);
            if (!element->elements()->empty())
                styled.push_back(element);
        }
    sanitize(styled, build);
    const ElementList drawn = build.drawn; // by which outlines are told apart: lines for reference blur them
    sanitize(references, build);
    // Takes back only the lines that the second pass added to build.drawn. What it added to other
    // lists of the build, such as build.drawnOver, stays.
    build.drawn = drawn;
    build.elements = std::move(styled);
    append(build.elements, references);
}

} // namespace vardel
