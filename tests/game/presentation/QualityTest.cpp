// What a device gets: quality level, frame rate, way of drawing, the stack of cameras, and what is told of it.
#include "engine/core/Time.h"
#include "engine/data/Json.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Pipeline.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "engine/system/Machine.h"
#include "engine/system/Program.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/presentation/quality/GraphicsStateWarmup.h"
#include "game/presentation/quality/QualityController.h"
#include "game/presentation/quality/RenderPerfReport.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"
#include "game/presentation/quality/UrpCameraSetup.h"
#include "game/presentation/quality/UrpProjector.h"
#include "game/race/flow/phases/GameManager.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

// A headless program is started and ended round each test that uses this fixture. The tests of
// plain rules below use TEST instead, because they need no scene or frames.
struct QualityTest : testing::Test {
    void SetUp() override { Program::Start({.isHeadless = true}); }
    void TearDown() override { Program::End(); }
    static Camera& AddCamera(float depth) {
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.depth = depth;
        return camera;
    }
};

TEST(QualityConfigTest, TheDeviceDecidesTheLevel) {
    QualityConfig config;
    EXPECT_EQ(config.LevelOf("any", 9000, 8), 0) << "an empty table leaves the default";
    config._defaultLevel = 1;
    // A row holds level, device names, least memory and least processors. A name decides first,
    // whatever the hardware; otherwise the best row whose two limits are met counts. The rows are
    // deliberately out of order: the one for level 0 asks for nothing, so taking the first that
    // fits would stop there too early.
    config._androidLevels = {{3, {"Best"}, 6000, 8}, {0, {"Worst"}, 0, 0}, {2, {}, 4000, 6}, {1, {}, 3000, 4}};
    const struct {
        // "best" is not "Best", so it is judged by its hardware. 9000 and 8 would meet the limits
        // of level 3 but give 2, as that level is closed to hardware while the default is lower.
        // 4000 and 4 have the memory for level 2 but not its 6 processors, which leaves 1.
        const char* device;
        int memory, processors, level;
    } cases[] = {{"Best", 100, 1, 3},  {"Worst", 9000, 8, 0}, {"other", 9000, 8, 2},
                 {"best", 9000, 8, 2}, {"other", 4000, 4, 1}, {"other", 2999, 8, 0}};
    for (const auto& one : cases)
        EXPECT_EQ(config.LevelOf(one.device, one.memory, one.processors), one.level) << one.device << " " << one.memory;
    config._defaultLevel = 3;
    EXPECT_EQ(config.LevelOf("other", 9000, 8), 3) << "the top level is open where the default is as high";

    // The lower end belongs to the band and the upper one doesn't, so bands that touch do not
    // overlap.
    EXPECT_TRUE(QualityTier::IsInMemoryBand(3072, 3072, 4096) && !QualityTier::IsInMemoryBand(4096, 3072, 4096));
    // A wish of 0 means none and keeps 60, 30 lowers it, and 90 cannot raise it.
    EXPECT_THAT((std::vector{QualityTier::TargetFrameRate(60, 0), QualityTier::TargetFrameRate(60, 30),
                             QualityTier::TargetFrameRate(60, 90)}),
                testing::ElementsAre(60, 30, 60));
    EXPECT_EQ(RuntimeBudget::TargetFrameRate(60, 30, false), 60);
    EXPECT_EQ(RuntimeBudget::TargetFrameRate(60, 30, true), 30);
}

