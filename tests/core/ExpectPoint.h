#pragma once

#include "core/Point.h"

#include <gtest/gtest.h>

namespace vardel {

inline void PrintTo(Point point, std::ostream *out)
{
    *out << "(" << point.x << ", " << point.y << ")";
}

// Both missing, or at most the tolerance apart on each axis.
inline testing::AssertionResult samePoint(Point actual, Point expected, float tolerance = 1e-4f)
{
    const bool same = expected.isValid()
        ? std::abs(actual.x - expected.x) <= tolerance && std::abs(actual.y - expected.y) <= tolerance
        : !actual.isValid();
    return (same ? testing::AssertionSuccess() : testing::AssertionFailure())
        << testing::PrintToString(actual) << " instead of " << testing::PrintToString(expected);
}

} // namespace vardel
