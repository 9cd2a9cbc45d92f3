/*
 * Keeps what each sensor of a bot last touched and answers questions about it. DotsApplyHit writes
 * a hit into a sensor or resets it, and the queries read those results by category without looking
 * into the world themselves.
 */
#include "game/race/flow/SmartBotSensors.h"

#include "engine/core/Log.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/simulation/RacePhysics.h"

namespace flumeway {

FIELDS(SmartBotSensor, Size, Transform, Type, FIELD_AS(layerMask, "LayerMask"))
FIELDS(SmartBotSensorSet, Name, Category, Sensors)
FIELDS(SmartBotSensors, FIELD_AS(SensorSets, "_sensorSets"))

bool SmartBotSensors::IsAnySensorTriggered(SmartBotSensorCategory category) const {
    return GetTriggeredSensor(category, TriggeredSensorType::Any) != nullptr;
}

// Null means either that no set has this category, which is also logged, or that nothing in the
// set is triggered. If several sets share a category, the last one is used.
const SmartBotSensor* SmartBotSensors::GetTriggeredSensor(SmartBotSensorCategory category, TriggeredSensorType type) const {
    const SmartBotSensorSet* set = nullptr;
    for (const SmartBotSensorSet& one : SensorSets)
        if (one.Category == category) set = &one;
    if (!set) {
        engine::Log::Error("Sensor set for category {0} not found", engine::EnumName(category));
        return nullptr;
    }
    const SmartBotSensor* best = nullptr;
    float bestDistance = 0;
    for (const SmartBotSensor& sensor : set->Sensors) {
        if (!sensor.TriggeredObject) continue;
        if (type == TriggeredSensorType::Any) return &sensor;
        const float away = (sensor.IntersectionPoint - Owner().Position()).LengthSquared();
        // Negating the squared distance lets one "smaller wins" test serve both searches: of 4 and
        // 9, Closest keeps 4, while the farthest search compares -4 with -9 and keeps 9. On a tie
        // the earlier sensor stays.
        const float distance = type == TriggeredSensorType::Closest ? away : -away;
        if (best && distance >= bestDistance) continue;
        best = &sensor;
        bestDistance = distance;
    }
    return best;
}

bool SmartBotSensors::DotsIsDue() const {
    NOT_BUILT_YET();
    return false;
}
bool SmartBotSensors::DotsIsOnScreen() const {
    NOT_BUILT_YET();
    return true;
}

void SmartBotSensors::DotsApplyHit(SmartBotSensor& sensor, const RaceHit& hit) const {
    if (!hit.collider) return sensor.Reset();
    engine::SceneObject& object = hit.collider->Owner();
    sensor.TriggeredObject = &object;
    // The centre of the bounds stands in when the hit point is exactly zero, and for pool water
    // whatever its point.
    sensor.IntersectionPoint = hit.point == engine::Vector3{} || object.HasTag("poolWater") ? hit.boundsCenter() : hit.point;
}

void SmartBotSensors::DotsUpdated() { ++DotsVersion; }

}  // namespace flumeway
