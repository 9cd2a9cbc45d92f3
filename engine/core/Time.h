// The engine's clocks. Inside a physics step Now and Delta are those of the physics clock.
#pragma once

#include <cstdint>

namespace engine {

class Time {
public:
    static float Delta();  // of the frame, scaled; the fixed step inside a physics step
    static double Now();   // scaled seconds since the start; stands still at scale 0
    static float UnscaledDelta();
    static float SmoothDelta();  // the same, evened out over some ten frames: for telling how fluently the game runs
    static double UnscaledNow();
    static double PhysicsNow();
    static double RealNow();             // a stopwatch since the program's start, also within a frame
    static double ThreadMilliseconds();  // that this thread has worked: for measuring, while others may be busy
    static float FixedStep();            // 0.02 s unless changed; it may change in any frame
    static void SetFixedStep(float seconds);
    static float MaximumDelta();
    static void SetMaximumDelta(float seconds);  // a longer frame counts as this
    static int TargetFrameRate();                // frames a second at most; 0: as many as the display shows
    static void SetTargetFrameRate(int frames);
    static float Scale();  // the product of all factors asked for

    // Dates: ticks of 100 ns since year 1.
    static int64_t UtcTicks();
    static int64_t LocalOffsetTicks(int64_t utcTicks);

    // For tests and headless runs: the wall clock and the stopwatch move only with the frames.
    static void UseManualClock(int64_t utcTicks);
    static void MoveManualClock(double seconds);
    static void SetUtcForTests(int64_t utcTicks);

private:
    friend class Loop;
    friend class TimeFactor;
    static void AdvanceFrame(float realSeconds);
};

// The one way to slow, stop or quicken the game: ask for a factor, give it back by ending it.
// Nobody restores a remembered value; the product of all factors is what runs.
class TimeFactor {
public:
    TimeFactor() = default;                                   // asks for nothing
    explicit TimeFactor(float factor, bool stepToo = false);  // stepToo: the physics step shrinks with it
    TimeFactor(TimeFactor&& other) noexcept;
    TimeFactor& operator=(TimeFactor&& other) noexcept;
    ~TimeFactor() { End(); }
    void Set(float factor);
    void End();
    bool IsOn() const { return number != 0; }

private:
    int number = 0;
};

}  // namespace engine
