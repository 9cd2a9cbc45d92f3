/*
 * Registers the component with no fields and gives its calls for audio defaults placeholder bodies
 * that store nothing.
 */
#include "game/presentation/AudioManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(AudioManager)

void AudioManager::ApplyNewUserAudioDefaults(bool, bool) { NOT_BUILT_YET(); }
void AudioManager::ApplyDefaultMasterVolume() { NOT_BUILT_YET(); }
void AudioManager::TryApplyPendingNewUserDefaultsFromLoader() { NOT_BUILT_YET(); }

}  // namespace flumeway
