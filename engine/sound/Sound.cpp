#include "engine/sound/Sound.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/sound/SoundDevice.h"

namespace engine {
namespace {

static_assert(Sound::VoiceCount == SoundDevice::VoiceCount);

// A sound that ends in the middle of a wave clicks: this long it fades at the least.
constexpr float ShortestFade = 0.03f;

// Equal waves that begin together add up: five coins in one frame would be 14 dB louder than one. Within this
// many seconds only the loudest of them is heard.
constexpr double Together = 0.05;

struct Voice {
    enum class Stage : uint8_t { Free, Waiting, Playing, Fading };
    Stage stage = Stage::Free;
    bool isLooping = false, isNew = false;  // new: it began within this frame
    bool isDrowned = false;                 // by an equal one that began together with it
    uint32_t generation = 0;
    double began = 0;  // in the time of frames
    Ref<AudioClip> clip;
    VoiceSettings settings;
    float time = 0;                // seconds into the clip
    float fade = 1, fadeStep = 0;  // step: for each second
    SoundDevice::State sent;
};

struct Voices {
    Voice all[Sound::VoiceCount];
    int last = 0;             // the next search begins behind it, so that a voice that just ended may ring out
    bool isAttached = false;  // to the frame
    float listenerVolume = 1;
    Vector3 listenerPosition;
    Quaternion listenerRotation;

    ~Voices() {
        for (int i = 0; i < Sound::VoiceCount; ++i) SoundDevice::Stop(i);
    }

