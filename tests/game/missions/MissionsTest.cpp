// Every day's missions, those of skins and those of the main menu.
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/ConsecutivePlayDaysTracker.h"
#include "game/meta/missions/MissionsGenericParams.h"
#include "game/meta/missions/skins/LeagueMissionMatcher.h"
#include "game/meta/missions/skins/MainMenuMissionsService.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/missions/views/MissionsToastManager.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/loading/LoadingView.h"
#include "tests/support/MissionGame.h"

#include <gtest/gtest.h>

namespace flumeway {

using namespace engine;
using Reports = MissionsReportController;

TEST(Missions, WhatAReportAddsDependsOnItsParameters) {
    using enum MissionsType;
    using enum MissionsReportParamType;
    const MissionGame game;
    const Mission places = game.Tally("mission_1"), coins = game.Tally("mission_7"), hero = game.Tally("mission_3"),
                  days = game.Tally("mission_59"), league = game.Tally("mission_62"), race = game.Tally("mission_23");
    const struct {
        const char* what;
        std::function<void()> report;
        Mission mission;
        int progress;
    } cases[] = {
        {"third", [] { Reports::ReportMission(Race_Rank, Rank, "2"); }, places, 1},
        {"fourth", [] { Reports::ReportMission(Race_Rank, Rank, "3"); }, places, 1},
        {"no number", [] { Reports::ReportMission(Race_Rank, Rank, "x"); }, places, 1},
        {"no place", [] { Reports::ReportMission(Race_Rank); }, places, 2},
        {"coins",
         [] {
             Reports::ReportCurrencyMission(CurrencyType::Coins, {{Amount, "30"}});
         },
         coins, 30},
        {"other money",
         [] {
             Reports::ReportCurrencyMission(CurrencyType::XP, {{Amount, "30"}});
         },
         coins, 30},
        {"coins of the menu, where those of a race are wanted", [] {}, race, 0},
        {"another hero", [] { Reports::ReportMission(WinRace_Character, Character_Name, "Nobody"); }, hero, 0},
        {"a bare amount", [] { Reports::ReportMission(WinRace_Character, 5); }, hero, 0},
        {"that hero", [=] { Reports::ReportMission(WinRace_Character, Character_Name, hero->GetGenericParam()); }, hero,
         1},
        {"a streak", [] { Reports::ReportMission(Play_Days_Consecutive, 5); }, days, 5},
        {"a broken one", [] { Reports::ReportMission(Play_Days_Consecutive, 1); }, days, 1},
        {"the same league", [] { Reports::ReportMission(Reach_League, League_Name, "Bronze"); }, league, 0},
        {"a higher one", [] { Reports::ReportMission(Reach_League, League_Name, "Gold I"); }, league,
         league->GetGoal()},
    };
    for (const auto& one : cases) {
        one.report();
        EXPECT_EQ(one.mission->GetProgress(), one.progress) << one.what;
    }
    race->AddProgress(30);
    EventBus::OnRaceStart.Raise();
    EXPECT_EQ(race->GetProgress(), 0) << "coins of a race that is tried again";
    GameManager::ExitMainMenu();
    for (const auto& [mode, progress] : {std::pair(LevelMode::Slingshot, 0), {LevelMode::Normal, 30}}) {
        LevelManager::Instance()->Mode = mode;
        Reports::ReportCurrencyMission(CurrencyType::Coins, {{Amount, "30"}});
        EXPECT_EQ(race->GetProgress(), progress) << "coins of the slingshot, then of a race";
    }
    for (const auto& [rank, goal, isReached] : {std::tuple("Gold II", "gold 2", true),
                                                {"Gold I", "Gold 2", false},
                                                {"Ruby I", "Gold", true},
                                                {"Champion III", "Grand Champion", false},
                                                {"Gold I", "Wood", false}})
        EXPECT_EQ(LeagueMissionMatcher::HasReachedLeague(rank, goal), isReached) << rank << " for " << goal;
}

TEST(Missions, AFlightIntoThePoolIsOneLanding) {
    const MissionGame game;
    const Mission landings = game.Tally("mission_19");
    game.Play(R"({"tap": "Play"}, {"until": "screen InGameScreen", "within": 60})");
    PlayerController::Rider()->ForceControlJump();
    PlayerController::Rider()->PoolWaterEntered();
    EXPECT_EQ(landings->GetProgress(), 1);
}

TEST(Missions, GoalsChangeWithEveryClaim) {
    const auto goalsOf = [](MissionsRepetition repetition, std::vector<int> goals) {
        const MissionsSettings settings{
            ._missionId = std::string(EnumName(repetition)), ._missionsRepetition = repetition, ._goals = goals};
        MissionsData mission(settings);
        std::vector<int> met;
        for (int claim = 0; claim < 4; ++claim, mission.Close()) met.push_back(mission.GetGoal());
        return met;
    };
    EXPECT_EQ(goalsOf(MissionsRepetition::Repeated_Incrimental, {5, 10, 20}), std::vector({5, 10, 20, 20}));
    EXPECT_EQ(goalsOf(MissionsRepetition::Repeated_Random, {5, 10}), std::vector({5, 10, 5, 10}));
    EXPECT_EQ(goalsOf(MissionsRepetition::Once, {}), std::vector({1, 1, 1, 1}));
    Loop::Restart();
}

// In one run of the program, which goes on while the player sleeps and flies.
TEST(Missions, DaysInARowAreThoseOfThePlayersOwnCalendar) {
    constexpr const char *LosAngeles = "LAX8", *Auckland = "AKL-13";
    const struct {
        const char* zone;
        DateTime utc;
        int streak;
        const char* why;
    } visits[] = {
        {Auckland, {2026, 1, 13, 19}, 6, "the 12th was written by the calendar of Greenwich, where it is the 13th"},
        {Auckland, {2026, 1, 14, 10}, 6, "twice on the 14th"},
        {Auckland, {2026, 1, 15, 10}, 7, "the 15th"},
        {LosAngeles, {2026, 1, 15, 15}, 7, "he has flown, and it is the 15th again"},
        {LosAngeles, {2026, 1, 17, 7}, 8, "late on the 16th, when Greenwich has the 17th"},
        {LosAngeles, {2026, 1, 18, 1}, 9, "the 17th"},
        {Auckland, {2026, 1, 18, 18}, 10, "he has flown over the 18th"},
        {LosAngeles, {2026, 1, 19, 7}, 10, "back on the 18th: nobody gains days by flying"},
        {Auckland, {2026, 1, 19, 9}, 10, "and to the 19th once more"},
        {Auckland, {2026, 1, 20, 12}, 0, "the 20th is missed, though Greenwich still has it"},
        {Auckland, {2026, 1, 25, 12}, 0, "a clock that was wrong"},
        {Auckland, {2026, 1, 21, 12}, 0, "and is right again"},
        {Auckland, {2026, 1, 22, 12}, 1, "counts on"},
    };
    Loop::Restart();
    Preferences::DeleteAll();
    Preferences::SetText("Missions_ConsecutivePlayDays_LastDate", "2026-01-12");
    Preferences::SetInt("Missions_ConsecutivePlayDays_Streak", 5);
    for (const auto& visit : visits) {
        setenv("TZ", visit.zone, 1);
        Time::UseManualClock(visit.utc.ticks);
        tzset();
        ConsecutivePlayDaysTracker::TryRegisterPlayDay();
        EXPECT_EQ(Preferences::GetInt("Missions_ConsecutivePlayDays_Streak"), visit.streak) << visit.why;
    }
    unsetenv("TZ");
    tzset();
    Loop::Restart();
}

TEST(Missions, ADayCountsAlsoWhenTheGameStayedInMemory) {
    const MissionGame game;
    Loop::NotifyPause(true);
    Time::SetUtcForTests((DateTime::UtcNow() + TimeSpan::FromDays(1)).ticks);
    Loop::NotifyPause(false);
    EXPECT_EQ(Preferences::GetInt("Missions_ConsecutivePlayDays_Streak"), 1);
}

// As by coins that were owed when the game ended.
TEST(Missions, WhatIsDoneWhileTheGameLoadsIsToldOnceThePlayerSeesIt) {
    bool isTold = false;
    MissionGame game([&] {
        if (ABTestLoader::IsLoadingComplete()) return;
        MissionGame::Daily().MissionAt(0)->AddProgress(1000);
        Loop::Ended().Add([&] {
            if (isTold || !MissionsToastManager::Instance()->GetToastView(false)->Owner().IsActive()) return;
            isTold = true;
            EXPECT_TRUE(CurrencyHUD::Instance()->IsShown()) << "it would come where the purse will be";
            EXPECT_FALSE(LoadingView::Instance()->IsCovering());
        });
    });
    EXPECT_FALSE(isTold);
    game.Restart();
    EXPECT_TRUE(isTold);

    MissionGame::Daily().MissionAt(1)->AddProgress(1000000);
    Loop::RunFor(1);
    MissionGame::Daily().MissionAt(2)->AddProgress(1000000);
    const double end = Time::UnscaledNow() + 8;
    LoadingView::Show(
        nullptr, [end] { return Time::UnscaledNow() >= end; }, true, true, "a test");
    Loop::RunFor(10);
    EXPECT_TRUE(MissionsToastManager::Instance()->GetToastView(false)->Owner().IsActive()) << "also the next in line";
}

TEST(Missions, AClaimedSlotRefillsAfterTwelveHoursWhateverTheClockDid) {
    MissionGame game;
    const std::string first = game.Daily().MissionAt(0)->Id();
    const auto isWaiting = [&] {
        return game.Daily().MissionAt(0)->Id() == first && game.Daily().MissionAt(0)->IsClaimed();
    };
    const auto hasBadge = [] {
        return Scenes::FindObject("Interface/Navigation/NavigationBar")->Find("Tabs/Missions/Notification")->IsActive();
    };
    game.Play(R"({"mission": 0})");
    EXPECT_TRUE(hasBadge());
    game.Play(
        R"({"tap": "Missions"}, {"tap": "Claim"}, {"wait": 4}, {"clock": -86400}, {"wait": 2}, {"tap": "Home"}, {"wait": 1})");
    EXPECT_FALSE(hasBadge());
    EXPECT_TRUE(isWaiting());
    game.Restart(24 + 11.9);
    game.Play(R"({"tap": "Missions"}, {"wait": 2})");
    EXPECT_TRUE(isWaiting());
    game.Play(R"({"clock": 400}, {"wait": 2})");
    EXPECT_TRUE(game.Daily().MissionAt(0)->IsActive());
    EXPECT_NE(game.Daily().MissionAt(0)->Id(), first);
    EXPECT_EQ(MissionsRewardManager::Instance()->RewardProgress(), 1);
}

TEST(Missions, ASecondTapNeitherClaimsNorChargesAgain) {
    const MissionGame game;
    MissionsManager::Config().GemsUnlock = true;
    CurrencyManager::Instance()->SetBalance(CurrencyType::Gems, 100, TransactionPlacement::cheat);
    game.Play(
        R"({"mission": 1}, {"tap": "Missions"}, {"tap": "Claim"}, {"tap": "Claim"}, {"tap": "Home"}, {"tap": "Missions"},
                 {"wait": 0.32}, {"tap": "Claim"}, {"wait": 4})");
    EXPECT_EQ(MissionsRewardManager::Instance()->RewardProgress(), 2);
    game.Play(R"({"tap": "UnlockForGems"}, {"tap": "UnlockForGems"}, {"wait": 1.2})");
    EXPECT_EQ(game.Balance(CurrencyType::Gems), 70);
    EXPECT_TRUE(game.Daily().MissionAt(1)->IsActive());

    MissionsManager::Config().GemsUnlock = false;
    game.Play(
        R"({"mission": 0}, {"tap": "Claim"}, {"wait": 4}, {"answer": "rewarded", "success": false}, {"tap": "Video"}, {"wait": 2})");
    EXPECT_TRUE(game.Daily().MissionAt(0)->IsClaimed());
    game.Play(R"({"answer": "rewarded"}, {"tap": "Video"}, {"wait": 2})");
    EXPECT_TRUE(game.Daily().MissionAt(0)->IsActive());
}

TEST(Missions, WhatIsDoneStaysThoughItHasBecomeImpossible) {
    bool hasLeagues = true;
    MissionGame game([] {}, [&] { FeatureManager::Configuration().Leagues.Config().IsEnabled = hasLeagues; });
    CurrencyManager::Instance()->GetCurrency(CurrencyType::XP)->SetBalance(40'000);  // no league is left to reach
    for (const LeaguesStepData& step : game.Leagues().Configuration().Steps) step.IsCompleted().SetValue(true);
    for (const bool isOn : {true, false})
        for (const MissionsState state : {MissionsState::Complete, MissionsState::Active}) {
            hasLeagues = isOn;
            game.Daily().MissionAt(2)->Select(false);
            Preferences::SetInt("MissionsData_mission_62_Selected", 1);
            Preferences::SetInt("MissionsData_mission_62_State", int(state));
            Preferences::SetText("MissionsData_mission_62_GenericParam", "Beyond");
            game.Restart();
            EXPECT_EQ(game.Daily().MissionAt(2)->Id() == "mission_62", state == MissionsState::Complete);
        }
}

TEST(Missions, NobodyIsAskedForMoreThanCanBeDone) {
    using enum MissionsType;
    MissionGame game;
    const auto asksFor = [](MissionsType type, int goal) {
        return MissionsGenericParams::IsMissionSolvable(type, goal, false);
    };
    PowerTiersRuntime::Instance()->Progress().Data.Level = PowerLevelProgress::MaxLevel - 1;
    EXPECT_TRUE(asksFor(Upgrade_Powerup, 1));
    EXPECT_FALSE(asksFor(Upgrade_Powerup, 2));
    CardManager& cards = *CardManager::Instance();
    const int upgrades = cards.PossibleUpgrades();
    EXPECT_TRUE(upgrades > 0 && asksFor(Upgrade_Card, upgrades));
    EXPECT_FALSE(asksFor(Upgrade_Card, upgrades + 1));
    for (const Ref<CardData>& card : cards.ItemCards())
        while (card->IsUnlocked() && card->CanUpgrade()) cards.UpgradeCard(card->Id(), false);
    EXPECT_EQ(cards.PossibleUpgrades(), 0);

    // Slots of an older game that ask for them all the same get another mission.
    PowerTiersRuntime::Instance()->Progress().Data.Level = PowerLevelProgress::MaxLevel;
    PowerTiersRuntime::Instance()->SaveProgress();
    game.Daily().MissionAt(1)->Select(false);
    Preferences::SetInt("MissionsData_mission_34_Selected", 1);
    Preferences::SetInt("MissionsData_mission_34_State", int(MissionsState::Active));
    game.Restart();
    EXPECT_TRUE(game.Daily().MissionAt(1)->IsSolvable());
    EXPECT_NE(game.Daily().MissionAt(1)->Id(), "mission_34");

    EXPECT_TRUE(asksFor(Slingshot_Reach_Pool, 1) && asksFor(Reach_League, 1));
    SlingshotModeManager::Instance()->StartEventCooldownNow();
    FeatureManager::Configuration().Leagues.Config().IsEnabled = false;
    EXPECT_FALSE(asksFor(Slingshot_Reach_Pool, 1) || asksFor(Reach_League, 1));
}

TEST(Missions, BadTargetsGiveTheDefaults) {
    const MissionGame game;
    const LogCapture log;
    MissionsManager::Config().ThirdRewardTarget = 0;
    MissionsRewardManager::Instance()->Initialize();
    EXPECT_TRUE(log.Has("the defaults hold"));
    EXPECT_EQ(MissionsRewardManager::Instance()->GetTotalAmount(), 5);
}

TEST(Missions, EverybodyCountsTheRacesInWhichOneQualifies) {
    MissionGame game;
    const Mission ofTheDay = game.Tally("mission_60");
    game.Play(R"({"tap": "Play"}, {"wait": 1})");
    for (const int place : {9, 30}) {  // the first is good enough
        game.Play(R"({"onward": "race"}, {"finish": )" + std::to_string(place) + "}");
        EXPECT_EQ(ofTheDay->GetProgress(), 1) << place;
        EXPECT_EQ(MainMenuMissionsService::GetNextMission()->Progress(), 1) << place;
        EXPECT_EQ(CardManager::Instance()->GetCardData("character_29")->GetSkinMissionProgress()->GetProgress(), 1)
            << place;
    }
}

TEST(Missions, WinsEarnThreePacksAndThenASkin) {
    MissionGame game;
    Preferences::SetInt("MainMenuMissions_PendingCardPacks", std::numeric_limits<int>::max());  // damaged: none
    for (int win = 0; win < 12; ++win)
        Reports::ReportMission(MissionsType::WinRace_Character, MissionsReportParamType::Rank, "0");
    EXPECT_EQ(MainMenuMissionRewards::PendingCount(), 3);
    EXPECT_EQ(Preferences::GetText("SkinMissions_PendingCardRewards"), R"({"cardIds":["character_29"]})");
    const int loweredGoal = CardManager::Instance()->GetCardData("character_4")->GetSkinMissionProgress()->Goal();
    Preferences::SetInt(SkinMissionProgress::ProgressKey("character_4"), loweredGoal + 1);  // done when more was asked
    game.Restart();
    game.Play(R"({"wait": 2}, {"onward": "menu"}, {"wait": 2}, {"onward": "menu"})");
    for (const char* const card : {"character_29", "character_4"})
        EXPECT_TRUE(CardManager::Instance()->GetCardData(card)->IsUnlocked()) << card;
    EXPECT_EQ(MainMenuMissionRewards::PendingCount(), 0);
    EXPECT_EQ(MainMenuMissionsService::GetNextMission(), nullptr);
}

TEST(Missions, WinsOfAnOlderSavedGameAreCarriedOver) {
    MissionGame game;
    Preferences::Delete("MainMenuMissions_Mission60Migrated");
    for (const auto& [card, wins] : {std::pair("character_3", 3), {"character_13", 6}, {"character_5", 7}})
        Preferences::SetInt(SkinMissionProgress::ProgressKey(card), wins);
    const int coins = game.Balance(CurrencyType::Coins), gems = game.Balance(CurrencyType::Gems);
    game.Restart();
    EXPECT_EQ(MainMenuMissionsService::GetNextMission()->Goal(), 9);
    EXPECT_EQ(MainMenuMissionsService::GetNextMission()->Progress(), 7);
    EXPECT_EQ(game.Balance(CurrencyType::Coins) + game.Balance(CurrencyType::Gems), coins + gems)
        << "no pack was given again";
}

// Nothing here calls the hook. Each row does something as a player would, and names the kinds of goals that it advances.
TEST(Missions, PlayingAdvancesTheWholeCatalogue) {
    using enum MissionsType;
    std::map<MissionsType, Mission> tallies;
    MissionGame game([&] {
        tallies.clear();
        for (const MissionsSettings& entry : MissionsManager::Configuration()->_missionsSettings)
            if (!entry._isDepricated && !entry._inOneRace && !tallies.contains(entry.Type()))
                tallies[entry.Type()] = MissionGame::Tally(entry.MissionId());
    });
    const auto race = [&](const std::string& hand, const std::string& then = "") {
        game.Play(R"({"onward": "race"})");
        if (GameManager::IsMainMenuActive()) game.Play(R"({"tap": "Play"}, {"wait": 1}, {"onward": "race"})");
        game.Play(R"({"hand": ")" + hand + R"("})" + then);
    };
    const auto wearWhatIsAsked = [&] {
        for (const MissionsType kind : {WinRace_Character, WinRace_Floatie, WinRace_Glider})
            CardManager::Instance()->SelectCard(
                CardManager::Instance()->GetCardDataByName(tallies.at(kind)->GetGenericParam())->Id(), false);
    };
    const struct {
        std::function<void()> play;
        std::vector<MissionsType> advances;
    } rows[] = {
        {[&] { game.Restart(24); }, {Play_Days_Consecutive}},
        {[&] { wearWhatIsAsked(), race("fly"), race("fly"); },
         {Jump, Landing, Landing_Perfect, Gliding, WinRace_Character, WinRace_Floatie, WinRace_Glider}},
        {[&] { game.Play(R"({"onward": "race"}, {"finish": 1}, {"onward": "menu"})"); },
         {Race_Rank, Race_Rank_First, Complete_Cup, Collect_Cardpack, Collect_Cards, Reach_League}},
        {[&] {
             race("aim",
                  R"(, {"answer": "rewarded"}, {"tap": "MeterVideo", "within": 40}, {"wait": 3}, {"onward": "menu"})");
         },
         {Speed_Boost, Kill, Coins, Double_Reward}},
        {[&] { game.Play(R"({"mission": 2}, {"tap": "Missions"}, {"tap": "Claim"}, {"wait": 4}, {"tap": "Home"})"); },
         {Gems}},
        {[&] {
             game.Play(
                 R"({"onward": "menu"}, {"tap": "Powers"}, {"wait": 2}, {"tap": "Buy"}, {"wait": 3}, {"onward": "menu"})");
         },
         {Upgrade_Powerup}},
        {[&] {
             game.Play(
                 R"({"powers": {}, "coins": 300}, {"tap": "Cards"}, {"wait": 1}, {"tap": "Upgrade"}, {"onward": "menu"})");
         },
         {Upgrade_Card}},
    };
    std::set<MissionsType> shown;
    for (const auto& row : rows) {
        row.play();
        for (const MissionsType kind : row.advances) EXPECT_GT(tallies.at(kind)->GetProgress(), 0) << EnumName(kind);
        shown.insert(row.advances.begin(), row.advances.end());
    }
    shown.insert(Slingshot_Reach_Pool);  // of another mode
    for (const auto& [kind, tally] : tallies) EXPECT_TRUE(shown.contains(kind)) << "no row for " << EnumName(kind);
}

}  // namespace flumeway
