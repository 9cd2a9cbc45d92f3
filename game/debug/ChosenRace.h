// For tests and tools: plain races on a track of their choice, in place of those that the player is due. They stay
// rounds of the current cup, but are generated from a seed, have eight rivals, and no help for new players.
#pragma once

namespace flumeway {

struct ChosenRace {
    // From the next preparation on. Seed 0: the race that the player is due. For mechanics see LevelMechanicType;
    // obstacles come with boosters that ride ahead. Either way a new player gets the menu, not the first race at once.
    static void Choose(int seed, int mechanics = 0, bool hasObstacles = false);
};

}  // namespace flumeway
