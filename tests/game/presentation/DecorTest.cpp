// Small motions of scenery: clouds, glows, touched water, rings round a swimming ring, coins that fly.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/picture/Model.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "engine/system/Program.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/ThinsNearby.h"
#include "game/presentation/effects/CoinAnimator.h"
#include "game/presentation/world/DecorAnimations.h"
#include "game/presentation/world/FloatieRings.h"
#include "game/race/track/CollectableController.h"
#include "game/ui/indicators/StaysInPicture.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

// Starts and ends the whole program round each test, without pictures, so that shared materials,
// templates and global shader values are at hand.
struct DecorTest : testing::Test {
    void SetUp() override { Program::Start({.isHeadless = true}); }
    void TearDown() override { Program::End(); }
    // The three corners span a box from -1 to 1 on every axis, so the mesh has a half width of 1,
    // on which the cloud test relies. Mesh and material are handed to UntilRestart, since the
    // object made here is all that the caller gets.
    static MeshRenderer& AddMesh(const char* name, Vector3 at) {
        MeshData data;
        data.vertices = {{-1, -1, -1}, {1, 1, 1}, {1, -1, 1}};
        data.indices = {0, 1, 2};
        SceneObject& object = SceneObject::Create(name);
        object.SetPosition(at);
        return MeshRenderer::Add(object, UntilRestart(Mesh::Create(name, data)), UntilRestart(Material::Create("toy")));
    }
};

TEST_F(DecorTest, CloudsComeBackFromTheOtherSide) {
    Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
    // The right edge of the picture at the cloud's depth. The camera stands at the origin, so the
    // left edge is at -side.
    const float side = camera.ViewportToWorld({1, 0.5f, 10}).x;
    SceneObject& object = AddMesh("Cloud", {side + 0.9f, 0, 10}).Owner();
    CloudScroller& cloud = object.AddComponent<CloudScroller>();
    cloud.targetCamera = &camera;
    cloud.speed = 1;
    Loop::RunFrame(0.05f);
    EXPECT_NEAR(object.Position().x, side + 0.95f, 1e-3f);
    // The cloud would now be at side + 1.05, so its left end has passed the edge at side + 1. It
    // starts again at -side - 2, out of sight on the left.
    Loop::RunFrame(0.1f);
    EXPECT_NEAR(object.Position().x, -side - 2, 1e-3f) << "its half width and one metre more";
}

TEST_F(DecorTest, WhatStandsOverSlidesThinsOutBeforeTheCamera) {
    constexpr float Large = 1.5f;  // metres, from the middle to a corner
    std::vector<std::string> addresses = Assets::AddressesBelow("track/obstacles");
    addresses.insert(addresses.end(), {"track/props/Start gate", "track/props/Finish arch"});
    // Compared by identity below: a part counts as solid only while it uses this very material.
    const Ref<Material> solid = &SharedMaterial("toy");
    for (const std::string& address : addresses) {
        if (!Assets::ExistsAsTemplate(address)) continue;
        // A part passes if it has no mesh, is small, has another material, or has a ThinsNearby on
        // itself or above it. A new large obstacle in the plain material fails here until it gets
        // one.
        for (const Ref<MeshRenderer>& part : Assets::Template(address)->FindAllBelow<MeshRenderer>(true))
            EXPECT_TRUE(!part->mesh || part->mesh->LocalBounds().extents.Length() < Large ||
                        part->GetMaterial() != solid || part->Owner().FindAbove<ThinsNearby>())
                << address << ": " << part->Owner().Name();
    }

    Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
    camera.Owner().SetTag("MainCamera");
    const Ref<MeshRenderer> frame = Copy(*Assets::Template("track/obstacles/Pendulum")).FindBelow<MeshRenderer>();
    // Near and then far again, so that the return to the solid material is tested as well as the
    // change. The 10 below only tells 6 from 40; it is not the distance at which the change
    // happens.
    for (const float away : {40.0f, 6.0f, 40.0f}) {
        camera.Owner().SetPosition({0, 0, away});
        Loop::RunFrame(0.02f);
        EXPECT_EQ(frame->GetMaterial()->Shader(), away < 10 ? "nearby" : "toy");
    }
}

