/*
 * Tests the elements that hold other elements: notes, drop-ins such as sinks, seams, and the
 * collections a cut produces. A container is filled through its elements pointer and then
 * finalized, which derives its origin, box and ends from the contents. Moves, hits, cuts and
 * backups on the container are passed on to the elements inside, and the tests check both levels.
 * Because elements are shared pointers, a list copied before a change still shows what happened to
 * the same objects afterwards.
 */
#include "core/ExpectPoint.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/elements/Make.h"
#include "model/elements/ReferenceNoteElement.h"
#include "model/elements/SeamLineElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/ShapeBuilderException.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

// Order matters here: finalizeGeometry works from the contents, so it has to follow the
// assignment.
template <class Container> std::shared_ptr<Container> containerOf(ElementList elements)
{
    auto container = std::make_shared<Container>();
    *container->elements() = std::move(elements);
    container->finalizeGeometry();
    return container;
}

// Draws a closed rectangle, beginning with the left side going up. The sides get their style
// before finalizeDropInCreation completes the drop-in.
std::shared_ptr<DropInElement> sink(float left, float bottom, float right, float top)
{
    auto sink = containerOf<DropInElement>(
        {line(left, bottom, left, top), line(left, top, right, top), line(right, top, right, bottom),
         line(right, bottom, left, bottom)});
    for (const ElementPtr &side : *sink->elements())
        side->edgeStyle = 4;
    sink->finalizeDropInCreation();
    return sink;
}

// Returns the message of the expected exception, or an empty text if nothing was thrown.
// Exceptions of other types pass through and fail the test.
std::string errorOf(const ElementList &elements, const LineElement *longest)
{
    try {
        SeamLineElement::getSeamType(elements, longest);
    } catch (const ShapeBuilderException &error) {
        return error.what();
    }
    return {};
}

} // namespace

TEST(ContainerElement, TakesItsElementsAlong)
{
    for (const std::shared_ptr<Element> &container : std::initializer_list<std::shared_ptr<Element>>{
             containerOf<ReferenceNoteElement>({line(0, 0, 10, 0), line(10, 0, 10, 4)}),
             containerOf<SeamLineElement>({line(0, 0, 10, 0), line(10, 0, 10, 4)}), sink(0, 0, 10, 4)}) {
        const std::string name = container->toShortString().toStdString();
        // The list is copied but its elements are shared, so it can later prove that restore
        // brought back the same objects and not new ones.
        const ElementList elements = *container->elements();
        container->edgeStyle = 3;
        const QByteArray backup = container->backup();
        // The origin is the centre of the box from (0, 0) to (10, 4).
        EXPECT_TRUE(samePoint(container->origin(), {5, 2})) << name;
        elements[1]->isDeleted = true; // and comes back with undo

        container->rotate({2, 0}, 90 * kDegree); // beside the axis, where mirroring moves what is upright
        container->mirror();
        container->flipVertical();
        container->offset(0, 20);
        container->finalizeGeometry();
        // The first line's end (0, 0) turns to (2, -2), is mirrored to (-2, -2), flipped to (-2,
        // 2) and moved to (-2, 22). The drop-in is exempt because its first element is the left
        // side, not the bottom line.
        EXPECT_TRUE(
            samePoint(elements[0]->boundingBoxCornerPoints()[2], {-2, 22}, 1e-3f)
            || container->type() == ElementType::DropIn)
            << name;
        const ElementPtr copy = container->clone();
        // Deleted elements are not cloned, so the copy has one fewer and is not equivalent to the
        // container that still holds it.
        EXPECT_EQ(copy->elements()->size(), elements.size() - 1) << name;
        EXPECT_TRUE(copy->elements()->front()->isEquivalentTo(*elements[0])) << name;
        EXPECT_FALSE(container->isEquivalentTo(*copy)) << name;

        container->restore(backup);
        // Compares pointers: the elements are restored in place, so whoever holds one keeps a
        // valid reference after undo.
        EXPECT_EQ(*container->elements(), elements) << name;
        EXPECT_FALSE(elements[1]->isDeleted) << name;
        EXPECT_EQ(container->backup(), backup) << name;
        EXPECT_TRUE(samePoint(container->origin(), {5, 2})) << name;
    }
}

