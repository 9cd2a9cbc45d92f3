// What a player could tap now, and where the game stands, as far as the screen tells.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/Fields.h"

namespace flumeway {

struct Control {
    std::string name;
    std::string path;         // of its object, from the root
    std::string text;         // of its labels
    bool showsVideo = false;  // one of its pictures is that of an advertisement
    engine::Vector2 place;    // in parts of the screen: the middle of what is seen of it, or where it is free
    std::string under;        // what takes the taps on that middle, and is not seen there; empty: nothing

    static std::vector<Control> All();
};

enum class RacePhase { Loading, Menu, Countdown, Riding, Fallen, Finished, Slingshot };
ENUM_NAMES(RacePhase, Loading, Menu, Countdown, Riding, Fallen, Finished, Slingshot)

struct Situation {
    std::string screen;  // its type; empty: none
    std::string popup;
    RacePhase phase = RacePhase::Loading;

    static Situation Now();
};

}  // namespace flumeway
