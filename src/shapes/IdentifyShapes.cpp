/*
 * Turns the loose elements of a build into shapes and then orders their outlines.
 * identifyAndCreateShapes comes first: it groups build.elements, starting with what closes without
 * reference lines, and leaves its results in build.shapes and build.incompleteShapes.
 * reorderVerticesClockwiseAndBuildPolygon then goes through build.shapes, gives the shapes their
 * clockwise outline and bounding polygon, sets spare elements aside, and moves what does not close
 * to the incomplete ones or throws. Both work on the lists in the shared ShapeBuild, and a shape
 * is meant to end up in one of the two.
 */
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Circles.h"
#include "shapes/Enclosure.h"
#include "shapes/Faces.h"
#include "shapes/Gaps.h"
#include "shapes/OutlineOrder.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuild.h"

namespace vardel {

// A circle of arcs becomes an ellipse, to be found among the elements that no shape has taken.
static void extractRoundHole(ShapeBuild &build, WorkShape &shape)
{
    std::shared_ptr<EllipseElement> circle;
    if (shape.elements.size() == 1 && isASingleArcCircle(*shape.elements.front())) {
        circle = circleOfSingleArc(*as<ArcElement>(shape.elements.front()), build.context);
    } else {
        circle = buildOrderedEllipseFromShape(shape);
        // Several arcs give way to an ellipse just when it is a tap hole by its style. Any other
        // round shape keeps its arcs, and the ellipse is dropped again.
        shape.isDeleted = circle && circle->isATapHole(build.context.styles);
        if (!shape.isDeleted)
            circle = nullptr;
    }
    if (circle)
        build.elements.push_back(circle);
}

// Seams may hold together outlines that do not touch each other, such as a top and the opening that it runs
// around. Each is a shape; the seams belong to the largest.
static void separateOutlines(WorkShapes &shapes)
{
    // The size is read anew in each round, so outlines appended below are visited too. They
    // consist of sides alone and are passed over by the comparison of the counts.
    for (size_t i = 0; i < shapes.size(); ++i) {
        WorkShape &shape = *shapes[i];
        ElementList sides;
        for (const ElementPtr &element : shape.elements)
            if (element->isLinear())
                sides.push_back(element);
        if (sides.size() == shape.elements.size())
            continue;
        WorkShapes outlines = buildShapesFromElementList(sides, shape.context);
        joinAcrossGaps(outlines);
        // Groups that do not close are not split off; their elements stay in the shape they came
        // from. The test also fills in the bounding polygons that are compared next.
        std::erase_if(outlines, [](const WorkShapePtr &outline) {
            try {
                return !reorderVerticesClockwiseAndCreateBoundingPolygon(*outline);
            } catch (const ShapeBuilderException &) {
                return true;
            }
        });
        const auto largest
            = std::max_element(outlines.begin(), outlines.end(), [](const auto &a, const auto &b) {
                  return a->boundingPolygon.area() < b->boundingPolygon.area();
              });
        if (largest == outlines.end())
            continue;
        // The largest leaves the list so that its sides stay in the shape, together with the
        // seams. With a top of 100 by 60 and an opening of 40 by 30 the areas are 6000 and 1200,
        // so the opening becomes a shape of its own.
        outlines.erase(largest);
        for (const WorkShapePtr &outline : outlines)
            removeAll(shape.elements, outline->elements);
        append(shapes, outlines);
    }
}

// One pass: groups the elements and takes those that belong to a group out of their list.
static void buildValidAndIncompleteShapeLists(
    ShapeBuild &build, WorkShapes &incompleteShapes, ElementList &elements)
{
    buildShapesFromElementList(build.shapes, elements, build.vertexMap, build.context);
    joinAcrossGaps(build.shapes);
    separateOutlines(build.shapes);
    ElementList taken;
    // The elements of incomplete shapes count as taken as well. Such a shape stands in both lists
    // until the caller sorts that out.
    for (const WorkShapePtr &shape : build.shapes) {
        append(taken, shape->elements);
        closeGapsBesideArcs(shape->elements, build.context.drawing);
        if (isAValidShapeWithTwoElements(shape->elements))
            shape->isAValidTwoElementShape = true;
        else if (shape->elements.size() < 3)
            incompleteShapes.push_back(shape);
    }
    removeAll(elements, taken);
}

// What bounds a face; not what leads into one and back.
static QSet<QUuid> findSides(ElementList elements)
{
    std::erase_if(elements, [](const ElementPtr &element) {
        return !element->isLinear() && element->type() != ElementType::SeamLine;
    });
    QSet<QUuid> sides;
    for (const Face &face : facesOf(elements)) {
        // An id that comes up a second time on the same face is removed again. For a square with a
        // line leading inward, the walk goes along that line and back, so it drops out and the
        // four sides remain.
        QSet<QUuid> around;
        for (const FaceSide &side : face)
            if (const QUuid id = elements[side.element]->uuid; !around.remove(id))
                around.insert(id);
        sides.unite(around);
    }
    return sides;
}

// What is drawn in a real edge style forms shapes before lines for reference do. These join the others only
// where they help to close one; all other shapes are taken out of the build's elements.
static WorkShapes takeShapesWithoutReferences(ShapeBuild &build)
{
    ElementList styled;
    for (const ElementPtr &element : build.elements)
        if (!hasStyle(*element, kReference, build.context.styles))
            styled.push_back(element);
    if (styled.empty() || styled.size() == build.elements.size())
        return {};
    // Both sets are needed before the grouping below, which empties the styled list of what it
    // takes. With three styled sides and a reference line as the fourth, the first set is empty
    // and the second holds all four.
    const QSet<QUuid> sides = findSides(styled), helped = findSides(build.elements) - sides;
    WorkShapes incomplete;
    buildValidAndIncompleteShapeLists(build, incomplete, styled);
    // Everything in the map is grouped again on the next pass, so old entries would bring back the
    // shapes that are closed already.
    build.vertexMap = {};
    WorkShapes closed = std::exchange(build.shapes, {});
    // A shape stays if it bounds a face without references and has no element that bounds one just
    // with their help. The others are forgotten here; their elements are still in the build's list
    // and are grouped in the main pass.
    std::erase_if(closed, [&](const WorkShapePtr &shape) {
        const auto isOneIn = [&](const QSet<QUuid> &ids) {
            return std::any_of(
                shape->elements.begin(), shape->elements.end(),
                [&](const ElementPtr &element) { return ids.contains(element->uuid); });
        };
        return !isOneIn(sides) || isOneIn(helped);
    });
    for (const WorkShapePtr &shape : closed)
        removeAll(build.elements, shape->elements);
    return closed;
}

void identifyAndCreateShapes(ShapeBuild &build)
{
    build.checkCancelToken();
    WorkShapes closed;
    ElementList strays;
    if (!build.options.removeElementsWithDefaultEdgeStyle) {
        closed = takeShapesWithoutReferences(build);
        // Strays are kept out of the main pass, so they join no shape there, and go back into the
        // list after it.
        strays = findStrayReferences(build);
        removeAll(build.elements, strays);
    }
    buildValidAndIncompleteShapeLists(build, build.incompleteShapes, build.elements);
    append(build.elements, strays);
    removeAll(build.shapes, build.incompleteShapes);
    build.shapes.insert(build.shapes.begin(), closed.begin(), closed.end());
    for (const WorkShapes *shapes : {&build.shapes, &build.incompleteShapes}) // each hole once
        for (const WorkShapePtr &shape : *shapes)
            extractRoundHole(build, *shape);
    std::erase_if(build.shapes, [](const WorkShapePtr &shape) { return shape->isDeleted; });
}

static bool isOutline(WorkShape &shape)
{
    try {
        return reorderVerticesClockwiseAndCreateBoundingPolygon(shape);
    } catch (const std::exception &) { // lines over each other do not even make a polygon
        return false;
    }
}

// Without the lines that lead across it. They may cross each other.
static WorkShapePtr outerOutline(const ElementList &elements, const BuildContext &context)
{
    const auto cross = [](const Element &one, const Element &other) {
        if (&one == &other || !one.boundingBox().intersectRect(other.boundingBox()))
            return false;
        const Points crossings = one.getIntersections(other, true);
        // A crossing close to an end of either element is a touch, as where one line ends on
        // another, and does not count.
        return std::any_of(crossings.begin(), crossings.end(), [&](Point crossing) {
            return !one.isCloseToEndpoint(crossing) && !other.isCloseToEndpoint(crossing);
        });
    };
    const auto isCrossed = [&](const ElementPtr &element) {
        return std::any_of(elements.begin(), elements.end(), [&](const ElementPtr &other) {
            return cross(*element, *other);
        });
    };
    ElementList sides = elements;
    if (!buildSeamList(elements).empty())
        return {};
    // The comparison runs against the full list and not against the one that shrinks, so both
    // lines of a crossing pair go.
    std::erase_if(sides, isCrossed);
    // A side of the outline bounds one face, a line within it two. In a square with one diagonal
    // the diagonal is counted twice and the four sides once, so the square is left.
    std::vector<int> faceCounts(sides.size());
    for (const Face &face : facesOf(sides))
        for (const FaceSide &side : face)
            ++faceCounts[side.element];
    const auto outline = std::make_shared<WorkShape>(context);
    for (size_t i = 0; i < sides.size(); ++i)
        if (faceCounts[i] == 1)
            outline->elements.push_back(sides[i]);
    if (!isOutline(*outline))
        return {};
    const auto holds = [&](Point point) {
        return outline->boundingPolygon.containsPoint(point)
            || outline->boundingPolygon.pointCloseToOutline(point, kMeets);
    };
    // Start, middle and end of all the elements, the crossed ones included, have to lie in the
    // outline or on it. One that sticks out makes the answer null.
    const bool areAcross = std::all_of(elements.begin(), elements.end(), [&](const ElementPtr &element) {
        return holds(element->start()) && holds(element->mid()) && holds(element->end());
    });
    return areAcross ? outline : nullptr;
}

// Where the outline comes back to a corner after a longer way: then it is that of two pieces.
static Point cornerPassedTwice(const ElementList &outline)
{
    constexpr size_t kFewestSides = 4; // of two half-round ones
    if (outline.size() < kFewestSides)
        return {};
    std::vector<std::pair<Point, double>> corners; // with the way to them
    double way = 0;
    // The way counts from the first corner, which gets 0, and has grown to the whole length around
    // when the loop ends.
    for (size_t i = 0; i < outline.size(); ++i) {
        corners.emplace_back(Joint(*outline[i], *outline[(i + 1) % outline.size()]).entry, way);
        way += outline[(i + 1) % outline.size()]->linearLength();
    }
    std::sort(
        corners.begin(), corners.end(), [](const auto &a, const auto &b) { return a.first.x < b.first.x; });
    // Sorting by x lets the inner loop stop at the first corner too far to the right. The shorter
    // way around decides: with a length of 100 and corners at 10 and 95, that is 15 and not 85.
    for (auto i = corners.begin(); i != corners.end(); ++i)
        for (auto j = i + 1; j != corners.end() && j->first.x - i->first.x <= kWidestGap; ++j)
            if (const double between = std::abs(i->second - j->second);
                std::min(between, way - between) > kShortestWayAround
                && i->first.closeTo(j->first, kWidestGap))
                return i->first;
    return {};
}

// Elements to spare are set aside when the outline closes without them and they lie inside. Outlines of their
// own, in the shape or around it, merely touch that of the shape.
static void setAsideExtraElements(ShapeBuild &build, size_t place, const ShapeBuilderException &error)
{
    WorkShape &shape = *build.shapes[place];
    const ElementList &extra = error.problem.elements, all = shape.elements;
    removeAll(shape.elements, extra);
    // The caller is in its exception handler here, so a further problem thrown by this call ends
    // its loop.
    const bool isClosed = reorderVerticesClockwiseAndCreateBoundingPolygon(shape);
    // Counts the spare elements without a place. It starts with all of them, and each group that
    // finds one is subtracted; when the outline is not closed, the number stays as it is.
    size_t outside = extra.size();
    WorkShapes outlines;
    if (isClosed)
        for (const WorkShapePtr &group : buildShapesFromElementList(extra, build.context)) {
            const auto isInside = [&](const ElementPtr &element) {
                return elementIsEnclosedBy(*element, shape.boundingPolygon);
            };
            const ElementList &elements = group->elements;
            const bool areInside = std::all_of(elements.begin(), elements.end(), isInside)
                && !leadsAcross(elements, shape.boundingPolygon);
            // A group that is not inside may still lie around the shape. It is then accepted if it
            // closes as an outline, while loose lines around the shape stay counted as outside.
            if (!areInside && !shape.boundary().containedBy(group->boundary()))
                continue;
            if (isOutline(*group))
                outlines.push_back(group);
            else if (areInside)
                append(shape.nonOutlineElements, elements);
            else
                continue;
            outside -= elements.size();
        }
    if (!build.options.ignoreErrors && outside > 0) {
        const WorkShapePtr outline = outerOutline(all, build.context);
        if (!outline)
            throw error;
        // In an opening it does no harm.
        build.divided.emplace_back(outline, error);
        build.shapes[place] = outline;
        return;
    }
    append(build.shapes, outlines);
    if (isClosed)
        importElementsFromIncompleteShapes(build, shape);
}

// A seam can hang on the neighbour of the piece that it is to cut, where its end just misses a side in
// common.
static void moveSeamsToTheirPieces(const WorkShapes &shapes)
{
    for (const WorkShapePtr &shape : shapes)
        for (const SeamLinePtr &seam : buildSeamList(shape->elements)) {
            const auto line = seam->longLine();
            const auto isOn = [&](const WorkShapePtr &other) {
                return other->boundingPolygon.containsPoint(line->mid());
            };
            // The line is tested first because isOn reads it. A seam stays where it is when its
            // middle lies in its shape or hardly beyond the outline.
            if (!line || isOn(shape) || shape->boundingPolygon.pointCloseToOutline(line->mid(), kWidestGap))
                continue;
            const auto own = std::find_if(shapes.begin(), shapes.end(), isOn);
            if (own == shapes.end())
                continue;
            (*own)->addElement(seam);
            shape->removeElement(*seam);
            if (buildSeamList(shape->elements).empty())
                shape->splitSeamedShapeUuid.clear();
        }
}

void reorderVerticesClockwiseAndBuildPolygon(ShapeBuild &build)
{
    // Setting elements aside may append shapes, which get their turn as the size is read anew, or
    // put another shape into this slot, so the pointer below is a copy.
    for (size_t i = 0; i < build.shapes.size(); ++i) {
        const WorkShapePtr shape = build.shapes[i];
        build.checkCancelToken();
        bool isIncomplete = shape->elements.size() < 3 && !shape->isAValidTwoElementShape;
        try {
            isIncomplete = isIncomplete || !reorderVerticesClockwiseAndCreateBoundingPolygon(*shape);
        } catch (const ShapeBuilderException &error) {
            using Status = ShapeBuildStatus;
            const Status status = error.problem.status;
            // A gap with a single location is a loose end and makes the shape incomplete. With any
            // other number of locations it is an error, which is thrown unless errors are ignored.
            const bool isOpenEnd = status == Status::GapInOutline && error.problem.locations.size() == 1;
            if (status == Status::MultipleGeometries)
                setAsideExtraElements(build, i, error);
            else if (
                isOpenEnd
                || (status != Status::GapInOutline && status != Status::GapInCompletedOutline
                    && status != Status::TooFewElements))
                isIncomplete = true;
            else if (!build.options.ignoreErrors)
                throw;
        } catch (const std::exception &) { // lines over each other do not even make a polygon
            // Without this the checks below would judge a half-built outline.
            shape->finishedOutline.clear();
            isIncomplete = true;
        }
        // Read through the list, since an outer outline may have replaced the shape in this slot.
        const ElementList &outline = build.shapes[i]->finishedOutline;
        Point place = crossingWithin(outline);
        if (!place.isValid())
            place = cornerPassedTwice(outline);
        if (place.isValid() && !build.options.ignoreErrors)
            throw ShapeBuilderException(
                {.error = "ShapeBuilder_PossibleMissingSeams",
                 .detailedError = "An outline that crosses itself or comes back to a corner",
                 .badElements = outline,
                 .locations = {place}});
        if (isIncomplete)
            build.incompleteShapes.push_back(shape);
    }
    removeAll(build.shapes, build.incompleteShapes);
    // Comes last because it asks the bounding polygons of all the remaining shapes which one holds
    // a seam.
    moveSeamsToTheirPieces(build.shapes);
}

} // namespace vardel
