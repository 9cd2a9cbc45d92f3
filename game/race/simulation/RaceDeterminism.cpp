/*
 * Supplies race code with time and chance that repeat for the same seed, steps and order of draws
 * within a stream. BeginRace sets the seed and forgets streams and racers, racers then register,
 * and Tick advances the clock once per physics step. StartRaceClock sets time back to zero but
 * keeps streams and racers; both starts raise the same event, so its listeners can run more than
 * once per race.
 */
#include "game/race/simulation/RaceDeterminism.h"

#include "engine/core/Profiler.h"
#include "engine/core/Random.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "game/foundation/MinMaxPair.h"
#include "game/foundation/motion/WaitForSecondsCache.h"
#include "game/race/simulation/RaceSimulationWorld.h"

#include <bit>
#include <map>

namespace flumeway {

namespace {

// Race time goes on evenly when the length of a step changes: it is counted from the last change.
struct Clock {
    int ticks = 0;
    float rebasedTime = 0;
    int rebasedTicks = 0;
    float stepLength = 0.02f;

    // After 100 steps of 0.02 the time is 2.0; if steps then shrink to 0.01, tick 150 gives 2.0 +
    // 0.01 * 50 = 2.5, whereas multiplying all ticks by the new length would make time jump back.
    float Time() const { return rebasedTime + stepLength * float(ticks - rebasedTicks); }
};

struct State {
    uint32_t seed = 1;
    std::map<int, uint32_t> streams;  // those that were drawn from
    std::vector<engine::Ref<CharController>::Key> racers;
    Clock clock;
    engine::Event<> clockStarted, stepStarted;
};
engine::Static<State> state;

// Zero would map to zero for ever, which is why a zero seed or a zero first value is replaced by
// 1.
uint32_t Next(uint32_t x) {
    x ^= x << 13;
    x ^= x >> 17;
    x ^= x << 5;
    return x;
}

uint32_t Draw(int stream) {
    const uint32_t value = RaceDeterminism::GetStream(stream);
    RaceDeterminism::SetStream(stream, Next(value));
    return value;
}

engine::Routine WaitOutsideRaces(engine::ClockWait wait) { co_await wait; }

}  // namespace

bool RaceDeterminism::IsActive() { return RaceSimulationWorld::IsRunning(); }
float RaceDeterminism::Time() { return IsActive() ? state->clock.Time() : float(engine::Time::Now()); }
float RaceDeterminism::DeltaTime() { return IsActive() ? engine::Time::FixedStep() : engine::Time::Delta(); }

float RaceDeterminism::FrameTime() {
    if (!IsActive()) return float(engine::Time::Now());
    const float beyond = float(engine::Time::Now() - engine::Time::PhysicsNow());
    // The clamp keeps a late frame from running more than one step ahead of the race clock.
    return Time() + engine::Clamp(beyond, 0.0f, engine::Time::FixedStep());
}

engine::Event<>& RaceDeterminism::RaceClockStarted() { return state->clockStarted; }
engine::Event<>& RaceDeterminism::StepStarted() { return state->stepStarted; }

void RaceDeterminism::StartRaceClock() {
    if (!IsActive()) return;
    state->clock = {.stepLength = engine::Time::FixedStep()};
    state->clockStarted.Raise();
}

void RaceDeterminism::BeginRace(uint32_t seed) {
    state->seed = seed ? seed : 1;
    state->streams.clear();
    state->racers.clear();
    state->clock = {.stepLength = engine::Time::FixedStep()};
    state->clockStarted.Raise();
}

void RaceDeterminism::Tick() {
    static engine::ProfilerMarker marker("DotsRace.StepStarted");
    Clock& clock = state->clock;
    // The clock is rebased before the tick is counted, so the coming step already has the new
    // length. Listeners of StepStarted see the advanced time.
    if (const float step = engine::Time::FixedStep(); step != clock.stepLength)
        clock = {.ticks = clock.ticks, .rebasedTime = clock.Time(), .rebasedTicks = clock.ticks, .stepLength = step};
    ++clock.ticks;
    const engine::ProfilerMarker::Scope scope(marker);
    state->stepStarted.Raise();
}

void RaceDeterminism::RegisterRacer(engine::Ref<CharController> racer) {
    // A second registration is ignored, since a racer's place in the list fixes its stream.
    if (racer && StreamOf(racer) == 0) state->racers.push_back(racer.GetKey());
}

int RaceDeterminism::StreamOf(engine::Ref<CharController> racer) {
    const auto& racers = state->racers;
    const auto found = std::find(racers.begin(), racers.end(), racer.GetKey());
    return racer && found != racers.end() ? FirstRacerStream + int(found - racers.begin()) : 0;
}

// Only looks: a stream not yet drawn from gets its first value from the seed and its number, and
// nothing is stored until SetStream.
uint32_t RaceDeterminism::GetStream(int stream) {
    const auto known = state->streams.find(stream);
    if (known != state->streams.end()) return known->second;
    const uint32_t first = state->seed * 0x4473BBB1u + uint32_t(stream) * 0xCBA11D5Fu + 0x685835CFu;
    return Next(first ? first : 1);
}
void RaceDeterminism::SetStream(int stream, uint32_t value) { state->streams[stream] = value; }

float RaceDeterminism::Value(int stream) {
    // The top 23 bits become the fraction of a float in [1, 2), and 1 is taken off: a draw of
    // 0x80000000 gives 1.5 - 1 = 0.5.
    return IsActive() ? std::bit_cast<float>(0x3F800000u | Draw(stream) >> 9) - 1 : engine::Random::Value();
}

float RaceDeterminism::Range(int stream, float min, float max) {
    if (!IsActive()) return engine::Random::Range(min, max);
    const float low = engine::Min(min, max), high = engine::Max(min, max);
    return low + (high - low) * Value(stream);
}

float RaceDeterminism::RandomValue(int stream, const MinMaxPair& range) {
    return IsActive() ? Range(stream, range.Min, range.Max) : range.RandomValue();
}

int RaceDeterminism::Range(int stream, int min, int max) {
    if (!IsActive()) return engine::Random::Range(min, max);
    // An empty range returns without a draw, so the stream does not advance.
    if (min >= max) return min;
    // Scales the draw by the width and keeps the upper 32 bits: 0x80000000 with a range of 0 to 10
    // gives 5. Unsigned arithmetic keeps wide ranges from overflowing.
    return int(uint32_t(min) + uint32_t(uint64_t(Draw(stream)) * (uint32_t(max) - uint32_t(min)) >> 32));
}

engine::FrameWait RaceDeterminism::NextStep() { return IsActive() ? engine::NextPhysicsStep() : engine::NextFrame(); }

engine::Routine RaceDeterminism::WaitUntilTime(float time) {
    while (Time() < time) co_await NextStep();
}

engine::Routine RaceDeterminism::WaitSeconds(float seconds) {
    // Adds up steps instead of aiming at a clock time, so a restart of the race clock does not
    // stretch the wait as it would in WaitUntilTime.
    for (float waited = 0; waited < seconds; waited += DeltaTime()) co_await NextStep();
}

engine::Routine RaceDeterminism::WaitRandomSeconds(int stream, float min, float max) {
    if (!IsActive()) return WaitOutsideRaces(WaitForSecondsCache::GetRandom(min, max));
    return WaitUntilTime(Time() + Range(stream, min, max));
}

engine::Routine RaceDeterminism::WaitRandomStepSeconds(int stream, float min, float max) {
    if (!IsActive()) return WaitOutsideRaces(WaitForSecondsCache::GetRandom(min, max));
    return WaitSeconds(Range(stream, min, max));
}

}  // namespace flumeway
