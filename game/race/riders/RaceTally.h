// What a rider has done in this race. It counts for itself; others read.
#pragma once

namespace flumeway {

struct RaceTally {
    int killedAmount = 0;  // racers that it knocked out
    int CoinsCollected = 0;
    int GemsCollected = 0;
    int ReviveCount = 0;
    int NumberOfDeliberateJumps = 0;  // off the slide, by its own steering
    bool wasRaceGemPickedUp = false;
};

}  // namespace flumeway
