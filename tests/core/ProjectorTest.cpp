/*
 * Checks that points measured by a head in any position come back as page coordinates. Tests with
 * a Head start from known points on the page, compute what the head would measure and feed that to
 * a projector, so the page itself supplies the expected answer. A move of the head is told by
 * addReposition, which takes the same points in the old frame and in the new one. The last tests
 * cover point sets, eigenvalues and matrices on their own.
 */
#include "core/Projector.h"

#include "core/Eigenvalue.h"
#include "core/ExpectPoint.h"

#include <QQuaternion>
#include <cmath>

using namespace vardel;

namespace {

// How a head sees the points of a page that lies somewhere in the room.
struct Head {
    QQuaternion turn;
    QVector3D place;

    // The page is the plane z = 0, turned about its origin first and moved afterwards; the other
    // order would turn the place along with it.
    Point3D measure(Point onPage) const
    {
        Point3D point;
        point.setVector(turn.rotatedVector({onPage.x, onPage.y, 0}) + place);
        return point;
    }
    Point3DSet measure(const Points &points) const
    {
        Point3DSet set;
        for (const Point point : points)
            set.add(measure(point));
        return set;
    }
};

// The projector gets measured points alone, so page coordinates can come back only if the first of
// these is the origin and the second gives the direction of x. The three must not lie on one line.
const Points calibration{{0, 0}, {80, 0}, {30, 60}};

} // namespace

TEST(Projector, LaysThePlaneOfTheCalibrationPointsOnThePage)
{
    const QVector3D place(120, -40, -75);
    const Head heads[] = {
        {QQuaternion::fromEulerAngles(2, 1, 130), place}, // a countertop, nearly level
        {QQuaternion(), place}, // exactly level
        {QQuaternion::fromAxisAndAngle(1, 0, 0, 180), place}, // from below
        {QQuaternion::fromAxisAndAngle(1, 0, 0, 90), place}, // a wall
        {QQuaternion::fromAxisAndAngle(1, 1, 1, 120), place},
        {QQuaternion::fromEulerAngles(-70, 200, 35), place},
    };
    for (const Head &head : heads) {
        SCOPED_TRACE(&head - heads);
        const LeastSquaresProjector projector(head.measure(calibration));
        for (const Point point :
             {Point{0, 0}, Point{80, 0}, Point{30, 60}, Point{250, -20}, Point{-35.5f, 170}})
            EXPECT_TRUE(samePoint(projector.transform(head.measure(point)), point, 0.002f));
    }
    EXPECT_THROW(LeastSquaresProjector(heads[0].measure({{0, 0}, {1, 1}})), std::out_of_range);
}

TEST(Projector, FitsThePlaneThroughMoreThanThreePoints)
{
    // Height times position sums to zero, in x as 0 - 10 + 10 - 0 and in y as 0 - 0 + 10 - 10, so
    // the best plane has no tilt. Three of the points alone would give a tilted one.
    Point3DSet points; // z is off by 0.1 up and down in turn: the plane stays level
    for (const Point3D &point : {Point3D{0, 0, 0.1}, {100, 0, -0.1}, {100, 100, 0.1}, {0, 100, -0.1}})
        points.add(point);
    const LeastSquaresProjector projector(points);
    EXPECT_NEAR(std::abs(projector.normal().z), 1, 1e-9);
    EXPECT_TRUE(samePoint(projector.transform({40, 30, 7}), {40, 30}, 0.001f));
}

TEST(Projector, FollowsAHeadThatIsMovedTwice)
{
    const Head first{QQuaternion::fromEulerAngles(1, 2, 40), {120, -40, -75}};
    const Points common{{10, 5}, {90, 20}, {40, 70}};
    // The last head stands so that the plane's normal points the other way.
    for (const Head &third :
         {Head{QQuaternion::fromEulerAngles(0, -3, -110), {-60, 200, -80}},
          Head{QQuaternion::fromAxisAndAngle(1, 0, 0, 180) * first.turn, {5, 5, 5}}}) {
        const Head second{QQuaternion::fromEulerAngles(-2, 1, 200), {-30, 90, -70}};
        LeastSquaresProjector projector(first.measure(calibration));
        projector.addReposition(first.measure(common), second.measure(common));
        EXPECT_TRUE(samePoint(projector.transform(second.measure({200, 15})), {200, 15}, 0.005f));

        Point3DSet before; // measured from the second place, kept in the frame of the first
        for (const Point point : common)
            before.add(projector.reposition(second.measure(point)));
        // The third head's points pass through the first move too, so both sets are compared at
        // the same stage. They are gathered before addReposition, while reposition still knows the
        // first move only.
        Point3DSet after;
        for (const Point point : common)
            after.add(projector.reposition(third.measure(point)));
        projector.addReposition(before, after);
        EXPECT_TRUE(samePoint(projector.transform(third.measure({200, 15})), {200, 15}, 0.01f));
    }
}

