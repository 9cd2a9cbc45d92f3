// Wheels with blades that turn across the slide. Their angle follows from the race clock alone, so a race repeats. A
// blade that a rider touches breaks; only those above the hub can be touched.
#pragma once

#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/simulation/IRacerTriggerReceiver.h"

namespace engine {
class BoxCollider;
}

namespace flumeway {

class MovingObstacleConfiguration : public engine::DataAsset {
    OBJECT_TYPE(MovingObstacleConfiguration, engine::DataAsset)

public:
    bool _showDebugLogs = false;
    std::vector<engine::Ref<engine::SceneObject>> obstacleTemplates;
    int _spawnChance = 5;      // in eleven, one more
    float _rotationSpeed = 1;  // turns in the blades' own duration

    engine::Ref<engine::SceneObject> GetObstaclePrefab() const;
    int GetRotationDirection();  // -1 and 1 by turns, as long as the program runs

private:
    int direction = 1;
};

// That it is on is all that counts: whoever places obstacles asks.
class MovingObstacleLevelMechanic : public LevelMechanic {
    COMPONENT_TYPE(MovingObstacleLevelMechanic, LevelMechanic)

public:
    engine::Ref<MovingObstacleConfiguration> _config;

    LevelMechanicType Type() const override { return LevelMechanicType::MovingObstacle; }
    void Initialize() override {}
    void Process(Tube tube, const TubeList& tubes) override;
    void Dispose() override;
};

class MovingObstacleSingleBlade : public engine::Component, public IRacerTriggerReceiver {
    COMPONENT_TYPE(MovingObstacleSingleBlade, engine::Component)

public:
    engine::Ref<engine::SceneObject> blade, brokenblade, breakVFX;

    bool IsBroken() const { return isBroken; }
    void SetBroken(bool broken);
    void OnRacerTriggerEnter(engine::Ref<engine::Collider> racerBox) override;

private:
    bool isBroken = false;
};

struct BladeInfo {
    engine::Ref<engine::BoxCollider> collider;
    engine::Ref<engine::SceneObject> emptyObject;  // a point on the blade, whose height counts
    static const engine::FieldTable& Fields();
};

class MovingObstacleBlades : public engine::Component {
    COMPONENT_TYPE(MovingObstacleBlades, engine::Component)

public:
    static constexpr float FULL_ROTATION_DEGREES = 360, DEFAULT_ROTATION_DURATION = 10;  // seconds

    engine::Ref<engine::SceneObject> anchor;  // that turns, about its own right
    std::vector<BladeInfo> bladesInfo;

    void Initialize(float rotationSpeed);              // turns in ten seconds
    void InitializeForSlingshot(float rotationSpeed);  // in one; a new race clock doesn't set it back

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void StartTurning(float speed, float duration);
    void Turn(float time);
    void StepStarted();
    void RaceClockStarted();
    void UpdateColliders();

    bool _turnsOnRaceClock = false, _updateCollidersDuringRotation = false, _keepsAngleOnClockRestart = false;
    float _rotationSpeed = 0, _rotationDuration = 1;
    float _angle = 0, _angleOffset = 0;  // degrees
    engine::Vector3 _anchorBaseEuler;
};

}  // namespace flumeway
