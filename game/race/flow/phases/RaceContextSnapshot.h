// Where a race stands in the player's progress when it starts, and how often in a row this one has been started. The
// game's events carry it along, so that tries and tracks can be compared.
#pragma once

#include <optional>

namespace flumeway {

enum class ESeedSource;

struct RaceContextSnapshot {
    int raceSlot = 0;                                    // from 1, counted over all cups
    int cupNumber = 0, raceInCup = 0, levelsPerCup = 0;  // from 1
    int attemptInSlot = 0;
    ESeedSource seedSource{};
    int seedSalt = 0;

    static const std::optional<RaceContextSnapshot>& Last();  // none outside cups
    static void Capture();                                    // counts an attempt
    static int CountAttempt(int slot);
};

}  // namespace flumeway
