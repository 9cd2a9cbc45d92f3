#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "game/foundation/MonetizationGate.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cups/results/EliminationRaceScreen.h"
#include "game/meta/cups/results/RoundScoreView.h"
#include "game/meta/cups/results/VictoryScreenReworkCanvasSetup.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/cups/screens/CupRouletteScreen.h"
#include "game/meta/cups/screens/CupUnlockScreen.h"
#include "game/meta/cups/tutorials/ContextualTutorials.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/skins/SkinMissionProgress.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/local/LocalAnswers.h"
#include "tests/game/cups/CupGame.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

// So many rivals arrive, and then the player. Gives their names and characters.
std::multiset<std::string> ArriveBehind(int rivals) {
    std::multiset<std::string> names;
    const auto arrive = [](Ref<CharController> racer) {
        RaceManager::Instance()->OnCharReachFinishLine(racer);
        for (int i = 0; i < 2; ++i) CupGame::Rounds().ReportPlayerQualification(racer);  // the last tube, the pool
    };
    for (int i = 0; i < rivals; ++i) {
        const BotController& bot = *BotManager::Instance()->Bots.at(size_t(i));
        names.insert(bot.Profile->Name + bot.Profile->CharacterCardId());
        arrive(bot.characterController);
    }
    const bool isPlaceKept = FtueRaceHelper::IsFtueCupRace();  // for a new player, who always gets on
    const int spots = CupGame::Rounds().QualificationTarget();
    EXPECT_EQ(CupGame::Rounds().QualifiedCount(), Min(rivals, spots - isPlaceKept));
    EXPECT_EQ(CupGame::Rounds().IsQualifyingFieldFull(), rivals >= spots && !isPlaceKept);
    RaceManager::Instance()->OnCharReachFinishLine(PlayerController::Rider());  // on a side lane, long before the pool
    EXPECT_EQ(CupGame::Rounds().IsPlayerOut(), rivals >= spots && !isPlaceKept);
    arrive(PlayerController::Rider());
    return names;
}

void GoToNextRound() {
    EliminationRaceManager::LeaveToNextRace();
    CupGame::Until([] { return !GameManager::GameStarted(); });
    CupGame::UntilRacing();
}

TEST(RoundsTest, TheQualifiedOfOneRoundAreTheFieldOfTheNext) {
    const CupGame game(2);
    game.UntilRacing();
    std::multiset<std::string> qualified;
    int field = 32;
    for (const int spots : std::vector(game.Cups().CurrentCup()->Settings.qualifyingSpots)) {
        const bool isFinal = game.Cups().CurrentCup()->IsLastRace();
        std::multiset<std::string> rivals;
        const auto& bots = BotManager::Instance()->Bots;
        for (const Ref<BotController>& bot : bots) rivals.insert(bot->Profile->Name + bot->Profile->CharacterCardId());
        ASSERT_EQ(int(rivals.size()), field - 1);
        if (field < 32) EXPECT_EQ(rivals, qualified);
        else bots[1]->Profile->Update(bots[0]->Profile->GetCard(CardType::Character));  // the player has taken his own
        EXPECT_EQ(game.Rounds().GetQualifiedText(spots), isFinal ? "Winners" : "Qualified");
        qualified = ArriveBehind(isFinal ? spots : spots - 1);
        EXPECT_EQ(game.Rounds().IsMainPlayerQualified(), !isFinal) << "the last spot, and the first beyond it";
        if (!isFinal) GoToNextRound();
        field = spots;
    }
    game.Rounds().NextLevel();
    EXPECT_EQ(game.Cups().CurrentCupNumber(), 2) << "a round that was lost moves nothing";
}

