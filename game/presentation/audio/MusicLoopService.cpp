/*
 * Follows the game's phases and starts or fades the looping music that belongs to them. The phase
 * handlers set the context, and the play methods then begin a cancellable attempt that loads the
 * clip over several frames and asks again whether it may still play. One attempt exists at a time,
 * so a newer request or a stop ends the older one. The context outlives a failed or muted attempt,
 * which lets TryResume pick the right piece later.
 */
#include "game/presentation/audio/MusicLoopService.h"

#include "game/presentation/audio/AudioManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(MusicLoopConfig, hubMusicClip, raceMusicClip, hubMusicVolume, raceMusicVolume, hubMusicStopFadeSeconds,
       raceMusicStopFadeSeconds)

namespace {

bool IsNormalRace() {
    const Ref<LevelManager> level = LevelManager::Registered();
    return level && level->Mode == LevelMode::Normal && !GameManager::IsMainMenuActive();
}

}  // namespace

void MusicLoopService::Bind() {
    // The flag makes a second Bind harmless; otherwise handlers would be added twice and run twice
    // for one event.
    if (std::exchange(_isBound, true)) return;
    GameManager::onMainMenuReady.Add(this, &MusicLoopService::OnMainMenuReady);
    GameManager::onMainMenuScreenOpened.Add(this, &MusicLoopService::OnMainMenuScreenOpened);
    GameManager::onMainMenuExited.Add(this, &MusicLoopService::OnMainMenuExited);
    GameManager::onPlayModeMusicReady.Add(this, &MusicLoopService::OnPlayModeMusicReady);
    GameManager::onPlayModeMusicStop.Add(this, &MusicLoopService::OnPlayModeMusicStop);
    EventBus::OnRevive.Add(this, &MusicLoopService::OnPlayModeMusicReady);
}

void MusicLoopService::Unbind() {
    if (!std::exchange(_isBound, false)) return;
    GameManager::onMainMenuReady.Remove(this, &MusicLoopService::OnMainMenuReady);
    GameManager::onMainMenuScreenOpened.Remove(this, &MusicLoopService::OnMainMenuScreenOpened);
    GameManager::onMainMenuExited.Remove(this, &MusicLoopService::OnMainMenuExited);
    GameManager::onPlayModeMusicReady.Remove(this, &MusicLoopService::OnPlayModeMusicReady);
    GameManager::onPlayModeMusicStop.Remove(this, &MusicLoopService::OnPlayModeMusicStop);
    EventBus::OnRevive.Remove(this, &MusicLoopService::OnPlayModeMusicReady);
    // A clip may still be loading for an attempt begun earlier; cancelled, it fails the check that
    // precedes playing.
    CancelAttempt();
    _hubSessionId = -1;
}

void MusicLoopService::TryResume() {
    if (manager->IsMusicMuted()) return;
    if (_currentContext == EMusicContext::Race) TryPlayRaceMusic();
    if (_currentContext == EMusicContext::Hub) TryPlayHubMusic();
}

// The game's phases.

void MusicLoopService::OnMainMenuReady(int sessionId) {
    // An event that arrives after the menu was left, or that carries an older session's id, must
    // not claim the context.
    if (!GameManager::IsMainMenuActive() || sessionId != GameManager::MainMenuSessionId()) return;
    _hubSessionId = sessionId;
    _currentContext = EMusicContext::Hub;
    TryPlayHubMusic();
}

void MusicLoopService::OnMainMenuScreenOpened(int sessionId) {
    // Makes up for a ready event that was not taken for this session; if it was, the opened screen
    // does not start the music again.
    if (_currentContext != EMusicContext::Hub || _hubSessionId != sessionId) OnMainMenuReady(sessionId);
}

void MusicLoopService::OnMainMenuExited() {
    _hubSessionId = -1;
    // Cleared only if it is still the hub's, so a race context that was set earlier survives the
    // menu's exit.
    if (_currentContext == EMusicContext::Hub) _currentContext = EMusicContext::None;
    RequestStop(config.hubMusicStopFadeSeconds);
}

void MusicLoopService::OnPlayModeMusicReady() {
    // Set before the race is checked, so the wish is kept for TryResume even if nothing can start
    // now.
    _currentContext = EMusicContext::Race;
    TryPlayRaceMusic();
}

void MusicLoopService::OnPlayModeMusicStop() {
    if (_currentContext == EMusicContext::Race) _currentContext = EMusicContext::None;
    RequestStop(config.raceMusicStopFadeSeconds);
}