TEST(ContainerElement, IsHitAsAWholeOrInItsElements)
{
    const auto note = containerOf<ReferenceNoteElement>({line(0, 0, 100, 0), line(100, 0, 100, 100)});
    HitRequest request;
    request.inputType = DesignCommandInputTypes::Element;
    request.hitTolerance = 5;
    request.pagePoint = {30, 60}; // far from everything, but inside
    // The point is 60 from the bottom line and 70 from the right one, far beyond the tolerance of
    // 5. Being inside the box counts just when the command works on containers.
    EXPECT_TRUE(note->pointToElementInfo(request).empty());
    request.operatesOn = DesignCommandOperatesOn::Container;
    ASSERT_EQ(note->pointToElementInfo(request).size(), 1u);
    EXPECT_EQ(note->pointToElementInfo(request)[0].element, note);
    request.operatesOn = DesignCommandOperatesOn::Element;
    request.pagePoint = {30, 4};
    ASSERT_EQ(note->pointToElementInfo(request).size(), 1u);
    // When the command works on elements, the hit names the inner line and also the container it
    // belongs to.
    EXPECT_EQ(note->pointToElementInfo(request)[0].element, note->elements()->front());
    EXPECT_EQ(note->pointToElementInfo(request)[0].container, note);
}

TEST(BisectCollection, HasABoxAroundWhatIsLive)
{
    BisectCollection side{{line(1, 2, 3, 4), line(3, 4, 3, 5), line(3, 5, 90, 90)}, {}, {}, {}, {}};
    side.items[2]->isDeleted = true;
    side.finalizeGeometry();
    // The numbers are lowest y, lowest x, highest y, highest x. The deleted line to (90, 90) does
    // not stretch the box.
    EXPECT_TRUE(side.boundingBox.equals({2, 1, 5, 3}));
    side.items.push_back(std::make_shared<LineElement>()); // not drawn yet
    side.items[0]->offset(-50, 0);
    side.finalizeGeometry();
    // The old box stays, although the first line has moved 50 to the left and a line without
    // geometry has joined.
    EXPECT_TRUE(side.boundingBox.equals({2, 1, 5, 3}));
}

TEST(DropInElement, IsPlacedByItsOrigin)
{
    const auto centred = containerOf<DropInElement>({line(-20, -10, 20, -10), line(0, -10, 0, 10)});
    centred->addElementCompleted();
    centred->centerDropOriginOnPoint({100, 50});
    // Drawn around (0, 0), the drop-in is placed by its centre, so (-20, -10) moves by (100, 50).
    EXPECT_TRUE(samePoint(centred->elements()->front()->start(), {80, 40}));

    const auto farAway = containerOf<DropInElement>({line(120, 30, 160, 30), line(140, 30, 140, 60)});
    farAway->addElementCompleted();
    farAway->centerDropOriginOnPoint({100, 50});
    // Drawn away from zero, it is placed by (140, 30) instead, which moves everything by (-40,
    // 20).
    EXPECT_TRUE(samePoint(farAway->elements()->front()->start(), {80, 50})) << "its bottom centre";
    EXPECT_TRUE(samePoint(farAway->origin(), {100, 50}));

    farAway->alignTopLeft();
    // A box of 40 by 30 now begins at zero in both directions.
    EXPECT_TRUE(farAway->boundingBox().equals({0, 0, 30, 40}));

    const auto grown = sink(10, 10, 50, 30);
    EXPECT_TRUE(grown->isDirtyGeometry()) << "else its page never moves the snap point to the origin";
    grown->offsetAndResize(2);
    grown->finalizeGeometry();
    EXPECT_TRUE(grown->boundingBox().equals({8, 8, 32, 52})) << grown->boundingBox().toString().toStdString();
    // The sides are 44 and 24 long after growing by 2 all round. If they had merely moved outwards
    // without being lengthened, the sum would still be 120.
    EXPECT_NEAR(lengthOf(*grown->elements()), 2 * (44 + 24), 1e-3) << "its corners stay closed";
    const auto bowl = containerOf<DropInElement>({arc(0, 0, 20, 0, 180), line(-20, 0, 20, 0)});
    bowl->offsetAndResize(-5);
    // The radius shrinks from 20 to 15 and the straight side moves up to y = 5. They meet where x
    // is the root of 225 - 25, about 14.14, and both elements must end there to keep the outline
    // closed.
    EXPECT_TRUE(samePoint(bowl->elements()->front()->start(), {14.1421f, 5}, 1e-3f));
    EXPECT_TRUE(samePoint(bowl->elements()->back()->end(), {14.1421f, 5}, 1e-3f));
}

