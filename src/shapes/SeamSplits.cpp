#include "shapes/SeamSplits.h"

#include "model/elements/Lists.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Enclosure.h"
#include "shapes/Fix.h"
#include "shapes/OutlineOrder.h"
#include "shapes/OutlineWalk.h"
#include "shapes/SeamEnds.h"
#include "shapes/ShapeBuild.h"

namespace vardel {

using namespace geometry;

static void moveSeams(WorkShape &from, WorkShape &to)
{
    ElementList moved;
    for (const SeamLinePtr &seam : buildSeamList(from.elements))
        if (seam->longLine() && to.boundingPolygon.containsPoint(seam->longLine()->mid()))
            moved.push_back(seam);
    append(to.elements, moved);
    removeAll(from.elements, moved);
}

static void moveNonOutlineElements(WorkShape &from, WorkShape &to)
{
    ElementList moved;
    for (const ElementPtr &element : from.nonOutlineElements)
        if (elementIsEnclosedBy(*element, to.boundingPolygon))
            moved.push_back(element);
    append(to.nonOutlineElements, moved);
    removeAll(from.nonOutlineElements, moved);
    to.containsBisectableElement |= from.containsBisectableElement;
}

// Seams across this one fall into two, so that each part can go with its piece. What only sticks out beyond
// this one falls away.
static void cutCrossingSeams(WorkShape &shape, const SeamLineElement &seam)
{
    for (const SeamLinePtr &other : buildSeamList(shape.elements)) {
        const Point crossing = other.get() == &seam ? Point() : crossingOfSeams(seam, *other);
        const SeamLinePtr rest = crossing.isValid() ? splitSeamAtPoint(*other, crossing) : nullptr;
        if (!rest)
            continue;
        shape.elements.push_back(rest);
        for (const SeamLinePtr &part : {other, rest}) {
            const Point end = part == other ? part->start() : part->end();
            if (part->length() > kOneQuarterInch || shape.boundingPolygon.pointCloseToOutline(end, kMeets))
                continue;
            removeFirst<ElementPtr>(shape.elements, part);
            publishFix(
                {.title = "Seamline Overshoot",
                 .description = QString("Shortened seam by: %1 cm").arg(part->length()),
                 .reason = AutoFixReason::OvershootingSeam,
                 .drawing = shape.context.drawing,
                 .callingFunction = "SplitWithMultipleIntersectingSeamLines",
                 .distance = part->length()});
        }
    }
}

static void rebuild(WorkShape &shape)
{
    buildOutlineVerticesAndEdges(shape, Seams::Exclude);
    shape.workFinalizeGeometry();
}

SplitShape splitAtSeamLine(const WorkShape &shape, const SeamLinePtr &seam)
{
    const auto rest = std::make_shared<WorkShape>(shape), piece = std::make_shared<WorkShape>(shape.context);
    cutCrossingSeams(*rest, *seam);
    piece->elements = traverseOutlineReturningElements(
        rest->finishedOutline, seam->start(), seam->end(), "ShapeBuilder_FailedSplitCheckHighlightedEnds");
    removeAll(rest->elements, piece->elements);
    removeFirst<ElementPtr>(rest->elements, seam);
    // Each side is closed by lines of its own.
    append(piece->elements, cloneTree(*seam->elements()));
    append(rest->elements, *seam->elements());
    rebuild(*piece);
    rebuild(*rest);
    moveSeams(*rest, *piece);
    moveNonOutlineElements(*rest, *piece);
    piece->splitSeamedShapeUuid = rest->splitSeamedShapeUuid;
    return {rest, piece};
}

// The first seam that can cut the shape does. Those that end on others wait for them.
static std::optional<SplitShape> splitOnce(WorkShape &shape)
{
    const SeamLines seams = buildSeamList(shape.elements);
    for (const SeamLinePtr &seam : seams)
        if (bringSeamToOutline(shape, *seam))
            return splitAtSeamLine(shape, seam);
    if (seams.empty())
        return {};
    const SeamLineElement &waiting = *seams.front();
    throw ShapeBuilderException(
        {.error = "ShapeBuilder_FailedSplitCheckHighlightedEnds",
         .detailedError = "Seams end on each other: " + waiting.toString(),
         .badElements = *waiting.elements(),
         .locations = {waiting.start(), waiting.end()}});
}

void splitShapesWithSeams(ShapeBuild &build)
{
    constexpr size_t kMostPieces = 5000;
    for (size_t i = 0; i < build.shapes.size();) {
        build.checkCancelToken();
        std::optional<SplitShape> split;
        try {
            split = splitOnce(*build.shapes[i]);
        } catch (const ShapeBuilderException &) {
            if (!build.options.ignoreErrors)
                throw;
        }
        if (!split) {
            std::erase_if(build.shapes[i++]->elements, [](const ElementPtr &element) {
                return element->type() == ElementType::SeamLine; // of a piece that stays whole
            });
            continue;
        }
        build.shapes[i] = split->rest;
        build.shapes.push_back(split->piece);
        if (build.shapes.size() > kMostPieces)
            throw ShapeBuilderException(
                {.error = "ShapeBuilder_UnableToCreateShape",
                 .detailedError = QString("SplitShapesWithSeams: more than %1 pieces").arg(kMostPieces)});
    }
}

} // namespace vardel
