// Script steps for cards:
//
//     {"pack": "Epic"}    {"card": "character_5"}    hands it to the player, with its show
//     {"until": "pack open"}                          every card lies there, and the player can go on
//     {"print": "cards"}                              as JSON: the counts of those owned, what is worn, what is owed
#pragma once

namespace flumeway {

struct CardSteps {
    static void Add();
};

}  // namespace flumeway
