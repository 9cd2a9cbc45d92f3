// What is shown between two steps, and aside of its place.
#include "engine/scene/SmoothMotion.h"
#include "tests/engine/scene/Seer.h"

namespace {

using SmoothMotionTest = SeerTest;

// Moves one unit in each step and reads its place twice a frame: in the frame hook, where the
// stepped place is seen, and in the late hook, where the shown one is.
class Runner : public Component {
    COMPONENT_TYPE(Runner, Component)
public:
    std::vector<float> shown;
    float inFrame = 0;

protected:
    void OnPhysicsStep() override { Owner().SetPosition(Owner().Position() + Vector3::Forward()); }
    void OnFrame() override { inFrame = Owner().Position().z; }
    void OnLateFrame() override { shown.push_back(Owner().Position().z); }
};
FIELDS(Runner)

TEST_F(SmoothMotionTest, MotionInStepsIsShownEvenly) {
    SceneObject& object = SceneObject::Create("Runner");
    const Runner& runner = object.AddComponent<Runner>();
    object.AddComponent<SmoothMotion>();
    SmoothMotion::SetShown(true);
    Loop::RunFrames(30, 1.0f / 60);
    // At 50 steps a second and 60 frames, the stepped place moves by 0 or 1 in a frame, while the
    // shown one must move by 50 / 60 each time. The first few frames are left out.
    for (size_t i = 4; i < runner.shown.size(); ++i)
        EXPECT_NEAR(runner.shown[i] - runner.shown[i - 1], 50.0f / 60, 1e-3f) << i;
    // Steps add whole units, so a fraction here would mean that the shown place had leaked into
    // the game.
    EXPECT_EQ(runner.inFrame, Round(runner.inFrame)) << "the game sees the steps alone";
    EXPECT_EQ(object.Position().z, runner.inFrame);
    object.SetPosition({0, 0, 1000});
    // By now the runner is near 25. A blend would show it somewhere on the way to 1000.
    Loop::RunFrame(0.001f);
    EXPECT_EQ(runner.shown.back(), 1000) << "what was put somewhere is shown there";
    Loop::RunFrame(0.02f);  // with a step
    // A move of only 3 units, much closer to a step's own than the jump before, must also count as
    // being put there. One step follows, so at most back + 1 may be shown; a blend with the old
    // place would lie beyond it.
    const float back = object.Position().z - 3;
    object.SetPosition({0, 0, back});
    Loop::RunFrame(0.001f);
    Loop::RunFrame(0.02f);
    EXPECT_LE(runner.shown.back(), back + 1) << "and goes on from there";
}

TEST_F(SmoothMotionTest, WhatIsTurnedRoundIsNotShownOnItsWay) {
    // After a step and a half the picture lies halfway between the last two steps: a turn of 80
    // degrees is drawn at 40. One of 170 is drawn finished.
    for (const auto& [turn, seen] : {std::pair(80.0f, 40.0f), {170.0f, 170.0f}}) {
        SceneObject& object = SceneObject::Create("Turner");
        object.AddComponent<SmoothMotion>();
        SmoothMotion::SetShown(true);
        float drawn = 0;
        // Reads the angle while the shown place is applied. It refers to this round's drawn, so it
        // is removed before the round ends.
        const EventToken watching = Loop::Picture().Add([&] { drawn = object.Euler().y; });
        Loop::RunFrames(3, 0.02f);
        object.SetRotation(Quaternion::Euler(0, turn, 0));
        Loop::RunFrame(0.03f);  // a step and a half
        Loop::Picture().Remove(watching);
        EXPECT_NEAR(drawn, seen, 0.1f);
        // Fills up the half step, so that the next round starts on a whole one.
        Loop::RunFrame(0.01f);
    }
}

TEST_F(SmoothMotionTest, WhatIsShownAsideIsFoundInItsPlace) {
    SceneObject& object = SceneObject::Create("Sitter");
    SmoothMotion& motion = object.AddComponent<SmoothMotion>();
    SmoothMotion::SetShown(true);
    Vector3 drawn;
    Loop::Picture().Add([&] { drawn = object.Position(); });
    // Moves only what is drawn: the picture handler reads z = 2, while outside the picture the
    // object is still at zero.
    motion.aside = {0, 0, 2};
    Loop::RunFrames(3, 1.0f / 60);
    EXPECT_EQ(drawn, Vector3(0, 0, 2));
    EXPECT_EQ(object.Position(), Vector3());

    const Quaternion turned = Quaternion::Euler(0, 90, 0);
    // Turns the object while it stands aside for the picture. The turn must last, but the shift
    // must not be taken over as its place.
    Loop::Picture().Add([&] { object.SetRotation(turned); });
    Loop::RunFrame(1.0f / 60);
    EXPECT_EQ(object.Position(), Vector3()) << "who turns it where it is drawn doesn't leave it there";
    EXPECT_EQ(object.Rotation(), turned);
}

}  // namespace
