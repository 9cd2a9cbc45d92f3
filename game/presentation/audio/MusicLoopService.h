// Which of the two pieces of music plays: the hub's in the main menu, the race's from the real start or a revival on.
// Each visit of the menu has its own session, so that what was asked for in an earlier one starts nothing. A clip is
// loaded before it plays; whatever changed meanwhile counts.
#pragma once

#include "engine/async/Task.h"
#include "engine/sound/AudioClip.h"

namespace flumeway {

class AudioManager;

struct MusicLoopConfig {
    engine::Ref<engine::AudioClip> hubMusicClip, raceMusicClip;
    float hubMusicVolume = 0.5f, raceMusicVolume = 0.5f;
    float hubMusicStopFadeSeconds = 0.5f, raceMusicStopFadeSeconds = 1;
    static const engine::FieldTable& Fields();
};

class MusicLoopService {
public:
    MusicLoopService(AudioManager& manager, const MusicLoopConfig& config) : manager(&manager), config(config) {}
    ~MusicLoopService() { Unbind(); }
    void Bind();  // to the game's phases
    void Unbind();
    void TryResume();  // when music is switched on again

private:
    enum class EMusicContext { None = 0, Hub = 1, Race = 2 };
    using Clip = engine::Ref<engine::AudioClip>;

    void OnMainMenuReady(int sessionId);
    void OnMainMenuScreenOpened(int sessionId);
    void OnMainMenuExited();
    void OnPlayModeMusicReady();
    void OnPlayModeMusicStop();

    void TryPlayHubMusic();
    void TryPlayRaceMusic();
    void RequestStop(float fadeSeconds);
    engine::CancelToken BeginAttempt();  // ends the one before
    void CancelAttempt();

    bool CanPlayHubMusic() const;
    bool IsPlaybackAllowed(const engine::CancelToken& token, const Clip& clip, bool isHub) const;
    bool IsClipAudible(const Clip& clip, float volume) const;
    engine::Task<bool> EnsureClipLoaded(Clip clip, engine::CancelToken token, bool isHub);
    engine::Task<> PlayHub(Clip clip, float volume, engine::CancelToken token);
    engine::Task<> PlayRace(Clip clip, float volume, engine::CancelToken token);

    const engine::Ref<AudioManager> manager;
    const MusicLoopConfig config;
    int _hubSessionId = -1;  // none
    EMusicContext _currentContext = EMusicContext::None;
    bool _isBound = false;
    std::optional<engine::CancelSource> attempt;
};

}  // namespace flumeway
