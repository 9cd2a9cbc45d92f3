// Pooled scene objects: what is idle, what is told, and what happens to the double, the foreign and the dead.
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "game/foundation/GameObjectPool.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

// Follows instances of one prefab through their pool: made idle under a shared container, popped
// with a place and a parent, pushed back, trimmed and disposed. Each pool announces these steps
// through its events, and the tests collect them in order. Pools are found in two ways, by prefab
// and by instance, and the second still works after the pool has been disposed. The loop restarts
// around each test, which makes a fresh template.
struct PoolTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        prefab = &SceneObject::CreateTemplate("Gem");
    }
    void TearDown() override { Loop::Restart(); }
    Ref<SceneObject> prefab;
};

TEST_F(PoolTest, MakesPopsAndTakesBack) {
    const GameObjectPool::Pool pool = GameObjectPool::GetOrCreatePool(prefab, 3);
    // The prefab has its pool already, so the 5 is ignored and three instances remain.
    EXPECT_EQ(GameObjectPool::GetOrCreatePool(prefab, 5), pool);
    EXPECT_EQ(pool->PoolObjectsCount(), 3);
    // Returns the container that exists, which is why the three idle instances are found below it.
    SceneObject& container = GameObjectPool::CreatePoolContainer();
    ASSERT_EQ(container.ChildCount(), 3);
    EXPECT_TRUE(container.Child(0)->Name() == "Gem" && !container.Child(0)->IsActive());
    EXPECT_THROW(GameObjectPool::CreatePool(prefab), std::invalid_argument);

    std::vector<std::string> told;
    pool->OnInstanceCreated.Add([&](Ref<SceneObject>) { told.push_back("created"); });
    // Shows that the instance is active by the time listeners hear of it.
    pool->OnInstancePopped.Add(
        [&](Ref<SceneObject> gem) { told.push_back(gem->IsActive() ? "popped" : "popped asleep"); });
    pool->OnInstancePushed.Add([&](Ref<SceneObject>) { told.push_back("pushed"); });
    SceneObject& tube = SceneObject::Create("tube");
    std::vector<Ref<SceneObject>> gems;
    // Three pops use the idle instances; the fourth has to make one, so created comes before its
    // popped.
    for (int i = 0; i < 4; ++i) gems.push_back(pool->Pop({1, 2, 3}, Quaternion::Euler(0, 90, 0), &tube));
    EXPECT_THAT(told, ElementsAre("popped", "popped", "popped", "created", "popped"));
    EXPECT_TRUE(gems[3]->Parent() == Ref(&tube) && gems[3]->Position() == Vector3(1, 2, 3));

    told.clear();
    GameObjectPool::ReturnOrDestroy(gems[0]);
    GameObjectPool::ReturnOrDestroy(gems[1]);
    GameObjectPool::ReturnOrDestroy(gems[1]);
    GameObjectPool::ReturnOrDestroy(nullptr);
    EXPECT_THAT(told, ElementsAre("pushed", "pushed")) << "once for each, however often it is pushed";
    // The operands run from left to right, so the first Pop gets the instance pushed last. Had the
    // double push been stored, gems[1] would come out twice.
    EXPECT_TRUE(pool->Pop({}) == gems[1] && pool->Pop({}) == gems[0]) << "the last one first, and never the same twice";

    const Ref<SceneObject> foreign = &SceneObject::Create("foreign");
    // An object that belongs to no pool is destroyed, and the Ref then tests false.
    GameObjectPool::ReturnOrDestroy(foreign);
    EXPECT_FALSE(foreign);
}

TEST_F(PoolTest, TrimsAndEnds) {
    GameObjectPool::Pool pool = GameObjectPool::GetOrCreatePool(prefab, 4);
    const Ref<SceneObject> inUse = pool->Pop({});
    std::vector<std::string> told;
    pool->OnInstanceDisposed.Add([&](Ref<SceneObject> gem) { told.push_back(gem->Name()); });
    pool->OnPoolDisposed.Add([&] { told.push_back("end"); });
    // One of four is in use, so three are idle; trimming to one disposes two.
    pool->Trim(1);
    EXPECT_EQ(told.size(), 2u);
    Destroy(GameObjectPool::CreatePoolContainer().Child(0));  // as when a scene takes an idle one with it
    pool->DisposePool();
    // The last idle instance was destroyed elsewhere, so the pool skips it and no third name is
    // told.
    EXPECT_THAT(told, ElementsAre("Gem", "Gem", "end"));
    EXPECT_EQ(GameObjectPool::GetPoolOfPrefab(prefab), nullptr);
    // An instance in use still knows its pool after the disposal, so returning it stores it there
    // instead of destroying it.
    EXPECT_EQ(GameObjectPool::GetPoolOfInstance(inUse), pool);
    GameObjectPool::ReturnOrDestroy(inUse);
    EXPECT_EQ(pool->PoolObjectsCount(), 1);
    // The prefab was let go at the disposal, so asking again makes another pool.
    EXPECT_NE(GameObjectPool::GetOrCreatePool(prefab), pool);
    Destroy(&GameObjectPool::CreatePoolContainer());
    EXPECT_TRUE(pool->Pop({})) << "idle instances that went with their container are replaced";
}

}  // namespace
