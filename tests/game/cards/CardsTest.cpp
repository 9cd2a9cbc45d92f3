// The collection, its packs and its shop, in the whole game without a window.
#include "engine/core/Memory.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Scene.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/drops/BasicCardDropEngine.h"
#include "game/meta/cards/drops/RarityCardDropEngine.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cards/packs/CardPackScreen.h"
#include "game/meta/cards/views/CardView.h"
#include "game/meta/cards/views/RarityCardView.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/skins/ShopItemsPreviewManager.h"
#include "game/meta/shop/skins/SkinShopScreen.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/transitions/CardTransitions.h"
#include "game/ui/views/UIManager.h"
#include "tests/support/CountedMemory.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

#include <random>
#include <set>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

using enum CardRarity;

// Drops what it is told to.
struct ToldDrops : ICardDropEngine {
    CardDrop cards, bonus;
    CardDrop DropCards(int, CardRarity) override { return cards; }
    CardDrop DropBonus(CardRarity) override { return bonus; }
};

struct CardsTest : testing::Test {
    void SetUp() override {
        Log::SetLevel(LogLevel::Error);  // draws that find nothing are common
        ride.Until(CardPackManager::CanGrantSkinMissionRewards, 10);
    }
    void TearDown() override { Log::SetLevel(LogLevel::Info); }

    Ref<CardData> Card(const char* id) const { return cards.GetCardData(id); }
    int Count(const char* id) const { return Card(id)->CardCount.Value(); }
    int Coins() const { return currencies.GetBalance(CurrencyType::Coins); }
    ToldDrops& Tell(std::initializer_list<const char*> ids) const {
        const auto drops = std::make_shared<ToldDrops>();
        for (const char* const id : ids) drops->cards.push_back({Card(id)});
        cards.SetDropEngine(drops);
        return *drops;
    }
    // Packs without a rarity get rules of their own, in place of those of Common ones.
    Ref<CardDropConfiguration> RuleCupPacks(const CardPackDropConfig& rules) const {
        const auto all = Assets::Get<CardDropConfiguration>("cards/Drops");
        all->CardPackDropConfigs.insert(all->CardPackDropConfigs.begin(), rules);
        cards.SetDropEngine(std::make_shared<RarityCardDropEngine>(cards.ItemCards(), cards.CurrencyCards(), all));
        return all;
    }
    static Ref<CardPackScreen> PackScreen() { return UIManager::Instance()->GetScreen<CardPackScreen>(); }
    static bool CanContinue() { return PackScreen() && PackScreen()->CanContinue(); }
    void WatchAndContinue() const {
        ride.Until(CanContinue, 30);
        PackScreen()->Callback_OnContinueButtonClicked();
    }
    SkinShopScreen& OpenShop() const {
        NavigationBar::Instance()->OpenTab<SkinShopScreen>();
        Loop::RunFor(1);
        return dynamic_cast<SkinShopScreen&>(*UIManager::Instance()->CurrentScreen());
    }
    static void Press(const SceneObject& view, std::string_view name) {
        view.FindBelow(name)->GetComponent<Button>()->Click();
    }

    Ride ride{1, 1.0f / 20};
    CardManager& cards = *CardManager::Instance();
    CardPackManager& packs = *CardPackManager::Instance();
    CurrencyManager& currencies = *CurrencyManager::Instance();
};

TEST_F(CardsTest, LevelsAskForCountsAndCoins) {
    for (const auto [level, count, cost] :
         {std::array{1, 1, 300}, {2, 4, 600}, {5, 25, 1600}, {12, 144, 4000}, {15, 225, 5100}}) {
        EXPECT_EQ(CardData::CalculateCardCountForLevelUp(level), count);
        EXPECT_EQ(CardData::CalculateUpgradeCost(level), cost);
    }
    SceneObject& view = Copy(*Assets::Template("ui/cards/level-card"), UIManager::Instance()->OverlayLayer().Get());
    view.GetComponent<CardView>()->SetCard(Card("character_1"));
    currencies.SetBalance(CurrencyType::Coins, 299, TransactionPlacement::cheat);
    EXPECT_TRUE(view.FindBelow("Video")->IsActiveInTree());
    cards.UpgradeCard("character_1", true);
    EXPECT_EQ(Card("character_1")->Level.Value(), 1);
    currencies.SetBalance(CurrencyType::Coins, 1000, TransactionPlacement::cheat);
    Press(view, "Upgrade");
    cards.UpgradeCard("character_1", true);  // needs four copies
    EXPECT_EQ(Card("character_1")->Level.Value(), 2);
    EXPECT_EQ(Coins(), 700);
}

