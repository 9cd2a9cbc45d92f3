#include "game/services/ReviewPrompt.h"

#include "engine/scene/Scene.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/services/AnalyticsController.h"

#include <cxxabi.h>

namespace flumeway {

using namespace engine;

FIELDS(FiveStarAndroidAppRater)
FIELDS(AndroidRatingAnalyticsAdapter)

namespace {

Static<Ref<FiveStarAndroidAppRater>> fiveStarRater;
Static<Ref<AndroidRatingAnalyticsAdapter>> ratingWrapper;

void CompleteReviewFlow(ReviewFlowOutcome outcome, std::string_view detail) {
    const bool opensStore = outcome != ReviewFlowOutcome::LaunchCompleted;
    AnalyticsController::TrackPlayerRatingReviewFlow(ReviewPromptRules::GetReviewFlowOutcomeValue(outcome), detail,
                                                     opensStore);
    if (opensStore) TolvexBrumeServices::Get<AppRater>().OpenStorePage();
}

// The store may take its time, and the page that follows would cover a race.
Task<> InMainMenu(IReviewClient::Completed completed, std::string errorCode) {
    while (!GameManager::IsMainMenuActive()) co_await NextFrame();
    completed(errorCode);
}

void AskReviewClient(void (IReviewClient::*call)(IReviewClient::Completed), IReviewClient::Completed completed) {
    const auto answered = [completed](const std::string& errorCode) { InMainMenu(completed, errorCode); };
    try {
        (TolvexBrumeServices::Get<IReviewClient>().*call)(answered);
    } catch (const std::exception& error) {
        const std::unique_ptr<char, void (*)(void*)> type(
            abi::__cxa_demangle(typeid(error).name(), nullptr, nullptr, nullptr), std::free);
        CompleteReviewFlow(ReviewFlowOutcome::Exception, type ? type.get() : "");
    }
}

void OnReviewLaunched(const std::string& errorCode) {
    const bool succeeded = errorCode == IReviewClient::NoError;
    CompleteReviewFlow(succeeded ? ReviewFlowOutcome::LaunchCompleted : ReviewFlowOutcome::LaunchFailed, errorCode);
}

void OnReviewRequested(const std::string& errorCode) {
    if (errorCode == IReviewClient::NoError) AskReviewClient(&IReviewClient::LaunchReviewFlow, OnReviewLaunched);
    else CompleteReviewFlow(ReviewFlowOutcome::RequestFailed, errorCode);
}

AndroidObject ToastRunnable(AndroidObject activity, std::string text) {
    const auto run = [activity, text](const AndroidHandle::Arguments&) {
        constexpr int LENGTH_SHORT = 0;
        return AndroidBridge::Class("android.widget.Toast")
            ->Call("makeText", {activity, text, LENGTH_SHORT})
            .Object()
            ->Call("show");
    };
    return AndroidHandle::Make({{"run", run}});
}

}  // namespace

std::string_view ReviewPromptRules::GetReviewFlowOutcomeValue(ReviewFlowOutcome outcome) {
    switch (outcome) {
        case ReviewFlowOutcome::InAppReviewDisabled: return "in_app_review_disabled";
        case ReviewFlowOutcome::RequestFailed: return "request_failed";
        case ReviewFlowOutcome::LaunchFailed: return "launch_failed";
        case ReviewFlowOutcome::LaunchCompleted: return "launch_completed_unconfirmed";
        case ReviewFlowOutcome::Exception: return "exception";
    }
    return "unknown";
}

bool CupVictoryTracker::ConsumeOnMainMenu(int cupNumber) {
    const int before = std::exchange(_lastRecordedCupNumber, cupNumber);
    return before != ReviewPromptRules::NoCupRecorded && before < cupNumber;
}

void AndroidReviewPromptEffects::MarkRatedForThisVersion() {
    AppRater& rater = TolvexBrumeServices::Get<AppRater>();
    rater.statistics.isRated = true;
    rater.SaveStatistics();
}

void AndroidReviewPromptEffects::RequestReview(bool showInAppRating) {
    if (showInAppRating) AskReviewClient(&IReviewClient::RequestReviewFlow, OnReviewRequested);
    else CompleteReviewFlow(ReviewFlowOutcome::InAppReviewDisabled, "");
}

Task<> AndroidReviewPromptEffects::ShowThanksToastAfterDelayAsync(float delaySeconds) {
    co_await Seconds(delaySeconds);
    const std::string text =
        Localization::KeyExist(ReviewPromptRules::ThanksToastKey)
            ? Localization::TranslationOr(ReviewPromptRules::ThanksToastKey, ReviewPromptRules::ThanksToastFallback)
            : std::string(ReviewPromptRules::ThanksToastFallback);
    const AndroidObject activity = AndroidBridge::CurrentActivity();
    if (!activity) co_return;
    activity->Call("runOnUiThread", {ToastRunnable(activity, text)});
}

bool FiveStarAndroidAppRater::IsVariantActive() { return FeatureManager::IsOn(&FeatureConfiguration::ReviewPrompt); }
bool FiveStarAndroidAppRater::IsInstalled() { return bool(*fiveStarRater); }

void FiveStarAndroidAppRater::InstallIfEnabled() {
    if (IsInstalled() || !IsVariantActive()) return;
    const Ref<AndroidAppRater> stock = Scenes::FindComponent<AndroidAppRater>();
    if (!stock) return;
    stock->Owner().SetName(ReplacedRaterObjectName);
    SceneObject& object = SceneObject::Create(NativeCallbackObjectName);
    Scenes::KeepAcrossLoads(object);
    FiveStarAndroidAppRater& rater = object.AddComponent<FiveStarAndroidAppRater>();
    rater._showInAppRating = FeatureManager::Configuration().ReviewPrompt.Config().ShowInAppRating;
    *fiveStarRater = &rater;
    TolvexBrumeServices::Get<AppRater>().alertAdapter = &rater;
}

void FiveStarAndroidAppRater::Show(const RatingAlert& shown) {
    AnalyticsController::TrackPlayerRatingPopupShown();
    NativeRatingDialog::Show(shown);
}

void FiveStarAndroidAppRater::OnPositiveButtonClick(int rating) {
    const bool wantsReview = rating >= ReviewPromptRules::ReviewRating;
    try {
        AnalyticsController::TrackPlayerRatingLog(rating);
        if (wantsReview) {
            AndroidReviewPromptEffects::MarkRatedForThisVersion();
            AndroidReviewPromptEffects::RequestReview(_showInAppRating);
        } else if (alert.negative) {
            alert.negative();
        }
    } catch (...) {
        Dismiss();
        throw;
    }
    Dismiss();
    if (!wantsReview)
        AndroidReviewPromptEffects::ShowThanksToastAfterDelayAsync(ReviewPromptRules::ThanksToastDelaySeconds);
}

bool AndroidRatingAnalyticsAdapter::IsInstalled() { return bool(*ratingWrapper); }

void AndroidRatingAnalyticsAdapter::InstallIfNeeded() {
    if (IsInstalled() || FiveStarAndroidAppRater::IsInstalled()) return;
    const Ref<AndroidAppRater> stock = Scenes::FindComponent<AndroidAppRater>();
    if (!stock) return;
    AppRater& rater = TolvexBrumeServices::Get<AppRater>();
    if (rater.alertAdapter.Get() != stock.Get()) return;
    AndroidRatingAnalyticsAdapter& wrapper = stock->Owner().AddComponent<AndroidRatingAnalyticsAdapter>();
    wrapper.Inner = stock;
    *ratingWrapper = &wrapper;
    rater.alertAdapter = &wrapper;
}

void AndroidRatingAnalyticsAdapter::Show(const RatingAlert& alert) {
    Inner->Show(alert);
    AnalyticsController::TrackPlayerRatingPopupShown();
}

void AndroidRatingAnalyticsAdapter::OnAndroidMessage(std::string_view method, const std::string& text) {
    if (method == NativeRatingDialog::PositiveMessage)
        AnalyticsController::TrackPlayerRatingLog(NativeRatingDialog::ParseRating(text));
}

}  // namespace flumeway
