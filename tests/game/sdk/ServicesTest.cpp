// The maker's services as the game sees them: their start, records, events, reports, the store.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Component.h"
#include "engine/scene/Loop.h"
#include "engine/system/Desktop.h"
#include "game/foundation/FeatureConfiguration.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/sdk/IAPMediator.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/analytics/AnalyticsRecords.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/LogContext.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/core/UnityThreadExecutor.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/services/SupportUserId.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace flumeway {

// Checks the services behind TolvexBrume: start, remote records, events, sessions, purchases, the
// module registry, the main-thread queue and small helpers. A test begins a launch with Begin or
// BeginStored, tells the simulated services how to answer through LocalAnswers, and then runs the
// Loop, which delivers the answers. The clock is fixed at noon and moves by hand, so times and
// dates can be compared exactly. Calling Begin again within a test plays a restart. SlopeRecord is
// a record that exists just for these tests; its defaults show up wherever stored data leaves a
// field out.
struct SlopeRecord {
    int Steepness = 3;
    std::string Name = "default";
    static const FieldTable& Fields();
};
FIELDS(SlopeRecord, Steepness, Name)

}  // namespace flumeway

namespace {

// Must stay in step with the literals further down: this moment is 1780315200 in Unix seconds, and
// its year replaces {year} in the profiles.
const DateTime noon(2026, 6, 1, 12, 0, 0, DateTime::Kind::Utc);

struct ServicesTest : testing::Test {
    void SetUp() override {
        Begin();
        Preferences::DeleteAll();
    }
    // Loop, clock and preferences are shared by the whole process, so they are put back to a fresh
    // state before the folder goes; otherwise the next test would inherit them.
    void TearDown() override {
        SetUp();
        std::filesystem::remove_all(folder);
    }
    static void Begin() {  // as a launch does
        Loop::Restart();
        Time::UseManualClock(noon.ticks);
        Graphics::Start();
        Assets::Mount("content");
    }
    // The ASSERT leaves only this helper when it fails, not the test that called it. The folder is
    // kept between calls, which is what lets a test play several launches on the same stored data.
    void BeginStored() {
        Begin();
        ASSERT_TRUE(Preferences::Open(folder));
    }
    // A file that does not exist reads as empty text, so a check on it fails by its content and
    // not by an exception.
    std::string FileText(const std::string& name) const {
        std::stringstream text;
        text << std::ifstream(folder + "/" + name).rdbuf();
        return text.str();
    }
    const std::string folder = testing::TempDir() + "flumeway_services";
};

// Global because the subscribers are plain functions that cannot capture anything. It survives
// from one test to the next, so each test that uses it clears it first.
std::vector<std::string> heard;
void HearStart(TolvexBrume::Result result) { heard.push_back("start " + result.CountryCode); }
void Fail(TolvexBrume::Result) { throw std::runtime_error("a careless subscriber"); }

TEST_F(ServicesTest, TheirStartIsToldOnceToEach) {
    // The country in the start result comes from this locale: fr_FR gives "FR".
    setenv("LC_ALL", "fr_FR.UTF-8", 1);
    heard.clear();
    TolvexBrume::SubscribeOnInitFinishedEvent(Fail);
    TolvexBrume::SubscribeOnInitFinishedEvent(HearStart);
    // The same function a second time must not be told twice.
    TolvexBrume::SubscribeOnInitFinishedEvent(HearStart);
    TolvexBrume::Start();
    // Start itself tells nobody; subscribers hear of it only when frames run.
    EXPECT_THAT(heard, ElementsAre());
    const LogCapture log;
    TolvexBrume::OnGameStarted({.level = "1"});
    EXPECT_TRUE(log.Has("OnGameStarted is called too early."));
    Loop::RunFrames(3);
    // One entry shows two things: the double subscription counted once, and the exception of the
    // subscriber before it did not keep the news from HearStart.
    EXPECT_THAT(heard, ElementsAre("start FR"));
    EXPECT_TRUE(log.Has("[TolvexBrume] Exception caught: std::runtime_error: a careless subscriber"));
    // After the start a subscriber is called at once, even one that was told before, so the list
    // grows from 1 to 2 without a frame.
    TolvexBrume::SubscribeOnInitFinishedEvent(HearStart);
    EXPECT_EQ(heard.size(), 2u) << "inside the call";
    // The environment belongs to the process, so the locale would reach later tests.
    unsetenv("LC_ALL");
}

// Fields of the extended profile are gathered first and then overwritten by the profile's own: if
// the base says 1 and the profile says 2 for a key, the result holds 2. The recursion ends at a
// profile without "extends", so profiles must not extend each other in a circle.
Json Configured(const std::string& profile, std::string_view record) {  // by all files that the profile builds on
    const Json file = Json::Parse(Assets::Text("config/" + profile));
    Json fields = file.Has("extends") ? Configured(file["extends"].AsText(), record) : Json::Object();
    for (const std::string& key : file[record].Keys()) fields.Set(key, file[record][key]);
    return fields;
}

// What a profile says about a record is in the record, and everything else is as in a new one.
TEST_F(ServicesTest, RecordsMatchTheirProfileFieldByField) {
    const Ref<FeatureConfiguration> configuration = new FeatureConfiguration;
    int compared = 0;
    for (const std::string& address : Assets::AddressesBelow("config")) {
        // Only the part up to the first slash is cut, so "config/a/b" gives "a/b", the name that
        // Configured and RemoteProfile::Use expect.
        const std::string profile = address.substr(address.find('/') + 1);
        RemoteProfile::Use(profile);
        for (const auto& [name, feature] : configuration->Features()) {
            // The records are used again for each profile. Without Renew, values of the previous
            // profile would stand in "before" and pass for defaults.
            feature->Renew();
            FeatureConfig& record = *feature->Record();
            const Json before = WriteFields(record.RecordFields(), record.Record());
            const Json configured = Configured(profile, record.RecordType());
            // "before" must be written ahead of this call, as it fills the same record in place.
            TolvexBrume::ReadItem(record);
            const Json after = WriteFields(record.RecordFields(), record.Record());
            for (const std::string& key : after.Keys()) {
                // A field named by the profile must have the profile's value; any other must still
                // have the value of the fresh record.
                std::string wanted = (configured.Has(key) ? configured : before)[key].ToText();
                if (const size_t year = wanted.find("{year}"); year != wanted.npos) wanted.replace(year, 6, "2026");
                EXPECT_EQ(after[key].ToText(), wanted) << profile << ": " << name << "." << key;
            }
            // The other direction: a misspelt key in a profile has no field in the record and
            // would go unnoticed by the loop above.
            for (const std::string& key : configured.Keys())
                EXPECT_TRUE(after.Has(key)) << profile << ": " << name << "." << key;
            compared += int(configured.Size());
        }
    }
    // Guards against a test that passes because it found no profiles or no fields. Inherited
    // fields count again for each profile.
    EXPECT_GT(compared, 50);
    Destroy(configuration);
}

TEST_F(ServicesTest, EarlyReadsGiveTheLastSessionsRecords) {
    const auto keep = [](std::string_view text) { Preferences::SetText("TolvexDial.LastSession", text); };
    // Each record leaves out one field: the first has no Name, the second no Steepness.
    keep(R"({"SlopeRecord": [{"Steepness": 7}, {"Name": "second"}]})");
    // The connection answers after a second, so all reads before the Loop runs see the last
    // session.
    LocalAnswers::Tell("connect", {.after = 1});
    TolvexBrume::Start();
    const LogCapture log;
    EXPECT_EQ(TolvexBrume::EarlyTolvexDial::GetItem<SlopeRecord>()->Steepness, 7);
    EXPECT_FALSE(log.Has("TolvexDial")) << "meant to be early";
    // The value is changed to 100 and read again as 7 below, so a caller cannot alter what others
    // get.
    std::optional<SlopeRecord> record = TolvexBrume::GetItem<SlopeRecord>();
    record->Steepness = 100;
    EXPECT_EQ(TolvexBrume::GetItemOrDefault<SlopeRecord>().Steepness, 7) << "everybody gets a copy";
    const std::vector<SlopeRecord> all = TolvexBrume::GetItemsOrDefaults<SlopeRecord>();
    ASSERT_EQ(all.size(), 2u);
    // A field missing from the stored text takes the default of the type: 3 for the second record.
    EXPECT_TRUE(all[1].Steepness == 3 && all[1].Name == "second");
    // Three ordinary reads came too early, but the warning for this type is written once.
    EXPECT_EQ(log.Count("TolvexBrume.GetItem<SlopeRecord> was called before TolvexDial finished initializing"), 1);
    EXPECT_EQ(log.Count("TolvexDial"), 1);

    Loop::RunFor(2);
    EXPECT_TRUE(TolvexBrume::IsTolvexDialReady());
    // Once connected, the kept records no longer count: a single read gives nothing, and the list
    // read gives one record of defaults.
    EXPECT_FALSE(TolvexBrume::GetItem<SlopeRecord>()) << "this session has none";
    EXPECT_EQ(TolvexBrume::GetItemsOrDefaults<SlopeRecord>().size(), 1u);

    // Not valid JSON, so the second launch has neither a kept profile that can be read nor a
    // connection.
    keep("{broken");
    const std::string stored = Preferences::GetText("TolvexDial.LastSession");
    Begin();
    keep(stored);
    LocalAnswers::Tell("connect", {.success = false});
    TolvexBrume::Start();
    heard.clear();
    TolvexBrume::SubscribeOnInitFinishedEvent(HearStart);
    Loop::RunFor(1);
    EXPECT_EQ(heard.size(), 1u) << "the start ends without a connection too";
    EXPECT_FALSE(TolvexBrume::IsTolvexDialReady());
    EXPECT_EQ(TolvexBrume::GetItemOrDefault<SlopeRecord>().Steepness, 3);
    EXPECT_FALSE(TolvexBrume::GetItemOrDefault<FlyingCollectiblesRemoteConfig>().BonusRaceCoinsEnabled)
        << "what ships with the game stands in for a kept profile that cannot be read";
}

TEST_F(ServicesTest, EventsKeepTheirKindsAndStandInAReadableFile) {
    BeginStored();
    // The consent is stored ahead of Start; without it nothing would be written to analytics.log.
    Preferences::SetInt("TolvexPrivacy.Analytics", true);
    TolvexBrume::Start();
    Loop::RunFrames(3);
    std::vector<AnalyticsEvent> events;
    TolvexBrumeServices::Get<AnalyticsManager>().EventTracked.Add(
        [&](const AnalyticsEvent& event) { events.push_back(event); });
    const AnalyticsProvider providers[] = {AnalyticsProvider::Adjust};
    // The text "7" and the number 7 must stay different kinds, and 0.1f must be written as 0.1 and
    // not with the digits of its binary value.
    TolvexBrume::TrackCustomEventWithContext("jump", Json::Object({{"level", "7"}, {"cup", 7}, {"time", 0.1f}}),
                                             "custom", providers);
    TolvexBrume::OnGameStarted({.level = "3", .seed = "12"});
    TolvexBrume::OnGameFinished({.level = "3", .status = true, .nbStars = 2});
    // One custom event, one start, one finish, and one more that follows the finish by itself.
    ASSERT_EQ(events.size(), 4u) << "the frames' figures follow a finished game";
    EXPECT_EQ(events[0].context.ToText(), R"({"level":"7","cup":7,"time":0.1})");
    EXPECT_THAT(events[0].providers, ElementsAre(AnalyticsProvider::Adjust));
    EXPECT_EQ(events[1].name, "game_start");
    EXPECT_EQ(events[2].data["nb_stars"].AsInteger(), 2);
    // A figure the game did not give stays null, so it cannot be mistaken for a real 0.
    EXPECT_TRUE(events[2].data["moves_used"].IsNull());

    // Data set here is attached to reports made later, so it has to come before LogException.
    TolvexBrume::SetCrashReportingCustomData("bootstrap_phase", "running");
    const LogCapture log;
    TolvexBrume::LogException(std::out_of_range("beyond the slide"));
    EXPECT_THAT(FileText("analytics.log"), HasSubstr(R"(jump (custom) {"level":"7","cup":7,"time":0.1})"));
    EXPECT_THAT(FileText("crashes.log"), HasSubstr("Z std::out_of_range: beyond the slide\n"
                                                   "    bootstrap_phase: running\n"));
}

TEST_F(ServicesTest, SessionsAreCounted) {
    const auto session = [] { return AnalyticsParametersInjector::GetCurrentQirSessionInfo(); };
    EXPECT_EQ(session().count, 0) << "nothing runs";
    TolvexBrume::Start();
    const QirSessionInfo first = session();
    EXPECT_TRUE(first.count == 1 && first.id.size() == 36);
    // Only the clock moves between pause and return; no frame runs, so the length measured is
    // exactly the time away.
    const auto away = [](double seconds) {
        Loop::NotifyPause(true);
        Time::MoveManualClock(seconds);
        Loop::NotifyPause(false);
    };
    // 200 seconds away keep the session, with the same id, and count towards its length.
    away(200);
    EXPECT_EQ(session().id, first.id);
    EXPECT_EQ(session().length, 200);
    // 301 seconds away end it: the count goes to 2, the id is new and the length starts from 0.
    away(301);
    EXPECT_TRUE(session().count == 2 && session().id != first.id && session().length == 0);
}

// A purchase delegate that writes down what it is told. Told() empties the messages, but the
// transactions stay for the life of the component, so their indices run on through all purchases
// of a test.
class Shop : public Component, public IPurchaseDelegate {
    COMPONENT_TYPE(Shop, Component)

public:
    std::vector<std::string> told;
    // The answer given to the store for a payment. With false the payment counts as not taken and
    // is told again at a later launch.
    bool takes = true;
    // The payment is noted even when it is refused, so a test can see the offer.
    bool OnPurchaseComplete(const ProductReceivedInfo& product) override {
        told.push_back("paid " + product.ProductId);
        transactions.push_back(product.TransactionId);
        return takes;
    }
    void OnPurchaseFailure(TolvexPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           std::string_view) override {
        told.push_back(product.ProductId + " failed: " + std::string(EnumName(reason)));
    }
    void OnPurchaseDeferred(const ProductReceivedInfo& product) override {
        told.push_back("deferred " + product.ProductId);
    }
    void OnInitializationStateChanged(const IdentifiedIAPStatus& status) override {
        told.push_back(status.status.iapInitializationState == IAPInitializationState::Initialized ? "open" : "closed");
    }
    // Returns the messages and leaves the list empty, so each check sees only what came since the
    // last one.
    std::vector<std::string> Told() { return std::exchange(told, {}); }
    std::vector<std::string> transactions;
};
FIELDS(Shop)

TEST_F(ServicesTest, TheStoreAnswersAsItIsTold) {
    TolvexBrume::Start();
    Shop& shop = SceneObject::Create("shop").AddComponent<Shop>();
    TolvexBrume::RegisterIAPListener(Ref<Shop>(&shop));
    // Before the store has opened, a price is an empty text and no error.
    EXPECT_EQ(TolvexBrume::GetLocalizedProductPrice("smallgems"), "") << "not yet";
    Loop::RunFor(1);
    EXPECT_EQ(shop.Told().back(), "open");
    EXPECT_EQ(TolvexBrume::GetLocalizedProductPrice("smallgems"), "$0.99");
    EXPECT_EQ(TolvexBrume::GetLocalizedProductPriceInfo("smallgems")->isoCurrencyCode, "USD");
    EXPECT_FALSE(TolvexBrume::GetLocalizedProductPriceInfo("air"));

    struct Case {
        std::string product;
        LocalAnswer answer;
        std::vector<std::string> told;
    };
    // The table covers a plain payment, a late one told twice, a cancelled one, a deferred one,
    // one that is never answered (times 0), and a product the store does not know, which fails
    // although the answer itself is a success.
    const Case cases[] = {
        {"smallgems", {}, {"paid smallgems"}},
        {"smallgems", {.after = 100, .times = 2}, {"paid smallgems", "paid smallgems"}},
        {"smallgems", {.success = false, .reason = "UserCancelled"}, {"smallgems failed: UserCancelled"}},
        {"smallgems", {.success = false, .reason = "Deferred"}, {"deferred smallgems"}},
        {"smallgems", {.times = 0}, {}},
        {"air", {}, {"air failed: ProductUnavailable"}},
    };
    for (const Case& one : cases) {
        LocalAnswers::Tell("purchase", one.answer);
        TolvexBrume::Purchase(Bundle(one.product));
        // Holds only because Told() emptied the list in the round before.
        EXPECT_THAT(shop.told, ElementsAre()) << "never inside the call";
        // 101 seconds outlast the longest delay in the table, 100. The unanswered case waits as
        // long, so its silence means something.
        Loop::RunFor(101, 0.5f);
        EXPECT_EQ(shop.Told(), one.told);
    }
    // Index 0 belongs to the first case; the second case added 1 and 2. Equal ids let the game
    // recognise the repetition.
    EXPECT_EQ(shop.transactions[1], shop.transactions[2]) << "the same payment, told twice";
    EXPECT_TRUE(TolvexBrume::IsIAPEnabled() && !TolvexBrume::IsChinaApp());
}

TEST_F(ServicesTest, APaymentIsToldUntilTheGameHasTakenIt) {
    // Plays one launch on the stored folder. The Shop joins after the store has opened and must
    // still hear "open". It belongs to the scene of that launch, so the returned pointer is to be
    // used before the next one.
    const auto launch = [this](bool takes) {
        BeginStored();
        TolvexBrume::Start();
        Loop::RunFor(1);
        Shop& shop = SceneObject::Create("shop").AddComponent<Shop>();
        shop.takes = takes;
        TolvexBrume::RegisterIAPListener(Ref<Shop>(&shop));
        Loop::RunFrames(2);
        return &shop;
    };
    launch(true);
    // The purchase is made but the game never hears of it, as if it had ended in between.
    LocalAnswers::Tell("purchase", {.times = 0});
    TolvexBrume::Purchase(Bundle("largegems"));
    Loop::RunFor(1);
    // The payment turns up after the restart and is refused, so the next launch tells it again.
    // That one takes it, and the last launch hears only "open".
    EXPECT_THAT(launch(false)->told, ElementsAre("open", "paid largegems")) << "after a restart";
    EXPECT_THAT(launch(true)->told, ElementsAre("open", "paid largegems"));
    EXPECT_THAT(launch(true)->told, ElementsAre("open"));
}

TEST_F(ServicesTest, ModulesAreFoundByTheirType) {
    struct Pump {
        int strength;
    };
    using Services = TolvexBrumeServices;
    int heardStrength = 0;
    // Registered while there is no Pump yet; the callback waits for the first one.
    Services::WhenServiceRegistered<Pump>([&](Pump& pump) { heardStrength += pump.strength; });
    EXPECT_EQ(Services::TryGet<Pump>(), nullptr);
    // TryGet answers a missing module with null, Get with an exception.
    EXPECT_THROW(Services::Get<Pump>(), std::logic_error);
    EXPECT_THROW(TolvexBrume::Purchase(Bundle("smallgems")), std::logic_error) << "without a store";
    int made = 0;
    // The comma expression counts the calls and then makes the module. By the time AddFactory
    // returns, the factory has run once and the waiting callback has added 3.
    Services::AddFactory<Pump>([&] { return ++made, std::make_shared<Pump>(Pump{3}); });
    EXPECT_TRUE(made == 1 && heardStrength == 3 && Services::Exists<Pump>());
    // A second module of a type is refused; a deliberate change has to go through Replace.
    EXPECT_THROW(Services::Add(std::make_shared<Pump>()), std::logic_error);
    Services::Replace(std::make_shared<Pump>(Pump{5}));
    EXPECT_EQ(Services::Get<Pump>().strength, 5);
    // Replace does not tell the callback again, or the sum would be 3 + 5 = 8.
    EXPECT_EQ(heardStrength, 3) << "told once";
    Services::Clear();
    EXPECT_FALSE(Services::IsRegistered<Pump>());
}

TEST_F(ServicesTest, OtherThreadsReachTheMainThreadInTheirOrder) {
    UnityThreadExecutor::Initialize();
    std::vector<int> done;
    UnityThreadExecutor::Execute([&] { done.push_back(0); });
    // On the main thread the work runs inside the call, without a frame.
    EXPECT_THAT(done, ElementsAre(0));
    // The join comes before any check, so "done" is never touched by two threads at once.
    std::thread([&] {
        UnityThreadExecutor::Execute([&] { done.push_back(1); });
        UnityThreadExecutor::Execute([] { throw std::runtime_error("at sea"); });
        UnityThreadExecutor::Execute([&] { done.push_back(2); });
    }).join();
    // Work from the other thread is still queued; it must not run there.
    EXPECT_EQ(done.size(), 1u);
    const LogCapture log;
    Loop::RunFrame(0.02f);
    // The exception of the middle entry is logged and does not hold back the one after it.
    EXPECT_THAT(done, ElementsAre(0, 1, 2));
    EXPECT_TRUE(log.Has("[UnityThreadExecutor] Exception during queued event execution: std::runtime_error: at sea"));
}

TEST_F(ServicesTest, SmallHelpers) {
    EXPECT_EQ(TimeUtils::NowAsTimeStamp(), 1780315200);
    EXPECT_EQ(*TimeUtils::TimeStampToDateTime(1780315200), noon);
    // A negative time stamp gives no date at all.
    EXPECT_FALSE(TimeUtils::TimeStampToDateTime(-1));
    // A tick is 100 nanoseconds, so 70,000 of them are 7 milliseconds, written with three digits
    // as .007.
    EXPECT_EQ(DateTimeExtension::ToIsoFormat(noon + TimeSpan{70'000}), "2026-06-01T12:00:00.007Z");

    Json dictionary = Json::Object({{"none", Json()}});
    DictionaryExtension::AddIfNotNull(dictionary, "a", "x");
    DictionaryExtension::AddIfNotNull(dictionary, "b", "");
    // The empty value is replaced by the fallback "y"; "b" above has no fallback and is left out.
    DictionaryExtension::AddIfNotNull(dictionary, "c", "", "y");
    // The null stored under "none" is dropped in the text as well.
    EXPECT_EQ(DictionaryExtension::ToJson(dictionary), R"({"a":"x","c":"y"})");

    // Only a region of letters counts: the number 419 and a locale without a region give nothing,
    // and the script Hant is passed over to reach TW.
    const std::pair<const char*, const char*> countries[] = {
        {"pt_BR.UTF-8", "BR"}, {"es_419", ""}, {"eo", ""}, {"zh_Hant_TW", "TW"}};
    for (const auto& [locale, country] : countries) {
        setenv("LC_ALL", locale, 1);
        EXPECT_EQ(PrivacyUtils::GetLocale(), country) << locale;
    }
    unsetenv("LC_ALL");

    StringExtension::CopyToClipboard("id 7");
    EXPECT_EQ(Desktop::Clipboard(), "id 7");
    const LogCapture log;
    EXPECT_TRUE(Desktop::OpenLink("https://example.com/terms"));
    // Each is refused for its form: a scheme for files, a text that reads like a command option, a
    // script, and an address with one slash.
    for (const char* const address : {"file:///etc/passwd", "-e x", "javascript:0", "http:/x"})
        EXPECT_FALSE(Desktop::OpenLink(address));
    // Refused links leave the last opened one in place.
    EXPECT_EQ(Desktop::LastLink(), "https://example.com/terms");

    LogContext context("Test");
    LogCategory& category = context.GetOrCreateCategory("Pool");
    category.ErrorTag("Tag", "deep");
    // Error lets only errors through, so the warning is dropped; with Enabled off even an error
    // is.
    category.Verbosity = LogVerbosity::Error;
    category.Warn("quiet");
    category.Enabled = false;
    category.Error("off");
    // The same name gives the same category object, so a change of its settings holds for everyone
    // who asks for it.
    EXPECT_TRUE(&category == &context.GetOrCreateCategory("Pool") && log.Has("[Pool] [Tag] deep"));
    EXPECT_FALSE(log.Has("quiet") || log.Has("off"));

    EXPECT_EQ(SupportUserId::Provider().GetUserId(), "");
    Preferences::SetText("TOLVEX_ANALYTICS_USER_IDENTIFIER", "abc");
    EXPECT_EQ(SupportUserId::Provider().GetUserId(), "abc");
}

}  // namespace