TEST_F(CardsTest, TenThousandPacksOfEachRarityKeepTheRules) {
    constexpr int Packs = 10000;
    const auto rules = RuleCupPacks({.CardCount = 3, .GuaranteedRarityCardCount = 0});
    FeatureManager::Configuration().SkinMissions.Config().SkinMissionsActive = false;
    for (const CardRarity rarity : {None, Common, Rare, Epic}) {
        for (int i = 0; i < Packs; ++i) {
            CardDrop drop = cards.DropCards(rarity);
            for (const std::string& id : rules->Find(rarity)->GuaranteedRewards) {
                const auto promised = std::ranges::find(drop, id, [](const auto& one) { return one.Card->Id(); });
                ASSERT_NE(promised, drop.end()) << id;
                drop.erase(promised);
            }
            ASSERT_FALSE(drop.empty());
            ASSERT_LE(int(drop.size()), rules->Find(rarity)->CardCount);
            ASSERT_TRUE(std::ranges::is_sorted(drop, {}, [](const auto& one) { return one.Card->Rarity(); }));
            ASSERT_GE(drop.back().Card->Rarity(), rarity);
            std::set<int> kinds;
            for (const CardDataWrapper& one : drop) {
                const CardData& card = *one.Card;
                ASSERT_TRUE(
                    kinds.insert(card.IsItem() ? int(card.Type()) : -int(card.CurrencySettings()->GetCurrencyType()))
                        .second);
                ASSERT_FALSE(card.IsItem() && (card.IsUnlocked() || card.Settings->OnlyGivenInEvents())) << card.Id();
            }
        }
    }
    rules->CardPackDropConfigs[0] = {.CardCount = 1, .GuaranteedRarityCardCount = 0, .ItemCardChance = 0.8f};
    int items = 0;
    std::map<CardRarity, int> drawn;
    for (int i = 0; i < Packs; ++i) {
        const Ref<CardData> card = cards.DropCards(None).at(0).Card;
        items += card->IsItem();
        ++drawn[card->Rarity()];
    }
    EXPECT_NEAR(items, Packs * 0.8 * 0.75, 200) << "one of four kinds has no cards";
    EXPECT_NEAR(drawn[Rare], Packs * 0.3, 200);
    EXPECT_NEAR(drawn[Epic], Packs * 0.2, 200);
}

TEST_F(CardsTest, CupPacksGiveThePromisedSkinsAndThenTheWholePoolOneAtATime) {
    RuleCupPacks({.CardCount = 3, .GuaranteedRarityCardCount = 0});
    const int pool = int(SkinMissionsService::Config().GetCardPackSkinPoolIds().size());
    std::vector<std::string> won;
    for (int i = 0; i < pool + 3; ++i) {
        const size_t before = won.size();
        for (const CardDataWrapper& one : cards.DropCards(None)) {
            if (!one.Card->IsItem() || one.Card->IsUnlocked()) continue;
            won.push_back(one.Card->Id());
            cards.AddCardCount(one.Card->Id(), 1, "default");
        }
        EXPECT_EQ(won.size() - before, i < pool ? 1u : 0u);
    }
    EXPECT_THAT(std::span(won).first(3), ElementsAre("character_3", "character_13", "character_5"));
    EXPECT_EQ(Preferences::GetInt("FLW.Achievements.SkinsUnlocked"), pool);

    FeatureManager::Configuration().Leagues.Config().IsEnabled = false;
    const CardDrop drop = cards.DropCards(None);
    EXPECT_TRUE(std::ranges::any_of(drop, [](const CardDataWrapper& one) { return one.Card->IsItem(); }))
        << "a skin that waited for a league";
}

