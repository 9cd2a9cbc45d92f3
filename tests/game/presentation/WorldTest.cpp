// What stands round a track: islands that make way for slides, the pool's size, times of day, and what is drawn
// together; and what shows the player's speed.
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "engine/space/Collider.h"
#include "engine/space/SlideGenerator.h"
#include "engine/system/Program.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/presentation/effects/ParticleSystemScaler.h"
#include "game/presentation/effects/SpeedEffects.h"
#include "game/presentation/world/DecorAnimations.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/Environment3DOptimizer.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/ui/views/UIManager.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

// Starts the whole program without a screen, and then the features with their defaults, which the
// tests read and alter through FeatureManager. Ending the program after each test keeps such
// changes from the next.
struct WorldTest : testing::Test {
    void SetUp() override {
        Program::Start({.isHeadless = true});
        FeatureManager::Start("defaults");
    }
    void TearDown() override { Program::End(); }
    // The mesh reaches 1 to each side of the object's origin. Each call makes its own mesh and
    // material and leaves both to UntilRestart, so callers delete nothing. Without a material the
    // renderer stays but its list is empty, which is a case the batcher has to sort out.
    static SceneObject& AddMesh(SceneObject* parent, bool hasMaterial = true) {
        MeshData data;
        data.vertices = {{-1, -1, -1}, {1, 1, 1}, {1, -1, 1}};
        data.indices = {0, 1, 2};
        SceneObject& object = SceneObject::Create("Thing", parent);
        MeshRenderer& renderer =
            MeshRenderer::Add(object, UntilRestart(Mesh::Create("Thing", data)), UntilRestart(Material::Create("toy")));
        if (!hasMaterial) renderer.materials.clear();
        return object;
    }
};

TEST_F(WorldTest, PropsInTheWayAreSmallAndUntouchable) {
    // A size equal to the limit still counts as small. The next lines refuse one that is larger,
    // one marked by the flag, and one without any size.
    EXPECT_TRUE(PropClearance::IsClearableProp({40, 1, 1}, false, 40));
    EXPECT_FALSE(PropClearance::IsClearableProp({41, 1, 1}, false, 40));
    EXPECT_FALSE(PropClearance::IsClearableProp({1, 1, 1}, true, 40));
    EXPECT_FALSE(PropClearance::IsClearableProp({}, false, 40));
    const Bounds box{{0, 0, 0}, {1, 1, 1}};
    // The box ends at x = 1, so the point at 7 is exactly 6 away and in reach, while 7.1 is not.
    // One near point is enough, even if the first of the list is far off.
    EXPECT_TRUE(PropClearance::IsWithinReach(box, {{90, 0, 0}, {7, 0, 0}}, 6));
    EXPECT_FALSE(PropClearance::IsWithinReach(box, {{7.1f, 0, 0}}, 6));
}

TEST_F(WorldTest, TheStartIslandGoesThreeSecondsIntoARace) {
    SceneObject::Create("Interface").AddComponent<UIManager>();
    WorldManager& worlds = SceneObject::Create("World").AddComponent<WorldManager>();
    worlds.environment = &SceneObject::Create("Beach").AddComponent<WorldEnvironment>();
    // Inactive until its fields are set, because the island takes its role as start island and
    // sets its fog when it wakes.
    SceneObject& object = SceneObject::CreateInactive("Start");
    EnvironmentController& island = object.AddComponent<EnvironmentController>();
    island.isStartEnvironment = island.useFogRuntime = true;
    island.fogEnd = 77;
    SceneObject& content = SceneObject::Create("Content", &object);
    // The fog from before the island, which has to come back when the island is destroyed.
    const float fogEnd = Environment::Current().fogEnd;
    object.SetActive(true);
    Loop::RunFrame(0.02f);
    EXPECT_TRUE(worlds.environment->StartEnvironment == Ref(&island));
    EXPECT_FLOAT_EQ(Environment::Current().fogEnd, 77);

    // Runs a race up to 2.9 seconds, where the island must still stand, then past the third
    // second. Leaving the game in between must keep the island, so the delayed step has to ask
    // again whether the race is on and not rely on how it began.
    const auto race = [&](bool isLeft) {
        GameManager::SetGameStarted(true);
        EventBus::OnRaceStart.Raise();
        Loop::RunFor(2.9f, 0.1f);
        EXPECT_TRUE(content.IsActive());
        if (isLeft) GameManager::SetGameStarted(false);
        Loop::RunFor(0.3f, 0.1f);
        return content.IsActive();
    };
    EXPECT_TRUE(race(true)) << "the race was left before";
    EXPECT_FALSE(race(false));
    // The island was hidden by the race before; the main menu needs it again.
    EventBus::OnMainMenu.Raise();
    EXPECT_TRUE(content.IsActive());
    Destroy(&object);
    EXPECT_FLOAT_EQ(Environment::Current().fogEnd, fogEnd);
}

