// What missions give on the main menu, and the ways out of a pack that only some profiles offer.
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/drops/CardDropEngine.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/skins/MainMenuMissionsService.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/views/UIManager.h"
#include "tests/support/MissionGame.h"

#include <gtest/gtest.h>

namespace flumeway {

using namespace engine;

TEST(MenuRewards, AThirdWinFillsTheMenusBarAndOpensOnePack) {
    const MissionGame game;
    const MainMenuMissionsService::Step first = MainMenuMissionsService::GetNextMission();
    for (int win = 0; win < 3; ++win)
        MissionsReportController::ReportMission(MissionsType::WinRace_Character, MissionsReportParamType::Rank, "0");
    EXPECT_TRUE(first->NeedsCompletionReveal());
    const int coins = game.Balance(CurrencyType::Coins), gems = game.Balance(CurrencyType::Gems);
    game.Play(R"({"until": "pack open", "within": 30})");
    EXPECT_FALSE(first->NeedsCompletionReveal());
    game.Play(R"({"tap": "Continue"}, {"wait": 5})");
    EXPECT_GT(game.Balance(CurrencyType::Coins) + game.Balance(CurrencyType::Gems), coins + gems);
    EXPECT_EQ(MainMenuMissionsService::GetNextMission()->Goal(), 6);
    EXPECT_TRUE(CardPackManager::CanGrantSkinMissionRewards());
    EXPECT_FALSE(CardPackManager::Instance()->IsMainMenuRewardPending());
}

TEST(MenuRewards, QuickTapsThroughAPackStartNoRace) {
    const MissionGame game;
    game.Play(R"({"card": "character_5"}, {"until": "pack open", "within": 30}, {"tap": "Continue"},
                 {"until": "screen MainMenuScreen", "within": 5}, {"wait": 0.5}, {"tap": "Play"}, {"wait": 0.3},
                 {"tap": "Play"}, {"wait": 1})");
    EXPECT_TRUE(GameManager::IsMainMenuActive());
    game.Play(R"({"tap": "Play"}, {"wait": 1})");
    EXPECT_FALSE(GameManager::IsMainMenuActive());
}

TEST(MenuRewards, NoPopupOpensOverAPackThatIsOnItsWay) {
    const MissionGame game;
    game.Play(R"({"card": "glider_4"})");
    CurrencyHUD::Instance()->OnSettingsButtonClicked();
    game.Play(R"({"wait": 1})");
    EXPECT_FALSE(UIManager::Instance()->CurrentPopup()) << "nor while the screen of packs is loaded";
    game.Play(R"({"until": "pack open", "within": 30}, {"tap": "Continue"}, {"wait": 3})");
    for (int win = 0; win < 3; ++win)
        MissionsReportController::ReportMission(MissionsType::WinRace_Character, MissionsReportParamType::Rank, "0");
    while (!CardPackManager::Instance()->HasPendingOrActiveCardPackOpen()) Loop::RunFrame(1.0f / 60);
    for (int frame = 0; frame < 30; ++frame) {
        CurrencyHUD::Instance()->OnSettingsButtonClicked();
        Loop::RunFrame(1.0f / 60);
    }
    EXPECT_FALSE(UIManager::Instance()->CurrentPopup());
}

TEST(MenuRewards, ABonusCardComesWithAVideoThatWasWatched) {
    struct WithBonus : ICardDropEngine {
        static Card Find(const char* id) { return CardManager::Instance()->GetCardData(id); }
        CardDrop DropCards(int, CardRarity) override { return {{Find("currency_1")}}; }
        CardDrop DropBonus(CardRarity) override { return {{Find("glider_4"), CardDropType::RV}}; }
    };
    const MissionGame game;
    CardManager::Instance()->SetDropEngine(std::make_shared<WithBonus>());
    game.Play(
        R"({"pack": "Rare"}, {"answer": "rewarded", "success": false}, {"tap": "Video", "within": 30}, {"wait": 2})");
    EXPECT_EQ(WithBonus::Find("glider_4")->CardCount.Value(), 0);
    game.Play(R"({"answer": "rewarded"}, {"tap": "Video"}, {"until": "pack open"}, {"tap": "Continue"}, {"wait": 2})");
    EXPECT_EQ(WithBonus::Find("glider_4")->CardCount.Value(), 1);
}

TEST(MenuRewards, PlayAgainLeadsFromACupsPackIntoTheNextCup) {
    using Mode = PlayAgainModeRemoteConfig::Mode;
    const struct {
        Mode mode;
        bool showsLeagues;
        const char* taps;
    } cases[] = {{Mode::Forced, false, R"({"tap": "Continue"})"},
                 {Mode::Optional, false, R"({"tap": "PlayAgain"})"},
                 {Mode::Optional, true,
                  R"({"tap": "PlayAgain"}, {"until": "popup LeagueUpOverlayPopup", "within": 30}, {"tap": "Continue"},
                     {"wait": 1}, {"tap": "Back"})"}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.taps);
        const MissionGame game([] {},
                               [&] {
                                   auto& record = FeatureManager::Configuration().PlayAgainModeConfig.Config();
                                   record.IsEnabled = true;
                                   record.PlayAgainMode = one.mode;
                                   record.ShowLeagues = one.showsLeagues;
                               });
        CardPackManager::Instance()->RegisterCardPackForLater(CardRarity::Common);
        CardPackManager::Instance()->ProcessCardsForLater(nullptr);
        game.Play(R"({"until": "pack open", "within": 30}, {"tap": "Continue"}, {"wait": 3})");
        EXPECT_TRUE(GameManager::IsMainMenuActive()) << "a pack that was kept for the menu";
        game.Play(R"({"cup": 5, "round": 3}, {"tap": "Play"}, {"finish": 1}, {"tap": "MeterClaim", "within": 40},
                     {"until": "pack open", "within": 40})");
        game.Play(one.taps + std::string(R"(, {"wait": 8})"));
        EXPECT_EQ(CupManager::Instance()->CurrentCupNumber(), 6);
        EXPECT_FALSE(GameManager::IsMainMenuActive());
        EXPECT_FALSE(CardPackManager::Instance()->HasPendingOrActiveCardPackOpen());
        game.Play(R"({"onward": "race"}, {"finish": 1}, {"onward": "menu"})");
    }
}

}  // namespace flumeway
