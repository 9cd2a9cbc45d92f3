#include "game/services/AdsController.h"

#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GamePause.h"
#include "game/foundation/MonetizationGate.h"
#include "game/foundation/data/PlayerDataManager.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/NoAdsOffer.h"

namespace flumeway {

using namespace engine;

FIELDS(AdsController)
FIELDS(AudioAdsPositionController, rectTransform)

namespace {

void Guarded(const std::function<void()>& call) {
    try {
        call();
    } catch (...) { TolvexBrume::LogException(std::current_exception()); }
}

void ReportRefusal(std::string_view what, std::string_view name) {
    TolvexBrume::LogException(std::logic_error(Format("{0}{1})", what, name.empty() ? "null" : name)));
}

}  // namespace

void AdsController::Show::Pause() {
    pausesGame = true;
    GamePause::Acquire();
}
void AdsController::Show::Unpause() {
    if (!std::exchange(pausesGame, false)) return;
    leftAt = Time::UnscaledNow();
    GamePause::Release();
}

AdsController::ShowPointer AdsController::Begin(ShowPointer& place, std::function<void(bool)> complete) {
    place = std::make_shared<Show>(Show{std::move(complete), Time::UnscaledNow()});
    place->Pause();
    return place;
}

void AdsController::Finish(ShowPointer show, bool result) {
    if (std::exchange(show->isOver, true)) return;
    show->Unpause();
    Guarded([&] { show->complete(result); });
}

bool AdsController::IsUp(const ShowPointer& show, float withinSeconds) {
    return show && !show->isOver && Time::UnscaledNow() - show->requestedAt < double(withinSeconds);
}

bool AdsController::IsRvInFlightProtectionEnabled() const {
    return FeatureManager::HasConfiguration() &&
           FeatureManager::Configuration().adsConfig.Config().RvInFlightProtection;
}
bool AdsController::IsAdShowPending() const {
    return IsRvInFlightProtectionEnabled() &&
           (IsUp(interstitial, INTERSTITIAL_IN_FLIGHT_SECONDS) || IsUp(rewarded, REWARDED_HARD_TIMEOUT_SECONDS));
}

void AdsController::ShowInterstitial(std::optional<int>, std::function<void()> onComplete, bool ignoreConditions,
                                     std::string_view interstitialType, InterstitialCategory) {
    EndOverdue();
    const auto complete = [onComplete = std::move(onComplete)](bool) {
        if (onComplete) onComplete();
    };
    if (NoAdsOffer::IsOwned()) return complete(false);
    if (IsAdShowPending() || IsUp(interstitial, INTERSTITIAL_IN_FLIGHT_SECONDS)) {
        const bool isBlocked = IsRvInFlightProtectionEnabled() && IsUp(rewarded, REWARDED_HARD_TIMEOUT_SECONDS);
        ReportRefusal(isBlocked ? "ShowInterstitial blocked: rewarded show still pending (type="
                                : "ShowInterstitial dropped: previous show still pending (type=",
                      interstitialType);
        return complete(false);
    }
    const ShowPointer show = Begin(interstitial, complete);
    TolvexBrume::ShowInterstitial([show](bool) { Finish(show, true); }, ignoreConditions, interstitialType);
}

bool AdsController::ShowRewarded(std::function<void(bool)> onComplete, std::string_view placement,
                                 bool isContinuation) {
    if (!isContinuation && !MonetizationGate::TryBegin()) return false;
    EndOverdue();
    const int flow = isContinuation ? 0 : MonetizationGate::Flow();
    const auto complete = [flow, onComplete = std::move(onComplete)](bool isEarned) {
        if (flow != 0) MonetizationGate::End(flow);
        if (isEarned) Preferences::Save();  // with what the video pays, at the end of this frame
        if (onComplete) onComplete(isEarned);
    };
    const bool isRewardedUp = IsUp(rewarded, REWARDED_HARD_TIMEOUT_SECONDS);
    if (isRewardedUp || IsAdShowPending()) {
        ReportRefusal(isRewardedUp ? "ShowRewarded blocked: rewarded still pending (placement="
                                   : "ShowRewarded blocked: ad show still pending (placement=",
                      placement);
        Guarded([&] { complete(false); });
        return true;
    }
    const ShowPointer show = Begin(rewarded, complete);
    show->gateFlow = flow;
    TolvexBrume::ShowRewardedVideo([show](bool isEarned) { Finish(show, isEarned); }, placement);
    return true;
}

void AdsController::EndOverdue() {
    const double now = Time::UnscaledNow();
    if (const ShowPointer show = interstitial; show && !show->isOver) {
        const bool isRecovered = show->recoverAt >= 0 && now >= show->recoverAt;
        if (isRecovered || now - show->requestedAt >= double(INTERSTITIAL_IN_FLIGHT_SECONDS)) Finish(show, false);
    }
    if (const ShowPointer show = rewarded; show && !show->isOver) {
        const double up = now - show->requestedAt;
        if (up >= double(REWARDED_PAUSE_RELEASE_SECONDS)) show->Unpause();
        if (up < double(REWARDED_HARD_TIMEOUT_SECONDS)) return;
        rewarded.reset();  // a handler may ask for the next one
        onRewardedTimedOut.Raise();
        Finish(show, false);
    }
}

// Whoever has left it would press the buttons of other videos in vain. Payments needn't wait for it.
void AdsController::FollowMissingAnswer() {
    constexpr double AnswerSeconds = 1;  // which it may come after the player
    const bool isMissing = IsUp(rewarded, REWARDED_HARD_TIMEOUT_SECONDS) && !rewarded->pausesGame &&
                           Time::UnscaledNow() - rewarded->leftAt >= AnswerSeconds;
    if (std::exchange(isAnswerMissing, isMissing) == isMissing) return;
    if (isMissing) MonetizationGate::End(rewarded->gateFlow);
    TolvexBrume::HoldRewardedVideosBack(isMissing);
}

void AdsController::OnFrame() {
    EndOverdue();
    FollowMissingAnswer();
}

void AdsController::OnApplicationFocus(bool focused) {
    if (!focused) return;
    if (interstitial && interstitial->pausesGame && interstitial->recoverAt < 0)
        interstitial->recoverAt = Time::UnscaledNow() + double(FOCUS_CALLBACK_GRACE_SECONDS);
    ReleasePauses();
}

void AdsController::ReleasePauses() {
    if (interstitial) interstitial->Unpause();
    if (rewarded) rewarded->Unpause();
}

void AdsController::OnStart() {
    if (!IsDuplicateInstance())
        TolvexBrume::SubscribeOnInitFinishedEvent(this, &AdsController::OnTolvexBrumeInitFinished);
}

void AdsController::OnTolvexBrumeInitFinished(const TolvexBrumeInitCallbackResult&) {
    const Ref<PlayerDataManager> data = PlayerDataManager::Registered();
    if (!data) return;
    AdsData& adsData = data->Get<AdsData>();
    if (adsData.FirstOpenCheck) return;
    adsData.FirstOpenCheck = true;
    if (const auto& race = RaceInCups::Current(); race && race->cupNumber > 2) adsData.IsInterGradePeriodOver = true;
    data->Save<AdsData>();
}

}  // namespace flumeway
