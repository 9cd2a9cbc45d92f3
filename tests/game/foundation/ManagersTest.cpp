// The small managers around monetisation, revives, languages and flying collectables.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/interface/Selectable.h"
#include "engine/scene/Loop.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/FlyingCollectiblesGate.h"
#include "game/foundation/GemReviveManager.h"
#include "game/foundation/LanguageManager.h"
#include "game/foundation/MonetizationGate.h"
#include "game/foundation/data/SkipItsRemovalMigration.h"
#include "game/foundation/interface/IdleVariationRandomizer.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/flow/EventBus.h"
#include "game/race/track/LevelManager.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

// Checks small managers that hold global state: the gate that admits one monetisation flow, revive
// prices, device languages, the switch for flying collectables, idle variants and a migration that
// runs once. Each test builds the objects that a manager looks for, drives it through its calls
// and frames, and reads back its answers, events or stored values. Since the gate, the
// configuration and the preferences outlive a single object, the fixture resets the loop, the
// clock and the stored values.
struct ManagersTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        Assets::Mount("content");
        Preferences::DeleteAll();
    }
    // The same reset runs afterwards, so that no stored value reaches the next suite.
    void TearDown() override { SetUp(); }
};

TEST_F(ManagersTest, OneMonetisationFlowAtATime) {
    EventSystem& events = SceneObject::Create("events").AddComponent<EventSystem>();
    SceneObject& object = RectTransform::Create("buy", nullptr).Owner();
    Button& button = object.AddComponent<Button>();
    // The button is the selected object when the flow begins; it can't be pressed while the flow
    // lasts.
    events.Select(&object);
    std::vector<bool> told;
    MonetizationGate::BusyChanged.Add([&](bool busy) { told.push_back(busy); });
    EXPECT_TRUE(MonetizationGate::TryBegin());
    EXPECT_FALSE(button.Interactable() || MonetizationGate::TryBegin());
    MonetizationGate::End();
    // The second End finds no flow and tells nobody, so told holds just one true and one false.
    MonetizationGate::End();
    EXPECT_TRUE(button.Interactable());
    EXPECT_THAT(told, ElementsAre(true, false));

    // This time the button is off before the flow begins, and the gate has to remember that.
    button.SetInteractable(false);
    MonetizationGate::TryBegin();
    // After 119 seconds the flow still holds the gate, after 121 it doesn't: the limit lies
    // between the two.
    Loop::RunFrame(119);
    EXPECT_FALSE(MonetizationGate::TryBegin());
    Loop::RunFrame(2);
    const LogCapture log;
    EXPECT_TRUE(MonetizationGate::TryBegin()) << "a flow that never ended gives way";
    EXPECT_TRUE(log.Has("[MonetizationGate] Previous flow never completed; releasing the lock."));
    // The stale flow is ended with its own false before the new one says true, so listeners see
    // both changes.
    EXPECT_THAT(told, ElementsAre(true, false, true, false, true));
    MonetizationGate::End();
    EXPECT_FALSE(button.Interactable()) << "as it was before";
    MonetizationGate::TryBegin();
    // Switched on by its owner during the flow, the button must not be put back to the off state
    // of before.
    button.SetInteractable(true);
    MonetizationGate::End();
    EXPECT_TRUE(button.Interactable()) << "its owner had switched it off, and on again";
}

TEST_F(ManagersTest, PaidRevivesCostMoreUpToACap) {
    for (const bool replaceFirst : {false, true}) {
        FeatureManager::Start("defaults");
        FeatureManager::Configuration().GemRevive.Config().ReplaceFirstRV = replaceFirst;
        GemReviveManager& revives = SceneObject::Create("revives").AddComponent<GemReviveManager>();
        Loop::RunFrame(0.02f);
        std::vector<int> costs;
        // Without the replacement the first revive isn't priced here, so one is counted as used
        // before the costs are read.
        if (!replaceFirst) revives.IncrementNumberOfReviveUsed();
        for (int i = 0; i < 6; ++i) {
            costs.push_back(revives.GetGemCost());
            revives.IncrementNumberOfReviveUsed();
        }
        // The price doubles from 3 and stops growing once four revives are used: 3 * 2^4 = 48
        // here, and 3 * 2^3 = 24 below, where doubling begins one revive later.
        if (replaceFirst) EXPECT_THAT(costs, ElementsAre(3, 6, 12, 24, 48, 48));
        else EXPECT_THAT(costs, ElementsAre(3, 6, 12, 24, 24, 24));
        // A new race sets the count back, and with it the price.
        EventBus::OnRaceStart.Raise();
        EXPECT_EQ(revives.NumberOfReviveUsed(), 0);
        // The next round of the loop needs a manager of its own under the other configuration.
        Destroy(&revives.Owner());
    }
}

