// Seeds of levels that somebody has looked at, by cup and race. There are several lists; content/track/seeds.json has
// them all.
#pragma once

#include <cstdint>
#include <vector>

namespace flumeway {

struct CuratedLevelSeeds {
    static constexpr int SeedListAArm = 3, SeedListBArm = 4, SeedListV4Arm = 5;  // any other arm: the first list

    static const std::vector<uint32_t>& GetCupPool(int arm, int cupNumber,
                                                   int raceNumber);       // empty where there are none
    static uint32_t PickFromCup(int arm, int cupNumber, int raceNumber);  // one by chance; 0 where there are none
};

}  // namespace flumeway
