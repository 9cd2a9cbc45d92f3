// Worlds come and go round a track: only the newest request counts, and nothing of the others stays.
#include "engine/data/BackgroundLoading.h"
#include "engine/picture/Renderer.h"
#include "game/meta/cups/worlds/WorldAddresses.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/TubeSceneController.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

#include <future>
#include <thread>

using namespace flumeway;
using namespace engine;

namespace {

struct WorldLoadingTest : testing::Test {
    WorldLoadingTest() {
        Loop::RunFor(0.5f);
        EventBus::OnEnvironmentLoad.Add([this] { ++answers; });
    }
    void Show(std::string_view worldId) {
        worlds.LoadWorldEnvironment(worldId);
        Loop::RunFor(0.5f);
    }
    static size_t Islands() { return Scenes::FindComponents<EnvironmentController>(true).size(); }

    const Ride ride{33, 0.02f, 7};
    WorldManager& worlds = *WorldManager::Instance();
    int answers = 0;
};

// While it exists no load comes to an end.
struct StalledWorkers {
    StalledWorkers() {
        SetWorkersInline(false);
        for (unsigned i = 0; i < std::thread::hardware_concurrency() + 4; ++i)
            RunOnWorker([wait = released] { wait.wait(); }, [] {});
    }
    ~StalledWorkers() {
        release.set_value();
        FinishWorkers();
        SetWorkersInline(true);
    }
    std::promise<void> release;
    std::shared_future<void> released = release.get_future();
};

TEST_F(WorldLoadingTest, OfQuickRequestsTheLastAloneStays) {
    for (int framesBetween = 0; framesBetween < 6; ++framesBetween) {
        Show("01_beach");
        for (const char* const id : {"04_winter", "09_candy"}) {
            worlds.LoadWorldEnvironment(id);
            Loop::RunFrames(framesBetween);
        }
        answers = 0;
        Show("04_winter");
        EXPECT_EQ(answers, 1) << framesBetween;
        EXPECT_EQ(Islands(), 2u) << framesBetween;
        EXPECT_EQ(PoolController::RegisteredCount(), 1);
        EXPECT_TRUE(GameManager::Instance()->poolController->Owner().IsBelow(*worlds.environment->FinishRoot()));
        EXPECT_TRUE(RenderSky::Current() == worlds.environment->LoadedSkybox && RenderSky::Current());
        Assets::UnloadUnused();
        for (const char* const piece : {"start", "island_finish", "decor"})
            EXPECT_FALSE(Assets::Load<SceneObject>(std::string("environments/09_candy/") + piece).IsDone()) << piece;
        Loop::RunFrames(10);
    }
}

TEST_F(WorldLoadingTest, TheSameWorldStaysAndAnotherTakesItsPaintAlong) {
    const Ref<Material> slide = ColorManager::Instance()->newTubeMaterials[0];
    const Color onTheBeach = slide->MainColor();
    Show("09_candy");
    EXPECT_NE(slide->MainColor(), onTheBeach);
    const Ref<SceneObject> island = worlds.environment->FinishRoot();
    island->SetPosition({});
    Show("09_candy");
    ASSERT_TRUE(island);
    EXPECT_EQ(island->Position(), LevelManager::Instance()->LevelGenerator->FinishTube()->Owner().Position());
    Show("01_beach");
    EXPECT_NEAR(slide->MainColor().g, onTheBeach.g, 1e-3f);
    EXPECT_EQ(answers, 3);
}

TEST_F(WorldLoadingTest, OnlyTimeInFrontRunsOutAndTheRaceGoesOn) {
    const LogCapture log;
    {
        const StalledWorkers stall;
        worlds.LoadWorldEnvironment("05_asia");
        Loop::NotifyFocus(false);
        Loop::RunFor(60, 0.25f);
        Loop::NotifyFocus(true);
        Loop::RunFor(14, 0.05f);
        EXPECT_EQ(answers, 0);
        EXPECT_EQ(BackgroundLoading::Priority(), LoadingPriority::High);
        Loop::RunFor(4, 0.05f);
        EXPECT_EQ(BackgroundLoading::Priority(), LoadingPriority::Normal);
        EXPECT_EQ(answers, 1);
        EXPECT_TRUE(log.Has("world=05_asia, stage=start"));
    }
    Loop::RunFor(1);
    EXPECT_TRUE(!worlds.environment && Islands() == 1) << "the spare finish; what arrives late is let go";
    Show("nowhere");
    EXPECT_TRUE(answers == 2 && log.Has("World with id nowhere not found."));
}

TEST_F(WorldLoadingTest, BrokenPiecesAreReportedAndTheRestStands) {
    WorldSettings broken = *worlds.GetWorldSettings("02_temple");
    broken._id = "broken";
    broken._startSceneAddress = "scenes/Missing";
    broken._skyboxAddress = broken._decorAddress = "missing";
    worlds._worldConfiguration->_worldSettings.push_back(broken);
    const LogCapture log;
    Show("broken");
    for (const char* const part :
         {"failed to load start scene address", "failed to load skybox", "decor missing failed"})
        EXPECT_TRUE(log.Has(part)) << part;
    EXPECT_TRUE(answers == 1 && worlds.environment->FinishEnvironment && !worlds.environment->StartSceneLoaded);
    EXPECT_TRUE(RenderSky::Current() == worlds._builtInSkyboxFallback);
}

TEST_F(WorldLoadingTest, ARaceWithoutItsFinishIslandEndsInASparePool) {
    WorldSettings broken = *worlds.GetWorldSettings("02_temple");
    broken._id = "broken";
    broken._finishSceneAddress = "missing_finish";
    worlds._worldConfiguration->_worldSettings.push_back(broken);
    const auto pool = [] { return GameManager::Instance()->poolController->PoolWater->Position(); };
    const Vector3 place = pool();
    const LogCapture log;
    for (const char* const id : {"broken", "03_city", "nowhere", "broken"}) {
        Show(id);
        ASSERT_EQ(PoolController::RegisteredCount(), 1) << id;
        EXPECT_LT(Distance(pool(), place), 0.01f) << id;
    }
    worlds.UnloadWorldEnvironment();
    Show("nowhere");
    ride.Start();
    ride.Until([] { return Ride::Player().enteredPool(); });
    EXPECT_FALSE(log.Has("kill floor"));
}

TEST_F(WorldLoadingTest, TheFinishIslandFollowsTheTimeOfDayWhereItCan) {
    EnvironmentVisualManager& visuals = *EnvironmentVisualManager::Instance();
    visuals.SetDebugProfile(EEnvironmentVisualProfile::SUNSET);
    visuals.SetDebugProfile(EEnvironmentVisualProfile::NIGHT);
    Loop::RunFor(0.5f);
    EXPECT_EQ(worlds.environment->LoadedFinishSceneAddress, "environments/01_beach/island_finish_night");
    EXPECT_EQ(Islands(), 2u);
    EXPECT_EQ(WorldAddresses::ResolveFinishSceneAddress(*worlds.GetWorldSettings("03_city")),
              "environments/03_city/island_finish");
}

TEST_F(WorldLoadingTest, AnIslandsFogHoldsUnderItsOwnSky) {
    Show("04_winter");
    const WorldEnvironment& world = *worlds.environment;
    world.StartEnvironment->fogEnd = 300;
    world.FinishEnvironment->fogEnabled = true;
    world.FinishEnvironment->fogEnd = 500;
    const auto fogUnder = [](const RenderSky::Sky& sky) {
        RenderSky::Show(sky);
        return Environment::Current().fogEnd;
    };
    EXPECT_EQ(fogUnder(world.LoadedSkybox), 300);
    const float nightFog = fogUnder(RenderSky::Find("Skybox_Blue_2_night"));
    RenderSky::Show(world.LoadedSkybox);
    ride.Start();
    EXPECT_EQ(Environment::Current().fogEnd, 500);
    EXPECT_EQ(fogUnder(world.LoadedSkybox), 500);
    EXPECT_GT(nightFog, 1000);
    EXPECT_EQ(fogUnder(RenderSky::Find("Skybox_Blue_2_night")), nightFog);
}

TEST_F(WorldLoadingTest, EveryWorldIsWholeAndKeepsClearOfTheTrack) {
    std::vector<Vector3> way;
    for (const Ref<TubeSceneController>& tube : Scenes::FindComponents<TubeSceneController>())
        for (float at = 0; at < tube->Length(); at += 5)
            way.push_back(tube->splineComputer->Curve().Evaluate(tube->splineComputer->Curve().PercentAt(at)).position);
    ASSERT_GE(worlds.Configuration()->GetWorldSettings().size(), 15u);
    for (const WorldSettings& world : worlds.Configuration()->GetWorldSettings()) {
        const WorldManager::Picture card = worlds.GetWorldImageAsync(world.Id());
        const WorldManager::Picture inRoulette = worlds.GetWorldRouletteImageAsync(world.Id());
        Show(world.Id());
        EXPECT_TRUE(card.Result() && inRoulette.Result()) << world.Id();
        if (world.Id() == "00_skyline") continue;  // its city is baked for three tracks, and tested with them
        int giants = 0;
        for (SceneObject* const thing : Scenes::FindObject("Things")->Children()) {
            if (thing->Name().find("giant") == std::string::npos && thing->Name().find("drifter") == std::string::npos)
                continue;
            ++giants;
            const Bounds own = thing->FindBelow<MeshRenderer>()->mesh->LocalBounds();
            for (const Vector3 place : way) ASSERT_GT(own.DistanceSquared(thing->ToLocal(place)), 16) << thing->Name();
        }
        EXPECT_GE(giants, 12) << world.Id();
    }
}

}  // namespace
