// What the baker learns of one pinned race by preparing it in the real game.
#pragma once

#include "game/meta/cups/skyline/SkylineTrackData.h"
#include "game/meta/cups/skyline/authoring/SkylineTrackField.h"

namespace flumeway {

struct Capture {
    engine::Ref<SkylineTrackData> track;
    SkylinePolyline flights;  // points on every route that the planner could choose
    SkylinePolyline pillarFeet;

    static std::vector<Capture> OfPinnedRaces();  // of the running game, which a new player has just started
};

}  // namespace flumeway
