/*
 * Samples frame times during a race and writes the experiment's keys into the context of its
 * events. The sampler collects while its window is open, and Close turns the samples into two
 * rates. A rate that couldn't be had is -1, which AddRaceFinish leaves out.
 */
#include "game/meta/cups/skyline/SkylineCupAnalytics.h"

#include "engine/core/Time.h"
#include "game/race/flow/phases/GameManager.h"

#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(SkylineFrameSampler)

void SkylineCupAnalytics::AddRaceStart(const SkylineRaceState& state, Json& abContext) {
    if (state.IsReported) AddCommon(state, abContext);
}

void SkylineCupAnalytics::AddRaceFinish(const SkylineRaceState& state, float fpsMedian, float fpsP10, Json& abContext) {
    if (!state.IsReported) return;
    AddCommon(state, abContext);
    abContext.Set("skyline_detail", state.Detail);
    abContext.Set("skyline_load_ms", state.LoadMs);
    // Rounds to one decimal: 57.34 becomes 573.4, then 573, then 57.3.
    const double steps = std::pow(10, FpsDecimals);
    if (fpsMedian > 0) abContext.Set("skyline_fps_med", std::nearbyint(fpsMedian * steps) / steps);
    if (fpsP10 > 0) abContext.Set("skyline_fps_p10", std::nearbyint(fpsP10 * steps) / steps);
}

void SkylineCupAnalytics::AddCommon(const SkylineRaceState& state, Json& abContext) {
    const char* const arm = SkylineCupArms::ToAnalyticsName(state.Arm);
    // Without an arm the key is still set, to an empty Json value.
    abContext.Set("skyline_arm", arm ? Json(arm) : Json());
    abContext.Set("skyline_pinned", int(state.IsPinned));
    abContext.Set("skyline_shown", int(state.IsCityShown));
    abContext.Set("skyline_skip", state.SkipReason.empty() ? SkylineSkipReasons::None : state.SkipReason);
}

void SkylineFrameSampler::OnFrame() {
    // Pauses are left out, and the unscaled delta keeps slow motion from distorting the frame
    // times.
    if (Race.IsOpen() && GameManager::GameStarted() && Time::Scale() > 0)
        Race.Add(Time::UnscaledDelta() * MillisecondsPerSecond, Unavailable, Unavailable, Unavailable, Unavailable);
}

void SkylineFrameSampler::Close(float& fpsMedian, float& fpsP10) {
    fpsMedian = fpsP10 = UnavailableFps;
    if (!Race.Close()) return;
    fpsMedian = Race.Stats.FpsMedian();
    // Slow frames have long times, so the 90th percentile of time gives the 10th of rate: 25 ms
    // makes 40 fps. The test avoids dividing by zero.
    if (const float slowMs = Race.Stats.FrameMsP90(); slowMs > 0) fpsP10 = MillisecondsPerSecond / slowMs;
}

}  // namespace flumeway
