// What the manager plays: one-shots, borrowed loops, the music loop.
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/presentation/audio/AudioPack.h"
#include "game/presentation/audio/MusicDucking.h"
#include "game/race/flow/EventBus.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

// One-shots.

void AudioManager::PlayOneShot(const Clip& clip, AudioType type, float volumeScale, bool randomPitch) {
    const double now = Time::UnscaledNow();
    // recentlyPlayed is filled only when oneAudioMinTimeBetweenPlayback is above 0, so with both
    // limits at 0 nothing is refused here.
    const bool isRecent = std::find(recentlyPlayed.begin(), recentlyPlayed.end(), clip) != recentlyPlayed.end();
    // A refused call changes nothing, not even the volume. With a limit of 0.1 and the last start
    // at 5.00, a call at 5.05 is dropped and one at 5.20 passes unless its clip is recent.
    if (now - lastPlaybackTime < allAudioMinTimeBetweenPlayback || isRecent) return;
    lastPlaybackTime = now;
    const float pitch = randomPitch ? Random::Range(0.9f, 1.1f) : 1.0f;
    if (type == AudioType::SFX) {
        sfxVolume = volumeScale;
        UpdateVolumes();
        if (SFXAudioSource) {
            SFXAudioSource->SetPitch(pitch);
            SFXAudioSource->PlayOneShot(clip);
            MusicDucking::NoteEffect(clip);
        }
    } else {
        musicVolume = volumeScale;
        UpdateVolumes();
        if (MusicAudioSource) {
            // Looping ends here, so ResumePlayback() does not start this clip again after an
            // interruption.
            MusicAudioSource->SetLooping(false);
            MusicAudioSource->SetClip(clip);
            MusicAudioSource->SetPitch(pitch);
            MusicAudioSource->Play();
        }
    }
    if (oneAudioMinTimeBetweenPlayback > 0 && IsActiveAndEnabled())
        StartRoutine(RememberClip(clip, oneAudioMinTimeBetweenPlayback));
}

void AudioManager::PlayOneShot(const Clip& clip, AudioType type, bool randomPitch) {
    PlayOneShot(clip, type, type == AudioType::SFX ? sfxVolume : musicVolume, randomPitch);
}

// Takes the clip by value, as the routine outlives the call that started it. Only one entry is
// erased after the wait, so another of the same clip still blocks until its own time is up.
Routine AudioManager::RememberClip(Clip clip, float seconds) {
    recentlyPlayed.push_back(clip);
    co_await RealSeconds(seconds);
    const auto found = std::find(recentlyPlayed.begin(), recentlyPlayed.end(), clip);
    if (found != recentlyPlayed.end()) recentlyPlayed.erase(found);
}

void AudioManager::PlayAudioPack(Ref<AudioPack> pack, AudioType type) { StartRoutine(PlayPack(pack, type)); }

Routine AudioManager::PlayPack(Ref<AudioPack> pack, AudioType type) {
    const Clip clip = pack ? pack->Next(true) : nullptr;
    PlayOneShot(clip, type, false);
    co_await RealSeconds((clip ? clip->Length() : 0) + 1);
}

// Looping effects.

int AudioManager::AcquireLoop(const LoopChannelPool::Owner& owner, EAudioBus bus) {
    return loopPool ? loopPool->Acquire(owner, bus) : LoopChannelPool::INVALID_SLOT;
}
void AudioManager::PlayLoop(int slotId, const Clip& clip, float volume, float pitch) {
    if (loopPool) loopPool->Play(slotId, clip, volume, pitch);
}
void AudioManager::SetLoopVolume(int slotId, float volume) {
    if (loopPool) loopPool->SetVolume(slotId, volume);
}
void AudioManager::SetLoopPitch(int slotId, float pitch) {
    if (loopPool) loopPool->SetPitch(slotId, pitch);
}
void AudioManager::StopLoop(int slotId) {
    if (loopPool) loopPool->Stop(slotId);
}
bool AudioManager::IsLoopPlaying(int slotId) const { return loopPool && loopPool->IsPlaying(slotId); }
bool AudioManager::IsLoopOwnedBy(int slotId, const LoopChannelPool::Owner& owner) const {
    return loopPool && loopPool->IsOwnedBy(slotId, owner);
}
void AudioManager::ResumeLoopIfNeeded(int slotId) {
    if (loopPool) loopPool->ResumeIfNeeded(slotId);
}
void AudioManager::ReleaseLoop(int slotId) {
    if (loopPool) loopPool->Release(slotId);
}
void AudioManager::StopGameplayAudio() {
    if (loopPool) loopPool->StopAll();
    EventBus::OnGameplayAudioStop.Raise();
}

