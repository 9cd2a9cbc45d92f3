#include "engine/system/Script.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Graphic.h"
#include "engine/picture/DebugPages.h"
#include "engine/picture/DrawingCost.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/system/Program.h"

#include <filesystem>
#include <fstream>
#include <sstream>

namespace engine {
namespace {

struct Known {
    std::map<std::string, std::function<Task<>(Json)>, std::less<>> steps;
    std::map<std::string, std::function<bool(std::string_view)>, std::less<>> conditions;
    std::map<std::string, std::function<std::string()>, std::less<>> states;
    std::map<std::string, int, std::less<>> heard, heardBefore,
        heardNow;  // events: all, at the last step's start, at this one's
    Vector2 pointer;
    bool isRunning = false;
};
Static<Known> known;

template <class Map>
const auto& Find(const Map& map, std::string_view name, std::string_view what) {
    const auto found = map.find(name);
    if (found != map.end()) return found->second;
    std::string all;
    for (const auto& [other, value] : map) all += " " + other;
    throw std::runtime_error(Format("there is no {0} '{1}'; there are:{2}", what, name, all));
}

// Where a finger would reach the object. It may still be coming, or lie under something: then `problem` says so.
Vector2 PlaceOf(const Json& json, std::string& problem) {
    problem.clear();
    if (json.IsArray()) return Vector2(json[0].AsSingle(), json[1].AsSingle()) * Screen::Size();
    const Ref<SceneObject> object = Scenes::FindObject(json.AsText());
    const RectTransform* const rectangle = object ? RectTransform::Of(*object) : nullptr;
    if (!rectangle) return problem = "the interface shows no such object", Vector2();
    const Vector2 place = rectangle->LocalToScreen(rectangle->GetRect().Center());
    const Ref<Graphic> front = EventSystem::FrontAt(place);
    if (!Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(place))
        problem = "it lies outside the screen";
    else if (!front) problem = "it takes no touches";
    else if (!front->Owner().IsBelow(*object)) problem = "'" + front->Owner().Name() + "' lies over it";
    return place;
}

Task<> MoveTo(Json step) {  // the pointer, to the place that the step names, as soon as it can be touched
    const Json& place = step[0];
    const double limit = Time::UnscaledNow() + step["within"].AsNumber(10);
    for (;;) {
        std::string problem;
        const Vector2 found = PlaceOf(place, problem);
        if (problem.empty()) {
            known->pointer = found;
            break;
        }
        if (Time::UnscaledNow() > limit) throw std::runtime_error(problem);
        co_await NextFrame();
    }
}

Task<> WaitSeconds(Json step) { co_await UnscaledSeconds(step["wait"].AsNumber()); }

Task<> UntilHolds(Json step) {
    const std::string text = step["until"].AsText();
    const size_t space = text.find(' ');
    const auto holds = Find(known->conditions, text.substr(0, space), "condition");
    const std::string argument = space == std::string::npos ? "" : text.substr(space + 1);
    const double limit = Time::UnscaledNow() + step["within"].AsNumber(30);
    while (!holds(argument)) {
        if (Time::UnscaledNow() > limit) throw std::runtime_error("it did not come in time");
        co_await NextFrame();
    }
}

Task<> Press(Json step) {
    co_await MoveTo(step);
    Input::Press(known->pointer);
    co_await NextFrame();
}
Task<> Drag(Json step) {
    const Vector2 from = known->pointer;
    co_await MoveTo(step);
    const Vector2 to = known->pointer;
    const double start = Time::UnscaledNow(), seconds = step["seconds"].AsNumber(0.3);
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        part = seconds > 0 ? Clamp01(float((Time::UnscaledNow() - start) / seconds)) : 1.0f;
        known->pointer = Lerp(from, to, part);
        Input::Move(known->pointer);
    }
    co_await NextFrame();
}
Task<> Release(Json) {
    Input::Release();
    co_await NextFrame();
}
Task<> Tap(Json step) {
    co_await MoveTo(step);
    Input::Press(known->pointer);
    co_await NextFrame();
    Input::Release();
    co_await NextFrame();
    co_await NextFrame();  // what it caused has begun
}

Task<> Picture(Json step) {
    if (!Window::IsOpen())
        throw std::runtime_error("nothing is drawn in this run; use --offscreen instead of --headless");
    const std::string& folder = Program::Options().pictures;
    std::filesystem::create_directories(folder);
    Window::SavePicture(folder + "/" + step["picture"].AsText() + ".png");
    co_await NextFrame();
}

Task<> Print(Json step) {
    std::printf("%s\n", Find(known->states, step["print"].AsText(), "state")().c_str());
    std::fflush(stdout);
    co_return;
}
Task<> Measure(Json step) {  // how dear the picture is: {"measure": "menu", "drawings": 60}
    DrawingCost::Measure(int(step["drawings"].AsInteger(60)),
                         [name = step["measure"].AsText()](const DrawingCost& cost) {
                             std::printf("%s: %s\n", name.c_str(), cost.ToText().c_str());
                             std::fflush(stdout);
                         });
    co_await NextFrame();
}
Task<> Quit(Json) {
    Loop::RequestQuit();
    co_await NextFrame();
}

Task<> RunSteps(std::string path, Json steps) {
    for (size_t i = 0; i < steps.Size(); ++i) {
        const Json& step = steps[i];
        known->heardBefore = std::exchange(known->heardNow, known->heard);
        std::string problem;
        try {
            if (!step.IsObject() || step.Size() == 0)
                throw std::runtime_error("a step is an object: {\"tap\": \"PlayButton\"}");
            const auto run = Find(known->steps, step.Keys()[0], "step");
            const Task<> task = run(step);
            co_await task;
        } catch (const std::exception& error) { problem = error.what(); }
        if (problem.empty()) continue;
        Log::Error("{0}:{1}: {2}: {3}", path, step.Line(), step.ToText(), problem);
        Program::Fail();
        break;
    }
    known->isRunning = false;
    if (!Program::Options().HasRealClock()) Loop::RequestQuit();  // nobody else would end it
}

}  // namespace

