#include "game/sdk/local/LocalServices.h"

#include "engine/core/Exceptions.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/sdk/CrashReportCore.h"
#include "game/sdk/IPrivacyCore.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/identity/IdentityPackage.h"
#include "game/sdk/local/LocalAdPlugin.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/local/LocalGameServices.h"
#include "game/sdk/local/LocalLog.h"
#include "game/sdk/local/LocalPhone.h"
#include "game/sdk/local/LocalRating.h"
#include "game/sdk/local/SimulatedAds.h"
#include "game/sdk/local/SimulatedPanel.h"
#include "game/sdk/local/SimulatedStore.h"

namespace flumeway {

using engine::Json;
using engine::Task;

namespace {

class LocalCrashReports final : public CrashReportCore {
public:
    void LogLevelStart(std::string_view level) override { log.Write("level started: " + std::string(level)); }
    void LogLevelFinish(std::string_view level) override { log.Write("level finished: " + std::string(level)); }
    void Log(std::string_view text) override { log.Write(std::string(text)); }
    void SetCustomData(std::string_view key, std::string_view value) override { data[std::string(key)] = value; }
    void LogException(std::exception_ptr exception) override {
        std::string text = engine::TextOf(exception);
        for (const auto& [key, value] : data) text += "\n    " + key + ": " + value;
        log.Write(text);
    }

private:
    LocalLog log{"crashes.log"};
    std::map<std::string, std::string> data;
};

class LocalPrivacy final : public IPrivacyCore {
public:
    explicit LocalPrivacy(std::shared_ptr<LocalLog> events) : events(std::move(events)) {}
    bool AdsConsentGranted() const override { return adsConsent.Value(); }
    bool AnalyticsConsentGranted() const override { return analyticsConsent.Value(); }
    void OpenPrivacySettings(std::function<void()> onClosed) override {
        const auto keep = [this, onClosed](bool isGranted) {
            adsConsent.SetValue(isGranted);
            analyticsConsent.SetValue(isGranted);
            if (!isGranted) events->Clear();
            if (onClosed) onClosed();
        };
        if (const auto told = LocalAnswers::Take("privacy")) return LocalAnswers::Give(*told, keep);
        std::string message = "May the game show advertisements made for you, and report how you play?";
        if (const std::string& policy = TolvexSettings::Get().PrivacyPolicyUrl; !policy.empty())
            message += "<br><link=" + policy + "><color=#1F6FE0><u>Privacy policy</u></color></link>";
        SimulatedPanel::Show({"Privacy", "privacy", message, {"Allow", "Refuse"}},
                             [keep](int choice) { keep(choice == 0); });
    }

private:
    std::shared_ptr<LocalLog> events;
    PlayerPrefsBool adsConsent{"TolvexPrivacy.Ads"}, analyticsConsent{"TolvexPrivacy.Analytics"};  // none until asked
};

void WriteEvent(LocalLog& log, const AnalyticsEvent& event) {
    std::string line = event.name + " (" + event.type + ")";
    for (const Json& part : {event.data, event.context})
        if (part.Size() > 0) line += " " + DictionaryExtension::ToJson(part);
    log.Write(line);
}

}  // namespace

void LocalServices::Add() {
    LocalAnswers::AddSteps();
    LocalPhone::AddClasses();
    LocalAdPlugin::AddClass();
    LocalRating::Add();
    LocalGameServices::Add();
    TolvexBrumeServices::Add(std::make_shared<IKeychainService>());
    IdentityPackage::RegisterAuthProvider(
        std::make_shared<NullUserAuthProvider>());  // nobody signs in here, on purpose
    TolvexBrumeServices::Add<CrashReportCore>(std::make_shared<LocalCrashReports>());
    const auto events = std::make_shared<LocalLog>("analytics.log");
    TolvexBrumeServices::Add<IPrivacyCore>(std::make_shared<LocalPrivacy>(events));
    TolvexBrumeServices::Add(std::make_shared<IAPMediator>(std::make_unique<SimulatedStore>()));
    TolvexBrumeServices::Get<AnalyticsManager>().EventTracked.Add([events](const AnalyticsEvent& event) {
        if (TolvexBrumeServices::Get<IPrivacyCore>().AnalyticsConsentGranted()) WriteEvent(*events, event);
    });
}

Task<bool> LocalServices::Connect() {
    co_await engine::NextArrivals();  // a script tells its answers after the game's start
    engine::Completion<bool> connected;
    LocalAnswers::Give(LocalAnswers::Take("connect").value_or(LocalAnswer{.after = -1}),
                       [=](bool success) { connected.Complete(success); });
    const bool isConnected = co_await connected;
    co_return isConnected;
}

void LocalServices::StartAds() {
    TolvexAds& ads = TolvexBrumeServices::Get<TolvexAds>();
    ads.SetManager(std::make_unique<SimulatedAds>(ads));
}

void LocalServices::Open() {
    AnalyticsManager& analytics = TolvexBrumeServices::Get<AnalyticsManager>();
    analytics.AttributionUserId = IdentityPackage::GetIdentityService()->GetInstallationId();
    if (analytics.AppLaunchCount() == 1) analytics.TrackAttribution(Json::Object({{"network", "Organic"}}));
    static_cast<SimulatedStore&>(TolvexBrumeServices::Get<IAPMediator>().Store()).Open();
}

}  // namespace flumeway
