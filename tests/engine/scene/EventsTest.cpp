// Who hears an event, and for how long.
#include "tests/engine/scene/Seer.h"

namespace {

using EventsTest = SeerTest;

// In the first raise the first handler counts 1, takes itself out and adds a new one; the others
// count 10 and 1000. The one added meanwhile isn't called, so the sum is 1011.
TEST_F(EventsTest, EventsKeepTheListOfTheirRaise) {
    Event<int> event;
    Seer& seer = Make("s");
    int calls = 0;
    EventToken self, late;
    self = event.Add([&](int) {
        ++calls;
        event.Remove(self);
        late = event.Add([&](int) { calls += 100; });
    });
    event.Add([&](int) { calls += 10; });
    event.AddOwned(&seer, [&](int) { calls += 1000; });
    event.Raise(1);
    EXPECT_EQ(calls, 1011);
    Destroy(&seer.Owner());
    event.Raise(1);
    // The handler that removed itself and the one owned by the destroyed seer are gone. What is
    // left counts 10, and the one added during the first raise counts 100.
    EXPECT_EQ(calls, 1011 + 110);
    struct Listener {
        int heard = 0;
        void Hear(int value) { heard += value; }
    } listener;
    // Removing what was never added does nothing. Three adds and one matching removal leave two
    // entries, one on each side of the throwing handler, so heard is 2 only if Raise goes on after
    // an exception.
    event.Remove(&listener, &Listener::Hear);
    event.Add(&listener, &Listener::Hear);
    event.Remove(&listener, &Listener::Hear);
    event.Add(&listener, &Listener::Hear);
    const LogCapture log;
    event.Add([](int) { throw std::runtime_error("broken handler"); });
    event.Add(&listener, &Listener::Hear);
    event.Raise(1);
    EXPECT_EQ(listener.heard, 2);
    EXPECT_TRUE(log.Has("broken handler"));
    EXPECT_THROW(event.RaiseThrough(1), std::runtime_error);
}

class Listener : public Component {
    COMPONENT_TYPE(Listener, Component)
public:
    // Must be set before the object is activated, since OnEnable and OnDisable dereference it.
    Event<int>* event = nullptr;
    void Hear(int value) { See(Owner().Name() + " " + std::to_string(value)); }
    void HearAlways() { event->Add(this, &Listener::Hear); }
    void HearNoMore() { event->Remove(this, &Listener::Hear); }

protected:
    void OnEnable() override {
        // Added anew at each enabling and never removed here: Listen itself ends both handlers at
        // the next disabling. A raise of 3 notes 3 and 30.
        Listen(*event, &Listener::Hear);
        Listen(*event, [this](int value) { Hear(value * 10); });
    }
    // Raises from inside the hook, which shows who is still listening at that moment.
    void OnDisable() override { event->Raise(0); }
};
FIELDS(Listener)

TEST_F(EventsTest, WhatAComponentListensToEndsWithItsNextDisabling) {
    auto event = std::make_unique<Event<int>>();
    // The object stays inactive until its event is set, because activation runs OnEnable.
    const auto make = [&](const char* name) -> Listener& {
        SceneObject& object = SceneObject::CreateInactive(name);
        Listener& listener = object.AddComponent<Listener>();
        listener.event = event.get();
        object.SetActive(true);
        return listener;
    };
    Listener &a = make("a"), &b = make("b");
    event->Raise(1);
    a.SetEnabled(false);  // its own OnDisable is over before it hears
    a.SetEnabled(true);   // and joins behind the others
    event->Raise(2);
    // The two "b 0" come from a's OnDisable: b's handlers both hear 0, and 0 * 10 is 0 as well.
    EXPECT_THAT(seen, ElementsAre("a 1", "a 10", "b 1", "b 10", "b 0", "b 0", "b 2", "b 20", "a 2", "a 20"));

    a.HearAlways();
    const EventToken disabling = event->Add([&](int value) {
        if (value == 3) b.Owner().SetActive(false);
    });
    b.SetEnabled(false);
    b.SetEnabled(true);  // behind the handler that disables it
    seen.clear();
    event->Raise(3);  // a raise keeps its list, one that begins inside it doesn't
    // When 3 is raised the list is a's two, a's lasting one, the disabling handler, then b's two.
    // Disabling b raises 0 inside it, which only a's three note; then the outer raise still
    // reaches b.
    EXPECT_THAT(seen, ElementsAre("a 3", "a 30", "a 3", "a 0", "a 0", "a 0", "b 3", "b 30"));

    seen.clear();
    event->Remove(disabling);
    a.Owner().SetActive(false);
    event->Raise(4);
    a.HearNoMore();  // takes what still serves, not what is over
    event->Raise(5);
    EXPECT_THAT(seen, ElementsAre("a 0", "a 4"));

    b.Owner().SetActive(true);
    Destroy(&b.Owner());
    // Here a is inactive and has removed its lasting handler, b is destroyed, and the disabling
    // handler is removed.
    EXPECT_EQ(event->Count(), 0);
    a.Owner().SetActive(true);
    // A hundred listeners that came and went must leave no handler that would note a 6.
    for (int i = 0; i < 100; ++i) make("c").Owner().SetActive(false);
    seen.clear();
    event->Raise(6);
    EXPECT_THAT(seen, ElementsAre("a 6", "a 60"));
    Event<int> other;
    // OnDisable raises through this pointer, so it needs a living event, while the handlers of a
    // were added to the one freed next.
    a.event = &other;
    event = nullptr;
    a.Owner().SetActive(false);  // nothing to take leave from
}

}  // namespace
