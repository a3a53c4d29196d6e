/*
 * Checks a whole page: its stored form, elements, captured points, measurements and calibration. A
 * page is read with setAttributes and written with attributes(), and what it cannot interpret has
 * to come out again as it went in. Turning and reflecting act on the elements and captured points
 * together. Calibration points lead to a projector that maps measured 3D points onto the page;
 * later moves of the head and changes to the page are kept beside them, so that createProjector
 * can rebuild the same mapping.
 */
#include "model/entities/DrawingEntity.h"

#include "core/ExpectPoint.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/Make.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

// Written exactly as attributes() writes it, since the tests compare the bytes: order of members,
// nulls and decimals all count. It holds what is easily lost: a time with seven decimals, a
// sessionId too large for a signed 32-bit integer, a member named "newer" that has to be carried
// along with its own order of keys, and an element nested in another.
const QByteArray kStoredPage
    = R"({"name":"Island","description":null,"createdAt":"2024-05-06T07:08:09.1234567Z",)"
      R"("createdBy":"11111111-2222-3333-4444-555555555555","createdByName":"Ada",)"
      R"("updatedAt":"2024-05-07T10:00:00Z","updatedBy":"11111111-2222-3333-4444-555555555555",)"
      R"("updatedByName":"Ada","elements":[)"
      R"({"origin":null,"start":{"x":95.63,"y":176.0},"end":{"x":-104.61,"y":170.82},"type":"Line","isDeleted":false,"edgeStyle":2},)"
      R"({"origin":{"x":0.0,"y":0.0},"start":{"x":10.0,"y":0.0},"end":{"x":0.0,"y":10.0},"type":"Arc","isDeleted":false,"edgeStyle":4,"radius":10.0},)"
      R"({"origin":{"x":3.1,"y":4.0},"start":null,"end":null,"type":"ReferencePoint","isDeleted":false,"edgeStyle":7},)"
      R"({"origin":{"x":5.0,"y":6.0},"start":null,"end":null,"type":"DropIn","isDeleted":false,"edgeStyle":4,)"
      R"("initialOriginSnapPoint":{"x":5.0,"y":2.0},"elements":[)"
      R"({"origin":{"x":5.0,"y":6.0},"start":null,"end":null,"type":"ReferencePoint","isDeleted":false,"edgeStyle":7}]}],)"
      R"("isNonCalibratedDocument":false,"isReferenceOnly":true,"isCNCSawPage":false,"newer":{"b":1,"a":[2.0]},)"
      R"("capturedPoints":[{"origin":{"x":95.63,"y":176.0},"start":null,"end":null,"type":"CapturedPoint","isDeleted":false,"edgeStyle":0}],)"
      R"("rawMeasurements":[{"calibrating":false,"altitude":85.0,"azimuth":30.0,"distance":2.0,"quality":-1,"temperature":-1.0,)"
      R"("sessionId":4000000000,"batteryLevel":-1,"point3D":{"x":95.63,"y":0.1,"z":-17.25},"point2D":{"x":95.63,"y":176.0},)"
      R"("measuredAt":"2024-05-06T07:08:09.5Z"}],)"
      R"("configurationSessions":[{"sessionId":7,"deviceId":"A7","hardwareVersion":4,"hardwareRevision":1,"softwareVersion":"2.0",)"
      R"("batteryLevel":90,"status":0,"laserStatus":0,"encoderStatus":0,"restartReason":0,"lastError":null,)"
      R"("altitudeIndexAngleDegrees":0.25,"laserAxisAlignmentDegrees":0.0,"distanceOffsetMeters":0.013,"radialOffsetMeters":0.0,)"
      R"("temperatureSlope":0.0,"temperatureConst":0.0,"clientDiagnosticVersion":"1.1"}],)"
      R"("calibrationPoints":{"points":[{"x":0.0,"y":0.0,"z":0.0},{"x":0.0,"y":0.0,"z":0.0},{"x":0.0,"y":0.0,"z":0.0}]},)"
      R"("rotation":0.5})";

