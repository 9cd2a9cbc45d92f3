#include "engine/sound/AudioSource.h"

namespace engine {

FIELDS(AudioSource, clip, group, volume, pitch, loop, mute, playOnEnable, positional, minDistance, maxDistance)
FIELDS(AudioListener)

void AudioSource::Play() {
    Sound::Stop(voice);
    voice = {};
    if (IsActiveAndEnabled()) voice = Sound::Play(clip, Settings(1), loop, startTime);
    startTime = 0;
}

void AudioSource::Stop(float fadeSeconds) {
    Sound::Stop(voice, fadeSeconds);
    for (const OneShot& oneShot : oneShots) Sound::Stop(oneShot.voice, fadeSeconds);
    oneShots.clear();
    startTime = 0;
}

void AudioSource::PlayOneShot(const Ref<AudioClip>& oneShot, float volumeScale) {
    std::erase_if(oneShots, [](const OneShot& other) { return !Sound::IsPlaying(other.voice); });
    if (!IsActiveAndEnabled()) return;
    const VoiceId started = Sound::Play(oneShot, Settings(volumeScale));
    if (started.generation) oneShots.push_back({started, volumeScale});
}

void AudioSource::SetClip(const Ref<AudioClip>& value) {
    if (!(clip == value)) Sound::Stop(voice);
    clip = value;
}
void AudioSource::SetLooping(bool value) {
    loop = value;
    Sound::SetLooping(voice, value);
}
void AudioSource::SetVolume(float value) {
    volume = Clamp01(value);
    Apply();
}
void AudioSource::SetPitch(float value) {
    pitch = value;
    Apply();
}
void AudioSource::SetMuted(bool value) {
    mute = value;
    Apply();
}
void AudioSource::SetGroup(const Ref<AudioGroup>& value) {
    group = value;
    Apply();
}
void AudioSource::SetTime(float seconds) {
    if (IsPlaying()) Sound::SetTime(voice, seconds);
    else startTime = seconds;
}
void AudioSource::SetPositional(float newMinDistance, float newMaxDistance) {
    positional = true;
    minDistance = newMinDistance;
    maxDistance = newMaxDistance;
    Apply();
}

VoiceSettings AudioSource::Settings(float volumeScale) const {
    return {.volume = mute ? 0 : volume * volumeScale,
            .pitch = pitch,
            .group = group,
            .isPositional = positional,
            .position = positional ? Owner().Position() : Vector3::Zero(),
            .minDistance = minDistance,
            .maxDistance = maxDistance};
}

void AudioSource::Apply() {
    Sound::Change(voice, Settings(1));
    for (const OneShot& oneShot : oneShots) Sound::Change(oneShot.voice, Settings(oneShot.volumeScale));
}

void AudioSource::OnEnable() {
    if (playOnEnable) Play();
}
void AudioSource::OnDisable() { Stop(); }
void AudioSource::OnLateFrame() {
    if (positional) Apply();
}
void AudioSource::OnFieldsRead() { Apply(); }

void AudioListener::OnLateFrame() { Sound::SetListener(Owner().Position(), Owner().Rotation()); }

}  // namespace engine
