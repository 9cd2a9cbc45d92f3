#include "game/sdk/TolvexBrume.h"

#include "engine/async/Task.h"
#include "engine/core/Static.h"
#include "game/sdk/Purchases.h"

namespace flumeway {

using engine::Json;
using engine::Static;

namespace {

Static<std::optional<TolvexBrumeInitCallbackResult>> initResult;
Static<HandledAction<TolvexBrume::Result>> initFinished(HandledAction<TolvexBrume::Result>("TolvexBrume"));
Static<HandledAction<bool>> rewardedVideoLoaded(HandledAction<bool>("TolvexAds"));

}  // namespace

void ReportCaught(std::string_view) { TolvexBrume::LogException(std::current_exception()); }

const TolvexBrumeInitCallbackResult* TolvexBrume::InitResult() { return *initResult ? &**initResult : nullptr; }
HandledAction<TolvexBrume::Result>& TolvexBrume::InitFinished() { return *initFinished; }
HandledAction<bool>& TolvexBrume::RewardedVideoLoaded() { return *rewardedVideoLoaded; }

void TolvexBrume::Start() {
    NOT_BUILT_YET();  // there is nothing to wait for
    engine::PostToMainThread([] {
        initResult->emplace();
        std::exchange(*initFinished, HandledAction<Result>("TolvexBrume")).Invoke(**initResult);
    });
}

bool TolvexBrume::IsTolvexDialReady() { return true; }
const RemoteProfile& TolvexBrume::Items() { return RemoteProfile::Current(); }
void TolvexBrume::WarnOfEarlyRead(std::string_view, std::string_view) {}
void TolvexBrume::ReadItem(FeatureConfig& record) { Items().Fill(record); }

void TolvexBrume::OnGameStarted(const GameStartedParameters&) { NOT_BUILT_YET(); }
void TolvexBrume::OnGameFinished(const GameFinishedParameters&) { NOT_BUILT_YET(); }
void TolvexBrume::OnItemTransaction(const ItemTransactionParameters&) { NOT_BUILT_YET(); }
void TolvexBrume::TrackCustomEventWithContext(std::string_view eventName) {
    TrackCustomEventWithContext(eventName, Json::Object());
}
void TolvexBrume::TrackCustomEventWithContext(std::string_view, const Json&, std::string_view, std::span<const AnalyticsProvider>) {
    NOT_BUILT_YET();
}
void TolvexBrume::OnGameInteractable() { NOT_BUILT_YET(); }

void TolvexBrume::SetCrashReportingCustomData(std::string_view, std::string_view) { NOT_BUILT_YET(); }
void TolvexBrume::LogException(std::exception_ptr exception) {
    NOT_BUILT_YET();
    engine::Log::Exception(exception, "a report to the maker");
}

bool TolvexBrume::IsIAPEnabled() { return true; }
bool TolvexBrume::IsChinaApp() { return !IsIAPEnabled(); }
void TolvexBrume::RegisterIAPListener(engine::Ref<IPurchaseDelegate>) { NOT_BUILT_YET(); }
void TolvexBrume::Purchase(const Bundle&) { NOT_BUILT_YET(); }
void TolvexBrume::RestorePurchases(std::function<void(bool, const std::string&)> successCallback) {
    NOT_BUILT_YET();
    successCallback(false, {});
}
std::string TolvexBrume::GetLocalizedProductPrice(std::string_view) { return {}; }
std::optional<LocalizedPriceInfo> TolvexBrume::GetLocalizedProductPriceInfo(std::string_view) { return std::nullopt; }

void TolvexBrume::HideBanner() { NOT_BUILT_YET(); }
void TolvexBrume::ShowInterstitial(std::function<void(bool)> onComplete, bool, std::string_view) {
    NOT_BUILT_YET();
    onComplete(false);
}
bool TolvexBrume::IsRewardedVideoAvailable() {
    NOT_BUILT_YET();
    return false;
}
void TolvexBrume::ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view) {
    NOT_BUILT_YET();
    onComplete(false);
}
void TolvexBrume::OnRewardedVideoButtonShown(std::string_view) { NOT_BUILT_YET(); }

void TolvexBrume::TryToShowAppRater() { NOT_BUILT_YET(); }
void TolvexBrume::ShowGDPRSettings(std::function<void()> onSettingsClosed) {
    NOT_BUILT_YET();
    onSettingsClosed();
}

}  // namespace flumeway