TEST(RoundsTest, NoFieldIsLongerThanTheSlides) {
    const CupGame game(2);
    int& riders = FeatureManager::Configuration().EliminationRace.Config().PlayerStartAmount;
    riders = 320;
    EXPECT_EQ(game.Rounds().GetPlayersCount(), 320);
    riders = 1000000;
    const LogCapture reported;
    ASSERT_LT(game.Rounds().GetPlayersCount(), riders);
    GameManager::Instance()->OpenMenu();
    game.Until(game.IsInMenu);
    game.UntilRacing();
    game.Wait(1);
    EXPECT_GE(RaceManager::Instance()->RacingCharacters().size(), 320u);
    EXPECT_TRUE(RaceManager::Instance()->FinishedCharacters().empty()) << "some stood beyond the finish";
    EXPECT_EQ(reported.Count("1000000"), 1);
}

TEST(RoundsTest, NoTwoRivalsAreAlikeWhereTheLastRoundLeftTooFew) {
    for (const char* const profile : {"live", "map"}) {
        const CupGame game(1, 3, profile);  // as after a restart: nobody remembers who had qualified
        for (const char* const way : {"after a restart", "after a lost final"}) {
            SCOPED_TRACE(Format("{0} {1}", profile, way));
            game.UntilRacing();
            std::set<std::string> names, characters;
            const auto& rivals = BotManager::Instance()->Bots;
            for (const Ref<BotController>& rival : rivals) {
                names.insert(rival->Profile->Name);
                characters.insert(rival->Profile->GetCard(CardType::Character)->Id());
            }
            EXPECT_EQ(names.size(), rivals.size());
            EXPECT_EQ(characters.size(), rivals.size());
            game.Finish(int(rivals.size()) + 1);
            game.Until([] { return CupGame::Shown<EliminationRaceScreen>(); });
            EliminationRaceManager::LeaveToRetryRace();
            game.Until([] { return !GameManager::GameStarted(); });
        }
    }
}

TEST(RoundsTest, TheStartIslandIsBackForTheNextRound) {
    const CupGame game(2);
    const auto isShown = [] {
        return WorldManager::Instance()->environment->StartEnvironment->Owner().Child(0)->IsActive();
    };
    game.UntilRacing();
    game.Until([&] { return !isShown(); }, 5);
    ArriveBehind(0);
    GoToNextRound();
    EXPECT_TRUE(isShown());
}

TEST(RoundsTest, ANewPlayerStartsInTheFirstRaceAndCannotLoseIt) {
    const CupGame game(0);
    game.Until([] {
        EXPECT_FALSE(CupGame::Shown<MainMenuScreen>());
        return GameManager::GameStarted();
    });
    game.UntilRacing();
    for (const auto& [place, metresLeft, shown] : {std::tuple{31, 2000, 31}, {31, 0, 15}, {3, 0, 3}})
        EXPECT_EQ(FtueRaceHelper::PlaceBeforeFinish(place, float(metresLeft)), shown);
    ArriveBehind(31);
    EXPECT_TRUE(game.Rounds().IsMainPlayerQualified());
    EXPECT_EQ(game.Rounds().QualifiedCount(), 16);
    EXPECT_EQ(game.Rounds().GetAllPlayers().at(15), PlayerProfileGenerator::PlayersProfile());
    EXPECT_EQ(game.Cups().CurrentRaceInCup(), 2) << "saved at once";
    GoToNextRound();
    EXPECT_EQ(game.Cups().CurrentRaceInCup(), 2) << "and not again";
}

