#include "game/sdk/TolvexBrume.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"

namespace flumeway {

using engine::Json;

namespace {

engine::Static<std::optional<TolvexBrumeInitCallbackResult>> initResult;

}  // namespace

const TolvexBrumeInitCallbackResult* TolvexBrume::InitResult() { return *initResult ? &**initResult : nullptr; }

void TolvexBrume::FinishInit(TolvexBrumeInitCallbackResult result) {
    if (*initResult) return;
    *initResult = std::move(result);
    initFinished.Raise(**initResult);
    initFinished.Clear();
}

void TolvexBrume::TrackCustomEventWithContext(std::string_view eventName) {
    TrackCustomEventWithContext(eventName, Json::Object());
}
void TolvexBrume::TrackCustomEventWithContext(std::string_view, const Json&, std::string_view, std::span<const AnalyticsProvider>) {
    NOT_BUILT_YET();
}
void TolvexBrume::OnGameInteractable() { NOT_BUILT_YET(); }

void TolvexBrume::SetCrashReportingCustomData(std::string_view, std::string_view) { NOT_BUILT_YET(); }
void TolvexBrume::LogException(std::exception_ptr error) {
    NOT_BUILT_YET();
    engine::Log::Exception(error, "a report to the maker");
}

bool TolvexBrume::IsRewardedVideoAvailable() {
    NOT_BUILT_YET();
    return false;
}
void TolvexBrume::OnRewardedVideoButtonShown(std::string_view) { NOT_BUILT_YET(); }

}  // namespace flumeway
