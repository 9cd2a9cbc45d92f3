// One sound, shared by all that play it. Its length is known from the start. Its samples are decoded in the
// background: those of short ones at once, so that they begin without delay, those of music when it is first
// played, or earlier by LoadData. Runs without sound never decode any.
#pragma once

#include "engine/data/Fields.h"

namespace engine {

enum class AudioLoadState { Unloaded, Loading, Loaded, Failed };

class AudioClip final : public Object {
    OBJECT_TYPE(AudioClip, Object)

public:
    AudioClip(std::string_view name, float seconds, std::string path = "");  // without a file: silence, for tests
    ~AudioClip() override;

    float Length() const { return length; }  // seconds
    AudioLoadState LoadState() const { return loadState; }
    bool LoadData();    // starts loading; false when it failed before
    void UnloadData();  // ends what plays it

private:
    friend class Sound;

    const std::string path;
    const float length;
    AudioLoadState loadState = AudioLoadState::Unloaded;
    unsigned buffer = 0;  // of the sound device
};

}  // namespace engine