TEST_F(CardsTest, NoPackHoldsWhatThePlayerOwnsAndNoneIsEmpty) {
    std::set<std::vector<std::string>> contents;
    for (const CardRarity rarity : {None, Common, Rare, Epic}) {
        for (int i = 0; i < 300; ++i) {
            const CardDrop drop = cards.DropCards(rarity);
            ASSERT_FALSE(drop.empty());
            std::vector<std::string> ids;
            for (const CardDataWrapper& one : drop) {
                ids.push_back(one.Card->Id());
                if (!one.Card->IsItem()) continue;
                ASSERT_FALSE(one.Card->IsUnlocked()) << one.Card->Id();
                cards.AddCardCount(one.Card->Id(), 1, "default");
            }
            contents.insert(ids);
        }
        EXPECT_GT(contents.size(), 20u) << "also when nothing new is left, they differ";
        contents.clear();
    }
    EXPECT_FALSE(cards.GivesCopiesOf(*Card("character_1"))) << "or its page asks for them";
}

TEST_F(CardsTest, TheBasicEngineGivesAFewNewCardsAndCopiesOfTheRest) {
    BasicCardDropEngine basic(cards.ItemCards());
    std::set<int> newCounts;
    for (int i = 0; i < 200; ++i) {
        const CardDrop drop = basic.DropCards(9, Epic);
        ASSERT_EQ(drop.size(), 9u);
        newCounts.insert(int(std::ranges::count_if(drop, [](const auto& one) { return !one.Card->IsUnlocked(); })));
    }
    EXPECT_THAT(newCounts, ElementsAre(1, 2, 3));
}

TEST_F(CardsTest, ARevealsStepsFollowEachOtherAsItsSettingsSay) {
    SceneObject* const layer = UIManager::Instance()->OverlayLayer().Get();
    RectTransform &card = RectTransform::Create("Card", layer), &from = RectTransform::Create("From", layer),
                  &to = RectTransform::Create("To", layer);
    to.SetAnchoredPosition({200, 300});
    const auto reveal = Assets::Get<UICardRevealTransition>("cards/flights/reveal-common");
    reveal->Duration = 1;
    reveal->shakeDuration = 0.5f;
    reveal->rotationAngle = 8;
    using enum DGScaleMode;
    for (const auto& [rotates, mode, seconds, turn] :
         {std::tuple{true, Join, 1.5, 10}, {true, Append, 2.5, 10}, {false, Join, 2.0, 0}, {false, Append, 3.0, 0}}) {
        reveal->rotate = rotates;
        reveal->dGScaleMode = mode;
        const double start = Time::Now();
        bool isOver = false;
        Fly(reveal, {&card, &from, &to, Vector3::One() * 2}, [&] { isOver = true; });
        ride.Until([&] { return isOver; }, 5);
        EXPECT_NEAR(Time::Now() - start, seconds, 0.11);
        EXPECT_NEAR(DeltaAngle(0, card.Owner().Euler().y), turn, 0.01);
        EXPECT_NEAR(Distance(card.AnchoredPosition(), to.AnchoredPosition()), 0, 0.1);
        EXPECT_NEAR(card.Owner().LocalScale().x, 2, 0.001);
    }
}

TEST_F(CardsTest, ALevelCardIsRevealedAndPutDown) {
    SceneObject* const layer = UIManager::Instance()->OverlayLayer().Get();
    RectTransform &from = RectTransform::Create("From", layer), &to = RectTransform::Create("To", layer);
    to.SetAnchoredPosition({0, 300});
    CardView& view = *Copy(*Assets::Template("ui/cards/level-card"), layer).GetComponent<CardView>();
    view.SetCard(Card("glider_4"));
    view.SetPackRevealState({.newCard = true, .cardCount = 2, .cardCountForLevelUp = 3, .duplicate = 2});
    bool isPlaced = false;
    view.RevealCard(&from, &to, [&] { view.PlaceCard(&to, &from, [&] { isPlaced = true; }); });
    ride.Until([&] { return isPlaced; }, 5);
    std::vector<std::string> texts;
    for (const Ref<Label>& label : view.Owner().FindAllBelow<Label>()) texts.push_back(label->Text());
    EXPECT_THAT(texts, testing::IsSupersetOf({"2/3", "+2"}));
    EXPECT_EQ(view.GetComponent<CanvasGroup>()->alpha, 0);
}

