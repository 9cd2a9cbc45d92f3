// What generated tracks aim at, whichever way their tubes are chosen: towards the pool within a widening corridor,
// down at a steady rate, and never the same for long.
#pragma once

#include <cstddef>

namespace flumeway::GenerationTuning {

// The corridor, seen from the start tube.
inline constexpr float ConeHalfAngleTangent = 0.36397022f;  // of 20 degrees
inline constexpr float ConeMinHalfWidth = 60;
inline constexpr float MaxHeadingDeviationDegrees = 45;

inline constexpr float TargetDescentRatio = 0.7f;  // per unit of way forward
inline constexpr float DescentBand = 80;           // less than that is too high

inline constexpr int BridgeMinElements = 1, BridgeMaxElements = 2;  // single tubes between two patterns
inline constexpr float LaneCrossClearance = 12;                     // from older track
inline constexpr float LaneOwnRunway = 40;                          // the newest part of a slide is not older track

// Scores.
inline constexpr float PatternPreferenceBonus = 50, PatternLengthBonus = 0.5f;
inline constexpr float RepeatPenalty = 35, VarietyJitter = 25, UnusedSegmentBonus = 40;
inline constexpr size_t RecentSegmentMemory = 4;  // choices that count as repeated

}  // namespace flumeway::GenerationTuning
