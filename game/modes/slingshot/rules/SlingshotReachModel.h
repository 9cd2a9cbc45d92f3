// How far a full, straight shot flies with speed and height at one level, and so which level the last pool asks for.
// tools/slingshot measures whether the flight still keeps to the table.
#pragma once

#include <array>

namespace flumeway {

class SlingshotModeConfig;

struct SlingshotReachModel {
    static constexpr float POOL_BASE_DISTANCE = 81.5f;
    static constexpr float TUBE_ROW_LENGTH = 20;
    static constexpr float LAST_POOL_REACH_SHARE = 0.92f;
    static constexpr float CHEAT_REACH_SHARE = 0.97f;
    static constexpr std::array<int, 4> MEASURED_STAT_LEVELS{51, 76, 101, 115};
    static constexpr std::array<float, 4> MEASURED_REACH{729.3f, 1016.7f, 1306.8f, 1457.2f};

    static float GetPoolDistance(const SlingshotModeConfig& config, int levelIndex);
    static float GetStatLevelForReach(float reach);
    static float GetMaxReach(float statLevel);
    static float GetSlope(size_t segment);  // metres a level
    static float GetFlattestSlope();

    static int GetStatLevelForLastPool(const SlingshotModeConfig& config, int lastPoolLevel, float reachShare);
    static int GetStatMaxLevel(const SlingshotModeConfig& config, int lastPoolLevel);
    static int GetCheatStatLevel(const SlingshotModeConfig& config, int lastPoolLevel);
};

}  // namespace flumeway
