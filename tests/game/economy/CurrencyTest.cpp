// Balances, what is told about their changes, and what the player is owed when the game ends too early.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/services/TransactionInfo.h"

#include <gmock/gmock.h>

#include <csignal>
#include <filesystem>

#include <unistd.h>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

using enum CurrencyType;
using Placement = TransactionPlacement;

// Runs the currency manager against real preferences, analytics and owed rewards, and checks what
// each balance change leaves behind. Begin resets the loop, clock and assets, and Start then
// brings up the services and a new CurrencyManager, with listeners that turn notices and analytics
// events into short texts. A test changes balances and compares those texts, which Told and
// Reported hand over and clear. Later tests call Begin and Start again to play a new launch over a
// store kept in the folder, up to a process that is killed in the middle of a purchase.
struct EconomyTest : testing::Test {
    void SetUp() override {
        Begin();
        Preferences::DeleteAll();
        Start();
    }
    void TearDown() override {
        // Begin comes first because it closes a store that a test opened in the folder, and
        // closing writes a copy. Removing the folder before that would let the files come back.
        Begin();
        Preferences::DeleteAll();
        std::filesystem::remove_all(folder);
    }
    static void Begin() {
        Loop::Restart();
        // A fixed date keeps the tests independent of the machine's clock.
        Time::UseManualClock(DateTime(2026, 6, 1).ticks);
        Assets::Mount("content");
    }
    void Start() {
        TolvexBrume::Start();
        TolvexBrumeServices::Get<AnalyticsManager>().EventTracked.Add([this](const AnalyticsEvent& event) {
            // Other analytics events pass by here, so the expected lists hold item transactions
            // alone.
            if (event.name != "item_transaction") return;
            const Json& data = event.data;
            // A placement or level missing from the event reads as "-", so an expectation also
            // shows that a field was left out.
            reported.push_back(Format("{0} {1} {2} of {3}, {4} left at {5} in {6}", data["transaction_type"].AsText(),
                                      data["nb_units"].AsNumber(), data["item_name"].AsText(),
                                      data["item_type"].AsText(), data["balance"].AsNumber(),
                                      data["placement"].AsText("-"), data["level"].AsText("-")));
        });
        currencies = &SceneObject::Create("currencies").AddComponent<CurrencyManager>();
        currencies->CurrencyBalanceChanged.Add(
            [this](CurrencyType type, int amount, CurrencyManager::Transform origin) {
                // The origin may be null, and then the text ends after the amount: "Gems 10 from
                // chest" with one, "Coins 20" without.
                told.push_back(Format("{0} {1}{2}", EnumName(type), amount, origin ? " from " + origin->Name() : ""));
            });
    }
    // The exchange leaves an empty list behind, so each check sees only what came since the one
    // before it.
    std::vector<std::string> Told() { return std::exchange(told, {}); }
    std::vector<std::string> Reported() { return std::exchange(reported, {}); }

    const std::string folder = testing::TempDir() + "flumeway_economy";
    Ref<CurrencyManager> currencies;
    std::vector<std::string> told, reported;
};

TEST_F(EconomyTest, EveryChangeIsToldAndReported) {
    // Neither a placement nor a race manager exists yet, which is why the report ends in "at - in
    // -".
    currencies->AddBalance(Gems, 10, Placement::Null, &SceneObject::Create("chest"));
    EXPECT_THAT(Told(), ElementsAre("Gems 10 from chest"));
    EXPECT_THAT(Reported(), ElementsAre("In 10 gems of hard_currency, 10 left at - in -"));

    // The race number set here is what later reports carry as their level, "in 12".
    SceneObject::Create("races").AddComponent<RaceManager>().raceNumber = 12;
    currencies->AddBalance(Coins, 20, Placement::level_end);
    // Only 20 coins are there, so the balance stops at 0, while both the notice and the report
    // keep the full 50 that was asked for.
    currencies->RemoveBalance(Coins, 50, Placement::card_upgrade);
    // A cheat is told to listeners but kept out of the reports: six changes give six notices and
    // only four reports.
    currencies->AddBalance(Coins, 50, Placement::cheat);
    currencies->RemoveBalance(SlingshotTicket, 1, Placement::Default);
    currencies->SetBalance(XP, 7, Placement::missions);
    // A refresh tells listeners an amount of 0 and reports nothing, as no units have moved.
    currencies->RefreshBalance(XP);
    EXPECT_THAT(Told(), ElementsAre("Coins 20", "Coins -50", "Coins 50", "SlingshotTicket -1", "XP 7", "XP 0"));
    EXPECT_THAT(Reported(), ElementsAre("In 20 coins of soft_currency, 20 left at level_end in 12",
                                        "Out 50 coins of soft_currency, 0 left at card_upgrade in 12",
                                        "Out 1 slingshotTickets of unknown, 0 left at default in 12",
                                        "In 7 xp of other, 7 left at missions in 12"));
    // 20 less 50 stops at 0, and the cheat then adds 50. The stored value is already current
    // without a flush being asked for here.
    EXPECT_EQ(Preferences::GetInt("Currency_Balance_Coins"), 50);
    EXPECT_TRUE(currencies->IsEnoughBalance(Coins, 50) && !currencies->IsEnoughBalance(Coins, 51));

    // 50 coins are there already, so a plain int sum would overflow. The balance has to stay at
    // the largest int.
    currencies->AddBalance(Coins, std::numeric_limits<int>::max(), Placement::shop);
    EXPECT_EQ(currencies->GetBalance(Coins), std::numeric_limits<int>::max()) << "no rich player becomes poor";
}

