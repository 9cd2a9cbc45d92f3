// Plays the game from a file: a list of steps, each run to its end before the next begins.
//
//     [{"until": "screen MainMenu"}, {"tap": "PlayButton"}, {"until": "event RaceStarted", "within": 60},
//      {"press": [0.5, 0.3]}, {"drag": [0.8, 0.3], "seconds": 0.5}, {"release": true},
//      {"wait": 2}, {"picture": "race"}, {"print": "race"}, {"quit": true}]
//
// The first key is the kind of step. Places are parts of the screen from the lower left, or an interface object by
// name or path, which is waited for until nothing lies over it. Seconds are those of the frames, whatever the game
// does to its time. A step that fails ends the run with a message and an exit code. Rooms add their own steps,
// conditions and states when they start.
//
// A run that logs an error or an exception fails too, but for those that {"expect": "part of the text"} announces.
// With the path "-" steps come from the standard input, one a line, and each is answered with "ok" or "failed: why";
// a failed step does not end that run.
//
//     {"clock": -3600}  moves the date      {"background": 600}  the game is put away for so long      {"type": "Ann"}
//     {"link": "flumeway://slingshot"}  arrives from outside
#pragma once

#include "engine/async/Task.h"
#include "engine/core/Event.h"
#include "engine/core/Maths.h"
#include "engine/data/Json.h"

namespace engine {

class Script {
public:
    static void Run(const std::string& path);
    static bool IsRunning();

    // `step` is the whole object. The task fails by throwing std::runtime_error with what went wrong.
    // `takes` says what its own value and its further keys may be: "text|number within:number". Kinds are number, text,
    // boolean, list, object, and pair (of numbers). Anything else in a step is an error. Empty: nothing is checked.
    static void AddStep(std::string kind, std::function<Task<>(Json step)> run, std::string takes = "");
    // {"until": "name argument"}; asked once a frame.
    static void AddCondition(std::string name, std::function<bool(std::string_view argument)> holds);
    // {"until": "event name"}: raised since the step before began.
    template <class... Args>
    static void AddEvent(std::string name, Event<Args...>& event) {
        event.Add([name = std::move(name)](Args...) { Heard(name); });
    }
    // {"print": "name"}
    static void AddState(std::string name, std::function<std::string()> describe);

    static void AddCommonSteps();
    static Task<> TapAt(Vector2 place);  // in parts of the screen; for steps that tap
    // After the run: reports what was logged without being expected, and the other way round. False if there is any.
    static bool WasLogAsExpected();

private:
    static void Heard(const std::string& event);
};

}  // namespace engine
