/*
 * Turns the pieces of a drawing into new drawings for a saw, in two steps. First sawGroups builds
 * the shapes and collects their elements into groups, either one per piece, set at the origin, or
 * one for the whole page. Then sawPages gives each group a page of its own or arranges all groups
 * on a single page. Both steps need the same hasOnePiecePerPage, since the second relies on how
 * the first has split and placed the pieces.
 */
#include "session/sawpages/SawPages.h"

#include "core/Geometry.h"
#include "model/elements/DropInElement.h"
#include "model/elements/Lists.h"
#include "model/elements/TextElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/sawpages/SeparatePieces.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

using namespace geometry;

// Null when no edge is finished; of equally long edges the first one wins.
static const ShapeEdge *longestFinishedEdge(const SlabShapeElement &piece, const EdgeStyleSetEntity &styles)
{
    const ShapeEdge *longest = nullptr;
    for (const ShapeEdge &edge : piece.unfinishedEdges())
        if (styles.is(edge.edgeStyle, kFinished) && (!longest || edge.length > longest->length))
            longest = &edge;
    return longest;
}

static void turnLongestFinishedEdgeUp(SlabShapeElement &piece, const EdgeStyleSetEntity &styles)
{
    piece.rotateByLongestFinishedEdge(styles);
    const ShapeEdge *edge = longestFinishedEdge(piece, styles);
    if (!edge)
        return;
    // A side that is neither finished nor unfinished, such as that of a splash, may have been longer.
    if (!SlabShapeElement::isCloseToHorizontal(edge->start(), edge->end(), kPi / 4))
        piece.rotate(-angleBetweenPoints(edge->start(), edge->end()));
    // With y up, an edge whose middle lies below the centroid is at the bottom: a middle at 0 and
    // a centroid at 10 call for half a turn.
    if (midPoint(edge->start(), edge->end()).y < piece.unfinishedPolygon().centroid().y)
        piece.rotate(kPi);
}

// A horizontal text is taken to be upside down when the centre of its box lies above its start,
// and is then turned about its own origin. Slanted texts and labels of other types stay as they
// are.
static void turnTextsUpright(const SlabShapeElement &piece)
{
    for (const ElementPtr &label : piece.labels) {
        auto *text = as<TextElement>(label);
        if (!text || !isHorizontal(angleBetweenPoints(text->start(), text->end()))
            || text->boundingBox().center().y <= text->start().y)
            continue;
        text->rotate(text->origin(), kPi);
        text->finalizeGeometry();
    }
}

// Outline, cutouts and, if they are wanted, texts. What is drilled is listed apart from other cutouts, a
// group of holes in both lists.
static ElementList partsOf(const SlabShapeElement &piece, const SawPageOptions &options)
{
    // Only the list is copied: the elements remain the piece's own, so moving the parts moves
    // those of the piece.
    ElementList parts = piece.unfinishedOutline;
    const auto append = [&](const ElementList &more) { parts.insert(parts.end(), more.begin(), more.end()); };
    append(piece.finishedCutouts);
    for (const ElementPtr &cutout : piece.unfinishedCutouts)
        if (std::ranges::none_of(piece.finishedCutouts, [&](const ElementPtr &drilled) {
                return cutout->isEquivalentTo(*drilled);
            }))
            parts.push_back(cutout);
    if (options.keepsTexts)
        append(piece.labels);
    return parts;
}

static std::vector<SawGroup> eachForItself(
    const SawPieces &pieces, const EdgeStyleSetEntity &styles, const SawPageOptions &options)
{
    std::vector<SawGroup> groups;
    for (const auto &piece : pieces) {
        if (options.turnsLongestEdgeUp) {
            turnLongestFinishedEdgeUp(*piece, styles);
            turnTextsUpright(*piece);
        }
        // Comes after the turning, which changes where the top left is.
        piece->setTopLeftToZeroOrigin();
        groups.push_back({partsOf(*piece, options), piece->boundingBox()});
    }
    return groups;
}

