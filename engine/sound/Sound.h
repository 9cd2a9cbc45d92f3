// The voices that play clips, over the sound device. Without a device they keep time all the same, so
// that "is it playing" has the same answers in headless runs. Game code uses AudioSource.
#pragma once

#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioGroup.h"

namespace engine {

struct VoiceId {
    uint32_t number = 0, generation = 0;  // generation 0: none
    bool operator==(const VoiceId&) const = default;
};

struct VoiceSettings {
    float volume = 1;
    float pitch = 1;  // also the speed
    Ref<AudioGroup> group;
    // In the world: full volume up to minDistance, silence from maxDistance on, a straight line between.
    // Clips with two channels are heard from everywhere.
    bool isPositional = false;
    Vector3 position;
    float minDistance = 1, maxDistance = 500;
};

class Sound {
public:
    static constexpr int VoiceCount = 64;

    static void OpenDevice();                            // without one: one message, and silence
    static void OpenRecording(const std::string& path);  // a WAV file hears what the game plays, in the game's time
    static void CloseDevice();
    static bool HasDevice();
    static void SetSuspended(bool value);  // while the application is in the background

    static void SetListener(Vector3 position, Quaternion rotation);
    static void SetListenerVolume(float value);

    // None when the clip is none or all voices are taken. A clip that still loads begins when it is there.
    // `start` is in seconds.
    static VoiceId Play(const Ref<AudioClip>& clip, const VoiceSettings& settings, bool loop = false, float start = 0);
    static void Change(VoiceId voice, const VoiceSettings& settings);
    static void SetLooping(VoiceId voice, bool value);
    static void SetTime(VoiceId voice, float seconds);
    static float TimeOf(VoiceId voice);
    static bool IsPlaying(VoiceId voice);
    static float AudibleVolume(VoiceId voice);  // after groups and fades; 0 when it doesn't play
    static void Stop(VoiceId voice, float fadeSeconds = 0);
    static void StopAllOf(const AudioClip& clip);

private:
    friend class AudioClip;
    static void Attach();  // to the frame
    static void RunFrame();
};

}  // namespace engine
