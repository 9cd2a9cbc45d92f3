// Makes all riders faster or slower by a percentage, for a test of the game's pace.
#pragma once

#include <optional>

namespace flumeway {

class VelocityPercentageScale {
public:
    static int GetConfigPercentage();
    static int GetEffectivePercentage();
    static float GetMultiplier();  // 0.5 to 2
    static float ScaleSlideSpeed(float speed) { return speed * GetMultiplier(); }
    static float ScaleHorizontalSpeed(float speed) { return speed * GetMultiplier(); }

    // For the debug menu: in place of the configured one.
    static std::optional<int> DebugOverridePercentage();
    static void SetDebugOverridePercentage(std::optional<int> percentage);
    static void ClearDebugOverride() { SetDebugOverridePercentage({}); }
};

}  // namespace flumeway
