/*
 * Exercises lines, arcs and points on their own, and then the drawing and the edge style set that
 * store such data as JSON. The geometry tests build elements through two small helpers and check
 * crossings, lengths, cuts and hits. The storage tests write an object, read it back and compare,
 * so they depend on the writer and the reader agreeing to the last byte. The built-in edge styles
 * are shared by the cutting and style tests.
 */
#include "core/ExpectPoint.h"
#include "core/JsonText.h"
#include "model/elements/ArcElement.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/ElementJson.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <numbers>

using namespace vardel;
using std::numbers::pi;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

std::shared_ptr<LineElement> line(float x1, float y1, float x2, float y2)
{
    return std::make_shared<LineElement>(Point(x1, y1), Point(x2, y2));
}

// Angles are in radians here and run from the first to the second with growing angle.
std::shared_ptr<ArcElement> arc(float x, float y, float radius, double from, double to)
{
    return std::make_shared<ArcElement>(Point(x, y), radius, float(from), float(to));
}

// Rounds to two decimals so that results can be compared as text. Adding 0.0 turns a negative zero
// into a plain one, which would otherwise print as "-0" and fail the comparison.
std::string text(const Points &points)
{
    std::string text;
    for (Point p : points)
        text += QString("(%1 %2)")
                    .arg(std::round(p.x * 100) / 100 + 0.0)
                    .arg(std::round(p.y * 100) / 100 + 0.0)
                    .toStdString();
    return text;
}

} // namespace

TEST(Elements, MeetWhereTheyShould)
{
    // Worked numbers: the line y = 5 meets a circle of radius 10 at x = ±8.66, the root of 75. Two
    // circles of radius 5 whose centres lie 6 apart meet at x = 3, y = ±4, and the upper halves
    // share just the point with y = 4. The line y = -5 crosses the lower half of its circle, so it
    // meets the arc only when the arc is taken as longer.
    struct Case {
        const char *name;
        ElementPtr a, b;
        const char *meeting, *extended; // as they are; as if they were longer
    } const cases[] = {
        {"crossing lines", line(0, 0, 10, 10), line(0, 10, 10, 0), "(5 5)", "(5 5)"},
        {"lines out of reach", line(0, 0, 1, 0), line(5, 1, 5, 9), "", "(5 0)"},
        {"parallel lines", line(0, 0, 10, 0), line(0, 1, 10, 1), "", ""},
        {"line through an arc", line(-20, 5, 20, 5), arc(0, 0, 10, 0, pi), "(8.66 5)(-8.66 5)",
         "(8.66 5)(-8.66 5)"},
        {"line below an arc", line(-20, -5, 20, -5), arc(0, 0, 10, 0, pi), "", "(8.66 -5)(-8.66 -5)"},
        {"two arcs", arc(0, 0, 5, 0, pi), arc(6, 0, 5, 0, pi), "(3 4)", "(3 -4)(3 4)"},
    };
    for (const Case &c : cases) {
        const auto sorted = [&](bool must) {
            Points points = c.a->getIntersections(*c.b, must);
            // Makes the comparison independent of the order in which crossings are found: larger x
            // first, then smaller y. Two x values closer than 0.01 count as equal, since rounding
            // may leave (3 -4) and (3 4) with slightly different ones.
            std::sort(points.begin(), points.end(), [](Point a, Point b) {
                return a.x > b.x + 0.01f || (std::abs(a.x - b.x) < 0.01f && a.y < b.y);
            });
            return text(points);
        };
        EXPECT_EQ(sorted(true), c.meeting) << c.name;
        EXPECT_EQ(sorted(false), c.extended) << c.name;
    }
}