void Script::AddStep(std::string kind, std::function<Task<>(Json)> run) {
    known->steps[std::move(kind)] = std::move(run);
}
void Script::AddCondition(std::string name, std::function<bool(std::string_view)> holds) {
    known->conditions[std::move(name)] = std::move(holds);
}
void Script::AddState(std::string name, std::function<std::string()> describe) {
    known->states[std::move(name)] = std::move(describe);
}
void Script::Heard(const std::string& event) { ++known->heard[event]; }
bool Script::IsRunning() { return known->isRunning; }

void Script::AddCommonSteps() {
    AddStep("wait", WaitSeconds);
    AddStep("until", UntilHolds);
    AddStep("press", Press);
    AddStep("drag", Drag);
    AddStep("release", Release);
    AddStep("tap", Tap);
    AddStep("picture", Picture);
    AddStep("print", Print);
    AddStep("measure", Measure);
    AddStep("quit", Quit);
    AddStep("window", [](Json step) -> Task<> {  // [width, height] in pixels
        Window::Resize(int(step["window"][0].AsInteger(540)), int(step["window"][1].AsInteger(960)));
        co_await NextFrame();
    });
    AddStep("pages", [](Json step) -> Task<> {  // the debug pages: true, or the name of an object to select
        DebugPages::Show(step["pages"].AsBoolean(true));
        if (step["pages"].IsText()) DebugPages::Select(Scenes::FindObject(step["pages"].AsText()));
        co_await NextFrame();
    });
    AddStep("log", [](Json step) -> Task<> {  // true: also says each sound and vibration as it begins
        Log::SetLevel(step["log"].AsBoolean(true) ? LogLevel::Debug : LogLevel::Info);
        co_return;
    });
    AddCondition("object", [](std::string_view path) { return bool(Scenes::FindObject(path)); });
    AddCondition("scene", [](std::string_view name) { return Scenes::Find(name) != nullptr; });
    AddCondition("event", [](std::string_view name) {
        const auto count = [=](const auto& events) {
            const auto found = events.find(name);
            return found == events.end() ? 0 : found->second;
        };
        return count(known->heard) > count(known->heardBefore);
    });
    AddState("memory", [] {  // what runs that never end must not raise
        int objects = 0;
        const std::function<void(const SceneObject&)> count = [&](const SceneObject& object) {
            ++objects;
            for (const SceneObject* const child : object.Children()) count(*child);
        };
        for (const Scene* const scene : Scenes::All())
            for (const SceneObject* const root : scene->Roots()) count(*root);
        long pages = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> pages >> resident;
        return Format("{0} scene objects, {1} MB", objects, resident * 4096 / 1000000);
    });
    AddState("objects", [] {
        std::string text;
        for (const Scene* const scene : Scenes::All())
            for (const SceneObject* const root : scene->Roots())
                text += Format("{0}/{1}{2}\n", scene->Name(), root->Name(), root->IsActive() ? "" : " (inactive)");
        return text;
    });
}

void Script::Run(const std::string& path) {
    std::ifstream in(path);
    std::ostringstream text;
    text << in.rdbuf();
    try {
        if (!in) throw std::runtime_error("cannot be read");
        Json steps = Json::Parse(text.str());
        if (!steps.IsArray()) throw std::runtime_error("a script is a list of steps");
        known->isRunning = true;
        RunSteps(path, std::move(steps));
    } catch (const std::exception& error) {
        Log::Error("{0}: {1}", path, error.what());
        Program::Fail();
    }
}

}  // namespace engine
