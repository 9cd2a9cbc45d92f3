#include "game/ui/hud/CalmPlace.h"

#include "engine/core/Maths.h"

namespace flumeway {

using namespace engine;

bool CalmPlace::Advance(bool isFlying, float seconds) {
    constexpr float AfterLanding = 0.5f, BetweenPlaces = 0.25f, BeforeLeap = 2;  // seconds
    constexpr int PassedAtOnce = 3;
    wait = isFlying ? AfterLanding : Max(wait - seconds, 0.0f);
    const bool isLeap = Abs(actual - shown) > PassedAtOnce;
    lasted = isLeap ? lasted + seconds : 0;
    if (wait > 0 || shown == actual || (isLeap && lasted < BeforeLeap)) return false;
    shown += shown < actual ? 1 : -1;
    wait = BetweenPlaces;
    return true;
}

}  // namespace flumeway
