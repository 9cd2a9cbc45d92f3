#include "engine/data/Preferences.h"
#include "engine/system/Desktop.h"
#include "game/debug/CheatsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/race/flow/EventBus.h"
#include "game/sdk/IGameServicesClient.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/analytics/AnalyticsRecords.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/rating/AppRater.h"
#include "game/services/AchievementsHelper.h"
#include "game/services/AnalyticsController.h"
#include "game/services/AppRaterManager.h"
#include "game/services/MarketingEventsHandler.h"
#include "tests/game/cups/CupGame.h"
#include "tests/support/Launch.h"
#include "tests/support/Ride.h"

#include <fstream>

namespace flumeway {
namespace {

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

// The events from now on, each as its name and the values of some keys.
struct HeardEvents {
    explicit HeardEvents(std::vector<std::string> keys) {
        TolvexBrumeServices::Get<AnalyticsManager>().EventTracked.Add([all = all, keys](const AnalyticsEvent& event) {
            if (event.type != "custom") return;
            all->push_back(event.name);
            for (const std::string& key : keys)
                if (event.context.Has(key)) all->back() += " " + event.context[key].ToText();
        });
    }
    std::vector<std::string> Take() const { return std::exchange(*all, {}); }
    std::shared_ptr<std::vector<std::string>> all = std::make_shared<std::vector<std::string>>();
};

using Marketing = Launch;

TEST_F(Marketing, ReportsEachDayOnceAndTagsFromTheThresholdOn) {
    Prepare();
    Start();
    SceneObject::Create("Marketing").AddComponent<MarketingEventsHandler>();
    const HeardEvents events({"playtime", "sessionCount"});
    Preferences::SetInt("MarketingEventsHandler.LastPlayTimeInSeconds", 19 * 60 - 10);
    Loop::RunFor(6);
    EXPECT_THAT(events.Take(), IsEmpty());
    Time::MoveManualClock(30 * 3600);
    Loop::RunFor(11);
    EXPECT_THAT(events.Take(), ElementsAre("d0_playtime 19", "d0pl00 19", "d0_playtime_tagged_user", "d0pltu",
                                           "d0_nb_sessions 1", "d0se00 1"));
    Time::MoveManualClock(18 * 3600);
    Loop::RunFor(11);
    EXPECT_THAT(events.Take(), ElementsAre("d1_playtime 19", "d1pl00 19", "d1_nb_sessions 1", "d1se00 1"));

    for (const int number : {6, 7, 8}) {
        AnalyticsController::TrackCupCompleteAdjust(number);
        AnalyticsController::TrackReachPoolAdjust(number);
    }
    EXPECT_THAT(events.Take(), ElementsAre("po0007", "cu0008", "po0008"));
}

TEST_F(Marketing, ARatingIsAskedForEveryThreeDaysAlsoWhenItsClockTurnsOver) {
    Prepare();
    Time::UseManualClock(DateTime(2038, 1, 18).ticks);
    Start();
    for (int game = 0; game < AppRater::GamesBeforeFirstPrompt; ++game) TolvexBrume::OnGameStarted({});
    for (const bool isAsked : {true, false, false, true, false, false, true}) {
        TolvexBrume::TryToShowAppRater();
        EXPECT_EQ(TolvexBrumeServices::Get<AppRater>().IsShowing(), isAsked) << DateTime::UtcNow().ToText("MM-dd");
        if (isAsked) AndroidBridge::SendMessage("TolvexAppRater", NativeRatingDialog::NeutralMessage, "");
        Time::MoveManualClock(24 * 3600);
    }
}

TEST(ReviewPrompt, ComesAfterEnoughCupsAndEachAnswerGoesItsWay) {
    const struct {
        bool isVariant;
        bool showsReview;
        std::vector<bool> storeAnswers;
        const char* stars;
        const char* outcome;  // empty: no review was asked for
        bool opensStore;
        float storeSeconds = -1;  // above 0: it answers while the next race runs
    } cases[] = {
        {true, true, {true, true}, "5", "\"launch_completed_unconfirmed\" false", false},
        {true, true, {true, false}, "5", "\"launch_failed\" true", true},
        {true, true, {false}, "5", "\"request_failed\" true", true},
        {true, false, {}, "5", "\"in_app_review_disabled\" true", true},
        {true, true, {}, "4", "", false},
        {false, true, {}, "5", "", true},
        {true, true, {false}, "5", "", false, 12},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        const Ride ride(1, 1.0f / 60, 0, false, "defaults");  // where no card comes before the question
        ReviewPromptRemoteConfig& config = FeatureManager::Configuration().ReviewPrompt.Config();
        config.IsEnabled = one.isVariant;
        config.ShowInAppRating = one.showsReview;
        for (int game = 0; game < AppRater::GamesBeforeFirstPrompt; ++game) TolvexBrume::OnGameStarted({});
        for (int cup = 1; cup <= (one.isVariant ? 3 : 2); ++cup) {
            EXPECT_FALSE(AppRaterManager::WasAppRaterJustTriggered(60));
            CupManager::Instance()->CompleteCurrentCup();
            EventBus::OnMainMenu.Raise();
        }
        if (one.isVariant) {
            EventBus::OnRaceStart.Raise();
            EventBus::OnMainMenu.Raise();
            Loop::RunFor(1);
            EXPECT_FALSE(AppRaterManager::WasAppRaterJustTriggered(60)) << "a race has been lost since";
            CupManager::Instance()->CompleteCurrentCup();
            EventBus::OnMainMenu.Raise();
        }
        ride.Until([] { return AppRaterManager::WasAppRaterJustTriggered(60); }, 10);

        const HeardEvents events({"rating", "outcome", "store_fallback_opened"});
        Desktop::OpenLink("https://before.example/");
        for (const bool success : one.storeAnswers)
            LocalAnswers::Tell("review", {.success = success, .after = one.storeSeconds});
        AndroidBridge::SendMessage("TolvexAppRater", "OnPositiveButtonClick", one.stars);
        if (one.storeSeconds > 0) {
            ride.Start();
            ride.Until([] { return RaceDeterminism::Time() > 12; });
            EXPECT_EQ(Desktop::LastLink(), "https://before.example/") << "a page over the race";
            GameManager::Instance()->OpenMenu();
            ride.Until([] { return Desktop::LastLink().ends_with("id=com.tolvex.flumeway"); }, 10);
            continue;
        }
        std::vector<std::string> expected{Format("player_rating_log {0}", one.stars)};
        if (*one.outcome) expected.push_back(Format("player_rating_review_flow {0}", one.outcome));
        EXPECT_EQ(events.Take(), expected);
        EXPECT_EQ(Desktop::LastLink().ends_with("id=com.tolvex.flumeway"), one.opensStore);

        Time::MoveManualClock(30 * 24 * 3600);
        TolvexBrume::TryToShowAppRater();
        EXPECT_FALSE(AppRaterManager::WasAppRaterJustTriggered(60)) << "who has answered is left alone";
    }
}

TEST(RaceRecord, CountsACupOnlyWhenItsLastRaceIsWon) {
    for (const auto& [profile, cup, counts] :
         {std::tuple{"live", 1, "0 0 1 "}, {"live", 2, "1 1 2 "}, {"map", 1, "0 0 0 "}, {"map", 3, "2 2 2 "}}) {
        const CupGame game(cup, 1, profile);
        std::string counted;
        std::map<std::string, std::string> started;
        TolvexBrumeServices::Get<AnalyticsManager>().EventTracked.Add([&](const AnalyticsEvent& event) {
            for (const char* const key : {"total_races", "level", "race_number", "level_mechanics"}) {
                if (event.name == "game_start") started[key] = event.context[key].ToText();
                if (event.name == "game_finish") EXPECT_EQ(event.context[key].ToText(), started[key]) << key;
            }
            if (event.name == "game_finish") counted += event.context["cupCount"].ToText() + " ";
        });
        for (int race = 0; race < 3; ++race) {
            game.UntilRacing();
            PlayerController::Rider()->ReachedLastTube();
            EliminationRaceManager::LeaveToNextRace();
            game.Until([] { return !GameManager::GameStarted(); });
        }
        EXPECT_EQ(counted, counts) << profile << " " << cup;
    }
}

struct ScriptedGameServices final : IGameServicesClient {
    void Activate() override {}
    bool IsAuthenticated() const override { return isSignedIn; }
    void SignInSilently(SignedIn then) override {
        if (answersSilently) then(SignInStatus::InternalError);
    }
    void SignInInteractively(SignedIn then) override {
        ++prompts;
        isSignedIn = accepts;
        then(accepts ? SignInStatus::Success : SignInStatus::Canceled);
    }
    void ReportProgress(const std::string&, double percent, Reported) override { reports.push_back(percent); }
    void ReportScore(int64_t, const std::string&, Reported) override {}