    // Null when it stopped or fades.
    Voice* Find(VoiceId id) {
        if (id.generation == 0 || id.number >= Sound::VoiceCount) return nullptr;
        Voice& voice = all[id.number];
        const bool sounds = voice.stage == Voice::Stage::Waiting || voice.stage == Voice::Stage::Playing;
        return sounds && voice.generation == id.generation ? &voice : nullptr;
    }
    Voice* FindEqual(const Ref<AudioClip>& clip) {
        for (Voice& voice : all) {
            const bool sounds = voice.stage == Voice::Stage::Waiting || voice.stage == Voice::Stage::Playing;
            if (!sounds || voice.isLooping || voice.isDrowned || !(voice.clip == clip)) continue;
            if (Time::UnscaledNow() - voice.began < Together) return &voice;
        }
        return nullptr;
    }
    // Without a free one, one that nobody hears gives way.
    int FindFree() const {
        int drowned = -1;
        for (int i = 1; i <= Sound::VoiceCount; ++i) {
            const int number = (last + i) % Sound::VoiceCount;
            if (all[number].stage == Voice::Stage::Free) return number;
            if (all[number].isDrowned) drowned = number;
        }
        return drowned;
    }
};
Static<Voices> voices;

int NumberOf(const Voice& voice) { return int(&voice - voices->all); }

SoundDevice::State StateOf(const Voice& voice) {
    const VoiceSettings& settings = voice.settings;
    const float full = Max(settings.volume, 0.0f) * voice.fade * (settings.group ? settings.group->Gain() : 1.0f);
    const float gain = voice.isDrowned ? 0 : full;
    return {gain, settings.pitch, settings.isPositional, settings.position, settings.minDistance, settings.maxDistance};
}

void Send(Voice& voice) {
    const SoundDevice::State state = StateOf(voice);
    if (state == voice.sent) return;
    voice.sent = state;
    SoundDevice::Change(NumberOf(voice), state);
}

void Free(Voice& voice) {
    voice.stage = Voice::Stage::Free;
    voice.clip = nullptr;
    voice.settings = {};
}

void SendListener() {
    SoundDevice::SetListener(voices->listenerPosition, voices->listenerRotation, voices->listenerVolume);
}

}  // namespace

void Sound::OpenDevice() {
    if (SoundDevice::Open()) SendListener();
    else Log::Warning("No sound device: the game runs silently");
}
void Sound::OpenRecording(const std::string& path) {
    if (!SoundDevice::OpenRecording(path)) return Log::Error("Sound cannot be recorded here");
    SendListener();
    Attach();
}
void Sound::CloseDevice() { SoundDevice::Close(); }
bool Sound::HasDevice() { return SoundDevice::IsOpen(); }
void Sound::SetSuspended(bool value) { SoundDevice::Suspend(value); }

void Sound::SetListener(Vector3 position, Quaternion rotation) {
    voices->listenerPosition = position;
    voices->listenerRotation = rotation;
    SendListener();
}
void Sound::SetListenerVolume(float value) {
    voices->listenerVolume = Clamp01(value);
    SendListener();
}

void Sound::Attach() {
    if (!std::exchange(voices->isAttached, true)) Loop::Ended().Add(&Sound::RunFrame);
}

VoiceId Sound::Play(const Ref<AudioClip>& clip, const VoiceSettings& settings, bool isLooping, float start) {
    const int number = clip && clip->LoadData() ? voices->FindFree() : -1;
    if (number < 0) return {};
    Attach();
    voices->last = number;
    Voice& voice = voices->all[number];
    Voice* const equal = isLooping ? nullptr : voices->FindEqual(clip);
    voice = {.stage = Voice::Stage::Waiting,
             .isLooping = isLooping,
             .isNew = true,
             .generation = voice.generation + 1,
             .began = Time::UnscaledNow(),
             .clip = clip,
             .settings = settings,
             .time = Clamp(start, 0.0f, clip->Length())};
    if (equal) (StateOf(voice).gain > StateOf(*equal).gain ? *equal : voice).isDrowned = true;
    if (clip->LoadState() == AudioLoadState::Loaded) {
        voice.stage = Voice::Stage::Playing;
        voice.sent = StateOf(voice);
        SoundDevice::Start(number, clip->buffer, isLooping, voice.time, voice.sent);
    }
    Log::Debug("{0:F2} s: sound {1}, volume {2:F2}{3}", Time::UnscaledNow(), clip->Name(), StateOf(voice).gain,
               isLooping ? ", looping" : "");
    return {uint32_t(number), voice.generation};
}

void Sound::Change(VoiceId id, const VoiceSettings& settings) {
    if (Voice* voice = voices->Find(id)) voice->settings = settings;  // sent at the end of the frame
}

void Sound::SetLooping(VoiceId id, bool value) {
    Voice* voice = voices->Find(id);
    if (!voice) return;
    voice->isLooping = value;
    SoundDevice::SetLooping(NumberOf(*voice), value);
}

void Sound::SetTime(VoiceId id, float seconds) {
    Voice* voice = voices->Find(id);
    if (!voice) return;
    voice->time = Clamp(seconds, 0.0f, voice->clip->Length());
    SoundDevice::SetTime(NumberOf(*voice), voice->time);
}

float Sound::TimeOf(VoiceId id) {
    const Voice* voice = voices->Find(id);
    return voice ? voice->time : 0;
}

bool Sound::IsPlaying(VoiceId id) { return voices->Find(id) != nullptr; }

float Sound::AudibleVolume(VoiceId id) {
    const Voice* voice = voices->Find(id);
    return voice && voice->stage == Voice::Stage::Playing ? StateOf(*voice).gain * voices->listenerVolume : 0;
}

void Sound::Stop(VoiceId id, float fadeSeconds) {
    Voice* voice = voices->Find(id);
    if (!voice) return;
    if (voice->stage == Voice::Stage::Waiting) return Free(*voice);
    voice->stage = Voice::Stage::Fading;
    voice->fadeStep = 1 / Max(fadeSeconds, ShortestFade);
}

void Sound::StopAllOf(const AudioClip& clip) {
    for (Voice& voice : voices->all) {
        if (voice.stage == Voice::Stage::Free || voice.clip.Get() != &clip) continue;
        SoundDevice::Stop(NumberOf(voice));
        Free(voice);
    }
}

void Sound::RunFrame() {
    const float seconds = Time::UnscaledDelta();
    for (Voice& voice : voices->all) {
        if (voice.stage == Voice::Stage::Free) continue;
        const bool isNew = std::exchange(voice.isNew, false);
        const int number = NumberOf(voice);
        if (!voice.clip || voice.clip->LoadState() == AudioLoadState::Failed) {
            SoundDevice::Stop(number);
            Free(voice);
            continue;
        }
        if (voice.stage == Voice::Stage::Waiting) {
            if (voice.clip->LoadState() != AudioLoadState::Loaded) continue;
            voice.stage = Voice::Stage::Playing;
            voice.sent = StateOf(voice);
            SoundDevice::Start(number, voice.clip->buffer, voice.isLooping, voice.time, voice.sent);
            continue;
        }
        if (!isNew) voice.time += seconds * voice.settings.pitch;
        const float length = voice.clip->Length();
        if (voice.time >= length) {
            if (!voice.isLooping || length <= 0) {
                Free(voice);  // the device plays the last samples to their end
                continue;
            }
            voice.time = Repeat(voice.time, length);
        }
        if (voice.stage == Voice::Stage::Fading) {
            if (voice.fade <= 0) {  // was silent for a whole frame
                SoundDevice::Stop(number);
                Free(voice);
                continue;
            }
            voice.fade = Max(0.0f, voice.fade - voice.fadeStep * seconds);
        }
        Send(voice);
    }
    SoundDevice::Record(seconds);
}

}  // namespace engine
