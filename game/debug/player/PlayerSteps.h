// Script steps with which a simulated player finds its way. It acts through the finger alone.
//
//     {"onward": "menu"}   taps through whatever is open, declines offers and rides races in the middle, until the
//                          main menu rests; with "race" it ends at a countdown, too. It fails at a dead end.
//     {"print": ...}       a line of JSON: "screen", "controls", "balances", "progress", "riders", "met" (which views
//                          were open)
#pragma once

namespace flumeway {

struct PlayerSteps {
    static void Add();
};

}  // namespace flumeway
