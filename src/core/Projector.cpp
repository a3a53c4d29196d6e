#include "core/Projector.h"

#include "core/Eigenvalue.h"
#include "core/Geometry.h"

namespace vardel {

static std::array<QVector3D, 3> firstThree(const Point3DSet &set)
{
    return {set.points.at(0).vector(), set.points.at(1).vector(), set.points.at(2).vector()};
}

static QVector3D normalOf(const std::array<QVector3D, 3> &p)
{
    const QVector3D normal = QVector3D::crossProduct(p[1] - p[0], p[2] - p[0]);
    return normal / normal.length();
}

// In double, as little is left of these numbers when the vectors are nearly opposite.
Transformation::Rotation::Rotation(const QVector3D &from, const QVector3D &to)
{
    const double ax = from.x(), ay = from.y(), az = from.z(), bx = to.x(), by = to.y(), bz = to.z();
    const double dot = ax * bx + ay * by + az * bz;
    double x = ay * bz - az * by, y = az * bx - ax * bz, z = ax * by - ay * bx;
    double w = std::sqrt((ax * ax + ay * ay + az * az) * (bx * bx + by * by + bz * bz)) + dot;
    if (x == 0 && y == 0 && z == 0 && dot < 0) { // half a turn about anything across
        w = 0;
        if (ax == 0 && ay == 0)
            x = 1;
        else
            x = -ay, y = ax;
    }
    const double length = std::sqrt(x * x + y * y + z * z + w * w);
    axis = QVector3D(x / length, y / length, z / length);
    this->w = w / length;
}

QVector3D Transformation::Rotation::operator()(const QVector3D &vector) const
{
    const QVector3D across = QVector3D::crossProduct(axis, vector);
    return vector + 2 * w * across + 2 * QVector3D::crossProduct(axis, across);
}

Transformation::Transformation(const Point3DSet &before, const Point3DSet &after)
{
    const auto a = firstThree(before), b = firstThree(after);
    _normalRotation = Rotation(normalOf(b), normalOf(a));
    _triangleRotation = Rotation(_normalRotation(b[1]) - _normalRotation(b[0]), a[1] - a[0]);
    _translation = (a[0] + a[1] + a[2]) / 3 - (turn(b[0]) + turn(b[1]) + turn(b[2])) / 3;
}

Point3D Transformation::transform(const Point3D &point) const
{
    Point3D moved;
    moved.setVector(turn(point.vector()) + _translation);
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
    for (const Transformation &transformation : _transformations)
        point = transformation.transform(point);
    return point;
}

Point mirrored(Point point, double axis)
{
    return Point{-point.x, point.y}.rotated({0, 0}, 2 * axis - geometry::kPi);
}

void PlaneProjector::addMirror(double axis)
{
    _history.isMirrored = !_history.isMirrored;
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
    const int sign = normal[0] < 0 ? -1 : 1;
    _normal = {sign * normal[0], sign * normal[1], sign * normal[2]};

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
    const double c = _normal.z, s = std::hypot(_normal.x, _normal.y), w = 1 - c;
    const double ux = s > 0 ? -_normal.y / s : 1, uy = s > 0 ? _normal.x / s : 0;
    const QVector3D p = point.vector();
    return {
        float(p.x() * (c + ux * ux * w) + p.y() * (ux * uy * w) - p.z() * (uy * s)),
        float(p.x() * (ux * uy * w) + p.y() * (c + uy * uy * w) + p.z() * (ux * s))};
}

} // namespace vardel
