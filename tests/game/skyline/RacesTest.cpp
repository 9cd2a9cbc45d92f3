// The skyline cup in the whole game, as a new player meets it.
#include "engine/picture/Camera.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "engine/system/Program.h"
#include "game/app/StartGame.h"
#include "game/debug/player/Hand.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/skyline/SkylineCityDirector.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/meta/cups/skyline/city/SkylineCityPresenter.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <gmock/gmock.h>

namespace flumeway {

using namespace engine;

namespace {

constexpr const char* BakeAgain = "the generator no longer gives the captured tracks: run tools/bake_skyline";

struct SkylineCup : testing::Test {
    void SetUp() override { Program::Start({.isHeadless = true, .seed = 1, .profile = "skyline"}); }
    void TearDown() override { Program::End(); }

    static void Boot() {
        FtueRaceHelper::MarkDirectRaceStartConsumed();
        StartGame();
        Loop::RunFor(5);
    }
    static void Prepare(int race) {
        CupManager& cups = *CupManager::Instance();
        while (cups.CurrentRaceInCup() < race) cups.AddCurrentCupProgress();
        DataManager::GetRaceSettings().RaceNum = race - 1;
        GameManager::Instance()->OpenMenu();
        Loop::RunFor(3);
    }
    static Json Reported() {
        Json keys = Json::Object();
        SkylineCupRuntime::AddRaceStartContext(keys);
        return keys;
    }
    static Ref<SkylineCityPresenter> ShownCity() {
        const auto shown = Scenes::FindComponents<SkylineCityPresenter>();
        return shown.empty() ? nullptr : shown.front();
    }
    static std::string World() { return WorldManager::Instance()->environment->WorldId(); }

