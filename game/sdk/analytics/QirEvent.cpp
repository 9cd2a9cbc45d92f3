#include "game/sdk/analytics/QirEvent.h"

#include "engine/core/Base64.h"
#include "engine/data/JsonWithKinds.h"
#include "game/sdk/core/Digests.h"
#include "game/sdk/core/Extensions.h"

namespace flumeway {

using namespace engine;

namespace {

// The names that the service knows, by their type.
constexpr std::string_view ImpressionEvents[] = {
    "fs_shown",         "fs_click",         "fs_watched",      "fs_trigger",          "fs_failed",
    "rv_shown",         "rv_click",         "rv_watched",      "rv_trigger",          "rv_failed",
    "banner_shown",     "banner_click",     "thumbnail_click", "thumbnail_shown",     "ad_flagged",
    "ad_blocked",       "ad_revenue",       "ad_loaded",       "attribution_changed", "audio_ad_shown",
    "audio_ad_clicked", "audio_ad_trigger", "audio_ad_closed", "audio_ad_watched",    "audio_ad_failed",
    "ao_trigger",       "ao_shown",         "ao_clicked",      "ao_watched",          "ao_failed",
    "fs_ad_review",     "rv_ad_review"};
constexpr std::string_view AppEvents[] = {"app_install",
                                          "app_open",
                                          "rs_config_status",
                                          "rs_config_refresh",
                                          "rs_config_apply",
                                          "ab_test_assignment",
                                          "ab_test_exit",
                                          "iap_initialization_started",
                                          "iap_initialization",
                                          "iap_product_fetch_failed",
                                          "iap_started",
                                          "iap_processing",
                                          "iap_deferred",
                                          "iap_failed",
                                          "iap_canceled",
                                          "iap_validated",
                                          "iap_rewarded",
                                          "iap_confirmed",
                                          "iap_confirmation_failed",
                                          "iap_server_error",
                                          "game_start",
                                          "game_finish",
                                          "performance_metrics",
                                          "item_transaction",
                                          "funnel",
                                          "loading_time",
                                          "close_banner_click",
                                          "close_banner_purchase",
                                          "close_banner_cancel",
                                          "close_audio_ads_click",
                                          "close_audio_ads_purchase",
                                          "close_audio_ads_cancel",
                                          "open_kvy_debugger",
                                          "data_keyword_passing"};

std::string TrackingIdOf(const Json& values, std::string_view key) {
    Json signedValues = Json::Object();
    for (const char* const name : {"id", "name", "type", "session_id", "created_at", "advertising_id", "bundle_id",
                                   "platform", "developer_device_id"})
        signedValues.Set(name, values[name]);
    const std::string text = DictionaryExtension::ToJson(std::move(signedValues));
    return ToBase64(HmacSha256(key, ToBase64({reinterpret_cast<const uint8_t*>(text.data()), text.size()})));
}

}  // namespace

std::string_view QirEvent::GetType(std::string_view name) {
    if (std::ranges::count(ImpressionEvents, name)) return EVENT_TYPE_IMPRESSION;
    return std::ranges::count(AppEvents, name) ? EVENT_TYPE_APP : EVENT_TYPE_CUSTOM;
}

void QirEvent::Create(Description description, const QirEventBasicParameters& parameters, const QirSessionInfo& session,
                      const std::function<void(const QirEvent&)>& complete) {
    QirEvent event;
    event._values = Json::Object({
        {"id", description.eventId.empty() ? NewGuid() : description.eventId},
        {"name", description.name},
        {"type", description.type.empty() ? GetType(description.name) : description.type},
        {"created_at", DateTimeExtension::ToIsoFormat(DateTime::UtcNow())},
        {"session_id", session.id},
        {"session_length", session.length},
        {"session_count", session.count},
        {"kvy_version", parameters.sdkVersion},
        {"user_id", parameters.userId},
        {"bundle_id", parameters.bundleId},
        {"app_version", parameters.appVersion},
        {"locale", parameters.locale},
        {"connectivity", parameters.connectivity},
        {"app_open_count", parameters.appOpenCount},
        {"user_game_count", parameters.userGameCount},
        {"screen_resolution", parameters.screenResolution},
        {"os_version", parameters.osVersion},
        {"manufacturer", parameters.manufacturer},
        {"model", parameters.model},
        {"developer_device_id", parameters.developerDeviceId},
        {"android_scope", parameters.androidScope},
        {"ads_consent_given", parameters.adsConsentGiven},
        {"analytics_consent_given", parameters.analyticsConsentGiven},
        {"platform", parameters.platform},
        {"advertising_id", parameters.advertisingId},
        {"limit_ad_tracking", parameters.limitAdTracking},
    });
    event._values.Set("tracking_id", TrackingIdOf(event._values, parameters.trackingKey));
    const auto add = [&](std::string_view key, const std::string& value) {
        DictionaryExtension::AddIfNotNull(event._values, key, value);
    };
    add("current_level", parameters.currentLevel);
    add("idfa_authorization_status", parameters.idfaAuthorizationStatus);
    add("mediation", parameters.mediation);
    add("segment_uuid", parameters.segmentUuid);
    add("ab_test_uuid", parameters.abTestUuid);
    add("cohort_uuid", parameters.cohortUuid);
    add("treatment_id", parameters.treatmentId);
    add("gaming_id", parameters.gamingId);
    add("install_store", parameters.installStore);
    add("first_app_launch_date", parameters.firstAppLaunchDate);
    add("version_uuid", parameters.versionUuid);
    add("attribution_platform", parameters.attributionPlatform);
    add("attribution_user_id", parameters.attributionUserId);
    event._name = std::move(description.name);
    event._jsonData = std::move(description.data);
    event._contextVariablesData = std::move(description.context);
    complete(event);
}

std::string QirEvent::ToJson() const {
    return AnalyticsUtil::ConvertDictionaryToJson(_values, _jsonData, _contextVariablesData);
}

std::string PersistableAnalyticsEvent::ToJson() const { return ToTextWithKinds(values); }

std::string AnalyticsUtil::ConvertDictionaryToJson(const Json& record, std::string_view data,
                                                   std::string_view context) {
    Json line = record;
    for (size_t i = 0; i < record.Size(); ++i)
        if (record[i].IsNull()) line.Remove(record.Keys()[i]);
    if (!data.empty()) line.Set("data", Json::Parse(data));
    if (!context.empty()) line.Set("context", Json::Parse(context));
    return ToTextWithKinds(line);
}

}  // namespace flumeway
