// The studio's ad network: messages of its plug-in, and the signals that it is fed.
#include "game/sdk/adnetwork/WylPublisherSignals.h"
#include "game/sdk/adnetwork/WylSdk.h"
#include "game/sdk/analytics/AnalyticsRecords.h"
#include "game/sdk/local/LocalAdPlugin.h"
#include "game/sdk/local/LocalAnswers.h"
#include "tests/support/Launch.h"

#include <thread>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

struct AdNetworkTest : Launch {
    static Json Signals() { return Json::Parse(LocalAdPlugin::Settings().at("signals")); }
    static bool Watch(bool toTheEnd) {
        std::optional<bool> earned;
        LocalAnswers::Tell("rewarded", {.success = toTheEnd, .after = 3.5f});
        TolvexBrume::ShowRewardedVideo([&](bool success) { earned = success; }, "test");
        Loop::RunFor(5);
        return earned.value();
    }
};

TEST_F(AdNetworkTest, VideosLeaveTheirHistoryWhoeverShowsThem) {
    for (const char* const profile : {"defaults", "adnetwork"}) {
        SCOPED_TRACE(profile);
        Prepare(profile);
        Preferences::DeleteAll();
        Preferences::SetText("first_ad_sessions_key", "[{");
        Preferences::SetInt("TolvexPrivacy.Ads", true);
        Start();
        EXPECT_EQ(WylSdk::IsSdkInitialized(), profile == std::string("adnetwork"));
        EXPECT_EQ(LocalAdPlugin::Settings().at("tcf_mode"), "1");
        EXPECT_FALSE(Signals().Has("prev_session_start_date"));
        TolvexBrume::OnGameStarted({});
        TolvexBrume::OnGameFinished({.gameDuration = 95'900, .status = true});
        TolvexBrume::OnGameFinished({.gameDuration = 95'900});  // the player leaves it
        EXPECT_FALSE(Watch(false));
        for (int i = 0; i < 21; ++i) EXPECT_TRUE(Watch(true));
        WylPublisherSignals::OnAdLoadRequestEvent(WylAdFormat::Interstitial, "next");

        const Json signals = Signals();
        EXPECT_EQ(signals["play_time"].AsInteger(), 95);
        EXPECT_EQ(signals["game_count"].AsInteger(), 1);
        EXPECT_EQ(signals["attribution"].ToText(), R"({"network":"Organic"})");
        EXPECT_EQ(signals["rv_count_since_install"].AsInteger(), 22);
        EXPECT_EQ(signals["rv_load_index"].AsInteger(), 24);
        EXPECT_NEAR(signals["rev_gen"]["rv"].AsNumber(), 0.22, 1e-9);
        EXPECT_EQ(signals["last_x_session_desc"].Size(), 20u);
        EXPECT_EQ(signals["first_x_session_desc"].Size(), 20u);
        const Json& skipped = signals["first_x_session_desc"][profile == std::string("adnetwork")];
        EXPECT_THAT(skipped.ToText(), testing::EndsWith(R"("duration":3,"is_shown":1,"is_clicked":0,"is_skipped":1})"));

        Prepare(profile);
        Start();
        EXPECT_EQ(Signals()["prev_session_start_date"], signals["session_start_date"]);
        EXPECT_EQ(Signals()["prev_x_session_desc"].ToText(), signals["last_x_session_desc"].ToText());
        EXPECT_EQ(Signals()["rev_gen"]["rv"].AsNumber(), 0);
        EXPECT_NEAR(Signals()["rev_gen_since_install"]["rv"].AsNumber(), 0.22, 1e-9);

        LocalAnswers::Tell("privacy", {.success = false, .after = -1});
        TolvexBrume::ShowGDPRSettings({});
        EXPECT_TRUE(Watch(true));
        for (const char* const key :
             {"first_ad_sessions_key", "prev_ad_session_key", "total_ads_revenue_key", "rv_click_count_key"})
            EXPECT_FALSE(Preferences::Has(key)) << key << " outlives a refusal";
    }
}

TEST_F(AdNetworkTest, WithoutConsentOnlyTheVersionsAreTold) {
    Prepare("adnetwork");  // nobody has been asked yet
    Start();
    EXPECT_TRUE(Watch(true));
    EXPECT_THAT(Signals().Keys(), ElementsAre("plugin_version", "unity_version", "tbrume_version"));
    EXPECT_EQ(LocalAdPlugin::Settings().at("tcf_mode"), "2");
    EXPECT_FALSE(Preferences::Has("prev_ad_session_key"));
}

TEST_F(AdNetworkTest, MessagesWaitForTheMainThreadButForImpressions) {
    Prepare();
    Start();
    WylSdk::Initialize();
    std::vector<std::string> told;
    const auto note = [&, main = std::this_thread::get_id()](std::string what) {
        told.push_back(what + (std::this_thread::get_id() == main ? "" : " elsewhere"));
    };
    auto& videos = WylSdkCallbacks::Rewarded();
    videos.OnAdHidden.Add("test", [&](bool earned, WylAdInfo) { note(earned ? "earned" : "not earned"); });
    videos.OnAdImpression.Add("test", [&](WylAdInfo ad) { note(Format("{0}", ad.Revenue)); });
    videos.OnAdLoadFailed.Add("test", [&](WylErrorInfo error) { note(Format("code {0}", error.Code)); });
    LocalAdPlugin::Send(R"({"name": "OnRewardedAdHiddenEvent"})");
    LocalAdPlugin::Send(R"({"name": "OnRewardedAdHiddenEvent", "rewardUser": "FALSE"})");
    LocalAdPlugin::Send(R"({"name": "OnRewardedAdLoadFailedEvent"})");
    LocalAdPlugin::Send(R"({"name": "OnRewardedAdImpressionEvent", "revenue": "0.25"})");
    Loop::RunFrames(1);
    EXPECT_THAT(told, ElementsAre("0.25 elsewhere", "earned", "not earned", "code -1"));

    const std::pair<std::string, const char*> broken[] = {
        {"{\"name", "Publisher callback execution failed: "},
        {std::string(3'000'000, '['), "Publisher callback execution failed: "},
        {"null", "Failed to forward event due to invalid event data"},
        {R"({"name": ""})", "Event name is missing"},
    };
    for (const auto& [message, error] : broken) {
        const LogCapture log;
        LocalAdPlugin::Send(message);
        EXPECT_EQ(log.Count(error), 1) << error;
    }
}

TEST_F(AdNetworkTest, AClosedAdBeginsTheNextBidAndContextValuesGetTheirKinds) {
    struct Recorder : WylContextSDKUnsupportedPlatform {
        void GetSignals(std::string_view trigger, std::string_view id, std::string_view placement, Receive) override {
            asked.push_back(Format("{0} {1} {2}", trigger, id, placement));
        }
        std::vector<std::string> asked;
    };
    const auto platform = std::make_shared<Recorder>();
    WylContextSDKSignalsCollector({.enabled = false}, platform).Collect("ad_shown", "a", WylAdFormat::Interstitial);
    WylContextSDKSignalsCollector({}, platform).Collect("ad_closed", "a", WylAdFormat::Interstitial);
    EXPECT_THAT(platform->asked, ElementsAre("before_bid_request unknown ", "ad_closed a interstitial",
                                             "before_bid_request unknown interstitial"));
    const Json typed =
        WylContextSdkUtils::ConvertToTypedValues({{"a", "TRUE"}, {"b", " -12 "}, {"c", "1e3"}, {"d", "0.5x"}});
    EXPECT_EQ(typed, Json::Object({{"a", true}, {"b", -12}, {"c", 1000.0f}, {"d", "0.5x"}}));
}

}  // namespace
