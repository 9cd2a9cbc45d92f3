// Effects that follow a speed, mostly the player's: the view's width, speed lines, trails. Each gets a smoothed share
// between a low and a high speed, while a race runs.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/race/riders/ISpeedProvider.h"

namespace flumeway {

class IntertiaRotationConfig;

// The numbers of all of them. An effect goes from its Min to its Max values between two reference speeds (units per
// second), and follows by its lerp speed (shares per second).
class SlidingEffectsConfig : public engine::DataAsset {
    OBJECT_TYPE(SlidingEffectsConfig, engine::DataAsset)

public:
    // For all effects, in place of their own.
    bool _useGlobalReferenceSpeed = false;
    bool _useGlobalLerpSpeed = false;
    float _globalMinReferenceSpeed = 0, _globalMaxReferenceSpeed = 0, _globalLerpSpeed = 0;
    bool UseLocalReferenceSpeed() const { return !_useGlobalReferenceSpeed; }
    bool UseLocalLerpSpeed() const { return !_useGlobalLerpSpeed; }

    engine::Ref<IntertiaRotationConfig> PlayerOpenTubeConfig, _playerClosedTubeConfig, _defaultConfig;

    // The lines over the picture.
    float MinSpeedLinesParticlesCount = 0, MaxSpeedLinesParticlesCount = 0;
    float MinSpeedLinesParticlesSpeed = 0, MaxSpeedLinesParticlesSpeed = 0;
    float _minSpeedLinesReferenceSpeed = 0, _maxSpeedLinesReferenceSpeed = 0, _speedLinesLerpSpeed = 0;
    float MinSpeedLinesReferenceSpeed() const { return Lowest(_minSpeedLinesReferenceSpeed); }
    float MaxSpeedLinesReferenceSpeed() const { return Highest(_maxSpeedLinesReferenceSpeed); }
    float SpeedLinesLerpSpeed() const { return Following(_speedLinesLerpSpeed); }

    // The width of the view.
    float MinFov = 0, MaxFov = 0;  // degrees
    float _minFovReferenceSpeed = 0, _maxFovReferenceSpeed = 0, _fovLerpSpeed = 0;
    float MinFovReferenceSpeed() const { return Lowest(_minFovReferenceSpeed); }
    float MaxFovReferenceSpeed() const { return Highest(_maxFovReferenceSpeed); }
    float FovLerpSpeed() const { return Following(_fovLerpSpeed); }

    // The figure's animation.
    float MinPlayerAnimationSpeed = 0, MaxPlayerAnimationSpeed = 0;
    float _minPlayerAnimationReferenceSpeed = 0, _maxPlayerAnimationReferenceSpeed = 0, _playerAnimationLerpSpeed = 0;
    float MinPlayerAnimationReferenceSpeed() const { return Lowest(_minPlayerAnimationReferenceSpeed); }
    float MaxPlayerAnimationReferenceSpeed() const { return Highest(_maxPlayerAnimationReferenceSpeed); }
    float PlayerAnimationLerpSpeed() const { return Following(_playerAnimationLerpSpeed); }

    // Spray and trail around the rider.
    float MinPlayerParticlesScale = 0, MaxPlayerParticlesScale = 0;
    float MinPlayerParticlesTrailTime = 0, MaxPlayerParticlesTrailTime = 0;  // seconds
    float MinPlayerParticlesTextureSpeed = 0, MaxPlayerParticlesTextureSpeed = 0;
    float _minPlayerParticlesReferenceSpeed = 0, _maxPlayerParticlesReferenceSpeed = 0, _playerParticlesLerpSpeed = 0;
    float MinPlayerParticlesReferenceSpeed() const { return Lowest(_minPlayerParticlesReferenceSpeed); }
    float MaxPlayerParticlesReferenceSpeed() const { return Highest(_maxPlayerParticlesReferenceSpeed); }
    float PlayerParticlesLerpSpeed() const { return Following(_playerParticlesLerpSpeed); }

private:
    float Lowest(float own) const { return _useGlobalReferenceSpeed ? _globalMinReferenceSpeed : own; }
    float Highest(float own) const { return _useGlobalReferenceSpeed ? _globalMaxReferenceSpeed : own; }
    float Following(float own) const { return _useGlobalLerpSpeed ? _globalLerpSpeed : own; }
};

class DynamicSpeedEffectController : public engine::Component {
    OBJECT_TYPE(DynamicSpeedEffectController, engine::Component)

public:
    engine::Ref<SlidingEffectsConfig> _config;
    bool _usePlayerSpeed = false;

    static bool SpeedGatedVisualsEnabled();  // off: no such effect is applied
    static void SetSpeedGatedVisualsEnabled(bool on);
    void Init(engine::Ref<ISpeedProvider> provider) { _speedProvider = provider; }
    float TargetLerp() const;
    float SpeedLerp() const { return _currentLerp; }
    virtual bool IsEffectActive() const;
    void DeactivateAndClear();

protected:
    virtual float MinReferenceSpeed() const = 0;
    virtual float MaxReferenceSpeed() const = 0;
    virtual float LerpSpeed() const = 0;
    virtual void SetEffect() = 0;  // from SpeedLerp
    virtual void ClearEffect() {}
    virtual void OnRaceStart();
    virtual void OnGameCompleted() { DeactivateAndClear(); }
    virtual void OnRestartLevel() { DeactivateAndClear(); }
    virtual void OnCountDownStart() { DeactivateAndClear(); }
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;

private:
    engine::Ref<ISpeedProvider> _speedProvider;
    bool _isRaceActive = false;
    float _currentLerp = 0;
};

}  // namespace flumeway
