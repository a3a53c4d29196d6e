/*
 * Measures, converts and averages points in space. Coordinates are doubles, but the way through
 * QVector3D rounds them to float, so vector followed by setVector can lose digits.
 */
#include "core/Point3D.h"

#include "core/Geometry.h"

#include <QVector3D>
#include <stdexcept>

namespace vardel {

bool Point3D::isZeroOrigin() const
{
    return std::max({std::abs(x), std::abs(y), std::abs(z)}) <= geometry::kEqualityTolerance;
}

double Point3D::distanceTo(const Point3D &other) const
{
    const double dx = other.x - x, dy = other.y - y, dz = other.z - z;
    return std::sqrt(dx * dx + dy * dy + dz * dz);
}

QVector3D Point3D::vector() const
{
    return {float(x), float(y), float(z)};
}

void Point3D::setVector(const QVector3D &vector)
{
    *this = {vector.x(), vector.y(), vector.z()};
}

QString Point3D::toString() const
{
    return QString("(%1,%2,%3)").arg(x, 0, 'f', 4).arg(y, 0, 'f', 4).arg(z, 0, 'f', 4);
}

void Point3DSet::removeLastPoint()
{
    if (!points.empty())
        points.pop_back();
}

// The mean of each coordinate: (0, 0, 0), (3, 6, 0) and (3, 0, 3) give (2, 2, 1). An empty set is
// refused because the division by its count would have no meaning.
Point3D Point3DSet::barycenter() const
{
    if (points.empty())
        throw std::invalid_argument("points");
    Point3D sum;
    for (const Point3D &p : points)
        sum = {sum.x + p.x, sum.y + p.y, sum.z + p.z};
    const double n = count();
    return {sum.x / n, sum.y / n, sum.z / n};
}

bool Point3DSet::areAllZeroOrigin() const
{
    return std::all_of(points.begin(), points.end(), [](const Point3D &p) { return p.isZeroOrigin(); });
}

} // namespace vardel