TEST_F(DecorTest, ACoinBesideTheCameraIsThinBeforeItComesIntoView) {
    SceneObject::Create("Eye").AddComponent<Camera>().Owner().SetTag("MainCamera");
    // One metre behind the eye and four to the left, so out of the picture but only about 4.1
    // metres away.
    MeshRenderer& coin = AddMesh("Coin", {-4, 0, -1});
    coin.SetMaterial(&SharedMaterial("toy"));
    Loop::SetHeadless(false);  // without pictures none turns
    PickupSpin().Turn(&coin.Owner(), 0);
    // Back to headless, as the fixture started the program.
    Loop::SetHeadless(true);
    EXPECT_EQ(coin.GetMaterial()->Shader(), "nearby");
}

TEST_F(DecorTest, ASignStaysInThePictureUntilItIsPassed) {
    Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
    camera.Owner().SetTag("MainCamera");
    SceneObject& target = SceneObject::Create("Target");
    SceneObject& sign = SceneObject::Create("Sign", &target);
    // The sign is a child of its target and moves along with it, so each case starts with the sign
    // on the target. The camera stays at the origin, which makes the length of a position its
    // distance from the eye.
    StaysInPicture& stays = sign.AddComponent<StaysInPicture>();
    stays.lowest = {0.2f, 0.2f};
    stays.highest = {0.7f, 0.8f};
    // In turn: in view and left alone; far to the right, so held at 0.7; too far left and too
    // high, so held on both axes; behind the eye, where the sign stays on its target.
    const struct {
        Vector3 target;
        std::optional<Vector2> seen;  // none: left where it is
    } cases[] = {{{0, 0, 50}, Vector2(0.5f, 0.5f)},
                 {{90, 0, 5}, Vector2(0.7f, 0.5f)},
                 {{-90, 90, 50}, Vector2(0.2f, 0.8f)},
                 {{9, 0, -5}, std::nullopt}};
    for (const auto& one : cases) {
        target.SetPosition(one.target);
        Loop::RunFrame(0.02f);
        EXPECT_NEAR(sign.Position().Length(), one.target.Length(), 1e-3f) << "as large as before";
        if (one.seen) EXPECT_LT(Distance(camera.WorldToViewport(sign.Position()).XY(), *one.seen), 1e-4f);
        else EXPECT_EQ(sign.Position(), one.target);
    }
}

TEST_F(DecorTest, GlowsGrowWithTheDistance) {
    // The rig is inactive while it is put together, so the controller already has its camera when
    // the rig becomes active.
    SceneObject& rig = SceneObject::CreateInactive("Rig");
    rig.AddComponent<CameraController>().camera = &SceneObject::Create("Eye", &rig).AddComponent<Camera>();
    rig.SetActive(true);
    MeshRenderer& glow = AddMesh("Glow", {0, 0, 175});
    glow.Owner().AddComponent<CollectableGlow>();
    Loop::RunFrames(2);
    EXPECT_NEAR(glow.Owner().LocalScale().x, 5.5f, 1e-3f);
    // The glow grows in width alone; its height keeps the scale of 1.
    EXPECT_FLOAT_EQ(glow.Owner().LocalScale().y, 1);
    EXPECT_NEAR(glow.Properties().GetColor("_TintColor").a, 0.325f, 1e-3f);
}