TEST(Elements, ArcsRunWithGrowingAngle)
{
    const auto quarter = arc(0, 0, 10, 0, pi / 2);
    EXPECT_TRUE(quarter->mid().equals({7.0710678f, 7.0710678f}));
    EXPECT_NEAR(quarter->linearLength(), 5 * pi, 1e-4);
    EXPECT_FALSE(quarter->isLargeArc());

    // The angle passes through zero, so the sweep is 20 degrees and not the 340 that a plain
    // difference of the two angles would suggest.
    const auto overZero = arc(0, 0, 10, 350 * pi / 180, 10 * pi / 180);
    EXPECT_NEAR(overZero->linearLength(), 10 * 20 * pi / 180, 1e-3);
    EXPECT_TRUE(overZero->containsPoint({10, 0}));
    EXPECT_FALSE(overZero->containsPoint({-10, 0}));
    // A point may lie about a thousandth off the arc and still count as on it: 0.0009 passes,
    // 0.002 does not.
    EXPECT_TRUE(overZero->containsPoint({10.0009f, 0}));
    EXPECT_FALSE(overZero->containsPoint({10.002f, 0}));

    ArcElement drawn; // through three points, the middle on the other side
    drawn.setStart({0, 10});
    drawn.setEnd({10, 0});
    // Going from (0, 10) to (10, 0) with growing angle would take the long way round, 270 degrees,
    // and miss the middle point. The ends are therefore swapped, which is why the start is (10, 0)
    // afterwards.
    drawn.finalizeInitialArcGeometry({0, 0}, 10, {7.0710678f, 7.0710678f});
    EXPECT_TRUE(drawn.start().equals({10, 0}));
    EXPECT_TRUE(drawn.isPointOnConcaveSide({14, 14}));
    EXPECT_FALSE(drawn.isPointOnConcaveSide({1, 1}));

    // Mirroring changes the sign of x, so the arc now covers 90 to 180 degrees. Its length must
    // stay a quarter circle; without exchanged ends it would come out three times as long.
    quarter->mirror();
    quarter->finalizeGeometry();
    EXPECT_TRUE(quarter->mid().equals({-7.0710678f, 7.0710678f}));
    EXPECT_NEAR(quarter->linearLength(), 5 * pi, 1e-3);
}

TEST(Elements, AreCutIntoPartsThatJoin)
{
    const auto edge = line(0, 0, 10, 0);
    edge->edgeStyle = 4;
    // A cut 0.1 from an end is refused with a null result. A successful cut shortens the element
    // itself to the first part and returns the second, which takes over the edge style.
    EXPECT_FALSE(edge->splitByPoint({0.1f, 0}, styles));
    const ElementPtr rest = edge->splitByPoint({4, 0}, styles);
    ASSERT_TRUE(rest);
    EXPECT_EQ(rest->edgeStyle, 4);
    EXPECT_FLOAT_EQ(edge->length(), 4);
    EXPECT_FLOAT_EQ(rest->length(), 6);

    // The seam at y = 5 crosses the half circle at 30 and 150 degrees. That leaves two feet of 30
    // degrees below it and a head of 120 degrees above.
    const auto sides = arc(0, 0, 10, 0, pi)->bisect(*line(-20, 5, 20, 5), styles);
    ASSERT_TRUE(sides);
    EXPECT_EQ((*sides)[0].items.size(), 2u); // the feet
    ASSERT_EQ((*sides)[1].items.size(), 1u); // the head
    EXPECT_NEAR((*sides)[1].items[0]->linearLength(), 10 * 120 * pi / 180, 1e-2);
    EXPECT_FALSE(line(0, 0, 10, 0)->bisect(*line(0, -1, 0, 1), styles)) << "a seam through an end";
}

TEST(Elements, AnswerHits)
{
    HitRequest request;
    request.inputType = DesignCommandInputTypes::ChildElementAndSnapPoint; // no whole elements
    request.pagePoint = {9.5f, 0.5f};
    request.hitTolerance = 1;
    // The point is 0.71 from the end and 0.5 from the line, both within the tolerance, yet the
    // input type lets just the end through.
    const auto onEnd = line(0, 0, 10, 0)->pointToElementInfo(request);
    ASSERT_EQ(onEnd.size(), 1u);
    EXPECT_EQ(onEnd[0].pointType, ElementPointType::End);

    const auto point = std::make_shared<ReferencePointElement>(Point(0, 0));
    request.pagePoint = {10, 0};
    request.hitTolerance = 8.5; // points are easier to hit than lines
    EXPECT_EQ(point->pointToElementInfo(request).size(), 1u);
    request.hitTolerance = 8.4;
    EXPECT_TRUE(point->pointToElementInfo(request).empty());
}

TEST(Elements, RestoreInPlace)
{
    const auto edge = arc(1, 2, 3, 0, 1);
    const QUuid id = edge->uuid;
    const QByteArray backup = edge->backup();
    edge->offset(100, 0);
    edge->edgeStyle = 9;
    // A failed restore must leave the element as it was, so the style set before it is still 9.
    EXPECT_THROW(edge->restore(R"({"type":"Arc","radius":"wide"})"), std::exception);
    EXPECT_EQ(edge->edgeStyle, 9);
    edge->restore(backup);
    EXPECT_EQ(edge->backup(), backup);
    EXPECT_EQ(edge->uuid, id);
    EXPECT_EQ(edge->edgeStyle, 0);
}

