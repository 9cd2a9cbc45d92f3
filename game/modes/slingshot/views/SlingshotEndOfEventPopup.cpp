/*
 * Shows the closing popup of the event, with a reward card or with a message that none was given.
 * Setup stores the reward and the callback, Open fills in the texts and parts from them before the
 * base popup opens, and OnOpened starts the celebration. The continue button closes the popup, and
 * the stored callback runs from OnClosed.
 */
#include "game/modes/slingshot/views/SlingshotEndOfEventPopup.h"

#include "game/foundation/motion/Vibration.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/ViewConfiguration.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotEndOfEventPopup, _messageText, _rewardNameText, _continueButtonText, _rewardPanel, _rewardIcon,
       _rewardBackground, _noRewardMessageText, _celebration, _continueButton)
METHODS(SlingshotEndOfEventPopup, OnContinueButtonClicked)

void SlingshotEndOfEventPopup::Setup(SlingshotFinalPoolRewardType rewardType, std::string rewardSkinId,
                                     std::function<void()> onContinue) {
    _rewardType = rewardType;
    _rewardSkinId = std::move(rewardSkinId);
    _onContinue = std::move(onContinue);
}

void SlingshotEndOfEventPopup::Open(bool useTransition, TransitionParams transitionParams) {
    // A click on continue switches the button off, so each opening must switch it on again.
    _continueButton->SetInteractable(true);
    SetupPopup();
    UIPopup::Open(useTransition, std::move(transitionParams));
}

Ref<CardData> SlingshotEndOfEventPopup::GetRewardCard() const {
    // A reward type without a usable skin id counts as no reward, and so does an id for which the
    // card manager returns no card.
    if (_rewardType == SlingshotFinalPoolRewardType::None || PlainText::Trim(_rewardSkinId).empty()) return nullptr;
    return CardManager::Instance()->GetCardData(_rewardSkinId);
}

void SlingshotEndOfEventPopup::SetupPopup() {
    constexpr auto Text = SlingshotEventReward::GetLocalizedOrFallback;
    const Ref<CardData> card = GetRewardCard();
    _hasReward = bool(card);
    _messageText->SetText(card ? Text("SLINGSHOT_EVENT_REWARD_EARNED", "You reached the last pool! Your reward:")
                               : Text("SLINGSHOT_END_EVENT", "You reached the last pool!"));
    _noRewardMessageText->SetText(
        Text("SLINGSHOT_END_EVENT_NO_REWARD_MESSAGE", "Keep playing! New rewards are coming in the next event."));
    _continueButtonText->SetText(SlingshotLocalization::Localize(SlingshotLocalizationKey::CONTINUE));
    ShowPart(_rewardPanel, _hasReward);
    ShowPart(_rewardBackground, _hasReward);
    ShowPart(_noRewardMessageText, !_hasReward);
    // Kept hidden until OnOpened, so that the celebration doesn't start during the transition.
    ShowPart(_celebration, false);
    if (!card) return;
    const ViewSettings* const view = CardManager::Instance()->GetView(card->Id());
    _rewardNameText->SetText(card->Settings->Name());
    _rewardIcon->SetSprite(view ? view->Preview() : nullptr);
    // Without a view or a preview the sprite is null, and the image is switched off instead of
    // being drawn empty.
    _rewardIcon->SetEnabled(bool(_rewardIcon->GetSprite()));
}

void SlingshotEndOfEventPopup::OnOpened() {
    constexpr float RewardBumpStrength = 0.25f, RewardBumpDuration = 0.5f, NoRewardCelebrationDuration = 0.5f;
    UIPopup::OnOpened();
    // Handles from an earlier opening are cancelled first; an old timer could otherwise hide the
    // new celebration too soon.
    _rewardBumpHandle.Cancel();
    _celebrationHideHandle.Cancel();
    ShowPart(_celebration, true);
    // With a reward the panel bumps and the celebration stays until the popup closes or is
    // disabled. Without one it ends after half a second.
    if (_hasReward)
        _rewardBumpHandle = Vibration::BumpScale(_rewardPanel, RewardBumpStrength, RewardBumpDuration, Ease::OutBack);
    else _celebrationHideHandle = After(NoRewardCelebrationDuration, *this, [this] { StopCelebration(); });
    AnalyticsController::TrackSlingshotEndOfEventPopupShown(SlingshotModeManager::Instance()->TotalAttempts(),
                                                            _hasReward, _rewardSkinId);
}

void SlingshotEndOfEventPopup::StopCelebration() {
    _celebrationHideHandle.Cancel();
    ShowPart(_celebration, false);
}

void SlingshotEndOfEventPopup::OnContinueButtonClicked() {
    // Blocks a second click while the popup closes, which would be tracked again.
    _continueButton->SetInteractable(false);
    AnalyticsController::TrackSlingshotEndOfEventPopupContinue(SlingshotModeManager::Instance()->TotalAttempts(),
                                                               _hasReward, _rewardSkinId);
    Close();
}

void SlingshotEndOfEventPopup::OnClosed() {
    UIPopup::OnClosed();
    StopCelebration();
    // The member is cleared before the call, so the callback runs once, and a new one that it sets
    // through Setup is not lost.
    if (const std::function<void()> then = std::exchange(_onContinue, nullptr)) then();
}

void SlingshotEndOfEventPopup::OnDisable() {
    // Also reached when the popup is switched off without closing, so neither the bump nor the
    // timer runs on.
    _rewardBumpHandle.Cancel();
    StopCelebration();
}

}  // namespace flumeway
