// A stage for people who work on effects: some riders slide for ever, and scripts play effects at them.
//
//     {"ride": 26, "light": "night"}       opens it; metres a second
//     {"ride": "pool"}                     the finish pool instead, seen as winners are
//     {"steer": 60, "seconds": 0.5}        up the wall; degrees from the floor
//     {"effect": "effects/Coin burst", "at": [0, 1, 0]}   in the player's frame: right, up, forward
//     {"carry": "effects/Electric"}        on all riders, or "on": "camera", or on a part of theirs;
//                                          until {"drop": "Electric"}
//     {"print": "drawing"}                 what the last frame took
//     {"fly": 9}                           with gliders, so many metres above the slide
#pragma once

namespace flumeway {

struct EffectsStage {
    static void AddSteps();
};

}  // namespace flumeway