TEST(DropInElement, SeamLeavesHalfOfTheOutlineOnEachSide)
{
    const auto opening = sink(10, 10, 50, 30);
    // The drop-in's own style decides here, not that of its sides: while it is unset, the cut
    // succeeds but gives the first side no items.
    EXPECT_TRUE(opening->bisect(*line(20, 0, 20, 60), styles)->front().items.empty()) << "for reference only";
    opening->edgeStyle = 4;
    opening->elements()->push_back(line(15, 15, 20, 15)); // no part of the outline
    const auto sides = opening->bisect(*line(20, 0, 20, 60), styles);
    ASSERT_TRUE(sides);
    const float lengths[] = {lengthOf((*sides)[0].items), lengthOf((*sides)[1].items)};
    // The outline is 120 long. The seam at x = 20 leaves 10 + 20 + 10 = 40 on the left and 30 + 20
    // + 30 = 80 on the right; the extra line inside is not counted. Smallest and largest are
    // compared so that the order of the sides does not matter.
    EXPECT_NEAR(std::min(lengths[0], lengths[1]), 40, 1e-3);
    EXPECT_NEAR(std::max(lengths[0], lengths[1]), 80, 1e-3);

    // A seam through the centre (30, 20) halves the outline of 120 at whatever angle. Each seam
    // reaches at least 30 to both sides, more than half the diagonal of about 22.4, so it crosses
    // completely. A corner must be counted once, although two sides meet there.
    for (const double degrees : {0, 20, 130})
        for (const Point toward : {Point(1, 0), Point(1, 3), Point(2, 1), Point(-3, 1)}) { // (2, 1): a corner
            const auto turned = sink(10, 10, 50, 30);
            turned->edgeStyle = 4;
            turned->rotate({30, 20}, degrees * kDegree);
            const float x = 30 * toward.x, y = 30 * toward.y;
            const auto halves = turned->bisect(*line(30 - x, 20 - y, 30 + x, 20 + y), styles);
            ASSERT_TRUE(halves);
            for (const BisectCollection &half : *halves)
                EXPECT_NEAR(lengthOf(half.items), 60, 1e-3)
                    << degrees << " " << toward.toString().toStdString();
        }

    // A seam that misses the opening, ends inside it or is not a line gives no result.
    EXPECT_FALSE(opening->bisect(*line(60, 0, 60, 60), styles));
    EXPECT_FALSE(opening->bisect(*line(20, 20, 20, 60), styles)) << "crosses it only once";
    EXPECT_FALSE(opening->bisect(*opening, styles));
}

TEST(SeamLineElement, FindsItsKindAndRunsFromEndToEnd)
{
    // In the European cases a short line and a quarter arc lead into a long line. Going from the
    // short line along growing x, a centre below the long line gives EuropeanLeft and one above it
    // EuropeanRight. The start is the free end of the short line, wherever that stands in the list
    // and whichever way the lines were drawn.
    const struct {
        const char *name;
        ElementList elements;
        SeamLineType type;
        Point start, end;
    } cases[] = {
        {"line", {line(3, 4, 0, 0)}, SeamLineType::Straight, {3, 4}, {0, 0}},
        {"arc's centre right of the long line",
         {line(100, 10, 10, 10), arc(10, 5, 5, 90, 180), line(5, 5, 5, 0)},
         SeamLineType::EuropeanLeft,
         {5, 0},
         {100, 10}},
        {"arc's centre left of it",
         {line(100, 0, 10, 0), line(5, 5, 5, 10), arc(10, 5, 5, 180, 270)},
         SeamLineType::EuropeanRight,
         {5, 10},
         {100, 0}},
        {"two lines", {line(0, 0, 10, 0), line(10, 9, 10, 0)}, SeamLineType::Custom, {0, 0}, {10, 9}},
        {"a lone arc", {arc(0, 0, 5, 0, 90)}, SeamLineType::Custom, {5, 0}, {0, 5}},
    };
    for (const auto &c : cases) {
        const auto seam = containerOf<SeamLineElement>(c.elements);
        EXPECT_EQ(int(seam->seamLineType()), int(c.type)) << c.name;
        EXPECT_TRUE(samePoint(seam->start(), c.start)) << c.name;
        EXPECT_TRUE(samePoint(seam->end(), c.end)) << c.name;
        EXPECT_TRUE(seam->isValid());
        EXPECT_TRUE(seam->clone()->isEquivalentTo(*seam)) << c.name;
    }
    EXPECT_EQ(errorOf({}, nullptr), "SeamLineElement_InternalError_NoElements");
    // The arc alone is refused here even though a longest line is passed along, because that line
    // is not among the elements.
    EXPECT_EQ(errorOf({arc(0, 0, 5, 0, 90)}, line(0, 0, 1, 0).get()), "SeamLineElement_ArcOnly");
}