    bool answersSilently = true;
    bool accepts = false;
    bool isSignedIn = false;
    int prompts = 0;
    std::vector<double> reports;
};

struct Achievements : Launch {
    void Relaunch(bool answersSilently = true) {
        Prepare();
        Start();
        client = std::make_shared<ScriptedGameServices>();
        client->answersSilently = answersSilently;
        TolvexBrumeServices::Replace<IGameServicesClient>(client);
        init = AchievementsHelper::Init();
        Loop::RunFor(1);
    }
    std::shared_ptr<ScriptedGameServices> client;
    Task<> init;
};

TEST_F(Achievements, WhoDeclinedIsNotAskedAgainAndLosesNoCount) {
    Relaunch();
    EXPECT_EQ(client->prompts, 1);
    EventBus::OnEnterPool.Raise();
    EXPECT_THAT(client->reports, IsEmpty());

    Relaunch();
    EXPECT_EQ(client->prompts, 0);
    client->accepts = true;
    AchievementsHelper::PromptManualSignIn();
    EventBus::OnEnterPool.Raise();
    EXPECT_THAT(client->reports, ElementsAre(4));
}

TEST_F(Achievements, ASignInThatNeverAnswersIsGivenUp) {
    const LogCapture log;
    Relaunch(false);
    EXPECT_FALSE(init.IsOver());
    Loop::RunFor(71);
    EXPECT_TRUE(init.Succeeded());
    EXPECT_TRUE(log.Has("never fired within 10s"));
}

TEST(AchievementsOfCups, AreForCupsThatWereWon) {
    const CupGame game(1);
    const auto client = std::make_shared<ScriptedGameServices>();
    client->isSignedIn = true;
    TolvexBrumeServices::Replace<IGameServicesClient>(client);
    CupGame::Cups().ResetCurrentCupProgress();
    EXPECT_THAT(client->reports, IsEmpty());
    for (int won = 0; won < 10; ++won) CupGame::Cups().CompleteCurrentCup();
    CupGame::Cups().ResetCurrentCupProgress();
    EXPECT_THAT(client->reports, ElementsAre(100, 100));
}

using Wiping = Launch;

TEST_F(Wiping, FollowsNoLinkAndSparesWhatIsNotTheGames) {
    namespace fs = std::filesystem;
    const std::string home = folder + "/home", data = home + "/data";
    fs::create_directories(data + "/TolvexAnalyticsSDK");
    fs::create_directories(data + "/letters");
    std::ofstream(home + "/letter") << "dear";
    std::ofstream(data + "/preferences.db-wal") << "coins";
    std::ofstream(data + "/Imgur.txt") << "mine";
    fs::create_directory_symlink(home, data + "/shared_prefs");
    fs::create_directory_symlink(home, data + "/TolvexAnalyticsSDK/link");
    const std::string realHome = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", home.c_str(), 1);
    for (const std::string& refused : {home, data + "/..", data + "/shared_prefs", folder})
        EXPECT_THROW(CheatsManager::EmptyFolder(refused), std::runtime_error) << refused;
    CheatsManager::EmptyFolder(data);
    setenv("HOME", realHome.c_str(), 1);
    EXPECT_THAT(std::vector<fs::path>(fs::directory_iterator(data), {}),
                testing::UnorderedElementsAre(data + "/letters", data + "/Imgur.txt"));
    EXPECT_TRUE(fs::exists(home + "/letter"));
}

}  // namespace
}  // namespace flumeway