TEST(RoundsTest, AVideoThatGivesNothingHoldsNobodyBack) {
    struct Case {
        const char* what;
        bool isPurchaseRunning;
        LocalAnswer answer;
        int paidLate;
    };
    const Case cases[] = {{"finds a purchase running", true, {}, 0},
                          {"never answers", false, {.times = 0}, 0},
                          {"answers when the player has gone on", false, {.late = 20}, 60}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        const CupGame game(2);
        game.Finish(2);
        game.Until([] { return CupGame::Shown<EliminationRaceScreen>(); });
        EliminationRaceScreen& screen = *game.Shown<EliminationRaceScreen>();
        game.Until([&] { return screen.NextRaceButton->IsActiveAndEnabled(); });
        const auto coins = [] { return CurrencyManager::Instance()->GetBalance(CurrencyType::Coins); };
        const int before = coins();
        int reported = 0;
        TolvexBrumeServices::Get<AnalyticsManager>().EventTracked.Add(
            [&](const AnalyticsEvent& event) { reported += event.name == "rv_meter_multiplier_used"; });
        if (one.isPurchaseRunning) ASSERT_TRUE(MonetizationGate::TryBegin());
        else LocalAnswers::Tell("rewarded", one.answer);
        screen.DoubleRewardButton->Click();
        game.Wait(2);
        screen.NextRaceButton->Click();
        game.UntilRacing();
        EXPECT_EQ(coins(), before + 60);
        EXPECT_EQ(game.Cups().CurrentRaceInCup(), 2);
        game.Wait(20);
        EXPECT_EQ(coins(), before + 60 + one.paidLate);
        EXPECT_EQ(reported, one.paidLate > 0);
        EXPECT_EQ(CardManager::Instance()->GetCardData("floatie_32")->GetSkinMissionProgress()->GetProgress(),
                  one.paidLate > 0)
            << "multiplied rewards";
    }
}

TEST(RoundsTest, AnEliminatedPlayersButtonLeadsWhereItSays) {
    for (const auto& [profile, text, runsAgain] : {std::tuple{"live", "Menu", false}, {"map", "Retry", true}}) {
        const CupGame game(1, 1, profile);
        if (!runsAgain) game.Cups().CompleteCurrentCup();  // the first cup helps its player
        game.Finish(32);
        game.Until([] { return CupGame::Shown<EliminationRaceScreen>(); });
        const Ref<Button>& button = game.Shown<EliminationRaceScreen>()->RestartButton;
        game.Until([&] { return button->IsActiveAndEnabled(); });
        EXPECT_EQ(button->Owner().FindBelow<Label>()->Text(), text);
        button->Click();
        game.Until([] { return CupGame::IsInMenu() || CupGame::Shown<InGameScreen>(); });
        EXPECT_EQ(game.IsInMenu(), !runsAgain) << profile;
    }
}

TEST(RoundsTest, ARoundPaysThePlaceThatItShowsAndEachCoinOnce) {
    const CupGame game(1, 3);
    game.UntilRacing();
    VictoryScreenReworkManager::Instance()->AddCollectedGold(7);
    ArriveBehind(3);
    UIManager::Instance()->GetScreen<InGameScreen>()->Callback_OnBackButtonClicked();  // it outlasts the finish
    game.Wait(1);
    RoundRewards& rewards = game.Rounds().Rewards();
    EXPECT_EQ(rewards.CountCoins(), 30 + 7) << "the first cup's help makes a fourth a third";
    const int before = CurrencyManager::Instance()->GetBalance(CurrencyType::Coins);
    for (int i = 0; i < 2; ++i) rewards.PayPickedUpCoins(nullptr);
    EXPECT_EQ(CurrencyManager::Instance()->GetBalance(CurrencyType::Coins), before + 7);
    EXPECT_EQ(rewards.Coins(), 30);
    EXPECT_EQ(rewards.CoinsForVideo(2), 2 * 30) << "twice what the other button pays";
    rewards.PayCoins(nullptr);
    EXPECT_EQ(CurrencyManager::Instance()->GetBalance(CurrencyType::Coins), before + 7 + 30);
}

TEST(RoundsTest, CoinsThatWerePickedUpAreKeptByWhoeverLeavesTheRace) {
    for (const auto& [falls, isFieldFull] : {std::pair{false, false}, {true, false}, {true, true}}) {
        SCOPED_TRACE(testing::Message() << falls << isFieldFull);
        const CupGame game(2);
        const int before = CurrencyManager::Instance()->GetBalance(CurrencyType::Coins);
        game.UntilRacing();
        game.Wait(1);
        VictoryScreenReworkManager::Instance()->AddCollectedGold(7);
        for (int i = 0; isFieldFull && i < game.Rounds().QualificationTarget(); ++i)
            RaceManager::Instance()->OnCharReachFinishLine(
                BotManager::Instance()->Bots.at(size_t(i))->characterController);
        if (falls) PlayerController::Instance()->GameOver(false);
        else game.Shown<InGameScreen>()->Callback_OnBackButtonClicked();
        game.Until(CupGame::IsInMenu);  // nobody answers the offer to go on
        EXPECT_EQ(CurrencyManager::Instance()->GetBalance(CurrencyType::Coins), before + 7);
    }
}

