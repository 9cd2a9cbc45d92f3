/*
 * Plays its clip once through the manager's audio source each time the component is enabled.
 */
#include "game/features/powerups/effects/PowerUpSound.h"

#include "engine/sound/AudioSource.h"
#include "game/features/powerups/PowerUpsManager.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpSound, clip)

void PowerUpSound::OnEnable() { PowerUpsManager::Instance()->powerUpAudioSource->PlayOneShot(clip); }

}  // namespace flumeway
