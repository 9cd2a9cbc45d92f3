// The rays and spheres that a smart bot feels its way with, in sets by what they look for. The race world casts them,
// in all but the moment in which the bot is given control. On the slide all but the landing probes work, in the air
// only they.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class CharController;
enum class CharacterStatus;
struct RaceHit;

enum class SmartBotSensorCategory { Obstacle = 0, Player = 1, Jump = 2, Land = 3, Opponent = 4 };
ENUM_NAMES(SmartBotSensorCategory, Obstacle, Player, Jump, Land, Opponent)
enum class SmartBotSensorType { Line = 0, Sphere = 1 };
ENUM_NAMES(SmartBotSensorType, Line, Sphere)

struct SmartBotSensor {
    float Size = 0;                              // length of the ray; a sphere's radius and its way
    engine::Ref<engine::SceneObject> Transform;  // looks along its z axis
    SmartBotSensorType Type = SmartBotSensorType::Line;
    engine::LayerMask layerMask;

    engine::Ref<engine::SceneObject> TriggeredObject;  // none: it feels nothing
    engine::Vector3 IntersectionPoint;

    void Reset() { TriggeredObject = nullptr, IntersectionPoint = {}; }
    static const engine::FieldTable& Fields();
};

struct SmartBotSensorSet {
    std::string Name;
    SmartBotSensorCategory Category = SmartBotSensorCategory::Obstacle;
    std::vector<SmartBotSensor> Sensors;
    static const engine::FieldTable& Fields();
};

class SmartBotSensors : public engine::Component {
    COMPONENT_TYPE(SmartBotSensors, engine::Component)

public:
    enum class TriggeredSensorType { Any = 0, Closest = 1, Furthest = 2 };

    engine::Ref<CharController> _characterController;
    std::vector<engine::Ref<engine::SceneObject>> _ignoredObjects;  // are never reported
    std::vector<SmartBotSensorSet> SensorSets;
    int DotsVersion = 0;  // rises with each update

    void Activate(bool isActive);
    void SetSensorsState(bool isOnTube);
    void ResetSensors();
    bool IsAnySensorTriggered(SmartBotSensorCategory category) const;
    // Null: none.
    const SmartBotSensor* GetTriggeredSensor(SmartBotSensorCategory category, TriggeredSensorType type) const;

    // For the race world.
    virtual bool DotsIsDue() const;
    virtual bool DotsIsOnScreen() const;
    static bool DotsIsEssential(SmartBotSensorCategory category) {  // is cast for unseen bots too
        return category == SmartBotSensorCategory::Obstacle || category == SmartBotSensorCategory::Land;
    }
    void DotsApplyHit(SmartBotSensor& sensor, const RaceHit& hit) const;
    virtual void DotsUpdated();

protected:
    void OnCreate() override;

private:
    void StaggerFirstUpdate();
    void OnCharacterStatusChanged(engine::Ref<CharController> character, CharacterStatus before, CharacterStatus now);
    void UpdateSensors();

    bool _isActive = false;
    float _lastUpdateTime = 0;  // race time
};

}  // namespace flumeway
