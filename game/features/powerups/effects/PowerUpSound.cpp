#include "game/features/powerups/effects/PowerUpSound.h"

#include "game/presentation/audio/AudioManager.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpSound, clip)

void PowerUpSound::OnEnable() { AudioManager::Instance()->PlayOneShotSFX(clip); }

}  // namespace flumeway