    // The piece that stands within so many metres of a point. The tunnel is open, and round pieces are round.
    static std::string Touched(const SkylineCityData& city, Vector3 point, float room) {
        const Vector3 start = city._tunnelStart.XYZ(), way = city._tunnelEnd.XYZ() - start;
        const bool isInTunnel =
            ProjectOnPlane(point - start, way.Normalized()).Length() < city._tunnelStart.w - Min(room + 0.7f, 3.0f) &&
            Distance(point, start + way / 2) < way.Length();
        for (const SkylineInstanceBatch& batch : city._batches)
            for (size_t i = 0; !isInTunnel && i < batch._matrices.size(); ++i) {
                if (Distance(point, batch._spheres[i].XYZ()) > batch._spheres[i].w + room) continue;
                const Matrix4& place = batch._matrices[i];
                const Bounds& box = batch._mesh->LocalBounds();
                const Vector3 local = place.AffineInverse().Point(point);
                Vector3 nearest = box.ClosestPoint(local);
                if (batch._kitId == "saucer" || batch._kitId == "shaft_round")
                    nearest = ClampLength({local.x, 0, local.z}, box.extents.x) + Vector3::Up() * nearest.y;
                if (Distance(place.Point(nearest), point) < room) return batch._kitId;
            }
        return {};
    }
};

TEST_F(SkylineCup, ANewPlayerGetsThreeSeedsEachInACityThatLeavesSlideAndFlightsFree) {
    Boot();
    int race = 0;
    for (const uint32_t seed : {423u, 532u, 974u}) {
        if (++race > 1) Prepare(race);
        SCOPED_TRACE(race);
        EXPECT_EQ(RaceManager::Instance()->CurrentLevelSeed, seed);
        ASSERT_EQ(Reported().ToText(),
                  R"({"skyline_arm":"city","skyline_pinned":1,"skyline_shown":1,"skyline_skip":"none"})")
            << BakeAgain;
        const SkylineCityData& city = *ShownCity()->City();
        EXPECT_EQ(&city, ShownCity()->CityFor(race).Get());
        for (const Ref<TubeSceneController>& tube : SceneManager::Instance()->Tubes()) {
            const SplineCurve& slide = tube->splineComputer->Curve();
            for (double part = 0; part < 1; part += 2 / slide.Length())
                ASSERT_EQ(Touched(city, slide.Evaluate(part).position, 5.5f), "") << "run tools/bake_skyline";
        }
        const auto plan = SceneManager::Instance()->SkyRoutes().Plan();
        ASSERT_TRUE(plan && !plan->routes.empty());
        for (const auto& route : plan->routes)
            for (const Vector3 point : route->neutralArc)
                ASSERT_EQ(Touched(city, point, 1), "") << "run tools/bake_skyline";
    }
    EXPECT_EQ(SkylineCupRuntime::CupName(*CupManager::Instance()->CurrentCup(), "Beach Cup"), "Skyline Cup");
    EXPECT_EQ(Environment::Current().fogMode, FogMode::ExponentialSquared);

    CupManager::Instance()->CompleteCurrentCup();
    EXPECT_EQ(SkylineCityDirector::ResolveWorldId("01_beach"), "00_skyline_deck");
    EXPECT_FALSE(ShownCity());
    EXPECT_EQ(Environment::Current().fogMode, FogMode::Linear);
}

TEST_F(SkylineCup, TheCameraStaysOutOfAllBuildingsFromTheStartIntoThePool) {
    Boot();
    for (int race = 1; race <= SkylinePinnedSeeds::RaceCount; ++race) {
        if (race > 1) Prepare(race);
        ASSERT_TRUE(ShownCity()) << BakeAgain;
        const SkylineCityData& city = *ShownCity()->City();
        GameManager::Instance()->GameStartFromMainMenuBtn();
        Hand hand(HandStyle::Middle);
        for (int frame = 0; frame < 10000 && hand.Play(); ++frame) {
            Loop::RunFrame(1.0f / 30);
            if (!hand.HasBegun() || frame % 2 != 0) continue;
            ASSERT_EQ(Touched(city, Camera::Main()->Owner().Position(), 0.3f), "") << race << " in frame " << frame;
        }
        EXPECT_TRUE(hand.Outcome().hasFinished) << race;
    }
}

TEST_F(SkylineCup, AnyDoubtHidesTheCityAndSaysWhy) {
    Boot();
    const Ref<SkylineCityPresenter> presenter = ShownCity();
    ASSERT_TRUE(presenter) << BakeAgain;
    const auto expectSkipped = [](std::string_view reason) {
        EXPECT_EQ(Reported()["skyline_skip"].AsText(), reason);
        EXPECT_FALSE(ShownCity()) << reason;
    };
    presenter->TrackFor(1)->_tubes[7]._position.x += 0.051f;
    Prepare(1);
    expectSkipped("track_mismatch");

    presenter->_raceCities.resize(1);
    Prepare(2);
    expectSkipped("load_failed");

    FeatureManager::Configuration().BraidedLanes.Config().IsEnabled = true;
    Prepare(3);
    expectSkipped("config_guard:braided_lanes");
    EXPECT_EQ(World(), "01_beach");
}

TEST_F(SkylineCup, TheOtherArmsKeepTheBeach) {
    SkylineCupDebug::Force = SkylineCupForce::Seeds;
    Boot();
    EXPECT_EQ(Reported().ToText(),
              R"({"skyline_arm":"seeds","skyline_pinned":1,"skyline_shown":0,"skyline_skip":"none"})");
    EXPECT_EQ(World(), "01_beach");

    SkylineLatchStore::Clear();
    SkylineCupDebug::Force = SkylineCupForce::City;
    Prepare(2);
    EXPECT_EQ(Reported()["skyline_skip"].AsText(), "late_assignment");
    EXPECT_EQ(World(), "01_beach");

    SkylineCupDebug::Force = SkylineCupForce::Off;
    Prepare(3);
    EXPECT_EQ(Reported().Size(), 0u);
}

TEST_F(SkylineCup, TwoAndAHalfThousandInstancesTakeThreeDrawsAndFarOnesNone) {
    SkylineCityData& city = UntilRestart(*new SkylineCityData);
    city._batches = {{._mesh = &UntilRestart(Mesh::Create("point", {.vertices = {{}}})),
                      ._materials = {&UntilRestart(Material::Create("skyline"))},
                      ._policy = SkylineLodPolicy::CellLod,
                      ._places = std::vector(2500, Vector4(0, 0, 1199, 0)),
                      ._scales = std::vector(2500, Vector2::One()),
                      ._details = std::vector(2500, 1)}};
    city.Unfold();
    SceneObject& eye = SceneObject::Create("Eye");
    Camera& camera = eye.AddComponent<Camera>();
    SkylineCityRenderer& renderer = eye.AddComponent<SkylineCityRenderer>();
    renderer.SetCity(&city);
    const auto draws = [&](float z, int detail) {
        eye.SetPosition({0, 0, z});
        renderer.SetDetail(detail);
        renderer.Render(camera);
        return renderer.DrawCount();
    };
    EXPECT_EQ(draws(0, 1), 3);
    EXPECT_EQ(draws(0, 0), 0);
    EXPECT_EQ(draws(-1, 2), 0);
    EXPECT_EQ(draws(1300, 2), 0) << "behind the camera";
    Destroy(&city);
}

}  // namespace

}  // namespace flumeway