TEST_F(DecorTest, WaterKnowsWhereItIsTouched) {
    MeshRenderer& water = AddMesh("Water", {0, 2, 0});
    WaterContact& touch = water.Owner().AddComponent<WaterContact>();
    touch.contact = &SceneObject::Create("Foot");
    touch.contact->SetPosition({3, 2.5f, 4});
    touch.projectThroughCamera = false;
    // The foot is 0.5 above the water at height 2, so a quarter of the fade height is used up: 1 -
    // 0.5 / 2 = 0.75.
    touch.fadeHeight = 2;
    Loop::RunFrame(0.02f);
    EXPECT_NEAR(water.Properties().GetFloat("_TouchStrength"), 0.75f, 1e-5f);
    EXPECT_EQ(water.Properties().GetVector("_TouchPos").x, 3);
    // Now the foot is 1 below the surface. The same sum would give 1.5, so the strength has to
    // stop at 1.
    touch.contact->SetPosition({3, 1, 4});
    Loop::RunFrame(0.02f);
    EXPECT_EQ(water.Properties().GetFloat("_TouchStrength"), 1);
}

TEST_F(DecorTest, RingsSpreadOnlyAtRest) {
    FloatieRings& rings = SceneObject::Create("Rings").AddComponent<FloatieRings>();
    rings.target = &AddMesh("Ring", {1, 0, 2}).Owner();
    // Read afresh at each call, because the rings write their state to global shader values and
    // not to a renderer.
    const auto age = [] { return ShaderValues::Global().GetVector("_FloatieRingsShape").z; };
    Loop::RunFor(1, 0.1f);
    EXPECT_TRUE(ShaderValues::IsKeywordOn("_FLOATIE_RINGS"));
    // The age starts at -0.65 and runs with the clock, so after one second at rest it is 0.35.
    // Moving the target sets it back to -0.65.
    EXPECT_NEAR(age(), 0.35f, 1e-3f);
    EXPECT_NEAR(ShaderValues::Global().GetVector("_FloatieRingsShape").x, 0.42f, 1e-3f);
    rings.target->SetPosition({1.3f, 0, 2});
    Loop::RunFrame(0.1f);
    EXPECT_NEAR(age(), -0.65f, 1e-3f);
    rings.SetEnabled(false);
    // The keyword is global, so rings that are switched off have to take it back themselves.
    EXPECT_FALSE(ShaderValues::IsKeywordOn("_FLOATIE_RINGS"));
}

TEST_F(DecorTest, CoinsSpreadAndFly) {
    RectTransform &source = RectTransform::Create("Purse", nullptr),
                  &target = RectTransform::Create("Counter", nullptr);
    source.Owner().SetPosition({10, 0, 0});
    target.Owner().SetPosition({500, 0, 0});
    SceneObject& prefab = SceneObject::CreateTemplate("Coin");
    prefab.AddComponent<RectTransform>();
    CoinAnimator& coins = RectTransform::Create("Coins", nullptr).Owner().AddComponent<CoinAnimator>();
    coins.coinPrefab = &prefab;
    bool isOver = false;
    coins.Animate(2, &source, &target, [&] { isOver = true; });
    // An ASSERT, as the next line reads the first child. Both coins exist as soon as Animate
    // returns, before any frame has run.
    ASSERT_EQ(coins.Owner().Children().size(), 2u);
    // A Ref and not a plain reference: at the end the coin is destroyed, and the test asks the Ref
    // whether it still is there.
    const Ref<SceneObject> coin = coins.Owner().Children()[0];
    // The way from 10 to 500 is watched at three times: at 0.45 seconds the coin is still near the
    // purse, at 0.9 it is well on its way, and by 1.2 it is gone and the callback has run.
    Loop::RunFor(0.45f, 0.05f);
    EXPECT_TRUE(coin->IsActive() && Distance(coin->Position(), source.Owner().Position()) < 100);
    Loop::RunFor(0.45f, 0.05f);
    EXPECT_GT(coin->Position().x, 300);
    Loop::RunFor(0.3f, 0.05f);
    EXPECT_TRUE(isOver && !coin);
}

}  // namespace
