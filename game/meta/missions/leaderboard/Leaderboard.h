// One showing of a leaderboard, from its climb to the button that leaves it. A video counts the race's points once
// more, and the climb goes on from where it came to.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Static.h"
#include "engine/interface/Canvas.h"
#include "game/meta/missions/leaderboard/LeaderboardLayout.h"

namespace flumeway {

class LeaderboardAudio : public engine::Component {
    COMPONENT_TYPE(LeaderboardAudio, engine::Component)

public:
    static bool CanPlaySfx();
    void Play(engine::Ref<engine::AudioClip> clip);  // as a loop
    void PlayOneShot(engine::Ref<engine::AudioClip> clip);
    void ReleaseRollLoop();

protected:
    void OnDisable() override { ReleaseRollLoop(); }

private:
    int loopSlot = -1;
};

class Leaderboard : public engine::Component {
    COMPONENT_TYPE(Leaderboard, engine::Component)

public:
    static engine::Ref<Leaderboard> First() { return *first; }  // none until one was shown

    engine::Ref<LeaderboardConfigData> _config;
    engine::Ref<engine::Canvas> _canvas;
    engine::Ref<engine::SceneObject> _interactionCanvas;  // the buttons
    engine::Ref<LeaderboardLayout> _layout;
    engine::Ref<LeaderboardAudio> _audio;

    void Show(int previousScore, int newScore, std::function<void()> onComplete);  // called once, when it stops
    void Restart(int previousScore, int newScore);
    void Stop();
    void ResetLeaderboardProgress();
    bool IsVisible() const { return isShown; }
    bool IsInteractionCanvasVisible() const { return _interactionCanvas->IsActive(); }
    bool IsWorldwideLeaderboard() const { return _layout->_leaderboardRankData->configName == "WORLDWIDE"; }

    // For its buttons.
    void Next();
    void ShowInteractionCanvas();
    void RvDoublePoint();

protected:
    void OnCreate() override;

private:
    void TryResetCompletedLeaderboardOnNewSession();
    engine::Task<> ShowAsync(int previousScore, int newScore, engine::CancelToken token);
    void EndShowing();
    void OnRvWatched(bool success);

    inline static engine::Static<engine::Ref<Leaderboard>> first;
    bool firstTimeShownInWorldwideLeaderboardScreen = false;
    bool isShown = false;
    std::function<void()> _leaderboardEnded;
    engine::CancelSource showing;
    engine::TweenHandle interactionDelay;
};

}  // namespace flumeway