TEST(SeamLineElement, SplitsInTwoSeams)
{
    // The second line is drawn both ways, since the split must follow the path and not the
    // direction of single lines.
    for (const bool isBackward : {false, true}) {
        const auto seam = containerOf<SeamLineElement>(
            {line(0, 0, 40, 0), isBackward ? line(40, 60, 40, 0) : line(40, 0, 40, 60)});
        // 0.1 from the end is too close for a cut, and (20, 20) is 20 away from both lines.
        EXPECT_FALSE(seam->splitByPoint({40, 59.9f}, styles)) << "at its end";
        EXPECT_FALSE(seam->splitByPoint({20, 20}, styles)) << "beside it";
        const ElementPtr rest = seam->splitByPoint({40, 20}, styles);
        ASSERT_TRUE(rest);
        EXPECT_EQ(rest->edgeStyle, styles.getSeamEdgeStyle().styleId);
        // The cut at height 20 leaves 40 of the 60 for the new seam. The old one keeps everything
        // from (0, 0) up to the cut.
        EXPECT_NEAR(rest->length(), 40, 1e-3);
        EXPECT_TRUE(seam->isCloseToEndpoint({0, 0}) && seam->isCloseToEndpoint({40, 20}));
    }
    const auto bow
        = containerOf<SeamLineElement>({line(0, 0, 0, 30), line(0, 30, 20, 30), line(20, 30, 20, 0)});
    const ElementPtr end = bow->splitByPoint({20, 15}, styles);
    // The cut falls in the third line, so the first two stay whole with the original seam.
    EXPECT_TRUE(bow->isCloseToEndpoint({0, 0}) && bow->isCloseToEndpoint({20, 15}));
    EXPECT_TRUE(end->isCloseToEndpoint({20, 15}) && end->isCloseToEndpoint({20, 0}));
    // A European seam starts with its short line, here the last one.
    const auto seam
        = containerOf<SeamLineElement>({line(100, 10, 10, 10), arc(10, 5, 5, 90, 180), line(5, 5, 5, 0)});
    const ElementPtr rest = seam->splitByPoint({50, 10}, styles);
    ASSERT_TRUE(rest);
    // The long line that is cut comes first in the list but last on the path. The original
    // therefore keeps the short line and the arc, and the rest runs on to (100, 10).
    EXPECT_TRUE(seam->isCloseToEndpoint({5, 0}) && seam->isCloseToEndpoint({50, 10}));
    EXPECT_TRUE(rest->isCloseToEndpoint({50, 10}) && rest->isCloseToEndpoint({100, 10}));
}

TEST(SeamLineElement, AnswersHitsForItsElements)
{
    const auto seam = containerOf<SeamLineElement>({line(0, 0, 100, 0)});
    HitRequest request;
    request.inputType = DesignCommandInputTypes::ElementOrSnapPointOnLastElement;
    request.pagePoint = {97, 1};
    request.hitTolerance = 5;
    request.elementTypes = filter::kLine;
    // A filter for lines alone does not reach the lines inside a seam.
    EXPECT_TRUE(seam->pointToElementInfo(request).empty());
    request.elementTypes = filter::kLineAndSeam;
    const auto hits = seam->pointToElementInfo(request);
    // The seam's own hits come before those of its inner line. The point is 1 from the line and
    // about 3.2 from the end, so both are within the tolerance of 5, on both levels.
    ASSERT_EQ(hits.size(), 4u);
    EXPECT_EQ(hits[0].element, seam);
    EXPECT_EQ(hits[0].distance, 1);
    EXPECT_EQ(hits[1].pointType, ElementPointType::End);
    EXPECT_EQ(hits[2].element, seam->elements()->front());
    EXPECT_EQ(hits[2].container, seam);
}
