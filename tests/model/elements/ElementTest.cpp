/*
 * Checks how drawing elements behave as geometry, as answers to a tap and as stored JSON. Two
 * helpers serve the intersection test: one turns points into sorted, rounded text, the other
 * builds an ellipse with its arcs around the origin. Several tests run a table of cases through
 * one loop and name the failing row in the message. The later ones cover lists, cloning, undo and
 * the text format, where reading and then writing has to give back the same characters. Elements
 * are built inside the tests, so nothing carries over from one to the next.
 */
#include "core/ExpectPoint.h"
#include "core/JsonText.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/ElementJson.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/elements/Make.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

std::string text(Points points) // the right one first
{
    std::sort(points.begin(), points.end(), [](Point a, Point b) {
        // Points whose x differs by less than 0.01 count as one column and go by rising y, so (3
        // -4) comes before (3 4) for the two arcs. The order in which getIntersections finds its
        // points therefore plays no part in the comparison.
        return a.x > b.x + 0.01f || (std::abs(a.x - b.x) < 0.01f && a.y < b.y);
    });
    std::string text;
    // Hundredths hide rounding noise: 8.6603 becomes 8.66. Adding 0.0 turns a negative zero into a
    // plain one, so no stray minus sign spoils the match. Duplicates stay in the text, hence a
    // point reported twice fails the test.
    for (Point p : points)
        text += QString("(%1 %2)")
                    .arg(std::round(p.x * 100) / 100 + 0.0)
                    .arg(std::round(p.y * 100) / 100 + 0.0)
                    .toStdString();
    return text;
}

ElementPtr round(float width, float height)
{
    // The angle comes before the full width and height, so round(20, 20) is a circle of radius 10.
    auto ellipse = std::make_shared<EllipseElement>(Point(0, 0), 0, width, height);
    ellipse->createArcElements();
    return ellipse;
}

} // namespace

TEST(Element, MeetsOthersWhereItShould)
{
    // The line y = 5 meets the circle of radius 10 at x = ±sqrt(75) = ±8.66. At y = -5 it meets
    // only the half outside the sweep, so those points stand in the extended column alone. Two
    // circles of radius 5 with centers 6 apart meet at x = 3, y = ±4, and only the upper point
    // lies on both arcs.
    const struct {
        const char *name;
        ElementPtr a, b;
        const char *meeting, *extended; // as they are; as if they were longer
    } cases[] = {
        {"crossing lines", line(0, 0, 10, 10), line(0, 10, 10, 0), "(5 5)", "(5 5)"},
        {"lines out of reach", line(0, 0, 1, 0), line(5, 1, 5, 9), "", "(5 0)"},
        {"parallel lines", line(0, 0, 10, 0), line(0, 1, 10, 1), "", ""},
        {"line through an arc", line(-20, 5, 20, 5), arc(0, 0, 10, 0, 180), "(8.66 5)(-8.66 5)",
         "(8.66 5)(-8.66 5)"},
        {"line below an arc", line(-20, -5, 20, -5), arc(0, 0, 10, 0, 180), "", "(8.66 -5)(-8.66 -5)"},
        {"line that touches an arc's end", line(10.00005f, -5, 10.00005f, 5), arc(0, 0, 10, 0, 90), "(10 0)",
         "(10 0)"},
        {"two arcs", arc(0, 0, 5, 0, 180), arc(6, 0, 5, 0, 180), "(3 4)", "(3 -4)(3 4)"},
        {"line along the middle of a circle", line(-20, 0, 20, 0), round(20, 20), "(10 0)(-10 0)",
         "(10 0)(-10 0)"},
        {"line that ends before an ellipse", line(-50, 0, -30, 0), round(40, 10), "", "(20 0)(-20 0)"},
        {"arc through a circle", arc(10, 10, 10, 170, 280), round(20, 20), "(10 0)(0 10)", "(10 0)(0 10)"},
        {"a point", line(0, 0, 10, 10), std::make_shared<ReferencePointElement>(Point(5, 5)), "", ""},
    };
    for (const auto &c : cases) {
        // True takes the elements as they end, false lets them run on. The swapped call further
        // down must find the same points, since neither element has a leading role.
        EXPECT_EQ(text(c.a->getIntersections(*c.b, true)), c.meeting) << c.name;
        EXPECT_EQ(text(c.a->getIntersections(*c.b, false)), c.extended) << c.name;
        EXPECT_EQ(text(c.b->getIntersections(*c.a, true)), c.meeting) << c.name;
    }
}