TEST_F(CardsTest, RandomTapsShowAndCreditEachCardOnce) {
    Tell({"currency_1", "character_13", "floatie_11", "glider_22", "currency_3"});
    std::mt19937 chance(7);
    const int coins = Coins();
    for (int opening = 1; opening <= 200; ++opening) {
        int completions = 0;
        packs.OpenCardPack(
            CardRarity(opening % 4), [&] { ++completions; }, ScreenPlacement::shop);
        ride.Until(
            [&] {
                if (PackScreen() && chance() % unsigned(1 + opening % 12) == 0) PackScreen()->Skip();
                return CanContinue();
            },
            30);
        ASSERT_EQ(PackScreen()->CardViews().size(), 5u);
        for (int tap = 0; tap < 2; ++tap) PackScreen()->Callback_OnContinueButtonClicked();
        ASSERT_EQ(completions, 1);
        ASSERT_THAT((std::array{Count("character_13"), Count("floatie_11"), Count("glider_22")}),
                    testing::Each(opening));
        ASSERT_EQ(Coins(), coins + 700 * opening);
        ASSERT_TRUE(OwedRewards::All().empty());
    }
}

TEST_F(CardsTest, RequestsCompleteInOrderAlsoWhenAnotherScreenCutsIn) {
    Tell({"character_13"});
    std::string order;
    packs.OpenCardPack(
        Common, [&] { order += 'a'; }, ScreenPlacement::shop);
    packs.OpenCard(
        Card("glider_4"), [&] { order += 'b'; }, ScreenPlacement::shop);
    packs.OpenSkinMissionRewards(
        {Card("floatie_6"), Card("floatie_8")}, [&] { order += 'c'; }, false);
    packs.OpenCardPack(
        Epic, [&] { order += 'd'; }, ScreenPlacement::shop);
    Loop::RunFor(0.5f);
    NavigationBar::Instance()->OpenTab<MainMenuScreen>();  // which credits what is owed
    for (int i = 0; i < 3; ++i) WatchAndContinue();
    EXPECT_EQ(order, "abcd");
    EXPECT_THAT((std::array{Count("character_13"), Count("glider_4"), Count("floatie_6"), Count("floatie_8")}),
                ElementsAre(2, 1, 1, 1));
    ride.Until(CardPackManager::CanGrantSkinMissionRewards, 2);  // back on the main menu
    EXPECT_FALSE(packs.IsMainMenuRewardPending());
}

TEST_F(CardsTest, AGoalNamesItsCardOnlyOnceThatCanBeSeen) {
    packs.OpenSkinMissionRewards({Card("floatie_6"), Card("floatie_8")}, nullptr, false);
    const auto named = [] {
        const std::string& lines = PackScreen()->Owner().FindBelow("Reasons")->GetComponent<Label>()->Text();
        return lines.empty() ? 0u : 1u + size_t(std::ranges::count(lines, '\n'));
    };
    for (const size_t card : {1u, 2u}) {
        ride.Until([&] { return PackScreen() && PackScreen()->CardViews().size() == card; }, 10);
        EXPECT_EQ(named(), card - 1);
    }
    ride.Until(CanContinue, 10);
    EXPECT_EQ(named(), 2u);
}

TEST_F(CardsTest, ARaceThatBeginsOverAMissionsCardIsNotCoveredByTheMenu) {
    packs.OpenSkinMissionRewards({Card("floatie_6")}, nullptr, true);
    Loop::RunFor(0.5f);
    GameManager::Instance()->GameStartFromMainMenuBtn();  // as the reward of a video that began before
    ride.Until(GameManager::GameStarted, 15);
    EXPECT_FALSE(dynamic_cast<MainMenuScreen*>(UIManager::Instance()->CurrentScreen().Get()));
}

