// Widens the player's view for a moment, and lets it rest again. Nothing happens without the view's manager.
#pragma once

namespace flumeway {

enum class AnimatedFOVType;

struct ViewPulse {
    static void Start(AnimatedFOVType type);
    static void Stop();
};

}  // namespace flumeway