TEST(Element, KnowsItsEnds)
{
    const auto edge = line(0, 0, 10, 0);
    // (5, 3) is equally far from both ends, and then the end wins over the start.
    EXPECT_TRUE(samePoint(edge->findClosestLineSegmentPoint({5, 3}), {10, 0})) << "a tie";
    EXPECT_TRUE(samePoint(edge->findClosestLineSegmentPoint({4, 3}), {0, 0}));
    // An end is recognised within a small tolerance, here 0.00009, and the other end is returned.
    // (9, 0) is neither end and gives a missing Point.
    EXPECT_TRUE(samePoint(edge->getOppositePoint({10, 0.00009f}), {0, 0}));
    EXPECT_TRUE(samePoint(edge->getOppositePoint({9, 0}), {}));
    // Close and connected have different reaches: 0.15 away from the end is still close but no
    // longer connected.
    EXPECT_TRUE(edge->isCloseToEndpoint({10.15f, 0}));
    EXPECT_FALSE(edge->isConnectedToEndpoint({10.15f, 0}));

    // (10, 0) is the end nearer to (12, 1), so it moves and the start stays. With an offset, the
    // end stops that far short of the point: 11 - 3 = 8.
    edge->adjustNearestEndToPoint({12, 1});
    EXPECT_TRUE(samePoint(edge->end(), {12, 1}));
    const auto cutBack = line(0, 0, 10, 0);
    cutBack->adjustNearestEndToOffsetFromPoint({11, 0}, 3);
    EXPECT_TRUE(samePoint(cutBack->end(), {8, 0}));

    // The math start is the end with the smaller x. These two differ by only 0.00005 in x, which
    // counts as upright, and then the larger y decides.
    const auto upright = line(5, 1, 5.00005f, 9);
    EXPECT_TRUE(samePoint(upright->mathStart(), {5, 9}));
    EXPECT_TRUE(samePoint(upright->mathEnd(), {5, 1}));
    EXPECT_TRUE(samePoint(line(9, 1, 5, 9)->mathStart(), {5, 9}));

    // The end on the far side of the wall goes to the corner.
    const auto crossing = line(-4, 0, 8, 0);
    // The point (6, 1) lies on the same side of the wall as the end (8, 0), which therefore keeps
    // its place.
    crossing->adjustNearestEndToSide(*line(0, -5, 0, 5), {6, 1}, {0, 0});
    EXPECT_TRUE(samePoint(crossing->start(), {0, 0}));
    EXPECT_TRUE(samePoint(crossing->end(), {8, 0}));
}

TEST(Element, AnswersHits)
{
    using Input = DesignCommandInputTypes;
    const ElementPtr edge = line(0, 0, 10, 0), bow = arc(0, 0, 10, 0, 90),
                     mark = std::make_shared<CapturedPointElement>(Point(0, 0));
    // The distances decide these rows. (9.5, 0.5) is 0.5 from the line and about 0.71 from its
    // end, both within 1, so it gives two hits. (10, -0.5) is just as near to the arc's start, but
    // outside the sweep, so only a request for snap points finds it. The mark 10 away is hit at a
    // tolerance of 8.5 and missed at 8.4, which shows that points reach further than the tolerance
    // says.
    const struct {
        const char *name;
        ElementPtr element;
        Input input;
        Point at;
        double tolerance;
        // The order counts: the element itself comes before its point.
        std::vector<ElementPointType> hits;
    } cases[] = {
        {"beside the line", edge, Input::Element, {3, 0.5f}, 1, {ElementPointType::None}},
        {"off the line", edge, Input::Element, {3, 1.5f}, 1, {}},
        {"line and its end",
         edge,
         Input::ElementOrSnapPointOnLastElement,
         {9.5f, 0.5f},
         1,
         {ElementPointType::None, ElementPointType::End}},
        {"middle of the line", edge, Input::SnapPoint, {5.5f, 0.5f}, 1, {ElementPointType::Mid}},
        {"arc", bow, Input::Element, {6, 7}, 1, {ElementPointType::Unknown}},
        {"beyond the arc's sweep", bow, Input::Element, {10, -0.5f}, 1, {}},
        {"but near its end", bow, Input::SnapPoint, {10, -0.5f}, 1, {ElementPointType::Start}},
        {"points are easier to hit", mark, Input::SnapPoint, {10, 0}, 8.5, {ElementPointType::Origin}},
        {"but not so far", mark, Input::SnapPoint, {10, 0}, 8.4, {}},
        {"a missing place", edge, Input::ElementOrSnapPointOnLastElement, {}, 50, {}},
    };
    for (const auto &c : cases) {
        HitRequest request;
        request.inputType = c.input;
        request.pagePoint = c.at;
        request.hitTolerance = c.tolerance;
        std::vector<ElementPointType> hits;
        for (const HitResult &hit : c.element->pointToElementInfo(request)) {
            hits.push_back(hit.pointType);
            EXPECT_EQ(hit.element, c.element);
        }
        EXPECT_EQ(hits, c.hits) << c.name;
    }
}

