// What scripts know of cups:
//
//     {"cup": 5, "round": 2}   skips ahead to that round and shows the menu before it; "roulette": true, as if the cup
//                              were new; "seed" lays that level there
//     {"finish": 17}           ends the round that runs, or is about to, in that place, from 1
//     {"print": "cup"}
//     {"print": "payments"}    the coins received since the launch, by their placement
#pragma once

namespace flumeway {

struct CupSteps {
    static void Add();
};

}  // namespace flumeway
