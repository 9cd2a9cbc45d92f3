// All that the game sounds goes through here: single effects, looping ones, the music, and what the player switched
// off. Muting turns the mixer's groups down; what plays runs on silently.
#pragma once

#include "engine/sound/AudioSource.h"
#include "game/foundation/SingletonMB.h"
#include "game/presentation/audio/LoopChannelPool.h"
#include "game/presentation/audio/MusicLoopService.h"

namespace flumeway {

class AudioPack;

class AudioManager : public SingletonMB<AudioManager> {
    COMPONENT_TYPE(AudioManager, SingletonMB<AudioManager>)

public:
    enum class AudioType { Music = 0, SFX = 1 };
    using Clip = engine::Ref<engine::AudioClip>;

    // From the scene.
    engine::Ref<engine::AudioSource> MusicAudioSource, SFXAudioSource;
    engine::Ref<engine::AudioMixer> mixer;
    engine::Ref<engine::AudioGroup> BusMusic, BusSfx, BusAmbient;
    LoopChannelPool::Sources loopSources;  // eight, or there are no loops
    MusicLoopConfig musicLoops;
    // Seconds in which no second one-shot begins, and none of the same clip. 0: no such rule.
    float allAudioMinTimeBetweenPlayback = 0, oneAudioMinTimeBetweenPlayback = 0;

    bool IsInitialized() const { return isInitialized; }
    engine::Event<> onInitialized;

    // What the player chose, kept in the preference store.
    bool IsMusicMuted() const { return MusicMuted; }
    bool IsSfxMuted() const { return SfxMuted; }
    bool IsMusicEnabled() const { return !MusicMuted; }
    bool IsSfxEnabled() const { return !SfxMuted; }
    void SetMusicEnabled(bool enabled);  // also brings back the music that is due
    void SetSfxEnabled(bool enabled) { SetBusMuted(EAudioBus::Sfx, !enabled); }
    void SetBusMuted(EAudioBus bus, bool muted);
    void Mute(AudioType type);
    void UnMute(AudioType type);
    void ToggleMute(AudioType type);
    void MuteMusic() { Mute(AudioType::Music); }  // these for buttons
    void UnMuteMusic() { UnMute(AudioType::Music); }
    void MuteSFX() { Mute(AudioType::SFX); }
    void UnMuteSFX() { UnMute(AudioType::SFX); }

    // Linear, 0 to 1.
    float MasterVolume() const { return masterVolume; }
    void SetMasterVolume(float value);
    float MusicLoopVolumeScale() const { return musicVolume; }
    void SetMusicLoopVolumeScale(float value);
    static float VolumeLinearToDb(float linear);

    // Once, over what plays already. The scale stays for later effects that come without one. Music takes the place of
    // what played.
    void PlayOneShot(const Clip& clip, AudioType type, float volumeScale, bool randomPitch);
    void PlayOneShot(const Clip& clip, AudioType type, bool randomPitch);
    void PlayOneShotSFX(const Clip& clip) { PlayOneShot(clip, AudioType::SFX, false); }
    void PlayOneShotSFXWithRandomPitch(const Clip& clip) { PlayOneShot(clip, AudioType::SFX, true); }
    void PlayOneShotMusic(const Clip& clip) { PlayOneShot(clip, AudioType::Music, false); }
    void PlayAudioPack(engine::Ref<AudioPack> pack, AudioType type);  // its next clip

    // Looping effects; LoopChannelPool.h says more.
    int AcquireLoop(const LoopChannelPool::Owner& owner, EAudioBus bus);
    void PlayLoop(int slotId, const Clip& clip, float volume, float pitch);
    void SetLoopVolume(int slotId, float volume);
    void SetLoopPitch(int slotId, float pitch);
    void StopLoop(int slotId);
    bool IsLoopPlaying(int slotId) const;
    bool IsLoopOwnedBy(int slotId, const LoopChannelPool::Owner& owner) const;
    void ResumeLoopIfNeeded(int slotId);
    void ReleaseLoop(int slotId);
    void StopGameplayAudio();  // at the end of a race: all loops, and OnGameplayAudioStop

    // The music loop. Music that is muted does not begin.
    void PlayMusicLoop(const Clip& clip, float volumeScale,
                       bool resumeIfInterrupted);  // goes on where it plays already
    void ForceRestartMusicLoop(const Clip& clip, float volumeScale);
    void StopMusicLoop();
    void FadeOutAndStopMusicLoop(float seconds);
    void CancelMusicLoopFade();
    bool IsMusicLoopFading() const { return isMusicLoopFading; }
    bool IsLoopingMusic(const Clip& clip) const;

    // The boot's.
    static void ApplyNewUserAudioDefaults(bool musicDefaultOn, bool sfxDefaultOn);  // for the first launch
    void TryApplyPendingNewUserDefaultsFromLoader() { TryApplyPendingNewUserDefaults(); }
    void ApplyDefaultMasterVolume();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationFocus(bool focused) override;

private:
    void ReadSwitches();
    void SaveSwitches() const;
    void RouteSources();
    void ApplyMutes();
    void UpdateVolumes();
    void ResumePlayback();
    void TryApplyPendingNewUserDefaults();
    engine::Routine RememberClip(Clip clip, float seconds);
    engine::Routine PlayPack(engine::Ref<AudioPack> pack, AudioType type);
    engine::Task<> FadeMusicLoop(float seconds, int generation, engine::CancelToken life);

    std::optional<LoopChannelPool> loopPool;
    std::unique_ptr<MusicLoopService> musicService;
    float masterVolume = 1, musicVolume = 0.8f, sfxVolume = 1;
    int musicFadeGeneration = 0;  // a fade of an older one ends itself
    bool isMusicLoopFading = false, MusicMuted = false, SfxMuted = false, isInitialized = false;
    std::vector<Clip> recentlyPlayed;  // a clip may stand in it more than once
    double lastPlaybackTime = 0;
};

}  // namespace flumeway
