// Lives and ends of objects, their trees and their copies.
#include "engine/async/Tween.h"
#include "tests/engine/scene/Seer.h"

namespace {

using ObjectsTest = SeerTest;

TEST_F(ObjectsTest, InactiveObjectsAreCreatedAtTheirFirstActivation) {
    SceneObject& object = SceneObject::CreateInactive("o");
    Seer& seer = object.AddComponent<Seer>();
    seer.label = "o";
    Loop::RunFrame(0.02f);
    EXPECT_THAT(seen, ElementsAre());
    // Activating an object whose component is disabled creates the component but doesn't enable
    // it; the enable hook waits for SetEnabled.
    seer.SetEnabled(false);
    object.SetActive(true);
    EXPECT_THAT(seen, ElementsAre("o.create"));
    seer.SetEnabled(true);
    object.SetActive(false);
    EXPECT_THAT(seen, ElementsAre("o.create", "o.enable", "o.disable"));
    Destroy(&object);
    EXPECT_EQ(seen.back(), "o.destroy");
}

// Tries each of the eight hooks twice, once destroying the object and once only deactivating it.
// What counts is that the loop gets through and the object is gone at the end.
TEST_F(ObjectsTest, HooksMayEndTheirOwnObject) {
    for (const char* const when : {"create", "enable", "start", "step", "frame", "late", "disable", "destroy"}) {
        for (const bool destroy : {true, false}) {
            SceneObject& object = SceneObject::CreateInactive("x");
            Seer& seer = object.AddComponent<Seer>();
            Ref<SceneObject> ref = &object;
            bool done = false;
            seer.during = [&object, &done, when, destroy](const std::string& hook) {
                // The calls below run further hooks, which come back here; done lets the matching
                // hook act only once.
                if (hook != when || std::exchange(done, true)) return;
                if (destroy) Destroy(&object);
                else object.SetActive(false);
                // Tries to wake the object again from inside the hook, even when it has just been
                // destroyed.
                object.SetActive(true);
            };
            object.SetActive(true);
            Loop::RunFrames(2, 0.02f);
            // With "disable" and "destroy" the hook first comes during this call, so there the
            // object is ended again from within its own end. If a hook has already destroyed it,
            // ref is none and nothing is left to do.
            if (ref) Destroy(ref);
            EXPECT_FALSE(ref);
            Loop::RunFrame(0.02f);
        }
    }
}

TEST_F(ObjectsTest, DestroysParentsFirstAndReadsNoneAtOnce) {
    Seer& parent = Make("p");
    Seer& child = Make("c", &parent.Owner());
    Ref<Seer> childRef = &child;
    // Taken while the child lives, to compare with what the reference gives after its end.
    const Ref<Seer>::Key key = childRef.GetKey();
    bool aliveInHook = false, cancelled = false, completed = false;
    child.during = [&](const std::string& hook) {
        // While destroy hooks run, references to the child and to its parent still hold; they read
        // as none once Destroy has returned.
        if (hook == "destroy") aliveInHook = childRef && Ref<Seer>(&parent);
    };
    // Linked to the child, so the child's end cancels it: OnCancel is called and OnComplete is
    // not.
    const TweenHandle tween =
        Tween(1).Link(child).OnCancel([&] { cancelled = true; }).OnComplete([&] { completed = true; }).Start();
    RoutineHandle routine = child.StartRoutine(child.Every("never"));
    seen.clear();
    Destroy(&parent.Owner());
    // The second call adds nothing: each hook is noted once below. The whole tree is disabled
    // before the first destroy hook comes.
    Destroy(&parent.Owner());
    EXPECT_THAT(seen, ElementsAre("p.disable", "c.disable", "p.destroy", "c.destroy"));
    EXPECT_TRUE(aliveInHook);
    EXPECT_TRUE(cancelled && !completed && !tween.IsActive() && !routine.IsRunning());
    EXPECT_TRUE(childRef == nullptr && childRef == Ref<Seer>());
    EXPECT_TRUE(childRef.GetKey() == key && !key.IsAlive()) << "dead keys are still found";
    // Access through a dead reference throws instead of reaching the old object.
    EXPECT_THROW(childRef->label.clear(), NoneReference);
    EXPECT_FALSE(Scenes::FindComponent<Seer>(true));
}

TEST_F(ObjectsTest, NothingWakesInATreeThatIsDestroyed) {
    Seer& parent = Make("p");
    Seer& child = Make("c", &parent.Owner());
    Loop::RunFrame(0.02f);
    parent.SetEnabled(false);
    child.during = [&](const std::string& hook) {
        // The parent was disabled beforehand, so its end notes no disable. Enabling it from the
        // child's hook, in the middle of the destruction, must note no "p.enable" either.
        if (hook == "disable") parent.SetEnabled(true);
    };
    seen.clear();
    Destroy(&parent.Owner());
    Loop::RunFrames(2, 0.02f);
    EXPECT_THAT(seen, ElementsAre("c.disable", "p.destroy", "c.destroy"));
}

TEST_F(ObjectsTest, WhatFollowsAnObjectsEndIsForgottenOnceItIsOver) {
    SceneObject& object = SceneObject::Create("lasting");
    const auto held = std::make_shared<int>(0), running = std::make_shared<int>(0);
    WhenDestroyed(object, [held] { ++*held; });
    WhenDestroyed(object, running, [held] { ++*held; });
    // Each shared pointer dies with its statement, and the handler tied to it can then be dropped
    // along with its copy of held.
    for (int i = 0; i < 100; ++i) WhenDestroyed(object, std::make_shared<int>(), [held] {});
    // held itself and the two lasting handlers make 3, which leaves room for one more; keeping all
    // would make over 100.
    EXPECT_LE(held.use_count(), 4);
    Destroy(&object);
    EXPECT_EQ(*held, 2);
}

TEST_F(ObjectsTest, CopiesPointIntoThemselves) {
    SceneObject& outside = SceneObject::Create("outside");
    SceneObject& origin = SceneObject::CreateTemplate("Rider");
    Seer& top = origin.AddComponent<Seer>();
    top.label = "top";
    SceneObject& arm = SceneObject::Create("arm", &origin);
    Seer& below = arm.AddComponent<Seer>();
    below.label = "below";
    // The links cross inside the tree in both directions, and others mixes a part of the tree with
    // an object outside it. In a copy the inner ones must lead to the copy's own parts, the outer
    // one to the same object as before.
    below.friendly = &top;
    top.friendly = &below;
    top.others = {&arm, &outside};
    arm.SetLocalPosition({1, 2, 3});
    EXPECT_THAT(seen, ElementsAre()) << "a template sleeps";
    // The second round copies a copy, so its name ends in "(Clone)(Clone)".
    for (const SceneObject* const source : std::vector<const SceneObject*>{&origin, &Copy(origin)}) {
        SceneObject& copy = Copy(*source, Vector3(5, 0, 0), Quaternion::Identity());
        EXPECT_EQ(copy.Name(), source->Name() + "(Clone)");
        const Ref<Seer> made = copy.GetComponent<Seer>();
        ASSERT_TRUE(made && made->friendly);
        EXPECT_TRUE(&made->friendly->Owner() == copy.Child(0).Get() && made->friendly->friendly == made);
        EXPECT_TRUE(made->others[0] == copy.Child(0) && made->others[1] == Ref(&outside));
        // The copy's place (5, 0, 0) plus the arm's local (1, 2, 3).
        EXPECT_EQ(copy.Child(0)->Position(), Vector3(6, 2, 3));
    }
}

TEST_F(ObjectsTest, TreesKeepPlaceAndActivity) {
    SceneObject& parent = SceneObject::Create("parent");
    parent.SetPlace({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    parent.SetLocalScale({2, 2, 2});
    Seer& seer = Make("s");
    SceneObject& object = seer.Owner();
    object.SetPosition({1, 1, 1});
    // Keeps the place and size in the world, although the parent is moved, turned and twice as
    // large.
    object.SetParent(&parent);
    EXPECT_TRUE(NearlyEqual(object.Position(), Vector3(1, 1, 1)));
    EXPECT_TRUE(NearlyEqual(object.WorldScale(), Vector3::One()));
    // Cleared so that the next HasMoved can only come from the parent's move.
    object.ClearMoved();
    parent.SetPosition({0, 0, 0});
    EXPECT_TRUE(object.HasMoved());
    // The parent went from x = 10 to 0, and the child goes along from 1 to -9.
    EXPECT_TRUE(NearlyEqual(object.Position(), Vector3(-9, 1, 1)));
    seen.clear();
    parent.SetActive(false);
    // Leaving the inactive parent makes the object active again, which notes the enable.
    object.SetParent(nullptr, false);
    EXPECT_THAT(seen, ElementsAre("s.disable", "s.enable"));
    parent.SetParent(&object);
    // The parent already stands below the object, so this call is refused and the object stays a
    // root.
    object.SetParent(&parent);
    EXPECT_FALSE(object.Parent()) << "no object stands below itself";
    EXPECT_TRUE(object.Find("parent") && !object.Find("parent/x"));
}

TEST_F(ObjectsTest, ObjectsAreFoundByNameWhereTheyAreActive) {
    SceneObject& root = SceneObject::Create("root");
    SceneObject& closed = SceneObject::CreateInactive("closed", &root);
    // Made first and active by itself, but below a closed object; a search by name or by path must
    // pass it over.
    SceneObject::Create("button", &closed);
    SceneObject& open = SceneObject::Create("open", &root);
    SceneObject& button = SceneObject::Create("button", &open);
    EXPECT_TRUE(Scenes::FindObject("button") == Ref(&button));
    EXPECT_TRUE(Scenes::FindObject("root/open/button") == Ref(&button));
    EXPECT_FALSE(Scenes::FindObject("root/closed/button"));
}

}  // namespace
