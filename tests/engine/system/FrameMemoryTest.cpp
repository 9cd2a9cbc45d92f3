// A frame in which nothing is created asks for no memory.
#include "engine/async/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/system/Program.h"
#include "tests/support/CountedMemory.h"

#include <gtest/gtest.h>

#include <optional>

using namespace engine;

namespace {

class Busy : public Component {
    COMPONENT_TYPE(Busy, Component)
public:
    Event<int> moved;
    int steps = 0, waits = 0;
    void Count(int by) { steps += by; }
    Routine EachFrame() {
        for (;;) {
            co_await NextFrame();
            ++waits;
        }
    }
    Routine EachStep() {
        for (;;) {
            co_await NextPhysicsStep();
            ++waits;
        }
    }
    Routine Often() {
        for (;;) {
            co_await Seconds(0.03);
            co_await EndOfFrame();
            ++waits;
        }
    }

protected:
    void OnStart() override {
        moved.Add(this, &Busy::Count);
        StartRoutine(EachFrame());
        StartRoutine(EachStep());
        StartRoutine(Often());
    }
    void OnFrame() override {
        Owner().SetPosition(Owner().Position() + Vector3(1, 0, 0) * Time::Delta());
        moved.Raise(1);
    }
    void OnPhysicsStep() override { moved.Raise(1); }
    void OnLateFrame() override { ++steps; }
};
FIELDS(Busy)

TEST(FrameMemoryTest, FramesAskForNone) {
    ProgramOptions options;
    options.isHeadless = true;
    ASSERT_TRUE(Program::Start(options));
    SceneObject& parent = SceneObject::Create("parent");
    for (int i = 0; i < 100; ++i) SceneObject::Create("busy", &parent).AddComponent<Busy>();
    SceneObject& canvas = SceneObject::Create("canvas");
    canvas.AddComponent<RectTransform>();
    canvas.AddComponent<Canvas>();
    std::optional<LogCapture> quiet{std::in_place};  // the page's buttons have components that only the game knows
    SceneObject& page = Copy(*Assets::Template("gallery/widgets"), &canvas);
    quiet.reset();
    float value = 0;
    Tween(0.0f, 1.0f, 0.1f,
          [&](float next) {
              page.SetPosition({value = next, 0, 0});
          })
        .Loops(-1, LoopType::Yoyo)
        .Start();
    Loop::RunFrames(60);
#ifndef FLUMEWAY_SANITIZE
    ASSERT_GT(allocations, 100) << "nothing counts, so no test of memory could fail";
#endif
    for (int frame = 0; frame < 60; ++frame) {
        const int64_t before = allocations;
        Loop::RunFrame(1.0f / 60);
        ASSERT_EQ(allocations, before) << "in frame " << frame;
    }
    EXPECT_GT(parent.FindBelow<Busy>()->waits, 200);
    Program::End();
}

}  // namespace
