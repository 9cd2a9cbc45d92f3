// The line that a bot rides across the slide. Its brain thinks of a round slide, whose wall one climbs with every
// degree; the real one is a shallow bowl, steep only at its rims. So what the brain wants becomes a place on the
// slide's width; from there bends throw the bot outwards, and it makes room for whoever rides beside it.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

class CharController;

class BotLine {
public:
    float BrainRotation(const CharController& rider);  // where the brain believes to ride, in its degrees
    static float BrainDegreesBetween(const CharController& rider, const CharController& other);  // to the right
    void MakeRoom(const CharController& rider, const CharController& other);
    void Ride(CharController& rider, float brainRotation, float seconds);

private:
    float own = 0;                  // metres to the right, where the brain wants it
    float room = 0;                 // metres per second, away from others; for the next step
    float bend = 0;                 // units per second squared, to the right
    float heading = 0;              // degrees, of the slide at the last step
    float roll = engine::Infinity;  // that it chose last; another one was forced upon the bot
};

}  // namespace flumeway
