// Races without smart bots, and where racers come from.
#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/profiles/CountryCodeProvider.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/rivals/RubberBandingManager.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

// Both halves run in one race: first a rival is put far ahead and the player must gain speed, then
// the player is put ahead and the rivals must close up behind him.
TEST(PlainBotsTest, WhoTrailsIsHelpedAndWhoLeadsIsCaughtUp) {
    const Ride ride(5, 1.0f / 60, 0, false, "plain");
    ASSERT_FALSE(FeatureManager::IsOn(&FeatureConfiguration::SmartBots));
    FeatureManager::Configuration().FairRubberbanding.Config().IsEnabled = false;
    ride.Start();
    // Waits by the race clock, not by frames: the end is fixed when it is called, and the ride is
    // stepped until the clock has passed it.
    const auto wait = [&](float seconds) {
        const float end = RaceDeterminism::Time() + seconds;
        ride.Until([&] { return RaceDeterminism::Time() > end; });
    };
    CharController &player = Ride::Player(), &leader = *BotManager::Instance()->Bots[0]->characterController;
    const float track = player.pathFollower->SequenceTotalLength(),
                most = RubberBandingManager::Instance()->maxRaceDifferenceSpeed;
    ASSERT_GT(most, 0);
    // Each pair is a gap as a share of the track and the share of the greatest help it earns. On a
    // track of 2000 m a leader 150 m ahead gives half of it, one 600 m ahead the whole. The result
    // may be off by 3% of the greatest help.
    for (const auto& [ahead, share] : {std::pair{0.075f, 0.5f}, {0.3f, 1.0f}}) {
        leader.ReviveCharacter(Ride::Distance() + ahead * track, false);
        wait(0.5f);
        EXPECT_NEAR(player.RaceSpeed(), share * most, 0.03f * most) << ahead;
    }

    player.ReviveCharacter(0.5f * track, false);
    // Positive if the racer at that rank is behind the player. The rank is looked up anew at each
    // call, so it may be a different rival each time.
    const auto behind = [](size_t rank) {
        return Ride::Distance() -
               RaceManager::Instance()->RacingCharacters()[rank]->pathFollower->FollowerDistancePassed;
    };
    wait(0.9f);
    EXPECT_GT(behind(1), 100) << "not in the first second of a lead";
    ride.Until([&] { return behind(1) < 100; }, 6);
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        const float gap = Ride::Distance() - bot->characterController->pathFollower->FollowerDistancePassed;
        // Rivals settle in rows 12 m behind the player and every 6 m from there. A gap of 25 m is
        // measured against 12 + 6 * Round(13 / 6) = 24 and passes, one of 27 m is 3 m from either
        // row and fails.
        EXPECT_NEAR(gap, 12 + 6 * Round((gap - 12) / 6), 1.5f);
        EXPECT_EQ(bot->characterController->RaceSpeed(), player.RaceSpeed() + 10);
    }
}

TEST(CountryTest, WithoutAUsableAnswerItIsTheDefault) {
    const Ride ride(5);
    const LogCapture log;
    // An answer that parses but lacks the code gives an empty string, not the default. Three of
    // the five fall back to US, yet just one of them is logged as an error.
    const std::pair<const char*, const char*> answers[] = {{R"({"country": "Norway", "countryCode": "NO"})", "NO"},
                                                           {"", "US"},
                                                           {"null", "US"},
                                                           {"<html>", "US"},
                                                           {"{}", ""}};
    for (const auto& [answer, code] : answers) EXPECT_EQ(CountryCodeProvider::CodeOf(answer), code) << answer;
    EXPECT_EQ(log.Count("Error parsing country code"), 1);

    for (const char* const address : {"", "http://where.example", "https://where.example"}) {
        CountryCodeProvider::Instance()->lookupAddress = address;
        std::string code;
        CountryCodeProvider::Get([&](const std::string& found) { code = found; });
        // The answer may come some frames later, so the ride is stepped until the callback has
        // filled the string.
        ride.Until([&] { return !code.empty(); }, 1);
        EXPECT_EQ(code, "US") << address;
    }
    EXPECT_TRUE(log.Has("Request error [http://where.example, only https"));
    // The log covers all three addresses, and two of them end in a request error.
    EXPECT_EQ(log.Count("Request error"), 2);
}

}  // namespace
