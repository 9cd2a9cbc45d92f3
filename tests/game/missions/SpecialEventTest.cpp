#include "engine/interface/Label.h"
#include "engine/scene/Ownership.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/special/SpecialMissionsCardPackExclusions.h"
#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/ui/views/UIManager.h"
#include "tests/support/MissionGame.h"

#include <gtest/gtest.h>

namespace flumeway {

using namespace engine;

namespace {

std::string EventSlots() {
    std::string text;
    for (const Mission& mission : MissionGame::Special().ActiveMissions())
        text += Format("{0}:{1} ", mission->Id(), mission->GetGoal());
    return text;
}

std::string_view ShownScreen() { return UIManager::Instance()->CurrentScreen()->GetType().name; }

}  // namespace

TEST(SpecialEvent, ItsWindowFollowsFromADateOrAWeekday) {
    Assets::Mount("content");  // the record reads its first missions there
    const struct {
        bool isWeekly;
        const char* day;
        DateTime now;
        const char* start;
    } cases[] = {{true, "Tuesday", {2025, 10, 21, 10}, "21_10_2025"},
                 {true, " TUESDAY ", {2025, 10, 23, 23, 59, 59}, "21_10_2025"},
                 {true, "Tuesday", {2025, 10, 24}, "28_10_2025"},
                 {true, "Tue", {2025, 10, 21}, "none"},
                 {false, "20/10/2025", {2030, 1, 1}, "20_10_2025"},
                 {false, "2025-10-20", {2025, 10, 21}, "none"}};
    for (const auto& one : cases) {
        SpecialMissionsRemoteConfiguration config;
        config.AutoStartEnabled = one.isWeekly;
        config.AutoStartDay = config.StartDate = one.day;
        const auto window = SpecialMissionsEventSchedule::TryGetSchedule(config, one.now);
        EXPECT_EQ(window ? SpecialMissionsEventSchedule::ToEventId(window->start) : "none", one.start) << one.day;
    }
}

TEST(SpecialEvent, IsIntroducedAfterTheFirstCupThatIsWonInIt) {
    MissionGame game;
    game.Play(R"({"cup": 5, "round": 3}, {"tap": "Play"}, {"finish": 1}, {"wait": 1})");
    const auto introduced = [] { return Preferences::GetText("SpecialMissions_IntroShownEventId"); };
    game.Restart(6 * 24);
    EXPECT_NE(introduced(), game.Special().CurrentEventId()) << "that cup was won before";
    game.Play(R"({"cup": 7}, {"onward": "menu"})");
    EXPECT_EQ(introduced(), game.Special().CurrentEventId());
}

TEST(SpecialEvent, SlotsFollowTheOrderedListAndAreKept) {
    MissionGame game;
    EXPECT_EQ(EventSlots(), "mission_10:15 mission_28:20 mission_1:3 ");
    for (int change = 0; change < 6; ++change)
        game.Special().ChangeMission(0);  // the last passes over what is in a slot
    EXPECT_EQ(EventSlots(), "mission_15:30 mission_28:20 mission_1:3 ");
    game.Special().ChangeMission(1);
    game.Restart();
    EXPECT_EQ(EventSlots(), "mission_15:30 mission_8:1000 mission_1:3 ");

    SpecialMissionsManager::Config().SpecialMissionsInOrder = "no list";
    SpecialMissionsManager::Config().ParseOrderedMissions();
    game.Special().ChangeMission(0);
    EXPECT_EQ(game.Special().MissionAt(0)->GetMissionsDifficulty(), MissionsDifficulty::Easy);
}

TEST(SpecialEvent, AnEndedOneStaysUntilItsLastClaimAndTakesNoProgress) {
    MissionGame game;
    Preferences::SetInt("SpecialMissionsReward_13_01_2026_Progress", 1);  // the claim below reaches no bubble
    game.Play(R"({"mission": 1, "event": true})");
    game.Restart(7 * 24);
    ASSERT_TRUE(game.Special().IsClaimOnlySession());
    MissionsReportController::ReportMission(MissionsType::Collect_Cardpack);
    EXPECT_EQ(game.Special().MissionAt(2)->GetProgress(), 0);
    game.Play(R"({"tap": "SpecialMissions"}, {"tap": "Claim"}, {"wait": 3})");
    EXPECT_EQ(ShownScreen(), "NewMainMenuScreen");
    EXPECT_EQ(game.Special().SessionEventId(), "20_01_2026");
    EXPECT_EQ(SpecialMissionsRewardManager::Instance()->CompletedMissions(), 0);
}

TEST(SpecialEvent, AnEndedOneSellsNoNewMission) {
    constexpr int Gems = 1000;
    MissionGame game([] {}, [] { SpecialMissionsManager::Config().GemsUnlock = true; });
    game.Play(R"({"mission": 0, "event": true}, {"mission": 1, "event": true})");
    game.Restart(7 * 24);
    CurrencyManager::Instance()->SetBalance(CurrencyType::Gems, Gems, TransactionPlacement::cheat);
    const Mission claimed = game.Special().MissionAt(0);
    game.Special().ClaimMission(claimed, 0, nullptr);
    game.Special().UnlockWithGems(claimed, [] { ADD_FAILURE() << "sold"; });
    game.Special().FinishCooldown(claimed, 0);
    EXPECT_EQ(game.Balance(CurrencyType::Gems), Gems);
    EXPECT_EQ(game.Special().MissionAt(0), claimed);
}

TEST(SpecialEvent, TellsWhenTheNextMissionComesOnlyWhereItStillDoes) {
    const MissionGame game;
    Preferences::SetInt("SpecialMissionsReward_13_01_2026_Progress", 1);  // the claim below reaches no bubble
    game.Play(R"({"mission": 0, "event": true}, {"tap": "SpecialMissions"}, {"tap": "Claim"}, {"wait": 3})");
    const auto tells = [&](std::string_view text) {
        game.Wait(1.1f);
        return std::ranges::count(UIManager::Instance()->CurrentScreen()->Owner().FindAllBelow<Label>(), text,
                                  [](const Ref<Label>& label) { return std::string_view(label->Text()); });
    };
    EXPECT_EQ(tells("New mission in"), 1);
    game.Special().CheatSetRemainingTimeSeconds(6 * 3600);  // half of its cooldown
    EXPECT_EQ(tells("New mission in"), 0);
    EXPECT_EQ(tells("New mission"), 1);
    game.Special().CheatSetRemainingTimeSeconds(2);
    game.Wait(4);
    EXPECT_EQ(ShownScreen(), "NewMainMenuScreen");
    game.Special().CheatSetRemainingTimeSeconds(3600);
    game.Play(R"({"mission": 1, "event": true}, {"tap": "SpecialMissions"}, {"wait": 2})");
    game.Special().CheatSetRemainingTimeSeconds(2);
    game.Wait(4);
    EXPECT_EQ(ShownScreen(), "SpecialMissionsScreen") << "with something to claim";
}

TEST(SpecialEvent, AFinishedOneNeitherBlocksTheNextNorPaysAgain) {
    const MissionGame game;
    game.Play(R"({"mission": 0, "event": true})");  // never claimed
    for (int claim = 0; claim < 5; ++claim) SpecialMissionsRewardManager::Instance()->AddCompletedMission();
    SpecialMissionsRewardManager::Instance()->RequestGrantFinalRewardWhenReady();
    game.Play(R"({"wait": 1}, {"onward": "menu"}, {"background": 604800})");
    ASSERT_TRUE(game.Special().IsEventActive());
    const SpecialMissionResolvedReward next = *SpecialMissionsRewardResolver::TryResolveFinalReward();
    EXPECT_EQ(next.GrantType, SpecialMissionRewardGrantType::RandomLockedCard);
    EXPECT_EQ(next.Card->Rarity(), CardRarity::Epic);

    game.Special().MissionAt(1)->AddProgress(4);
    game.Play(R"({"clock": -604800})");
    EXPECT_FALSE(game.Special().EnsureEventReady());
    game.Play(R"({"clock": 604800})");
    ASSERT_TRUE(game.Special().EnsureEventReady());
    EXPECT_EQ(game.Special().MissionAt(1)->GetProgress(), 4);

    CardManager::Instance()->UnlockAllCards();
    SpecialMissionsRewardResolver::ClearPersistedFinalReward("");
    const LogCapture log;
    EXPECT_EQ(SpecialMissionsRewardResolver::TryGetEpicCardPackFallbackReward(), 3);
}

TEST(SpecialEvent, RivalsWearItsCardAndPacksDoNotHoldIt) {
    const MissionGame game;
    const auto wearers = [] {
        return std::ranges::count_if(PlayerProfileGenerator::GetRandomProfiles(5),
                                     [](const Ref<PlayerProfile>& profile) {
                                         return engine::UntilRestart(*profile).CharacterCardId() == "character_38";
                                     });
    };
    EXPECT_EQ(wearers(), 5);
    const auto& rivals = BotManager::Instance()->Bots;
    const auto onGrid = [&] {
        return std::ranges::count(rivals, "character_38",
                                  [](const auto& rival) { return rival->Profile->CharacterCardId(); });
    };
    EXPECT_EQ(onGrid(), 5) << "they first stood on the grid before the event was open";
    rivals.back()->Profile->Update(rivals[0]->Profile->GetCard(CardType::Character));  // as after a round
    game.Play(R"({"cup": 5, "round": 1}, {"onward": "menu"})");
    EXPECT_EQ(onGrid(), 5);
    EXPECT_TRUE(SpecialMissionsCardPackExclusions::IsCardIdExcludedDuringActiveEvent("Character_38"));
    game.Special().CheatForceEventTimeExpired();
    EXPECT_LT(wearers(), 3);
    EXPECT_FALSE(SpecialMissionsCardPackExclusions::IsCardIdExcludedDuringActiveEvent("character_38"));
}

TEST(SpecialEvent, ItsLinkWaitsForAQuietMenu) {
    const MissionGame game;
    game.Play(
        R"({"link": "flumeway://elsewhere"}, {"wait": 2}, {"tap": "Settings"}, {"link": "flumeway://charactermissions"}, {"wait": 2})");
    EXPECT_EQ(ShownScreen(), "NewMainMenuScreen");
    game.Play(R"({"tap": "Close"}, {"wait": 1})");
    EXPECT_EQ(ShownScreen(), "SpecialMissionsScreen");
    game.Play(R"({"link": "flumeway://charactermissions"}, {"tap": "Back"}, {"wait": 3})");
    EXPECT_EQ(ShownScreen(), "NewMainMenuScreen");
    game.Play(R"({"tap": "Missions"}, {"until": "screen MissionsScreen", "within": 2})");
}

}  // namespace flumeway
