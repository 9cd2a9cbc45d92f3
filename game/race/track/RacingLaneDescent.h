// A racing lane that took a straighter way than the main track arrives high above the pool, and seldom heads for it.
// This finds the bend or corkscrew that brings it down, so that the finish which follows ends where it should.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"

#include <functional>
#include <optional>

namespace flumeway {

struct RacingLaneDescent {
    struct Request {
        LaneEnd from;
        LaneLine finish;                                     // its middle line, as seen from its entry
        engine::Vector3 aim;                                 // where the finish is to end; it never ends lower
        std::function<bool(engine::Vector3 point)> isTaken;  // by another slide
    };

    LaneLine points;  // none where the finish does as well alone
    engine::Vector3 endDirection;

    static std::optional<RacingLaneDescent> Find(const Request& request);  // none where no finish near the aim has room
};

}  // namespace flumeway
