// What racers can touch besides slides: triggers and obstacles of the level, and each racer's own box. Each is a
// collider of the scene, mirrored into the race world.
#pragma once

#include "engine/core/Object.h"
#include "game/race/simulation/Table.h"

namespace engine {
class Collider;
}

namespace flumeway {

class IRacerTriggerReceiver;
struct Racer;

struct ContactProxy {
    engine::Ref<engine::Collider> Source;
    std::vector<engine::Ref<IRacerTriggerReceiver>> Receivers;  // of the level: told which racers come
    int Layer = 0;
    bool IsTrigger = false;
    bool Enabled = false;  // a disabled one is met by nobody
    Handle<Racer> Owner;   // whose box this is; none for the level's
    int Body = 0;          // in the collision world
};

enum class RacerSensor : uint8_t { Box, OuterSphere };  // the part of a racer that met a proxy
enum class ContactEventKind : uint8_t { Enter, Exit };

struct RacerContact {
    Handle<ContactProxy> Proxy;
    RacerSensor Sensor = RacerSensor::Box;
    auto operator<=>(const RacerContact&) const = default;
};

struct RacerContactEvent {
    RacerContact Contact;
    ContactEventKind Kind = ContactEventKind::Enter;
    bool operator==(const RacerContactEvent&) const = default;
};

}  // namespace flumeway
