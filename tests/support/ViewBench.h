// An interface with its managers, and pages that note what is done with them.
#pragma once

#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "game/ui/transitions/SimpleTransitions.h"
#include "game/ui/views/UIManager.h"

#include <gmock/gmock.h>

namespace flumeway {

// SetUp makes the manager, so Make works only inside a running test; TearDown restarts the loop
// after it.
struct ViewBench : testing::Test {
    void SetUp() override;
    void TearDown() override;
    static void Wait(float seconds) { engine::Loop::RunFor(seconds); }

    // Makes the page below the manager's object and leaves it inactive. Its events go into `notes`
    // under the object's name: a page "Shop" adds "Shop opened" and "Shop closed".
    template <class T>
    T& Make(std::string name, float transitionSeconds = 0) {
        engine::SceneObject& object = engine::SceneObject::CreateInactive(std::move(name), &manager->Owner());
        object.AddComponent<engine::RectTransform>();
        object.AddComponent<engine::CanvasGroup>();
        T& view = object.AddComponent<T>();
        // With 0 seconds the page keeps the transition it was built with.
        if (transitionSeconds > 0) view.transition = Transition<UIFadeTransition>(transitionSeconds);
        view.Opened.Add([this, &view] { Note(view.Owner().Name() + " opened"); });
        view.Closed.Add([this, &view] { Note(view.Owner().Name() + " closed"); });
        return view;
    }
    // The object is handed to UntilRestart, so the caller must not delete it.
    template <class T>
    static T* Transition(float seconds) {
        T* const transition = &engine::UntilRestart(*new T);
        transition->Duration = seconds;
        return transition;
    }
    void Note(std::string what) { notes.push_back(std::move(what)); }
    // Empties the list as it gives it, so each call tells only what happened since the last one.
    std::vector<std::string> Notes() { return std::exchange(notes, {}); }

    engine::Ref<UIManager> manager;
    std::vector<std::string> notes;
};

class TestScreen : public UIScreen {
    COMPONENT_TYPE(TestScreen, UIScreen)
public:
    // Each holds the latest call's choice; false can also mean that there was no call yet.
    bool wasOpenedWithTransition = false, wasClosedWithTransition = false;
    void Open(bool useTransition, TransitionParams params = nullptr) override;
    void Close(bool useTransition, TransitionParams params = nullptr) override;
};
class TestPopup : public UIPopup {
    COMPONENT_TYPE(TestPopup, UIPopup)
};
class TestView : public UIView {
    COMPONENT_TYPE(TestView, UIView)
};

}  // namespace flumeway
