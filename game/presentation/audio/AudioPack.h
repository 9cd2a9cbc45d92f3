// Clips that stand for one sound, played in turn. The place in the list holds as long as the asset is loaded.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/sound/AudioClip.h"

namespace flumeway {

class AudioPack : public engine::DataAsset {
    OBJECT_TYPE(AudioPack, engine::DataAsset)

public:
    using Clip = engine::Ref<engine::AudioClip>;

    Clip Next(bool loop) { return Move(+1, loop); }  // at the end: from the start again, or the last one
    Clip Previous(bool loop) { return Move(-1, loop); }
    Clip GetRandom() const;  // the place stays
    Clip SelectedAudioClip() const;
    Clip DefaultAudioClip() const { return defaultAudioClip; }
    const std::vector<Clip>& Clips() const { return audioClips; }
    void Reset() { selectedAudioClipIndex = 0; }

protected:
    void OnLoaded() override { Reset(); }

private:
    Clip Move(int step, bool loop);

    Clip defaultAudioClip;
    std::vector<Clip> audioClips;
    int selectedAudioClipIndex = 0;
};

engine::Ref<engine::AudioClip> RandomClip(const std::vector<engine::Ref<engine::AudioClip>>& clips);  // none of none

}  // namespace flumeway
