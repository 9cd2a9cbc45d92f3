// Steps for scripts that look at tracks, without a race: {"track": seed, "race": number} lays one and puts a sea below
// it, with the mechanics of a mask where "mechanics" gives one; {"print": "track"} lists its tubes. {"look": metres} shows it as a rider there sees it, {"look": metres, "from": [right, up, forward]} from a place
// beside the slide.
#pragma once

namespace flumeway {

struct TrackFlight {
    static void AddSteps();
};

}  // namespace flumeway
