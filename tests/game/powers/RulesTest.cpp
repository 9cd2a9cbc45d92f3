// The catalogue, the gauge's arithmetic, and what is bought and stored.
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/ValueTypes.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powertiers/cards/PowerCardCatalogValidator.h"
#include "game/features/powertiers/cards/PowerCardRecipes.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "tests/support/PowerRide.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::IsEmpty;

namespace {

PowerCardCatalogData Shipped() { return PowerCardCatalogBuilder::Build(PowerCardRecipes::BuildLevels()); }

TEST(PowerRulesTest, TheGamesCatalogueIsSound) {
    const PowerRide ride(PowerWay::Tiers);
    PowerTiersRuntime& runtime = *PowerTiersRuntime::Instance();
    EXPECT_THAT(PowerCardCatalogValidator::Validate(&runtime.CatalogData()), IsEmpty());
    EXPECT_THAT(PowerCardPresentationValidator::Validate(runtime.catalog.Get()), IsEmpty());
}

TEST(PowerRulesTest, ABrokenOverrideIsRefusedWhole) {
    using Catalog = PowerCardCatalogData;
    const Catalog shipped = Shipped();
    Catalog sound = shipped;
    sound.levels[0].cards[0].id = "Own";
    std::string error;
    EXPECT_TRUE(PowerCardCatalogSource::Resolve(ToJsonText(sound), shipped, error).FindCard("Own")) << error;

    const std::pair<const char*, void (*)(Catalog&)> faults[] = {
        {"a level is missing", [](Catalog& c) { c.levels.erase(c.levels.begin() + 40); }},
        {"a third card", [](Catalog& c) { c.levels[5].cards.push_back({.id = "Third", .value = 1}); }},
        {"an id twice", [](Catalog& c) { c.levels[7].cards[0].id = "Own"; }},
        {"a card worth nothing", [](Catalog& c) { c.levels[1].cards[1].value = 0; }},
        {"no caps", [](Catalog& c) { c.caps.clear(); }},
    };
    std::vector<std::pair<std::string, std::string>> texts{{"cut off", ToJsonText(sound).substr(0, 300)}};
    for (const auto& [text, first] : {std::pair(R"({"levels": [null]})", "level 1: missing"),
                                      std::pair(R"({"levels": [{"cards": [{}, null]}]})", "level 1: card 2 missing")}) {
        PowerCardCatalogSource::Resolve(text, shipped, error);
        EXPECT_EQ(error, Format("CardCatalogJson ignored: {0} (1 errors)", first));
    }
    for (const auto& [name, spoil] : faults) {
        Catalog broken = sound;
        spoil(broken);
        texts.emplace_back(name, ToJsonText(broken));
    }
    for (const auto& [name, text] : texts) {
        EXPECT_EQ(ToJsonText(PowerCardCatalogSource::Resolve(text, shipped, error)), ToJsonText(shipped)) << name;
        EXPECT_NE(error, "") << name;
    }
}

TEST(PowerRulesTest, EveryWayThroughTheLevelsEndsAtTheLastWithBothTiersAndWithinTheCaps) {
    const PowerCardCatalogData catalog = Shipped();
    const PowerTierUnlockLevels unlocks{10, 30};
    for (const bool takesFirst : {true, false}) {
        PowerLevelProgress progress;
        while (!progress.IsMaxLevel()) {
            const PowerLevelProgress::Offered offered = progress.GetOfferedCards({}, catalog, unlocks);
            ASSERT_FALSE(offered.empty()) << progress.Level();
            const PowerOfferedCard& card = takesFirst ? offered.front() : offered.back();
            if (card.Price > 0)
                ASSERT_FALSE(progress.TryBuy(card.Card.id, card.Price - 1, {}, catalog, unlocks)) << card.Card.id;
            while (card.Card.currency == PowerCardCurrency::Rv && progress.TryBankRv({})) {}
            ASSERT_TRUE(progress.TryBuy(card.Card.id, card.Price, {}, catalog, unlocks)) << card.Card.id;
            EXPECT_EQ(
                PowerTierUnlockCards::GetRaceUnlocks(progress.Level(), unlocks, progress.LearnedCards()).TierCount(),
                1 + (progress.Level() >= 10) + (progress.Level() >= 30));
        }
        EXPECT_EQ(progress.RvBank(), 0);
        const PowerStats stats = PowerStats::Compute(progress.LearnedCards(), catalog);
        for (const PowerEffectCap& cap : catalog.caps)
            EXPECT_LE(stats.Get(cap.effect), cap.max) << EnumName(cap.effect);
    }
}

TEST(PowerRulesTest, TheGaugeSkipsLockedTiers) {
    const struct {
        PowerTierUnlocks unlocks;
        float charge;
        int tier;
    } rows[] = {{{true, true}, 0.99f, 0}, {{true, true}, 0.99995f, 1}, {{true, true}, 2.5f, 2},
                {{true, false}, 2.5f, 1}, {{false, true}, 1.5f, 0},    {{false, false}, 2.9f, 0},
                {{false, false}, 7, 3}};
    for (const auto& row : rows) {
        PowerTierGauge gauge(row.unlocks);
        gauge.AddCharge(row.charge);
        EXPECT_EQ(gauge.Tier(), row.tier) << row.charge;
        EXPECT_LE(gauge.Fill(), 1);
    }
}

TEST(PowerRulesTest, RidingAloneFillsTheGaugeAndTheLeaderWaitsTwiceAsLong) {
    for (const auto& [isFirst, seconds] : {std::pair(false, 45.0f), std::pair(true, 90.0f)}) {
        PowerTiersSession session({}, PowerStats::None);
        float passed = 0;
        for (; !session.Gauge.IsFull(); passed += 0.02f)
            session.Tick({.DeltaTime = 0.02f, .CanCharge = true, .IsFirst = isFirst});
        EXPECT_NEAR(passed, seconds, 0.1f);
        session.OnKnockOut();
        EXPECT_EQ(session.GetCharge(PowerChargeSource::KnockOuts), 0) << "nothing went into a full gauge";
    }
}

TEST(PowerRulesTest, ATranslatorsBrokenBracesGiveTheEnglishText) {
    for (const char* const broken : {"Stufe {", "Stufe {1}", "Stufe }{0", "Stufe {x}"})
        EXPECT_EQ(PowerTiersText::SafeFormat(broken, "Level {0}", 4), "Level 4") << broken;
    EXPECT_EQ(PowerTiersText::SafeFormat("Stufe {0}", "Level {0}", 4), "Stufe 4");
}

TEST(PowerRulesTest, DamagedProgressFallsBackOnTheOneBefore) {
    const PowerRide ride(PowerWay::Tiers);
    PowerLevelStore::Save({.Level = 6});
    PowerLevelStore::Save({.Level = 7});
    for (const char* const damaged : {R"({"Level": 7, "Car)", R"({"Level": "x"})", R"({"Level": null})"}) {
        Preferences::SetText(PowerLevelStore::Key, damaged);
        EXPECT_EQ(PowerLevelStore::Load().Level, 6) << damaged;
    }
}

TEST(PowerRulesTest, RandomUpgradesReachEveryMaximumWhateverIsExcluded) {
    const PowerRide ride(PowerWay::Pickups);
    PowerUpsManager& powers = *PowerUpsManager::Instance();
    PowerUpType last = PowerUpType::None;
    for (int purchases = 0; !powers.AreAllPowerUpsV2MaxedOut(); ++purchases) {
        ASSERT_LT(purchases, 100);
        last = powers.UpgradeRandomPowerUpLevel(last);
    }
    EXPECT_EQ(powers.GetUnlockedPowerUps().size(), RealPowerUpTypes.size());
}

TEST(PowerRulesTest, WithoutAnUnlockedTypeNothingIsDrawnAndWithOneAlwaysThat) {
    const PowerRide ride(PowerWay::Pickups);
    PowerUpsManager& powers = *PowerUpsManager::Instance();
    Preferences::SetInt(PowerUpsManager::FtueForcedSharkPowerUpKey, 1);
    powers.ResetAllPowerUpsV2();
    ride.Start();
    Ride::Player().PowerUpTriggered(PowerUpType::None);
    EXPECT_FALSE(powers.isPowerupCollected);
    powers.UpgradePowerUpV2(PowerUpType::Wave);
    for (int draw = 0; draw < 3; ++draw) EXPECT_EQ(powers.GetPowerUpOnCollection(), PowerUpType::Wave);
}

}  // namespace
