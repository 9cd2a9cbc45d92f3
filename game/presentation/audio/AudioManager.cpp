// The manager's life, the player's switches, and the mixer. AudioManagerPlayback.cpp plays.
#include "game/presentation/audio/AudioManager.h"

#include "engine/data/Preferences.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/race/flow/phases/DataManager.h"

namespace flumeway {

using namespace engine;

FIELDS(AudioManager, MusicAudioSource, SFXAudioSource, mixer, BusMusic, BusSfx, BusAmbient, loopSources, musicLoops,
       allAudioMinTimeBetweenPlayback, oneAudioMinTimeBetweenPlayback)
METHODS(AudioManager, MuteMusic, UnMuteMusic, MuteSFX, UnMuteSFX)

namespace {

constexpr std::string_view PREF_SFX_MUTED = "SFXMuted", PREF_MUSIC_MUTED = "MusicMuted",
                           PREF_MIGRATED = "AudioPrefsMigratedV1";
constexpr std::string_view PREF_LEGACY_SFX_ACTIVE = "SFXActive", PREF_LEGACY_MUSIC_ACTIVE = "MusicActive";
constexpr std::string_view MIXER_PARAM_MUTE_MUSIC = "MuteMusic", MIXER_PARAM_MUTE_SFX = "MuteSfx",
                           MIXER_PARAM_MUTE_AMB = "MuteAmb", MIXER_PARAM_MASTER_VOLUME = "MasterVolume";
constexpr float MIXER_UNMUTED_DB = 0, MIXER_MUTED_DB = -81, DEFAULT_MASTER_VOLUME = 0.75f;

// What a first launch begins with, until there is a manager to take it.
Static<std::optional<bool>> pendingMusicDefault, pendingSfxDefault;

}  // namespace

void AudioManager::OnCreate() {
    SingletonMB::OnCreate();
    // A duplicate stops here: isInitialized stays false and it has neither pool nor service, which
    // the later callbacks check.
    if (IsDuplicateInstance()) return;
    ApplyDefaultMasterVolume();
    ReadSwitches();
    RouteSources();
    if (MusicAudioSource) {
        // The player's switch works on the mixer's groups; a source muted by itself would stay
        // silent whatever the switch says.
        MusicAudioSource->SetMuted(false);
        MusicAudioSource->SetPlayOnEnable(false);
    }
    if (SFXAudioSource) SFXAudioSource->SetMuted(false);
    ApplyMutes();
    // With any other number of sources the pool stays empty: AcquireLoop() then gives INVALID_SLOT
    // and the other loop calls do nothing.
    if (loopSources.size() == LoopChannelPool::LOOP_SLOT_COUNT) loopPool.emplace(loopSources, BusSfx, BusAmbient);
    isInitialized = true;
    // Listeners run before musicService exists, so one that switches the music on changes the
    // setting but resumes nothing through the service.
    onInitialized.Raise();
    musicService = std::make_unique<MusicLoopService>(*this, musicLoops);
    musicService->Bind();
    // Last, since it needs isInitialized, and SetMusicEnabled() needs the service to bring back
    // music.
    TryApplyPendingNewUserDefaults();
}

void AudioManager::OnStart() {
    ApplyDefaultMasterVolume();
    if (loopPool) loopPool->ResumeAll();  // what was asked for while the sources below still slept
}

void AudioManager::OnDestroy() {
    if (musicService) musicService->Unbind();
}

void AudioManager::OnApplicationPause(bool paused) {
    if (!paused) ResumePlayback();
}
void AudioManager::OnApplicationFocus(bool focused) {
    if (focused) ResumePlayback();
}

// The system may have taken the sound away meanwhile.
void AudioManager::ResumePlayback() {
    if (!isInitialized) return;
    RouteSources();
    ApplyMutes();
    ApplyDefaultMasterVolume();
    UpdateVolumes();
    AudioSource* const music = MusicAudioSource.Get();
    // Only a loop is started again. A music one-shot that was cut off stays off, and muted music
    // waits for SetMusicEnabled().
    if (music && !MusicMuted && music->Clip() && music->IsLooping() && !music->IsPlaying()) music->Play();
    if (loopPool) loopPool->ResumeAll();
}

// The player's switches.

void AudioManager::ReadSwitches() {
    if (Preferences::GetInt(PREF_MIGRATED) == 1) {
        MusicMuted = Preferences::GetInt(PREF_MUSIC_MUTED) == 1;
        SfxMuted = Preferences::GetInt(PREF_SFX_MUTED) == 1;
        return;
    }
    // Older versions kept the opposite, and their switch for effects also silenced the music.
    const auto isOff = [](std::string_view legacy, std::string_view muted) {
        // An old key wins where it exists, and 0 in it means off. Otherwise a muted key of 1
        // counts, and -1 stands for none stored.
        return Preferences::Has(legacy) ? Preferences::GetInt(legacy) == 0 : Preferences::GetInt(muted, -1) == 1;
    };
    // Read before the old keys are deleted. With SFXActive 0 and MusicActive 1, isOff() gives
    // false for the music, yet wasAllOff mutes both.
    const bool wasAllOff = Preferences::Has(PREF_LEGACY_SFX_ACTIVE) && Preferences::GetInt(PREF_LEGACY_SFX_ACTIVE) == 0;
    SfxMuted = isOff(PREF_LEGACY_SFX_ACTIVE, PREF_SFX_MUTED);
    MusicMuted = wasAllOff || isOff(PREF_LEGACY_MUSIC_ACTIVE, PREF_MUSIC_MUTED);
    Preferences::SetInt(PREF_MIGRATED, 1);
    Preferences::Delete(PREF_LEGACY_SFX_ACTIVE);
    Preferences::Delete(PREF_LEGACY_MUSIC_ACTIVE);
    SaveSwitches();
}

void AudioManager::SaveSwitches() const {
    Preferences::SetInt(PREF_SFX_MUTED, SfxMuted);
    Preferences::SetInt(PREF_MUSIC_MUTED, MusicMuted);
    PlayerPrefsFlush::RequestFlush();
}

// Any bus but Music shares the effects switch. The choice reaches the mixer at once and is stored
// with a flush request.
void AudioManager::SetBusMuted(EAudioBus bus, bool muted) {
    (bus == EAudioBus::Music ? MusicMuted : SfxMuted) = muted;
    ApplyMutes();
    SaveSwitches();
}

void AudioManager::SetMusicEnabled(bool enabled) {
    // Read before the switch changes. Music asked for while muted did not begin, so the change
    // from muted to enabled is when the service must try it again.
    const bool wasMuted = MusicMuted;
    SetBusMuted(EAudioBus::Music, !enabled);
    if (wasMuted && enabled && musicService) musicService->TryResume();
}

void AudioManager::Mute(AudioType type) {
    SetBusMuted(type == AudioType::SFX ? EAudioBus::Sfx : EAudioBus::Music, true);
}
void AudioManager::UnMute(AudioType type) { type == AudioType::SFX ? SetSfxEnabled(true) : SetMusicEnabled(true); }
void AudioManager::ToggleMute(AudioType type) {
    type == AudioType::SFX ? SetSfxEnabled(SfxMuted) : SetMusicEnabled(MusicMuted);
}

// Only where nothing was stored yet: who muted the sound and quit before the first race finds it muted.
void AudioManager::ApplyNewUserAudioDefaults(bool musicDefaultOn, bool sfxDefaultOn) {
    const RaceSettings& races = DataManager::GetRaceSettings();
    if (races.RaceNum != 0 || races.LastGeneratedRaceNum > 0) return;
    // ReadSwitches() sets PREF_MIGRATED, so this works only before the first manager has been
    // created; its OnCreate() then takes the pending values.
    for (const std::string_view key : {PREF_MIGRATED, PREF_LEGACY_SFX_ACTIVE, PREF_LEGACY_MUSIC_ACTIVE})
        if (Preferences::Has(key)) return;
    *pendingMusicDefault = musicDefaultOn;
    *pendingSfxDefault = sfxDefaultOn;
}

void AudioManager::TryApplyPendingNewUserDefaults() {
    if (!isInitialized) return;
    // The condition asks whether a default is waiting, not whether it is true, so a default of off
    // is applied too. The exchange empties it, so that a second call does not override the
    // player's later choice.
    if (const std::optional<bool> isOn = std::exchange(*pendingMusicDefault, std::nullopt)) SetMusicEnabled(*isOn);
    if (const std::optional<bool> isOn = std::exchange(*pendingSfxDefault, std::nullopt)) SetSfxEnabled(*isOn);
}

// The mixer.

float AudioManager::VolumeLinearToDb(float linear) {
    // The limit also keeps 0 away from the logarithm. 0.75 gives about -2.5 dB and 0.0002 about
    // -74 dB; 0.0001 and less give -81 dB.
    return linear <= 0.0001f ? MIXER_MUTED_DB : 20 * std::log10(linear);
}

void AudioManager::ApplyDefaultMasterVolume() {
    if (mixer) mixer->SetParameter(MIXER_PARAM_MASTER_VOLUME, VolumeLinearToDb(DEFAULT_MASTER_VOLUME));
    Sound::SetListenerVolume(DEFAULT_MASTER_VOLUME);
}

void AudioManager::ApplyMutes() {
    if (!mixer) return;
    // Ambient sound has no switch of its own and follows the effects.
    const float effects = SfxMuted ? MIXER_MUTED_DB : MIXER_UNMUTED_DB;
    mixer->SetParameter(MIXER_PARAM_MUTE_MUSIC, MusicMuted ? MIXER_MUTED_DB : MIXER_UNMUTED_DB);
    mixer->SetParameter(MIXER_PARAM_MUTE_SFX, effects);
    mixer->SetParameter(MIXER_PARAM_MUTE_AMB, effects);
}

void AudioManager::RouteSources() {
    if (MusicAudioSource && BusMusic) MusicAudioSource->SetGroup(BusMusic);
    if (SFXAudioSource && BusSfx) SFXAudioSource->SetGroup(BusSfx);
}

void AudioManager::UpdateVolumes() {
    // The scales multiply: a music scale of 0.8 and a master volume of 0.5 play at 0.4.
    if (MusicAudioSource) MusicAudioSource->SetVolume(musicVolume * masterVolume);
    if (SFXAudioSource) SFXAudioSource->SetVolume(sfxVolume * masterVolume);
}
void AudioManager::SetMasterVolume(float value) {
    masterVolume = value;
    UpdateVolumes();
}
void AudioManager::SetMusicLoopVolumeScale(float value) {
    musicVolume = value;
    UpdateVolumes();
}

}  // namespace flumeway
