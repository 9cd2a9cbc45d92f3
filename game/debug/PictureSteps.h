// Steps of scripts that change what the picture depends on:
//     {"quality": 0}             the quality level
//     {"world": "04_winter"}     round the track that is ready
//     {"daytime": "NIGHT"}       DAY, SUNSET or NIGHT, whatever the race; until the next main menu
//     {"bump": true}             the player bumps the nearest rival off the slide
//     {"trace": true}            records what the graphics device is asked for; false ends and saves it
//     {"print": "picture"}       what the last one took
//     {"tally": true}            draws every frame until false; {"print": "tally"} tells of the heaviest ones
#pragma once

#include "engine/async/Task.h"

namespace flumeway {

struct PictureSteps {
    static void Add();
    static engine::Task<> ShowWorld(std::string worldId);  // the race flow is not told
};

}  // namespace flumeway
