#pragma once

#include <QString>
#include <vector>

class QVector3D;

namespace vardel {

// A measured point in the frame of the measuring head.
struct Point3D {
    double x = 0, y = 0, z = 0;

    bool isZeroOrigin() const; // within 1e-4 per axis
    double distanceTo(const Point3D &other) const;
    QVector3D vector() const;
    void setVector(const QVector3D &vector);
    QString toString() const;
};

struct Point3DSet {
    std::vector<Point3D> points;

    int count() const { return int(points.size()); }
    void add(const Point3D &point) { points.push_back(point); }
    void removeLastPoint();
    Point3D barycenter() const; // throws std::invalid_argument when empty
    bool areAllZeroOrigin() const; // also when empty
};

} // namespace vardel
