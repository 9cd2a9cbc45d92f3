// How rivals ride until they think for themselves: near the player, each on a line of its own, up the walls in bends and
// out of each other's way.
#pragma once

#include <vector>

namespace flumeway {

class BotCharController;

class ScriptedRivals {
public:
    void Step();  // in each step of the race

private:
    struct Ride {
        float heading = 0;   // degrees, of the slide at the last step
        float bend = 0;      // units per second squared, to the right
        float course = 0;    // degrees, in the air
        float nextLook = 0;  // race time
    };
    static void Fly(BotCharController& rival, Ride& ride);
    std::vector<Ride> rides;  // by the bots' indices
};

}  // namespace flumeway