TEST_F(EconomyTest, WhatHasNoBalanceChangesNothing) {
    for (const CurrencyType type : {None, UnusedSlot3, IAP, Time, RV}) {
        const LogCapture log;
        currencies->AddBalance(type, 5, Placement::shop);
        // The capture is new for each type and is counted before IsEnoughBalance runs, so the
        // single line belongs to AddBalance.
        EXPECT_EQ(log.Count(Format("CurrencyManager: CurrencyType {0} is not found", EnumName(type))), 1);
        EXPECT_FALSE(currencies->IsEnoughBalance(type, 1));
    }
    const LogCapture log;
    // Without a registered view the lookup returns null and logs the type, instead of throwing.
    EXPECT_EQ(currencies->GetView(Gems), nullptr);
    EXPECT_TRUE(log.Has("CurrencyManager: No currency view found for currency type Gems"));
    EXPECT_TRUE(told.empty() && reported.empty());
    // The two conversions between currencies and transaction items do throw for a value without a
    // counterpart, unlike AddBalance, which logs and goes on.
    EXPECT_THROW(currencies->GetBalance(TransactionItem::skipits), std::out_of_range);
    EXPECT_THROW(CurrencyManager::CurrencyTypeToTransactionItem(IAP), std::out_of_range);
}

TEST_F(EconomyTest, PurchasesAreReportedWithTheirPrice) {
    TransactionInfo info{Placement::shop, TransactionSubPlacement::glider_shop, PurchaseInfo{"t1", "EUR", 4.5f}, "3"};
    const ItemTransactionParameters whole =
        info.GetItemTransactionParameters({"gems", ItemType::hard_currency}, TransactionType::In, 10, 12);
    // 4.5 for 10 units is 0.45 each. The division is done in float, so the expected value is a
    // widened 0.45f; the double 0.45 would not compare equal. The currency code arrives in lower
    // case.
    EXPECT_TRUE(whole.placementId == "t1" && whole.iapLocalCurrency == "eur" && whole.unitCost == double(0.45f) &&
                whole.level == "3");
    // A copy keeps the placement details but drops the purchase and the level, so a purchase is
    // not carried into another transaction by copying.
    const TransactionInfo copy = info.Copy();
    EXPECT_TRUE(copy.subPlacement == info.subPlacement && !copy.purchaseInfo && copy.level.empty());
}

TEST_F(EconomyTest, StartingAmountsAreGivenOnce) {
    const auto load = [this] {
        ABTestLoader& loader = *ABTestLoader::Instance();
        // The rows have to be in place before OnGameLoaded is raised, since that event is what
        // hands them out.
        currencies->_startingCurrencies = {{"", 50, Coins}, {"CardDealsRemoteConfig", 5, Gems}, {"Unheard", 5, Gems}};
        loader.OnGameLoaded.Raise();
    };
    // Plays one start of the game over the same folder. The session count is written after the
    // store is opened, so that it lands there, and before the services start.
    const auto launch = [&](int earlierSessions) {
        Begin();
        Preferences::Open(folder);
        Preferences::SetInt("TolvexAnalytics.SessionCount", earlierSessions);
        FeatureManager::Start("defaults");
        SceneObject::Create("boot").AddComponent<ABTestLoader>();
        Start();
        const LogCapture log;
        load();
        return log.Count("Didnt find config of type");
    };
    launch(0);
    EXPECT_EQ(currencies->GetBalance(Coins), 50);
    // Three rows give three notices, even where a row hands out nothing.
    EXPECT_EQ(Told().size(), 3u) << "nothing is told too";
    // The folder still holds the first launch's data, so the coins stay at 50 instead of growing
    // to 100, and no notice is sent.
    launch(0);  // still the first session, by that count
    EXPECT_EQ(currencies->GetBalance(Coins), 50);
    EXPECT_TRUE(Told().empty());
    // Wiping the store also forgets that the amounts were given. A count of 4 earlier sessions
    // must not stop them from being given then.
    Preferences::DeleteAll();
    launch(4);  // whose first launches all ended while they loaded
    EXPECT_EQ(currencies->GetBalance(Coins), 50);
}

