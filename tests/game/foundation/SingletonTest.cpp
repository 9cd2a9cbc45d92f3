// Managers: one lives, found late or created for the question, duplicates end themselves.
#include "engine/scene/Loop.h"
#include "game/foundation/ABTestLoader.h"
#include "game/race/flow/EventBus.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

// Tests how a manager becomes the one instance, how a second one gives way, how a template is
// instantiated on demand, and how global events reach handlers. Director is the smallest such
// manager: it opens up the duplicate check and counts the races it hears of. The instance and the
// event handlers are shared by the whole program, so the loop restarts before and after each test.
class Director : public SingletonMB<Director> {
    COMPONENT_TYPE(Director, SingletonMB<Director>)
public:
    using SingletonMB::IsDuplicateInstance;
    int races = 0;
    void RaceStarted() { ++races; }
};
FIELDS(Director)

struct SingletonTest : testing::Test {
    void SetUp() override { Loop::Restart(); }
    void TearDown() override { Loop::Restart(); }
};

TEST_F(SingletonTest, OneLivesAndTheNextEndsItself) {
    // Asking with nothing to find gives an empty Ref, not a new object.
    EXPECT_FALSE(Director::Instance());
    Director& first = SceneObject::Create("first").AddComponent<Director>();
    EXPECT_TRUE(Director::Instance() == Ref(&first));
    // A manager on an object without a parent moves to the kept scene, out of the one it was
    // created in.
    EXPECT_EQ(first.Owner().GetScene(), &Scenes::Kept());
    Director& second = SceneObject::Create("second").AddComponent<Director>();
    // The duplicate has already ended when AddComponent returns, and the first keeps its place.
    EXPECT_TRUE(second.IsDuplicateInstance() && !second.IsAlive() && Director::Instance() == Ref(&first));

    Destroy(&first.Owner());
    // The end of the first frees the place, so the next one may register.
    EXPECT_FALSE(Director::Instance());
    SceneObject& parent = SceneObject::Create("parent");
    Director& child = SceneObject::Create("child", &parent).AddComponent<Director>();
    EXPECT_TRUE(Director::Instance() == Ref(&child));
    EXPECT_NE(parent.GetScene(), &Scenes::Kept()) << "a manager below something goes with its scene";
}

TEST_F(SingletonTest, IsCreatedFromItsTemplateWhenAskedFor) {
    SceneObject& original = SceneObject::CreateTemplate("Director");
    original.AddComponent<Director>();
    // Created inactive, so that the loader and its entries are set before the object wakes.
    SceneObject& object = SceneObject::CreateInactive("boot");
    ABTestLoader& boot = object.AddComponent<ABTestLoader>();
    AbTestPrefabLoader& loader = object.AddComponent<AbTestPrefabLoader>();
    boot._prefabLoader = &loader;
    // Group 0 has no entry here, so the Director has to come from this default object.
    loader._playerControllerConfig._defaultObject = &original;  // no entry for group 0
    loader._cameraControllerConfig._entries = {{1, nullptr}, {0, &SceneObject::CreateTemplate("Camera")}};

    EXPECT_FALSE(Director::Instance()) << "the boot object does not stand yet";
    object.SetActive(true);
    const LogCapture log;
    // The question itself brings the manager into being, now that the boot object is active.
    EXPECT_TRUE(Director::Instance());
    EXPECT_EQ(log.Count("Ab test Prefab or Entry for 0 in ab test not found"), 2);
    EXPECT_TRUE(Scenes::FindObject("Camera(Clone)"));
    Destroy(&Director::Instance()->Owner());
    EXPECT_FALSE(Director::Instance()) << "once a launch";
}

TEST_F(SingletonTest, GlobalEventsReachWhoListens) {
    Director& director = SceneObject::Create("director").AddComponent<Director>();
    EventBus::OnRaceStart.Add(&director, &Director::RaceStarted);
    EventBus::OnRaceStart.Raise();
    // Object and method together name the handler, so the same pair that was added takes it off;
    // only the first Raise counts.
    EventBus::OnRaceStart.Remove(&director, &Director::RaceStarted);
    EventBus::OnRaceStart.Raise();
    EXPECT_EQ(director.races, 1);
    // This handler fails the test if it is called, so the Raise after the restart has to reach
    // nobody.
    EventBus::OnRaceStart.Add([] { FAIL() << "a restart forgets the handlers"; });
    Loop::Restart();
    EventBus::OnRaceStart.Raise();
}

}  // namespace
