// What a rider's body feels, by the tag of the thing: one row each, in the .cpp file. The race world asks here which
// things to watch, so a new row is all that a new tag needs. A thing with an effect of its own needs no tag at all: a
// component of it implements IRacerTriggerReceiver, as blades and bounce pads do.
#pragma once

#include "engine/core/Object.h"

namespace engine {
class Collider;
class SceneObject;
}  // namespace engine

namespace flumeway {

class CharController;
class CharRigidController;
class PlayerCharController;
class PlayerController;

class RiderTouches {
public:
    struct Touch {
        CharRigidController& body;
        CharController& rider;
        PlayerCharController* playerRider;  // null for bots
        PlayerController& player;
        engine::Collider& thing;
        engine::SceneObject& object;  // that the thing belongs to
        bool isGhostOrWave;           // the player, now
    };

    static bool IsFelt(std::string_view tag);      // riders apart: the race world lets them meet by itself
    static bool IsInTheWay(std::string_view tag);  // who rides well keeps clear of it
    static void Feel(const Touch& touch);
};

}  // namespace flumeway
