// Which race it is: where the player stands on the way through the cups. The cups write it down whenever that changes,
// before they tell anybody; race code reads it here and asks nobody.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace flumeway {

struct RaceInCups {
    int raceNumber = 1;                  // from 1, counted over all cups and passes
    int cupNumber = 1;                   // from 1, counted over all passes
    int raceInCup = 1;                   // from 1
    int cupIndex = 0;                    // in the list of cups
    int pass = 1;                        // through that list
    std::vector<int> racesOfCups = {3};  // of that list
    bool isAreaCup = false;              // an area of the map
    std::string worldId;
    std::string worldIdBefore;  // of the cup before; of the first one: its own

    int RacesOfCup(int index) const;  // from 0; the list begins again after its end

    static const std::optional<RaceInCups>& Current();  // none before there are cups
    static const std::optional<RaceInCups>& Played();   // none in another mode, too
    static int RaceNumberOrLevel();                     // where none is played: the player's level
    static void Set(RaceInCups race);
};

}  // namespace flumeway