TEST(Elements, StoredFormHoldsToTheLetter)
{
    // The bytes must match exactly: the order of the members, the null origin, "176.0" with its
    // decimal, and 95.63 without the extra digits that widening a float to double would bring.
    const QByteArray stored
        = R"({"origin":null,"start":{"x":95.63,"y":176.0},"end":{"x":-104.61,"y":0.1},"type":"Line","isDeleted":false,"edgeStyle":2})";
    EXPECT_EQ(dumpJson(writeElement(*readElement(parseJson(stored)))), stored);
    // The later "Type" wins over "type", and a number written as text is accepted as the kind.
    // Names of kinds are case-sensitive, and 0 and 14 are refused as numbers.
    EXPECT_EQ(readElement(parseJson(R"({"type":"Arc","Type":"1"})"))->type(), ElementType::Line);
    for (const char *unreadable :
         {R"({"type":"line"})", R"({"type":0})", R"({"type":14})",
          R"({"type":"Line","start":{"x":"a","y":1}})"})
        EXPECT_THROW(readElement(parseJson(unreadable)), std::exception) << unreadable;
}

TEST(DrawingEntity, SurvivesItsStoredForm)
{
    DrawingEntity page;
    page.isNonCalibratedDrawing = false;
    page.calibrationPoints.points.assign(3, Point3D());
    page.addElement(line(95.63f, 176, -104.61f, 170.82f));
    page.addElement(arc(0, 0, 10, 0, 1));
    page.capturedPoints.push_back(std::make_shared<CapturedPointElement>(Point(95.63f, 176)));
    page.rawMeasurements.emplace_back().distance = 2.0f;
    page.configurationSessions.emplace_back().sessionId = 7;

    QByteArray stored = page.attributes();
    // Puts a member the reader does not know right after the opening brace. It has to come back
    // with b still before a and 2.0 not shortened to 2, so that saving does not lose or alter
    // foreign data.
    stored.insert(1, R"("newer":{"b":1,"a":[2.0]},)");
    DrawingEntity read;
    ASSERT_TRUE(read.setAttributes(stored));
    EXPECT_EQ(read.countElements(), 2);
    EXPECT_EQ(read.capturedPoints.size(), 1u);
    EXPECT_TRUE(read.isSelfLeveled());
    EXPECT_TRUE(read.attributes().contains(R"("newer":{"b":1,"a":[2.0]})"));
    EXPECT_TRUE(read.attributes().contains(R"("sessionId":7)"));

    read.createProjector();
    // The projector is created before the point is transformed. Here x changes its sign and z is
    // dropped.
    EXPECT_TRUE(read.transformPoint({1, 2, 3}, true).equals({-1, 2}));
    DrawingEntity unreadable;
    // One element of an unknown kind makes the whole drawing unreadable.
    EXPECT_FALSE(unreadable.setAttributes(R"({"elements":[{"type":"Hologram"}]})"));
}

TEST(EdgeStyleSet, BuiltInStylesAnswerByKind)
{
    EXPECT_EQ(styles.getReferenceEdgeStyle().styleId, 0);
    EXPECT_EQ(styles.getSeamEdgeStyle().styleId, 13);
    EXPECT_EQ(styles.getFinishedStyle().name, "Appliance");
    EXPECT_EQ(styles.getUnfinishedStyle().styleId, 1);
    EXPECT_FALSE(styles.isEdgeStyleActive(14));
    // An unknown style id answers false for a kind instead of failing.
    EXPECT_FALSE(styles.is(99, kSeam));

    EdgeStyleSetEntity read;
    ASSERT_TRUE(read.setAttributes(styles.attributes()));
    EXPECT_EQ(read.attributes(), styles.attributes());
    // A known id is updated in place, an unknown one is added. The colour numbers are written in
    // hexadecimal in the order given: 255, 16, 32, 255 become FF, 10, 20, FF. The new style takes
    // its name in capitals as its export layer.
    read.updateWith({{4, "Polished", "P", 255, 16, 32, 255}, {40, "Custom Edge", "C"}});
    EXPECT_EQ(read.getEdgeStyle(4)->color, "#FF1020FF");
    EXPECT_EQ(read.getEdgeStyle(4)->import.dxfLayerNames.size(), 4);
    EXPECT_EQ(read.getEdgeStyle(40)->export_.dxfLayerName, "CUSTOM EDGE");
}
