/*
 * Declares a 3x3 matrix of doubles as a plain value, with the sums and products that link it to
 * Point3D and QVector3D.
 */
#pragma once

#include "core/Point3D.h"

#include <array>

namespace vardel {

struct Matrix3x3 {
    // Indexed by row, then column. A default-made matrix is all zeros, not the identity.
    std::array<std::array<double, 3>, 3> rows{};

    Matrix3x3 transpose() const;

    static Matrix3x3 identity() { return scale(1, 1, 1); }
    static Matrix3x3 scale(double sx, double sy, double sz);
    static Matrix3x3 translation(double tx, double ty);
    static Matrix3x3 outerProduct(const Point3D &u, const Point3D &v);
};

Matrix3x3 operator+(const Matrix3x3 &a, const Matrix3x3 &b);
Matrix3x3 operator*(const Matrix3x3 &a, const Matrix3x3 &b);
Matrix3x3 operator*(const Matrix3x3 &matrix, double factor);
Point3D operator*(const Matrix3x3 &matrix, const QVector3D &vector); // x and y are as exact as a float

} // namespace vardel
