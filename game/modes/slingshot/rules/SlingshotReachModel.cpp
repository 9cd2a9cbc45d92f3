/*
 * Relates the level of speed and height to the distance flown, using a short table of measured
 * points. Between the points it interpolates in a straight line, and outside them it extends a
 * slope. GetPoolDistance says how far away a level's pool is, and GetStatLevelForLastPool joins
 * the two into the stat level that the last pool asks for.
 */
#include "game/modes/slingshot/rules/SlingshotReachModel.h"

#include "game/modes/slingshot/rules/SlingshotModeConfig.h"
#include "game/race/track/CustomLevelData.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr const auto& Reaches = SlingshotReachModel::MEASURED_REACH;
constexpr size_t LastMeasured = Reaches.size() - 1;
float MeasuredLevel(size_t i) { return float(SlingshotReachModel::MEASURED_STAT_LEVELS[i]); }

}  // namespace

float SlingshotReachModel::GetPoolDistance(const SlingshotModeConfig& config, int levelIndex) {
    const int elements = config.LevelData ? int(config.LevelData->Elements.size()) : 0;
    // With 10 elements, level index 2 and 4 extra tubes per level this is (10 + 8 - 1) * 20 + 81.5
    // = 421.5.
    return float(elements + levelIndex * config.DifficultyConfig.NumExtraTubesPerLevel - 1) * TUBE_ROW_LENGTH +
           POOL_BASE_DISTANCE;
}

float SlingshotReachModel::GetSlope(size_t segment) {
    // The segment must lie below LastMeasured, as the point after it is read too. The first one
    // gives (1016.7 - 729.3) / (76 - 51), about 11.5 metres a level.
    return (Reaches[segment + 1] - Reaches[segment]) / (MeasuredLevel(segment + 1) - MeasuredLevel(segment));
}

float SlingshotReachModel::GetFlattestSlope() {
    float flattest = Infinity;
    for (size_t i = 0; i < LastMeasured; ++i) flattest = Min(flattest, GetSlope(i));
    return flattest;
}

float SlingshotReachModel::GetStatLevelForReach(float reach) {
    if (reach < Reaches[0]) return MeasuredLevel(0) - (Reaches[0] - reach) / GetSlope(0);
    for (size_t i = 0; i < LastMeasured; ++i)
        if (reach < Reaches[i + 1])
            return Lerp(MeasuredLevel(i), MeasuredLevel(i + 1), InverseLerp(Reaches[i], Reaches[i + 1], reach));
    // Past the table the flattest slope, about 10.7, is used, so the estimate asks for more levels
    // rather than fewer.
    return MeasuredLevel(LastMeasured) + (reach - Reaches[LastMeasured]) / GetFlattestSlope();
}

// The inverse of GetStatLevelForReach: both use the same segments and the same slopes outside the
// table, and must be changed together.
float SlingshotReachModel::GetMaxReach(float statLevel) {
    if (statLevel < MeasuredLevel(0)) return Reaches[0] - GetSlope(0) * (MeasuredLevel(0) - statLevel);
    for (size_t i = 0; i < LastMeasured; ++i)
        if (statLevel < MeasuredLevel(i + 1))
            return Lerp(Reaches[i], Reaches[i + 1], InverseLerp(MeasuredLevel(i), MeasuredLevel(i + 1), statLevel));
    return Reaches[LastMeasured] + GetFlattestSlope() * (statLevel - MeasuredLevel(LastMeasured));
}

int SlingshotReachModel::GetStatLevelForLastPool(const SlingshotModeConfig& config, int lastPoolLevel,
                                                 float reachShare) {
    // lastPoolLevel counts from 1 and the index from 0. Dividing by the share, which must be above
    // 0, leaves a margin: a pool at 1000 with 0.92 asks for a reach of about 1087, which is level
    // 82.
    const float reach = GetPoolDistance(config, Max(lastPoolLevel - 1, 0)) / reachShare;
    return Max(MEASURED_STAT_LEVELS[0], RoundToInt(GetStatLevelForReach(reach)));
}

int SlingshotReachModel::GetStatMaxLevel(const SlingshotModeConfig& config, int lastPoolLevel) {
    return GetStatLevelForLastPool(config, lastPoolLevel, LAST_POOL_REACH_SHARE);
}

// The larger share leaves a smaller margin, so the level is never above that of GetStatMaxLevel:
// the same pool at 1000 gives 77 here.
int SlingshotReachModel::GetCheatStatLevel(const SlingshotModeConfig& config, int lastPoolLevel) {
    return GetStatLevelForLastPool(config, lastPoolLevel, CHEAT_REACH_SHARE);
}

}  // namespace flumeway
