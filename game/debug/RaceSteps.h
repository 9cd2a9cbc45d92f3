// What scripts know of races: {"race": seed, "mechanics": mask, "obstacles": true} plays that track next;
// {"until": "ready"}, in the menu with a race prepared; {"place": metres} moves the player there; {"print": "race"};
// {"fall": "off"} throws the player off; {"leave": "race"} goes back to the menu.
// A script that begins with one of the first two skips the direct start of a new player's first cup.
#pragma once

namespace flumeway {

struct RaceSteps {
    static void Add();
};

}  // namespace flumeway