TEST(RoundsTest, PlacesHaveTheirOwnEndings) {
    const CupGame game(1);
    for (const auto& [position, text] :
         {std::pair{0, "1st place"}, {11, "12th place"}, {20, "21st place"}, {22, "23rd place"}})
        EXPECT_EQ(RoundScoreView::GetScoreInfoPositionText(position), text);
}

TEST(RoundsTest, TheRouletteLandsOnTheCupsOwnWorldAtAnyFrameRate) {
    for (const auto& [cup, frameSeconds] : {std::pair{2, 1.0f / 144}, {15, 1.0f / 12}}) {
        const CupGame game(cup);
        CupRouletteManager::wasCurrentCupFailedOrLeft = false;
        GameManager::Instance()->OpenMenu();
        game.Until(CupGame::IsInMenu);
        const std::string world = game.Cups().CurrentCup()->GetWorldId();
        EXPECT_NE(WorldManager::Instance()->environment->WorldId(), world) << "the menu doesn't give it away";
        GameManager::Instance()->GameStartFromMainMenuBtn();
        game.Until([] { return GameManager::GameStarted(); }, 20, frameSeconds);
        std::vector<std::string> landed;
        for (const auto& card :
             UIManager::Instance()->GetScreen<CupRouletteScreen>()->Owner().FindAllBelow<CupRouletteWidget>(true))
            if (card->Owner().LocalScale().x > 0.01f && card->Position().x == 0) landed.push_back(card->WorldId());
        EXPECT_THAT(landed, testing::ElementsAre(world));
        EXPECT_EQ(WorldManager::Instance()->environment->WorldId(), world);
    }
}

TEST(RoundsTest, AnUnlockThatStartsAgainCallsBackOnceForTheNewerCall) {
    const CupGame game(2);
    UIManager::Instance()->OpenScreenAsync<CupUnlockScreen>();
    game.Until(CupGame::Shown<CupUnlockScreen>);
    CupUnlockScreen& screen = *game.Shown<CupUnlockScreen>();
    std::string calls;
    for (const char* const name : {"older", "newer"}) {
        screen.StartUnlock(game.Cups().Cups()[0], game.Cups().Cups()[1], [&calls, name] { calls += name; });
        game.Wait(2);
    }
    game.Wait(10);
    EXPECT_EQ(calls, "newer");
    EXPECT_EQ(screen.Owner().FindAllBelow<CupRouletteWidget>(true).size(), 2u);
}

TEST(RoundsTest, TheSwipeIsTaughtUntilThePlayerHasJumped) {
    const CupGame game(1, 3);
    const auto isShown = [] { return bool(Scenes::FindComponent<SwipeJumpTutorial>()); };
    game.UntilRacing();
    game.Until(isShown, 5);
    game.Wait(0.1f);
    for (const bool jumps : {false, true}) {
        EXPECT_TRUE(isShown());
        if (jumps) PlayerController::Rider()->ForceControlJump();
        else EventBus::OnGameCompleted.Raise();
        game.Wait(0.7f);
        EXPECT_FALSE(isShown());
        EXPECT_EQ(Preferences::GetInt("tutorial_swipe_jump"), jumps);
        ContextualTutorialManager::Instance()->RequestTutorial(ContextualTutorialManager::Instance()->swipeJump);
        game.Wait(0.1f);
    }
    EXPECT_FALSE(isShown());
}

TEST(RoundsTest, NobodyIsToldToJumpWhereThatEndsInTheSea) {
    constexpr float BendAboveTheSea = 500;  // metres from the start
    const CupGame game(1, 3);
    game.UntilRacing();
    PlayerController::Rider()->SetFollowOffset(BendAboveTheSea);
    game.Wait(1.5f);
    EXPECT_FALSE(Scenes::FindComponent<SwipeJumpTutorial>());
}

