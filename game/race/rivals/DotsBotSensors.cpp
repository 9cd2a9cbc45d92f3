#include "game/race/rivals/DotsBotSensors.h"

#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/SmartBotSensors.h"

namespace flumeway {

using namespace engine;

void DotsBotSensors::Reset() { *this = {}; }

SmartBotSensor& DotsBotSensors::SensorOf(const Rig& rig, const Probe& probe) {
    return rig.sensors->SensorSets[size_t(probe.set)].Sensors[size_t(probe.sensor)];
}

void DotsBotSensors::Register(Ref<CharController> character) {
    if (!character || character->charType() != CharController::CharType::Bot) return;
    const Ref<SmartBotSensors> sensors = character->FindBelow<SmartBotSensors>(true);
    if (!sensors) return;
    for (const Rig& rig : rigs)
        if (rig.sensors == sensors) return;

    Rig rig{sensors,
            character,
            {character->charRigidContainer, character->charControlGo, &character->pathFollower->Owner()}};
    for (int set = 0; set < int(sensors->SensorSets.size()); ++set) {
        const std::vector<SmartBotSensor>& list = sensors->SensorSets[size_t(set)].Sensors;
        for (int sensor = 0; sensor < int(list.size()); ++sensor) {
            const Ref<SceneObject> place = list[size_t(sensor)].Transform;
            if (!place) continue;
            const int anchor = place->IsBelow(*rig.anchors[0]) ? 0 : place->IsBelow(*rig.anchors[1]) ? 1 : 2;
            const Quaternion toAnchor = rig.anchors[anchor]->Rotation().Inverse();
            rig.probes.push_back({set, sensor, anchor, toAnchor * (place->Position() - rig.anchors[anchor]->Position()),
                                  toAnchor * place->Forward()});
        }
    }
    rigs.push_back(std::move(rig));
}

void DotsBotSensors::Schedule(const RaceWorld& world) {
    Complete();
    answers.clear();
    std::erase_if(rigs, [](const Rig& rig) { return !rig.sensors || !rig.character; });
    for (Rig& rig : rigs) {
        rig.isDue = rig.sensors->DotsIsDue();
        if (!rig.isDue) continue;
        isCast = true;
        const bool onScreen = rig.sensors->DotsIsOnScreen();
        const Handle<Racer> self = RacePhysics::RacerOf(rig.character);  // a bot never senses its own box
        Pose anchors[3];
        for (int i = 0; i < 3; ++i) anchors[i] = {rig.anchors[i]->Position(), rig.anchors[i]->Rotation()};
        for (const Probe& probe : rig.probes) {
            SmartBotSensor& sensor = SensorOf(rig, probe);
            if (!onScreen && !SmartBotSensors::DotsIsEssential(rig.sensors->SensorSets[size_t(probe.set)].Category)) {
                sensor.Reset();
                continue;
            }
            if (!sensor.Transform || !sensor.Transform->IsActive()) continue;
            const Pose& anchor = anchors[probe.anchor];
            const RaceQuery query = RacePhysics::Query(
                sensor.Type == SmartBotSensorType::Sphere ? RaceQueryShape::Sphere : RaceQueryShape::Ray,
                anchor.Point(probe.localPosition), sensor.Size, anchor.rotation * probe.localForward, sensor.Size,
                sensor.layerMask, TriggerRule::Collide, self);
            answers.push_back(
                {int(&rig - rigs.data()), int(&probe - rig.probes.data()), query, RaceQueries::Cast(world, query)});
        }
    }
}

void DotsBotSensors::Complete() {
    if (!isCast) return;
    isCast = false;
    size_t next = 0;
    for (int i = 0; i < int(rigs.size()); ++i) {
        const Rig& rig = rigs[size_t(i)];
        const bool isAlive = bool(rig.sensors);
        for (; next < answers.size() && answers[next].rig == i; ++next) {
            if (!isAlive) continue;
            RaceHit hit;
            RacePhysics::Resolve(answers[next].query, answers[next].hit, hit);
            rig.sensors->DotsApplyHit(SensorOf(rig, rig.probes[size_t(answers[next].probe)]), hit);
        }
        if (rig.isDue && isAlive) rig.sensors->DotsUpdated();
    }
}

}  // namespace flumeway
