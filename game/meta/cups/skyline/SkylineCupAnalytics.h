// The keys that a race of the skyline experiment adds to its events, and the frame rate among them.
#pragma once

#include "engine/data/Json.h"
#include "game/meta/cups/skyline/SkylineRaceState.h"
#include "game/presentation/quality/RenderPerfReport.h"

namespace flumeway {

struct SkylineCupAnalytics {
    static constexpr int FpsDecimals = 1;

    // The first two add nothing for a race that is not reported. Rates of 0 or below are left out.
    static void AddRaceStart(const SkylineRaceState& state, engine::Json& abContext);
    static void AddRaceFinish(const SkylineRaceState& state, float fpsMedian, float fpsP10, engine::Json& abContext);
    static void AddCommon(const SkylineRaceState& state, engine::Json& abContext);
};

class SkylineFrameSampler : public engine::Component {
    COMPONENT_TYPE(SkylineFrameSampler, engine::Component)

public:
    static constexpr float UnavailableFps = -1;
    static constexpr float MillisecondsPerSecond = 1000;
    static constexpr float Unavailable = -1;

    RenderPerfRaceWindow Race;

    void Close(float& fpsMedian, float& fpsP10);  // a tenth of the frames were slower than the second

protected:
    void OnFrame() override;
};

}  // namespace flumeway
