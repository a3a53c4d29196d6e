/*
 * Does the arithmetic of 3x3 matrices in double, mostly by giving fill a formula for one element.
 * Vectors are columns to the right of the matrix, so a * b applied to a vector acts as b first and
 * then as a.
 */
#include "core/Matrix3x3.h"

#include <QVector3D>

namespace vardel {

static Matrix3x3 fill(auto element)
{
    Matrix3x3 matrix;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column)
            matrix.rows[row][column] = element(row, column);
    }
    return matrix;
}

Matrix3x3 Matrix3x3::transpose() const
{
    return fill([&](int row, int column) { return rows[column][row]; });
}

Matrix3x3 Matrix3x3::scale(double sx, double sy, double sz)
{
    return {{{{sx, 0, 0}, {0, sy, 0}, {0, 0, sz}}}};
}

// Moves vectors whose z is 1: with tx 2 and ty 3, (4, 5, 1) becomes (6, 8, 1). A vector with z 0
// stays where it is.
Matrix3x3 Matrix3x3::translation(double tx, double ty)
{
    return {{{{1, 0, tx}, {0, 1, ty}, {0, 0, 1}}}};
}

Matrix3x3 Matrix3x3::outerProduct(const Point3D &u, const Point3D &v)
{
    const std::array a{u.x, u.y, u.z}, b{v.x, v.y, v.z};
    return fill([&](int row, int column) { return a[row] * b[column]; });
}

Matrix3x3 operator+(const Matrix3x3 &a, const Matrix3x3 &b)
{
    return fill([&](int row, int column) { return a.rows[row][column] + b.rows[row][column]; });
}

Matrix3x3 operator*(const Matrix3x3 &a, const Matrix3x3 &b)
{
    return fill([&](int row, int column) {
        return a.rows[row][0] * b.rows[0][column] + a.rows[row][1] * b.rows[1][column]
            + a.rows[row][2] * b.rows[2][column];
    });
}

Matrix3x3 operator*(const Matrix3x3 &matrix, double factor)
{
    return fill([&](int row, int column) { return matrix.rows[row][column] * factor; });
}

// The sums are formed in double; x and y are then rounded to float, while z keeps its digits.
Point3D operator*(const Matrix3x3 &matrix, const QVector3D &vector)
{
    const auto along = [&](int row) {
        const auto &m = matrix.rows[row];
        return m[0] * vector.x() + m[1] * vector.y() + m[2] * vector.z();
    };
    return {float(along(0)), float(along(1)), along(2)};
}

} // namespace vardel
