#include "game/ui/hud/CalmPlace.h"

#include "engine/core/Maths.h"

namespace flumeway {

using namespace engine;

bool CalmPlace::Advance(bool isFlying, float seconds) {
    constexpr float AfterLanding = 0.5f, BetweenPlaces = 0.25f;  // seconds
    wait = isFlying ? AfterLanding : Max(wait - seconds, 0.0f);
    if (wait > 0 || shown == actual) return false;
    shown += shown < actual ? 1 : -1;
    wait = BetweenPlaces;
    return true;
}

}  // namespace flumeway
