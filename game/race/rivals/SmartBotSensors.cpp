/*
 * Stores for each sensor of a smart bot the object it met and the point of the meeting. A round in
 * the race world goes from DotsIsDue through DotsApplyHit for a sensor's hit to DotsUpdated, which
 * restarts the interval; UpdateSensors runs such a round at once on activation. Readers go through
 * GetTriggeredSensor and see the stored hits, so between rounds they get the result of the last
 * one. The character's status decides which sensors are switched on.
 */
#include "game/race/rivals/SmartBotSensors.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/simulation/RaceDeterminism.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(SmartBotSensor, Size, Transform, Type, FIELD_AS(layerMask, "LayerMask"))
FIELDS(SmartBotSensorSet, Name, Category, Sensors)
FIELDS(SmartBotSensors, _characterController, _ignoredObjects, FIELD_AS(SensorSets, "_sensorSets"))

namespace {

constexpr float UpdateInterval = 1.0f / 3;  // seconds

}  // namespace

void SmartBotSensors::OnCreate() {
    _lastUpdateTime = -Random::Range(0.0f, UpdateInterval);
    EventBus::OnCharacterStatusChange.Add(this, &SmartBotSensors::OnCharacterStatusChanged);
    RaceDeterminism::RaceClockStarted().Add(this, &SmartBotSensors::StaggerFirstUpdate);
}

// Bots look at different moments.
void SmartBotSensors::StaggerFirstUpdate() {
    const int stream = _characterController ? _characterController->RaceStream() : 0;
    // Being negative, it makes the first round due within one interval of the clock's start: with
    // a draw of 0.2, DotsIsDue turns true once race time passes about 0.13. The draw uses the
    // racer's own stream, or stream 0 without a controller.
    _lastUpdateTime = -RaceDeterminism::Range(stream, 0.0f, UpdateInterval);
}

void SmartBotSensors::OnCharacterStatusChanged(Ref<CharController> character, CharacterStatus, CharacterStatus now) {
    // The event names the character concerned, so each bot picks out its own; the null check keeps
    // a bot without a controller from matching an empty reference.
    if (character && character == _characterController)
        SetSensorsState(now == CharacterStatus::OnTube || now == CharacterStatus::CutTubeJumped);
}

void SmartBotSensors::SetSensorsState(bool isOnTube) {
    for (SmartBotSensorSet& set : SensorSets)
        for (SmartBotSensor& sensor : set.Sensors)
            if (sensor.Transform)
                sensor.Transform->SetActive((set.Category == SmartBotSensorCategory::Land) != isOnTube);
}

void SmartBotSensors::ResetSensors() {
    for (SmartBotSensorSet& set : SensorSets)
        for (SmartBotSensor& sensor : set.Sensors) sensor.Reset();
}

void SmartBotSensors::Activate(bool isActive) {
    _isActive = isActive;
    if (isActive) UpdateSensors();
}

void SmartBotSensors::UpdateSensors() {
    if (!DotsRaceSimulation::IsActive()) return;
    const bool isOnScreen = DotsIsOnScreen();
    for (SmartBotSensorSet& set : SensorSets) {
        for (SmartBotSensor& sensor : set.Sensors) {
            // Off screen the inessential sensors are cleared, not just skipped, so that an unseen
            // bot does not act on what it felt while visible.
            if (!isOnScreen && !DotsIsEssential(set.Category)) sensor.Reset();
            if ((!isOnScreen && !DotsIsEssential(set.Category)) || !sensor.Transform || !sensor.Transform->IsActive())
                continue;
            const RaceQuery query = RacePhysics::Query(
                sensor.Type == SmartBotSensorType::Sphere ? RaceQueryShape::Sphere : RaceQueryShape::Ray,
                sensor.Transform->Position(), sensor.Size, sensor.Transform->Forward(), sensor.Size, sensor.layerMask,
                TriggerRule::Collide, RacePhysics::RacerOf(_characterController));
            RaceHit hit;
            RacePhysics::CastOne(query, hit);
            DotsApplyHit(sensor, hit);
        }
    }
    DotsUpdated();
}

bool SmartBotSensors::IsAnySensorTriggered(SmartBotSensorCategory category) const {
    return GetTriggeredSensor(category, TriggeredSensorType::Any) != nullptr;
}

const SmartBotSensor* SmartBotSensors::GetTriggeredSensor(SmartBotSensorCategory category,
                                                          TriggeredSensorType type) const {
    const SmartBotSensorSet* set = nullptr;
    // If two sets share a category, the later one is used.
    for (const SmartBotSensorSet& one : SensorSets)
        if (one.Category == category) set = &one;
    if (!set) {
        Log::Error("Sensor set for category {0} not found", EnumName(category));
        return nullptr;
    }
    const SmartBotSensor* best = nullptr;
    float bestDistance = 0;
    for (const SmartBotSensor& sensor : set->Sensors) {
        if (!sensor.TriggeredObject) continue;
        if (type == TriggeredSensorType::Any) return &sensor;
        const float away = (sensor.IntersectionPoint - Owner().Position()).LengthSquared();
        // Squared lengths suffice for comparing. Negating them turns the search for the smallest
        // into one for the furthest: at 2 and 5 metres the values are -4 and -25, and -25 wins. On
        // a tie the earlier sensor stays.
        const float distance = type == TriggeredSensorType::Closest ? away : -away;
        if (best && distance >= bestDistance) continue;
        best = &sensor;
        bestDistance = distance;
    }
    return best;
}

bool SmartBotSensors::DotsIsDue() const {
    return _isActive && RaceDeterminism::Time() - _lastUpdateTime > UpdateInterval;
}
bool SmartBotSensors::DotsIsOnScreen() const {
    return _characterController && _characterController->IsVisibleByGameCamera();
}

void SmartBotSensors::DotsApplyHit(SmartBotSensor& sensor, const RaceHit& hit) const {
    if (!hit.collider) return sensor.Reset();
    SceneObject& object = hit.collider->Owner();
    if (std::ranges::count(_ignoredObjects, Ref<SceneObject>(&object))) return sensor.Reset();
    sensor.TriggeredObject = &object;
    // A point of exactly zero is taken as no usable point, and the centre of the bounds replaces
    // it; pool water is aimed at by its centre in any case.
    sensor.IntersectionPoint = hit.point == Vector3{} || object.HasTag("poolWater") ? hit.boundsCenter() : hit.point;
}

void SmartBotSensors::DotsUpdated() {
    _lastUpdateTime = RaceDeterminism::Time();
    ++DotsVersion;
}

}  // namespace flumeway
