// Scripts let a simulated player ride:
//
//     {"hand": "idle" | "middle" | "aim" | "fly"}    waits for the race to start ("within" 60 s), and steers until the
//                                                    player is in the pool, has fallen or is put out
//     {"hand": "fly", "background": true}            the script goes on meanwhile; {"until": "hand done"} waits for it,
//                                                    {"until": "hand flying"} and "hand sliding" for the rider
//     {"print": "hand"}                              how the last hand's race went, as one line of JSON
//     {"rival": "normal"}                            the first cups have no weak rival, from the next race on
#pragma once

namespace flumeway {

struct HandSteps {
    static void Add();
};

}  // namespace flumeway