static SawGroup allTogether(const SawPieces &pieces, const DrawingEntity &page, const SawPageOptions &options)
{
    SawGroup group;
    for (const auto &piece : pieces) {
        // Wrapped in a drop-in, the parts of a piece form one element on the common page.
        const auto dropIn = std::make_shared<DropInElement>();
        dropIn->edgeStyle = piece->unfinishedOutline.front()->edgeStyle;
        *dropIn->elements() = partsOf(*piece, options);
        dropIn->finalizeDropInCreation();
        group.elements.push_back(dropIn);
    }
    // Measured before the dimensions join the group, so that they do not widen the space it takes
    // among the others.
    group.box = boundingBoxOf(group.elements);
    if (options.keepsDimensions) {
        ElementList dimensions;
        std::ranges::copy_if(page.elements, std::back_inserter(dimensions), [](const ElementPtr &element) {
            return element->type() == ElementType::AnnotationLineMeasurement;
        });
        // The page is only lent and must not change, yet arrange moves the elements of a group:
        // hence copies.
        for (const ElementPtr &copy : cloneTree(dimensions, true))
            group.elements.push_back(copy);
    }
    return group;
}

std::vector<SawGroup> sawGroups(
    std::shared_ptr<const DrawingEntity> page, std::shared_ptr<const EdgeStyleSetEntity> styles,
    SawPageOptions options, std::stop_token stop)
{
    const SawPieces pieces = buildShapesFromDrawing(*page, *styles, {.isTemplateLayout = true}, stop).shapes;
    if (options.hasOnePiecePerPage)
        return eachForItself(pieces, *styles, options);
    if (pieces.empty())
        return {};
    if (options.separatesSeams)
        separatePieces(pieces, options.seamDistance, *styles, stop);
    return {allTogether(pieces, *page, options)};
}

// In rows from the top left
static void arrange(const std::vector<SawGroup> &groups)
{
    constexpr float kGap = 100;
    // The rounded square root keeps the layout about as wide as it is high, with no fewer than two
    // columns: 5 groups give 2 columns, 7 give 3.
    const std::size_t columns = std::max(2l, std::lround(std::sqrt(groups.size())));
    Point at{0, 0};
    for (std::size_t i = 0; i < groups.size(); ++i) {
        const Rect &box = groups[i].box;
        forEach(
            groups[i].elements, [by = at - box.topLeft()](Element &element) { element.offset(by.x, by.y); });
        at.x += box.width() + kGap;
        if ((i + 1) % columns)
            continue;
        // The step down is taken from the row to come, not from the one just filled: with heights
        // of 300 and 200 ahead, y goes from 0 to -400.
        float highest = 0;
        for (std::size_t next = i + 1; next < std::min(i + 1 + columns, groups.size()); ++next)
            highest = std::max(highest, groups[next].box.height());
        at = {0, at.y - highest - kGap};
    }
}

static DrawingEntity sawPage(ElementList elements)
{
    DrawingEntity page;
    page.name = "CNC Saw Page";
    page.isCNCSawPage = true;
    page.elements = std::move(elements);
    return page.duplicate(); // the parts still have the identities of those that they were made from
}

std::vector<DrawingEntity> sawPages(std::vector<SawGroup> groups, SawPageOptions options)
{
    std::vector<DrawingEntity> pages;
    // Each group already starts at the origin here, so nothing has to be arranged.
    if (options.hasOnePiecePerPage) {
        for (SawGroup &group : groups)
            pages.push_back(sawPage(std::move(group.elements)));
    } else if (!groups.empty()) {
        arrange(groups);
        ElementList all;
        for (const SawGroup &group : groups)
            all.insert(all.end(), group.elements.begin(), group.elements.end());
        pages.push_back(sawPage(std::move(all)));
    }
    return pages;
}

} // namespace vardel
