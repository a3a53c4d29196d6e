#pragma once

#include "model/outline/OutlineElements.h"

// How near is near, in centimetres. Counters are measured and drawn by hand: ends miss their corners, and
// sides in common lie beside each other. Ends closer than kMeets are in one place for all parts of the
// program.
namespace vardel {

inline constexpr float kSamePlace = geometry::kReasonableEqualityTolerance; // but for rounding
inline constexpr float kTouches = geometry::kOneSixtyFourthInch; // an end, the line on which it lies
inline constexpr float kCovers = geometry::kOneThirtySecondInch; // a line, one that lies on it as a whole
inline constexpr float kNearlyMeets = 2 * kMeets; // what misses a place that it shares with another
inline constexpr float kWidestGap = geometry::kOneQuarterInch; // between ends or sides that belong together
inline constexpr float kBothMiss = 2 * kWidestGap; // two, each that far from where they belong together
inline constexpr float kFarthestCorner = geometry::kOneInch; // from the ends of its sides
inline constexpr float kSeamReach = geometry::kOneInch; // from a seam's end: a common radius of corners

inline constexpr float kShortestLine = 0.03f; // that is no point, in cutouts of very many lines
inline constexpr float kShortestPart = 2 * kMeets; // into which a side is split
inline constexpr float kLongSide = geometry::kOneInch; // one that is no part of a small rounding
inline constexpr float kShortestWayAround = 4 * kWidestGap; // a piece
inline constexpr float kBlade = geometry::kOneEighthInch; // of a saw: narrower strips and holes vanish
inline constexpr float kLargestDrill = geometry::kOneInch; // its radius

} // namespace vardel
