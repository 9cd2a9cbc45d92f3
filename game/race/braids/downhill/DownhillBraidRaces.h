// Whether the coming cup race follows a downhill design. Its seed, its hardness and its mechanics are then those of the
// early race that the design is built on.
#pragma once

#include <cstdint>
#include <span>

namespace flumeway {

struct DownhillBraidDesign;

struct DownhillBraidRaces {
    static const DownhillBraidDesign* FindCurrent();  // null: none
    static bool HasCurrent() { return FindCurrent() != nullptr; }
    static uint32_t Seed();  // of its level; 0 without a design
    static int GenerationRaceNumber(int raceNumber);
    static bool TryGetGenerationCupRace(int& cup, int& race);  // both stay as they are without a design
    // From a race's number over all cups to its cup and its number there, both from 1. The cups repeat.
    static void SplitRaceNumber(int raceNumber, std::span<const int> racesOfCups, int& cup, int& race);
};

}  // namespace flumeway
