/*
 * Gives both sound calls placeholder bodies, which ignore the kind of sound passed in.
 */
#include "game/presentation/AudioLibrary.h"

#include "engine/core/Log.h"

namespace flumeway {

void AudioLibrary::PlaySFX(SFXAudioType) { NOT_BUILT_YET(); }
void AudioLibrary::PlayFromPoolSFX(SFXAudioType) { NOT_BUILT_YET(); }

}  // namespace flumeway