TEST_F(WorldTest, ThePoolGrowsRoundItsNearEdge) {
    SceneObject& island = SceneObject::Create("Finish");
    island.SetLocalScale({2, 2, 2});
    SceneObject& plain = SceneObject::Create("Plain");
    PoolSizeScaler scaler;
    // Without a pool there is no edge to hold, so the object must not be moved.
    scaler.Apply(&plain, {5, 5, 5}, 2);
    EXPECT_EQ(plain.Position(), Vector3::Zero()) << "it has no pool";

    SceneObject& pool = SceneObject::Create("Pool", &island);
    pool.SetLocalPosition({0, -3, 40});
    pool.AddComponent<PoolController>();
    SceneObject& water = SceneObject::Create("Water", &pool);
    // The tag and the trigger box mark the water, and the size of the box tells where its edges
    // are.
    water.SetTag("poolWater");
    BoxCollider& box = water.AddComponent<BoxCollider>();
    box.SetTrigger(true);
    box.SetSize({10, 2, 20});
    SceneObject& guide = SceneObject::Create("LandingGuidance", &pool);
    // The middle of the upper near edge: the box is 2 high and 20 long about its centre, hence 1
    // up and 10 back. It is read through the water, so it follows any change of scale or place
    // above it.
    const auto edge = [&] { return water.ToWorld({0, 1, -10}); };
    scaler.Reset(&island, {});
    const Vector3 before = edge();
    // The island grows from 2 to 3. Growing about its own origin would carry the edge from z = 2 *
    // (40 - 10) = 60 to 90 and from y = -4 to -6, so the island has to be moved by the difference
    // to keep the slide's end and the water together.
    scaler.Apply(&island, {}, 1.5f);
    EXPECT_NEAR(Distance(edge(), before), 0, 1e-3f);
    // The guide lies below the island and would grow with it; its own scale has to make up for the
    // factor.
    EXPECT_NEAR(guide.WorldScale().x, 2, 1e-5f) << "it keeps its size";
    EXPECT_NEAR(island.LocalScale().x, 3, 1e-5f);
    // Goes back to the first scale and not to the last one, so that scaling again and again
    // doesn't add up.
    scaler.Reset(&island, {1, 0, 0});
    EXPECT_TRUE(island.LocalScale() == Vector3(2, 2, 2) && island.Position() == Vector3(1, 0, 0));
}