TEST_F(CardsTest, KeptPacksOpenOnceHoweverOftenTheMenuOpens) {
    Tell({"character_13"});
    packs.RegisterCardPackForLater(Epic);
    CardRewards::OwePack(None, ScreenPlacement::bundle);  // as after a restart
    for (int i = 0; i < 2; ++i) {
        UIManager::Instance()->CloseCurrent(false);
        UIManager::Instance()->OpenScreen<MainMenuScreen>();
    }
    EXPECT_EQ(Preferences::GetText("_card_packs_for_later"), R"({"rarities":[3,0]})");
    for (int i = 0; i < 2; ++i) WatchAndContinue();
    Loop::RunFor(3);
    EXPECT_EQ(Count("character_13"), 2);
    EXPECT_TRUE(CardPackManager::CanGrantSkinMissionRewards() && !packs.IsMainMenuRewardPending());
}

TEST_F(CardsTest, BonusCardsAreGivenOnlyWhenClaimed) {
    Tell({"currency_1"}).bonus = {{Card("glider_4"), CardDropType::RV},
                                  {Card("floatie_2"), CardDropType::Pick},
                                  {Card("floatie_3"), CardDropType::Pick}};
    for (const bool picks : {false, true}) {
        packs.OpenPack(Rare, ScreenPlacement::shop);
        Loop::RunFor(15);
        EXPECT_FALSE(CanContinue());
        EXPECT_EQ(Count("glider_4") + Count("floatie_2") + Count("floatie_3"), 0);
        if (picks) Press(PackScreen()->CardViews().back()->Owner(), "Action");
        else Press(PackScreen()->Owner(), "NoThanks");
        WatchAndContinue();
    }
    EXPECT_THAT((std::array{Count("glider_4"), Count("floatie_2"), Count("floatie_3")}), ElementsAre(0, 0, 1));
}

TEST_F(CardsTest, TheShopSortsClearsTheBadgeAndSellsASkinOnce) {
    const Ref<SceneObject> badge = &NavigationBar::Instance()->FindTab<SkinShopScreen>()->notification->Owner();
    EXPECT_FALSE(badge->IsActive());
    cards.AddCardCount("character_5", 1, "default");
    EXPECT_TRUE(badge->IsActive());
    const Ref<PooledList> grid = OpenShop().FindBelow<PooledList>();
    EXPECT_EQ(Preferences::GetInt("NewSkin_character_5_Seen"), 1);
    const auto idAt = [&](int index) { return grid->CellOf(index)->GetComponent<RarityCardView>()->Card()->Id(); };
    EXPECT_THAT((std::array{idAt(0), idAt(1), idAt(2), idAt(3)}),
                ElementsAre("character_5", "character_6", "character_2", "character_1"));
    EXPECT_TRUE(SkinShopScreen::ComesBefore(Card("floatie_2"), Card("character_38"))) << "for sale, then events";
    EXPECT_TRUE(SkinShopScreen::ComesBefore(Card("character_38"), Card("floatie_12"))) << "events, then packs";

    SceneObject& cell = *grid->CellOf(4);
    cell.GetComponent<RarityCardView>()->SetCard(Card("character_10"));
    for (const int gems : {99, 130}) {
        currencies.SetBalance(CurrencyType::Gems, gems, TransactionPlacement::cheat);
        cell.GetComponent<Button>()->Click();
        Press(cell, "Buy");
        EXPECT_EQ(Count("character_10"), gems / 100);
    }
    WatchAndContinue();
    Loop::RunFor(1);
    EXPECT_EQ(Count("character_10"), 1);
    EXPECT_EQ(currencies.GetBalance(CurrencyType::Gems), 30);
    EXPECT_TRUE(dynamic_cast<SkinShopScreen*>(UIManager::Instance()->CurrentScreen().Get()));
}