TEST(HitRequest, TellsTheKindsOfSelectionApart)
{
    using Input = DesignCommandInputTypes;
    // No row has more than one flag set, and ElementOrElementPoint has none, so code that branches
    // on these three needs a path for the remaining case.
    const struct {
        Input input;
        bool snap, element, both;
    } cases[] = {
        {Input::SnapPoint, true, false, false},
        {Input::PagePointOrSnapPoint, true, false, false},
        {Input::SnapPointWithElementOverlay, false, false, true},
        {Input::Element, false, true, false},
        {Input::ElementOrMousePosition, false, true, false},
        {Input::ElementOrElementPoint, false, false, false},
        {Input::ElementOrSnapPointOnLastElement, false, false, true},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(isSnapSelection(c.input), c.snap) << int(c.input);
        EXPECT_EQ(isElementSelection(c.input), c.element) << int(c.input);
        EXPECT_EQ(isSnapAndElementSelection(c.input), c.both) << int(c.input);
    }
}

TEST(Element, ListsLeaveOutWhatIsDeleted)
{
    // One usable line, one deleted line and one that has no points yet.
    const ElementList page = {line(0, 0, 10, 5), line(-100, 0, 0, 0), std::make_shared<LineElement>()};
    page[0]->edgeStyle = 4;
    page[1]->isDeleted = true;
    // The numbers give y before x: the line reaches 5 in y and 10 in x. Had the deleted line
    // counted, the box would begin at x = -100.
    EXPECT_TRUE(boundingBoxOf(page).equals({0, 0, 5, 10}));
    EXPECT_TRUE(boundingBoxOf({page[1]}).isEmpty());
    // The line without points makes the list invalid. Being deleted does not, as the next check
    // shows.
    EXPECT_FALSE(areValid(page));
    EXPECT_TRUE(areValid({page[0], page[1]}));

    // With true the clones are new objects that still count as the same element for
    // containsElement; without it they are strangers to the original. Deleted elements are dropped
    // either way the list is kept, so two go in and one comes out.
    const ElementList kept = cloneTree({page[0], page[1]}, true), fresh = cloneTree({page[0]});
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_NE(kept[0], page[0]);
    EXPECT_EQ(kept[0]->edgeStyle, 4);
    EXPECT_TRUE(containsElement(kept, *page[0]));
    EXPECT_FALSE(containsElement(fresh, *page[0]));
    const auto sink = std::make_shared<DropInElement>();
    sink->elements()->push_back(page[0]);
    // The flag reaches nested elements as well, otherwise the line inside the drop-in would not be
    // found again.
    EXPECT_TRUE(containsElement(*cloneTree({sink}, true)[0]->elements(), *page[0]));

    HitRequest request;
    request.inputType = DesignCommandInputTypes::Element;
    request.pagePoint = {0, 0};
    // (0, 0) is an end of both the usable and the deleted line, yet only one hit may come back.
    // The second argument is passed on as the container of the hit.
    const auto hits = pointToElementInfo(page, page[2], request);
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].container, page[2]);
}

TEST(Element, RestoresInPlace)
{
    const auto edge = arc(1, 2, 3, 0, 60);
    const QUuid id = edge->uuid;
    const QByteArray backup = edge->backup();
    edge->offset(100, 0);
    edge->edgeStyle = 9;
    // The style 3 is readable and stands before the broken radius. Restoring must take over
    // everything or nothing, so the style set just before survives.
    EXPECT_THROW(edge->restore(R"({"type":"Arc","edgeStyle":3,"radius":"wide"})"), std::exception);
    EXPECT_EQ(edge->edgeStyle, 9) << "half of a broken text";
    edge->restore(backup);
    EXPECT_EQ(edge->backup(), backup);
    EXPECT_EQ(edge->uuid, id);
    EXPECT_EQ(edge->edgeStyle, 0);

    // Undo holds the children, too: those of the same place and kind stay the same objects.
    const ElementPtr first = line(0, 0, 1, 0), second = line(1, 0, 2, 0);
    ElementList children = {first, second};
    const Json stored = writeElements({line(5, 5, 6, 6), arc(0, 0, 1, 0, 90)});
    // A null entry at the front must be skipped without shifting the others, or the stored line
    // would be matched with the second child.
    Json withGap = stored;
    withGap.insert(withGap.begin(), Json());
    readElements(withGap, children);
    ASSERT_EQ(children.size(), 2u);
    EXPECT_EQ(children[0], first);
    EXPECT_TRUE(samePoint(first->start(), {5, 5}));
    // The kind at this place changed from line to arc, so a new object takes the slot and the old
    // line keeps its own coordinates.
    EXPECT_EQ(children[1]->type(), ElementType::Arc);
    EXPECT_TRUE(samePoint(second->start(), {1, 0}));
}

