// Races with lanes in the whole game, as a player's cups bring them.
#include "tests/game/race_braids/Survey.h"
#include "tests/support/Ride.h"

#include "game/debug/player/Hand.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/braids/downhill/DownhillBraidDesigns.h"
#include "game/race/braids/downhill/DownhillBraids.h"

using namespace flumeway;
using namespace engine;

namespace {

SceneManager& RiddenTrack() { return *LevelManager::Instance()->DefaultLevelGenerator; }

void SkipToRace(const Ride& ride, int raceNumber) {
    CupManager& cups = *CupManager::Instance();
    while (cups.GetCurrentRaceNumber() < raceNumber) {
        if (cups.CurrentCup()->IsLastRace()) cups.CompleteCurrentCup();
        else cups.AddCurrentCupProgress();
    }
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
    GameManager::Instance()->OpenMenu();
    ride.Frame();
    ride.Until([] { return GameManager::IsMainMenuTransitionFinished() && LevelManager::Instance()->IsLoaded(); });
}

TEST(DownhillDesignsTest, AllAreBuiltWhole) {
    const Ride ride(0);
    FeatureManager::Configuration().DownhillBraids.Config().LevelOrder = DownhillBraidLevelOrder::EveryLevel;
    for (int design = 1; design <= DownhillBraidDesigns::Count; ++design) {
        SCOPED_TRACE(design);
        SkipToRace(ride, design);
        const TrackBraids& braids = RiddenTrack().Braids();
        EXPECT_TRUE(braids.IsDownhillBraidRace());
        EXPECT_EQ(braids.Downhill().PartsMissed(), 0);
        const Survey survey(RiddenTrack());
        survey.ExpectSound();
        if (getenv("V")) printf("%d: %zu missed %d gap %.4f kink %.1f climb %.0f fall %.0f near %.1f len %.0f\n", design, braids.BraidSections().size(), braids.Downhill().PartsMissed(), survey.gap, survey.kink, survey.climb, survey.fall, survey.nearest, RiddenTrack().SpawnedSceneLength());
        if (getenv("T")) { int i = 0; for (auto& t : RiddenTrack().Tubes()) printf("%d %s|", i++, t->Owner().Name().c_str()); puts(""); }
    }
}

}  // namespace