// The music loop.

bool AudioManager::IsLoopingMusic(const Clip& clip) const {
    const AudioSource* const music = MusicAudioSource.Get();
    // A one-shot of the same clip does not count, as PlayOneShot() turns looping off.
    return music && clip && music->IsPlaying() && music->IsLooping() && music->Clip() == clip;
}

void AudioManager::PlayMusicLoop(const Clip& clip, float volumeScale, bool resumeIfInterrupted) {
    if (MusicMuted || !MusicAudioSource || !clip) return;
    // Comes first: a fade still running would overwrite the new volume on its next step and in the
    // end stop the new loop.
    CancelMusicLoopFade();
    SetMusicLoopVolumeScale(volumeScale);
    // With resumeIfInterrupted false, a clip that loops already plays on and only its volume
    // changes.
    if (resumeIfInterrupted || !IsLoopingMusic(clip)) {
        AudioSource& music = *MusicAudioSource;
        music.Stop();
        music.SetLooping(true);
        music.SetClip(clip);
        music.SetPitch(1);
        music.Play();
    }
    ApplyMutes();
}

void AudioManager::ForceRestartMusicLoop(const Clip& clip, float volumeScale) {
    // Checked before stopping: PlayMusicLoop() would refuse as well, and the loop running silently
    // would be lost.
    if (MusicMuted) return;
    StopMusicLoop();
    PlayMusicLoop(clip, volumeScale, false);
}

void AudioManager::StopMusicLoop() {
    CancelMusicLoopFade();
    if (!MusicAudioSource) return;
    MusicAudioSource->Stop();
    // Without a clip ResumePlayback() has nothing to start when the game comes back to the
    // foreground.
    MusicAudioSource->SetClip(nullptr);
}

void AudioManager::FadeOutAndStopMusicLoop(float seconds) {
    if (seconds <= 0 || !MusicAudioSource || !MusicAudioSource->IsPlaying() || !MusicAudioSource->IsLooping())
        return StopMusicLoop();
    isMusicLoopFading = true;
    // The higher number makes a fade already running end itself, so two never work on musicVolume
    // together.
    FadeMusicLoop(seconds, ++musicFadeGeneration, CancelToken::LifeOf(*this));
}

void AudioManager::CancelMusicLoopFade() {
    isMusicLoopFading = false;
    ++musicFadeGeneration;
}

Task<> AudioManager::FadeMusicLoop(float seconds, int generation, CancelToken) {
    const float start = musicVolume;
    for (float elapsed = 0; elapsed < seconds;) {
        // Unscaled time, so the fade goes on while game time is slowed or stopped. From 0.8 over 2
        // seconds, the scale is 0.6 after 0.5 seconds and 0 at the end.
        elapsed += Time::UnscaledDelta();
        SetMusicLoopVolumeScale(start * (1 - Clamp01(elapsed / seconds)));
        co_await NextFrame();
        // Checked right after the wait, before the volume is touched again; by then another loop
        // may have begun with its own.
        if (generation != musicFadeGeneration) co_return;
    }
    StopMusicLoop();
    // After the stop, so the jump back to the old volume is not heard.
    SetMusicLoopVolumeScale(start);  // for the next one
}

}  // namespace flumeway