TEST_F(EconomyTest, WhatIsOwedIsCreditedOnce) {
    std::vector<std::string> cards;
    bool isReady = false;
    OwedRewards::AddKind("card", [&](const OwedReward& reward, OwedRewards::Origin) {
        // False means the reward could not be given now, and it stays owed for a later attempt.
        if (!isReady) return false;
        cards.push_back(reward.id);
        // The card has been handed over before this throws, so the reward has to count as
        // credited. Otherwise the next main menu would give it twice.
        throw std::runtime_error("somebody who shows it has failed");
    });
    // Owe only records the debt and returns the number that Credit takes later; the balance stays
    // at 0 until then.
    const int coins = OwedRewards::Owe(Coins, 500, Placement::shop_bundle);
    const int gems = OwedRewards::Owe(Gems, 30, Placement::shop_bundle);
    OwedRewards::Owe({.kind = "card", .id = "character_3"});
    EXPECT_EQ(currencies->GetBalance(Coins), 0);
    EXPECT_TRUE(OwedRewards::Credit(coins, &SceneObject::Create("icon")));
    EXPECT_FALSE(OwedRewards::Credit(coins)) << "a show that was skipped and runs on";
    EXPECT_THAT(Told(), ElementsAre("Coins 500 from icon"));

    // The main menu credits whatever is still owed. The coins are settled and the card's handler
    // declines, so only the gems are told.
    EventBus::OnMainMenu.Raise();
    EXPECT_THAT(Told(), ElementsAre("Gems 30"));
    EXPECT_FALSE(OwedRewards::Credit(gems));
    EXPECT_EQ(OwedRewards::All().size(), 1u) << "the card waits for whoever can give it";
    const LogCapture log;
    isReady = true;
    EventBus::OnMainMenu.Raise();
    // The second raise proves that the card was settled by the first, in spite of the exception.
    EventBus::OnMainMenu.Raise();
    EXPECT_THAT(cards, ElementsAre("character_3"));

    // Text that cannot be parsed counts as nothing owed and leaves a log line, so the game goes
    // on.
    Preferences::SetText("OwedRewards", "{broken");
    EXPECT_TRUE(OwedRewards::All().empty() && log.Has("cannot be read"));
}

// The game is killed somewhere between the price and the reward: the player has either the money or the goods.
TEST_F(EconomyTest, AProcessThatIsKilledLosesNothing) {
    // The fast style forks and runs the statement directly in the child, with the state the parent
    // has at that point.
    GTEST_FLAG_SET(death_test_style, "fast");
    const auto play = [this](int framesUntilTheEnd) {
        Begin();
        Preferences::Open(folder);
        Start();
        currencies->AddBalance(Gems, 100, Placement::shop);
        // Puts the 100 gems on disk before the purchase begins, so both endings are measured from
        // a known balance.
        PlayerPrefsFlush::FlushToDisk();
        Loop::RunFrame(10);
        currencies->RemoveBalance(Gems, 80, Placement::shop);
        OwedRewards::Owe(Coins, 500, Placement::shop);
        // The price and the debt are flushed together, so no kill can separate them. With 0 frames
        // neither has reached the disk, and with 1 frame both have.
        PlayerPrefsFlush::FlushNow();
        for (int i = 0; i < framesUntilTheEnd; ++i) Loop::RunFrame(1);
        if (framesUntilTheEnd > 0) Preferences::SaveNow();  // so that the thread that writes has had its time
        ::kill(::getpid(), SIGKILL);
    };
    for (const int frames : {0, 1}) {
        SCOPED_TRACE(frames);
        Begin();  // closes the store, which writes its copy
        std::filesystem::remove_all(folder);
        // SIGKILL cannot be handled, so the child runs no destructors or exit code that might save
        // something. Its memory is gone too, and the parent learns the outcome only from the
        // folder.
        EXPECT_EXIT(play(frames), testing::KilledBySignal(SIGKILL), "");
        Begin();
        ASSERT_TRUE(Preferences::Open(folder));
        Start();
        EventBus::OnMainMenu.Raise();
        // With 0 frames the purchase never happened: 100 gems and no coins. With 1 frame 100 less
        // 80 leaves 20 gems, and the main menu credits the 500 coins owed.
        EXPECT_EQ(currencies->GetBalance(Gems), frames == 0 ? 100 : 20);
        EXPECT_EQ(currencies->GetBalance(Coins), frames == 0 ? 0 : 500);
    }
}

}  // namespace
