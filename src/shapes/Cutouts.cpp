#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Circles.h"
#include "shapes/Enclosure.h"
#include "shapes/Gaps.h"
#include "shapes/Notches.h"
#include "shapes/OutlineOrder.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuild.h"

#include <span>

namespace vardel {

// A much smaller outline may touch the edge from within, or just stick out.
static bool containsShape(const WorkShape &outer, const WorkShape &inner)
{
    const Polygon &around = outer.boundingPolygon, &polygon = inner.boundingPolygon;
    Rect box = around.boundingBox();
    box.inflate(kNearlyMeets);
    if (&outer == &inner || !polygon.boundingBox().containedBy(box))
        return false;
    const bool isSmall = polygon.area() < kMuchSmaller * around.area();
    const auto holds = [&](Point point) {
        return around.containsPoint(point) || (isSmall && around.pointCloseToOutline(point, kMeets));
    };
    const Points &corners = polygon.points();
    if (!std::ranges::all_of(corners, holds))
        return false;
    // What fills a niche has all its corners on the edge, too.
    for (size_t i = 0; i < corners.size(); ++i)
        if (!holds(geometry::midPoint(corners[i], corners[(i + 1) % corners.size()])))
            return false;
    return true;
}

static bool isStone(const WorkShape &shape)
{
    return std::any_of(shape.elements.begin(), shape.elements.end(), [&](const ElementPtr &element) {
        return !hasStyle(*element, kReference, shape.context.styles);
    });
}

// Puts the outlines of stone before those that are drawn for reference only, and answers the first of these.
static WorkShapes::iterator stoneFirst(WorkShapes &shapes)
{
    return std::stable_partition(
        shapes.begin(), shapes.end(), [](const WorkShapePtr &shape) { return isStone(*shape); });
}

static WorkShapes sortedBySize(WorkShapes shapes)
{
    std::stable_sort(shapes.begin(), shapes.end(), [](const auto &a, const auto &b) {
        return a->boundingPolygon.area() < b->boundingPolygon.area();
    });
    return shapes;
}

// Whether it is deeper than any sink or cooktop: there is floor in it, and other pieces may stand there.
static bool isRoom(const WorkShape &opening)
{
    constexpr double kDeepestSink = 55.88;
    const auto corners = opening.boundingPolygon.minimumBoundingBoxCorners();
    return std::min(corners[0].distance(corners[1]), corners[1].distance(corners[2])) > kDeepestSink;
}

static void cutOut(const WorkShape &opening, WorkShape &shape)
{
    const auto dropIn = createDropInFromElementList(opening.finishedOutline);
    if (!dropIn)
        return;
    dropIn->boundingPolygon = opening.boundingPolygon;
    shape.nonOutlineElements.push_back(dropIn);
    const auto isOutside = [&](Point point) {
        return !opening.boundingPolygon.containsPoint(point)
            && !opening.boundingPolygon.pointCloseToOutline(point, kWidestGap);
    };
    for (const SeamLinePtr &seam : buildSeamList(opening.elements)) // that begin on the opening
        if (const auto line = seam->longLine();
            line && (isOutside(line->mid()) || isOutside(seam->start()) || isOutside(seam->end())))
            shape.addElement(seam);
}

static bool isDrawnAsCutout(const WorkShape &shape, const ShapeBuild &build)
{
    const auto count
        = std::count_if(shape.elements.begin(), shape.elements.end(), [&](const ElementPtr &element) {
              return build.cutoutParts.contains(element->uuid);
          });
    return 2 * size_t(count) > shape.elements.size();
}

static bool lieBeside(const WorkShape &one, const WorkShape &other)
{
    return !reachesInto(one.finishedOutline, other.boundingPolygon)
        && !reachesInto(other.finishedOutline, one.boundingPolygon);
}

// Whether it leaves stone on two opposite sides. A piece that was drawn again beside itself does not.
static bool liesBetweenSidesOf(const WorkShape &piece, const WorkShape &opening)
{
    ElementList inside;
    for (const ElementPtr &side : opening.finishedOutline)
        if (side->type() == ElementType::Line && reachesInto({side}, piece.boundingPolygon))
            inside.push_back(side);
    return std::ranges::any_of(inside, [&](const ElementPtr &one) {
        return std::ranges::any_of(inside, [&](const ElementPtr &other) {
            return geometry::areLinesParallel(one->start(), one->end(), other->start(), other->end())
                && as<LineElement>(one)->project(other->mid()).distance(other->mid()) > kLongSide;
        });
    });
}

constexpr double kOverhang = 0.1; // of an opening: less just reaches what stands behind the edge

// In the pieces over whose edges an opening runs. Pieces may overlap a little on the page: only what lies on
// others for the most part, or was drawn as a cutout, is an opening. It may lie on smaller ones, too, of
// which it is not known yet what they are.
static std::vector<Notch> findNotches(
    const WorkShape &opening, const WorkShapes &pieces, std::span<const WorkShapePtr> smaller,
    const ShapeBuild &build)
{
    const double area = opening.boundingPolygon.area();
    double covered = 0, around = 0;
    bool isCutout = isDrawnAsCutout(opening, build);
    std::vector<Notch> notches;
    for (const WorkShapePtr &piece : pieces)
        if (const Notch notch(piece, opening);
            notch.area() > 0 && (notch.hasRest() || !lieBeside(*piece, opening))) {
            notches.push_back(notch);
            covered += notch.area();
            around += piece->boundingPolygon.area();
            isCutout = isCutout && !isDrawnAsCutout(*piece, build);
        }
    if (!isCutout && covered > kOverhang * area && covered < 0.5 * area)
        for (const WorkShapePtr &piece : smaller)
            if (const Notch notch(piece, opening); notch.hasRest() && !containsShape(opening, *piece)) {
                covered += notch.area();
                around += piece->boundingPolygon.area();
            }
    const auto isRepeated = [&] {
        return area > kMuchSmaller * around && std::ranges::none_of(notches, [&](const Notch &notch) {
                   return liesBetweenSidesOf(*notch.piece(), opening);
               });
    };
    if (isCutout ? covered < kOverhang * area : covered < 0.5 * area || isRepeated())
        notches.clear();
    return notches;
}

static WorkShapes restOf(const Notch &notch, const ShapeBuild &build)
{
    try {
        return notch.rest();
    } catch (const ShapeBuilderException &) {
        if (!build.options.ignoreErrors)
            throw;
        return {notch.piece()};
    }
}

static void replace(WorkShapes &shapes, const WorkShapePtr &shape, const WorkShapes &others)
{
    const auto place = shapes.erase(std::find(shapes.begin(), shapes.end(), shape));
    shapes.insert(place, others.begin(), others.end());
}

// Answers the pieces that got notches, each with what is left of it.
static std::vector<std::pair<WorkShapePtr, WorkShapes>> cutNotches(
    const WorkShape &opening, const WorkShapes &pieces, std::span<const WorkShapePtr> smaller,
    ShapeBuild &build)
{
    std::vector<std::pair<WorkShapePtr, WorkShapes>> notched;
    for (const Notch &notch : findNotches(opening, pieces, smaller, build)) {
        notched.emplace_back(notch.piece(), restOf(notch, build));
        if (std::abs(notch.area() - opening.boundingPolygon.area()) > 1)
            publishFix(
                {.title = "Opening over an edge",
                 .description = "Notch in a piece",
                 .reason = AutoFixReason::OverlappingNonSeamElement,
                 .drawing = build.context.drawing,
                 .callingFunction = "ConvertCounterTopCutOutsToDropIns",
                 .points = opening.boundingPolygon.points()});
    }
    for (const auto &[piece, rest] : notched)
        replace(build.shapes, piece, rest);
    if (!notched.empty())
        build.notches.push_back(opening.boundingPolygon);
    return notched;
}

// Whether a seam joins the piece to the one on which the middle of the opening lies
static bool leadsOverSeam(const WorkShape &opening, const WorkShape &piece, const ElementList &seams)
{
    const Point middle = opening.boundingPolygon.centroid();
    return std::ranges::any_of(seams, [&](const ElementPtr &seam) {
        const Point place
            = geometry::getLinePointPerpendicularToPointBetweenEnds(seam->start(), seam->end(), middle);
        return place.isValid() && opening.boundingPolygon.containsPoint(place)
            && piece.boundingPolygon.pointCloseToOutline(place, kWidestGap);
    });
}

// What is left of a piece over which larger openings run. A range before a splash just reaches it.
static WorkShapes cutByLarger(const WorkShapes &openings, const WorkShapePtr &piece, const ShapeBuild &build)
{
    WorkShapes left{piece};
    for (const WorkShapePtr &opening : openings)
        for (const WorkShapePtr &part : WorkShapes(left))
            if (const Notch notch(part, *opening); notch.hasRest()
                && (notch.area() > kOverhang * opening->boundingPolygon.area()
                    || leadsOverSeam(*opening, *part, build.seams)))
                replace(left, part, restOf(notch, build));
    return left;
}

// A closed outline inside a piece is cut out of it, and leaves a notch where it runs over the edge. One
// inside such an opening is a piece again where there is room for it; what lies in a sink falls out with it.
static void convertCutOuts(ShapeBuild &build)
{
    WorkShapes shapes = sortedBySize(build.shapes);
    WorkShapes pieces, openings, details;
    for (size_t i = shapes.size(); i-- > 0;) {
        const WorkShapePtr shape = shapes[i];
        const auto notched = cutNotches(*shape, pieces, {shapes.data(), i}, build);
        for (const auto &[piece, rest] : notched) {
            replace(shapes, piece, rest);
            replace(pieces, piece, rest);
        }
        if (!notched.empty()) {
            openings.push_back(shape);
            continue;
        }
        const auto around = std::find_if(shapes.begin() + int(i) + 1, shapes.end(), [&](const auto &other) {
            return containsShape(*other, *shape);
        });
        if (around == shapes.end() || (contains(openings, *around) && isRoom(**around))) {
            for (const auto &[outline, error] : build.divided)
                if (outline == shape)
                    throw error;
            const WorkShapes left
                = around == shapes.end() ? cutByLarger(openings, shape, build) : WorkShapes{shape};
            append(pieces, left);
            replace(shapes, shape, left);
            replace(build.shapes, shape, left);
        } else if (contains(details, *around) || contains(openings, *around)) {
            details.push_back(shape);
        } else {
            openings.push_back(shape);
            cutOut(*shape, **around);
        }
    }
    removeAll(build.shapes, openings);
    removeAll(build.shapes, details);
}

// Cabinets and rooms drawn for reference cut nothing out of the stone, nor it out of them.
void convertCounterTopCutOutsToDropIns(ShapeBuild &build)
{
    const auto firstReference = stoneFirst(build.shapes);
    WorkShapes others(firstReference, build.shapes.end());
    build.shapes.erase(firstReference, build.shapes.end());
    convertCutOuts(build);
    std::swap(build.shapes, others);
    convertCutOuts(build);
    build.shapes.insert(build.shapes.begin(), others.begin(), others.end());
}

// Whether it lies on a piece that stands in an opening of the shape.
static bool isOnInnerPiece(const Element &element, const WorkShape &shape, const WorkShapes &shapes)
{
    return std::any_of(shapes.begin(), shapes.end(), [&](const WorkShapePtr &other) {
        return elementIsEnclosedBy(element, other->boundingPolygon) && containsShape(shape, *other);
    });
}

// The same arcs as a cutout, for a round hole that is not drilled.
static ElementPtr convertEllipseToDropIn(const Element &ellipse)
{
    ElementList outline;
    for (const ElementPtr &child : *ellipse.elements())
        if (child->type() != ElementType::Text)
            outline.push_back(child->clone());
    outline = buildOutlineThenOrderVerticesCW(outline, {});
    const auto dropIn = createDropInFromElementList(outline);
    if (dropIn) {
        dropIn->edgeStyle = ellipse.edgeStyle;
        dropIn->boundingPolygon = buildPolygonFromOutline(outline);
    }
    return dropIn;
}

// There is nothing to drill where the middle of a hole lies on an edge or beside it.
static bool isDrilled(const Element &hole, const ShapeBuild &build)
{
    const Point middle = hole.boundingBox().center();
    return hasStyle(hole, kDrillHole, build.context.styles)
        && std::any_of(build.shapes.begin(), build.shapes.end(), [&](const WorkShapePtr &shape) {
               const Polygon &piece = shape->boundingPolygon;
               return piece.containsPoint(middle) && !piece.pointCloseToOutline(middle, kMeets);
           });
}

void addTopLevelDropInsAndEllipsesToNonOutlineElements(ShapeBuild &build)
{
    ElementList taken, cutouts;
    for (const ElementPtr &element : build.elements) {
        if (!isCutout(*element))
            continue;
        taken.push_back(element);
        if (isDrilled(*element, build)) {
            cutouts.push_back(element);
            continue;
        }
        const ElementPtr cutout
            = element->type() == ElementType::Ellipse ? convertEllipseToDropIn(*element) : element;
        if (!cutout)
            continue;
        WorkShape opening(build.context);
        opening.elements = opening.finishedOutline = *cutout->elements();
        opening.boundingPolygon = cutoutPolygon(*cutout);
        for (const ElementPtr &part : opening.elements) {
            build.cutoutParts.insert(part->uuid);
            if (hasStyle(*part, kDrillHole, build.context.styles))
                part->setEdgeStyle(build.context.styles.getUnfinishedStyle().styleId);
        }
        if (cutNotches(opening, build.shapes, {}, build).empty())
            cutouts.push_back(cutout);
    }
    removeAll(build.elements, taken);
    for (const WorkShapePtr &shape : build.shapes)
        for (const ElementPtr &cutout : cutouts)
            if (elementIsEnclosedBy(*cutout, shape->boundingPolygon)
                && !isOnInnerPiece(*cutout, *shape, build.shapes))
                shape->nonOutlineElements.push_back(cutout);
}

static bool isContainedBy(const WorkShape &shape, const Polygon &polygon, bool isOnOutlineEnough)
{
    const auto holds = [&](Point end) {
        return polygon.containsPoint(end) || (isOnOutlineEnough && polygon.pointCloseToOutline(end, kMeets));
    };
    const ElementList &elements = shape.elements;
    return !elements.empty() && !polygon.points().empty()
        && std::all_of(elements.begin(), elements.end(), [&](const ElementPtr &element) {
               return isOnOutlineEnough ? holds(element->start()) && holds(element->end())
                                        : elementIsEnclosedBy(*element, polygon);
           });
}

// A seam may lead across a notch, or from one leg of a piece to the other. What lies on the piece cuts it.
static bool cutsBesideNotch(const SeamLineElement &seam, WorkShape &shape)
{
    const Polygon hull(shape.boundingPolygon.monotoneChainConvexHull());
    for (const Point end : {seam.start(), seam.end()})
        if (!hull.containsPoint(end) && !hull.pointCloseToOutline(end, kSeamReach))
            return false;
    bool isCut = false;
    for (const SeamLinePtr &part : cutSeamAt(shape.finishedOutline, seam))
        if (shape.boundingPolygon.containsPoint(part->longLine()->mid())) {
            shape.addElement(part);
            isCut = true;
        }
    return isCut;
}

static bool endsInNotch(
    const SeamLineElement &seam, const Polygon &piece, const std::vector<Polygon> &notches)
{
    const auto isOff = [&](Point end) {
        const bool isAtNotch = std::ranges::any_of(notches, [end](const Polygon &notch) {
            return notch.containsPoint(end) || notch.pointCloseToOutline(end, kSeamReach);
        });
        return !piece.containsPoint(end) && !piece.pointCloseToOutline(end, isAtNotch ? kMeets : kSeamReach);
    };
    return isOff(seam.start()) || isOff(seam.end());
}

// Loose lines belong to the piece in which they lie, or to one of its cutouts and fall out with it. Seams
// there are to cut the piece, even if they just miss the outline.
static bool isTakenIn(
    const WorkShape &incomplete, const WorkShapes &shapes, const std::vector<Polygon> &notches)
{
    const SeamLines seams = buildSeamList(incomplete.elements);
    for (const WorkShapePtr &shape : shapes) {
        for (const ElementPtr &element : shape->nonOutlineElements)
            if (isCutout(*element) && isContainedBy(incomplete, cutoutPolygon(*element), true))
                return true;
        const bool isCut
            = seams.size() == incomplete.elements.size()
            && std::all_of(seams.begin(), seams.end(), [&](const SeamLinePtr &seam) {
                   return seam->longLine() && shape->boundingPolygon.containsPoint(seam->longLine()->mid());
               });
        const bool isInside = isContainedBy(incomplete, shape->boundingPolygon, false)
            && (!buildSeamList(shape->elements).empty()
                || !leadsAcross(incomplete.elements, shape->boundingPolygon));
        if (!isCut && !isInside)
            continue;
        for (const SeamLinePtr &seam : seams)
            if (!endsInNotch(*seam, shape->boundingPolygon, notches) || !cutsBesideNotch(*seam, *shape))
                shape->addElement(seam);
        for (const ElementPtr &element : incomplete.elements)
            if (element->type() != ElementType::SeamLine)
                shape->nonOutlineElements.push_back(element);
        return true;
    }
    return seams.size() == 1 && incomplete.elements.size() == 1
        && std::count_if(
               shapes.begin(), shapes.end(),
               [&](const WorkShapePtr &shape) { return cutsBesideNotch(*seams[0], *shape); })
        > 0;
}

// Seams that meet each other on the edge between two pieces each belong to another one.
static bool areTakenInOneByOne(
    WorkShape &incomplete, const WorkShapes &shapes, const std::vector<Polygon> &notches)
{
    const SeamLines seams = buildSeamList(incomplete.elements);
    if (seams.size() < 2 || seams.size() < incomplete.elements.size())
        return false;
    for (const SeamLinePtr &seam : seams) {
        WorkShape single(incomplete.context);
        single.addElement(seam);
        if (isTakenIn(single, shapes, notches))
            incomplete.removeElement(*seam);
    }
    return incomplete.elements.empty();
}

void convertIncompleteShapesToNonOutlineElements(ShapeBuild &build)
{
    ElementList orphans;
    WorkShapes shapes = sortedBySize(build.shapes); // inner ones first
    stoneFirst(shapes);
    std::erase_if(build.incompleteShapes, [&](const WorkShapePtr &incomplete) {
        const auto fallsOutWith
            = [&](const Polygon &notch) { return isContainedBy(*incomplete, notch, true); };
        if (isTakenIn(*incomplete, shapes, build.notches)
            || areTakenInOneByOne(*incomplete, shapes, build.notches)
            || std::any_of(build.notches.begin(), build.notches.end(), fallsOutWith))
            return true;
        // On a page without any piece an open outline may still become one.
        if (!build.shapes.empty() || incomplete->elements.size() < 3)
            append(orphans, incomplete->elements);
        return false;
    });
    Points places = buildPointListForErrorMessages(orphans);
    for (const SeamLinePtr &seam : buildSeamList(orphans))
        places.insert(places.end(), {seam->start(), seam->end()});
    if (!build.options.ignoreErrors && !orphans.empty())
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_ExtraElementsFound",
             .detailedError
             = QString("ConvertIncompleteShapesToNonOutlineElements: found %1 orphan elements that "
                       "don't fit into any completed shapes as Non-Outline Elements")
                   .arg(orphans.size()),
             .status = ShapeBuildStatus::IncompleteShape,
             .elements = orphans,
             .locations = places});
}

