#include "game/ui/hud/CalmPlace.h"

#include "engine/core/Maths.h"

namespace flumeway {

using namespace engine;

bool CalmPlace::Advance(float seconds) {
    constexpr float BetweenPlaces = 0.25f, BeforeLeap = 2;  // seconds
    constexpr float LongWay = 1;  // seconds among all places ahead: who leads reads no 20 for long
    constexpr int PassedAtOnce = 2;
    const bool isLeap = Abs(actual - shown) > PassedAtOnce;
    lasted = isLeap ? lasted + seconds : 0;
    wait = Max(wait - seconds, 0.0f);
    if (wait > 0 || shown == actual || (isLeap && lasted < BeforeLeap)) return false;
    wait = Min(BetweenPlaces, LongWay / float(Abs(actual - shown)));
    shown += shown < actual ? 1 : -1;
    return true;
}

}  // namespace flumeway
