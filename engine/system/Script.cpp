#include "engine/system/Script.h"

#include "engine/core/DateTime.h"
#include "engine/core/Memory.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Graphic.h"
#include "engine/picture/DebugPages.h"
#include "engine/picture/DrawingCost.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/system/DeepLinks.h"
#include "engine/system/Program.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include <poll.h>

namespace engine {
namespace {

struct StepKind {
    std::function<Task<>(Json)> run;
    std::string takes;
};

struct Known {
    std::map<std::string, StepKind, std::less<>> steps;
    std::map<std::string, std::function<bool(std::string_view)>, std::less<>> conditions;
    std::map<std::string, std::function<std::string()>, std::less<>> states;
    std::map<std::string, int, std::less<>> heard, heardBefore,
        heardNow;  // events: all, at the last step's start, at this one's
    Vector2 pointer;
    bool isRunning = false;
};
Static<Known> known;
std::vector<std::string> expectedErrors;  // they outlive the statics: quitting may log too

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
    else if (!EventSystem::TakesPresses(front->Owner())) problem = "it takes no presses yet";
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
Task<> TapPointer() {
    Input::Press(known->pointer);
    co_await NextFrame();
    Input::Release();
    co_await NextFrame();
    co_await NextFrame();  // what it caused has begun
}
Task<> Tap(Json step) {
    co_await MoveTo(step);
    co_await TapPointer();
}
Task<> TypeText(Json step) {
    Input::Type(step["type"].AsText());
    co_await NextFrame();
    co_await NextFrame();
}

void MoveDate(double seconds) { Time::SetUtcForTests((DateTime::UtcNow() + TimeSpan::FromSeconds(seconds)).ticks); }
Task<> MoveClock(Json step) {
    MoveDate(step["clock"].AsNumber());
    co_await NextFrame();
}
Task<> PutAway(Json step) {  // no frame runs in the background
    const double seconds = step["background"].AsNumber();
    if (seconds < 0) throw std::runtime_error("it takes no less than 0 seconds");
    Input::LoseFocus();
    Loop::NotifyFocus(false);
    Loop::NotifyPause(true);
    Preferences::SaveNow();
    if (Program::Options().HasRealClock()) MoveDate(seconds);
    else Time::MoveManualClock(seconds);
    Loop::NotifyPause(false);
    Loop::NotifyFocus(true);
    co_await NextFrame();
}
Task<> FollowLink(Json step) {
    DeepLinks::Activated.Raise(step["link"].AsText());
    co_await NextFrame();
}
Task<> Expect(Json step) {
    expectedErrors.push_back(step["expect"].AsText());
    co_return;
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
Task<> Resize(Json step) {  // [width, height] in pixels
    Window::Resize(int(step["window"][0].AsInteger()), int(step["window"][1].AsInteger()));
    co_await NextFrame();
}
Task<> ShowPages(Json step) {  // the debug pages: true, or the name of an object to select
    DebugPages::Show(step["pages"].AsBoolean(true));
    if (step["pages"].IsText()) DebugPages::Select(Scenes::FindObject(step["pages"].AsText()));
    co_await NextFrame();
}
Task<> LogAll(Json step) {  // true: also says each sound and vibration as it begins
    Log::SetLevel(step["log"].AsBoolean() ? LogLevel::Debug : LogLevel::Info);
    co_return;
}
Task<> Quit(Json) {
    Loop::RequestQuit();
    co_return;
}

bool IsOfKinds(const Json& value, std::string_view kinds) {  // "text|number"
    const auto allows = [=](std::string_view kind) { return kinds.find(kind) != std::string_view::npos; };
    if (value.IsArray())
        return allows("list") || (allows("pair") && value.Size() == 2 && value[0].IsNumber() && value[1].IsNumber());
    return (value.IsNumber() && allows("number")) || (value.IsText() && allows("text")) ||
           (value.IsBoolean() && allows("boolean")) || (value.IsObject() && allows("object"));
}

void CheckArguments(const Json& step, const std::string& takes) {
    if (takes.empty()) return;
    for (size_t i = 0; i < step.Size(); ++i) {
        const std::string& key = step.Keys()[i];
        size_t start = 0;
        if (i > 0) {
            start = takes.find(" " + key + ":");
            if (start == std::string::npos) throw std::runtime_error(Format("it takes no '{0}', but: {1}", key, takes));
            start += key.size() + 2;
        }
        const std::string kinds = takes.substr(start, takes.find(' ', start) - start);
        if (!IsOfKinds(step[i], kinds)) throw std::runtime_error(Format("'{0}' must be {1}", key, kinds));
    }
}

constexpr double LongestStepSeconds = 3600;  // beyond what the step itself allows
Task<> WaitAtMost(double seconds, CancelToken) { co_await UnscaledSeconds(seconds); }

Task<std::string> RunStep(Json step) {  // what went wrong, or nothing
    known->heardBefore = std::exchange(known->heardNow, known->heard);
    std::string problem;
    try {
        if (!step.IsObject() || step.Size() == 0)
            throw std::runtime_error("a step is an object: {\"tap\": \"PlayButton\"}");
        const StepKind kind = Find(known->steps, step.Keys()[0], "step");
        CheckArguments(step, kind.takes);
        const Task<> task = kind.run(step);
        CancelSource patience;
        const double limit = LongestStepSeconds + step["wait"].AsNumber() + step["within"].AsNumber();
        const Task<int> first = First(task, WaitAtMost(limit, patience.Token()));
        const int ended = co_await first;
        patience.Cancel();
        if (ended != 0) throw std::runtime_error("it never ended");
        co_await task;
    } catch (const std::exception& error) { problem = error.what(); }
    co_return problem;
}

void EndScript() {
    known->isRunning = false;
    if (!Program::Options().HasRealClock()) Loop::RequestQuit();  // nobody else would end it
}

Task<> RunSteps(std::string path, Json steps) {
    const bool followsAnother = Loop::QuitRequested();  // whose end has asked for that
    for (const Json& step : steps.Elements()) {
        if (Loop::QuitRequested() && !followsAnother) break;
        const Task<std::string> run = RunStep(step);
        const std::string problem = co_await run;
        if (problem.empty()) continue;
        Log::Error("{0}:{1}: {2}: {3}", path, step.Line(), step.ToText(), problem);
        Program::Fail();
        break;
    }
    EndScript();
}

// Without a real clock the game stands still until the next line comes; with one it goes on meanwhile.
bool MayReadLine() {
    pollfd input{.fd = 0, .events = POLLIN};
    return !Program::Options().HasRealClock() || poll(&input, 1, 0) > 0;
}

Task<> RunTypedSteps() {
    std::setvbuf(stdin, nullptr, _IONBF, 0);  // what waits in a buffer would not be seen by poll
    for (std::string line; !Loop::QuitRequested();) {
        while (!MayReadLine()) co_await NextFrame();
        if (!std::getline(std::cin, line)) break;
        std::string problem;
        Json step;
        try {
            step = Json::Parse(line);
        } catch (const JsonError& error) { problem = error.what(); }
        if (problem.empty()) {
            const Task<std::string> run = RunStep(step);
            problem = co_await run;
        }
        std::ranges::replace(problem, '\n', ' ');
        std::printf("%s%s\n", problem.empty() ? "ok" : "failed: ", problem.c_str());
        std::fflush(stdout);
    }
    EndScript();
}

}  // namespace

void Script::AddStep(std::string kind, std::function<Task<>(Json)> run, std::string takes) {
    known->steps[std::move(kind)] = {std::move(run), std::move(takes)};
}
Task<> Script::TapAt(Vector2 place) {
    known->pointer = place * Screen::Size();
    return TapPointer();
}

bool Script::WasLogAsExpected() {
    const std::vector<std::string> expected = std::exchange(expectedErrors, {});
    const Log::Faults faults = Log::TakeFaults();
    int problems = faults.count - int(faults.first.size());
    const auto report = [&](const char* what, const std::string& text) {
        if (++problems <= 3) std::fprintf(stderr, "The run fails: %s: %s\n", what, text.c_str());
    };
    const auto has = [](const std::string& text, const std::string& part) { return text.find(part) != text.npos; };
    for (const std::string& text : faults.first)
        if (std::ranges::none_of(expected, [&](const std::string& part) { return has(text, part); }))
            report("it logged", text);
    for (const std::string& part : expected)
        if (std::ranges::none_of(faults.first, [&](const std::string& text) { return has(text, part); }))
            report("it expected, but did not log", part);
    if (problems > 3) std::fprintf(stderr, "The run fails: it logged %d errors\n", faults.count);
    return problems == 0;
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
    AddStep("wait", WaitSeconds, "number");
    AddStep("until", UntilHolds, "text within:number");
    AddStep("press", Press, "text|pair within:number");
    AddStep("drag", Drag, "text|pair within:number seconds:number");
    AddStep("release", Release, "boolean");
    AddStep("tap", Tap, "text|pair within:number");
    AddStep("type", TypeText, "text");
    AddStep("clock", MoveClock, "number");
    AddStep("background", PutAway, "number");
    AddStep("link", FollowLink, "text");
    AddStep("expect", Expect, "text");
    AddStep("picture", Picture, "text");
    AddStep("print", Print, "text");
    AddStep("measure", Measure, "text drawings:number");
    AddStep("quit", Quit, "boolean");
    AddStep("window", Resize, "pair");
    AddStep("pages", ShowPages, "boolean|text");
    AddStep("log", LogAll, "boolean");
    AddCondition("object", [](std::string_view path) { return bool(Scenes::FindObject(path)); });
    AddCondition("scene", [](std::string_view name) { return Scenes::Find(name) != nullptr; });
    AddCondition("written", [](std::string_view) { return Preferences::AwaitWriting(); });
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
        return Json::Object({{"heap", HeapInUse()}, {"resident", int64_t(resident) * 4096}, {"objects", objects}})
            .ToText();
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
    if (path == "-") {
        known->isRunning = true;
        RunTypedSteps();
        return;
    }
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