TEST_F(WorldTest, DayTurnsToNightAndBack) {
    using Resolver = EnvironmentVisualProfileResolver;
    using Profile = EEnvironmentVisualProfile;
    EXPECT_THAT((std::vector{Resolver::ResolveProgressiveProfile(0), Resolver::ResolveProgressiveProfile(1),
                             Resolver::ResolveProgressiveProfile(2), Resolver::ResolveProgressiveProfile(5)}),
                testing::ElementsAre(Profile::DAY, Profile::DAY, Profile::SUNSET, Profile::NIGHT));
    std::string reason;
    FeatureManager::Configuration().NewFTUEConfig.Config().FirstTimeAppearance = 3;
    // A refused config comes back empty, and the reason is written to the string given.
    EXPECT_TRUE(!Resolver::GetValidatedConfig(&reason) && reason == "below_first_appearance");
    FeatureManager::Configuration().NewFTUEConfig.Config().FirstTimeAppearance = 0;
    FeatureManager::Configuration().NewFTUEConfig.Config().nightSkyboxAddress.clear();
    // With no address in the config the night still has a sky of its own. The day gives an empty
    // address, which means that nothing is replaced.
    EXPECT_EQ(Resolver::ResolveSkyboxAddressOverride(Profile::NIGHT), "Skybox_Blue_2_night");
    EXPECT_EQ(Resolver::ResolveSkyboxAddressOverride(Profile::DAY), "");

    LogCapture log;
    EXPECT_EQ(Resolver::ResolveProfile(), Profile::LEGACY);
    Resolver::ResolveProfile();
    // The profile was resolved twice with the same result; the log must say so once, or it would
    // fill up.
    EXPECT_EQ(log.Count("profile=LEGACY reason=not_cup1_normal_race"), 1);

    EnvironmentVisualProfileLibrary library;
    library.TrySaveMainLight(Profile::NIGHT, Color::Hex(0x8080FF), 0.5f);
    // LEGACY stands for leaving the world as it is, so no light can be saved for it.
    EXPECT_FALSE(library.TrySaveMainLight(Profile::LEGACY, Color::White(), 1));
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    // This is the light from before any profile. The library has an entry for the night alone, so
    // the day must fall back to this value.
    sun.intensity = 0.9f;
    SceneObject& object = SceneObject::CreateInactive("Time of day");
    EnvironmentVisualManager& visuals = object.AddComponent<EnvironmentVisualManager>();
    // The library and the sun are set while the object is inactive, so they are there when the
    // manager wakes.
    visuals._library = &library;
    visuals._mainLight = &sun;
    object.SetActive(true);
    // A value that belongs to the level and not to the time of day: changing the sky must leave it
    // alone.
    Environment::Current().seaLevel = -300;
    const RenderSky::Sky day = RenderSky::Find("day"), night = RenderSky::Find("Skybox_Blue_2_night");
    ASSERT_TRUE(day && night && !RenderSky::Find("nowhere"));
    RenderSky::Show(day);
    visuals.NotifyWorldEnvironmentReady("day");
    visuals.SetDebugProfile(Profile::NIGHT);
    visuals.SetPreviewSkybox(night, "Skybox_Blue_2_night", true);
    EXPECT_TRUE(sun.intensity == 0.5f && RenderSky::Current() == night && Environment::Current().stars > 0);
    EXPECT_EQ(Environment::Current().seaLevel, -300);
    visuals.SetDebugProfile(Profile::DAY);
    EXPECT_TRUE(sun.intensity == 0.9f && RenderSky::Current() == day)
        << "the light of no authored day is the first one";
    visuals.SetPreviewSkybox(night, "Skybox_Blue_2_night", false);
    // Clearing the override has to bring back the sky that was shown before, although the preview
    // has just put up another one.
    visuals.ClearDebugOverride();
    EXPECT_TRUE(RenderSky::Current() == day && visuals.ActiveProfile() == Profile::LEGACY);
}

