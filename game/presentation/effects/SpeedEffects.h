// What makes the player's speed visible: a wider view, particles and a trail round the rider, lines over the picture.
// They run while DynamicSpeedEffectController::SpeedGatedVisualsEnabled is on.
#pragma once

#include "engine/picture/Lines.h"
#include "engine/picture/ParticleSystem.h"
#include "game/presentation/effects/DynamicSpeedEffectController.h"

#include <deque>

namespace engine {
class Camera;
class Label;
}  // namespace engine

namespace flumeway {

class CharController;
class HumanoidController;
class ParticleSystemScaler;
class TextureScroll;

class SpeedFovController : public DynamicSpeedEffectController {
    COMPONENT_TYPE(SpeedFovController, DynamicSpeedEffectController)

public:
    engine::Ref<engine::Camera> _camera;

protected:
    float MinReferenceSpeed() const override { return _config->MinFovReferenceSpeed(); }
    float MaxReferenceSpeed() const override { return _config->MaxFovReferenceSpeed(); }
    float LerpSpeed() const override { return _config->FovLerpSpeed(); }
    void SetEffect() override;
    void ClearEffect() override;
};

class SpeedOnTubeCharacterAnimationController : public DynamicSpeedEffectController {
    COMPONENT_TYPE(SpeedOnTubeCharacterAnimationController, DynamicSpeedEffectController)

public:
    engine::Ref<CharController> _characterController;

protected:
    float MinReferenceSpeed() const override { return _config->MinPlayerAnimationReferenceSpeed(); }
    float MaxReferenceSpeed() const override { return _config->MaxPlayerAnimationReferenceSpeed(); }
    float LerpSpeed() const override { return _config->PlayerAnimationLerpSpeed(); }
    void SetEffect() override {}  // the figure moves at its own pace, however fast it slides
    void ClearEffect() override { Reset(); }
    void OnRaceStart() override;

private:
    engine::Ref<HumanoidController> Figure() const;
    void Reset();
    std::optional<float> _originalSpeed;  // of its animator, as first seen
};

class SpeedPlayerParticleEffectController : public DynamicSpeedEffectController {
    COMPONENT_TYPE(SpeedPlayerParticleEffectController, DynamicSpeedEffectController)

public:
    engine::Ref<CharController> _characterController;
    std::vector<engine::Ref<ParticleSystemScaler>> _speedEffects;
    engine::Ref<engine::SceneObject> _speedEffectObj;  // seen only on the slide
    engine::Ref<engine::TrailRenderer> _trailRenderer;
    engine::Ref<TextureScroll> _textureScroll;

protected:
    float MinReferenceSpeed() const override { return _config->MinPlayerParticlesReferenceSpeed(); }
    float MaxReferenceSpeed() const override { return _config->MaxPlayerParticlesReferenceSpeed(); }
    float LerpSpeed() const override { return _config->PlayerParticlesLerpSpeed(); }
    void SetEffect() override;
    void ClearEffect() override;
};

class SpeedScreenParticleEffectController : public DynamicSpeedEffectController {
    COMPONENT_TYPE(SpeedScreenParticleEffectController, DynamicSpeedEffectController)

public:
    engine::Ref<engine::ParticleSystem> _speedEffect;

protected:
    float MinReferenceSpeed() const override { return _config->MinSpeedLinesReferenceSpeed(); }
    float MaxReferenceSpeed() const override { return _config->MaxSpeedLinesReferenceSpeed(); }
    float LerpSpeed() const override { return _config->SpeedLinesLerpSpeed(); }
    void SetEffect() override;
    void ClearEffect() override;
    void OnRaceStart() override;

private:
    void Set(float speed, int count);
};

// Measures how fast something moves, and writes it down for whoever tunes the slides.
class TransformSpeedTracker : public engine::Component {
    COMPONENT_TYPE(TransformSpeedTracker, engine::Component)

public:
    float sampleDuration = 0.5f, updateInterval = 0.2f;  // seconds
    engine::Ref<engine::Label> speedText;

    engine::Ref<engine::SceneObject> Target();  // the player's body where nothing else is set
    void SetTarget(engine::Ref<engine::SceneObject> target) { _target = target; }
    float Speed() const { return speed; }                // metres a second
    float Acceleration() const { return acceleration; }  // of the last interval, without its direction

protected:
    void OnFrame() override;

private:
    struct Sample {
        engine::Vector3 position;
        double time;
    };
    void Forget();
    std::deque<Sample> samples;
    double lastUpdateTime = 0;
    engine::Vector3 lastVelocity;
    engine::Ref<engine::SceneObject> _target;
    float speed = 0, acceleration = 0;
};

}  // namespace flumeway
