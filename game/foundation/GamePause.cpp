/*
 * Counts the holders of the pause: the first Acquire puts a time factor of 0 in place, and the
 * Release that brings the count back to 0 ends it.
 */
#include "game/foundation/GamePause.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"

namespace flumeway {

namespace {

struct Pause {
    int count = 0;
    engine::TimeFactor factor;
};
engine::Static<Pause> pause;

}  // namespace

bool GamePause::IsPaused() { return pause->count > 0; }
void GamePause::Acquire() {
    if (pause->count++ == 0) pause->factor = engine::TimeFactor(0);
}
void GamePause::Release() {
    if (pause->count > 0 && --pause->count == 0) pause->factor.End();
}
void GamePause::ForceRelease() {
    pause->count = 0;
    pause->factor.End();
}

}  // namespace flumeway
