// What a layout must keep to, so that the slide stays free. Metres.
#pragma once

#include "game/meta/cups/skyline/authoring/SkylinePlacement.h"
#include "game/meta/cups/skyline/authoring/SkylineTrackField.h"

#include <span>

namespace flumeway {

struct SkylineEnvelopeRules {
    static constexpr float GlideMargin = 220;
    static constexpr float CityGlideMargin = 0;  // in the city, towers may rise anywhere beside the track
    static constexpr float TubeClearance = 12;
    static constexpr float TubeVerticalClearance = 10;
};

struct SkylineLayoutRules {
    static constexpr float StartStraightLength = 120;
    static constexpr float StatueTrackClearance = 60;
    static constexpr float FinishRoofTolerance = 15;
    static constexpr float MaxBackdropDistance = 1900;
    static constexpr float CityCameraFar = 2500;
    static constexpr float HeightTolerance = 0.05f;

    // A line for each broken rule; none for a clean layout.
    static std::vector<std::string> Validate(std::span<const SkylinePlacement> placements,
                                             const SkylineTrackField& field);
};

}  // namespace flumeway