DrawingEntity storedPage()
{
    DrawingEntity page;
    // An EXPECT, because ASSERT macros return without a value and do not compile in a function
    // that returns one.
    EXPECT_TRUE(page.setAttributes(kStoredPage));
    return page;
}

} // namespace

TEST(DrawingEntity, SurvivesItsStoredFormToTheLetter)
{
    const DrawingEntity page = storedPage();
    EXPECT_EQ(page.attributes(), kStoredPage);
    // The point nested in the DropIn is not counted, or there would be 5.
    EXPECT_EQ(page.countElements(), 4);
    EXPECT_TRUE(page.isSelfLeveled());

    // Both ways of copying give new element objects. The copy constructor keeps their uuids, so a
    // copy can be matched with its page, while duplicate() hands out new ones. The uuids are not
    // part of the stored text, so all three write the same.
    const DrawingEntity forWorker = page, another = page.duplicate();
    EXPECT_EQ(forWorker.attributes(), kStoredPage) << "pages are stored from such a copy";
    EXPECT_EQ(forWorker.elements[2]->uuid, page.elements[2]->uuid);
    EXPECT_NE(forWorker.elements[2], page.elements[2]);
    EXPECT_EQ(forWorker.capturedPoints[0]->uuid, page.capturedPoints[0]->uuid);
    EXPECT_EQ(another.attributes(), kStoredPage);
    EXPECT_NE(another.elements[2]->uuid, page.elements[2]->uuid);
}

TEST(DrawingEntity, KeepsWhatItCannotRead)
{
    for (const char *unreadable :
         {R"({"elements":[{"type":"Hologram"}]})", R"({"elements":"lines"})",
          R"({"calibrationPoints":[1]})"}) {
        DrawingEntity page;
        EXPECT_FALSE(page.setAttributes(unreadable));
        page.addElement(line(0, 0, 1, 1));
        // Once reading has failed, the page returns the original text, even after an element was
        // added, so saving cannot overwrite content that was not understood. A copy keeps to this
        // as well.
        EXPECT_EQ(page.attributes(), unreadable);
        EXPECT_EQ(DrawingEntity(page).attributes(), unreadable);
    }
    DrawingEntity page; // elements that have come to nothing are dropped
    EXPECT_TRUE(page.setAttributes(
        R"({"elements":[null,{"type":"Line","start":{"x":1,"y":1}},{"type":"ReferencePoint","origin":{"x":1,"y":1},"isDeleted":true},)"
        R"({"type":"ReferencePoint","origin":{"x":1,"y":1}}]})"));
    // The null, the line without an end and the deleted point are gone, and reading still
    // succeeds.
    EXPECT_EQ(page.elements.size(), 1u);
}

TEST(DrawingEntity, CapturedPointsAreKnownByTheirList)
{
    // Whatever type is stored, missing or unknown, an entry of this list is read as a captured
    // point and written with that type.
    for (const char *type :
         {"", R"("type":"ReferencePoint",)", R"("type":"Line",)", R"("type":"Hologram",)"}) {
        DrawingEntity page;
        ASSERT_TRUE(page.setAttributes(
            R"({"capturedPoints":[{)" + QByteArray(type) + R"("origin":{"x":1.0,"y":2.0}}]})"));
        ASSERT_EQ(page.capturedPoints.size(), 1u);
        EXPECT_TRUE(page.capturedPoints[0]->origin().equals({1, 2}));
        // The origin must appear once: it may not also be carried along as something unknown.
        EXPECT_EQ(page.attributes().count("\"origin\""), 1);
        EXPECT_TRUE(page.attributes().contains(R"("type":"CapturedPoint")"));
    }
}

