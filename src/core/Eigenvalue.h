#pragma once

#include <vector>

namespace vardel {

// The eigenvalues of a symmetric matrix in rising order; vectors[k] is the unit eigenvector of values[k].
struct Eigenvalue {
    std::vector<double> values;
    std::vector<std::vector<double>> vectors;
    int iterations = 0, rotations = 0;

    // Cyclic Jacobi on n * n numbers; without result when there are fewer or more.
    static Eigenvalue jacobiEigenvalue(int n, std::vector<double> matrix, int maxIterations = 100);

    double error(
        const std::vector<double> &matrix) const; // Frobenius norm of matrix * vectors - vectors * values
};

} // namespace vardel
