// Air items of one race: things on flight routes that act on whoever flies through them. Filled on the main thread
// before a race's routes are planned; read by all afterwards.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

enum class ESkyAirEffect { FLIGHT_SPEED = 0, SPIN = 1 };
ENUM_NAMES(ESkyAirEffect, FLIGHT_SPEED, SPIN)
enum class ESkyAirSlot { FIRST = 0, MIDDLE = 1 };  // which coin of a route the item replaces
ENUM_NAMES(ESkyAirSlot, FIRST, MIDDLE)

struct SkyAirEffectPlan {
    ESkyAirEffect kind = ESkyAirEffect::FLIGHT_SPEED;
    float multiplier = 1;  // of the flight's speed
    float duration = 1;    // seconds
};

struct SkyAirItemPlan {
    int itemIndex = 0;  // in the configuration
    std::string id;
    float maxChancePerRoute = 0;
    ESkyAirSlot slot = ESkyAirSlot::MIDDLE;
    float slotMinFraction = 0, slotMaxFraction = 1;  // of the route's row, for MIDDLE
    float minLaunchDistance = 5;                     // along the arc
    float scale = 1;
    std::vector<SkyAirEffectPlan> effects;
    bool isForced = false;            // must appear somewhere
    bool affectsPlannedPath = false;  // the route is flown anew behind it
    bool hideOnTrigger = false;
    int firstTimeAppearance = 0;  // race of its tutorial; 0: none
};

}  // namespace flumeway