TEST(DrawingEntity, HasABoxWithAnExtent)
{
    DrawingEntity page;
    page.finalizeForRendering();
    // An empty page still has a box of 2 by 2, so that scaling to it does not divide by zero.
    EXPECT_TRUE(page.boundingBox().equals({0, 0, 2, 2}));
    const auto upright = line(5, 0, 5, 10);
    page.addElement(upright);
    page.capturedPoints.push_back(std::make_shared<CapturedPointElement>(Point(5, 20)));
    page.finalizeForRendering();
    // The upright line has no width, so the box is widened to 2, from 3 to 5. The captured point
    // at (5, 20) is left out here.
    EXPECT_TRUE(page.boundingBox().equals({0, 3, 10, 5}));
    // The captured point adds 5 on each side, which takes the bottom to 25 and the sides to 0 and
    // 10.
    EXPECT_TRUE(page.combinedBoundingBox().equals({0, 0, 25, 10}));
    EXPECT_FALSE(page.removeElementByUuid(QUuid::createUuid()));
    EXPECT_TRUE(page.removeElementByUuid(upright->uuid));
    // Removing an element updates the box by itself, without finalizeForRendering, and the
    // captured point left behind does not count.
    EXPECT_TRUE(page.boundingBox().equals({0, 0, 2, 2}));
}

TEST(DrawingEntity, TurnsAndReflectsAsAWhole)
{
    DrawingEntity page;
    page.addElement(line(0, 0, 10, 0));
    page.addElement(line(0, 0, 0, 10));
    page.elements[1]->isDeleted = true; // undo brings it back
    page.capturedPoints.push_back(std::make_shared<CapturedPointElement>(Point(10, 0)));
    page.rotateElements(45 * kDegree);
    page.rotateElements(45 * kDegree);
    // The page adds up its turns, as points measured later have to be turned by the same sum.
    EXPECT_NEAR(page.rotation, 90 * kDegree, 1e-9);
    EXPECT_TRUE(samePoint(page.elements[0]->end(), {0, 10}));
    // The deleted line turns along, so it still fits the others when it comes back.
    EXPECT_TRUE(samePoint(page.elements[1]->end(), {-10, 0}));
    EXPECT_TRUE(samePoint(page.capturedPoints[0]->origin(), {0, 10}));
    page.flipVerticalElements();
    page.mirrorElements();
    EXPECT_TRUE(samePoint(page.elements[0]->end(), {0, -10}));
    // The flip leaves (-10, 0) where it is, as y is 0, and the mirroring then makes it (10, 0).
    EXPECT_TRUE(samePoint(page.elements[1]->end(), {10, 0}));
    page.zeroZeroAlignElements(1, 1);
    EXPECT_TRUE(samePoint(page.elements[0]->end(), {1, -9}));
    // The shift, unlike the turns and reflections, passes over the deleted line.
    EXPECT_TRUE(samePoint(page.elements[1]->end(), {10, 0}));
}

TEST(DrawingEntity, ReplacesEdgeStyles)
{
    DrawingEntity page;
    for (int style : {7, 4, 7, 5}) {
        page.addElement(line(0, 0, 10, 0));
        page.elements.back()->edgeStyle = style;
    }
    // Styles are listed once each, in the order they first occur.
    EXPECT_EQ(page.getAllElementEdgeStyles(), (std::vector{7, 4, 5}));
    // Each element is looked up once: a 7 becomes 8 and does not go on to 9. The -1 removes the
    // element, which leaves three, and the 5 stays as it has no entry.
    page.updateElementsWithEdgeStyleMap({{7, 8}, {4, -1}, {8, 9}});
    EXPECT_EQ(page.getAllElementEdgeStyles(), (std::vector{8, 5}));
    EXPECT_EQ(page.countElements(), 3);
}

