// What hangs in the air beside the slide where a jump saves a bend: bounce pads, which throw up whoever lands on
// them, and rings, which push on whoever flies through. Their mechanics leave the placing to the NearTubeSpawnManager.
#pragma once

#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/simulation/IRacerTriggerReceiver.h"

namespace flumeway {

class CharRigidController;
class FxObject;
class NearTubeShortcutConfiguration;
class NearTubeSpawnConfiguration;
enum class SFXAudioType;

class AirBoosterConfiguration : public engine::DataAsset {
    OBJECT_TYPE(AirBoosterConfiguration, engine::DataAsset)

public:
    AirBoosterConfiguration();

    bool _showDebugLogs = false;
    engine::Ref<NearTubeShortcutConfiguration> nearTubeShortcutConfiguration;  // where
    engine::Ref<NearTubeSpawnConfiguration> nearTubeSpawnConfiguration;        // how many, and how they lie
    engine::Ref<engine::SceneObject> objectToSpawn;
    float _boostDuration = 0;  // seconds
    float _boostYForce = 0;    // upwards
    SFXAudioType _boosterPickUpSFX;
};

class BouncePadLevelMechanic : public LevelMechanic {
    COMPONENT_TYPE(BouncePadLevelMechanic, LevelMechanic)

public:
    engine::Ref<AirBoosterConfiguration> _config, _mixedConfig;  // the second where rings are on too

    LevelMechanicType Type() const override { return LevelMechanicType::BouncePad; }
    void Initialize() override {}
    void Process(Tube tube, const TubeList& tubes) override;
    void Dispose() override;
};

class AirBoostRingLevelMechanic : public LevelMechanic {
    COMPONENT_TYPE(AirBoostRingLevelMechanic, LevelMechanic)

public:
    engine::Ref<AirBoosterConfiguration> _config;

    LevelMechanicType Type() const override { return LevelMechanicType::AirBoostRing; }
    void Initialize() override {}
    void Process(Tube tube, const TubeList& tubes) override;
    void Dispose() override;
};

class BouncePad : public engine::Component, public IRacerTriggerReceiver {
    COMPONENT_TYPE(BouncePad, engine::Component)

public:
    engine::Ref<AirBoosterConfiguration> config;
    engine::Ref<FxObject> _collectVFX;

    float BoostDuration() const { return config->_boostDuration; }
    float BounceForce() const { return YForce(); }
    float YForce() const { return config->_boostYForce; }
    void OnRacerTriggerEnter(engine::Ref<engine::Collider> racerBox) override;
};

class AirBoostRing : public engine::Component {
    COMPONENT_TYPE(AirBoostRing, engine::Component)

public:
    engine::Ref<AirBoosterConfiguration> config;
    engine::Ref<FxObject> _collectVFX;
    engine::Ref<engine::SceneObject> frontDirection;  // looks the way that the ring is flown through
    engine::Ref<engine::SceneObject> nextRing;        // of the same row; none for the last

    void Collect(engine::Ref<engine::Collider> racerBox);
};

class AirBoostRingCustomCollider : public engine::Component, public IRacerTriggerReceiver {  // on the ring's volume
    COMPONENT_TYPE(AirBoostRingCustomCollider, engine::Component)

public:
    engine::Ref<AirBoostRing> airBoostRing;
    void OnRacerTriggerEnter(engine::Ref<engine::Collider> racerBox) override;
};

}  // namespace flumeway
