// What the next race is like where no cup says it: the player's races get new things one after another. Tests and tools
// choose a track.
#pragma once

namespace flumeway {

struct NextRace {
    // From the next preparation on. Seed 0: the one that the player is due. For mechanics see LevelMechanicType;
    // obstacles come with boosters that ride ahead.
    static void Choose(int seed, int mechanics = 0, bool hasObstacles = false);

    // The race flow asks for these before it loads the race's data, and after.
    static void ChooseSeed();
    static void ChooseKind();
    static void CountFinished();  // the player goes on to the one after it
};

}  // namespace flumeway
