/*
 * Turns points measured by a head in space into points on a flat page. A measured point first
 * passes through the recorded moves of the head, back into the frame of the calibration; the
 * derived class then lays it on the page, and the page's own mirroring, turn and shift come last.
 * The recorded repositions and the transformations worked out from them must stay in step, so they
 * are changed together.
 */
#include "core/Projector.h"

#include "core/Eigenvalue.h"
#include "core/Geometry.h"

namespace vardel {

// How the triangle of the first three points lies: its first side and its normal tell
static QQuaternion directionOf(const Point3DSet &set)
{
    // The three must not lie on one line: nothing would then fix the turn about it.
    const QVector3D a = set.points.at(0).vector(), b = set.points.at(1).vector(),
                    c = set.points.at(2).vector();
    return QQuaternion::fromDirection(b - a, QVector3D::normal(a, b, c));
}

// Undoes the later direction, then applies the earlier one. The translation makes the two
// barycentres meet and needs _turn, which is initialised first because it is declared first.
Transformation::Transformation(const Point3DSet &before, const Point3DSet &after)
    : _turn(directionOf(before) * directionOf(after).conjugated())
    , _translation(before.barycenter().vector() - _turn.rotatedVector(after.barycenter().vector()))
{
}

Point3D Transformation::transform(const Point3D &point) const
{
    Point3D moved;
    moved.setVector(_turn.rotatedVector(point.vector()) + _translation);
    return moved;
}

void PlaneProjector::addReposition(const Point3DSet &before, const Point3DSet &after)
{
    _transformations.emplace_back(before, after);
    _history.repositions.push_back({before, after});
}

void PlaneProjector::setHistory(const PlaneHistory &history)
{
    _history = history;
    _transformations.clear();
    for (const auto &[before, after] : history.repositions)
        _transformations.emplace_back(before, after);
}

Point3D PlaneProjector::reposition(Point3D point) const
{
    // Oldest first, so the after points of each pair must already have gone through the moves
    // before it.
    for (const Transformation &transformation : _transformations)
        point = transformation.transform(point);
    return point;
}

Point mirrored(Point point, double axis)
{
    // The change of sign takes a direction t to pi - t, the turn takes that to 2 * axis - t. With
    // axis 0, (3, 1) becomes (-3, 1) and then (3, -1).
    return Point{-point.x, point.y}.rotated({0, 0}, 2 * axis - geometry::kPi);
}

void PlaneProjector::addMirror(double axis)
{
    _history.isMirrored = !_history.isMirrored;
    // Mirroring reverses the sense of the earlier turn, hence the minus. The same axis twice
    // restores it: with axis 0, 0.5 becomes -pi - 0.5, then 0.5 again.
    _history.turn = 2 * axis - geometry::kPi - _history.turn;
    _history.shift = mirrored(_history.shift, axis);
}

Point LeveledProjector::project(const Point3D &point) const
{
    return {float(-point.x), float(point.y)};
}

LeastSquaresProjector::LeastSquaresProjector(const Point3DSet &calibrationPoints)
{
    const auto &points = calibrationPoints.points;
    const Matrix3x3 scatter = buildMatrix(calibrationPoints);
    std::vector<double> numbers;
    for (const auto &row : scatter.rows)
        numbers.insert(numbers.end(), row.begin(), row.end());
    const auto normal = Eigenvalue::jacobiEigenvalue(3, numbers).vectors.front();
    // An eigenvector may point either way; this settles on the one whose x is not negative.
    const int sign = normal[0] < 0 ? -1 : 1;
    _normal = {sign * normal[0], sign * normal[1], sign * normal[2]};

    // project() already runs here on half-filled fields, so the order counts: these two points
    // need offsets, rotation and flip still at their defaults, the third needs the first two set.
    const Point p0 = project(points.at(0)), p1 = project(points.at(1));
    _baseXOffset = -p0.x;
    _baseYOffset = -p0.y;
    _baseRotation = geometry::angleBetweenPoints(p0, p1);
    _shouldFlipY = project(points.at(2)).y < 0;
}

Matrix3x3 LeastSquaresProjector::buildMatrix(const Point3DSet &points)
{
    const Point3D center = points.barycenter();
    Matrix3x3 scatter;
    for (const Point3D &p : points.points) {
        const Point3D d{p.x - center.x, p.y - center.y, p.z - center.z};
        scatter = scatter + Matrix3x3::outerProduct(d, d);
    }
    return scatter;
}

Point LeastSquaresProjector::project(const Point3D &point) const
{
    const Point inPlane = projectOnReferencePlane(point);
    const Point onPage = Point{_baseXOffset - inPlane.x, inPlane.y + _baseYOffset}.rotated(-_baseRotation);
    return _shouldFlipY ? onPage.flippedVertical() : onPage;
}

// Turns the point as the normal is turned onto +z, about the axis (ux, uy, 0). A normal along z has no such
// axis: any does, as the turn is none or half a one.
Point LeastSquaresProjector::projectOnReferencePlane(const Point3D &point) const
{
    // With a normal of length 1, c and s are the cosine and sine of its tilt from z. The height
    // above the plane is left out. For the normal (1, 0, 0), (x, y, z) becomes (-z, y).
    const double c = _normal.z, s = std::hypot(_normal.x, _normal.y), w = 1 - c;
    const double ux = s > 0 ? -_normal.y / s : 1, uy = s > 0 ? _normal.x / s : 0;
    const QVector3D p = point.vector();
    return {
        float(p.x() * (c + ux * ux * w) + p.y() * (ux * uy * w) - p.z() * (uy * s)),
        float(p.x() * (ux * uy * w) + p.y() * (c + uy * uy * w) + p.z() * (ux * s))};
}

} // namespace vardel
