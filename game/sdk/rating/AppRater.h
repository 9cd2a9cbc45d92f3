// Decides whether the player may be asked for a rating now, and remembers the answers. The dialog itself is shown by
// an alert adapter, which a game may replace or wrap.
#pragma once

#include "engine/scene/Component.h"
#include "game/sdk/platform/AndroidBridge.h"

namespace flumeway {

struct RatingAlert {  // what its buttons do; each may be missing
    std::function<void()> positive;
    std::function<void()> negative;
    std::function<void()> neutral;
};

class IAlertAdapter {
public:
    virtual ~IAlertAdapter() = default;
    virtual void SetOnDismiss(std::function<void()> action) = 0;
    virtual void Show(const RatingAlert& alert) = 0;
    virtual void Dismiss() = 0;
    virtual void HandleEvent(std::string_view name, std::string_view value) = 0;
};

// The phone's dialog of five stars. It answers with messages to the object of the name below.
class NativeRatingDialog : public engine::Component, public IAlertAdapter, public IAndroidMessageReceiver {
    COMPONENT_TYPE(NativeRatingDialog, engine::Component)

public:
    static constexpr const char* NativeCallbackObjectName = "TolvexAppRater";
    static constexpr const char* TolvexAppRaterClass = "com.tolvex.apprater.AppRater";
    static constexpr const char* PositiveMessage = "OnPositiveButtonClick";  // with the stars
    static constexpr const char* NeutralMessage = "OnNeutralButtonClick";
    static int ParseRating(std::string_view ratingString);  // 0 for what is no number

    void SetOnDismiss(std::function<void()> action) override { _dismissCallback = std::move(action); }
    void Show(const RatingAlert& shown) override;
    void Dismiss() override;
    void HandleEvent(std::string_view, std::string_view) override {}
    void OnAndroidMessage(std::string_view method, const std::string& text) override;

protected:
    virtual void OnPositiveButtonClick(int rating);
    RatingAlert alert;

private:
    std::function<void()> _dismissCallback;
};

class AndroidAppRater final : public NativeRatingDialog {  // the one that comes with the services
    COMPONENT_TYPE(AndroidAppRater, NativeRatingDialog)
};

class AppRater {
public:
    static constexpr int GamesBeforeFirstPrompt = 8;
    static constexpr int SecondsBetweenPrompts = 3 * 24 * 3600;

    struct Statistics {
        int shownAt = 0;  // by Now(); 0: never
        bool isRated = false;
        bool isDeclined = false;
    };

    AppRater();
    static int Now();  // whole seconds since 1970-01-01 08:00 UTC
    static std::string StoreUrl(std::string_view appStoreId, std::string_view bundleId);

    void TryToShow();
    bool IsShowing() const { return isShowing; }
    void SaveStatistics() const;
    void OpenStorePage() const;

    Statistics statistics;
    engine::Ref<IAlertAdapter> alertAdapter;

private:
    bool isShowing = false;
};

// The store's own sheet for reviews. Each call ends with the name of an error code.
class IReviewClient {
public:
    static constexpr std::string_view NoError = "NoError";
    using Completed = std::function<void(const std::string& errorCode)>;
    virtual ~IReviewClient() = default;
    virtual void RequestReviewFlow(Completed completed) = 0;
    virtual void LaunchReviewFlow(Completed completed) = 0;
};

}  // namespace flumeway
