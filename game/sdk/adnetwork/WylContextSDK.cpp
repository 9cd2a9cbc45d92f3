/*
 * Asks the platform's ContextSDK for signals at given triggers and keeps the latest answer for
 * whoever builds a request. The collector starts the SDK and turns ad events into refreshes; the
 * answer comes back through SaveSignals into one static store, which all instances share. Nothing
 * is asked until an enabled configuration has been given.
 */
#include "game/sdk/adnetwork/WylContextSDK.h"

#include "engine/core/Format.h"
#include "game/sdk/adnetwork/WylLogger.h"

namespace flumeway {

using namespace engine;

FIELDS(WylContextSDKConfig, enabled, delay)

namespace {

using Triggers = WylContextSDKTriggerNames;

// The lock guards the signals and the placement, which are written and read under it one at a
// time.
struct LatestContext {
    std::mutex _writeLock;
    WylContextSDKConfig config;
    Json signals = Json::Object();
    std::string placement;
};
Static<LatestContext> latest;

// A format that is neither of the two gives an empty placement.
std::string_view ToContextSDKPlacement(WylAdFormat format) {
    return format == WylAdFormat::RewardedVideo ? "rv" : format == WylAdFormat::Interstitial ? "interstitial" : "";
}

}  // namespace

void WylContextSDK::Initialize(const WylContextSDKConfig& config) {
    // Only a successful start blocks further calls. After a disabled configuration a later enabled
    // one can still start the SDK.
    if (_isInitialized) return;
    latest->config = config;
    if (!config.enabled)
        return WylLogger::LogWarning("ContextSDK could not be initialized because the configuration is disabled.");
    // This has to be set before the refresh below, which does nothing while it is false.
    _isInitialized = true;
    _platformSdk->Initialize(config.delay);
    WylLogger::LogDebug(Format("ContextSDK is set up, with a delay of {0} ms", config.delay));
    RefreshSignal(Triggers::TriggerBeforeBidRequest, Triggers::Unknown, {});
}

void WylContextSDK::RefreshSignal(std::string_view trigger, std::string_view id, std::string_view placement) {
    if (!_isInitialized) return;
    // The placement is saved at once and the signals when the answer comes, so in between the
    // store can hold a new placement beside older signals.
    SavePlacement(placement);
    _platformSdk->GetSignals(trigger, id, placement, &SaveSignals);
}

void WylContextSDK::SaveSignals(Json signals) {
    const std::lock_guard guard(latest->_writeLock);
    latest->signals = std::move(signals);
}
void WylContextSDK::SavePlacement(std::string_view placement) {
    const std::lock_guard guard(latest->_writeLock);
    latest->placement = placement;
}
WylContextSDKConfig WylContextSDK::LoadedContextSDKConfig() { return latest->config; }
Json WylContextSDK::LatestSignals() {
    // The copy is made under the lock, so the caller's Json isn't affected by a later answer.
    const std::lock_guard guard(latest->_writeLock);
    return latest->signals;
}
std::string WylContextSDK::LatestPlacement() {
    const std::lock_guard guard(latest->_writeLock);
    return latest->placement;
}

WylContextSDKSignalsCollector::WylContextSDKSignalsCollector(const WylContextSDKConfig& config,
                                                             std::shared_ptr<IWylContextSDK> platform)
    : sdk(std::move(platform)) {
    sdk.Initialize(config);
}

void WylContextSDKSignalsCollector::Collect(std::string_view trigger, std::string_view id, WylAdFormat format) {
    sdk.RefreshSignal(trigger, id, ToContextSDKPlacement(format));
    // A closed advertisement is followed by a refresh for the next bid request in the same format.
    // The inner call has a different trigger, so it goes no deeper.
    if (trigger == Triggers::TriggerADClosed) Collect(Triggers::TriggerBeforeBidRequest, Triggers::Unknown, format);
}

Json WylContextSdkUtils::ConvertToTypedValues(const std::vector<std::pair<std::string, std::string>>& texts) {
    Json typed = Json::Object();
    for (const auto& [key, text] : texts) {
        const Json value = WylSdkUtils::Typed(text);
        // Doubles are narrowed to single precision, so 0.1 becomes roughly 0.100000001; values of
        // other kinds are kept as Typed gives them.
        typed.Set(key, value.GetKind() == Json::Kind::Double ? Json(value.AsSingle()) : value);
    }
    return typed;
}

}  // namespace flumeway
