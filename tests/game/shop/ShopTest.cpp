#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Selectable.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/upgrades/PowerUpsUIV2Screen.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MonetizationGate.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/chests/ChestRoomManager.h"
#include "game/meta/shop/chests/ChestRoomVisit.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/meta/shop/deals/CardDealsManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/meta/shop/menu/RewardBubbleController.h"
#include "game/meta/shop/offers/SpecialOfferManager.h"
#include "game/meta/shop/settings/LocalNotificationManager.h"
#include "game/meta/shop/settings/ProfilePopup.h"
#include "game/meta/shop/settings/SettingsPopup.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/meta/shop/upgrades/UpgradeButton.h"
#include "game/meta/shop/upgrades/UpgradeSpecAPI.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/local/NotificationCenter.h"
#include "game/services/AdsController.h"
#include "game/services/NoAdsOffer.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"
#include "game/ui/widgets/ShopButtons.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

namespace flumeway {

using namespace engine;

namespace {

struct ShopTest : testing::Test {
    void SetUp() override {
        ride.Until([this] { return shop.IsInitialized(); }, 10);
        currencies.SetBalance(CurrencyType::Gems, 0, TransactionPlacement::cheat);
        currencies.SetBalance(CurrencyType::Coins, 0, TransactionPlacement::cheat);
        shop.OnShopBusyInTransaction.Add([this](bool busy) { isBusy = busy; });
    }

    int Gems() const { return currencies.GetBalance(CurrencyType::Gems); }
    int Coins() const { return currencies.GetBalance(CurrencyType::Coins); }
    bool Buy(const std::string& id) {
        result.reset();
        return shop.Buy(id, [this](bool isBought) { result = isBought; });
    }
    static void Pass(double seconds) {
        Time::MoveManualClock(seconds);
        Loop::RunFor(1.5f);
    }