TEST_F(WorldTest, OnlyWhatFitsIsDrawnTogether) {
    SceneObject& root = SceneObject::Create("Root");
    const RuntimeStaticBatcher& batcher = root.AddComponent<RuntimeStaticBatcher>();
    // Gives the text of the last line logged while combining, or nothing if it went without a
    // word.
    const auto warnings = [&](std::vector<BatchingParent::Object> objects) {
        LogCapture log;
        batcher.CombineObjects(&objects, root);
        return log.Lines().empty() ? std::string() : log.Lines().back().text;
    };
    SceneObject &a = AddMesh(&root), &b = AddMesh(&root), &bare = AddMesh(&root, false), &bare2 = AddMesh(&root, false);
    SceneObject& gone = AddMesh(&root);
    // A reference to an object that is then destroyed: the list has two entries but a single
    // living object.
    const BatchingParent::Object lost = &gone;
    Destroy(&gone);
    EXPECT_THAT(warnings({&a, lost}), testing::HasSubstr("Not enough objects"));
    // The second object lives but has no mesh, so the count is taken again after sorting out what
    // can't be drawn, and one alone isn't worth joining.
    EXPECT_THAT(warnings({&a, &SceneObject::Create("Empty")}), testing::HasSubstr("only 1 valid objects remain"));
    EXPECT_EQ(warnings({&bare, &bare2}), "Analysis: No valid materials found for batching.");
    // One object that doesn't fit is named and left out, and it must not keep the other two from
    // being joined.
    EXPECT_THAT(warnings({&a, &bare, &b}), testing::HasSubstr("has no shared material"));
    EXPECT_TRUE(a.GetComponent<MeshRenderer>()->IsInStaticBatch() && b.GetComponent<MeshRenderer>()->IsInStaticBatch());

    SlidesBatchingParent& slides = SceneObject::Create("Track").AddComponent<SlidesBatchingParent>();
    slides.WaterBatch = &SceneObject::Create("Water").AddComponent<BatchingParent>();
    SceneObject &first = SceneObject::Create("Tube", &slides.Owner()),
                &second = SceneObject::Create("Tube", &slides.Owner());
    SceneObject& water = AddMesh(&second);
    // The water is told from the rest of a tube by this component. Its renderer is the one that
    // goes into the batch for water.
    water.AddComponent<WaterAnimation>().meshRenderer = water.GetComponent<Renderer>();
    // The tubes are searched when the level is ready, so pieces made before the event are found.
    // The first tube has no water and must simply be passed over.
    EventBus::OnLevelGenerated.Raise();
    EXPECT_THAT(slides.WaterBatch->Objects(), testing::ElementsAre(Ref(&water)));
    EXPECT_TRUE(first.Children().empty());
}

TEST_F(WorldTest, IslandsAreJoinedWhenTheyArrive) {
    WorldManager& worlds = SceneObject::Create("World").AddComponent<WorldManager>();
    worlds.environment = &SceneObject::Create("Beach").AddComponent<WorldEnvironment>();
    SceneObject& object = SceneObject::CreateInactive("Joined");
    Environment3DOptimizer& optimizer = object.AddComponent<Environment3DOptimizer>();
    optimizer._batcher = &object.AddComponent<RuntimeStaticBatcher>();
    object.SetActive(true);
    // Brings in a new island and tells whether its prop was joined within a frame. The group
    // gathers its children by itself, and there are two meshes because one alone would be refused.
    // The island is inactive while it is built, so that it arrives complete.
    const auto arrive = [&] {
        SceneObject& island = SceneObject::CreateInactive("Finish");
        island.AddComponent<EnvironmentController>();
        BatchingParent& group = island.AddComponent<BatchingParent>();
        group._parent = &island;
        group._getAllChildren = true;
        const Ref<MeshRenderer> prop = AddMesh(&island).GetComponent<MeshRenderer>();
        AddMesh(&island);
        island.SetActive(true);
        Loop::RunFrame(0.02f);
        return prop->IsInStaticBatch();
    };
    // Switched off, the optimizer must leave an arriving island as it is. The second call uses a
    // new island, so the result doesn't depend on the first being joined late.
    optimizer.ForceEnable(false);
    EXPECT_FALSE(arrive());
    optimizer.ForceEnable(true);
    EXPECT_TRUE(arrive());
}

// A provider whose speed the test sets by hand, so the effects can be checked at an exact value
// without a rider. It is a component because the tracker at the end also needs an object that can
// be moved.
class Runner : public Component, public ISpeedProvider {
    COMPONENT_TYPE(Runner, Component)

public:
    float speed = 0;
    float CurrentSpeed() const override { return speed; }
};
FIELDS(Runner)

