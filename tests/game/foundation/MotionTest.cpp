// Punches, bumps, paths and groups of motions, and pauses that are counted.
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "game/foundation/GamePause.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/foundation/motion/Motions.h"
#include "game/foundation/motion/Vibration.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

// Moves one object by punches, bumps and paths in frames of known length, and checks where it
// stands midway, at the end, and when a motion is stopped or its target destroyed. Groups and
// counted pauses follow, which decide when motions end and how fast time runs. The object starts
// at scale 2, not 1, so a motion that returned to a fixed scale instead of the object's own would
// be caught. It is held by a Ref because one test destroys it.
struct MotionTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        object = &SceneObject::Create("button");
        object->SetLocalScale({2, 2, 2});
    }
    void TearDown() override { Loop::Restart(); }
    Ref<SceneObject> object;
};

TEST_F(MotionTest, BumpsGrowSettleAndNeverLeaveATargetLarge) {
    int done = 0;
    Vibration::BumpScale(object, 0.2f, 0.4f, Ease::OutQuad, Ease::InOutSine, false, [&] { ++done; });
    // This short frame only gets the bump going. The next one reaches the peak at half of the 0.4
    // seconds: 2 * (1 + 0.2) = 2.4.
    Loop::RunFrame(0.01f);
    Loop::RunFrame(0.2f);
    EXPECT_NEAR(object->LocalScale().x, 2.4f, 1e-4f);
    Loop::RunFrame(0.3f);
    EXPECT_EQ(object->LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(done, 1);

    MotionGroup group;
    group.Track(Vibration::BumpScale(object, 0.2f, 0.4f, Ease::OutQuad, Ease::InOutSine, false, [&] { ++done; }));
    Loop::RunFrame(0.01f);
    Loop::RunFrame(0.1f);
    EXPECT_TRUE(group.IsTweening());
    // Kill lands while the object is larger than at rest; the scale has to be put back, or the
    // next bump would grow from there.
    group.Kill();
    EXPECT_EQ(object->LocalScale(), Vector3(2, 2, 2)) << "stopped: back at once, without the completion";
    EXPECT_EQ(done, 1);

    Vibration::BumpScale(object, 0.2f, 0.4f, Ease::OutQuad, Ease::InOutSine, false, [&] { ++done; });
    Loop::RunFrame(0.1f);
    // The target goes in the middle of a bump: the motion has to end by itself, without its
    // completion and without staying in the list of active tweens.
    Destroy(object);
    Loop::RunFrames(60);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(Tweens::ActiveCount(), 0);
}

TEST_F(MotionTest, PunchesLeaveFromWhereTheTargetIsAfterTheDelay) {
    int done = 0;
    const TweenHandle punch = Vibration::PunchPosition(
        object, {1, 0, 0}, 0.5f, 0, Ease::Linear, false, [&] { ++done; }, 0.5f);
    Loop::RunFrame(0.01f);
    // The object moves while the punch still waits out its delay. Had the start been noted at
    // creation, y would be pulled back to 0.
    object->SetLocalPosition({0, 7, 0});
    float furthest = 0;
    for (int i = 0; i < 19; ++i) {
        Loop::RunFrame(0.1f);
        furthest = std::max(furthest, object->LocalPosition().x);
        EXPECT_EQ(object->LocalPosition().y, 7);
    }
    // After 1.9 seconds the punch has been seen away from its start and is still running; the next
    // 0.2 seconds finish it.
    EXPECT_TRUE(furthest > 0.1f && furthest < 0.5f && punch.IsActive()) << furthest;
    Loop::RunFrame(0.2f);
    EXPECT_TRUE(done == 1 && object->LocalPosition() == Vector3(0, 7, 0));
}

TEST_F(MotionTest, GroupsEndTheLastFirst) {
    MotionGroup group;
    std::vector<int> order;
    // Each completion notes its number, so the order shows that the motion tracked last ends
    // first.
    for (int i = 0; i < 3; ++i) group.Track(Tween(1).OnComplete([&order, i] { order.push_back(i); }).Start());
    Loop::RunFrame(0.1f);
    group.Complete();
    EXPECT_THAT(order, testing::ElementsAre(2, 1, 0));
    EXPECT_FALSE(group.IsTweening());
    // A group that has been completed is empty, so no completion runs twice.
    group.Complete();
    EXPECT_EQ(order.size(), 3u);
}

TEST_F(MotionTest, FollowsPathsAndTurns) {
    // The path holds only the points after the start, which is passed on its own; an empty path
    // therefore stays at the start.
    const PathMotion::Path corner{{0, 0, 10}, {10, 0, 10}};
    EXPECT_EQ(PathMotion::Evaluate({1, 2, 3}, {}, EPathType::CatmullRom, 0.5f), Vector3(1, 2, 3));
    EXPECT_EQ(PathMotion::Evaluate({}, {{0, 0, 10}}, EPathType::CatmullRom, 0.25f), Vector3(0, 0, 2.5f));
    // Progress is measured by length: 0.75 of 20 is 15, that is 10 along the first leg and 5 along
    // the second.
    EXPECT_EQ(PathMotion::Evaluate({}, corner, EPathType::Linear, 0.75f), Vector3(5, 0, 10));
    // The curve passes through its points, so half the way is exactly the corner.
    EXPECT_EQ(PathMotion::Evaluate({}, corner, EPathType::CatmullRom, 0.5f), Vector3(0, 0, 10));
    // Progress past 1 is held at the last point.
    EXPECT_EQ(PathMotion::Evaluate({}, corner, EPathType::CatmullRom, 2), Vector3(10, 0, 10));
    // Position and turn run on the same object at once, and neither may undo the other.
    PathMotion::Create(object, {}, corner, 1);
    BlendableMotion::LocalRotateBy(object, {0, 90, 0}, 1);
    Loop::RunFor(1.1f);
    EXPECT_TRUE(NearlyEqual(object->Position(), Vector3(10, 0, 10)));
    EXPECT_NEAR(object->LocalEuler().y, 90, 1e-3f);
}

TEST_F(MotionTest, PausesAreCounted) {
    // The pause has to multiply with other factors and give 1.5 back at its end, not a plain 1.
    const TimeFactor faster(1.5f);
    GamePause::Acquire();
    GamePause::Acquire();
    GamePause::Release();
    EXPECT_TRUE(GamePause::IsPaused() && Time::Scale() == 0);
    GamePause::Release();
    // One Release more than there were Acquires must change nothing.
    GamePause::Release();
    EXPECT_FLOAT_EQ(Time::Scale(), 1.5f);
    GamePause::Acquire();
    GamePause::Acquire();
    // Ends the pause however many still hold it, here two.
    GamePause::ForceRelease();
    EXPECT_TRUE(!GamePause::IsPaused() && Time::Scale() == 1.5f);

    TutorialSlowMotion::Begin(0.25f, 1);
    // The camera makes up for the slow motion: 1 / 0.25 = 4. At a scale of 0, where that would
    // divide by zero, it stays at 1.
    EXPECT_TRUE(TutorialSlowMotion::IsActive() && TutorialSlowMotion::CameraTimeScale() == 4);
    TutorialSlowMotion::Begin(0, 1);
    EXPECT_EQ(TutorialSlowMotion::CameraTimeScale(), 1);
    // One End is enough although Begin was called twice.
    TutorialSlowMotion::End();
    EXPECT_FALSE(TutorialSlowMotion::IsActive());
}

}  // namespace
