#include "game/ui/notifications/SequenceEffects.h"

#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"

namespace flumeway {

using namespace engine;

FIELDS(SequenceEffectConfig, minEffectValue, maxEffectValue, minSequenceLength, maxSequenceLength)
FIELDS(SequentialEffectController, _config)
FIELDS(SequenceSoundPlayer)
FIELDS(SequenceHapticsController)

float SequenceEffectConfig::GetEffectValue(int sequenceLength) const {
    return Lerp(minEffectValue, maxEffectValue,
                InverseLerp(float(minSequenceLength), float(maxSequenceLength), float(sequenceLength)));
}

void SequenceSoundPlayer::PlayEffect(float value) { SoundEffect::Play_ToasterShow(value); }

void SequenceHapticsController::PlayEffect(float value) {
    const int strength = RoundToInt(value);
    HapticManager::Apply(strength == 1   ? HapticEvent::Toaster1
                         : strength == 2 ? HapticEvent::Toaster2
                                         : HapticEvent::Toaster3);
}

}  // namespace flumeway
