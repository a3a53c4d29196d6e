#pragma once

#include <algorithm>
#include <cmath>

namespace vardel {

// Finds the row or column of a grid whose cells measure 1. Whole numbers, so that a walk from cell to cell
// ends wherever it is; places too far off to count share the outermost cell.
inline int cellOf(double coordinate)
{
    return int(std::floor(std::clamp(coordinate, -1e9, 1e9)));
}

} // namespace vardel
