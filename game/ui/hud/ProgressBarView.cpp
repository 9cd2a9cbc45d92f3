/*
 * Drives a fill image, at once or through a tween, and places the markers of the player and the
 * leading rival along it. Both ways of setting the bar go through ShowProgress, which does the
 * one-time setup and cancels a running tween before it writes the fill. The leader from SetLeader
 * is only stored, so a new one shows at the next ShowProgress or SetProgress. A second pair of
 * classes turns a completion share into a slider and a percent text, fed by the player's distance
 * to a target.
 */
#include "game/ui/hud/ProgressBarView.h"

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/hud/RaceViews.h"
#include "game/ui/profiles/ProfileView.h"

namespace flumeway {

using namespace engine;

FIELDS(ProgressBarView, showFirstBot, levelText, fillBar, progressBarGroup, playerIndicator, aiIndicator)
FIELDS(BarWithAmount, _slider, _amountText)
FIELDS(PlayerDistanceCompletionTracker)

void ProgressBarView::Initialize() {
    // ShowProgress calls this each time; the flag lets only the first call through.
    if (std::exchange(_Initialised, true)) return;
    if (playerIndicator)
        if (const Ref<PlayerProfileView> profile = playerIndicator->GetComponent<PlayerProfileView>())
            profile->Initialize();
    // With showFirstBot off, PlaceIndicators never places the rival's marker.
    if (!showFirstBot && aiIndicator) aiIndicator->Hide();
}

void ProgressBarView::ShowProgress(float value) {
    Initialize();
    // Cancelled before the write below, or the old tween's next step would overwrite the value.
    Kill();
    fillBar->Owner().SetActive(true);
    fillBar->SetFillAmount(value);
    PlaceIndicators(value);
}

void ProgressBarView::SetProgress(std::function<void()> callBack, float startValue, float endValue, float duration,
                                  TweenClock clock) {
    ShowProgress(startValue);
    Tween fill(startValue, endValue, duration, [bar = fillBar](float amount) { bar->SetFillAmount(amount); });
    if (callBack) fill.OnComplete(std::move(callBack));
    _fillHandle = fill.Clock(clock).Link(fillBar->Owner()).Start();
    // The markers don't ride the tween: going from 0.2 to 0.6, they stand at 0.6 at once while the
    // fill still grows.
    PlaceIndicators(endValue);
}

void ProgressBarView::PlaceIndicators(float progress) {
    if (!playerIndicator && !aiIndicator) return;
    constexpr int First = 0, Follower = 1;
    // Without a leader the player counts as a follower.
    const bool isPlayerFirst = _leader && _leader->IsPlayer();
    const float width = progressBarGroup->SizeDelta().x;
    if (playerIndicator) playerIndicator->SetProgress(width, progress, isPlayerFirst ? First : Follower);
    if (!aiIndicator) return;
    if (showFirstBot && _leader && !isPlayerFirst) {
        // The rival stands at its own progress, not at the value passed in: 45 percent becomes
        // 0.45.
        const float way = GameManager::Instance()->GetPlayerProgressPercent(_leader) / 100;
        aiIndicator->SetProgress(width, way, First);  // shows it, so that the face is there with it
        aiIndicator->SetProfile(_leader->GetProfile());
    } else if (aiIndicator->Owner().IsActive() && aiIndicator->IsVisible()) {
        // Also reached when the player leads or nobody does; the test above spares closing a
        // hidden marker again.
        aiIndicator->Hide();
    }
}

void ProgressBarView::Reset() {
    Kill();
    if (fillBar) fillBar->SetFillAmount(0);
}

float ProgressBarView::FillAmount() const { return fillBar ? fillBar->FillAmount() : 0; }

void ProgressBarView::UpdateLevelText() {
    if (!levelText) return;
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    const bool isRound = LevelManager::IsNormalMode() && elimination && elimination->ChangeLevelToRound();
    const std::string name =
        isRound ? Localization::TranslationOr("ROUND", "Round") : Localization::TranslationOr("LEVEL", "LEVEL");
    const int number = isRound ? elimination->LevelRace() : RaceManager::GetCurrentProgressionLevel();
    levelText->SetText(Format("{0} {1}", name, number));
}

void BarWithAmount::SetCompletion(float completion) {
    _slider->SetValue(completion);
    // Rounded down, so 0.999 reads %99.
    _amountText->SetText(Format("%{0}", FloorToInt(completion * 100)));
}
// The argument's type picks the scale: SetCompletion(1) means one percent, SetCompletion(1.0f) a
// full bar.
void BarWithAmount::SetCompletion(int completionPercentage) {
    _slider->SetValue(float(completionPercentage) * 0.01f);
    _amountText->SetText(Format("%{0}", completionPercentage));
}

void PlayerDistanceCompletionTracker::StartTracking(Vector3 startPosition, Vector3 targetPosition) {
    currentCompletion = 0;
    player = PlayerController::Instance()->characterController;
    _targetPosition = targetPosition;
    totalDistance = Distance(startPosition, targetPosition);
    Owner().SetActive(true);
    // Updates at once, so that the bar doesn't open with the last run's share.
    OnLateFrame();
}

void PlayerDistanceCompletionTracker::OnLateFrame() {
    if (!player) return;
    const float left = Distance(player->GetCurrentPosition(), _targetPosition);
    // Of 100 units with 75 left, the share is 0.25; moving away from the start clamps to 0, and a
    // zero distance is never divided by.
    const float share = totalDistance > 0 ? Clamp01((totalDistance - left) / totalDistance) : 0;
    currentCompletion = Max(currentCompletion, share);
    SetCompletion(currentCompletion);
}

}  // namespace flumeway