TEST_F(QualityTest, ALevelReachesEveryCamera) {
    QualityController& quality = SceneObject::Create("Quality").AddComponent<QualityController>();
    PostProcessLayer& layer = SceneObject::Create("Glow").AddComponent<PostProcessLayer>();
    const Camera& screen = AddCamera(0);
    Camera& texture = AddCamera(0);
    texture.target = &UntilRestart(RenderTexture::Create("Preview", 8, 8, 0));
    // Kept for the end of the test: the lowest level shortens the longest step, and a higher level
    // has to bring this value back.
    const float authored = Time::MaximumDelta();
    // Levels outside the range are brought to its nearest end, -1 to 0 and 99 to the last one.
    quality.SetQualityLevel(-1);
    EXPECT_EQ(QualityController::QualityLevel(), 0);
    EXPECT_FLOAT_EQ(Time::MaximumDelta(), 0.03f);
    EXPECT_TRUE(QualityController::PrefersRuntimeLevelBuild());
    EXPECT_TRUE(!screen.allowHighRange && !screen.allowAntiAliasing && !layer.IsEnabled());
    EXPECT_TRUE(texture.allowAntiAliasing) << "cameras that draw into textures keep their own";
    // Level 1 already brings high range and the glow, but not yet anti-aliasing.
    quality.IncreaseQualityLevel();
    EXPECT_TRUE(screen.allowHighRange && !screen.allowAntiAliasing && layer.IsEnabled());
    quality.SetQualityLevel(99);
    EXPECT_TRUE(QualityController::QualityLevel() == Quality::Count() - 1 && screen.allowAntiAliasing);
    EXPECT_FLOAT_EQ(Time::MaximumDelta(), authored);

    Feature<QualityTierRemoteConfig> tier;
    EXPECT_FALSE(quality.ApplyQualityTier(tier)) << "it is off";
    tier.Config().IsEnabled = true;
    // With both ends equal the band is empty, since its upper end is excluded. One megabyte more
    // makes it hold this machine, whatever memory it has, so the test doesn't depend on the
    // hardware.
    tier.Config().MinSystemMemoryMb = tier.Config().MaxSystemMemoryMb = Machine::MemoryMegabytes();
    EXPECT_FALSE(quality.ApplyQualityTier(tier));
    tier.Config().MaxSystemMemoryMb = Machine::MemoryMegabytes() + 1;
    tier.Config().DisableHdr = true;
    tier.Config().TargetFrameRate = 45;
    EXPECT_TRUE(quality.ApplyQualityTier(tier));
    // The tier takes single things away from the level: high range goes, while the glow stays.
    EXPECT_TRUE(!quality.IsHdrEnabled() && layer.IsEnabled() && Time::TargetFrameRate() == 45);
}

TEST(RenderPipelineRulesTest, ChoicesAndWords) {
    // Besides giving the reason, this checks for each case that the new pipeline is used exactly
    // when the reason is "none".
    const auto choice = [](bool on, bool allowed, bool es, bool asset, bool settings) {
        const RenderPipelineChoice made = RenderPipelineRules::Choose(on, allowed, es, asset, settings);
        EXPECT_EQ(made.UseUrp, made.SkipReason == "none");
        return made.SkipReason;
    };
    EXPECT_EQ(choice(false, true, true, true, true), "disabled");
    // The asset is missing here too, so this also fixes the order of the reasons: the graphics
    // interface is judged before the asset, and the asset before the global settings.
    EXPECT_EQ(choice(true, false, true, false, true), "gles_excluded");
    EXPECT_EQ(choice(true, true, true, false, false), "asset_missing");
    // Not being allowed matters on ES alone; without it the choice goes on to the next condition.
    EXPECT_EQ(choice(true, false, false, true, false), "global_settings_missing");
    EXPECT_EQ(choice(true, true, true, true, true), "none");
    EXPECT_EQ(RenderPipelineRules::SkipReasonAfterFirstFrame({true, "none"}, false), "not_active");
    EXPECT_EQ(RenderPipelineRules::MsaaSampleCount(4, true), 4);
    EXPECT_EQ(RenderPipelineRules::MsaaSampleCount(4, false), 1);
    // One sample stands for no anti-aliasing, so 0 has to become 1.
    EXPECT_EQ(RenderPipelineRules::MsaaSampleCount(0, true), 1);
    EXPECT_EQ(RenderPipelineRules::StartDiagnostic(false, "urp", true, "", ""), "");
    EXPECT_EQ(RenderPipelineRules::StartDiagnostic(true, "urp", true, "", ""), "assigned=urp;renderer=1;error=none");
    // The text is a list of fields divided by semicolons, so one inside an error becomes a comma,
    // a line break becomes a space, and the space at the end goes.
    EXPECT_EQ(RenderPipelineRules::StartDiagnostic(true, "none", false, "Shader\nbroken; sad ", "plain"),
              "assigned=none;renderer=0;error=Shader broken, sad");
    // The last character kept is the 159th. The next one takes two bytes, and a cut between them
    // would leave broken text, so it is dropped whole.
    EXPECT_EQ(RenderPipelineRules::CleanError(std::string(159, 'a') + "\xC3\xA4" + std::string(99, 'b')),
              std::string(159, 'a'));
}