TEST(RoundsTest, WithoutEliminationTheCounterEndsAtTheSumAndPaysIt) {
    const CupGame game(1, 1, "plain");
    game.UntilRacing();
    EXPECT_EQ(FtueRaceHelper::PlaceBeforeFinish(31, 0), 31) << "nobody is helped";
    VictoryScreenReworkManager& gold = *VictoryScreenReworkManager::Instance();
    gold.AddKillGold(10);
    gold.AddGlideGold(20);
    gold.AddLandingGold(40);
    gold.AddCollectedGold(80);
    PlayerController::Rider()->SetFollowOffset(PlayerController::Rider()->pathFollower->SequenceTotalLength() - 60);
    game.Until([&] { return gold.registeredCanvas && gold.registeredCanvas->_ButtonContiune->IsActive(); });
    EXPECT_EQ(gold.registeredCanvas->totalCoin->Text(), std::to_string(gold.PaidGold()));
    const int before = CurrencyManager::Instance()->GetBalance(CurrencyType::Coins);
    LocalAnswers::Tell("rewarded", {.times = 0});  // a video that never answers holds nobody back
    gold.registeredCanvas->_ButtonDoubleCoin->GetComponent<Button>()->Click();
    game.Wait(1);
    for (int i = 0; i < 2; ++i) gold.registeredCanvas->_ButtonContiune->GetComponent<Button>()->Click();
    game.Until(CupGame::IsInMenu);
    EXPECT_EQ(CurrencyManager::Instance()->GetBalance(CurrencyType::Coins), before + gold.PaidGold());
    EXPECT_EQ(game.Cups().CurrentRaceInCup(), 2);
    EXPECT_EQ(DataManager::GetRaceSettings().RaceNum, 1);
    game.UntilRacing();
    EliminationRaceManager::TransitionToMainMenu();
    game.Until(CupGame::IsInMenu);
    EXPECT_EQ(game.Cups().CurrentRaceInCup(), 2) << "after a fall";
    SlingshotModeManager::Instance()->StartSlingshotMode(true);
    game.Until([] { return LevelManager::Instance()->IsSlingshotMode(); });
    EXPECT_EQ(game.Cups().CurrentRaceInCup(), 2);
}

TEST(RoundsTest, WithoutEliminationAWonCupPaysItsPackAndPoints) {
    const CupGame game(9, 3, "plain");
    const LeaguesXpRewardDefinition& points = LeaguesManager::XpRewards();
    const int before = CurrencyManager::Instance()->GetBalance(CurrencyType::XP);
    game.UntilRacing();
    PlayerController::Rider()->SetFollowOffset(PlayerController::Rider()->pathFollower->SequenceTotalLength() - 60);
    const Ref<VictoryScreenReworkCanvasSetup>& shown = VictoryScreenReworkManager::Instance()->registeredCanvas;
    game.Until([&] { return shown && shown->_ButtonContiune->IsActive(); });
    shown->_ButtonContiune->GetComponent<Button>()->Click();
    game.Until([] { return CardPackManager::Instance()->HasPendingOrActiveCardPackOpen(); });
    EXPECT_EQ(game.Cups().CurrentCupNumber(), 10);
    OwedRewards::CreditAll();  // as the menu does
    EXPECT_EQ(CurrencyManager::Instance()->GetBalance(CurrencyType::XP),
              before + points.WinRace1st + points.CompleteCup);
}

TEST(RoundsTest, WithoutEliminationTheLastOfAFinalHasLost) {
    const CupGame game(2, 3, "plain");
    game.UntilRacing();
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
        RaceManager::Instance()->OnCharReachFinishLine(bot->characterController);
    PlayerController::Rider()->ReachedLastTube();
    EXPECT_EQ(GameManager::Instance()->gameEndReason, GameEndReason::Eliminated);
}

}  // namespace
