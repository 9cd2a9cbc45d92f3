/*
 * Runs a leaderboard showing from start to finish. Show keeps the caller's callback and goes
 * through Restart, which ends what was running and starts ShowAsync; that one opens the canvas,
 * starts the roll sound and waits for the layout's climb. Stop closes the showing and hands
 * control back through the callback. A watched video doubles the points and restarts the climb
 * with the same callback.
 */
#include "game/meta/missions/leaderboard/Leaderboard.h"

#include "game/meta/missions/leaderboard/WorldwideLeaderboardScreen.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaderboardAudio)
FIELDS(Leaderboard, _config, _canvas, _interactionCanvas, _layout, _audio)
METHODS(Leaderboard, Next, ShowInteractionCanvas, RvDoublePoint)

bool LeaderboardAudio::CanPlaySfx() { return AudioManager::Registered() && AudioManager::Registered()->IsSfxEnabled(); }

// A slot is taken on the first play and kept for later ones until ReleaseRollLoop. A negative slot
// means none, and if none can be had the sound is left out.
void LeaderboardAudio::Play(Ref<AudioClip> clip) {
    constexpr float ROLL_SFX_VOLUME = 1;
    if (!clip || !CanPlaySfx()) return;
    if (loopSlot < 0) loopSlot = AudioManager::Instance()->AcquireLoop(this, EAudioBus::Sfx);
    if (loopSlot >= 0) AudioManager::Instance()->PlayLoop(loopSlot, clip, ROLL_SFX_VOLUME, 1);
}

void LeaderboardAudio::PlayOneShot(Ref<AudioClip> clip) {
    if (clip && CanPlaySfx()) AudioManager::Instance()->PlayOneShotSFX(clip);
}

void LeaderboardAudio::ReleaseRollLoop() {
    // The slot is forgotten before anything else, so repeated calls do nothing. That matters
    // because the end of the scroll, ShowAsync, EndShowing and OnDisable all come here.
    const int slot = std::exchange(loopSlot, -1);
    const Ref<AudioManager> audio = AudioManager::Registered();
    // A slot that meanwhile belongs to another owner must not be stopped from here.
    if (slot < 0 || !audio || !audio->IsLoopOwnedBy(slot, this)) return;
    audio->StopLoop(slot);
    audio->ReleaseLoop(slot);
}

void Leaderboard::OnCreate() {
    if (!*first) *first = this;
    _layout->rankUpdated.AddOwned(this, [this] { _audio->PlayOneShot(_config->endSFXOneShot); });
    _layout->scrollEnded.Add(_audio.Get(), &LeaderboardAudio::ReleaseRollLoop);
}

// The showing.

void Leaderboard::Show(int previousScore, int newScore, std::function<void()> onComplete) {
    // Has to come before Restart, because the climb starts from the rank that this may reset.
    TryResetCompletedLeaderboardOnNewSession();
    _leaderboardEnded = std::move(onComplete);
    Restart(previousScore, newScore);
}

void Leaderboard::TryResetCompletedLeaderboardOnNewSession() {
    // The flag is set at the first worldwide showing whatever the rank is, so a player who reaches
    // rank 1 later is not reset by the next showing. Other leaderboards leave the flag alone.
    if (!IsWorldwideLeaderboard() || std::exchange(firstTimeShownInWorldwideLeaderboardScreen, true)) return;
    if (_layout->RankLogic().GetPlayerRank() == LeaderboardConst::firstRank) _layout->RankLogic().ResetRank();
}

void Leaderboard::ResetLeaderboardProgress() {
    _layout->RankLogic().ResetRank();
    // The rank has just been reset, so the check at the next showing is not needed.
    firstTimeShownInWorldwideLeaderboardScreen = true;
}

void Leaderboard::Restart(int previousScore, int newScore) {
    if (!isShown) _canvas->SetEnabled(false);  // else the page would be empty for a picture
    // Cancels the old source before a new one takes its place. The callback is not touched, so it
    // survives a restart.
    EndShowing();
    showing = {};
    showing.CancelWith(*this);
    ShowAsync(previousScore, newScore, showing.Token());
}

// One that fails still lets the player go on.
Task<> Leaderboard::ShowAsync(int previousScore, int newScore, CancelToken) {
    try {
        co_await NextFrame();
        // Until this is set, EndShowing skips the layout's Hide, and so no hide event is sent for
        // a page that never appeared.
        isShown = true;
        _canvas->SetEnabled(true);
        if (const Ref<LeaderboardHatJump> podium = FindBelow<LeaderboardHatJump>()) podium->HopAgain();
        if (_config->allowAnimationSkip)
            interactionDelay = After(_config->delaySkipBtn, *this, [this] { _interactionCanvas->SetActive(true); });
        const int rank = _layout->RankLogic().GetPlayerRank();
        // Rolls only strictly between the first and last rank, the same bounds outside which the
        // layout does not scroll.
        if (rank > LeaderboardConst::firstRank && rank < LeaderboardConst::lastRank) _audio->Play(_config->rollSFX);
        _layout->Initialize(previousScore, newScore);
        const Task<> climb = _layout->ShowAsync();
        co_await climb;
    } catch (const std::exception& error) {
        Log::Error("[Leaderboard] ShowAsync failed (prev={0}, new={1}): {2}", previousScore, newScore, error.what());
    }
    // Normally the end of the scroll has released the loop already; this covers a climb that
    // failed or had no scroll.
    _audio->ReleaseRollLoop();
    if (!_config->allowAnimationSkip) Stop();
}

void Leaderboard::EndShowing() {
    showing.Cancel();
    interactionDelay.Cancel();
    if (std::exchange(isShown, false)) _layout->Hide();
    _audio->ReleaseRollLoop();
    _interactionCanvas->SetActive(false);
}

// What is seen of it stays until something covers it, or the page would be empty before.
void Leaderboard::Stop() {
    EndShowing();
    // Emptied before the call, so it runs once and may itself start another showing. Being empty
    // also tells OnRvWatched that the player has left.
    if (const std::function<void()> ended = std::exchange(_leaderboardEnded, nullptr)) ended();
}

// The buttons.

void Leaderboard::Next() {
    if (!_config->allowAnimationSkip) return;
    // The first press only brings up the buttons; a press while they are visible leaves.
    if (IsInteractionCanvasVisible()) Stop();
    else ShowInteractionCanvas();
}

void Leaderboard::ShowInteractionCanvas() { interactionDelay.Complete(); }

void Leaderboard::RvDoublePoint() {
    if (FindAbove<WorldwideLeaderboardScreen>()->HasWorldwideRvBeenConsumed()) return;
    // The video can outlast this component, hence the check before the call.
    const auto watched = [self = Ref(this)](bool success) {
        if (self) self->OnRvWatched(success);
    };
    AdsController::Instance()->ShowRewarded(watched, AnalyticsController::LeaderboardHybridMetaRV);
}

void Leaderboard::OnRvWatched(bool success) {
    if (!success) return;
    WorldwideLeaderboardScreen& screen = *FindAbove<WorldwideLeaderboardScreen>();
    // Marked before the restart, so that RvDoublePoint refuses a second video when the buttons
    // come back.
    screen.MarkWorldwideRvConsumed();
    RaceManager::Instance()->DoubleAssignPoints();
    if (_leaderboardEnded) Restart(screen.PreviousScore(), screen.NewScore());  // unless the player has gone on
}

}  // namespace flumeway
