#include "game/meta/missions/special/views/SpecialMissionsScreen.h"

#include "game/foundation/Utilities.h"
#include "game/foundation/data/DateTimeUtility.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"
#include "game/meta/missions/special/views/SpecialMissionsRewardPreviewManager.h"
#include "game/meta/missions/special/views/SpecialMissionsRewardView.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialMissionsScreen, _missionsViews, _rewardView, _itemsPreviewImage, _packsPreview, _timerText)
METHODS(SpecialMissionsScreen, OnBackButtonClicked, OnPreviewPressed, OnPreviewReleased)

void SpecialMissionsScreen::OnCreate() {
    UIScreen::OnCreate();
    if (_missionsViews.empty()) _missionsViews = Owner().FindAllBelow<MissionsView>(true);
    SpecialMissionsManager::Instance()->OnMissionChanged.Add(this, &SpecialMissionsScreen::MissionUpdateByIndex);
}

// It is right while it fades in already.
void SpecialMissionsScreen::Open(bool useTransition, TransitionParams transitionParams) {
    Owner().SetActive(true);
    UpdateViews();
    _rewardView->RefreshFinalRewardPreview();
    ShowRewardPreview();
    RefreshTimerText();
    UIScreen::Open(useTransition, std::move(transitionParams));
}

void SpecialMissionsScreen::OnOpened() {
    UIScreen::OnOpened();
    if (!SpecialMissionsManager::Instance()->TryJoinEvent())
        return void(Utilities::InvokeAfterFrame(*this, SpecialMissionsManager::ReturnToMainMenu, 1));
    UpdateViews();
    SpecialMissionsRewardManager::Instance()->CheckSoftLock();
}

void SpecialMissionsScreen::Close(bool useTransition, TransitionParams transitionParams) {
    HideCardPreview();
    _rewardPreviewApplied = true;  // not again while it fades out
    UIScreen::Close(useTransition, std::move(transitionParams));
}

void SpecialMissionsScreen::OnBackButtonClicked() { SpecialMissionsManager::ReturnToMainMenu(); }

void SpecialMissionsScreen::OnFrame() {
    const int64_t before = shownSeconds;
    RefreshTimerText();
    if (!_rewardPreviewApplied) ShowRewardPreview();
    if (before > 0 && shownSeconds == 0)
        SpecialMissionsManager::Instance()->IsClaimOnlySession() ? UpdateViews() : OnBackButtonClicked();
}

void SpecialMissionsScreen::RefreshLocales() {
    for (const Ref<MissionsView>& view : _missionsViews) view->RefreshLocales();
}

void SpecialMissionsScreen::UpdateViews() {
    for (int index = 0; index < int(_missionsViews.size()); ++index) MissionUpdateByIndex(index);
}

void SpecialMissionsScreen::MissionUpdateByIndex(int index) {
    if (index < int(_missionsViews.size()))
        _missionsViews[size_t(index)]->ShowSlot(*SpecialMissionsManager::Instance(), index);
}

void SpecialMissionsScreen::RefreshTimerText() {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Instance();
    const TimeSpan left = event->GetRemainingTime();
    const int64_t seconds = CeilToInt(float(left.TotalSeconds()));
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    ShowPart(_timerText->Owner().Parent(), event->IsEventActive() && seconds > 0);
    _timerText->SetText(DateTimeUtility::FormatTimeSpan(left, DateTimeUtility::TimeFormat::TwoLargestDenominations));
}

void SpecialMissionsScreen::ShowRewardPreview() {
    _rewardPreviewApplied = SpecialMissionsRewardResolver::IsCardCatalogReady();
    ShowPart(_packsPreview, SpecialMissionsRewardResolver::TryGetEpicCardPackFallbackReward().has_value());
    const Ref<CardData> card = SpecialMissionsRewardResolver::TryGetPreviewCard();
    if (!card) return HideCardPreview();
    const Ref<SpecialMissionsRewardPreviewManager> stage = SpecialMissionsRewardPreviewManager::Instance();
    _itemsPreviewImage->SetTexture(stage->GetCameraTargetTexture());
    ShowPart(_itemsPreviewImage, true);
    stage->PreviewCardReward(card, true);
}

void SpecialMissionsScreen::HideCardPreview() {
    ShowPart(_itemsPreviewImage, false);
    SpecialMissionsRewardPreviewManager::Instance()->SetRewardView(false);
}

void SpecialMissionsScreen::SetTouchingPreviewZone(bool value) {
    SpecialMissionsRewardPreviewManager::Instance()->SetTouchingPreviewZone(value);
}

}  // namespace flumeway
