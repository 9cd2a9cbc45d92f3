// One step of a racer's body: flight, and what it touches.
#pragma once

namespace flumeway {

struct RaceWorld;
struct SlideFlyer;

class SlideFlightWorld {
public:
    static void Step(SlideFlyer& flyer, const RaceWorld& world);
};

}  // namespace flumeway