TEST(Projector, TurnsOppositeNormalsHalfARound)
{
    const Points common{{0, 0}, {50, 0}, {0, 50}};
    for (const QVector3D axis : {QVector3D(1, 0, 0), QVector3D(0, 1, 0)}) {
        LeveledProjector projector;
        // Opposite normals have no cross product to serve as the turning axis. The point (30, 20)
        // is (31, 22, 3) for the first head, and leveling drops z and negates x, which gives (-31,
        // 22).
        const Head before{{}, {1, 2, 3}}, after{QQuaternion::fromAxisAndAngle(axis, 180), {-7, 0, 9}};
        projector.addReposition(before.measure(common), after.measure(common));
        EXPECT_TRUE(samePoint(projector.transform(after.measure({30, 20})), {-31, 22}, 0.001f));
    }
}

TEST(Projector, DropsTheHeightForALevelHead)
{
    LeveledProjector projector;
    EXPECT_TRUE(samePoint(projector.transform({3, 4, 7}), {-3, 4}));
    const Point3DSet still{{{1, 2, 3}, {40, 5, 3}, {7, 60, 4}}};
    projector.addReposition(still, still);
    EXPECT_TRUE(samePoint(projector.transform({3, 4, 7}), {-3, 4}));
}

TEST(Point3DSet, TellsASetOfZeroPoints)
{
    Point3DSet set;
    set.removeLastPoint();
    EXPECT_TRUE(set.areAllZeroOrigin());
    EXPECT_THROW(set.barycenter(), std::invalid_argument);
    set.add({0.00009, 0, 0});
    EXPECT_TRUE(set.areAllZeroOrigin());
    set.add({0, 0.0002, 3});
    EXPECT_FALSE(set.areAllZeroOrigin());
    EXPECT_NEAR(set.barycenter().z, 1.5, 1e-12);
}

TEST(Eigenvalue, SolvesSymmetricMatrices)
{
    const auto sorted = Eigenvalue::jacobiEigenvalue(3, {3, 0, 0, 0, 1, 0, 0, 0, 2});
    // Values ascend, and row k of the vectors belongs to value k: 1 stands second on the diagonal,
    // hence {0, 1, 0}.
    EXPECT_EQ(sorted.values, (std::vector<double>{1, 2, 3}));
    EXPECT_EQ(sorted.vectors, (std::vector<std::vector<double>>{{0, 1, 0}, {0, 0, 1}, {1, 0, 0}}));

    // With 2 on the diagonal and -1 beside it, the eigenvalues are known in closed form, here
    // about 0.38, 1.38, 2.62 and 3.62.
    const std::vector<double> chain{2, -1, 0, 0, -1, 2, -1, 0, 0, -1, 2, -1, 0, 0, -1, 2};
    const auto solved = Eigenvalue::jacobiEigenvalue(4, chain);
    for (int k = 0; k < 4; ++k)
        EXPECT_NEAR(solved.values[k], 2 - 2 * std::cos((k + 1) * M_PI / 5), 1e-6);
    EXPECT_LT(solved.error(chain), 0.002);
    EXPECT_TRUE(Eigenvalue::jacobiEigenvalue(3, {1, 2}).values.empty());
}

TEST(Matrix3x3, MovesAfterScaling)
{
    // The right factor acts first: (10, 10) is scaled to (20, 30) and then moved to (25, 29).
    const Matrix3x3 matrix = Matrix3x3::translation(5, -1) * Matrix3x3::scale(2, 3, 1);
    const Point3D moved = matrix * QVector3D(10, 10, 1);
    EXPECT_EQ(moved.toString(), "(25.0000,29.0000,1.0000)");
    EXPECT_EQ((matrix.transpose() + Matrix3x3::identity() * 2).rows[2], (std::array<double, 3>{5, -1, 3}));
}
