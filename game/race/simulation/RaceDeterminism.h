// One clock and one source of chance for everything in a race. They depend on the level seed and on the physics
// steps taken, never on the frame rate. While no race world runs, the engine's time and chance answer instead.
#pragma once

#include "engine/async/Routine.h"
#include "engine/core/Event.h"

#include <vector>

namespace flumeway {

class CharController;
struct MinMaxPair;

class RaceDeterminism {
public:
    // Streams of chance: the draws of one never change those of another.
    static constexpr int RubberBandingStream = 1;
    static constexpr int InteractionsStream = 2;
    static constexpr int BotSpawnStream = 3;
    static constexpr int BoosterStream = 4;
    static constexpr int PowerUpStream = 5;
    static constexpr int GemStream = 6;
    static constexpr int BotSharkStream = 7;
    static constexpr int FirstRacerStream = 1000;            // racers have 1000, 1001, ... in order of registration
    static int StreamOf(engine::Ref<CharController> racer);  // 0 for a stranger

    static bool IsActive();
    static float Time();       // seconds since the race clock started
    static float FrameTime();  // with the part of a step that the frame lies beyond the last one
    static float DeltaTime();
    static void StartRaceClock();  // at the real start, after the countdown

    static engine::Event<>& RaceClockStarted();
    static engine::Event<>& StepStarted();  // before anything else of a physics step

    static float Value(int stream);  // in [0, 1)
    static float Range(int stream, float min, float max);
    static int Range(int stream, int min, int max);  // without max
    static float RandomValue(int stream, const MinMaxPair& range);
    template <class T>
    static void Shuffle(int stream, std::vector<T>& list) {
        const int count = int(list.size());
        for (int i = 0; i < count; ++i) std::swap(list[size_t(i)], list[size_t(Range(stream, i, count))]);
    }

    // Waits for routines: co_await RaceDeterminism::WaitUntilTime(t). Chance is drawn in the call, not at the start.
    static engine::FrameWait NextStep();
    static engine::Routine WaitUntilTime(float time);
    static engine::Routine WaitSeconds(
        float seconds);  // for all that touches a rider; what is only seen waits in frames
    static engine::Routine WaitRandomSeconds(int stream, float min, float max);
    static engine::Routine WaitRandomStepSeconds(int stream, float min, float max);

    // For the race bridge and the bots' brains alone.
    static void BeginRace(uint32_t seed);
    static void Tick();
    static void RegisterRacer(engine::Ref<CharController> racer);
    static uint32_t GetStream(int stream);
    static void SetStream(int stream, uint32_t state);
};

}  // namespace flumeway
