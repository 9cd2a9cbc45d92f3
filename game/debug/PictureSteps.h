// Steps of scripts that change what the picture depends on:
//     {"quality": 0}             the quality level
//     {"trace": true}            records what the graphics device is asked for; false ends and saves it
#pragma once

namespace flumeway {

struct PictureSteps {
    static void Add();
};

}  // namespace flumeway