TEST_F(ManagersTest, DevicesGetTheirLanguage) {
    // The region decides only for Portuguese, Spanish and Chinese; for the others the language is
    // enough. Case doesn't matter, a hyphen with nothing behind it is ignored, and iw and in are
    // the old codes for Hebrew and Indonesian. A language that isn't offered, or no text at all,
    // gives EN.
    const std::map<std::string, std::string> expected{
        {"pt-BR", "PT-BR"}, {"pt-PT", "PT"},    {"es-419", "ES-MX"}, {"ES-mx", "ES-MX"},      {"es-ES", "ES"},
        {"es-", "ES"},      {"zh-CN", "ZH-CN"}, {"zh-TW", "ZH-TW"},  {"zh-Hant-HK", "ZH-TW"}, {"uk-UA", "UK"},
        {"ar-SA", "AR"},    {"th-TH", "TH"},    {"he-IL", "HE"},     {"iw-IL", "HE"},         {"in-ID", "ID"},
        {"pl-PL", "EN"},    {"", "EN"}};
    for (const auto& [device, code] : expected) EXPECT_EQ(LanguageManager::LanguageCodeOf(device), code) << device;
}

TEST_F(ManagersTest, FlyingCollectablesMayStandInForBonusCoins) {
    LevelManager& level = SceneObject::Create("level").AddComponent<LevelManager>();
    FeatureManager::Start("live");
    FlyingCollectiblesGate::CacheForRace();
    EXPECT_TRUE(FlyingCollectiblesGate::IsActiveThisRace() && FlyingCollectiblesGate::IsBonusRaceCoinRewardBlocked());
    level.Mode = LevelMode::Slingshot;
    // The answer is kept for a race, so the gate is asked to work it out again after the mode has
    // changed.
    FlyingCollectiblesGate::CacheForRace();
    EXPECT_FALSE(FlyingCollectiblesGate::IsActiveThisRace());
    EXPECT_TRUE(FlyingCollectiblesGate::IsBonusRaceCoinRewardBlocked()) << "also without any in the air";
    // This setting is read when the question is asked: the answer changes without another
    // CacheForRace.
    FeatureManager::Configuration().FlyingCollectibles.Config().BonusRaceCoinsEnabled = true;
    EXPECT_FALSE(FlyingCollectiblesGate::IsBonusRaceCoinRewardBlocked());
}

TEST_F(ManagersTest, IdleVariantsStepToTheirNeighbours) {
    AnimatorController& controller = *new AnimatorController;
    // The randomizer writes its choice into this float parameter, which is all that the test
    // reads.
    controller.parameters = {{"IdleVariation", AnimatorParameterKind::Float, 0}};
    controller.layers = {{.states = {{.name = "idle"}}}};
    SceneObject& rider = SceneObject::Create("rider");
    Animator& animator = rider.AddComponent<Animator>();
    animator.SetController(&controller);
    IdleVariationRandomizer& idle = rider.AddComponent<IdleVariationRandomizer>();
    // The blend is over long before each reading, so the parameter is near a whole number when it
    // is rounded.
    idle.blendDuration = 0.01f;
    std::vector<int> variants;
    for (int i = 0; i < 40; ++i) {
        Loop::RunFor(5.2f, 0.1f);
        variants.push_back(int(std::lround(animator.GetFloat("IdleVariation"))));
    }
    // More than two different values show that it doesn't just swap between a pair.
    EXPECT_GT(std::set<int>(variants.begin(), variants.end()).size(), 2u);
    for (const int variant : variants) EXPECT_TRUE(variant >= 0 && variant < 5);
    // With a single variant there is no neighbour to step to, and the pick has to be 0.
    idle.variantCount = 1;
    EXPECT_EQ(idle.PickVariant(), 0);
    Destroy(&controller);
}

TEST_F(ManagersTest, ARemovedCurrencyIsClearedOnce) {
    Preferences::SetInt("Currency_Balance_SkipIts", 5);
    SkipItsRemovalMigration::Run();
    EXPECT_FALSE(Preferences::Has("Currency_Balance_SkipIts"));
    // The value is stored again to show that the second run leaves it alone; a migration that
    // cleared it each time would fail here.
    Preferences::SetInt("Currency_Balance_SkipIts", 5);
    SkipItsRemovalMigration::Run();
    EXPECT_TRUE(Preferences::Has("Currency_Balance_SkipIts"));
}

}  // namespace