TEST(Element, StoredFormHoldsToTheLetter)
{
    // Each text is read, written and compared character by character, which pins the order of the
    // keys, the names of the types, null for absent points and the shortest form of numbers such
    // as 95.63 and 1e-05.
    for (
        const char *stored :
        {R"({"origin":null,"start":{"x":95.63,"y":176.0},"end":{"x":-104.61,"y":0.1},"type":"Line","isDeleted":false,"edgeStyle":2})",
         R"({"origin":{"x":0.0,"y":0.0},"start":{"x":10.0,"y":0.0},"end":{"x":0.0,"y":10.0},"type":"Arc","isDeleted":true,"edgeStyle":0,"radius":10.0})",
         R"({"origin":{"x":3.0,"y":4.0},"start":null,"end":null,"type":"ReferencePoint","isDeleted":false,"edgeStyle":7})",
         R"({"origin":{"x":1e-05,"y":4.0},"start":null,"end":null,"type":"CapturedPoint","isDeleted":false,"edgeStyle":0})",
         R"({"origin":{"x":3.0,"y":4.0},"start":null,"end":null,"type":"Ellipse","isDeleted":false,"edgeStyle":4,"width":8.0,"height":6.0,"angle":0.0,"top":{"x":3.0,"y":1.0}})",
         R"({"origin":null,"start":{"x":1.0,"y":2.0},"end":null,"type":"Text","isDeleted":false,"edgeStyle":0,"text":"Sink","fontSize":11.111111,"width":9.0,"height":5.0,"angle":0.5,"fontSizeInPoints":8.333333,"textFontSize":5.0,"fontSizeType":"Small"})",
         R"({"origin":{"x":0.0,"y":0.0},"start":null,"end":null,"type":"DropIn","isDeleted":false,"edgeStyle":0,"initialOriginSnapPoint":null,"elements":[{"origin":null,"start":{"x":1.0,"y":2.0},"end":{"x":3.0,"y":4.0},"type":"Line","isDeleted":false,"edgeStyle":2}]})",
         R"({"origin":null,"start":null,"end":null,"type":"SeamLine","isDeleted":false,"edgeStyle":13,"seamLineType":"Custom","elements":[]})",
         R"({"origin":{"x":0.0,"y":0.0},"start":{"x":5.0,"y":0.0},"end":{"x":0.0,"y":5.0},"type":"AnnotationAngleMeasurement","isDeleted":false,"edgeStyle":0,"radius":3.0})",
         R"({"origin":null,"start":null,"end":null,"type":"SlabShape","isDeleted":false,"edgeStyle":0,"jobDocumentUuid":"00000000-0000-0000-0000-000000000001","placementType":"Manual","isBacksplashShape":true,"finishedOutline":[],"finishedCutouts":[],"unfinishedOutline":[],"unfinishedCutouts":[],"labels":[],"splitSeamedShapeUuid":null,"partSequence":1,"totalParts":2})"})
        EXPECT_EQ(dumpJson(writeElement(*readElement(parseJson(stored)))), stored);

    const auto read = [](const char *text) { return readElement(parseJson(text)); };
    // Keys match whatever their case, the later one wins, and a type may be a number inside a
    // string: "1" is a line.
    EXPECT_EQ(read(R"({"type":"Arc","Type":"1"})")->type(), ElementType::Line);
    // A coordinate that is left out counts as 0, while NaN, bare or quoted, makes the whole point
    // missing.
    EXPECT_TRUE(samePoint(read(R"({"type":"Line","Start":{"Y":5}})")->start(), {0, 5}));
    EXPECT_TRUE(samePoint(read(R"({"type":"Line","start":{"x":NaN,"y":"NaN"}})")->start(), {}));
    EXPECT_FALSE(read("{}"));
    // A drop-in stored without an origin takes the middle of its contents: x from 2 to 4 and y
    // from 0 to 8 give (3, 4).
    EXPECT_TRUE(samePoint(
        read(R"({"type":"DropIn","elements":[{"type":"Line","start":{"x":2,"y":0},"end":{"x":4,"y":8}}]})")
            ->origin(),
        {3, 4}));
    // Unlike keys, the type's name must match in case. Unknown type numbers and values of the
    // wrong kind throw, whereas the empty object above merely gives no element.
    for (const char *unreadable :
         {R"({"type":"line"})", R"({"type":0})", R"({"type":14})", R"({"type":"Line","start":{"x":"a"}})",
          R"({"type":"Line","start":5})", "5"})
        EXPECT_THROW(read(unreadable), std::exception) << unreadable;
    EXPECT_THROW(readElements(parseJson(R"({"a":1})")), std::exception);
}
