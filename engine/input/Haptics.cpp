/*
 * Plays vibration patterns on the first haptic device that can rumble. Play() stores the steps in
 * the shared pattern and begins the first one at once; RunFrame(), attached to the loop, counts
 * the time down and begins those that follow. Without a device the pattern is timed and counted
 * all the same, but nothing is sent.
 */
#include "engine/input/Haptics.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"

#include <SDL2/SDL.h>

namespace engine {
namespace {

struct Pattern {
    bool isAttached = false;  // to the frame
    std::vector<VibrationStep> steps;
    size_t next = 0;      // first step that has not begun
    float untilNext = 0;  // milliseconds
    int playedCount = 0;
};
Static<Pattern> pattern;

SDL_Haptic* device = nullptr;  // belongs to the process, not to a run of the game

void BeginDueSteps() {
    // Adding to untilNext keeps the time a frame overshot. After a step of 30 ms and a frame of 50
    // it stands at -20, so a next step of 100 ms leaves 80. Several short steps may fall due in
    // one frame, hence the loop.
    while (pattern->next < pattern->steps.size() && pattern->untilNext <= 0) {
        const VibrationStep& step = pattern->steps[pattern->next++];
        pattern->untilNext += float(step.milliseconds);
        if (device && step.amplitude > 0 && step.milliseconds > 0)
            SDL_HapticRumblePlay(device, float(step.amplitude) / 255.0f, uint32_t(step.milliseconds));
    }
}

void RunFrame() {
    if (pattern->next >= pattern->steps.size()) return;
    pattern->untilNext -= Time::UnscaledDelta() * 1000;
    BeginDueSteps();
}

}  // namespace

void Haptics::OpenDevice() {
    if (device || SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0) return;
    for (int i = 0; i < SDL_NumHaptics() && !device; ++i) {
        device = SDL_HapticOpen(i);
        // A device that opens but cannot rumble is closed again, and the search goes on.
        if (device && SDL_HapticRumbleInit(device) != 0) {
            SDL_HapticClose(device);
            device = nullptr;
        }
    }
    if (!device) SDL_QuitSubSystem(SDL_INIT_HAPTIC);
}

void Haptics::CloseDevice() {
    if (!device) return;
    SDL_HapticClose(device);
    device = nullptr;
    SDL_QuitSubSystem(SDL_INIT_HAPTIC);
}

bool Haptics::HasDevice() { return device != nullptr; }

void Haptics::Play(std::span<const VibrationStep> steps) {
    if (steps.empty()) return;
    Stop();
    // Attached once only; a second RunFrame would make time pass twice as fast.
    if (!pattern->isAttached) Loop::Ended().Add(&RunFrame);
    pattern->isAttached = true;
    pattern->steps.assign(steps.begin(), steps.end());
    pattern->next = 0;
    pattern->untilNext = 0;
    ++pattern->playedCount;
    Log::Debug("Vibration: {0} ms at {1}, {2} steps", steps.back().milliseconds, steps.back().amplitude, steps.size());
    BeginDueSteps();
}

void Haptics::Play(int milliseconds, int amplitude) {
    const VibrationStep step{milliseconds, amplitude};
    Play({&step, 1});
}

void Haptics::Stop() {
    // Moves past the end and keeps the steps, which LastPlayed() still returns.
    pattern->next = pattern->steps.size();
    if (device) SDL_HapticRumbleStop(device);
}

int Haptics::PlayedCount() { return pattern->playedCount; }
std::span<const VibrationStep> Haptics::LastPlayed() { return pattern->steps; }

}  // namespace engine
