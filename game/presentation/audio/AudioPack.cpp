/*
 * Keeps a place in a list of clips and moves it forwards or backwards, wrapping round or stopping
 * at the ends; an empty list gives a null clip. Random choice leaves the place alone.
 */
#include "game/presentation/audio/AudioPack.h"

#include "engine/core/Maths.h"
#include "engine/core/Random.h"

namespace flumeway {

using namespace engine;

FIELDS(AudioPack, defaultAudioClip, audioClips)

Ref<AudioClip> RandomClip(const std::vector<Ref<AudioClip>>& clips) {
    return clips.empty() ? nullptr : clips[size_t(Random::Range(0, int(clips.size())))];
}

AudioPack::Clip AudioPack::Move(int step, bool loop) {
    const int count = int(audioClips.size());
    if (count == 0) return nullptr;
    const int next = selectedAudioClipIndex + step;
    // Adding count keeps a step back from 0 from going negative: of three clips, (-1 + 3) % 3 is
    // 2. Without loop the place stays at 0.
    selectedAudioClipIndex = loop ? (next + count) % count : Clamp(next, 0, count - 1);
    return SelectedAudioClip();
}

AudioPack::Clip AudioPack::GetRandom() const { return RandomClip(audioClips); }
AudioPack::Clip AudioPack::SelectedAudioClip() const {
    return size_t(selectedAudioClipIndex) < audioClips.size() ? audioClips[size_t(selectedAudioClipIndex)] : nullptr;
}

}  // namespace flumeway
