/*
 * Keeps the frame, physics, real and calendar clocks in one record that goes back to its first
 * values with the other statics. AdvanceFrame moves the frame clocks; the physics clock follows in
 * whole steps, and PhysicsIsDue tells whether another one fits. The time scale is not stored: it
 * is the product of a list of numbered factors, which TimeFactor handles add, change and remove.
 * Once the manual clock is on, RealNow and UtcTicks read stored values instead of the system's.
 */
#include "engine/core/Time.h"

#include "engine/core/Maths.h"
#include "engine/core/Static.h"
#include "engine/scene/Loop.h"

#include <chrono>
#include <ctime>
#include <vector>

namespace engine {
namespace {

constexpr int64_t TicksPerSecond = 10'000'000;
constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000;

struct Factor {
    int number;
    float value;
    bool stepToo;
};

struct Clocks {
    double now = 0, unscaledNow = 0, physicsNow = 0;
    float delta = 0, unscaledDelta = 0, smoothDelta = 0, step = 0.02f, maximumDelta = 1.0f / 3;
    int targetFrameRate = 0;
    bool manual = false;
    double manualReal = 0;
    int64_t manualUtc = 0, utcOffset = 0;
    std::vector<Factor> factors;
    int lastFactor = 0;
};
Static<Clocks> clocks;

// Outside Clocks, so a reset of the statics does not restart the stopwatch.
const auto programStart = std::chrono::steady_clock::now();

}  // namespace

float Time::Delta() { return Loop::IsInPhysicsStep() ? FixedStep() : clocks->delta; }
double Time::Now() { return Loop::IsInPhysicsStep() ? clocks->physicsNow : clocks->now; }
float Time::UnscaledDelta() { return clocks->unscaledDelta; }
float Time::SmoothDelta() { return clocks->smoothDelta; }
double Time::UnscaledNow() { return clocks->unscaledNow; }
double Time::PhysicsNow() { return clocks->physicsNow; }
void Time::SetFixedStep(float seconds) {
    if (seconds > 0) clocks->step = seconds;
}
float Time::MaximumDelta() { return clocks->maximumDelta; }
void Time::SetMaximumDelta(float seconds) {
    if (seconds > 0) clocks->maximumDelta = seconds;
}

int Time::TargetFrameRate() { return clocks->targetFrameRate; }
void Time::SetTargetFrameRate(int frames) { clocks->targetFrameRate = Max(frames, 0); }

float Time::FixedStep() {
    float step = clocks->step;
    for (const Factor& factor : clocks->factors)
        if (factor.stepToo && factor.value > 0) step *= factor.value;
    return step;
}

float Time::Scale() {
    float scale = 1;
    for (const Factor& factor : clocks->factors) scale *= factor.value;
    return scale;
}

double Time::RealNow() {
    if (clocks->manual) return clocks->manualReal;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - programStart).count();
}

double Time::ThreadMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

void Time::AdvanceFrame(float realSeconds) {
    if (clocks->manual) MoveManualClock(realSeconds);
    clocks->unscaledDelta = realSeconds;
    // The first frame is taken whole, later ones by a tenth of the difference: from 0.020, a frame
    // of 0.030 leads to 0.021.
    clocks->smoothDelta += (realSeconds - clocks->smoothDelta) * (clocks->smoothDelta > 0 ? 0.1f : 1.0f);
    clocks->unscaledNow += double(realSeconds);
    // The cap comes before the scale: a frame of 1 s at scale 0.5 counts as 1/3 s and moves the
    // game by about 0.167 s.
    clocks->delta = Min(realSeconds, clocks->maximumDelta) * Scale();
    clocks->now += double(clocks->delta);
}

int64_t Time::UtcTicks() {
    if (clocks->manual) return clocks->manualUtc;
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TicksPerSecond>>;
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return UnixEpochTicks + std::chrono::duration_cast<Ticks>(sinceEpoch).count() + clocks->utcOffset;
}

int64_t Time::LocalOffsetTicks(int64_t utcTicks) {
    const time_t seconds = time_t((utcTicks - UnixEpochTicks) / TicksPerSecond);
    tm local{};
    return localtime_r(&seconds, &local) ? int64_t(local.tm_gmtoff) * TicksPerSecond : 0;
}

void Time::UseManualClock(int64_t utcTicks) {
    clocks->manual = true;
    clocks->manualUtc = utcTicks;
}
void Time::MoveManualClock(double seconds) {
    clocks->manualReal += seconds;
    clocks->manualUtc += int64_t(seconds * double(TicksPerSecond));
}
// UtcTicks already contains the present offset, so the difference is added to it; a second call
// then lands on its time too, and the clock runs on from there.
void Time::SetUtcForTests(int64_t utcTicks) {
    if (clocks->manual) clocks->manualUtc = utcTicks;
    else clocks->utcOffset += utcTicks - UtcTicks();
}

// The physics clock moves by whole steps; Loop runs them.
float AdvancePhysicsClock() {
    const float step = Time::FixedStep();
    clocks->physicsNow += double(step);
    return step;
}
bool PhysicsIsDue() {
    // The small allowance keeps rounding in the two sums from putting off a step that ends exactly
    // at the frame's time.
    return Time::Scale() > 0 && clocks->physicsNow + double(Time::FixedStep()) <= clocks->now + 1e-9;
}

// Numbers start at 1, which leaves 0 for a handle without a factor: Set and End then find nothing
// to do.
TimeFactor::TimeFactor(float factor, bool stepToo) : number(++clocks->lastFactor) {
    clocks->factors.push_back({number, factor, stepToo});
}
// The emptied handle keeps 0, so its destructor does not end the factor that has moved on.
TimeFactor::TimeFactor(TimeFactor&& other) noexcept : number(std::exchange(other.number, 0)) {}
TimeFactor& TimeFactor::operator=(TimeFactor&& other) noexcept {
    End();
    number = std::exchange(other.number, 0);
    return *this;
}
void TimeFactor::Set(float factor) {
    for (Factor& entry : clocks->factors)
        if (entry.number == number) entry.value = factor;
}
void TimeFactor::End() {
    if (number) std::erase_if(clocks->factors, [this](const Factor& entry) { return entry.number == number; });
    number = 0;
}

}  // namespace engine