    std::optional<bool> result;
    bool isBusy = false;
    Ride ride{1, 1.0f / 20};
    IAPShopManager& shop = *IAPShopManager::Instance();
    CurrencyManager& currencies = *CurrencyManager::Instance();
    FeatureConfiguration& features = FeatureManager::Configuration();
};

TEST_F(ShopTest, WhateverTheStoreAnswersAPaymentIsGivenOnce) {
    const struct {
        LocalAnswer answer;
        int gems;
    } cases[] = {{{}, 50},
                 {{.times = 2}, 50},
                 {{.after = -1}, 50},
                 {{.after = 3}, 50},
                 {{.success = false, .reason = "UserCancelled"}, 0},
                 {{.success = false, .reason = "PaymentDeclined"}, 0},
                 {{.success = false, .reason = "Deferred"}, 0}};
    const LogCapture log;
    for (const auto& [answer, gems] : cases) {
        const int before = Gems();
        LocalAnswers::Tell("purchase", answer);
        ASSERT_TRUE(Buy("smallgems"));
        Loop::RunFor(4);
        EXPECT_EQ(Gems() - before, gems) << answer.reason;
        EXPECT_EQ(result, gems > 0);
        EXPECT_FALSE(isBusy || MonetizationGate::IsBusy());
    }
    EXPECT_EQ(log.Count("Error while making purchase"), 1);
}

TEST_F(ShopTest, AnswersAboutOtherProductsLeaveTheFlowOpen) {
    LocalAnswers::Tell("purchase", {.after = 300});  // the player has to find his card
    Buy("smallgems");
    EXPECT_FALSE(shop.Buy("smallcoins", nullptr));
    shop.OnPurchaseFailure(TolvexPurchaseFailureReason::UserCancelled, {"largegems", "a"}, "");
    for (int times = 0; times < 2; ++times) EXPECT_TRUE(shop.OnPurchaseComplete({"starterbundle", "b"}));
    EXPECT_TRUE(shop.OnPurchaseComplete({"smallskipits", "c"}));
    EXPECT_FALSE(shop.OnPurchaseComplete({"unheard of", "d"}));
    EXPECT_TRUE(shop.OnPurchaseComplete({"noads", "e"}) && NoAdsOffer::IsOwned());
    EXPECT_TRUE(!result && isBusy);
    Loop::RunFor(301, 1);
    EXPECT_EQ(result, true);
    EXPECT_EQ(std::pair(Coins(), Gems()), std::pair(3000, 350));
}

TEST_F(ShopTest, APriceCanBePressedAgainHoweverThePurchaseEnds) {
    ShopViews::GoToShop();
    Loop::RunFor(1);
    Button& button = *shop.GetProduct("smallgems")->Origin->Find("Buy")->GetComponent<Button>();
    for (const LocalAnswer& answer : {LocalAnswer{}, {.success = false, .reason = "UserCancelled"}, {.times = 0}}) {
        LocalAnswers::Tell("purchase", answer);
        EventSystem::Current()->Select(&button.Owner());
        button.Click();
        EXPECT_FALSE(button.Interactable());
        Loop::RunFor(1);
        if (answer.times == 0) Loop::RunFrame(MonetizationGate::MaxFlowDurationSeconds);
        EXPECT_TRUE(button.IsInteractable()) << answer.reason << answer.times;
    }
}

TEST_F(ShopTest, WhatIsBoughtOnceIsSoldNoMoreWhereverItWasBought) {
    for (const bool isSold : {true, false}) {
        ShopViews::GoToShop();
        Loop::RunFor(1);
        EXPECT_EQ(IAPShopScreen::Loaded()->FindBelow<NoAdsOfferButton>(true)->Owner().IsActive(), isSold);
        ShopViews::GoToMainMenu();
        Loop::RunFor(1);
        EXPECT_TRUE(shop.OnPurchaseComplete({"noads", "a"}));
    }
}

TEST_F(ShopTest, AVideoThatIsNeverAnsweredHoldsBackNeitherWhatOpensByItselfNorAPurchase) {
    const auto isFree = [] { return MainMenuTurns::Instance()->IsFree(); };
    ride.Until(isFree, 10);
    LocalAnswers::Tell("rewarded", {.after = 1, .times = 0});
    AdsController::Instance()->ShowRewarded(nullptr, "double_reward");
    EXPECT_FALSE(isFree() || IAPShopManager::Instance()->Buy("smallcoins", nullptr));
    ride.Until(isFree, 5);
    EXPECT_TRUE(IAPShopManager::Instance()->Buy("smallcoins", nullptr));
}

TEST_F(ShopTest, WhatOpensByItselfTakesItsTurnAndCountsOnceItWasSeen) {
    MainMenuTurns& turns = *MainMenuTurns::Instance();
    UIManager& views = *UIManager::Instance();
    ride.Until([&] { return turns.IsFree(); }, 10);
    std::string seen;
    const auto ask = [&]<class Popup>(MenuTurn kind, char name, Popup*) {
        turns.Ask(kind, {.open = [&views] { return views.OpenPopupAsync<Popup>(), true; },
                         .onSeen = [&seen, name] { seen += name; }});
    };
    views.OpenPopupAsync<ProfilePopup>();  // the player's own wish comes first
    ride.Until([&] { return bool(views.CurrentPopup()); }, 3);
    ask(MenuTurn::ShopPrompt, 'b', static_cast<SettingsPopup*>(nullptr));
    ask(MenuTurn::ChestRoom, 'a', static_cast<ProfilePopup*>(nullptr));
    turns.Ask(MenuTurn::LeagueStep, {.open = [] { return false; }});
    Loop::RunFor(3);
    EXPECT_EQ(seen, "");
    for (const char* const before : {"", "a"}) {
        views.ClosePopup(views.CurrentPopup());
        ride.Until([&] { return bool(views.CurrentPopup()); }, 3);
        EXPECT_EQ(bool(ViewAs<ProfilePopup>(views.CurrentPopup())), *before == 0);
        Loop::RunFor(1);  // with its way in
        EXPECT_EQ(seen, before);
        Loop::RunFor(1);
    }
    EXPECT_EQ(seen, "ab");
}

TEST_F(ShopTest, TheTabOfPowersCallsWhileOneCanBePaid) {
    const Ref<SceneObject> badge =
        Scenes::FindObject("Interface/Navigation/NavigationBar")->Find("Tabs/Powers/Notification");
    features.PowerUps.Config().UiFirstTimeAppearance = 0;
    NavigationBar::Instance()->SetUnlockedState<PowerUpsUIV2Screen>(true);
    PowerTiersRuntime::Instance()->Progress().Data.Level = 1;
    for (const int coins : {0, 700, 0}) {
        currencies.SetBalance(CurrencyType::Coins, coins, TransactionPlacement::cheat);
        EXPECT_EQ(badge->IsActive(), coins > 0);
    }
}

TEST_F(ShopTest, WhatThePlayerRodeAwayFromWasNotSeen) {
    MainMenuTurns& turns = *MainMenuTurns::Instance();
    ride.Until([&] { return turns.IsFree(); }, 10);
    bool isOpening = false, isSeen = false;
    const auto open = [&] { return UIManager::Instance()->OpenPopupAsync<SettingsPopup>(), isOpening = true; };
    turns.Ask(MenuTurn::ShopPrompt, {.open = open, .onSeen = [&] { isSeen = true; }});
    ride.Until([&] { return isOpening; });
    ride.Start();
    Loop::RunFor(3);
    EXPECT_FALSE(isSeen);
}

TEST_F(ShopTest, GemsBuyCoinsAndPacks) {
    LocalAnswers::Tell("rewarded", {.after = -1});
    for (const auto& [id, gems, isBought] : {std::tuple{"smallcoins", 19, false},
                                             {"smallcoins", 20, true},
                                             {"dealcoins", 20, false},
                                             {"largecardpacks", 100, true},
                                             {"dealcommoncardpack", 0, true}}) {
        currencies.SetBalance(CurrencyType::Gems, gems, TransactionPlacement::cheat);
        Buy(id);
        EXPECT_EQ(result, isBought) << id;
        EXPECT_EQ(Gems(), isBought ? 0 : gems) << id;
    }
    EXPECT_EQ(Coins(), 500);
    EXPECT_TRUE(CardPackManager::Instance()->HasPendingOrActiveCardPackOpen());
    Loop::RunFor(2);
    EXPECT_EQ(CardManager::Instance()->GetCardData("floatie_31")->GetSkinMissionProgress()->GetProgress(), 1)
        << "a free pack counts as opened when its turn comes";
}

TEST_F(ShopTest, TheDailyDealComesBackAfterADay) {
    features.Shop.Config().LootBoxForRvEnabled = false;
    for (const auto& [seconds, gems] : {std::pair{0, 3}, {86399, 3}, {1, 6}, {-3600, 6}}) {
        Time::MoveManualClock(seconds);
        Buy("dealgems");
        EXPECT_EQ(Gems(), gems) << seconds;
    }
    EXPECT_EQ(shop.GetCooldownHoursMinutesBeforeGemsDealRefresh(), "25h00m00s");
    Preferences::SetInt("GEMS_DEAL_LAST_CLAIM_UTC_DATE", 20260131);
    Time::SetUtcForTests(DateTime(2026, 1, 31, 23, 54, 51).ticks);
    EXPECT_EQ(shop.GetCooldownHoursMinutesBeforeGemsDealRefresh(), "0h05m09s");

    Time::SetUtcForTests(DateTime(2039, 1, 21).ticks);
    for (const int gems : {9, 9}) {
        Buy("dealgems");
        EXPECT_EQ(Gems(), gems) << "also when the seconds have outgrown 31 bits";
    }
    Time::SetUtcForTests(DateTime(2026, 2, 1).ticks);
    EXPECT_TRUE(shop.CanUseGemsDeal());
}

TEST_F(ShopTest, CardDealsFollowTheCalendar) {
    CardDealsManager& deals = *CardDealsManager::Instance();
    int rotations = 0, days = 0;
    deals.SkinMissionShopDealRefreshed.AddOwned(&deals, [&](bool) { ++rotations; });
    deals.CardDealsRefreshed.AddOwned(&deals, [&](bool isComplete) { days += isComplete; });
    for (const auto& [hours, expected] : {std::pair{23, 0}, {1, 1}, {-48, 1}}) {
        Pass(hours * 3600);
        EXPECT_EQ(rotations, expected) << hours;
    }
    SkinMissionsService::Config().SkinMissionsActive = false;
    const int64_t zone = DateTime::Now().ticks - DateTime::UtcNow().ticks;
    for (const auto& [date, expected] : {std::pair{DateTime(2026, 1, 31, 0, 1), 1},
                                         {DateTime(2026, 1, 31, 23, 59), 1},
                                         {DateTime(2026, 2, 1), 2},
                                         {DateTime(2026, 3, 1), 3},
                                         {DateTime(2026, 2, 27), 4}}) {
        Time::SetUtcForTests(date.ticks - zone);
        Pass(0);
        EXPECT_EQ(days, expected) << date.ToText("MM-dd HH:mm");
    }
    EXPECT_TRUE(deals.WereDealsRefreshed());
    ShopViews::GoToShop();
    Loop::RunFor(1);
    EXPECT_FALSE(deals.WereDealsRefreshed() || deals.WereSkinMissionShopDealsRefreshed());
}

TEST(CardDealsTest, CompositionsFollowWhatIsLocked) {
    const auto letters = [](const CardDealsManager::PoolComposition& slots) {
        std::string text;
        for (const CardRarity rarity : slots) text += EnumName(rarity).front();
        return text;
    };
    const struct {
        CardDealsManager::LockedCards locked;
        int roll;
        const char *any, *withoutEpic;
    } cases[] = {{{3, 2, 1}, 9, "CRE", "CRR"},  {{3, 2, 1}, 39, "CRR", "CCR"}, {{3, 2, 1}, 79, "CCR", "CCC"},
                 {{3, 2, 1}, 80, "CCC", "CCC"}, {{2, 5, 1}, 0, "CRE", "CCR"},  {{3, 2, 0}, 0, "CCC", "CRR"},
                 {{1, 2, 0}, 0, "CRR", "CRR"},  {{0, 3, 4}, 0, "RRR", "RRR"},  {{0, 1, 2}, 0, "REE", ""},
                 {{2, 0, 1}, 0, "CCE", ""},     {{1, 0, 1}, 0, "", ""}};
    for (const auto& one : cases) {
        EXPECT_EQ(letters(CardDealsManager::GetRiggedRandomPoolComposition(one.locked, one.roll)), one.any);
        EXPECT_EQ(letters(CardDealsManager::GetRiggedRandomPoolCompositionNoEpic(one.locked, one.roll)),
                  one.withoutEpic);
    }
}

TEST_F(ShopTest, NineChestsGiveEachPrizeOnceAndNoPackForTheFirstKeys) {
    ChestroomController& keys = *ChestroomController::Instance();
    for (int visits = 0; visits < 30; ++visits) {
        keys.SetKeysCount(3);
        ChestRoomVisit visit(EChestRoomOpenSource::MAIN_MENU, 9);
        std::set<std::string> prizes;
        for (int pick = 0; pick < 9; ++pick) {
            if (!visit.CanPick()) visit.Refill();
            const ChestroomPrize prize = visit.SpendKey().prize;
            EXPECT_FALSE(pick < 3 && prize.IsCardPack());
            prizes.insert(prize.productId);
        }
        EXPECT_EQ(prizes.size(), 9u);
        EXPECT_EQ(visit.GetButtonCloseReason(), EChestRoomClosedBy::CLAIM);
    }
    EXPECT_EQ(OwedRewards::All().size(), 270u);

    const std::vector<ChestroomPrize> all =
        std::exchange(keys.chestsConfig->ChestPrizes, {{.productId = "only", .currencyValue = 5}});
    keys.SetKeysCount(3);
    ChestRoomVisit sparse(EChestRoomOpenSource::MAIN_MENU, 9);
    while (sparse.CanPick()) EXPECT_EQ(sparse.SpendKey().prize.currencyValue, 5);
    keys.chestsConfig->ChestPrizes = all;
}

TEST_F(ShopTest, KeysComeEverySecondRaceUpToThree) {
    ChestroomController& keys = *ChestroomController::Instance();
    std::vector<int> races;
    for (int race = 5; race < 14; ++race) {
        RaceManager::Instance()->raceNumber = race;
        if (!keys.CanSpawnKey()) continue;
        for (int touches = 0; touches < 2; ++touches) ChestRoomManager::Instance()->CollectKey();
        races.push_back(race);
    }
    EXPECT_EQ(races, std::vector({5, 7, 9}));

    keys.SetKeysCount(0);
    Input::PressKey(Key::X);
    Loop::RunFor(1);
    EXPECT_EQ(keys.KeysCount(), 1) << "one for a press, however long";
    ChestRoomVisit(EChestRoomOpenSource::MAIN_MENU, 9).Refill();
    EXPECT_EQ(keys.KeysCount(), 3) << "by a video that answers when a key has been found again";
}

TEST_F(ShopTest, ALevelShowsItsKeyOnlyToWhoCanHoldIt) {
    SceneObject& key = Copy(*Assets::Template("track/pickups/CollectableKey"));
    ChestroomController& keys = *ChestroomController::Instance();
    keys.SetKeysCount(3);
    ASSERT_TRUE(key.IsActive());
    ride.Start();
    EXPECT_FALSE(key.IsActive());

    key.SetActive(true);
    keys.SetKeysCount(0);
    ChestRoomManager::Instance()->CollectKey();
    EventBus::OnRaceStart.Raise();
    EXPECT_FALSE(key.IsActive()) << "the same race once more";
}

TEST_F(ShopTest, OneReminderIsDueADayAfterLeavingUnlessSwitchedOff) {
    features.LocalNotification.Config().SchedulingFirstTimeAppearance = 0;
    LocalAnswers::Tell("notifications", {});
    LocalNotificationManager::Instance()->RequestAndSchedule();
    ride.Until([] { return MainMenuTurns::Instance()->IsFree(); }, 10);
    for (const bool isOn : {true, true, false}) {
        Pass(600);
        DataManager::SetNotification(isOn);
        Loop::NotifyPause(true);
        ASSERT_EQ(NotificationCenter::Scheduled().size(), size_t(isOn));
        if (isOn) EXPECT_EQ(NotificationCenter::Scheduled()[0].fireTime, DateTime::Now() + TimeSpan::FromDays(1));
        Loop::NotifyPause(false);
    }
}

TEST_F(ShopTest, TheOldUpgradesAreOffButStillCount) {
    UpgradeManager& upgrades = *UpgradeManager::Instance();
    EXPECT_FALSE(upgrades.IsEnabled() || Preferences::Has(UpgradeSpecAPI::KEY_PASSIVE_INCOME_TIME_VAL));
    UpgradeButton& glide = *upgrades.FindBelow<UpgradeButton>(true);
    glide.Owner().SetActive(true);
    for (const auto& [isWatched, level] : {std::pair{false, 2}, {false, 2}, {true, 3}}) {  // the first press is free
        if (Preferences::Has("Glide")) LocalAnswers::Tell("rewarded", {.success = isWatched});
        glide.Upgrade();
        Loop::RunFor(5);
        EXPECT_EQ(Preferences::GetInt("Glide"), level);
    }
    const PassiveIncomeSystem& income = *Assets::Get<PassiveIncomeSystem>("shop/upgrades/PassiveIncome");
    for (const auto& [minutes, level, gold] : {std::tuple{9.9, 1, 0}, {60.9, 3, 120}, {9000.0, 1, 480}, {60.0, 0, 0}})
        EXPECT_EQ(income.CalculateGold(TimeSpan::FromMinutes(minutes), level).gold, gold);
}

}  // namespace

}  // namespace flumeway
