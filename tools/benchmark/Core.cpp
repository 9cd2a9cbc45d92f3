// The engine's core. Limits on the reference machine: Frame 20 us, CopyTemplate 20 us, RaiseEvent 1 us;
// WaitingRoutines as long as Frame with nothing in it.
#include "engine/async/Tween.h"
#include "engine/core/Event.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

class Mover : public Component {
    COMPONENT_TYPE(Mover, Component)
public:
    float speed = 1, way = 0;
    Ref<Mover> next;
    std::string label = "mover";
    Routine Sleep(double seconds) { co_await Seconds(seconds); }

protected:
    void OnFrame() override { way += speed; }
};
FIELDS(Mover, speed, way, next, label)

class Thing : public Component {
    COMPONENT_TYPE(Thing, Component)
};
FIELDS(Thing)

// One frame of 5,000 objects, of which 500 have a frame hook.
void Frame(benchmark::State& state) {
    Loop::Restart();
    for (int i = 0; i < 5000; ++i) {
        SceneObject& object = SceneObject::Create("object");
        if (i % 10 == 0) object.AddComponent<Mover>();
        else object.AddComponent<Thing>();
    }
    Loop::RunFrames(2, 0.016f);
    for (auto _ : state) Loop::RunFrame(0.016f);
    Loop::Restart();
}
BENCHMARK(Frame)->Unit(benchmark::kMicrosecond);

// A frame while that many routines wait for seconds that have not come.
void WaitingRoutines(benchmark::State& state) {
    Loop::Restart();
    Mover& mover = SceneObject::Create("host").AddComponent<Mover>();
    for (int i = 0; i < state.range(0); ++i) mover.StartRoutine(mover.Sleep(1e9 + i));
    Loop::RunFrames(2, 0.016f);
    for (auto _ : state) Loop::RunFrame(0.016f);
    Loop::Restart();
}
BENCHMARK(WaitingRoutines)->Arg(0)->Arg(10'000)->Unit(benchmark::kMicrosecond);

// Copying and destroying a tree of 20 objects with a component each.
void CopyTemplate(benchmark::State& state) {
    Loop::Restart();
    SceneObject& origin = SceneObject::CreateTemplate("origin");
    SceneObject* parent = &origin;
    for (int i = 0; i < 20; ++i) {
        if (i > 0) parent = &SceneObject::Create("child", i % 5 == 0 ? &origin : parent);
        Mover& mover = parent->AddComponent<Mover>();
        if (const auto above = parent->Parent()) mover.next = above->GetComponent<Mover>();
    }
    std::vector<SceneObject*> copies;
    for (auto _ : state) {
        copies.push_back(&Copy(origin));
        if (copies.size() < 100) continue;
        state.PauseTiming();
        for (SceneObject* const copy : copies) Destroy(copy);
        copies.clear();
        Loop::RunFrame(0.016f);
        state.ResumeTiming();
    }
    Loop::Restart();
}
BENCHMARK(CopyTemplate)->Unit(benchmark::kMicrosecond);

struct Listener {
    int heard = 0;
    void Hear(int value) { heard += value; }
};

void RaiseEvent(benchmark::State& state) {
    Event<int> event;
    std::vector<Listener> listeners(20);
    for (Listener& listener : listeners) event.Add(&listener, &Listener::Hear);
    for (auto _ : state) event.Raise(1);
    benchmark::DoNotOptimize(listeners.data());
}
BENCHMARK(RaiseEvent)->Unit(benchmark::kMicrosecond);

}  // namespace