TEST_F(CardsTest, ADoubleTapOnAnUpgradeUpgradesTheCardAndLeavesTheRiderOn) {
    currencies.SetBalance(CurrencyType::Coins, 300, TransactionPlacement::cheat);
    SceneObject* const cell = OpenShop().FindBelow<PooledList>()->CellOf(1).Get();
    const Ref<CardData> card = cell->FindBelow<CardView>()->Card();
    ASSERT_TRUE(card.Get() == cell->GetComponent<ListCell>()->Data().Get());
    ASSERT_FALSE(card->IsSelected());
    const RectTransform& upgrade = *RectTransform::Of(*cell->FindBelow("Upgrade"));
    const Vector2 middle = upgrade.LocalToScreen(upgrade.GetRect().Center());
    for (int tap = 0; tap < 2; ++tap) {
        EventSystem::Current()->Press(0, middle);
        EventSystem::Current()->Release(0, middle);
        Loop::RunFor(0.1f);
    }
    EXPECT_EQ(card->Level.Value(), 2);
    EXPECT_EQ(Coins(), 0);
    EXPECT_FALSE(upgrade.Owner().IsActiveInTree());
    EXPECT_FALSE(card->IsSelected());
}

TEST_F(CardsTest, ScrollingTheShopReusesItsCells) {
    ScrollView& list = *OpenShop().FindBelow<ScrollView>();
    const auto scroll = [&] {
        for (int frame = 0; frame <= 100; ++frame) {
            list.SetVerticalPosition(Abs(1 - float(frame) / 50));
            ride.Frame();
        }
        return Object::NewestInstanceId();
    };
    const int newest = scroll();
    for (int i = 0; i < 3; ++i) scroll();  // until each cell has had room for the longest texts
    Loop::RunFor(90);                      // and the idling rider has played each of his clips
    std::array<int64_t, 8> counts;         // long enough for what goes to the stored values by the clock
    for (int64_t& count : counts) {
        allocations = 0;
        EXPECT_EQ(scroll(), newest);
        count = allocations;
    }
    EXPECT_THAT(counts, testing::Each(0));
    EXPECT_EQ(Card("character_40")->Updated.Count(), 0) << "no cell follows a card that is out of view";
}

TEST_F(CardsTest, AHundredChangesOfSkinLeaveNothingBehind) {
    OpenShop();
    const auto change = [&](int times) {
        for (int i = 1; i <= times; ++i) {
            for (const char* const kind : {"character", "floatie", "glider"})
                cards.SelectCard(Format("{0}_{1}", kind, 1 + i % 10), false);
            if (i % 3 == 0) ride.Frame();
        }
        Loop::RunFor(2);
        return LivingObjects();
    };
    const int before = change(10);  // these load the models
    EXPECT_EQ(change(100), before);
    EXPECT_EQ(Ride::Player().Owner().FindAllBelow<HumanoidController>(true).size(), 1u);
    EXPECT_TRUE(ShopItemsPreviewManager::Instance()->FindBelow<Camera>()->IsEnabled());
    EXPECT_TRUE(ShopItemsPreviewManager::Instance()->CurrentCharacter()->FindBelow<SkinnedMeshRenderer>()->IsEnabled());
}

TEST_F(CardsTest, RidersWearTheirCardsAndNoRivalThoseOfThePlayer) {
    const BotController& rival = *BotManager::Instance()->Bots.at(0);
    const CardManager::Cards taken = {rival.Profile->GetCard(CardType::Character),
                                      rival.Profile->GetCard(CardType::Floatie)};
    for (const Ref<CardData>& card : taken) cards.SelectCard(card->Id(), false);
    ride.Start();
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        for (const Ref<CardData>& card : taken) EXPECT_FALSE(bot->Profile->GetCard(card->Type()) == card);
        EXPECT_TRUE(TransportView::Of(*bot->characterController)->currentBuoy->IsVisible());
    }
    const TransportView &player = *TransportView::Of(Ride::Player()),
                        &other = *TransportView::Of(*rival.characterController);
    EXPECT_THAT(player.currentBuoy->Owner().Name(), testing::StartsWith(taken[1]->Settings->ViewId()));
    using enum CharacterStatus;
    for (const auto& [status, floats, glides] :
         {std::tuple{ControlJumped, false, true}, {InSlingshot, false, false}, {OnTube, true, false}}) {
        EventBus::OnCharacterStatusChange.Raise(&Ride::Player(), OnTube, status);
        EXPECT_EQ(std::pair(player.currentBuoy->IsVisible(), player.currentGlider->IsVisible()),
                  std::pair(floats, glides));
        EXPECT_TRUE(other.currentBuoy->IsVisible() && !other.currentGlider->IsVisible());
    }
}

}  // namespace
