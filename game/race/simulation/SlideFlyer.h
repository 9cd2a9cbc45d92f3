// A racer's body in the race world. In the air it flies and slides along the outer walls of tubes; everywhere it
// senses the tubes and the contact proxies that it touches.
#pragma once

#include "engine/space/Shape.h"
#include "game/race/simulation/ContactProxy.h"

namespace flumeway {

struct SlideTube;

struct SlideTubeContactEvent {
    Handle<SlideTube> Tube;
    bool Entered = false;
    bool operator==(const SlideTubeContactEvent&) const = default;
};

struct SlideFlyer {
    bool Active = false;     // takes part in this step
    bool Simulated = false;  // is moved by the race world, not carried
    engine::Vector3 Position;
    engine::Quaternion Rotation;  // turns the shapes; never changed by a step
    engine::Vector3 Velocity;
    engine::Vector3 Force, Acceleration, Impulse, VelocityChange;  // for this step
    float Mass = 1;                                                // 0 or less: too heavy for forces and impulses
    float LinearDamping = 0;                                       // per second
    bool UseGravity = false;
    engine::Vector3 Gravity;
    bool WallColliderEnabled = false;  // the sphere is used

    // Shapes, in the body's frame.
    engine::Vector3 SphereCenter;                    // of the sphere that hits outer walls and senses triggers
    float SphereRadius = 0;                          // 0: none
    engine::ShapeRef TubeSensor;                     // a box
    uint32_t BoxLayerMask = 0, SphereLayerMask = 0;  // of proxies that they touch
    Handle<ContactProxy> SelfProxy;                  // the racer's own

    // Results of the last step.
    bool TouchingWall = false;
    bool WallHit = false;  // touched a wall, after a step in which it touched none
    engine::Vector3 WallNormal;
    std::vector<Handle<SlideTube>> TubeContacts;
    int TubeGuess = 0;  // of the sensor's last search
    std::vector<SlideTubeContactEvent> TubeEvents;
    std::vector<RacerContact> Contacts;
    std::vector<RacerContactEvent> ContactEvents;
};

}  // namespace flumeway