TEST(DrawingEntity, KeepsMeasurements)
{
    DrawingEntity page;
    for (float distance : {1, 2, 3, 4, 5})
        page.addRawMeasurement({}), page.rawMeasurements.back().distance = distance;
    // The measurements 4 and 5 are taken off the end and returned in their old order. The first
    // three are kept, so the next call finds nothing to remove.
    const auto removed = page.rawMeasurementsRemoveRange(2);
    ASSERT_EQ(removed.size(), 2u);
    EXPECT_EQ(removed[0].distance, 4);
    EXPECT_TRUE(page.rawMeasurementsRemoveRange(1).empty()) << "three stay";
    EXPECT_EQ(page.rawMeasurements.size(), 3u);

    ConfigurationSession session;
    session.sessionId = 7, session.deviceId = "first";
    page.upsertConfigurationSession(session);
    session.softwareVersion = "2";
    page.upsertConfigurationSession(session);
    ASSERT_EQ(page.configurationSessions.size(), 1u);
    // A session already known by its number and device is left as it was; the newer
    // softwareVersion is not taken over.
    EXPECT_EQ(page.configurationSessions[0].softwareVersion, "");
    session.deviceId = "second"; // another head that counts its sessions likewise
    page.upsertConfigurationSession(session);
    EXPECT_EQ(page.configurationSessions.size(), 2u);

    for (float x : {1, 2, 1})
        page.capturedPoints.push_back(std::make_shared<CapturedPointElement>(Point(x, 0)));
    const auto first = page.capturedPoints[0];
    // The point passed in is a new object, so the match goes by place and not by uuid.
    page.removeCapturedPoint(CapturedPointElement(Point(1, 0)));
    ASSERT_EQ(page.capturedPoints.size(), 2u);
    EXPECT_EQ(page.capturedPoints[0], first) << "the last one at the place goes";
}

TEST(DrawingEntity, ProjectsWhatWasMeasured)
{
    DrawingEntity page;
    EXPECT_TRUE(page.hasProjector()) << "drawn by hand, it needs none";
    // Such a page counts as having a projector, yet a measured point maps to an empty Point.
    EXPECT_TRUE(samePoint(page.transformPoint({1, 2, 3}, false), {}));
    page.clearProjector();
    EXPECT_FALSE(page.hasProjector());
    // The third point completes the projector. The first becomes the page's origin and the second
    // lies along its x axis; the common height of 5 drops out.
    for (const Point3D &point : {Point3D{0, 0, 5}, Point3D{100, 0, 5}, Point3D{0, 100, 5}})
        page.addCalibrationPoint(point);
    ASSERT_TRUE(page.hasProjector());
    ASSERT_EQ(page.calibration2DPoints.size(), 3u);
    EXPECT_TRUE(samePoint(page.calibration2DPoints[1], {100, 0}, 1e-3f));
    EXPECT_TRUE(samePoint(page.transformPoint({0, 50, 5}, false), {0, 50}, 1e-3f));
    page.rotation = 90 * kDegree;
    // The flag adds the page's rotation: (0, 50) turned by 90 degrees is (-50, 0).
    EXPECT_TRUE(samePoint(page.transformPoint({0, 50, 5}, true), {-50, 0}, 1e-3f));

    // The head was moved by 10; showing the page again must not forget that.
    page.addReposition(page.calibrationPoints, {{{10, 0, 5}, {110, 0, 5}, {10, 100, 5}}});
    // Rebuilding starts from the calibration points alone, so the move has to be applied again.
    // Without it x would come out as 10 and not as 0.
    page.createProjector();
    EXPECT_TRUE(samePoint(page.transformPoint({10, 50, 5}, false), {0, 50}, 1e-3f));
    EXPECT_NEAR(page.reposition({10, 50, 5}).x, 0, 1e-3);
    // A further calibration point discards the move, so the same spot now lands at x = 10.
    page.addCalibrationPoint({100, 100, 5});
    EXPECT_TRUE(samePoint(page.transformPoint({10, 50, 5}, false), {10, 50}, 1e-3f)) << "calibrated anew";

    // All that happened since is known when the page is opened again.
    page.addReposition(page.calibrationPoints, {{{0, 20, 5}, {100, 20, 5}, {0, 120, 5}, {100, 120, 5}}});
    // Reflecting and shifting the page change where later measurements belong, so the mapping has
    // to take them in and the stored page has to carry them.
    page.flipVerticalElements();
    page.zeroZeroAlignElements(7, -3);
    const Point3D spot{10, 50, 5};
    DrawingEntity again;
    ASSERT_TRUE(again.setAttributes(page.attributes()));
    EXPECT_EQ(again.attributes(), page.attributes()) << "also before it is shown";
    again.createProjector();
    // The fresh page has only the stored text to go by, so agreement here shows that the move, the
    // flip, the shift and the rotation were all stored.
    EXPECT_TRUE(samePoint(again.transformPoint(spot, true), page.transformPoint(spot, true), 1e-3f));
    EXPECT_TRUE(samePoint(again.calibration2DPoints[1], page.calibration2DPoints[1], 1e-3f));
    EXPECT_EQ(again.attributes(), page.attributes());

    // Another program has calibrated the page anew and kept what it does not know.
    again.setAttributes(page.attributes().replace(
        "\"calibrationPoints\":{\"points\":[{\"x\":0.0,\"y\":0.0,\"z\":5.0}",
        "\"calibrationPoints\":{\"points\":[{\"x\":1.0,\"y\":0.0,\"z\":5.0}"));
    // Copied before a projector exists, so the copy must be able to build one from what was read.
    DrawingEntity anew = again;
    anew.createProjector();
    // The first point no longer matches the one that the stored changes were made for, so they are
    // dropped. The point lands at the origin, as in a new calibration, without the flip and the
    // shift.
    EXPECT_TRUE(samePoint(anew.calibration2DPoints[0], {0, 0}, 1e-3f));

    DrawingEntity levelled = storedPage();
    // So small a turn has to be skipped altogether: applied, it would move x from -1 to -1.0001,
    // and the comparison below has a tolerance of 0.
    levelled.rotation = 0.00005; // as good as none
    levelled.createProjector();
    // This page has three equal calibration points, which span no plane; the mapping negates x,
    // keeps y and drops z.
    EXPECT_TRUE(samePoint(levelled.transformPoint({1, 2, 3}, true), {-1, 2}, 0));
}