// Playing.

void MusicLoopService::TryPlayHubMusic() {
    if (CanPlayHubMusic()) PlayHub(config.hubMusicClip, config.hubMusicVolume, BeginAttempt());
}

void MusicLoopService::TryPlayRaceMusic() {
    if (!IsNormalRace()) return;
    _currentContext = EMusicContext::Race;
    PlayRace(config.raceMusicClip, config.raceMusicVolume, BeginAttempt());
}

void MusicLoopService::RequestStop(float fadeSeconds) {
    // Cancelled before the fade, or an attempt that finishes loading during it could start the
    // music again.
    CancelAttempt();
    manager->FadeOutAndStopMusicLoop(fadeSeconds);
}

CancelToken MusicLoopService::BeginAttempt() {
    CancelAttempt();
    return attempt.emplace().Token();
}
void MusicLoopService::CancelAttempt() {
    if (attempt) attempt->Cancel();
    attempt.reset();
}

bool MusicLoopService::CanPlayHubMusic() const {
    return GameManager::IsMainMenuActive() && _hubSessionId == GameManager::MainMenuSessionId();
}

bool MusicLoopService::IsPlaybackAllowed(const CancelToken& token, const Clip& clip, bool isHub) const {
    if (token.IsCancelled() || !clip || manager->IsMusicMuted()) return false;
    return isHub ? CanPlayHubMusic() : GameManager::GameStarted() && IsNormalRace();
}

bool MusicLoopService::IsClipAudible(const Clip& clip, float volume) const {
    // The scale must also exceed the tolerance itself, so near silence does not count as audible.
    // For a wanted 0.5, a scale of 0.495 matches and 0.48 does not.
    constexpr float VOLUME_MATCH_EPSILON = 0.01f;
    return manager->IsLoopingMusic(clip) && !manager->IsMusicLoopFading() &&
           manager->MusicLoopVolumeScale() > VOLUME_MATCH_EPSILON &&
           Abs(manager->MusicLoopVolumeScale() - volume) < VOLUME_MATCH_EPSILON;
}

// Clip and token are taken by value, because the coroutine goes on after its caller's arguments
// are gone.
Task<bool> MusicLoopService::EnsureClipLoaded(Clip clip, CancelToken token, bool isHub) {
    if (!clip || !clip->LoadData()) co_return false;
    while (clip->LoadState() == AudioLoadState::Loading) {
        // Asked again while loading, so a changed phase, a mute or a newer attempt ends the wait
        // early.
        if (!IsPlaybackAllowed(token, clip, isHub)) co_return false;
        co_await NextFrame();
    }
    co_return clip->LoadState() == AudioLoadState::Loaded;
}

Task<> MusicLoopService::PlayHub(Clip clip, float volume, CancelToken token) {
    constexpr int PLAY_ATTEMPT_COUNT = 3, FRAMES_BETWEEN_PLAY_ATTEMPTS = 5;
    const auto isSettled = [&] { return !IsPlaybackAllowed(token, clip, true) || IsClipAudible(clip, volume); };
    for (int i = 0; i < PLAY_ATTEMPT_COUNT && !isSettled(); ++i) {
        // The first attempt goes ahead at once; the second and third wait five frames first, and
        // take place only if the one before did not make the clip audible.
        for (int frame = 0; i > 0 && frame < FRAMES_BETWEEN_PLAY_ATTEMPTS; ++frame) co_await NextFrame();
        const Task<bool> loading = EnsureClipLoaded(clip, token, true);
        const bool isLoaded = co_await loading;
        // Permission is checked once more, since loading may have taken frames in which the menu
        // closed.
        if (isLoaded && IsPlaybackAllowed(token, clip, true)) manager->PlayMusicLoop(clip, volume, false);
    }
}

Task<> MusicLoopService::PlayRace(Clip clip, float volume, CancelToken token) {
    // GameStarted is first asked after this frame, not at the moment of the event that led here.
    co_await NextFrame();
    if (!IsPlaybackAllowed(token, clip, false)) co_return;
    const Task<bool> loading = EnsureClipLoaded(clip, token, false);
    const bool isLoaded = co_await loading;
    if (isLoaded && IsPlaybackAllowed(token, clip, false)) manager->ForceRestartMusicLoop(clip, volume);
}

}  // namespace flumeway
