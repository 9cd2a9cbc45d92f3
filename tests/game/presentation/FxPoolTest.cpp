// Pooled effects, and what follows the gameplay camera's distance.
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/CameraDistanceBehaviours.h"
#include "game/presentation/effects/FxManager.h"
#include "game/presentation/effects/StandsOnPool.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

// The loop is restarted on both sides of a test, so that objects, pools and the things handed to
// UntilRestart by one test do not reach the next.
struct FxTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        // With the clock set by hand, lifetimes and delays depend on the steps given to the loop
        // and not on the speed of the machine.
        Time::UseManualClock(0);
    }
    void TearDown() override { Loop::Restart(); }
};

TEST_F(FxTest, EffectsComeBackToTheirPool) {
    SceneObject& original = SceneObject::CreateTemplate("Splash");
    original.SetRotation(Quaternion::Euler(0, 90, 0));
    FxObject& prefab = original.AddComponent<FxObject>();
    prefab.autoDespawnMode = FxObject::AutoDespawnMode::AfterDelay;
    // One second, so the run of 1.2 seconds below is enough for the effect to go back without a
    // Push.
    prefab.maxLifeTime = 1;
    const FxObjectPool::Pool pool = FxObjectPool::CreatePool(&prefab);
    // A prefab can have one pool at a time: a second request throws instead of replacing the
    // first, which may have effects out.
    EXPECT_THROW(FxObjectPool::CreatePool(&prefab), std::invalid_argument);
    Loop::RunFrame(0.1f);

    const Ref<FxObject> splash = pool->Pop({1, 0, 0});
    ASSERT_TRUE(splash && splash->IsSpawned() && pool->PoolObjectsCount() == 0);
    EXPECT_NEAR(splash->Owner().Euler().y, 90, 1e-3f) << "the template's own turn";
    pool->Push(splash);
    // The second push of the same effect has to be ignored. Counted twice, it would be handed to
    // two users at once.
    pool->Push(splash);
    EXPECT_TRUE(!splash->IsSpawned() && pool->PoolObjectsCount() == 1);
    // The pool gives back the very object it took in, rather than making another.
    EXPECT_TRUE(pool->Pop({}) == splash);
    Loop::RunFor(1.2f, 0.1f);
    EXPECT_EQ(pool->PoolObjectsCount(), 1) << "its time is up";

    // Within 0.5 seconds and a distance of 1, a second effect is refused with an empty reference.
    // At 0.2 seconds, x = 10.5 is 0.5 away from the first and is refused, while 11.5 is 1.5 away
    // and passes. After another 0.5 seconds the first is 0.7 seconds old and no longer blocks
    // 10.5.
    pool->EnableSimilarSpawnPrevention(0.5f, 1);
    const Ref<FxObject> first = pool->Pop({10, 0, 0});
    Loop::RunFrame(0.2f);
    EXPECT_FALSE(pool->Pop({10.5f, 0, 0}));
    EXPECT_TRUE(pool->Pop({11.5f, 0, 0}));
    Loop::RunFor(0.5f, 0.1f);
    EXPECT_TRUE(pool->Pop({10.5f, 0, 0}));

    pool->DisposePool();
    // The first effect is 0.7 seconds old here, less than its lifetime, so it is still out when
    // the pool is disposed. It must survive that and still know its pool, although the prefab no
    // longer leads to one.
    EXPECT_TRUE(first && FxObjectPool::GetPoolOfInstance(first) == pool && !FxObjectPool::GetPoolOfPrefab(&prefab));
}

TEST_F(FxTest, TheManagerKeepsEffectsByKind) {
    const auto prefab = [](const char* name) {
        SceneObject& object = SceneObject::CreateTemplate(name);
        object.AddComponent<ParticleSystem>();
        return Ref<FxObject>(&object.AddComponent<FxObject>());
    };
    auto* const database = &UntilRestart(*new FxDatabase);
    const Ref<FxObject> stars = prefab("Stars"), fireworks = prefab("Fireworks");
    // The stars stand second in the list, so the look-up has to go by kind and not by position.
    database->fxList = {{FxEnum::FxWinFireworks, "fireworks", fireworks}, {FxEnum::FxCharacterStars, "stars", stars}};
    EXPECT_TRUE(database->GetPoolFxPrefab(FxEnum::FxCharacterStars) == stars);
    EXPECT_FALSE(database->GetPoolFxPrefab(FxEnum::FxLose));

    // Created inactive, because the manager needs its database when it wakes: its pools are there
    // as soon as the object is switched on.
    SceneObject& object = SceneObject::CreateInactive("Effects");
    FxManager& manager = object.AddComponent<FxManager>();
    manager.fxDatabase = database;
    object.SetActive(true);
    const FxObjectPool::Pool pool = FxObjectPool::GetPoolOfPrefab(stars);
    // Both pools hold effects before anything is shown, one for the stars and two for the
    // fireworks.
    ASSERT_TRUE(pool && pool->PoolObjectsCount() == 1 &&
                FxObjectPool::GetPoolOfPrefab(fireworks)->PoolObjectsCount() == 2);
    // No prefab is listed for this kind, so the call has to pass without effect.
    manager.ShowFxLose({});
    manager.ShowFxCharacterStars({0, 2, 0});
    EXPECT_EQ(pool->PoolObjectsCount(), 0);
    manager.PushFxCharacterStars();
    // Nothing is out any more at the second push; the count must stay at 1.
    manager.PushFxCharacterStars();
    EXPECT_EQ(pool->PoolObjectsCount(), 1);

    // What runs out comes back by itself, and stopping for good lasts only until the next time.
    const Ref<FxObject> endless = manager.Play(stars, {});
    endless->StopAndAutoDespawn();
    Loop::RunFor(2, 0.1f);
    EXPECT_FALSE(endless->IsSpawned());
    EXPECT_EQ(pool->PoolObjectsCount(), 1);
}

