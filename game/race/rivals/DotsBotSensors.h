// Feels the way for the smart bots: casts the sensors of those that are due at the end of a step's first half, and
// hands the answers over at the start of its second.
#pragma once

#include "game/race/simulation/RaceQueries.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class CharController;
class SmartBotSensors;
struct SmartBotSensor;

class DotsBotSensors {
public:
    void Reset();
    void Register(engine::Ref<CharController> character);  // others than smart bots are passed over
    void Schedule(const RaceWorld& world);
    void Complete();

private:
    // A sensor keeps its place beside one of three objects that the rider's pose moves.
    struct Probe {
        int set = 0, sensor = 0;  // in the component's lists
        int anchor = 0;
        engine::Vector3 localPosition, localForward;
    };
    struct Rig {
        engine::Ref<SmartBotSensors> sensors;
        engine::Ref<CharController> character;
        engine::Ref<engine::SceneObject> anchors[3];
        std::vector<Probe> probes;
        bool isDue = false;
    };
    struct Answer {
        int rig = 0, probe = 0;
        RaceQuery query;
        RaceQueryHit hit;
    };
    static SmartBotSensor& SensorOf(const Rig& rig, const Probe& probe);

    std::vector<Rig> rigs;
    std::vector<Answer> answers;
    bool isCast = false;
};

}  // namespace flumeway
