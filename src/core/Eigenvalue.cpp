/*
 * Diagonalises a symmetric matrix by plane rotations, each of which brings one element above the
 * diagonal to zero. Sweeps over all pairs repeat until the rest is small or the limit is reached;
 * the same rotations, applied to a unit matrix, yield the eigenvectors. Values and vectors are
 * sorted together at the end. The solver works on its own copy of the matrix, so the caller can
 * hand the original to the error measure afterwards.
 */
#include "core/Eigenvalue.h"

#include <cmath>

namespace vardel {

static constexpr double kTolerance = 0.0001;

Eigenvalue Eigenvalue::jacobiEigenvalue(int n, std::vector<double> matrix, int maxIterations)
{
    if (n < 0 || matrix.size() != size_t(n) * n)
        return {};
    // Stored column by column. Only the diagonal and what lies above it are used, so callers keep
    // row <= column.
    const auto a = [&](int row, int column) -> double & { return matrix[row + column * n]; };
    Eigenvalue result;
    auto &[d, v, iterations, rotations] = result;
    v.assign(n, std::vector<double>(n));
    for (int i = 0; i < n; ++i) {
        v[i][i] = 1;
        d.push_back(a(i, i));
    }
    std::vector<double> diagonal = d, change(n);
    while (iterations < maxIterations) {
        ++iterations;
        double squares = 0;
        for (int q = 0; q < n; ++q) {
            for (int p = 0; p < q; ++p)
                squares += a(p, q) * a(p, q);
        }
        const double threshold = std::sqrt(squares) / (4 * n);
        // Negated so that NaN ends the loop too, as from 0 / 0 with an empty matrix.
        if (!(threshold > kTolerance))
            break;
        for (int p = 0; p < n; ++p) {
            for (int q = p + 1; q < n; ++q) {
                const double gap = 10 * std::abs(a(p, q));
                const auto negligibleBeside
                    = [=](double x) { return gap + std::abs(x) - std::abs(x) <= kTolerance; };
                if (iterations > 4 && negligibleBeside(d[p]) && negligibleBeside(d[q])) {
                    a(p, q) = 0;
                    continue;
                }
                if (std::abs(a(p, q)) < threshold)
                    continue;
                double h = d[q] - d[p], t = a(p, q) / h;
                if (!negligibleBeside(h)) {
                    const double theta = 0.5 * h / a(p, q);
                    // The smaller of two possible turns, at most 45 degrees. For the rows 2, 1 and
                    // 1, 2, h and theta are 0 and t is 1, which makes the diagonal 1 and 3.
                    t = (theta < 0 ? -1 : 1) / (std::abs(theta) + std::sqrt(1 + theta * theta));
                }
                const double c = 1 / std::sqrt(1 + t * t), s = t * c, tau = s / (1 + c);
                h = t * a(p, q);
                change[p] -= h;
                change[q] += h;
                d[p] -= h;
                d[q] += h;
                a(p, q) = 0;
                const auto rotate = [=](double &x, double &y) {
                    // Both old values are kept, since the second result still needs the first
                    // one's.
                    const double g = x, h = y;
                    x = g - s * (h + g * tau);
                    y = h + s * (g - h * tau);
                };
                for (int j = 0; j < n; ++j) {
                    if (j != p && j != q)
                        rotate(a(std::min(j, p), std::max(j, p)), a(std::min(j, q), std::max(j, q)));
                    rotate(v[p][j], v[q][j]);
                }
                ++rotations;
            }
        }
        for (int i = 0; i < n; ++i)
            d[i] = diagonal[i] += std::exchange(change[i], 0);
    }
    for (int k = 0; k + 1 < n; ++k) {
        const auto smallest = std::min_element(d.begin() + k, d.end()) - d.begin();
        std::swap(d[k], d[smallest]);
        // Vectors move with their values, or the pairs would break.
        std::swap(v[k], v[smallest]);
    }
    return result;
}

double Eigenvalue::error(const std::vector<double> &matrix) const
{
    const size_t n = values.size();
    double squares = 0;
    for (size_t k = 0; k < n; ++k) {
        for (size_t row = 0; row < n; ++row) {
            // One element of matrix * vector - value * vector, which is 0 for an exact pair.
            double difference = -values[k] * vectors[k][row];
            for (size_t column = 0; column < n; ++column)
                difference += matrix[row + column * n] * vectors[k][column];
            squares += difference * difference;
        }
    }
    return std::sqrt(squares);
}

} // namespace vardel
