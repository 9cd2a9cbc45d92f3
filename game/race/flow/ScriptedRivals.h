// How rivals ride until they think for themselves: near the player, each on a line of its own, up the walls in bends and
// out of each other's way.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class BotCharController;
class CharController;

class ScriptedRivals : public engine::Component {
    COMPONENT_TYPE(ScriptedRivals, engine::Component)

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void TakeOver();
    void Step();  // in each step of the race
    struct Ride {
        float heading = 0;   // degrees, of the slide at the last step
        float bend = 0;      // units per second squared, to the right
        float course = 0;    // degrees, in the air
        float nextLook = 0;  // race time
    };
    float LeadOf(size_t index) const;  // metres before the player
    static void KeepPace(BotCharController& rival, const CharController& player, float lead);
    static void Steer(BotCharController& rival, Ride& ride, float own, float evasion);
    static void Fly(BotCharController& rival, Ride& ride);
    std::vector<Ride> rides;  // by the bots' indices
};

}  // namespace flumeway