TEST_F(WorldTest, SpeedShowsWhereItIsWanted) {
    // The runner's speed of 20 lies halfway between 10 and 30, so each range below should be met
    // in its middle: 60 to 80 gives a view of 70, 4 to 8 a particle speed of 6, and 10 to 15 gives
    // 12.5, cut to 12 whole particles.
    SlidingEffectsConfig config;
    config._useGlobalReferenceSpeed = true;
    config._globalMinReferenceSpeed = 10, config._globalMaxReferenceSpeed = 30;
    // So fast that the values arrive within the two frames of the race below; a slower one would
    // be read on its way.
    config._speedLinesLerpSpeed = config._fovLerpSpeed = 100;
    config.MinSpeedLinesParticlesCount = 10, config.MaxSpeedLinesParticlesCount = 15;
    config.MinSpeedLinesParticlesSpeed = 4, config.MaxSpeedLinesParticlesSpeed = 8;
    config.MinFov = 60, config.MaxFov = 80;
    Runner& runner = SceneObject::Create("Runner").AddComponent<Runner>();
    runner.speed = 20;
    // Inactive until both controllers have their config, their target and their runner.
    SceneObject& object = SceneObject::CreateInactive("Lines");
    ParticleSystem& lines = object.AddComponent<ParticleSystem>();
    Camera& camera = object.AddComponent<Camera>();
    auto& onScreen = object.AddComponent<SpeedScreenParticleEffectController>();
    auto& view = object.AddComponent<SpeedFovController>();
    onScreen._speedEffect = &lines;
    view._camera = &camera;
    for (DynamicSpeedEffectController* const one :
         {(DynamicSpeedEffectController*)&onScreen, (DynamicSpeedEffectController*)&view}) {
        one->_config = &config;
        one->Init(&runner);
    }
    object.SetActive(true);
    // The switch is set before the countdown. The countdown has to put the view back to its lowest
    // and stop the lines, also after an earlier race, so this is checked before the start.
    const auto race = [&](bool isOn) {
        DynamicSpeedEffectController::SetSpeedGatedVisualsEnabled(isOn);
        EventBus::OnCountDownStart.Raise();
        EXPECT_TRUE(camera.fieldOfView == 60 && !lines.IsPlaying());
        GameManager::SetGameStarted(true);
        EventBus::OnRaceStart.Raise();
        Loop::RunFrames(2, 0.1f);
    };
    race(false);
    // With the effects switched off the speed of 20 must change nothing.
    EXPECT_TRUE(camera.fieldOfView == 60 && !lines.IsPlaying());
    race(true);
    EXPECT_FLOAT_EQ(camera.fieldOfView, 70);
    EXPECT_TRUE(lines.IsPlaying() && lines.maximumParticles == 12 && lines.startSpeed.minimum == 6);
    EventBus::OnGameCompleted.Raise();
    EXPECT_TRUE(camera.fieldOfView == 60 && lines.maximumParticles == 0);

    lines.startSize = {0.5f, 1};
    lines.bursts = {{.count = {3}}};
    ParticleSystemScaler& scaler = object.AddComponent<ParticleSystemScaler>();
    scaler.scaleFactor = 0.5f;
    scaler.ApplyScale();
    // 3 * 0.5 = 1.5 becomes 2; by the same rule 2.5 would become 2 as well.
    EXPECT_TRUE(lines.startSize.maximum == 0.5f && lines.bursts[0].count.minimum == 2)
        << "halves go to the even number";
    scaler.ResetScale();
    // The old numbers have to be kept and not worked out backwards: 2 / 0.5 would give 4 instead
    // of 3.
    EXPECT_TRUE(lines.startSize.maximum == 1 && lines.bursts[0].count.minimum == 3);

    TransformSpeedTracker& tracker = object.AddComponent<TransformSpeedTracker>();
    tracker.SetTarget(&runner.Owner());
    for (int i = 0; i < 20; ++i) {
        // 0.5 in each frame of 0.05 seconds is a speed of 10. The twenty frames make one second,
        // which gives a smoothed value time to settle from rest.
        runner.Owner().SetPosition({float(i) * 0.5f, 0, 0});
        Loop::RunFrame(0.05f);
    }
    EXPECT_NEAR(tracker.Speed(), 10, 0.1);
}

}  // namespace
