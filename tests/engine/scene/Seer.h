// A component that notes each of its hooks, and may do something in them.
#pragma once

#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

// Shared by all components of a test and filled in the order of calls. SetUp empties it, and tests
// clear it between their parts.
extern std::vector<std::string> seen;
void See(std::string what);

class Seer : public Component {
    COMPONENT_TYPE(Seer, Component)
public:
    std::string label;
    Ref<Seer> friendly;
    std::vector<Ref<SceneObject>> others;
    // Gets the bare name of the hook, without the label. It is called after the note is written,
    // so a hook that throws or ends its object here has still been noted.
    std::function<void(const std::string&)> during;

    void Note(const char* hook) {
        See(label + "." + hook);
        if (during) during(hook);
    }
    enum class For { Frame, Step, ZeroSeconds, EndOfFrame, Condition };
    // Takes its arguments by value, since the routine goes on after the caller's temporaries are
    // gone.
    Routine Wait(For what, std::string seenThen) {
        switch (what) {
            case For::Frame: co_await NextFrame(); break;
            case For::Step: co_await NextPhysicsStep(); break;
            case For::ZeroSeconds: co_await Seconds(0); break;
            case For::EndOfFrame: co_await EndOfFrame(); break;
            // True from the start, so this shows when the loop looks at conditions.
            case For::Condition: co_await Until([] { return true; });
        }
        See(seenThen);
    }
    // Has no end of its own; it stops when its handle or its component does.
    Routine Every(std::string what) {
        for (;;) {
            co_await NextFrame();
            See(what);
        }
    }

protected:
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnPhysicsStep() override { Note("step"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
};

class EarlySeer : public Seer {
    COMPONENT_TYPE(EarlySeer, Seer)
public:
    // The lower number goes first, so its frame, step and late hooks come before those of plain
    // seers, however late it was made.
    static constexpr int ExecutionOrder = -10;
};

struct SeerTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        // Comes last, so that nothing noted during the restart is left to the test.
        seen.clear();
    }
    void TearDown() override { Loop::Restart(); }

    // The object is inactive until its label is set, because activation notes create and enable at
    // once and they would lack the label. The name is used before the label is moved from.
    template <class T = Seer>
    static T& Make(std::string label, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::CreateInactive(label, parent);
        T& seer = object.AddComponent<T>();
        seer.label = std::move(label);
        object.SetActive(true);
        return seer;
    }
};
