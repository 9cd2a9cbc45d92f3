/*
 * Ends an effect with the player's race: on enabling, DisablePowerUp is tied to the four events
 * that RaceEnds lists.
 */
#include "game/features/powerups/effects/Powerup.h"

#include "game/race/flow/EventBus.h"

namespace flumeway {

using namespace engine;

FIELDS(Powerup)

std::array<Event<>*, 4> Powerup::RaceEnds() {
    return {&EventBus::OnFinishJumpStart, &EventBus::OnEnterPool, &EventBus::OnGameCompleted, &EventBus::OnDie};
}

void Powerup::OnEnable() {
    for (Event<>* const end : RaceEnds()) Listen(*end, &Powerup::DisablePowerUp);
}

}  // namespace flumeway
