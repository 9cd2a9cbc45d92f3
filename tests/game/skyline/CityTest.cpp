// The city's components by themselves.
#include "engine/data/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/system/Program.h"
#include "game/meta/cups/skyline/authoring/SkylineBudgetEstimator.h"
#include "game/meta/cups/skyline/city/SkylineCityPresenter.h"
#include "game/meta/cups/skyline/city/SkylineDeck.h"
#include "game/race/track/PoolController.h"

#include <gmock/gmock.h>

namespace flumeway {

using namespace engine;

namespace {

struct SkylineCity : testing::Test {
    void SetUp() override {
        ASSERT_TRUE(Program::Start(options));
        SceneObject& eye = SceneObject::Create("Eye");
        eye.SetTag("MainCamera");
        camera = &eye.AddComponent<Camera>();
    }
    void TearDown() override { Program::End(); }

    ProgramOptions options{.isHeadless = true};
    Ref<Camera> camera;
};

struct DeviceWithCity : SkylineCity {
    DeviceWithCity() { options = {.isOffscreen = true, .width = 90, .height = 160}; }
};

TEST_F(DeviceWithCity, ATowerBetweenCameraAndRiderOpensAHole) {
    camera->clear = CameraClear::Color;
    camera->backgroundColor = Color::Black();
    SkylineCityData& city = *new SkylineCityData;
    city._batches = {{._mesh = Assets::Get<Mesh>("environments/00_skyline/models/shaft_square"),
                      ._materials = {Assets::Get<Material>("environments/00_skyline/towers")},
                      ._places = {{0, -50, 32, 0}},
                      ._scales = {Vector2::One()},
                      ._details = {0}}};
    city.Unfold();
    auto& renderer = SceneObject::Create("City").AddComponent<SkylineCityRenderer>();
    renderer.SetCity(&city);
    const auto isWallAt = [](float up) {
        bool isWall = false;
        Window::ReadPicture([&](const std::vector<Color32>& pixels, int width, int height) {
            isWall = pixels[size_t(int(up * float(height)) * width + width / 2)] != Color32(0, 0, 0);
        });
        Loop::RunFrame(1.0f / 60);
        return isWall;
    };
    EXPECT_TRUE(isWallAt(0.5f));

    SceneObject& rider = SceneObject::Create("Rider");
    rider.SetPosition({0, -1, 15});
    renderer.SetSeeThroughTarget(&rider);
    EXPECT_FALSE(isWallAt(0.5f));
    EXPECT_TRUE(isWallAt(0.9f));
    rider.SetPosition({0, -1, 5});
    EXPECT_TRUE(isWallAt(0.5f)) << "what stands behind the rider stays whole";
    Destroy(&city);
}

TEST_F(SkylineCity, OnlyTheUsualFarPlaneIsRaisedAndOnlyTheRaisedOneLowered) {
    auto& presenter = SceneObject::Create("City").AddComponent<SkylineCityPresenter>();
    struct Case {
        float before, held, changedTo, released;
    };
    for (const Case one : {Case{2000, 2500, 2500, 2000}, {900, 900, 900, 900}, {2000, 2500, 3000, 3000}}) {
        camera->farPlane = one.before;
        presenter.HoldFarPlane(true);
        EXPECT_EQ(camera->farPlane, one.held);
        camera->farPlane = one.changedTo;
        presenter.HoldFarPlane(false);
        EXPECT_EQ(camera->farPlane, one.released);
    }
}

TEST_F(SkylineCity, ThePodiumStandsOnTheNearestRoofWithinReachAndFollowsItsDeck) {
    SceneObject& island = SceneObject::Create("Finish");
    SceneObject& podium = SceneObject::Create(SkylineDeck::PodiumName, &island);
    SceneObject& pool = SceneObject::Create("Pool", &island);
    pool.SetActive(false);
    pool.AddComponent<PoolController>().PoolWater = &pool;
    auto& deck = island.AddComponent<SkylineDeck>();
    const std::vector<Vector4> roofs{{0, 7, 61, 0}, {59, 7, 0, 90}};
    deck.AlignPodium(&roofs);
    EXPECT_LT(Distance(podium.Position(), {59, 0, 0}), 0.01f);
    EXPECT_LT(Distance(podium.Forward(), Vector3::Right()), 0.01f);

    for (const auto& [deckAt, podiumAt] :
         {std::pair<Vector3, Vector3>{{0, 0, 30}, {0, 0, 61}}, {{-1, 0, 0}, {-1, 0, 0}}}) {
        island.SetPosition(deckAt);
        Loop::RunFrame(1.0f / 60);
        EXPECT_LT(Distance(podium.Position(), podiumAt), 0.01f);
    }
}

TEST(SkylineBudget, FarBlocksCostABoxAndADrawForEachCell) {
    const auto at = [](const char* id, float z, int detail = 0) {
        return SkylinePlacement{._kitId = id, ._position = {0, 0, z}, ._detail = detail};
    };
    const SkylinePlacement layout[] = {at("tower", 10),   at("tower", 20),    at("tower", 1300), at("tower", 1400),
                                       at("tower", 2600), at("tower", 30, 2), at("tree", 1500),  at("tree", 1501)};
    const auto cost = SkylineBudgetEstimator::Estimate(layout, 1, SkylineCityRenderer::AllSpace(), {}, [](auto& id) {
        return id == "tree" ? SkylineBudgetEstimator::Piece{5, true, false}
                            : SkylineBudgetEstimator::Piece{100, false, true};
    });
    EXPECT_EQ(cost.triangles, 2 * 100 + 3 * 12 + 5);
    EXPECT_EQ(cost.draws, 2 + 2 + 1);
}

}  // namespace

}  // namespace flumeway
