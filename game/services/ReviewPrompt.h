// The game's two ways into the maker's rater. With the feature on, five stars lead to the store's review and fewer to a
// word of thanks; with it off the usual dialog stays and is only reported. At most one of them is installed, for good.
#pragma once

#include "engine/async/Task.h"
#include "game/sdk/rating/AppRater.h"

namespace flumeway {

enum class ReviewFlowOutcome { InAppReviewDisabled = 0, RequestFailed, LaunchFailed, LaunchCompleted, Exception };

struct ReviewPromptRules {
    static constexpr int ReviewRating = 5;
    static constexpr int ControlMinCupsCompleted = 2;
    static constexpr int NoCupRecorded = -1;
    static constexpr float ThanksToastDelaySeconds = 0.5f;
    static constexpr std::string_view ThanksToastKey = "RATE_US_THANKS_TOAST";
    static constexpr std::string_view ThanksToastFallback = "Thank you!";
    static std::string_view GetReviewFlowOutcomeValue(ReviewFlowOutcome outcome);
};

class CupVictoryTracker {
public:
    void Record(int cupNumber) { _lastRecordedCupNumber = cupNumber; }
    bool ConsumeOnMainMenu(int cupNumber);  // whether a cup was won since the last race began

private:
    int _lastRecordedCupNumber = ReviewPromptRules::NoCupRecorded;
};

struct AndroidReviewPromptEffects {
    static void MarkRatedForThisVersion();
    static void RequestReview(bool showInAppRating);  // whatever keeps the review away opens the store's page
    static engine::Task<> ShowThanksToastAfterDelayAsync(float delaySeconds);
};

class FiveStarAndroidAppRater final : public NativeRatingDialog {
    COMPONENT_TYPE(FiveStarAndroidAppRater, NativeRatingDialog)

public:
    static constexpr const char* ReplacedRaterObjectName = "TolvexAppRater (replaced by FiveStarAndroidAppRater)";
    static bool IsVariantActive();
    static bool IsInstalled();
    static void InstallIfEnabled();

    void Show(const RatingAlert& shown) override;

private:
    void OnPositiveButtonClick(int rating) override;
    bool _showInAppRating = true;
};

class AndroidRatingAnalyticsAdapter final : public engine::Component,
                                            public IAlertAdapter,
                                            public IAndroidMessageReceiver {
    COMPONENT_TYPE(AndroidRatingAnalyticsAdapter, engine::Component)

public:
    static bool IsInstalled();
    static void InstallIfNeeded();  // on the usual rater's object, so that both hear the answer

    void SetOnDismiss(std::function<void()> action) override { Inner->SetOnDismiss(std::move(action)); }
    void Show(const RatingAlert& alert) override;
    void Dismiss() override { Inner->Dismiss(); }
    void HandleEvent(std::string_view name, std::string_view value) override { Inner->HandleEvent(name, value); }
    void OnAndroidMessage(std::string_view method, const std::string& text) override;

private:
    engine::Ref<AndroidAppRater> Inner;
};

}  // namespace flumeway
