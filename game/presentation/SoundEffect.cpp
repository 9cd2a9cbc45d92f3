/*
 * Holds the bodies of the static sound calls. They take no arguments, share no state and consist
 * of NOT_BUILT_YET() alone, so no clip is chosen here.
 */
#include "game/presentation/SoundEffect.h"

#include "engine/core/Log.h"

namespace flumeway {

void SoundEffect::Stop_SpeedBoost() { NOT_BUILT_YET(); }
void SoundEffect::Play_SpeedBoostPickup() { NOT_BUILT_YET(); }
void SoundEffect::Play_OpponentScream() { NOT_BUILT_YET(); }
void SoundEffect::Play_PlayerObstacleHitPain() { NOT_BUILT_YET(); }
void SoundEffect::Play_TouchPlayerFromBehind() { NOT_BUILT_YET(); }
void SoundEffect::Play_AIHitBehind() { NOT_BUILT_YET(); }
void SoundEffect::PlayKeySpawn() { NOT_BUILT_YET(); }

}  // namespace flumeway
