/*
 * Runs one rewarded-video request at a time. A click locks the button and asks AdsController for a
 * video; success grants tickets and closes the popup, a timeout closes it without tickets, and any
 * other failure frees the button for another try. Opening, closing and each result go through
 * EndRvRequest, which returns the shared flags, the timeout listener and the button to idle.
 */
#include "game/modes/slingshot/views/SlingshotNotEnoughTicketsPopup.h"

#include "game/foundation/records/SlingshotRecords.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/services/AdsController.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotNotEnoughTicketsPopup, _ticketsAmountText, _rvButton)
METHODS(SlingshotNotEnoughTicketsPopup, OnGetTicketsButtonClicked)

void SlingshotNotEnoughTicketsPopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    EndRvRequest();
    _ticketsAmountText->SetText(Format("+{0}", SlingshotModeManager::RemoteConfig().TicketsAmountForRv));
}

void SlingshotNotEnoughTicketsPopup::Close(bool useTransition, TransitionParams transitionParams) {
    EndRvRequest();
    UIPopup::Close(useTransition, std::move(transitionParams));
    UIManager::Instance()->ClearCurrentPopup(this);
    SlingshotModeManager::Instance()->OnNotEnoughTicketsPopupClosed();
}

void SlingshotNotEnoughTicketsPopup::EndRvRequest() {
    _isRvRequested = hasTimedOut = false;
    AdsController::Instance()->onRewardedTimedOut.Remove(this, &SlingshotNotEnoughTicketsPopup::OnRewardedTimedOut);
    _rvButton->SetInteractable(true);
}

void SlingshotNotEnoughTicketsPopup::OnGetTicketsButtonClicked() {
    // Sets the flag and reads its old value in one step, so a second click stops before it adds
    // another listener.
    if (std::exchange(_isRvRequested, true)) return;
    _rvButton->SetInteractable(false);
    AdsController& ads = *AdsController::Instance();
    ads.onRewardedTimedOut.Add(this, &SlingshotNotEnoughTicketsPopup::OnRewardedTimedOut);
    const auto watched = [self = Ref(this)](bool success) {
        if (self) self->OnRVWatched(success);
    };
    // A request refused at once must be ended here, or the button would stay locked.
    if (!ads.ShowRewarded(watched, "slingshot_for_rv")) EndRvRequest();
}

void SlingshotNotEnoughTicketsPopup::OnRVWatched(bool success) {
    // Read before EndRvRequest, which clears hasTimedOut.
    const bool isOver = success || hasTimedOut;
    EndRvRequest();
    if (success) SlingshotModeManager::Instance()->AddTicketsForRv();
    if (isOver) Close();
}

}  // namespace flumeway