TEST_F(FxTest, ThingsFollowTheCamerasDistance) {
    // (175 - 50) / (300 - 50) = 0.5, half of the way from 0 to 1. Values beyond the range stop at
    // its end, and a range without length gives the lower result instead of dividing by zero.
    EXPECT_FLOAT_EQ(DistanceUtils::GetMappedValue(175, {50, 300}, {0, 1}), 0.5f);
    EXPECT_FLOAT_EQ(DistanceUtils::GetMappedValue(999, {50, 300}, {0, 1}), 1);
    EXPECT_FLOAT_EQ(DistanceUtils::GetMappedValue(5, {5, 5}, {2, 3}), 2);

    SceneObject& rig = SceneObject::Create("rig");
    // The camera hangs below the rig, so moving the rig is what changes the distance to the sign.
    Camera& camera = SceneObject::Create("camera", &rig).AddComponent<Camera>();
    rig.AddComponent<CameraController>().camera = &camera;
    SceneObject& sign = SceneObject::Create("sign");
    sign.SetPosition({0, 0, 100});
    SceneObject& text = SceneObject::Create("text", &sign);
    sign.AddComponent<ActivateWithCameraDistance>()._target = &text;
    sign.AddComponent<ScaleWithCameraDistance>();
    Loop::RunFrame(0.02f);
    EXPECT_TRUE(text.IsActive()) << "at the very threshold";
    // At distance 100 the sign is a fifth of the way through a span of 9 above its own size: 1 +
    // 1.8 = 2.8.
    EXPECT_NEAR(sign.LocalScale().x, 1 + 9 * 0.2f, 1e-4f);
    // One step back makes the distance 101, just past the threshold, and the text goes off.
    rig.SetPosition({0, 0, -1});
    Loop::RunFrame(0.02f);
    EXPECT_FALSE(text.IsActive());
}

TEST_F(FxTest, ACrownOfWaterIsLowBeforeTheCamera) {
    SceneObject& rig = SceneObject::Create("rig");
    Camera& camera = SceneObject::Create("camera", &rig).AddComponent<Camera>();
    // The camera looks along +x and 30 degrees down. The crown has to face it along -x and level,
    // so neither the camera's pitch nor the tilt the crown had before may be left in its
    // direction.
    camera.Owner().SetRotation(Quaternion::Euler(30, 90, 0));
    rig.AddComponent<CameraController>().camera = &camera;
    SceneObject& crown = SceneObject::Create("crown");
    crown.SetRotation(Quaternion::Euler(70, 80, 20));  // as whoever dives
    crown.AddComponent<StandsOnPool>();
    Loop::RunFrame(0.02f);
    EXPECT_LT(Distance(crown.Forward(), Vector3(-1, 0, 0)), 1e-3f);
}

TEST_F(FxTest, EachCrownOfWaterStandsWhereItsDiverWentIn) {
    SceneObject& diver = SceneObject::Create("diver");
    SceneObject& crown = SceneObject::Create("crown", &diver);
    crown.SetActive(false);
    crown.AddComponent<StandsOnPool>();
    // The crown is a child of the diver and would move along with him. It has to take its place
    // anew whenever it is switched on and then hold it in the world: a place remembered from the
    // first dive would fail in the second round.
    for (const Vector3 place : {Vector3(5, 0, 0), Vector3(50, 0, 0), Vector3(0, 0, 9)}) {
        diver.SetPlace(place, Quaternion::Euler(60, 0, 0));
        crown.SetActive(true);
        Loop::RunFrame(0.02f);
        diver.SetPosition(diver.Position() + Vector3(0, -2, 3));  // he swims on
        Loop::RunFrame(0.02f);
        EXPECT_LT(Distance(crown.Position(), place), 1e-3f);
        crown.SetActive(false);
    }
}

}  // namespace