void addNonOutlineElementsToShapes(ShapeBuild &build)
{
    ElementList loose;
    for (const ElementPtr &element : build.elements)
        if (!element->isLinear() && element->type() != ElementType::SeamLine)
            loose.push_back(element);
    removeAll(build.elements, loose);
    for (const WorkShapePtr &shape : sortedBySize(build.shapes)) { // inner ones first
        for (const ElementPtr &cutout : shape->nonOutlineElements)
            if (isCutout(*cutout) && !hasStyle(*cutout, kDrillHole, build.context.styles)) {
                const Polygon polygon = cutoutPolygon(*cutout);
                std::erase_if(
                    loose, [&](const ElementPtr &element) { return elementIsEnclosedBy(*element, polygon); });
            }
        for (const ElementPtr &element : loose)
            if (elementIsEnclosedBy(*element, shape->boundingPolygon))
                shape->nonOutlineElements.push_back(element);
    }
}

void importElementsFromIncompleteShapes(ShapeBuild &build, WorkShape &shape)
{
    if (!isStone(shape))
        return;
    for (const WorkShapePtr &incomplete : build.incompleteShapes) {
        std::erase_if(incomplete->elements, [&](const ElementPtr &element) {
            const bool isInside = elementIsEnclosedBy(*element, shape.boundingPolygon);
            if (isInside && element->type() == ElementType::SeamLine)
                shape.addElement(element); // it is to cut the piece
            else if (isInside)
                shape.nonOutlineElements.push_back(element);
            return isInside;
        });
        incomplete->isDeleted = incomplete->elements.empty();
    }
    std::erase_if(
        build.incompleteShapes, [](const WorkShapePtr &incomplete) { return incomplete->isDeleted; });
}

} // namespace vardel