TEST_F(QualityTest, ThePipelineTakesOver) {
    RenderPipelineRemoteConfig config;
    RenderPipelineSwitch::StartOnBuiltIn();
    RenderPipelineSwitch::Apply(config, true, true);
    EXPECT_TRUE(!RenderPipelineSwitch::IsUrpActive() && RenderPipelineSwitch::SkipReason() == "disabled");
    // The depths matter further down: the camera with the greatest depth that draws to the screen
    // gets the stack.
    Camera &menu = AddCamera(2), &race = AddCamera(0), &effects = AddCamera(1);
    UrpCameraSetup::Register(&effects);
    Loop::RunFrame(0.02f);
    // While the old pipeline draws there is no stack, and a registered camera stays an ordinary
    // one.
    EXPECT_TRUE(effects.kind == CameraKind::Base && !UrpCameraSetup::StackOwner());

    config.IsEnabled = true;
    config.SrpBatcherEnabled = false;
    RenderPipelineSwitch::Apply(config, false, true);
    // Being assigned is not enough: the switch counts as done after a frame has really been drawn
    // by the new pipeline.
    EXPECT_EQ(RenderPipelineSwitch::SkipReason(), "not_active") << "before its first frame";
    UrpCameraSetup::Register(&effects);
    {
        const LogCapture quiet;
        // Of these three the second is expected in the diagnostic: the first doesn't speak of
        // drawing, and the last comes after the first frame.
        Log::Error("plain");
        Log::Error("the Shader is broken");
        Loop::RunFrame(0.02f);
        Log::Error("the Pipeline is late");
    }
    EXPECT_EQ(RenderPipelineSwitch::ActivePipelineName(), "urp");
    EXPECT_GE(RenderPipelineSwitch::FirstUrpFrameMs(), 0);
    EXPECT_EQ(RenderPipelineSwitch::TakeStartDiagnostic(), "assigned=urp;renderer=1;error=the Shader is broken");
    EXPECT_TRUE(!Pipeline::Current()->joinsDraws && !Pipeline::Current()->allowHighRange);
    EXPECT_EQ(Pipeline::Current()->antiAliasing, Quality::AntiAliasing());

    // The menu has depth 2 against 0 of the race, so it carries the effects camera.
    EXPECT_TRUE(UrpCameraSetup::StackOwner() == Ref(&menu));
    EXPECT_THAT(menu.stack, testing::ElementsAre(Ref(&effects)));
    menu.SetEnabled(false);
    Loop::RunFrame(0.02f);
    EXPECT_TRUE(menu.stack.empty() && race.stack.size() == 1) << "it goes along in the same frame";
    // A camera that draws into a texture cannot carry the stack, and with the menu off no other is
    // left.
    race.target = &UntilRestart(RenderTexture::Create("Preview", 8, 8, 0));
    Loop::RunFrame(0.02f);
    EXPECT_TRUE(race.stack.empty() && !UrpCameraSetup::StackOwner());
}

