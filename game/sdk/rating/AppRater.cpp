#include "game/sdk/rating/AppRater.h"

#include "engine/scene/Scene.h"
#include "engine/system/Desktop.h"
#include "game/foundation/texts/Translate.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/AppInfo.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/TolvexBrumeServices.h"

#include <charconv>

namespace flumeway {

using namespace engine;

FIELDS(NativeRatingDialog)
FIELDS(AndroidAppRater)

namespace {

const PlayerPrefsInt RatingShownAt{"TolvexAppRater.ShownAt"};
const PlayerPrefsBool RatingGiven{"TolvexAppRater.Rated"};
const PlayerPrefsBool RatingDeclined{"TolvexAppRater.Declined"};

}  // namespace

int NativeRatingDialog::ParseRating(std::string_view ratingString) {
    int rating = 0;
    const char* const end = ratingString.data() + ratingString.size();
    return std::from_chars(ratingString.data(), end, rating).ptr == end ? rating : 0;
}

void NativeRatingDialog::Show(const RatingAlert& shown) {
    alert = shown;
    const AndroidObject activity = AndroidBridge::CurrentActivity();
    AndroidBridge::Class(TolvexAppRaterClass)
        ->Call("Show", {activity, activity, Translate("RATE_TITLE", AppInfo::ProductName), Translate("RATE_TEXT"),
                        Translate("RATE_SUBMIT"), Translate("RATE_LATER")});
}

void NativeRatingDialog::Dismiss() {
    if (_dismissCallback) _dismissCallback();
}

void NativeRatingDialog::OnAndroidMessage(std::string_view method, const std::string& text) {
    if (method == PositiveMessage) return OnPositiveButtonClick(ParseRating(text));
    if (method != NeutralMessage) return;
    if (alert.neutral) alert.neutral();
    Dismiss();
}

void NativeRatingDialog::OnPositiveButtonClick(int rating) {
    constexpr int GoodRating = 4;
    if (const auto& handler = rating >= GoodRating ? alert.positive : alert.negative) handler();
    Dismiss();
}

AppRater::AppRater() : statistics{RatingShownAt.Value(), RatingGiven.Value(), RatingDeclined.Value()} {
    SceneObject& object = SceneObject::Create(NativeRatingDialog::NativeCallbackObjectName);
    Scenes::KeepAcrossLoads(object);
    alertAdapter = &object.AddComponent<AndroidAppRater>();
}

int AppRater::Now() { return int(TimeUtils::NowInMilliseconds() / 1000 - 8 * 3600); }

std::string AppRater::StoreUrl(std::string_view appStoreId, std::string_view bundleId) {
    return TolvexSettings::Get().StorePageUrl + std::string(appStoreId.empty() ? bundleId : appStoreId);
}

void AppRater::TryToShow() {
    if (isShowing || statistics.isRated || statistics.isDeclined || !alertAdapter) return;
    if (TolvexBrumeServices::Get<AnalyticsManager>().GameCount() < GamesBeforeFirstPrompt) return;
    const int sinceThen = int(uint32_t(Now()) - uint32_t(statistics.shownAt));  // the clock turns over in 2038
    if (statistics.shownAt != 0 && sinceThen < SecondsBetweenPrompts) return;
    statistics.shownAt = Now();
    SaveStatistics();
    const auto rate = [this] {
        statistics.isRated = true;
        SaveStatistics();
        OpenStorePage();
    };
    const auto decline = [this] {
        statistics.isDeclined = true;
        SaveStatistics();
    };
    alertAdapter->SetOnDismiss([this] { isShowing = false; });
    isShowing = true;
    alertAdapter->Show({.positive = rate, .negative = decline});
}

void AppRater::SaveStatistics() const {
    RatingShownAt.SetValue(statistics.shownAt);
    RatingGiven.SetValue(statistics.isRated);
    RatingDeclined.SetValue(statistics.isDeclined);
}

void AppRater::OpenStorePage() const {
    const std::string& rateUrl = TolvexSettings::Get().RateUrl;
    Desktop::OpenLink(rateUrl.empty() ? StoreUrl("", AppInfo::BundleId) : rateUrl);
}

}  // namespace flumeway