TEST(DrawingEntity, JudgesItsCalibration)
{
    // Coordinates are in centimetres, so 0.1 is 1 mm. Sides of 50 are long enough and 44 is not.
    // An angle of 150 degrees is too wide, whereas the tiny one at (100, 0) between two close
    // points does no harm. Fewer than three points are neither good nor overlapping nor in line.
    const struct {
        const char *name;
        Points points;
        bool distance, angles, overlap, collinear;
    } cases[] = {
        {"sides of 50, 60 and 70", {{0, 0}, {50, 0}, {38, 58.788f}}, true, true, false, false},
        {"sides of 50, 50 and 44", {{0, 0}, {44, 0}, {22, 44.9f}}, false, true, false, false},
        {"an angle of 150 degrees", {{0, 0}, {100, 0}, {-86.6f, 50}}, true, false, false, false},
        {"one line", {{0, 0}, {50, 0}, {100, 0}}, true, false, false, true},
        {"two points 1 mm apart", {{0, 0}, {100, 0}, {0, 0.1f}}, false, true, true, false},
        {"two points 2 mm apart", {{0, 0}, {100, 0}, {0, 0.2f}}, false, true, false, false},
        {"two points", {{0, 0}, {100, 0}}, false, false, false, false},
    };
    for (const auto &c : cases) {
        DrawingEntity page;
        // The checks work on the projected points alone, so these are set directly and no
        // projector is needed.
        page.calibration2DPoints = c.points;
        EXPECT_EQ(page.checkCalibrationDistanceGood(), c.distance) << c.name;
        EXPECT_EQ(page.checkCalibrationAnglesGood(), c.angles) << c.name;
        EXPECT_EQ(page.checkCalibrationPointsAreOverlapping(), c.overlap) << c.name;
        EXPECT_EQ(page.checkCalibrationIsCollinear(), c.collinear) << c.name;
    }
}