TEST_F(QualityTest, ProjectorsFindWhatStandsInTheirBox) {
    const Matrix4 cookie = ProjectorMath::WorldToCookie({10, 5, 0}, Quaternion::Euler(90, 0, 0), 2, 0.5f);
    // The projector stands at a height of 5 and looks down. The point is 1 to the side, where the
    // half width is 2 * 0.5 = 1, and 2 along the other side, where the half height is 2. Both come
    // out as 1, with the depth of 2 as the third.
    EXPECT_NEAR(Distance(cookie.Point({11, 3, 2}), {1, 1, 2}), 0, 1e-5f) << "a corner, two metres below";
    const Matrix4 falloff = ProjectorMath::WorldToFalloff({}, {}, 1, 5);
    // Depth 2 between 1 and 5 gives (2 - 1) / (5 - 1) = 0.25; how far the point is to the side
    // doesn't count.
    EXPECT_NEAR(Distance(falloff.Point({7, 8, 2}), {0.25f, 0, 0}), 0, 1e-6f);
    // Near and far plane are equal here, which must not end in a division by zero.
    EXPECT_TRUE(std::isfinite(ProjectorMath::WorldToFalloff({}, {}, 1, 1).m[8]));
    EXPECT_EQ(ProjectorMath::SubMeshesToDraw(3, 40, true), 3);
    // The smaller of the two numbers counts in both cases.
    EXPECT_EQ(ProjectorMath::SubMeshesToDraw(3, 2, false), 2);

    AddCamera(0).Owner().SetPosition({0, 0, -20});
    MeshData data;
    data.vertices = {{-1, -1, -1}, {1, 1, 1}, {1, -1, 1}};
    data.indices = {0, 1, 2};
    Mesh& mesh = UntilRestart(Mesh::Create("Box", data));
    const auto box = [&](Vector3 at, int layer) {
        SceneObject& object = SceneObject::Create("Box");
        object.SetPosition(at);
        object.SetLayer(layer);
        return Ref<Renderer>(&MeshRenderer::Add(object, mesh, UntilRestart(engine::Material::Create("toy"))));
    };
    // The box reaches 1 to each side, so at x = 2 it begins exactly where the projector's half
    // size of 1 ends. At 2.1 there is a gap of 0.1, and the third stands in the middle but on the
    // ignored layer.
    const Ref<Renderer> touched = box({2, 0, 2}, 0);  // at its very side
    box({2.1f, 0, 2}, 0);
    box({0, 0, 2}, 7);
    Projector& projector = SceneObject::Create("Marker").AddComponent<Projector>();
    projector.orthographicSize = 1;
    projector.farPlane = 4;
    projector.ignoreLayers = {1u << 7};
    const Ref<UrpProjector> own = UrpProjector::Attach(&projector);
    // Attaching twice gives the same component, otherwise the mark would be drawn twice.
    ASSERT_TRUE(own && UrpProjector::Attach(&projector) == own);
    Loop::RunFrames(2);
    EXPECT_THAT(own->RenderersInside(), testing::ElementsAre(touched));
    projector.SetEnabled(false);
    Loop::RunFrame(0.02f);
    // The list is emptied when the projector is off, so no renderer found earlier is drawn on.
    EXPECT_TRUE(own->RenderersInside().empty());
}

TEST_F(QualityTest, ARaceIsMeasuredOnce) {
    RenderPerfStats stats;
    EXPECT_FLOAT_EQ(stats.FpsMedian(), -1);
    // Sorted, the frames are 10, 20, 30 and 40 ms. The median is the upper of the middle two, 1000
    // / 30 = 33.3 frames a second. A time of -1 means not measured and is left out, so one wait of
    // 0 among them gives 0 and not a mean below zero.
    for (const float ms : {40.0f, 10.0f, 30.0f, 20.0f}) stats.Add(ms, 0, -1, ms == 10 ? 0 : -1, 0.25f);
    EXPECT_EQ(RenderPerfReport::BuildContext(stats, "urp", "High", "ES", 7).ToText(),
              R"({"render_pipeline":"urp","quality_level":"High","graphics_api":"ES","race_number":7,"frames":4,)"
              R"("race_fps_median":33.3,"race_frame_ms_p90":40,"cpu_main_ms":-1,"cpu_render_ms":-1,)"
              R"("cpu_present_wait_ms":0,"gpu_ms":0.2})");

    EXPECT_FALSE(RenderPerfReport::TryTakeRaceContext(1, "High"));
    RenderPerfReport::Enable();
    // Enabled twice on purpose: if both calls listened to the loop, each frame would be counted
    // twice, and the count of 3 below would fail.
    RenderPerfReport::Enable();
    RenderPerfReport::StartRace();
    Loop::RunFrame(0.02f);
    EXPECT_FALSE(RenderPerfReport::TryTakeRaceContext(1, "High")) << "the race hasn't begun";
    RenderPerfReport::StartRace();
    GameManager::SetGameStarted(true);
    Loop::RunFrames(3, 0.02f);
    {
        // Frames while time stands still are not counted. The factor ends with this block.
        const TimeFactor pause(0);
        Loop::RunFrames(2, 0.02f);
    }
    const std::optional<Json> context = RenderPerfReport::TryTakeRaceContext(1, "High");
    ASSERT_TRUE(context);
    EXPECT_EQ((*context)["frames"].AsInteger(), 3);
    EXPECT_NEAR((*context)["race_fps_median"].AsNumber(), 50, 0.1);
    // Taking the context uses it up, so a race cannot be reported twice.
    EXPECT_FALSE(RenderPerfReport::TryTakeRaceContext(1, "High"));
}

}  // namespace
