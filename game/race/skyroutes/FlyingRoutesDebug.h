// What the debug menu forces upon flight routes, in place of the remote configuration.
#pragma once

namespace flumeway {

enum class ESkyForceMode { NONE = 0, BOOSTERS = 1, OBSTACLES = 2, SHAPES = 3, ALL = 4 };

struct FlyingRoutesDebug {
    ESkyForceMode ForceMode = ESkyForceMode::NONE;
    int ShapeSizeOverride = 0;  // metres; 0: none

    bool HasMode() const { return ForceMode != ESkyForceMode::NONE; }
    bool IsForcingShapes() const { return ForceMode == ESkyForceMode::SHAPES || ForceMode == ESkyForceMode::ALL; }
    // True for SHAPES alone: ALL also forces shapes, but not on each route.
    bool IsEveryRouteShaped() const { return ForceMode == ESkyForceMode::SHAPES; }
    // An override of 12 wins over the configured size; 0 or a negative one lets the configured
    // size through.
    int GetShapeSize(int configured) const { return ShapeSizeOverride >= 1 ? ShapeSizeOverride : configured; }
    const char* GetModeName() const {
        constexpr const char* NAMES[] = {"remote config", "boosters", "obstacles", "shapes", "all"};
        const int mode = int(ForceMode);
        // NAMES follows the order of the enum's values; a number outside 0 to 4 falls back to the
        // first name.
        return NAMES[mode >= 0 && mode < 5 ? mode : 0];
    }

    static FlyingRoutesDebug& Current();
    // Assigns in place, so references taken from Current earlier stay valid.
    static void Reset() { Current() = {}; }
};

}  // namespace flumeway
